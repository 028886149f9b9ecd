#pragma once

#include <QString>
#include <functional>

// The list of open orders or assignments; an open one changes to what is wanted.
void LoadOrderAssignmentLookup(bool assignments = false);

// Lets the user choose an order for another screen. Nothing is told when he chooses none.
void PickOrder(const std::function<void(const QString& orderID)>& picked);
