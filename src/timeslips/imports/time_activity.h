#pragma once

#include "core/money.h"

#include <QDate>
#include <QString>
#include <QStringList>

// The interchange file that time cards are imported from: a header, then lines of fields between tabs, known by their
// places.
QString InterchangeHeader(int fields);              // 10, 11, 12 or 16 of them
QStringList InterchangeFields(const QString& line); // without the quotes around them

QString ShortText(double number); // 7.5
inline QString ShortText(Currency amount) { return ShortText(amount.toDouble()); }
QDate DayWorked(const QString& text);   // in January, 12/29 was last year; invalid: it is no date
double RoundTo2Decimals(double number); // 2.345 is 2.35, 2.3449 is 2.34; a negative one goes towards 0

// What one day or week of somebody is worth under one pay code. Texts are as they will stand in the file.
struct TimeActivity {
    QString employee, date, customer, payRate, note, assignment, units, status, payCode, billRate, reference, invoice1, invoice2, invoice3,
        certified;

    QString Line(int fields) const;
};
