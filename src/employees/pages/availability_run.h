#pragma once

#include "terms/recurrence.h"

#include <QTime>

class DeclaredHours;

// The same hours on several days.
struct AvailabilityRun {
    Recurrence days;
    int span = -1; // from the first day to the last; none yet
    QTime from, to;

    void Put(DeclaredHours& hours, const QDate& first) const; // also once more, from another day on
};

// Lets the user choose hours and days; false when he chooses none.
bool SetAvailability(DeclaredHours& hours, const QDate& day, AvailabilityRun& latest);
