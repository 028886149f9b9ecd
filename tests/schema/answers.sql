-- What is asked about people, orders and their money; each answer was worked out by hand. Ann has 15.00 an hour at Acme's plant, for
-- which Acme pays 22.50, and Joe waits for work. @Today is today.
UPDATE OrderAssignment SET Start_DateTime = '2027-03-01 08:00'
UPDATE OrderMaster SET Position_Title = 'Packer'
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID) VALUES ('E0000002', 'Joe', 'Day', 'MKE')

-- her skills at a glance
INSERT INTO IO_Skill (Code, Description) VALUES ('Z0', 'Baking'), ('Z1', 'Frying'), ('Z5', 'Sewing')
INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Years_Experience)
VALUES ('E0000001', 'Z5', 5), ('E0000001', 'Z1', 1), ('E0000001', 'Z0', 0)
EXECUTE QORZM_CAREER_QUICKVIEW 'Skill', 'E0000001'
--> Baking
--> Frying, 1 year
--> Sewing, 5 years

-- who she is
UPDATE EmployeeMaster SET Phone = '3125550101', InternetSMTPEmail = 'ann@example.com'
INSERT INTO EmployeeAvailability (Employee_ID, WageDesired) VALUES ('E0000001', 17.5)
EXECUTE QORZM_CAREER_QUICKVIEW 'Chunky', 'E0000001'
--> Ann Smith, not classified
--> (312) 555-0101
--> ann@example.com
--> Wants $17.50 an hour, 1 assignment, 1 of them open

-- her schools, the latest first
INSERT INTO EmployeeEducation (Employee_ID, Education_ID, Institution_Name, Start_Date, End_Date)
VALUES ('E0000001', 'S1', 'Lake View High', '092001', '062005'), ('E0000001', 'S2', 'Truman', '092005', '062009')
EXECUTE QORZM_CAREER_QUICKVIEW 'Education', 'E0000001'
--> Truman (2009)
--> Lake View High (2005)

-- her jobs, the latest first
INSERT INTO EmployeePastEmployer (Employee_ID, Past_Employer_ID, Company_Name, Job_Title, Start_Date, End_Date)
VALUES ('E0000001', 'J1', 'Bell', 'Clerk', '012010', '122012'), ('E0000001', 'J2', 'Cox', 'Packer', '012013', NULL)
EXECUTE QORZM_CAREER_QUICKVIEW 'Emppemp', 'E0000001'
--> Packer at Cox, 01/2013 to now, NULL,
--> Clerk at Bell, 01/2010 to 12/2012, NULL,

-- a paper that expires today
INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, ExpirationDate, RestrictAssignmentIfExpired)
VALUES ('E0000001', 'RN', @Today, 1)
EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'
--> 0, 0, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL

-- one that expired yesterday
INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, ExpirationDate, RestrictAssignmentIfExpired)
VALUES ('E0000001', 'RN', @Today - 1, 1)
EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'
--> 1, 0, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL

-- what her customer demands, when she has met something else
INSERT INTO CustomerAssignmentRequirements (Customer_ID, Assignment_Requirement) SELECT 'C0000001', MIN(Code) FROM IO_AssignmentRequirements
INSERT INTO EmployeeAssignmentRequirements (Employee_ID, Assignment_Requirement, Date_Met)
SELECT 'E0000001', MAX(Code), @Today FROM IO_AssignmentRequirements
EXECUTE EM_ASSIGN_TO_OM_INFO 'O0000001', 'E0000001'
--> 0, 1, 0, 0, 1, 0, 1, 0, 1, 0, NULL, 0, 1, 0, 2027-03-01 08:00:00.000, NULL

-- a contact without an e-mail address
UPDATE ContactMaster SET InternetSMTPEmail = ''
EXECUTE VEXTRA_REQUIREMENTS_CONTACT 'T0000001', 'Bo Lee'
--> Bo Lee has no e-mail address.

-- whose address and whose name somebody has
UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann@example.com'
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Phone) VALUES ('E0000000', 'Joe', 'Day', '3125550101')
EXECUTE FindKnownEmployee 'Day', 'Joe', '3125550101', 'ann@example.com'
--> Ann Smith, same e-mail address

-- who bears only her last name
EXECUTE FindKnownEmployee 'Smith', 'Joe', '', ''
-->

-- the office's names in a written resume
EXECUTE QOR_GetResumeGeneratorFields
--> $$$BranchName$$$, NULL
--> $$$BranchPhone$$$, NULL

-- and their values
UPDATE CFG_BranchProfile SET Phone = '3125550100', Branch_Name = 'Loop' WHERE Branch_ID = 'CHI'
EXECUTE QOR_GetResumeGeneratorFields 'E0000001'
--> $$$BranchName$$$, Loop
--> $$$BranchPhone$$$, 3125550100

-- her rates
UPDATE OrderAssignment
SET RateOTPay = 21, RateDTPay = 30, RateOTBill = 31, RateDTBill = 45, RateRGVendor = 16, RateOTVendor = 24, RateDTVendor = 32
SELECT Code, PayRate, BillRate FROM AssignmentRate WHERE Code IN ('REG', 'OT', 'DT') ORDER BY PayRate
--> REG, 15.0000, 22.5000
--> OT, 21.0000, 31.0000
--> DT, 30.0000, 45.0000

-- and a vendor's
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps')
UPDATE OrderAssignment
SET VendorKey = 'V0000001', RateOTPay = 21, RateDTPay = 30, RateOTBill = 31, RateDTBill = 45, RateRGVendor = 16, RateOTVendor = 24,
    RateDTVendor = 32
SELECT Code, PayRate, BillRate FROM AssignmentRate WHERE Code IN ('REG', 'OT', 'DT') ORDER BY PayRate
--> REG, 16.0000, 22.5000
--> OT, 24.0000, 31.0000
--> DT, 32.0000, 45.0000

-- what an hour earns: just what is asked for, less, and less than the branch warns of
UPDATE CFG_BranchProfile SET Gross_Profit_Estimator = 0.1
DELETE FROM JobBillRate
INSERT INTO JobBillRate (Billing_Code, Branch_ID, MarginWARN) SELECT MIN(Billing_Code), 'CHI', 20 FROM JobBillCode
UPDATE CustomerBillingProfile SET MarkupRG = 2, MarkupOT = 2, MarkupDT = 2, MarginRG = 45, MarginOT = 45, MarginDT = 45
DECLARE @Code varchar(4)
SELECT @Code = Billing_Code FROM JobBillRate
EXECUTE PAYBILL_RATE_CALCULATOR 0, 'B0000001', 'CHI', @Code, '', '', '', 10, 20, 10, 15, 10, 12
--> RG, 2.0000, 45.000000, 11.000000000, 9.00000000, G, G,
--> OT, 1.5000, 26.666700, 11.000000000, 4.00000000, Y, Y, The margin is below the 45% that is asked for.
--> DT, 1.2000, 8.333300, 11.000000000, 1.00000000, Y, R, The margin is below 20%, where the branch warns.

-- each kind of hours by what is asked for it
UPDATE CFG_BranchProfile SET Gross_Profit_Estimator = 0
UPDATE CustomerBillingProfile SET MarkupRG = 1.7, MarkupOT = 1.6, MarkupDT = 1.5, MarginRG = 60, MarginOT = 50, MarginDT = 40
EXECUTE PAYBILL_RATE_CALCULATOR 0, 'B0000001', 'CHI', '', '', '', '', 10, 16, 10, 16, 10, 16
--> RG, 1.6000, 37.500000, 10.000000000, 6.00000000, Y, Y, The margin is below the 60% that is asked for.
--> OT, 1.6000, 37.500000, 10.000000000, 6.00000000, G, Y, The margin is below the 50% that is asked for.
--> DT, 1.6000, 37.500000, 10.000000000, 6.00000000, G, Y, The margin is below the 40% that is asked for.

-- whose hours are entered: not those of somebody who is still in processing
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, IsBookedSoft) VALUES ('A0000002', 'O0000001', 'E0000002', 1)
SELECT EM.First_Name FROM EmployeeMaster EM CROSS APPLY dbo.GRID_EM_ASSIGNMENT_VIEW_ROWS(EM.Employee_ID, '') WORK
--> Ann

-- what is owed on the day, and on the next
INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount)
VALUES ('IVC0000001', 'B0000001', @Today - 31, @Today - 1, 100, 40), ('IVC0000002', 'B0000001', @Today, @Today, 7, 0)
EXECUTE QORCUS_RMSummaryQuick 'C0000001', 'CM'
--> Not due yet,           7.00
--> 1 to 30 days past due,          60.00
--> 31 to 60 days,           0.00
--> 61 to 90 days,           0.00
--> 91 to 120 days,           0.00
--> 121 to 180 days,           0.00
--> More than 180 days,           0.00
--> Balance,          67.00

-- for how long it has been owed: not what is paid
INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount)
VALUES ('IVC0000001', 'B0000001', @Today - 31, @Today - 1, 100, 0), ('IVC0000002', 'B0000001', @Today, @Today, 7, 0),
       ('IVC0000003', 'B0000001', @Today - 31, @Today - 1, 9, 9)
SELECT Document, [Days Past Due] FROM dbo.GRID_CM_GetInvoiceDetails_ROWS('C0000001', 'CM') ORDER BY 1
--> IVC0000001, 1
--> IVC0000002, NULL
--> IVC0000003, NULL

-- what she was paid since New Year's Day, and with the day before
DECLARE @Year datetime = CONVERT(varchar(4), YEAR(@Today)) + '0101'
INSERT INTO PRHist (EmployeeKey, CheckDate) VALUES ('E0000001', @Year - 1), ('E0000001', @Year)
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Amount, Units)
SELECT PRHistoryKey, 1, 'RG', 15, 1 FROM PRHist WHERE CheckDate < @Year
UNION ALL SELECT PRHistoryKey, 1, 'OT', 45, 2 FROM PRHist WHERE CheckDate = @Year
UNION ALL SELECT PRHistoryKey, 2, 'MSC', 99, 9 FROM PRHist
SELECT CONVERT(int, YTDEarnings), CONVERT(int, YTDHours), CONVERT(int, HTDEarnings), CONVERT(int, HTDHours) FROM DYNCLONE_SUMMARY_EMPLOYEE
--> 45, 2, 60, 3

-- and since the day on which her years at work are full
INSERT INTO EmployeePRMaster (Employee_ID, HireDate) VALUES ('E0000001', DATEADD(year, -4, @Today))
INSERT INTO PRHist (EmployeeKey, CheckDate) VALUES ('E0000001', @Today - 1), ('E0000001', @Today)
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Amount, Units)
SELECT PRHistoryKey, 1, 'RG', 15 * DATEDIFF(day, CheckDate, @Today + 1), 1 FROM PRHist
SELECT CONVERT(int, ACTDEarnings), CONVERT(int, ACTDHours) FROM DYNCLONE_SUMMARY_EMPLOYEE
--> 15, 1

-- what was held back from her checks: from one of them nothing in the end, and one isn't issued yet
INSERT INTO PRHist (EmployeeKey, CheckDate, CheckbookKey, CheckNumber, VoidDateTime)
VALUES ('E0000001', '2027-03-05', 'PAYROLL', '000000000000101', '2027-03-08'), ('E0000001', '2027-03-12', 'PAYROLL', '000000000000102', NULL),
       ('E0000001', '2027-03-19', NULL, NULL, NULL), ('E0000001', '2027-03-26', NULL, NULL, NULL)
INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Amount, Responsible)
SELECT PRHistoryKey, 1, 'HEALTH', 7, CASE WHEN VoidDateTime IS NULL THEN 'E' ELSE 'M' END FROM PRHist
SELECT [Check Number], [Paid By] FROM dbo.GRID_EMP_PRLISTCHECKDEDUCTIONS_ROWS('E0000001', 'HEALTH', '2027-03-05', '2027-03-19') ORDER BY [Check Date]
--> 101 VOID, Employer
--> 102, Employee
--> (NOT ISSUED), Employee
SELECT [Check Number] FROM dbo.GRID_EMP_PRLISTCHECKDEDUCTIONS_VENDORNAME_ROWS('E0000001', 'HEALTH', '2027-03-12', '2027-03-18')
--> 102

-- what the customer bought this year
DECLARE @Year datetime = CONVERT(varchar(4), YEAR(@Today)) + '0101'
INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount, PaidDate)
VALUES ('IVC0000001', 'B0000001', @Year - 1, @Year, 100, 100, @Year + 1),
       ('IVC0000002', 'B0000001', @Year, @Year, 7, 3, @Year + 1),
       ('IVC0000003', 'B0000001', @Year, @Year, 5, 5, @Year)
SELECT CONVERT(int, YTDSales), CONVERT(int, HTDSales), CONVERT(int, LastPaymentAmount), DATEDIFF(day, FirstInvoiceDate, LastPaymentDate),
       DaysToPayHTD
FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER
--> 12, 112, 103, 2, 1

-- whose slip of the week is there
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime)
VALUES ('A0000002', 'O0000001', 'E0000001', '2027-03-01'),
       ('A0000003', 'O0000001', 'E0000001', '2027-03-01'),
       ('A0000004', 'O0000001', 'E0000001', '2027-03-01')
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey, WeekEnding)
VALUES (1, 'A0000001', '2027-03-01'), (2, 'A0000002', '2027-03-07'), (3, 'A0000003', '2027-03-08'), (4, 'A0000004', '2027-02-28')
CREATE TABLE #Week (Entered varchar(1), A varchar(60), B varchar(60), C varchar(1), D varchar(1), E varchar(60), F varchar(60), G datetime,
    H datetime, I varchar(60), J money, K money, L varchar(60), M varchar(60), N varchar(60), O varchar(60), P varchar(60), Q varchar(60),
    R varchar(60), Assignment_ID char(8), S varchar(60), T varchar(60), U varchar(60), V varchar(60), W varchar(75))
INSERT INTO #Week EXECUTE GRID_AllTimecards '20', '2027-03-01', '2027-03-07'
SELECT RIGHT(Assignment_ID, 1), Entered FROM #Week ORDER BY 1
--> 1, 1
--> 2, 1
--> 3,
--> 4,

-- the hours that aren't approved yet
INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (1, '0'), (2, '7'), (3, '8'), (4, '1'), (5, '9')
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey) SELECT BatchKey, BatchKey, 'A0000001' FROM AIM_Batch
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits)
SELECT BatchKey, 'REG', BatchKey FROM AIM_Batch
UNION ALL SELECT BatchKey, 'OT', 10 FROM AIM_Batch
SELECT CONVERT(int, Hours_Regular), CONVERT(int, Hours_Overtime), Employee_Name FROM GPS_Timeslip ORDER BY 1
--> 1, 10, Smith, Ann
--> 2, 10, Smith, Ann
--> 3, 10, Smith, Ann

