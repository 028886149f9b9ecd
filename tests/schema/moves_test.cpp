/*
 * Moves orders, divisions and contacts between customers with plain SQL updates and checks what
 * the database carries along, empties or leaves behind. The tests only send statements and read
 * back, so the behaviour they pin down lives in the schema's triggers, procedures and views. The
 * fixture is built anew for each test and inserts the same starting rows, which the expected texts
 * rely on down to the last digit of each key. Some tests roll every case back to that start, while
 * others build step by step on what they did before. The last test leaves the fixture aside and
 * takes the demo content to show that moved divisions don't alter old invoices.
 */
#include "client.h"

#include <gtest/gtest.h>

namespace {

using Rows = std::vector<std::vector<std::string>>;

// Ann works at Acme's plant in Chicago, Ben did; Zenith has an office and its own terms. Of each kind of thing that can follow a
// move one is open and one is past.
class Moves : public testing::Test {
protected:
    // The members declared further down are ready before this body runs, so the client can be used
    // at once. Keys ending in 1 that are used but not inserted here, such as C0000001, D0000001
    // and T0000001, have to exist after hireAnn. The order of the statements matters: the update
    // of OrderMaster has no WHERE and runs before O0000002 is inserted, so the closed order gets
    // neither supervisor nor supplement.
    Moves() {
        hireAnn(client);
        client.rows(R"(
            INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Zenith')
            INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, PurchaseOrder)
            VALUES ('B0000002', 'C0000002', 'Zenith', 'Z-1'), ('B0000003', 'C0000001', 'Store', 'A-2')
            INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, BillingProfileKey)
            VALUES ('D0000002', 'C0000002', 'Office', 'B0000002'), ('D0000003', 'C0000001', 'Store', 'B0000003')
            INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name)
            VALUES ('T0000002', 'D0000002', 'Zoe', 'Hill'), ('T0000003', 'D0000003', 'Sue', 'Ray')
            INSERT INTO WorksiteSupplement (Supplement_ID, Customer_ID, Description) VALUES ('S0000001', 'C0000001', 'Dock')
            UPDATE OrderMaster SET TakenContactKey = 'T0000001', SupervisorContactKey = 'T0000003', Supplement_ID = 'S0000001', PurchaseOrder = 'A-1'
            INSERT INTO OrderMaster (Order_ID, Division_ID, BillingProfileKey, TakenContactKey, End_Actual_Date)
            VALUES ('O0000002', 'D0000001', 'B0000001', 'T0000001', '01/31/2026')
            INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000002', 'Ben', 'Day')
            INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, Division_ID, End_Actual_Date)
            VALUES ('A0000002', 'O0000001', 'E0000002', 'C0000001', 'D0000001', '01/31/2026')
            INSERT INTO AIM_Batch (BatchKey, PayrollStatus, BillingStatus) VALUES (1, '9', '1'), (2, '1', '1')
            INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey) VALUES (1, 1, 'A0000001'), (2, 2, 'A0000001'), (3, 2, 'A0000002')
            INSERT INTO Planner (PlannerKey, OrderKey, ContactKey, IsCompleted) VALUES ('P0000001', 'O0000001', 'T0000001', 0), ('P0000002', 'O0000001', 'T0000001', 1)
            INSERT INTO Planner (PlannerKey, ContactKey, IsCompleted) VALUES ('P0000003', 'T0000001', 0), ('P0000004', 'T0000001', 1)
            INSERT INTO History (History_ID, Contact_ID, Event, Actual_DateTime) VALUES ('H0000001', 'T0000001', 'CL', GETDATE()))");
    }
    // The numbers of division and customer, and of what else hangs on them.
    std::string standing() {
        // Packs the state into one line by taking the last digit of each key: "order 31" is
        // O0000001 in division 3 of customer 1, and a task "22-" is in division 2 of customer 2
        // without a contact. Columns that may be empty go through ISNULL, because one NULL in a
        // chain of + would make the whole text NULL. The subquery on History has no WHERE and so
        // needs exactly one row there; a test that adds entries can't call this afterwards.
        return client.value(R"(
            SELECT (SELECT 'order ' + RIGHT(Division_ID, 1) + RIGHT(Customer_ID, 1) + ' pays ' + RIGHT(BillingProfileKey, 1) + ' ' + PurchaseOrder
                         + ' contacts ' + ISNULL(RIGHT(TakenContactKey, 1), '-') + ISNULL(RIGHT(SupervisorContactKey, 1), '-')
                         + ' site ' + ISNULL(RIGHT(Supplement_ID, 1), '-') FROM OrderMaster WHERE Order_ID = 'O0000001')
                 + (SELECT ', closed ' + RIGHT(Division_ID, 1) + RIGHT(Customer_ID, 1) + ISNULL(RIGHT(TakenContactKey, 1), '-') FROM OrderMaster WHERE Order_ID = 'O0000002')
                 + ', people' + (SELECT STRING_AGG(' ' + RIGHT(Division_ID, 1) + RIGHT(Customer_ID, 1), '') FROM OrderAssignment)
                 + ', slips ' + (SELECT STRING_AGG(ISNULL(RIGHT(BillingProfileKey, 1), '-'), '') WITHIN GROUP (ORDER BY TimecardKey) FROM AIM_Timecard)
                 + ', tasks' + (SELECT STRING_AGG(' ' + RIGHT(DivisionKey, 1) + RIGHT(CustomerKey, 1) + ISNULL(RIGHT(ContactKey, 1), '-'), '') FROM Planner)
                 + (SELECT ', entry ' + RIGHT(Division_ID, 1) + RIGHT(Customer_ID, 1) FROM History))");
    }

    // Has to stay above the client: members are made in the order of declaration and destroyed in
    // reverse, so the file exists before the client opens it and outlives the connection.
    const TestDatabase seed;
    Client client{seed.file()};
};

} // namespace

