#pragma once

#include "terms/recurrence.h"

#include <QTime>

// What is to be put on days of an order: so many people, for these hours.
struct ShiftPlan {
    int needed = 1; // 0 clears the days
    QTime from{8, 0}, to{8, 0};
    Recurrence days{};
    bool hasRange = true; // else these days of whichever week is chosen

    int Minutes() const; // it may pass midnight
    bool IsDefined() const { return needed < 1 || Minutes() > 0; }
    QString Text() const; // "2 people from 8:00 AM to 4:30 PM (8:30)"
};

// Whose days they are.
struct PlannedDays {
    QString order;
    bool ofMatch = false; // not those that people work on, but days that its match looks for
};
// On all of these days or, when the user gives up half way, on none of them. Asks what becomes of the people of a day
// that has some.
void PutOnDays(const PlannedDays& whose, const ShiftPlan& plan, const QList<QDate>& days);
void RemoveDay(const PlannedDays& whose, const QDate& day);
void RemoveAllDays(const PlannedDays& whose);
