/*
 * Checks the arithmetic behind pay and bill rates, from plain reckoning to what profiles and
 * branches demand. A Rates value holds pay and bill for regular, overtime and double time; two
 * helpers build it from numbers and write it as text, so that a case fits on a line. The first two
 * tests need no database. The others open a session first, because JudgeRates, BillFromPay and the
 * calculator look up their factors by the terms they are given.
 */
#include "terms/billing_codes.h"
#include "terms/rate_calculator.h"
#include "terms/rate_terms.h"

#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QColor>
#include <QLabel>

namespace {

// The bands serve as indexes 0, 1 and 2, so overtime is at places 2 and 3. Numbers left out at the
// end of a braced list are 0, which is why {20} is a regular pay alone.
Rates rates(std::array<double, 6> amounts) { // pay and bill of RG, OT, DT
    Rates made;
    for (const RateBand band : {RG, OT, DT}) made[band] = {Currency::from(amounts[2 * band]), Currency::from(amounts[2 * band + 1])};
    return made;
}

std::string text(const Rates& rates) {
    QStringList texts;
    for (const Rate& rate : rates) texts += FixedText(rate.pay, false) + '/' + FixedText(rate.bill, false);
    return texts.join(' ').toStdString();
}

// Currency is given here in ten-thousandths, so 15000 is 1.5. A basis of 0 means no fixed
// multiple, and the bills follow by markup.
constexpr RateBasis none{}, oneAndAHalfAndTwo{{15000}, {20000}};

} // namespace

TEST(Rates, FollowWhatIsEntered) {
    // These are the agreed markups 1.45, 1.40 and 1.30, which turn pays of 20, 30 and 40 into
    // bills of 29, 42 and 52. FollowingRates gets them as a function to call where a first pay has
    // no bill yet.
    const auto bill = [](Rates& rates) { BillByMarkup(rates, {Currency{14500}, Currency{14000}, Currency{13000}}); };
    // Each case has the rates before and after an entry and the field that was left. An overtime
    // follows only if it was in step before: when pay goes from 20 to 22, 30 becomes 33, but 38
    // stays because it wasn't twice 20. Bills are compared by markup with three cents to spare, so
    // 45.03 follows a bill of 30 and 60.04 doesn't.
    const struct {
        const char* what;
        RateBasis basis;
        RateLeft left;
        std::array<double, 6> before, now;
        const char* after;
    } cases[] = {
        {"the first pay gives all", none, RateLeft::RegularPay, {}, {20}, "20.00/29.00 30.00/42.00 40.00/52.00"},
        {"a raise keeps overtime at one and a half, not what was agreed otherwise",
         none,
         RateLeft::RegularPay,
         {20, 29, 30, 42, 38, 52},
         {22, 29, 30, 42, 38, 52},
         "22.00/29.00 33.00/42.00 38.00/52.00"},
        {"the first bill without an agreed one",
         none,
         RateLeft::RegularBill,
         {20, 0, 30, 0, 40, 0},
         {20, 28.4, 30, 0, 40, 0},
         "20.00/28.40 30.00/42.60 40.00/56.80"},
        {"the same markup for all stays the same",
         none,
         RateLeft::RegularBill,
         {20, 30, 30, 45, 40, 55},
         {20, 36, 30, 45, 40, 55},
         "20.00/36.00 30.00/54.00 40.00/55.00"},
        {"overtime that is paid in whole cents has the same markup, too",
         none,
         RateLeft::RegularBill,
         {12.75, 41, 19.13, 61.5, 25.5, 82},
         {12.75, 20.5, 19.13, 61.5, 25.5, 82},
         "12.75/20.50 19.13/30.76 25.50/41.00"},
        {"up to three cents are no other markup",
         none,
         RateLeft::RegularBill,
         {20, 30, 30, 45.03, 40, 60.04},
         {20, 36, 30, 45.03, 40, 60.04},
         "20.00/36.00 30.00/54.00 40.00/60.04"},
        {"nor are three less",
         none,
         RateLeft::RegularBill,
         {20, 30, 30, 44.97, 40, 59.96},
         {20, 36, 30, 44.97, 40, 59.96},
         "20.00/36.00 30.00/54.00 40.00/59.96"},
        {"a bill before the pay", none, RateLeft::RegularBill, {}, {0, 30}, "0.00/30.00 0.00/0.00 0.00/0.00"},
        {"multiples of the bill", oneAndAHalfAndTwo, RateLeft::RegularBill, {20}, {20, 30}, "20.00/30.00 0.00/45.00 0.00/60.00"},
        {"and of the pay",
         oneAndAHalfAndTwo,
         RateLeft::RegularPay,
         {20, 30, 30, 45, 40, 60},
         {17.35, 30, 30, 45, 40, 60},
         "17.35/30.00 26.03/45.00 34.70/60.00"},
        {"a pay that was refused changes no bill",
         oneAndAHalfAndTwo,
         RateLeft::RegularBill,
         {20, 30, 30, 46, 40, 61},
         {-20, 30, 30, 46, 40, 61},
         "-20.00/30.00 30.00/46.00 40.00/61.00"},
        {"nor a bill the pay",
         oneAndAHalfAndTwo,
         RateLeft::RegularPay,
         {20, 30, 31, 46, 41, 61},
         {20, -30, 31, 46, 41, 61},
         "20.00/-30.00 31.00/46.00 41.00/61.00"},
        {"an overtime of one's own stays", oneAndAHalfAndTwo, RateLeft::Other, {20}, {20, 0, 31}, "20.00/0.00 31.00/0.00 0.00/0.00"},
        {"nothing new", oneAndAHalfAndTwo, RateLeft::RegularPay, {20}, {20}, "20.00/0.00 0.00/0.00 0.00/0.00"},
    };
    // The entry is found by comparing now with before. Where the field left holds what it held,
    // nothing follows, not even into an overtime of 0.
    for (const auto& each : cases)
        EXPECT_EQ(text(FollowingRates(rates(each.now), rates(each.before), each.left, each.basis, bill)), each.after) << each.what;
}

