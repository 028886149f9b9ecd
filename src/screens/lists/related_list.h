#pragma once

#include "screens/forms/list_form.h"
#include "screens/openers.h"

#include <span>

// What hangs on a record: an employee's education, a customer's divisions, an order's assignments. One window shows
// all of these lists; a row of a table says what a list is called, what fills it and what its rows open.
struct RelatedList {
    const char* screen;  // "VW68"
    const char* caption; // "Employee Education - %1"; %1: the owner's name, %2: its key
    const char* procedure;
    TQORContext owner;                    // whose; the procedure gets its key
    const char* record;                   // the screen that a row opens
    bool offersNew = false;               // and that "New" opens for the owner
    TQORContext rows = TQORContext::Link; // whose actions the rows offer
    bool hidden = false;                  // has a box for hidden items
};
std::span<const RelatedList> RelatedLists();

void ShowRelatedList(const Opening& list); // of the record that the opening names as owner
void RegisterRelatedLists();