TEST_F(Moves, TakeAlongWhatIsOpenAndLeaveWhatIsPast) {
    // The start is checked first, so that a wrong fixture isn't mistaken for a wrong move. The
    // three dashes after "slips" say that no timecard names a billing profile of its own yet.
    EXPECT_EQ(standing(), "order 11 pays 1 A-1 contacts 13 site 1, closed 111, people 11 11, slips ---, tasks 111 111 111 111, entry 11");
    // Take the order that goes to D0000002: profile and purchase order become Zenith's, both
    // contacts and the site are emptied, and the open assignment and open task follow. Slips turn
    // from "---" into "1-1": cards 1 and 3 get the former profile written down, while card 2 stays
    // empty and goes with the order. Within the customer only T0000001 is dropped, since T0000003
    // already works in the new division. When a division moves, T0000001 moves with it and stays
    // on the order, but T0000003 remains with the old customer and is dropped.
    const struct {
        const char *what, *statement, *after;
    } moves[] = {
        {"an order within its customer", "UPDATE OrderMaster SET Division_ID = 'D0000003' WHERE Order_ID = 'O0000001'",
         "order 31 pays 1 A-1 contacts -3 site 1, closed 111, people 31 11, slips ---, tasks 31- 111 111 111, entry 11"},
        {"an order to another customer", "UPDATE OrderMaster SET Division_ID = 'D0000002' WHERE Order_ID = 'O0000001'",
         "order 22 pays 2 Z-1 contacts -- site -, closed 111, people 22 11, slips 1-1, tasks 22- 111 111 111, entry 11"},
        {"an order to another customer, and somebody's former end is corrected",
         "UPDATE OrderMaster SET Division_ID = 'D0000002' WHERE Order_ID = 'O0000001' "
         "UPDATE OrderAssignment SET End_Actual_Date = '01/30/2026' WHERE Assignment_ID = 'A0000002'",
         "order 22 pays 2 Z-1 contacts -- site -, closed 111, people 22 11, slips 1-1, tasks 22- 111 111 111, entry 11"},
        {"and its new contact is known",
         "UPDATE OrderMaster SET Division_ID = 'D0000002', TakenContactKey = 'T0000002', BillingProfileKey = 'B0000002', PurchaseOrder = "
         "'Z-7' "
         "WHERE Order_ID = 'O0000001'",
         "order 22 pays 2 Z-7 contacts 2- site -, closed 111, people 22 11, slips 1-1, tasks 22- 111 111 111, entry 11"},
        {"a division", "UPDATE DivisionMaster SET Customer_ID = 'C0000002', BillingProfileKey = 'B0000002' WHERE Division_ID = 'D0000001'",
         "order 12 pays 2 Z-1 contacts 1- site -, closed 111, people 12 11, slips 1-1, tasks 121 111 121 111, entry 11"},
        {"a division, whose closed order is opened again",
         "UPDATE DivisionMaster SET Customer_ID = 'C0000002', BillingProfileKey = 'B0000002' WHERE Division_ID = 'D0000001' "
         "UPDATE OrderMaster SET End_Actual_Date = NULL WHERE Order_ID = 'O0000002'",
         "order 12 pays 2 Z-1 contacts 1- site -, closed 121, people 12 11, slips 1-1, tasks 121 111 121 111, entry 11"},
        {"a contact to another customer", "UPDATE ContactMaster SET Division_ID = 'D0000002' WHERE Contact_ID = 'T0000001'",
         "order 11 pays 1 A-1 contacts -3 site 1, closed 111, people 11 11, slips ---, tasks 11- 111 221 111, entry 11"},
        {"a contact within his customer", "UPDATE ContactMaster SET Division_ID = 'D0000003' WHERE Contact_ID = 'T0000001'",
         "order 11 pays 1 A-1 contacts 13 site 1, closed 111, people 11 11, slips ---, tasks 111 111 311 111, entry 11"},
    };
    for (const auto& move : moves) {
        // The transaction stays open between the calls, so standing() has to read over the same
        // client to see the change. The rollback then gives the next case the untouched start
        // again; without it the expected texts, which are all written against that start, would no
        // longer fit.
        client.rows(std::string("BEGIN TRANSACTION ") + move.statement);
        EXPECT_EQ(standing(), move.after) << move.what;
        client.rows("ROLLBACK TRANSACTION");
    }
}

