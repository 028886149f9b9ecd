#pragma once

#include <QString>

class ResultSet;
class TStoredProcedure;

// To whom an entry was mailed, or a calendar item shall be: the people around its record, and further addresses.
struct MailedTo {
    bool employee = false, contact = false, customer = false, division = false;
    bool caller = false, reportTo = false, supervisor = false; // the contacts of an order
    QString others;                                            // with ";" between them

    static QString Columns(); // for a SELECT; Read finds them by name
    void Read(const ResultSet& row);
    void PassTo(TStoredProcedure& procedure) const;
    QString Assignments() const; // of an UPDATE

    // Of these, whoever had got it before or gets it now.
    MailedTo Reached(const MailedTo& before, const MailedTo& now) const;

    bool operator==(const MailedTo&) const = default;
};
