#include "matching/candidate_list.h"

#include "controls/grid.h"
#include "controls/long_work.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/lookup_list.h"
#include "screens/record_changes.h"
#include "screens/wait_cursor.h"

#include <QLocale>

int CandidateList::Current() const { return grid_.GetRow(); }
int CandidateList::Last() const { return grid_.GetRowCount(); }

void CandidateList::Add() {
    const auto employee = PickRecord({.screen = "EM02"});
    if (!employee) return;
    if (grid_.SelectRow({"Employee ID"}, {employee->id}))
        return inform("This employee has already been qualified\r\r");
    db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES (%1, %2) "
                        "EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, %2")
                    .arg(QuotedStr(match_), QuotedStr(employee->id)));
    grid_.RefreshSQL();
    grid_.SelectRow({"Employee ID"}, {employee->id});
    recordChanges.Tell("ZMDetail", match_, grid_.window());
}

// A hundred at a time, so that many can be watched and stopped. Who is gone stays gone.
void CandidateList::Remove(int first, int last) {
    if (first > last) std::swap(first, last);
    if (first < 1) return;
    constexpr int AtOnce = 100;
    const WaitCursor wait;
    {
        LongWork work("Removing candidates", (last - first) / AtOnce + 1);
        for (int from = first; from <= last; from += AtOnce) {
            if (!work.Step(grid_.CellText("Employee Name", from))) break;
            QStringList people;
            QString entries;
            for (int row = from; row <= std::min(last, from + AtOnce - 1); ++row) {
                const QString id = grid_.CellText("Employee ID", row);
                people += id;
                entries += QString(" EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, %2")
                               .arg(QuotedStr(match_), QuotedStr(QString("Removed Employee - %1 (%2)")
                                                                     .arg(grid_.CellText("Employee Name", row), id)));
            }
            Transaction transaction;
            for (const char* table : {"ZMDetail", "ZMColumnData"})
                db1.Execute(QString("DELETE FROM %1 WHERE ZentraMATCHKey = %2 AND Employee_ID IN (%3)")
                                .arg(table, QuotedStr(match_), BuildSQLInList(people)));
            db1.Execute(entries);
            transaction.commit();
        }
    }
    ForgetRange();
    grid_.RefreshSQL();
    grid_.SetRow(std::min(first, Last())); // who took the place of the first one
    recordChanges.Tell("ZMDetail", match_, grid_.window());
}

void CandidateList::RemoveRange() {
    if (HasRange()) Remove(begin_, Current());
}

QString CandidateList::RangeCaption() const {
    if (!HasRange()) return "Remove From Beginning of Selection Range to Current Candidate";
    const int count = std::abs(Current() - begin_) + 1;
    return QString("Remove %1 %2 from  [%3]  to  [%4]  ")
        .arg(QLocale(QLocale::English).toString(count), count == 1 ? "candidate" : "candidates",
             grid_.CellText("Employee Name", begin_), grid_.CellText("Employee Name"));
}
