#include "client.h"

#include <gtest/gtest.h>

// Who has no right to it learns it in no other way either.
TEST(Rights, AreAskedByWhatHasNoScreenOfItsOwn) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client owner(database.file()), erin(database.file(), "ERIN"), grace(database.file(), "GRACE");
    const std::string number =
        owner.value("SELECT MIN(REPLACE(SocialSecurityNumber, '-', '')) FROM EmployeePRMaster WHERE SocialSecurityNumber <> ''");
    const auto found = [](Client& client, const std::string& search) {
        return client.rows("EXECUTE GRID_LOOKUP_ALL '1', '" + search + "'").size();
    };
    for (const std::size_t digits : {3, 5, 8}) {
        EXPECT_GE(found(erin, number.substr(0, digits)), 1u);
        EXPECT_EQ(found(grace, number.substr(0, digits)), 0u);
    }
    EXPECT_EQ(found(grace, number), 1u) << "she has been told the whole number";

    // whatever one asks with; what has the last digits in it comes from the server's own function
    const std::string whole = "SELECT TOP 1 SocialSecurityNumber FROM EmployeePRMaster WHERE SocialSecurityNumber = '" + number + "'",
                      last = number.substr(5);
    EXPECT_EQ(erin.value(whole), number);
    EXPECT_EQ(grace.value(whole), "***-**-" + last);
    EXPECT_EQ(grace.value("SELECT LEFT(MAX(SocialSecurityNumber), 7) FROM EmployeeInProcessing"), "***-**-");
    EXPECT_EQ(grace.value("SELECT TOP 1 LEFT(Number, 5) FROM (SELECT EMSSN AS Number FROM PRHist) X WHERE Number > ''"), "*****");
    EXPECT_EQ(grace.value("SELECT dbo.ShownSSN(MIN(Employee_ID)) FROM EmployeePRMaster WHERE SocialSecurityNumber = '" + number + "'"),
              "***-**-" + last);
    EXPECT_THROW(grace.rows("EXECUTE GL_CHECK_VOID 1, '1/1/2027', '', 1, 0"), engine::Error)
        << "who pays nobody can't have a check issued again";
    EXPECT_THROW(grace.rows("UPDATE EmployeePRMaster SET SocialSecurityNumber = '***-**-" + last + "'"), engine::Error);

    const char* const searches[] = {"a", ")A"}; // people and assignments
    for (const char* search : searches) EXPECT_GT(found(grace, search), 0u);
    EXPECT_FALSE(grace.rows("EXECUTE GRID_LOOKUP_HOTLIST '1'").empty());
    owner.rows("UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE GroupName = 'Front Desk' AND Object_ID IN ('EM02', 'CM01', 'DV01', "
               "'CT02', 'OM02')");
    for (const char* search : searches) EXPECT_EQ(found(grace, search), 0u) << search;
    EXPECT_TRUE(grace.rows("EXECUTE GRID_LOOKUP_HOTLIST '1'").empty());
    EXPECT_EQ(grace.value("SELECT COUNT(*) FROM dbo.PendingPlanItem('*', 1, 1, NULL, 0) WHERE [Employee ID] > '' AND [User] <> 'GRACE'"),
              "0");
    EXPECT_NE(erin.value("SELECT COUNT(*) FROM dbo.PendingPlanItem('*', 1, 1, NULL, 0) WHERE [Employee ID] > '' AND [User] <> 'ERIN'"),
              "0");

    const std::string flash = "DYN_FLASH_REPORT_ALL '01/01/2020', '12/31/2079'";
    EXPECT_THROW(grace.rows(flash), engine::Error);
    const std::size_t customers = erin.rows(flash).size();
    owner.rows("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\\BranchFilter'");
    EXPECT_LT(erin.rows(flash).size(), customers);
    EXPECT_FALSE(erin.rows(flash).empty());
}
