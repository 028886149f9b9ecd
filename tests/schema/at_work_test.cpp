/*
 * Moves the local time zone by whole days, so that the database sees yesterday, today or tomorrow,
 * and checks what it tells of people and orders as those days come. The first test puts a table of
 * queries, each with its answer before and after he has left, so that none disagrees about his
 * last day. The others follow an order's status and the stored counts. A test that moves the clock
 * does so before it connects and writes its dates, and after a move it runs the login procedure
 * before it reads.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace {

// Moves the database's clock by whole days, until the test is over.
class Calendar {
public:
    // The flag is kept beside the text because an empty TZ and none at all are put back
    // differently.
    Calendar() : m_zone(std::getenv("TZ") ? std::getenv("TZ") : ""), m_hadZone(std::getenv("TZ")) {}
    ~Calendar() {
        m_hadZone ? setenv("TZ", m_zone.c_str(), 1) : unsetenv("TZ");
        tzset();
    }
    void turnTo(int day) { // -1, 0 or 1 from today
        // POSIX counts the offset westward, so the sign is turned: day 1 gives DAY-24, a clock 24
        // hours ahead of UTC, and day -1 gives DAY24. POSIX allows no more than 24 hours, hence
        // the range.
        setenv("TZ", ("DAY" + std::to_string(-24 * day)).c_str(), 1);
        tzset();
    }

private:
    std::string m_zone;
    bool m_hadZone;
};

struct Place {
    const char* name;
    const char* question; // the first row of the answer
    const char* column;   // none: whether there is a row
    // What answer() gives while he works and once he has left. An empty text is an expected value
    // too; a missing row reads "nobody" instead.
    const char *at, *gone;
    bool onWorkingDays = false; // elsewhere he is off
};

// Wherever somebody reads who is at work.
const Place places[] = {
    {"his record", "SELECT Assignment_Active_Count AS N FROM EmployeeMaster", "N", "1", "0"},
    {"the order's record", "SELECT Quantity_Active_Count AS N FROM OrderMaster WHERE Order_ID = 'O0000001'", "N", "1", "0"},
    {"the order's state", "SELECT Status FROM OrderMaster WHERE Order_ID = 'O0000001'", "Status", "2", "1"},
    {"employees", "EXEC GRID_LOOKUP_EMPLOYEE '2', 'Smith'", "On Assignment", "Yes", ""},
    {"assignments", "EXEC GRID_LOOKUP_ASSIGNMENT '2'", nullptr, "1", "0"},
    {"until when", "SELECT * FROM AssignmentInList LISTED INNER JOIN EmployeeMaster EM ON EM.CALC_Estimated_End = LISTED.[Estimated End]",
     nullptr, "1", "0"},
    {"orders", "EXEC GRID_LOOKUP_ORDER '13'", "Assigned", "1", "0"},
    {"the order's people", "EXEC GRID_OrderAssignment '2', 'O0000001'", "Active", "Yes", ""},
    {"his assignments", "EXEC GRID_vwEmployeeAssignment '2', 'E0000001'", "Active", "Yes", ""},
    {"the customer's assignments", "SELECT * FROM AssignmentOfCustomer", "Active", "Yes", ""},
    {"quick lookup", "EXEC GRID_LOOKUP_ALL '2', ')A'", nullptr, "1", "0"},
    {"key figures", "EXEC GRID_PERFORMANCE_SNAPSHOT 'CASE Description WHEN ''People on assignment'' THEN 0 ELSE 1 END'", "Value", "1.0000",
     "0.0000"},
    {"hours entry", "EXEC GRID_EM_ASSIGNMENT_VIEW '2', 'E0000001'", "Ended", "0", "1"},
    {"matches", "SELECT * FROM OccupiedEmployee", nullptr, "1", "0"},
    {"is he free for another order?", "SELECT dbo.why_not_free('O0000002', 0, 'E0000001', GETDATE(), 480) AS Reason", "Reason",
     "Works by the week for order O0000001", "NULL"},
    {"what a customer is told", "SELECT LEFT(Told, 15) AS Told FROM WhenAvailable", "Told", "Available after", "Available now"},
    {"is he on this order?", "EXEC EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'", "Assignment_Active_Count", "1", "0"},
    {"his calendar",
     "CREATE TABLE #Item (keyfield int, starttime datetime, endtime datetime, a varchar(max), b varchar(max), c varchar(max), d "
     "varchar(max), e varchar(max), f varchar(max), kind varchar(20), ema int, caption char(1)) INSERT INTO #Item EXEC "
     "EM_SELECT_MICRO_AVAIL 'E0000001' SELECT * FROM #Item WHERE kind = 'eaAssigned' AND CONVERT(date, starttime) = CONVERT(date, "
     "GETDATE()) DROP TABLE #Item",
     nullptr, "1", "0", true},
    {"the customer's calendar", "DECLARE @Day datetime = CONVERT(date, GETDATE()) EXEC GRID_CUSTOMER_PLANNER 'C0000001', @Day, @Day",
     "Assigned", "1", "0", true},
};

// Looks the column up by name, since each query has its own layout. A missing column or row gives
// words that no place expects, so the comparison fails and shows the cause.
std::string answer(Client& client, const Place& place) {
    const auto rows = client.rows(place.question);
    if (!place.column) return rows.empty() ? "0" : "1";
    const auto column = std::find(client.columns.begin(), client.columns.end(), place.column);
    if (column == client.columns.end()) return "no such column";
    return rows.empty() ? "nobody" : rows[0][column - client.columns.begin()];
}

} // namespace

// Notice is given for the next day, his last one. Nobody writes anything from then on: somebody logs in.
TEST(AtWork, IsToldEverywhereUntilTheLastDayIsOver) {
    const TestDatabase seed;
    Calendar calendar;
    // Set back before anything is written: GETDATE() + 1 below is the real today.
    calendar.turnTo(-1);
    Client client(seed.file());
    hireAnn(client);
    // The second order is the one that a place above asks about. His work is planned for 60 more
    // days, so only the notice can end it during the test.
    client.rows(R"(
        UPDATE OrderMaster SET Start_DateTime = GETDATE() - 30, End_Estimate_Date = CONVERT(date, GETDATE() + 60), Schedule_Weekly_Hours = 40
        INSERT INTO OrderMaster (Order_ID, Division_ID, Status, Quantity_Needed) VALUES ('O0000002', 'D0000001', '3', 0)
        UPDATE OrderAssignment SET Start_DateTime = GETDATE() - 30, End_Estimate_Date = CONVERT(date, GETDATE() + 60), Schedule_Weekly_Hours = 40
        INSERT INTO EmployeeAvailability (Employee_ID, First_Date_Available, Weekly_Hour_Preference) VALUES ('E0000001', GETDATE() - 40, 40))");
    // Cuts the report's query out of its stored text, from the first SELECT up to, but without,
    // the first semicolon, and puts the quoted '(ALL)' where :Branch stands.
    const std::string report =
        client.value("SELECT SUBSTRING(Text, CHARINDEX('SELECT', Text), CHARINDEX(';', Text) - CHARINDEX('SELECT', Text)) FROM "
                     "(SELECT REPLACE(CONVERT(varchar(max), File_Data), ':Branch', '''(ALL)''') AS Text FROM CFG_Reports WHERE "
                     "Report_Number = 'OM100') PAPER");
    const std::string search =
        client.value("SELECT 'SELECT * FROM ' + SearchTable + ' WHERE ' + JoinClause FROM ZMColumn WHERE ColumnKey = 315");
    const auto allSay = [&](bool isAtWork) {
        client.rows("EXEC QORWKS_CLIENT_DBCONNECT");
        // 1 January 1900 was a Monday, so the remainder runs from 0 for Monday to 6 for Sunday. It
        // is one digit, so comparing it as text works: "4" is a Friday, "5" a Saturday.
        const bool isWorkingDay = client.value("SELECT DATEDIFF(day, '01/01/1900', GETDATE()) % 7") < "5";
        for (const Place& place : places) {
            if (place.onWorkingDays && !isWorkingDay) continue;
            EXPECT_EQ(answer(client, place), isAtWork ? place.at : place.gone) << place.name;
        }
        for (const std::string& list : {report, search}) EXPECT_EQ(client.rows(list).size(), isAtWork ? 1u : 0u) << list;
    };
    allSay(true);
    // The end is stored with a day still to go, and that day itself counts as worked: he is gone
    // only after turnTo(1).
    client.rows("UPDATE OrderAssignment SET End_Actual_Date = CONVERT(date, GETDATE() + 1), End_Actual_Reason = 'AC'");
    {
        SCOPED_TRACE("after his notice");
        allSay(true);
    }
    calendar.turnTo(0);
    {
        SCOPED_TRACE("on his last day");
        allSay(true);
    }
    calendar.turnTo(1);
    SCOPED_TRACE("the day after");
    allSay(false);
}

// An order that is to be closed some day stays among the others, and takes people, until then.
TEST(AtWork, AnOrderIsClosedWhenItsDayComes) {
    const TestDatabase seed;
    Calendar calendar;
    calendar.turnTo(-1);
    Client client(seed.file());
    hireAnn(client);
    client.rows("UPDATE OrderMaster SET Status = '4', End_Actual_Date = CONVERT(date, GETDATE() + 1), End_Actual_Reason = 'CAN'");
    // Closing with a date ahead keeps the reason, but the status reads 2 until the login on that
    // date makes it 4. An order is closed on its end date already, whereas an assignment lasts
    // through it.
    EXPECT_EQ(client.value("SELECT Status + End_Actual_Reason FROM OrderMaster"), "2CAN");
    EXPECT_EQ(client.value("SELECT DATEDIFF(day, GETDATE(), [Estimated End]) FROM OrderInList"), "1");
    calendar.turnTo(0);
    client.rows("EXEC QORWKS_CLIENT_DBCONNECT");
    EXPECT_EQ(client.value("SELECT Status + End_Actual_Reason FROM OrderMaster"), "4CAN");
}

// People share the places of an order with single days, so it isn't filled as soon as somebody works on one of them.
TEST(AtWork, AnOrderLacksPeopleUntilEachDayToComeHasThem) {
    const TestDatabase seed;
    Calendar calendar;
    calendar.turnTo(-1);
    Client client(seed.file());
    hireAnn(client);
    const auto after = [&](const std::string& change) {
        client.rows("DECLARE @Day datetime SET @Day = CONVERT(date, GETDATE()) " + change);
        return client.value("SELECT Status FROM OrderMaster");
    };
    // Ends with @Day, so that a caller can append " + 1" for the day after.
    const std::string work =
        "INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, "
        "'A0000001' FROM ORDER_SCHEDULE WHERE Start_Date = @Day";
    EXPECT_EQ(after("INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed) "
                    "VALUES ('O0000001', @Day, @Day + 0.5, 60, 1), ('O0000001', @Day + 1, @Day + 1.5, 60, 1)"),
              "1");
    // Each of the two days has one place. With only tomorrow's taken the status stays 1, with both
    // it is 2, and giving up today's brings back 1. Once the clock moves on, the empty day no
    // longer counts.
    EXPECT_EQ(after(work + " + 1"), "1") << "nobody comes today";
    EXPECT_EQ(after(work), "2");
    EXPECT_EQ(after("DELETE FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Start_DateTime < @Day + 1"), "1");
    calendar.turnTo(0);
    EXPECT_EQ(after("EXEC QORWKS_CLIENT_DBCONNECT"), "2") << "that day has passed";
}

TEST(AtWork, CountsSoftBookedPeopleAsTheOfficeWants) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const auto counts = [&](const char* setting) {
        // The assignment is written after the setting, so the counts read below already follow it.
        client.rows("UPDATE QORSysConfig SET ValueString = '" + std::string(setting) +
                    "' WHERE ConfigKey = 'Calvane\\OM\\Lookup\\IncludeSoftBookIntoCounts' UPDATE OrderAssignment SET IsBookedSoft = 1");
        const auto row =
            client.rows("SELECT OM.Quantity_Active_Count, OM.Assignment_Active_SoftBooked_Count, OM.Status, "
                        "EM.Assignment_Active_Count, EM.Assignment_Active_SoftBooked_Count FROM OrderMaster OM, EmployeeMaster EM")[0];
        return row[0] + row[1] + row[2] + ' ' + row[3] + row[4];
    };
    // The order's active count, its soft-booked count and its status, then both counts of the
    // employee. With "No" he is in the soft-booked counts alone and the order stays at 1; with
    // "Yes" he is in both and it goes to 2.
    EXPECT_EQ(counts("No"), "011 01");
    EXPECT_EQ(counts("Yes"), "112 11");
}
