/*
 * Fills the career order form for its different beginnings. LoadNew() sets defaults and then
 * either hands over to convert(), which loads the temp order's row and corrects it, or takes the
 * terms of the division and, for chosen people, proposes the remaining required values. Copies go
 * another way: duplicate() turns the order on screen into a new one, BecomeCopy() adds the details
 * of a job, and StoreCopy() saves it. In each path later steps overwrite earlier ones, so their
 * order matters.
 */
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "orders/career/career_master.h"
#include "screens/session/user.h"

#include <QGroupBox>

// How a new career order begins: empty, for people who were chosen already, out of temporary work, or as a copy.

void TfrmOrderCareerMaster::LoadNew() {
    // Comes first because a conversion loads the temp order's values over these defaults.
    kept.Begin();
    pdmeStart.SetDate(QDate::currentDate());
    pdmemoRequired.Load({});
    for (TQORCombo* user : {&pdcbUserTaken, &pdcbUserOwner, &pdcbComUser}) User.SelectUser(*user);
    User.SelectBranch(pdcbBranch);
    pddtTaken.Load(DateTimeText(QDateTime::currentDateTime()));
    // A conversion skips the division's terms below, since convert() begins the owner from the
    // temp order itself.
    if (conversion.Any()) return convert();
    owner.Begin(divisionID_);
    takeFromDivision();
    if (people.Any()) proposeRest();
}

void TfrmOrderCareerMaster::takeFromDivision() {
    const DivisionTerms& terms = owner.Terms();
    // An industry already chosen is kept, whereas the commission plan and billing profile are
    // replaced by the division's.
    if (codes.industry.GetEditText().isEmpty()) codes.industry.SetEditText(terms.industry);
    pdcbCommissionPlan.SetEditText(terms.commissionPlan);
    billing.TakeProfile(terms.billingProfile);
    billing.profile.SetEn(!owner.id.GetEditText().isEmpty());
    fee.ShowSchedule();
}

void TfrmOrderCareerMaster::takeFromCaller() {
    // Without this check, an unchanged caller would cause another query and overwrite a fax number
    // or e-mail address edited on the screen.
    if (caller.key.GetEditText() == caller_) return;
    caller_ = caller.key.GetEditText();
    const ResultSet contact = db1.Query("SELECT Facsimile, InternetSMTPEmail FROM ContactMaster WHERE CONTACT_ID = " + QuotedStr(caller_));
    pdeFacsimile.SetEditText(contact.value(0, 0));
    pdleEmail.SetEditText(contact.value(0, 1));
}

// Nothing required stays open: the order is stored as soon as it is shown.
void TfrmOrderCareerMaster::proposeRest() {
    // Depends on the branch, which LoadNew() selects before it gets here.
    billing.TakeCode(db1.ExecuteCommand("SELECT MIN(Billing_Code) FROM JobBillRate WHERE IsCareer = 1 AND Branch_ID = " +
                                        QuotedStr(pdcbBranch.GetCDCode())));
    pdePositionTitle.SetEditText((*people).title.left(50));
    pdmeOpenedSince.SetDate(QDate::currentDate());
    // Only choices without a code take the first item; those set earlier stay.
    for (TQORCombo* choice : {&pdcbOrderReason, &pdcbSalesType, &pdcbService, &pdcbSource, &pdcbStatus})
        if (choice->GetCDCode().isEmpty()) choice->SetItemIndex(0);
}

// Offices that don't ask for it have one for all career orders.
void TfrmOrderCareerMaster::chooseServiceArea() {
    if (db1.Config(Key::ShowServiceAreaFields)) return;
    const QString usual = db1.Config(Key::DefaultCareerPlacement);
    pdcbService.SetEditText(usual.isEmpty() ? GetDefaultOrMin("IO_ServiceArea") : usual);
    pdcbService.hide();
}

// --- Out of temporary work

static QString money(const ResultSet& row, QStringView column) {
    // A value that can't be read as an amount is shown as zero.
    return FixedText(PlainCurrency(row.value(0, column)).value_or(Currency{}), false);
}

// The career order has no fields for what the temporary work was done for.
static QString formerTerms(const ResultSet& work, const QString& origin) {
    return QString("Career Fee: %1   Temp To Hire Fee: %2   Bill Rate: %3   Pay Rate: %4   %5")
        .arg(money(work, u"Career_Fee"), money(work, u"Hire_Fee"), money(work, u"RateRGBill"), money(work, u"RateRGPay"), origin);
}

