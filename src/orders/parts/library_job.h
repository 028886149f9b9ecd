#pragma once

#include <QDate>
#include <QString>

#include <initializer_list>

class ContactBox;
class OrderDivision;

// What an order that is made from the job library has of its own; the rest is that of the one that it is copied from.
struct LibraryJob {
    QString quantity, description, weeklyHours, payRate, billRate;
    QString start, schedule, reason;
    QDate end;
    QString division, contact; // for whom; none: for the same customer
};

// The order goes to whom the job is for. A contact of another division has no part in it.
void TakeCustomer(const LibraryJob& job, OrderDivision& owner, ContactBox& caller, std::initializer_list<ContactBox*> others);
