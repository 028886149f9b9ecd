/*
 * Stores a candidate's answer and finds the contact of a career order. Store makes sure there is a
 * calendar item, records the answer against it in the same transaction, and tells the listeners
 * only after the commit, so that they reload what is really stored.
 */
#include "orders/career/offer_answer.h"

#include "core/sql.h"
#include "database/stored_procedure.h"
#include "screens/records/record_changes.h"

void OfferAnswer::Store() const {
    Transaction transaction;
    QString done = item;
    // A new item is created under the order's owner and the current time, not the date of the
    // answer; the command's result serves as its AgendaID.
    if (done.isEmpty()) {
        const QString owner = db1.ExecuteCommand("SELECT User_Owner FROM OrderMaster WHERE Order_ID = " + QuotedStr(order));
        done = db1.ExecuteCommand(QString("EXECUTE QOROM_CREATE_CAREER_AGENDA %1, %2, %3, %4, %5, 'MO'")
                                      .arg(QuotedStr(order), QuotedStr(employee), QuotedStr(contact),
                                           SQLDateTime(QDateTime::currentDateTime()), QuotedStr(owner)));
    }
    TStoredProcedure answer("CareerOrderOfferResponse");
    answer["AgendaID"].SetAsString(done);
    answer["OrderID"].SetAsString(order);
    answer["EmployeeID"].SetAsString(employee);
    answer["ContactID"].SetAsString(contact);
    answer["AssignState"].SetAsInteger(state);
    answer["Date"].SetAsDateTime(date);
    answer["SalaryAccepted"].SetAsFloat(salary.toDouble());
    answer["ActualFee"].SetAsFloat(fee.toDouble());
    answer["Additional"].SetAsString(reason);
    answer["Comment"].SetAsString(QuotedStr(dquote(comment))); // the procedure takes a literal
    answer["ConvertedAssignment"].SetAsInteger(isConverted);
    answer.Execute();
    transaction.commit();
    recordChanges.Tell("OrderCareer", order);
    recordChanges.Tell("Planner");
    recordChanges.Tell("History");
}

// An empty result is a case callers must expect: the process manager then leaves out its contact
// page.
QString ContactOfCareerOrder(const QString& orderID) {
    TStoredProcedure contact("OM_CAREER_GET_CONTACT");
    contact["OrderID"].SetAsString(orderID);
    contact.Execute();
    return contact["ContactID"].GetAsString().trimmed();
}
