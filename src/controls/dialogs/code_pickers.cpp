/*
 * Lets the user pick from a list, filled by a stored procedure or from given texts, and puts the
 * choice into a field. ListDialog holds the grid and its count; RowDialog returns one row as text,
 * CodesDialog the ticked codes joined by slashes. The functions at the end choose the list, run
 * the dialog modally and write to the field only after it was accepted. Their result tells whether
 * that happened.
 */
#include "controls/dialogs/code_pickers.h"

#include "controls/fields/link_edit.h"
#include "controls/form/field_dialog.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "core/house_locale.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"

#include <QInputDialog>
#include <QLabel>
#include <QPushButton>
#include <QStringList>

namespace {

// A list with its number of rows below and buttons that decide.
class ListDialog : public FieldDialog {
public:
    // Height is 190 plus 25 a row: 10 rows make 440, while 4 or fewer stay at 300 and 18 or more
    // at 640.
    ListDialog(QWidget* parent, const char* name, const RowLookup& lookup)
        : FieldDialog(parent, name, lookup.caption), grid(widget("viewGridSQL", new TQORGridSQL)), count_(widget("lblCount", new QLabel)) {
        grid.SetSaveCurrentSortOrder(false);
        if (lookup.procedure.isEmpty())
            list(lookup.items);
        else
            grid.SetQORSQLProcedure(lookup.procedure);
        grid.SetQORSQLParameters(lookup.parameters);
        refresh();
        // As wide as its columns; a short list needs no high window.
        resize(std::clamp(sizeHint().width(), 520, 900), std::clamp(190 + 25 * grid.GetRowCount(), 300, 640));
    }

    void refresh() {
        grid.RefreshSQL();
        const int rows = grid.GetRowCount();
        count_.setText(houseLocale.toString(rows) + (rows == 1 ? " Item" : " Items"));
        grid.setFocus();
    }

private:
    // Codes stand in a column of their own; the last one, which is not seen, holds the item's place.
    void list(const QStringList& items) {
        // One item without " - " is enough to show them all in a single column.
        const bool codes = std::all_of(items.begin(), items.end(), [](const QString& item) { return item.contains(" - "); });
        QList<QStringList> rows;
        for (const QString& item : items) {
            const QStringList texts = codes ? QStringList{SplitCode(item).code, SplitCode(item).description} : QStringList{item};
            // The size before the append is the item's place in the original list, which stays
            // with the row whatever the order shown.
            rows.append(texts + QStringList(QString::number(rows.size())));
        }
        grid.SetQORSQLProcedure(codes ? "LOOKUP_CODES" : "LOOKUP_ITEMS");
        grid.SetRows(ResultSet::ofTexts(codes ? QStringList{"Code", "Description", "Item"} : QStringList{"Description", "Item"}, rows));
    }

public:
    TQORGridSQL& grid;

private:
    QLabel& count_;
};

// Takes one row by button or double click. Clear accepts with an empty text, whereas Close
// rejects; pickRow keeps the two apart.
class RowDialog : public ListDialog {
public:
    RowDialog(QWidget* parent, const RowLookup& lookup)
        : ListDialog(parent, "frmLookUp", lookup), firstColumnOnly_(lookup.firstColumnOnly), items_(lookup.items) {
        // A leading asterisk is no part of the text to look for.
        const QString current = lookup.current.startsWith(u'*') ? lookup.current.mid(1) : lookup.current;
        // Rows count from 1. The first match is selected, whatever its case; without one the
        // selection is left alone.
        for (int row = 1; row <= grid.GetRowCount(); ++row)
            if (textOf(row).compare(current, Qt::CaseInsensitive) == 0) {
                grid.SetRow(row);
                break;
            }
        button("Select", [this] { select(); });
        button("Clear", [this] { finish({}); }).setEnabled(lookup.mayClear);
        button("Print Grid", [this] { grid.PrintGridClick(); }).setEnabled(grid.MayPrint());
        button("Close", [this] { reject(); });
        connect(&grid, &TQORGridSQL::doubleClicked, this, [this] { select(); });
    }

    QString result;

private:
    QString textOf(int row) const { // by which the current one is known
        // Given items are compared in full, as they were before being split into columns; rows of
        // a procedure by their first column.
        return items_.isEmpty() ? grid.CellAt(1, row) : items_.value(grid.CellText("Item", row).toInt());
    }

    void select() {
        const QString first = grid.CellAt(1);
        // Without a text in the first column there is nothing to take, and the dialog stays open.
        if (first.isEmpty()) return;
        if (!items_.isEmpty()) return finish(textOf(0));
        // Otherwise the second column is added as the description. "(ALL)" stands without one.
        const bool alone = firstColumnOnly_ || grid.model().columnCount() < 2 || first == "(ALL)";
        finish(alone ? first : CodeDashDescription(first, grid.CellAt(2)));
    }

    void finish(const QString& text) {
        result = text;
        accept();
    }

