/*
 * A modal dialog that works out pay and bill rates from each other or takes them as typed, and
 * judges the outcome at once. Two choices steer it: where the factors come from, and which rates
 * are calculated. A change of either runs methodChosen, which opens the fields that may be typed
 * in, fills in the factors and normally ends in calculate; leaving a rate or factor field goes to
 * calculate directly. The rate fields hold what leaves the window: calculate reads and overwrites
 * them, and Entered hands them to CalculateRates when the user accepts.
 */
#include "terms/rate_calculator.h"

#include "controls/fields/check_box.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/forms/dialog_form.h"
#include "screens/session/settings.h"
#include "terms/markup_question.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>

namespace {

QString fourDecimals(Currency value) { return QString::number(value.toDouble(), 'f', 4); }

QString threeFactors(const char* what, const Factors& factors) {
    return QString("%1 - Regular : %2, Overtime : %3, Double : %4")
        .arg(what, fourDecimals(factors[RG]), fourDecimals(factors[OT]), fourDecimals(factors[DT]));
}

class TFormRateCalculator : public TBaseOKCancelForm {
public:
    // StandardsFor looks up the agreed factors once, from the terms as given; nothing in the
    // window changes either, so switching methods needs no new lookup. The members below have made
    // all fields by the time put runs.
    TFormRateCalculator(const RateTerms& terms, const Rates& rates) : terms_(terms), standards_(StandardsFor(terms)) {
        setWindowTitle("Rate Calculator");
        put(rates);
    }
    Rates Entered() const {
        return {Rate{amount(RateRGPay), amount(RateRGBill)}, Rate{amount(RateOTPay), amount(RateOTBill)},
                Rate{amount(RateDTPay), amount(RateDTBill)}};
    }

private:
    const RateTerms terms_;
    const RateStandards standards_;
    const TQORRadioButton* entered_ = nullptr; // the method that the user's own factors are for

    // The controls are made by member initializers, which run in the order of declaration. That
    // order is also the layout, since beside joins a field to the one before it: moving a member
    // moves its field.
    QWidget& TabCalculate = page("Calculator");
    QGroupBox& methodGroup = group("1) Calculation Method");
    TQORRadioButton& MethodMarkupManual = method("MethodMarkupManual", "Manually-entered markups");
    TQORRadioButton& MethodMarkupCustomer = method("MethodMarkupCustomer", "Based on customer billing profile markups");
    TQORRadioButton& MethodMarkupBranch = method("MethodMarkupBranch", "Based on branch markups");
    TQORRadioButton& MethodMarginManual = method("MethodMarginManual", "Manually-entered margins");
    TQORRadioButton& MethodMarginCustomer = method("MethodMarginCustomer", "Based on customer billing profile margins");
    TQORRadioButton& MethodMarginBranch = method("MethodMarginBranch", "Based on branch margins");
    QGroupBox& selectGroup = group("2) Select Calculation");
    TQORRadioButton& MethodManual = method("MethodManual", "Manually Enter Rates").wide();
    TQORRadioButton& MethodBill = method("MethodBill", "Calculate Bill Rates").beside();
    TQORRadioButton& MethodPayOrCharge = method("MethodPayOrCharge", "Calculate Pay Rates").beside();

    QGroupBox& PnlManualRates = group("3) Enter Markup Rates", {"Regular", "Overtime", "Double"});
    TQORNumEdit& RateRGPay = rate("RateRGPay", "Pay");
    TQORNumEdit& RateOTPay = rate("RateOTPay");
    TQORNumEdit& RateDTPay = rate("RateDTPay");
    TQORNumEdit& RateRGBill = rate("RateRGBill", "Bill");
    TQORNumEdit& RateOTBill = rate("RateOTBill");
    TQORNumEdit& RateDTBill = rate("RateDTBill");
    TQORNumEdit& ManualRG = rate("ManualRG", "Markup", 4);
    TQORNumEdit& ManualOT = rate("ManualOT", "", 4);
    TQORNumEdit& ManualDT = rate("ManualDT", "", 4);

    using Results = std::array<TQORNumEdit*, 3>;
    QGroupBox& PnlCalculateResult = group("Calculation Results", {"Regular", "Overtime", "Double"});
    Results markups = results("Markup", "Markup");
    Results margins = results("MarginP", "Estimated Margin (%)");
    Results profits = results("MarginD", "Estimated Margin ($)");
    Results costs = results("Cost", "Estimated Cost", 2);
    QLabel& Messages = widget("Messages", new QLabel);

