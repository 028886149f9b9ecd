/*
 * Serves two jobs with one form: entering a new employee, from nothing, a contact or intake
 * answers, and reviewing one who waits for approval. An ID given to the constructor makes it a
 * review. Loading fills the fields, BeforeSave checks them, NewKey adds the generated values, and
 * SaveRecord writes them along with the approval or the contact's link. AfterSave then tells the
 * rest of the program and opens the welcome letter. The functions at the end open the form, or
 * save an open one ahead of a merge.
 */
#include "employees/intake/quick_application.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/link_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "employees/intake/duplicates.h"
#include "employees/intake/online_intake.h"
#include "employees/intake/resume_page.h"
#include "employees/intake/sections.h"
#include "employees/intake/skills_section.h"
#include "employees/lookup.h"
#include "employees/person_fields.h"
#include "employees/residence.h"
#include "employees/service_codes.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"
#include "terms/placement_kinds.h"

#include <QAction>
#include <QGroupBox>
#include <QScopedValueRollback>
#include <QStatusBar>

namespace {

class TfrmEmpASAP : public TBaseEmployeeForm {
public:
    // A review brings pending, a new entry at most a contactID. pending.id decides reviews_ for
    // the life of the form, so a new employee doesn't turn into a review once he is saved.
    explicit TfrmEmpASAP(const EmployeeRef& pending = {}, const QString& contactID = {})
        : TBaseEmployeeForm("EN02", {"EmployeeMaster", "Employee_ID"}, pending, pending.id), contactID_(contactID),
          reviews_(!pending.id.isEmpty()) {}

    // Needs a form that is already open, or loading would come after the answers. The skills grid
    // is filled from outside its section, so RowsChanged has to follow; fromIntake_ turns on the
    // check in knownNumber.
    void FillFrom(const TEncryptedIniFile& responses) {
        FillApplication(*this, skills.grid(), responses);
        skills.RowsChanged();
        name.pdeSalutation.FocusEdit();
        fromIntake_ = true;
    }
    // While merges_ is set, SaveRecord leaves the approval columns as they are and AfterSave stops
    // before the invitation. The rollback resets it on return, also when the save throws.
    // bSaveClick returns nothing, hence the look at FSavingSuccess.
    bool SaveForMerge() {
        const QScopedValueRollback merges(merges_, true);
        bSaveClick();
        return FSavingSuccess;
    }

private:
    // Members are built in the order they stand in, so what a section takes by reference has to be
    // declared above it: mailing before residence, applicationPage before application.
    QWidget& detailsPage = page("Details");
    QGroupBox& personGroup = group("Person");
    PersonName name{*this};
    ServiceCodes serviceCodes{*this};

    QGroupBox& mailingGroup = group("Mailing Address");
    PostalAddress mailing{*this, {"address1", "address2", "postalcode", "Postalcodeplus", "GeoLocationKey", "M"}};
    Residence residence{*this, mailing};

    QGroupBox& telephoneGroup = group("Telephone");
    PersonTelephones telephones{*this};

    QGroupBox& internetGroup = group("Internet");
    TQORLinkEdit& email = field<TQORLinkEdit>("email", "Email", "InternetSMTPEmail").mail().wide();
    TQORLinkEdit& www = field<TQORLinkEdit>("www", "WWW", "InternetHTTPWeb").left();
    TQORLinkEdit& www2 = field<TQORLinkEdit>("www2", "WWW Other", "InternetHTTPWeb2").right();
    TQORxEdit& pdeInternetPassword = field<TQORxEdit>("pdeInternetPassword", "PIN", "InternetPassword").length(10);
    // Not stored with the employee: AfterLoad preselects the configured site and AfterSave hands
    // the choice to the welcome letter.
    TQORCombo& pdcmbLinqoSiteID = field<TQORCombo>("pdcmbLinqoSiteID", "Linqo Site").codes("portal_site").notSaved();
    TQORxEdit& pdeSSN4 = field<TQORxEdit>("pdeSSN4", "SSN4").readOnly().notSaved().length(4);

    QGroupBox& controlGroup = group("Control");
    PersonControl control{*this};

    QGroupBox& placementGroup = group("Placement");
    PlacementKinds placement{*this};

    QGroupBox& sourceGroup = group("Source");
    PersonSource source{*this};

