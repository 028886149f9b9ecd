/*
 * Answers questions about a record from its kind and key: its table, its creation stamps, whether
 * it exists, which records it belongs to and what it is called. RelatedKey and RecordExists build
 * their statements from TableOf and columnOf, so these two must agree for each kind. CustomerName
 * and NameOf go through RelatedKey to reach the customer or employee behind a record. StillExists
 * also sends news through recordChanges, so that lists can drop a record that is gone.
 */
#include "screens/records/record_context.h"

#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/record_facts.h"
#include "screens/records/record_changes.h"

// Walks the list until the letters match, in either case; letters that are not in it give an empty
// answer without a query.
CreationData ReadCreationData(const QString& letters, const QString& key) {
    struct Source {
        const char *letters, *table, *key;
        bool stampOnly = false; // one column Creation holds it all
    };
    static const Source sources[] = {
        {"EM", "EmployeeMaster", "Employee_ID"},
        {"CM", "CustomerMaster", "Customer_ID"},
        {"DV", "DivisionMaster", "Division_ID"},
        {"CT", "ContactMaster", "Contact_ID"},
        {"CR", "ContactCallReport", "Call_ID"},
        {"OM", "OrderMaster", "Order_ID"},
        {"AV", "VendorAffiliated", "Vendor_ID"},
        {"OA", "OrderAssignment", "Assignment_ID"},
        {"BP", "CustomerBillingProfile", "CustomerKey"},
        {"PM", "RAVL_AssignmentMerit", "Merit_ID", true},
        {"PS", "RAVL_EmployeeSatisfaction", "Satisfaction_ID", true},
        {"BK", "BankMaster", "Bank_RTN", true},
    };
    for (const Source& source : sources) {
        if (letters.compare(QLatin1String(source.letters), Qt::CaseInsensitive) != 0) continue;
        // Style 101 is mm/dd/yyyy.
        const QString columns = source.stampOnly ? "Creation"
                                                 : "CONVERT(VARCHAR(15), CreateDatetime, 101), CreateUser, "
                                                   "CONVERT(VARCHAR(15), ModifyDatetime, 101)";
        const ResultSet row = db1.Query(QString("SELECT %1 FROM %2 WHERE %3 = %4")
                                            .arg(columns, QLatin1String(source.table), QLatin1String(source.key), QuotedStr(key)));
        // The one stamp serves as created and as modified, and the user stays empty.
        if (source.stampOnly) return {{}, row.value(0, 0).left(19), row.value(0, 0).left(19)};
        // The query yields created, user, modified, but the struct wants the user first, hence 1,
        // 0, 2.
        return {row.value(0, 1), row.value(0, 0), row.value(0, 2)};
    }
    return {};
}

// Order and CareerOrder share a column, so RelatedKey takes a key of one as a key of the other. A
// link has no column.
static QString columnOf(TQORContext kind) {
    switch (kind) {
    case TQORContext::Employee: return "Employee_ID";
    case TQORContext::Customer: return "Customer_ID";
    case TQORContext::Division: return "Division_ID";
    case TQORContext::Contact: return "Contact_ID";
    case TQORContext::Order:
    case TQORContext::CareerOrder: return "Order_ID";
    case TQORContext::Assignment: return "Assignment_ID";
    case TQORContext::Link: break;
    }
    return {};
}

QString TableOf(TQORContext kind) {
    // The kind's number is the index, so the names must stand in the order of TQORContext, and a
    // new kind needs an entry here.
    const char* const tables[] = {
        "", "EmployeeMaster", "CustomerMaster", "DivisionMaster", "ContactMaster", "OrderMaster", "OrderAssignment", "OrderMaster"};
    return QLatin1String(tables[int(kind)]);
}