    QWidget& TabSheet2 = page("Details");
    QGroupBox& profileGroup = group("Customer Billing Profile");
    QLabel& BillingProfile = widget("BillingProfile1", new QLabel);
    QGroupBox& jobGroup = group("Job and Worker Compensation");
    QLabel& JobRate = widget("JobRate1", new QLabel);
    QLabel& WorkerComp = widget("WorkerComp1", new QLabel);

    Field<TQORRadioButton> method(const char* name, const char* caption) {
        return field<TQORRadioButton>(name, caption).notSaved().onChange([this] { methodChosen(); });
    }
    TQORNumEdit& rate(const char* name, const char* caption = "", int decimals = 2) {
        const auto made = field<TQORNumEdit>(name, caption).notSaved().decimals(decimals).onLeave([this] { calculate(); });
        // Only the first field of a row has a caption; an empty one continues the row, which puts
        // regular, overtime and double time under their columns.
        return *caption ? made : made.beside();
    }
    Results results(const char* name, const char* caption, int decimals = 4) {
        Results made;
        for (const RateBand band : {RG, OT, DT}) {
            const std::string full = std::string(name) + (band == RG ? "RG" : band == OT ? "OT" : "DT");
            const auto result = field<TQORNumEdit>(full.c_str(), band == RG ? caption : "").notSaved().decimals(decimals).readOnly();
            made[band] = &static_cast<TQORNumEdit&>(band == RG ? result : result.beside());
        }
        return made;
    }

    static Currency amount(const TQORNumEdit& edit) { return Currency::from(edit.GetValue()); }
    void put(const Rates& rates) {
        const std::pair<TQORNumEdit&, Currency> shown[] = {{RateRGPay, rates[RG].pay},   {RateOTPay, rates[OT].pay},
                                                           {RateDTPay, rates[DT].pay},   {RateRGBill, rates[RG].bill},
                                                           {RateOTBill, rates[OT].bill}, {RateDTBill, rates[DT].bill}};
        for (const auto& [edit, value] : shown) edit.SetValue(value.toDouble());
    }

    void FormCreate() override {
        for (TQORNumEdit* factor : {&ManualRG, &ManualOT, &ManualDT}) {
            factor->SetRule([this, factor] { return byMargin() ? refused(amount(*factor)) : QString(); });
            factor->OnLeave([this, factor] {
                // As a margin, 42 is an ordinary percentage and not asked about. As a markup it
                // may just have become 1.42, and the rates have to be calculated with that.
                if (!byMargin() && AskAboutMarkup(*factor)) calculate();
            });
        }
        // Overtime and double time follow other rules then, which this window doesn't know.
        menu().SaveMenu()->setVisible(Settings.rateBasisOT <= 0 && Settings.rateBasisDT <= 0);
        for (QLabel* text : {&Messages, &BillingProfile, &JobRate, &WorkerComp}) text->setWordWrap(true);
        Messages.setTextFormat(Qt::RichText);
        // Set silently, so that methodChosen runs once below, when both groups have their choice.
        MethodMarkupManual.SetStateWithNoEvent(true);
        MethodManual.SetStateWithNoEvent(true);
        methodChosen();
        describe();
    }

    bool byMargin() const {
        return MethodMarginManual.GetChecked() || MethodMarginCustomer.GetChecked() || MethodMarginBranch.GetChecked();
    }
    bool manualFactors() const { return MethodMarkupManual.GetChecked() || MethodMarginManual.GetChecked(); }

    void methodChosen() {
        if (MethodPayOrCharge.GetChecked() && byMargin()) {
            showError("Calculating pay rate from bill rate based on margin is not supported.");
            // This order matters: MethodManual first releases MethodPayOrCharge, so that choosing
            // the margins next doesn't meet the forbidden pair and show the message again. The
            // changes run methodChosen themselves, which is why this call ends here.
            MethodManual.SetChecked(true);
            MethodMarginManual.SetChecked(true);
            return;
        }
        const bool manual = MethodManual.GetChecked();
        // Manual entry opens all six rates. Otherwise the next two lines leave just the one open
        // from which the rest follow: regular pay for "Calculate Bill Rates", regular bill for
        // "Calculate Pay Rates".
        for (TQORNumEdit* edit : {&RateRGPay, &RateOTPay, &RateDTPay, &RateRGBill, &RateOTBill, &RateDTBill}) edit->SetEn(manual);
        RateRGPay.SetEn(manual || MethodBill.GetChecked());
        RateRGBill.SetEn(manual || MethodPayOrCharge.GetChecked());
        showFactors();
        ManualRG.SetLabel(byMargin() ? "Margin (%)" : "Markup (factor)");
        PnlManualRates.setTitle(!manualFactors() ? "Rates" : byMargin() ? "3) Enter Margin Rates" : "3) Enter Markup Rates");
        calculate();
    }

