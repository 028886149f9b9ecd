#pragma once

#include <QDate>
#include <QString>
#include <vector>

// When an employee is available on one day, in quarters of an hour. What runs over midnight belongs to the day on which
// it begins.
class DayAvailability {
public:
    struct Period { // from the day's midnight on; it may have begun the day before, and end the day after
        int from, to;
        bool startsBefore() const { return from < 0; }
    };

    DayAvailability(const QString& employeeID, const QDate& day); // reads it
    const QDate& day() const { return day_; }
    std::vector<Period> periods() const;
    void Put(const Period& period, bool available);
    void Save() const; // the day, and how it goes on after midnight

private:
    QString employeeID_;
    QDate day_;
    QString mask_;    // the day before, the day and the day after: "A" is available
    QString nextDay_; // what else there is on the day after
};
