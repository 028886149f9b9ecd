/*
 * Shows the report catalogue in a modal window, as a flat list that three check boxes narrow by
 * kind of report. A change of a box runs load, which builds a query from the ticked boxes and
 * fills the list from its result. FormCreate ticks the boxes itself, so the list is filled by the
 * same path before the window is seen.
 */
#include "printing/reports/report_list.h"

#include "controls/fields/check_box.h"
#include "database/database.h"
#include "screens/forms/form.h"
#include "screens/wait_cursor.h"

#include <QHeaderView>
#include <QTreeWidget>

namespace {

// Numbers tell whose a report is: the system's, made for this office, or written by it.
class TReportListForm : public TBForm {
public:
    TReportListForm() {
        setWindowTitle("Report List");
        resize(620, 520);
    }

private:
    QTreeWidget& ReportListView = widget("ReportListView", new QTreeWidget);
    QGroupBox& show = group("Show");
    TQORCheckbox& cbSystem = choice("cbSystem", "System Reports").left();
    TQORCheckbox& cbCustom = choice("cbCustom", "Custom Reports").left();
    TQORCheckbox& cbUser = choice("cbUser", "User Reports").left();

    Field<TQORCheckbox> choice(const char* name, const char* caption) {
        return field<TQORCheckbox>(name, caption).notSaved().onChange([this] { load(); });
    }

    void FormCreate() override {
        ReportListView.setRootIsDecorated(false);
        ReportListView.setUniformRowHeights(true);
        for (TQORCheckbox* box : {&cbSystem, &cbCustom, &cbUser}) box->SetChecked(true); // which loads them
        // Widths are measured after the ticks above, as they depend on the loaded rows. The title
        // column is left out.
        for (int column = 0; column < 2; ++column) ReportListView.resizeColumnToContents(column);
    }
    void FormShow() override { ReportListView.setFocus(); }

    void load() {
        const WaitCursor wait;
        // Each tick adds a range of numbers, joined by OR. With System and User ticked, reports
        // 120 and 100000 are listed and 60000 is not.
        QStringList shown; // all of them when nothing is ticked
        if (cbSystem.GetChecked()) shown.append("(Report_ID BETWEEN 0 AND 49999)");
        if (cbCustom.GetChecked()) shown.append("(Report_ID BETWEEN 50000 AND 99999)");
        if (cbUser.GetChecked()) shown.append("(Report_ID > 99999)");
        // The aliases become the column headings, and load reads columns 0 to 2 by position, so
        // the order here must stay.
        const ResultSet reports = db1.Query("SELECT Report_ID AS [Report ID], Report_Number AS [Report Number], Title FROM CFG_Reports" +
                                            (shown.isEmpty() ? QString() : " WHERE " + shown.join(" OR ")) + " ORDER BY Report_ID");
        ReportListView.clear();
        QStringList captions;
        for (int column = 0; column < reports.columnCount(); ++column) captions.append(reports.column(column).name);
        ReportListView.setHeaderLabels(captions);
        for (int row = 0; row < reports.rowCount(); ++row)
            new QTreeWidgetItem(&ReportListView, {reports.value(row, 0), reports.value(row, 1), reports.value(row, 2)});
    }
};

} // namespace

void ShowReportList() { TReportListForm().ShowModal(); }