    // Those of the profile or the branch are only shown. The user's own begin with 0: a markup of 1.45 is no margin.
    void showFactors() {
        const TQORRadioButton* const entered = !manualFactors() ? nullptr : byMargin() ? &MethodMarginManual : &MethodMarkupManual;
        // True only if the same manual method was active the last time, so changing just the
        // calculation keeps a typed 1.45. Going to the branch's factors and back, or from markups
        // to margins, starts again at 0. The exchange stores the new method in the same step.
        const bool keeps = std::exchange(entered_, entered) == entered && entered;
        // factors() is asked only for agreed ones; for a manual method it would read back the very
        // fields being filled.
        const Factors shown = entered ? Factors{} : factors();
        const std::pair<TQORNumEdit&, RateBand> edits[] = {{ManualRG, RG}, {ManualOT, OT}, {ManualDT, DT}};
        for (const auto& [edit, band] : edits) {
            edit.SetEn(entered);
            if (!keeps) edit.SetValue(shown[band].toDouble());
        }
    }

    Factors factors() const {
        if (manualFactors()) return ForAllHours({amount(ManualRG), amount(ManualOT), amount(ManualDT)});
        const AgreedRates& agreed =
            MethodMarkupCustomer.GetChecked() || MethodMarginCustomer.GetChecked() ? standards_.profile : standards_.branch;
        return ForAllHours(byMargin() ? agreed.margins : agreed.markups);
    }

    static QString refused(Currency margin) { // nothing would be left for the pay
        return margin < Currency::from(100) ? QString() : "A margin has to be less than 100 %.";
    }

    // Those of a billing profile or a branch can only be mended there.
    bool hasUsableFactors() {
        const Factors asked = factors();
        // The largest of the three decides: with 30, 35 and 100 all are refused because of the
        // 100. Markups have no such limit.
        const QString fault = byMargin() ? refused(*std::max_element(asked.begin(), asked.end())) : QString();
        if (fault.isEmpty()) return true;
        showError(fault);
        // Leaving a profile or branch this way resets the factors to 0 and calculates anew through
        // methodChosen. If the user's own margin is at fault, it stays in its field to be
        // corrected, and the rates remain as they were.
        MethodMarginManual.SetChecked(true);
        return false;
    }

    void calculate() {
        if (!hasUsableFactors()) return;
        // All paths start from what the fields hold. With MethodManual neither branch applies: the
        // rates go back unchanged and only the results are renewed.
        Rates rates = Entered();
        if (MethodPayOrCharge.GetChecked()) {
            PayByMarkup(rates, factors());
        } else if (MethodBill.GetChecked()) {
            // Overtime and double pay have to stand before costs and bills are worked out from
            // them.
            PayFromRegular(rates);
            if (byMargin()) {
                // A margin is put on the cost, so the costs are needed before the new bills exist.
                // The rates are judged again below, once the bills are there.
                const auto judged = JudgeRates(terms_, rates);
                BillByMargin(rates, factors(), {judged[RG].cost, judged[OT].cost, judged[DT].cost});
                for (Rate& rate : rates) rate.bill += Currency{100}; // covers the cost, whatever was rounded
            } else {
                BillByMarkup(rates, factors());
            }
        }
        put(rates);
        const auto judged = JudgeRates(terms_, rates);
        for (const RateBand band : {RG, OT, DT}) {
            markups[band]->Load(fourDecimals(judged[band].markup));
            margins[band]->Load(fourDecimals(judged[band].margin));
            profits[band]->Load(fourDecimals(rates[band].bill - judged[band].cost));
            costs[band]->Load(FixedText(judged[band].cost, false));
            margins[band]->setToolTip(judged[band].message);
        }
        // This text judges regular hours only; what there is to say about overtime and double time
        // stands in the tooltips of their margins.
        Messages.setText(Verdict(judged[RG]));
    }

