#pragma once

#include <QString>

class LongWork;

// For those whom a match has found so far: the hours that each has left in the busiest week of the order. Only whose
// schedule is kept here stays. False: the user has stopped it.
bool WorkOutWeeklyHours(const QString& order, LongWork& work);