QString RelatedKey(TQORContext kind, const QString& key, TQORContext wanted) {
    // An empty key comes back at once, so calls can be nested without checking the result of the
    // inner one.
    if (columnOf(kind) == columnOf(wanted) || key.isEmpty()) return key;
    // A contact reaches its customer in two steps: the division from ContactMaster, then the
    // customer from DivisionMaster. When the first finds nothing, the second returns its empty key
    // without a query.
    if (kind == TQORContext::Contact && wanted == TQORContext::Customer)
        return RelatedKey(TQORContext::Division, RelatedKey(kind, key, TQORContext::Division), wanted);
    // One step reads the wanted column from the record's own row. For assignment A7 and its
    // employee this is SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = 'A7', so the
    // table of `kind` must have the wanted column.
    return db1
        .ExecuteCommand(QString("SELECT %1 FROM %2 WHERE %3 = %4").arg(columnOf(wanted), TableOf(kind), columnOf(kind), QuotedStr(key)))
        .trimmed();
}

bool RecordExists(TQORContext kind, const QString& key) {
    const QString table = kind == TQORContext::CareerOrder ? "OrderCareer" : TableOf(kind); // only those have a row there
    // The kind is tested first, because a link has neither table nor column to ask for.
    return kind != TQORContext::Link && db1.DoesTableRowExist(table, columnOf(kind) + " = " + QuotedStr(key.trimmed()));
}

bool StillExists(TQORContext kind, const QString& key) {
    // A link has nothing that could be looked up, so it always counts as existing.
    if (kind == TQORContext::Link || RecordExists(kind, key)) return true;
    // When the branch check refuses the record, the answer is false without the message and the
    // news below, which are meant for a record that is gone.
    if (!CheckBranchSecurity(ContextLetters(kind), key)) return false;
    showError("This record no longer exists. Another user may have deleted it.");
    recordChanges.Tell(TableOf(kind), key);
    return false;
}

QString RowsElsewhere(TQORContext rows, TQORContext owner, const QString& key) {
    // Career orders are counted only for an employee, assignments for any owner.
    const bool isCareer = rows == TQORContext::CareerOrder && owner == TQORContext::Employee;
    // With the filter NONE no branch is hidden, so there is nothing to add and the count is not
    // asked for.
    if ((rows != TQORContext::Assignment && !isCareer) || db1.Config(Key::BranchFilter) == u"NONE") return {};
    // A row counts as one of another branch when its order or its employee can't be found in the
    // main table. The L in %L1 groups the digits by the locale: 1200 becomes 1,200 in American
    // English.
    const int count = QORStrToInt(db1.ExecuteCommand(QString("SELECT COUNT(*) FROM ") + (isCareer ? "OrderCareer" : "OrderAssignment") +
                                                     " WHERE " + columnOf(owner) + " = " + QuotedStr(key) +
                                                     " AND (Order_ID NOT IN (SELECT Order_ID FROM OrderMaster) OR "
                                                     "Employee_ID NOT IN (SELECT Employee_ID FROM EmployeeMaster))"));
    return count == 0 ? QString() : QString(", and %L1 of other branches").arg(count);
}

QString EmployeeName(const QString& employeeID) {
    return db1.ExecuteCommand(QString("EXECUTE ep_get_employee 'FULLNAME', ") + QuotedStr(employeeID));
}

QString EmployeeNameFromID(const QString& employeeID) {
    const ResultSet name =
        db1.Query("SELECT First_Name, Middle_Name, Last_Name FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(employeeID));
    // Doubled spaces, such as an empty middle name can leave, shrink to one.
    return name.joined(0, " ").simplified();
}

QString ContactName(const QString& contactID) {
    return db1.ExecuteCommand(QString("EXECUTE ep_get_contact 'NAME', ") + QuotedStr(contactID));
}

QString CustomerName(TQORContext kind, const QString& key) {
    // The procedure wants a customer's key, so that of another kind is translated first; a
    // customer's own key passes unchanged.
    return db1.ExecuteCommand(QString("EXECUTE ep_get_customer 'CUSTNAME', ") + QuotedStr(RelatedKey(kind, key, TQORContext::Customer)));
}

QString NameOf(TQORContext kind, const QString& key) {
    switch (kind) {
    case TQORContext::Employee: return EmployeeName(key);
    case TQORContext::Contact: return ContactName(key);
    case TQORContext::Assignment:
        return QString("%1 at %2").arg(EmployeeName(RelatedKey(kind, key, TQORContext::Employee)), CustomerName(kind, key));
    // Divisions and both kinds of orders come here and go by the name of their customer.
    default: return CustomerName(kind, key);
    }
}
