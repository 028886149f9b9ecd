/*
 * Shows one employee's record across its pages, creates new ones, from nothing or from a contact,
 * and serves as a step of the directed add. The members build the screen while the form is
 * constructed; after that the base class drives it through the overridden hooks for creating,
 * loading and saving. FWasNew and WizardMode() decide in many of them what applies, because a new
 * record has no stored rows and the wizard has no extra menu entries. Other screens get here
 * through the free functions and the openers registered under screen IDs.
 */
#include "employees/master.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "employees/lookup.h"
#include "employees/onboarding/background_page.h"
#include "employees/onboarding/page.h"
#include "employees/pages/availability.h"
#include "employees/pages/biography.h"
#include "employees/pages/resume.h"
#include "employees/person_fields.h"
#include "employees/residence.h"
#include "employees/service_codes.h"
#include "employees/summary.h"
#include "people/delete_employee.h"
#include "people/directed_add.h"
#include "platform/calendar.h"
#include "screens/dialogs/record_alert.h"
#include "screens/records/approval.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/services/portal_access.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/user.h"
#include "terms/placement_kinds.h"

#include <QAction>
#include <QGroupBox>
#include <QPushButton>
#include <QStatusBar>
#include <QTabBar>
#include <QTabWidget>

namespace {

// Members are initialised in the order of declaration, and nothing else here ties a field to the
// page or group named above it, so moving a declaration moves the control. The order also matters
// where one part is built on another: residence needs mailing, and portal needs email and control,
// to be there before it.
class TfrmEmpMaster : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpMaster(const EmployeeRef& employee, const QString& contactID = {})
        : TBaseFormDirectedAdd("EM01", {"EmployeeMaster", "Employee_ID"}, employee, employee.id), contactID_(contactID) {
        FFormName = "frmEmployeeMaster";
        FDisplayMessageID = "The employee has been successfully added. Please use this opportunity to enter as "
                            "much related information as possible. \r\rInformational message 5134";
    }

    QString PortalSite() const override { return portal.Site(); }

    void Alert() { // once the record can be seen
        const QString text = pdmemoalertmessage.GetEditText();
        if (text.isEmpty()) return;
        EmployeeAlert(PrimaryID(), text);
        BringForward();
    }

private:
    EmployeeHeader& header = widget("header", new EmployeeHeader);

    QWidget& GeneralInfoTabSheet = page("Main");
    QGroupBox& personGroup = group("Person");
    PersonName name{*this};
    ServiceCodes serviceCodes{*this};

    QGroupBox& controlGroup = group("Control");
    PersonControl control{*this};
    Approval approval{*this};

    QGroupBox& mailingGroup = group("Mailing Address");
    PostalAddress mailing{*this, {"address1", "address2", "postalcode", "Postalcodeplus", "GeoLocationKey", "M", "City", "StateCode"}};
    Residence residence{*this, mailing};

    QGroupBox& telephoneGroup = group("Telephone");
    PersonTelephones telephones{*this};

    QGroupBox& placementGroup = group("Placement");
    PlacementKinds placement{*this};

    QGroupBox& sourceGroup = group("Source");
    PersonSource source{*this};
    // This column lives in EmployeeApplication, not in EmployeeMaster, so it can be saved only if
    // the employee has a row there. LoadNew and showOtherRows switch the field accordingly.
    TQORxEdit& pdeRecruiter =
        field<TQORxEdit>("pdeRecruitingSourceDetail", "Recruiter", "Recruiting_Source_Detail").table("EmployeeApplication");

    QGroupBox& customGroup = group("Custom");
    PersonCustomFields custom{*this};

