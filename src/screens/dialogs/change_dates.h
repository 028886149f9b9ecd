#pragma once

#include "core/dates.h"

#include <QDateTime>
#include <optional>

// Another day for several things at once, or so many days more.
struct DateChange {
    QDate day; // invalid: days counts
    int days = 0;
    QDateTime apply(const QDateTime& old) const { return day.isValid() ? OnTheWall(day, old.time()) : old.addDays(days); }
};

enum class ChangedDates { EstimatedEnds, Tasks };
std::optional<DateChange> AskDateChange(ChangedDates what); // none: cancelled