// Only the regular pay is reckoned back from its bill, 21.75 / 1.45 = 15. Overtime and double time
// are paid at 1.5 and 2 times that, and their bills come from these pays: 22.50 * 1.45 = 32.625,
// rounded to 32.63.
TEST(Rates, AreReckonedFromMarkupsAndMargins) {
    const Factors markups{Currency{14500}, Currency{14500}, Currency{}};
    Rates made = rates({0, 21.75});
    PayByMarkup(made, markups);
    EXPECT_EQ(text(made), "15.00/21.75 22.50/32.63 30.00/0.00");
    PayByMarkup(made, ForAllHours({Currency{14500}}));
    EXPECT_EQ(text(made), "15.00/21.75 22.50/32.63 30.00/43.50") << "an overtime that nobody named has the regular markup";
    // With no markup there is nothing to divide by, so the pay becomes 0 and the regular bill
    // stays as it was.
    PayByMarkup(made, {});
    EXPECT_EQ(text(made), "0.00/21.75 0.00/0.00 0.00/0.00");

    made[OT].bill = Currency{330000};
    // Margins are in percent, and the last list holds the costs: 15 / (1 - 0.25) = 20. At 100 %
    // the bill of 33 is left as it is, and at 0 % the bill is the cost, 15.1234 rounded to cents.
    BillByMargin(made, {Currency{250000}, Currency{1000000}, Currency{}}, {Currency{150000}, Currency{150000}, Currency{151234}});
    EXPECT_EQ(text(made), "0.00/20.00 0.00/33.00 0.00/15.12") << "no bill earns 100 %";
}

