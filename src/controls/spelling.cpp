/*
 * Keeps the one shared checker and runs it over the whole text of an edit; checkSpelling() expects
 * that a checker has been set.
 */
#include "controls/spelling.h"

#include "core/handler.h"

#include <QLineEdit>
#include <QPlainTextEdit>

static SpellChecker theChecker;

void setSpellChecker(SpellChecker checker) { theChecker = std::move(checker); }

bool spellingAllowed() { return bool(theChecker); }

void checkSpelling(QWidget* edit) {
    runHandler([edit] {
        if (auto* line = qobject_cast<QLineEdit*>(edit)) {
            line->selectAll();
            line->insert(
                theChecker(edit->window(), line->text())); // as if typed: it can be undone and counts as a change
        } else if (auto* memo = qobject_cast<QPlainTextEdit*>(edit)) {
            const QString text = theChecker(edit->window(), memo->toPlainText());
            // Replacing a selection keeps the undo history, which setPlainText() would clear.
            memo->selectAll();
            memo->insertPlainText(text);
        }
    });
}
