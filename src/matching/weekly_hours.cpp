/*
 * Works out how many hours each employee found by a match still has in the tightest week of an
 * order and writes them to EmployeeMaster. The temporary table #Hours starts with one row per
 * person and a high value, which each week can only lower. Both temporary tables belong to the
 * database session, so the caller must have filled #ZMDetailTemp on this same connection.
 */
#include "matching/weekly_hours.h"

#include "controls/long_work.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/database.h"

#include <cmath>

bool WorkOutWeeklyHours(const QString& order, LongWork& work) {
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
    // Both end days count, and the span is rounded to whole weeks: Monday to Friday is 5 / 7, so 1
    // week; 3 days give 0, 18 days give 3. A missing date gives 0 as well, and the starting value
    // of 10000 then stays.
    const int weeks = start.isValid() && end.isValid() ? int(std::round((start.daysTo(end) + 1) / 7.0)) : 0;
    if (weeks > 0) // who has nothing else has the hours that he wants in each of them
        db1.Execute("UPDATE #Hours SET Hours = ISNULL((SELECT Weekly_Hour_Preference FROM EmployeeAvailability WANTS "
                    "WHERE WANTS.Employee_ID = #Hours.Employee_ID), 0) WHERE IsOccupied = 0");
    for (int week = 0; week < weeks; ++week) {
        // The last week stops at the order's end: of 18 days the third week has only 4.
        const QDate first = start.addDays(7 * week), last = std::min(first.addDays(6), end);
        // A stop leaves EmployeeMaster untouched. #Hours remains, which is why the first statement
        // drops it if it exists.
        if (!work.Step("Hours available from " + DateText(first))) return false;
        db1.Execute(
            QString("UPDATE #Hours SET Hours = WEEK.Hours FROM #Hours INNER JOIN "
                    "(SELECT Employee_ID, dbo.hours_available(%1, %2, %3, Employee_ID) AS Hours FROM #Hours WHERE IsOccupied = 1) WEEK "
                    "ON WEEK.Employee_ID = #Hours.Employee_ID WHERE WEEK.Hours < #Hours.Hours")
                .arg(QuotedStr(order), SQLDate(first), SQLDate(last)));
    }
    // Rows that already hold the right value are not written again; NULL needs its own test
    // because a comparison with it is not true.
    db1.Execute("UPDATE EmployeeMaster SET HoursAvailable = #Hours.Hours FROM EmployeeMaster INNER JOIN #Hours "
                "ON #Hours.Employee_ID = EmployeeMaster.Employee_ID "
                "WHERE EmployeeMaster.HoursAvailable IS NULL OR EmployeeMaster.HoursAvailable <> #Hours.Hours DROP TABLE #Hours");
    return true;
}