    QGroupBox& customGroup = group("Custom");
    PersonCustomFields custom{*this};

    QWidget& applicationPage = page("Application");
    ApplicationSection application{*this, applicationPage};
    QWidget& availabilityPage = page("Availability");
    AvailabilitySection availability{*this, availabilityPage};
    QWidget& educationPage = page("Education");
    EducationSection education1{*this, group("Education 1"), 1}, education2{*this, group("Education 2"), 2};
    QWidget& employersPage = page("Past Employers");
    PastEmployerSection employer1{*this, group("Past Employer 1"), 1}, employer2{*this, group("Past Employer 2"), 2},
        employer3{*this, group("Past Employer 3"), 3};
    QWidget& skillsPage = page("Skills");
    SkillsSection skills{*this, [this](const QString& count) { status().showMessage(count); }};
    QWidget& resumePage = page("Resume");
    ResumePage resume{*this, [this] { return name.OnPaper(PrimaryID()); }};

    // Columns that follow from how he came in.
    TQORxEdit& pdePERSON_ID = field<TQORxEdit>("pdePERSON_ID", "", "PERSON_ID").hidden();
    TQORxEdit& pdeWebRegistrationCode = field<TQORxEdit>("pdeWebRegistrationCode", "", "WebRegistrationCode").hidden();
    TQORxEdit& pdedEmployeeNumber = field<TQORxEdit>("pdedEmployeeNumber", "", "EmployeeNumber").hidden();
    TQORCheckbox& IsManageCalendar = field<TQORCheckbox>("IsManageCalendar", "", "IsManageCalendar").hidden();
    TQORCheckbox& IsManageSchedule = field<TQORCheckbox>("IsManageSchedule", "", "IsManageSchedule").hidden();

    const QString contactID_;
    const bool reviews_;
    bool fromIntake_ = false, merges_ = false;
    bool isInUse_ = false;    // by the back office or an order: he can't be deleted here
    bool hasAccount_ = false; // at the portal: he needs no invitation

    void FormCreate() override {
        NamePersonFields(telephones, custom);
        pdeInternetPassword.A_QORSecret = true;
        serviceCodes.specialtyRefusal =
            "Invalid Specialty code entered.\r\n\r\n"
            "Please enter a valid Specialty code, or multiple Specialty codes separated by the '/' symbol.\r\n\r\n"
            "You may click the lookup button next to the Specialty code box to select codes manually.";
    }
    void MakeMenu() override;
    void LoadNew() override;
    void AfterLoad() override;
    void SecurityChanged() override;
    bool MayDelete() const override { return TBaseEmployeeForm::MayDelete() && MayDeleteEmployees(); }
    bool ChangesMade() override { return TBaseEmployeeForm::ChangesMade() || reviews_; } // saving approves him
    bool BeforeSave() override;
    QString NewKey() override;
    bool SaveRecord() override;
    void AfterSave(bool added) override;
    void bSaveClick() override;
    void bDeleteClick() override;