    QWidget& WebOptionsTabSheet = page("Internet / Other");
    TQORLinkEdit& email = field<TQORLinkEdit>("email", "Primary Email", "InternetSMTPEMail").mail().wide();
    TQORLinkEdit& email2 = field<TQORLinkEdit>("email2", "Other Email", "email_2").mail().wide();
    TQORLinkEdit& www = field<TQORLinkEdit>("www", "WWW", "InternetHTTPWeb").wide();
    TQORLinkEdit& www2 = field<TQORLinkEdit>("www2", "WWW Other", "InternetHTTPWeb2").wide();
    TQORxEdit& pdedEmployeeNumber = field<TQORxEdit>("pdedEmployeeNumber", "Badge Number", "EmployeeNumber").numeric().readOnly();
    TQORxEdit& pdeSSN4 = field<TQORxEdit>("pdeSSN4", "SSN4").readOnly().notSaved().length(4);
    TQORLabel& lbempweb = field<TQORLabel>("lbempweb", "Portal ID").left(); // with the PIN he identifies himself there
    TQORxEdit& pdeInternetPassword = field<TQORxEdit>("pdeInternetPassword", "PIN", "InternetPassword").length(10).right();
    QPushButton& bViewInTempBuddy = button("bViewInTempBuddy", "View in TempBuddy", [this] { viewInTempBuddy(); });
    TQORxMemo& pdmemoalertmessage = field<TQORxMemo>("pdmemoalertmessage", "Alert Message", "alert_message");

    QGroupBox& linqoGroup = group("Linqo");
    PortalAccess portal{*this, TQORContext::Employee, email, control.pdcbUserOwner};

    QWidget& tsEmergencyContact = page("Emergency Contact");
    TQORxEdit& pdeECFName = field<TQORxEdit>("pdeECFName", "First Name", "EmergencyContact_First_Name").left();
    TQORxEdit& pdeECLName = field<TQORxEdit>("pdeECLName", "Last Name", "EmergencyContact_Last_Name").right();
    PostalAddress emergency{*this,
                            {"EmergencyContact_Address1", "EmergencyContact_Address2", "EmergencyContact_PostalCode",
                             "EmergencyContact_PostalCodePlus", "EmergencyContact_GeoLocationKey", "EC"}};
    TQORxPhone& pdmeECPhoneDaytime = field<TQORxPhone>("pdmeECPhoneDaytime", "Daytime Phone", "EmergencyContact_PhoneDaytime");
    TQORxPhone& pdmeECPhoneEvening = field<TQORxPhone>("pdmeECPhoneEvening", "Evening Phone", "EmergencyContact_PhoneEvening");
    TQORxPhone& pdmeECPhoneWork = field<TQORxPhone>("pdmeECPhoneWork", "Work Phone", "EmergencyContact_PhoneWork");
    TQORLinkEdit& pdeECEmail = field<TQORLinkEdit>("pdeECEmail", "Email", "EmergencyContact_Email").mail();
    TQORxMemo& pdeECRelationship = field<TQORxMemo>("pdeECRelationship", "Relationship", "EmergencyContact_Relationship");

    QWidget& tsCalendar = page("Calendar");
    // The page gets a function instead of an employee, so it can ask for the current one whenever
    // it needs him.
    EmployeeAvailability availability{*this, [this] { return employee(); }};

    QWidget& ResumeTabSheet = page("Resume");
    EmployeeResume resume{*this, biography, [this] { return name.OnPaper(PrimaryID()); }};

    QWidget& BiographyTab = page("Biography");
    EmployeeBiography biography{*this, [this] { return name.OnPaper(PrimaryID()); }};

    QWidget& tsBackgroundCheck = page("Background");
    BackgroundPage background{*this, [this] { return employee(); }};

    QWidget& tsOnboarding = page("Onboarding");
    OnboardingPage onboarding{*this};

    // Columns that follow from what the user does elsewhere on the screen.
    TQORxEdit& pdePERSON_ID = field<TQORxEdit>("pdePERSON_ID", "", "PERSON_ID").hidden();
    // Only a value above zero enables bViewInTempBuddy and makes AfterSave call
    // UpdateTimeSheetService.
    TQORxEdit& pdTempBuddyId = field<TQORxEdit>("pdTempBuddyId", "", "TempBuddyId").hidden();

    const QString contactID_;    // who becomes an employee
    // Set in BeforeSave, while the control can still be compared with the stored status, and read
    // in AfterSave.
    bool statusChanged_ = false; // by the save that is going on
    // Decides whether Payroll Inquiry is offered. showOtherRows sets it on loading, a change in
    // PRHist sets it again, and for a new employee it starts as false.
    bool hasBeenPaid_ = false;

