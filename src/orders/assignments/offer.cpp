/*
 * Asks one candidate whether he takes an assignment in an order, and keeps what he says. The
 * request handler at the end checks that order and employee still exist, shows the window modally,
 * then cleans up and, once an answer was saved, follows up. The chosen response decides which
 * groups show and how saving goes: an acceptance runs through the record form's save and makes an
 * assignment, while the others store just the answer. Days can't be chosen without an assignment,
 * so the calendar may save one early, marked as offered; a saved acceptance turns it into a real
 * one, and otherwise it is deleted at the end. What was answered last lives outside the window, so
 * that the next offer of the same order can begin with it.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/read_together.h"
#include "database/record_facts.h"
#include "orders/assignments/agreed_terms.h"
#include "orders/assignments/vendor_rates.h"
#include "orders/assignments/working_days.h"
#include "orders/screens.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"
#include "screens/records/record_summary.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "terms/billing_codes.h"
#include "terms/hours.h"
#include "terms/other_pay_codes.h"
#include "terms/pay_bill_rates.h"
#include "terms/requests.h"
#include "terms/scheduled_days.h"
#include "terms/scheduled_time.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// The values index responses, buttons and before.answers, and answerStatement() sends the value
// plus 1 to the database: Accepts goes out as 1, Other as 4. Another order here would change what
// is stored, and a new response belongs before ResponseCount.
enum Response { Accepts, Considers, Declines, Other, ResponseCount };
// In the order of Response. The first two have no reason label and no code table, as choose()
// shows no reason for them.
constexpr struct {
    const char *button, *reason, *reasons; // the code table of the reasons
} responses[ResponseCount] = {{"&Accepted", "", ""},
                              {"&Considering", "", ""},
                              {"&Declined", "Decline Reason", "IO_AssignDecline"},
                              {"&Other", "Other Reason", "IO_AssignOther"}};

// While the same is offered to many, one after the other, each offer begins with what was answered before.
struct {
    // The order tells whether the rest still applies: an offer for another order, or one that
    // isn't one of many, starts with an empty memory.
    QString order, assignment; // the last one that was accepted
    Response response = Other;
    struct {
        QString when, reason, comment;
    } answers[ResponseCount];
} before;

// A candidate's answer to the offer of an assignment. An accepted one becomes the assignment, a new record of this
// screen; of the others only the answer is kept.
class TfrmZMAssignOffer : public TBaseForm {
public:
    // Findings that the caller has made already are used as they are, which spares a second look.
    // The key takes the last six characters of the host's ID, so that pay codes typed on two
    // machines for the same order stay apart: a host ending in 00C4D2 gives A-00C4D2.
    explicit TfrmZMAssignOffer(const OfferAssignment& offer)
        : TBaseForm("ZM06", {"OrderAssignment", "Assignment_ID"}), offer_(offer),
          findings_(offer.findings ? *offer.findings : LookAtAssignment(offer.order, offer.employee)),
          unsavedKey_("A-" + db1.GetHostID().right(6)) {
        FLockTableName = "OrderAssignment";
        FScreenContext = "EM";
        // Has to come before takesOver(), which reads the assignment remembered here. Only the
        // order is set, so the response falls back to Other and the answers are empty.
        if (!offer.isOneOfMany || before.order != offer.order) before = {.order = offer.order};
        if (takesOver() && !db1.DoesTableRowExist(table(), "Assignment_ID = " + QuotedStr(before.assignment)))
            before.assignment.clear(); // it has been taken back meanwhile
        // Any news about pay codes sets this, also about those of another assignment. It costs no
        // more than a DELETE in CleanUp() that finds nothing.
        recordChanges.Listen(this, "OrderAssignmentPayCodes", [this] { hasPayCodes_ = true; });
    }

    // Called after the window has closed, whether or not anything was saved, and before
    // FollowUp().
    void CleanUp();  // of what only a saved offer needs
    void FollowUp(); // after a saved one

private:
    RecordSummary& memoEmployee = widget("memoEmployee", new RecordSummary(RecordSummary::EmployeeAddress));
    QLabel& lblNoAssign = widget("lblNoAssign", new QLabel);
    RecordSummary& memoOrder = widget("memoOrder", new RecordSummary(RecordSummary::OrderZentraMatch));
    QLabel& lblBillingOffer = widget("lblBillingOffer", new QLabel);

    QGroupBox& resultGroup = group("Offer Result");
    std::array<TQORRadioButton*, ResponseCount> buttons = {&button("rbAccepted", Accepts), &button("rbConsidering", Considers),
                                                           &button("rbDeclined", Declines), &button("rbOther", Other)};
    // A button that loses its check reports a change as well, so only the one that is checked now
    // may choose. choose() sets the buttons without events and therefore doesn't come back here.
    TQORRadioButton& button(const char* name, Response response) {
        const auto made = field<TQORRadioButton>(name, responses[response].button).notSaved();
        return (response == Accepts ? made.wide() : made.beside()).onChange([this, response] {
            if (buttons[response]->GetChecked()) choose(response);
        });
    }
    TQORxEdit& pdeOrderID = field<TQORxEdit>("pdeOrderID", "Order ID", "Order_ID").readOnly().wide().jump([this] {
        OpenScreen({.screen = "OM01", .record = offer_.order});
    });
    TQORxEdit& pdeEmployeeID = field<TQORxEdit>("pdeEmployeeID", "Employee ID", "Employee_ID").readOnly().wide().jump([this] {
        OpenScreen({.screen = "EM01", .record = offer_.employee});
    });
    TQORCheckbox& chkHistory = field<TQORCheckbox>("chkHistory", "&History/Email").notSaved().wide();
    TQORCheckbox& chkCalendar = field<TQORCheckbox>("chkCalendar", "Calenda&r").notSaved().beside();

    // An answer that is none yet, or no.
    QGroupBox& answerGroup = group("Answer");
    // Like the reason and the comment below, a change after saving makes the answer unsaved again,
    // so the next Save writes it once more.
    TQORDateTime& pddtAnswer = field<TQORDateTime>("pddtAnswer", "Date / Time").required().left().onChange([this] { saved_ = false; });
    TQORCombo& pdcbReason = field<TQORCombo>("pdcbReason", "Reason").notSaved().right().onChange([this] { saved_ = false; });
    TQORxMemo& pdmemoComment =
        field<TQORxMemo>("pdmemoComment", "Comment").notSaved().length(4096).lines(5).wide().onChange([this] { saved_ = false; });

    // An accepted offer.
    PayBillRates rates{*this, {"pdnumPay", "pdnumBill", "pdnumOTPay", "pdnumOTBill", "RateDTPay", "RateDTBill"}, [this] { return terms_; }};
    // The keys are asked for through a function, because the vendor can change while the window is
    // open. The vendor's own list below does the same.
    OtherPayCodes otherRates{*this, [this] { return payCodes(); }};
    QGroupBox& scheduleGroup = group("Schedule");
    ScheduledTime time{*this, {.end = "pdmeEndDate", .endComment = "pdeEndComment"}};
    TQORCheckbox& pdcbIsSoftAssignment = field<TQORCheckbox>("pdcbIsSoftAssignment", "Soft Booked", "IsBookedSoft");
    ScheduledDays orderDays{*this, ScheduledDays::InShort};
    WorkingDays days{*this, [this] { return calendar(); }, &orderDays.group};
    TaxesAndCommission taxes{*this};
    FeesAndInvoice fees{*this};
    VendorRates vendor{*this, {"pdnumV_Charge", "pdnumVOT_Charge"}};
    OtherPayCodes vendorRates{*this, [this] { return payCodes(); }, OtherPayCodes::OfVendor};

    // Columns that the order decides.
    TQORxEdit& division = field<TQORxEdit>("division", "", "Division_ID").hidden();
    TQORxEdit& customer = field<TQORxEdit>("customer", "", "Customer_ID").hidden();
    TQORxEdit& careFee = field<TQORxEdit>("careFee", "", "ACAFee_Amount").hidden();
    TQORxEdit& careFeeKind = field<TQORxEdit>("careFeeKind", "", "ACAFee_IsPercentOrAmount").hidden();
    TQORxEdit& AssignmentNumber = field<TQORxEdit>("AssignmentNumber", "", "AssignmentNumber").hidden();
    TQORxEdit& isOffered = field<TQORxEdit>("isOffered", "", "IsOffered").numeric().hidden(); // until his answer is saved

    TQORxEdit& places = field<TQORxEdit>("places", "", "Places").table("OrderMaster").notSaved().hidden(); // that the order had left

    const OfferAssignment offer_;
    AssignmentFindings findings_;
    const QString unsavedKey_; // of the pay codes, until there is an assignment. The login removes what an older client left there
    bool hasPayCodes_ = false; // perhaps
    // Filled in LoadNew(). The rates above reach it through a function, so they see the terms of
    // the order and not this empty start.
    RateTerms terms_;
    std::optional<UsualQuestions> aboutTerms_; // until all is shown
    OrderSchedule schedule_;
    Response response_ = Other;
    // Initialized from offer_ and findings_, so it has to stay declared below both. SaveRecord()
    // compares it with a fresh count and raises it once the user has been told of more.
    int knownAssignments_ = offer_.openAssignments.value_or(findings_.OpenAssignments()); // to the user
    QString tooMany_;                                                                     // people of the order, once he is one of them
    QString news_;                                                                        // of a colleague, that keep it from being saved
    // The first says that there is an assignment made for the calendar, or that one is just being
    // saved for it; the second, that the answer as it stands has been stored. Together they decide
    // in CleanUp() whether that assignment stays.
    bool createdForCalendar_ = false, saved_ = false;

    OtherPayCodes::Keys payCodes() const { return {offer_.order, unsavedKey_, vendor.HasVendor()}; }
    // True from the second acceptance in a row of offers on: the last accepted assignment then
    // serves as the pattern in place of the order. Answers of another kind in between don't end
    // this.
    bool takesOver() const { return offer_.isOneOfMany && !before.assignment.isEmpty(); }

    void FormCreate() override;
    void SetIDVariablesAndLockRow(const QString& assignment, const QString&) override { // he isn't deleted or merged while he is asked
        TBaseForm::SetIDVariablesAndLockRow(assignment, offer_.employee);
    }
    void MakeMenu() override;
    void SecurityChanged() override;
    void showEvent(QShowEvent* event) override;
    QStringList AskedAbout() const override { return {offer_.order, offer_.employee}; }
    void LoadNew() override;
    void AfterLoad() override;
    void bRefreshClick() override;
    void changeEvent(QEvent* event) override;
    void showSchedule();
    void followSchedule();
    void showPeople();
    QString refusal(bool hasStateTax) const;
    void showGate(bool hasStateTax);

    void choose(Response response);
    ScheduleDays calendar();

    bool BeforeSave() override;
    bool saveAssignment();
    QString NewKey() override;
    bool SaveRecord() override;
    QString answerStatement() const;
    bool keepAnswer();
    // For an acceptance the fields of the record count too, as they don't reset saved_ themselves.
    // The other answers have just three fields, and these do.
    bool isSaved() const { return saved_ && (response_ != Accepts || !AnyChangesInsertModeOnly()); }
    void bSaveClick() override;
    bool AnythingToLose() override { // also an answer that nobody typed, but for the one that it begins with
        return !isSaved() && (createdForCalendar_ || (ChangesMade() && (response_ != Other || AnythingTyped())));
    }
    void remember();
    void browse();
};

void TfrmZMAssignOffer::FormCreate() {
    setHouseMark(&lblNoAssign, "warning", true);
    setHouseMark(&lblBillingOffer, "quiet", true);
    if (!db1.Config(Key::IncludeSoftBookIntoCounts)) pdcbIsSoftAssignment.SetLabel("In Processing");
    // Whether there is a vendor is part of the keys from payCodes(), so both lists have to be read
    // again when that changes.
    vendor.OnVendor = [this] {
        otherRates.Refresh();
        vendorRates.Refresh();
    };
    // The days that were chosen decide the period and its hours: from the first shift to the last,
    // with the hours that are stored for this assignment.
    days.OnPlanned = [this] {
        days.Show(PrimaryID(), offer_.employee);
        time.TakeDays(days.firstShift, days.lastShift, HoursOnDays(PrimaryID()));
    };
}

void TfrmZMAssignOffer::MakeMenu() {
    menu().addItem("Close", [this] { bExitClick(); });
    menu().addItem("Save", [this] { bSaveClick(); });
    menu().addItem("Refresh", [this] { bRefreshClick(); });
    menu().addItem("Browser", [this] { browse(); });
}

// After the base class, whose handling of rights would otherwise have the last word on Refresh.
void TfrmZMAssignOffer::SecurityChanged() {
    TBaseForm::SecurityChanged();
    menu().Enable("Refresh", true);
}

// --- What the order proposes

void TfrmZMAssignOffer::LoadNew() {
    // Either way the fields are filled from one row. From the order, the aliases give its columns
    // the names they have on an assignment, such as UCState as EmployeeTaxState, and an actual end
    // goes before an estimated one. Places is what is left: 5 needed and 3 active make 2, which
    // SaveRecord() later compares with the count of that moment.
    if (takesOver())
        GetFields(SelectStatement(table(), "Assignment_ID = " + QuotedStr(before.assignment)));
    else
        GetFields("SELECT Order_ID, Division_ID, Customer_ID, Schedule, Schedule_Weekly_Hours, "
                  "ISNULL(End_Actual_Date, End_Estimate_Date) AS End_Estimate_Date, "
                  "End_Estimate_Comment, RateRGPay, RateRGBill, RateOTPay, RateOTBill, RateDTPay, RateDTBill, "
                  "User_Owner AS OwnerUser, CommissionUser, CommissionPlan, UCState AS EmployeeTaxState, "
                  "LocalTaxCode AS EmployeeTaxLocal, TempToHire_Billing, Career_Fee, InvoiceField01Data, "
                  "InvoiceField02Data, InvoiceField03Data, ACAFee_Amount, ACAFee_IsPercentOrAmount, "
                  "Quantity_Needed - Quantity_Active_Count AS Places" +
                  QString(db1.Config(Key::StartDateFromOrder) ? ", Start_DateTime" : "") +
                  " FROM OrderMaster WHERE Order_ID = " + QuotedStr(offer_.order));
    // Has to follow GetFields(), since an assignment taken over brings the ID of the employee who
    // accepted before.
    pdeEmployeeID.Load(offer_.employee);
    isOffered.Load("0");
    chkHistory.SetChecked(db1.Config(Key::AddEmailToHistory));
    chkCalendar.SetChecked(db1.Config(Key::OfferAddsCalendar));
    fees.Demand(offer_.order);
    terms_ = TermsOfOrder(offer_.order);
    // Only on opening. A refresh comes through here as well, but showEvent(), which ends it, has
    // run by then.
    if (opening_) aboutTerms_.emplace("offer's terms", QStringList{terms_.billingCode, terms_.billingProfile, terms_.branch});
    schedule_ = ScheduleOf(offer_.order);
    // An order with days sets start, end and hours itself, even over those of an assignment taken
    // over. Without days, a taken over assignment keeps its own period, and only what comes from
    // the order is adapted to today.
    if (schedule_.start.isValid()) {
        time.start.Load(DateTimeText(schedule_.start));
        time.end.SetDate(schedule_.last);
        time.total.SetValue(schedule_.hours);
    } else if (!takesOver()) {
        const QDate today = QDate::currentDate();
        // The time of day stays: with an order from March 1, 08:00 to June 30, an offer on April
        // 10 proposes April 10, 08:00. If the end has passed too, the start is left as it is.
        if (time.start.date().isValid() && time.start.date() < today && time.end.GetDate() >= today) // the order runs already
            time.start.Load(DateTimeText(OnTheWall(today, QORStrToDateTime(time.start.GetEditText()).time())));
        time.total.SetValue(time.JustCalcScheduledHours());
    }
}

void TfrmZMAssignOffer::AfterLoad() {
    setWindowTitle("ZentraMATCH - Assignment Offer - " + EmployeeName(offer_.employee));
    showSchedule();
    days.Show(PrimaryID(), offer_.employee);
    days.TakeAgain(); // a refresh leaves him on those that he has
    showPeople();
}

void TfrmZMAssignOffer::showSchedule() {
    time.UseDays(schedule_.start.isValid());
    orderDays.Show(schedule_);
}

// Colleagues may have cleared days since he chose them, or the order has its first ones, or none any more.
void TfrmZMAssignOffer::followSchedule() {
    days.TakeAgain();
    const bool hadDays = schedule_.start.isValid();
    schedule_ = ScheduleOf(offer_.order);
    // Only the step between having days and having none changes the layout and the time fields. An
    // order that had days and got more of them is done here, with schedule_ already fresh.
    if (schedule_.start.isValid() == hadDays) return;
    showSchedule();
    if (hadDays)
        time.Restart(); // until when he works by the week has to be said
    else
        time.total.SetValue(schedule_.hours);
}

void TfrmZMAssignOffer::showPeople() {
    memoEmployee.Show(offer_.employee);
    memoOrder.Show(offer_.order);
    const QString grade = db1.ExecuteCommand("EXECUTE ep_get_employee 'PAYGRADE', " + QuotedStr(offer_.employee));
    // Active states alone count, joined as in CA/NV. No state at all is more than an empty line:
    // showGate() then may refuse the acceptance or allow only a soft booking.
    const QString states = db1.Query("SELECT RTRIM(StateCode) FROM EmployeePRState WHERE InActive = 0 AND "
                                     "Employee_ID = " +
                                     QuotedStr(offer_.employee) + " ORDER BY StateCode")
                               .texts()
                               .join('/');
    QStringList about;
    if (!grade.isEmpty()) about += "Pay Grade : " + grade;
    if (!states.isEmpty()) about += "State Tax : " + states;
    QStringList lines{about.join("    "), GetBillingOfferLabel(terms_.branch, terms_.billingCode, false)};
    lines.removeAll(QString());
    lblBillingOffer.setText(lines.join('\n'));
    showGate(!states.isEmpty());
}

// Who was sent to the employee's master by what is missing there comes back from it.
void TfrmZMAssignOffer::changeEvent(QEvent* event) {
    TBaseForm::changeEvent(event);
    // Windows are activated often, and the look at the database is worth it only while a warning
    // shows. The answer chosen so far stays, as choose() isn't called.
    if (event->type() != QEvent::ActivationChange || !isActiveWindow() || lblNoAssign.text().isEmpty()) return;
    runHandler([this] {
        findings_ = LookAtAssignment(offer_.order, offer_.employee);
        showPeople();
    });
}

// The findings are renewed before Load(), because showPeople() builds the warning from them.
// Afterwards the window goes back to Other, since the acceptance may be barred by now.
void TfrmZMAssignOffer::bRefreshClick() {
    if (!RefreshPrompt()) return;
    findings_ = LookAtAssignment(offer_.order, offer_.employee);
    Load();
    choose(Other);
}

// --- May he be assigned?

QString TfrmZMAssignOffer::refusal(bool hasStateTax) const {
    // The first reason that applies is the one shown, so the order is the priority. Lacking both
    // payroll and state tax has to be tested before either alone: without payroll and without
    // states he gets the joint message, without payroll but with CA the one about payroll.
    const AssignmentFindings& found = findings_;
    const QString he = "Can't assign this employee - ";
    if (found.doNotService) return found.warning;
    if (found.noPayroll && !hasStateTax) return he + "No Payroll or State Tax information available";
    if (found.noStateTax) return he + "No State Tax information available";
    if (found.noPayroll) return he + "No Payroll information available";
    if (found.creditUnchecked)
        return "Can't assign to this order - Still using the system default credit check status on this order's "
               "billing profile";
    if (found.expiredCredentials) return he + "Expired Credentials";
    if (found.missingRequirements) return he + "Missing Requirements";
    if (found.inactive) return he + "Employee is Inactive"; // he may well be asked
    return {};
}

void TfrmZMAssignOffer::showGate(bool hasStateTax) {
    const QString reason = refusal(hasStateTax);
    // Not a refusal: he may still accept, but the assignment is bound to be soft, so the box is
    // checked and locked.
    const bool softOnly = !hasStateTax && db1.Config(Key::StopNoStateTaxHardBookAssignments);
    if (softOnly) pdcbIsSoftAssignment.SetChecked(true);
    pdcbIsSoftAssignment.SetEn(!softOnly);
    // The only place that allows or bars the acceptance. showEvent() reads the state of this
    // button before it proposes Accepts.
    buttons[Accepts]->SetEn(reason.isEmpty());
    QStringList lines{findings_.warning, !reason.isEmpty() ? reason
                                         : softOnly ? "Can't make this assignment to hard booked - No State Tax Information available"
                                                    : ""};
    lines.removeAll(QString());
    // For somebody who must not be served, refusal() returns the warning itself, which would then
    // stand here twice.
    lines.removeDuplicates();
    lblNoAssign.setText(lines.join('\n'));
    lblNoAssign.setVisible(!lblNoAssign.text().isEmpty());
}

// --- The answer

// The window is measured with all that it may show.
void TfrmZMAssignOffer::showEvent(QShowEvent* event) {
    TBaseForm::showEvent(event);
    aboutTerms_.reset();
    // From the quick view the acceptance comes first; one of many begins with the last response;
    // otherwise it is Other. If the acceptance is barred for this employee, Other takes its place,
    // even when the one before him accepted.
    Response first = offer_.fromQuickView ? Accepts : offer_.isOneOfMany ? before.response : Other;
    if (first == Accepts && !buttons[Accepts]->edit()->isEnabled()) first = Other;
    choose(first);
    buttons[first]->FocusEdit();
    // Opened afterwards, so that this window has finished showing before the calendar comes up
    // over it.
    if (offer_.fromQuickView && first == Accepts && schedule_.start.isValid())
        afterwards(this, [this] { days.open.click(); }); // he chose a day there
}

void TfrmZMAssignOffer::choose(Response response) {
    // Runs for a click as well as for the first proposal and a refresh. Switching the response
    // makes the answer unsaved, even if the one before was stored: the new one needs its own Save.
    response_ = response;
    saved_ = false;
    for (int i = 0; i < ResponseCount; ++i) buttons[i]->SetStateWithNoEvent(i == response);
    const bool accepted = response == Accepts, hasDays = schedule_.start.isValid();
    for (QGroupBox* of : {&rates.group, &vendor.group, &scheduleGroup, &taxes.group, &fees.group}) of->setVisible(accepted);
    orderDays.group.setVisible(accepted && hasDays);
    for (TQORCheckbox* after : {&chkHistory, &chkCalendar}) after->setVisible(accepted);
    answerGroup.setVisible(!accepted);
    menu().MenuItemByCaption("Browser")->setVisible(!accepted);
    if (accepted) return;

    const auto& last = before.answers[response];
    // In a row of offers the time last saved for this same response is proposed again; without one
    // it is now.
    pddtAnswer.Load(last.when.isEmpty() ? DateTimeText(QDateTime::currentDateTime()) : last.when);
    if (!pdmemoComment.GetDataValueChanged()) pdmemoComment.Load(last.comment); // else he has typed his own
    pdcbReason.setVisible(response != Considers);
    // Cleared and not just hidden, because answerStatement() sends the description of whatever is
    // selected, which could be left from Declined.
    if (response == Considers) return pdcbReason.ClearItemIndex();
    pdcbReason.SetLabel(responses[response].reason);
    pdcbReason.SetCodes(responses[response].reasons);
    // An index below 0 becomes 0, so without a remembered reason the first one of the table is
    // selected.
    pdcbReason.SetItemIndex(std::max(0, pdcbReason.IndexOfCode(last.reason)));
}

// Days belong to an assignment, so it has to be there before they are chosen. His answer counts when it is saved.
ScheduleDays TfrmZMAssignOffer::calendar() {
    // The flag is set before saving because SaveRecord() depends on it: it takes the lock and
    // leaves out the answer. Afterwards it holds whether the assignment was made; if not, the
    // calendar gets empty days. A second call finds the assignment and goes straight on.
    if (PrimaryID().isEmpty()) {
        createdForCalendar_ = true;
        isOffered.SetEditText("1");
        UnlockRow(); // not within the save: taken back with a failed one, it would stay for ever
        createdForCalendar_ = saveAssignment();
        if (!createdForCalendar_) return {};
    }
    // The calendar doesn't begin in the past: with a start on March 1 and today April 10 it opens
    // on April 10, with a start on May 1 on May 1.
    return {offer_.order, PrimaryID(), offer_.employee, std::max(schedule_.start.date(), QDate::currentDate()), offer_.fromQuickView};
}

// The talk takes minutes, in which a colleague may have closed the order, stopped the customer or given him other work.
bool TfrmZMAssignOffer::BeforeSave() {
    // An assignment that was made for the calendar has passed these checks when it was first
    // saved, so its final save doesn't repeat them.
    if (!FWasNew) return true;
    const UsualQuestions usual("acceptance", {offer_.order, offer_.employee});
    if (!OrderTakesPeople(offer_.order)) return false;
    const QStringList reasons = OtherReasons(LookAtAssignment(offer_.order, offer_.employee));
    if (!reasons.isEmpty()) inform(reasons.first());
    return reasons.isEmpty();
}

bool TfrmZMAssignOffer::saveAssignment() {
    // Goes round again only when SaveRecord() has left news and the user wants to continue. The
    // news is emptied as it is shown, so a later failure for another reason ends the loop and
    // doesn't repeat an old message.
    while (!Save()) {
        if (news_.isEmpty()) return false;
        recordChanges.Tell("OrderAssignment"); // the order's own screen hasn't heard of it either
        if (!confirm(std::exchange(news_, {}) + ".\r\rContinue with assignment offer ?")) return false;
    }
    return true;
}

// Both numbers come from one trip to the database, in the order of the statements: the first is
// the assignment's number, the second becomes its key.
QString TfrmZMAssignOffer::NewKey() {
    const auto keys = db1.QueryAll("EXECUTE NEXTKEYINTEGER OrderAssignment EXECUTE FetchNextSequence OrderAssignment");
    AssignmentNumber.SetEditText(keys.at(0).value(0, 0));
    return keys.at(1).value(0, 0);
}

bool TfrmZMAssignOffer::SaveRecord() {
    if (FWasNew) {
        // Two can't assign him or take the last place at once from here on: the second one waits, and sees what the first has done.
        const auto held = db1.QueryAll(QString("EXECUTE HOLD_ORDER_AND_EMPLOYEE %1, %2\n"
                                               "SELECT COUNT(*), COUNT(CASE WHEN Order_ID = %1 THEN 1 END) FROM AssignmentToday "
                                               "WHERE IsOpen = 1 AND Employee_ID = %2\n"
                                               "SELECT Quantity_Needed - Quantity_Active_Count FROM OrderMaster WHERE Order_ID = %1")
                                           .arg(QuotedStr(offer_.order), QuotedStr(offer_.employee)));
        // More open assignments than the user knows of: with 1 known and 2 now, the save stops.
        // The new count is kept, so if he continues, 2 is no longer more than 2 and the same news
        // doesn't stop him again.
        if (const int now = QORStrToInt(held.at(0).value(0, 0)); now > knownAssignments_) {
            knownAssignments_ = now;
            news_ = QString("Somebody else has just assigned this employee") + (held[0].value(0, 1) == "0" ? "" : " to this order");
            return false;
        }
        // Asked only where the order had places when it was loaded, say 1 then and 0 now. Who
        // offers an order that was full from the start isn't stopped here. Emptying the field lets
        // the next try pass.
        if (QORStrToInt(places.GetEditText()) > 0 && QORStrToInt(held.at(1).value(0, 0)) <= 0) {
            places.Load({});
            news_ = "Others have just filled this order";
            return false;
        }
        if (createdForCalendar_ && !TakeLock()) return false; // tells it from one whose client has died
    }
    if (!TBaseForm::SaveRecord()) return false;
    // Pay codes typed before there was an assignment are moved to it, replacing what it had. The
    // test for existence matters on a second save: the codes have moved already, and without it
    // the DELETE would remove them with nothing to follow. The answer is left out only when the
    // assignment is first saved for the calendar, as he hasn't given one yet.
    const QString ofOffer = QString("Order_ID = %1 AND Assignment_ID = %2").arg(QuotedStr(offer_.order), QuotedStr(unsavedKey_));
    const auto said =
        db1.QueryAll(QString("IF EXISTS (SELECT * FROM OrderAssignmentPayCodes WHERE %2)\nBEGIN\n"
                             "DELETE FROM OrderAssignmentPayCodes WHERE Assignment_ID = %1\n"
                             "UPDATE OrderAssignmentPayCodes SET Assignment_ID = %1 WHERE %2\nEND\n%3\n"
                             "EXECUTE OA_NUMBERS_MSG %1, 'D'")
                         .arg(QuotedStr(PrimaryID()), ofOffer, !FWasNew || !createdForCalendar_ ? answerStatement() : QString()));
    // The last result is the one of OA_NUMBERS_MSG. It is kept for FollowUp(), so that no message
    // box holds up the save.
    tooMany_ = said.empty() ? QString() : said.back().value(0, 0);
    return true;
}

QString TfrmZMAssignOffer::answerStatement() const {
    const bool accepted = response_ == Accepts;
    // An acceptance sends the start of the assignment as its time, with no reason and no comment.
    // All values go into a single arg() call, which replaces them in one pass; in a chain of
    // calls, a %1 typed in the comment would be taken for a placeholder.
    return QString("EXECUTE ZentraMatchAssignResponse %1, %2, %3, %4, %5, %6")
        .arg(QuotedStr(offer_.order), QuotedStr(offer_.employee), QString::number(response_ + 1),
             (accepted ? time.start : pddtAnswer).GetSQLText(), QuotedStr(accepted ? QString() : pdcbReason.Description()),
             QuotedStr(accepted ? QString() : pdmemoComment.GetEditText()));
}

bool TfrmZMAssignOffer::keepAnswer() {
    // Asked here because this way doesn't go through Save() of the record form.
    if (MissingRequired()) return false;
    db1.Execute(answerStatement());
    HistoryStartJob("1");
    return true;
}

void TfrmZMAssignOffer::bSaveClick() {
    // Stays false on each early return below, and turns true only when the answer is stored.
    FSavingSuccess = false;
    if (!InitializeSaveVariables()) return;
    if (response_ == Accepts) followSchedule();
    // After followSchedule(), which has brought both the order's days and his own up to date.
    // Before he is asked to choose days, it is checked that the assignment itself still exists,
    // since otherwise choosing would be no help.
    if (response_ == Accepts && schedule_.start.isValid() && !days.HasDays()) {
        if (!PrimaryID().isEmpty() && !StillExists(TQORContext::Assignment, PrimaryID())) return; // its days went with it
        showError("Please assign this employee to at least one day\rin the order by using the calendar button.");
        return days.open.setFocus();
    }
    // Before the save, so that an assignment made for the calendar stops being a mere offer in the
    // same step that stores the answer. If nothing has changed since the last save, nothing is
    // written again.
    if (response_ == Accepts) isOffered.SetEditText("0");
    if (!isSaved() && !(response_ == Accepts ? saveAssignment() : keepAnswer())) return;
    FSavingSuccess = saved_ = true;
    recordChanges.Tell("History"); // has his answer
    if (offer_.isOneOfMany) remember();
    // This is what the request handler reads after the window has closed, and it stands for any
    // stored answer, not just an acceptance.
    setResult(QDialog::Accepted);
    if (FCloseWindow) CloseWithoutSaving();
}

// Each response has its own slot, so a decline in between doesn't lose what was said for
// considering. Of an acceptance the ID is enough, as LoadNew() reads the assignment again.
void TfrmZMAssignOffer::remember() {
    before.response = response_;
    if (response_ == Accepts)
        before.assignment = PrimaryID();
    else
        before.answers[response_] = {pddtAnswer.GetEditText(), pdcbReason.GetCDCode(), pdmemoComment.GetEditText()};
}

void TfrmZMAssignOffer::browse() {
    // No leaves the answer unsaved and goes on; the browser opens either way.
    if (!isSaved() && MaySave() &&
        ask({.text = "Assignment offer information has not been saved.\r"
                     "Would you like to save the information first ?",
             .buttons = {Answer::Yes, Answer::No}}) == Answer::Yes)
        SaveAndStay();
    OpenScreen({.screen = "VW74", .owner = offer_.employee, .context = "EM"});
}

void TfrmZMAssignOffer::CleanUp() {
    // After a saved acceptance the codes have moved to the assignment, and this finds none of its
    // own left.
    if (hasPayCodes_)
        db1.Execute(QString("DELETE FROM OrderAssignmentPayCodes WHERE Order_ID = %1 AND Assignment_ID = %2")
                        .arg(QuotedStr(offer_.order), QuotedStr(unsavedKey_)));
    // The assignment stays only if the last word was a saved acceptance. If he chose days and then
    // declined, saved_ is true but the response isn't Accepts, so it is deleted, and screens that
    // show it are told.
    if (createdForCalendar_ && !(saved_ && response_ == Accepts)) {
        db1.Execute("EXECUTE DELETE_ASSIGNMENT " + QuotedStr(PrimaryID()));
        recordChanges.Tell("OrderAssignment", PrimaryID());
    }
}

void TfrmZMAssignOffer::FollowUp() {
    if (response_ != Accepts || !saved_) return;           // another answer was saved, and this one given up
    recordChanges.Tell("EmployeeMaster", offer_.employee); // knows how many assignments he has
    if (!tooMany_.isEmpty()) inform(tooMany_);
    // Each checked box opens its own screen for the new assignment, so both may open.
    for (const auto& [wanted, kind] : {std::pair{&chkHistory, "HISTORY"}, {&chkCalendar, "TASK"}})
        if (wanted->GetChecked()) OpenScreen({.screen = "HT02", .owner = PrimaryID(), .detail = kind, .context = "OA"});
}

bool answer(const OfferAssignment& offer) {
    if (offer.order.isEmpty() || !QORSecurityManager.HasFormIDSecurity("ZM06")) return false;
    // Covers the checks and the building of the window, and is given up before ShowModal(), which
    // lasts as long as the talk does.
    std::optional<UsualQuestions> usual(std::in_place, "offer", QStringList{offer.order, offer.employee});
    if (!StillExists(TQORContext::Order, offer.order) || !StillExists(TQORContext::Employee, offer.employee)) return false;
    TfrmZMAssignOffer form(offer);
    usual.reset();
    // True for a stored decline as well: the caller learns that there is an answer, not that he
    // was assigned.
    const bool saved = form.ShowModal() == QDialog::Accepted;
    form.CleanUp();
    if (saved) form.FollowUp();
    return saved;
}

} // namespace

// The rest of the program asks with an OfferAssignment and needs to know nothing of the window,
// which stays private to this file.
void RegisterOffer() { RegisterRequest<OfferAssignment>(answer); }
