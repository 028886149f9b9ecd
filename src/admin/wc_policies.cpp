/*
 * Builds two modal maintenance screens, one for workers' compensation policies and one for the
 * rates under a policy, and registers how each is opened. An opening first passes the
 * configuration check and the window check; only then is the form constructed. The member
 * initialisers create the fields and tie them to columns, so declaration order is creation order.
 * On the rate screen the policy chosen in the combo becomes the owner key, which drives the list
 * and the defaults of a new record.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/forms/maintenance_form.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"

#include <QGroupBox>

namespace {

// What an office's back office keeps in several companies is set up there.
bool keptElsewhere() {
    // Blanks around the value and its case are ignored, so " dyn-quel " counts too. A result of
    // true means that the user has already been told why.
    if (db1.Config(Key::PayrollType).trimmed().compare("DYN-QUEL", Qt::CaseInsensitive) != 0) return false;
    inform("This feature is not available in this database, which is configured to\r"
           "synchronize with more than one Microsoft Dynamics company.\r\r"
           "To configure these settings, please change the 'master' company\r"
           "in the Microsoft Dynamics application.");
    return true;
}

template <class Form>
void registerForm(const char* screen) {
    // Both tests run at each opening, not at registration, and a screen refused by keptElsewhere()
    // never reaches NewWindow(). The form is a temporary that lives until ShowModal() returns, so
    // each opening starts with a new one.
    RegisterOpener(QLatin1String(screen), [](const Opening&) {
        if (!keptElsewhere() && g_wq.NewWindow() > 0) Form().ShowModal();
    });
}

// The insurances for workers' compensation.
class TfrmWCPolicy : public TBaseMaintenanceForm {
public:
    TfrmWCPolicy()
        : TBaseMaintenanceForm("AD03", {"WCPolicy", "WCPolicyKey"},
                               {.procedure = "GRID_LIST_WCPolicy",
                                .key = "State",
                                .title = "Manage Policy",
                                .one = "policy",
                                .none = "No Policies currently entered"}) {}

private:
    QGroupBox& policyGroup = group("Policy");
    TQORxEdit& pdePolicy =
        field<TQORxEdit>("pdePolicy", "Policy", "WCPolicyKey").required().refuses([this] { return RefusedKey(pdePolicy, "Policy IDs"); });
    TQORxEdit& pdeCompany = field<TQORxEdit>("pdeCompany", "Company", "DescriptionShort").required();
    TQORxEdit& pdePolicyNumber = field<TQORxEdit>("pdePolicyNumber", "Policy Number", "PolicyNumber");
    TQORCheckbox& pdckVisible = field<TQORCheckbox>("pdckVisible", "Visible", "IsVisible");

    QGroupBox& agentGroup = group("Agent");
    TQORxEdit& pdeAgentName = field<TQORxEdit>("pdeAgentName", "Agent Name", "AgentName");
    TQORxPhone& pdeAgentPhone = field<TQORxPhone>("pdeAgentPhone", "Agent Phone", "Phone");
    TQORxEdit& pdeAgentExtension = field<TQORxEdit>("pdeAgentExtension", "Ext", "PhoneExtension").right();

    QGroupBox& addressGroup = group("Address");
    PostalAddress address{*this};

    void LoadNew() override { pdckVisible.SetChecked(true); }
};

// What an insurance takes for each kind of work.
class TfrmWCRate : public TBaseMaintenanceForm {
public:
    TfrmWCRate()
        : TBaseMaintenanceForm("AD04", {"WCRate", "WCCode", "WCPolicyKey"},
                               {.procedure = "GRID_LIST_WCRate",
                                .key = "Code",
                                .title = "Manage WC Code",
                                .one = "worker comp rate",
                                .none = "No WC Codes currently entered"}) {}

private:
    // This combo has no column and isn't saved with the rate: it chooses whose rates are listed.
    // AfterLoad() sets it back to the owner key.
    TQORCombo& WCPolicyCombo =
        field<TQORCombo>("WCPolicyCombo", "Policy").codes("WCPolicy").notSaved().wide().onChange([this] { choosePolicy(); });
    QGroupBox& codeGroup = group("WC Code");
    TQORxEdit& WCCodeEdit =
        field<TQORxEdit>("WCCodeEdit", "WC Code", "WCCode").required().refuses([this] { return RefusedKey(WCCodeEdit, "WC Codes"); });
    TQORxEdit& DescriptionEdit = field<TQORxEdit>("DescriptionEdit", "Description", "DescriptionShort").required();
    TQORCombo& StateCombo = field<TQORCombo>("StateCombo", "Calculation State", "CalculationState").codes("CodePRState").required().wide();
    TQORCheckbox& VisibleCheckbox = field<TQORCheckbox>("VisibleCheckbox", "Visible", "IsVisible");

    QGroupBox& premiumGroup = group("Premium");
    // The digit before the dash is the item's code. LoadNew() and showFieldsOfType() rely on these
    // digits, so renumbering an item means changing them too.
    TQORCombo& CalculationTypeCombo =
        field<TQORCombo>("CalculationTypeCombo", "Calculation Type", "CalculationMethod")
            .items({"1 - Percent of Gross", "2 - Fixed Amount", "3 - Number of Units/Hours", "4 - Days Worked"})
            .required()
            .wide()
            .numeric()
            .onChange([this] { typeChosen(); });
    // The "0" item has to stay first, because LoadNew() selects it by code and typeChosen() by
    // index.
    TQORCombo& OvertimeMethodCombo = field<TQORCombo>("OvertimeMethodCombo", "Overtime Method", "CalculationOvertime")
                                         .items({"0 - Straight Pay Rate", "1 - Overtime Pay Rate"})
                                         .wide()
                                         .numeric();
    TQORNumEdit& PercentageEdit = field<TQORNumEdit>("PercentageEdit", "Percentage", "CalculationPercent").decimals(4);
    TQORNumEdit& WageLimitEdit = field<TQORNumEdit>("WageLimitEdit", "Wage Limit", "CalculationWageLimit").money();
    TQORNumEdit& pdnumCalculationAmount = field<TQORNumEdit>("pdnumCalculationAmount", "Amount", "CalculationAmount").money();
    TQORNumEdit& pdnumCalculationUnit = field<TQORNumEdit>("pdnumCalculationUnit", "Per Unit", "CalculationUnit").decimals(4);

    void FormShowing() override {
        if (WCPolicyCombo.GetCDCode().isEmpty()) WCPolicyCombo.SetItemIndex(0);
        // The owner key is set before the base class runs, since ListParameters() and AfterLoad()
        // read it.
        setOwnerKey(WCPolicyCombo.GetCDCode());
        TBaseMaintenanceForm::FormShowing();
    }

    void choosePolicy() {
        // The key must change before the list is shown again, or the list would be asked for the
        // former policy's rates.
        setOwnerKey(WCPolicyCombo.GetCDCode());
        ShowList();
    }

    QString ListParameters() const override { return QuotedStr(ownerKey()); }
    QString RecordName() const override { return DescriptionEdit.GetEditText(); }

    void LoadNew() override {
        VisibleCheckbox.SetChecked(true);
        // A policy key "TX" preselects that state if the combo lists it; a key that isn't listed
        // leaves the combo as it is.
        if (StateCombo.IndexOfCode(ownerKey()) >= 0) StateCombo.SelectCode(ownerKey()); // policies are named after their states
        CalculationTypeCombo.SelectCode("1");
        OvertimeMethodCombo.SelectCode("0");
    }

    void AfterLoad() override {
        TBaseMaintenanceForm::AfterLoad();
        if (PrimaryID().isEmpty() && mode() == Mode::Browse)
            setWindowTitle(QString("No WC Codes currently entered for Policy - ") + ownerKey());
        WCPolicyCombo.Load(ownerKey());
        showFieldsOfType();
    }

    // Type "1" shows the overtime method, percentage and wage limit, "2" the amount alone, and any
    // other code, or none, the per-unit figure. Only visibility changes here, so AfterLoad() can
    // call it without clearing loaded values.
    void showFieldsOfType() {
        const QString type = CalculationTypeCombo.GetCDCode();
        const bool percent = type == "1", amount = type == "2";
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&OvertimeMethodCombo, &PercentageEdit, &WageLimitEdit})
            field->setVisible(percent);
        pdnumCalculationAmount.setVisible(amount);
        pdnumCalculationUnit.setVisible(!percent && !amount);
    }

    // What doesn't belong to the type is stored as zero.
    void typeChosen() {
        showFieldsOfType();
        // isHidden() tells whether the field itself was hidden, while isVisible() would also be
        // false before the form is on screen. Going from type 1 to type 2 zeroes the percentage,
        // wage limit and unit and keeps the amount.
        for (TQORNumEdit* number : {&PercentageEdit, &WageLimitEdit, &pdnumCalculationAmount, &pdnumCalculationUnit})
            if (number->isHidden()) number->SetValue(0);
        if (OvertimeMethodCombo.isHidden()) OvertimeMethodCombo.SetItemIndex(0);
    }
};

} // namespace

void RegisterWCPolicies() {
    registerForm<TfrmWCPolicy>("AD03");
    registerForm<TfrmWCRate>("AD04");
}
