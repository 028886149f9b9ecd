/*
 * Keeps a number as a double, value_, beside a text that shows it rounded. What is typed passes
 * the validator and reaches value_ through GetEditText(), which sorts out commas and points.
 * setText() doesn't send textEdited, so showing fewer decimals leaves value_ alone; accept()
 * rounds and limits it only after an edit. GetSQLText() writes value_ itself, not what is shown.
 */
#include "controls/fields/number_edit.h"

#include "controls/fields/replacing_line_edit.h"
#include "core/house_locale.h"
#include "core/text.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QRegularExpression>
#include <QValidator>

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Refuses what can never become such a number, while it is typed. What is pasted may also be written like an amount.
class NumberValidator : public QValidator {
public:
    NumberValidator(TNumberEditType type, QObject* parent) : QValidator(parent), type_(type) {}

    State validate(QString& text, int&) const override {
        static const QRegularExpression around("^[^\\d.,()$-]+|[^\\d.,()$-]+$"); // +5; 12.50 USD; a spreadsheet's cell
        // Between digits, a blank passes only before exactly three of them: 1 20 and 1 2000 are
        // refused as two numbers.
        static const QRegularExpression several("\\d[^\\d.,()$-]*[\\t\\r\\n]|\\d\\s+(?!\\d{3}(?!\\d))\\d"); // 1 200 is one number
        const bool isEmpty = text.isEmpty();
        text.remove(around);
        // An emptied line is fine, but a text that held nothing except other signs, such as x,
        // mustn't pass for one.
        if ((text.isEmpty() && !isEmpty) || several.match(text).hasMatch()) return Invalid;
        text.removeIf([](QChar c) { return c.isSpace(); });
        QString number;
        for (QChar c : text) {
            if (c.isDigit() || c == u'.' || c == u'-')
                number += c;
            else if (!QString("$,()").contains(c))
                return Invalid;
        }
        // Blanks and $ are left out of number, so $-5 passes and 5- doesn't.
        if (number.lastIndexOf(u'-') > 0 || number.count(u'.') > 1) return Invalid;
        const QString whole = number.section(u'.', 0, 0);
        const qint64 value = whole.toLongLong();
        if (type_ == ntWord && (whole.startsWith(u'-') || value > 65535)) return Invalid;
        // The lowest value, -2147483648, has 11 characters. The length is checked too because
        // toLongLong() gives 0 for what it can't hold, which would be within the range.
        const bool isTooLarge =
            whole.size() > 11 || value > std::numeric_limits<qint32>::max() || value < std::numeric_limits<qint32>::min();
        return type_ == ntInteger && isTooLarge ? Invalid : Acceptable;
    }

private:
    TNumberEditType type_;
};

} // namespace

TQORNumEdit::TQORNumEdit(QWidget* parent)
    : TQORxEdit(bare, parent), minimum_(std::numeric_limits<double>::lowest()), maximum_(std::numeric_limits<double>::max()) {
    A_QORNumeric = true;
    auto* edit = new ReplacingLineEdit(this);
    connect(edit, &QLineEdit::textEdited, this, [this] { value_ = QORStrToFloat(GetEditText()); }); // before anybody hears of the change
    setLine(edit);
    line()->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    // Has to follow setLine(), as it puts the validator on that line.
    SetEntry(ntCurrency, 2);
}

void TQORNumEdit::SetEntry(TNumberEditType type, int decimals) {
    type_ = type;
    decimals_ = type == ntInteger || type == ntWord ? 0 : decimals;
    // setValidator() doesn't delete the one before, which would stay with the line as its child.
    delete line()->validator();
    line()->setValidator(new NumberValidator(type, line()));
    line()->setText(formatted());
}

// The value at hand isn't limited until SetValue() or accept(). The minimum mustn't lie above the
// maximum, as std::clamp needs them in order.
void TQORNumEdit::SetRange(double minimum, double maximum) {
    minimum_ = minimum;
    maximum_ = maximum;
}

// In quarters 1.3 becomes 1.25: 5.2 is rounded to 5 and divided by 4. Halves go away from zero.
double TQORNumEdit::rounded(double value) const {
    const double scale = quarters_ ? 4 : std::pow(10, decimals_);
    // The nudge makes 1.005, which lies a little below itself, round as it is written.
    return std::round(value * scale * (1 + std::numeric_limits<double>::epsilon())) / scale;
}

