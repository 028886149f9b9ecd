#include "employees/master.h"

#include "controls/check_box.h"
#include "controls/code_pickers.h"
#include "controls/combo.h"
#include "controls/date_edit.h"
#include "controls/label.h"
#include "controls/link_edit.h"
#include "controls/memo.h"
#include "controls/phone_edit.h"
#include "controls/side_menu.h"
#include "core/code_lists.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/record_facts.h"
#include "employees/delete_employee.h"
#include "employees/directed_add.h"
#include "employees/lookup.h"
#include "employees/service_codes.h"
#include "employees/summary.h"
#include "screens/openers.h"
#include "screens/postal_address.h"
#include "screens/record_actions.h"
#include "screens/settings.h"
#include "screens/user.h"

#include <QAction>
#include <QGroupBox>

namespace {

class TfrmEmpMaster : public TBaseFormDirectedAdd {
public:
    TfrmEmpMaster(const EmployeeRef& employee, const QString& page, const QString& contactID)
        : TBaseFormDirectedAdd("EM01", {"EmployeeMaster", "Employee_ID"}, employee, employee.id), initialPage_(page), contactID_(contactID) {
        FFormName = QStringLiteral("frmEmployeeMaster");
        FDisplayMessageID = QStringLiteral("The employee has been successfully added. Please use this opportunity to enter as "
                                           "much related information as possible. \r\rInformational message 5134");
    }

private:
    EmployeeHeader& header = widget("header", new EmployeeHeader);

    QWidget& GeneralInfoTabSheet = page("Main");
    QGroupBox& personGroup = group("Person");
    TQORxEdit& pdeSalutation = field<TQORxEdit>("pdeSalutation", "Salutation", "Salutation").length(15).lookup([this] { LookupSalutation(pdeSalutation); });
    TQORxEdit& pdeFName = field<TQORxEdit>("pdeFName", "First Name", "First_name").required().length(20);
    TQORxEdit& pdeMName = field<TQORxEdit>("pdeMName", "Middle Name", "Middle_Name").length(20);
    TQORxEdit& pdeLName = field<TQORxEdit>("pdeLName", "Last Name", "Last_name").required().length(25);
    TQORxEdit& pdeNickName = field<TQORxEdit>("pdeNickName", "Nickname", "nickname").length(20);
    TQORCombo& pdcbClassification = field<TQORCombo>("pdcbClassification", "Classification", "Classification").codes("CodeEmployeeClassification").required();
    TQORxEdit& pdeServiceArea =
        field<TQORxEdit>("pdeServiceArea", "Service Areas", "service_area").required().length(50).lookup([this] { LookUpServiceArea(pdeServiceArea); });
    TQORxEdit& pdeSpecialty =
        field<TQORxEdit>("pdeSpecialty", "Specialty", "Specialty").length(50).lookup([this] { LookUpSpecialty(pdeSpecialty, specialties_, PrimaryID()); });

    QGroupBox& controlGroup = group("Control");
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Status", "status").codes("io_employeestatus").required();
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch", "branch_id").codes("cfg_branchProfile").required();
    TQORCombo& pdcbUserOwner = field<TQORCombo>("pdcbUserOwner", "User Owner", "UserOwner").codes("cfg_UserProfile").required();
    TQORCheckbox& pdcbIsApproved = field<TQORCheckbox>("pdcbIsApproved", "Approved").notSaved().onChange([this] { approvalChanged(); });

    QGroupBox& mailingGroup = group("Mailing Address");
    PostalAddress mailing{*this, {"address1", "address2", "postalcode", "Postalcodeplus", "GeoLocationKey", "M"}};
    TQORCheckbox& ckResidence = field<TQORCheckbox>("ckResidence", "Same Residence Address").notSaved().onChange([this] { sameAddressClicked(); });

