#pragma once

#include "orders/scheduling/shift_plan.h"

#include <optional>

// Lets the user say how many people are needed, when and on which days, and puts that on them. The day is proposed;
// `plan` is what he has said last, and is kept for the next time. Gives the day on which it begins, if it has one.
std::optional<QDate> AskForSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan);
