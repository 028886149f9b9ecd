#include "controls/fields/memo.h"

#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QSignalBlocker>

TQORxMemo::TQORxMemo(QWidget* parent) : TQORPanel(parent), memo_(new QPlainTextEdit(this)) {
    A_QORSColumn = ColBoth;
    memo_->setTabChangesFocus(true);
    memo_->setFrameShape(QFrame::NoFrame);
    setEdit(memo_);
    SetLines(3);
    connect(memo_->document(), &QTextDocument::contentsChange, this, [this](int position, int, int added) {
        changedAt_ = position;
        added_ = added;
    });
    connect(memo_, &QPlainTextEdit::textChanged, this, [this] {
        if (maxLength_) keepWithinLength();
        Q_EMIT changed();
    });
}

// What there is no room for is cut from what was typed or pasted, never from what stood there before.
void TQORxMemo::keepWithinLength() {
    const QString text = memo_->toPlainText();
    const int end = std::min(changedAt_ + added_, int(text.size()));
    qsizetype excess = text.size() + text.count(u'\n') - maxLength_; // a line is stored with two signs at its end
    int from = end;
    while (excess > 0 && from > changedAt_) excess -= text[--from] == u'\n' ? 2 : 1;
    if (from == end) return;
    const QSignalBlocker quiet(memo_);
    QTextCursor cursor(memo_->document());
    cursor.joinPreviousEditBlock(); // both are undone as one
    cursor.setPosition(from);
    cursor.setPosition(end, QTextCursor::KeepAnchor);
    cursor.removeSelectedText();
    cursor.endEditBlock();
}

void TQORxMemo::SetLines(int lines) {
    height_ = (lines ? lines : 3) * 15 + 12;
    setSizePolicy(QSizePolicy::Expanding, lines ? QSizePolicy::Fixed : QSizePolicy::Expanding);
    updateGeometry();
}

static QString withPlainLineEnds(QString text) { return text.replace("\r\n", "\n").replace(u'\r', u'\n'); }

void TQORxMemo::Load(const QString& value) {
    const QString text = withPlainLineEnds(value);
    const QSignalBlocker quiet(memo_);
    if (memo_->toPlainText() != text) memo_->setPlainText(text);
    loaded_ = memo_->toPlainText(); // which has no hard blanks any more, as texts from web pages do
}

QString TQORxMemo::GetEditText() const { return memo_->toPlainText().trimmed(); }

// A template or a button takes the place of what somebody has written: he can undo it.
void TQORxMemo::SetEditText(const QString& text) {
    QTextCursor all(memo_->document());
    all.select(QTextCursor::Document);
    all.insertText(withPlainLineEnds(text));
    memo_->moveCursor(QTextCursor::Start);
}

QString TQORxMemo::LoadBeneath(const QString& value) { return loaded_ = withPlainLineEnds(value); } // typing goes on at its place

QString TQORxMemo::GetSQLText() const { return TQORPanel::GetSQLText().replace(u'\n', "\r\n"); }

bool TQORxMemo::CheckChange() const { return memo_->toPlainText() != loaded_; }

void TQORxMemo::SetMaxLength(int characters) { maxLength_ = characters; }

void TQORxMemo::showEnabled(bool enabled) {
    TQORPanel::showEnabled(enabled);
    memo_->setEnabled(true);
    memo_->setReadOnly(!enabled);
    for (QWidget* part : {static_cast<QWidget*>(memo_), memo_->viewport()}) part->update(); // in its other colour
    memo_->setFocusPolicy(enabled ? Qt::StrongFocus : Qt::ClickFocus);
}

bool TQORxMemo::key(QKeyEvent& event) {
    if (event.key() != Qt::Key_Return && event.key() != Qt::Key_Enter) return false;
    memo_->insertPlainText("\n"); // a new line, not the end of the editing
    memo_->ensureCursorVisible();
    return true;
}

QString TQORxMemo::usualStatus() const { return maxLength_ ? QString("Enter up to %1 characters").arg(maxLength_) : QString(); }
