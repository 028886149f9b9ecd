/*
 * Checks that the database gives one answer to who is free for an order, whichever way it is
 * asked. A table of people is written into a fresh database, each with declared hours, shifts or
 * weekly work, and the match, the overlay, the calendar and the booking are compared with what the
 * table expects. Further tests cover the hours left in a week, the change from weekly work to
 * single days, the end of an order and the words told to a customer. Dates are counted from a
 * coming Monday or Wednesday, or from today, so the results don't depend on when the tests run.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>

namespace {

// Hours from the midnight before the shift on; a second day begins at 24.
struct Span {
    // Equal ends mean that there is no such span, and nothing is written for it.
    double from = 0, to = 0;
};
// Work for an order without single days. Days count from that of the shift; 99: none is known.
struct Weekly {
    // An assignment without hours is written only if its last day lies beyond 30, which is how the
    // row with {0, -30, 31} gets one.
    int hours = 0, first = -30, last = 30, ended = 99;
};
// The rows below fill these fields by position, so a new field belongs at the end.
struct Person {
    const char* who;
    // Only the beginning of the database's reason is compared, so "Available from" fits whatever
    // date follows.
    const char* reason; // against 8:00 to 16:00; empty: he is free
    Span declares{}, works{};
    Weekly weekly{}, second{};
    int wishes = 0; // hours a week
    // As 0 is written as NULL, a person who is available from the very day of the shift can't be
    // described here.
    int from = 0;   // since when he is available, in days from that one; 0: ever
};

const char* const undeclared = "Hasn't declared these hours";
// Rows have to name this constant and not repeat its words, because the test compares the pointer.
const char* const shift = "Has a shift";
const char* const weekly = "Works by the week";

// The shift takes eight hours, and weekly work is weighed against what somebody wants or declares.
// With 20 hours worked, a wish for 27 leaves seven, too few, and 28 leaves just enough. A shift of
// four hours in that week counts as well: 28 - 20 - 4 is too little, 40 - 20 - 4 is plenty.
// Declared hours have to hold both: 24 are enough for 16 and 8, 23 are not. Without a wish or
// declared hours, 20 hours a week already rule him out.
const Person people[] = {
    {"nothing is known", ""},
    {"wants twenty hours a week", "", {}, {}, {}, {}, 20},
    {"is available from the day before on", "", {}, {}, {}, {}, 40, -1},
    {"is available from the next day on", "Available from", {}, {}, {}, {}, 40, 1},
    {"works full time and is available from the next day on", "Available from", {}, {}, {40}, {}, 0, 1},

    {"declares just these hours", "", {8, 16}},
    {"declares the whole day", "", {0, 24}},
    {"declares a bit more", "", {7.75, 16.25}},
    {"declares since the night before", "", {-4, 16}},
    {"declares until the next day", "", {8, 30}},
    {"declares a quarter less at the end", undeclared, {8, 15.75}},
    {"declares a quarter less at the start", undeclared, {8.25, 16}},
    {"declares the evening", undeclared, {16, 24}},
    {"declares the morning", undeclared, {0, 8}},
    {"declares another day", undeclared, {32, 40}},
    {"declared hours that are over", "", {-478, -470}},

    {"works then", shift, {}, {8, 16}},
    {"works around it", shift, {}, {6, 18}},
    {"works within it", shift, {}, {10, 12}},
    {"begins before it is over", shift, {}, {15.75, 20}},
    {"ends after it has begun", shift, {}, {4, 8.25}},
    {"works the night before too long", shift, {}, {-2, 8.5}},
    {"works the night before", "", {}, {-2, 8}},
    {"works the early morning", "", {}, {4, 8}},
    {"works the evening", "", {}, {16, 22}},
    {"works the day before", "", {}, {-16, -8}},
    {"works the next day", "", {}, {32, 40}},

    {"declares the day and works then", shift, {0, 24}, {8, 16}},
    {"declares the day and works an hour of it", shift, {0, 24}, {12, 13}},
    {"declares the day and works the evening", "", {0, 24}, {16, 22}},
    {"declares the day and works before", "", {0, 24}, {2, 8}},
    {"declares the evening and works the morning", undeclared, {16, 24}, {2, 8}},

    {"works full time", weekly, {}, {}, {40}},
    {"works full time until that day", weekly, {}, {}, {40, -30, 0}},
    {"works full time from that day on", weekly, {}, {}, {40, 0, 30}},
    {"works full time and should have ended", weekly, {}, {}, {40, -60, -20}},
    {"works full time without an end", weekly, {}, {}, {40, -30, 99}},
    {"worked full time until the day before", "", {}, {}, {40, -30, -1}},
    {"worked full time and has left", "", {}, {}, {40, -60, 30, -20}},
    {"will work full time from the next day on", "", {}, {}, {40, 1, 30}},
    {"has an order without hours", "", {}, {}, {0, -30, 31}},
    {"works full time and wants no more", weekly, {}, {}, {40}, {}, 40},
    {"works half the time and wants no more", weekly, {}, {}, {20}, {}, 20},
    {"works half the time and says nothing", weekly, {}, {}, {20}},
    {"works half the time and wants a bit more", weekly, {}, {}, {20}, {}, 27},
    {"works half the time and wants a day more", "", {}, {}, {20}, {}, 28},
    {"works half the time and wants all of it", "", {}, {}, {20}, {}, 40},
    {"has two halves", weekly, {}, {}, {20}, {20}, 40},
    {"has two halves, and one is over", "", {}, {}, {20}, {20, -60, -10, -20}, 40},
    {"works full time and declares just these hours", weekly, {8, 16}, {}, {40}},
    {"works full time and declares the evening", undeclared, {16, 24}, {}, {40}},
    {"works a bit and declares more than both", "", {0, 24}, {}, {16}},
    {"works a bit and declares less than both", weekly, {0, 23}, {}, {16}},
    {"works full time and a shift then", shift, {}, {8, 16}, {40}},
    {"wants all of the time and works a shift too", "", {}, {16, 20}, {20}, {}, 40},
    {"wants a day more and works a shift instead", weekly, {}, {16, 20}, {20}, {}, 28},
};

// Quarters of an hour are whole minutes, so the cast loses nothing: 7.75 gives 465. Negative hours
// reach back into the day before, as -4 gives -240.
std::string at(double hour) { return "DATEADD(minute, " + std::to_string(int(hour * 60)) + ", @Day)"; }
std::string onDay(int day) { return day == 99 ? "NULL" : "DATEADD(day, " + std::to_string(day) + ", @Day)"; }

} // namespace

// One day of one order, and who is free for it: the match, the quick view, the calendar and the offer say the same.
TEST(Availability, IsTheSameWhereverSomebodyAsks) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    // Monday counts as 0, since 1 January 1900 was one. On a Monday this is 9 days ahead, on a
    // Sunday 3, so the shift is always still to come, and the hours declared 478 before it are
    // always over. Variables last for one batch only, so each batch that needs them starts with
    // this text.
    const std::string begin =
        "DECLARE @Day datetime, @Start datetime, @End datetime, @Number int "
        "SET @Day = DATEADD(day, 9 - DATEDIFF(day, '01/01/1900', GETDATE()) % 7, CONVERT(date, GETDATE())) "; // next Wednesday
    // Only the people of the table may be left, or the match would find others. Their weekly work
    // goes to the second and third order. The first gets the shift with 99 places, more than there
    // are people, so that those booked one after another don't fill it. The temporary table lives
    // as long as the connection, and each match fills it anew.
    client.rows(
        "DELETE FROM OrderAssignment DELETE FROM EmployeeMaster INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', "
        "'D0000001'), ('O0000003', 'D0000001') " +
        begin + "SET @Start = " + at(8) +
        " EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 99"
        " INSERT INTO ZM_CUSTOM_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes) VALUES ('O0000001', @Day, @Start, 480)"
        " INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey) VALUES ('M0000001', 'O0000001')"
        " CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)");
    // Seven digits and a letter make up the eight characters of a key. The loop further down
    // starts from the same number and so meets the same people in the same order.
    int number = 1000000;
    for (const Person& person : people) {
        const std::string key = std::to_string(++number), employee = "'E" + key + "'";
        std::string text =
            begin + "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, IsManageSchedule) VALUES (" + employee +
            ", 'Bo', 'Lee', 1) INSERT INTO EmployeeAvailability (Employee_ID, Weekly_Hour_Preference, First_Date_Available) VALUES (" +
            employee + ", " + std::to_string(person.wishes) + ", " + (person.from ? onDay(person.from) : "NULL") + ")";
        if (person.declares.to != person.declares.from)
            text += " SET @Start = " + at(person.declares.from) + " SET @End = " + at(person.declares.to) +
                    " EXEC EM_UPDATE_MICRO_AVAIL @Start, @End, 0, " + employee + ", 'I'";
        // Adds to the text of the batch, which is sent once the person is complete. The letter in
        // front keeps his assignments apart: S for the shift, W and X for weekly work.
        const auto assign = [&](const char* assignment, const std::string& order, const Weekly& work) {
            text += " INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Schedule_Weekly_Hours, Start_DateTime, "
                    "End_Estimate_Date, "
                    "End_Actual_Date) VALUES ('" +
                    (assignment + key) + "', '" + order + "', " + employee + ", " + std::to_string(work.hours) + ", " + onDay(work.first) +
                    ", " + onDay(work.last) + ", " + onDay(work.ended) + ")";
        };
        // A shift gets an order of its own with a single day, and @End serves here as the date of
        // that day. The 40 hours a week given to its assignment must not count, because the order
        // has single days: who works the evening is still free.
        if (person.works.to > person.works.from) {
            const std::string order = "'O" + key + "'";
            text += " INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES (" + order +
                    ", 'D0000001') SET @Start = " + at(person.works.from) +
                    " SET @End = CONVERT(date, @Start) EXEC ORDER_SCHEDULE_INSERT " + order + ", @End, @Start, " +
                    std::to_string(int((person.works.to - person.works.from) * 60)) + ", 1";
            // Rounds down and not towards zero: a shift from -2 begins the day before, and -2 / 24
            // has to give -1.
            assign("S", "O" + key, {40, int(std::floor(person.works.from / 24))});
            text += " EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'S" + key + "', " + order + ", @Start";
        }
        if (person.weekly.hours > 0 || person.weekly.last > 30) assign("W", "O0000002", person.weekly);
        if (person.second.hours > 0) assign("X", "O0000003", person.second);
        client.rows(text);
    }

    // Replaces the search's only criterion, given as column, condition and value, and offers
    // everybody to the procedure. Who is still in the temporary table afterwards has matched.
    const auto matched = [&](const char* criterion) {
        client.rows(std::string("DELETE FROM ZMCriteriaAdvance INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, "
                                "IsSpecialCriteria, Column_ID, Condition, DataValue) VALUES ('M0000001', 1, 0, 1, ") +
                    criterion + ")");
        std::map<std::string, bool> found;
        for (const auto& row :
             client.rows("DELETE FROM #ZMDetailTemp INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster "
                         "EXEC QORZM_EXECUTE_SPECIALCRITERIA 'M0000001' SELECT Employee_ID FROM #ZMDetailTemp"))
            found[row[0]] = true;
        return found;
    };
    // Both matches run before the loop below puts people on the order, which would change the
    // question. The maps can't be const, as looking up somebody who wasn't found enters him with
    // false.
    auto bySchedule = matched("266, '>=', '100'"), byOwnDays = matched("281, '=', 'Yes'");

    number = 1000000;
    for (const Person& person : people) {
        const std::string key = std::to_string(++number), employee = "'E" + key + "'", assignment = "'A" + key + "'";
        const bool isFree = !*person.reason;
        SCOPED_TRACE(person.who);
        EXPECT_EQ(bySchedule["E" + key], isFree);
        EXPECT_EQ(byOwnDays["E" + key], isFree);
        // The order has one day, so there is one row: its second column marks him as free with 1
        // and its last one holds the reason.
        const auto seen = client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', " + employee);
        ASSERT_EQ(seen.size(), 1u);
        EXPECT_EQ(seen[0][1], isFree ? "1" : "0");
        EXPECT_EQ(seen[0].back().substr(0, std::strlen(person.reason)), person.reason);

        // He joins the order only now, after the questions about somebody who isn't on it. The
        // assignment has no single day yet; the booking below gives it one if he is free.
        client.rows("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Schedule_Weekly_Hours) VALUES (" + assignment +
                    ", 'O0000001', " + employee + ", 40)");
        bool isOpen = false; // not on a day on which he works for another order
        for (const auto& day : client.rows("EXEC ORDER_ASSIGNMENT_SCHEDULE_GET_CALENDAR " + assignment + ", " + employee))
            if (day[5] == "3") {
                isOpen = true;
                EXPECT_EQ(day.back(), isFree ? "NULL" : seen[0].back());
            }
        // A shift elsewhere closes the day in his calendar. Undeclared hours, weekly work or a
        // later first date leave it open, with the same reason beside it that the overlay gave.
        EXPECT_EQ(isOpen, person.reason != shift);
        // With an assignment as its third argument the procedure also books the days that fit, so
        // the count tells whether it took the shift.
        client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', " + employee + ", " + assignment);
        EXPECT_EQ(client.value("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Assignment_ID = " + assignment), isFree ? "1" : "0");
    }
}

// Two weeks of an order, and who has some hours a week left: he takes the first days that fit, and never more than that.
TEST(Availability, LeavesAWeekItsHours) {
    // In the three patterns 0 is a day that he can't take, 1 one that he could and 2 one that he
    // has.
    struct Case {
        const char* who;
        int works, wants;  // hours a week
        const char* days;  // from Monday on, Saturday and Sunday for half a day: which he could take
        const char* after; // and which are left, once he is on the first of them
        const char* alone; // one more, whichever it is: so his calendar shows them
    };
    // Full days take eight hours, Saturday and Sunday four. With 16 of 40 hours worked, 24 are
    // left: Monday to Wednesday. With 20 worked, 20 are left: Monday and Tuesday, then four hours
    // that only fit Saturday. 16 of 20 leave four, so Saturday alone, and 16 of 19 leave three,
    // which fit nothing. Who works for nobody else may take all days, whatever he wants.
    const Case cases[] = {
        {"works for nobody else", 0, 20, "1111111 1111111", "2111111 1111111", "2111111 1111111"},
        {"has three days left", 16, 40, "1110000 1110000", "2110000 1110000", "2111111 1111111"},
        {"has two and a half", 20, 40, "1100010 1100010", "2100010 1100010", "2111111 1111111"},
        {"has half a day", 16, 20, "0000010 0000010", "0000020 0000010", "0000020 0000011"},
        {"has less than that", 16, 19, "0000000 0000000", "0000000 0000000", "0000000 0000000"},
    };
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    // The coming Monday, 1 to 7 days ahead: on a Monday it is the one a week later, so the whole
    // fortnight lies in the future.
    std::string begin = "DECLARE @Monday datetime, @Day datetime, @Start datetime SET @Monday = DATEADD(day, 7 - DATEDIFF(day, "
                        "'01/01/1900', GETDATE()) % 7, CONVERT(date, GETDATE())) ";
    std::string days = "INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')"
                       " INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey) VALUES ('M0000001', 'O0000001')";
    // The search gets the same days as the order, as the match is to come to the same share. Nine
    // places are more than the five people here can take.
    for (int day = 0; day < 14; ++day) {
        const std::string minutes = day % 7 > 4 ? "240" : "480";
        days += " SET @Day = DATEADD(day, " + std::to_string(day) +
                ", @Monday) SET @Start = DATEADD(hour, 8, @Day) EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, " + minutes +
                ", 9 INSERT INTO ZM_CUSTOM_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes) VALUES ('O0000001', @Day, "
                "@Start, " +
                minutes + ")";
    }
    client.rows(begin + days);

    int number = 1000000;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.who);
        const std::string key = std::to_string(++number), employee = "'E" + key + "'", assignment = "'A" + key + "'";
        // Two assignments each: the weekly work, which has been running for 20 days, and one
        // without hours for the order in question, which the bookings below use.
        client.rows(
            "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, IsManageSchedule) VALUES (" + employee +
            ", 'Bo', 'Lee', 1) INSERT INTO EmployeeAvailability (Employee_ID, Weekly_Hour_Preference) VALUES (" + employee + ", " +
            std::to_string(c.wants) +
            ") INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Schedule_Weekly_Hours, Start_DateTime) VALUES ('W" + key +
            "', 'O0000002', " + employee + ", " + std::to_string(c.works) + ", DATEADD(day, -20, GETDATE())), (" + assignment +
            ", 'O0000001', " + employee + ", 0, GETDATE())");
        // Joins the marks of the days, with a space after the first seven, so that they read like
        // the patterns above.
        const auto overlay = [&] {
            std::string marks;
            for (const auto& day : client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', " + employee))
                marks += (marks.size() == 7 ? " " : "") + day[1];
            return marks;
        };
        const std::string wanted = c.days;
        // The share is in whole percent, cut off and not rounded: 6 of 14 days are 42. Days count
        // alike, whether full or half.
        const auto share = std::to_string(std::count(wanted.begin(), wanted.end(), '1') * 100 / 14);
        EXPECT_EQ(overlay(), wanted);
        EXPECT_EQ(client.value("SELECT dbo.schedule_percent('O0000001', " + employee + ")"), share);
        client.rows("DELETE FROM ZMCriteriaAdvance INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, "
                    "IsSpecialCriteria, Column_ID, Condition, DataValue) "
                    "VALUES ('M0000001', 1, 0, 1, 281, '=', 'Yes')");
        const auto found = client.rows(
            "CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int) INSERT INTO #ZMDetailTemp "
            "VALUES (" +
            employee +
            ", 1, NULL) EXEC QORZM_EXECUTE_SPECIALCRITERIA 'M0000001' SELECT PercentMatch FROM #ZMDetailTemp DROP TABLE #ZMDetailTemp");
        // Who fits on no day may have been taken out of the table altogether, which counts as 0
        // here.
        EXPECT_EQ(found.empty() ? "0" : found[0][0], share);

        // The position in the pattern is the number of days after Monday, as long as the first 1
        // lies in the first week. Saturday is at 5, so the shift starts 5 * 24 + 8 = 128 hours
        // after Monday's midnight.
        const size_t first = wanted.find('1');
        if (first != std::string::npos)
            client.rows(begin + "SET @Start = DATEADD(hour, " + std::to_string(first * 24 + 8) +
                        ", @Monday) EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT " + assignment + ", 'O0000001', @Start");
        EXPECT_EQ(overlay(), c.after);
        // The calendar looks at each open day by itself, where the overlay hands out the hours in
        // order. So who has four hours a week and has used them on the first Saturday sees both
        // Saturday and Sunday open in the second week, but no other day in the first.
        std::string calendar;
        for (const auto& day : client.rows("EXEC ORDER_ASSIGNMENT_SCHEDULE_GET_CALENDAR " + assignment + ", " + employee))
            calendar += std::string(calendar.size() == 7 ? " " : "") + (day[5] == "0" ? '2' : day.back() == "NULL" ? '1' : '0');
        EXPECT_EQ(calendar, c.alone);
        // Books the rest. The day taken by hand above is among those counted, so the total is the
        // number of days he could take at the start, and not one more.
        client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', " + employee + ", " + assignment);
        EXPECT_EQ(client.value("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Assignment_ID = " + assignment),
                  std::to_string(std::count(wanted.begin(), wanted.end(), '1')));
    }
}

// Who works from 8 to 4 and declares 8 to 5 has an hour left.
TEST(Availability, CountsWhatWeeklyWorkLeaves) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const auto row =
        client.rows("DECLARE @Monday datetime = DATEADD(day, 7 - DATEDIFF(day, '01/01/1900', GETDATE()) % 7, CONVERT(date, GETDATE())), "
                    "@Start datetime, @End "
                    "datetime SELECT @Start = DATEADD(hour, 8, @Monday), @End = DATEADD(hour, 17, @Monday) "
                    "UPDATE OrderAssignment SET Start_DateTime = @Start, End_Estimate_Date = @Monday + 30, Schedule_Weekly_Hours = 40 "
                    "EXEC EM_UPDATE_MICRO_AVAIL @Start, @End, 0, 'E0000001', 'I' EXEC GRID_EMPLOYEE_AVAILABILITY_TOTALS 'E0000001'")[0];
    // Nine declared hours are 540 minutes. His 40 hours a week take 480 of them on that Monday,
    // which leaves 60.
    EXPECT_EQ(row[2] + ' ' + row[3], "60 480");
}

// A running order gets single days from the next Wednesday on: until then its people work by the week, unless they begin with a day that
// is cancelled. Who would end with one ends with the last that he has left, and who begins on a day begins at its new hours.
TEST(Availability, HoldsWeeklyWorkUntilTheFirstSingleDay) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const std::string monday = "DECLARE @Monday datetime = DATEADD(day, 7 - DATEDIFF(day, '01/01/1900', GETDATE()) % 7, CONVERT(date, "
                               "GETDATE())), @Day datetime, @Start datetime ";
    // Gives the order a single day from 8:00 with one place, so many days after Monday.
    const auto add = [&](const char* day) {
        client.rows(monday + "SET @Day = @Monday + " + day +
                    " SET @Start = DATEADD(hour, 8, @Day) EXEC ORDER_SCHEDULE_INSERT 'O0000001', " + "@Day, @Start, 480, 1");
    };
    // Tells how many days of weekly work there are from Monday on, and how many days after Monday
    // the last one is, or -1 if there is none.
    const auto worked = [&] {
        return client.value(monday + "SELECT CONVERT(varchar(9), COUNT(*)) + ' ' + CONVERT(varchar(9), ISNULL(DATEDIFF(day, @Monday, "
                                     "MAX(Start_Date)), -1)) FROM WeeklyShift WHERE Start_Date >= @Monday");
    };
    client.rows(monday + "UPDATE OrderAssignment SET Start_DateTime = DATEADD(hour, 8, @Monday), End_Estimate_Date = @Monday + 30, "
                         "Schedule_Weekly_Hours = 40");
    // Wednesday and Thursday become single days, so weekly work is left on Monday and Tuesday: two
    // days, the last one 1 after Monday.
    add("2");
    add("3");
    EXPECT_EQ(worked(), "2 1");
    add("0");
    EXPECT_EQ(worked(), "0 -1");
    // Cancelling Monday doesn't bring the weekly work back, although Wednesday is the first single
    // day again.
    client.rows(monday + "DELETE FROM ORDER_SCHEDULE WHERE Start_Date = @Monday");
    EXPECT_EQ(worked(), "0 -1");
    // He gets Wednesday and Thursday and is to end on Thursday. When that day is deleted, his end
    // moves back to Wednesday, 2 days after Monday.
    client.rows(monday + "INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, "
                         "'A0000001' FROM ORDER_SCHEDULE UPDATE OrderAssignment SET End_Estimate_Date = @Monday + 3 DELETE FROM "
                         "ORDER_SCHEDULE WHERE Start_Date = @Monday + 3");
    EXPECT_EQ(client.value(monday + "SELECT DATEDIFF(day, @Monday, End_Estimate_Date) FROM OrderAssignment"), "2");
    // Wednesday now begins at 10:00, which is 2 * 24 + 10 = 58 hours after Monday's midnight, and
    // the start of both the assignment and the order has to follow.
    client.rows("UPDATE ORDER_SCHEDULE SET Start_DateTime = DATEADD(hour, 2, Start_DateTime)");
    for (const char* of : {"OrderAssignment", "OrderMaster WHERE Order_ID = 'O0000001'"})
        EXPECT_EQ(client.value(monday + "SELECT DATEDIFF(hour, @Monday, Start_DateTime) FROM " + of), "58") << of;
    add("1"); // not his
    add("4");
    add("5");
    // Of the new days he gets only Saturday. Once Wednesday, his first, is deleted, his start
    // passes over Friday, which is still a day of the order but not his, and lands on 5.
    client.rows(monday +
                "INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, "
                "'A0000001' FROM ORDER_SCHEDULE WHERE Start_Date = @Monday + 5 DELETE FROM ORDER_SCHEDULE WHERE Start_Date = @Monday + 2");
    EXPECT_EQ(client.value(monday + "SELECT DATEDIFF(day, @Monday, Start_DateTime) FROM OrderAssignment"), "5");
}

// Nobody is wanted on the days after an order's end, also by who has its calendar open, nor on a day that has all its people.
TEST(Availability, EndsWithTheOrder) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const std::string begin = "DECLARE @Day datetime, @Start datetime SET @Day = DATEADD(day, 1, CONVERT(date, GETDATE())) ";
    std::string days;
    for (int day = 1; day <= 3; ++day)
        days += "SET @Start = DATEADD(hour, 8, @Day) EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 1 SET @Day = DATEADD(day, "
                "1, @Day) ";
    // The order has three days from tomorrow on but ends tomorrow, so the overlay shows just the
    // first of them.
    client.rows(begin + days +
                "UPDATE OrderMaster SET End_Actual_Date = DATEADD(day, 1, CONVERT(date, GETDATE())) WHERE Order_ID = 'O0000001'");
    EXPECT_EQ(client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', 'E0000001'").size(), 1u);
    // Hours count from tomorrow's midnight: 8 is the first day's shift, and 32 that of the second
    // day, after the end, which has to be refused.
    const auto assign = [&](int hours) {
        client.rows(begin + "SET @Start = DATEADD(hour, " + std::to_string(hours) +
                    ", @Day) EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000001', 'O0000001', @Start");
    };
    assign(8);
    EXPECT_ANY_THROW(assign(32));
    client.rows("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000002', 'Cy', 'Fox')");
    EXPECT_EQ(client.rows("EXEC GRID_SCHEDULE_OVERLAY 'O0000001', 'E0000002'")[0][1], "3") << "she has the only place";
}

// What the line below a match and the quick view tell; days count from today.
TEST(Availability, IsToldAsToACustomer) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    // Sets since when he is available, until when he is expected to work and when he really ended,
    // then reads the sentence. The two dates that can occur in it are replaced by 9 and 5, so that
    // the expected texts hold on any day.
    const auto told = [&](const char* free, const char* worksUntil, const char* ended) {
        client.rows(std::string("DELETE FROM EmployeeAvailability INSERT INTO EmployeeAvailability (Employee_ID, First_Date_Available) "
                                "VALUES ('E0000001', CONVERT(date, GETDATE() + ") +
                    free +
                    ")) UPDATE OrderAssignment SET End_Estimate_Date = "
                    "CONVERT(date, GETDATE() + " +
                    worksUntil + "), End_Actual_Date = " + ended);
        return client.value("SELECT ISNULL(REPLACE(REPLACE(Told, CONVERT(varchar(10), GETDATE() + 9, 101), '9'), "
                            "CONVERT(varchar(10), GETDATE() + 5, 101), '5'), '') FROM WhenAvailable WHERE Employee_ID = 'E0000001'");
    };
    // The later of both dates decides: work until 5 when he was available before, the first date
    // when that is 9. An expected end that has passed without a real one tells nothing, while a
    // real end yesterday frees him at once.
    EXPECT_EQ(told("-30", "5", "NULL"), "Available after 5");
    EXPECT_EQ(told("9", "5", "NULL"), "Available from 9");
    EXPECT_EQ(told("-30", "-5", "NULL"), "") << "nobody knows when he will have done";
    EXPECT_EQ(told("-30", "5", "GETDATE() - 1"), "Available now");
    EXPECT_EQ(told("9", "5", "GETDATE() - 1"), "Available from 9");

    // The permanent place began 20 days ago. A first available date from before it, 30 days ago,
    // no longer counts, but one set after it, 10 days ago, does.
    client.rows("INSERT INTO OrderCareer (Order_ID, Employee_ID, StartDate) VALUES ('O0000001', 'E0000001', GETDATE() - 20)");
    EXPECT_EQ(told("-30", "5", "GETDATE() - 1"), "") << "she has a permanent place since then";
    EXPECT_EQ(told("-10", "5", "GETDATE() - 1"), "Available now") << "she has left it";
}
