/*
 * Edits one contact of a division on four pages and registers the screen that opens it. LoadNew
 * fills a new contact from its division and, if it was opened from an employee, from that
 * employee; AfterLoad then sets up title, summary and menu for new and stored ones alike. Three
 * IDs carry the state between methods: the stored division, the employee who becomes a contact,
 * and the division whose address was last taken over. BeforeSave warns of what a change of
 * customer ends, SaveRecord links the employee, and AfterSave tells the other screens.
 */
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "customers/contact_agenda.h"
#include "customers/outside_links.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "platform/calendar.h"
#include "screens/forms/record_form.h"
#include "screens/forms/record_use.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"
#include "screens/records/approval.h"
#include "screens/records/deletion.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_summary.h"
#include "screens/services/portal.h"
#include "screens/services/portal_access.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/user.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QStatusBar>

namespace {

// contactScreen names the same screen as the code that the constructor hands to TBaseForm, so the
// two have to change together.
const QString contactScreen = "CT03", employeeScreen = "EM01", newEmployee = "EN02";

// A person at a customer's division.
class TfrmContMaster : public TBaseForm {
public:
    // The opener fills either divisionID or employeeID, not both. Members are initialised in the
    // order they are declared, so the fields below are built before divisionID_ and employeeID_
    // get their values; a field initialiser may use them in a handler that runs later, but not
    // directly.
    TfrmContMaster(const QString& contactID, const QString& divisionID, const QString& employeeID)
        : TBaseForm("CT03", {"ContactMaster", "Contact_ID"}, contactID), divisionID_(divisionID), employeeID_(employeeID) {
        FFormName = "frmContactMaster";
        FDisplayMessageID = "The contact has been successfully added.\rPlease use this opportunity to enter as \r"
                            "much related information as possible. \r\rInformational message 5135";
    }

private:
    // Its text is also read line by line: FormCreate takes the first line for searches and
    // exportContact the first two as the company. Another order of lines would change both.
    RecordSummary& mCustomerInfo = widget("mCustomerInfo", new RecordSummary(RecordSummary::DivisionAddress));

    QWidget& tsMain = page("Main");
    QGroupBox& personGroup = group("Person");
    // A typed ID is taken over on leaving the field and a looked-up one through lookUpDivision;
    // both ways end in divisionLeft.
    TQORxEditKey& pdeDivision_ID = field<TQORxEditKey>("pdeDivision_ID", "Division ID", "Division_ID")
                                       .keyOf("DIVISIONMASTER")
                                       .required()
                                       .wide()
                                       .lookup([this] { lookUpDivision(); })
                                       .jump([this] { OpenScreen({.screen = "DV02", .record = pdeDivision_ID.GetEditText()}); })
                                       .onLeave([this] { divisionLeft(); });
    // The handler names a field declared after it, which works because it runs on a lookup, when
    // the form is complete.
    TQORxEdit& pdeSalutation = field<TQORxEdit>("pdeSalutation", "Salutation", "Salutation").lookup([this] {
        if (LookupSalutation(pdeSalutation)) pdeFirst_Name.FocusEdit();
    });
    TQORxEdit& pdeFirst_Name = field<TQORxEdit>("pdeFirst_Name", "First Name", "First_Name").required();
    TQORxEdit& pdeMiddle_Name = field<TQORxEdit>("pdeMiddle_Name", "Middle Name", "Middle_Name");
    TQORxEdit& pdeLast_Name = field<TQORxEdit>("pdeLast_Name", "Last Name", "Last_Name").required();
    TQORxEdit& pdeSuffix = field<TQORxEdit>("pdeSuffix", "Suffix", "Suffix");
    TQORxEdit& pdeNickName = field<TQORxEdit>("pdeNickName", "Nickname", "Nickname");
    TQORxEdit& pdeTitle = field<TQORxEdit>("pdeTitle", "Title", "Title").lookup([this] {
        if (LookupTitle(pdeTitle)) pdmeBirthday.FocusEdit();
    });
    TQORxEdit& pdeMail_Stop = field<TQORxEdit>("pdeMail_Stop", "Mail Stop", "Mail_Stop");

    OutsideLinks& links = widget("links", new OutsideLinks);

