/*
 * Wraps a line edit so that its text is trimmed when read or set, and reports changes. Load() sets
 * a value without emitting changed(), SetEditText() emits it if the text differs, and typing does
 * so through textEdited. The maximum length also decides the width and the status text.
 */
#include "controls/text_edit.h"

#include "controls/house_style.h"
#include "core/sql.h"

#include <QKeyEvent>
#include <QLineEdit>

static constexpr int endless = 32767; // what Qt begins with

TQORxEdit::TQORxEdit(QWidget* parent) : TQORPanel(parent) { setLine(new QLineEdit(this)); }

void TQORxEdit::setLine(QLineEdit* line) {
    line_ = line;
    setEdit(line);
    // textEdited comes from the user's edits only, so the setText() in SetEditText() doesn't emit
    // changed() a second time.
    connect(line, &QLineEdit::textEdited, this, [this] {
        valueShown();
        Q_EMIT changed();
    });
}

void TQORxEdit::Load(const QString& value) {
    loaded_ = value.trimmed();
    if (line_->text() != loaded_) line_->setText(loaded_);
    line_->setCursorPosition(0);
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

QString TQORxEdit::GetSQLText() const {
    const QString text = GetEditText();
    if (text.isEmpty()) return QStringLiteral("NULL");
    return A_QORNumeric ? dquote(text) : QuotedStr(text);
}

void TQORxEdit::SetMaxLength(int characters) { line_->setMaxLength(characters > 0 ? characters : endless); }

void TQORxEdit::SetColumnLength(int characters) {
    // A tighter limit already set is kept: 10 stays 10 for a column of 30, while 50 becomes 30.
    if (line_->maxLength() < endless && line_->maxLength() <= characters) return;
    SetMaxLength(characters);
    updateGeometry(); // it is as wide as what it holds
}

int TQORxEdit::editWidth() const {
    // A limit of 20 gives 24 + 140 = 164; 5 is raised to 60 and 40 is cut to 280.
    return line_->maxLength() == endless ? 200 : std::clamp(24 + 7 * line_->maxLength(), 60, 280);
}

void TQORxEdit::SetPassword(bool hidden) { line_->setEchoMode(hidden ? QLineEdit::Password : QLineEdit::Normal); }

void TQORxEdit::SetPickedOnly() {
    pickedOnly_ = true;
    showEnabled(line_->isEnabled() && !IsReadOnly());
}

// The line is read-only when picked only, so these two keys empty it as a whole.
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
    // Tab skips a disabled edit, but a click still reaches it.
    line_->setFocusPolicy(enabled ? Qt::StrongFocus : Qt::ClickFocus);
}

QString TQORxEdit::usualStatus() const {
    if (line_->maxLength() == endless) return looksUp() ? QStringLiteral("Press F2 for choices") : QString();
    if (pickedOnly_) return QStringLiteral("Press F2 for choices");
    const QString text = QStringLiteral("Enter up to %1 characters").arg(line_->maxLength());
    return looksUp() ? text + QStringLiteral(" - Press F2 for choices") : text;
}