// Whoever is chosen together with the new division stays, wherever he works.
TEST_F(Moves, LeaveWhoIsNamedWithThem) {
    // Puts the same contact, who works for the first customer, into all four columns, so that each
    // has something to lose. QX4ApproverSMTP holds a contact key like the other three and has to
    // follow the same rule.
    client.rows("UPDATE OrderMaster SET TakenContactKey = 'T0000003', StartContactKey = 'T0000003', SupervisorContactKey = 'T0000003', "
                "QX4ApproverSMTP = 'T0000003'");
    const std::string columns[] = {"TakenContactKey", "StartContactKey", "SupervisorContactKey", "QX4ApproverSMTP"};
    for (const std::string& named : columns) {
        // The named column is set to the value it already has. Comparing old and new values would
        // therefore not show that somebody chose this contact; what counts is that the statement
        // names the column. With StartContactKey named, for example, that column must read 3 and
        // the other three a dash.
        client.rows("BEGIN TRANSACTION UPDATE OrderMaster SET Division_ID = 'D0000002', " + named +
                    " = 'T0000003' WHERE Order_ID = 'O0000001'");
        for (const std::string& column : columns)
            EXPECT_EQ(client.value("SELECT ISNULL(RIGHT(" + column + ", 1), '-') FROM OrderMaster WHERE Order_ID = 'O0000001'"),
                      column == named ? "3" : "-")
                << column << " after " << named;
        client.rows("ROLLBACK TRANSACTION");
    }
}