// 16.50 for an hour in the warehouse costs 16.50 * (1 + 0.25 + 0.0485) = 21.43.
TEST(Rates, AreJudgedByProfileAndBranch) {
    const Session session;
    db1.Execute("UPDATE CFG_BranchProfile SET Gross_Profit_Estimator = 0.25 WHERE Branch_ID = 'CHI' "
                "UPDATE JobBillRate SET MarkupRG = 1.6, MarkupOT = 1.5, MarkupDT = 1.4, MarginRG = 30.8863, MarginWARN = 14.299 "
                "WHERE Branch_ID = 'CHI' AND Billing_Code = 'WHSE' "
                "INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Dorsey') "
                "INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, MarkupRG) "
                "VALUES ('00000001', '00000001', 'Main', 1.7)");
    const RateTerms terms{"00000001", "CHI", "WHSE", "IL", "8292"};
    // Markup is bill over pay: 28.05 / 16.5 is just the 1.7 that the profile asks for. The margin
    // is taken from the unrounded cost of 21.42525, so (31 - 21.42525) / 31 gives 30.8863 and
    // meets the branch's figure; with 21.43 it would fall short. Limits count as reached when they
    // are met exactly.
    const struct {
        double bill;
        const char *markup, *margin, *markupSign, *marginSign;
    } cases[] = {{31, "1.88", "30.89", "G", "G"}, // exactly what is asked for
                 {28.05, "1.70", "23.62", "G", "Y"},
                 {25, "1.52", "14.30", "Y", "Y"}, // exactly where the branch warns
                 {22, "1.33", "2.61", "Y", "R"},
                 {0, "0.00", "0.00", "", ""}};
    for (const auto& each : cases) {
        const RateJudgement judged = JudgeRates(terms, rates({16.5, each.bill}))[RG];
        EXPECT_EQ(FixedText(judged.markup), each.markup);
        EXPECT_EQ(FixedText(judged.margin), each.margin);
        EXPECT_EQ(FixedText(judged.cost), "21.43");
        EXPECT_EQ(judged.markupSign, each.markupSign);
        EXPECT_EQ(judged.marginSign, each.marginSign);
        // The message belongs to the margin alone: at 28.05 the markup is good, yet there is
        // something to say.
        EXPECT_EQ(judged.message.isEmpty(), *each.marginSign == 'G' || !*each.marginSign);
    }
    // Cuts the seven characters of #rrggbb out of the verdict's markup. Only the hue is judged
    // afterwards, so shades may change.
    const auto colour = [](const char* sign) { return QColor(Verdict({.markupSign = sign}).section("color:", 1, 1).left(7)); };
    EXPECT_TRUE(colour("G").green() > colour("G").red() && colour("R").red() > colour("R").green());
    EXPECT_TRUE(colour("Y").red() > colour("Y").blue() && colour("Y").green() > colour("Y").blue()) << "yellow";
    // Overtime has 37 / 24.75 = 1.49 against the branch's 1.5, and double time has exactly 1.4.
    const auto others = JudgeRates(terms, rates({16.5, 31, 24.75, 37, 33, 46.2}));
    EXPECT_EQ(others[OT].markupSign + others[DT].markupSign, "YG") << "by the branch's, where the profile has none";

    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000001', 'Ann', 'Lee') "
                "INSERT INTO OrderMaster (Order_ID, Branch_ID, WCState, WCCode) VALUES ('00000001', 'CHI', 'IL', '8292') "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, RateRGPay, RateRGBill) VALUES ('00000001', '00000001', "
                "'00000001', 16.5, 31)");
    // The procedure in the database reckons for itself, and its 31 - 21.43 = 9.57 has to agree
    // with the C++ side.
    EXPECT_EQ(db1.ExecuteCommand("EXECUTE EP_GET_ASSIGNMENT 'GPDOMAIN', '00000001'"), "9.57") << "payroll reads the same on its sheet";

    {
        // The handler must be in place before CalculateRates opens the dialog further down.
        const InNextDialog calculator([](QDialog& dialog) {
            auto& window = dynamic_cast<TBForm&>(dialog);
            const auto factorsOf = [&](const char* method) {
                window.fieldNamed(QString(method))->SetEditText("1");
                return shown(window, "ManualRG") + ' ' + shown(window, "ManualOT") + ' ' + shown(window, "ManualDT");
            };
            // The profile has a markup for regular hours only, and the calculator offers it for
            // all three. The branch has its own for each.
            EXPECT_EQ(factorsOf("MethodMarkupCustomer"), "1.7000 1.7000 1.7000");
            EXPECT_EQ(factorsOf("MethodMarkupBranch"), "1.6000 1.5000 1.4000");
            QStringList details;
            for (const char* label : {"BillingProfile1", "JobRate1", "WorkerComp1"}) details += window.findChild<QLabel*>(label)->text();
            EXPECT_EQ(details.join('\n').toStdString(), R"(Main / Dorsey
Markup - Regular : 1.7000, Overtime : 0.0000, Double : 0.0000
No Comments
Margin - Regular : 0.0000, Overtime : 0.0000, Double : 0.0000
No Comments
Chicago Loop / Estimator : 0.2500
WHSE - Warehouse worker
Markup - Regular : 1.6000, Overtime : 1.5000, Double : 1.4000
Margin - Regular : 30.8863, Overtime : 22.0000, Double : 22.0000, Warning : 14.2990
IL 8292 - Warehouse / Payroll=NONE
State : IL Percent of Gross (1) / Straight Time / Rate 4.8500)");
            dialog.close();
        });
        CalculateRates(terms, rates({16.5, 31}));
    }

    // The bills start at 0 and are 16.5 * 1.7 = 28.05, 24.75 * 1.5 = 37.125 and 33 * 1.4 = 46.20.
    Rates billed = rates({16.5, 0, 24.75, 0, 33});
    Settings.markup = true;
    BillFromPay(billed, terms);
    EXPECT_EQ(text(billed), "16.50/28.05 24.75/37.13 33.00/46.20") << "the customer's own markup, else the branch's";
    // By margin, the regular bill is 21.42525 / (1 - 0.308863) = 31.00, the same limit that the
    // judgement above uses.
    Settings.markup = false;
    BillFromPay(billed, terms);
    EXPECT_EQ(FixedText(billed[RG].bill), "31.00");
    Settings.markup = true;
    billed = rates({16.5, 26});
    // Empty terms lead to no factor, and then the bill that is there must stay and not become 0.
    BillFromPay(billed, {});
    EXPECT_EQ(FixedText(billed[RG].bill), "26.00") << "nothing was agreed";
}