    bool firstColumnOnly_;
    QStringList items_;
};

// Ticked codes; their years are asked for when there are any.
class CodesDialog : public ListDialog {
public:
    // A null years means service areas: another procedure, and no questions about years. Otherwise
    // the map must outlive the dialog, which reads it in mark and refills it in codes.
    CodesDialog(QWidget* parent, const QString& codes, SpecialtyYears* years, const QString& employeeID)
        : ListDialog(parent, "SvcArea",
                     {.caption = {},
                      .procedure = years ? "GRID_LOOKUP_SPECIALTY" : "GRID_LOOKUP_SERVICEAREA",
                      .parameters = years ? QuotedStr(employeeID) : "'T'"}),
          years_(years) {
        mark(codes);
        connect(&grid, &TQORGridSQL::checked, this, [this](int row, int, bool on) {
            if (on && years_) askYears(row);
        });
        // Without years a double click saves; with them it asks again for the years of a ticked
        // row.
        connect(&grid, &TQORGridSQL::doubleClicked, this, [this] {
            if (!years_)
                accept();
            else if (grid.CellText("Select") == "1")
                askYears(grid.GetRow());
        });
        button("Save", [this] { accept(); });
        button("Clear", [this] { grid.SetCheckbox({}, false); });
        // Returns to the codes the dialog was opened with; ticks made since then are not kept.
        button("Refresh", [this, codes] {
            refresh();
            mark(codes);
        });
        button("Close", [this] { reject(); });
    }

    // Builds the text from the ticked rows, "A/B" for two, and refills the caller's years to
    // match. To be called after acceptance only: the map is emptied first, and a cancelled dialog
    // must leave it as it was. A code that the grid does not list drops out.
    QString codes() const {
        if (years_) years_->clear();
        QStringList codes;
        for (int row = 1; row <= grid.GetRowCount(); ++row) {
            if (grid.CellText("Select", row) != "1") continue;
            codes.append(grid.CellText("Code", row));
            if (years_) years_->insert(codes.last(), grid.CellText("Years", row));
        }
        return codes.join(u'/');
    }

private:
    void mark(const QString& codes) {
        setWindowTitle((years_ ? "%1 Specialty codes" : QString("%1 Service Area codes")).arg(grid.GetRowCount()));
        QStringList wanted;
        // " ab/CD/" is read as AB and CD, so blanks, case and a stray slash do not matter.
        for (const QString& code : codes.split(u'/', Qt::SkipEmptyParts)) wanted.append(code.trimmed().toUpper());
        for (int row = 1; row <= grid.GetRowCount(); ++row) {
            const QString code = grid.CellText("Code", row);
            grid.SetCellText("Select", wanted.contains(code.toUpper()) ? "1" : "0", row);
            if (years_ && years_->contains(code)) grid.SetCellText("Years", years(years_->value(code)), row);
        }
        grid.SelectRow({"Select"}, {"1"}); // a long list begins with one that is ticked
    }

    void askYears(int row) {
        const QString answer = QInputDialog::getText(
            this, "Specialty Experience", QString("Please enter the years of %1 experience").arg(grid.CellText("Description", row)),
            QLineEdit::Normal, grid.CellText("Years", row));
        // Cancel gives a null string and keeps the former years.
        if (!answer.isNull()) grid.SetCellText("Years", years(answer), row);
    }

    // Keeps two decimals and nothing below zero: 3.5 becomes "3.50", -1 becomes "0.00".
    static QString years(const QString& text) { return QString::number(std::max(0.0, QORStrToFloat(text)), 'f', 2); }

    SpecialtyYears* years_;
};

// A cleared choice counts as picked: the field is emptied and the result is true. Cancelling
// leaves the field untouched.
bool fill(TQORxEdit& edit, const RowLookup& lookup) {
    const std::optional<QString> picked = pickRow(&edit, lookup);
    if (picked) edit.SetEditText(*picked);
    return picked.has_value();
}

// The table goes into the parameters as it stands, so callers write the SQL quotes themselves.
bool fillWithText(TQORxEdit& edit, const char* table) {
    return fill(edit, {.procedure = "GRID_LOOKUP_LITERAL", .parameters = table, .current = edit.GetEditText(), .firstColumnOnly = true});
}

} // namespace

std::optional<QString> pickRow(QWidget* parent, const RowLookup& lookup) {
    RowDialog dialog(parent, lookup);
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.result) : std::nullopt;
}

// An empty result means that nothing was chosen, as Clear is disabled here.
QString pickItem(QWidget* parent, const QString& caption, const QStringList& items, const QString& current) {
    return pickRow(parent, {.caption = caption, .items = items, .current = current, .mayClear = false}).value_or(QString());
}

bool LookupTitle(TQORxEdit& edit) { return fillWithText(edit, "'IO_Title'"); }
bool LookupSalutation(TQORxEdit& edit) { return fillWithText(edit, "'IO_Salutation'"); }
bool LookUpCreditSource(TQORxEdit& edit) { return fillWithText(edit, "'IO_CreditSource'"); }

bool LoadEmailAddresses(TQORLinkEdit& edit, const QString& orderID) {
    return fill(edit, {.procedure = "GRID_vwGetEmailAddressesForWEB",
                       .parameters = QuotedStr(orderID),
                       .current = edit.GetEditText(),
                       .firstColumnOnly = true});
}

// The codes are read while the dialog still exists, and with them the years are filled.
static bool pickCodes(TQORxEdit& edit, SpecialtyYears* years, const QString& employeeID) {
    CodesDialog dialog(&edit, edit.GetEditText(), years, employeeID);
    if (dialog.exec() != QDialog::Accepted) return false;
    edit.SetEditText(dialog.codes());
    return true;
}

bool LookUpServiceArea(TQORxEdit& edit) { return pickCodes(edit, nullptr, {}); }

bool LookUpSpecialty(TQORxEdit& edit, SpecialtyYears& years, const QString& employeeID) { return pickCodes(edit, &years, employeeID); }
