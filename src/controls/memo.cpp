/*
 * Edits text of several lines, with bare line feeds in the widget and carriage returns added in
 * the SQL literal. Load() keeps a copy for CheckChange() and sets the text silently, while typing
 * and SetEditText() emit changed(). The length limit is enforced when the text changes, so a
 * longer loaded value stays whole until it is edited.
 */
#include "controls/memo.h"

#include "core/sql.h"

#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QSignalBlocker>

TQORxMemo::TQORxMemo(QWidget* parent) : TQORPanel(parent), memo_(new QPlainTextEdit(this)) {
    A_QORSColumn = ColBoth;
    memo_->setTabChangesFocus(true);
    memo_->setFrameShape(QFrame::NoFrame);
    setEdit(memo_);
    SetLines(3);
    connect(memo_, &QPlainTextEdit::textChanged, this, [this] {
        // characterCount() includes the closing paragraph mark, hence the -1. The end is cut, not
        // the new character: with a limit of 5, an X typed after ab in abcde leaves abXcd.
        if (maxLength_ && memo_->document()->characterCount() - 1 > maxLength_) {
            const int position = std::min(memo_->textCursor().position(), maxLength_);
            const QSignalBlocker quiet(memo_);
            memo_->setPlainText(memo_->toPlainText().left(maxLength_));
            QTextCursor cursor = memo_->textCursor();
            cursor.setPosition(position);
            memo_->setTextCursor(cursor);
        }
        Q_EMIT changed();
    });
}

void TQORxMemo::SetLines(int lines) {
    // 0 lines reckons with the height of 3, 3 * 15 + 12 = 57, but lets the field grow.
    height_ = (lines ? lines : 3) * 15 + 12;
    setSizePolicy(QSizePolicy::Expanding, lines ? QSizePolicy::Fixed : QSizePolicy::Expanding);
    updateGeometry();
}

static QString withoutCarriageReturns(QString text) { return text.remove(u'\r'); }

void TQORxMemo::Load(const QString& value) {
    // With its carriage returns a stored text would differ from the widget's and count as changed
    // at once.
    loaded_ = withoutCarriageReturns(value);
    const QSignalBlocker quiet(memo_);
    if (memo_->toPlainText() != loaded_) memo_->setPlainText(loaded_);
}

QString TQORxMemo::GetEditText() const { return memo_->toPlainText().trimmed(); }

void TQORxMemo::SetEditText(const QString& text) { memo_->setPlainText(withoutCarriageReturns(text)); }

QString TQORxMemo::GetSQLText() const {
    const QString text = GetEditText();
    if (text.isEmpty() && A_QORNull) return QStringLiteral("NULL");
    return QuotedStr(QString(text).replace(u'\n', QStringLiteral("\r\n")));
}

bool TQORxMemo::CheckChange() const { return memo_->toPlainText() != loaded_; }

void TQORxMemo::SetMaxLength(int characters) { maxLength_ = characters; }

void TQORxMemo::showEnabled(bool enabled) {
    TQORPanel::showEnabled(enabled);
    // Read-only instead of disabled, so that the text can still be scrolled and copied; a click
    // gives it the focus, Tab passes it by.
    memo_->setEnabled(true);
    memo_->setReadOnly(!enabled);
    memo_->setFocusPolicy(enabled ? Qt::StrongFocus : Qt::ClickFocus);
}

bool TQORxMemo::key(QKeyEvent& event) {
    if (event.key() != Qt::Key_Return && event.key() != Qt::Key_Enter) return false;
    memo_->insertPlainText(QStringLiteral("\n")); // a new line, not the end of the editing
    memo_->ensureCursorVisible();
    return true;
}

QString TQORxMemo::usualStatus() const {
    return maxLength_ ? QStringLiteral("Enter up to %1 characters").arg(maxLength_) : QString();
}
