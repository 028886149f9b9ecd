/*
 * Tries out the parts that an assignment form is put together from: scheduled time, pay and bill
 * rates, commission split and health care fee. A small form holds them as members, and each part
 * is given the form it works on. The tests type into fields by name, press keys or click buttons,
 * and then read other fields to see what followed. Messages and questions are answered from a
 * queue that must be filled before the step that opens them.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "database/configuration.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_form.h"
#include "screens/session/settings.h"
#include "support/days.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"
#include "terms/commission_split.h"
#include "terms/health_care_fee.h"
#include "terms/pay_bill_rates.h"
#include "terms/scheduled_time.h"

namespace {

class TfrmWork : public TBaseForm {
public:
    TfrmWork() : TBaseForm("OA02", {"OrderAssignment", "Assignment_ID"}) { FbLocked = true; }
    ScheduledTime time{*this};
    // The six names are those of the form's fields, pay before bill for regular, overtime and
    // double time. The function returns empty terms, so no agreed markup or margin plays a part
    // here.
    PayBillRates rates{*this, {"Pay", "Bill", "OTPay", "OTBill", "DTPay", "DTBill"}, [] { return RateTerms{}; }};
    CommissionSplit commissions{*this, "OrderAssignment"};
    HealthCareFee fee{*this};
};

class Parts : public testing::Test {
protected:
    // The form is opened in the body, when all members exist. EXPECT_TRUE is used because the
    // fatal ASSERT macros of GoogleTest can't stand in a constructor.
    Parts() { EXPECT_TRUE(form.Open()); }
    template <class Field = TQORNumEdit>
    Field& field(const char* name) {
        // The cast is to a reference, so a field of another type than the test asks for throws
        // std::bad_cast.
        return dynamic_cast<Field&>(*form.fieldNamed(QString(name)));
    }

    Session session;
    // Declared after the session, so that the session is there before the form is made.
    TfrmWork& form = *new TfrmWork;
};

} // namespace

// The sum must be exactly 100.000: 60 + 39.999 and three times 33.333 both give 99.999 and are
// refused, while 33.334 for the third makes it whole. With nobody named there is nothing to add
// up.
TEST_F(Parts, CommissionsAddUpToAHundred) {
    const struct {
        std::array<double, 4> percents; // below 0: nobody
        bool passes;
    } cases[] = {{{60, 40, -1, -1}, true},
                 {{60, 39.999, -1, -1}, false},
                 {{33.333, 33.333, 33.333, -1}, false},
                 {{33.333, 33.333, 33.334, -1}, true},
                 {{-1, -1, -1, -1}, true}};
    for (const auto& each : cases) {
        for (int i = 0; i < 4; ++i) {
            const char* const users[] = {"Recruiter1", "Recruiter2", "Sales1", "Sales2"};
            const char* const shares[] = {"Recruit1Pct", "Recruit2Pct", "Sales1Pct", "Sales2Pct"};
            field<TQORCombo>(users[i]).SetEditText(each.percents[i] < 0 ? "" : "demo");
            // For nobody this sets 1, which must not count: 60 + 40 + 1 + 1 would be 102, yet that
            // case passes.
            field(shares[i]).SetValue(std::abs(each.percents[i])); // who gets nothing has no percent either
        }
        // Naming a user fills in his branch, and emptying the name empties it too.
        EXPECT_EQ(field<TQORCombo>("Recruit1Branch").GetCDCode(), each.percents[0] < 0 ? "" : User.branch_id);
        if (!each.passes) session.answers.expect("Commission total must equal 100.000 for the selected users");
        EXPECT_EQ(form.commissions.Refuses(), !each.passes);
    }
    field<TQORCombo>("Sales1").SetEditText("ANNA");
    // The text from rowOf has one character more at its end than the branch, so that is cut off.
    EXPECT_EQ(field<TQORCombo>("Sales1Branch").GetCDCode(),
              rowOf("SELECT Branch_ID FROM CFG_UserProfile WHERE User_ID = 'ANNA'").chopped(1));
    // ANNA is now the only one named and has no full hundred, so without the reset the split would
    // be refused.
    ClickButton(form, "btnResetCommissions");
    EXPECT_FALSE(form.commissions.Refuses()) << "nobody gets anything";
}

// The configured bases multiply the bill only: 2.5 * 30 = 75 for double time, while its pay is 2 *
// 20 = 40.
TEST_F(Parts, RatesFollowAndAreClearedByOneKey) {
    Configure(Key::RateBasisOT, "1.5");
    Configure(Key::RateBasisDT, "2.5");
    // The rates take the bases from Settings, which has to be read again after Configure.
    Settings.Read();
    Type(form, "Pay", "20");
    Type(form, "Bill", "30");
    EXPECT_EQ(field("DTPay").GetValue(), 40);
    EXPECT_EQ(field("OTBill").GetValue(), 45);
    EXPECT_EQ(field("DTBill").GetValue(), 75);
    field("OTBill").FocusEdit();
    // The asterisk of the main keyboard does nothing to the rates; only the one on the keypad
    // clears them, and it puts the focus back on Pay.
    Press(Qt::Key_Asterisk);
    EXPECT_EQ(field("Pay").GetValue(), 20);
    Press(Qt::Key_Asterisk, Qt::KeypadModifier);
    EXPECT_EQ(form.rates.Get(), Rates{});
    EXPECT_TRUE(field("Pay").edit()->hasFocus());
}

// Somebody agreed to less for overtime, and to fewer hours than these weeks have.
TEST_F(Parts, LeaveWhatIsStoredWhereSomebodyOnlyPasses) {
    Configure(Key::AskTotalHoursUpdate, "No");
    // The values are chosen to disagree with what would be reckoned: 4 weeks of 40 hours are 160
    // and not 100, and one and a half times 20 and 30 are 30 and 45, not 25 and 35. Any reckoning
    // on the way through would show.
    const std::pair<TQORPanel*, QString> stored[] = {{&form.time.start, DayText(0) + " 08:00 AM"},
                                                     {&form.time.end, DayText(4)},
                                                     {&form.time.weekly, "40"},
                                                     {&form.time.total, "100"},
                                                     {&field("Pay"), "20"},
                                                     {&field("Bill"), "30"},
                                                     {&field("OTPay"), "25"},
                                                     {&field("OTBill"), "35"}};
    QStringList before, after;
    for (const auto& [one, text] : stored) {
        one->Load(text);
        // Noted right after its own Load, so a later Load that changes an earlier field would be
        // caught as well.
        before += one->GetEditText();
    }
    // The parts are told of the record only when its fields are filled, so that they take the
    // stored values as their starting point.
    form.time.Loaded("00000001");
    form.rates.Loaded("00000001");
    Front(form);
    // Tab makes each field lose the focus without a change, which is the moment when an entry
    // would be worked on.
    for (const auto& [one, text] : stored) {
        one->FocusEdit();
        Press(Qt::Key_Tab);
    }
    for (const auto& [one, text] : stored) after += one->GetEditText();
    EXPECT_EQ(after, before);
}

// The total is weeks times weekly hours, so 4 weeks of 40 give 160.
TEST_F(Parts, HoursInTotalFollowTheDates) {
    form.time.start.SetEditText(DayText(0, 4) + " 08:00 AM");
    Type(form, "pdnumHours", "40");
    EXPECT_EQ(form.time.total.GetValue(), 0) << "without an end";
    Type(form, "pdmeEstimateDate", DayText(4, 4));
    EXPECT_EQ(form.time.total.GetValue(), 160);
    Configure(Key::AskTotalHoursUpdate, "Yes");
    // One week would be 40. After "No" the total stays at 160, although the new end date is kept.
    session.answers.expect("Calculated\t40.00", Answer::No);
    Type(form, "pdmeEstimateDate", DayText(1));
    EXPECT_EQ(form.time.total.GetValue(), 160);
    session.answers.expect("Calculated\t80.00", Answer::Yes);
    Type(form, "pdmeEstimateDate", DayText(2, 4));
    EXPECT_EQ(form.time.total.GetValue(), 80);
    // Two weeks are still 80 hours, so no question may come, and none is queued.
    Type(form, "pdmeEstimateDate", DayText(2, 3)); // as many weeks
}

// A date typed without a year takes the first year that doesn't put it before the start: 3/26 goes
// to the next year, 12/15 stays in the start's own.
TEST_F(Parts, WorkThatBeginsInDecemberEndsAfterIt) {
    const int year = QDate::currentDate().year();
    form.time.start.SetEditText(QString("12/15/%1 08:00 AM").arg(year));
    Type(form, "pdmeEstimateDate", "3/26");
    EXPECT_EQ(form.time.end.GetDate(), QDate(year + 1, 3, 26));
    form.time.end.Clear();
    Type(form, "pdmeEstimateDate", "12/15");
    EXPECT_EQ(form.time.end.GetDate(), QDate(year, 12, 15)) << "it is for one day";
    const QString typed = QString("03/26/%1").arg(year);
    // A year that was typed is left alone, even if the end then lies before the start; that is
    // refused only when the form is checked.
    Type(form, "pdmeEstimateDate", typed);
    EXPECT_EQ(form.time.end.GetEditText(), typed);
    session.answers.expect("The end can't be before the start.");
    EXPECT_TRUE(form.time.Refuses());
    Type(form, "pdmeEstimateDate", QString("12/15/%1").arg(year));
    EXPECT_FALSE(form.time.Refuses()) << "it may be for one day";
}

// Nothing is known of this work, so an hour costs what is paid for it.
TEST_F(Parts, RatesAreTriedOutInTheCalculator) {
    Settings.rateBasisOT = Settings.rateBasisDT = 0;
    field("Pay").SetValue(15);
    {
        // Has to be set up before the button is clicked, because the click returns only when the
        // calculator is closed. The block ends its life after that.
        const InNextDialog calculator([&](QDialog& dialog) {
            auto& window = dynamic_cast<TBForm&>(dialog);
            const auto choose = [&](const char* method) {
                dynamic_cast<TQORRadioButton&>(*window.fieldNamed(QString(method))).SetChecked(true);
            };
            const auto shown = [&](const char* name) { return window.fieldNamed(QString(name))->GetEditText(); };
            choose("MethodBill");
            // 45 is far too much for a factor, so it is asked about. As 1.45 it makes 15 * 1.45 =
            // 21.75 for regular hours and 30 * 1.45 = 43.50 for double time.
            session.answers.expect("Did you mean 1.45, which is 45 % more", Answer::Yes);
            Type(window, "ManualRG", "45");
            EXPECT_EQ(shown("RateRGBill") + ' ' + shown("RateOTPay") + ' ' + shown("RateDTPay"), "21.75 22.50 30.00");
            EXPECT_EQ(shown("RateDTBill"), "43.50") << "a markup is for all hours";
            choose("MethodMarginManual");
            EXPECT_EQ(shown("ManualRG"), "0.0000") << "a markup is no margin";
            // At 100 % the cost would be divided by nothing, so the entry is refused and a new one
            // has to follow.
            session.answers.expect("A margin has to be less than 100 %.");
            Type(window, "ManualRG", "100");
            Type(window, "ManualRG", "25");
            EXPECT_EQ(shown("RateRGBill"), "20.01");
            session.answers.expect("based on margin is not supported");
            choose("MethodPayOrCharge");
            // The refused method falls back to MethodManual and not to the margin chosen before,
            // while the bill reckoned last remains for F9 to take over.
            EXPECT_TRUE(dynamic_cast<TQORRadioButton&>(*window.fieldNamed(u"MethodManual")).GetChecked());
            Press(Qt::Key_F9);
        });
        ClickButton(form, "btnRateCalculator");
    }
    EXPECT_EQ(field("Bill").GetEditText(), "20.01");
}

TEST_F(Parts, HealthCareCostsWhatTheBillingProfileSays) {
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme') INSERT INTO CustomerBillingProfile "
                "(BillingProfileKey, CustomerKey, ProfileDescription, ACAFee_IsPercentOrAmount, ACAFee_Amount) VALUES "
                "('P', '00000001', 'Main', 'P', 2.5), ('A', '00000001', 'Dock', 'A', 0.35)");
    // One profile asks for a percentage and one for an amount. Besides the number, the kind, the
    // radio button and the label have to change along with it.
    for (const auto& [profile, fee] : {std::pair{"P", "P 1 Rate % 2.50"}, {"A", "A 0 Amount $0.35"}}) {
        form.fee.TakeFrom(profile);
        const auto& amount = field("pdnumAmount");
        EXPECT_EQ(shown(form, "pdeACAFee_IsPercentOrAmount") + ' ' + shown(form, "rbPercent") + ' ' + amount.GetLabel() + ' ' +
                      amount.GetEditText(),
                  fee);
    }
}
