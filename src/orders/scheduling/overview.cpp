/*
 * Shows, month by month, how many people the orders of a branch and an owner need and whether they
 * have them. The summary window draws one item for each row that the server returns; activating a
 * day that has one opens the list of its orders, and from there an order can be opened. Both
 * windows have their own branch and owner fields, and a change in these reads the data again. They
 * also listen to recordChanges, so planning done elsewhere appears without a manual refresh.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "controls/planner/planner_legend.h"
#include "controls/planner/planner_month.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "orders/scheduling/calendar.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QAction>
#include <QHBoxLayout>
#include <QLabel>
#include <QStatusBar>

namespace {

// Whose orders are looked at.
struct Whose {
    TQORCombo &branch, &user;

    explicit Whose(FormFields& form, const std::function<void()>& changed)
        : branch(form.field<TQORCombo>("pdcbBranch", "Branch").codes("cfg_branchprofile").notSaved().left().onChange(changed)),
          user(form.field<TQORCombo>("pdcbUserOwner", "User Owner").codes("cfg_userprofile").notSaved().right().onChange(changed)) {}

    // Takes away the empty choice and offers "(ALL)" in its place, so that something is chosen. A
    // code that the list does not know leaves the combo empty, and falls back to "(ALL)" as well.
    void Select(const QString& branchID, const QString& userID) {
        for (const auto& [combo, code] : {std::pair{&branch, branchID}, {&user, userID}}) {
            combo->AllowClear = false;
            combo->AddItem("(ALL)", 0);
            combo->SelectCode(code);
            if (combo->GetCDCode().isEmpty()) combo->SelectCode("(ALL)");
        }
    }
};

// The orders of a day, and how many people each still needs.
class TfrmAdvancedScheduleSummaryDetail : public TBaseOKCancelForm {
public:
    TfrmAdvancedScheduleSummaryDetail(const Whose& whose, const QDate& day) : day_(day) {
        setWindowTitle("Advanced Scheduling Orders on " + day.toString("M/d/yyyy"));
        // Only the codes are taken over from the summary. The fields here are separate ones, so
        // changing them does not change the month behind this window.
        whose_.Select(whose.branch.GetCDCode(), whose.user.GetCDCode());
    }

private:
    const QDate day_;
    // The callback reaches the grid, which is declared after this member, so the selection is made
    // in the constructor's body, when both exist.
    Whose whose_{*this, [this] { refresh(); }};
    TQORGridSQL& gridScheduleAllDate = widget("gridScheduleAllDate", new TQORGridSQL("GRID_ORDER_SCHEDULE_ALL_DATE"));

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        gridScheduleAllDate.SetEmptyText("None of these orders needs people on this day");
        gridScheduleAllDate.SetTotals({"Needed", "Assigned", "Short"});
        connect(&gridScheduleAllDate, &TQORGridSQL::doubleClicked, this, handler([this] {
            OpenScreen({.screen = "OM01",
                        .record = gridScheduleAllDate.CellText("Order ID"),
                        .detail = DateText(day_)}); // its calendar opens there, too
        }));
        recordChanges.Listen(this, "ORDER_SCHEDULE OrderMaster", [this] { refresh(); });
    }
    void FormShow() override {
        refresh();
        gridScheduleAllDate.setFocus();
    }

    void refresh() {
        // This grid expects the branch before the user; the procedure in fill expects them the
        // other way round.
        gridScheduleAllDate.RefreshSQL(QString("%1, %2, %3").arg(SQLDate(day_), whose_.branch.GetSQLText(), whose_.user.GetSQLText()));
        const int orders = gridScheduleAllDate.GetRowCount();
        status().showMessage(houseLocale.toString(orders) + (orders == 1 ? " Order" : " Orders"));
    }
};

// How many people the orders with single days need, and whether they have them.
class TfrmAdvancedScheduleSummary : public TBaseOKCancelForm {
public:
    TfrmAdvancedScheduleSummary() : TBaseOKCancelForm("AS01") { resize(1100, 690); }

private:
    Whose whose_{*this, [this] { load(); }};
    PlannerMonth& month = widget("PlannerMonthView", new PlannerMonth);
    QWidget& below = widget("pnlLegend", new QWidget);
    QLabel& lblDetails = *new QLabel;

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        menu().addItem("Refresh", [this] { load(); });
        menu().addItem("Today", [this] { show(QDate::currentDate()); });
        auto* row = new QHBoxLayout(&below);
        row->setContentsMargins(0, 0, 0, 0);
        auto* legend = new PlannerLegend(Qt::Horizontal);
        legend->add(PlannerMark::Short, "Short");
        legend->add(PlannerMark::Filled, "Full");
        row->addWidget(legend);
        row->addWidget(&lblDetails, 1, Qt::AlignCenter);

        // Clicking a day, clicking an item and browsing all lead to the same description, so the
        // text below follows the chosen day however it was reached.
        const auto select = handler([this] { describe(); });
        connect(&month, &PlannerView::timeSelected, this, select);
        connect(&month, &PlannerView::itemSelected, this, select);
        connect(&month, &PlannerView::browsed, this, select);
        const auto list = handler([this] { listOrders(); });
        connect(&month, &PlannerView::itemActivated, this, list);
        connect(&month, &PlannerView::timeActivated, this, list); // Enter, on a day that was reached with the arrows
        // Uses fill and not load, so that a change made elsewhere does not throw the user back to
        // today.
        recordChanges.Listen(this, "ORDER_SCHEDULE", [this] { fill(); });
        // When a day ends, the calendar moves to the new one only if it still stood on the day
        // that is over; a day that the user picked himself stays.
        recordChanges.Listen(this, DayOver, [this](const QString& day, QObject*) {
            if (DateText(month.date()) == day) show(QDate::currentDate());
        });
        // Starts with the orders of the user and his branch. This waits for FormCreate because a
        // change of the fields calls load, which needs the month and the label.
        whose_.Select(User.branch_id, User.ID);
    }
    void FormShow() override {
        load();
        month.setFocus();
    }

    // Reads the data and returns to today. This is also what the Refresh item and a changed branch
    // or owner do; use fill to keep the chosen day.
    void load() {
        fill();
        show(QDate::currentDate());
    }
    void show(const QDate& day) {
        month.setDate(day);
        describe();
    }

    void fill() {
        const ResultSet rows =
            db1.Query(QString("EXECUTE GRID_ORDER_SCHEDULE_ALL %1, %2").arg(whose_.user.GetSQLText(), whose_.branch.GetSQLText()));
        std::vector<PlannerItem> items;
        for (int row = 0; row < rows.rowCount(); ++row) {
            const QDateTime day = QORStrToDateTime(rows.value(row, 0));
            const auto people = [&](int column) { return QORStrToInt(rows.value(row, column)); };
            // Column 1 holds the people needed, 2 those assigned, 3 the places still open. If one
            // order needs 2 and has 3, and another needs 3 and has 1, the row says 5, 4 and 2: 3
            // places are filled, and 4 - 3 gives "1 too many".
            const int needed = people(1), places = needed - people(3); // that are filled; some may have more people
            PlannerItem item{.key = rows.value(row, 0),
                             .start = day,
                             .end = day,
                             .caption = TooMany(people(2) - places),
                             .hint = rows.value(row, 4),
                             .wholeDay = true,
                             .needed = needed,
                             .assigned = places};
            // Compares filled places and not people, so a surplus in one order does not hide a
            // shortage in another: the day above has 3 of 5 and is short.
            item.setMark(item.assigned < item.needed ? PlannerMark::Short : PlannerMark::Filled);
            items.push_back(std::move(item));
        }
        month.setItems(std::move(items));
        describe();
    }

    // Null when nothing is planned on the chosen day. The pointer leads into the month's items and
    // is good until fill replaces them.
    const PlannerItem* chosen() const {
        const int first = month.firstItemOn(month.date());
        return first < 0 ? nullptr : &month.items()[first];
    }
    void describe() {
        const PlannerItem* day = chosen();
        lblDetails.setText(
            day ? QString("%1 needed on %2").arg(houseLocale.toString(day->needed), houseLocale.toString(month.date(), "dddd, MMMM d"))
                : QString());
    }
    // A day without an item has no orders to list, so activating it does nothing. The list is
    // modal, and the summary waits until it is closed.
    void listOrders() {
        if (chosen()) TfrmAdvancedScheduleSummaryDetail(whose_, month.date()).ShowModal();
    }
};

} // namespace

void RegisterSchedulingOverview() {
    RegisterOpener("AS01", [](const Opening&) { ShowScreen<TfrmAdvancedScheduleSummary>({}); });
}
