/*
 * Builds the edit menu for a line edit, a plain memo or a rich text one. The state of the edit and
 * the clipboard is read once, while the menu is filled, and decides which actions are enabled, so
 * a menu has to be filled anew each time it opens. The actions then work on the edit itself,
 * mostly through its slots.
 */
#include "controls/fields/edit_menu.h"

#include "controls/fields/spelling.h"
#include "controls/session.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QTextEdit>

namespace {

struct Selection {
    // These values stand for a widget of another kind: with nothing selected and no text, Cut,
    // Copy, Delete and Select All are disabled.
    bool any = false, editable = true, empty = true;
};

Selection selectionOf(QWidget* edit) {
    if (const auto* line = qobject_cast<QLineEdit*>(edit)) return {line->hasSelectedText(), !line->isReadOnly(), line->text().isEmpty()};
    if (const auto* memo = qobject_cast<QPlainTextEdit*>(edit))
        return {memo->textCursor().hasSelection(), !memo->isReadOnly(), memo->document()->isEmpty()};
    if (const auto* text = qobject_cast<QTextEdit*>(edit))
        return {text->textCursor().hasSelection(), !text->isReadOnly(), text->document()->isEmpty()};
    return {};
}

void removeSelection(QWidget* edit) {
    // Without a selection del would remove the next character; the menu enables Delete only when
    // there is one.
    if (auto* line = qobject_cast<QLineEdit*>(edit)) line->del();
    // textCursor returns a copy, but removing through it changes the document itself.
    if (auto* memo = qobject_cast<QPlainTextEdit*>(edit)) memo->textCursor().removeSelectedText();
    if (auto* text = qobject_cast<QTextEdit*>(edit)) text->textCursor().removeSelectedText();
}

} // namespace

void fillEditMenu(QMenu& menu, QWidget* edit) {
    const Selection selection = selectionOf(edit);
    // A disabled edit need not be read-only, so both are asked.
    const bool writable = selection.editable && edit->isEnabled();
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();
    // The edits share no base class but do share the names of their slots.
    const auto slot = [edit](const char* name) { return [edit, name] { QMetaObject::invokeMethod(edit, name); }; };

    menu.addAction("Cut", edit, slot("cut"))->setEnabled(writable && selection.any);
    menu.addAction("Copy", edit, slot("copy"))->setEnabled(selection.any);
    menu.addAction("Paste", edit, slot("paste"))->setEnabled(writable && clipboard && clipboard->hasText());
    menu.addAction("Delete", edit, [edit] { removeSelection(edit); })->setEnabled(writable && selection.any);
    menu.addSeparator();
    menu.addAction("Select All", edit, slot("selectAll"))->setEnabled(!selection.empty);
    // Returns before the separator, so that none is left hanging at the end.
    if (!fieldSession().checksSpelling) return;
    menu.addSeparator();
    menu.addAction("Check Spelling", edit, [edit] { checkSpelling(edit); })->setEnabled(writable);
}
