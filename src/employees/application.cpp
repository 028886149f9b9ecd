/*
 * Describes the record form EM13 for an employee's application: four pages of fields bound to
 * columns of EmployeeApplication. The member initialisers build the form. They run in the order of
 * declaration, so each page() and group() call comes before the fields written below it.
 * FormCreate() then names the user-defined fields and enables or disables three pages by the
 * user's rights, and AfterLoad() dates a new record. Other files get in through
 * RegisterApplication(), since the class sits in an unnamed namespace.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "people/directed_add.h"
#include "screens/records/named_fields.h"

#include <QGroupBox>
#include <QLabel>

namespace {

class TfrmEmpApp : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpApp(const EmployeeRef& employee, const QString& = {})
        : TBaseFormDirectedAdd("EM13", {"EmployeeApplication", "Employee_ID"}, employee, employee.id) {
        // Set by hand because it differs from the class name. Whatever goes by the form's name
        // follows this text, so renaming the class does not change it.
        FFormName = "frmEmployeeApplication";
    }

private:
    QWidget& generalPage = page("General");
    // The first text is the field's name at run time and the third its column; renaming the member
    // changes neither. The check reaches pdmeAppDate through this, and that reference is bound
    // only when the whole chain has returned, so it must not be called earlier.
    TQORxDate& pdmeAppDate = field<TQORxDate>("pdmeAppDate", "Application Date", "Application_Date").required().past().refuses([this] {
        return pdmeAppDate.RefusedFuture("Application Date");
    });
    TQORCombo& pdcbSource =
        field<TQORCombo>("pdcbSource", "Recruiting Source", "Recruiting_Source").codes("io_recruitingsource").required();
    TQORxEdit& pdeSourceID = field<TQORxEdit>("pdeSourceID", "Recruiting Details", "Recruiting_Source_Detail");
    TQORCombo& pdcbLifting = field<TQORCombo>("pdcbLifting", "Lifting Ability", "Lifting_Ability").codes("io_weight");
    TQORCheckbox& pdckSmoking = field<TQORCheckbox>("pdckSmoking", "Smoking Acceptable", "Smoking_Acceptable");
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "UD 2", "User_Defined_2");
    TQORxEdit& pdeUser3 = field<TQORxEdit>("pdeUser3", "UD 3", "User_Defined_3");
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Comment", "Comment");

    QGroupBox& licenseGroup = group(" Driver License ");
    TQORxEdit& pdeNumber = field<TQORxEdit>("pdeNumber", "Number", "Driver_License_Number");
    TQORCombo& pdcbState = field<TQORCombo>("pdcbState", "State", "Driver_License_State").codes("CodeGeoState").right();

    QGroupBox& drugTestGroup = group(" Drug Test ");
    TQORCheckbox& pdckTake = field<TQORCheckbox>("pdckTake", "Willing to Take", "Drug_Test_Response");
    // A check box despite its prefix, which marks combos elsewhere in this class;
    // pdcbIsNoPriorConvictionRequirementMet is the other exception.
    TQORCheckbox& pdcbIsDrugTestRequirementMet =
        field<TQORCheckbox>("pdcbIsDrugTestRequirementMet", "Requirement Met", "IsDrugTestRequirementMet").right();
    // Like the application date, this one asks for past() and brings its own words for a refused
    // future date. The bonding, investigation and contract dates do neither.
    TQORxDate& pdmeDate = field<TQORxDate>("pdmeDate", "Date", "Drug_Test_Taken_Date").past().refuses([this] {
        return pdmeDate.RefusedFuture("Drug Test Date");
    });
    TQORCombo& pdcbResult = field<TQORCombo>("pdcbResult", "Result", "Drug_Test_Taken_Result").codes("io_drugtestresult").right();
    TQORxMemo& pdmemoDrugDetails = field<TQORxMemo>("pdmemoDrugDetails", "Details", "Drug_Test_Comment");

    QWidget& criminalPage = page("Criminal");
    QGroupBox& convictionGroup = group(" Conviction ");
    // Uses a mask for month and year instead of the TQORxDate of the other dates, so no day is
    // asked for.
    TQORMaskEdit& pdmeMonthYear = field<TQORMaskEdit>("pdmeMonthYear", "Month / Year", "Conviction_Date").monthYear();
    TQORxEdit& pdeCity = field<TQORxEdit>("pdeCity", "City", "Conviction_City");
    TQORCombo& pdcbConvictionState = field<TQORCombo>("pdcbConvictionState", "State", "Conviction_State").codes("CodeGeoState").right();
    TQORxMemo& pdmemoDetailsCon = field<TQORxMemo>("pdmemoDetailsCon", "Offense Details", "Conviction_Detail");
    TQORCheckbox& pdcbIsNoPriorConvictionRequirementMet =
        field<TQORCheckbox>("pdcbIsNoPriorConvictionRequirementMet", "No Prior Convictions Requirement Met",
                            "IsNoPriorConvictionRequirementMet")
            .wide();

    QGroupBox& bondingGroup = group(" Bonding ");
    TQORCheckbox& pdckBonding = field<TQORCheckbox>("pdckBonding", "Past Bonding", "Bond_Past_Bonding");
    TQORxDate& pdmeSubDate = field<TQORxDate>("pdmeSubDate", "Submission Date", "Bond_Date").right();
    TQORxMemo& pdmemoDetailsBonding = field<TQORxMemo>("pdmemoDetailsBonding", "Details", "Bond_Comment");
    QLabel& bondingNote = widget("bondingNote", new QLabel("Please note in detail if a past bond attempt has been refused."));

    QGroupBox& investigationGroup = group(" FBI / Police Investigation ");
    TQORxDate& pdmeFBIDate = field<TQORxDate>("pdmeFBIDate", "Date", "FBI_Date");
    TQORCombo& pdcbClearance =
        field<TQORCombo>("pdcbClearance", "U.S. Clearance", "US_Security_Clearance").codes("io_USSecurityClearance").right();
    TQORxMemo& pdmemoDetailsFBI = field<TQORxMemo>("pdmemoDetailsFBI", "Details", "FBI_Comment");

    // Called in the middle of the initialisers, which puts its page between Criminal and
    // Compliance. contracts() must not touch members declared below this one, whose references are
    // not bound yet.
    QWidget& contractsPage = contracts();

    QWidget& compliancePage = page("Compliance");
    QGroupBox& preOfferGroup = group(" Veteran Status - Pre Offer");
    TQORCombo& VeteranPreResponse = field<TQORCombo>("VeteranPreResponse", "Veteran Pre-Offer", "veteran_ofccp_pre")
                                        .codes("OFCCP_VETERAN_PRE_OFFER_CODES")
                                        .required()
                                        .wide();
    QGroupBox& postOfferGroup = group(" Veteran Status - Post Offer");
    // The post-offer answers have a check box and a column each, because one person can belong to
    // several of these classifications. The pre-offer answer above is a single code.
    TQORCheckbox& postDisabled = field<TQORCheckbox>("postDisabled", "Disabled Veteran", "veteran_ofccp_post_disabled");
    TQORCheckbox& postSeparated =
        field<TQORCheckbox>("postSeparated", "Recently Separated Veteran", "veteran_ofccp_post_recently_separated");
    TQORCheckbox& postWartime =
        field<TQORCheckbox>("postWartime", "Active Wartime or Campaign Badge Veteran", "veteran_ofccp_post_wartime_or_campaign");
    TQORCheckbox& postMedal = field<TQORCheckbox>("postMedal", "Armed Forces Service Medal Veteran", "veteran_ofccp_post_service_medal");
    TQORCheckbox& postDeclined =
        field<TQORCheckbox>("postDeclined", "Protected Veteran, Decline Self-Identification", "veteran_ofccp_post_declined");
    TQORCheckbox& postNotProtected = field<TQORCheckbox>("postNotProtected", "Not a Protected Veteran", "veteran_ofccp_post_not_protected");
    QGroupBox& disabilityGroup = group(" Disability ");
    TQORCombo& DisabilityOfccp =
        field<TQORCombo>("DisabilityOfccp", "Disability", "disability_ofccp").codes("OFCCP_DISABILITY_CODES").required().wide();
    TQORxMemo& pdmemoAccomodation = field<TQORxMemo>("pdmemoAccomodation", "Accommodation", "disability_accommodation");
    TQORxMemo& pdmemoDescription = field<TQORxMemo>("pdmemoDescription", "Description", "disability_description");

    // Five contracts that the office names itself.
    QWidget& contracts() {
        QWidget& all = page("Contracts");
        // Each turn passes its number with the beginnings of the names, such as 3 with
        // "Contract_Date_", so five turns make 15 fields. They have no members of their own;
        // raising the limit needs matching columns in the table.
        for (int n = 1; n <= 5; ++n) {
            field<TQORCheckbox>(n, "pdckContract", "(user defined)", "Contract_Check_").left();
            field<TQORxDate>(n, "pdmeContract", "Date", "Contract_Date_").right();
            field<TQORxMemo>(n, "pdmemoContract", "Details", "Contract_Comment_").lines(2);
        }
        return all;
    }

    void FormCreate() override {
        // Pairs each field with the key of its caption. The "UD 1" to "UD 3" given at the
        // declarations are only the captions they start with.
        NameFields({{pdeUser1, "Application_UD_1"}, {pdeUser2, "Application_UD_2"}, {pdeUser3, "Application_UD_3"}});
        postDeclined.setToolTip("I am a protected veteran, but I choose not to self-identify the classifications to which I belong");
        // General is not listed, so this loop leaves it as it is. A further page with a right of
        // its own needs one more pair here.
        const std::pair<QWidget*, const char*> guarded[] = {
            {&criminalPage, "EM13-CRIME"}, {&contractsPage, "EM13-CONTRACT"}, {&compliancePage, "EM13-COMPLY"}};
        for (const auto& [page, object] : guarded) enablePage(*page, QORSecurityManager.HasObjectSecurity(QLatin1String(object)));
    }

    void AfterLoad() override {
        TBaseFormDirectedAdd::AfterLoad();
        // Comes after the base class's AfterLoad(), so nothing done there can replace the date.
        // Only a new record gets today's; a stored one keeps the date it was saved with.
        if (FWasNew) pdmeAppDate.SetDate(QDate::currentDate());
    }
};

} // namespace

void RegisterApplication() { RegisterEmployeeRecords<TfrmEmpApp>("EM13"); }