-- a customer's own numbers, and the days, of hours in a file
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, Reference) VALUES ('A0000001', 'REG', 31.4, '2027-03-07', 'PO-1')
INSERT INTO IMPORT_IIF_FIELDS (Import_ID, Field_ID, FieldValue)
SELECT Import_ID, Field_ID, FieldValue
FROM IMPORT_IIF, (VALUES (0, 'TIMEACT'), (12, 'Dock'), (13, 'Night'), (14, 'Lee')) FIELD (Field_ID, FieldValue)
EXECUTE IMPORT_IIF_BATCHES NULL
SELECT CONVERT(varchar(10), StartDate, 101), DaysWorked, PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data, BatchType,
       CONVERT(varchar(10), InvoiceDate, 101), TransactionCount
FROM AIM_Timecard SLIP, AIM_Batch HEAD WHERE HEAD.BatchKey = SLIP.BatchKey
--> 03/01/2027, 3, PO-1, Dock, Night, Lee, I, 03/07/2027, 1

-- the hours of portal cards, of which somebody takes one twice
INSERT INTO WEB_TIMECARD (AssignmentKey, WeekEnding, Status) VALUES ('A0000001', '2027-02-28', 'A'), ('A0000001', '2027-03-07', 'A')
INSERT INTO WEB_TIMECARD_LINE (CardKey, PayBillCode, Units) SELECT CardKey, 'REG', 8 FROM WEB_TIMECARD
EXECUTE QOR_SET_WEB_TIMECARD_CHECKOUT 'C0000001', '02/28/2027', 'MKE', '/A/'
EXECUTE WebTimecardMakeBatches
SELECT COUNT(BatchKey) FROM WEB_TIMECARD
--> 0
EXECUTE QOR_SET_WEB_TIMECARD_CHECKOUT 'C0000001', '02/28/2027', 'CHI', '/A/'
EXECUTE QOR_SET_WEB_TIMECARD_CHECKOUT 'C0000001', '03/07/2027', 'CHI', '/A/'
EXECUTE WebTimecardMakeBatches
EXECUTE QOR_SET_WEB_TIMECARD_CHECKOUT 'C0000001', '03/07/2027', 'CHI', '/A/'
EXECUTE WebTimecardMakeBatches
SELECT CONVERT(varchar(5), CARD.WeekEnding, 101), CONVERT(varchar(5), LastWeekEnding, 101), (SELECT COUNT(*) FROM AIM_TimecardLine)
FROM WEB_TIMECARD CARD, AIM_Batch HEAD WHERE HEAD.BatchKey = CARD.BatchKey ORDER BY 1
--> 02/28, 02/28, 2
--> 03/07, 03/07, 2

-- how many of them wait, and for whom
INSERT INTO WEB_TIMECARD (AssignmentKey, WeekEnding, Status)
VALUES ('A0000001', '2027-03-07', '0'), ('A0000001', '2027-03-07', 'P'), ('A0000001', '2027-03-07', 'P'), ('A0000001', '2027-03-07', 'A'),
       ('A0000001', '2027-03-07', 'A'), ('A0000001', '2027-03-07', 'A'), ('A0000001', '2027-03-07', 'R'), ('A0000001', '2027-03-07', 'R'),
       ('A0000001', '2027-03-07', 'R'), ('A0000001', '2027-03-07', 'R')
INSERT INTO WEB_TIMECARD_LINE (CardKey, PayBillCode, Units)
SELECT MIN(CardKey), 'OT', 2.5 FROM WEB_TIMECARD
UNION ALL SELECT MIN(CardKey), 'EXP', 30 FROM WEB_TIMECARD
SELECT Editing, Pending, Approved, Rejected, Hours FROM dbo.GRID_WEB_TIMECARD_SUMMARY_ROWS('CHI', NULL)
--> 1, 2, 3, 4, 2.5000

-- what the tax program reads of today
INSERT INTO PRHist (EmployeeKey, CheckDate, PRTaxGroupKey)
VALUES ('E0000001', @Today - 1, 'CALV'), ('E0000001', @Today, 'CALV'), ('E0000001', @Today + 1, 'CALV')
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Amount)
SELECT PRHistoryKey, 1, 'RG', 100 + DATEDIFF(day, @Today, CheckDate) FROM PRHist
UNION ALL SELECT PRHistoryKey, 2, 'EX', 30 FROM PRHist
INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Responsible, Amount)
SELECT PRHistoryKey, LineKey, DeductionKey, Responsible, Amount
FROM PRHist, (VALUES (1, 'OASDI', 'E', 6.2), (2, 'OASDI', 'M', 6.3), (3, 'FIT', 'E', 5), (4, 'ADVANCE', 'E', 9)) TAX (LineKey, DeductionKey,
    Responsible, Amount)
CREATE TABLE #File (Line varchar(200))
INSERT INTO #File EXECUTE PR_GREENSHADES @Today, @Today
SELECT Line FROM #File WHERE Line LIKE '% wages=%' OR Line LIKE '%<Tax %'
--> <Employee ssn="" last="Smith" first="Ann" wages="100.00">
--> <Tax code="FIT" employee="5.00" employer="0.00"/>
--> <Tax code="OASDI" employee="6.20" employer="6.30"/>

-- and the health plan, of what she pays for it
INSERT INTO PRHist (EmployeeKey, CheckDate, PRTaxGroupKey, BranchKey)
VALUES ('E0000001', @Today, 'CALV', 'CHI'), ('E0000001', @Today - 1, 'CALV', 'CHI'), ('E0000001', @Today + 1, 'CALV', 'CHI')
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, Amount) SELECT PRHistoryKey, 1, 'RG', 8, 120 FROM PRHist
INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Responsible, Amount)
SELECT PRHistoryKey, LineKey, DeductionKey, Responsible, Amount
FROM PRHist, (VALUES (1, 'HEALTH', 'E', 12), (2, 'HEALTH', 'M', 40), (3, 'ADVANCE', 'E', 9)) TAKEN (LineKey, DeductionKey, Responsible,
    Amount)
CREATE TABLE #Plan (Location varchar(15), A varchar(11), Last varchar(25), B varchar(25), C varchar(10), D varchar(15), E varchar(50),
    F varchar(50), G varchar(50), H varchar(20), I varchar(20), J varchar(10), K varchar(10), Hours money, Wages money, Deducted money)
INSERT INTO #Plan EXECUTE QORDYN_EssentialStaffCare @Today, @Today, 'B', 0, '(ALL)', 0
SELECT Location, Last, Hours, Wages, Deducted FROM #Plan
--> CHI, Smith, 8.0000, 120.0000, 12.0000

-- who has worked just enough for health coverage, from the first day of the year that counts, which is full after 14 months
INSERT INTO EmployeePRMaster (Employee_ID, HireDate) VALUES ('E0000001', DATEADD(month, DATEDIFF(month, 0, @Today) - 14, 0))
INSERT INTO PRHist (EmployeeKey, CheckDate, PRTaxGroupKey) VALUES ('E0000001', @Today, 'CALV')
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, WeekEnding)
SELECT PRHistoryKey, 1, 'RG', 1560, DATEADD(month, DATEDIFF(month, 0, @Today) - 13, 0) FROM PRHist
UNION ALL SELECT PRHistoryKey, 2, 'RG', 7, DATEADD(month, DATEDIFF(month, 0, @Today) - 1, 0) FROM PRHist
EXECUTE HEALTHCARE_EVALUATE
SELECT ACA_Report_Period, Eligibility_Status, CONVERT(int, Eligibility_Hours) FROM HEALTHCARE_EMPLOYEE_SUMMARIES ORDER BY 1
--> C, E, 1560
--> T, M, 7

-- the fee of a placement, as it was agreed on last
UPDATE OrderMaster SET OrderType = 'C'
INSERT INTO OrderCareer (Order_ID, Employee_ID, ActualFee, InvoiceAmount) VALUES ('O0000001', 'E0000001', 1000, 900)
EXECUTE QORAIM_CARD_FORMAT2 -1, '', 'O0000001'
--> CAREER, Career placement fee, 0, 0.0000, 0.0000, 1.0000, 900.0000, 1, 0, NULL, 0, NULL

-- a check that is void on the day that it was written for
INSERT INTO PRHist (EmployeeKey, CheckbookKey, CheckDate) VALUES ('E0000001', 'PAYROLL', @Today - 1)
DECLARE @Day datetime = @Today - 1, @Check int = SCOPE_IDENTITY()
EXECUTE GL_CHECK_VOID @Check, @Day, 'Wrong name', 0, 0
SELECT DATEDIFF(day, CheckDate, VoidDateTime) FROM PRHist
--> 0

-- whose purchase order and fields stand on a bill: the slip's, the assignment's or the order's
UPDATE OrderMaster SET PurchaseOrder = 'O', InvoiceField01Data = 'O1', InvoiceField02Data = 'O2', InvoiceField03Data = 'O3'
UPDATE OrderAssignment SET PurchaseOrder = 'A', InvoiceField01Data = 'A1', InvoiceField02Data = ''
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey, PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data)
VALUES (1, 'A0000001', 'S', 'S1', 'S2', 'S3'), (2, 'A0000001', '', NULL, NULL, NULL)
SELECT PurchaseOrder, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data FROM SlipTerms ORDER BY TimecardKey
--> S, S1, S2, S3
--> A, A1, O2, O3

-- what an invoice and the memo for it print
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey, EmployeeKey) VALUES (7, 'A0000001', 'E0000001')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillUnits, BillRate, BillAmount) VALUES (7, 'OT', 2, 30, 60)
DECLARE @Line int = SCOPE_IDENTITY()
INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey) VALUES ('IVC0000010', 'B0000001'), ('CRM0000002', 'B0000001')
INSERT INTO EINVLineCastDYN (DYNInvcNmbr, DYNDocType, Amount, TimecardLineKey)
VALUES ('IVC0000010', 1, 60, @Line), ('CRM0000002', 2, -60, @Line)
SELECT ShortNumber, DocumentKind, IsCredit, DocumentNumber, First_Name, Position_Title, PayBillDescription, BillUnits, BillRate, BillAmount,
       BillHours
FROM V_EnhancedInvoiceDYN ORDER BY 1 DESC
--> IVC10, Invoice, 0, 7, Ann, Packer, Overtime, 2.0000, 30.0000, 60.0000, 2.0000
--> CRM2, Credit Memo, 1, 7, Ann, Packer, Overtime, -2.0000, 30.0000, -60.0000, -2.0000

-- an invoice keeps the purchase order that it was made with, until it is made as its customer wants it today; so does what is known of its use
UPDATE CustomerBillingProfile SET PurchaseOrder = 'P-1'
INSERT INTO CUSTOMER_PO_TRACKING (CustomerKey, PurchaseOrder, LimitAmount) VALUES ('C0000001', 'P-1', 200), ('C0000001', 'P-2', 200)
INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, InvoiceDate) VALUES (1, 'T', '1', '1', @Today)
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey) VALUES (7, 1, 'A0000001', 'E0000001')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillAmount) VALUES (7, 'REG', 60)
EXECUTE BACKOFFICE_INVOICE 1
UPDATE CustomerBillingProfile SET PurchaseOrder = 'P-2'
SELECT BILLED.PurchaseOrder, TRACKED.PurchaseOrder, RemainingAmount FROM V_EnhancedInvoiceDYN BILLED, CUSTOMER_PO_TRACKING TRACKED ORDER BY 2
--> P-1, P-1, 140.0000
--> P-1, P-2, 200.0000
INSERT INTO CFG_UserProfile (User_ID, IsBillingEdit) VALUES (dbo.LoginUser(), 1)
EXECUTE DYN_EINV_RANGESET 'RECAST', 'IVC1', 'IVC1', ''
SELECT BILLED.PurchaseOrder, TRACKED.PurchaseOrder, RemainingAmount FROM V_EnhancedInvoiceDYN BILLED, CUSTOMER_PO_TRACKING TRACKED ORDER BY 2
--> P-2, P-1, 200.0000
--> P-2, P-2, 140.0000
INSERT INTO EINVLineCastDYN (DYNInvcNmbr, DYNDocType, PurchaseOrder) VALUES ('IVC0000001', 1, 'OLD')
EXECUTE DYN_EINV_RANGESET 'RECAST', 'IVC1', 'IVC1', ''
SELECT PurchaseOrder FROM EINVLineCastDYN ORDER BY TimecardLineKey
--> OLD
--> P-2

-- how far a purchase order is used
INSERT INTO CUSTOMER_PO_TRACKING (CustomerKey, PurchaseOrder, LimitAmount) VALUES ('C0000001', 'A-1', 200)
INSERT INTO EINVLineCastDYN (DYNInvcNmbr, CustomerKey, PurchaseOrder, Amount)
VALUES ('IVC0000001', 'C0000001', 'A-1', 50), ('IVC0000002', 'C0000001', 'A-2', 90)
SELECT UsedAmount, RemainingAmount, UsedPercent FROM CUSTOMER_PO_TRACKING
--> 50.0000, 150.0000, 25.00

-- a fee of 5 % for 8.60 hours
UPDATE OrderAssignment SET ACAFee_Amount = 5, ACAFee_IsPercentOrAmount = 'P'
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey) VALUES (7, 'A0000001')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillUnits, BillRate, BillAmount) VALUES (7, 'REG', 8.6, 22.5, 193.5)
EXECUTE ACA_FEE_LINES 7, 7
SELECT PayBillCode, BillUnits, BillRate, BillAmount FROM AIM_TimecardLine ORDER BY LineKey
--> REG, 8.6000, 22.5000, 193.5000
--> ACA, 8.6000, 1.1300, 9.7200

-- the appointments of March, and one of a career order
INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType) VALUES ('O0000002', 'D0000001', 'C')
INSERT INTO Planner (PlannerKey, UserOwner, EventCode, ContactKey, CustomerKey, EmployeeKey, OrderKey, DatetimeActual, DatetimeAlarm,
                     DurationMinutes, IsCompleted, Subject, Comment)
VALUES ('P0000001', 'BOB', 'PC', 'T0000001', NULL, 'E0000001', NULL, '2027-02-28 23:00', NULL, 0, 0, '', ''),
       ('P0000002', 'BOB', 'PC', 'T0000001', NULL, 'E0000001', 'O0000001', '2027-03-01', NULL, 0, 0, '', ''),
       ('P0000003', 'ANNA', 'MO', 'T0000001', 'C0000001', 'E0000001', 'O0000002', '2027-03-31 23:00', '2027-03-31 22:45', 30, 1, 'Offer', 'At last'),
       ('P0000004', 'ANNA', 'PC', 'T0000001', NULL, 'E0000001', NULL, '2027-04-01', NULL, 0, 0, '', '')