    QGroupBox& residenceGroup = group("Residence Address");
    PostalAddress residence{*this,
                            {"Residenceaddress1", "Residenceaddress2", "Residencepostalcode", "ResidencePostalcodeplus", "ResidenceGeoLocationKey", "R"}};

    QGroupBox& telephoneGroup = group("Telephone");
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone");
    TQORxPhone& pdeMobilePhone = field<TQORxPhone>("pdeMobilePhone", "Cell", "MobilePhone");
    TQORxPhone& pdmePhone2 = field<TQORxPhone>("pdmePhone2", "Phone 2", "Phone2");
    TQORCombo& pdcbSMSCarrier = field<TQORCombo>("pdcbSMSCarrier", "Carrier", "SMSCarrier").codes("CodeSMSCarrier").nullable();
    TQORxPhone& pdmePhone3 = field<TQORxPhone>("pdmePhone3", "Phone 3", "Phone3");
    TQORxFax& pdeFacsimile = field<TQORxFax>("pdeFacsimile", "Facsimile", "Facsimile");

    QGroupBox& placementGroup = group("Placement");
    TQORCheckbox& pdcbTemporary = field<TQORCheckbox>("pdcbTemporary", "Temporary", "PlacementTemporary");
    TQORCheckbox& pdcbContract = field<TQORCheckbox>("pdcbContract", "Contract", "PlacementContract");
    TQORCheckbox& pdcbTempToHire = field<TQORCheckbox>("pdcbTempToHire", "Temporary To Hire", "PlacementTemporaryToHire");
    TQORCheckbox& pdcbCareer = field<TQORCheckbox>("pdcbCareer", "Career", "PlacementCareer");
    TQORCheckbox& pdcbOther = field<TQORCheckbox>("pdcbOther", "Other", "PlacementOther").onChange([this] { placementOtherChanged(); });
    TQORxEdit& pdePlacementComment = field<TQORxEdit>("pdePlacementComment", "Comment", "PlacementComment").length(50);