    bool knowsPlace(PostalAddress& address, const char* which);
    bool knownNumber();
    void checkForDuplicates();
};

void TfrmEmpASAP::MakeMenu() {
    menu().addItem("Close", [this] { bExitClick(); });
    menu().addItem("Save", [this] { bSaveClick(); });
    menu().addItem("Options");
    menu().addItem("Delete...", [this] { bDeleteClick(); })->setVisible(reviews_);
    // Stays hidden until AfterLoad finds one of the known kinds of pending approval.
    menu().addItem("Check For Duplicates", [this] { checkForDuplicates(); })->setVisible(false);
}

void TfrmEmpASAP::LoadNew() {
    BeginPerson(*this, control);
    source.pdcbSource.ClearItemIndex(); // he has to be asked
    if (!contactID_.isEmpty()) TakeContact(contactID_, *this, control, email);
}

void TfrmEmpASAP::AfterLoad() {
    TBaseEmployeeForm::AfterLoad();
    IsManageCalendar.SetChecked(db1.Config(Key::IsManageCalendar));
    IsManageSchedule.SetChecked(db1.Config(Key::IsManageSchedule));
    pdeInternetPassword.SetEn(FWasNew || User.IsInternetPasswordEdit);
    // A configured site that isn't in the list gives a negative index, which max turns into 0, the
    // first site. With a single site there is nothing to choose.
    pdcmbLinqoSiteID.SetItemIndex(std::max(0, pdcmbLinqoSiteID.IndexOfCode(db1.Config(Key::LinqoSite))));
    pdcmbLinqoSiteID.SetEn(pdcmbLinqoSiteID.Items().size() > 1);
    if (!reviews_) return;

    // Only a review gets here; a new employee keeps isInUse_ and hasAccount_ false. The third
    // column is 1 when the DynamicsKey is empty and no assignment is active: no key but 2 active
    // assignments gives 0, and isInUse_ becomes true.
    const ResultSet row =
        db1.Query(QString("SELECT ApprovalPendingType, RIGHT(dbo.ShownSSN(EMPLOYEE_ID), 4), "
                          "CASE WHEN ISNULL(DynamicsKey, '') = '' AND ISNULL(Assignment_Active_Count, 0) = 0 THEN 1 ELSE 0 END, "
                          "ISNULL(WebAccount, 0) "
                          "FROM EmployeeMaster M WHERE EMPLOYEE_ID = ") +
                  QuotedStr(PrimaryID()));
    pdeSSN4.Load(row.value(0, 1));
    isInUse_ = row.value(0, 2) == "0";
    hasAccount_ = row.value(0, 3) != "0";
    static const QHash<QString, QString> ways{
        {"WEBEMP", "Web-Employee Changes"}, {"RESUME", "Resume Mgr-New Employee"}, {"FRWNEW", "Web-New Employee"}};
    // The type is looked up in capitals, so frwnew gives Web-New Employee. An unlisted or empty
    // type leaves the title and the menu as they were.
    const QString way = ways.value(row.value(0, 0).toUpper());
    if (way.isEmpty()) return;
    setWindowTitle(way + " - " + employee().fullName());
    menu().MenuItemByCaption("Check For Duplicates")->setVisible(true);
}

void TfrmEmpASAP::SecurityChanged() {
    TBaseEmployeeForm::SecurityChanged();
    // Comes after the base class, so that isInUse_ has the last word on deleting.
    allowDelete(FbLocked && !isInUse_);
}

bool TfrmEmpASAP::knowsPlace(PostalAddress& address, const char* which) {
    if (address.HasPlace()) return true;
    address.postalCode.Reject(
        QString("The employee %1 address' postal code\r\nis not recognized.\r\n\r\nPlease correct this before trying to save the employee.")
            .arg(QLatin1String(which)));
    return false;
}

// The intake site may have told his social security number, and somebody may have it already.
bool TfrmEmpASAP::knownNumber() {
    if (!fromIntake_ || !db1.Config(Key::IntakeSavesSSN)) return false;
    QString number = custom.pdeUser5.GetEditText();
    // SSN: 000-12-3456 becomes 000123456: the prefix takes 5 characters, and up to 17 after it are
    // searched for digits. Text without the prefix is looked up as it stands.
    if (number.startsWith("SSN: ")) number = DigitsOnly(number.mid(5, 17));
    if (number.isEmpty() || db1.QueryWith("EXECUTE ExistEmployeeSSN ?, 'AAAAAAAA'", {number}).value(0, 0).toInt() == 0) return false;
    custom.pdeUser5.Reject("The Social security number used by this new employee is a duplicate of an existing social security \r\n"
                           "number.  Change the SSN to a vaild one, or remove the SSN from the user defined field and try \r\n"
                           "saving the employee again.");
    return true;
}

// The checks stop at the first refusal, so later ones don't add their messages. knownNumber is
// negated because it answers true for a duplicate, while true from here lets the save go on.
bool TfrmEmpASAP::BeforeSave() {
    return !knownNumber() && knowsPlace(mailing, "mailing") && knowsPlace(residence.address(), "residence") &&
           !ClassificationRefused(name.pdcbClassification, control.pdcbStatus.GetCDCode() == "1");
}

// The badge number and registration code go into hidden fields, so that SaveRecord stores them
// with the rest. The registration code is the new ID itself.
QString TfrmEmpASAP::NewKey() {
    const QString id = TBaseEmployeeForm::NewKey();
    pdedEmployeeNumber.SetEditText(NextBadgeNumber());
    pdeWebRegistrationCode.SetEditText(id);
    return id;
}

// When PutFields fails, neither the approval nor the contact is touched, so nobody is approved
// with values that weren't stored.
bool TfrmEmpASAP::SaveRecord() {
    if (!PutFields(FWasNew, recordKey(), *this, table())) return false; // the sections store themselves
    if (reviews_ && !merges_)                                           // else he is about to be merged
        db1.Execute(QString("UPDATE EmployeeMaster SET ApprovalPending = NULL, ApprovalPendingType = NULL WHERE ") + whereRecord());
    if (!contactID_.isEmpty())
        db1.Execute(
            QString("UPDATE ContactMaster SET PERSON_ID = %1 WHERE CONTACT_ID = %2").arg(QuotedStr(PrimaryID()), QuotedStr(contactID_)));
    return true;
}

// SetEmployee comes first because the lookup refresh reads the names back through employee().
// hasAccount_ is false for a new employee, so he gets a registration code and a welcome letter, as
// does a reviewed one whose WebAccount is null or 0.
void TfrmEmpASAP::AfterSave(bool added) {
    SetEmployee({PrimaryID(), name.pdeFName.GetEditText(), name.pdeLName.GetEditText()});
    RefreshEmployeeLookup(added, PrimaryID(), employee().firstName, employee().lastName);
    if (!contactID_.isEmpty()) recordChanges.Tell("ContactMaster", contactID_); // is an employee now
    if (merges_) return;
    if (!hasAccount_) {
        CreateLinqoRegistrationCode(true, PrimaryID());
        OpenScreen({.screen = "WELCOMELETTER", .owner = PrimaryID(), .detail = pdcmbLinqoSiteID.GetCDCode(), .context = "EM"});
    }
    if (!fromIntake_) FormDestroyCommandWithFlag(PrimaryID(), DeferredCommand::LoadEmployeeMaster);
}

// FWasNew is read before Save, as AfterSave and OnAdded must know how the record stood beforehand.
// A failed save skips both. Closing comes last, since the steps before it still use the form.
void TfrmEmpASAP::bSaveClick() {
    const bool added = FWasNew;
    if (!Save()) return;
    runHandler([&] { AfterSave(added); });
    if (added && OnAdded) OnAdded(PrimaryID());
    if (FCloseWindow) CloseWithoutSaving();
}

void TfrmEmpASAP::bDeleteClick() { DeleteEmployee(employee()); }

void TfrmEmpASAP::checkForDuplicates() {
    const QString first = name.pdeFName.GetEditText(), last = name.pdeLName.GetEditText();
    if (!first.isEmpty() && !last.isEmpty()) return CheckForDuplicates({PrimaryID(), first, last});
    inform("Please enter a complete name to be checked for duplicates");
    (first.isEmpty() ? name.pdeFName : name.pdeLName).FocusEdit();
}

// Null when no window is to be had or the form doesn't open, so each caller has to test the
// result.
TfrmEmpASAP* openNew(const QString& contactID = {}) {
    if (g_wq.NewWindow() < 0) return nullptr;
    auto* form = new TfrmEmpASAP({}, contactID);
    return form->Open() ? form : nullptr;
}

} // namespace

// The form is opened first and filled second, so the answers go over the blank start that LoadNew
// made. Filling stores nothing; that waits for a save.
void CreateEmployeeFrom(const TEncryptedIniFile& responses) {
    auto* form = openNew();
    if (!form) return;
    form->FillFrom(responses);
    form->BringForward(); // from the questions that the answers raised
}

void ReviewEmployee(const QString& employeeID) {
    if (CheckBranchSecurity("EM", employeeID)) ShowScreen<TfrmEmpASAP>(employeeID, EmployeeRef::Read(employeeID));
}

bool SaveReview(const QString& employeeID) {
    auto* review = g_wq.FindForm<TfrmEmpASAP>(employeeID);
    return !review || review->SaveForMerge();
}

void RegisterQuickApplication() {
    // Only for the context CT is the owner taken as a contact's ID; otherwise the form starts
    // blank. The callback is attached after opening and runs from bSaveClick once a new employee
    // is saved.
    RegisterOpener("EN02", [](const Opening& opening) {
        auto* form = openNew(opening.context == "CT" ? opening.owner : QString());
        if (form) form->OnAdded = opening.added;
    });
}
