#pragma once

#include <QString>

void LoadCustomerMasterForm(const QString& customerID); // empty: a new customer
