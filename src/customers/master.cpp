/*
 * Puts the customer record on a form and opens it for "CM02". The members call page(), group(),
 * field() and widget() as they are initialised, which ties most inputs to a column of the
 * customer's row. FormCreate() hands the link buttons functions that read those inputs, and
 * AfterLoad() then fits title, sales group, calendar page and time-sheet button to the record just
 * read. The hidden number of the time-sheet service is shared state: it decides whether the button
 * can be used and whether a save is passed on to the service.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/text.h"
#include "customers/billing/summary.h"
#include "customers/order_calendar.h"
#include "customers/outside_links.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/record_form.h"
#include "screens/forms/record_use.h"
#include "screens/forms/show_record.h"
#include "screens/openers.h"
#include "screens/records/deletion.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"
#include "screens/services/time_sheet_service.h"

#include <QAction>
#include <QGroupBox>

namespace {

class TfrmCustMaster : public TBaseForm {
public:
    // The base gets the screen code, the table with its key column, and the key of the record to
    // open. The base is constructed before the members below, so their initialisers may already
    // call its page(), group() and field().
    explicit TfrmCustMaster(const QString& customerID) : TBaseForm("CM02", {"CustomerMaster", "Customer_ID"}, customerID) {
        FFormName = "frmCustomerMaster";
        FDisplayMessageID = "The customer has been successfully added.\rPlease use this opportunity to enter as much "
                            "related information as possible. \r\n\r\nInformational message 5135";
    }

private:
    // Member initialisers run in the order of declaration, not of use, so moving a line also moves
    // its page(), group() or field() call. Keep each group ahead of the fields listed under it.
    QWidget& TabSheetMaster = page("Main");
    QGroupBox& companyGroup = group("Company");
    TQORxEdit& pdeCustomer_Name = field<TQORxEdit>("pdeCustomer_Name", "Customer Name", "Customer_Name").required();
    TQORxEdit& pdeLegal_Name = field<TQORxEdit>("pdeLegal_Name", "Legal Name", "Legal_Name");
    TQORCombo& pdcbBusiness_Entity =
        field<TQORCombo>("pdcbBusiness_Entity", "Business Entity", "Business_Entity").codes("IO_BusinessEntity").required();
    TQORCombo& pdcbWorkforce_Size =
        field<TQORCombo>("pdcbWorkforce_Size", "Work Force Size", "Workforce_Size").codes("IO_WorkforceSize").required();
    TQORxEdit& pdeYear_Established = field<TQORxEdit>("pdeYear_Established", "Year Established", "Year_Established");
    // The lookup names the reference that is just being initialised. That works because the lambda
    // captures the form and reads the member when it is called, so it must not be called before
    // the form is constructed.
    TQORxEditKey& pdeIndustry_Code =
        field<TQORxEditKey>("pdeIndustry_Code", "Industry Code", "Industry_Code").keyOf("IO_IndustryCode").required().wide().lookup([this] {
            LookUpCode(CodeTree::Industry, pdeIndustry_Code);
        });
    TQORCheckbox& chkDoNotService = field<TQORCheckbox>("chkDoNotService", "Do Not Service", "DoNotService");

    QGroupBox& internetGroup = group("Internet");
    TQORLinkEdit& pdleemail = field<TQORLinkEdit>("pdleemail", "Primary Email", "InternetSMTPEmail").mail();
    TQORLinkEdit& pdleOtherEmail = field<TQORLinkEdit>("pdleOtherEmail", "Other Email", "email_2").mail();
    TQORLinkEdit& pdleweb = field<TQORLinkEdit>("pdleweb", "WWW", "InternetHTTPWeb");
    OutsideLinks& links = widget("links", new OutsideLinks);

    QGroupBox& sourceGroup = group("Source");
    TQORCombo& pdcbSource = field<TQORCombo>("pdcbSource", "Source", "Source").codes("CodeSourceCustomer");
    TQORxDate& pdmeSourceDate = field<TQORxDate>("pdmeSourceDate", "Source Date", "sourceDate");
    TQORxEdit& pdeSourceComment = field<TQORxEdit>("pdeSourceComment", "Source Comment", "Sourcecomment");

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUserDefined1 = field<TQORxEdit>("pdeUserDefined1", "UD 1", "UserDefined1");
    TQORxEdit& pdeUserDefined2 = field<TQORxEdit>("pdeUserDefined2", "UD 2", "UserDefined2");
    TQORxEdit& pdeUserDefined3 = field<TQORxEdit>("pdeUserDefined3", "UD 3", "UserDefined3");
    TQORxEdit& pdeUserDefined4 = field<TQORxEdit>("pdeUserDefined4", "UD 4", "UserDefined4");
    // Holds the caption that goes with user field 4. FormCreate() passes it to NameFields()
    // together with that field, as it does for field 5.
    TQORxEdit& pdeUserDefined4Label = field<TQORxEdit>("pdeUserDefined4Label", "is called", "UserDefined4Label").right();
    TQORxEdit& pdeUserDefined5 = field<TQORxEdit>("pdeUserDefined5", "UD 5", "UserDefined5");
    TQORxEdit& pdeUserDefined5Label = field<TQORxEdit>("pdeUserDefined5Label", "is called", "UserDefined5Label").right();

    QGroupBox& salesGroup = group("Salesgenie");
    TQORxEdit& pdeActualSalesVolume = field<TQORxEdit>("pdeActualSalesVolume", "Actual Sales Volume", "ActualSalesVolume");
    TQORxEdit& pdePrimarySIC = field<TQORxEdit>("pdePrimarySIC", "Primary SIC", "Primary_SIC_Description");

    // Hidden, but still a field of the record, so its number is read like any other input by
    // isKnownToTempBuddy() and by the link that FormCreate() sets up.
    TQORxEdit& pdTempBuddyId = field<TQORxEdit>("pdTempBuddyId", "", "TempBuddyId").numeric().hidden(); // the service's own number

    QWidget& tsCalendar = page("Calendar");
    OrderCalendar& calendar = widget("calendar", new OrderCalendar);

    void FormCreate() override;
    void MakeMenu() override;
    void AfterLoad() override;
    void AfterSave(bool) override;
    void SecurityChanged() override;
    QString RelatedItems() const override;
    // MayBeDeleted() is asked first. If it refuses, the base's own confirmation isn't reached and
    // the answer is no.
    bool ConfirmDelete() override { return MayBeDeleted("CM", PrimaryID()) && TBaseForm::ConfirmDelete(); }
    bool DeleteRecord() override;

    // Zero counts as unknown: the "0" that AfterLoad() gives a new customer fails the test 0 > 0,
    // while a number such as 812 passes.
    bool isKnownToTempBuddy() const { return QORStrToInt(pdTempBuddyId.GetEditText()) > 0; }
};

void TfrmCustMaster::FormCreate() {
    // Fields 4 and 5 bring a third entry, the input holding their label, whereas the first three
    // have just a field and a name.
    NameFields({{pdeUserDefined1, "Customer_UD_1"},
                {pdeUserDefined2, "Customer_UD_2"},
                {pdeUserDefined3, "Customer_UD_3"},
                {pdeUserDefined4, "Customer_UD_Email_Address_1", &pdeUserDefined4Label},
                {pdeUserDefined5, "Customer_UD_Email_Address_2", &pdeUserDefined5Label}});
    // Functions are passed instead of texts, because at this point no particular name or number is
    // settled. The buttons call them on a click and so use what the form holds by then.
    links.SearchCompany([this] { return pdeCustomer_Name.GetEditText(); });
    links.TimeSheets([this] { return pdTempBuddyId.GetEditText(); });
}

void TfrmCustMaster::MakeMenu() {
    TBaseForm::MakeMenu();
    // The key is fetched anew at each call. A copy taken while the menu is made would not follow a
    // customer who gets his key later.
    const auto id = [this] { return PrimaryID(); };
    AddRecordActions(menu(), TQORContext::Customer, {1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 12, 13, 14, 15, 16}, id);
    OfferBillingSummary(menu(), id);
    AddLetterActions(menu(), FScreenContext, id, pdleemail);
}

// Runs over the freshly loaded inputs, so what it shows or hides depends on their texts. A new
// customer has no calendar page and no name in the title.
void TfrmCustMaster::AfterLoad() {
    if (FWasNew) {
        // Must come before the ShowTimeSheets() call below, which judges by this very number: "0"
        // leaves the button disabled.
        pdTempBuddyId.SetEditText("0");
        setWindowTitle(FCaptionHeader);
    } else {
        setWindowTitle(FCaptionHeader + " - " + pdeCustomer_Name.GetEditText());
    }
    // One of the two texts is enough to show the group; it disappears when both are empty.
    salesGroup.setVisible(!pdeActualSalesVolume.GetEditText().isEmpty() || !pdePrimarySIC.GetEditText().isEmpty());
    showPage(tsCalendar, !FWasNew);
    // This notes the owner and sets the date. The shifts themselves are not queried while the
    // calendar is hidden, so a record whose calendar page stays unopened costs no query.
    calendar.Show(PrimaryID());
    links.ShowTimeSheets(isKnownToTempBuddy());
}

// Whoever is not to be served gets no orders, and nothing else either.
void TfrmCustMaster::SecurityChanged() {
    // The base goes first, so that the state set below for the options menu is the one that
    // remains.
    TBaseForm::SecurityChanged();
    // Both conditions must hold: a saved customer with the box ticked gives true && false, so the
    // menu is disabled, just as it is for a new one.
    menu().OptionsMenu()->setEnabled(!FWasNew && !chkDoNotService.GetChecked());
}

// The flag passed in is not used. What counts is the service's number: customers without a
// positive one are not passed on.
void TfrmCustMaster::AfterSave(bool) {
    if (isKnownToTempBuddy()) UpdateTimeSheetService(TQORContext::Customer, PrimaryID());
}

QString TfrmCustMaster::RelatedItems() const {
    return "Any related Credit items.\rAny related Competitor items.\rAny related Supplement items.\r"
           "Any related Agenda items.\rAny related History items.\r";
}

bool TfrmCustMaster::DeleteRecord() { return DeleteWithAll("DELETE_CUSTOMER", PrimaryID()); }

} // namespace

void RegisterCustomerMaster() {
    // The record named in the opening becomes the constructor's customerID.
    RegisterOpener("CM02", [](const Opening& opening) { ShowRecord<TfrmCustMaster>(opening, opening.record); });
}