    void FormCreate() override;
    void MakeMenu() override;
    void LoadNew() override;
    QString Title() const override;
    void AfterLoad() override;
    bool BeforeSave() override;
    QString NewKey() override;
    void AfterSave(bool added) override;
    void bDeleteClick() override { DeleteEmployee(employee()); }
    void SecurityChanged() override;
    bool MayDelete() const override { return TBaseFormDirectedAdd::MayDelete() && MayDeleteEmployees(); }
    // The base gets a key only if the calendar page has not used it.
    bool FormKeyDown(QKeyEvent& key) override { return availability.KeyDown(key) || TBaseFormDirectedAdd::FormKeyDown(key); }
    bool FormCloseQuery() override;

    void showBiographyFirst();
    void showOtherRows();
    void showHeader();
    void showPersonActions();
    void clearHotList();
    void createContact();
    void exportContact();
    void viewInTempBuddy() { openWebAddress(TempBuddy.serviceAddress + "/web/rec/displayCandidate/" + pdTempBuddyId.GetEditText() + u'/'); }
    void viewResumeStatus() { OpenScreen({.screen = "RESUMESTATUS", .owner = PrimaryID(), .context = FScreenContext}); }
};

void TfrmEmpMaster::FormCreate() {
    if (db1.Config(Key::BIOFirst)) showBiographyFirst();
    NamePersonFields(telephones, custom);
    pdeInternetPassword.A_QORSecret = true;
    control.pdcbStatus.OnChange([this] { header.ShowStatus(control.pdcbStatus.Description()); });
    bViewInTempBuddy.parentWidget()->setVisible(EnableTempBuddyMenu());
    if (db1.Config(Key::MaximizeMasterScreen)) {
        setAttribute(Qt::WA_Resized); // else Qt takes a size now, before anything is in its place
        setWindowState(Qt::WindowMaximized);
        setAttribute(Qt::WA_Resized, false);
    }
    const QString summed = "EmployeeMaster History ResumeStatus OrderAssignment ONBOARDING_REQUESTS";
    // A new record is skipped because there is nothing stored yet to sum up.
    recordChanges.Listen(this, summed, [this] {
        if (!FWasNew) showHeader();
    });
    recordChanges.Listen(this, "PRHist", [this] {
        hasBeenPaid_ = EmployeeHasPayrollHistory(PrimaryID());
        showPersonActions();
    });
    connect(&header, &EmployeeHeader::clearHotList, this, handler([this] { clearHotList(); }));
    connect(&header, &EmployeeHeader::viewResumeStatus, this, handler([this] { viewResumeStatus(); }));
    // What follows is for the directed add only: a single entry that cannot be changed and is left
    // out of the save. AfterLoad selects it.
    if (!WizardMode()) return;
    control.pdcbStatus.SetItems({"Directed Add"}); // the database gives him his first status
    control.pdcbStatus.SetEn(false);
    control.pdcbStatus.A_IncludeWhenSave = false;
}

bool TfrmEmpMaster::FormCloseQuery() {
    // Asked before the base class, so a resume that is still being edited keeps the form open
    // whatever the base would have decided.
    if (!resume.IsOpenOutside()) return TBaseFormDirectedAdd::FormCloseQuery();
    inform("Please complete working on the resume currently open in Word before closing this record.");
    return false;
}

void TfrmEmpMaster::showBiographyFirst() {
    auto* pages = findChild<QTabWidget*>("pages");
    // QTabWidget moves the page along with its tab, and the current page stays current. If Main is
    // at 0 and Biography at 5, Main ends up at 1 and is still the one shown, so index 0 has to be
    // chosen explicitly afterwards.
    pages->tabBar()->moveTab(pages->indexOf(&BiographyTab), 0);
    pages->setCurrentIndex(0);
}

