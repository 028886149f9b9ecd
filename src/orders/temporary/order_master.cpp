/*
 * Runs the form of a temporary order: its menu, its display and what happens around a save.
 * AfterLoad builds captions, counts and locked fields from the loaded values; callbacks set in
 * FormCreate then keep them in step with the division, the billing profile and changes announced
 * through recordChanges. BeforeSave collects changed terms in followers_ for AfterSave to offer.
 * FWasNew closes off what needs a stored row. openOrder is the way in for other screens.
 */
#include "orders/temporary/order_master.h"

#include "controls/fields/link_edit.h"
#include "controls/form/their_changes.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "orders/assignments/ended_order.h"
#include "orders/screens.h"
#include "orders/temporary/order_counts.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_picks.h"
#include "screens/records/deletion.h"
#include "screens/records/named_fields.h"
#include "screens/records/recent_orders.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/user.h"
#include "terms/hours.h"

#include <QAction>
#include <QGroupBox>

static constexpr TQORContext customer = TQORContext::Customer, division = TQORContext::Division;
// The letter after an ampersand is the access key of the entry. No two entries here share one, and
// Duplicate Order, which joins them in MakeMenu, takes D.
static constexpr RecordAction options[] = {
    {1, "Assignment Re&quirements", "VW84"},
    {2, "&Benefits", "CM07", "", "", customer},
    {3, "Division Ca&reer Master", "DV07", "", "", division},
    {4, "Career Order Su&pplement", "OM07"},
    {5, "Past &Orders", "VW63"},
    {6, "S&kills Required", "OM03"},
    {7, "&Worksite Master", "WS02", "", "", division},
    {8, "Worksite &Supplements", "VW45", "", "", customer},
    {9, "RAVLS - Assignment &Merit", "VW64"},
    {10, "RAVLS - Employee Satis&faction", "VW65"},
    {11, "Print Order S&tatistics Report", "DOSSIER", "frmOrderConfirmation"},
    {-1, "-", ""},
    {12, "Con&vert to Career Order", "CONVERT", "ORDER"},
};

void TfrmOrderMaster::FormCreate() {
    NameFields({{pdeUserDefined1, "Order_UD_1"}, {pdeUserDefined2, "Order_UD_2"}, {pdeUserDefined3, "Order_UD_3"}});
    if (db1.Config(Key::IncludeSoftBookIntoCounts)) pdlblInProcessing.SetLabel("Soft Booked Assignments:");
    setHouseMark(&lblService, "warning", true);
    btnCalendar.setToolTip("Schedule individual days for this order's assignments");
    owner.OnChanged = [this] {
        for (ContactBox* contact : {&caller, &report, &supervisor}) contact->FollowDivision();
        takeFromDivision();
        showCaption();
    };
    pdcbUserOwner.OnChange([this] { posting.service.OwnerChanged(); });
    for (TQORNumEdit* rate : {&posting.portal.rateFrom, &posting.portal.rateTo})
        rate->edit()->installEventFilter(&rates); // its keys are those of all rates
    billing.OnTerms = [this] { rates.ShowMargin(); };
    billing.OnProfile = [this] { profileChosen(); };
    recordChanges.Listen(this, "OrderAssignment ORDER_SCHEDULE", [this] {
        if (!FWasNew) assignmentsChanged();
    });
}

void TfrmOrderMaster::MakeMenu() {
    TBaseForm::MakeMenu();
    const auto id = [this] { return PrimaryID(); };
    // The key is read when the item is chosen, not when the menu is built, because the same form
    // can hold another order by then, such as a duplicate that has been stored.
    const auto about = [this](const char* screen) {
        return [this, screen] { OpenScreen({.screen = screen, .owner = PrimaryID(), .context = "OM"}); };
    };
    menu().insertAfter("Options", "&ZentraMATCH", about("ZM01"));
    menu().insertAfter("ZentraMATCH", "&Quick Assign", about("QUICKASSIGN"));
    assignments.OfferAt(menu());
    AddRecordActions(menu(), TQORContext::Order, options, id);
    option("&Duplicate Order", [this] {
        if (FormCloseQuery()) duplicate(); // the original may miss what was typed, the copy has it
    });
    option("Word Document...", about("LETTER"))->setEnabled(User.MSWordAccessOK && CanOpen("LETTER"));
    if (EnableTempBuddyMenu())
        option("Send To TempBuddy",
               [this] { openWebAddress(TempBuddy.serviceAddress + "/web/rec/displayJob/" + pdeTempBuddyId.GetEditText() + '/'); });
}

void TfrmOrderMaster::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // What works on a stored order stays off until there is one. Quick Assign also needs an order
    // that isn't closed and the right to add.
    menu().Enable("ZentraMATCH", !FWasNew && CanOpen("ZM01"));
    menu().Enable("Quick Assign", !FWasNew && !isClosed() && CanOpen("QUICKASSIGN") && MayAdd("QUICKASSIGN"));
    btnRequirements.setEnabled(!FWasNew && CanOpen("VW84"));
    menu().OptionsMenu()->setEnabled(!FWasNew);
    menu().Enable("Options", "Send To TempBuddy", isKnownToTempBuddy());
    menu().Enable("Options", "Duplicate Order", QORSecurityManager.HasObjectSecurity("DUPLICATEORDER"));
}