EXECUTE PLANNER_SCHEDULED_MONTH '2027-03-01'
--> BOB, C0000001, T0000001, Acme, Bo Lee, Ann Smith, E0000001, 2027-03-01 00:00:00.000, 2027-03-01 00:00:00.000, PC, P0000002, 0,
-->     NULL, NULL, 0, Performance call, , , 0,
--> ANNA, C0000001, T0000001, Acme, Bo Lee, Ann Smith, E0000001, 2027-03-31 23:00:00.000, 2027-03-31 23:00:00.000, MO, P0000003, 30,
-->     2027-03-31 22:45:00.000, 2027-03-31 22:45:00.000, 1, Make offer, Offer, At last, 1,
EXECUTE PLANNER_SCHEDULED_MONTH '2027-03-01', 'ANNA'
--> ANNA, C0000001, T0000001, Acme, Bo Lee, Ann Smith, E0000001, 2027-03-31 23:00:00.000, 2027-03-31 23:00:00.000, MO, P0000003, 30,
-->     2027-03-31 22:45:00.000, 2027-03-31 22:45:00.000, 1, Make offer, Offer, At last, 1,

-- offers whose client has died: without a lock, and nobody has worked there yet
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, IsOffered)
VALUES ('A0000002', 'O0000001', 'E0000001', 1), ('A0000003', 'O0000001', 'E0000001', 1), ('A0000004', 'O0000001', 'E0000001', 1),
       ('A0000005', 'O0000001', 'E0000001', 1)
INSERT INTO CFG_Lock (Host_ID, Table_Name, ID) VALUES ('1', 'OrderAssignment', 'A0000003'), ('1', 'OrderMaster', 'A0000002')
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey) VALUES (7, 'A0000004')
INSERT INTO WEB_TIMECARD (AssignmentKey, WeekEnding) VALUES ('A0000005', @Today)
SELECT Assignment_ID FROM AbandonedOffer
--> A0000002

-- who speaks for the customer
UPDATE OrderMaster SET SupervisorContactKey = 'T0000001'
EXECUTE OM_CAREER_GET_CONTACT 'O0000001'
--> O0000001, T0000001

-- whom a calling service reaches, and where
UPDATE EmployeeMaster SET Phone = '3125550101', MobilePhone = '3125550102'
UPDATE ContactMaster SET Phone = ''
INSERT INTO EXPORT_LIST_MEMBERSHIP (Export_ID, Employee_ID, Contact_ID)
VALUES (5, 'E0000001', NULL), (6, 'E0000001', NULL), (5, NULL, 'T0000001')
EXECUTE EXPORT_FORMAT_C05 5
--> 3125550102, Ann, Smith

-- a customer on hold
UPDATE CustomerBillingProfile SET CreditStatus = 'H'
SELECT dbo.service_warning('C0000001', 'B0000001')
--> Credit status of this customer: On hold

-- one who gets no credit
UPDATE CustomerBillingProfile SET CreditStatus = 'R'
SELECT dbo.service_warning('C0000001', 'B0000001')
--> Credit status of this customer: Refused

-- one who isn't served any more
UPDATE CustomerMaster SET DoNotService = 1
SELECT dbo.service_warning('C0000001', 'B0000001')
--> Customer is designated "Do Not Service", so no assignments are allowed

-- who answers an order's applicants
INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, InternetSMTPEmail)
VALUES ('T0000002', 'D0000001', 'Di', 'Moe', 'di@acme.example'),
       ('T0000003', 'D0000001', 'Ed', 'Nix', 'ed@acme.example'),
       ('T0000004', 'D0000001', 'Flo', 'Orr', 'flo@acme.example')
UPDATE ContactMaster SET InternetSMTPEmail = 'bo@acme.example' WHERE Contact_ID = 'T0000001'
UPDATE OrderMaster SET TakenContactKey = 'T0000001', StartContactKey = 'T0000002', SupervisorContactKey = 'T0000003'
EXECUTE GRID_vwGetEmailAddressesForWEB '1', 'O0000001'
--> bo@acme.example, Bo Lee
--> di@acme.example, Di Moe
--> ed@acme.example, Ed Nix

-- her days, as the order's begin three hours later, and when one of them is cancelled
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 480, 1), ('O0000001', '2027-03-02', '2027-03-02 08:00', 480, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, 'A0000001' FROM ORDER_SCHEDULE
UPDATE ORDER_SCHEDULE SET Start_DateTime = DATEADD(hour, 3, Start_DateTime)
SELECT CONVERT(varchar(16), Start_DateTime, 120) FROM ORDER_ASSIGNMENT_SCHEDULE ORDER BY 1
--> 2027-03-01 11:00
--> 2027-03-02 11:00
DELETE FROM ORDER_SCHEDULE WHERE Start_Date = '2027-03-01'
SELECT CONVERT(varchar(16), Start_DateTime, 120) FROM ORDER_ASSIGNMENT_SCHEDULE
--> 2027-03-02 11:00

-- and those that she keeps when she leaves after the first
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 480, 1), ('O0000001', '2027-03-02', '2027-03-02 00:00', 480, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, 'A0000001' FROM ORDER_SCHEDULE
UPDATE OrderAssignment SET End_Actual_Date = '2027-03-01'
SELECT CONVERT(varchar(16), Start_DateTime, 120) FROM ORDER_ASSIGNMENT_SCHEDULE
--> 2027-03-01 08:00

-- what the payroll service pays
INSERT INTO EmployeePRMaster (Employee_ID, ADPIsActive, ADPCompanyCode, ADPFileNumber)
VALUES ('E0000001', 1, 'CAL', '17'), ('E0000002', 0, 'CAL', '18')
INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (3, '1'), (4, '7')
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey, WeekEnding)
VALUES (7, 3, 'A0000001', 'E0000001', '2027-01-03'),
       (8, 4, 'A0000001', 'E0000001', '2027-01-03'),
       (9, 3, 'A0000001', 'E0000002', '2027-01-03')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayRate, PayAmount, BillAmount)
VALUES (7, 'REG', 8, 15, 120, 180), (7, 'EXP', 0, 0, 0, 5), (8, 'REG', 9, 15, 135, 0), (9, 'REG', 7, 15, 105, 0)
EXECUTE QORADP_CollectTimecardFileInfo_CS 'CAL'
--> CAL, 3, 17, Smith, Ann, NULL, 01/03/2027, REG, 8.0000, 15.0000, 120.0000

-- hours of her own and of a vendor, and expenses
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey) VALUES (7, 'A0000001')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayAmount, VendorUnits, VendorAmount, BillUnits, BillAmount)
VALUES (7, 'REG', 8, 120, 0, 0, 8, 180), (7, 'OT', 0, 0, 2, 50, 2, 66), (7, 'EXP', 1, 30, 0, 0, 1, 30)
SELECT CONVERT(int, Hours), CONVERT(int, BillHours), CONVERT(int, Sales), CONVERT(int, Wages), CONVERT(int, Cost)
FROM WorkDone ORDER BY LineKey
--> 8, 8, 180, 120, 120
--> 2, 2, 66, 0, 50
--> 0, 0, 30, 30, 30

-- numbers and texts as they are shown
SELECT dbo.fmt_account(7, 0), dbo.fmt_corporation(3), dbo.fmt_department(12), dbo.fmt_phone('3125550101'), dbo.fmt_phone('5550101'),
       dbo.year_month('042016'), dbo.xml_text('a<b & "c"'), dbo.FMTSSN('900-01-2345'), dbo.fmt_city_state_zip('Gary', 'IN', '46401', '')
--> 0007, 03, 012, (312) 555-0101, 5550101, 201604, a&lt;b &amp; &quot;c&quot;, ***-**-2345, Gary, IN 46401

-- and as they are typed
SELECT dbo.typed_key('235'), dbo.typed_key('23-5'), dbo.typed_phone('+1 (312) 555-0101'), dbo.typed_phone('1-312-555-0101'),
       dbo.typed_phone('Ann 7')
--> 00000235, 23-5, 3125550101, 3125550101,

-- where she lives
UPDATE EmployeeMaster SET Address1 = '9 Elm Street', PostalCode = '60601', Phone = '3125550101'
UPDATE EmployeeMaster SET City = 'Chicago', StateCode = 'IL'
EXECUTE ep_get_employee 'NAMEADDRESSPHONE', 'E0000001'
--> Ann Smith, 9 Elm Street, Chicago, IL 60601, (312) 555-0101

-- the plant
UPDATE DivisionMaster SET Address1 = '7 Dock Street', Phone = '3125550102'
EXECUTE ep_get_division 'NAMEADDRESSPHONE', 'D0000001'
--> Acme, Plant, 7 Dock Street, , (312) 555-0102

-- its names
EXECUTE ep_get_division 'CUSTDIVNAME', 'D0000001'
--> Acme - Plant

-- her order
UPDATE OrderMaster
SET Position_Title = 'Packer', Quantity_Needed = 3, Start_DateTime = '2027-03-01 08:00', RateRGPay = 15, RateRGBill = 22.5,
    Schedule = '8 to 4'
EXECUTE ep_get_order '', 'O0000001'
--> Acme, Packer, Starts 03/01/2027, needs 3, Pay $15.00, bill $22.50, 8 to 4

-- and who is on it
UPDATE OrderMaster SET Position_Title = 'Packer', Quantity_Needed = 3, Start_DateTime = '2027-03-01 08:00'
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, IsBookedSoft) VALUES ('A0000002', 'O0000001', 'E0000002', 1)
EXECUTE ep_get_order 'ASSIGNSUMMARY', 'O0000001'
--> Packer from 03/01/2027, 1 of 3 assigned, 1 in processing

-- whose name that is
INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Bell')
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000002', 'C0000001', 'Mill'), ('D0000003', 'C0000002', 'Yard')
INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name)
VALUES ('T0000000', 'D0000003', 'Bo', 'Lee'), ('T0000002', 'D0000001', 'Bo', 'Day'), ('T0000003', 'D0000002', 'Bo', 'Lee')
EXECUTE FetchContactFromName 'Bo Lee', 'C0000001', 'CUSTOMER'
--> T0000001
EXECUTE FetchContactFromName 'Bo Lee', 'D0000002', 'DIVISION'
--> T0000003

-- what the agency keeps of an hour
UPDATE CFG_BranchProfile SET Gross_Profit_Estimator = 0.1
UPDATE OrderMaster SET WCCode = NULL
EXECUTE EP_GET_ASSIGNMENT 'GPDOMAIN', 'A0000001'
--> 6.00

-- a branch that a user was given twice
EXECUTE SECURITY_BRANCH_HELPER 'BOB', 'MKE', 1
EXECUTE SECURITY_BRANCH_HELPER 'BOB', 'MKE', 1
EXECUTE SECURITY_BRANCH_HELPER 'BOB', 'CHI', 1
EXECUTE SECURITY_BRANCH_HELPER 'BOB', 'CHI', 0
SELECT BranchKey FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = 'BOB'
--> MKE
--> SCH

-- matches of who has left
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, UserKey) VALUES ('M1', 'BOB'), ('M2', 'ANNA')
EXECUTE QORZM_UPDATE_USER_OWNER 'BOB', 'CARLA', NULL
SELECT ZentraMATCHKey, UserKey FROM ZentraMATCHSearches ORDER BY 1
--> M1      , CARLA
--> M2      , ANNA

-- the last call that reached the service
INSERT INTO EXPORT_LIST (Created, Format_Code, Description, ZentraMATCHKey, Broadcast_ID)
VALUES ('2027-03-01', 'C05', 'old', 'M1', 'B1'), ('2027-03-01', 'C05', 'new', 'M1', 'B2'), ('2027-03-01', 'C05', 'lost', 'M1', NULL),
       ('2027-03-01', 'C05', 'other', 'M2', 'B4')
EXECUTE ZENTRAMATCH_CALL_STATUS 'M1'
--> message, new, 03/01/2027
--> Type, Call-Em-All
--> broadcast_id, B2
--> export_id, 2

-- what a proofed batch may become
INSERT INTO AIM_Batch (BatchKey, PayrollStatus, BillingStatus) VALUES (3, '7', '9')
EXECUTE QORAIM_BATCH_STATUS_ALLOWED 3, 'P'
--> 0 - Editing
--> 1 - Approved
--> 7 - Proofing OK
-- and a billed one
EXECUTE QORAIM_BATCH_STATUS_ALLOWED 3, 'B'
--> 9 - Posted

-- one that the payroll service has got
INSERT INTO AIM_Batch (BatchKey, PayrollStatus, BillingStatus) VALUES (3, '351', '9')
EXECUTE QORAIM_BATCH_STATUS_ALLOWED 3, 'P'
--> 0 - Editing
--> 1 - Approved
--> 351 - Handed to ADP

-- what a paid batch couldn't take from her is changed and removed with the next one, but nothing that it took
INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (3, '9'), (4, '0')
INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, Amount, IsWaiting)
VALUES (3, 'E0000001', 'BOOTS', 5, 0), (3, 'E0000001', 'GLOVES', 6, 0), (3, 'E0000001', 'HELMET', 7, 1), (3, 'E0000001', 'VEST', 8, 1)
DECLARE @Boots int, @Gloves int, @Helmet int, @Vest int
SELECT @Boots = MIN(RowKey), @Gloves = MIN(RowKey) + 1, @Helmet = MIN(RowKey) + 2, @Vest = MAX(RowKey) FROM AIM_Deduction
EXECUTE QORAIM_DEDUCTION_WRITE @Boots, 4
EXECUTE QORAIM_DEDUCTION_WRITE @Gloves, 4, 1
EXECUTE QORAIM_DEDUCTION_WRITE @Helmet, 4
EXECUTE QORAIM_DEDUCTION_WRITE @Vest, 4, 1
SELECT DeductionKey, Amount FROM AIM_Deduction
--> BOOTS, 5.0000
--> GLOVES, 6.0000
--> VEST, 1.0000

-- a year at work today, and the day after tomorrow
INSERT INTO EmployeePRMaster (Employee_ID, HireDate) VALUES ('E0000001', DATEADD(year, -1, @Today))
INSERT INTO EmployeePRMaster (Employee_ID, HireDate) VALUES ('E0000002', DATEADD(year, -1, @Today + 2))
SELECT DATEDIFF(day, Anniversary, @Today) / 300 FROM WorkAnniversary ORDER BY Employee_ID
--> 0
--> 1

