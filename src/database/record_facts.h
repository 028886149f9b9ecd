#pragma once

#include "database/database.h"

// Short questions about a record that many screens ask.

// Whether the user may see the record of a branch: EM employee, CBP billing profile, DV division, CT contact, OM
// order, OA assignment. Tells the user when not. Records without a branch are open to all.
bool CheckBranchSecurity(const QString& context, const QString& id);
bool IsOfAnotherBranch(const QString& context, const QString& id); // the same, but the user isn't told

// An order is closed once it has an actual end; a reason without a day means today (OrderMaster_Kept).
bool IsClosedOrder(const QString& orderID);
bool OrderTakesPeople(const QString& orderID); // false: it is closed, and the user has been told

bool EmployeeHasPayrollHistory(const QString& employeeID);
bool AnyBillingDataForCust(const QString& customerID);

QString PRTaxGroupKeyFromBranchID(const QString& branchID);
QString GetZentraMATCHKeyFromOrder(const QString& orderID); // empty: it has no match yet
