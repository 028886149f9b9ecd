#include "client.h"

#include <gtest/gtest.h>

#include <set>

// Whatever may name a record names a new one here, column by column. Then the record is deleted: either somebody is told why not, or
// nothing names it any more. New tables are found in the catalogue.
TEST(Deletions, LeaveNothingThatNamesTheRecord) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "sa"); // who may delete everything
    const std::set<std::string> stays{    // what was found last
                                      "ZMColumnData", "ZSListResult", "OrderSearchResults",
                                      // only beside what stops the deletion: an assignment, a placement, a check or an invoice
                                      "RAVL_AssignmentMerit", "RAVL_EmployeeSatisfaction", "OrderAssignmentPayCodes",
                                      "ORDER_ASSIGNMENT_SCHEDULE", "OrderCareerSupplement", "AIM_Timecard", "PRHist", "PRHistEarn",
                                      "PRVacSic", "HEALTHCARE_EMPLOYEE_SUMMARIES", "EINVLineCastDYN"};
    const struct {
        std::string kind, table, values;
    } records[] = {{"Employee", "EmployeeMaster", "(Employee_ID, First_Name, Last_Name) VALUES ('NEW', 'Cy', 'Fox')"},
                   {"Customer", "CustomerMaster", "(Customer_ID, Customer_Name) VALUES ('NEW', 'Fox')"},
                   {"Division", "DivisionMaster", "(Division_ID, Customer_ID, Division_Name) VALUES ('NEW', '00000001', 'Fox')"},
                   {"Contact", "ContactMaster", "(Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('NEW', '00000001', 'Cy', 'Fox')"},
                   {"Order", "OrderMaster", "(Order_ID, Division_ID) VALUES ('NEW', '00000001')"},
                   {"Assignment", "OrderAssignment", "(Assignment_ID, Order_ID, Employee_ID) VALUES ('NEW', '00000001', '00000001')"},
                   {"Vendor", "VendorAffiliated", "(Vendor_ID, Vendor_Name) VALUES ('NEW', 'Fox')"}};
    for (const auto& record : records) {
        const std::string begin = "BEGIN TRANSACTION INSERT INTO " + record.table + ' ' + record.values,
                          end = "EXECUTE DELETE_" + record.kind + " 'NEW'";
        EXPECT_NO_THROW(client.rows(begin + ' ' + end + " ROLLBACK TRANSACTION"));
        for (const auto& place :
             client.rows("SELECT O.name, C.name FROM sysobjects O INNER JOIN syscolumns C ON C.id = O.id "
                         "WHERE O.type = 'U' AND C.length = 8 AND (C.name LIKE '%" +
                         record.kind + "[_]ID' OR C.name LIKE '%" + record.kind + "Key') AND O.name <> '" + record.table + "'")) {
            SCOPED_TRACE(record.kind + ": " + place[0] + '.' + place[1]);
            const auto named = [&] { return client.value("SELECT COUNT(*) FROM " + place[0] + " WHERE " + place[1] + " = 'NEW'") != "0"; };
            client.rows(begin);
            if (!named()) client.rows("UPDATE TOP (1) " + place[0] + " SET " + place[1] + " = 'NEW'");
            try {
                client.rows(end);
                EXPECT_TRUE(!named() || stays.contains(place[0]));
            } catch (const engine::Error& error) {
                EXPECT_TRUE(error.message.number == 50000 || record.kind == "Vendor") << error.what(); // only he is kept by keys alone
            }
            client.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
        }
    }
}
