/*
 * Fills the order form for an order that isn't stored yet. LoadNew sets the general defaults, then
 * those of the division, and for people chosen beforehand the remaining required fields. duplicate
 * turns the order on display into an unsaved one by clearing its keys and resetting what belongs
 * to the original alone. BecomeCopy builds on it to apply the details of a library job, and
 * StoreCopy then saves the result.
 */
#include "controls/session.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "orders/temporary/order_master.h"
#include "screens/session/user.h"

#include <QGroupBox>

// How a new order begins: empty, for people who were chosen already, or as a copy.

void TfrmOrderMaster::LoadNew() {
    owner.Begin(divisionID_);
    pdeOrderType.Load("T");
    pdeTempBuddyId.Load("0");
    pdeQuantity.Load("1");
    time.weekly.Load("40");
    time.start.SetEditText(fieldSession().defaultTime);
    pddtTaken.Load(DateTimeText(QDateTime::currentDateTime()));
    for (TQORCombo* user : {&pdcbUserTaken, &pdcbUserOwner, &pdcbComUser}) User.SelectUser(*user);
    User.SelectBranch(pdcbBranch);
    pdcbConfidence.ClearItemIndex(); // the usual one is that of people's skills
    takeFromDivision();
    // Comes last, because proposeRest looks up the billing code by the branch selected above.
    if (people.Any()) proposeRest();
}

void TfrmOrderMaster::takeFromDivision() {
    const DivisionTerms& terms = owner.Terms();
    // If the division names no service user, the owner chosen before stays, in LoadNew the one
    // from SelectUser.
    if (!terms.serviceUser.isEmpty()) pdcbUserOwner.SetEditText(terms.serviceUser);
    codes.industry.SetEditText(terms.industry);
    CommissionPlan.SetEditText(terms.commissionPlan);
    // A stored order keeps its taxes when its division changes; a new one or an unsaved copy takes
    // those of the division.
    if (FWasNew) {
        pdcbUCState.SetEditText(terms.stateTax);
        pdcbLocalTax.SetEditText(terms.localTax);
    }
    billing.TakeProfile(terms.billingProfile);
}

// Nothing required stays open: the order is stored as soon as it is shown.
void TfrmOrderMaster::proposeRest() {
    const QDateTime now = QDateTime::currentDateTime();
    time.start.SetEditText(DateTimeText(now));
    // Only the time of day changes here: a default of 08:00 turns today 14:25 into today 08:00.
    if (!fieldSession().defaultTime.isEmpty()) time.start.SetTime(timeFromTyped(fieldSession().defaultTime));
    time.end.SetDate(now.date());
    time.comment.SetEditText((*people).search.isEmpty() ? "Standard Order from ZentraMATCH" : "Standard Order from ZentraSEARCH");
    pdmemoJobDescription.SetEditText((*people).title);
    billing.TakeCode(
        db1.ExecuteCommand("SELECT MIN(Billing_Code) FROM JobBillRate WHERE Branch_ID = " + QuotedStr(pdcbBranch.GetCDCode())));
    // A choice that is still open gets the first entry of its list; one already made stays.
    for (TQORCombo* choice : {&pdcbOrderReason, &pdcbSalesType, &pdcbServiceArea})
        if (choice->GetCDCode().isEmpty()) choice->SetItemIndex(0);
    if (pdcbPerformance.GetCDCode().isEmpty()) pdcbPerformance.SetEditText("N");
    if (pdcbStatus.GetCDCode().isEmpty()) pdcbStatus.SetEditText("1");
}

// Makes an unsaved copy of the order that is shown.
void TfrmOrderMaster::duplicate(bool quietly) {
    // The key and the title are those of the original, so both are read before the form is given
    // empty keys below.
    copies.From(PrimaryID());
    const QString before = windowTitle();
    FWasNew = true;
    SetIDVariablesAndLockRow({}, {});
    pdeTempBuddyId.SetEditText("0");
    pdcbStatus.SetEditText("1");
    User.SelectUser(pdcbUserTaken);
    pddtTaken.SetEditText(DateTimeText(QDateTime::currentDateTime()));
    time.start.SetEditText(fieldSession().defaultTime);
    time.Restart();
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdmeEndDate, &pdcbEndReason, &pdmemoEndComment}) field->Clear();
    pdckEngageLetter.SetChecked(false);
    for (ContactBox* contact : {&caller, &report, &supervisor}) contact->ForgetHidden();
    pdeQuantity.SetEditText("1");
    for (TQORLabel* count : {&pdlblActive, &pdlblInProcessing}) count->Load("0");
    // The same setting clears the rates of the copied pay codes, but only in OrderCopies::Store,
    // once their rows exist.
    if (db1.Config(Key::DefaultRatesToZero)) rates.Set({});
    if (!db1.Config(Key::DuplicateBillingProfile)) billing.TakeProfile({});
    SetButtons(false);
    showCounts();
    showSchedule();
    posting.Forget();
    web.Forget();
    for (QWidget* page : {&tsAssignments, &tsApplied}) enablePage(*page, false);
    setWindowTitle("--- Copied from " + before + " ---");
    BeginWithChanges();
    time.start.FocusEdit();
    if (!quietly) inform("Order has been duplicated");
}

bool TfrmOrderMaster::BecomeCopy(const LibraryJob& job) {
    if (!FormCloseQuery()) return false; // what was typed is the original's
    if (AnyChanges()) Load();            // given up
    duplicate(true);
    // Set after duplicate, which resets the quantity and start time and would overwrite the values
    // of the job.
    pdeQuantity.SetEditText(job.quantity);
    pdmemoJobDescription.SetEditText(job.description);
    time.start.SetEditText(job.start);
    time.end.SetDate(job.end);
    time.comment.SetEditText(job.schedule);
    time.weekly.SetEditText(job.weeklyHours);
    for (const auto& [name, rate] : {std::pair{u"pdnumPayRate", job.payRate}, {u"pdnumBillRate", job.billRate}}) {
        fieldNamed(name)->SetEditText(rate);
        fieldNamed(name)->leave(); // the other rates follow
    }
    pdckJobLibrary.SetChecked(false);
    if (!owner.Terms().serviceUser.isEmpty()) pdcbUserOwner.SetEditText(owner.Terms().serviceUser);
    TakeCustomer(job, owner, caller, {&report, &supervisor});
    time.Recalculate(false);
    showCounts();
    BeginWithChanges();
    return true;
}

bool TfrmOrderMaster::StoreCopy() {
    if (!Save()) return false;
    // True, since the copy is a new record: AfterSave then opens the main page and skips the offer
    // of followers_.
    AfterSave(true);
    ShowAgain();
    return true;
}
