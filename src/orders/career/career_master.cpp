/*
 * Runs the window of a career order: it wires the parts of the form together, loads and saves a
 * record that is spread over two tables, and registers the ways to open it. Changes flow through
 * callbacks set in FormCreate(), so a new division reaches contacts, codes and caption, and a
 * shown placement reaches the invoice. A save passes BeforeSave(), SaveRecord() and AfterSave(),
 * which tells other windows; the same channel brings placements stored elsewhere into
 * refreshPlacement().
 */
#include "orders/career/career_master.h"

#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "orders/screens.h"
#include "screens/forms/show_record.h"
#include "screens/records/deletion.h"
#include "screens/records/recent_orders.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "screens/session/user.h"

#include <QAction>
#include <QGroupBox>

static constexpr TQORContext customer = TQORContext::Customer, division = TQORContext::Division;
// The letters after & differ from entry to entry, and D is taken by "Duplicate Order" in
// MakeMenu(). A new entry needs a free one.
static constexpr RecordAction options[] = {
    {1, "Assignment Re&quirements", "VW84"},
    {2, "S&kills Required", "OM03"},
    {3, "&Benefits", "CM07", "", "", customer},
    {4, "Division Ca&reer Master", "DV07", "", "", division},
    {5, "Career Order Su&pplement", "OM07"},
    {6, "Past &Orders", "VW63"},
    {-1, "-", ""},
    {7, "&Worksite Master", "WS02", "", "", division},
    {8, "Worksite &Supplement", "VW45", "", "", customer},
    {-1, "-", ""},
    {9, "Print Order S&tatistic Report", "DOSSIER", "frmOrderConfirmation"},
};

void TfrmOrderCareerMaster::FormCreate() {
    pdcbUserOwner.OnChange([this] { posting.service.OwnerChanged(); });
    // The two fields are only hidden; they are still created with the form.
    if (!db1.Config(Key::ShowVendor))
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdeVendor, &pdnumVendorFee}) field->hide();
    owner.OnChanged = [this] {
        for (ContactBox* contact : {&caller, &supervisor}) contact->FollowDivision();
        // A division without a service user leaves the chosen owner alone, whereas the industry
        // below is replaced in any case.
        if (!owner.Terms().serviceUser.isEmpty()) pdcbUserOwner.SetEditText(owner.Terms().serviceUser);
        codes.industry.SetEditText(owner.Terms().industry);
        takeFromDivision();
        showCaption();
    };
    billing.OnProfile = [this] { receivables.Show(billing.profile.GetEditText()); };
    caller.key.OnLeave([this] { takeFromCaller(); });
    salary.OnChanged = [this] { fee.Show(); };
    placement.OnShown = [this] { invoice.Show(placement.Any()); };
    recordChanges.Listen(this, "OrderCareer", [this](const QString& key, QObject* by) {
        // The window's own saves arrive here too, since AfterSave() tells of them with this as the
        // sender. Reloading then would be pointless, and a new order has no stored row to reload.
        if (by != this && !FWasNew && key == PrimaryID()) refreshPlacement();
    });
}

void TfrmOrderCareerMaster::MakeMenu() {
    // The base makes the menu first, as the next item is placed relative to its "Options".
    TBaseForm::MakeMenu();
    menu().insertAfter("Options", "&ZentraMATCH", [this] { OpenScreen({.screen = "ZM01", .owner = PrimaryID(), .context = "OM"}); });
    // The ID is handed over as a function and read when an entry is chosen, so the menu can be
    // made before the order has one.
    AddRecordActions(menu(), TQORContext::Order, options, [this] { return PrimaryID(); });
    option("&Duplicate Order", [this] {
        if (FormCloseQuery()) duplicate(); // the original may miss what was typed, the copy has it
    });
    option("Word Document...", [this] {
        OpenScreen({.screen = "LETTER", .owner = PrimaryID(), .context = "OC"});
    })->setEnabled(User.MSWordAccessOK && CanOpen("LETTER"));
}

