/*
 * Lets the user enter or change one line of a manual check: earnings, a tax or a deduction. Each
 * dialog works on its own copy of the line, whose values are found by column name. FormShowing
 * brings them into the fields, and bSaveClick writes them back once the entries pass. editWith
 * hands the copy to the caller only when the dialog was accepted, so cancelling leaves the
 * caller's line as it was. Taxes and deductions share a dialog and differ in a flag.
 */
#include "payroll/checks/lines.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/late_label.h"
#include "controls/widgets/warning_label.h"
#include "core/messages.h"
#include "core/money.h"
#include "core/sql.h"
#include "database/code_texts.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/lists/compensation_codes.h"
#include "screens/openers.h"
#include "terms/billing_code_lookup.h"
#include "terms/billing_codes.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QPushButton>

namespace {

// The fields are bound to the columns of the line, which nobody stores before its check.
class LineDialog : public TBaseOKCancelForm {
public:
    // The dialog's own copy. If it is empty a new line is being entered, and both the loading and
    // the window title go by that.
    CheckLine line;

protected:
    LineDialog(const char* screen, const CheckLine& edited) : TBaseOKCancelForm(screen), line(edited) { FCheckForChanges = true; }

    virtual bool IsComplete() { return true; } // false: the user knows why

    void FormShowing() override {
        TBaseOKCancelForm::FormShowing();
        // The FormShow of both dialogs reads the fields, so they must be filled by then. A new
        // line empties every field; for an existing one, fields without a column are passed over
        // and left to the dialog itself.
        for (TQORPanel* field : fields())
            if (line.isEmpty())
                field->LoadNothing();
            else if (!field->A_QORTColumn.isEmpty())
                field->Load(line.value(field->A_QORTColumn));
    }

    void bSaveClick() override {
        // The checks run from left to right and the first failure ends the save: the line is not
        // touched and the base class does not get to finish the dialog.
        if (!InitializeSaveVariables() || MissingRequired() || !IsComplete()) return;
        // The line is filled before the base class saves. Should that fail, only the dialog's copy
        // has changed.
        for (const TQORPanel* field : fields())
            if (!field->A_QORTColumn.isEmpty()) line[field->A_QORTColumn] = field->GetParamSQLText();
        TBaseOKCancelForm::bSaveClick();
    }
};

class TfrmAddEarnings : public LineDialog {
public:
    TfrmAddEarnings(const CheckLine& edited, const QString& branch, const QString& taxGroup)
        : LineDialog("EM26", edited), branch_(branch), taxGroup_(taxGroup) {}

private:
    // The branch limits the billing codes that are accepted, and the tax group determines the
    // states on offer.
    const QString branch_, taxGroup_;
    TQORCombo& pdcbpaycode = field<TQORCombo>("pdcbpaycode", "Pay Code", "EarningsKey").codes("CodePayBill").required();
    TQORxDate& pdmeCheckDate = field<TQORxDate>("pdmeCheckDate", "Week Ending", "WeekEnding").required();
    TQORNumEdit& pdnumUnits =
        field<TQORNumEdit>("pdnumUnits", "Units", "Units").decimals(2).required().onChange([this] { compareAmount(); });
    TQORNumEdit& pdnumRate = field<TQORNumEdit>("pdnumRate", "Rate", "Rate").money().required().onChange([this] { compareAmount(); });
    TQORNumEdit& pdnumCheckAmount =
        field<TQORNumEdit>("pdnumCheckAmount", "Amount", "Amount").money().required().onChange([this] { compareAmount(); });
    QPushButton& ButtonRateCalculator = button("ButtonRateCalculator", "Calculate", [this] { calculate(); });
    WarningLabel& warning = widget("WarningLabel", new WarningLabel("Warning:  Amount does not equal Units * Rate"));