-- two degrees, in their order
UPDATE IO_EducationDegree SET Degree_Weight = 0
UPDATE IO_EducationDegree SET Degree_Weight = 5 WHERE Code = (SELECT MIN(Code) FROM IO_EducationDegree)
UPDATE IO_EducationDegree SET Degree_Weight = 3 WHERE Code = (SELECT MAX(Code) FROM IO_EducationDegree)
DECLARE @Low varchar(15), @High varchar(15)
SELECT @Low = MIN(Code), @High = MAX(Code) FROM IO_EducationDegree
EXECUTE QORSYS_GetDegreeWeight @High, @Low
--> 3
--> 5

-- a new screen is for who may use everything
INSERT INTO SecurityGroup (GroupName) VALUES ('Some')
IF NOT EXISTS (SELECT * FROM SecurityGroup WHERE GroupName = 'Everything') INSERT INTO SecurityGroup (GroupName) VALUES ('Everything')
INSERT INTO SecurityObject (Object_ID) VALUES ('ZZ99')
EXECUTE SECURITY_RECONCILE
SELECT GroupName, AccessLevel FROM SecurityGroupObject WHERE Object_ID = 'ZZ99'
--> Everything, 0

-- what is noted of an offer that she declines
INSERT INTO OrderCareer (Order_ID) VALUES ('O0000001')
EXECUTE CareerOrderOfferResponse '', 'O0000001', 'E0000001', '', 3, '2027-03-01', 50000, 10000, 'too far', '''No''', 0
SELECT Event, Event_Additional, Comment, (SELECT COUNT(Employee_ID) FROM OrderCareer) FROM History
--> MO, Declined too far, No, 0

-- the first and the last of her days
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 480, 1), ('O0000001', '2027-03-02', '2027-03-02 08:00', 480, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID)
VALUES ('O0000001', '2027-03-01 08:00', 'A0000001'), ('O0000001', '2027-03-02 08:00', 'A0000001')
EXECUTE ORDER_ASSIGNMENT_SCHEDULE_GET_FIRST_LAST 'A0000001'
--> 2027-03-01 08:00:00.000, 2027-03-02 08:00:00.000

-- what is planned about her and Bo, on all career orders and on each
UPDATE OrderMaster SET OrderType = 'C'
INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType) VALUES ('O0000002', 'D0000001', 'C')
INSERT INTO Planner (PlannerKey, OrderKey, EmployeeKey, ContactKey)
VALUES ('P0000001', 'O0000001', 'E0000001', 'T0000001'), ('P0000002', 'O0000002', 'E0000001', 'T0000001')
SELECT (SELECT COUNT(*) FROM dbo.GRID_QOREM_GET_CAREERAGENDA_ROWS(NULL, 'E0000001')),
       (SELECT COUNT(*) FROM dbo.GRID_QOREM_GET_CAREERAGENDA_ROWS('O0000002', 'E0000001')),
       (SELECT COUNT(*) FROM dbo.GRID_QORCT_GET_CAREERAGENDA_ROWS(NULL, 'T0000001')),
       (SELECT COUNT(*) FROM dbo.GRID_QORCT_GET_CAREERAGENDA_ROWS('O0000002', 'T0000001'))
--> 2, 1, 2, 1

-- who says how well she works, and where he sits
UPDATE OrderMaster SET TakenContactKey = 'T0000001', Position_Title = 'Packer'
UPDATE DivisionMaster SET Address1 = '7 Dock Street', Address2 = 'Gate 2'
UPDATE EmployeeMaster SET Address1 = '9 Elm Street', Address2 = 'Apt 1'
UPDATE CFG_BranchProfile SET RAVL_Line_1 = 'One', RAVL_Line_2 = 'Two', RAVL_Line_3 = 'Three'
INSERT INTO RAVL_AssignmentMerit (Merit_ID, Assignment_ID, Appraisal_Date)
VALUES ('M1', 'A0000001', '2027-03-05'), ('M2', 'A0000001', '2027-03-04')
INSERT INTO RAVL_EmployeeSatisfaction (Satisfaction_ID, Assignment_ID, Appraisal_Date) VALUES ('S1', 'A0000001', '2027-03-06')
EXECUTE EP_GET_RAVL_PRINT 'Merit Evaluation', 'A0000001'
--> One, Two, Acme, Bo Lee, 7 Dock Street, Gate 2, , E0000001, Ann Smith, Packer, 03/01/2027, 03/05/2027, Three

-- and what she is asked about him
UPDATE CFG_BranchProfile SET RAVL_Line_1 = 'One', RAVL_Line_2 = 'Two', RAVL_Line_3 = 'Three'
UPDATE EmployeeMaster SET Address1 = '9 Elm Street', Address2 = 'Apt 1'
INSERT INTO RAVL_EmployeeSatisfaction (Satisfaction_ID, Assignment_ID, Appraisal_Date) VALUES ('S1', 'A0000001', '2027-03-06')
EXECUTE EP_GET_RAVL_PRINT 'Satisfaction Evaluation', 'A0000001'
--> One, Two, Ann Smith, 9 Elm Street, Apt 1, , Acme, Packer, 03/01/2027, 03/06/2027, Three

-- how she was placed, the latest step first
UPDATE OrderMaster SET OrderType = 'C'
INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType) VALUES ('O0000002', 'D0000001', 'C')
INSERT INTO History (History_ID, Event, Event_Additional, Comment, Actual_DateTime, Actual_User, Order_ID, Employee_ID, Contact_ID)
VALUES ('H1', 'MO', 'Accepted', 'Glad', '2027-03-01', 'BOB', 'O0000001', 'E0000001', 'T0000001'),
       ('H2', 'PC', '', 'Well', '2027-03-03', 'ANNA', 'O0000001', 'E0000001', 'T0000001'),
       ('H3', 'PC', '', 'Other', '2027-03-01', 'ANNA', 'O0000002', 'E0000001', 'T0000001')
EXECUTE QOREM_GET_CAREERHISTORY 'O0000001', 'E0000001'
--> 03/03/2027 ANNA, Performance call, Well,
--> 03/01/2027 BOB, Make offer: Accepted, Glad,
-- and what Bo said of all his orders
EXECUTE QORCT_GET_CAREERHISTORY NULL, 'T0000001'
--> 03/03/2027 ANNA, Performance call, Well,
--> 03/01/2027 ANNA, Performance call, Other,
--> 03/01/2027 BOB, Make offer: Accepted, Glad,
-- and of one
EXECUTE QORCT_GET_CAREERHISTORY 'O0000002', 'T0000001'
--> 03/01/2027 ANNA, Performance call, Other,
-- what is still to be done about placements: hers, an order's, and with Bo
INSERT INTO Planner (PlannerKey, OrderKey, EmployeeKey, ContactKey)
VALUES ('P1', 'O0000001', 'E0000001', NULL), ('P2', 'O0000002', 'E0000001', 'T0000001'), ('P3', 'O0000001', 'E0000002', 'T0000001')
SELECT 'hers', [Planner ID] FROM dbo.GRID_QOREM_GET_CAREERAGENDA_ROWS(NULL, 'E0000001')
UNION ALL SELECT 'hers there', [Planner ID] FROM dbo.GRID_QOREM_GET_CAREERAGENDA_ROWS('O0000001', 'E0000001')
UNION ALL SELECT 'the order''s', [Planner ID] FROM dbo.GRID_QOROM_GET_CAREERAGENDA_ROWS('O0000001')
UNION ALL SELECT 'with Bo', [Planner ID] FROM dbo.GRID_QORCT_GET_CAREERAGENDA_ROWS(NULL, 'T0000001')
UNION ALL SELECT 'with Bo there', [Planner ID] FROM dbo.GRID_QORCT_GET_CAREERAGENDA_ROWS('O0000001', 'T0000001')
ORDER BY 1, 2
--> hers, P1
--> hers, P2
--> hers there, P1
--> the order's, P1
--> the order's, P3
--> with Bo, P2
--> with Bo, P3
--> with Bo there, P3

-- whom to call about a placement, and for how much
UPDATE ContactMaster SET Title = 'Boss', Phone = '3125550101', Facsimile = '3125550102'
UPDATE OrderMaster SET Lower_SalaryRange = 30000, Upper_SalaryRange = 45000.5, Job_Description = 'Packs'
INSERT INTO OrderCareer (Order_ID, PlacementFee) VALUES ('O0000001', 20)
EXECUTE QOROM_GET_SUMMARYINFO 'O0000001', 'T0000001'
--> O0000001, T0000001, Acme, Plant, Bo Lee, (312) 555-0101, $30,000.00 to $45,000.50, 20.000, Packs

-- his numbers
UPDATE ContactMaster SET Title = 'Boss', Phone = '3125550101', Facsimile = '3125550102'
EXECUTE QORCT_GET_CONTACTTITLEPHONE 'T0000001'
--> T0000001, Bo Lee, Boss, (312) 555-0101, (312) 555-0102

-- one too many on an order
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A0000002', 'O0000001', 'E0000002')
EXECUTE OA_NUMBERS_MSG 'A0000001', 'M'
--> The order needs 1 person and has 2 now.

-- her number and her hours
UPDATE OrderAssignment SET AssignmentNumber = 7, Schedule_Weekly_Hours = 37.5, ScheduleHoursTotal = 400
EXECUTE OA_NUMBERS_MSG 'A0000001', 'L'
--> Number 7 on time sheets,, 37.5 hours a week, 400 in all

-- the head of her resume
UPDATE EmployeeMaster SET Address1 = '9 Elm Street', Address2 = 'Apt 1', PostalCode = '60601', PostalCodePlus = '1234', Phone = '3125550101'
UPDATE EmployeeMaster SET City = 'Chicago', StateCode = 'IL'
INSERT INTO Resume (Employee_ID, Resume_Text, Resume_RTF) VALUES ('E0000001', 'Packs', '{Packs}')
EXECUTE QOREM_GET_ADDRESSANDRESUME 'E0000001'
--> E0000001, Ann Smith, 9 Elm Street Apt 1, Chicago, IL 60601-1234, (312) 555-0101, {Packs}

-- the last two calls with her, but none about pay
INSERT INTO History (History_ID, Event, Comment, InternetSMTPSubject, Actual_DateTime, Actual_User, Employee_ID, IsPayrollRelated,
    Event_Method, Contact_ID, SalesClassification)
VALUES ('H1', 'PC', 'First', '', '2027-03-01', 'BOB', 'E0000001', 0, 'V', 'T0000001', 'VIS'),
       ('H2', 'PC', '', 'Second', '2027-03-03 15:30', 'ANNA', 'E0000001', 0, 'V', 'T0000001', 'VIS'),
       ('H3', 'GC', 'Third', '', '2027-03-02', 'ANNA', 'E0000001', 0, 'P', 'T0000001', 'VIS'),
       ('H4', 'PC', 'Pay', '', '2027-03-04', 'ANNA', 'E0000001', 1, 'V', 'T0000001', NULL)
EXECUTE QOR_QUICKHISTORY_VIEW 'EM', 'E0000001', '/PC/', 2, 0
--> 03/03/2027 3:30PM   ANNA   Performance call, Second,
--> 03/01/2027   BOB   Performance call, First,
-- all that was said, the latest first
EXECUTE QOR_CONTEXTHISTORY 'EM', 'E0000001'
--> 2027-03-03 15:30:00.000, Performance call, Second
--> 2027-03-02 00:00:00.000, General comment, Third
--> 2027-03-01 00:00:00.000, Performance call, First
-- when Bo was last visited, in each way
EXECUTE QORCT_RECENTCONTACTDATES 'T0000001'
--> Verbal, 03/03/2027
--> In person, 03/02/2027
-- one entry to read
EXECUTE QORZS_DISPLAY_HISTORY 'H2'
--> 03/03/2027 ANNA, Performance call, Smith, Ann / Acme, Second,

-- weekly work that ends today, and such that should have ended yesterday and goes on
UPDATE OrderMaster SET Schedule_Weekly_Hours = 40, Start_DateTime = DATEADD(hour, 8, @Today - 30), End_Estimate_Date = @Today
INSERT INTO OrderMaster (Order_ID, Division_ID, Schedule_Weekly_Hours, Start_DateTime, End_Estimate_Date)
VALUES ('O0000002', 'D0000001', 40, DATEADD(hour, 8, @Today - 30), @Today - 1)
CREATE TABLE #Told (Begins datetime, Ends datetime, Order_ID char(8), Needed int, Assigned int, Status varchar(1), Position varchar(60),
    Other varchar(60))
DECLARE @From datetime = @Today - 7, @To datetime = @Today + 7
INSERT INTO #Told EXECUTE GRID_CUSTOMER_PLANNER 'C0000001', @From, @To
SELECT Order_ID, SUM(CASE WHEN Begins > @Today + 1 THEN 1 ELSE 0 END), CONVERT(varchar(5), MIN(Begins), 108), CONVERT(varchar(5), MIN(Ends), 108)
FROM #Told GROUP BY Order_ID
--> O0000001, 0, 08:00, 16:00
--> O0000002, 5, 08:00, 16:00

-- the key figures: hours of the last seven days, orders of this week and the twelve before, and who worked a month ago
DECLARE @Week datetime = DATEADD(day, 1 - DATEPART(weekday, @Today), @Today), @Month datetime = DATEADD(month, -1, @Today)
INSERT INTO AIM_Timecard (TimecardKey, AssignmentKey, WeekEnding)
VALUES (1, 'A0000001', @Today), (2, 'A0000001', @Today - 1), (4, 'A0000001', @Today - 7), (8, 'A0000001', @Today - 8)
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, BillAmount)
SELECT TimecardKey, 'REG', TimecardKey, 10 * TimecardKey FROM AIM_Timecard
INSERT INTO OrderMaster (Order_ID, Division_ID, Taken_DateTime)
VALUES ('O2', 'D0000001', @Week), ('O3', 'D0000001', @Week - 1), ('O4', 'D0000001', @Week - 84), ('O5', 'D0000001', @Week - 85)
UPDATE OrderAssignment SET Start_DateTime = @Today
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date)
VALUES ('A2', 'O2', 'E0000002', @Month, @Today - 1), ('A3', 'O3', 'E0000002', @Month - 9, @Month), ('A4', 'O4', 'E0000002', @Month + 1, @Today - 1)
CREATE TABLE #Told (Description varchar(512), Value money, RangeHigh money, RangeMarker1 money)
INSERT INTO #Told EXECUTE GRID_PERFORMANCE_SNAPSHOT 'Figure'
SELECT Description, Value, RangeMarker1 FROM #Told
--> People on assignment, 1.0000, 1.0000
--> Unfilled orders, 4.0000, 10.0000
--> Orders taken this week, 1.0000, 0.1667
--> Placements this month, 0.0000, 2.0000
--> Hours of last week, 6.0000, 2000.0000
--> Gross profit of last week, 60.0000, 20000.0000

