/*
 * Looks for a billing profile with both this key and this customer, and rejects the field if there
 * is none, which includes a key that doesn't exist.
 */
#include "terms/billing_profile.h"

#include "controls/fields/key_edit.h"
#include "core/sql.h"
#include "database/database.h"

bool IsProfileOfAnother(TQORxEditKey& profile, const QString& customer) {
    if (db1.DoesTableRowExist("CustomerBillingProfile",
                              "BillingProfileKey = " + QuotedStr(profile.GetEditText()) + " AND CustomerKey = " + QuotedStr(customer)))
        return false;
    profile.Reject("This billing profile belongs to another customer. Please choose one of this customer's own.");
    return true;
}
