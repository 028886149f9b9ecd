/*
 * Runs the searches against a test database and checks what comes back. The first test builds the
 * INSERT and UPDATE of a search from the column tables, the second puts each viewable column
 * beside a match, and the third types texts into the lookup procedures. Each test starts from a
 * database of its own, adds its rows and then asks, so no test depends on another. The database is
 * declared before the client that opens its file, so the client is destroyed first.
 */
#include "client.h"

#include <gtest/gtest.h>

// The client writes the statements of a search from these rows; each of them must name what there is.
TEST(Searches, EveryColumnCanBeSearched) {
    const TestDatabase seed;
    Client client(seed.file());
    // A # table belongs to the session that makes it, so the client that creates these two also
    // fills them below. PercentMatch allows NULL because the INSERT of the loop gives values for
    // the key and CHECKFLAG only.
    client.rows("CREATE TABLE #ZMDetailTemp (Employee_ID CHAR(8) NOT NULL, CHECKFLAG INT NOT NULL, PercentMatch INT NULL)"
                " CREATE TABLE #OSResultsTemp (Order_ID CHAR(8) NOT NULL, CHECKFLAG INT NOT NULL)");
    // One kind of search: the table that lists its columns, the temporary table that takes the
    // results, the key that both sides share, and the fewest columns that must be listed.
    struct Kind {
        const char* columns;
        std::string temporary;
        std::string key;
        std::size_t atLeast;
    };
    for (const Kind& kind : {Kind{"ZMColumn", "#ZMDetailTemp", "Employee_ID", 161}, Kind{"OSColumn", "#OSResultsTemp", "Order_ID", 40}}) {
        // The order of this SELECT fixes the indexes used below: 0 is the label, 1 the searched
        // columns, 2 the tables, 3 the clause that ties them to the temporary table, 4 the
        // optional join.
        const auto columns =
            client.rows("SELECT Label, SearchColumn, SearchTable, SearchClause, JoinClause FROM " + std::string(kind.columns));
        // Without this a column table that came back empty would run the inner loop no times, and
        // the test would pass having tried nothing.
        EXPECT_GE(columns.size(), kind.atLeast);
        for (const auto& column : columns) {
            // Each part that is added begins with AND, so the condition can be empty and can only
            // follow a WHERE that already holds something.
            std::string condition = column[4].empty() ? "" : " AND " + column[4];
            // SearchColumn may hold several columns parted by '*'. With "A*B" the first pass takes
            // "A" and moves on to 2, the second finds no further '*' and takes the rest, "B", and
            // then the end of the text stops the loop. The condition becomes " AND A IS NOT NULL
            // AND B IS NOT NULL"; an empty text adds nothing.
            for (std::size_t at = 0; at < column[1].size();
                 at = column[1].find('*', at) == std::string::npos ? column[1].size() : column[1].find('*', at) + 1)
                condition += " AND " + column[1].substr(at, column[1].find('*', at) - at) + " IS NOT NULL";
            // What counts is that the database accepts the statement, not how many rows it finds.
            // The 1 = 1 gives the leading AND of the condition something to follow, and the label
            // is printed when a statement fails.
            EXPECT_NO_THROW(client.rows("INSERT INTO " + kind.temporary + " (" + kind.key + ", CHECKFLAG) SELECT DISTINCT(" + kind.key +
                                        "), 0 FROM " + column[2] + " WHERE 1 = 1" + condition))
                << column[0];
            // Here SearchClause stands where 1 = 1 stood, so it may not be empty when a condition
            // follows. The same condition serves both statements, so a column that only one of
            // them can reach is noticed.
            EXPECT_NO_THROW(client.rows("UPDATE " + kind.temporary + " SET CheckFlag = 1 FROM " + kind.temporary + ", " + column[2] +
                                        " WHERE " + column[3] + condition))
                << column[0];
        }
    }
}

