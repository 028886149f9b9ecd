#include "client.h"

#include <gtest/gtest.h>

namespace {

struct Case {
    const char *what, *before, *question, *answer; // values are parted by commas, rows by semicolons
};

// Ann has 15.00 an hour at Acme's plant, for which Acme pays 22.50. Each answer was worked out by hand.
const Case cases[] = {
    {"her skills at a glance",
     "INSERT INTO IO_Skill (Code, Description) VALUES ('Z0', 'Baking'), ('Z1', 'Frying'), ('Z5', 'Sewing') "
     "INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Years_Experience) VALUES ('E0000001', 'Z5', 5), ('E0000001', 'Z1', 1), ('E0000001', 'Z0', 0)",
     "EXECUTE QORZM_CAREER_QUICKVIEW 'Skill', 'E0000001'", "Baking; Frying, 1 year; Sewing, 5 years"},
    {"who she is",
     "UPDATE EmployeeMaster SET Phone = '3125550101', InternetSMTPEmail = 'ann@example.com' "
     "INSERT INTO EmployeeAvailability (Employee_ID, WageDesired) VALUES ('E0000001', 17.5)",
     "EXECUTE QORZM_CAREER_QUICKVIEW 'Chunky', 'E0000001'",
     "Ann Smith, not classified\n(312) 555-0101\nann@example.com\nWants $17.50 an hour, 1 assignment, 1 of them open"},
    {"her schools, the latest first",
     "INSERT INTO EmployeeEducation (Employee_ID, Education_ID, Institution_Name, Start_Date, End_Date) "
     "VALUES ('E0000001', 'S1', 'Lake View High', '092001', '062005'), ('E0000001', 'S2', 'Truman', '092005', '062009')",
     "EXECUTE QORZM_CAREER_QUICKVIEW 'Education', 'E0000001'", "Truman (2009); Lake View High (2005)"},
    {"her jobs, the latest first",
     "INSERT INTO EmployeePastEmployer (Employee_ID, Past_Employer_ID, Company_Name, Job_Title, Start_Date, End_Date) "
     "VALUES ('E0000001', 'J1', 'Bell', 'Clerk', '012010', '122012'), ('E0000001', 'J2', 'Cox', 'Packer', '012013', NULL)",
     "EXECUTE QORZM_CAREER_QUICKVIEW 'Emppemp', 'E0000001'",
     "Packer at Cox, 01/2013 to now, NULL, ; Clerk at Bell, 01/2010 to 12/2012, NULL, "},
    {"a paper that expires today",
     "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, ExpirationDate, RestrictAssignmentIfExpired) VALUES ('E0000001', 'RN', @Today, 1)",
     "EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'", "0, 0, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL"},
    {"one that expired yesterday",
     "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, ExpirationDate, RestrictAssignmentIfExpired) VALUES ('E0000001', 'RN', @Today - 1, 1)",
     "EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'", "1, 0, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL"},
    {"what her customer demands, when she has met something else",
     "INSERT INTO CustomerAssignmentRequirements (Customer_ID, Assignment_Requirement) SELECT 'C0000001', MIN(Code) FROM IO_AssignmentRequirements "
     "INSERT INTO EmployeeAssignmentRequirements (Employee_ID, Assignment_Requirement, Date_Met) SELECT 'E0000001', MAX(Code), @Today FROM IO_AssignmentRequirements",
     "EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'", "0, 1, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL"},
    {"a contact without an e-mail address", "UPDATE ContactMaster SET InternetSMTPEmail = ''", "EXECUTE VEXTRA_REQUIREMENTS_CONTACT 'T0000001', 'Bo Lee'",
     "Bo Lee has no e-mail address."},
    {"whose address and whose name somebody has",
     "UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann@example.com' "
     "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Phone) VALUES ('E0000000', 'Joe', 'Day', '3125550101')",
     "EXECUTE FindKnownEmployee 'Day', 'Joe', '3125550101', 'ann@example.com'", "Ann Smith, same e-mail address"},
    {"the office's names in a written resume", "", "EXECUTE QOR_GetResumeGeneratorFields", "$$$BranchName$$$, NULL; $$$BranchPhone$$$, NULL"},
    {"and their values", "UPDATE CFG_BranchProfile SET Phone = '3125550100', Branch_Name = 'Loop' WHERE Branch_ID = 'CHI'",
     "EXECUTE QOR_GetResumeGeneratorFields 'E0000001'", "$$$BranchName$$$, Loop; $$$BranchPhone$$$, 3125550100"},
    {"her rates",
     "UPDATE OrderAssignment SET RateOTPay = 21, RateDTPay = 30, RateOTBill = 31, RateDTBill = 45, RateRGVendor = 16, RateOTVendor = 24, RateDTVendor = 32",
     "SELECT Code, PayRate, BillRate FROM AssignmentRate WHERE Code IN ('REG', 'OT', 'DT') ORDER BY PayRate",
     "REG, 15.0000, 22.5000; OT, 21.0000, 31.0000; DT, 30.0000, 45.0000"},
    {"and a vendor's",
     "INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps') UPDATE OrderAssignment SET VendorKey = 'V0000001', "
     "RateOTPay = 21, RateDTPay = 30, RateOTBill = 31, RateDTBill = 45, RateRGVendor = 16, RateOTVendor = 24, RateDTVendor = 32",
     "SELECT Code, PayRate, BillRate FROM AssignmentRate WHERE Code IN ('REG', 'OT', 'DT') ORDER BY PayRate",
     "REG, 16.0000, 22.5000; OT, 24.0000, 31.0000; DT, 32.0000, 45.0000"},
    {"what an hour earns: just what is asked for, less, and less than the branch warns of",
     "UPDATE CFG_BranchProfile SET Gross_Profit_Estimator = 0.1 DELETE FROM JobBillRate "
     "INSERT INTO JobBillRate (Billing_Code, Branch_ID, MarginWARN) SELECT MIN(Billing_Code), 'CHI', 20 FROM JobBillCode "
     "UPDATE CustomerBillingProfile SET MarkupRG = 2, MarkupOT = 2, MarkupDT = 2, MarginRG = 45, MarginOT = 45, MarginDT = 45 "
     "DECLARE @Code varchar(4) SELECT @Code = Billing_Code FROM JobBillRate",
     "EXECUTE PAYBILL_RATE_CALCULATOR 0, 'B0000001', 'CHI', @Code, '', '', '', 10, 20, 10, 15, 10, 12",
     "RG, 2.0000, 45.000000, 11.000000000, 9.00000000, G, G, ; "
     "OT, 1.5000, 26.666700, 11.000000000, 4.00000000, Y, Y, The margin is below the 45% that is asked for.; "
     "DT, 1.2000, 8.333300, 11.000000000, 1.00000000, Y, R, The margin is below 20%, where the branch warns."},
    {"what is owed on the day, and on the next",
     "INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount) "
     "VALUES ('IVC0000001', 'B0000001', @Today - 31, @Today - 1, 100, 40), ('IVC0000002', 'B0000001', @Today, @Today, 7, 0)",
     "EXECUTE QORCUS_RMSummaryQuick 'C0000001', 'CM'",
     "Not due yet,           7.00; 1 to 30 days past due,          60.00; 31 to 60 days,           0.00; 61 to 90 days,           0.00; "
     "91 to 120 days,           0.00; 121 to 180 days,           0.00; More than 180 days,           0.00; Balance,          67.00"},
    {"how far a purchase order is used",
     "INSERT INTO CUSTOMER_PO_TRACKING (CustomerKey, PurchaseOrder, LimitAmount) VALUES ('C0000001', 'A-1', 200) "
     "INSERT INTO EINVLineCastDYN (DYNInvcNmbr, CustomerKey, PurchaseOrder, Amount) VALUES ('IVC0000001', 'C0000001', 'A-1', 50), ('IVC0000002', 'C0000001', 'A-2', 90)",
     "SELECT UsedAmount, RemainingAmount, UsedPercent FROM CUSTOMER_PO_TRACKING", "50.0000, 150.0000, 25.00"},
    {"a fee of 5 % for 8.60 hours",
     "UPDATE OrderAssignment SET ACAFee_Amount = 5, ACAFee_IsPercentOrAmount = 'P' INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey) VALUES (7, 'A0000001') "
     "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillUnits, BillRate, BillAmount) VALUES (7, 'REG', 8.6, 22.5, 193.5) EXECUTE ACA_FEE_LINES 7, 7",
     "SELECT PayBillCode, BillUnits, BillRate, BillAmount FROM AIM_TimecardLine ORDER BY LineKey", "REG, 8.6000, 22.5000, 193.5000; ACA, 8.6000, 1.1300, 9.7200"},
    {"the appointments of March",
     "INSERT INTO Planner (PlannerKey, ContactKey, EmployeeKey, DatetimeActual, Subject) VALUES ('P0000001', 'T0000001', 'E0000001', '2027-02-28 23:00', ''), "
     "('P0000002', 'T0000001', 'E0000001', '2027-03-01', ''), ('P0000003', 'T0000001', 'E0000001', '2027-03-31 23:00', ''), "
     "('P0000004', 'T0000001', 'E0000001', '2027-04-01', '') CREATE TABLE #Item (A varchar(36), B char(8), C char(8), Customer varchar(50), Contact varchar(50), "
     "Employee varchar(50), D char(8), StartDate datetime, E datetime, F varchar(15), G char(8), H int, I datetime, J datetime, K int, L varchar(60), "
     "M varchar(254), N varchar(max), O int, P varchar(8)) INSERT INTO #Item EXECUTE PLANNER_SCHEDULED_MONTH '2027-03-01'",
     "SELECT Customer, Contact, Employee, CONVERT(varchar(10), StartDate, 101) FROM #Item", "Acme, Bo Lee, Ann Smith, 03/01/2027; Acme, Bo Lee, Ann Smith, 03/31/2027"},
    {"who speaks for the customer", "UPDATE OrderMaster SET SupervisorContactKey = 'T0000001'", "EXECUTE OM_CAREER_GET_CONTACT 'O0000001'", "O0000001, T0000001"},
    {"whom a calling service reaches, and where",
     "UPDATE EmployeeMaster SET Phone = '3125550101', MobilePhone = '3125550102' UPDATE ContactMaster SET Phone = '' "
     "INSERT INTO EXPORT_LIST_MEMBERSHIP (Export_ID, Employee_ID, Contact_ID) VALUES (5, 'E0000001', NULL), (6, 'E0000001', NULL), (5, NULL, 'T0000001')",
     "EXECUTE EXPORT_FORMAT_C05 5", "3125550102, Ann, Smith"},
    {"a customer on hold", "UPDATE CustomerBillingProfile SET CreditStatus = 'H'", "SELECT dbo.service_warning('C0000001', 'B0000001')",
     "Credit status of this customer: On hold"},
    {"one who isn't served any more", "UPDATE CustomerMaster SET DoNotService = 1", "SELECT dbo.service_warning('C0000001', 'B0000001')",
     "Customer is designated \"Do Not Service\", so no assignments are allowed"},
    {"what the payroll service pays",
     "INSERT INTO EmployeePRMaster (Employee_ID, ADPIsActive, ADPCompanyCode, ADPFileNumber) VALUES ('E0000001', 1, 'CAL', '17') "
     "INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (3, '1'), (4, '7') INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey, WeekEnding) "
     "VALUES (7, 3, 'A0000001', 'E0000001', '2027-01-03'), (8, 4, 'A0000001', 'E0000001', '2027-01-03') INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, "
     "PayRate, PayAmount, BillAmount) VALUES (7, 'REG', 8, 15, 120, 180), (7, 'EXP', 0, 0, 0, 5), (8, 'REG', 9, 15, 135, 0)",
     "EXECUTE QORADP_CollectTimecardFileInfo_CS 'CAL'", "CAL, 3, 17, Smith, Ann, NULL, 01/03/2027, REG, 8.0000, 15.0000, 120.0000"},
    {"hours of her own and of a vendor, and expenses",
     "INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey) VALUES (7, 'A0000001') INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayAmount, VendorUnits, "
     "VendorAmount, BillUnits, BillAmount) VALUES (7, 'REG', 8, 120, 0, 0, 8, 180), (7, 'OT', 0, 0, 2, 50, 2, 66), (7, 'EXP', 1, 30, 0, 0, 1, 30)",
     "SELECT CONVERT(int, Hours), CONVERT(int, BillHours), CONVERT(int, Sales), CONVERT(int, Wages), CONVERT(int, Cost) FROM WorkDone ORDER BY LineKey",
     "8, 8, 180, 120, 120; 2, 2, 66, 0, 50; 0, 0, 30, 30, 30"},
};

} // namespace

TEST(Answers, AreWhatPeopleReckon) {
    const TestDatabase seed;
    Client client(seed.file(), "sa");
    hireAnn(client);
    client.rows("UPDATE OrderAssignment SET Start_DateTime = '2027-03-01 08:00'");
    for (const Case& one : cases) {
        std::string answer;
        client.rows("BEGIN TRANSACTION");
        for (const auto& row : client.rows(std::string("DECLARE @Today datetime = CONVERT(date, GETDATE()) ") + one.before + ' ' + one.question)) {
            answer += answer.empty() ? "" : "; ";
            for (std::size_t i = 0; i < row.size(); ++i) answer += (i ? ", " : "") + row[i];
        }
        EXPECT_EQ(answer, one.answer) << one.what;
        client.rows("ROLLBACK TRANSACTION");
    }
}
