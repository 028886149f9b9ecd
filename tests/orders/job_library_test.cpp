/*
 * Drives the JOBLIBRARY dialog against the demo database: a stored order is picked in its grid,
 * details are typed, and a new order is made of it. Both tests go through make(), which sets up
 * the dialog's handler before it opens the screen. One test follows the new order into the
 * database and the match request, the other finds it as an open form with no row behind it. What
 * the copy must not take over is checked along with what it must.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "orders/screens.h"
#include "screens/forms/record_form.h"
#include "screens/requests.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"
#include "terms/requests.h"

namespace {

class JobLibrary : public testing::Test {
protected:
    // The session is a member, so it is already there when this body runs, and each test gets its
    // own.
    JobLibrary() { RegisterOrderScreens(); }

    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    static void choose(TBForm& library, const char* button) { library.fieldNamed(QString(button))->SetEditText("1"); }
    // Picks the order, fills in the rest, and makes a new one of it.
    void make(const Opening& opening, const QString& order, const char* command, const std::function<void(TBForm&)>& fill) {
        const InNextDialog library([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            choose(form, "rbAll");
            choose(form, "rbBoth");
            // A failed assertion here leaves just the handler: nothing is filled in or clicked,
            // but the test itself goes on after make().
            ASSERT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({"Order ID"}, {order}));
            fill(form);
            shoot(form, "job_library");
            Click(form, command);
        });
        OpenScreen(opening);
    }

    DemoSession session;
};

} // namespace

// Two divisions of one customer: the people of the first have no part in the work for the second.
TEST_F(JobLibrary, MakesAnOrderForAnotherDivisionAndFillsItsMatch) {
    // The order needs a contact who took it and a customer with a second division; otherwise a
    // dropped contact could not be told from one that was never there.
    const ResultSet pattern = db1.Query("SELECT TOP 1 OM.Order_ID, DV.Division_ID FROM OrderMaster OM, DivisionMaster DV "
                                        "WHERE OM.OrderType = 'T' AND OM.End_Actual_Date IS NULL AND OM.TakenContactKey IS NOT NULL "
                                        "AND DV.Customer_ID = OM.Customer_ID AND DV.Division_ID <> OM.Division_ID "
                                        "ORDER BY OM.Order_ID");
    const QString order = pattern.value(0, 0), division = pattern.value(0, 1);
    db1.Execute("UPDATE OrderMaster SET IsJobLibrary = 1 WHERE Order_ID = '" + order + "'");
    const QString contact = one("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Division_ID = '" + division + "'");
    QStringList matched;
    RegisterRequest<MatchLike>([&](const MatchLike& match) { matched = {match.order, match.pattern, match.title}; });
    make({.screen = "JOBLIBRARY", .owner = contact, .context = "CT"}, order, "Create Order and ZentraMATCH", [](TBForm& form) {
        Type(form, "pdeQuantity", "3");
        form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
        Type(form, "pdmeEstimateDate", DayText(13));
        Type(form, "pdnumScheduledHours", "32");
        Type(form, "pdnumPayRate", "21.5");
        form.fieldNamed(u"pdmemoJobDescription")->SetEditText("Packs parcels");
        Q_EMIT form.findChild<TQORGridSQL*>()->clicked(); // on the same row: what was typed stays
    });
    // The handler above holds a reference to matched, which ends with this test, so an empty one
    // takes its place.
    RegisterRequest<MatchLike>({});
    // Without a request the list is empty, and matched[0] below would reach past its end.
    ASSERT_EQ(matched.size(), 3);
    EXPECT_EQ(matched.mid(1), QStringList({order, "Packs parcels"}));
    // Each value ends in a bar, so the supervisor, who is not carried over, leaves two bars in a
    // row. The total of 128.00 is four times the 32 hours typed.
    EXPECT_EQ(db1.Query("SELECT Division_ID, TakenContactKey, SupervisorContactKey, Quantity_Needed, RateRGPay, "
                        "IsJobLibrary, Status, ScheduleHoursTotal FROM OrderMaster WHERE Order_ID = '" +
                        matched[0] + "'")
                  .joined(0, "|"),
              division + '|' + contact + "||3|21.5000|0|1|128.00|");
}

TEST_F(JobLibrary, MakesACareerOrderThatIsNotStoredYet) {
    const QString order = one("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'C'");
    // The contact comes from outside the order's division, so that the empty field on the copy
    // shows a key left out, not one missing from the pattern.
    db1.Execute("UPDATE OrderMaster SET IsJobLibrary = 1, TakenContactKey = (SELECT MAX(Contact_ID) FROM ContactMaster CT WHERE "
                "CT.Division_ID <> OrderMaster.Division_ID) WHERE Order_ID = '" +
                order + "'");
    const QString before = one("SELECT COUNT(*) FROM OrderMaster");
    // The same order stands open with an unsaved title: the copy must come from the stored row,
    // not from this form.
    OpenScreen({.screen = "OM08", .record = order});
    Type(*OpenScreenWithID("OM08"), "pdePositionTitle", "Typed meanwhile");
    make({.screen = "JOBLIBRARY"}, order, "Create Order Only", [&](TBForm& form) {
        session.answers.expect("Order Reason");
        Click(form, "Create Order Only");
        TQORGridSQL& orders = *form.findChild<TQORGridSQL*>();
        // Moving to another row and back makes the dialog read the order again. The column is
        // dropped in between, so the reading that fails is that of the chosen order; from row 3
        // the way is 3, 1, 3.
        const int row = orders.GetRow();
        orders.SetRow(row == 1 ? 2 : 1);
        Define("ALTER TABLE OrderMaster DROP COLUMN Schedule");
        session.answers.expect("Schedule");
        orders.SetRow(row);
        EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Create Order Only")->isEnabled());
        Define("ALTER TABLE OrderMaster ADD Schedule varchar(50)");
        orders.SetRow(row); // now it can be read
        form.fieldNamed(u"pdcbReason")->SetEditText(one("SELECT MIN(Code) FROM IO_OrderReason"));
        Type(form, "pdmeAnticipated", DayText(9));
        // Laid ready last, because the click that brings the question is made by make() after this
        // function returns.
        session.answers.expect("Changes have not been saved", Answer::No);
    });
    TBaseForm& copy = *OpenScreenWithID<TBaseForm>("OM08");
    EXPECT_EQ(copy.PrimaryID(), "");
    EXPECT_NE(copy.fieldNamed(u"pdePositionTitle")->GetEditText(), "Typed meanwhile");
    EXPECT_EQ(copy.fieldNamed(u"pdeTakenContactKey")->GetEditText(), "") << "another division's";
    Front(copy);
    copy.fieldNamed(u"pdmeStart")->FocusEdit();
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    Press(Qt::Key_Escape);
    // Cancel keeps the form open, and the date typed as pdmeAnticipated in the library is found in
    // pdmeStart.
    EXPECT_EQ(copy.fieldNamed(u"pdmeStart")->GetEditText(), DayText(9));
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderMaster"), before);
}