    QGroupBox& workGroup = group("");
    TQORxEditKey& pdeBillingCode = field<TQORxEditKey>("pdeBillingCode", "Billing Code", "JobBillCode")
                                       .keyOf("JOBBILLCODE")
                                       .required()
                                       .wide()
                                       .lookup([this] { lookUpBillingCode(); })
                                       .jump([this] { showBillingCode(); })
                                       .onLeave([this] { billingCodeLeft(); });
    // The text is made by this function when the label refreshes, so code that sets the billing
    // code has to call Refresh afterwards.
    LateLabel& BillCodeDecription =
        widget("BillCodeDecription",
               new LateLabel([this](QLabel& label) { label.setText(GetBillingOfferLabel(branch_, pdeBillingCode.GetEditText(), true)); }));
    TQORxEdit& pdeWCCode = field<TQORxEdit>("pdeWCCode", "WC Code", "WCCode").pickedOnly().length(30).left().lookup([this] {
        // A lookup that was given up leaves the code as it was, and then the description needs no
        // refresh.
        if (LookUpWCCode(pdeWCCode)) lblWCCode.Refresh();
    });
    LateLabel& lblWCCode = widget("lblWCCode", new LateLabel([this](QLabel& label) {
                                      const QString code = pdeWCCode.GetEditText();
                                      // Splits at the first dash only: "1234-AB-C" gives "1234"
                                      // and "AB-C". Without a dash the second part is empty.
                                      label.setText(WCCodeDescription(code.section('-', 0, 0), code.section('-', 1)));
                                  }));
    TQORCombo& pdcbStateUC = field<TQORCombo>("pdcbStateUC", "UC State", "StateUC").required().left();
    TQORCombo& pdcbStateWith = field<TQORCombo>("pdcbStateWith", "Withholding State", "StateWith").required().right();
    // The last billing code that was let through; billingCodeLeft compares with it and goes back
    // to it.
    QString acceptedCode_;

    void FormCreate() override {
        ButtonRateCalculator.setToolTip("Calculate Amount (F10)");
        BillCodeDecription.SetLines(2);
        lblWCCode.SetLines(1);
        // Both fields offer the same states, those active for the tax group, written like "NY -
        // New York". A group without any leaves nothing to choose in two required fields.
        const QStringList states = db1.Query("SELECT TAXED.StateCode + ' - ' + STATE.Description FROM PR_TAX_STATE TAXED INNER JOIN "
                                             "CodePRState STATE ON STATE.Code = TAXED.StateCode WHERE TAXED.IsActive = 1 AND "
                                             "TAXED.PRTaxGroupKey = " +
                                             QuotedStr(taxGroup_))
                                       .texts();
        pdcbStateUC.SetItems(states);
        pdcbStateWith.SetItems(states);
    }

    void FormShow() override {
        setWindowTitle(QString(line.isEmpty() ? "Insert" : "Edit") + " Manual Earnings Record");
        // The code loaded with the line counts as accepted without a check. An older line can thus
        // be edited even if the branch no longer has its code, as long as the code is not changed.
        acceptedCode_ = pdeBillingCode.GetEditText();
        for (LateLabel* about : {&BillCodeDecription, &lblWCCode}) about->Refresh();
        // Sets the warning for the values just loaded, before the user changes anything.
        compareAmount();
    }

    // F10 does the same as the Calculate button, and returning true reports the key as handled.
    // Other keys go on to the base class.
    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() != Qt::Key_F10) return LineDialog::FormKeyDown(key);
        calculate();
        return true;
    }

    // Rounded because the amount is in cents: 7.25 units at 15.33 make 111.1425, which becomes
    // 111.14. Without rounding, an amount of 111.14 would be reported as wrong.
    Currency product() const { return NearestCent(Currency::from(pdnumUnits.GetValue()) * Currency::from(pdnumRate.GetValue())); }
    // Only a hint. This dialog adds no check of its own on saving, so an amount that differs from
    // units times rate can be stored.
    void compareAmount() { warning.setVisible(product() != Currency::from(pdnumCheckAmount.GetValue())); }
    void calculate() { pdnumCheckAmount.SetEditText(FixedText(product(), false)); }

    void lookUpBillingCode() {
        const auto picked = PickBillingCode(branch_, {}, pdeBillingCode.GetEditText());
        if (!picked) return;
        pdeBillingCode.SetEditText(*picked);
        // The picked code takes the same path as a typed one, which checks it against the branch
        // and renews the description.
        billingCodeLeft();
    }

    void showBillingCode() { OpenScreen({.screen = "BC02", .record = pdeBillingCode.GetEditText(), .owner = branch_}); }

    // Checks a code once it is complete rather than at each key. An unchanged code returns at once
    // and costs no query. An empty one is let through here, since the field is required and is
    // caught on saving. Another code needs a row in JobBillRate for this very branch.
    void billingCodeLeft() {
        const QString code = pdeBillingCode.GetEditText();
        if (code == acceptedCode_) return;
        if (!code.isEmpty() &&
            !db1.DoesTableRowExist("JobBillRate", "Billing_Code = " + QuotedStr(code) + " AND Branch_ID = " + QuotedStr(branch_))) {
            showError("This billing code is not valid for this branch.\r"
                      "Please use the lookup to find the correct billing code.");
            // Puts back the last good code: with "A1" accepted and "B2" refused, the field shows
            // "A1" again and keeps the focus.
            pdeBillingCode.SetEditText(acceptedCode_);
            pdeBillingCode.FocusEdit();
        }
        // Read from the field again, because after a refusal it no longer holds the code checked
        // above.
        acceptedCode_ = pdeBillingCode.GetEditText();
        BillCodeDecription.Refresh();
    }
};

