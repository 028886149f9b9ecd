/*
 * Turns stored texts into what is shown. DomainNamed() finds the domain that belongs to a name,
 * and DomainFormat() picks the rule for it, with helpers for phone numbers, amounts and times.
 * Amounts that can't be read are shown as text instead of being dropped.
 */
#include "core/domains.h"

#include "core/dates.h"
#include "core/money.h"
#include "core/text.h"

#include <QHash>
#include <QStringBuilder>

namespace {

QString phone(const QString& text) {
    const QStringView number(text);
    // "5551234567" becomes "(555) 123-4567". Shorter texts leave their groups short or empty, but
    // the punctuation stays.
    return u'(' % number.left(3) % ") " % number.mid(3, 3) % u'-' % number.mid(6, 4);
}

QString money(const QString& text) {
    if (text.trimmed().isEmpty()) return "$0.00";
    const auto amount = PlainCurrency(text);
    if (!amount) return text;
    const QString shown = FixedText(*amount);
    // A minus sign becomes brackets: "-12.50" is shown as "($12.50)".
    return shown.startsWith(u'-') ? "($" + shown.mid(1) + u')' : u'$' + shown;
}

QString hideLastMinute(const QString& text) {
    const auto [date, time] = SplitDateTime(text);
    // A time of 23:59 is left out, whatever its seconds. For an unreadable text the hour is -1, so
    // the text itself is returned.
    return time.hour() == 23 && time.minute() == 59 ? DateText(date) : text.trimmed();
}

} // namespace

Domain DomainNamed(const QString& name) {
    static const QHash<QString, Domain> domains{
        {"MONEY", Domain::Money},        {"PHONE", Domain::Phone},       {"PHONEEXT", Domain::PhoneExt},
        {"PHONEEXT5", Domain::PhoneExt}, {"FLOAT2", Domain::Float2},     {"SSN", Domain::SSN},
        {"NOBLANK", Domain::NoBlank},    {"YESBLANK", Domain::YesBlank}, {"TBYESBLANK", Domain::TBYesBlank},
        {"YESNO", Domain::YesNo},        {"NUMBER", Domain::Number},     {"HIDE235900", Domain::HideTime},
        {"TIME", Domain::Time},          {"MONTH", Domain::Month},
    };
    // Blanks and letter case don't matter; an unknown name gives None, which leaves texts
    // unchanged.
    return domains.value(name.trimmed().toUpper(), Domain::None);
}

QString DomainFormat(Domain domain, const QString& text) {
    switch (domain) {
    case Domain::None:
    case Domain::TBYesBlank: return text;
    case Domain::Money: return money(text);
    case Domain::Phone: return text.isEmpty() ? text : phone(text);
    case Domain::PhoneExt:
        if (text.trimmed().isEmpty()) return {};
        // What follows the tenth character is the extension: "5551234567123" becomes "(555)
        // 123-4567 x123".
        return text.size() > 10 ? phone(text) + " x" + text.mid(10) : phone(text);
    case Domain::Float2: {
        const auto number = PlainCurrency(text);
        return number ? FixedText(*number) : text.trimmed();
    }
    case Domain::SSN: return text.left(3) + u'-' + text.mid(3, 2) + u'-' + text.mid(5, 4);
    // Zero is the case that shows here; for YesBlank it is the one left blank.
    case Domain::NoBlank: return QORStrToInt(text) ? QString() : "No";
    case Domain::YesBlank: return QORStrToInt(text) ? "Yes" : QString();
    case Domain::YesNo: return QORStrToInt(text) ? "Yes" : "No";
    case Domain::Number: return QString::number(QORStrToInt(text));
    case Domain::HideTime: return hideLastMinute(text);
    // Without a valid time this is empty.
    case Domain::Time: return TimeText(SplitDateTime(text).time);
    // "200507" becomes "07/2005"; a text of another length stays as it is.
    case Domain::Month: return text.size() == 6 ? text.mid(4) + u'/' + text.left(4) : text;
    }
    return text;
}
