#pragma once

#include <QDate>
#include <QDateTime>
#include <QString>

// Hours and days of assignments.
double JustCalcScheduledHours(double weeklyHours, const QDate& start, const QDate& end); // for all weeks between

struct ScheduleSpan {
    QDateTime first, last; // not valid when nothing is scheduled
};
ScheduleSpan GetFirstLastAdvancedScheduleAssignmentDates(const QString& assignmentID, const QString& employeeID);

QDate LastDayOfPreviousTimecardWeek();