    QGroupBox& sourceGroup = group("Source");
    TQORCombo& pdcbSource = field<TQORCombo>("pdcbSource", "Source", "Source").codes("CodeSourceEmployee").nullable();
    TQORxEdit& pdeSourceComment = field<TQORxEdit>("pdeSourceComment", "Source Comment", "Sourcecomment").length(50);
    TQORxDate& pdmeSourceDate = field<TQORxDate>("pdmeSourceDate", "Source Date", "sourceDate");
    TQORxEdit& pdeRecruiter = field<TQORxEdit>("pdeRecruitingSourceDetail", "Recruiter", "Recruiting_Source_Detail").table("EmployeeApplication").length(50);

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "UD 1", "userdefined1").length(50);
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "UD 2", "userdefined2").length(50);
    TQORxEdit& pdeUser3 = field<TQORxEdit>("pdeUser3", "UD 3", "userdefined3").length(50);
    TQORxEdit& pdeUser4 = field<TQORxEdit>("pdeUser4", "UD 4", "UserDefined4").length(75);
    TQORxEdit& pdeUser5 = field<TQORxEdit>("pdeUser5", "UD 5", "userdefined5").length(75);

    QWidget& WebOptionsTabSheet = page("Internet / Other");
    TQORLinkEdit& email = field<TQORLinkEdit>("email", "Primary Email", "InternetSMTPEMail").mail().length(75);
    TQORLinkEdit& email2 = field<TQORLinkEdit>("email2", "Other Email", "email_2").mail().length(75);
    TQORLinkEdit& www = field<TQORLinkEdit>("www", "WWW", "InternetHTTPWeb").length(200);
    TQORLinkEdit& www2 = field<TQORLinkEdit>("www2", "WWW Other", "InternetHTTPWeb2").length(200);
    TQORxEdit& pdedEmployeeNumber = field<TQORxEdit>("pdedEmployeeNumber", "Badge Number", "EmployeeNumber").numeric().readOnly();
    TQORxEdit& pdeSSN4 = field<TQORxEdit>("pdeSSN4", "SSN4").readOnly().notSaved().length(4);
    TQORxMemo& pdmemoalertmessage = field<TQORxMemo>("pdmemoalertmessage", "Alert Message", "alert_message").length(254);

    QWidget& tsEmergencyContact = page("Emergency Contact");
    TQORxEdit& pdeECFName = field<TQORxEdit>("pdeECFName", "First Name", "EmergencyContact_First_Name").left().length(30);
    TQORxEdit& pdeECLName = field<TQORxEdit>("pdeECLName", "Last Name", "EmergencyContact_Last_Name").right().length(30);
    PostalAddress emergency{*this,
                            {"EmergencyContact_Address1", "EmergencyContact_Address2", "EmergencyContact_PostalCode", "EmergencyContact_PostalCodePlus",
                             "EmergencyContact_GeoLocationKey", "EC"}};
    TQORxPhone& pdmeECPhoneDaytime = field<TQORxPhone>("pdmeECPhoneDaytime", "Daytime Phone", "EmergencyContact_PhoneDaytime");
    TQORxPhone& pdmeECPhoneEvening = field<TQORxPhone>("pdmeECPhoneEvening", "Evening Phone", "EmergencyContact_PhoneEvening");
    TQORxPhone& pdmeECPhoneWork = field<TQORxPhone>("pdmeECPhoneWork", "Work Phone", "EmergencyContact_PhoneWork");
    TQORLinkEdit& pdeECEmail = field<TQORLinkEdit>("pdeECEmail", "Email", "EmergencyContact_Email").mail().length(75);
    TQORxMemo& pdeECRelationship = field<TQORxMemo>("pdeECRelationship", "Relationship", "EmergencyContact_Relationship").length(254);

    // Columns that follow from what the user does elsewhere on the screen.
    TQORxDate& approvalPending = carrier<TQORxDate>("approvalPending", "ApprovalPending");
    TQORxEdit& approvalPendingType = carrier<TQORxEdit>("approvalPendingType", "ApprovalPendingType");
    TQORxEdit& pdePERSON_ID = carrier<TQORxEdit>("pdePERSON_ID", "PERSON_ID");
    TQORxEdit& pdeWebRegistrationCode = carrier<TQORxEdit>("pdeWebRegistrationCode", "WebRegistrationCode");

    QString initialPage_, contactID_;
    SpecialtyYears specialties_;

    template <class T>
    T& carrier(const char* name, const char* column) {
        T& control = field<T>(name, "", column);
        control.hide();
        return control;
    }

    void FormCreate() override;
    void AfterLoad() override;
    bool BeforeSave() override;
    bool SaveRecord() override;
    void AfterSave(bool added) override;
    bool DeleteRecord() override { return DeleteEmployee(PrimaryID()); }
    QString RelatedItems() const override { return ItemsDeletedWithEmployee(); }
    void SecurityChanged() override;

    void newEmployee();
    void fillFromContact();
    void showOtherRows();
    void approvalChanged();
    void sameAddressClicked();
    void sameAddress();
    void placementOtherChanged();
    void clearHotList();
};

void TfrmEmpMaster::FormCreate() {
    TBaseFormDirectedAdd::FormCreate();
    AddRecordActions(menu(), TQORContext::Employee, [this] { return PrimaryID(); });
    connect(&header, &EmployeeHeader::clearHotList, this, handler([this] { clearHotList(); }));
    for (PostalAddress* address : {&mailing, &residence}) address->OnResolved([this] { sameAddress(); });
}

