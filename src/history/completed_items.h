#pragma once

#include "screens/history/new_entry.h"

// What becomes of items of the calendar that are done.

// Done together with another one, whose entry this is. Where that has no words, each keeps its own.
void CompleteToo(const QString& planner, NewEntry entry);

// It is about nobody, in whose history it could stand: what came of it stays with the item.
void CompleteAlone(const QString& planner, const NewEntry& entry);

// A candidate's state follows from what was done; his fall-off leaves the order without him.
void CompleteCareerStep(const NewEntry& entry);