void TfrmEmpMaster::MakeMenu() {
    TBaseFormDirectedAdd::MakeMenu();
    // The directed add gets none of the entries below. showPersonActions and SecurityChanged
    // therefore leave early as well, since they would look for items that are not there.
    if (WizardMode()) return;
    menu().insertAfter("Options", "Show as Contact", [this] { OpenScreen({.screen = "CT03", .record = pdePERSON_ID.GetEditText()}); });
    const auto add = [this](std::initializer_list<int> tags) {
        AddRecordActions(
            menu(), TQORContext::Employee, tags, [this] { return PrimaryID(); }, [this] { showHeader(); });
    };
    // The entries are added in the order of the calls, so the list of tags is broken wherever an
    // option of this form belongs in between.
    add({1, 2, 3, 4, 5, 6, 7, 8, 11, 17, 18, -1});
    option("View Resume Status", [this] { viewResumeStatus(); })->setEnabled(CanOpen("RESUMESTATUS"));
    option("E&xport to Outlook", [this] { exportContact(); })->setVisible(User.MSOutlookAccessOK);
    add({28, -1, 9, 10, 12, 14, 16, 15, 21, 20, 22, 23});
    option("Create as Contact", [this] { createContact(); });
    add({30});
    AddLetterActions(
        menu(), FScreenContext, [this] { return PrimaryID(); }, email);
}

QString TfrmEmpMaster::Title() const {
    const QString title = TBaseFormDirectedAdd::Title();
    return FWasNew || WizardMode() ? title : title + "      " + PrimaryID();
}

void TfrmEmpMaster::AfterLoad() {
    // Comes before the base's AfterLoad, so that whatever happens there already finds the loaded
    // employee.
    if (!FWasNew) SetEmployee({PrimaryID(), name.pdeFName.GetEditText(), name.pdeLName.GetEditText()});
    TBaseFormDirectedAdd::AfterLoad();
    if (!FWasNew) {
        showHeader();
        // Has to run before showPersonActions below, which reads hasBeenPaid_.
        showOtherRows();
    }
    if (WizardMode()) {
        control.pdcbStatus.SetItemIndex(0);
        portal.InviteLater();
    }
    // The stored ID 1042 is shown as E1042; a new employee has no ID to show yet.
    lbempweb.SetEditText(FWasNew ? "NOT ASSIGNED" : u'E' + PrimaryID());
    pdeInternetPassword.SetEn(FWasNew || User.IsInternetPasswordEdit);
    header.setVisible(!FWasNew);
    header.ShowStatus(control.pdcbStatus.Description());
    // All three pages are for an employee who is already stored, and the directed add leaves them
    // out. Each then has a condition of its own.
    const bool isStored = !FWasNew && !WizardMode();
    showPage(tsBackgroundCheck, isStored && BackgroundPage::MayBeSeen());
    showPage(tsOnboarding, isStored && OnboardingPage::MayBeSeen());
    showPage(tsCalendar, isStored && !db1.Config(Key::BackOfficeCompatibility));
    showPersonActions();
    bViewInTempBuddy.setEnabled(QORStrToInt(pdTempBuddyId.GetEditText()) > 0);
}

void TfrmEmpMaster::LoadNew() {
    // BeginPerson comes first and TakeContact last, so that the starting values cannot overwrite
    // what the contact brings.
    BeginPerson(*this, control);
    pdeRecruiter.SetIsReadOnly(true); // there is no application yet
    pdeRecruiter.A_IncludeWhenSave = false;
    if (!contactID_.isEmpty()) TakeContact(contactID_, *this, control, email2);
}