-- what should have ended yesterday is late, and what ends today isn't: work, postings and plans
UPDATE OrderAssignment SET Start_DateTime = @Today - 9, End_Estimate_Date = @Today
UPDATE OrderMaster SET Linqo_Posting_Status = 'P', Linqo_Posting_End_Date = @Today
INSERT INTO OrderMaster (Order_ID, Division_ID, Linqo_Posting_Status, Linqo_Posting_End_Date) VALUES ('O0000002', 'D0000001', 'P', @Today - 1)
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Estimate_Date)
VALUES ('A0000002', 'O0000002', 'E0000002', @Today - 9, @Today - 1)
INSERT INTO Planner (PlannerKey, UserOwner, Subject, DatetimeSuggested, IsTimeless, IsCompleted)
VALUES ('P1', 'BOB', 'Yesterday', @Today - 1, 1, 0), ('P2', 'BOB', 'Today', @Today, 1, 0), ('P3', 'BOB', 'Tomorrow', @Today + 1, 1, 0)
CREATE TABLE #Work (A varchar(99), Name varchar(99), B varchar(99), C varchar(99), D varchar(99), E varchar(99), F varchar(99), G varchar(99),
    H money, I money, J varchar(99), K varchar(99), L varchar(99), M varchar(99), N varchar(99), O varchar(99), P varchar(99), Q varchar(99))
INSERT INTO #Work EXECUTE GRID_LOOKUP_ASSIGNMENT 'Name', @ExpiredOnly = 1
CREATE TABLE #Order (A varchar(99), B varchar(99), C varchar(99), D varchar(99), E varchar(99), F varchar(99), G varchar(99), H varchar(99),
    I varchar(99), J varchar(99), K varchar(99), L varchar(99), Order_ID varchar(99))
INSERT INTO #Order
EXECUTE GRID_LOOKUP_ORDER '[Order ID]', @NotPosted = 0, @Submitted = 0, @Posted = 0, @Removed = 0, @Expired = 1
CREATE TABLE #Status (Status varchar(99))
INSERT INTO #Status EXECUTE LINQO_JOB_POSTING_ACTION 'O0000001'
INSERT INTO #Status EXECUTE LINQO_JOB_POSTING_ACTION 'O0000002'
SELECT Name FROM #Work
UNION ALL SELECT Order_ID FROM #Order
UNION ALL SELECT LEFT(Status, 10) FROM #Status
UNION ALL SELECT 'Late: ' + Subject FROM dbo.PendingPlanItem('BOB', 1, 1, NULL, 0)
UNION ALL SELECT 'On the day: ' + Subject FROM dbo.PendingPlanItem('BOB', 1, 0, @Today, 0)
UNION ALL SELECT 'Until then: ' + Subject FROM dbo.PendingPlanItem('BOB', 1, 1, @Today, 0)
--> Day, Joe
--> O0000002
--> 10P Posted
--> 15E Expire
--> Late: Yesterday
--> On the day: Today
--> Until then: Yesterday
--> Until then: Today

-- people are wanted until an order's last day
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', @Today, @Today, 480, 1), ('O0000001', @Today + 1, @Today + 1, 480, 1), ('O0000001', @Today + 2, @Today + 2, 480, 1)
UPDATE OrderMaster SET End_Actual_Date = @Today + 1
SELECT DATEDIFF(day, @Today, Start_Date) FROM WantedDay ORDER BY 1
--> 0
--> 1

-- skills that a reader of resumes proposed: they are forgotten after 60 days
INSERT INTO SKILLS_DAXTRA_SKILLS (Daxtra_Code, Skill_ID, Mapping_Status, Create_Timestamp)
VALUES ('baking', 'Z1', 'T', @Today - 59), ('frying', 'Z1', 'T', @Today - 60), ('sewing', 'Z1', 'M', @Today - 61)
CREATE TABLE #Told (Code varchar(99), Skill varchar(99), Description varchar(99), Status varchar(99), Writer varchar(99), Written datetime)
INSERT INTO #Told EXECUTE VORIC_SKILL_MAP_SELECT 'T'
SELECT Code FROM #Told
--> baking

-- an order's days to come, and one that is over
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', @Today - 1, @Today - 1, 480, 1), ('O0000001', @Today, @Today, 240, 3), ('O0000001', @Today + 1, @Today + 1, 480, 2)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) VALUES ('O0000001', @Today, 'A0000001')
CREATE TABLE #Told (A datetime, B datetime, C datetime, Kind varchar(1), Needed int, Opportunities int, Assigned int, Short int,
    Hours decimal(12, 2))
INSERT INTO #Told EXECUTE ORDER_SCHEDULE_DETAIL 'O0000001'
SELECT DATEDIFF(day, @Today, A), DATEDIFF(day, @Today, B), DATEDIFF(day, @Today, C), Kind, Needed, Opportunities, Assigned, Short, Hours
FROM #Told
--> -1, 1, 0, V, 3, 5, 1, 4, 20.00

-- the days of a user's and of a branch's orders
INSERT INTO OrderMaster (Order_ID, Division_ID, Branch_ID, User_Owner) VALUES ('O0000002', 'D0000001', 'MKE', 'BOB')
UPDATE OrderMaster SET User_Owner = 'ANNA' WHERE Order_ID = 'O0000001'
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01', 480, 1), ('O0000002', '2027-03-01', '2027-03-01', 480, 2)
CREATE TABLE #Told (Day datetime, Needed int, Filled int, Short int, Note varchar(20))
INSERT INTO #Told EXECUTE GRID_ORDER_SCHEDULE_ALL 'BOB'
INSERT INTO #Told EXECUTE GRID_ORDER_SCHEDULE_ALL '(ALL)', 'CHI'
INSERT INTO #Told EXECUTE GRID_ORDER_SCHEDULE_ALL
SELECT Needed, Short, Note FROM #Told
--> 2, 2, 1 order
--> 1, 1, 1 order
--> 3, 3, 2 orders

-- the days on which Bob has something to do
INSERT INTO Planner (PlannerKey, UserOwner, DatetimeSuggested, DatetimeActual, IsCompleted, IsTimeless)
VALUES ('P1', 'BOB', '2027-03-01', NULL, 0, 0),
       ('P2', 'BOB', '2027-03-01', '2027-03-05 23:00', 0, 0),
       ('P3', 'BOB', '2027-03-06', NULL, 0, 0),
       ('P4', 'BOB', '2027-03-02', NULL, 1, 0),
       ('P5', 'BOB', '2027-03-03', NULL, 0, 1),
       ('P6', 'ANNA', '2027-03-04', NULL, 0, 0)
EXECUTE PLANNER_COUNTCALENDAR_RANGE '2027-03-01', '2027-03-05', 'BOB'
--> 03/01/2027
--> 03/05/2027

-- who else has her number
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000003', 'Cy', 'Fox')
INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('E0000001', '123-45-6789'), ('E0000002', '123456789'), ('E0000003', '123456789')
EXECUTE ExistEmployeeSSN '123456789', 'E0000001'
--> 2

-- who doesn't belong to a group, but for those who have left
DELETE FROM CFG_UserProfile
INSERT INTO CFG_UserProfile (User_ID, First_Name, Last_Name, Active)
VALUES ('A', 'Al', 'Ray', 1), ('B', 'Bo', 'Ray', 1), ('C', 'Cy', 'Ray', 0)
INSERT INTO SecurityGroup (GroupName) VALUES ('G')
INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES ('G', 'A')
SELECT [User ID], Name FROM dbo.GRID_LIST_GROUPMEMBERS_ROWS('G', 0)
--> B, Bo Ray

-- temporary and career orders as patterns
INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType) VALUES ('O0000002', 'D0000001', 'C')
SELECT (SELECT MAX([Order ID]) FROM dbo.GRID_LOOKUP_ASAPORDER_ROWS(NULL, NULL, 0, 0)),
       (SELECT MIN([Order ID]) FROM dbo.GRID_LOOKUP_ASAPORDER_ROWS(NULL, NULL, 0, 1)),
       (SELECT COUNT(*) FROM dbo.GRID_LOOKUP_ASAPORDER_ROWS(NULL, NULL, 0, 2))
--> O0000001, O0000002, 2

-- an address list of people and contacts
UPDATE EmployeeMaster
SET Address1 = '9 Elm Street', City = 'Gary', StateCode = 'IN', PostalCode = '46401', Phone = '3125550101',
    InternetSMTPEmail = 'ann@example.com'
UPDATE DivisionMaster SET Address1 = '7 Dock Street', City = 'Chicago', StateCode = 'IL', PostalCode = '60601'
UPDATE ContactMaster SET MobilePhone = '3125550102', InternetSMTPEmail = 'bo@example.com'
INSERT INTO EXPORT_LIST_MEMBERSHIP (Export_ID, Employee_ID, Contact_ID) VALUES (5, 'E0000001', NULL), (5, NULL, 'T0000001')
EXECUTE EXPORT_FORMAT_A01 5
--> Bo, Lee, 7 Dock Street, Chicago, IL, 60601, 3125550102, bo@example.com
--> Ann, Smith, 9 Elm Street, Gary, IN, 46401, 3125550101, ann@example.com

-- who has vacation left and hasn't worked for a month
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M1')
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000003', 'Cy', 'Fox'), ('E0000004', 'Di', 'Ray')
INSERT INTO ZMCriteriaEligibilityReportSearch (ZentraMATCHKey, BranchKey, PlanType, PlanCode, NumOfDays, BalanceCondition, Balance)
VALUES ('M1', 'CHI', 'V', 'VAC', 30, '>=', 8)
INSERT INTO PRVacSic (EmployeeKey, BranchKey, PlanType, PlanCode, EarnedAmount)
SELECT Employee_ID, 'CHI', 'V', 'VAC', CASE Employee_ID WHEN 'E0000003' THEN 7 ELSE 8 END FROM EmployeeMaster
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date)
VALUES ('A2', 'O0000001', 'E0000002', @Today - 90, @Today - 40),
       ('A3', 'O0000001', 'E0000003', @Today - 90, @Today - 40),
       ('A4', 'O0000001', 'E0000004', @Today - 90, @Today - 20),
       ('A5', 'O0000001', 'E0000004', @Today - 90, @Today - 60)
CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)
INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID FROM #ZMDetailTemp
--> E0000002

-- who was hired on that day, and worked less than 30 hours in his first two weeks
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M1')
INSERT INTO ZMCriteriaACAWaitingPeriodSearch (ZentraMATCHKey, PRTaxGroupKey, ACAClassification, ACAHireDateRangeLower,
    ACAHireDateRangeUpper, NumOfHours, NumOfWeeks)
VALUES ('M1', 'ONE', 'V', '2026-01-05', '2026-01-05', 30, 2)
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000003', 'Cy', 'Fox'), ('E0000004', 'Di', 'Ray')
INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, ACA_Report_Period, ACA_Classification, ACA_Hire_Date)
SELECT Employee_ID, 'ONE', 'T', 'V', CASE Employee_ID WHEN 'E0000003' THEN '2026-01-04' WHEN 'E0000004' THEN '2026-01-06' ELSE '2026-01-05' END
FROM EmployeeMaster
INSERT INTO PRHist (EmployeeKey, PRTaxGroupKey) VALUES ('E0000001', 'ONE'), ('E0000002', 'ONE')
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, WeekEnding)
SELECT PRHistoryKey, 1, 'RG', 29, '2026-01-18' FROM PRHist
UNION ALL SELECT MIN(PRHistoryKey), 2, 'RG', 1, '2026-01-05' FROM PRHist
UNION ALL SELECT MAX(PRHistoryKey), 2, 'RG', 9, '2026-01-04' FROM PRHist
UNION ALL SELECT MAX(PRHistoryKey), 3, 'RG', 9, '2026-01-19' FROM PRHist
CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)
INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID FROM #ZMDetailTemp
--> E0000002

-- who lives within ten miles
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M1')
INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, IsSpecialCriteria, Column_ID, Condition, DataValue)
VALUES ('M1', 1, 0, 1, 70, 'RADIUS', '10*60601')
UPDATE EmployeeMaster
SET GeoLocationKey = (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation
                      WHERE City = CASE Employee_ID WHEN 'E0000001' THEN 'Milwaukee' ELSE 'Chicago' END)
CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)
INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID FROM #ZMDetailTemp
--> E0000002

-- who has half of the hours that an order needs, in its week
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey) VALUES ('M1', 'O0000001')
INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, IsSpecialCriteria, Column_ID, Condition, DataValue)
VALUES ('M1', 1, 0, 1, 265, '>=', '1')
UPDATE OrderMaster SET Start_DateTime = @Today + 1, End_Estimate_Date = @Today + 2, Schedule_Weekly_Hours = 40
INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (Employee_ID, Start_Date, Bitmask)
VALUES ('E0000002', @Today + 7, REPLICATE('A', 80) + REPLICATE('-', 16)), ('E0000002', @Today + 8, REPLICATE('A', 96))
CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)
INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID, PercentMatch FROM #ZMDetailTemp
--> E0000002, 50
-- and more in the next one: the worst decides
UPDATE OrderMaster SET End_Estimate_Date = @Today + 9
UPDATE #ZMDetailTemp SET PercentMatch = NULL
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID, PercentMatch FROM #ZMDetailTemp
--> E0000002, 50
-- and is free on all its days: the least counts, in whichever order they are asked for
INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, IsSpecialCriteria, Column_ID, Condition, DataValue)
VALUES ('M1', 2, 0, 1, 266, '>=', '1')
UPDATE #ZMDetailTemp SET PercentMatch = NULL
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID, PercentMatch FROM #ZMDetailTemp
--> E0000002, 50
UPDATE ZMCriteriaAdvance SET Sequence = 3 WHERE Column_ID = 265
UPDATE #ZMDetailTemp SET PercentMatch = NULL
EXECUTE QORZM_EXECUTE_SPECIALCRITERIA 'M1'
SELECT Employee_ID, PercentMatch FROM #ZMDetailTemp
--> E0000002, 50

