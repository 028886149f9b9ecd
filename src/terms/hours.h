#pragma once

#include <QDate>
#include <QDateTime>
#include <QString>

#include <map>
#include <set>
#include <vector>

// A person's hours and an order's days. People write what they declare and where somebody works; the database works
// out what is left of it, and nobody else writes that.

// All hours that an employee has left, as they will be once they are saved.
class DeclaredHours {
public:
    explicit DeclaredHours(const QString& employeeID); // reads them

    struct Period { // within one day; the next one may begin where it ends
        QDateTime from, to;
    };
    std::vector<Period> periods() const;
    static std::vector<Period> Without(const std::vector<Period>& work, std::vector<Period> free); // what it leaves of them
    void Put(const QDateTime& from, const QDateTime& to, bool available);
    void Clear(const QDate& day = {}); // no day: all of them. Shifts stay

    bool Changed() const { return !cleared_.empty() || allCleared_ || masks_ != saved_; }
    void Save(); // what was changed here: hours under a shift stay declared, and so does what a colleague has entered

private:
    friend class DayAvailability;
    QString mask(const QDate& day) const;
    QString changes() const;

    QString employeeID_;
    std::map<QDate, QString> masks_, saved_; // quarters of an hour, "A" is available; days without any are left out
    std::set<QDate> cleared_;
    bool allCleared_ = false;
};

// One day of them. What runs over midnight belongs to the day on which it begins.
class DayAvailability {
public:
    struct Period { // in quarters from the day's midnight on; it may have begun the day before, and end the day after
        int from, to;
        bool startsBefore() const { return from < 0; }
    };

    DayAvailability(DeclaredHours& hours, const QDate& day);
    std::vector<Period> periods() const;
    void Put(const Period& period, bool available);
    void Keep(); // among the others, to be saved with them

private:
    DeclaredHours* hours_;
    QDate day_;
    QString mask_, kept_; // the day before, the day and the day after
};

// One day of an order with the places on it. An order without any has a weekly schedule.
struct OrderDay {
    QDateTime start;
    int minutes = 0, needed = 0, filled = 0;
};
std::vector<OrderDay> OrderDays(const QString& orderID);

// All days of an order in short; places, people and what is short count from today on.
struct OrderSchedule {
    QDateTime start; // not valid: a weekly schedule
    QDate last, nextOpen;
    bool varies = false; // the days need different numbers of people
    int needed = 0, places = 0, assigned = 0, open = 0;
    double hours = 0; // for one person
};
OrderSchedule ScheduleOf(const QString& orderID);

// An assignment works on a day of its order. The server refuses a day that is full or gone, and says so.
void PutOnDay(const QString& assignmentID, const QString& orderID, const QDateTime& start);
void PutOnMatchingDays(const QString& assignmentID, const QString& orderID, const QString& employeeID);
void TakeOffDay(const QString& assignmentID, const QString& orderID, const QDateTime& start);
double HoursOnDays(const QString& assignmentID); // on all days together
