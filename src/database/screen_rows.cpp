/*
 * Reads the configured sequence of screens with one query and hands all rows at once to
 * ScreenInfo, in order of context and position.
 */
#include "database/screen_rows.h"

#include "core/screen_table.h"
#include "core/text.h"
#include "database/database.h"

// ReadScreenIDs takes these columns by their position, so a change of their order here must be
// made there, too.
const QString screenIDsQuestion =
    "SELECT ContextID, ScreenID, Required, Position, Description, FormName FROM CFG_ScreenSequence ORDER BY ContextID, Position";

void ReadScreenIDs() {
    const ResultSet found = db1.Query(screenIDsQuestion);
    std::vector<ScreenRow> rows;
    for (int row = 0; row < found.rowCount(); ++row) {
        const auto number = [&](int column) { return QORStrToInt(found.value(row, column)); };
        rows.push_back(
            {number(0), found.value(row, 1).trimmed(), number(2) == 1, number(3), found.value(row, 4), found.value(row, 5).trimmed()});
    }
    ScreenInfo.SetRows(std::move(rows));
}
