#pragma once

#include <QMap>
#include <QString>

// A line of a check that is written by hand: the values of its columns, as fields load them.
struct CheckLine : QMap<QString, QString> {
    using QMap::QMap;
};

// Asks for a line; false when the user gives up. An empty one is new.
bool EditEarnings(CheckLine& line, const QString& branch, const QString& taxGroup);
bool EditTax(CheckLine& line);
bool EditDeduction(CheckLine& line);
