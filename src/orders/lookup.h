#pragma once

#include "terms/requests.h"

// The list of open orders or assignments; an open one changes to what is wanted.
void LoadOrderAssignmentLookup(bool assignments = false);

std::optional<ChosenOrder> PickOrder(const ChooseOrder& wanted);