void TfrmOrderCareerMaster::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // What is opened for an order's ID stays disabled until the order is stored.
    menu().Enable("ZentraMATCH", !FWasNew && CanOpen("ZM01"));
    btnRequirements.setEnabled(!FWasNew && CanOpen("VW84"));
    menu().OptionsMenu()->setEnabled(!FWasNew);
    menu().Enable("Options", "Duplicate Order", QORSecurityManager.HasObjectSecurity("DUPLICATEORDER"));
}

// --- Loading

QString TfrmOrderCareerMaster::RecordQuestion() const {
    // The LEFT JOIN lets an order load that has no OrderCareer row. Both tables have an Order_ID,
    // so the second gets a name of its own: an empty CareerRow tells SaveRecord() that the row may
    // be lacking.
    return "SELECT *, OrderCareer.Order_ID AS CareerRow FROM OrderMaster LEFT JOIN OrderCareer ON "
           "OrderCareer.Order_ID = OrderMaster.Order_ID "
           "WHERE OrderMaster.Order_ID = " +
           QuotedStr(PrimaryID());
}

void TfrmOrderCareerMaster::AfterLoad() {
    caller_ = caller.key.GetEditText();
    receivables.Show(billing.profile.GetEditText());
    // The billing profile can be chosen only once there is a division.
    billing.profile.SetEn(!owner.id.GetEditText().isEmpty());
    invoice.AllowApproval(!conversion.OfAssignment());
    chooseServiceArea();
    enablePage(tsApplied, !FWasNew);
    showCaption();
}

void TfrmOrderCareerMaster::showCaption() {
    const QString& name = owner.Terms().customerName;
    // A stored order 1001 gives the header, " 1001" and, if the customer's name is known, " - "
    // and the name. A new one shows what the conversion says in place of a number.
    const QString title = FCaptionHeader + (FWasNew ? conversion.From() : ' ' + PrimaryID());
    setWindowTitle(name.isEmpty() ? title : title + " - " + name);
}

void TfrmOrderCareerMaster::FormShow() {
    owner.id.FocusEdit();
    if (FWasNew && people.Any()) bSaveClick();
}

// An offer or a fall-off was stored while the order is open, perhaps with changes of its own.
void TfrmOrderCareerMaster::refreshPlacement() {
    const ResultSet now =
        db1.Query("SELECT OM.Status, OC.Employee_ID, OC.StartDate, OC.SalaryAccepted, OC.ActualFee, OC.InvoiceAmount, "
                  "OC.InvoiceReference, OC.InvoiceDate, OC.InvoicePrintDate, OC.InvoiceDYNInvcNmbr, OC.InvoiceIsApproved, "
                  "OM.End_Actual_Date, OM.End_Actual_Reason, OM.End_Actual_Comment "
                  "FROM OrderMaster OM, OrderCareer OC WHERE OM.Order_ID = OC.Order_ID AND OC.Order_ID = " +
                  QuotedStr(PrimaryID()));
    // Fields are matched by column name, whichever table they belong to. Only columns of this
    // query are loaded again, so whatever was typed in other fields survives; an empty result
    // changes nothing.
    for (TQORPanel* field : fields())
        if (const int column = now.indexOf(field->A_QORTColumn); !now.isEmpty() && column >= 0) field->LoadStored(now.value(0, column));
    // Has to follow the loading, as it shows what the fields hold by now.
    placement.Show();
    // The focus moves only if the user is on this page: to the start date when somebody is placed,
    // otherwise to the employee.
    if (tsPlacement.isVisible()) (placement.Any() ? static_cast<TQORPanel&>(placement.start) : placement.employee).FocusEdit();
}

// --- Saving, deleting, planning

bool TfrmOrderCareerMaster::BeforeSave() {
    // Done on leaving the date field as well; here it also covers a date that got there in another
    // way.
    kept.BeginsOn(pdmeStart.GetDate());
    if (conversion.OfAssignment())
        conversion.Agree(placement.start.GetDate(), Currency::from(placement.salary.GetValue()), Currency::from(placement.fee.GetValue()));
    return true;
}