// Hours that come in late are billed to the customer for whom they were worked.
TEST_F(Moves, LeaveLateHoursWithTheFormerCustomer) {
    // The new cards are inserted without a week and get it in a second statement, so what is
    // decided at the insert can't be final. Card 4 hangs on the assignment that ended before the
    // move, and cards 5 and 6 on the one that moved along. Card 6 gets the same employee,
    // assignment and week as card 1, which already belongs to the former customer.
    client.rows(
        "UPDATE AIM_Timecard SET EmployeeKey = 'E0000001', WeekEnding = '02/01/2026' WHERE TimecardKey = 1 "
        "UPDATE OrderMaster SET Division_ID = 'D0000002' WHERE Order_ID = 'O0000001' "
        "INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey) "
        "VALUES (4, 2, 'A0000002', 'E0000002'), (5, 2, 'A0000001', 'E0000001'), (6, 2, 'A0000001', 'E0000001') "
        "UPDATE AIM_Timecard SET WeekEnding = CASE TimecardKey WHEN 6 THEN '02/01/2026' ELSE '02/08/2026' END WHERE TimecardKey > 3");
    // Card 4 gets profile 1 through its former assignment, card 5 is a new week and stays open for
    // the new customer, and card 6 gets profile 1 because its week matches card 1.
    EXPECT_EQ(client.value("SELECT STRING_AGG(ISNULL(RIGHT(BillingProfileKey, 1), '-'), '') FROM AIM_Timecard WHERE TimecardKey > 3"),
              "1-1")
        << "the last one corrects a week that was billed before";
    // Shows the purchase order that holds for each card from 1 to 6: cards 2 and 5 take Zenith's,
    // the others keep A-1 although their order now says Z-1.
    EXPECT_EQ(client.value("SELECT STRING_AGG(PurchaseOrder, ' ') WITHIN GROUP (ORDER BY TimecardKey) FROM SlipTerms"),
              "A-1 Z-1 A-1 A-1 Z-1 A-1");
    // Takes the number away from card and assignment alike. Cards 2 and 5 still find Z-1, but a
    // card settled with the former customer must show none at all: falling back on the order would
    // print Zenith's number on the first customer's bill.
    client.rows("UPDATE AIM_Timecard SET PONumber = NULL UPDATE OrderAssignment SET PurchaseOrder = NULL");
    EXPECT_EQ(client.value("SELECT STRING_AGG(ISNULL(PurchaseOrder, '-'), ' ') WITHIN GROUP (ORDER BY TimecardKey) FROM SlipTerms"),
              "- Z-1 - - Z-1 -")
        << "who had none doesn't get the next customer's";
}

TEST_F(Moves, BringTheTermsOfTheNewCustomer) {
    // The fields are filled in on the profile before the move, because the order takes them over
    // at the moment it changes customer.
    client.rows("UPDATE CustomerBillingProfile SET InvoiceField01Data = 'one', InvoiceField02Data = 'two', InvoiceField03Data = 'three' "
                "WHERE BillingProfileKey = 'B0000002' UPDATE OrderMaster SET Division_ID = 'D0000002' WHERE Order_ID = 'O0000001'");
    EXPECT_EQ(
        client.value(
            "SELECT InvoiceField01Data + ' ' + InvoiceField02Data + ' ' + InvoiceField03Data FROM OrderMaster WHERE Order_ID = 'O0000001'"),
        "one two three");

    // and his bills: the slip of a former week is the former customer's
    client.rows("UPDATE AIM_Timecard SET EmployeeKey = 'E0000001', WeekEnding = '02/01/2026' WHERE TimecardKey = 1 "
                "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillUnits, BillRate, BillAmount) VALUES (1, 'REG', 1, 100, 100), "
                "(2, 'REG', 1, 10, 10)");
    // Both batches are billed after the move. Card 1 was given the former profile by the move, so
    // its 100 go to B0000001; card 2 names none, so its 10 go to B0000002, the profile the order
    // has now. The amounts differ so that sorting by them fixes the order of the rows.
    Client(seed.file(), "").rows("EXEC BACKOFFICE_INVOICE 1 EXEC BACKOFFICE_INVOICE 2");
    EXPECT_EQ(client.rows("SELECT BillingProfileKey, CONVERT(int, Amount) FROM AR_DOCUMENT ORDER BY 2"),
              (Rows{{"B0000002", "10"}, {"B0000001", "100"}}));
}

