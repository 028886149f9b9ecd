#include "client.h"

#include <gtest/gtest.h>

// The client writes the statements of a search from these rows; each of them must name what there is.
TEST(Searches, EveryColumnCanBeSearched) {
    const SeedCopy seed;
    Client client(seed.file());
    client.rows(
        "CREATE TABLE #ZMDetailTemp (Employee_ID CHAR(8) NOT NULL, CHECKFLAG INT NOT NULL, PercentMatch INT NULL)"
        " CREATE TABLE #OSResultsTemp (Order_ID CHAR(8) NOT NULL, CHECKFLAG INT NOT NULL)");
    struct Kind {
        const char* columns;
        std::string temporary;
        std::string key;
        std::size_t atLeast;
    };
    for (const Kind& kind :
         {Kind{"ZMColumn", "#ZMDetailTemp", "Employee_ID", 161}, Kind{"OSColumn", "#OSResultsTemp", "Order_ID", 40}}) {
        const auto columns = client.rows("SELECT Label, SearchColumn, SearchTable, SearchClause, JoinClause FROM " +
                                         std::string(kind.columns));
        EXPECT_GE(columns.size(), kind.atLeast);
        for (const auto& column : columns) {
            std::string condition = column[4].empty() ? "" : " AND " + column[4];
            for (std::size_t at = 0; at < column[1].size();
                 at = column[1].find('*', at) == std::string::npos ? column[1].size() : column[1].find('*', at) + 1)
                condition += " AND " + column[1].substr(at, column[1].find('*', at) - at) + " IS NOT NULL";
            EXPECT_NO_THROW(client.rows("INSERT INTO " + kind.temporary + " (" + kind.key +
                                        ", CHECKFLAG) SELECT DISTINCT(" + kind.key + "), 0 FROM " + column[2] +
                                        " WHERE 1 = 1" + condition))
                << column[0];
            EXPECT_NO_THROW(client.rows("UPDATE " + kind.temporary + " SET CheckFlag = 1 FROM " + kind.temporary +
                                        ", " + column[2] + " WHERE " + column[3] + condition))
                << column[0];
        }
    }
}

// The columns A to C beside the candidates of a match.
TEST(Searches, EveryViewableColumnIsShownForTheCandidates) {
    const SeedCopy seed;
    Client client(seed.file());
    client.rows("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, MobilePhone) VALUES ('E0000001', 'Ann', "
                "'Smith', '3125550123')"
                " INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M0000001')"
                " INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES ('M0000001', 'E0000001')"
                " INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number) VALUES ('M0000001', 2)");
    const auto columns = client.rows("SELECT ColumnKey, Label FROM ZMColumn WHERE Viewable > 0");
    EXPECT_GT(columns.size(), 100u);
    for (const auto& column : columns) {
        client.rows("UPDATE ZMColumnMaster SET ColumnKey = " + column[0]);
        EXPECT_NO_THROW(client.rows("EXECUTE EW_ZM_ChangeColumn 'M0000001'")) << column[1];
        if (column[1] == "Mobile Phone") {
            EXPECT_EQ(client.value("SELECT Value FROM ZMColumnData"), "3125550123");
        }
    }
}