// The master's row first, the other one hangs on it.
bool TfrmOrderCareerMaster::SaveRecord() {
    // Decides between adding and updating the OrderCareer row. careerRow tells only what loading
    // found, so when it is empty the database is asked, as the row may have been added since. A
    // new order has neither row and needs no question.
    const bool hasOther = !FWasNew && (!careerRow.GetEditText().isEmpty() || db1.DoesTableRowExist("OrderCareer", whereRecord()));
    // If the master's row can't be stored, the second PutFields() is not reached, so no
    // OrderCareer row is left without its master.
    if (!PutFields(FWasNew, recordKey(), *this, "OrderMaster") || !PutFields(!hasOther, recordKey(), *this, "OrderCareer")) return false;
    // The history is copied only once both rows of the copy are stored.
    if (FWasNew && !original_.isEmpty() && db1.Config(Key::CareerOrderDuplicatesHistory))
        db1.Execute("EXECUTE HISTORY_ORDER_COPY " + QuotedStr(original_) + ", " + QuotedStr(PrimaryID()));
    return true;
}

void TfrmOrderCareerMaster::AfterSave(bool added) {
    recordChanges.Tell("OrderCareer", PrimaryID(), this);
    // From now on this is an order of its own, and a later save has no original to copy history
    // from.
    original_.clear();
    FDisplayMessageID = conversion.OfAssignment() ? "The order has been successfully added. "
                                                  : "The order has been successfully added. Please use this opportunity \rto create an "
                                                    "initial ZentraMATCH worksheet or assign employees. \r\n\r\nInformational message 5142";
    if (added) openPage("Main");
    // Takes the first two lines of the address: "First" and "Second" become "C-First / Second".
    NewOrd(PrimaryID(), "C-" + memoDivision.Text().section('\n', 0, 1).replace("\n", " / "));
    // Comes last, when the order that the work was converted to is stored and has its ID.
    conversion.Finish();
}

bool TfrmOrderCareerMaster::DeleteRecord() { return DeleteWithAll("DELETE_ORDER", PrimaryID()); }

void TfrmOrderCareerMaster::bCalendarClick() { Request(CareerStep{.order = PrimaryID(), .isPlanned = true}); }

// --- How it is opened

static TfrmOrderCareerMaster* open(const TfrmOrderCareerMaster::Beginning& beginning) {
    // A negative answer means that no window is created; callers have to expect null.
    if (g_wq.NewWindow() < 0) return nullptr;
    auto* order = new TfrmOrderCareerMaster({}, beginning);
    return order->Open() ? order : nullptr;
}

TBForm* ConvertToCareerOrder(const WorkToConvert& work) { return open({.work = work}); }

TfrmOrderCareerMaster* TfrmOrderCareerMaster::Show(const QString& orderID) {
    return ShowScreen<TfrmOrderCareerMaster>(orderID, orderID, Beginning{});
}

static void openOrder(const Opening& opening) {
    if (!CheckBranchSecurity("OM", opening.record)) return;
    // Has to be asked before ShowRecord(), after which the order would be found in either case. An
    // order that was open already doesn't repeat its alert.
    const bool opens = !FindRecord<TfrmOrderCareerMaster>(opening);
    auto* order = ShowRecord<TfrmOrderCareerMaster>(opening, opening.record, TfrmOrderCareerMaster::Beginning{.division = opening.owner});
    if (!order) return;
    if (!opening.detail.isEmpty()) order->openPage(opening.detail);
    if (opens) afterwards(order, [order] { order->Alert(); });
}

void RegisterCareerOrders() {
    RegisterOpener("OM08", openOrder);
    // The people come along in the Beginning, and FormShow() saves such an order at once.
    RegisterRequest<CareerOrderForThem>(
        [](const CareerOrderForThem& wanted) { open({.division = wanted.division, .people = wanted.people}); });
    RegisterPositionOffer();
    RegisterProcessManager();
    RegisterConversions();
    RegisterCareerSupplement();
}
