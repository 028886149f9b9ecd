#pragma once

#include <functional>

class PlannerPages;
struct PlannerItem;

// The records that the items of a calendar name open from the item's words and its pop-up, a shift's order by a double
// click too. Other items are the hours that an employee is available in: `availability` changes them.
void OfferPlannerLinks(PlannerPages& calendar, const std::function<void(const PlannerItem&)>& availability = {});
