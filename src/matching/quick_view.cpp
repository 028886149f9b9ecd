/*
 * Shows one employee on three pages: a brief with topics and resume, a calendar of hours, and an
 * order's days laid over them. showEmployee is the single place where the person changes; the
 * first showing, the keys, a return to this window and the closing of an outside resume all lead
 * there. It sets employee_, which the queries of the pages then read. If the view was opened from
 * a match, list finds that match's window anew at each use, and the view moves the selection there
 * to keep both on the same person. FormCreate must run before the first showEmployee, as it makes
 * the parts that are filled.
 */
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/planner/planner_pages.h"
#include "controls/planner/planner_year.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/when_seen.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "matching/outside_resume.h"
#include "matching/people_window.h"
#include "matching/screens.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/dialogs/record_alert.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/planner_links.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_context.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "terms/hours.h"

#include <QAction>
#include <QBoxLayout>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTabWidget>

namespace {

// With the names that the database gives to the subjects.
constexpr struct Topic {
    // The caption goes on the button and, without its &, on the first tab. The name goes to
    // QORZM_CAREER_QUICKVIEW and must match what that procedure knows.
    const char *caption, *name;
} topics[] = {{"&Brief", "Chunky"},
              {"&Interview", "Interview"},
              {"&Summary", "Interview Summary"},
              {"S&kills", "Skill"},
              {"&Test Scores", "TestScore"},
              {"&History", "History"},
              {"&Assignments", "Assignment"},
              {"&Merit", "Merit"},
              {"E&ducation", "Education"},
              {"Emp&loyers", "Emppemp"},
              {"Crede&ntials", "Credentials"},
              {"Req's Met", "Assignment Requirements"}};

// How an order's day suits him, by the server's number.
const struct {
    // The place in this array is the number that showOverlay reads, so the order must not change.
    // Numbers 2 and 4 look the same, which is why the legend takes only the first four.
    const char* text;
    QColor colour;
    bool isTaken; // by him, or by somebody else
} suits[] = {{"No Match", {255, 108, 131}, false},
             {"Unassigned, Matching", {152, 251, 152}, false},
             {"Assigned", {221, 160, 221}, true},
             {"Filled By Someone Else", {182, 182, 186}, true},
             {"Assigned", {221, 160, 221}, true}};

// One candidate at a glance. Beside the list of a match it goes from one to the next.
class TFormCareerQuickView : public TBaseOKCancelForm {
public:
    explicit TFormCareerQuickView(const Opening& opening)
        : TBaseOKCancelForm("ZM05"), employee_(opening.record), order_(opening.owner), match_(opening.detail),
          isCareerOrder_(!order_.isEmpty() && db1.DoesTableRowExist("OrderMaster", "OrderType = 'C' AND Order_ID = " + QuotedStr(order_))) {
    }
    // Built like the key that the opener passes to ShowScreen, but it follows the person shown.
    // Opened for employee 100 and order 7 it is 1007; after going on to 101 it is 1017.
    QString Key() const override { return employee_ + order_; }

private:
    TQORxEdit& dfEmployeeID =
        field<TQORxEdit>("dfEmployeeID", "").readOnly().left().jump([this] { OpenScreen({.screen = "EM01", .record = employee_}); });
    QLabel& lblInfo = widget("lblInfo", new QLabel);
    QWidget& tsBrief = page("Brief");
    QWidget& buttons = widget("topics", new QWidget);
    QPlainTextEdit& memoSummary = widget("memoSummary", new QPlainTextEdit);
    PageEdit& resume = widget("reResume", new PageEdit);
    QLabel& noResume = widget("lblNoResume", new QLabel("No Resume On File"));
    QPushButton& btnEditResume = button("btnEditResume", "&Edit Resume", [this] { outside_.Edit(employee_); });
    QWidget& tsCalendar = page("Calendar");
    PlannerPages& calendar = widget("calendar", new PlannerPages);
    QWidget& tsOverlay = page("Overlay");
    QLabel& lblMatched = widget("lblMatched", new QLabel);
    PlannerLegend& legend = widget("legend", new PlannerLegend(Qt::Horizontal));
    PlannerYear& year = widget("calOverlay", new PlannerYear);
    PlannerJumps& jumps = widget("jumps", new PlannerJumps(year));
    QPushButton& btnOffer = button("btnOffer", "&Offer Assignment", [this] { offer(); });

