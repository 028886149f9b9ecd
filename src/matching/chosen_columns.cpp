/*
 * Gives a match three grid columns of its own choosing, lettered A to C, and keeps the choice in
 * ZMColumnMaster. WorkOut has the server compute the values and reads the chosen keys into keys_;
 * Name turns those keys into headings, formats and alignment, so WorkOut has to run first. Choose
 * shows a dialog that replaces the stored choice in one transaction. It leaves keys_ alone, so a
 * caller that gets true has to go through WorkOut and Name again before the grid shows the new
 * column.
 */
#include "matching/chosen_columns.h"

#include "controls/fields/check_box.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/column_lists.h"
#include "database/database.h"
#include "matching/search_columns.h"
#include "screens/forms/dialog_form.h"

#include <QMenu>

namespace {

QString captionOf(int number) { return QString("ChangeColumn ") + QChar('A' + number - 1); }

// Keeps references to the offered columns and the match, so both have to outlive the dialog;
// Choose builds and shows it within one expression.
class TfrmZMChangeColumn : public TBaseOKCancelForm {
public:
    TfrmZMChangeColumn(const QList<SearchColumn>& offered, const Match& match, int number)
        : TBaseOKCancelForm("ZM03"), offered_(offered), match_(match), number_(number),
          where_(QString("ZentraMATCHKey = %1 AND Column_Number = %2").arg(QuotedStr(match.key)).arg(number)) {}

private:
    ColumnLists& columns = widget("columns", new ColumnLists);
    TQORCheckbox& pdcbZMClearColumn =
        field<TQORCheckbox>("pdcbZMClearColumn", "Clear Column").onChange([this] { columns.setEnabled(!pdcbZMClearColumn.GetChecked()); });
    const QList<SearchColumn>& offered_;
    const Match& match_;
    const int number_;
    const QString where_;

    void FormCreate() override {
        columns.Offer(offered_);
        const int now = QORStrToInt(db1.ExecuteCommand("SELECT ColumnKey FROM ZMColumnMaster WHERE " + where_));
        columns.Choose(now);
        pdcbZMClearColumn.SetEn(now > 0);
        connect(&columns, &ColumnLists::activated, this, handler([this] { bSaveClick(); }));
    }
    void FormShow() override { columns.setFocus(); }

    void bSaveClick() override {
        // Null stands for an empty place: either the box is ticked or the lists have nothing
        // chosen.
        const SearchColumn* column = pdcbZMClearColumn.GetChecked() ? nullptr : columns.Chosen();
        Transaction transaction;
        // The computed values go with the old choice, so none of them can turn up under the new
        // heading. Deleting first also keeps a number from having two rows.
        for (const char* table : {"ZMColumnMaster", "ZMColumnData"}) db1.Execute(QString("DELETE FROM %1 WHERE %2").arg(table, where_));
        if (column && column->key == SearchFor::AvailabilityPercentage)
            db1.Execute("EXECUTE ZM_AVAILABILITY_PERCENT_MATCH " + QuotedStr(match_.order) + ", 1");
        if (column)
            db1.Execute(QString("INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number, ColumnKey) VALUES (%1, %2, %3)")
                            .arg(QuotedStr(match_.key))
                            .arg(number_)
                            .arg(column->key));
        // Committed before the dialog closes, because Choose then looks in the table to see
        // whether a row is left.
        transaction.commit();
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

ChosenColumns::ChosenColumns(TQORGridSQL& grid, const Match& match)
    : grid_(grid), match_(match),
      offered_(OfferedColumns(searchedEmployees, "SELECT * FROM ZMColumn WHERE Viewable > 0 ORDER BY Category, Label, ColumnKey")) {}

void ChosenColumns::WorkOut() {
    db1.Execute("EXECUTE EW_ZM_ChangeColumn " + QuotedStr(match_.key) + ", NULL, NULL");
    const ResultSet chosen =
        db1.Query("SELECT Column_Number, ColumnKey FROM ZMColumnMaster WHERE ZentraMATCHKey = " + QuotedStr(match_.key));
    // Emptied first, or a number without a row would keep the key of an earlier call. Rows
    // numbered outside 1 to 3 are passed over, as they would write beyond the array.
    std::fill_n(keys_, 3, 0);
    for (int row = 0; row < chosen.rowCount(); ++row)
        if (const int number = chosen.value(row, 0).toInt(); number >= 1 && number <= 3) keys_[number - 1] = chosen.value(row, 1).toInt();
}

// A key that matches no offered column leaves a single blank as the title and the plain
// left-aligned look, which also wipes what an earlier choice had set.
void ChosenColumns::Name() {
    for (int number = 1; number <= 3; ++number) {
        QString title = " ", domain;
        GridColumn::Align align = GridColumn::Left;
        for (const SearchColumn& column : offered_) {
            if (column.key != keys_[number - 1]) continue;
            title = column.label;
            switch (column.parts[0].kind->box) {
            case ValueKind::Money: domain = "MONEY"; [[fallthrough]];
            case ValueKind::Whole:
            case ValueKind::Decimal:
            case ValueKind::Percent: align = GridColumn::Right; break;
            case ValueKind::YesNo: domain = "YESBLANK"; break;
            default:
                if (column.parts[0].column.endsWith("Phone")) domain = "PHONE";
            }
        }
        grid_.SetColumnLook(captionOf(number), domain, align);
        grid_.SetColumnCaption(captionOf(number), title);
    }
}

void ChosenColumns::AddTo(QMenu& menu, const QString& caption, const std::function<void()>& changed) {
    for (int number = 1; number <= 3; ++number) {
        if (caption != captionOf(number)) continue;
        // The blank title of an empty column trims to nothing, so its letter stands in: Change
        // Column B... as against Change Column "Hire Date"...
        const QString title = grid_.Layout().columns[grid_.Layout().indexOf(caption)].heading().trimmed();
        menu.addAction(QString("Change Column %1...").arg(title.isEmpty() ? caption.right(1) : '"' + title + '"'), &menu,
                       handler([this, number, changed] {
                           if (Choose(number)) changed();
                       }));
    }
}

bool ChosenColumns::Choose(int number) {
    if (g_wq.NewWindow() < 0 || TfrmZMChangeColumn(offered_, match_, number).ShowModal() != QDialog::Accepted) return false;
    // An accepted dialog doesn't tell whether the column was changed or cleared; a missing row
    // does. The grid must not stay sorted by a column that is now empty.
    const bool isCleared = !db1.DoesTableRowExist(
        "ZMColumnMaster", QString("ZentraMATCHKey = %1 AND Column_Number = %2").arg(QuotedStr(match_.key)).arg(number));
    if (isCleared && grid_.IsSortedByColumn(captionOf(number))) grid_.SetQORSortOrder("3"); // by name
    return true;
}