QString TQORNumEdit::formatted(double value) const {
    // The sign is taken after rounding, so that -0.001 is shown as $0.00 and not in brackets.
    const double shown = rounded(value);
    if (type_ == ntInteger || type_ == ntWord) return QString::number(qint64(shown));
    const QString text = houseLocale.toString(std::abs(shown), 'f', decimals_);
    if (type_ == ntCurrency) return (shown < 0 ? "($%1)" : QString("$%1")).arg(text);
    return shown < 0 ? u'-' + text : text;
}

// A comma before fewer than three digits stands for the point beside it on the keyboard: 7,5 hours aren't 75. Behind a
// point it always does: 1.234,50.
QString TQORNumEdit::GetEditText() const {
    QString text = TQORxEdit::GetEditText();
    const qsizetype comma = text.lastIndexOf(u','), point = text.lastIndexOf(u'.');
    const auto after = std::count_if(text.cbegin() + comma + 1, text.cend(), [](QChar c) { return c.isDigit(); });
    if (decimals_ == 0 && point >= 0) return QString::number(qint64(rounded(QORStrToFloat(text)))); // 12.00 of them
    // The comma stays in 1,200 and in 1,234.50. In 1.234,50 it becomes the point and the earlier
    // point goes, which leaves 1234.50. While 1,200 is typed, it counts as 1.2 until its third
    // digit after the comma is there.
    if (comma < 0 || decimals_ == 0 || (point < 0 ? after >= 3 : point > comma)) return text;
    text[comma] = u'.';
    if (point >= 0) text.remove(point, 1);
    return text;
}

void TQORNumEdit::Load(const QString& value) {
    // Neither rounded nor limited: 0.3333 may be shown as 0.33 and still be stored as it came.
    value_ = loadedValue_ = QORStrToFloat(value);
    line()->setText(formatted());
}

void TQORNumEdit::SetEditText(const QString& text) { SetValue(QORStrToFloat(text)); }

void TQORNumEdit::SetValue(double value) {
    value = std::clamp(value, minimum_, maximum_);
    // Compared after limiting, so that a step beyond the maximum sends no changed().
    if (value == value_) return;
    value_ = value;
    line()->setText(formatted());
    Q_EMIT changed();
}

// Tests the value that accept() would make of an edited one; the limit itself is already too
// large.
bool TQORNumEdit::ValidDataValue() const { return std::abs(std::clamp(rounded(value_), minimum_, maximum_)) < limit_; }

QString TQORNumEdit::InvalidDataMessage() const {
    const QString name = GetLabel().trimmed().isEmpty() ? A_QORErrorLabel : GetLabel().trimmed();
    // One arg() with all three, so that a label with a %3 in it isn't filled in.
    return QString("%1 is too large a number for \"%2\". It has to be below %3.").arg(formatted(), name, formatted(limit_));
}

void TQORNumEdit::accept() {
    // setText() clears the modified mark, so a field that was only visited keeps its further
    // decimals.
    if (line()->isModified()) value_ = std::clamp(rounded(value_), minimum_, maximum_);
    line()->setText(formatted());
}

bool TQORNumEdit::key(QKeyEvent& event) {
    if (event.text() == "(" || event.text() == ")") return true; // so amounts are shown and pasted, and nobody means them when typing
    // The arrows count only where SetRange() has set a maximum; elsewhere they are left to others.
    const bool steps = maximum_ < std::numeric_limits<double>::max();
    if (!steps || (event.key() != Qt::Key_Up && event.key() != Qt::Key_Down)) return false;
    SetValue(value_ + (event.key() == Qt::Key_Up ? 1 : -1));
    return true;
}

QString TQORNumEdit::GetSQLText() const {
    if (type_ == ntCurrency && A_QORNull && rounded(value_) == 0) return "NULL";
    const auto digits = QString::number(std::abs(value_), 'f', 0).size();
    // At least one decimal is written, so there is a point to stop at when zeros are cut:
    // 100.00000000 becomes 100 and not 1. With ten digits before the point, five decimals are
    // left.
    QString text = QString::number(value_, 'f', int(std::clamp<qsizetype>(15 - digits, 1, 8))); // what a double holds
    while (text.endsWith(u'0')) text.chop(1);
    if (text.endsWith(u'.')) text.chop(1);
    // A tiny negative value such as -0.000000001 has lost all its digits by now, but not its sign.
    return text == "-0" ? "0" : text;
}

QString TQORNumEdit::usualStatus() const { return type_ == ntCurrency && decimals_ == 2 ? "Enter a monetary amount" : "Enter a number"; }
