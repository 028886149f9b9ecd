#pragma once

#include "timeslips/entry/assignment_selection.h"

#include <optional>

// The selection in a window of its own. Nothing when the user picks none.
std::optional<SelectedAssignment> SelectAssignment(const QString& search, const QString& branch = {},
                                                   const QString& customer = {});