// --- Loading

void TfrmOrderMaster::profileChosen() {
    // On a stored order another profile leaves the fee as it is and only updates the display; a
    // new order or an unsaved copy takes its fee from the profile.
    if (FWasNew) {
        fee.TakeFrom(billing.profile.GetEditText());
        if (billing.HasWebTimecard())
            for (TQORPanel* field : webTimecard()) field->Clear();
    }
    showProfile();
}

void TfrmOrderMaster::showProfile() {
    receivables.Show(billing.profile.GetEditText());
    billing.profile.SetEn(!owner.id.GetEditText().isEmpty());
    for (TQORPanel* field : webTimecard()) field->SetEn(billing.HasWebTimecard());
}

void TfrmOrderMaster::AfterLoad() {
    showProfile();
    showCaption();
    showCounts();
    showSchedule();
    // Both pages depend on a stored order, so duplicate closes them again for its unsaved copy.
    for (QWidget* page : {&tsAssignments, &tsApplied}) enablePage(*page, !FWasNew);
}

void TfrmOrderMaster::FormShow() {
    if (!owner.id.GetEditText().isEmpty()) caller.key.FocusEdit(); // whose order it is, is settled
    if (FWasNew && people.Any()) bSaveClick();
}

void TfrmOrderMaster::showCaption() {
    QString title = FCaptionHeader;
    if (!FWasNew) title += ' ' + PrimaryID();
    if (!owner.Terms().customerName.isEmpty()) title += " - " + owner.Terms().customerName;
    setWindowTitle(title);
    lblService.setText(owner.Terms().warning);
    lblService.setVisible(!lblService.text().isEmpty());
}

void TfrmOrderMaster::showCounts() {
    // Reads the fields and not the database, so a quantity that is typed but not yet saved counts.
    lblShort.Load(ShortLabel(QORStrToInt(pdeQuantity.GetEditText()), QORStrToInt(pdlblActive.GetEditText()),
                             QORStrToInt(pdlblInProcessing.GetEditText()), db1.Config(Key::IncludeSoftBookIntoCounts)));
}

// --- People and days

void TfrmOrderMaster::showSchedule() {
    // A valid start means that the order is scheduled by single days; the total hours then come
    // from them and the quantity can't be typed. Whether it had days before is read from the
    // read-only state of the total, so this must happen before UseDays switches the fields.
    const OrderSchedule schedule = FWasNew ? OrderSchedule{} : ScheduleOf(PrimaryID());
    const bool hadDays = time.total.IsReadOnly(), hasDays = schedule.start.isValid();
    days.Show(schedule);
    time.UseDays(hasDays);
    pdeQuantity.SetIsReadOnly(hasDays); // the days say it
    if (hasDays)
        time.total.Load(QString::number(schedule.hours));
    else if (hadDays && !FWasNew)
        time.total.Load(time.total.A_QORStored.value_or(QString()));
    btnCalendar.setText(hasDays ? "Calendar" : "Use Advanced Scheduling");
    btnCalendar.setEnabled(!FWasNew && MayChange() && !isClosed());
}

void TfrmOrderMaster::openCalendar() {
    const auto hasDays = [this] { return ScheduleOf(PrimaryID()).start.isValid(); };
    const auto weekly = [this] {
        return db1.Query("SELECT Start_DateTime, End_Estimate_Date, Quantity_Needed FROM OrderMaster WHERE " + whereRecord());
    };
    const bool hadDays = hasDays();
    // Taken before the calendar opens, as it serves both to detect a change and to write the old
    // values back.
    const ResultSet before = weekly();
    // Without days the calendar opens on the later of the order's start and calendarDay: a start
    // on the 10th beats a calendarDay on the 3rd, but a start on the 1st doesn't.
    Request(ScheduleDays{.order = PrimaryID(), .from = hadDays ? calendarDay : std::max(time.start.date(), calendarDay)});
    if (!hadDays && hasDays()) {
        OfferDaysToPeople(PrimaryID());
    } else if (!hadDays && weekly().joinedRows("|") != before.joinedRows("|")) { // the days were only tried out
        // The three values go in with one arg call, so a percent sign within one isn't taken for a
        // place marker. The condition is appended afterwards for the same reason.
        db1.Execute(
            QString("UPDATE OrderMaster SET Start_DateTime = %1, End_Estimate_Date = %2, Quantity_Needed = %3 WHERE ")
                .arg(NULLorQuotedStr(before.value(0, 0)), NULLorQuotedStr(before.value(0, 1)), NULLorQuotedStr(before.value(0, 2))) +
            whereRecord());
        recordChanges.Tell("ORDER_SCHEDULE", PrimaryID());
    }
    showSchedule();
}

