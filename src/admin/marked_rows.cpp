/*
 * Keeps the edits to one grid column in a map from row key to new value until saving passes each
 * entry to the writer. Double clicks, stored entries and the row colour all go by that map.
 */
#include "admin/marked_rows.h"

#include "controls/form/form_fields.h"
#include "controls/house_style.h"
#include "core/handler.h"
#include "core/sql.h"

#include <QTableView>

MarkedRows::MarkedRows(FormFields& form, const Look& look, Step step, Writer write)
    : FormPart(form), grid(form.widget(look.name, new TQORGridSQL(look.procedure))), look_(look), step_(std::move(step)),
      write_(std::move(write)) {
    QObject::connect(&grid, &TQORGridSQL::doubleClicked, &grid, handler([this] {
        if (grid.view().currentIndex().column() == grid.Layout().indexOf(QLatin1String(look_.column))) StepOn(grid.GetRow());
    }));
    grid.SetRowColour([this](int row) { return changed_.contains(grid.CellText(QLatin1String(look_.key), row)) ? house::blue : QColor(); });
}

void MarkedRows::Set(int row, const QString& value) {
    // The comparison is with the cell as it stands, not with the stored value: going from "-" to
    // "Yes" and back leaves an entry "-", which is still blue and still sent.
    if (!MayChange() || grid.CellText(QLatin1String(look_.column), row) == value) return;
    grid.SetCellText(QLatin1String(look_.column), value, row);
    changed_.insert(grid.CellText(QLatin1String(look_.key), row), value);
    grid.SetSortAllowed(false); // it would read the stored ones
    Edited();
}

void MarkedRows::Loaded(const QString& key) {
    changed_.clear();
    grid.SetSortAllowed(true);
    grid.RefreshSQL(QuotedStr(key));
}

void MarkedRows::Store(const QString& key) {
    for (auto row = changed_.cbegin(); row != changed_.cend(); ++row) write_(key, row.key(), row.value());
}

void MarkedRows::Stored(bool) {
    changed_.clear();
    grid.SetSortAllowed(true);
    // The cells already show the saved values, so a repaint is enough to take away the blue.
    grid.view().viewport()->update();
}

QString OtherAccess(const QString& access) { return access.trimmed() == "-" ? "Yes" : "-"; }