TEST_F(Moves, LeaveWhatWasEarnedWithWhoEarnedIt) {
    // The owner is set twice because only the second change can tell the cards apart: card 1 has
    // to keep ANNA, while card 2 goes on to BOB. Card 4 names an order but no assignment, so it
    // has no owner to show and must still keep the order's former branch and customer. Card 3 gets
    // no line and therefore doesn't appear in the figures.
    client.rows(
        "INSERT INTO AIM_Batch (BatchKey, BillingStatus) VALUES (3, '9') INSERT INTO AIM_Timecard (TimecardKey, BatchKey, OrderKey) VALUES "
        "(4, 3, 'O0000001') " // a placement
        "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillAmount) VALUES (1, 'REG', 100), (2, 'REG', 10), (4, 'REG', 900) "
        "UPDATE OrderAssignment SET OwnerUser = 'ANNA' UPDATE OrderAssignment SET OwnerUser = 'BOB' "
        "UPDATE OrderMaster SET Branch_ID = 'MKE', Division_ID = 'D0000002' WHERE Order_ID = 'O0000001'");
    EXPECT_EQ(client.rows("SELECT CONVERT(int, Sales), OwnerUser, Branch_ID, Customer_ID FROM SlipFigures ORDER BY Sales"),
              (Rows{{"10", "BOB", "MKE", "C0000002"}, {"100", "ANNA", "CHI", "C0000001"}, {"900", "NULL", "CHI", "C0000001"}}));
}

// Who was emptied can go, and what remains of his past goes after those who have left him.
TEST_F(Moves, LetTheFormerOwnerBeDeletedOrSayWhatStopsIt) {
    // Gives back the message of the error, or an empty text if the deletion went through, so that
    // success and refusal can be compared in the same way.
    const auto refusal = [&](const char* deletion) -> std::string {
        try {
            client.rows(deletion);
        } catch (const engine::Error& error) {
            return error.what();
        }
        return {};
    };
    // The only division of Zenith goes to the first customer and takes one of that customer's
    // profiles. Zenith's own profile B0000002 still exists at this point and must not stop the
    // deletion.
    client.rows("UPDATE DivisionMaster SET Customer_ID = 'C0000001', BillingProfileKey = 'B0000003' WHERE Division_ID = 'D0000002'");
    EXPECT_EQ(refusal("EXEC DELETE_CUSTOMER 'C0000002'"), "") << "nothing was left there";
    // With the contacts gone, only orders and assignments are left to name in the refusal. The
    // closed ones count as well: two orders and two assignments, of which one each is past.
    client.rows("UPDATE ContactMaster SET Division_ID = 'D0000003' WHERE Division_ID = 'D0000001'");
    EXPECT_EQ(refusal("EXEC DELETE_DIVISION 'D0000001'"),
              "This division can't be deleted because of 2 orders, 2 assignments. Tick \"Hidden\" instead.");
    // Works from the bottom up: timecards hang on assignments and assignments on orders, so each
    // step removes what would still point at the next.
    client.rows("DELETE FROM AIM_Timecard EXEC DELETE_ASSIGNMENT 'A0000001' EXEC DELETE_ASSIGNMENT 'A0000002' EXEC DELETE_ORDER 'O0000001' "
                "EXEC DELETE_ORDER 'O0000002'");
    client.rows("INSERT INTO History (History_ID, Division_ID, Employee_ID) VALUES ('H0000002', 'D0000001', 'E0000001')");
    EXPECT_EQ(refusal("EXEC DELETE_DIVISION 'D0000001'"), "");
    // The Planner condition picks a single task, so its division is repeated beside both entries.
    // H0000001 and the finished task P0000004 belong to T0000001 and follow him to D0000003.
    // H0000002 names an employee but no contact, so there is nobody to follow and its division
    // becomes NULL.
    EXPECT_EQ(
        client.rows("SELECT H.Division_ID, P.DivisionKey FROM History H, Planner P WHERE P.PlannerKey = 'P0000004' ORDER BY H.History_ID"),
        (Rows{{"D0000003", "D0000003"}, {"NULL", "D0000003"}}))
        << "what was noted about an employee there stays with him";
}