void TfrmEmpMaster::AfterLoad() {
    if (FWasNew) {
        newEmployee();
    } else {
        TBaseFormDirectedAdd::AfterLoad();
        setWindowTitle(windowTitle() + QStringLiteral("      ") + PrimaryID());
        mailing.ShowPlace();
        residence.ShowPlace(&mailing);
        emergency.ShowPlace();
        ckResidence.SetStateWithNoEvent(residence.SameAs(mailing));
        showOtherRows();
        header.Show(EmployeeSummary::Read(PrimaryID()));
        specialties_ = ReadSpecialties(PrimaryID());
    }
    header.setVisible(!FWasNew);
    residenceGroup.setVisible(!ckResidence.GetChecked());
    pdcbIsApproved.SetStateWithNoEvent(approvalPending.GetEditText().isEmpty());
    pdePlacementComment.SetEn(pdcbOther.GetChecked());
    if (const QString page = std::exchange(initialPage_, {}); page.isEmpty())
        pdeSalutation.FocusEdit();
    else
        openPage(page);
    if (const QString alert = pdmemoalertmessage.GetEditText(); !alert.isEmpty())
        OpenScreen({.screen = QStringLiteral("EMPLOYEEALERT"), .record = PrimaryID(), .detail = alert});
}

void TfrmEmpMaster::newEmployee() {
    setWindowTitle(FCaptionHeader);
    User.SelectBranch(pdcbBranch);
    User.SelectUser(pdcbUserOwner);
    pdcbStatus.SelectDefault();
    pdcbClassification.SelectDefault();
    pdeServiceArea.SetEditText(IOS(QStringLiteral("IO_ServiceArea")).defaultCode);
    pdeSpecialty.SetEditText(IOS(QStringLiteral("CodeEmployeeSpecialty")).defaultCode);
    pdcbTemporary.SetChecked(Settings.defaultToTemporary);
    ckResidence.SetStateWithNoEvent(true);
    if (!contactID_.isEmpty()) fillFromContact();
}

void TfrmEmpMaster::fillFromContact() {
    const ResultSet contact =
        db1.Query(QStringLiteral("SELECT Salutation, First_Name, Middle_Name, Last_Name, NickName, MobilePhone, ApprovalPending, Inactive, "
                                 "InternetSMTPEmail FROM ContactMaster WHERE Contact_ID = ") +
                  QuotedStr(contactID_));
    if (contact.isEmpty()) return;
    TQORPanel* const fields[] = {&pdeSalutation, &pdeFName, &pdeMName, &pdeLName, &pdeNickName, &pdeMobilePhone, &approvalPending};
    for (int i = 0; i < int(std::size(fields)); ++i) fields[i]->SetEditText(contact.value(0, i));
    pdcbStatus.SelectCode(contact.value(0, 7) == QLatin1String("0") ? QStringLiteral("1") : QStringLiteral("2"));
    email2.SetEditText(contact.value(0, 8));
    pdePERSON_ID.SetEditText(contactID_);
}

// The recruiter stands in the application, the last digits of the social security number in the payroll master.
void TfrmEmpMaster::showOtherRows() {
    const ResultSet row = db1.Query(QStringLiteral("SELECT (SELECT COUNT(*) FROM EmployeeApplication WHERE EMPLOYEE_ID = %1), "
                                                   "(SELECT MAX(Recruiting_Source_Detail) FROM EmployeeApplication WHERE EMPLOYEE_ID = %1), "
                                                   "(SELECT MAX(RIGHT(RTRIM(SocialSecurityNumber), 4)) FROM EmployeePRMaster WHERE EMPLOYEE_ID = %1)")
                                        .arg(QuotedStr(PrimaryID())));
    pdeRecruiter.SetIsReadOnly(row.value(0, 0) == QLatin1String("0"));
    pdeRecruiter.Load(row.value(0, 1));
    pdeSSN4.Load(row.value(0, 2));
}

void TfrmEmpMaster::SecurityChanged() {
    TBaseFormDirectedAdd::SecurityChanged();
    if (QAction* remove = menu().MenuItemByCaption(QStringLiteral("Delete"))) remove->setEnabled(remove->isEnabled() && MayDeleteEmployees());
    if (QAction* options = menu().OptionsMenu()) options->setVisible(options->isVisible() && !FWasNew);
}

