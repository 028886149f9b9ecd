/*
 * Answers questions about single records by asking db1 afresh, and keeps no answer between calls.
 * The two functions that refuse something, for branch security and for closed orders, build on a
 * silent check and add the message to the user, so a caller needs only the returned bool.
 */
#include "database/record_facts.h"

#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"

#include <QHash>

// What the login may not see isn't in any answer: only the server's owner knows that it is there.
bool IsOfAnotherBranch(const QString& context, const QString& id) {
    // With the branch filter set to NONE no record counts as hidden, and the server isn't asked.
    if (db1.Config(Key::BranchFilter).compare(u"NONE", Qt::CaseInsensitive) == 0) return false;
    static const QHash<QString, QString> tables{{"EM", "EMPLOYEEMASTER"}, {"CBP", "CUSTOMERBILLINGPROFILE"},
                                                {"DV", "DIVISIONMASTER"}, {"CT", "CONTACTMASTER"},
                                                {"OM", "ORDERMASTER"},    {"OC", "ORDERMASTER"},
                                                {"OA", "ORDERASSIGNMENT"}};
    const QString table = tables.value(context);
    // An unknown context or a blank ID counts as not hidden, without a query.
    return !table.isEmpty() && !id.trimmed().isEmpty() &&
           db1.ExecuteCommand(QString("SELECT dbo.IsHidden('%1', dbo.LoginUser(), %2)").arg(table, QuotedStr(id.trimmed()))) == u"1";
}

bool CheckBranchSecurity(const QString& context, const QString& id) {
    if (!IsOfAnotherBranch(context, id)) return true;
    showError("You are not allowed to see this screen due to branch security settings");
    return false;
}

bool IsClosedOrder(const QString& orderID) {
    // An order without an actual end is open, since a comparison with NULL is never true; so is
    // one whose end is still ahead of the server's clock.
    return db1.DoesTableRowExist("OrderMaster", "Order_ID = " + QuotedStr(orderID) + " AND End_Actual_Date <= GETDATE()");
}

bool OrderTakesPeople(const QString& orderID) {
    if (!IsClosedOrder(orderID)) return true;
    showError("You can't assign someone to a closed order.");
    return false;
}

bool EmployeeHasPayrollHistory(const QString& employeeID) {
    return db1.DoesTableRowExist("DYNCLONE_SUMMARY_EMPLOYEE", "EmployeeKey = " + NULLorQuotedStr(employeeID));
}

bool AnyBillingDataForCust(const QString& customerID) {
    // Profiles alone don't count: the join needs at least one AR_DOCUMENT that refers to a profile
    // of the customer.
    return db1.DoesTableRowExist("CustomerBillingProfile BILL, AR_DOCUMENT DOC",
                                 "CustomerKey = " + NULLorQuotedStr(customerID) + " AND DOC.BillingProfileKey = BILL.BillingProfileKey");
}

QString PRTaxGroupKeyFromBranchID(const QString& branchID) {
    return db1.ExecuteCommand("SELECT PRTaxGroupKey FROM CFG_BranchProfile WHERE BRANCH_ID = " + QuotedStr(branchID.trimmed()));
}

QString GetZentraMATCHKeyFromOrder(const QString& orderID) {
    return db1.ExecuteCommand("SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey = " + QuotedStr(orderID));
}
