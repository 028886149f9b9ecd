/*
 * Asks how a candidate answered the offer of a career order's position and stores the answer. An
 * OfferPosition request is first checked against the order, then opens a modal dialog. The chosen
 * result decides which fields show and whether a reason is needed. On save the fields are copied
 * into one OfferAnswer, and its Store does the database work before the base form finishes the
 * save.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/stored_procedure.h"
#include "orders/career/offer_answer.h"
#include "orders/career/placement_fee.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_summary.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "terms/assignment_gate.h"
#include "terms/requests.h"

#include <QGroupBox>
#include <QLabel>

namespace {

// How a candidate answered when he was offered the position.
class TFormCandidateOffer : public TBaseOKCancelForm {
public:
    // Building the answer already calls the server for the order's contact. An empty offer.item is
    // passed on as it is, and Store then creates a calendar item for it.
    explicit TFormCandidateOffer(const OfferPosition& offer)
        : TBaseOKCancelForm("OC08"), answer_{.order = offer.order,
                                             .employee = offer.employee,
                                             .contact = ContactOfCareerOrder(offer.order),
                                             .item = offer.item} {
        FCheckForChanges = true;
    }

private:
    using State = OfferAnswer::State;

    // Each initializer below creates its control, and members are initialized in the order of
    // declaration, so moving a line changes the order of creation. answer_ and percent_ come after
    // the controls, so no initializer up here may read them; the callbacks do so when they run
    // later.
    QGroupBox& resultGroup = group("Offer Result");
    TQORRadioButton& rbAccepted = result("rbAccepted", "&Accepted");
    TQORRadioButton& rbConsidering = result("rbConsidering", "&Considering");
    TQORRadioButton& rbDecline = result("rbDecline", "&Decline");
    TQORRadioButton& rbOther = result("rbOther", "&Other");

    QGroupBox& answerGroup = group("Answer");
    TQORxDate& dfDatepicker = field<TQORxDate>("dfDatepicker", "Start On Date").required().left();
    TQORCombo& dfReason = field<TQORCombo>("dfReason", "Reason").wide();
    TQORNumEdit& dfSalary = field<TQORNumEdit>("dfSalary", "Salary Accepted").required().money().left().onLeave([this] { proposeFee(); });
    TQORNumEdit& dfFee = field<TQORNumEdit>("dfFee", "Actual Fee").required().money().right();
    TQORxMemo& dfComment = field<TQORxMemo>("dfComment", "Comment").lines(4).wide();

    QWidget& tsCandidate = page("Candidate");
    RecordSummary& memoCandidate = widget("memoCandidate", new RecordSummary(RecordSummary::EmployeeAddress));
    TQORxEdit& dfEmployeeID = key("dfEmployeeID", "Employee ID", "EM01");
    QWidget& tsOrder = page("Order Information");
    QLabel& LabelOrderInfo = widget("LabelOrderInfo", new QLabel);
    TQORxEdit& dfOrderID = key("dfOrderID", "Order ID", "OM08");

    // The handler doesn't ask which button changed. DisplayControls reads the choice anew through
    // state(), so one handler serves all four buttons.
    TQORRadioButton& result(const char* name, const char* caption) {
        return field<TQORRadioButton>(name, caption).onChange([this] { DisplayControls(); });
    }
    // The jump reads the text when it is used, so it opens the record that FormCreate loads after
    // the control was built. `edit` is itself a reference to the control, so capturing it stays
    // valid once this helper has returned.
    TQORxEdit& key(const char* name, const char* caption, const char* screen) {
        TQORxEdit& edit = field<TQORxEdit>(name, caption).readOnly();
        edit.SetJump([&edit, screen] { OpenScreen({.screen = screen, .record = edit.GetEditText()}); });
        return edit;
    }

    OfferAnswer answer_;
    double percent_ = 0; // of the salary: the agency's fee

    void FormCreate() override {
        dfDatepicker.SetDate(QDate::currentDate());
        dfEmployeeID.Load(answer_.employee);
        dfOrderID.Load(answer_.order);
        memoCandidate.Show(answer_.employee);
        // One object carries the parameters in and the results out, so `text` and PlacementFee may
        // be read only after Execute.
        TStoredProcedure summary("QOROM_GET_SUMMARYINFO");
        summary["OrderID"].SetAsString(answer_.order);
        summary["ContactID"].SetAsString(answer_.contact);
        summary.Execute();
        const auto text = [&](const char* name) { return summary[name].GetAsString().trimmed(); };
        percent_ = summary["PlacementFee"].GetAsFloat();
        LabelOrderInfo.setWordWrap(true);
        LabelOrderInfo.setText(text("CustomerName") + " / " + text("DivisionName") + '\n' + text("ContactName") +
                               "  /  Phone: " + text("ContactPhone") + "\nSalary Range: " + text("SalaryRange") +
                               "\nPlacement Fee: " + QString::number(percent_) + " %\n\n" + text("JobDescription"));
        // Set without the event, so that the layout is done once, by the call below.
        rbAccepted.SetStateWithNoEvent(true);
        DisplayControls();
    }

    // Other is what remains when none of the first three is checked, so it is also the result if
    // no button is set at all.
    State state() const {
        return rbAccepted.GetChecked()      ? State::Accepted
               : rbConsidering.GetChecked() ? State::Considering
               : rbDecline.GetChecked()     ? State::Declined
                                            : State::Other;
    }

    // Accepted shows the amounts, Declined and Other show a reason, Considering shows neither. The
    // reason's required flag does more than mark the field: bSaveClick goes by it when it demands
    // a reason and when it stores one.
    void DisplayControls() {
        const bool accepted = state() == State::Accepted, declined = state() == State::Declined;
        const bool hasReason = declined || state() == State::Other;
        dfDatepicker.SetLabel(accepted ? "Start On Date" : "Date");
        // Nothing here empties the amounts when they are hidden, which is why bSaveClick stores
        // zero unless he accepted.
        for (TQORNumEdit* amount : {&dfSalary, &dfFee}) amount->setVisible(accepted);
        dfReason.setVisible(hasReason);
        dfReason.SetRequired(hasReason);
        if (!hasReason) return;
        dfReason.SetLabel(declined ? "Decline Reason" : "Other Reason");
        dfReason.SetCodes(declined ? "CodeCareerOrderDecline" : "IO_AssignOther");
        // Declined and Other use different code lists, so a choice made in one must not stay when
        // the other is loaded.
        dfReason.ClearItemIndex();
    }

    // Proposes a fee only while the field holds zero, so a fee typed by hand is kept. A proposed
    // fee is kept too: leave the salary at 50000 and the fee is filled in; change it to 60000 and
    // the first fee still stands until it is set back to zero.
    void proposeFee() {
        if (dfFee.GetValue() == 0) dfFee.SetValue(ExpectedFee(Currency::from(dfSalary.GetValue()), Currency::from(percent_)).toDouble());
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        const bool accepted = state() == State::Accepted;
        // Asked ahead of MissingRequired, so that the message can fit the result and the focus
        // lands on the reason.
        if (dfReason.A_QORRequired() && dfReason.GetCDCode().isEmpty()) {
            ask({.text = state() == State::Declined ? "Please enter a reason why the candidate declined offer"
                                                    : "Please enter a reason why the candidate could not be reached",
                 .type = MessageType::Warning});
            return dfReason.FocusEdit();
        }
        if (MissingRequired()) return;
        const WaitCursor wait;
        answer_.state = state();
        // The field gives only a day, so the time of saving is added, even to a start date weeks
        // ahead.
        answer_.date = {dfDatepicker.GetDate(), QTime::currentTime()};
        answer_.salary = accepted ? Currency::from(dfSalary.GetValue()) : Currency{};
        answer_.fee = accepted ? Currency::from(dfFee.GetValue()) : Currency{};
        answer_.reason = dfReason.A_QORRequired() ? dfReason.Description() : QString();
        answer_.comment = dfComment.GetEditText();
        // Must come before the base's save: if storing throws, that save isn't reached.
        answer_.Store();
        HistoryStartJob("1");
        TBaseOKCancelForm::bSaveClick();
    }
};

// All reasons are told at once.
bool mayBeOffered(const QString& order) {
    // The order counts as filled once its row names an employee; a row with NULL there, or no row,
    // leaves it open. This holds for the moment of asking only, as somebody else can be placed
    // while the dialog is open.
    const bool placed = db1.DoesTableRowExist("OrderCareer", "Order_ID = " + QuotedStr(order) + " AND Employee_ID IS NOT NULL");
    if (placed)
        showError("There is an employee already placed on this career order.\r"
                  "Please remove the employee from the career order before placing another person.");
    const bool unchecked = IsCreditUnchecked(order);
    if (unchecked)
        showError("Can't assign to this order - Still using the system default credit check status on this order's "
                  "billing profile");
    return !placed && !unchecked;
}

// The order is checked first, so a refused one never gets as far as asking for a window. The
// dialog is a temporary that lives until ShowModal returns.
void offerPosition(const OfferPosition& offer) {
    if (mayBeOffered(offer.order) && g_wq.NewWindow() >= 0) TFormCandidateOffer(offer).ShowModal();
}

} // namespace

void RegisterPositionOffer() { RegisterRequest<OfferPosition>(offerPosition); }
