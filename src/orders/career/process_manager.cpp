/*
 * Shows how far a candidate has come with a career order and starts the next step. The form holds
 * two Side parts, for the candidate and for the customer's contact, each with planned items,
 * history and a choice of the next event. A Side only reports the chosen event; the form turns it
 * into an offer or a CareerStep request. Stored changes come back through recordChanges, which
 * refreshes the lists. Show must set the order and the people before anything is loaded.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/label.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_part.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "orders/career/offer_answer.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_summary.h"
#include "screens/requests.h"
#include "screens/wait_cursor.h"
#include "terms/requests.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// What is planned and what has happened with one of the two who must agree: the candidate, or the customer's contact.
class Side : public FormPart {
public:
    // Only pointers are kept, so the texts must outlive the Side; the form passes literals. `who`
    // also goes into the name of each control.
    struct Names {
        const char *who, *items, *history; // "Candidate", and the procedures that fill the lists
    };
    using Next = std::function<void(const QString& event, bool planned)>;
    Side(FormFields& form, const Names& names, Next next) : FormPart(form), names_(names), next_(std::move(next)) {
        items.SetEmptyText("Nothing is planned");
        history.SetIsReadOnly(true);
        history.setMinimumHeight(160); // the list of items is mostly short
        QObject::connect(&items, &TQORGridSQL::doubleClicked, &items,
                         handler([this] { OpenScreen({.screen = "HT02", .record = items.CellText("Planner ID")}); }));
        // Set without the event, because the order and person are still empty here and the handler
        // would query for nobody.
        for (TQORRadioButton* choice : {&itemsHere, &historyHere}) choice->SetStateWithNoEvent(true);
        for (TQORRadioButton* other : {&itemsOfAll, &historyOfAll}) other->A_QORSColumn = TQORPanel::ColRight;
    }

    void Offer(const QString& events) {
        event.FillComboCommand(events);
        // Without FO in the list the index is negative, and qMax turns it into 0, the first event.
        event.SetItemIndex(qMax(0, event.IndexOfCode("FO"))); // offered where he falls off
    }
    // Both keys are stored before the lists are loaded, since which() builds the parameters from
    // them.
    void Show(const QString& order, const QString& person) {
        order_ = order;
        person_ = person;
        showItems();
        showHistory();
    }

private:
    // These stand ahead of the controls because the initializers below already use names_ for the
    // control names and the grid's procedure.
    const Names names_;
    const Next next_;
    QString order_, person_;

    QGroupBox& itemsGroup = form().group("Open Calendar Items");
    TQORRadioButton& itemsHere = choice("Agenda", "This Order Only", &Side::showItems);
    TQORRadioButton& itemsOfAll = choice("AgendaAll", "For All Orders", &Side::showItems);
    TQORGridSQL& items = form().widget(name("grid", "Agenda").c_str(), new TQORGridSQL(names_.items));
    TQORCombo& event = form().field<TQORCombo>(name("cmb", "AgendaEvent").c_str(), "Next Calendar Event").left();
    QPushButton& add = step("Add", "&Add Calendar", true);
    QPushButton& now = step("Now", "&Do It Now", false);
    QGroupBox& historyGroup = form().group("History Comments");
    TQORRadioButton& historyHere = choice("History", "This Order Only", &Side::showHistory);
    TQORRadioButton& historyOfAll = choice("HistoryAll", "For All Orders", &Side::showHistory);
    TQORxMemo& history = form().field<TQORxMemo>(name("memo", "History").c_str(), "").lines(0).wide();

    // Keeps the controls of the two Sides apart: "rb" and "AgendaAll" give rbCandidateAgendaAll on
    // one and rbContactAgendaAll on the other. The result is a temporary, so its c_str() is good
    // only within the call it is passed to.
    std::string name(const char* kind, const char* what) const { return std::string(kind) + names_.who + what; }
    TQORRadioButton& choice(const char* what, const char* caption, void (Side::*show)()) {
        return form().field<TQORRadioButton>(name("rb", what).c_str(), caption).onChange([this, show] { (this->*show)(); });
    }
    // `planned` decides both what next_ is told and which right is needed. The right is checked
    // once, when the button is built. With no event chosen a click does nothing.
    QPushButton& step(const char* what, const char* caption, bool planned) {
        QPushButton& step = form().button(name("btn", what).c_str(), caption, [this, planned] {
            if (!event.GetCDCode().isEmpty()) next_(event.GetCDCode(), planned);
        });
        step.setEnabled(MayWriteIn(planned ? "AG04" : "HT02"));
        return step;
    }

    // Gives the parameters in the order the procedures take them, order then person. NULL in place
    // of the order asks for all orders, so only the "here" button of each pair has to be read.
    QString which(const TQORRadioButton& here) const {
        return (here.GetChecked() ? QuotedStr(order_) : QString("NULL")) + ", " + QuotedStr(person_);
    }
    // The grid got its procedure when it was built and needs just the parameters; showHistory has
    // to put together the whole command.
    void showItems() {
        const WaitCursor wait;
        items.RefreshSQL(which(itemsHere));
    }
    void showHistory() {
        const WaitCursor wait;
        const ResultSet entries = db1.Query(QString("EXECUTE %1 %2").arg(names_.history, which(historyHere)));
        history.Load(entries.joinedRows("\n").join(QString()).trimmed());
    }
};

// Leads a candidate to a career order, step by step.
class TFormProcessManager : public TBaseOKCancelForm {
public:
    TFormProcessManager() : TBaseOKCancelForm("OC09") {}

    // There is one of these windows; it goes to whom it is asked for.
    void Show(const QString& order, const QString& employee, bool fallsOff) {
        // The three keys are set first, as describeContact, refresh and the jumps read the members
        // and not the arguments.
        order_ = order;
        employee_ = employee;
        contact_ = ContactOfCareerOrder(order);
        memoCandidate.Show(employee);
        dfEmployeeID.Load(employee);
        dfContactID.Load(contact_);
        LabelContactInfo.setText(describeContact());
        // Falling off is left out unless the window was opened for it. When it is in the list,
        // Offer selects it.
        const QString events = QString("SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM IO_HISTORYEVENT "
                                       "WHERE CodeClass = 'CP' %1ORDER BY Code")
                                   .arg(fallsOff ? "" : "AND Code <> 'FO' ");
        for (Side* side : {&candidate, &contact}) side->Offer(events);
        refresh();
        // Without a contact the page has nothing to show, and refresh skips its Side as well.
        showPage(tsContact, !contact_.isEmpty());
        openPage("Candidate");
    }

private:
    QWidget& tsCandidate = page("Candidate");
    RecordSummary& memoCandidate = widget("memoCandidate", new RecordSummary(RecordSummary::EmployeeAddress));
    TQORxEdit& dfEmployeeID = field<TQORxEdit>("dfEmployeeID", "Employee ID").readOnly().left().jump([this] {
        OpenScreen({.screen = "EM01", .record = employee_});
    });
    TQORLabel& LabelResponseText = field<TQORLabel>("LabelResponseText", "Most Recent Activity On This Order :").wide();
    // Building a Side creates its controls at once, so its place among the declarations, after its
    // own page and before the next, must be kept.
    Side candidate{*this,
                   {"Candidate", "GRID_QOREM_GET_CAREERAGENDA", "QOREM_GET_CAREERHISTORY"},
                   [this](const QString& event, bool planned) { next(event, planned); }};
    QWidget& tsContact = page("Contact");
    QLabel& LabelContactInfo = widget("LabelContactInfo", new QLabel);
    TQORxEdit& dfContactID = field<TQORxEdit>("dfContactID", "Contact ID").readOnly().left().jump([this] {
        OpenScreen({.screen = "CT03", .record = contact_});
    });
    Side contact{*this, {"Contact", "GRID_QORCT_GET_CAREERAGENDA", "QORCT_GET_CAREERHISTORY"}, [this](const QString& event, bool planned) {
                     next(event, planned);
                 }};
    QString order_, employee_, contact_;

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false); // each step is stored by itself
        menu().addItem("Calendar", [this] { Request(CareerStep{.order = order_, .isPlanned = true}); })->setEnabled(MayWriteIn("AG04"));
        menu().addItem("Order", [this] { OpenScreen({.screen = "OM08", .record = order_}); });
        // OfferAnswer::Store announces these same three names, so an answer given in the offer
        // dialog shows up here without this form waiting for it.
        recordChanges.Listen(this, "OrderCareer Planner History", [this] { refresh(); });
    }

    QString describeContact() const {
        if (contact_.isEmpty()) return "No Contact Information on file";
        TStoredProcedure about("QORCT_GET_CONTACTTITLEPHONE");
        about["ContactID"].SetAsString(contact_);
        about.Execute();
        const auto text = [&](const char* name) { return about[name].GetAsString().trimmed(); };
        return text("ContactName") + "  /  " + text("ContactTitle") + "\nPhone: " + text("ContactPhone") + "  FAX: " + text("ContactFAX");
    }

    void refresh() {
        // The subquery limits the candidate's responses to searches made for this order, so
        // activity on his other orders doesn't appear.
        const QString state = db1.ExecuteCommand(QString("SELECT State FROM ZMResponse WHERE Employee_ID = %1 AND ZentraMATCHKey IN "
                                                         "(SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey = %2)")
                                                     .arg(QuotedStr(employee_), QuotedStr(order_)));
        LabelResponseText.Load(state.trimmed().isEmpty() ? "No Activity on file" : state);
        candidate.Show(order_, employee_);
        if (!contact_.isEmpty()) contact.Show(order_, contact_);
    }

    // An offer made now needs the candidate's answer, so MO with "Do It Now" goes to the offer
    // dialog. MO that is only planned, and every other event, planned or not, becomes a
    // CareerStep.
    void next(const QString& event, bool planned) {
        if (event == "MO" && !planned)
            Request(OfferPosition{.order = order_, .employee = employee_});
        else
            Request(CareerStep{order_, employee_, contact_, event, planned});
    }
};

// FALLOFF only adds and selects that event; nothing is carried out until a button is pressed. The
// window is used only if ShowScreen returned one.
void manage(const Opening& opening) {
    if (auto* manager = ShowScreen<TFormProcessManager>({})) manager->Show(opening.owner, opening.record, opening.detail == "FALLOFF");
}

} // namespace

// `owner` is the order, `record` the candidate.
void RegisterProcessManager() { RegisterOpener("OC09", manage); }