    // Declared below the two planners they are given, since members are initialised in this order.
    // showEmployee only calls Refresh on them; the queries are in the callbacks.
    WhenSeen& calendarSeen_ = *new WhenSeen(calendar, [this] { readCalendar(); });
    WhenSeen& overlaySeen_ = *new WhenSeen(year, [this] { showOverlay(); });
    QString employee_;
    const QString order_, match_;
    // Asked once, as the order stays the same for the life of the view. It must stay below order_,
    // which its query reads; without an order no query is made.
    const bool isCareerOrder_;
    // Points into the static topics, so it stays valid. It is kept when the person changes:
    // whoever looks at Skills sees the next candidate's skills.
    const Topic* topic_ = topics;
    // The rows last read by readCalendar. fillCalendar works from them, so turning to another day
    // or page needs no new query.
    ResultSet hours_;
    // Null until placeCalendars has run; readCalendar uses it without a check.
    QLabel* weekly_ = nullptr;
    OutsideResume outside_;

    // --- The list of the match that it was opened from

    CandidateWindow* list() const {
        for (TBForm* form : g_wq.forms())
            if (auto* window = dynamic_cast<CandidateWindow*>(form); window && !match_.isEmpty() && window->Shows({.match = match_}))
                return window;
        return nullptr;
    }
    // Tells whether the employee is in the list and, if so, also moves the list's selection to
    // him. go, offer and FormCloseQuery rely on that move.
    bool findInList() const { return list() && list()->Candidates().SelectRow({"Employee ID"}, {employee_}); }
    // Counts the open views of this match, this one included, so 1 means that there is no other.
    bool isAlone() const {
        int views = 0;
        for (TBForm* form : g_wq.forms())
            if (auto* view = dynamic_cast<TFormCareerQuickView*>(form)) views += view->match_ == match_;
        return views == 1;
    }
    // Steps from the person shown here, not from the row last clicked in the list, because
    // findInList selects him first. Someone who is not in the list has no neighbours, and nothing
    // happens.
    void go(int step) {
        if (!findInList()) return;
        TQORGridSQL& grid = list()->Candidates();
        const int row = grid.GetRow() + step;
        // Rows count from 1. From row 1 a step of -1 gives 0, and in a list of 20 a step on from
        // the last gives 21; both leave the view as it is.
        if (row < 1 || row > grid.GetRowCount()) return;
        grid.SetRow(row);
        showEmployee(grid.CellText("Employee ID"));
    }

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        if (isCareerOrder_ && CanRequest<CareerStep>()) offerSteps();
        placeTopics();
        memoSummary.setReadOnly(true);
        memoSummary.setPlaceholderText("Nothing on file");
        memoSummary.setProperty("reading", true);
        memoSummary.setFixedHeight(104);
        resume.setReadOnly(true);
        // While the resume is open outside, the content is disabled. On closing, the whole person
        // is read again, so that the changed resume is shown.
        outside_.OpenedOrClosed = [this] {
            content().setEnabled(!outside_.IsOpen());
            if (!outside_.IsOpen()) showEmployee(employee_);
        };
        placeCalendars();
        // The view belongs to its list: it closes when that window is destroyed. Having this as
        // context ends the connection if the view goes first.
        if (auto* window = dynamic_cast<QWidget*>(list())) { // whose names stay in sight
            goWithKeys();
            connect(window, &QObject::destroyed, this, [this] { close(); });
            QRect place(0, 0, 832, 590); // a whole week is seen
            // Puts the view into the list's lower right corner, 6 pixels inside. If that corner is
            // at 1279, 799, the view ends at 1273, 793 and begins at 442, 204.
            place.moveBottomRight(window->geometry().bottomRight() - QPoint(6, 6));
            setGeometry(place);
        }
    }

    void offerSteps() { // of the career order
        // The inner lambda copies the event but reads employee_ when clicked, so the step applies
        // to whoever is shown then and not to the person the view was opened with.
        const auto step = [this](const char* caption, const QString& event, bool isPlanned) {
            menu().addItem(caption, [=, this] {
                Request(CareerStep{.order = order_, .employee = employee_, .event = event, .isPlanned = isPlanned});
            });
        };
        step("Not Qualified", "NQ", false);
        step("Present Candidate", db1.Config(Key::PresentCandidateEvent), true);
        step("Need More\nInformation", db1.Config(Key::CandidateGetMoreInformation), true);
        step("Add Calendar Item", {}, true);
    }

