/*
 * Fills a field with what the user picks from a list. For a single text, PickValue shows a grid
 * fed by a stored procedure, and fill writes the answer into the field; salutations come from a
 * query and pickItem instead. For several codes, checkCodes shows a grid with ticks and writes the
 * ticked codes back, joined by "/". Both grids are opened only if g_wq.NewWindow gives no negative
 * number, and a dialog that isn't accepted leaves the field as it was.
 */
#include "screens/pick_lists.h"

#include "controls/grid.h"
#include "controls/grid_model.h"
#include "controls/lookup_dialog.h"
#include "controls/panel.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "screens/dialog_form.h"
#include "screens/list_form.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QInputDialog>
#include <QTableView>

namespace {

class TfrmLookUp : public TBaseViewGridForm {
public:
    TfrmLookUp(const PickList& list, const QString& current)
        : TBaseViewGridForm(list.screen), list_(list), current_(current) {}
    // Empty after Clear. As that counts as accepted, PickValue can tell it from a dialog that was
    // merely closed.
    QString FCode;

private:
    void FormCreate() override {
        TBaseViewGridForm::FormCreate();
        menu().RefreshMenu()->setVisible(false);
        menu().addItem(QStringLiteral("Clear"), [this] { choose({}); });
        viewGridSQL().SetQORSQLProcedure(QString::fromLatin1(list_.procedure));
        viewGridSQL().SetQORSQLParameters(list_.parameters);
        viewGridSQL().SetSaveCurrentSortOrder(false);
        resize(640, 480);
    }

    void FormShow() override {
        TBaseViewGridForm::FormShow();
        setWindowTitle(list_.caption);
        const WaitCursor wait;
        viewGridSQL().RefreshSQL();
        ShowCount(QStringLiteral("Item"), QStringLiteral("Items"));
        // A leading "*" in the field is no part of the code and would keep it from matching column
        // 1. Upper and lower case don't matter; if several rows match, the last is selected, and
        // without a match the grid's row is left alone.
        const QString code = CodeOf(current_.startsWith(u'*') ? current_.mid(1) : current_);
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (viewGridSQL().CellAt(1, row).compare(code, Qt::CaseInsensitive) == 0) viewGridSQL().SetRow(row);
        viewGridSQL().view().setFocus();
    }

    void mnuSelectClick() override {
        const TQORGridSQL& grid = viewGridSQL();
        // The dialog stays open here: an empty code passed on would look like Clear.
        if (grid.GetRowCount() == 0 || grid.CellAt(1).isEmpty()) return;
        // A row "RN", "Nurse" gives "RN" on the two screens named here and "RN - Nurse" on others.
        // A list of one column and the entry "(ALL)" have no description to add.
        const bool codeOnly = StringInArray(GetScreenID(), {QStringLiteral("BC01"), QStringLiteral("IO02")}) ||
                              grid.model().columnCount() < 2 || grid.CellAt(1) == QLatin1String("(ALL)");
        choose(codeOnly ? grid.CellAt(1) : grid.CellAt(1) + QStringLiteral(" - ") + grid.CellAt(2));
    }

    void choose(const QString& code) {
        FCode = code;
        setResult(Accepted);
        close();
    }

    PickList list_;
    QString current_;
};

// Tick the codes; a specialty also has its years of experience.
class TSvcArea : public TBaseOKCancelForm {
    TQORGridSQL& grid = widget("viewgridSQL", new TQORGridSQL);

public:
    TSvcArea(const QString& codes, const QList<Specialty>* specialties, const QString& employeeID)
        : TBaseOKCancelForm("IO03"), specialties_(specialties), employeeID_(employeeID) {
        // "RN/ LPN" gives "RN" and "LPN"; the blanks must go, or the codes wouldn't match the
        // grid's.
        for (const QString& code : codes.split(u'/', Qt::SkipEmptyParts)) initial_.append(code.trimmed());
    }

    // Column 1 holds the tick, 2 the code and 3 the years, which stay empty for service areas.
    // Rows count from 1.
    QList<Specialty> Checked() const {
        QList<Specialty> checked;
        for (int row = 1; row <= grid.GetRowCount(); ++row)
            if (isChecked(row)) checked.append({grid.CellAt(2, row), specialties_ ? grid.CellAt(3, row) : QString()});
        return checked;
    }

private:
    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        menu().addItem(QStringLiteral("Refresh"), [this] { search(); });
        menu().addItem(QStringLiteral("Clear"), [this] {
            grid.SetCheckbox({}, false);
            grid.view().setFocus();
        });
        grid.SetQORSQLProcedure(specialties_ ? QStringLiteral("GRID_LOOKUP_SPECIALTY")
                                             : QStringLiteral("GRID_LOOKUP_SERVICEAREA"));
        grid.SetQORSQLParameters(specialties_ ? QuotedStr(employeeID_) : QStringLiteral("T"));
        // For service areas a double click saves at once. For specialties it corrects the years,
        // and only of a ticked row, since others aren't handed back.
        connect(&grid, &TQORGridSQL::doubleClicked, this, handler([this] {
            if (!specialties_)
                bSaveClick();
            else if (isChecked(grid.GetRow()))
                askYears(grid.GetRow());
        }));
        connect(&grid, &TQORGridSQL::checked, this, [this](int row, int, bool on) {
            if (on && specialties_) runHandler([&] { askYears(row); });
        });
        resize(640, 480);
    }

