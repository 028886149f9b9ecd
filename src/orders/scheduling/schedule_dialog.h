#pragma once

#include "orders/scheduling/shift_plan.h"

// Lets the user say how many people are needed, when and on which days, and puts that on them. The day is proposed;
// `plan` is what he has said last, and is kept for the next time.
void AskForSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan);