TEST_F(Moves, LeaveADivisionItsPrimaryContact) {
    client.rows("UPDATE ContactMaster SET IsPrimaryContact = CASE Contact_ID WHEN 'T0000003' THEN 0 ELSE 1 END");
    // The second text lists the primary contacts that are left, by last digit. T0000001 and
    // T0000002 start as primary and T0000003 doesn't, so T0000001 loses the mark in D0000002 but
    // keeps it in D0000003. The last case writes the division without changing it: here, unlike
    // with the contacts of an order, a column that is merely named is not a move.
    const struct {
        const char *change, *primary;
    } moves[] = {{"Division_ID = 'D0000002'", "2"}, // has its own
                 {"Division_ID = 'D0000003'", "12"},
                 {"Division_ID = 'D0000002', IsPrimaryContact = 1", "12"}, // somebody has said so
                 {"Division_ID = Division_ID", "12"}};
    for (const auto& move : moves) {
        client.rows(std::string("BEGIN TRANSACTION UPDATE ContactMaster SET ") + move.change + " WHERE Contact_ID = 'T0000001'");
        EXPECT_EQ(client.value("SELECT STRING_AGG(RIGHT(Contact_ID, 1), '') WITHIN GROUP (ORDER BY Contact_ID) FROM ContactMaster WHERE "
                               "IsPrimaryContact = 1"),
                  move.primary)
            << move.change;
        client.rows("ROLLBACK TRANSACTION");
    }
}

TEST_F(Moves, OfANameReachTheHistory) {
    // History keeps the names as text beside the keys, so each renaming has to be carried over.
    // The entry gets its employee first, since the fixture gave it none and the new name would
    // otherwise have nowhere to go. Employees are written as "Last, First" and contacts as "First
    // Last".
    client.rows("UPDATE History SET Employee_ID = 'E0000001' UPDATE EmployeeMaster SET Last_Name = 'Wed' WHERE Employee_ID = 'E0000001' "
                "UPDATE ContactMaster SET First_Name = 'Bo', Last_Name = 'Long' WHERE Contact_ID = 'T0000001' "
                "UPDATE CustomerMaster SET Customer_Name = 'Apex' UPDATE DivisionMaster SET Division_Name = 'Mill'");
    EXPECT_EQ(client.rows("SELECT Employee_Name, Contact_Name, Customer_Name, Division_Name FROM History"),
              (Rows{{"Wed, Ann", "Bo Long", "Apex", "Mill"}}));
}

TEST_F(Moves, OfAPlannedContactKeepTheirNewDate) {
    // Gives the days from today to the contact's next date and to his open task, which have to
    // agree. As the result is compared with a single row, a second open task of this kind would
    // fail the test too.
    const auto dates = [&] {
        return client.rows("SELECT DATEDIFF(day, GETDATE(), CT.Auto_Planning_Next_Date), DATEDIFF(day, GETDATE(), DatetimeSuggested) "
                           "FROM ContactMaster CT, Planner WHERE ContactKey = Contact_ID AND EventCode = 'PF' AND IsCompleted = 0");
    };
    // The interval has to be there before the history entry is marked, since the task is reckoned
    // from it: 30 days after an entry of today.
    client.rows(
        "UPDATE ContactMaster SET Auto_Planning = '30' WHERE Contact_ID = 'T0000001' UPDATE History SET AutoPlanningStatus = 'YES'");
    EXPECT_EQ(dates(), (Rows{{"30", "30"}}));
    client.rows("UPDATE ContactMaster SET Last_Name = 'Wed' WHERE Contact_ID = 'T0000001'");
    EXPECT_EQ(client.value("SELECT Subject FROM Planner WHERE EventCode = 'PF'"),
              client.value("SELECT 'Contact ' + First_Name + ' Wed' FROM ContactMaster WHERE Contact_ID = 'T0000001'"));
    // These changes aren't rolled back, so each one meets the date set by the first. Twelve
    // differs from the interval of 30, so a trigger that reckoned the date anew after a comment or
    // a change of owner would show at once.
    const char* const changes[] = {"UPDATE Planner SET Subject = 'Call', EventCode = 'PF', DatetimeSuggested = DATEADD(day, 12, "
                                   "CONVERT(date, GETDATE())) WHERE EventCode = 'PF'",
                                   "UPDATE History SET Comment = 'Bo is well'",
                                   "UPDATE ContactMaster SET UserOwner = 'ANNA', Division_ID = 'D0000003' WHERE Contact_ID = 'T0000001'"};
    for (const char* change : changes) {
        client.rows(change);
        EXPECT_EQ(dates(), (Rows{{"12", "12"}})) << change;
    }
    // A new interval is the one change here that may overrule a date set by hand: 12 becomes 60.
    client.rows("UPDATE ContactMaster SET Auto_Planning = '60' WHERE Contact_ID = 'T0000001'");
    EXPECT_EQ(dates(), (Rows{{"60", "60"}})) << "he is called less often now";
}

