/*
 * Turns days, numbers and time card fields into the texts of the tab-separated interchange file,
 * and splits its lines into fields again. InterchangeHeader and Line cut the same sixteen places
 * to a length, so the order of the two lists must stay the same. Nothing is kept between calls.
 */
#include "timeslips/imports/time_activity.h"

#include "core/dates.h"

#include <cmath>

QString InterchangeHeader(int fields) {
    static const QStringList all = {"!TIMEACT",      "EMP",   "DATE",  "JOB",       "ITEM",      "NOTE",      "PROJ",      "DURATION",
                                    "BILLINGSTATUS", "PITEM", "BITEM", "REFERENCE", "INVOICE_1", "INVOICE_2", "INVOICE_3", "IS_CERTIFIED"};
    return all.mid(0, fields).join('\t');
}

QStringList InterchangeFields(const QString& line) {
    QStringList fields = line.split('\t');
    // A tab at the end of the line leaves one blank field. split gives at least one part, so
    // last() holds even for an empty line.
    if (fields.last().isEmpty()) fields.removeLast();
    for (QString& field : fields)
        if (field.size() > 1 && field.startsWith('"') && field.endsWith('"')) field = field.mid(1, field.size() - 2);
    return fields;
}

QString ShortText(double number) { return QString::number(number, 'g', 15); }

QDate DayWorked(const QString& text) {
    if (InvalidDate(text, true)) return {};
    const QDate day = QORStrToDate(text);
    return text.count(u'/') > 1 ? day : WithYearNear(day, {}, QDate::currentDate(), true);
}

double RoundTo2Decimals(double number) {
    // 2.345 becomes 234500000, with 500100 added 235000100, and the whole division leaves 235.
    const long long hundredMillionths = std::llround(number * 1e8); // what binary fractions miss is gone here
    return double((hundredMillionths + 500'100) / 1'000'000) / 100;
}

QString TimeActivity::Line(int fields) const {
    return QStringList{"TIMEACT", employee, date,     customer,  payRate,  note,     assignment, units,
                       status,    payCode,  billRate, reference, invoice1, invoice2, invoice3,   certified}
        .mid(0, fields)
        .join('\t');
}