// The columns A to C beside the candidates of a match.
TEST(Searches, EveryViewableColumnIsShownForTheCandidates) {
    const TestDatabase seed;
    Client client(seed.file());
    // One employee, one search that found her, and one column beside the match. The key M0000001
    // ties the last three rows together, and the loop below changes which column is shown.
    client.rows("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, MobilePhone) VALUES ('E0000001', 'Ann', "
                "'Smith', '3125550123')"
                " INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M0000001')"
                " INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES ('M0000001', 'E0000001')"
                " INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number) VALUES ('M0000001', 2)");
    const auto columns = client.rows("SELECT ColumnKey, Label FROM ZMColumn WHERE Viewable > 0");
    // Guards the loop against a list that has come back empty or much too short.
    EXPECT_GT(columns.size(), 100u);
    for (const auto& column : columns) {
        // There is no WHERE, so the row added above now asks for this column. It must be set
        // before the procedure runs, which is given only the key of the search.
        client.rows("UPDATE ZMColumnMaster SET ColumnKey = " + column[0]);
        EXPECT_NO_THROW(client.rows("EXECUTE EW_ZM_ChangeColumn 'M0000001'")) << column[1];
        // The other columns are only asked not to fail; for this one the value is checked too, and
        // it is the number given to the employee above, digits only.
        if (column[1] == "Mobile Phone") {
            EXPECT_EQ(client.value("SELECT Value FROM ZMColumnData"), "3125550123");
        }
    }
    // They are texts, and sort as what they say.
    for (const auto& [first, second] : {std::pair{"9900", "10000"},
                                        {"9.50", "10"},
                                        {"2.25", "2.5"},
                                        {"12/31/2026", "01/05/2027"},
                                        {"60601-1234", "60602"},
                                        {"9 hours", "10 hours"},
                                        {"Ann", "Bob"}})
        EXPECT_EQ(client.value("SELECT CASE WHEN dbo.sortable('" + std::string(first) + "') < dbo.sortable('" + second + "') THEN 1 END"),
                  "1")
            << first << " comes before " << second;
}

