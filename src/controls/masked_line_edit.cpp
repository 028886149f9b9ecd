/*
 * Shows a value in a pattern such as 000-00-0000, but puts Qt's input mask on only for editing.
 * The pattern's 0, 9 and A are places for characters, and fits_ records whether the last value set
 * goes into them. If it does not, the field works as a plain edit and shows the value unchanged.
 */
#include "controls/masked_line_edit.h"

#include <QFocusEvent>
#include <QSignalBlocker>

static QString lettersAndDigits(const QString& text) {
    QString result;
    for (QChar c : text)
        if (c.isLetterOrNumber()) result += c;
    return result;
}

static bool isPlace(QChar c) { return c == u'0' || c == u'9' || c == u'A'; }

MaskedLineEdit::MaskedLineEdit(const QString& pattern, QWidget* parent) : QLineEdit(parent), pattern_(pattern) {}

void MaskedLineEdit::setPattern(const QString& pattern) {
    // Read first, while the old pattern still tells how to take the text apart.
    const QString text = typed();
    setInputMask({});
    pattern_ = pattern;
    setValue(text);
}

// Stops when the characters run out: 12345 in 000-00-0000 becomes 123-45, with no dash behind it.
QString MaskedLineEdit::formatted(const QString& characters) const {
    QString result;
    int next = 0;
    for (QChar c : pattern_) {
        if (next == characters.size() || c == u';') break;
        if (c == u'>') continue;
        result += isPlace(c) ? characters[next++] : c;
    }
    return result;
}

void MaskedLineEdit::setValue(const QString& text) {
    const QString characters = lettersAndDigits(text);
    const auto places = std::count_if(pattern_.begin(), pattern_.end(), isPlace);
    const bool digitsOnly = !pattern_.contains(u'A');
    fits_ = pattern_.isEmpty() ||
            (characters.size() <= places &&
             (!digitsOnly || std::all_of(characters.begin(), characters.end(), [](QChar c) { return c.isDigit(); })));
    const QSignalBlocker quiet(this);
    // The mask goes before setText, as it would drop characters that it has no place for.
    if (!fits_) setInputMask({});
    if (hasFocus() && fits_ && !pattern_.isEmpty()) setInputMask(pattern_ + QStringLiteral("; "));
    setText(fits_ && !pattern_.isEmpty() ? formatted(characters) : text);
}

QString MaskedLineEdit::typed() const {
    return fits_ && !pattern_.isEmpty() ? lettersAndDigits(text()) : text().trimmed();
}

bool MaskedLineEdit::complete() const {
    return typed().size() == std::count_if(pattern_.begin(), pattern_.end(), isPlace);
}

void MaskedLineEdit::focusInEvent(QFocusEvent* event) {
    if (fits_ && !pattern_.isEmpty() && inputMask().isEmpty() && !isReadOnly()) {
        const QSignalBlocker quiet(this);
        const QString before = text();
        setInputMask(pattern_ + QStringLiteral("; "));
        setText(before);
    }
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason) selectAll();
}

void MaskedLineEdit::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    // A context menu or another window takes the focus only for a while, so the mask stays.
    if (event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason) return;
    const QSignalBlocker quiet(this);
    // A mask with nothing typed still has its separators in text(); they must not stay behind as a
    // value.
    const QString shown = typed().isEmpty() ? QString() : text();
    setInputMask({});
    setText(shown);
}

void MaskedLineEdit::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    if (!hasSelectedText() && typed().isEmpty()) home(false);
}
