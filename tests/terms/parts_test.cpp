#include "controls/combo.h"
#include "controls/date_edit.h"
#include "controls/date_time.h"
#include "controls/label.h"
#include "controls/number_edit.h"
#include "core/dates.h"
#include "database/configuration.h"
#include "screens/record_form.h"
#include "support/person.h"
#include "support/session.h"
#include "terms/commission_split.h"
#include "terms/pay_bill_rates.h"
#include "terms/scheduled_time.h"

namespace {

class TfrmWork : public TBaseForm {
public:
    TfrmWork() : TBaseForm("OA02", {"OrderAssignment", "Assignment_ID"}) { FbLocked = true; }
    ScheduledTime time{*this};
    PayBillRates rates{*this, {"Pay", "Bill", "OTPay", "OTBill", "DTPay", "DTBill"}, [] { return RateTerms{}; }};
    CommissionSplit commissions{*this, "OrderAssignment"};
};

class Parts : public testing::Test {
protected:
    Parts() { EXPECT_TRUE(form.Open()); }
    template <class Field = TQORNumEdit>
    Field& field(const char* name) {
        return dynamic_cast<Field&>(*form.fieldNamed(QString(name)));
    }

    Session session;
    TfrmWork& form = *new TfrmWork;
};

} // namespace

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
            field(shares[i]).SetValue(std::abs(each.percents[i])); // who gets nothing has no percent either
        }
        EXPECT_EQ(field<TQORCombo>("Recruit1Branch").GetCDCode(), each.percents[0] < 0 ? "" : User.branch_id);
        if (!each.passes) session.answers.expect("Commission total must equal 100.000 for the selected users");
        EXPECT_EQ(form.commissions.Refuses(), !each.passes);
    }
}

TEST_F(Parts, RatesFollowAndAreClearedByOneKey) {
    Configure(Key::RateBasisOT, "1.5");
    Type(form, "Pay", "20");
    Type(form, "Bill", "30");
    EXPECT_EQ(field("DTPay").GetValue(), 40);
    EXPECT_EQ(field("OTBill").GetValue(), 45);
    field("OTBill").FocusEdit();
    Press(Qt::Key_Asterisk, Qt::KeypadModifier);
    EXPECT_EQ(form.rates.Get(), Rates{});
    EXPECT_TRUE(field("Pay").edit()->hasFocus());
}

TEST_F(Parts, HoursInTotalFollowTheDates) {
    form.time.start.SetEditText("01/01/2027 08:00 AM");
    Type(form, "pdnumHours", "40");
    EXPECT_EQ(form.time.total.GetValue(), 0) << "without an end";
    Type(form, "pdmeEstimateDate", "01/29/2027");
    EXPECT_EQ(form.time.total.GetValue(), 160);
    Configure(Key::AskTotalHoursUpdate, "Yes");
    session.answers.expect("Calculated\t40.00", Answer::No);
    Type(form, "pdmeEstimateDate", "01/04/2027");
    EXPECT_EQ(form.time.total.GetValue(), 160);
    session.answers.expect("Calculated\t80.00", Answer::Yes);
    Type(form, "pdmeEstimateDate", "01/15/2027");
    EXPECT_EQ(form.time.total.GetValue(), 80);
}
