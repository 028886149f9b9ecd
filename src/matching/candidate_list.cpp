/*
 * Adds people to the list of a match and removes them, notes both in the audit trail, then
 * refreshes the grid and reports the change through recordChanges. Remove copies the chosen rows,
 * deletes them in blocks through removeTogether and has noteRemoved write down those who are gone.
 * RemoveRange and RangeCaption work on the rows between begin_ and the current one, in either
 * direction.
 */
#include "matching/candidate_list.h"

#include "controls/grid/grid.h"
#include "controls/long_work.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/lists/lookup_list.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <algorithm>

int CandidateList::Current() const { return grid_.GetRow(); }
int CandidateList::Last() const { return grid_.GetRowCount(); }

void CandidateList::Add() {
    const auto employee = PickRecord({.screen = "EM02"});
    if (!employee) return;
    if (grid_.SelectRow({"Employee ID"}, {employee->id})) return inform("This employee has already been qualified\r\r");
    db1.Execute(QString("IF NOT EXISTS (SELECT * FROM ZMDetail WHERE ZentraMATCHKey = %1 AND Employee_ID = %2) BEGIN "
                        "INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES (%1, %2) "
                        "EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, %2 END") // a colleague may have been quicker
                    .arg(QuotedStr(match_), QuotedStr(employee->id)));
    // The new row can be selected only after the refresh has brought it into the grid.
    refresh_();
    grid_.SelectRow({"Employee ID"}, {employee->id});
    recordChanges.Tell("ZentraMATCHSearches", match_, grid_.window()); // the library counts them
}

// All of these rows, or none.
void CandidateList::removeTogether(std::span<const Candidate> candidates) {
    QStringList people;
    for (const Candidate& candidate : candidates) people += candidate.employee;
    const QuietErrors quiet;
    Transaction transaction;
    for (const char* table : {"ZMDetail", "ZMColumnData"})
        db1.Execute(QString("DELETE FROM %1 WHERE ZentraMATCHKey = %2 AND Employee_ID IN (%3)")
                        .arg(table, QuotedStr(match_), BuildSQLInList(people)));
    transaction.commit();
}

// Each of them by name, as many in one entry as it holds.
void CandidateList::noteRemoved(std::vector<Candidate> gone) {
    // The names are read by row number further down, so this must run before the grid is
    // refreshed.
    std::ranges::sort(gone, {}, &Candidate::row);
    // 255 less 24, the length of the text with its closing zero, leaves 231 characters for the
    // names.
    constexpr int room = 255 - int(sizeof "Removed 99 Employees - ");
    QString entries;
    QStringList people;
    const auto note = [&] {
        if (people.isEmpty()) return;
        const QString what = people.size() == 1 ? QString("Removed Employee") : QString("Removed %1 Employees").arg(people.size());
        entries += QString("EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, %2 ").arg(QuotedStr(match_), QuotedStr(what + " - " + people.join(", ")));
        people.clear();
    };
    for (const auto& [employee, row] : gone) {
        const QString person = QString("%1 (%2)").arg(grid_.CellText("Employee Name", row), employee);
        // The 2 counts the comma and the space: after 200 characters a person of 29 still fits
        // (231), and one of 30 starts a new entry.
        if (people.join(", ").size() + 2 + person.size() > room) note();
        people += person;
    }
    note();
    if (!entries.isEmpty()) db1.Execute(entries);
}

// A thousand at a time, so that many can be watched and stopped. Who is gone stays gone. When a thousand fail they go
// one by one, up to him who can't: he is named. The database has them by their numbers, and is quicker so.
void CandidateList::Remove(int first, int last) {
    if (first > last) std::swap(first, last);
    // Without a current row there is nothing to remove. Past this line people gets at least one
    // entry, which the count of steps relies on.
    if (first < 1) return;
    const WaitCursor wait;
    std::vector<Candidate> people;
    for (int row = first; row <= last; ++row) people.push_back({grid_.CellText("Employee ID", row), row});
    std::ranges::sort(people, {}, &Candidate::employee);
    size_t gone = 0;
    QString failure;
    {
        size_t atOnce = 1000;
        // Rounded up: 1000 people make one step, 2500 make three.
        LongWork work("Removing candidates", int((people.size() - 1) / atOnce + 1));
        while (gone < people.size() && failure.isEmpty()) {
            const auto next = std::span(people).subspan(gone, std::min(atOnce, people.size() - gone));
            const QString name = grid_.CellText("Employee Name", next.front().row);
            if (!work.Step(name)) break;
            try {
                removeTogether(next);
                gone += next.size();
            } catch (const ESQLError& error) {
                if (next.size() == 1) failure = "Error deleting employee " + name + " from the ZentraMATCH temp tables\r\r" + error.text;
                // next is a part of people, so this reorders the vector itself, within the block
                // that failed. gone hasn't moved, so the same people come again one by one, now in
                // the order of the list.
                std::ranges::sort(next, {}, &Candidate::row);
                atOnce = 1;
            }
        }
    }
    // Removal runs from the front, so the first entries, as many as gone says, are those who were
    // removed.
    people.resize(gone);
    noteRemoved(std::move(people));
    if (!failure.isEmpty()) showError(failure);
    refresh_();
    // After removing rows 3 to 5 of 10 this is row 3; after rows 8 to 10 it is row 7, the last one
    // left.
    grid_.SetRow(std::min(first, Last()));                             // who took the place of the first one
    recordChanges.Tell("ZentraMATCHSearches", match_, grid_.window()); // the library counts them
}

void CandidateList::RemoveRange() {
    if (HasRange()) Remove(begin_, Current());
}

QString CandidateList::RangeCaption() const {
    if (!HasRange()) return "Remove From Beginning of Selection Range to Current Candidate";
    // Both ends count: from row 7 back to row 3 are 5 candidates.
    const int count = std::abs(Current() - begin_) + 1;
    return QString("Remove %1 %2 from  [%3]  to  [%4]  ")
        .arg(houseLocale.toString(count), count == 1 ? "candidate" : "candidates", grid_.CellText("Employee Name", begin_),
             grid_.CellText("Employee Name"));
}