// The recruiter stands in the application, the last digits of the social security number in the payroll master. One
// statement, since opening an employee must not take many.
void TfrmEmpMaster::showOtherRows() {
    // A select made up of scalar values, with no FROM of its own, gives exactly one row even if
    // the employee is in none of the tables. MAX folds several applications into the single value
    // that a subselect may return, and gives null if there are none. QString::arg puts the quoted
    // ID in place of each of the four %1.
    const ResultSet row = db1.Query(QString("SELECT (SELECT COUNT(*) FROM EmployeeApplication WHERE EMPLOYEE_ID = %1), "
                                            "(SELECT MAX(Recruiting_Source_Detail) FROM EmployeeApplication WHERE EMPLOYEE_ID = %1), "
                                            "RIGHT(dbo.ShownSSN(%1), 4), "
                                            "(SELECT COUNT(*) FROM DYNCLONE_SUMMARY_EMPLOYEE WHERE EmployeeKey = %1)")
                                        .arg(QuotedStr(PrimaryID())));
    // Counts are compared as text. With no application the first is "0": the recruiter field turns
    // read-only and is left out of the save, as there is no row to write to. With one or more
    // applications it can be edited.
    const bool hasApplied = row.value(0, 0) != "0";
    pdeRecruiter.SetIsReadOnly(!hasApplied);
    pdeRecruiter.A_IncludeWhenSave = hasApplied;
    pdeRecruiter.LoadStored(row.value(0, 1));
    pdeSSN4.Load(row.value(0, 2));
    hasBeenPaid_ = row.value(0, 3) != "0";
}

// The summary is read afresh on each call, so a listener or a menu action only has to call this
// again after a change.
void TfrmEmpMaster::showHeader() { header.Show(EmployeeSummary::Read(PrimaryID())); }

// What the menu offers about the person: as a contact, in the hot list, on the payroll.
void TfrmEmpMaster::showPersonActions() {
    if (WizardMode()) return;
    // PERSON_ID decides between two entries that are not shown together: if it is filled, the
    // contact can be shown; if it is empty, one can be created.
    const bool isContact = !pdePERSON_ID.GetEditText().isEmpty();
    QAction* contact = menu().MenuItemByCaption("Show as Contact");
    contact->setVisible(isContact);
    contact->setEnabled(CanOpen("CT03"));
    const auto item = [this](const char* caption) { return menu().SubItemByCaption(QString("Options"), QLatin1String(caption)); };
    item("Create as Contact")->setVisible(!isContact);
    item("Create as Contact")->setEnabled(MayAdd("CT03"));
    // The setting matters only for a status code other than "1". Code "2" greys the entry while
    // the setting is on and leaves it usable while it is off, provided the user may open the hot
    // list and save this record.
    item("Add to Hot List")
        ->setEnabled(CanOpen("HOTLIST") && MaySave() && (control.pdcbStatus.GetCDCode() == "1" || !db1.Config(Key::HotListFilterInactive)));
    item("Payroll Inquiry")->setEnabled(CanOpen("EM18") && hasBeenPaid_);
}

void TfrmEmpMaster::SecurityChanged() {
    // The base goes first, so that its own handling cannot undo the hiding of the menus below for
    // a new employee.
    TBaseFormDirectedAdd::SecurityChanged();
    if (WizardMode()) return;
    for (const char* caption : {"Options", "History", "Calendar", "Print", "Audit Trail"})
        menu().MenuItemByCaption(QLatin1String(caption))->setVisible(!FWasNew);
}

bool TfrmEmpMaster::BeforeSave() {
    statusChanged_ = !FWasNew && control.pdcbStatus.CheckChange();
    // The classification is checked only for a new employee or when the status or the
    // classification itself has changed. A save that changes just a telephone number skips the
    // check, and a refusal makes this method return false.
    const bool matters = FWasNew || statusChanged_ || name.pdcbClassification.CheckChange();
    return !matters || !ClassificationRefused(name.pdcbClassification, control.pdcbStatus.GetCDCode() == "1");
}

QString TfrmEmpMaster::NewKey() {
    // Badge number and portal code are assigned along with the key, and the portal code is the
    // employee's ID itself.
    const QString id = TBaseFormDirectedAdd::NewKey();
    pdedEmployeeNumber.SetEditText(NextBadgeNumber());
    portal.SetCode(id);
    return id;
}

void TfrmEmpMaster::AfterSave(bool added) {
    if (!WizardMode()) // who may still be taken back is listed at the end
        RefreshEmployeeLookup(added, PrimaryID(), name.pdeFName.GetEditText(), name.pdeLName.GetEditText());
    // The rest concerns an employee who was there before: a status that has changed and a link to
    // TempBuddy.
    if (added) return;
    if (statusChanged_ && db1.Config(Key::HistoryOnStatusChange)) bAddHistoryClick();
    if (QORStrToInt(pdTempBuddyId.GetEditText()) > 0) UpdateTimeSheetService(TQORContext::Employee, PrimaryID());
}

