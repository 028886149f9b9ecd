#include "controls/fields/text_edit.h"

#include "controls/fields/replacing_line_edit.h"
#include "controls/house_style.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QValidator>
#include <algorithm>

static constexpr int endless = 32767; // what Qt begins with

namespace {

// What is pasted from several lines, or from the cells of a spreadsheet, becomes one line. Numbers go into statements as
// they stand, so nothing but digits gets into them.
class OneLine : public QValidator {
public:
    OneLine(const TQORPanel& field, QObject* parent) : QValidator(parent), field_(field) {}
    State validate(QString& text, int&) const override {
        if (field_.A_QORNumeric) {
            text = text.trimmed();
            return std::all_of(text.cbegin(), text.cend(), [](QChar c) { return c >= u'0' && c <= u'9'; }) ? Acceptable : Invalid;
        }
        for (QChar& c : text)
            if (c.isSpace()) c = u' ';
        return Acceptable;
    }

private:
    const TQORPanel& field_;
};

// Keys and codes mostly fill their field: nothing could be typed beside what it holds.
class TextLine : public ReplacingLineEdit {
public:
    TextLine(QWidget* parent, const int& length) : ReplacingLineEdit(parent), length_(length) {}
    bool isShort() const override { return length_ <= 10; }

private:
    const int& length_;
};

} // namespace

TQORxEdit::TQORxEdit(QWidget* parent) : TQORPanel(parent) {
    setLine(new TextLine(this, length_));
    line_->setValidator(new OneLine(*this, line_));
}

void TQORxEdit::setLine(QLineEdit* line) {
    line_ = line;
    length_ = line->maxLength();
    setEdit(line);
    connect(line, &QLineEdit::textEdited, this, [this] {
        valueShown();
        Q_EMIT changed();
    });
}

void TQORxEdit::Load(const QString& value) {
    const QString text = value.trimmed();
    const bool isTyping = line_->hasFocus() && line_->text() == text; // who saves in the middle of a word goes on there
    const bool isSelected = line_->hasSelectedText();                 // typing replaces the new text as well
    if (const int most = std::max(typedLength(), int(text.size())); line_->maxLength() != most) line_->setMaxLength(most);
    if (line_->text() != text) line_->setText(text);
    loaded_ = GetEditText();
    if (!isTyping) isSelected ? line_->selectAll() : line_->setCursorPosition(0);
    valueShown();
}

QString TQORxEdit::GetEditText() const { return line_->text().trimmed(); }

void TQORxEdit::SetEditText(const QString& text) {
    if (line_->text() == text.trimmed()) return;
    line_->setText(text.trimmed());
    line_->setCursorPosition(0);
    valueShown();
    Q_EMIT changed();
}

void TQORxEdit::SetMaxLength(int characters) {
    length_ = characters > 0 ? characters : endless;
    line_->setMaxLength(typedLength());
}

void TQORxEdit::SetColumnLength(int characters) {
    if (length_ < endless && length_ <= characters) return;
    SetMaxLength(characters);
    updateGeometry(); // it is as wide as what it holds
}

int TQORxEdit::editWidth() const { return length_ == endless ? 200 : std::clamp(24 + 7 * length_, 60, 280); }

void TQORxEdit::SetPassword(bool hidden) { line_->setEchoMode(hidden ? QLineEdit::Password : QLineEdit::Normal); }

void TQORxEdit::SetPickedOnly() {
    pickedOnly_ = true;
    showEnabled(line_->isEnabled() && !IsReadOnly());
}

bool TQORxEdit::key(QKeyEvent& event) {
    if (!pickedOnly_ || (event.key() != Qt::Key_Delete && event.key() != Qt::Key_Backspace)) return false;
    Clear();
    return true;
}

// What may not be changed may still be selected and copied.
void TQORxEdit::showEnabled(bool enabled) {
    TQORPanel::showEnabled(enabled);
    line_->setEnabled(true);
    line_->setReadOnly(!enabled || pickedOnly_);
    setHouseMark(line_, "picked", enabled && pickedOnly_);
    line_->setFocusPolicy(enabled ? Qt::StrongFocus : Qt::ClickFocus);
}

QString TQORxEdit::usualStatus() const {
    if (length_ == endless) return looksUp() ? "Press F2 for choices" : QString();
    if (pickedOnly_) return "Press F2 for choices";
    const QString text = QString("Enter up to %1 characters").arg(length_);
    return looksUp() ? text + " - Press F2 for choices" : text;
}