    void FormShow() override {
        TBaseOKCancelForm::FormShow();
        search();
    }

    // Sets the ticks from the codes the dialog was opened with, so Refresh also undoes what was
    // ticked or cleared since.
    void search() {
        const WaitCursor wait;
        grid.RefreshSQL();
        const QString select = QStringLiteral("Select"), years = QStringLiteral("Years");
        for (int row = 1; row <= grid.GetRowCount(); ++row) {
            const QString code = grid.CellAt(2, row);
            grid.SetCellText(select,
                             initial_.contains(code, Qt::CaseInsensitive) ? QStringLiteral("1") : QStringLiteral("0"),
                             row);
            if (!specialties_) continue;
            // A specialty that the caller didn't pass keeps the years that the query brought.
            for (const Specialty& specialty : *specialties_)
                if (specialty.code == code) grid.SetCellText(years, specialty.years, row);
        }
        setWindowTitle(QStringLiteral("%1 %2 codes")
                           .arg(grid.GetRowCount())
                           .arg(specialties_ ? QStringLiteral("Specialty") : QStringLiteral("Service Area")));
        grid.view().setFocus();
    }

    bool isChecked(int row) const { return grid.CellAt(1, row) == u'1'; }

    void askYears(int row) {
        const QString years = QStringLiteral("Years");
        bool ok = false;
        const QString answer =
            QInputDialog::getText(this, QStringLiteral("Specialty Experience"),
                                  QStringLiteral("Please enter the years of %1 experience").arg(grid.CellAt(4, row)),
                                  QLineEdit::Normal, grid.CellText(years, row), &ok);
        // Cancel keeps the old years and the tick. Otherwise the answer is stored with two
        // decimals and never below zero: "4.5" becomes "4.50", "-3" and "abc" become "0.00".
        if (ok) grid.SetCellText(years, QString::number(std::max(0.0, StrToFloatDef(answer, 0)), 'f', 2), row);
    }

    QStringList initial_;
    // Null means service areas, and the whole dialog goes by that. The list belongs to the caller
    // and must outlive the dialog.
    const QList<Specialty>* specialties_;
    QString employeeID_;
};

// True after Save.
bool checkCodes(TQORPanel& codes, QList<Specialty>* specialties, const QString& employeeID = {}) {
    // Returns before the dialog is made, so neither the field nor the list has changed.
    if (g_wq.NewWindow() < 0) return false;
    TSvcArea dialog(codes.GetEditText(), specialties, employeeID);
    if (dialog.ShowModal() != QDialog::Accepted) return false;
    const QList<Specialty> checked = dialog.Checked();
    QStringList texts;
    for (const Specialty& specialty : checked) texts.append(specialty.code);
    // Field and list are written together after Save, so they hold the same codes in the same
    // order. If nothing is ticked, both end up empty.
    codes.SetEditText(texts.join(u'/'));
    if (specialties) *specialties = checked;
    return true;
}

void fill(TQORPanel& field, const PickList& list) {
    // Tests whether there is an answer, not whether it has text: an empty one must still clear the
    // field.
    if (const auto text = PickValue(list, field.GetEditText())) field.SetEditText(*text);
}

} // namespace

std::optional<QString> PickValue(const PickList& list, const QString& current) {
    if (g_wq.NewWindow() < 0) return {};
    TfrmLookUp dialog(list, current);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.FCode;
}

void LookupTitle(TQORPanel& title) {
    fill(title, {.procedure = "GRID_LOOKUP_LITERAL", .parameters = QStringLiteral("'IO_Title'")});
}

void LoadEmailAddresses(TQORPanel& address, const QString& orderID) {
    fill(address, {.procedure = "GRID_vwGetEmailAddressesForWEB", .parameters = QuotedStr(orderID)});
}

void LookupSalutation(TQORPanel& salutation) {
    const QStringList all = db1.Query(QStringLiteral("SELECT Literal FROM io_salutation")).texts();
    const QString chosen =
        pickItem(&salutation, QStringLiteral("Lookup Selection"), all, salutation.GetEditText(), true);
    // A null string leaves the field alone, while one that is merely empty is written to it.
    if (!chosen.isNull()) salutation.SetEditText(chosen);
}

void LookUpServiceArea(TQORPanel& codes) { checkCodes(codes, nullptr); }

bool LookUpSpecialty(TQORPanel& codes, QList<Specialty>& specialties, const QString& employeeID) {
    return checkCodes(codes, &specialties, employeeID);
}