    void placeTopics() {
        auto* grid = new QGridLayout(&buttons);
        grid->setContentsMargins(0, 0, 0, 0);
        int place = 0;
        for (const Topic& topic : topics) {
            auto* made = new QPushButton(topic.caption);
            // In a Qt dialog a focused auto-default button takes the Enter key; the topics stay
            // out of that.
            made->setAutoDefault(false);
            // Captures the element of the static array and not a copy made by the loop, so topic_
            // may keep its address.
            connect(made, &QPushButton::clicked, this, handler([this, &topic] {
                        topic_ = &topic;
                        showTopic();
                        memoSummary.setFocus();
                    }));
            // Six to a row: Merit has place 7 and so gets row 1, column 1, counted from 0. The
            // twelve topics fill two rows.
            grid->addWidget(made, place / 6, place % 6);
            ++place;
        }
    }

    void placeCalendars() {
        calendar.addLegend(PlannerMark::Works, "Scheduled");
        calendar.addLegend(PlannerMark::Available, "Available");
        calendar.side().addWidget(weekly_ = new QLabel("Has weekly hours:\nsee Options, Availability\nin the employee's master"));
        connect(&calendar, &PlannerPages::itemsWanted, this, handler([this] { fillCalendar(); }));
        // Stays empty if the user may not make the request or write in EM01, and is passed on
        // empty. After a change has been made, the hours are read again.
        std::function<void(const PlannerItem&)> editHours;
        if (CanRequest<EditAvailableHours>() && MayWriteIn("EM01"))
            editHours = [this](const PlannerItem& item) {
                if (Request(EditAvailableHours{.employee = employee_, .day = item.start.date()})) readCalendar();
            };
        OfferPlannerLinks(calendar, editHours);
        for (int i = 0; i < 4; ++i) legend.add(suits[i].colour, suits[i].text);
        jumps.setMaximumWidth(240);
        const bool hasCalendar = !db1.Config(Key::BackOfficeCompatibility);
        // The overlay compares with an order's days, so it needs an order as well as the calendar.
        showPage(tsCalendar, hasCalendar);
        showPage(tsOverlay, hasCalendar && !order_.isEmpty());
    }

    void FormShow() override { showEmployee(employee_); }

    bool FormCloseQuery() override {
        if (outside_.IsOpen()) {
            inform("Please complete working on the resume currently open in Word before closing this window");
            return false;
        }
        // Leaves the list on the person last shown here. Whether he was found does not matter for
        // closing.
        findInList();
        return TBaseOKCancelForm::FormCloseQuery();
    }

    // --- What is shown