// What people type into the searches: a name, a number of the record's own, a telephone number as the lists show it.
TEST(Searches, NamesAndNumbersFindTheirOwner) {
    const TestDatabase seed;
    Client client(seed.file());
    // The rows are chosen to be mistaken for each other: 235 is both an employee's number and the
    // start of another's telephone, Rose is a first and a last name, and Núñez and O'Dell have
    // twins written without accent or apostrophe. Changing one row can change the answer of
    // several cases below.
    client.rows(
        "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Phone, MobilePhone) VALUES "
        "('00000235', 'Jason', 'Rose', '6305550176', ''), ('00000300', 'Ann', 'Van Dyke', '2355550100', ''), "
        "('00000301', 'Rose', 'Dyke', '', '3125550123'), ('00000302', 'Al', 'O''Dell', '', ''), ('00000303', 'Bo', 'Odell', '', ''), "
        "('00000304', 'José', 'Núñez', '', ''), ('00000305', 'Joy', 'Nunez', '', ''), ('00000306', 'Eva', 'Álvarez', '', ''), "
        "('00000307', 'Łukasz', 'Świątek', '', ''), ('00000308', 'Lukas', 'Alvarez', '', ''), "
        "('00000309', 'Ana-María', 'García López', '', ''), ('00000310', 'Ida', 'D''Orsi-O''Brien', '', ''), "
        "('00000311', 'Al', 'O''Brien', '', '')"
        " INSERT INTO CustomerMaster (Customer_ID, Customer_Name, Legal_Name) VALUES ('00000007', 'Rosemont Foods', 'Cook''s Corner "
        "Inc.'), "
        "('00000012', 'Müller Tools', ''), ('00000013', 'St. Ann Tri-State & Sons', ''), ('00000014', 'San Jose Foods', ''), ('00000015', "
        "'O''Fallon Print', '')"
        " INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Phone) VALUES "
        "('00000008', '00000007', 'Kitchen', '8475550111')"
        " INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, Phone, MobilePhone, InternetSMTPEmail) VALUES "
        "('00000009', '00000008', 'Mia', 'Rossi', '8475550112', '3125550177', 'm_rossi@example.com'), "
        "('00000012', '00000008', 'Zoë', 'D''Amé', '', '', ''), "
        "('00000013', '00000008', 'Zoë', 'Żak', '', '', ''), ('00000014', '00000008', 'Ana-María', 'Gil', '', '', '')"
        " INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType) VALUES ('00000010', '00000007', '00000008', 'T')"
        " INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, Division_ID, Start_DateTime, End_Estimate_Date, "
        "End_Actual_Date) VALUES ('00000011', '00000010', '00000235', '00000007', '00000008', '1/5/2026 8:00 AM', '2/5/2026', '3/5/2026')"
        " UPDATE EmployeeMaster SET HotDate = GETDATE() WHERE Employee_ID = '00000301'"
        " UPDATE EmployeeMaster SET UserDefined5 = 'His spouse calls' WHERE Employee_ID = '00000300'"
        " INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID) VALUES ('00000303', 'RN')"
        " INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) VALUES ('00000302', 'Z1')"
        " UPDATE OrderMaster SET Job_Description = 'Paints', InvoiceField03Data = 'PO-7'");
    // The list chooses the procedure, and the names found are joined by semicolons in the order
    // the procedure returns them. The typed text goes between quotes as it stands, so an
    // apostrophe has to be doubled here, as in O''Brien. An empty last field means that nothing
    // may be found.
    const struct {
        const char *list, *typed, *found;
    } cases[] = {
        {"EMPLOYEE", "rose", "Rose, Jason"},
        {"EMPLOYEE", "van d", "Van Dyke, Ann"},
        {"EMPLOYEE", "dyke, r", "Dyke, Rose"},
        {"EMPLOYEE", "235", "Rose, Jason"}, // and nobody whose telephone begins so
        {"EMPLOYEE", "(235", "Van Dyke, Ann"},
        {"EMPLOYEE", "(312) 555-0123", "Dyke, Rose"},
        {"EMPLOYEE", "+1 630.555", "Rose, Jason"},
        {"EMPLOYEE", "50%", ""},
        {"EMPLOYEE", "odell", "O'Dell, Al;Odell, Bo"},
        {"EMPLOYEE", "nunez, jo", "Núñez, José;Nunez, Joy"},
        {"EMPLOYEE", "Núñ", "Núñez, José;Nunez, Joy"},
        {"EMPLOYEE", "alvarez", "Álvarez, Eva;Alvarez, Lukas"},
        {"EMPLOYEE", "lukas", "Alvarez, Lukas;Świątek, Łukasz"},
        {"EMPLOYEE", "lukasz swia", "Świątek, Łukasz"},
        {"EMPLOYEE", "swiatek, l", "Świątek, Łukasz"},
        {"EMPLOYEE", "eva alvarez", "Álvarez, Eva"},
        {"EMPLOYEE", "jose nunez", "Núñez, José"},
        {"EMPLOYEE", "jose", "Núñez, José"},
        {"EMPLOYEE", "garcia lopez", "García López, Ana-María"},
        {"EMPLOYEE", "ana maria garcia lo", "García López, Ana-María"},
        {"EMPLOYEE", "garcia lopez, ana m", "García López, Ana-María"},
        {"EMPLOYEE", "O''Brien", "D'Orsi-O'Brien, Ida;O'Brien, Al"},
        {"EMPLOYEE", "obrien, i", "D'Orsi-O'Brien, Ida"},
        {"EMPLOYEE", "dorsi o", "D'Orsi-O'Brien, Ida"},
        {"EMPLOYEE", "brien, a", "O'Brien, Al"},
        {"EMPLOYEE", "r_se", ""},
        {"CUSTOMER", "7", "Rosemont Foods"},
        {"CUSTOMER", "(847) 555-0111", "Rosemont Foods"},
        {"CUSTOMER", "corner", "Rosemont Foods"},
        {"CUSTOMER", "cooks", "Rosemont Foods"},
        {"CUSTOMER", "muller", "Müller Tools"},
        {"CUSTOMER", "fallon pr", "O'Fallon Print"},
        {"CUSTOMER", "st ann tri state s", "St. Ann Tri-State & Sons"},
        {"CUSTOMER", "tri-state & sons", "St. Ann Tri-State & Sons"},
        {"CUSTOMER", "m_rossi@", "Rosemont Foods"},
        {"CUSTOMER", "847 555-0112", "Rosemont Foods"},
        {"CUSTOMER", "312 555-0177", "Rosemont Foods"},
        {"CONTACT", "847 555-0112", "Mia Rossi"},
        {"CONTACT", "312 555-0177", "Mia Rossi"},
        {"CONTACT", "zoe", "Zoë D'Amé;Zoë Żak"},
        {"CONTACT", "zoe dame", "Zoë D'Amé"},
        {"CONTACT", "ame", "Zoë D'Amé"},
        {"CONTACT", "zoe zak", "Zoë Żak"},
        {"CONTACT", "ana maria g", "Ana-María Gil"},
        {"ALL", "ros", "Rose, Jason;Rosemont Foods;Rosemont Foods;Rossi, Mia"},
        {"ALL", "van dyke", "Van Dyke, Ann"},
        {"ALL", "odell", "O'Dell, Al;Odell, Bo"},
        {"ALL", "zoe zak", "Żak, Zoë"},
        {"ALL", "lukasz", "Świątek, Łukasz"},
        {"ALL", "nunez", "Núñez, José;Nunez, Joy"},
        {"ALL", "jose nunez", "Núñez, José"},
        {"ALL", "jose", "Núñez, José;San Jose Foods"}, // a customer hides nobody's first name
        {"ALL", "zoe dame", "D'Amé, Zoë"},
        {"ALL", "garcia lopez", "García López, Ana-María"},
        {"ALL", "ana maria garcia", "García López, Ana-María"},
        {"ALL", "ana maria gil", "Gil, Ana-María"},
        {"ALL", "gil, ana m", "Gil, Ana-María"},
        {"ALL", "(312) 555-0123", "Dyke, Rose"},
        {"ALL", "#0123", "Dyke, Rose"},
        {"ALL", "#0177", "Rossi, Mia"},
        {"ALL", "/235", "Rose, Jason"},
        {"ALL", "235", "Rose, Jason"},
        {"ALL", "#x", ""},
        {"ALL", "!", "Dyke, Rose"},
        {"ALL", "!rose", ""},
        {"ALL", "~spouse", "Van Dyke, Ann"},
        {"ALL", "^RN", "Odell, Bo"},
        {"ALL", "$Z1", "O'Dell, Al"},
        {"ALL", "@rossi", "Rossi, Mia"},
        {"ALL", "&paint", "Rosemont Foods"},
        {"ALL", ")&&po-7", "Rosemont Foods"},
        {"ALL", ")S1/5/2026", "Rose, Jason"},
        {"ALL", ")E2/5/2026", "Rose, Jason"},
        {"ALL", ")F3/5/2026", "Rose, Jason"},
        {"ALL", ")F2/5/2026", ""},
    };
    for (const auto& test : cases) {
        const std::string list = test.list;
        // For customers the name is in the first column of the answer and the procedure is called
        // with '1'; for the other lists it is in the second and the call has '2'.
        const int name = list == "CUSTOMER" ? 0 : 1;
        std::string found;
        // Order and repetition both count: "ros" in ALL must give Rosemont Foods twice, between
        // Rose and Rossi. Without rows the text stays empty, which is what the cases with an empty
        // answer compare with.
        for (const auto& row : client.rows("EXECUTE GRID_LOOKUP_" + list + " '" + (name ? "2" : "1") + "', '" + test.typed + "'"))
            found += (found.empty() ? "" : ";") + row[std::size_t(name)];
        EXPECT_EQ(found, test.found) << list << ' ' << test.typed;
    }

    // People by what is said of their assignments: nobody, until there is such a one.
    const char* const kinds[] = {")A", ")V", ")B", ")&weld", ")#P-7", ")Nross"};
    // Counts the rows for a typed text; the names are not looked at here.
    const auto found = [&](const char* kind) { return client.rows(std::string("EXECUTE GRID_LOOKUP_ALL '2', '") + kind + "'").size(); };
    // Asking before the details exist shows that a later hit comes from the rows added next and
    // not from those above.
    for (const char* kind : kinds) EXPECT_EQ(found(kind), 0u) << kind;
    // The updates have no WHERE, so they reach the one assignment and the one order added above.
    // The title Welder answers to weld, the purchase order to P-7, and contact 00000009 is Rossi,
    // who answers to ross. The actual end is taken away again.
    client.rows(
        "INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('00000015', 'Temps') UPDATE OrderAssignment SET VendorKey = "
        "'00000015', IsBookedSoft = 1, End_Actual_Date = NULL, PurchaseOrder = 'P-7' UPDATE OrderMaster SET Position_Title = 'Welder', "
        "TakenContactKey = '00000009'");
    // The same texts must now find exactly one row each, so a person who came up twice would fail
    // too.
    for (const char* kind : kinds) EXPECT_EQ(found(kind), 1u) << kind;
}
