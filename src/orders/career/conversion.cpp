/*
 * Moves temporary work into a career order as part of that order's save. Store() receives the new
 * order's key, places an assignment's employee and then, if asked, ends the old work. Stored()
 * tells other screens, and Finish() empties work_ before asking about what is left. Both need
 * work_ still filled, so Finish() comes last; Agree() has to come before Store() to have an
 * effect.
 */
#include "orders/career/conversion.h"

#include "core/dates.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "orders/assignments/ended_order.h"
#include "orders/career/offer_answer.h"
#include "screens/history/new_entry.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <utility>

static void endWork(const char* table, const char* key, const QString& id, const WorkToConvert::Ending& ending, TQORContext kind,
                    const QString& note) {
    // The values go in through one arg() call, so a "%5" typed into the comment stays text instead
    // of being replaced in a later pass. No transaction is opened here: the update and its history
    // entry belong together in the caller's.
    db1.Execute(QString("UPDATE %1 SET End_Actual_Date = %2, End_Actual_Reason = %3, End_Actual_Comment = %4 "
                        "WHERE %5 = %6")
                    .arg(table, SQLDate(QDate::currentDate()), NULLorQuotedStr(ending.reason), NULLorQuotedStr(ending.comment), key,
                         QuotedStr(id)));
    NewEntry entry{.comment = note, .event = "GC", .method = "W", .mood = "A"};
    entry.links[kind] = id;
    entry.Insert();
}

void EndTemporaryOrder(const QString& orderID, const WorkToConvert::Ending& ending, const QString& note) {
    Transaction transaction;
    endWork("OrderMaster", "Order_ID", orderID, ending, TQORContext::Order, note);
    transaction.commit();
    // Told after the commit, so that a screen that reloads finds the end date stored.
    recordChanges.Tell("OrderMaster", orderID);
}

QString ConvertedWork::From() const {
    if (!Any()) return {};
    return OfAssignment() ? " from Assignment " + work_.assignment : " from Temp Order " + work_.order;
}

ConvertedWork::Employee ConvertedWork::Who() const {
    const ResultSet row =
        db1.Query("SELECT Employee_ID, Start_DateTime FROM OrderAssignment WHERE Assignment_ID = " + QuotedStr(work_.assignment));
    return {row.value(0, 0), QORStrToDate(row.value(0, 1))};
}

void ConvertedWork::Agree(const QDate& start, Currency salary, Currency fee) {
    start_ = start;
    work_.salary = salary;
    work_.fee = fee;
}

void ConvertedWork::Store(const QString& key) {
    if (!Any()) return;
    if (OfAssignment()) place(key);
    // Without a wanted ending the employee is still placed, but the assignment stays open.
    if (!work_.ending.wanted) return;
    if (OfAssignment())
        endWork("OrderAssignment", "Assignment_ID", work_.assignment, work_.ending, TQORContext::Assignment,
                "Assignment converted to Career Order.");
    else
        endWork("OrderMaster", "Order_ID", work_.order, work_.ending, TQORContext::Order, "Temp Order converted to Career Order.");
}

// The match goes along, with him alone.
void ConvertedWork::place(const QString& careerOrder) const {
    const Employee who = Who();
    if (const QString match = GetZentraMATCHKeyFromOrder(work_.order); !match.isEmpty()) {
        db1.Execute("EXECUTE QOROM_CopyZentraMATCHToOrder " + QuotedStr(match) + ", " + QuotedStr(careerOrder));
        // The key is looked up by the career order after the procedure has run, so the people
        // replaced are those of the match found there.
        db1.Execute(QString("DELETE FROM ZMDetail WHERE ZentraMATCHKey = %1 "
                            "INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) SELECT %1, %2")
                        .arg(QuotedStr(GetZentraMATCHKeyFromOrder(careerOrder)), QuotedStr(who.id)));
    }
    // An agreed start of 1 June wins over an assignment begun on 3 March; without a valid agreed
    // date, 3 March is used.
    OfferAnswer{.order = careerOrder,
                .employee = who.id,
                .contact = ContactOfCareerOrder(careerOrder),
                .date = {start_.isValid() ? start_ : who.start, QTime::currentTime()},
                .salary = work_.salary,
                .fee = work_.fee,
                .comment = "Career Order converted from assignment",
                .isConverted = true}
        .Store();
}

void ConvertedWork::Stored(bool) {
    if (!Any()) return;
    HistoryStartJob("1");
    recordChanges.Tell("OrderMaster", work_.order);
    if (OfAssignment()) recordChanges.Tell("OrderAssignment", work_.assignment);
}

void ConvertedWork::Finish() {
    // Once work_ is empty, Any() is false and a later save neither places nor ends anything again.
    const WorkToConvert done = std::exchange(work_, {});
    if (!done.ending.wanted) return;
    done.assignment.isEmpty() ? OfferToEndAssignments(done.order) : AskToEndTemporaryOrder(done.order);
}
