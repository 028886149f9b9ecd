/*
 * Runs the spell checker over an edit, choosing the checker's method by the kind of widget, and
 * returns how many words it changed.
 */
#include "controls/fields/spelling.h"

#include "core/handler.h"
#include "platform/spelling/spell_check.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>

int checkSpelling(QWidget* edit) {
    // Stays 0 for a widget of another kind, which none of the casts below accepts.
    int changed = 0;
    runHandler([&] {
        TSpellCheck checker;
        checker.CompletedMessage = true;
        checker.SetActive(true);
        if (auto* line = qobject_cast<QLineEdit*>(edit))
            changed = checker.CheckEditTextSpelling(*line);
        else if (auto* memo = qobject_cast<QPlainTextEdit*>(edit))
            changed = checker.CheckMemoTextSpelling(*memo);
        else if (auto* text = qobject_cast<QTextEdit*>(edit))
            changed = checker.CheckRichTextSpelling(*text);
    });
    return changed;
}