void TfrmOrderCareerMaster::convert() {
    const QString& temporary = (*conversion).order;
    // Loads the whole temp order into the form, so the corrections have to follow it: type and
    // quantity for one person, a new status, and no placement, pending approval or temporary
    // billing code.
    GetFields("SELECT * FROM OrderMaster WHERE ORDER_ID = " + QuotedStr(temporary));
    kept.ForOnePerson();
    owner.Begin(owner.id.GetEditText());
    const ResultSet work = db1.Query("SELECT RateRGBill, RateRGPay, TempToHire_Billing AS Hire_Fee, Career_Fee "
                                     "FROM OrderMaster WHERE ORDER_ID = " +
                                     QuotedStr(temporary));
    pdmemoSpecial.SetEditText(formerTerms(work, "Order ID: " + temporary));
    kinds.BecomesCareer("Converted from Temp Order - " + temporary);
    // Without a title, the first 50 characters of the description serve as one.
    if (pdePositionTitle.GetEditText().isEmpty()) pdePositionTitle.SetEditText(pdmemoDescription.GetEditText().left(50));
    pdmeOpenedSince.SetDate(pddtTaken.date());
    pdcbStatus.SetEditText("1");
    billing.ForgetTemporaryCode();
    approval.approvalPending.Clear();
    web.Withdraw();
    posting.service.Forget();
    placement.Clear();
    // Last, because it replaces the status and special memo set above and fills the placement just
    // cleared.
    if (conversion.OfAssignment()) convertAssignment();
}

void TfrmOrderCareerMaster::convertAssignment() {
    const WorkToConvert& from = *conversion;
    // The assignment's own fees count from 1 upwards; below that, or when null, the order's are
    // taken. An assignment fee of 0 with 5000 on the order gives 5000, while 3000 on the
    // assignment stays 3000.
    const ResultSet work =
        db1.Query("SELECT OA.RateRGPay, OA.RateRGBill, OA.InvoiceField01Data, OA.InvoiceField02Data, OA.InvoiceField03Data, "
                  "CASE WHEN OA.Career_Fee >= 1 THEN OA.Career_Fee ELSE OM.Career_Fee END AS Career_Fee, "
                  "CASE WHEN OA.TempToHire_Billing >= 1 THEN OA.TempToHire_Billing ELSE OM.TempToHire_Billing END AS Hire_Fee "
                  "FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND OA.Assignment_ID = " +
                  QuotedStr(from.assignment));
    const ConvertedWork::Employee who = conversion.Who();
    pdcbStatus.SetEditText("2");
    placement.employee.Load(who.id);
    pdmeStart.SetDate(who.start);
    placement.start.SetDate(who.start);
    placement.salary.SetValue(from.salary.toDouble());
    placement.fee.SetValue(from.fee.toDouble());
    // A salary of 60000 and a fee of 12000 give 20 percent. The check keeps a zero salary from
    // being divided by.
    if (from.salary > Currency{}) fee.percent.SetValue(from.fee.toDouble() / from.salary.toDouble() * 100);
    kinds.BecomesCareer("Converted from Assignment - " + from.assignment);
    pdmemoSpecial.SetEditText(formerTerms(work, "Assignment ID: " + from.assignment));
    // Columns 2 to 4 are the three invoice fields, so changing the order of the SELECT list
    // changes what arrives here.
    billing.SetInvoiceFields({work.value(0, 2), work.value(0, 3), work.value(0, 4)});
}

// --- As a copy

void TfrmOrderCareerMaster::duplicate(bool quietly) {
    // Must be read before the ID is cleared two lines below, or the link to the original would be
    // lost.
    original_ = PrimaryID();
    FWasNew = true;
    SetIDVariablesAndLockRow({}, {});
    pdcbStatus.SetEditText("1");
    User.SelectUser(pdcbUserTaken);
    pddtTaken.SetEditText(DateTimeText(QDateTime::currentDateTime()));
    pdcbOrderReason.ClearItemIndex();
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdmeStart, &pdmeOpenedSince, &pdmemoSpecial}) field->Clear();
    for (ContactBox* contact : {&caller, &supervisor}) contact->ForgetHidden();
    placement.Clear();
    invoice.Clear();
    posting.Forget();
    web.Forget();
    if (db1.Config(Key::DefaultRatesToZero)) kept.ClearRates();
    // Unless the configuration keeps it, the copied billing profile is replaced by an empty one.
    if (!db1.Config(Key::DuplicateBillingProfile)) billing.TakeProfile({});
    SetButtons(false);
    enablePage(tsApplied, false);
    BeginWithChanges();
    if (!quietly) inform("Order has been duplicated");
}

bool TfrmOrderCareerMaster::BecomeCopy(const LibraryJob& job) {
    // Refusing leaves the original on screen untouched. If changes are still there after consent,
    // Load() restores the stored values so that they don't slip into the copy.
    if (!FormCloseQuery()) return false; // what was typed is the original's
    if (AnyChanges()) Load();            // given up
    duplicate(true);
    pdmemoDescription.SetEditText(job.description);
    pdmeOpenedSince.SetDate(QDate::currentDate());
    pdmeStart.SetEditText(job.start);
    pdmeStart.leave(); // it counts as open for some years from then on
    // Set after duplicate(), which clears the order reason.
    pdcbOrderReason.SetEditText(job.reason);
    pdckJobLibrary.SetChecked(false);
    if (!owner.Terms().serviceUser.isEmpty()) pdcbUserOwner.SetEditText(owner.Terms().serviceUser);
    TakeCustomer(job, owner, caller, {&supervisor});
    BeginWithChanges();
    return true;
}

bool TfrmOrderCareerMaster::StoreCopy() {
    // A failed save returns before AfterSave(), leaving the copy on screen.
    if (!Save()) return false;
    AfterSave(true);
    ShowAgain();
    return true;
}
