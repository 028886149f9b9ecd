/*
 * Finds screens in one global list and steps from a screen to its neighbour by position number.
 * The pointers handed out lead into rows_, so they hold only until SetRows replaces the list.
 */
#include "core/screen_table.h"

#include <algorithm>

TScreenSequence ScreenInfo;

template <typename Test>
static const ScreenRow* first(const std::vector<ScreenRow>& rows, Test test) {
    const auto found = std::find_if(rows.begin(), rows.end(), test);
    return found == rows.end() ? nullptr : &*found;
}

void TScreenSequence::SetRows(std::vector<ScreenRow> rows) { rows_ = std::move(rows); }

const ScreenRow* TScreenSequence::Find(const QString& screenID) const {
    return first(rows_, [&](const ScreenRow& row) { return row.ScreenID.compare(screenID, Qt::CaseInsensitive) == 0; });
}

const ScreenRow* TScreenSequence::step(const QString& screenID, int by) const {
    const ScreenRow* from = Find(screenID);
    if (!from || from->Position + by < 1) return nullptr;
    return first(rows_, [&](const ScreenRow& row) {
        // Gaps aren't bridged: from position 3 the next step is a required 4 in the same context,
        // or nothing.
        return row.Required && row.ContextID == from->ContextID && row.Position == from->Position + by;
    });
}