TEST_F(Moves, LeaveNothingOfADeletedPerson) {
    // Each table gets one row for the person who goes and one for Ann. In three of them the number
    // is only part of a text, as in "E0000003*RN" or a file name, so no foreign key can clear it
    // away. A count of 2 would mean that something was left, and 0 that Ann's row went too.
    client.rows(R"(
        INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000003', 'Cy', 'Fox')
        INSERT INTO ATTACHMENTS (Type, Context_ID) VALUES ('ECR', 'E0000003*RN'), ('ECR', 'E0000001*RN')
        INSERT INTO ONBOARDING_OUTBOUND (Outbound_Filename) VALUES ('request-E0000003.txt'), ('request-E0000001.txt')
        INSERT INTO ONBOARDING_INBOUND_OBJECTS (Inbound_Filename) VALUES ('E0000003 W-4.pdf'), ('E0000001 W-4.pdf')
        INSERT INTO PORTAL_LETTER (Employee_ID, Is_New) VALUES ('E0000003', 1), ('E0000001', 1)
        INSERT INTO BC_Batch (Batch_ID, Employee_ID, Status) VALUES (1, 'E0000003', 'NEW'), (2, 'E0000001', 'NEW')
        EXEC DELETE_EMPLOYEE 'E0000003')");
    EXPECT_EQ(client.rows("SELECT (SELECT COUNT(*) FROM ATTACHMENTS), (SELECT COUNT(*) FROM ONBOARDING_OUTBOUND), (SELECT COUNT(*) FROM "
                          "ONBOARDING_INBOUND_OBJECTS), "
                          "(SELECT COUNT(*) FROM PORTAL_LETTER), (SELECT COUNT(*) FROM BC_Batch)"),
              (Rows{{"1", "1", "1", "1", "1"}}));
}

TEST(MovedDivisions, LeaveOldInvoicesAsTheyWere) {
    const TestDatabase demo{TestDatabase::Content::Demo};
    Client client{demo.file()};
    const auto invoices = [&] {
        return client.rows("SELECT DYNInvcNmbr, TimecardKey, PurchaseOrder, InvoiceField1, InvoiceField2, InvoiceField3, Customer_Name "
                           "FROM V_EnhancedInvoiceDYN ORDER BY DYNInvcNmbr, TimecardKey, BillAmount");
    };
    const Rows before = invoices();
    // Two empty lists would be equal as well and prove nothing, so the demo content must have
    // invoices.
    ASSERT_FALSE(before.empty());
    // The numbers are text padded with zeros, so comparing them as text gives the same order as
    // comparing them as numbers.
    client.rows("UPDATE DivisionMaster SET Customer_ID = '00000007', BillingProfileKey = '00000007' WHERE Customer_ID < '00000007'");
    EXPECT_TRUE(invoices() == before);
}
