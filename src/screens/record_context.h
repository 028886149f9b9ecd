#pragma once

#include <QColor>
#include <QString>

// The kinds of records, known by the two letters that begin the ids of their screens.
enum class TQORContext { Link, Employee, Customer, Division, Contact, Order, Assignment, CareerOrder };

TQORContext StringToQORContext(const QString& letters); // "EM" is Employee; unknown letters are Link

// Who made a record and when it was changed last.
struct CreationData {
    QString user, created, modified; // dates as mm/dd/yyyy
};
CreationData ReadCreationData(const QString& letters, const QString& key); // empty for kinds that keep none