void TfrmEmpMaster::clearHotList() {
    if (MaySave() && !confirm("Clear Hot List status?")) return; // others are told that they may not
    OpenScreen({.screen = "HOTLIST", .owner = PrimaryID(), .detail = "REMOVE"});
}

void TfrmEmpMaster::createContact() {
    // The contact screen is given only the employee's ID, so edits not yet saved would be missing
    // there.
    if (ChangesMade()) return showError("Please save this employee to finalize the data before making him or her a contact.");
    OpenScreen({.screen = "CT03", .owner = PrimaryID(), .context = FScreenContext});
    close();
}

// The card is filled from the fields on the screen, so edits that have not been saved go along.
void TfrmEmpMaster::exportContact() {
    Contact card;
    card.customerId = QString("[Calvane-E:%1]").arg(PrimaryID());
    card.salutation = name.pdeSalutation.GetEditText();
    card.firstName = name.pdeFName.GetEditText();
    card.lastName = name.pdeLName.GetEditText();
    card.nickName = name.pdeNickName.GetEditText();
    // trimmed() drops the line break that would be left over when one of the two address lines is
    // empty.
    card.street = (mailing.address1.GetEditText() + u'\n' + mailing.address2.GetEditText()).trimmed();
    card.city = mailing.place().city;
    card.state = mailing.place().state;
    card.postalCode = mailing.postalCode.GetEditText();
    card.phone = telephones.pdmePhone.GetEditText();
    card.fax = telephones.pdeFacsimile.GetEditText();
    card.eMail = email.GetEditText();
    card.webPage = www.GetEditText();
    saveContact(card);
    status().showMessage(QString("%1 is in your address book").arg(employee().fullName()));
}

} // namespace

void LoadEmployeeMasterForm(const QString& employeeID, const QString& page, const QString& contactID) {
    if (!CheckBranchSecurity("EM", employeeID)) return;
    const Opening asked{.record = employeeID, .owner = contactID};
    // Has to be asked before ShowRecord, after which the record would be found in any case. Only a
    // form opened by this call shows its alert; one that was open already does not repeat it.
    const bool opens = !FindRecord<TfrmEmpMaster>(asked);
    // Without an ID nothing is read, and the empty reference stands for a new employee.
    auto* master = ShowRecord<TfrmEmpMaster>(asked, employeeID.isEmpty() ? EmployeeRef{} : EmployeeRef::Read(employeeID), contactID);
    if (!master) return;
    if (!page.isEmpty()) master->openPage(page);
    if (opens) afterwards(master, [master] { master->Alert(); });
}

void LoadDirectedAdd() {
    if (g_wq.NewWindow() < 0) return;
    auto* first = new TfrmEmpMaster({});
    // Comes before Open, because FormCreate, MakeMenu and AfterLoad ask WizardMode() what to set
    // up.
    first->BeginWizard();
    first->Open();
}

void RegisterEmployeeMaster() {
    const QString id = "EM01";
    RegisterOpener(id, [](const Opening& opening) {
        if (opening.detail == "DIRECTED") return LoadDirectedAdd();
        // The detail serves two purposes: DIRECTED starts the directed add, anything else is
        // passed on as the page to open. The owner counts as a contact only in the context CT;
        // otherwise an empty string takes its place.
        LoadEmployeeMasterForm(opening.record, opening.detail, opening.context == "CT" ? opening.owner : QString());
    });
    // Here the employee's ID comes in owner, not in record.
    RegisterOpener("EMPLOYEECALENDAR", [](const Opening& opening) { LoadEmployeeMasterForm(opening.owner, "Calendar"); });
    RegisterDirectedAddStep(id, [](const EmployeeRef& employee) -> TBaseFormDirectedAdd* { return new TfrmEmpMaster(employee); });
}
