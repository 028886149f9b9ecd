#pragma once

#include <QDateTime>
#include <QStringList>

int MinutesIn(const QString& text); // "2 Hours", "10 minutes before start"

// How long before an appointment its alarm rings: "No Alarm", "0 Minutes", ... "2 Days".
QStringList AlarmChoices();
QDateTime AlarmTime(const QDateTime& start, int choice);         // null without an alarm
int AlarmChoice(const QDateTime& start, const QDateTime& alarm); // 0 also for one that isn't offered

// The end that is as far from the new start as it was from the old one, or the same if only now it comes after the start.
QDateTime MovedEnd(const QDateTime& oldStart, const QDateTime& oldEnd, const QDateTime& newStart);

// An appointment as it is stored: it ends within its day.
struct AppointmentTime {
    QDateTime start;
    int minutes;
};
AppointmentTime WithinItsDay(const QDateTime& start, const QDateTime& end);

int DefaultAppointmentLength(); // in minutes, as the workstation has it
