#pragma once

#include <QString>

// How an order stands: "Short 2/Assigned 1/In Progress 1". Where the office counts soft-booked people among the
// assigned ones, they aren't told apart.
QString ShortLabel(int needed, int assigned, int inProgress, bool countsSoftBooked);
