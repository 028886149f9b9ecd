/*
 * Edits an employee's payroll master, either as a screen of its own or as a step of the directed
 * add. FormCreate fits the form to the user's rights and the configuration, LoadNew proposes
 * values for a new record, and AfterLoad brings warnings and buttons in line with what was loaded.
 * Handlers that run on leaving a field correct or complete entries, and BeforeSave repeats what
 * they cannot guarantee. The state and local tax lists write to the database on their own, apart
 * from the saving of the master, which is why closing the form involves them.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/warning_label.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "payroll/setup/taxes.h"
#include "people/directed_add.h"
#include "screens/forms/record_use.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/user.h"
#include "terms/pay_bill_rates.h"

#include <QAction>
#include <QBoxLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// What the payroll has to know of an employee: who he is to the tax office, and how he is taxed and paid.
class TfrmEmpPayRollMaster : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpPayRollMaster(const EmployeeRef& employee)
        : TBaseFormDirectedAdd("EM03", {"EmployeePRMaster", "Employee_ID"}, employee, employee.id) {
        FFormName = "frmEmployeePayrollMaster";
    }

private:
    // Members are built in the order they stand here: the layout needs this widget, and warning()
    // needs the layout, so the two labels must come after both. The widget owns the layout.
    QWidget& warnings = widget("warnings", new QWidget);
    QHBoxLayout& warningLine = *new QHBoxLayout(&warnings);
    QLabel& lblDuplicateSSN = warning("lblDuplicateSSN", "SSN already exists");
    QLabel& LabelUnderage = warning("LabelUnderage", "Employee is Under 18");
    TQORxSSN& pdmeSSN = field<TQORxSSN>("pdmeSSN", "SSN", "SocialSecurityNumber").required().onLeave([this] { showDuplicate(); });
    // Stands in for pdmeSSN when the user may not edit the number; AfterLoad fills it.
    TQORLabel& LabelSSNDisplay = field<TQORLabel>("LabelSSNDisplay", "SSN").notSaved();
    TQORCombo& pdcbGender = field<TQORCombo>("pdcbGender", "Gender", "Gender").codes("CodePRGender").required();
    TQORCombo& pdcbEthnic = field<TQORCombo>("pdcbEthnic", "Ethnic Origin", "EthnicOrigin").codes("CodePREthnicOrigin").required();
    TQORxDate& pdmeBirthday = field<TQORxDate>("pdmeBirthday", "Birthday", "BirthDate")
                                  .required()
                                  .past()
                                  .refuses([this] { return pdmeBirthday.RefusedFuture("Birthday"); })
                                  .onLeave([this] { showAge(); });
    TQORCombo& pdcbMaritalStatus =
        field<TQORCombo>("pdcbMaritalStatus", "Marital Status", "MaritalStatus").codes("CodePRMaritalStatus").required();
    TQORCombo& pdcbPayGrade = field<TQORCombo>("pdcbPayGrade", "Pay Grade", "PayGrade").codes("io_paygrade").required();
    TQORCombo& pdcbCheck =
        field<TQORCombo>("pdcbCheck", "Check Handling", "CheckHandlingCode").codes("CODEPRCHECKHANDLING_VISIBLE_ONLY").required();
    TQORxDate& pdmeHireDate = field<TQORxDate>("pdmeHireDate", "Hire Date", "HireDate");
    TQORxDate& pdmeHireDateAdjusted = field<TQORxDate>("pdmeHireDateAdjusted", "Adjusted Hire Date", "HireDateAdjusted");
    TQORCheckbox& pdck942 = field<TQORCheckbox>("pdck942", "Household Employee (942) (Does Not Sync to Dynamics)", "IsHousehold942").wide();
    TQORCheckbox& pdckIsNYTaxDifference =
        field<TQORCheckbox>("pdckIsNYTaxDifference", "Withhold New York State Tax Difference", "IsNYTaxDifference").wide();
    TQORCheckbox& pdckMedicare =
        field<TQORCheckbox>("pdckMedicare", "Medicare Qualified Gov't Employee (Does Not Sync to Dynamics)", "IsMedicareGovt").wide();

    QGroupBox& federalGroup = group(" Federal Tax ");
    TQORCombo& pdcbFiling = field<TQORCombo>("pdcbFiling", "Filing Status", "FedFilingStatus").codes("codeprfilingfed").required();
    TQORCombo& pdcbEIC = field<TQORCombo>("pdcbEIC", "EIC Filing Status", "EICFilingStatus").codes("CodePRFilingEIC").required();
    TQORNumEdit& pdnumAdditional = field<TQORNumEdit>("pdnumAdditional", "Additional Withhold", "FedAdditionalWith").money().required();
    TQORNumEdit& pdnumEstimated = field<TQORNumEdit>("pdnumEstimated", "Estimated Withhold", "FedEstimatedWith").money().required();
    // The handler reaches the field through this and not through a copy, since the reference is
    // only bound once this initializer ends. The same holds for the handlers of the fields below
    // that name themselves.
    TQORNumEdit& pdnumFedExemptions =
        field<TQORNumEdit>("pdnumFedExemptions", "Exemptions", "FedExemptions").whole().required().onLeave([this] {
            dropSign(pdnumFedExemptions);
        });
    TQORNumEdit& pdnumFedAdditionalWithP =
        field<TQORNumEdit>("pdnumFedAdditionalWithP", "Withholding %", "ETPRAdditionalWithPercent").whole().onLeave([this] {
            dropSign(pdnumFedAdditionalWithP);
        });
    TQORNumEdit& pdnumW42020DependentClaimAmount =
        field<TQORNumEdit>("pdnumW42020DependentClaimAmount", "Dependent Claim Amt", "W42020_DependentClaimAmount")
            .money()
            .required()
            .onLeave([this] { dropSign(pdnumW42020DependentClaimAmount); });

    QGroupBox& w2Group = group(" W2 Information ");
    TQORCheckbox& pdckStatutory = field<TQORCheckbox>("pdckStatutory", "Statutory", "ISW2Statutory");
    TQORCheckbox& pdckDeceased = field<TQORCheckbox>("pdckDeceased", "Deceased", "ISW2Deceased");
    TQORCheckbox& pdckPension = field<TQORCheckbox>("pdckPension", "Pension Plan", "ISW2Pension");
    TQORCheckbox& pdckDeferred = field<TQORCheckbox>("pdckDeferred", "Deferred Comp", "ISW2DeferredComp");
    TQORCheckbox& pdckLegal = field<TQORCheckbox>("pdckLegal", "Legal Rep", "ISW2LegalRep");

    QGroupBox& citizenGroup = group(" U.S. Citizenship and Immigration Services ");
    TQORxEdit& pdeAlternateDoc = field<TQORxEdit>("pdeAlternateDoc", "Alternate Document ID", "I9Document1Number");
    TQORxDate& pdmeI9Date = field<TQORxDate>("pdmeI9Date", "I9 Date Verified", "I9VerifiedDate");
    TQORxDate& pdmeExpiration = field<TQORxDate>("pdmeExpiration", "Alternate Document Expiration", "I9Document1ExpireDate").ahead();
    TQORCheckbox& pdckIsCitizenUS = field<TQORCheckbox>("pdckIsCitizenUS", "Citizen", "IsCitizenUS");

    QGroupBox& miscellaneousGroup = group(" Miscellaneous ");
    TQORCheckbox& pdckIsSmoker = field<TQORCheckbox>("pdckIsSmoker", "Smoker", "IsSmoker");

    QGroupBox& gbADP = group(" ADP ");
    TQORCheckbox& pdckIsADPActive = field<TQORCheckbox>("pdckIsADPActive", "Is Active", "ADPIsActive").onLeave([this] { activeLeft(); });
    TQORxEdit& pdeADPFileNumber =
        field<TQORxEdit>("pdeADPFileNumber", "File Number", "ADPFileNumber").onLeave([this] { fileNumberLeft(); });
    QPushButton& pbAutoGenerate = button("pbAutoGenerate", "Auto Generate", [this] { generateFileNumber(); });
    TQORxEdit& pdeADPCompanyCode = field<TQORxEdit>("pdeADPCompanyCode", "Company Code", "ADPCompanyCode");
    TQORxEdit& pdeADPHomeDepartment = field<TQORxEdit>("pdeADPHomeDepartment", "Home Department", "ADPHomeDepartment");
    TQORxEdit& pdeADPTaxJurisdiction = field<TQORxEdit>("pdeADPTaxJurisdiction", "Tax Jurisdiction", "ADPTaxJurisdictionCode");
    TQORxDate& pdeTerminationDate = field<TQORxDate>("pdeTerminationDate", "Termination Date", "ADPTerminationDate");

    QGroupBox& customGroup = group(" Custom ");
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "(user defined)", "UserDefined1");
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "(user defined)", "UserDefined2");
    TQORxEdit& pdeUser3 = field<TQORxEdit>("pdeUser3", "(user defined)", "UserDefined3");

    QGroupBox& gbState = group(" State Tax ");
    // The list adds its grid and buttons to the form while it is being built, so it has to stand
    // after its own group and before the next one.
    TaxList stateTaxes{*this, stateTax, employee().id};
    QGroupBox& gbLocal = group(" Local Tax ");
    TaxList localTaxes{*this, localTax, employee().id};

    // Stays null in the wizard, where FormCreate adds no Inquiry option.
    QAction* inquiry_ = nullptr;
    // The last file number that was loaded, generated or passed by fileNumberLeft; a refused entry
    // falls back to it.
    QString acceptedFileNumber_;

    // Puts one more label on the shared warning line and returns it, so that a member can be bound
    // to it. Adding it to the layout gives it the warnings widget as parent, which then deletes
    // it.
    QLabel& warning(const char* name, const char* text) {
        auto* label = new WarningLabel(text);
        label->setObjectName(name);
        warningLine.setContentsMargins(0, 0, 0, 0);
        warningLine.addWidget(label);
        return *label;
    }

    void FormCreate() override {
        // This amount goes to RefuseNegative, whereas the exemptions, the percentage and the
        // dependent claim simply lose a minus sign on leaving the field.
        RefuseNegative(pdnumAdditional, "An amount to withhold");
        if (!WizardMode()) {
            inquiry_ = option("Inquiry", [this] { OpenScreen({.screen = "EM18", .owner = employee().id}); });
            // Payroll history can appear or vanish while the form is open, so a change to PRHist
            // has the option judged again. The listener is set up only here, where inquiry_ has a
            // value.
            recordChanges.Listen(this, "PRHist", [this] { offerInquiry(); });
            option("Create Manual Check Entry", [this] {
                OpenScreen({.screen = "EM27", .owner = employee().id});
            })->setEnabled(MayWriteIn("EM27-CreateManualCheck"));
        }
        pdmeSSN.setVisible(User.IsSSNEdit);
        pdmeSSN.A_IncludeWhenSave = User.IsSSNEdit; // others have a part of it only
        LabelSSNDisplay.setVisible(!User.IsSSNEdit);
        gbADP.setVisible(!db1.Config(Key::HideADPTab));
        pbAutoGenerate.setToolTip("Auto Generate File Number");
        NameFields({{pdeUser1, "PayRoll_UD_1"}, {pdeUser2, "PayRoll_UD_2"}, {pdeUser3, "PayRoll_UD_3"}});
    }

    void LoadNew() override {
        // The number is fetched only for users who may edit it; for others the field is hidden and
        // left out of the save.
        if (User.IsSSNEdit) // the applicant may have told it
            pdmeSSN.SetEditText(
                db1.ExecuteCommand("SELECT SocialSecurityNumber FROM EmployeeToldNumber WHERE Employee_ID = " + QuotedStr(employee().id)));
        const QString birthday = db1.Config(Key::BirthDateDefault);
        // A valid default fills the field. A blank setting that gives no date is passed over in
        // silence, while a filled one that gives none is reported and the birthday is left alone.
        if (const QDate day = QORStrToDate(birthday); day.isValid())
            pdmeBirthday.SetDate(day);
        else if (!birthday.trimmed().isEmpty())
            showError("Default Birth Date in config key 'Employee\\BirthDateDefault' is not valid and can't be used.");
    }

    // Leaving a field has not happened yet, so what the leave handlers would set is set here for
    // the loaded values. The duplicate warning starts hidden, because showDuplicate only judges a
    // number that was changed.
    void AfterLoad() override {
        TBaseFormDirectedAdd::AfterLoad();
        lblDuplicateSSN.hide();
        acceptedFileNumber_ = pdeADPFileNumber.GetEditText();
        if (!User.IsSSNEdit) LabelSSNDisplay.Load(db1.ExecuteCommand("SELECT dbo.ShownSSN(" + QuotedStr(employee().id) + ")"));
        showAge();
        // Spaces and case are ignored, so " adp " counts as ADP. This setting only enables the
        // group; whether it is visible was decided in FormCreate by another one.
        const bool usesADP = db1.Config(Key::PayrollType).trimmed().compare("ADP", Qt::CaseInsensitive) == 0;
        gbADP.setEnabled(usesADP);
        enableGenerate();
        if (inquiry_) offerInquiry();
    }

    // Uses inquiry_ without a test, so callers must make sure that it was created.
    void offerInquiry() { inquiry_->setEnabled(CanOpen("EM18") && EmployeeHasPayrollHistory(employee().id)); }

    // --- Who he is

    bool isDuplicate() const {
        // An empty number is no duplicate and never reaches the database. The employee's own id
        // goes along with the number, and a count above 0 means that it is taken.
        return pdmeSSN.HasValue() &&
               db1.QueryWith("EXECUTE ExistEmployeeSSN ?, ?", {pdmeSSN.GetEditText(), employee().id}).value(0, 0).toInt() > 0;
    }

    // An unchanged number hides the warning without a query, because the first test already
    // settles it.
    void showDuplicate() { lblDuplicateSSN.setVisible(pdmeSSN.GetDataValueChanged() && isDuplicate()); }

    // Someone born on 15 June 2010 turns 18 on 15 June 2028: the warning shows up to 14 June and
    // is gone on the day itself. For 29 February 2008 addYears gives 28 February 2026. An invalid
    // date stays invalid and sorts before today, so it brings no warning.
    void showAge() {
        const QDate birthday = pdmeBirthday.GetDate();
        LabelUnderage.setVisible(db1.Config(Key::Under18BirthdayWarning) && birthday.addYears(18) > QDate::currentDate());
    }

    // Turns -3 into 3, and leaves zero and positive values untouched without setting them again.
    static void dropSign(TQORNumEdit& number) {
        if (number.GetValue() < 0) number.SetValue(-number.GetValue());
    }

    // --- The number that the payroll service knows him by

    static QString sixDigits(const QString& number) { return number.rightJustified(6, u'0').right(6); }

    // Depends on both the active box and the file number, so it has to run again after either of
    // them is loaded, left or filled by code. A number that is already there must be cleared
    // before another can be generated.
    void enableGenerate() { pbAutoGenerate.setEnabled(pdckIsADPActive.GetChecked() && !pdeADPFileNumber.HasValue()); }

    void activeLeft() {
        enableGenerate();
        // Only an empty company code is filled from the configuration, so one that was typed is
        // kept.
        if (pdckIsADPActive.GetChecked() && !pdeADPCompanyCode.HasValue())
            pdeADPCompanyCode.SetEditText(QString(db1.Config(Key::ADPCompanyCode)).toUpper());
    }

    // Each call draws a new key from the database. It becomes the accepted number before it is
    // shown, so that fileNumberLeft falls back to it and not to an older one. The button then goes
    // off, as the field has a value.
    void generateFileNumber() {
        acceptedFileNumber_ = sixDigits(db1.ExecuteCommand("EXEC NEXTKEYINTEGER 'ADP'"));
        pdeADPFileNumber.SetEditText(acceptedFileNumber_);
        enableGenerate();
    }

    // Typing 123 is accepted as 000123 and the field is rewritten in that form. Typing 50 brings
    // an error and puts back the last accepted number. toInt reads in base ten, so the zeros in
    // front of 000123 do no harm when the field is left again.
    void fileNumberLeft() {
        const QString typed = pdeADPFileNumber.GetEditText();
        bool isNumber = false;
        const int number = typed.toInt(&isNumber);
        // Empty text is judged first, because toInt fails on it too and would bring the message
        // about numbers. Clearing is refused only if the employee is active and a number had been
        // accepted; otherwise it stands, and BeforeSave catches an active employee without one.
        const char* const fault = typed.isEmpty() ? (pdckIsADPActive.GetChecked() && !acceptedFileNumber_.isEmpty()
                                                         ? "The ADP File Number for an employee cannot be cleared if "
                                                           "they are marked as active with ADP."
                                                         : nullptr)
                                  : !isNumber     ? "The file number can contain only numbers."
                                  : number <= 50  ? "The file number must be between 51 and 999999."
                                                  : nullptr;
        if (fault)
            showError(fault);
        else
            acceptedFileNumber_ = typed.isEmpty() ? typed : sixDigits(QString::number(number));
        if (typed != acceptedFileNumber_) pdeADPFileNumber.SetEditText(acceptedFileNumber_);
        enableGenerate();
    }

    // --- Saving

    bool BeforeSave() override {
        // Marking an employee as active while the number is empty passes both leave handlers
        // without an error, so the pair is tested once more here.
        if (pdckIsADPActive.GetChecked() && !pdeADPFileNumber.HasValue()) {
            pdeADPFileNumber.Reject("Please either enter an ADP File Number for this employee\ror don't make this employee active "
                                    "for ADP.");
            return false;
        }
        // The tests run from cheap to costly, and the database is asked last. An existing record
        // whose number was not changed may be saved even if it shares that number, so older
        // duplicates do not block other edits. A new record is tested even when its number was
        // only proposed by LoadNew.
        if (!db1.Config(Key::StopDuplicateSSNs) || !(FWasNew || pdmeSSN.GetDataValueChanged()) || !isDuplicate()) return true;
        inform("There is already an employee with this SSN.\rAnother employee cannot be created with this SSN.");
        pdmeSSN.FocusEdit();
        return false;
    }

    // The save has already happened, so a service that cannot be reached brings only a message and
    // undoes nothing. Newly added masters are not sent, nor are employees without a TempBuddyID
    // above 0.
    void AfterSave(bool added) override {
        if (added) return;
        const QString known = db1.ExecuteCommand("SELECT TempBuddyID FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(employee().id));
        if (QORStrToInt(known) > 0 && !TellTimeSheetService(TQORContext::Employee, employee().id, true))
            inform("Payroll Master could not be sent to TempBuddy");
    }

    // MayBeDeleted goes first, so the base class is not asked about a record that has to stay.
    bool ConfirmDelete() override { return MayBeDeleted("PR", employee().id) && TBaseFormDirectedAdd::ConfirmDelete(); }

    // Taxes are stored as they are entered; without a master nobody would ever see them again.
    bool FormCloseQuery() override {
        // The base form decides first; if the taxes were removed before that, a refused close
        // would leave the form open without them.
        if (!TBaseFormDirectedAdd::FormCloseQuery()) return false;
        stateTaxes.TakeBack();
        localTaxes.TakeBack();
        return true;
    }
};

void openPayrollMaster(const Opening& opening) {
    const QString& id = opening.owner;
    // The permission is tested before the employee is read, so a refused user gets the message and
    // no screen.
    if (!User.IsPayrollEdit)
        return inform("Your user id does not currently have the \"Edit employee payroll settings\"\rpermission which "
                      "is required to view an employee's payroll master");
    ShowScreen<TfrmEmpPayRollMaster>(id, EmployeeRef::Read(id));
}

} // namespace

// Registers the form twice under the same code: as a screen that others open, and as a step that
// the directed add creates. The step function returns a plain new form, so its caller has to take
// ownership.
void RegisterPayrollMaster() {
    RegisterOpener("EM03", openPayrollMaster);
    RegisterDirectedAddStep("EM03",
                            [](const EmployeeRef& employee) -> TBaseFormDirectedAdd* { return new TfrmEmpPayRollMaster(employee); });
}
