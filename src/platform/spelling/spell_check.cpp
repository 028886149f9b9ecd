#include "platform/spelling/spell_check.h"

#include "core/messages.h"
#include "platform/spelling/dictionary.h"
#include "platform/spelling/spell_dialog.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>

// What a check needs of a control: its text, and one word of it selected and replaced.
class SpellCheckedText {
public:
    virtual ~SpellCheckedText() = default;
    virtual QWidget* control() = 0;
    virtual QString text() const = 0;
    virtual void select(qsizetype start, qsizetype length) = 0;
    virtual void replaceSelection(const QString& word) = 0;
    virtual QRect place() = 0; // of the selection, on the screen
};

namespace {

template <class Edit> // QTextEdit or QPlainTextEdit
class DocumentText : public SpellCheckedText {
public:
    explicit DocumentText(Edit& edit) : edit_(edit) {}
    QWidget* control() override { return &edit_; }
    QString text() const override { return edit_.toPlainText(); }
    void select(qsizetype start, qsizetype length) override {
        QTextCursor cursor = edit_.textCursor();
        cursor.setPosition(int(start));
        cursor.setPosition(int(start + length), QTextCursor::KeepAnchor);
        edit_.setTextCursor(cursor);
        edit_.ensureCursorVisible();
    }
    void replaceSelection(const QString& word) override { edit_.textCursor().insertText(word); }
    QRect place() override {
        const QRect caret = edit_.cursorRect();
        return {edit_.viewport()->mapToGlobal(caret.topLeft()), caret.size()};
    }

private:
    Edit& edit_;
};

class LineText : public SpellCheckedText {
public:
    explicit LineText(QLineEdit& edit) : edit_(edit) {}
    QWidget* control() override { return &edit_; }
    QString text() const override { return edit_.text(); }
    void select(qsizetype start, qsizetype length) override { edit_.setSelection(int(start), int(length)); }
    void replaceSelection(const QString& word) override { edit_.insert(word); }
    QRect place() override { return {edit_.mapToGlobal(QPoint()), edit_.size()}; }

private:
    QLineEdit& edit_;
};

bool isApostrophe(QChar c) { return c == u'\'' || c == u'’'; }
bool belongsToWord(QChar c) { return c.isLetter() || c.isMark() || c.isSurrogate() || isApostrophe(c); }

} // namespace

TSpellCheck::TSpellCheck() = default;
TSpellCheck::~TSpellCheck() = default;

void TSpellCheck::SetActive(bool active) {
    if (active == Active()) return;
    dictionary_.reset();
    if (!active) return;
    dictionary_ = std::make_unique<Dictionary>();
    if (!dictionary_->isInstalled()) dictionary_.reset();
}

bool TSpellCheck::CheckWordSpelling(const QString& word, QStringList& suggestions) const {
    suggestions.clear();
    if (!dictionary_) return false;
    if (dictionary_->knows(word)) return true;
    suggestions = dictionary_->suggestions(word);
    return false;
}

int TSpellCheck::CheckRichTextSpelling(QTextEdit& edit) {
    DocumentText text(edit);
    return check(text);
}

int TSpellCheck::CheckMemoTextSpelling(QPlainTextEdit& memo) {
    DocumentText text(memo);
    return check(text);
}

int TSpellCheck::CheckEditTextSpelling(QLineEdit& edit) {
    LineText text(edit);
    return check(text);
}

int TSpellCheck::check(SpellCheckedText& text) {
    if (!Active()) {
        showError("Spell Check not Active");
        return 0;
    }
    const int changed = walk(text);
    if (CompletedMessage) inform(QString("Spell Check Complete\n\n%1 words changed").arg(changed));
    return changed;
}

int TSpellCheck::walk(SpellCheckedText& checked) {
    int changed = 0;
    SpellDialog dialog(checked.control()->window());
    QString text = checked.text();
    for (qsizetype end = 0;;) {
        qsizetype start = end;
        while (start < text.size() && (!belongsToWord(text[start]) || isApostrophe(text[start]))) ++start;
        if (start == text.size()) return changed;
        end = start;
        while (end < text.size() && belongsToWord(text[end])) ++end;
        qsizetype length = end - start;
        while (isApostrophe(text[start + length - 1])) // a closing quotation mark
            --length;
        const QString word = text.mid(start, length);
        QStringList suggestions;
        if (CheckWordSpelling(word, suggestions)) continue;
        checked.select(start, length);
        dialog.keepClearOf(checked.place());
        const SpellDialog::Choice choice = dialog.ask(word, suggestions);
        if (choice == SpellDialog::Close) return changed;
        const QString replacement = choice == SpellDialog::Change ? dialog.replacement() : word;
        if (replacement == word) continue;
        checked.replaceSelection(replacement);
        text = checked.text(); // a full field takes less than the whole word
        end = qMin(start + replacement.size(), text.size());
        dialog.showChanged(++changed);
    }
}
