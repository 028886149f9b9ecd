/*
 * Edits a division on one page and shows its order calendar on another. Three dependencies run
 * through the form: the customer decides which billing profiles are allowed, the state tax follows
 * the address, and a new branch may rule out the chosen profile. The form remembers the last
 * accepted customer and the state last taken from the address, and compares the fields with them
 * to tell a real change from a mere visit. BeforeSave() notes whether the division moves to
 * another customer, and AfterSave() acts on it. The opener checks the branch rights first and
 * shows the alert message last.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "customers/billing/summary.h"
#include "customers/order_calendar.h"
#include "customers/outside_links.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "screens/dialogs/code_trees.h"
#include "screens/dialogs/record_alert.h"
#include "screens/forms/record_form.h"
#include "screens/forms/record_use.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"
#include "screens/records/deletion.h"
#include "screens/records/named_fields.h"
#include "screens/records/receivable_line.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/user.h"
#include "terms/billing_profile.h"
#include "terms/sales_pipeline.h"

#include <QAction>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPointer>
#include <QPushButton>

namespace {

const QString divisionScreen = "DV02";

// A place of a customer that orders people.
class TfrmDivMaster : public TBaseForm {
public:
    TfrmDivMaster(const QString& divisionID, const QString& customerID)
        : TBaseForm("DV02", {"DivisionMaster", "Division_ID"}, divisionID), customerID_(customerID) {
        FFormName = "frmDivisionMaster";
        FDisplayMessageID = "The division has been successfully added.\r\rPlease use this opportunity to enter\ras much "
                            "related information as possible. \r\n\r\nInformational message 5135";
    }

    void Alert() { // once the record can be seen
        const QString text = pdmemoalertmessage.GetEditText();
        if (text.isEmpty()) return;
        DivisionAlert(text);
        BringForward();
    }

private:
    QWidget& tsMain = page("Main");
    QGroupBox& divisionGroup = group("Division");
    TQORxEditKey& pdeCustomer_ID = field<TQORxEditKey>("pdeCustomer_ID", "Customer ID", "Customer_ID")
                                       .keyOf("CUSTOMERMASTER")
                                       .required()
                                       .wide()
                                       .lookup([this] { lookUpCustomer(); })
                                       .jump([this] { OpenScreen({.screen = "CM02", .record = pdeCustomer_ID.GetEditText()}); })
                                       .onLeave([this] { customerLeft(); });
    TQORxEdit& pdeDivision_Name = field<TQORxEdit>("pdeDivision_Name", "Division Name", "Division_Name").required();
    TQORxEditKey& pdeIndustry_Code =
        field<TQORxEditKey>("pdeIndustry_Code", "Industry Code", "Industry_Code").keyOf("IO_IndustryCode").wide().lookup([this] {
            LookUpCode(CodeTree::Industry, pdeIndustry_Code);
        });
    // Its opener gets the customer as owner besides the profile's key. Leaving the field refreshes
    // the receivables, so that they belong to the profile just typed.
    TQORxEditKey& DefBillProfile =
        field<TQORxEditKey>("DefBillProfile", "Default Billing Profile", "BillingProfileKey")
            .keyOf("CUSTOMERBILLINGPROFILE")
            .required()
            .wide()
            .lookup([this] { lookUpProfile(); })
            .jump([this] { OpenScreen({.screen = "BP03", .record = DefBillProfile.GetEditText(), .owner = pdeCustomer_ID.GetEditText()}); })
            .onLeave([this] { showReceivables(); });
    ReceivableLine& receivables = widget("receivables", new ReceivableLine);
    OutsideLinks& links = widget("links", new OutsideLinks);

    QGroupBox& addressGroup = group("Address");
    PostalAddress address{*this};
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone").left();
    TQORxFax& pdmeFacsimile = field<TQORxFax>("pdmeFacsimile", "Facsimile", "Facsimile").right();
    TQORLinkEdit& email = field<TQORLinkEdit>("email", "Primary Email", "InternetSMTPEmail").mail().wide();
    TQORLinkEdit& QORLinkEdit1 = field<TQORLinkEdit>("QORLinkEdit1", "Other Email", "email_2").mail().wide();
    TQORLinkEdit& QORLinkEdit2 = field<TQORLinkEdit>("QORLinkEdit2", "WWW", "InternetHTTPWeb").wide();
    TQORCheckbox& pdckIsVisibleDivision = field<TQORCheckbox>("pdckIsVisibleDivision", "Hidden", "is_hidden");

    QGroupBox& serviceGroup = group("Service and Taxes");
    TQORCombo& pdcbBranch_ID =
        field<TQORCombo>("pdcbBranch_ID", "Branch ID", "Branch_ID").codes("CFG_BRANCHPROFILE").required().onChange([this] {
            branchChanged();
        });
    TQORCombo& pdcbSales_Level = field<TQORCombo>("pdcbSales_Level", "Sales Level", "Sales_Level").codes("IO_DivisionLevel").required();
    TQORCombo& pdcbUser_Service = field<TQORCombo>("pdcbUser_Service", "User Service", "User_service").codes("CFG_USERPROFILE").required();
    TQORCombo& pdcbUser_Sales = field<TQORCombo>("pdcbUser_Sales", "User Sales", "User_Sales").codes("CFG_USERPROFILE").required();
    TQORCombo& pdcbState = field<TQORCombo>("pdcbState", "State Tax", "StateTaxCode").codes("CodePRState").required();
    TQORCombo& pdcbLocal = field<TQORCombo>("pdcbLocal", "Local Tax", "LocalTaxCode").codes("CodePRLocal");
    TQORCombo& pdcbDefaultCommissionPlan =
        field<TQORCombo>("pdcbDefaultCommissionPlan", "Default Commission Plan", "DefaultCommissionPlan").codes("CodeCommissionPlan");

    QGroupBox& pipelineGroup = group("Sales Pipeline");
    SalesPipeline pipeline{*this};

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUser_Defined_1 = field<TQORxEdit>("pdeUser_Defined_1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUser_Defined_2 = field<TQORxEdit>("pdeUser_Defined_2", "UD 2", "User_Defined_2");
    TQORxEdit& pdeUser_Defined_3 = field<TQORxEdit>("pdeUser_Defined_3", "UD 3", "User_Defined_3");
    TQORxEdit& pdeEmail_Address_1 = field<TQORxEdit>("pdeEmail_Address_1", "EMail1", "Email_Address_1").left();
    TQORxEdit& pdeEMAILAddressLabel1 = field<TQORxEdit>("pdeEMAILAddressLabel1", "is called", "EMAIL_Address_Label_1").right();
    TQORxEdit& pdeEmail_Address_2 = field<TQORxEdit>("pdeEmail_Address_2", "EMail2", "Email_Address_2").left();
    TQORxEdit& pdeEMAILAddressLabel2 = field<TQORxEdit>("pdeEMAILAddressLabel2", "is called", "EMAIL_Address_Label_2").right();

    QGroupBox& alertGroup = group("");
    TQORxMemo& pdmemoalertmessage = field<TQORxMemo>("pdmemoalertmessage", "Alert Message", "alert_message").lines(2).wide();
    TQORxEdit& pdTempBuddyUuid = field<TQORxEdit>("pdTempBuddyUuid", "", "TempBuddyUUID").numeric().hidden(); // the service's own number

    QWidget& tsCalendar = page("Calendar");
    OrderCalendar& calendar = widget("calendar", new OrderCalendar(TQORContext::Division));

    QString taxedWith_;  // the state whose taxes follow the address
    QString customerID_; // the accepted one; of a new division the one that it is added to
    bool moves_ = false; // to another customer, with this save

    void FormCreate() override;
    void MakeMenu() override;
    void AfterLoad() override;
    bool BeforeSave() override;
    void AfterSave(bool) override;
    void SecurityChanged() override;
    QString RelatedItems() const override;
    // The check for dependent records comes first. If it fails, the user has already been told
    // why, and the base's confirmation is skipped.
    bool ConfirmDelete() override { return MayBeDeleted("DV", PrimaryID()) && TBaseForm::ConfirmDelete(); }
    bool DeleteRecord() override;

    // Only a positive number ties the division to the service; the 0 that newDivision() writes
    // counts as unknown.
    bool isKnownToTempBuddy() const { return QORStrToInt(pdTempBuddyUuid.GetEditText()) > 0; }
    void newDivision();
    bool customerIsFixed();
    void lookUpCustomer();
    void customerLeft();
    void takeFromCustomer();
    void placeResolved();
    void lookUpProfile();
    void showReceivables();
    void branchChanged();
};

void TfrmDivMaster::FormCreate() {
    // The postal code is required for every division, the first address line only where the
    // configuration demands it.
    address.postalCode.SetRequired(true);
    if (db1.Config(Key::RequireAddress)) address.address1.SetRequired(true);
    address.OnResolved([this] { placeResolved(); });
    NameFields({{pdeUser_Defined_1, "Division_UD_1"},
                {pdeUser_Defined_2, "Division_UD_2"},
                {pdeUser_Defined_3, "Division_UD_3"},
                {pdeEmail_Address_1, "Division_UD_Email_Address_1", &pdeEMAILAddressLabel1},
                {pdeEmail_Address_2, "Division_UD_Email_Address_2", &pdeEMAILAddressLabel2}});
    // The key is read when the callback runs, so it need not be settled while the form is still
    // being set up.
    links.TimeSheets([this] { return TempBuddyCustomerOf(PrimaryID()); });
}

void TfrmDivMaster::MakeMenu() {
    TBaseForm::MakeMenu();
    // Passed on as a callback, so that an action can ask for the key when it is chosen instead of
    // keeping the one from the time the menu was made.
    const auto id = [this] { return PrimaryID(); };
    AddRecordActions(menu(), TQORContext::Division, {1, 2, 3, 4, 5, 6, 7, 8, 10, 9, 11, 12, 13, 14, 15, 16}, id);
    if (EnableTempBuddyMenu()) option("Send to TempBuddy", [this] { DoRecordAction(TQORContext::Division, PrimaryID(), 22); });
    OfferBillingSummary(menu(), [this] { return pdeCustomer_ID.GetEditText(); });
    AddLetterActions(menu(), FScreenContext, id, email);
}

void TfrmDivMaster::AfterLoad() {
    if (FWasNew) {
        newDivision();
    } else {
        customerID_ = pdeCustomer_ID.GetEditText();
        setWindowTitle(QString("%1 - %2 - %3").arg(FCaptionHeader, pdeCustomer_ID.KeyDescription(), pdeDivision_Name.GetEditText()));
    }
    // For a stored division the baseline is the state of its address, not its tax state. If the
    // address says NJ and the tax state NY, somebody chose NY, and since the two differ, a new
    // address will leave it alone. A new division starts from the tax state it shows, so the first
    // address resolved may replace it.
    taxedWith_ = FWasNew ? pdcbState.GetCDCode() : address.place().state;
    showReceivables();
    showPage(tsCalendar, !FWasNew);
    calendar.Show(PrimaryID());
    links.ShowTimeSheets(isKnownToTempBuddy());
    // This is only the position at loading. The service may get to know the division later, which
    // is why customerIsFixed() looks again before a change is accepted.
    pdeCustomer_ID.SetIsReadOnly(isKnownToTempBuddy());
}

void TfrmDivMaster::newDivision() {
    setWindowTitle(FCaptionHeader);
    // Marks the division as unknown to the service, so AfterLoad() leaves the customer open to
    // change and hides the time sheets.
    pdTempBuddyUuid.SetEditText("0");
    User.SelectUser(pdcbUser_Service);
    User.SelectUser(pdcbUser_Sales);
    User.SelectBranch(pdcbBranch_ID);
    // Field and customerID_ agree from here on, so leaving the field untouched does not count as a
    // change in customerLeft().
    pdeCustomer_ID.SetEditText(customerID_);
    takeFromCustomer();
}

void TfrmDivMaster::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // The menu's actions work on a stored division, so they are off while it is new. The base has
    // its turn first, and this line then has the last word.
    menu().OptionsMenu()->setEnabled(!FWasNew);
}

void TfrmDivMaster::AfterSave(bool) {
    // A division that moves takes the records hanging on it to the other customer, so their tables
    // are announced as changed as well. moves_ had to be noted in BeforeSave(), while the old
    // customer was still the stored one to compare with.
    if (moves_)
        for (const char* follower : {"OrderMaster", "OrderAssignment", "ContactMaster", "Planner"})
            recordChanges.Tell(QLatin1String(follower));
    // Runs after every save of a division that the service knows, whether or not it has moved.
    if (isKnownToTempBuddy()) UpdateTimeSheetService(TQORContext::Division, PrimaryID());
}

QString TfrmDivMaster::RelatedItems() const {
    return "Any related Billing items.\rAny related Targeted Skill items.\rAny related Project items.\r"
           "Any related Worksite items.\rAny related Agenda items.\rAny related History items.\r";
}

// Takes the place of the base's deletion and does not call it, since the procedure removes the
// dependent rows along with the division.
bool TfrmDivMaster::DeleteRecord() { return DeleteWithAll("DELETE_DIVISION", PrimaryID()); }

// --- The customer

// The time-sheet service knows its divisions as one customer's. It may have got this one since it was opened.
bool TfrmDivMaster::customerIsFixed() {
    // A division that has not been saved has no row to ask about.
    if (FWasNew) return false;
    // The database is asked only while the form holds no number. A number found is kept in the
    // hidden field, so that later calls need no query and AfterSave() sees it too.
    if (!isKnownToTempBuddy())
        pdTempBuddyUuid.Load(db1.ExecuteCommand(QString("SELECT TempBuddyUUID FROM DivisionMaster WHERE ") + whereRecord()));
    if (!isKnownToTempBuddy()) return false;
    ask({.text = "The customer cannot be changed for a division created in TempBuddy.", .type = MessageType::Warning});
    return true;
}

void TfrmDivMaster::lookUpCustomer() {
    // The check comes before the list opens, so that nobody picks a customer only to have him
    // refused.
    if (customerIsFixed() || !LookUpCustomer(pdeCustomer_ID)) return;
    // A pick is treated like a typed entry. If the field is left again afterwards, customerID_
    // already matches and the work is not done twice.
    customerLeft();
    pdeDivision_Name.FocusEdit();
}

// Another customer has other billing profiles.
void TfrmDivMaster::customerLeft() {
    const QString customer = pdeCustomer_ID.GetEditText();
    // Leaving the field without a new customer must do nothing, or each visit would empty the
    // billing profile.
    if (customer != customerID_) {
        // The refused entry is replaced by the accepted customer; profile and receivables have not
        // been touched yet.
        if (customerIsFixed()) return pdeCustomer_ID.SetEditText(customerID_);
        // Has to be set before takeFromCustomer(), which reads customerID_ and not the field.
        customerID_ = customer;
        // For a stored division the comparison is now with the saved customer. Say A is saved:
        // typing B empties the profile and takes over B's data. Typing A again differs from the
        // accepted B but not from the saved A, so the saved profile is read back.
        if (FWasNew || pdeCustomer_ID.CheckChange()) {
            DefBillProfile.SetEditText({});
            takeFromCustomer();
        } else { // back at the stored one, which gives back the rest by itself
            DefBillProfile.SetEditText(db1.ExecuteCommand(QString("SELECT BillingProfileKey FROM DivisionMaster WHERE ") + whereRecord()));
        }
        showReceivables();
    }
}

void TfrmDivMaster::takeFromCustomer() {
    const ResultSet customer =
        db1.Query(QString("SELECT Industry_Code, InternetHTTPWeb, InternetSMTPEmail FROM CustomerMaster WHERE CUSTOMER_ID = ") +
                  QuotedStr(customerID_));
    // A customer who is not found leaves the fields as they are.
    if (customer.isEmpty()) return;
    pdeIndustry_Code.SetEditText(customer.value(0, 0));
    // The industry code follows each change of customer. Web and email address are only proposals
    // for a new division, and only if the configuration asks for them; a stored division keeps its
    // own.
    if (!FWasNew || !db1.Config(Key::DefaultEmailAddress)) return;
    QORLinkEdit2.SetEditText(customer.value(0, 1));
    email.SetEditText(customer.value(0, 2));
}

// Work is taxed where it is done, unless somebody has chosen another state.
void TfrmDivMaster::placeResolved() {
    const QString state = address.place().state;
    // The tax state follows only while it is still the one last taken from the address, and only
    // to a state that the code list has. If both were NJ and the address moves to PA, the field
    // and taxedWith_ become PA together, so the next address can be followed too. After NY is
    // chosen by hand they differ, and NY stays.
    if (pdcbState.GetCDCode() == taxedWith_ && pdcbState.IndexOfCode(state) >= 0) pdcbState.SetEditText(taxedWith_ = state);
}

// --- How it is billed

// By one of its own customer's profiles, or somebody else would get the invoices.
bool TfrmDivMaster::BeforeSave() {
    // Set anew at each save, so that an earlier move does not make a later save announce one
    // again.
    moves_ = !FWasNew && pdeCustomer_ID.CheckChange();
    // The profile is compared with the customer only if one of the two was touched; other edits
    // are saved without that question.
    const bool isTouched = pdeCustomer_ID.GetDataValueChanged() || DefBillProfile.GetDataValueChanged();
    return !isTouched || !IsProfileOfAnother(DefBillProfile, pdeCustomer_ID.GetEditText());
}

void TfrmDivMaster::lookUpProfile() {
    // Profiles are listed per customer, so without one there is nothing to choose from.
    if (pdeCustomer_ID.GetEditText().isEmpty()) return;
    // Used for a pick made here and also handed over for a profile that is added. That second call
    // may come when this form is gone; the QPointer is null by then and the call does nothing.
    const auto take = [field = QPointer(this)](const QString& key) {
        if (!field) return;
        field->DefBillProfile.SetEditText(key);
        field->showReceivables();
    };
    if (const auto picked = PickRecord(
            {.screen = QString("BP01"), .record = DefBillProfile.GetEditText(), .owner = pdeCustomer_ID.GetEditText(), .added = take}))
        take(picked->id);
}

// Leaving the profile field covers typed input only. Code that sets the profile or the customer
// has to call this itself, or the line would go on showing the old receivables.
void TfrmDivMaster::showReceivables() { receivables.Show(DefBillProfile.GetEditText(), pdeCustomer_ID.GetEditText()); }

// Where every branch has its own tax number, invoices come from the one that employs.
void TfrmDivMaster::branchChanged() {
    const QString profile = DefBillProfile.GetEditText();
    // Without separate tax numbers any branch will do, and without a profile there is nothing to
    // compare.
    if (!db1.Config(Key::SeparateEINS) || profile.isEmpty()) return;
    const QString branch =
        db1.ExecuteCommand(QString("SELECT ProfitCenterKey FROM CustomerBillingProfile WHERE BillingProfileKey = ") + QuotedStr(profile));
    // Tax groups are compared, not branches: a profile that belongs to another branch stays as
    // long as both branches are in the same group.
    if (PRTaxGroupKeyFromBranchID(branch) == PRTaxGroupKeyFromBranchID(pdcbBranch_ID.GetCDCode())) return;
    // The field is required, so emptying it makes the user choose again before the division can be
    // saved.
    DefBillProfile.SetEditText({});
    showReceivables();
    inform("Please select a new billing profile that matches this new\r\nbranch's payroll tax group before saving this division master.");
}

} // namespace

void RegisterDivisionMaster() {
    RegisterOpener(divisionScreen, [](const Opening& opening) {
        // Before its lock, which would tell who works on it.
        if (!CheckBranchSecurity("DV", opening.record)) return;
        // Must be asked before ShowRecord, after which the form would be found in any case. A
        // division that is already open is thus shown again without repeating its alert.
        const bool opens = !FindRecord<TfrmDivMaster>(opening);
        auto* master = ShowRecord<TfrmDivMaster>(opening, opening.record, opening.owner);
        // ShowRecord may give no form, and then there is nothing to alert about.
        if (master && opens) afterwards(master, [master] { master->Alert(); });
    });
}