    QGroupBox& telephoneGroup = group("Telephone");
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone / Ext", "Phone");
    TQORxEdit& pdePhone_Extension = field<TQORxEdit>("pdePhone_Extension", "", "Phone_Extension").beside();
    TQORxPhone& pdeMobilePhone = field<TQORxPhone>("pdeMobilePhone", "Cell", "MobilePhone");
    TQORxFax& pdmeFacsimile = field<TQORxFax>("pdmeFacsimile", "Facsimile", "Facsimile").right();

    QGroupBox& addressGroup = group("Address");
    PostalAddress address{*this};

    QGroupBox& influenceGroup = group("Influence");
    TQORCombo& pdcbBest_Call_Time =
        field<TQORCombo>("pdcbBest_Call_Time", "Best Call Time", "Best_Call_Time").codes("IO_ContactCallTime").required();
    TQORCombo& pdcbAuto_Planning =
        field<TQORCombo>("pdcbAuto_Planning", "Auto Planning", "Auto_Planning").codes("IO_ContactAutoPlan").required().onChange([this] {
            refreshNextDate();
        });
    // Shown but not written back, so saving the form can't overwrite a date that changed in the
    // database meanwhile. showNextDate decides what appears.
    TQORxDate& pdeAuto_Planning_Next_Date =
        field<TQORxDate>("pdeAuto_Planning_Next_Date", "Next Date", "Auto_Planning_Next_Date").readOnly().notSaved();
    TQORMaskEdit& pdmeBirthday = field<TQORMaskEdit>("pdmeBirthday", "Birthday", "Birthday").mask(TQORMaskEdit::MonthDay);
    TQORCombo& pdcbUserOwner = field<TQORCombo>("pdcbUserOwner", "User Owner", "UserOwner").codes("CFG_UserProfile").required();
    TQORCheckbox& pdcbIsPrimaryContact = field<TQORCheckbox>("pdcbIsPrimaryContact", "Primary Contact", "IsPrimaryContact");
    TQORCheckbox& pdcbInActive = field<TQORCheckbox>("pdcbInActive", "Hidden", "InActive");
    Approval approval{*this};

