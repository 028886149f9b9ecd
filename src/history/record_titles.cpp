/*
 * Maps the letters of a record to the kind whose history it shares, and builds the titles of
 * history windows from names in the database. The three title functions differ in detail and in
 * what an unsupported kind gives: NotesTitle an empty string, the other two "Call Report". Each
 * call may run queries, so titles are best fetched once per record.
 */
#include "history/record_titles.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_context.h"

using enum TQORContext;

TQORContext HistoryContext(const QString& letters) {
    if (letters.compare("BP", Qt::CaseInsensitive) == 0) return Customer;
    const TQORContext kind = StringToQORContext(letters);
    // Career orders share the history of orders; IsCareerOrder tells them apart again by the
    // stored type.
    return kind == CareerOrder ? Order : kind;
}

static QString divisionName(const QString& key) {
    return db1.ExecuteCommand(QString("SELECT Division_Name FROM DivisionMaster WHERE Division_ID = ") + QuotedStr(key));
}

bool IsCareerOrder(const QString& orderID) {
    // Any type but "T" counts as a career order, an empty one included.
    return db1.ExecuteCommand(QString("SELECT OrderType FROM OrderMaster WHERE Order_ID = ") + QuotedStr(orderID)) != "T";
}

static QString whoWorksWhere(const QString& assignment) {
    // The assignment leads to both names: its employee through RelatedKey, its customer through
    // CustomerName.
    return QString("%1 at %2").arg(EmployeeNameFromID(RelatedKey(Assignment, assignment, Employee)), CustomerName(Assignment, assignment));
}

QString NotesTitle(TQORContext context, const QString& key) {
    switch (context) {
    case Employee: return QString("Employee - ") + EmployeeNameFromID(key);
    case Customer: return QString("Customer - ") + CustomerName(context, key);
    case Division: return QString("Division - ") + divisionName(key);
    case Contact: return QString("Contact - ") + ContactName(key);
    case Order: return (IsCareerOrder(key) ? "Career Order - " : "Order - ") + CustomerName(context, key);
    case Assignment: return QString("Assignment - ") + whoWorksWhere(key);
    default: break;
    }
    return {};
}

QString HistoryTitle(TQORContext context, const QString& key) {
    switch (context) {
    case Employee: return EmployeeName(key);
    case Customer: return CustomerName(context, key);
    case Division: return CustomerName(context, key) + " - " + divisionName(key);
    case Contact: return ContactName(key);
    case Order: return QString("Order ") + key;
    case Assignment: return QString("Assignment ") + key;
    default: break;
    }
    return "Call Report";
}

QString EntryTitle(TQORContext context, const QString& key) {
    // Handled first, as HistoryTitle would give only the assignment's number.
    if (context == Assignment) return whoWorksWhere(key);
    return HistoryTitle(context, key) + (context == Order ? QString(" - ") + CustomerName(context, key) : QString());
}
