/*
 * Runs SQL against a new test database in each test and checks what the schema itself takes care
 * of: keys, locks, columns and counts that follow from other rows, deletes that are refused, and
 * rights by group. Clients that share a file see each other's changes, which the tests of keys,
 * locks and rights build on.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <thread>

TEST(Database, EveryTableAndViewAnswers) {
    const TestDatabase seed;
    Client client(seed.file(), "");
    const auto names = client.rows("SELECT Name FROM SYSOBJECTS WHERE Type IN ('U', 'V') ORDER BY Name");
    // Without this, an empty list of names would let the loop below pass without a single query.
    EXPECT_GT(names.size(), 350u);
    for (const auto& name : names) EXPECT_NO_THROW(client.rows("SELECT COUNT(*) FROM [" + name[0] + "]")) << name[0];
}

TEST(Database, EightClientsNeverGetTheSameKey) {
    const TestDatabase seed;
    std::vector<std::vector<std::string>> keys(8);
    std::vector<std::thread> threads;
    // The eight vectors exist before the first thread starts, so the references stay valid, and
    // each thread has a client of its own and writes to its own vector only. They are read after
    // all threads have been joined.
    for (auto& own : keys)
        threads.emplace_back([&] {
            Client client(seed.file());
            for (int i = 0; i < 60; ++i) own.push_back(client.value("EXEC FetchNextSequence EmployeeMaster"));
        });
    for (std::thread& thread : threads) thread.join();
    std::set<std::string> all;
    for (const auto& own : keys) all.insert(own.begin(), own.end());
    // 8 * 60 = 480 different keys that run from 1 to 480 leave no gap. The leading zeros make the
    // order of the texts the order of the numbers.
    EXPECT_EQ(all.size(), 480u);
    EXPECT_EQ(*all.begin(), "00000001");
    EXPECT_EQ(*all.rbegin(), "00000480");
}

TEST(Database, ALockHasOneHolder) {
    const TestDatabase seed;
    Client anna(seed.file(), "ANNA");
    Client bob(seed.file(), "BOB");
    // The same text serves both clients, because SYSTEM_USER and @@SPID are filled in by the
    // session that runs it.
    const std::string lock = "INSERT INTO CFG_Lock (Host_ID, Table_Name, ID, Lock_Type, User_ID, Lock_DateTime) "
                             "VALUES (@@SPID, 'EmployeeMaster', '00000012', 'R', SYSTEM_USER, GETDATE())";
    anna.rows(lock);
    EXPECT_THROW(bob.rows(lock), engine::Error);
    EXPECT_EQ(bob.value("SELECT User_ID FROM CFG_Lock WHERE ID = '00000012'"), "ANNA");
}

TEST(Database, KeepsPlacesCustomersAndCounts) {
    const TestDatabase seed;
    Client client(seed.file());
    const std::string chicago = client.value("SELECT MIN(GeoLocationKey) FROM CodeGeoLocation WHERE City = 'Chicago'");
    client.rows("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, GeoLocationKey) VALUES ('E0000001', "
                "'Ann', 'Smith', " +
                chicago +
                ")"
                " INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000001', 'Acme')"
                " INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000001', "
                "'C0000001', 'Plant')"
                " INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000001', 'D0000001')");
    EXPECT_EQ(client.value("SELECT City + ', ' + StateCode FROM EmployeeMaster"), "Chicago, IL");
    client.rows("UPDATE EmployeeMaster SET GeoLocationKey = 0");
    // Key 0 stands for no place: the state that came with Chicago has to go, not stay behind.
    EXPECT_EQ(client.value("SELECT COALESCE(StateCode, 'none') FROM EmployeeMaster"), "none");
    EXPECT_EQ(client.value("SELECT Customer_ID FROM OrderMaster"), "C0000001");

    // The order's status, its active assignments and those of the employee. The tables are joined
    // without a condition, which gives one row only because each of them holds one.
    const auto state = [&] {
        return client.value("SELECT OM.Status + ' ' + CONVERT(varchar(5), OM.Quantity_Active_Count) + ' ' + "
                            "CONVERT(varchar(5), EM.Assignment_Active_Count) FROM OrderMaster OM, EmployeeMaster EM");
    };
    client.rows("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A0000001', 'O0000001', "
                "'E0000001')");
    EXPECT_EQ(state(), "2 1 1");
    client.rows("UPDATE OrderMaster SET Quantity_Needed = 2");
    EXPECT_EQ(state(), "1 1 1") << "the customer wants one more";
    client.rows("UPDATE OrderMaster SET Quantity_Needed = 1");
    EXPECT_EQ(state(), "2 1 1");
    client.rows("UPDATE OrderAssignment SET End_Actual_Date = GETDATE() - 1");
    EXPECT_EQ(state(), "1 0 0");
    EXPECT_EQ(client.value("SELECT Assignment_Total_Count FROM EmployeeMaster"), "1") << "former ones, too";
    EXPECT_THROW(client.rows("EXECUTE DELETE_CUSTOMER 'C0000001'"), engine::Error);
    // Either kind of hours must block the delete by itself. The text up to the first space is the
    // table's name, so the row can be removed again before the next kind is tried and before the
    // final deletes.
    for (const std::string hours : {"AIM_Timecard (TimecardKey, AssignmentKey) VALUES (1, 'A0000001')",
                                    "WEB_TIMECARD (AssignmentKey, WeekEnding) VALUES ('A0000001', GETDATE())"}) {
        client.rows("INSERT INTO " + hours);
        EXPECT_THROW(client.rows("EXECUTE DELETE_ASSIGNMENT 'A0000001'"), engine::Error) << "its hours are to be paid: " << hours;
        client.rows("DELETE FROM " + hours.substr(0, hours.find(' ')));
    }
    // From child to parent, since a customer with a division and an order was refused above.
    client.rows("EXECUTE DELETE_ASSIGNMENT 'A0000001' EXECUTE DELETE_ORDER 'O0000001' EXECUTE DELETE_DIVISION "
                "'D0000001' EXECUTE DELETE_CUSTOMER 'C0000001' EXECUTE DELETE_EMPLOYEE 'E0000001'");
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM CustomerMaster") + client.value("SELECT COUNT(*) FROM EmployeeMaster"), "00");
}

TEST(Database, CodeTableFileHoldsHeadersDefaultsAndEntries) {
    const TestDatabase seed;
    Client client(seed.file());
    const auto lines = client.rows("SELECT RTRIM(Code) + CASE Description WHEN '' THEN '' ELSE ' ' + "
                                   "RTRIM(Description) END FROM QORSysFileIOIni ORDER BY LineNumber");
    const auto header = std::find(lines.begin(), lines.end(), std::vector<std::string>{"[IO_ORDERSTATUS]"});
    // Makes header[5] the furthest line that may be read. It also fails if the header wasn't
    // found, as the search then gives the end.
    ASSERT_LT(header, lines.end() - 5);
    EXPECT_EQ(header[1][0], "DEFAULT=1=00001 Unfilled");
    EXPECT_EQ(header[2][0], "1=00001 Unfilled");
    EXPECT_EQ(header[5][0], "4=00001 Closed");
}

TEST(Database, RightsFollowTheGroups) {
    const TestDatabase seed;
    // Each row ends in a separator and one digit: the last two characters are cut off to compare
    // the name, and the digit is the level. A lower one is the better right, and an object that
    // isn't listed counts as '4'. Every call opens a new session, so a change of groups made in
    // between is seen.
    const auto level = [&](const char* user, const std::string& object) {
        Client client(seed.file(), user);
        for (const auto& row : client.rows("EXECUTE SECURITY_GET_OBJECTS"))
            if (row[0].substr(0, row[0].size() - 2) == object) return row[0].back();
        return '4';
    };
    EXPECT_EQ(level("demo", "EM01"), '0');
    EXPECT_EQ(level("BOB", "EM01"), '1');
    EXPECT_EQ(level("GRACE", "EM01"), '2');
    EXPECT_EQ(level("BOB", "AD02"), '3');
    EXPECT_EQ(level("demo", "GRIDPRINT"), '0');
    Client(seed.file()).rows("INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES ('Recruiting', 'GRACE')");
    EXPECT_EQ(level("GRACE", "EM01"), '1') << "who belongs to two groups has the better right";
    Client(seed.file()).rows("EXECUTE SECURITY_GROUP_HELPER 'USERREMOVE', 'Recruiting', 'GRACE'");
    EXPECT_EQ(level("GRACE", "EM01"), '2');
    EXPECT_EQ(level("BOB", "EM01"), '1') << "he stays in the group that she has left";
}
