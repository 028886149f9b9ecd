#include "controls/fields/masked_line_edit.h"

#include "core/dates.h"
#include "core/text.h"

#include <QApplication>
#include <QClipboard>
#include <QFocusEvent>
#include <QSignalBlocker>

static QString lettersAndDigits(const QString& text) {
    QString result;
    for (QChar c : text)
        if (c.isLetterOrNumber()) result += c;
    return result;
}

static bool isPlace(QChar c) { return c == u'0' || c == u'9' || c == u'A'; }

MaskedLineEdit::MaskedLineEdit(const QString& pattern, QWidget* parent) : ReplacingLineEdit(parent), pattern_(pattern) {}

qsizetype MaskedLineEdit::places() const { return std::count_if(pattern_.begin(), pattern_.end(), isPlace); }

void MaskedLineEdit::setPattern(const QString& pattern) {
    const QString text = typed();
    setInputMask({});
    pattern_ = pattern;
    setValue(text);
}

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
    const bool digitsOnly = !pattern_.contains(u'A');
    fits_ = pattern_.isEmpty() || (characters.size() <= places() &&
                                   (!digitsOnly || std::all_of(characters.begin(), characters.end(), [](QChar c) { return c.isDigit(); })));
    const QSignalBlocker quiet(this);
    if (!fits_) setInputMask({});
    if (hasFocus() && fits_ && !pattern_.isEmpty()) setInputMask(pattern_ + QStringLiteral("; "));
    setText(fits_ && !pattern_.isEmpty() ? formatted(characters) : text);
}

QString MaskedLineEdit::typed() const { return fits_ && !pattern_.isEmpty() ? lettersAndDigits(text()) : text().trimmed(); }

QDate MaskedLineEdit::typedDay(const QDate& loaded, const QDate& before, bool mayBePast) const {
    QString day = text().remove(u' ');
    if (day.endsWith(u'/')) day.chop(1);
    if (day == DateText(loaded)) return loaded;
    if (InvalidDate(day)) return {};
    const QDate date = QORStrToDate(day);
    return day.count(u'/') > 1 ? date : WithYearNear(date, before, QDate::currentDate(), mayBePast);
}

bool MaskedLineEdit::complete() const { return typed().size() == places(); }

void MaskedLineEdit::paste() {
    QString text = QGuiApplication::clipboard()->text().trimmed();
    if (pattern_.isEmpty()) return QLineEdit::paste();
    if (isReadOnly() || text.isEmpty()) return;
    if (const QDate date = QORStrToDate(text); date.isValid() && pattern_ == QLatin1String("00/00/0000")) text = DateText(date);
    QString characters = pattern_.contains(u'A') ? lettersAndDigits(text) : DigitsOnly(text);
    if (characters.size() > places() && characters.startsWith(u'1') && pattern_.startsWith(u'('))
        characters.remove(0, 1); // the country before the area code
    setValue(characters.left(places()));
    Q_EMIT textEdited(this->text());
}

void MaskedLineEdit::keyPressEvent(QKeyEvent* event) {
    if (event->matches(QKeySequence::Paste)) return paste();
    ReplacingLineEdit::keyPressEvent(event);
}

void MaskedLineEdit::focusInEvent(QFocusEvent* event) {
    if (fits_ && !pattern_.isEmpty() && inputMask().isEmpty() && !isReadOnly()) {
        const QSignalBlocker quiet(this);
        const QString before = text();
        setInputMask(pattern_ + QStringLiteral("; "));
        setText(before);
        selectAll(); // a window that comes back after a message brings the focus without that
    }
    ReplacingLineEdit::focusInEvent(event);
}

void MaskedLineEdit::focusOutEvent(QFocusEvent* event) {
    ReplacingLineEdit::focusOutEvent(event);
    if (event->reason() == Qt::PopupFocusReason) return;
    if (event->reason() == Qt::ActiveWindowFocusReason) // perhaps a message, after which one types on somewhere else
        connect(qApp, &QApplication::focusChanged, this, &MaskedLineEdit::focusMoved, Qt::UniqueConnection);
    else
        hidePattern();
}

void MaskedLineEdit::focusMoved(QWidget*, QWidget* to) {
    if (!to || to->window() != window()) return;
    disconnect(qApp, &QApplication::focusChanged, this, &MaskedLineEdit::focusMoved);
    if (to != this && !inputMask().isEmpty()) hidePattern();
}

void MaskedLineEdit::hidePattern() {
    const QSignalBlocker quiet(this);
    const QString shown = typed().isEmpty() ? QString() : text();
    setInputMask({});
    setText(shown);
}