-- the days that people get when their order changes to days: from their first to their last, be it expected or known
UPDATE OrderAssignment SET Start_DateTime = @Today + 1, End_Estimate_Date = @Today + 2
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date)
VALUES ('A0000002', 'O0000001', 'E0000002', @Today - 9, @Today + 1)
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
SELECT 'O0000001', @Today + Number, DATEADD(hour, 8, @Today + Number), 480, 2
FROM (SELECT 0 AS Number UNION ALL SELECT 1 UNION ALL SELECT 2 UNION ALL SELECT 3) DAYS
EXECUTE ORDER_SCHEDULE_TAKE_PEOPLE 'O0000001'
SELECT Assignment_ID, DATEDIFF(day, @Today, Start_DateTime) FROM ORDER_ASSIGNMENT_SCHEDULE ORDER BY Assignment_ID, Start_DateTime
--> A0000001, 1
--> A0000001, 2
--> A0000002, 0
--> A0000002, 1
-- and the last one by hand, but none after it
DECLARE @Last datetime = DATEADD(hour, 32, @Today)
DELETE FROM ORDER_ASSIGNMENT_SCHEDULE
EXECUTE ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000002', 'O0000001', @Last
SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE
--> 1
DECLARE @Next datetime = DATEADD(hour, 56, @Today)
EXECUTE ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000002', 'O0000001', @Next
--> This assignment has ended or was deleted.

-- a customer and his profile by name
UPDATE CustomerBillingProfile SET ProfileDescription = 'All plants'
EXECUTE ep_get_customer 'BILLNAME', 'B0000001'
--> Acme, All plants

-- Bo and his telephone
UPDATE ContactMaster SET Phone = '3125550101'
EXECUTE ep_get_contact 'NAMEPHONE', 'T0000001'
--> Bo Lee (312) 555-0101

-- when her work ends that should end today
UPDATE OrderAssignment SET End_Estimate_Date = @Today
SELECT DATEDIFF(day, @Today, Last_Date) FROM AssignmentToday
--> 0

-- what the words of a resume mean: the surest
INSERT INTO IO_Skill (Code, Description) VALUES ('Z1', 'Filing'), ('Z2', 'Sewing')
INSERT INTO SKILLS_DAXTRA_SKILLS (Daxtra_Code, Skill_ID, Mapping_Status)
VALUES ('sews', 'Z2', 'T'), ('sews', 'Z1', 'P'), ('files', 'Z1', 'T')
INSERT INTO ResumeSkillPending (Session_GUID, Daxtra_Code)
VALUES ('S1', 'sews'), ('S1', 'files'), ('S1', 'Sewing'), ('S1', 'sings'), ('S2', 'files')
EXECUTE VORIC_SOVREN_PENDING_SELECT 'S1'
--> Sewing, Z2, Sewing, 100
--> sews, Z1, Filing, 100
--> files, Z1, Filing, 80
--> sings, NULL, NULL, 0

-- whom a plant's calendar shows
UPDATE OrderMaster SET Position_Title = 'Packer', Quantity_Needed = 2
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 480, 1), ('O0000001', '2027-03-02', '2027-03-02 08:00', 240, 2)
EXECUTE GRID_DIVISION_PLANNER 'D0000001', '2027-03-01', '2027-03-02'
--> 2027-03-01 08:00:00.000, 2027-03-01 16:00:00.000, O0000001, 1, 0, 1, Packer, Acme
--> 2027-03-02 08:00:00.000, 2027-03-02 12:00:00.000, O0000001, 2, 0, 1, Packer, Acme

-- and when people work by the week: on the order's last day, too, and each until his own
DECLARE @Monday datetime = @Today + 7 - DATEDIFF(day, '1900-01-01', @Today) % 7, @Friday datetime
SET @Friday = @Monday + 4
DELETE FROM ORDER_SCHEDULE
UPDATE OrderMaster SET Start_DateTime = @Monday, End_Actual_Date = @Monday + 2, Schedule_Weekly_Hours = 40
UPDATE OrderAssignment SET Start_DateTime = @Monday, End_Actual_Date = @Monday + 1
CREATE TABLE #Planned (Start_DateTime datetime, End_DateTime datetime, Order_ID char(8), Needed int, Assigned int, Status char(1),
    Position_Title varchar(50), Other varchar(50))
INSERT INTO #Planned EXECUTE GRID_DIVISION_PLANNER 'D0000001', @Monday, @Friday
SELECT DATEDIFF(day, @Monday, Start_DateTime), Assigned FROM #Planned ORDER BY 1
--> 0, 1
--> 1, 1
--> 2, 0

-- the hours that a week leaves to somebody whose other work ends with its first day
INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')
INSERT INTO EmployeeAvailability (Employee_ID, Weekly_Hour_Preference) VALUES ('E0000001', 40)
UPDATE OrderAssignment SET Schedule_Weekly_Hours = 16, Start_DateTime = @Today - 9, End_Actual_Date = @Today
SELECT dbo.hours_available('O0000002', @Today, @Today + 6, 'E0000001'), dbo.hours_available('O0000002', @Today + 1, @Today + 7, 'E0000001')
--> 24.0, 40.0

-- and what single shifts leave: those that begin with its first and with its last day, and none of the next one. Who declares days has what
-- he declares, and what he has of the order already
INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')
INSERT INTO EmployeeAvailability (Employee_ID, Weekly_Hour_Preference) VALUES ('E0000001', 40)
UPDATE OrderAssignment SET Start_DateTime = @Today
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', @Today + 1, @Today + 1, 60, 1), ('O0000001', @Today + 7, @Today + 7, 120, 1), ('O0000001', @Today + 8, @Today + 8, 240, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) SELECT Order_ID, Start_DateTime, 'A0000001' FROM ORDER_SCHEDULE
SELECT dbo.hours_available('O0000002', @Today + 1, @Today + 7, 'E0000001')
--> 37.0
INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (Employee_ID, Start_Date) VALUES ('E0000001', @Today + 9)
SELECT dbo.hours_available('O0000001', @Today + 1, @Today + 7, 'E0000001')
--> 3.0

-- who begins on the last day of a period has worked in it
UPDATE OrderAssignment SET Start_DateTime = '2027-03-05 08:00'
EXECUTE EP_VB_GET_OA_RANGE '2027-03-01', '2027-03-05'
--> A0000001

-- why a plant isn't complete for the time-sheet service
UPDATE DivisionMaster SET Address1 = '7 Dock Street'
EXECUTE VEXTRA_REQUIREMENTS_DIVISION 'D0000001', 'Plant'
--> Plant has no complete address.

-- who waits for Bob's approval, or for anybody's
UPDATE EmployeeMaster SET ApprovalPending = GETDATE(), UserOwner = CASE Employee_ID WHEN 'E0000001' THEN 'BOB' ELSE 'ANNA' END
UPDATE ContactMaster SET ApprovalPending = GETDATE(), UserOwner = NULL
EXECUTE user_notification_client 'BOB'
--> 2

-- where everybody around her assignment is written to
UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann', Email_2 = 'ann2'
UPDATE ContactMaster SET InternetSMTPEmail = 'bo', Email_2 = 'bo2'
UPDATE CustomerMaster SET InternetSMTPEmail = 'acme', Email_2 = 'acme2'
UPDATE DivisionMaster SET InternetSMTPEmail = 'plant', Email_2 = 'plant2'
UPDATE OrderMaster SET StartContactKey = 'T0000001'
EXECUTE QORSYS_GetEmailAddressesForHistory 'OA', 'A0000001'
--> OA, A0000001, ann, ann2, NULL, NULL, acme, acme2, plant, plant2, NULL, bo, NULL

-- and around Bo
UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann'
UPDATE ContactMaster SET InternetSMTPEmail = 'bo', Email_2 = 'bo2'
UPDATE CustomerMaster SET InternetSMTPEmail = 'acme'
EXECUTE QORSYS_GetEmailAddressesForHistory 'CT', 'T0000001'
--> CT, T0000001, NULL, NULL, bo, bo2, acme, NULL, NULL, NULL, NULL, NULL, NULL

-- what should have ended yesterday, and what should end today
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, End_Estimate_Date)
VALUES ('A0000002', 'O0000001', 'E0000002', @Today - 1)
UPDATE OrderAssignment SET End_Estimate_Date = @Today WHERE Assignment_ID = 'A0000001'
SELECT * INTO #Told FROM AssignmentInList WHERE 1 = 0
ALTER TABLE #Told
DROP COLUMN [Commission Plan]
INSERT INTO #Told EXECUTE GRID_LOOKUP_ASSIGNMENT '1', NULL, NULL, 1
SELECT [Assignment ID] FROM #Told
--> A0000002

-- her free quarters, as her calendar shows them
DECLARE @Start datetime = '2027-03-01 22:00', @End datetime = '2027-03-02 01:15'
EXECUTE EM_UPDATE_MICRO_AVAIL @Start, @End, 0, 'E0000001', 'I'
SELECT @Start = '2027-03-01 22:30', @End = '2027-03-01 23:00'
EXECUTE EM_UPDATE_MICRO_AVAIL @Start, @End, 0, 'E0000001', 'D'
CREATE TABLE #Told (A int, Starts datetime, Ends datetime, B varchar(50), C varchar(50), D varchar(50), E varchar(50), F varchar(50),
    G varchar(50), Kind varchar(20), H int, I varchar(1))
INSERT INTO #Told EXECUTE EM_SELECT_MICRO_AVAIL 'E0000001'
SELECT Starts, Ends FROM #Told WHERE Kind = 'eaAvailable'
--> 2027-03-01 22:00:00.000, 2027-03-01 22:29:59.000
--> 2027-03-01 23:00:00.000, 2027-03-01 23:59:59.000
--> 2027-03-02 00:00:00.000, 2027-03-02 01:14:59.000

-- Bo, but not his hidden namesake
INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, Inactive, InternetSMTPEmail)
VALUES ('T0000002', 'D0000001', 'Bo', 'Lee', 1, 'bo@example.com')
EXECUTE GRID_LOOKUP_CONTACT '12', 'bo lee'
--> 0, Bo Lee, NULL, NULL, NULL, Acme, Plant, NULL, , NULL, demo, T0000001

-- what a customer has, and with what is hidden
INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, Inactive) VALUES ('T0000002', 'D0000001', 'Cy', 'Ray', 1)
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Is_Hidden) VALUES ('D0000002', 'C0000001', 'Old', 1)
INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, Is_Hidden) VALUES ('B0000002', 'C0000001', 'Old', 1)
SELECT (SELECT COUNT(*) FROM dbo.GRID_vwCustomerContact_ROWS('C0000001', 0)),
       (SELECT COUNT(*) FROM dbo.GRID_vwCustomerContact_ROWS('C0000001', 1)),
       (SELECT COUNT(*) FROM dbo.GRID_vwDivisionContact_ROWS('D0000001', 0)),
       (SELECT COUNT(*) FROM dbo.GRID_vwDivisionContact_ROWS('D0000001', 1)),
       (SELECT COUNT(*) FROM dbo.GRID_vwCustomerDivision_ROWS('C0000001', 0)),
       (SELECT COUNT(*) FROM dbo.GRID_vwCustomerDivision_ROWS('C0000001', 1)),
       (SELECT COUNT(*) FROM dbo.GRID_VWCUSTOMERBILLINGPROFILE_ROWS('C0000001', 0)),
       (SELECT COUNT(*) FROM dbo.GRID_VWCUSTOMERBILLINGPROFILE_ROWS('C0000001', 1)),
       (SELECT COUNT(*) FROM dbo.GRID_LIST_CONTACT_ROWS('', '', 'C0000001', NULL, NULL, 0)),
       (SELECT COUNT(*) FROM dbo.GRID_LIST_CONTACT_ROWS('', '', 'C0000001', NULL, NULL, 1))
--> 1, 2, 1, 2, 1, 2, 1, 2, 1, 2

-- what two shifts leave of the day that she has declared
DECLARE @Start datetime = '2027-03-01 08:00', @End datetime = '2027-03-01 18:00'
EXECUTE EM_UPDATE_MICRO_AVAIL @Start, @End, 0, 'E0000001', 'I'
INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A0000002', 'O0000002', 'E0000001')
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 120, 1), ('O0000002', '2027-03-01', '2027-03-01 14:00', 180, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID)
VALUES ('O0000001', '2027-03-01 08:00', 'A0000001'), ('O0000002', '2027-03-01 14:00', 'A0000002')
SELECT Available_Minutes FROM EMPLOYEE_MICRO_AVAILABILITY
--> 300

-- whether a build must be replaced: there is a newer one, and it is too old or not
DELETE FROM QORSysConfig WHERE ConfigKey = 'Calvane\BuildMin'
INSERT INTO QORSysConfig (ConfigKey, ValueString) VALUES ('Calvane\BuildMin', '27-02')
INSERT INTO QORSysWorkstationFiles (OSFileName) VALUES ('27-02SETUP.EXE'), ('27-03SETUP.EXE')
CREATE TABLE #Told (IsRequired varchar(1), Installer varchar(30))
INSERT INTO #Told EXECUTE QORWKS_CLIENT_UPDATER_STATUS '27-01'
INSERT INTO #Told EXECUTE QORWKS_CLIENT_UPDATER_STATUS '27-02'
INSERT INTO #Told EXECUTE QORWKS_CLIENT_UPDATER_STATUS '27-03'
SELECT * FROM #Told
--> 1, 27-03SETUP.EXE
--> 0, 27-03SETUP.EXE
--> 0,

-- a day that needs one more keeps its people
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', '2027-03-01', '2027-03-01 08:00', 480, 1)
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) VALUES ('O0000001', '2027-03-01 08:00', 'A0000001')
UPDATE ORDER_SCHEDULE SET Quantity_Needed = 2
SELECT Assignment_ID FROM ORDER_ASSIGNMENT_SCHEDULE
--> A0000001

-- what she gets of an order that moves within its customer after she has left
UPDATE OrderMaster SET PurchaseOrder = 'P-1'
UPDATE OrderAssignment SET Start_DateTime = '2021-03-01', End_Actual_Date = '2021-03-02'
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000002', 'C0000001', 'Dock')
UPDATE OrderMaster SET Division_ID = 'D0000002'
SELECT PurchaseOrder, Division_ID FROM OrderAssignment
--> NULL, D0000001

-- what is planned about Bo under his new name
INSERT INTO Planner (PlannerKey, ContactKey, EventCode, Subject)
VALUES ('P1', 'T0000001', 'PF', 'Contact Bo Lee'), ('P2', 'T0000001', 'PF', 'Call'), ('P3', 'T0000001', 'PC', 'Contact Bo Lee')
UPDATE ContactMaster SET Last_Name = 'Long'
SELECT Subject FROM Planner ORDER BY PlannerKey
--> Contact Bo Long
--> Call
--> Contact Bo Lee

