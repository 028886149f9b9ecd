#pragma once

#include <QString>
#include <functional>

// Without an id it is a new customer; `added` is told his key.
void LoadCustomerMasterForm(const QString& customerID, const std::function<void(const QString& key)>& added = {});
