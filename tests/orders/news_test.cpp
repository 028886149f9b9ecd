/*
 * Checks which tables are announced as changed when orders and assignments are altered by screens,
 * mass changes and answered offers. Listeners put the table names into one shared set, which is
 * emptied before each case and then compared with the exact set expected, so news too many fails
 * as well as news too few. The cases run in order on one database: the mass deletion takes the
 * second assignment and leaves the first for the deletion after it.
 */
#include "core/sql.h"
#include "orders/assignments/mass_changes.h"
#include "orders/screens.h"
#include "schema/demo/cast.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/demo.h"
#include "support/heard.h"
#include "support/person.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <set>

// Lists and windows elsewhere show what hangs on orders and assignments: people's work, their history, what is planned.
TEST(OrderNews, ReachesWhoeverShowsWhatHasChanged) {
    const DemoSession session;
    RegisterOrderScreens();
    const Heard heard;
    const QString order = cast::openOrder;
    const QStringList assignments = db1.Query("SELECT Assignment_ID FROM OrderAssignment WHERE Order_ID = " + QuotedStr(order)).texts();
    // An empty field name skips the typing, as the deletion needs no change first.
    const auto in = [](const char* screen, const QString& record, const char* field, const QString& text, const char* command = "Save") {
        OpenScreen({.screen = screen, .record = record});
        TBForm& form = *OpenScreenWithID(screen);
        if (*field) Type(form, field, text);
        Click(form, command);
    };
    // The window handler must be in place before Request, which doesn't return until the dialog
    // has been answered.
    const auto answer = [](const auto& offer, const char* choice) {
        const InNextDialog window([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.fieldNamed(QString(choice))->SetEditText("1");
            Click(form, "Save");
        });
        Request(offer);
    };
    // Another division of the same customer, so the move leaves the customer as it is.
    const QString sister = db1.ExecuteCommand("SELECT MAX(OTHER.Division_ID) FROM OrderMaster OM, DivisionMaster OTHER WHERE "
                                              "OTHER.Customer_ID = OM.Customer_ID AND OTHER.Division_ID <> OM.Division_ID AND Order_ID = " +
                                              QuotedStr(order));
    const struct {
        const char* what;
        std::function<void()> happens;
        std::set<std::string> told;
    } cases[] = {
        {"an assignment is changed",
         [&] { in("OA02", assignments[0], "pdeUserDefined1", "Gate 4"); },
         {"EmployeeMaster", "OrderAssignment"}},
        {"several are", [&] { ChangeAssignments(assignments, "PurchaseOrder = '7'"); }, {"EmployeeMaster", "OrderAssignment"}},
        {"several are deleted", [&] { DeleteAssignments({assignments[1]}); }, {"EmployeeMaster", "History", "OrderAssignment", "Planner"}},
        {"one is deleted",
         [&] { in("OA02", assignments[0], "", "", "Delete"); },
         {"EmployeeMaster", "History", "OrderAssignment", "Planner"}},
        {"an order goes to another division",
         [&] { in("OM01", order, "pdeDivisionID", sister); },
         {"OrderAssignment", "OrderMaster", "Planner"}},
        {"somebody declines an offer",
         [&] {
             answer(OfferAssignment{order, cast::hot}, "rbDeclined");
         },
         {"History"}},
        {"somebody accepts one",
         [&] {
             answer(OfferAssignment{order, cast::hot}, "rbAccepted");
         },
         {"EmployeeMaster", "History", "OrderAssignment"}},
        {"somebody thinks about a permanent place",
         [&] {
             answer(OfferPosition{cast::careerOpen, cast::hot}, "rbConsidering");
         },
         {"History", "OrderCareer", "Planner"}},
    };
    QWidget lists;
    std::set<std::string> told;
    // The table name is captured by value, since the loop variable moves on before any listener is
    // called.
    for (const char* table : {"EmployeeMaster", "History", "OrderAssignment", "OrderCareer", "OrderMaster", "Planner"})
        recordChanges.Listen(&lists, table, [&told, table](const QString&, QObject*) { told.insert(table); });
    for (const auto& each : cases) {
        told.clear();
        each.happens();
        // The news may arrive through the event loop, so the comparison is given time to come
        // true.
        EXPECT_EQ_SOON(told, each.told) << each.what;
        // Clears away closed forms before the next case opens the same screen.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}