bool TfrmEmpMaster::BeforeSave() {
    sameAddress();
    return !ClassificationRefused(pdcbClassification, pdcbStatus.GetCDCode() == QLatin1String("1"));
}

bool TfrmEmpMaster::SaveRecord() {
    const QString id = PrimaryID();
    try {
        QuietErrors quiet;
        Transaction transaction;
        if (FWasNew) {
            pdedEmployeeNumber.SetEditText(db1.ExecuteCommand(QStringLiteral("EXEC NEXTKEYINTEGER OrderAssignment")));
            pdeWebRegistrationCode.SetEditText(id);
        }
        if (!PutFields(FWasNew, recordKey(), *this, table())) return false;
        if (!FWasNew && pdeRecruiter.CheckChange()) db1.Execute(pdeRecruiter.UpdateStatement(QStringLiteral("EMPLOYEE_ID = ") + QuotedStr(id)));
        WriteServiceAreas(id, pdeServiceArea.GetEditText());
        WriteSpecialties(id, pdeSpecialty.GetEditText(), specialties_);
        transaction.commit();
    } catch (const EAbort& error) {
        showError(error.text);
        return false;
    }
    ClearChanges();
    return true;
}

void TfrmEmpMaster::AfterSave(bool added) {
    if (added) SetEmployeeID(PrimaryID());
    RefreshEmployeeLookup(added, PrimaryID(), pdeFName.GetEditText(), pdeLName.GetEditText());
    if (!added && pdcbStatus.CheckChange() && Settings.historyOnStatusChange) bAddHistoryClick();
}

void TfrmEmpMaster::approvalChanged() {
    const bool approved = pdcbIsApproved.GetChecked();
    approvalPending.SetEditText(approved ? QString() : DateText(QDate::currentDate()));
    approvalPendingType.SetEditText(approved ? QString() : QStringLiteral("EDIT"));
}

void TfrmEmpMaster::sameAddressClicked() {
    residenceGroup.setVisible(!ckResidence.GetChecked());
    if (!ckResidence.GetChecked()) return;
    const Answer answer = ask({.text = QStringLiteral("Checking this box will copy the mailing \raddress into the residence address."),
                               .type = MessageType::Confirmation,
                               .buttons = {Answer::OK, Answer::Cancel}});
    if (answer == Answer::OK)
        sameAddress();
    else
        ckResidence.SetChecked(false);
}

void TfrmEmpMaster::sameAddress() {
    if (ckResidence.GetChecked() && !residence.SameAs(mailing)) residence.CopyFrom(mailing);
}

void TfrmEmpMaster::placementOtherChanged() {
    if (!pdcbOther.GetChecked()) pdePlacementComment.SetEditText({});
    pdePlacementComment.SetEn(pdcbOther.GetChecked());
}

void TfrmEmpMaster::clearHotList() {
    if (!confirm(QStringLiteral("Clear Hot List status?"))) return;
    OpenScreen({.screen = QStringLiteral("HOTLIST"), .record = PrimaryID(), .detail = QStringLiteral("REMOVE")});
    header.Show(EmployeeSummary::Read(PrimaryID()));
}

} // namespace

void LoadEmployeeMasterForm(const QString& employeeID, const QString& page, const QString& contactID) {
    if (!employeeID.isEmpty() && !CheckBranchSecurity(QStringLiteral("EM"), employeeID)) return;
    ShowScreen<TfrmEmpMaster>(employeeID, employeeID.isEmpty() ? EmployeeRef{} : EmployeeRef::Read(employeeID), page, contactID);
}

void LoadDirectedAdd() {
    if (g_wq.NewWindow() < 0) return;
    auto* first = new TfrmEmpMaster({}, {}, {});
    first->BeginWizard();
    first->Open();
}