class TfrmAddDeductions : public LineDialog {
public:
    TfrmAddDeductions(const CheckLine& edited, bool isTax) : LineDialog("EM29", edited), isTax_(isTax) {}

private:
    const bool isTax_;
    TQORCombo& pdcbdeductions =
        field<TQORCombo>("pdcbdeductions", "Code", "DeductionKey").required().wide().onChange([this] { codeChanged(); });
    // Not marked as required here, since codeChanged decides for each code whether it is required
    // and shown at all.
    TQORCombo& pdcbJurisdiction = field<TQORCombo>("pdcbJurisdiction", "Jurisdiction", "MagMedia01").wide();
    TQORxDate& pdmeCheckDate = field<TQORxDate>("pdmeCheckDate", "Week Ending", "WeekEnding").required().left();
    TQORNumEdit& pdnumAmount = amount("pdnumAmount", "Amount", "Amount");
    TQORNumEdit& pdnumEarnings = amount("pdnumEarnings", "Earnings", "Earnings");
    TQORNumEdit& pdnumEarningsTaxed = amount("pdnumEarningsTaxed", "Earnings Taxed", "EarningsTaxed");
    TQORNumEdit& pdnumEarningsUsed = amount("pdnumEarningsUsed", "Earnings Used", "EarningsUsed");
    TQORNumEdit& pdnumAmountRequired = amount("pdnumAmountRequired", "Amount Required", "AmountRequired");
    TQORNumEdit& pdnumHealthCareCost = amount("pdnumHealthCareCost", "Healthcare Cost", "HealthcareCost");
    TQORCheckbox& InArrearsCheckBox = field<TQORCheckbox>("InArrearsCheckBox", "In Arrears?", "IsArrears").left();

    QGroupBox& responsibleGroup = group(" Responsible Party ");
    // The two buttons have no column, so LineDialog does not store them. FormShow and bSaveClick
    // translate them from and to Responsible, where "M" is the employer and "E" the employee.
    TQORRadioButton& EmployerBtn =
        field<TQORRadioButton>("EmployerBtn", "Employe&r").selects(1).left().onChange([this] { showHealthcareCost(); });
    TQORRadioButton& EmployeeBtn =
        field<TQORRadioButton>("EmployeeBtn", "Employe&e").selects(2).beside().onChange([this] { showHealthcareCost(); });

    TQORNumEdit& amount(const char* name, const char* caption, const char* column) {
        return field<TQORNumEdit>(name, caption, column).money().required();
    }

    void FormCreate() override {
        setMinimumHeight(350); // some codes bring a field of their own
        // The first letter of the classification divides the codes: F, S, W and L are offered as
        // taxes, O as deductions. EIC is left out by name, and so are hidden and inactive codes.
        pdcbdeductions.SetItems(db1.Query(QString("SELECT RTRIM(DeductionKey) + ' - ' + RTRIM(Description50) FROM "
                                                  "PR_DEDUCTION WHERE IsVisible = 1 AND IsActive = 1 AND DeductionKey "
                                                  "<> 'EIC' AND LEFT(Classification, 1) IN (%1) ORDER BY DeductionKey")
                                              .arg(isTax_ ? "'F', 'S', 'W', 'L'" : "'O'"))
                                    .texts());
    }

    void FormShow() override {
        setWindowTitle(QString("%1 Manual %2 Record").arg(line.isEmpty() ? "Insert" : "Edit", isTax_ ? "Tax" : "Deduction"));
        // Must come before the two lines below. It replaces the list of jurisdictions and resets
        // both buttons, so the stored jurisdiction and payer would be lost if they were set first.
        codeChanged();
        pdcbJurisdiction.Load(line.value("MagMedia01"));
        // A new line has no payer and keeps what codeChanged set. Any stored value other than "M"
        // selects the employee.
        if (const QString payer = line.value("Responsible"); !payer.isEmpty()) (payer == "M" ? EmployerBtn : EmployeeBtn).SetChecked(true);
    }

    // Compares whole codes without regard to case, so "sui" matches "SUI" but "SUI2" does not.
    bool isOneOf(std::initializer_list<const char*> codes) const {
        return std::any_of(codes.begin(), codes.end(), [code = pdcbdeductions.GetCDCode()](const char* each) {
            return code.compare(QLatin1String(each), Qt::CaseInsensitive) == 0;
        });
    }

