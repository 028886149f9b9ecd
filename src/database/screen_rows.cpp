#include "database/screen_rows.h"

#include "core/screen_table.h"
#include "core/text.h"
#include "database/database.h"

const QString screenIDsQuestion =
    "SELECT ContextID, ScreenID, Fixed, Required, Visible, Position, FerrowPosition, Repeats, Description, FormName, "
    "DescriptionChangable, HelpID FROM CFG_ScreenSequence ORDER BY ContextID, Position";

void ReadScreenIDs() {
    const ResultSet found = db1.Query(screenIDsQuestion);
    std::vector<ScreenRow> rows;
    for (int row = 0; row < found.rowCount(); ++row) {
        const auto text = [&](int column) { return found.value(row, column); };
        const auto number = [&](int column) { return QORStrToInt(text(column)); };
        rows.push_back({number(0), text(1).trimmed(), number(2) != 0, number(3) == 1, number(4) != 0, number(5), number(6), number(7) != 0,
                        text(8), text(9).trimmed(), text(10), text(11)});
    }
    ScreenInfo.SetRows(std::move(rows));
}
