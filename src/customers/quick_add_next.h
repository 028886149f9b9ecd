#pragma once

#include <QString>

struct NewCustomer {
    QString customerID, divisionID, billingProfileKey;
    QString contactID; // empty when nobody was added
};

// Tells that the customer is there and opens what the user wants to go on with.
void ContinueWithNewCustomer(const NewCustomer& added);