    // Some taxes are owed to a state, or for a risk; and the law says who pays them.
    void codeChanged() {
        // The query also serves as the flag below: a null pointer means the code has no
        // jurisdiction. SUI brings the list of states, WC that of the WC codes, while FIT brings
        // none, and the field is emptied, hidden and no longer required.
        const char* const places = isOneOf({"FUTA", "SOP1", "SOP2", "SOP3", "SDI", "SUI"})
                                       ? "SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM CodePRState"
                                   : isOneOf({"WC"}) ? "SELECT RTRIM(WCCode) + ' - ' + RTRIM(Description50) FROM "
                                                       "WCCode WHERE IsVisible = 1"
                                                     : nullptr;
        pdcbJurisdiction.SetItems(places ? db1.Query(places).texts() : QStringList());
        if (pdcbJurisdiction.GetItemIndex() < 0) pdcbJurisdiction.ClearItemIndex();
        pdcbJurisdiction.SetRequired(places);
        pdcbJurisdiction.setVisible(places);

        // Three cases. FUTA sets the employer and locks the employee. SUI and the others in the
        // second list open both buttons and set neither, so the user must choose. The rest, such
        // as FIT, set the employee and lock the employer.
        const bool onlyEmployer = isOneOf({"FUTA"}), either = isOneOf({"SOP1", "SOP2", "SOP3", "OASDI", "SDI", "SUI", "WC", "MEDICARE"});
        EmployerBtn.SetEn(onlyEmployer || either);
        EmployeeBtn.SetEn(!onlyEmployer);
        // Set without events, so showHealthcareCost runs once at the end, when both buttons have
        // their final state.
        EmployerBtn.SetStateWithNoEvent(onlyEmployer);
        EmployeeBtn.SetStateWithNoEvent(!onlyEmployer && !either);
        showHealthcareCost();
    }

    void showHealthcareCost() {
        // The cost is asked for only when the employer is not the payer and the code is marked as
        // healthcare. With the employer chosen, the query is skipped. bSaveClick takes the
        // visibility of this field as its answer, so hiding it for another reason would change
        // what is stored.
        pdnumHealthCareCost.setVisible(!EmployerBtn.GetChecked() &&
                                       db1.DoesTableRowExist("PR_DEDUCTION", "Is_Healthcare_Deduction = 1 AND DeductionKey = " +
                                                                                 QuotedStr(pdcbdeductions.GetCDCode())));
    }

    // Stops only codes that either party may pay, because codeChanged has already set a button for
    // the others.
    bool IsComplete() override {
        if (EmployerBtn.GetChecked() || EmployeeBtn.GetChecked()) return true;
        inform("Please select the responsible party");
        EmployerBtn.FocusEdit();
        return false;
    }

    void bSaveClick() override {
        // Asked before saving, because isVisible() is false for every field once the dialog itself
        // is hidden.
        const bool hasPlace = pdcbJurisdiction.isVisible(), isHealthcare = pdnumHealthCareCost.isVisible();
        LineDialog::bSaveClick();
        // After a failed save the dialog goes on, and the line gets none of the values below.
        if (!FSavingSuccess) return;
        // Replaces what the hidden field has just stored. MEDICARE, OASDI and FIT get an empty
        // text, any other code without a jurisdiction gets itself, so "DENT" is stored as "DENT".
        // With a jurisdiction, the value LineDialog stored stays.
        if (!hasPlace) line["MagMedia01"] = isOneOf({"MEDICARE", "OASDI", "FIT"}) ? "" : pdcbdeductions.GetCDCode();
        line["IsHealthcareCostRelated"] = isHealthcare ? "True" : "False";
        line["Responsible"] = EmployerBtn.GetChecked() ? "M" : "E";
    }
};

// Whatever follows the line goes on to the dialog's constructor: branch and tax group for
// earnings, the tax flag for the other two. The dialog lives only during this call, so its line is
// copied out before the return.
template <class Dialog, class... Arguments>
bool editWith(CheckLine& line, const Arguments&... arguments) {
    Dialog dialog(line, arguments...);
    if (dialog.ShowModal() != QDialog::Accepted) return false;
    line = dialog.line;
    return true;
}

} // namespace

// As with the two below, true means that the line now holds the new values. An empty line asks for
// a new one.
bool EditEarnings(CheckLine& line, const QString& branch, const QString& taxGroup) {
    return editWith<TfrmAddEarnings>(line, branch, taxGroup);
}
bool EditTax(CheckLine& line) { return editWith<TfrmAddDeductions>(line, true); }
bool EditDeduction(CheckLine& line) { return editWith<TfrmAddDeductions>(line, false); }