void TfrmOrderMaster::assignmentsChanged() {
    // The order of the columns counts: the loop below reads kept[0], the status, from column 2 and
    // so on up to kept[3], the end, from column 5.
    const ResultSet now = db1.Query("SELECT Quantity_Active_Count, Assignment_Active_SoftBooked_Count, Status, Quantity_Needed, "
                                    "Start_DateTime, End_Estimate_Date FROM OrderMaster WHERE " +
                                    whereRecord());
    pdlblActive.Load(now.value(0, 0));
    pdlblInProcessing.Load(now.value(0, 1));
    // Must precede the loop, which asks whether a field is hidden or read-only, and for the
    // quantity that is decided here.
    showSchedule();
    TQORPanel* const kept[] = {&pdcbStatus, &pdeQuantity, &time.start, &time.end}; // follow from people and days
    for (int i = 0; i < int(std::size(kept)); ++i) {
        const QString value = now.value(0, 2 + i);
        if (kept[i]->CheckChange() && !kept[i]->isHidden() && !kept[i]->IsReadOnly())
            TheirChange(*kept[i], value); // what is typed here stays, unless the days say it now
        else
            kept[i]->LoadStored(value);
    }
    showCounts();
    assignments.Refresh();
}

// --- The work site

void TfrmOrderMaster::lookUpSupplement() {
    if (const auto picked = LookUpWorksiteSupplement(owner.Terms().customer)) pdeSupplement.SetEditText(picked->id);
}

QString TfrmOrderMaster::supplementIsForeign() const {
    const QString id = pdeSupplement.GetEditText();
    // An empty answer accepts the field. An unchanged supplement isn't looked up again, so an old
    // one doesn't hold up other changes; a changed one must belong to the customer of this order.
    if (id.isEmpty() || !pdeSupplement.CheckChange() ||
        db1.DoesTableRowExist("WorksiteSupplement",
                              QString("Supplement_ID = %1 AND Customer_ID = %2").arg(QuotedStr(id), QuotedStr(owner.Terms().customer))))
        return {};
    return "This worksite supplement does not exist for this customer.\rPlease use the lookup button for a valid "
           "supplement.";
}

// --- Saving, copying

bool TfrmOrderMaster::BeforeSave() {
    static const QStringList agreed{"RateRGPay", "RateOTPay", "RateDTPay", "RateRGBill", "RateOTBill", "RateDTBill", "End_Estimate_Date"};
    QList<Followers::Change> changes;
    for (const TQORPanel* field : fields()) // single days say themselves how long an assignment lasts
        if (!FWasNew && agreed.contains(field->A_QORTColumn) && field->GetDataValueChanged() && !(field == &time.end && field->isHidden()))
            changes.append({field->A_QORTColumn, field->GetSQLText()});
    // Built anew for each save, so nothing is left from the one before. If RateRGPay of a stored
    // order went from 15 to 16, it gets one change; a new position title alone gives none, as its
    // column isn't in agreed.
    followers_.emplace(PrimaryID(), changes);
    return true;
}

void TfrmOrderMaster::AfterSave(bool added) {
    if (added) openPage("Main");
    if (isKnownToTempBuddy()) UpdateTimeSheetService(TQORContext::Order, PrimaryID());
    NewOrd(PrimaryID(), "T-" + owner.Terms().customerName + " / " + owner.Terms().name);
    if (!added) followers_->Offer();
    // Depends only on the date being filled in, so this also runs for an end in the future.
    if (pdmeEndDate.HasValue()) OfferToEndAssignments(PrimaryID());
}

bool TfrmOrderMaster::DeleteRecord() { return DeleteWithAll("DELETE_ORDER", PrimaryID()); }

static void openForThem(const OrderForThem& wanted) {
    // A negative answer from NewWindow opens nothing. The empty order ID makes the form begin a
    // new order for the given division and people.
    if (g_wq.NewWindow() >= 0) (new TfrmOrderMaster({}, wanted.division, wanted.people))->Open();
}

TfrmOrderMaster* TfrmOrderMaster::Show(const QString& orderID) { return ShowScreen<TfrmOrderMaster>(orderID, orderID, QString()); }

static void openOrder(const Opening& opening) {
    Opening asked = opening;
    // With context OM and owner 1234, the record becomes 1234 and the owner empty. Without the
    // move, the number of the order would be passed on as a division.
    if (opening.context == "OM") asked.record = std::exchange(asked.owner, {}); // else the owner is the division of a new order
    if (!CheckBranchSecurity("OM", asked.record)) return;
    // Asked before ShowRecord, since afterwards the form would be found in either case.
    const bool opens = !FindRecord<TfrmOrderMaster>(asked);
    auto* order = ShowRecord<TfrmOrderMaster>(asked, asked.record, asked.owner);
    if (!order) return;
    // The detail has two uses: one that reads as a date sets the day on which the calendar opens,
    // and other text names the page to show.
    if (const QDate day = QORStrToDate(opening.detail); day.isValid())
        order->calendarDay = day;
    else if (!opening.detail.isEmpty())
        order->openPage(opening.detail);
    if (opening.detail == "Control") order->fieldNamed(u"pdmeEndDate")->FocusEdit(); // it is about to end
    if (opens) afterwards(order, [order] { order->Alert(); });
}

void RegisterOrderMaster() {
    RegisterOpener("OM01", openOrder);
    RegisterRequest<OrderForThem>(openForThem);
}
