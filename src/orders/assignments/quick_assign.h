#pragma once

#include <QString>

// Offers an order to an employee, unless something speaks against it. True when an answer was stored.
bool QuickAssign(const QString& orderID, const QString& employeeID);
