#include "client.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(Demo, IsALivingAgency) {
    const SeedCopy copy;
    ASSERT_EQ(std::system(((TestDatabase::build() / "server/schema/make_demo").string() + " " + copy.file()).c_str()),
              0);
    Client client(copy.file());
    const auto number = [&](const std::string& text) {
        return std::stoi(client.value("SELECT COUNT(*) FROM " + text));
    };

    EXPECT_EQ(number("EmployeeMaster"), 300);
    EXPECT_EQ(number("CustomerMaster"), 40);
    EXPECT_EQ(number("OrderMaster"), 120);
    EXPECT_GT(number("OrderAssignment WHERE End_Actual_Date IS NULL"), 30);
    EXPECT_GT(number("OrderMaster WHERE Status = '1'"), 5);
    EXPECT_GT(number("History WHERE Actual_DateTime > DATEADD(day, -14, GETDATE())"), 20);
    EXPECT_GT(number("Planner WHERE DatetimeSuggested > GETDATE()"), 20);
    EXPECT_GT(number("AIM_TimecardLine"), 50);

    // What cannot be.
    EXPECT_EQ(number("EmployeeMaster WHERE Phone NOT LIKE '[2-9][0-9][0-9]55501[0-9][0-9]' OR InternetSMTPEmail NOT "
                     "LIKE '%example.com'"),
              0);
    EXPECT_EQ(number("EmployeeMaster WHERE ISNULL(City, '') = ''"), 0);
    EXPECT_EQ(
        number(
            "OrderAssignment A, OrderAssignment B WHERE A.Employee_ID = B.Employee_ID AND A.Assignment_ID < "
            "B.Assignment_ID AND A.Start_DateTime < B.End_Estimate_Date AND B.Start_DateTime < A.End_Estimate_Date"),
        0);
    EXPECT_EQ(number("History WHERE Comment LIKE '%{%'"), 0);
    for (const char* contradiction :
         {"History H, EmployeeMaster E WHERE H.Employee_ID = E.Employee_ID AND H.Actual_DateTime < E.SourceDate",
          "History WHERE Actual_DateTime > GETDATE()",
          "OrderMaster WHERE Taken_DateTime > GETDATE() OR Taken_DateTime > Start_DateTime",
          "OrderAssignment A WHERE NOT EXISTS (SELECT * FROM EmployeePRMaster P WHERE P.Employee_ID = A.Employee_ID "
          "AND P.HireDate <= A.Start_DateTime)",
          "EmployeeEducation D, EmployeePRMaster P WHERE D.Employee_ID = P.Employee_ID AND CONVERT(int, "
          "RIGHT(D.End_Date, 4)) < YEAR(P.BirthDate) + 17"})
        EXPECT_EQ(number(contradiction), 0) << contradiction;
    EXPECT_EQ(number("EmployeeSkill WHERE Skill_ID NOT IN (SELECT Code FROM IO_Skill)"), 0);
    EXPECT_EQ(number("OrderMaster WHERE WCCode IS NULL OR Customer_ID IS NULL"), 0);
    EXPECT_EQ(client.value("EXEC FetchNextSequence EmployeeMaster"), "00000301");
}
