#pragma once

#include <QDate>
#include <QString>

#include <initializer_list>

class TQORxEditKey;

// What an order that is made from the job library has of its own; the rest is that of the one that it is copied from.
struct LibraryJob {
    QString quantity, description, payRate, billRate;
    QString start, schedule, reason;
    QDate end;
    QString division, contact; // for whom; none: for the same customer
};

// A contact of another division has no part in the order.
void ClearForeignContacts(const QString& division, std::initializer_list<TQORxEditKey*> contacts);