-- whose posted hours are, after their order has moved from branch to branch
INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (3, '9'), (4, '1')
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey) VALUES (7, 3, 'A0000001'), (8, 4, 'A0000001')
UPDATE OrderMaster SET Branch_ID = Branch_ID
UPDATE OrderMaster SET Branch_ID = 'MKE'
UPDATE OrderMaster SET Branch_ID = 'SCH'
SELECT Branch_ID FROM AIM_Timecard ORDER BY TimecardKey
--> CHI
--> NULL

-- how far a workstation has fetched the newest build
INSERT INTO HISTORY_SYSTEM_SM (ServerDateTime, SMIdentifier, SQLCommand)
VALUES ('2027-03-02', 'PC-1', '27-02SETUP.EXE: 90 (90%)'),
       ('2027-03-01', 'PC-1', '27-02SETUP.EXE: 95 (95%)'),
       ('2027-03-03', 'PC-1', '27-01SETUP.EXE: COMPLETE (100%)')
EXECUTE GRID_UPLOADADMIN_DOWNLOADS '1', '27-02'
--> PC-1, 90%, No, 2027-03-02 00:00:00.000

-- who answers claims, until when she worked, by the checks of that day alone
INSERT INTO PRHist (EmployeeKey, CheckDate, PRTaxGroupKey)
VALUES ('E0000001', @Today, 'CALV'), ('E0000001', @Today - 1, 'CALV'), ('E0000001', @Today + 1, 'CALV')
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, Amount, WeekEnding, StateUC)
SELECT PRHistoryKey, LineKey, EarningsType, Units, Amount, WeekEnding, StateUC
FROM PRHist, (VALUES (1, 'RG', 8, 120, '2027-03-07', 'IL'), (2, 'OT', 2, 45, '2027-03-14', 'IL'), (3, 'RG', 4, 60, '2027-03-21', 'WI'), (4,
    'EX', 1, 9, '2027-03-21', 'WI')) WORK (LineKey, EarningsType, Units, Amount, WeekEnding, StateUC)
EXECUTE TALX_PREPARE_UC_FILE @Today, @Today, 'TALXUC', 0
--> NULL, Smith, Ann, NULL, NULL, 03/14/2027, IL, 10.00, 165.00, CALV
--> NULL, Smith, Ann, NULL, NULL, 03/21/2027, WI, 4.00, 60.00, CALV

-- a check of yesterday that was lost, and the one that takes its place today
INSERT INTO PRHist (EmployeeKey, CheckbookKey, CheckNumber, CheckDate) VALUES ('E0000001', 'PAYROLL', '000000000010001', @Today - 1)
DECLARE @Check int = SCOPE_IDENTITY()
EXECUTE GL_CHECK_VOID @Check, @Today, 'Lost', 1, 0
SELECT DATEDIFF(day, @Today, CheckDate), DATEDIFF(day, @Today, VoidDateTime) FROM PRHist ORDER BY PRHistoryKey
--> -1, 0
--> 0, NULL

-- a bonus in a file: one of 40, not 40 of 40
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'BON', 40, '2027-03-07')
EXECUTE IMPORT_IIF_BATCHES NULL
SELECT PayUnits, PayRate, PayAmount, BillAmount FROM AIM_TimecardLine
--> 1.0000, 40.0000, 40.0000, 0.0000

-- what a vendor gets for other codes
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001'
INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, RatePay, RateBill, VendorPay)
VALUES ('A0000001', 'O0000001', 'TRN', 15, 24, 20)
SELECT PayRate, BillRate FROM AssignmentRate WHERE Code = 'TRN'
--> 20.0000, 24.0000
UPDATE OrderAssignmentPayCodes SET VendorPay = 21.37
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'TRN', 7.33, '2027-03-07')
EXECUTE IMPORT_IIF_BATCHES NULL
SELECT PayAmount, VendorAmount FROM AIM_TimecardLine
--> 0.0000, 156.6400

-- what the proof says of hours that are billed, but not paid, when the rates have changed since, and of a vendor's without a rate
INSERT INTO AIM_Batch (BatchKey, PayrollStatus, BillingStatus, InvoiceDate) VALUES (1, '0', '9', '2027-03-07')
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey, WeekEnding) VALUES (1, 1, 'A0000001', 'E0000001', '2027-03-07')
INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, VendorUnits, BillUnits, BillRate, BillAmount) VALUES (1, 'REG', 8, 8, 20, 160)
UPDATE OrderAssignment SET RateRGPay = 0
EXECUTE QORAIM_BatchProof 1
SELECT Severity, Message FROM AID_BatchError ORDER BY Message
--> W, Units of REG have no pay rate

-- which of these batches the payroll service has got
INSERT INTO AIM_Batch (BatchKey, PayrollStatus) VALUES (3, '1'), (4, '7'), (5, '1')
EXECUTE QORADP_AIMBATCH_UPDATE_CS '351', '1', '3,4'
SELECT BatchKey, PayrollStatus FROM AIM_Batch ORDER BY 1
--> 3, 351
--> 4, 7
--> 5, 1

-- a check in her list
INSERT INTO PRHist (EmployeeKey, CheckDate, CheckbookKey, CheckNumber, Gross, TaxFederal, TaxState, TaxLocal, TaxWC, Deductions,
    CheckAmount)
VALUES ('E0000001', '2027-03-05', 'PAYROLL', '000000000010001', 100, 1, 2, 4, 8, 16, 69)
SELECT [Check Number], Gross, Taxes, Deductions, [Net Amount], [Paid By] FROM dbo.GRID_EMP_PRListCheckSummary_ROWS('E0000001')
--> 10001, 100.0000, 15.0000, 16.0000, 69.0000, Check

-- whose placement an invoice without a slip is for
INSERT INTO OrderCareer (Order_ID, Employee_ID, InvoiceDYNInvcNmbr) VALUES ('O0000001', 'E0000001', 'IVC0000001')
INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey) VALUES ('IVC0000001', 'B0000001')
INSERT INTO EINVLineCastDYN (DYNInvcNmbr, DYNDocType, Amount) VALUES ('IVC0000001', 1, 900)
SELECT First_Name, PayBillDescription, BillAmount, BillHours FROM V_EnhancedInvoiceDYN
--> Ann, Placement, 900.0000, NULL

-- an order as the agency's web pages show it
UPDATE QORSysConfig SET ValueString = 'Yes' WHERE ConfigKey = 'Internet\Web\OrderPublisher\PublishTemporaryActive'
UPDATE DivisionMaster SET StateCode = 'IL', City = 'Gary', PostalCode = '46401'
INSERT INTO JobBillCode (Billing_Code, Billing_Description) VALUES ('ZZ1', 'Packing')
INSERT INTO OrderCareer (Order_ID, AdditionalCompensation) VALUES ('O0000001', 4)
UPDATE OrderMaster
SET WebIsPublished = 1, Start_DateTime = '2027-03-01', Schedule = '8 to 4', End_Estimate_Date = '2079-03-02', End_Estimate_Comment = 'Or later',
    Billing_Code = 'ZZ1', Client_Job_Title = 'Hand', Essential_Functions = 'Packs', WebSMTPEmailReply = 'jobs@example.com', RateRGPay = 1,
    Lower_SalaryRange = 2, Upper_SalaryRange = 3, Schedule_Weekly_Hours = 5
EXECUTE QOR_OM_WEBTEMP 'GEO'
--> O0000001, Acme, Plant, IL, Gary, 46401, Gary, IL, Chicago Loop, 03/01/2027, 8 to 4, 03/02/2079, Or later, ZZ1, Packing, Hand, Hand, Packs,
-->     jobs@example.com, Active, T, 1.0000, 2.0000, 3.0000, 4.0000, 5.00, Packer, 0

-- which orders stay away from them: those that lack what their customers ask for on a bill
INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, PurchaseOrderRequired, InvoiceField01Required,
    InvoiceField02Required, InvoiceField03Required)
VALUES ('P0', 'C0000001', 'A', 1, 0, 0, 0), ('P1', 'C0000001', 'B', 0, 1, 0, 0), ('P2', 'C0000001', 'C', 0, 0, 1, 0),
       ('P3', 'C0000001', 'D', 0, 0, 0, 1)
INSERT INTO OrderMaster (Order_ID, Division_ID, BillingProfileKey, WebIsPublished, PurchaseOrder, InvoiceField01Data, InvoiceField02Data,
    InvoiceField03Data)
SELECT RTRIM(BillingProfileKey) + Has, 'D0000001', BillingProfileKey, 1, CASE Has WHEN 0 THEN 'A' END, CASE Has WHEN 1 THEN 'A' END,
       CASE Has WHEN 2 THEN 'A' END, CASE Has WHEN 3 THEN 'A' END
FROM CustomerBillingProfile, (VALUES ('0'), ('1'), ('2'), ('3')) FIELD (Has) WHERE BillingProfileKey LIKE 'P%'
SELECT Order_ID FROM PublishableOrder WHERE IsIncomplete = 0 ORDER BY 1
--> P00
--> P11
--> P22
--> P33

-- who goes to the portal: no order whose day there is over
INSERT INTO OrderMaster (Order_ID, Division_ID, Linqo_Posting_End_Date) VALUES ('O0000002', 'D0000001', @Today)
UPDATE OrderMaster SET Linqo_Posting_End_Date = @Today - 1 WHERE Order_ID = 'O0000001'
EXECUTE LINQO_JOB_POSTING_ACTION 'O0000001', 'P'
EXECUTE LINQO_JOB_POSTING_ACTION 'O0000002', 'P'
SELECT Order_ID, Linqo_Posting_Status FROM OrderMaster
--> O0000001, NULL
--> O0000002, P

-- who has less, as much or more left of the plan that is asked for, a month after the last work: not Gil, who worked a day longer, and all
-- others have another branch, kind or plan
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M1'), ('M2'), ('M3'), ('M4'), ('M5')
INSERT INTO ZMCriteriaEligibilityReportSearch (ZentraMATCHKey, BranchKey, PlanType, PlanCode, Balance, BalanceCondition, NumOfDays)
VALUES ('M1', 'CHI', 'V', 'A', 8, '<', 30), ('M2', 'CHI', 'V', 'A', 8, '<=', 30), ('M3', 'CHI', 'V', 'A', 8, '=', 30),
       ('M4', 'CHI', 'V', 'A', 8, '>=', 30), ('M5', 'CHI', 'V', 'A', 8, '>', 30)
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name)
VALUES ('E0000003', 'Cy', 'Ray'), ('E0000004', 'Di', 'Fox'), ('E0000005', 'Ed', 'Orr'), ('E0000006', 'Flo', 'Low'), ('E0000007', 'Gil', 'Late'),
       ('E0000008', 'Hal', 'High')
INSERT INTO PRVacSic (EmployeeKey, BranchKey, PlanType, PlanCode, EarnedAmount)
VALUES ('E0000002', 'CHI', 'V', 'A', 8), ('E0000003', 'MKE', 'V', 'A', 8), ('E0000004', 'CHI', 'S', 'A', 8), ('E0000005', 'CHI', 'V', 'B', 8),
       ('E0000006', 'CHI', 'V', 'A', 7), ('E0000007', 'CHI', 'V', 'A', 8), ('E0000008', 'CHI', 'V', 'A', 9)
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date)
SELECT STUFF(EmployeeKey, 1, 1, 'A'), 'O0000001', EmployeeKey, @Today - 50, @Today - CASE EmployeeKey WHEN 'E0000007' THEN 29 ELSE 30 END
FROM PRVacSic
CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int)
CREATE TABLE #Found (Condition varchar(2), First_Name varchar(20))
DECLARE @Match int = 1, @Key varchar(8)
WHILE @Match <= 5
BEGIN
    SET @Key = 'M' + CONVERT(varchar(1), @Match)
    DELETE FROM #ZMDetailTemp
    INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
    EXECUTE ZM_KEEP_ELIGIBLE @Key
    INSERT INTO #Found
    SELECT BalanceCondition, First_Name
    FROM #ZMDetailTemp KEPT INNER JOIN EmployeeMaster EM ON EM.Employee_ID = KEPT.Employee_ID, ZMCriteriaEligibilityReportSearch
    WHERE ZentraMATCHKey = @Key
    SET @Match = @Match + 1
END
SELECT Condition, STRING_AGG(First_Name, ' ') WITHIN GROUP (ORDER BY First_Name) FROM #Found GROUP BY Condition ORDER BY 1
--> <, Flo
--> <=, Flo Joe
--> =, Joe
--> >, Hal
--> >=, Hal Joe

-- what the one search finds: each text stands in one column, and the first letters say where it is looked for
UPDATE EmployeeMaster
SET UserDefined1 = 'w01', UserDefined2 = 'w02', UserDefined3 = 'w03', UserDefined4 = 'w04', UserDefined5 = 'w05', Phone = '3125550101',
    Phone2 = '3125550102', Phone3 = '3125550103', MobilePhone = '3125550104', InternetSMTPEmail = 'w06@', Email_2 = 'w07@', HotDate = @Today
WHERE Employee_ID = 'E0000001'
UPDATE CustomerMaster SET InternetSMTPEmail = 'w08@', Email_2 = 'w09@'
UPDATE DivisionMaster SET InternetSMTPEmail = 'w10@', Email_2 = 'w11@', Phone = '3125550105'
UPDATE ContactMaster
SET InternetSMTPEmail = 'w12@', Email_2 = 'w13@', Phone = '3125550106', MobilePhone = '3125550107', User_Defined_1 = 'w14',
    User_Defined_2 = 'w15', User_Defined_3 = 'w16'
UPDATE OrderMaster
SET Job_Description = 'w17', Position_Title = 'w18', Client_Job_Title = 'w19', PurchaseOrder = 'w20', InvoiceField01Data = 'w21',
    InvoiceField02Data = 'w22', InvoiceField03Data = 'w23', TakenContactKey = 'T0000001'
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps')
UPDATE OrderAssignment
SET PurchaseOrder = 'w24', InvoiceField01Data = 'w25', InvoiceField02Data = 'w26', InvoiceField03Data = 'w27', End_Estimate_Date = '2079-01-05',
    End_Actual_Date = '2079-01-06', VendorKey = 'V0000001'
INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) VALUES ('E0000001', 'Z1')
INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID) VALUES ('E0000001', 'RN')
INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('E0000001', '900000001')
CREATE TABLE #Told (Search varchar(20), Place int)
INSERT INTO #Told
SELECT Search, ROW_NUMBER() OVER (ORDER BY Search)
FROM (VALUES ('ann'), ('smi'), ('acm'), ('pla'), ('lee'), ('~w01'), ('~w02'), ('~w03'), ('~w04'), ('~w05'), ('~w14'), ('~w15'), ('~w16'),
             ('#0101'), ('#0102'), ('#0103'), ('#0104'), ('#0105'), ('#0106'), ('#0107'), ('w06@'), ('w07@'), ('w08@'), ('w09@'), ('w10@'),
             ('w11@'), ('w12@'), ('w13@'), ('$z1'), ('^rn'), ('!smi'), ('!day'), ('/o0000001'), ('900000001'), ('&w17'), ('&w18'), ('&w19'),
             (')&&w20'), (')&&w21'), (')&&w22'), (')&&w23'), (')&w17'), (')&w18'), (')&w19'), (')nbo'), (')nlee'), (')#w24'), (')#w25'),
             (')#w26'), (')#w27'), (')s3/1/2027'), (')s3/2/2027'), (')e1/5/2079'), (')e1/6/2079'), (')f1/6/2079'), (')f1/5/2079'), (')a'),
             (')v'), (')b'), (')s2/28/2027'), (')e1/4/2079'), (')f1/7/2079')) ASKED (Search)
CREATE TABLE #Found (Kind varchar(20), B varchar(90), C varchar(90), D varchar(90), E varchar(90), F varchar(90), G varchar(90), H datetime,
    I datetime, J varchar(90), K varchar(90), L varchar(90), M varchar(90), N varchar(90), O varchar(90), P varchar(90))
CREATE TABLE #Answer (Search varchar(20), Kinds varchar(90))
DECLARE @Place int = 1, @Search varchar(20)
WHILE @Place <= (SELECT COUNT(*) FROM #Told)
BEGIN
    SELECT @Search = Search FROM #Told WHERE Place = @Place
    DELETE FROM #Found
    INSERT INTO #Found EXECUTE GRID_LOOKUP_ALL '1', @Search
    INSERT INTO #Answer SELECT @Search, ISNULL((SELECT STRING_AGG(Kind, ' ') FROM #Found), 'nothing')
    SET @Place = @Place + 1
END
SELECT Kinds, STRING_AGG(Search, ' ') FROM #Answer GROUP BY Kinds ORDER BY 1
--> Assignment, )#w24 )#w25 )#w26 )#w27 )&w17 )&w18 )&w19 )a )e1/5/2079 )f1/6/2079 )nbo )nlee )s3/1/2027 )v
--> Contact, #0106 #0107 lee w12@ w13@ ~w14 ~w15 ~w16
--> Customer, w08@ w09@
--> Customer Division, acm
--> Division, #0105 pla w10@ w11@
--> Employee, !smi #0101 #0102 #0103 #0104 $z1 900000001 ^rn ann smi w06@ w07@ ~w01 ~w02 ~w03 ~w04 ~w05
--> nothing, !day )b )e1/4/2079 )e1/6/2079 )f1/5/2079 )f1/7/2079 )s2/28/2027 )s3/2/2027
--> Order, &w17 &w18 &w19 )&&w20 )&&w21 )&&w22 )&&w23 /o0000001

-- which days it shows: an assignment's own end once it has one, and none of a career order
UPDATE OrderMaster SET Start_DateTime = '2027-02-01', End_Estimate_Date = '2027-04-01'
UPDATE OrderAssignment SET End_Estimate_Date = '2027-03-31', End_Actual_Date = '2027-03-05'
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Estimate_Date)
VALUES ('A0000002', 'O0000001', 'E0000002', '2027-03-02', '2027-03-30')
INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType, Position_Title, Start_DateTime, End_Estimate_Date)
VALUES ('O0000002', 'C0000001', 'D0000001', 'C', 'Packer', '2027-02-02', '2027-04-02')
CREATE TABLE #Found (Kind varchar(20), Name varchar(90), C varchar(90), D varchar(90), E varchar(90), F varchar(90), G varchar(90), Start date,
    Ends date, J varchar(90), K varchar(90), L varchar(90), M varchar(90), N varchar(90), O varchar(90), P varchar(90))
INSERT INTO #Found EXECUTE GRID_LOOKUP_ALL '1', '&packer'
INSERT INTO #Found EXECUTE GRID_LOOKUP_ALL '1', ')&packer'
SELECT Kind, Name, Start, Ends FROM #Found ORDER BY Start
--> Order, Acme, 2027-02-01, 2027-04-01
--> Order, Acme, 2027-02-02, NULL
--> Assignment, Smith, Ann, 2027-03-01, 2027-03-05
--> Assignment, Day, Joe, 2027-03-02, 2027-03-30

-- a place that is chosen for one of several
INSERT INTO EmployeeEducation (Employee_ID, Education_ID) VALUES ('E0000001', 'X1'), ('E0000001', 'X2')
INSERT INTO EmployeePastEmployer (Employee_ID, Past_Employer_ID) VALUES ('E0000001', 'X1'), ('E0000001', 'X2')
INSERT INTO CustomerBillingProfile (CustomerKey, BillingProfileKey, ProfileDescription) VALUES ('C0000001', 'X1', ''), ('C0000001', 'X2', '')
INSERT INTO DivisionMaster (Customer_ID, Division_ID, Division_Name) VALUES ('C0000001', 'X1', ''), ('C0000001', 'X2', '')
INSERT INTO ContactMaster (Division_ID, Contact_ID, First_Name, Last_Name) VALUES ('D0000001', 'X1', '', ''), ('D0000001', 'X2', '', '')
UPDATE EmployeeEducation SET GeoLocationKey = 60601 WHERE Education_ID = 'X2'
UPDATE EmployeePastEmployer SET GeoLocationKey = 60601 WHERE Past_Employer_ID = 'X2'
UPDATE CustomerBillingProfile SET GeoLocationKey = 60601 WHERE BillingProfileKey = 'X2'
UPDATE DivisionMaster SET GeoLocationKey = 60601 WHERE Division_ID = 'X2'
UPDATE ContactMaster SET GeoLocationKey = 60601 WHERE Contact_ID = 'X2'
SELECT 'school', Education_ID FROM EmployeeEducation WHERE City = 'Chicago'
UNION ALL SELECT 'employer', Past_Employer_ID FROM EmployeePastEmployer WHERE City = 'Chicago'
UNION ALL SELECT 'profile', BillingProfileKey FROM CustomerBillingProfile WHERE City = 'Chicago'
UNION ALL SELECT 'division', Division_ID FROM DivisionMaster WHERE City = 'Chicago'
UNION ALL SELECT 'contact', Contact_ID FROM ContactMaster WHERE City = 'Chicago'
--> school, X2
--> employer, X2
--> profile, X2
--> division, X2
--> contact, X2

-- how many slips each batch has; those of placements stand last
INSERT INTO AIM_Batch (BatchKey, BatchType) VALUES (1, 'T'), (2, 'C'), (3, 'T')
INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey) VALUES (1, 3, 'A0000001'), (2, 3, 'A0000001')
EXECUTE QORAIM_BATCHRECALC
SELECT BatchKey, TransactionCount FROM AIM_Batch
--> 1, 0
--> 2, 0
--> 3, 2
EXECUTE QORAIM_BatchList
--> NULL, Temp, 3, 2, NULL, NULL, NULL, NULL, NULL, sa, NULL
--> NULL, Temp, 1, 0, NULL, NULL, NULL, NULL, NULL, sa, NULL
--> NULL, Career, 2, 0, NULL, NULL, NULL, NULL, NULL, sa, NULL

-- a report whose file is missing, and one that has it
DELETE FROM CFG_Reports
INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (1, 'MINE', NULL), (2, 'YOURS', 0x41)
EXECUTE RP_PRECHECK 'MINE'
--> FThe file of this report is missing in the database.
EXECUTE RP_PRECHECK 'YOURS'
-->

-- the companies whose people a payroll service pays
INSERT INTO EmployeePRMaster (Employee_ID, ADPIsActive, ADPCompanyCode) VALUES ('E0000001', 1, 'AB'), ('E0000002', 0, 'CD')
EXECUTE QORADP_SELECT_COMPANY_CODES
--> AB

-- what a group may do with each screen
DELETE FROM SecurityGroupObject
DELETE FROM SecurityObject
INSERT INTO SecurityGroup (GroupName) VALUES ('G')
INSERT INTO SecurityObject (Object_ID, ObjectType) VALUES ('S0', 'Screen'), ('S1', 'Screen'), ('S2', 'Screen'), ('S3', 'Screen')
INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel) VALUES ('G', 'S0', 0), ('G', 'S1', 1), ('G', 'S2', 2), ('G', 'S3', 3)
EXECUTE LOOKUP_SECURITY_GROUP_OBJECT '2', 'G'
--> G, S0, Screen, R/W/D, 0,
--> G, S1, Screen, R/W, 0,
--> G, S2, Screen, R, 0,
--> G, S3, Screen, None, 0,
EXECUTE SECURITY_REPORT_GROUPS
--> G, Screen, S0, , R/W/D
--> G, Screen, S1, , R/W
--> G, Screen, S2, , R
--> G, Screen, S3, , None

-- what was changed in a customer, his billing profiles included
INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Change_User, Changes)
VALUES ('CM', 'C0000009', 'BOB', 'Phone;'), ('BP', 'C0000009', 'BOB', 'Terms;'), ('DV', 'C0000009', 'BOB', 'Other;')
SELECT Changes FROM dbo.GRID_vwHistorySystem_ROWS('CM', 'C0000009') ORDER BY 1
--> Phone
--> Terms

-- what a list of prospects asks for, by groups
INSERT INTO ZSList (ZSListKey) VALUES (9)
INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue)
VALUES (9, 2, 1, '<', 'b'), (9, 1, 1, '>', 'a'), (9, 3, 0, '=', 'c')
EXECUTE ZSCriteriaGetColumns 9
--> DOT Code, =, c, All, 3, 0, , NULL
--> Skill Code, >, a, Group 1, 1, 1, , NULL
--> Industry Code, <, b, Group 1, 2, 1, , NULL

-- what Joe has left on a day whose hours end after midnight, and until the next
DECLARE @First datetime = @Today + 1, @Last datetime = @Today + 2, @Day float, @Both float
DECLARE @Evening datetime = DATEADD(hour, 20, @First), @Night datetime = DATEADD(hour, 2, @Last), @Noon datetime = DATEADD(hour, 36, @Last)
EXECUTE EM_UPDATE_MICRO_AVAIL @Evening, @Night, 0, 'E0000002', 'I'
EXECUTE EM_UPDATE_MICRO_AVAIL @Noon, @Noon, 0, 'E0000002', 'I'
EXECUTE QOREM_GETHOURSAVAILABLE_FRONTEND 'O0000001', @First, @First, 'E0000002', @Day OUTPUT
EXECUTE QOREM_GETHOURSAVAILABLE_FRONTEND 'O0000001', @First, @Last, 'E0000002', @Both OUTPUT
SELECT @Day, @Both
--> 4.0, 6.0

-- who would have begun on a day that isn't wanted any more begins with the next one; another day's people stay there
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', @Today + 1, @Today + 1, 480, 1), ('O0000001', @Today + 2, @Today + 2, 480, 1), ('O0000001', @Today + 3, @Today + 3, 480, 1)
UPDATE OrderAssignment SET Start_DateTime = @Today + 1
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime) VALUES ('A0000002', 'O0000001', 'E0000002', @Today + 3)
DELETE FROM ORDER_SCHEDULE WHERE Start_Date = @Today + 1
SELECT Assignment_ID, DATEDIFF(day, @Today, Start_DateTime) FROM OrderAssignment
--> A0000001, 2
--> A0000002, 3

-- who should have begun today, and isn't wanted today any more, begins with the next of his days
INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
VALUES ('O0000001', @Today - 1, @Today - 1, 480, 1), ('O0000001', @Today, @Today, 480, 1), ('O0000001', @Today + 2, @Today + 2, 480, 1)
UPDATE OrderAssignment SET Start_DateTime = @Today
INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Assignment_ID, Start_DateTime) VALUES ('O0000001', 'A0000001', @Today), ('O0000001', 'A0000001', @Today + 2)
DELETE FROM ORDER_SCHEDULE WHERE Start_Date = @Today
SELECT DATEDIFF(day, @Today, Start_DateTime) FROM OrderAssignment
--> 2

-- the number that each has told is kept apart until he has a payroll record
UPDATE EmployeeMaster SET UserDefined5 = 'SSN: 123-45-678' + RIGHT(Employee_ID, 1)
INSERT INTO EmployeePRMaster (Employee_ID) VALUES ('E0000002')
SELECT Employee_ID, UserDefined5 FROM EmployeeMaster
UNION ALL SELECT Employee_ID, SocialSecurityNumber FROM EmployeePRMaster
UNION ALL SELECT Employee_ID, SocialSecurityNumber FROM EmployeeToldNumber
--> E0000001, SSN: ***-**-6781
--> E0000002, SSN: ***-**-6782
--> E0000002, 123456782
--> E0000001, 123456781

-- a placement that is on a slip waits for its invoice; one whose slip is gone can be chosen again
INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType)
VALUES ('O0000002', 'D0000001', 'C'), ('O0000003', 'D0000001', 'C'), ('O0000004', 'D0000001', 'C')
INSERT INTO OrderCareer (Order_ID) VALUES ('O0000002'), ('O0000003'), ('O0000004')
INSERT INTO AIM_Timecard (TimecardKey, OrderKey) VALUES (1, 'O0000002'), (2, 'O0000003')
DELETE FROM AIM_Timecard WHERE TimecardKey = 2
SELECT Order_ID FROM OrderCareer WHERE InvoicePrintDate IS NOT NULL
--> O0000002

-- the branches that a role opens
INSERT INTO USERROLE (UserRoleKey) VALUES ('R1'), ('R2')
INSERT INTO USERROLEBRANCH (UserRoleKey, BranchKey, IsAccessList) VALUES ('R1', 'CHI', 1), ('R1', 'SCH', 0), ('R2', 'MKE', 1)
CREATE TABLE #Told (Access varchar(3), Branch_ID varchar(6), Branch_Name varchar(50))
INSERT INTO #Told EXECUTE GRID_ROLE_SECURITY '1', 'R1'
SELECT Branch_ID FROM #Told WHERE Access = 'Yes'
--> CHI

-- her papers: one that can be read, and one that still waits
INSERT INTO ONBOARDING_INBOUND_OBJECTS (Inbound_Filename, Is_Processed) VALUES ('E0000001 W4.pdf', 1), ('E0000001 I9.pdf', 0), ('E0000002 W4.pdf', 1)
EXECUTE ONBOARDING_GRID_SHOW_EMPLOYEE_DOCUMENTS '1', 'E0000001'
--> E0000001 I9.pdf,
--> E0000001 W4.pdf, Yes