    // What the rates are built on.
    void describe() {
        const ResultSet profile = db1.Query("SELECT ProfileDescription, Customer_Name FROM CustomerBillingProfile, CustomerMaster "
                                            "WHERE Customer_ID = CustomerKey AND BillingProfileKey = " +
                                            QuotedStr(terms_.billingProfile));
        const auto comment = [](const QString& text) { return text.isEmpty() ? QString("No Comments") : text; };
        const AgreedRates& agreed = standards_.profile;
        BillingProfile.setText(profile.isEmpty() ? QString("(Unknown)")
                                                 : QStringList{profile.value(0, 0) + " / " + profile.value(0, 1),
                                                               threeFactors("Markup", agreed.markups), comment(agreed.markupComment),
                                                               threeFactors("Margin", agreed.margins), comment(agreed.marginComment)}
                                                       .join('\n'));

        // Three outcomes: without the branch or the code the text stays "(Unknown)"; with both but
        // no rate of the branch for that code, the LEFT JOIN gives an empty Branch_ID and only the
        // factors are unknown; with a rate, its markups and margins follow.
        const ResultSet job =
            db1.Query(QString("SELECT Branch_Name, Gross_Profit_Estimator, Billing_Description, RATE.Branch_ID, MarginWARN "
                              "FROM CFG_BranchProfile BRANCH INNER JOIN JobBillCode CODE ON CODE.Billing_Code = %2 "
                              "LEFT JOIN JobBillRate RATE ON RATE.Branch_ID = BRANCH.Branch_ID AND "
                              "RATE.Billing_Code = CODE.Billing_Code WHERE BRANCH.Branch_ID = %1")
                          .arg(QuotedStr(terms_.branch), QuotedStr(terms_.billingCode)));
        QStringList about{"(Unknown)"};
        if (!job.isEmpty())
            about = {job.value(0, 0) + " / Estimator : " + fourDecimals(Currency::from(job.value(0, 1).toDouble())),
                     terms_.billingCode + " - " + job.value(0, 2)};
        if (!job.value(0, 3).isEmpty())
            about += {threeFactors("Markup", standards_.branch.markups),
                      threeFactors("Margin", standards_.branch.margins) + ", Warning : " + job.value(0, 4)};
        else if (!job.isEmpty())
            about += "Markup and Margin : (Unknown)";
        JobRate.setText(about.join('\n'));

        const ResultSet risk = db1.Query(QString("SELECT DescriptionShort, CalculationState, CalculationMethod, CalculationOvertime, "
                                                 "CalculationPercent FROM WCRate WHERE WCPolicyKey = %1 AND WCCode = %2")
                                             .arg(QuotedStr(terms_.wcPolicy), QuotedStr(terms_.wcCode)));
        if (risk.isEmpty()) return WorkerComp.setText("(Unknown)");
        const QString method = risk.value(0, 2);
        const char* const methods[] = {"Fixed Amount (2)", "Number of Hours/Units (3)", "Days Worked (4)"};
        // Methods 2 to 4 become 0 to 2, so "3" gives the second entry. Anything else falls outside
        // and shows nothing, except "1", which is dealt with first below; text that is no number
        // counts as 0 and ends at -2.
        const int other = method.toInt() - 2;
        WorkerComp.setText(QString("%1 %2 - %3 / Payroll=%4\nState : %5 %6")
                               .arg(terms_.wcPolicy, terms_.wcCode, risk.value(0, 0), db1.Config(Key::PayrollType), risk.value(0, 1),
                                    method == "1" ? QString("Percent of Gross (1) / %1 / Rate %2")
                                                        .arg(risk.value(0, 3) == "1" ? "Overtime" : "Straight Time", risk.value(0, 4))
                                    : other >= 0 && other < 3 ? QString(methods[other])
                                                              : QString()));
    }
};

} // namespace

// The window lives only for this call: a cancelled one gives nothing, and the caller keeps its
// rates. Accepted, it returns just the six rates, not the method or the factors behind them.
std::optional<Rates> CalculateRates(const RateTerms& terms, const Rates& rates) {
    TFormRateCalculator calculator(terms, rates);
    if (calculator.ShowModal() != QDialog::Accepted) return {};
    return calculator.Entered();
}