    QWidget& tsAdditional = page("Additional");
    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUser_Defined_1 = field<TQORxEdit>("pdeUser_Defined_1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUser_Defined_2 = field<TQORxEdit>("pdeUser_Defined_2", "UD 2", "User_Defined_2");
    TQORxEdit& pdeUser_Defined_3 = field<TQORxEdit>("pdeUser_Defined_3", "UD 3", "User_Defined_3");
    TQORxEdit& pdeEMail_Address_1 = field<TQORxEdit>("pdeEMail_Address_1", "EMail1", "Email_Address_1");
    TQORxEdit& pdeEMAILAddressLabel1 = field<TQORxEdit>("pdeEMAILAddressLabel1", "is called", "Email_Address_Label_1").right();
    TQORxEdit& pdeEMail_Address_2 = field<TQORxEdit>("pdeEMail_Address_2", "EMail2", "Email_Address_2");
    TQORxEdit& pdeEMAILAddressLabel2 = field<TQORxEdit>("pdeEMAILAddressLabel2", "is called", "Email_Address_Label_2").right();
    QGroupBox& sourceGroup = group("Source Information");
    TQORCombo& pdcbSource = field<TQORCombo>("pdcbSource", "Source", "Source").codes("CodeSourceCustomer");
    TQORxDate& pdmeSourceDate = field<TQORxDate>("pdmeSourceDate", "Source Date", "SourceDate");
    TQORxEdit& pdeSourceComment = field<TQORxEdit>("pdeSourceComment", "Comment", "SourceComment");
    TQORxMemo& pdmemoProfile = field<TQORxMemo>("pdmemoProfile", "Profile", "Profile").lines(0).wide();

    QWidget& tsTasks = page("Tasks");
    QGroupBox& agendaGroup = group("Task and Appointment Items for this contact");
    // Passed as a function, so that the agenda asks anew at each menu and each opening whether
    // somebody else holds this contact.
    ContactAgenda agenda{*this, [this] { return !HeldByAnother(); }};

    QWidget& tsInternet = page("Internet");
    TQORLinkEdit& pdleEmail = field<TQORLinkEdit>("pdleEmail", "Primary EMail", "InternetSMTPEmail").mail().wide();
    TQORLinkEdit& pdleWWW = field<TQORLinkEdit>("pdleWWW", "WWW", "InternetHTTPWeb").wide();
    TQORLinkEdit& pdleOtherEmail = field<TQORLinkEdit>("pdleOtherEmail", "Other EMail", "Email_2").mail().wide();
    QGroupBox& gbLinqo = group("Linqo");
    // Takes the mail and owner fields by reference, so both must stay declared above it.
    PortalAccess portal{*this, TQORContext::Contact, pdleEmail, pdcbUserOwner};
    // The lookup is given the division on the screen, even if that change isn't saved yet.
    TQORxEditKey& pdedAlternateApprover =
        field<TQORxEditKey>("pdedAlternateApprover", "Alternate Approver", "Alternate_Timecard_Approver")
            .keyOf("CONTACTMASTER")
            .wide()
            .lookup([this] { LookUpContactNamePerCustomer(pdedAlternateApprover, pdeDivision_ID.GetEditText()); })
            .jump([this] { OpenScreen({.screen = contactScreen, .record = pdedAlternateApprover.GetEditText()}); });

    // Columns that follow from what happens elsewhere.
    TQORxEdit& pdePERSON_ID = field<TQORxEdit>("pdePERSON_ID", "", "Person_ID").hidden();
    // Above 0, the contact is known to TempBuddy. Though hidden, it decides whether the customer
    // may change, whether the time-sheet link is shown and whether a saved change is passed on.
    TQORxEdit& pdTempBuddyUuid = field<TQORxEdit>("pdTempBuddyUuid", "", "TempBuddyUUID").numeric().hidden();

    QString divisionID_;         // the stored one; of a new contact the one that he is added to
    QString employeeID_;         // who becomes a contact, until he is stored
    // Runs ahead of divisionID_ until the form is loaded again: with D1 stored and D2 accepted,
    // divisionID_ is still D1 and this is D2.
    QString acceptedDivisionID_; // whose address the contact has been given

    void FormCreate() override;
    void MakeMenu() override;
    void SecurityChanged() override;
    void LoadNew() override;
    void AfterLoad() override;
    QString NewKey() override;
    bool BeforeSave() override;
    bool SaveRecord() override;
    void AfterSave(bool added) override;
    bool FormKeyDown(QKeyEvent& key) override;
    QString RelatedItems() const override;
    // The question is asked only if MayBeDeleted agrees first.
    bool ConfirmDelete() override { return MayBeDeleted("CT", PrimaryID()) && TBaseForm::ConfirmDelete(); }
    bool DeleteRecord() override;

    bool isKnownToTempBuddy() const { return QORStrToInt(pdTempBuddyUuid.GetEditText()) > 0; }
    // Read from the fields, so it includes name changes that aren't saved yet.
    QString fullName() const { return pdeFirst_Name.GetEditText() + u' ' + pdeLast_Name.GetEditText(); }
    void fillFromEmployee();
    void lookUpDivision();
    void divisionLeft();
    bool staysWithCustomer(const QString& divisionID);
    void takeAddressOf(const QString& divisionID);
    void showNextDate(const QString& stored);
    void refreshNextDate();
    void createEmployee();
    void exportContact();
};

void TfrmContMaster::FormCreate() {
    recordChanges.Listen(this, "Planner", [this] { refreshNextDate(); }); // it follows from what is planned
    // PostalAddress makes this field itself, so it can't be marked as required where it is
    // declared, as the others are.
    address.postalCode.SetRequired(true);
    // The field stands beside the phone number without a caption of its own, so messages need a
    // name for it.
    pdePhone_Extension.A_QORErrorLabel = "Extension";
    // These functions are called when a link needs its text, and so use the name and division then
    // on the screen rather than those at creation.
    const auto customer = [this] { return mCustomerInfo.Text().section('\n', 0, 0); };
    links.SearchCompany(customer);
    links.SearchPerson([this, customer] { return fullName() + " Company:" + customer(); });
    links.TimeSheets([this] { return TempBuddyCustomerOf(pdeDivision_ID.GetEditText()); });
    NameFields({{pdeUser_Defined_1, "Contact_UD_1"},
                {pdeUser_Defined_2, "Contact_UD_2"},
                {pdeUser_Defined_3, "Contact_UD_3"},
                {pdeEMail_Address_1, "Contact_UD_Email_Address_1", &pdeEMAILAddressLabel1},
                {pdeEMail_Address_2, "Contact_UD_Email_Address_2", &pdeEMAILAddressLabel2}});
}

void TfrmContMaster::MakeMenu() {
    TBaseForm::MakeMenu();
    // AfterLoad finds this item and "Create as Employee" again by caption, so the texts must agree
    // in both places.
    menu().insertAfter("Options", "Show as Employee",
                       [this] { OpenScreen({.screen = employeeScreen, .record = pdePERSON_ID.GetEditText()}); });
    AddRecordActions(menu(), TQORContext::Contact, {1, 2, 3, -1}, [this] { return PrimaryID(); });
    option("Export to Outlook", [this] { exportContact(); })->setVisible(User.MSOutlookAccessOK);
    option("Travel Directions", [this] {
        OpenScreen({.screen = "ROUTEMAP", .owner = PrimaryID(), .context = FScreenContext});
    })->setEnabled(CanOpen("ROUTEMAP"));
    if (EnableTempBuddyMenu()) option("Send to TempBuddy", [this] { DoRecordAction(TQORContext::Contact, PrimaryID(), 9); });
    option("Create as Employee", [this] { createEmployee(); });
    AddLetterActions(
        menu(), FScreenContext, [this] { return PrimaryID(); }, pdleEmail);
}

void TfrmContMaster::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // The options work on the contact's key, and a new contact has no stored record behind it.
    menu().OptionsMenu()->setEnabled(!FWasNew);
    menu().Enable("Options", "Export to Outlook", QORSecurityManager.HasObjectSecurity("OL02"));
}

void TfrmContMaster::AfterLoad() {
    if (!FWasNew) {
        // For a new contact the division from the constructor stays.
        divisionID_ = pdeDivision_ID.GetEditText();
        setWindowTitle(QString("%1 - %2").arg(FCaptionHeader, fullName()));
    }
    // Set for a new contact too: otherwise leaving the untouched division field would look like a
    // change, and the division's address would replace what had been typed.
    acceptedDivisionID_ = pdeDivision_ID.GetEditText();
    mCustomerInfo.Show(acceptedDivisionID_, FWasNew ? QString() : fullName());
    showNextDate(pdeAuto_Planning_Next_Date.GetEditText());
    enablePage(tsTasks, !FWasNew);
    links.ShowTimeSheets(isKnownToTempBuddy());

    // A new contact made from an employee already has a person ID on the screen but isn't linked
    // until saved, hence the test for FWasNew. Of the two menu items below exactly one is visible.
    const bool isEmployee = !FWasNew && !pdePERSON_ID.GetEditText().isEmpty();
    QAction* employee = menu().MenuItemByCaption("Show as Employee");
    employee->setVisible(isEmployee);
    employee->setEnabled(CanOpen(employeeScreen));
    QAction* create = menu().SubItemByCaption("Options", "Create as Employee");
    create->setVisible(!isEmployee);
    create->setEnabled(MayAdd(newEmployee));
}

// Division and employee fill different fields: the division gives address, phone, facsimile, web
// and primary mail, the employee the name, cell phone, birthday and other mail. An employee comes
// without a division, whose address follows through divisionLeft once one is entered.
void TfrmContMaster::LoadNew() {
    User.SelectUser(pdcbUserOwner);
    pdTempBuddyUuid.SetEditText("0");
    pdeDivision_ID.SetEditText(divisionID_);
    takeAddressOf(divisionID_);
    // Web and mail address are taken over only where the configuration asks for it.
    if (!divisionID_.isEmpty() && db1.Config(Key::DefaultEmailAddress)) {
        const ResultSet division = db1.Query(QString("SELECT InternetHTTPWeb, InternetSMTPEmail FROM DivisionMaster WHERE Division_ID = ") +
                                             QuotedStr(divisionID_));
        pdleWWW.SetEditText(division.value(0, 0));
        pdleEmail.SetEditText(division.value(0, 1));
    }
    if (!employeeID_.isEmpty()) fillFromEmployee();
}

void TfrmContMaster::fillFromEmployee() {
    // Style 101 writes a date as mm/dd/yyyy, and the two SUBSTRINGs keep month and day: 03/15/1980
    // becomes 0315, which suits the MonthDay mask. MAX makes the subquery return one value, and
    // NULL when there is no row.
    const ResultSet employee = db1.Query(QString("SELECT Salutation, First_Name, Middle_Name, Last_Name, NickName, MobilePhone, Status, "
                                                 "InternetSMTPEmail, "
                                                 "(SELECT MAX(SUBSTRING(CONVERT(VARCHAR(11), BIRTHDATE, 101), 1, 2) + "
                                                 "SUBSTRING(CONVERT(VARCHAR(11), BIRTHDATE, 101), 4, 2)) "
                                                 "FROM EmployeePRMaster WHERE EMPLOYEE_ID = %1) FROM EmployeeMaster WHERE EMPLOYEE_ID = %1")
                                             .arg(QuotedStr(employeeID_)));
    if (employee.isEmpty()) return;
    // In the order of the first six columns of the query; the columns after them are read by
    // number below.
    TQORPanel* const fields[] = {&pdeSalutation, &pdeFirst_Name, &pdeMiddle_Name, &pdeLast_Name, &pdeNickName, &pdeMobilePhone};
    for (int i = 0; i < int(std::size(fields)); ++i) fields[i]->SetEditText(employee.value(0, i));
    pdcbInActive.SetChecked(employee.value(0, 6) == "2");
    pdleOtherEmail.SetEditText(employee.value(0, 7));
    pdmeBirthday.SetEditText(employee.value(0, 8));
    // One half of the link between the two records. SaveRecord writes the other half into
    // EmployeeMaster once the contact is stored.
    pdePERSON_ID.SetEditText(employeeID_);
}

void TfrmContMaster::lookUpDivision() {
    // A cancelled lookup leaves division and address as they are.
    if (!LookUpDivision(pdeDivision_ID)) return;
    // If moving the focus calls divisionLeft once more, the ID already equals acceptedDivisionID_
    // and the address isn't fetched twice.
    divisionLeft();
    pdeSalutation.FocusEdit();
}

// Takes over a division only when it is filled in and differs from the last accepted one, so
// passing through the field doesn't overwrite an address that was changed by hand. The summary is
// shown again in either case, except after a refusal.
void TfrmContMaster::divisionLeft() {
    const QString division = pdeDivision_ID.GetEditText();
    if (division != acceptedDivisionID_ && !division.isEmpty()) {
        if (!staysWithCustomer(division)) {
            ask({.text = "Your change in division ID is also attempting to change this contact to a new customer.\r\n\r\n"
                         "The customer cannot be changed for a contact created in TempBuddy.",
                 .type = MessageType::Warning});
            // Goes back to the last accepted division, not to the stored one, because the address
            // on the screen belongs to that one.
            pdeDivision_ID.SetEditText(acceptedDivisionID_);
            return;
        }
        acceptedDivisionID_ = division;
        takeAddressOf(division);
    }
    mCustomerInfo.Show(division, FWasNew ? QString() : fullName());
}

// The time-sheet service knows its contacts as one customer's.
bool TfrmContMaster::staysWithCustomer(const QString& divisionID) {
    // A contact that isn't stored yet can't be known to the service.
    if (FWasNew) return true;
    // The field holds what was true at loading. Only a contact that seemed unknown is read again,
    // as a known one is already held to its customer.
    if (!isKnownToTempBuddy()) // perhaps sent there meanwhile
        pdTempBuddyUuid.Load(db1.ExecuteCommand(QString("SELECT TempBuddyUUID FROM ContactMaster WHERE ") + whereRecord()));
    const auto customer = [](const QString& id) { return RelatedKey(TQORContext::Division, id, TQORContext::Customer); };
    // Compares with the stored division, not the last accepted one. With D1 and D2 of customer A
    // and D3 of customer B, a known contact stored at D1 may go to D2, but neither from D1 nor
    // from D2 to D3.
    return !isKnownToTempBuddy() || customer(divisionID) == customer(divisionID_);
}

// Fills address, phone and facsimile from the division, or from the contact's own record when the
// division goes back to the stored one. Someone who tries D2 and returns to D1 so gets back the
// address that was stored, including one that differs from D1's.
void TfrmContMaster::takeAddressOf(const QString& divisionID) {
    const bool comesBack = !FWasNew && divisionID == divisionID_; // what is stored may be his own, not the division's
    // Both sources have the same column names except for the extension, which a division lacks; an
    // empty column keeps the positions equal, so the code below needn't know which table was read.
    const ResultSet from = db1.Query(
        QString("SELECT Address1, Address2, PostalCodePlus, Phone, Facsimile, PostalCode, "
                "GeoLocationKey, %1 FROM %2")
            .arg(comesBack ? "Phone_Extension" : "''", comesBack ? QString("ContactMaster WHERE ") + whereRecord()
                                                                 : QString("DivisionMaster WHERE Division_ID = ") + QuotedStr(divisionID)));
    // Without a row, the address on the screen stays.
    if (from.isEmpty()) return;
    // In the order of the first five columns of the query.
    TQORPanel* const fields[] = {&address.address1, &address.address2, &address.postalPlus, &pdmePhone, &pdmeFacsimile};
    // Read back from the field before and after, so that both texts have passed through the same
    // control. If old and new number are equal, the extension stays; if not, it becomes the stored
    // one or empty.
    const QString phone = pdmePhone.GetEditText();
    for (int i = 0; i < int(std::size(fields)); ++i) fields[i]->SetEditText(from.value(0, i));
    if (pdmePhone.GetEditText() != phone) pdePhone_Extension.SetEditText(from.value(0, 7)); // it belonged to the other number
    // If the location key leads to no place, the rest stays empty, but the postal code of the row
    // is still shown.
    PostalPlace place = GotGeoAddress(from.value(0, 6)).value_or(PostalPlace{});
    place.postalCode = from.value(0, 5);
    address.SetPlace(place);
}

// Shows no date when planning is switched off (code N) or when the date is January 1, 1900, which
// SQL Server makes of an empty date. The code comes from the field, so choosing N clears the date
// before anything is saved.
void TfrmContMaster::showNextDate(const QString& stored) {
    const bool planned = pdcbAuto_Planning.GetCDCode() != "N" && QORStrToDate(stored) != QDate(1900, 1, 1);
    pdeAuto_Planning_Next_Date.Load(planned ? stored : QString());
}

void TfrmContMaster::refreshNextDate() {
    // A new contact has no row to read yet.
    if (!FWasNew) showNextDate(db1.ExecuteCommand(QString("SELECT Auto_Planning_Next_Date FROM ContactMaster WHERE ") + whereRecord()));
}

QString TfrmContMaster::NewKey() {
    // Tied to the making of the key: whatever asks for a new key also replaces the registration
    // code of the portal.
    portal.SetCode(NewRegistrationCode(false));
    return TBaseForm::NewKey();
}

// Whoever works for another customer now is no longer asked about the orders of the former one, and doesn't see its invoices.
bool TfrmContMaster::BeforeSave() {
    // Asks only when a stored contact has a changed division. What the contact loses depends on
    // the customer, so a move within one customer finds nothing below and passes without a
    // question.
    if (FWasNew || !pdeDivision_ID.CheckChange()) return true;
    // One batch with two answers, read below as left.at(0) for the orders and left.at(1) for the
    // billing profiles. The DECLARE finds the customer of the new division and gives no answer of
    // its own.
    const auto left = db1.QueryAll(
        QString("DECLARE @Customer_ID char(8) = (SELECT Customer_ID FROM DivisionMaster WHERE Division_ID = %2)\n"
                "SELECT Order_ID FROM OrderMaster WHERE Status <> '4' AND %1 IN (TakenContactKey, StartContactKey, SupervisorContactKey) "
                "AND Customer_ID <> @Customer_ID\n"
                "SELECT ProfileDescription FROM InvoicesOfContact WHERE Contact_ID = %1 AND Customer_ID <> @Customer_ID")
            .arg(QuotedStr(PrimaryID()), pdeDivision_ID.GetSQLText()));
    QStringList what;
    // The first place takes the plural s and the second the names: 1001 alone gives "open order
    // 1001", 1001 and 1002 give "open orders 1001, 1002". An empty list adds nothing.
    const auto add = [&](const char* text, const QStringList& names) {
        if (!names.isEmpty()) what += QString(text).arg(names.size() == 1 ? "" : "s", names.join(", "));
    };
    add("is taken out of the open order%1 %2", left.at(0).texts());
    add("gets no more invoices of the billing profile%1 %2", left.at(1).texts());
    // Returning false here, when the user declines, stops the save. This method only reads and
    // asks; it changes no order or profile itself.
    return what.isEmpty() || confirm("This contact goes to another customer, " + what.join(", and ") + ".\r\rContinue ?");
}

bool TfrmContMaster::SaveRecord() {
    // The contact has to be stored first, or the employee would point to a contact that doesn't
    // exist.
    if (!TBaseForm::SaveRecord()) return false;
    if (FWasNew && !employeeID_.isEmpty()) // he is one person from now on
        db1.Execute(
            QString("UPDATE EmployeeMaster SET PERSON_ID = %1 WHERE EMPLOYEE_ID = %2").arg(QuotedStr(PrimaryID()), QuotedStr(employeeID_)));
    return true;
}

void TfrmContMaster::AfterSave(bool added) {
    // Only a contact just added gets the letter; the steps after the return below are for changes
    // to a stored one.
    if (added) SendWelcomeLetter(TQORContext::Contact, portal.Site(), pdleEmail.GetEditText(), true, PrimaryID());
    if (added && !employeeID_.isEmpty()) recordChanges.Tell("EmployeeMaster", employeeID_, this);
    if (added) return;
    // divisionID_ is set only when loading, so here it still holds the division from before the
    // save.
    if (pdeDivision_ID.GetEditText() != divisionID_) // his calls and tasks go with him, the orders stay
        for (const char* table : {"Planner", "OrderMaster"}) recordChanges.Tell(QLatin1String(table));
    // Runs after each saved change of a known contact, whichever field it was.
    if (isKnownToTempBuddy()) UpdateTimeSheetService(TQORContext::Contact, PrimaryID());
}

QString TfrmContMaster::RelatedItems() const {
    return "Any related Call Report items.\rAny related Event Detail items.\rAny related Agenda "
           "items.\rAny related History items.\r";
}

bool TfrmContMaster::DeleteRecord() { return DeleteWithAll("DELETE_CONTACT", PrimaryID()); }

bool TfrmContMaster::FormKeyDown(QKeyEvent& key) {
    // Plain F3 completes the selected item, as Open does without a job, but only while the agenda
    // has the focus. Elsewhere, and with Shift or Ctrl, the key goes to the base form.
    if (key.keyCombination() != QKeyCombination(Qt::Key_F3) || !agenda.HasFocus()) return TBaseForm::FormKeyDown(key);
    agenda.Open();
    return true;
}

void TfrmContMaster::createEmployee() {
    // The next screen is given only the contact's key, so unsaved changes on this one wouldn't
    // reach it.
    if (ChangesMade()) return showError("Please save this contact to finalize the data before making him or her an employee.");
    OpenScreen({.screen = newEmployee, .owner = PrimaryID(), .context = FScreenContext});
    close();
}

void TfrmContMaster::exportContact() {
    Contact card;
    card.customerId = QString("[Calvane:%1]").arg(PrimaryID());
    card.salutation = pdeSalutation.GetEditText();
    card.firstName = pdeFirst_Name.GetEditText();
    card.lastName = pdeLast_Name.GetEditText();
    card.nickName = pdeNickName.GetEditText();
    card.jobTitle = pdeTitle.GetEditText();
    // The first two lines of the summary, or one if there is no second: "Acme" and "North" become
    // "Acme - North".
    card.company = QStringList(mCustomerInfo.Text().split(u'\n').mid(0, 2)).join(" - ");
    // Trimming removes the line break that an empty second address line would leave.
    card.street = (address.address1.GetEditText() + u'\n' + address.address2.GetEditText()).trimmed();
    card.city = address.place().city;
    card.state = address.place().state;
    card.postalCode = address.postalCode.GetEditText();
    const QString extension = pdePhone_Extension.GetEditText();
    // 555-0100 with extension 12 becomes 555-0100-12; without an extension no dash is added.
    card.phone = pdmePhone.GetEditText() + (extension.isEmpty() ? QString() : u'-' + extension);
    card.fax = pdmeFacsimile.GetEditText();
    card.mobile = pdeMobilePhone.GetEditText();
    card.eMail = pdleEmail.GetEditText();
    card.webPage = pdleWWW.GetEditText();
    saveContact(card);
    status().showMessage(QString("%1 is in your address book").arg(fullName()));
}

} // namespace

void RegisterContactMaster() {
    RegisterOpener(contactScreen, [](const Opening& opening) {
        // Before its lock, which would tell who works on it.
        if (!CheckBranchSecurity("CT", opening.record)) return;
        // The owner's meaning depends on the context: from EM it is the employee and the division
        // stays empty, otherwise it is the division to which a new contact is added.
        const bool fromEmployee = opening.context == "EM"; // who becomes a contact
        ShowRecord<TfrmContMaster>(opening, opening.record, fromEmployee ? QString() : opening.owner,
                                   fromEmployee ? opening.owner : QString());
    });
}