// The third grade costs over a thousand to show the difference between the two texts: the label
// groups the digits as $1,022.00, the full description writes 1022.00.
TEST(Rates, OfABillingCodeAreShownOfEachGrade) {
    const Session session;
    const QString branch = db1.ExecuteCommand("SELECT MIN(Branch_ID) FROM CFG_BranchProfile");
    db1.Execute("INSERT INTO JobBillCode (Billing_Code, Billing_Description) VALUES ('LIFT', 'Fork lift')");
    db1.ExecuteWith("INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, "
                    "Bill_Rate_A, Bill_Rate_B, Bill_Rate_C) VALUES ('LIFT', ?, 10, 11, 12.5, 20, 21, 1022)",
                    {branch});
    EXPECT_EQ(GetBillingOfferLabel(branch, "LIFT", true), "Standard Bill :  A = $20.00  B = $21.00  C = $1,022.00\n"
                                                          "Standard Pay :  A = $10.00  B = $11.00  C = $12.50  ( LIFT Fork lift)");
    // The first section drops what stands before the three line breaks, the second what begins
    // with the user. In the raw text every line break counts, and so does the blank at the end of
    // the bill lines.
    EXPECT_EQ(GetBillingCodeAll("LIFT", branch).section("\n\n\n", 1).section("\nUser", 0, 0).toStdString(), R"(
Title           Fork lift

20.00       Bill Rate A 
21.00       Bill Rate B 
1022.00       Bill Rate C 

10.00       Pay Rate A (PayGrade A)
11.00       Pay Rate B (PayGrade B)
12.50       Pay Rate C (PayGrade C))");
}
