#pragma once

#include "terms/rates.h"

#include <QDate>
#include <QStringList>
#include <optional>

// What is asked before several assignments of an order are changed together. Nothing: cancelled. Each window stays open while
// somebody else is at work on one of them.

// New rates, or so much more than each has now. Overtime and double time are paid as the regular pay says; all
// rates stay unless they are given.
struct RateChange {
    bool adjusts = false;
    std::optional<Currency> pay;
    std::array<std::optional<Currency>, 3> bill{};

    bool ChangesAny() const;  // 0 is a new rate, but no adjustment
    QString Settings() const; // for an UPDATE
};
std::optional<RateChange> AskRateChange(const QStringList& assignments);

std::optional<QString> AskEnd(const QStringList& assignments, const QDate& proposed = QDate::currentDate()); // the settings for an UPDATE
std::optional<QString> AskPurchaseOrder(const QStringList& assignments, const QString& before);

// False: there are none, or somebody is at work on one, which the user is told. To be asked before he types anything, too.
bool AreFree(const QStringList& assignments);

// Assignments that shall last from one time to another, both as SQL. False: some of these people work elsewhere in what is new of
// it, and the user thinks again. Where an order has days, only these count.
bool MayLast(const QStringList& assignments, const QString& from, const QString& until);

// All of them, or none; those who show them hear of it. False: they aren't free.
bool ChangeAssignments(const QStringList& assignments, const QString& settings);
bool DeleteAssignments(const QStringList& assignments);

// An assignment keeps what its order had agreed when it was made. Where that changes, those who have the same may follow.
class Followers {
public:
    struct Change {
        QString column, value; // its new one, as SQL
    };
    Followers(const QString& orderID, const QList<Change>& changes); // before the order is saved
    void Offer() const;                                              // after it

private:
    QString order_;
    QList<std::pair<Change, QStringList>> all_; // with the assignments
};

// After an order has got its first days: who worked there by the week would stand on none of them, and look free.
void OfferDaysToPeople(const QString& orderID);

// What follows from another estimated end, for an UPDATE; whole weeks count, as on the assignment itself.
QString HoursUntil(const QString& end);
