#pragma once

#include <QHash>
#include <QSet>
#include <QString>
#include <QStringList>

// An assignment as files of time cards name it: by its whole number.
struct NamedAssignment {
    QString number, id, employee, customer, jobTitle; // "Doe, Jane", "Acme / Warehouse"
    QString regular, overtime, doubletime;            // pay rates
};

// A file names a few hundred assignments many times over; they are read together.
QHash<QString, NamedAssignment> AssignmentsNumbered(const QStringList& numbers); // by number; what is none is left out
NamedAssignment AssignmentOf(const QString& id);                                 // empty when there is none
QSet<QString> AllPayCodes();                                                     // in capitals

QString WholeNumber(const QString& text); // "0042" is 42; empty when it is no whole number of 0 or more