    void showEmployee(const QString& employee) {
        const WaitCursor wait;
        // Set before all else, because showTopic and both planner callbacks take the employee from
        // here and not from the parameter.
        employee_ = employee;
        TStoredProcedure about("QOREM_GET_ADDRESSANDRESUME");
        about["EmployeeID"].SetAsString(employee);
        about.Execute();
        const auto text = [&](const char* name) { return about[name].GetAsString().trimmed(); };
        dfEmployeeID.Load(employee);
        lblInfo.setText(text("Name") + " / Phone : " + text("Phone") + '\n' + text("Address") + ", " + text("CityStateZIP"));
        setWindowTitle(QString(isCareerOrder_ ? "Career " : "") + "Order " + (order_.isEmpty() ? "" : order_ + ' ') + "Quickview - " +
                       text("Name"));

        const QByteArray document = rtfBytes(about["ResumeRTF"].GetAsString());
        // Without a document the editor gives way to the label. Editing needs both a resume on
        // file and the user's access to Word.
        resume.setContent(document);
        resume.fitTables();
        resume.setVisible(!document.isEmpty());
        noResume.setVisible(document.isEmpty());
        btnEditResume.setEnabled(!document.isEmpty() && User.MSWordAccessOK);
        showTopic();
        calendarSeen_.Refresh();
        overlaySeen_.Refresh();
        // Comes last, so that the person is already on view when the alert appears. An alert of
        // nothing but blanks is not shown.
        if (const QString alert = db1.ExecuteCommand("SELECT Alert_Message FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(employee));
            !alert.trimmed().isEmpty())
            EmployeeAlert(employee, alert);
    }

    void showTopic() {
        const WaitCursor wait;
        const ResultSet rows =
            db1.Query(QString("EXECUTE QORZM_CAREER_QUICKVIEW %1, %2").arg(QuotedStr(topic_->name), QuotedStr(employee_)));
        memoSummary.setPlainText(rows.joinedRows("\n").join(QString()).trimmed());
        // The first tab carries the topic instead of a fixed Brief: Emp&loyers becomes Employers.
        if (auto* tabs = findChild<QTabWidget*>("pages")) tabs->setTabText(0, QString(topic_->caption).remove('&'));
    }

    void readCalendar() {
        hours_ = db1.Query(QString("EXECUTE EM_SELECT_MICRO_AVAIL %1,0").arg(QuotedStr(employee_)));
        // The note about weekly hours appears only if the query gave no rows although the employee
        // has availability on file. Otherwise an empty calendar would look as if he had none.
        weekly_->setVisible(hours_.isEmpty() && db1.DoesTableRowExist("EmployeeAvailability", "Employee_ID = " + QuotedStr(employee_)));
        // The date does not change. Setting it again makes the planner ask for its items, and
        // through itemsWanted fillCalendar draws the new rows.
        calendar.setDate(calendar.date());
    }

    void fillCalendar() {
        // Three columns each, chosen by the page: on the week, page 1, the subject is in column 4
        // and the notes in column 7.
        enum { Start = 1, End, Subject, Notes = 6, Kind = 9 }; // subject and notes for the day, the week, the month
        const int page = calendar.page();
        std::vector<PlannerItem> items;
        const auto add = [&](int row, const DeclaredHours::Period& period, PlannerMark mark) {
            const bool isFree = mark == PlannerMark::Available;
            // One row can give several items when work cuts it up, so the row alone would not be a
            // unique key. Row 4 split into items 7 and 8 gives 4 7 and 4 8.
            PlannerItem item{.key = QString("%1 %2").arg(row).arg(items.size()),
                             .start = period.from,
                             .end = period.to,
                             .scheduled = !isFree,
                             .available = isFree,
                             .context = ccEmployee};
            item.caption = planner::hours(item.start, item.end) + ' ' + hours_.value(row, Subject + page);
            item.text = hours_.value(row, Notes + page);
            item.setMark(mark);
            items.push_back(std::move(item));
        };
        // Working hours go first because the second pass takes them out of the available ones.
        // Available from 8 to 17 with work from 10 to 12 leaves 8 to 10 and 12 to 17. Reversing
        // the passes would draw both over each other.
        std::vector<DeclaredHours::Period> work;
        for (const PlannerMark mark : {PlannerMark::Works, PlannerMark::Available})
            for (int row = 0; row < hours_.rowCount(); ++row) {
                // Takes a row in just one of the passes: eaAvailable in the second, any other kind
                // as work in the first.
                if ((hours_.value(row, Kind) == "eaAvailable") != (mark == PlannerMark::Available)) continue;
                const DeclaredHours::Period period{QORStrToDateTime(hours_.value(row, Start)),
                                                   MinutesLater(QORStrToDateTime(hours_.value(row, End)), 1)}; // stored a second early
                if (mark == PlannerMark::Works) work.push_back(period);
                for (const auto& left : mark == PlannerMark::Works ? std::vector{period} : DeclaredHours::Without(work, {period}))
                    add(row, left, mark);
            }
        calendar.shown().setItems(std::move(items));
    }

    // The order's days from today on, and how they suit him.
    void showOverlay() {
        const ResultSet days = db1.Query(QString("EXECUTE GRID_SCHEDULE_OVERLAY %1, %2").arg(QuotedStr(order_), QuotedStr(employee_)));
        std::vector<PlannerItem> items;
        QStringList reasons;
        for (int row = 0; row < days.rowCount(); ++row) {
            // Keeps the server's number within the five entries. Text that is no number becomes 0,
            // No Match.
            const auto& suit = suits[qBound(0, days.value(row, 1).toInt(), 4)];
            const QDateTime start = QORStrToDateTime(days.value(row, 0));
            items.push_back({.key = QString::number(row),
                             .start = start,
                             .end = start.addSecs(3600),
                             .caption = suit.text,
                             .hint = days.value(row, u"NotFree"),
                             .color = suit.colour,
                             .filled = suit.isTaken});
            // Many days can share one reason, so it is collected once.
            if (!items.back().hint.isEmpty() && !reasons.contains(items.back().hint)) reasons += items.back().hint;
        }
        year.setItems(std::move(items));
        // The totals are read from the first row alone. Without rows they count as 0, which also
        // keeps the offer disabled below.
        const auto count = [&](int column) { return days.isEmpty() ? QString("0") : days.value(0, column); };
        lblMatched.setText(days.isEmpty() ? QString("This order has no single days ahead.")
                                          : QString("Percent Matched: %1      Not matched: %2      Matched: %3      Assigned: %4      "
                                                    "Filled: %5")
                                                .arg(count(2), count(4), count(5), count(6), count(7)));
        const bool isListed = findInList();
        // At most three reasons, so that the label stays short, then the list's own notes on a
        // line below.
        for (const QString& more : {reasons.mid(0, 3).join("; "), isListed ? list()->Notes() : QString()})
            if (!more.isEmpty()) lblMatched.setText(lblMatched.text() + '\n' + more);
        // Needs at least one matched day and a person in the list. isListed is tested before
        // list() is used, which may be null.
        btnOffer.setEnabled(count(5) != "0" && isListed && list()->MayBeOffered());
    }

    void offer() {
        // Offer works on the list's selection, so this person must be selected first. The overlay
        // is renewed because the offer may have taken days.
        if (!findInList()) return;
        list()->Offer();
        overlaySeen_.Refresh();
    }

    // --- Keys

    // Buttons have these keys, too. Here they lead through the list.
    void goWithKeys() {
        // Qt gives a button's shortcut the key before the form sees it, so the shortcuts must go
        // for FormKeyDown to get Alt+N and Alt+P. The hint in the tool tip goes with them: (Alt+N)
        // would no longer be true.
        for (auto* button : findChildren<QAbstractButton*>())
            for (const char* keys : {"Alt+N", "Alt+P"}) {
                if (button->shortcut() != QKeySequence(keys)) continue;
                button->setShortcut({});
                button->setToolTip(button->toolTip().remove(QString(" (%1)").arg(keys)));
            }
    }

    bool FormKeyDown(QKeyEvent& key) override {
        // The modifiers must match exactly, so Shift+F12 goes on to the base. F12 and F11 count as
        // handled even when there is no one to go to.
        const bool alt = key.modifiers() == Qt::AltModifier, plain = key.modifiers() == Qt::NoModifier;
        if ((plain && key.key() == Qt::Key_F12) || (alt && key.key() == Qt::Key_N)) return go(1), true;
        if ((plain && key.key() == Qt::Key_F11) || (alt && key.key() == Qt::Key_P)) return go(-1), true;
        return TBaseOKCancelForm::FormKeyDown(key);
    }

    // Who has gone on in the list finds the same candidate here.
    void changeEvent(QEvent* event) override {
        TBaseOKCancelForm::changeEvent(event);
        // Only when this window becomes active, and only for a single view. With two views open to
        // compare candidates, a click on one would otherwise turn it to the person selected in the
        // list.
        if (event->type() != QEvent::ActivationChange || !isActiveWindow() || !list() || !isAlone()) return;
        const QString current = list()->Candidates().CellText("Employee ID");
        // The same person is not loaded again, which would cost the queries and repeat the alert.
        if (!current.isEmpty() && current != employee_) runHandler([&] { showEmployee(current); });
    }
};

} // namespace

// `record` is the employee, `owner` the order; `detail` the match whose list it follows.
void RegisterQuickView() {
    RegisterOpener("ZM05", [](const Opening& opening) {
        // Nothing opens for an employee who has been deleted since. The key has the same form as
        // Key.
        if (StillExists(TQORContext::Employee, opening.record)) ShowScreen<TFormCareerQuickView>(opening.record + opening.owner, opening);
    });
}
