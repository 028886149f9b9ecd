/*
 * Shows raw database values as papers and letters have them. Shown first looks for a format of
 * that name in a fixed table of functions and otherwise takes the format for a table of codes,
 * whose texts come from description. Each ValueFormats remembers the texts it has looked up for as
 * long as it lives.
 */
#include "papers/values/value_formats.h"

#include "core/code_lists.h"
#include "core/dates.h"
#include "core/domains.h"
#include "core/money.h"
#include "database/code_texts.h"
#include "screens/session/user.h"

#include <functional>

namespace {

// A rate shows more than cents where it has more.
QString number(const QString& value, bool isRate = false) {
    // What is not an amount is returned unchanged. A rate of 12.3450 has 123450 ten-thousandths,
    // which leaves 50 after division by 100, so it keeps four decimals; 12.3400 leaves 0 and is
    // shown like money.
    const std::optional<Currency> amount = PlainCurrency(value);
    if (!amount) return value;
    return isRate && amount->tenThousandths % 100 != 0 ? QString::number(amount->toDouble(), 'f', 4) : FixedText(*amount);
}

// 37.5000 becomes 37.5 and 40.0000 becomes 40.
QString withoutZeros(const QString& value) {
    const std::optional<Currency> amount = PlainCurrency(value);
    return amount ? QString::number(amount->toDouble(), 'g', 15) : value;
}

// 042024 becomes 04/2024; any other length gives an empty text.
QString monthYear(const QString& value) { return value.size() == 6 ? value.left(2) + '/' + value.mid(2) : QString(); }

// Who may not see them reads the last four digits, in letters, mails and papers alike.
QString socialSecurityNumber(const QString& value) {
    // Without this an empty number would show as a mask and no longer count as missing.
    if (value.isEmpty()) return value;
    // A value that begins with a star is masked already and is not formatted as a number.
    return User.IsSSNEdit && !value.startsWith(u'*') ? DomainFormat(Domain::SSN, value) : "***-**-" + value.right(4);
}

QString taxNumber(const QString& value) { return value.size() == 9 ? value.left(2) + '-' + value.mid(2) : value; }

const QHash<QString, std::function<QString(const QString&)>>& formats() {
    static const QHash<QString, std::function<QString(const QString&)>> all{
        {"money", [](const QString& value) { return number(value); }},
        {"amount", [](const QString& value) { return DomainFormat(Domain::Money, value); }},
        {"units", [](const QString& value) { return number(value); }},
        {"rate", [](const QString& value) { return number(value, true); }},
        {"plain", withoutZeros},
        {"date", [](const QString& value) { return DateText(QORStrToDate(value)); }},
        {"time", [](const QString& value) { return TimeText(QORStrToDateTime(value).time()); }},
        {"month", monthYear},
        {"phone", [](const QString& value) { return DomainFormat(Domain::Phone, value); }},
        {"ssn", socialSecurityNumber},
        {"taxnumber", taxNumber},
        {"dash", [](const QString& value) { return value.isEmpty() ? "-" : value; }},
        {"yes", [](const QString& value) { return value.toDouble() != 0 ? "Yes" : "No"; }}};
    return all;
}

} // namespace

// Named formats come before the check for empty values, because "dash" and "yes" have an answer
// for those too. A leading + shows the code with its text, as in "A - Active", or the code alone
// when it has no text.
QString ValueFormats::Shown(const QString& value, const QString& format) {
    if (format.isEmpty()) return value;
    if (const auto found = formats().constFind(format); found != formats().constEnd()) return (*found)(value);
    if (value.isEmpty()) return value;
    if (format.startsWith('+')) {
        const QString text = description(format.mid(1), value);
        return text == value ? value : value + " - " + text;
    }
    if (format.startsWith('/')) // several codes stay as they are
        return value.contains('/') ? value : description(format.mid(1), value);
    return description(format, value);
}

QString ValueFormats::description(const QString& table, const QString& code) {
    const QString key = table + '*' + code;
    if (const auto found = known_.constFind(key); found != known_.constEnd()) return *found;
    // The list of codes is asked first, and the database only when the code is not in it.
    const Code* kept = IOS(table).Find(code);
    const QString text = kept ? kept->description.trimmed() : GetCodeDescription(code, table).trimmed();
    return known_[key] = text.isEmpty() ? code : text; // of a user who was deleted
}
