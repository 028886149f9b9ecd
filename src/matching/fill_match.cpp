/*
 * Runs the saved criteria of a match on the server and stores whom they find as its candidates.
 * The people found are held in the temporary table #ZMDetailTemp, which the later steps narrow or
 * widen before store copies it into ZMDetail. All of this has to happen on one connection, since a
 * temporary table belongs to its session. A stop or an error before store leaves the saved list
 * untouched, and FillMatch turns either into a message and false.
 */
#include "matching/fill_match.h"

#include "controls/long_work.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/criteria.h"
#include "database/database.h"
#include "matching/search_columns.h"
#include "matching/search_words.h"
#include "screens/records/record_changes.h"

#include <cmath>

namespace {

// For those whom a match has found so far: the hours that each has left in the busiest week of the order. Only whose
// schedule is kept here stays. False: the user has stopped it.
bool workOutWeeklyHours(const QString& order, LongWork& work) {
    // Everyone starts at 10000 hours, a figure for the weeks below to undercut. A run that is
    // stopped between weeks leaves #Hours behind, so a leftover table is dropped before the new
    // one is created.
    db1.Execute("DELETE FROM #ZMDetailTemp WHERE Employee_ID NOT IN "
                "(SELECT Employee_ID FROM EmployeeMaster WHERE IsManageSchedule = 1)"
                " IF OBJECT_ID('tempdb..#Hours') IS NOT NULL DROP TABLE #Hours"
                " CREATE TABLE #Hours (Employee_ID char(8) COLLATE DATABASE_DEFAULT NOT NULL PRIMARY KEY, Hours float, IsOccupied int)"
                " INSERT INTO #Hours (Employee_ID, Hours, IsOccupied) SELECT FOUND.Employee_ID, 10000, "
                "CASE WHEN OCCUPIED.Employee_ID IS NULL THEN 0 ELSE 1 END FROM #ZMDetailTemp FOUND "
                "LEFT JOIN OccupiedEmployee OCCUPIED ON OCCUPIED.Employee_ID = FOUND.Employee_ID");
    const ResultSet dates = db1.Query("SELECT CONVERT(varchar(10), Start_DateTime, 101), CONVERT(varchar(10), End_Estimate_Date, 101) "
                                      "FROM OrderMaster WHERE Order_ID = " +
                                      QuotedStr(order));
    const QDate start = QORStrToDate(dates.value(0, 0)), end = QORStrToDate(dates.value(0, 1));
    // Both end days count, and the weeks are rounded but never below one: 1 to 11 March is 11
    // days, 11 / 7 = 1.57, so 2 weeks; 3 days give 0.43 and are raised to 1. If either date is
    // missing there are 0 weeks, and the starting figure stays.
    const int weeks = start.isValid() && end.isValid() ? std::max(1, int(std::round((start.daysTo(end) + 1) / 7.0))) : 0;
    if (weeks > 0) // who has nothing else has the hours that he wants in each of them
        db1.Execute("UPDATE #Hours SET Hours = ISNULL((SELECT Weekly_Hour_Preference FROM EmployeeAvailability WANTS "
                    "WHERE WANTS.Employee_ID = #Hours.Employee_ID), 0) WHERE IsOccupied = 0");
    for (int week = 0; week < weeks; ++week) {
        // The last week is cut at the order's end: for 1 to 11 March the second one runs from the
        // 8th to the 11th.
        const QDate first = start.addDays(7 * week), last = std::min(first.addDays(6), end);
        if (!work.Step("Hours available from " + DateText(first))) return false;
        // A week can only lower the figure, so the least one remains: weeks with 20, 12 and 30
        // hours leave 12. Those who are not occupied are left out, as their figure is the same in
        // each week.
        db1.Execute(
            QString("UPDATE #Hours SET Hours = WEEK.Hours FROM #Hours INNER JOIN "
                    "(SELECT Employee_ID, dbo.hours_available(%1, %2, %3, Employee_ID) AS Hours FROM #Hours WHERE IsOccupied = 1) WEEK "
                    "ON WEEK.Employee_ID = #Hours.Employee_ID WHERE WEEK.Hours < #Hours.Hours")
                .arg(QuotedStr(order), SQLDate(first), SQLDate(last)));
    }
    // Writes only the figures that differ. NULL needs its own test, because a comparison with <>
    // is never true for it.
    db1.Execute("UPDATE EmployeeMaster SET HoursAvailable = #Hours.Hours FROM EmployeeMaster INNER JOIN #Hours "
                "ON #Hours.Employee_ID = EmployeeMaster.Employee_ID "
                "WHERE EmployeeMaster.HoursAvailable IS NULL OR EmployeeMaster.HoursAvailable <> #Hours.Hours DROP TABLE #Hours");
    return true;
}

QList<Criterion> criteriaOf(const QString& match) {
    QList<Criterion> criteria;
    const auto add = [&](const char* from, QString (*conditionOf)(const QString& words)) {
        // The source text has a %1 of its own, which takes the match before the text goes into the
        // outer query.
        const ResultSet rows = db1.Query(QString("SELECT Column_ID, Group_Number, Condition, DataValue FROM %1 ORDER BY Sequence")
                                             .arg(QString(from).arg(QuotedStr(match))));
        for (int row = 0; row < rows.rowCount(); ++row) {
            Criterion criterion{QORStrToInt(rows.value(row, 0)), QORStrToInt(rows.value(row, 1)), rows.value(row, 2), rows.value(row, 3)};
            // Only CONTAINS values are search expressions that need translating; each of the two
            // sources brings its own translator.
            if (criterion.condition == "CONTAINS") criterion.value = conditionOf(criterion.value);
            criteria += criterion;
        }
    };
    add("ZMCriteriaQuick WHERE ZentraMATCHKey = %1", ExtractFromPrettySearch);
    add("ZMCriteriaAdvance WHERE ZentraMATCHKey = %1 AND IsSpecialCriteria = 0", CheckAdvancedBooleanSearch);
    return criteria;
}

// Who left a division or a customer so that he shall not come back there.
void removeNotWantedBack(const MatchFilling& build) {
    // AND binds before OR: code 1 counts for the same division, codes 2 and 3 for the customer
    // whatever the division.
    db1.Execute(QString("DELETE FROM #ZMDetailTemp WHERE Employee_ID IN (SELECT Employee_ID FROM OrderAssignment "
                        "WHERE Division_ID = %1 AND DNSBCode = 1 OR Customer_ID = %2 AND DNSBCode IN (2, 3))")
                    .arg(QuotedStr(build.division), QuotedStr(build.customer)));
}

void addResponders(const QString& match) {
    db1.Execute(QString("INSERT INTO #ZMDetailTemp (Employee_ID) SELECT Employee_ID FROM ZMResponse "
                        "WHERE ZentraMATCHKey = %1 AND Employee_ID NOT IN (SELECT Employee_ID FROM #ZMDetailTemp)")
                    .arg(QuotedStr(match)));
}

void store(const MatchFilling& build) {
    QString sql;
    // Column values are deleted after the candidates, so that they go only for those who are no
    // longer listed.
    if (!build.keepsList) // candidates of branches that this user doesn't see stay for those who do
        sql = "DELETE FROM ZMDetail WHERE ZentraMATCHKey = %1 "
              "AND EXISTS (SELECT * FROM EmployeeMaster EM WHERE EM.Employee_ID = ZMDetail.Employee_ID) "
              "DELETE FROM ZMColumnData WHERE ZentraMATCHKey = %1 "
              "AND Employee_ID NOT IN (SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1) ";
    // Whoever is still listed is skipped, so nobody is entered twice and kept candidates retain
    // their row. The audit entry belongs to the same transaction as the list.
    sql += "INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) "
           "SELECT %1, Employee_ID, PercentMatch FROM #ZMDetailTemp "
           "WHERE Employee_ID NOT IN (SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1) "
           "EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, 'Executed Search Criteria'";
    Transaction transaction;
    db1.Execute(sql.arg(QuotedStr(build.match)));
    transaction.commit();
}

// False means that the user stopped it. A failed search is thrown instead, so that FillMatch can
// give a reason.
bool run(const MatchFilling& build) {
    LongWork work("ZentraMATCH");
    // Handed over as a callback, so that the hours can be worked out for those already found
    // instead of for everybody.
    const LateColumn weeklyHours{SearchFor::WeeklyHours, [&] { return workOutWeeklyHours(build.order, work); }};
    // Cleared so that errors of earlier statements aren't taken for errors of this search.
    db1.lastErrors.clear();
    if (!FindRecords(searchedEmployees, criteriaOf(build.match), work, weeklyHours)) return false;
    if (SearchError()) throw ESQLError();
    if (!build.withNotWantedBack) removeNotWantedBack(build);
    // Comes after the removal, so whoever has answered is listed even if he isn't wanted back.
    if (build.withResponders) addResponders(build.match);
    if (!work.Step("Distances and schedules")) return false;
    db1.Execute("EXECUTE QORZM_EXECUTE_SPECIALCRITERIA " + QuotedStr(build.match));
    if (!work.Step("Retrieving qualified candidates...")) return false;
    store(build);
    db1.Execute("DROP TABLE #ZMDetailTemp");
    return true;
}

} // namespace

bool FillMatch(const MatchFilling& build) {
    QString reason;
    try {
        const QuietErrors quiet; // they are told in the user's words
        if (run(build)) {
            recordChanges.Tell("ZentraMATCHSearches", build.match); // its window and the library, which counts its people
            return true;
        }
    } catch (const ESQLError& error) {
        // Without a server there is no point in explaining the search, so the error's own text is
        // shown in place of the general message.
        if (!db1.Answers()) return showError(error.text), false;
        reason = "\r\r" + WhySearchFailed(SearchError());
    } catch (const EAbort&) {
    } catch (const std::exception& error) {
        reason = QString("\r\r") + error.what();
    }
    // A stop by the user arrives here with an empty reason, whether run returned false or EAbort
    // was thrown, and the general sentence then stands alone.
    inform("ZentraMATCH criteria execution failed.\r\rCancelled by user or server transaction failed." + reason);
    return false;
}
