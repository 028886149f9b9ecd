/*
 * Shows and prints, in a modal window, the days on which one assignment works. FormShow reads the
 * names for the titles, fills the grid and ends in showDays, which rewrites the dates for reading,
 * selects the next working day and counts the rows. The Save item is hidden, as nothing is changed
 * here.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/scheduling/schedule_windows.h"
#include "screens/forms/dialog_form.h"

#include <QAction>
#include <QLabel>

namespace {

// The days on which an assignment works, to be read and printed.
class TfrmAdvancedScheduleAssignment : public TBaseOKCancelForm {
public:
    explicit TfrmAdvancedScheduleAssignment(const QString& assignment) : TBaseOKCancelForm("OA02"), assignment_(assignment) {
        lblTitle.setProperty("heading", true);
        // The rows must stay in the order in which they were read: showDays finds the next day by
        // its position, and leaves text such as "Thu 3/04" in the cells, which does not sort by
        // date.
        gridAssignment.SetSortAllowed(false);
        gridAssignment.SetSaveCurrentSortOrder(false);
    }
    // The assignment's own screen has the same screen ID with the bare assignment ID as its key.
    // The prefix keeps this window from being taken for it when the open forms are searched.
    QString Key() const override { return "DAYS " + assignment_; }

private:
    const QString assignment_;
    QLabel& lblTitle = widget("lblTitle", new QLabel);
    TQORGridSQL& gridAssignment = widget("gridAssignment", new TQORGridSQL("GRID_LIST_ADVANCED_SCHEDULE"));
    QLabel& lblDayCount = widget("lblDayCount", new QLabel);

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        gridAssignment.SetEmptyText("No day is scheduled");
        menu().addItem("Print Grid", [this] { gridAssignment.PrintGridClick(); });
    }

    void FormShow() override {
        const ResultSet about = db1.Query("SELECT EM.First_Name, EM.Last_Name, CM.Customer_Name, DV.Division_Name, OA.ORDER_ID "
                                          "FROM EmployeeMaster EM, CustomerMaster CM, DivisionMaster DV, OrderAssignment OA "
                                          "WHERE OA.Customer_ID = CM.Customer_ID AND OA.Division_ID = DV.Division_ID "
                                          "AND OA.EMPLOYEE_ID = EM.EMPLOYEE_ID AND OA.ASSIGNMENT_ID = " +
                                          QuotedStr(assignment_));
        const auto text = [&](int column) { return about.value(0, column).trimmed(); };
        const QString place = text(2) + " - " + text(3), name = text(0) + ' ' + text(1);
        setWindowTitle(name + " Assignment");
        lblTitle.setText(place);
        gridAssignment.setWindowTitle("  " + name + " at " + place); // on paper
        gridAssignment.RefreshSQL(QuotedStr(assignment_));
        gridAssignment.SetColumnCaption("Schedule", QString("Schedule for Order %1 Assignment %2").arg(text(4), assignment_));
        showDays();
        gridAssignment.setFocus();
    }

    // Needs a freshly filled grid, as the dates that it writes back have lost their year. Rows
    // count from 1 and are taken to ascend by date.
    void showDays() {
        const int days = gridAssignment.GetRowCount();
        int past = 0;
        for (int row = 1; row <= days; ++row) {
            const QDate day = QORStrToDate(gridAssignment.CellText("Date", row));
            gridAssignment.SetCellText("Date", houseLocale.toString(day, "ddd M/dd"), row);
            if (day < QDate::currentDate()) past = row;
        }
        // With five days of which two are over, past is 2 and row 3 is selected; today is not over
        // yet. When all are over, or there are none, past equals days and the selection is left
        // alone.
        if (past < days) gridAssignment.SetRow(past + 1); // when he works next
        lblDayCount.setText(houseLocale.toString(days) + (days == 1 ? " day" : " days"));
    }
};

} // namespace

void ShowDaysOfAssignment(const QString& assignment) { TfrmAdvancedScheduleAssignment(assignment).ShowModal(); }
