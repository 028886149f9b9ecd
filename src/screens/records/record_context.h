#pragma once

#include "controls/context.h"

// Who made a record and when it was changed last.
struct CreationData {
    QString user, created, modified; // dates as mm/dd/yyyy
};
CreationData ReadCreationData(const QString& letters, const QString& key); // empty for kinds that keep none

QString TableOf(TQORContext kind); // the main one

// A record that another one names: the division, the customer or the employee of an assignment. The record itself
// when its own kind is wanted; empty when there is none.
QString RelatedKey(TQORContext kind, const QString& key, TQORContext wanted);

bool RecordExists(TQORContext kind, const QString& key);
bool StillExists(TQORContext kind, const QString& key); // false: tells the user, and the lists that still show it

// What a list of a record's assignments, or of an employee's career orders, lacks, to be said after its count: ", and 2 of
// other branches". Else empty.
QString RowsElsewhere(TQORContext rows, TQORContext owner, const QString& key);

// "Ann Smith" for an employee or a contact; a customer's name for all that belongs to a customer.
QString EmployeeName(const QString& employeeID);
QString EmployeeNameFromID(const QString& employeeID); // "Ann B Smith"
QString ContactName(const QString& contactID);
QString CustomerName(TQORContext kind, const QString& key);
QString NameOf(TQORContext kind, const QString& key); // of any record; "Ann Smith at Acme" for an assignment
