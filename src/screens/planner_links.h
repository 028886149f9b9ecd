#pragma once

#include <functional>

class PlannerPages;
struct PlannerItem;

// The records that the items of a calendar name open from the item's words and its pop-up. Those that name an
// employee are the hours he is available in: `availability` changes them.
void OfferPlannerLinks(PlannerPages& calendar, const std::function<void(const PlannerItem&)>& availability = {});

void OpenPlannerOrder(const PlannerItem& item); // what a double click on a shift does
