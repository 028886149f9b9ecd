/*
 * Plays one order from its entry to a placement and checks the stored amounts at the end. An order
 * for two is entered and two people accept it; one leaves, the other gets new rates and is then
 * converted to a career order, which also ends the first order. IDs are read back from the
 * database between the steps, so the sequence cannot be changed. Dialogs are filled through saved,
 * while windows that stay open are found by their ID.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "orders/screens.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QAbstractButton>
#include <QMenu>

namespace {

// From the call of a customer to a placement. What one window has stored is what the next one works with.
class RecruitersDay : public testing::Test {
protected:
    RecruitersDay() {
        RegisterOrderScreens();
        // No division has an alert left that could interrupt the entry of the order.
        db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL");
    }

    using Work = std::function<void(TBForm&)>;
    // The handler has to be in place before open is called and must outlive it, since the dialog
    // is filled and saved while open is still running. A dialog that is not a TBForm ends in
    // std::bad_cast.
    static void saved(const Work& fill, const std::function<void()>& open) { // in the dialog that opens
        const InNextDialog window([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            fill(form);
            Click(form, "Save");
        });
        open();
    }
    // Takes the first item where a combo has no code yet and leaves a code that is already set.
    // The names must be those of TQORCombo fields.
    static void choose(TBForm& form, std::initializer_list<const char*> open) { // what nobody has said yet
        for (const char* name : open)
            if (auto* combo = dynamic_cast<TQORCombo*>(form.fieldNamed(QString(name))); combo->GetCDCode().isEmpty())
                combo->SetItemIndex(0);
    }

    // In the order's list: ticks one person and changes his assignment.
    static void change(const QString& employee, const char* command, const Work& fill) {
        constexpr const char* updates = "Multiple Assignment Updates";
        // Expects the order's window to be open with its assignments loaded; it opens nothing
        // itself.
        TBForm& order = *OpenScreenWithID("OM01");
        auto& list = *order.findChild<TQORGridSQL*>("gridAssignments");
        ASSERT_TRUE(list.SelectRow({"Employee ID"}, {employee}));
        list.SetCellText("Select", "1");
        auto& menu = *order.findChild<TQORSmoothMenu*>();
        // The menu is never really shown, so its aboutToShow is emitted by hand to let it prepare
        // its commands before one is triggered.
        Q_EMIT menu.MenuItemByCaption(updates)->menu()->aboutToShow();
        saved(fill, [&] { menu.SubItemByCaption(updates, command)->trigger(); });
        QCoreApplication::processEvents(); // the news of it
    }

    static std::string row(const QString& sql) { return db1.Query(sql).joined(0, "|").toStdString(); }

    DemoSession session;
    // These queries need the demo database, so session has to stay declared above them. The
    // conditions pick a division that requires no purchase order.
    const QString division =
        db1.ExecuteCommand("SELECT MIN(Division_ID) FROM DivisionMaster DM, CustomerBillingProfile BILL WHERE "
                           "BILL.BillingProfileKey = DM.BillingProfileKey AND PurchaseOrderRequired = 0 AND ISNULL(OverrideWC, '') = ''");
    // Sorted, so that the first two are the same people in each run. They have no active
    // assignment and no alert.
    const QStringList people = db1.Query("SELECT Employee_ID FROM EmployeeMaster WHERE Status = '1' AND "
                                         "Assignment_Active_Count = 0 AND Alert_Message IS NULL AND Employee_ID IN "
                                         "(SELECT Employee_ID FROM EmployeePRState) ORDER BY Employee_ID")
                                   .texts();
};

} // namespace

TEST_F(RecruitersDay, EndsWithEveryCentAtItsPlace) {
    // The customer talks, and the form is filled as he does: the money first, who he is at the end.
    OpenScreen({.screen = "OM01"});
    TBForm& order = *OpenScreenWithID("OM01");
    Type(order, "pdnumPayRate", "18.35");
    Type(order, "pdnumBillRate", "27.55");
    Type(order, "pdmeEstimateDate", DayText(13));
    Type(order, "pdeQuantity", "2");
    order.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
    Type(order, "pdnumHours", "38");
    Type(order, "pdeSchedule", "Monday to Friday, \"early\"");
    Type(order, "pdeBillingCode", "WHSE");
    Type(order, "pdeDivisionID", division);
    choose(order, {"pdcbOrderReason", "pdcbSalesType", "pdcbPerformance", "pdcbServiceArea"});
    session.answers.expect("Informational message 5142");
    Click(order, "Save");
    // Relies on the order just saved having the highest ID.
    const QString id = db1.ExecuteCommand("SELECT MAX(Order_ID) FROM OrderMaster");

    const QString leaver = people[0], hired = people[1];
    // Two acceptances fill the quantity of 2 entered above.
    for (const QString& employee : {leaver, hired})
        saved([](TBForm& offer) { offer.fieldNamed(u"rbAccepted")->SetEditText("1"); },
              [&] { Request(OfferAssignment{.order = id, .employee = employee}); });

    OpenScreen({.screen = "OM01", .record = id, .detail = "Assignments"});
    change(leaver, "End Selected Assignments", [](TBForm& end) { end.fieldNamed(u"pdcbEndReason")->SetEditText("QT"); });
    // Pay rises from 18.35 to 18.93 and the first bill rate from 27.55 to 28.45. The other bill
    // rates are not ticked and stay as they were.
    change(hired, "Change Selected Pay / Bill Rates", [](TBForm& rates) {
        rates.findChild<QAbstractButton*>("rbAdjust")->click();
        Type(rates, "Adjust", "0.58");
        rates.fieldNamed(u"AdjustBill1Box")->SetEditText("1");
        Type(rates, "AdjustBill1", "0.90");
    });

    // The customer wants to keep him.
    const QString assignment = db1.ExecuteCommand(
        QString("SELECT Assignment_ID FROM OrderAssignment WHERE Order_ID = '%1' AND Employee_ID = '%2'").arg(id, hired));
    // Starts from the assignment, not the order. Saving the terms leaves the career order open as
    // OM08, still to be completed below.
    saved(
        [&](TBForm& terms) {
            Type(terms, "pdnumSalaryAccepted", "41250.50");
            Type(terms, "pdnumActualFee", "8250.10");
            choose(terms, {"pdcbEndReason"});
        },
        [&] { OpenScreen({.screen = "CONVERT", .owner = assignment, .context = "OA"}); });
    TBForm& career = *OpenScreenWithID("OM08");
    Type(career, "pdnumLowerSalary", "41000");
    Type(career, "pdeBillingCode", "PLMG");
    Type(career, "pdePositionTitle", "Warehouse lead");
    choose(career, {"pdcbSource", "pdcbService"});
    // The two shares make up 100 percent.
    for (const auto& [user, percent, share] : {std::tuple{"Recruiter1", "Recruit1Pct", "62.5"}, {"Sales1", "Sales1Pct", "37.5"}}) {
        career.fieldNamed(QString(user))->SetEditText("demo");
        career.fieldNamed(QString(percent))->SetEditText(share);
    }
    session.answers.expect("The order has been successfully added. ");
    // Saving the career order brings up one more dialog, where a reason for the end is chosen.
    saved([](TBForm& close) { choose(close, {"pdcbEndReason"}); }, [&] { Click(career, "Save"); });

    // If the order had not been ended, the condition would find no row. Overtime is one and a half
    // times the rate, rounded to cents: 18.35 gives 27.525 and so 27.53, 27.55 gives 41.325 and so
    // 41.33. Double time is 36.70 and 55.10. The 152 hours are four times the 38 entered, and
    // nobody is active any more.
    EXPECT_EQ(row("SELECT Division_ID, Quantity_Needed, ScheduleHoursTotal, RateRGPay, RateOTPay, RateDTPay, "
                  "RateRGBill, RateOTBill, RateDTBill, Quantity_Active_Count FROM OrderMaster WHERE Order_ID = '" +
                  id + "' AND End_Actual_Date IS NOT NULL"),
              division.toStdString() + "|2|152.00|18.3500|27.5300|36.7000|27.5500|41.3300|55.1000|0|");
    const auto worked = [&](const QString& employee) {
        return row(QString("SELECT RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, ScheduleHoursTotal FROM "
                           "OrderAssignment WHERE End_Actual_Date IS NOT NULL AND Order_ID = '%1' AND Employee_ID = "
                           "'%2'")
                       .arg(id, employee));
    };
    // Who left keeps the rates of the order. For the other, overtime and double pay follow the new
    // rate: 18.93 gives 28.395, stored as 28.40, and 37.86. His overtime bill rate remains 41.33.
    EXPECT_EQ(worked(leaver), "18.3500|27.5300|36.7000|27.5500|41.3300|152.00|");
    EXPECT_EQ(worked(hired), "18.9300|28.4000|37.8600|28.4500|41.3300|152.00|");
    // The career order is the newest one now. Its placement fee is worked out from the terms:
    // 8250.10 is 20 percent of 41250.50.
    EXPECT_EQ(row("SELECT Employee_ID, SalaryAccepted, ActualFee, PlacementFee, Recruiter1, Recruit1Pct, Sales1, "
                  "Sales1Pct, Recruit1Branch FROM OrderCareer WHERE Order_ID = (SELECT MAX(Order_ID) FROM "
                  "OrderMaster)"),
              hired.toStdString() + "|41250.5000|8250.1000|20.000|demo|62.500|demo|37.500|CHI|");
    EXPECT_EQ(row("SELECT COUNT(*) FROM History WHERE Actual_DateTime > GETDATE()"), "0|") << "what has not happened yet";
}
