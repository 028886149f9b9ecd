-- the rest of what tests/schema/two_records.h fills in: health coverage, which is worked out anew whenever a decision about it changes
UPDATE History SET Healthcare_Date = NULL
INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, ACA_Report_Period, ACA_Hire_Date, Eligibility_Hours,
    Stability_Period_End, Measurement_Period_End)
VALUES ('E0000001', 'CALV', 'C', '2021-01-01', 1, '2079-01-01', '2079-01-02'),
       ('E0000001', 'CALV', 'T', '2021-01-02', 2, '2079-01-03', '2079-01-04')

-- a career order that nobody has been found for
UPDATE OrderCareer SET Employee_ID = NULL, InvoicePrintDate = NULL WHERE Order_ID = 'O0000003'
UPDATE OrderMaster SET WebIsPublished = 1

-- hours: of the second employee, which are approved and wait to be paid and billed, and from portals
UPDATE WEB_TIMECARD SET BatchKey = NULL, Status = 'A'
UPDATE EmployeePRMaster SET SocialSecurityNumber = '98765432' + RIGHT(Employee_ID, 1), ADPIsActive = 1
UPDATE AIM_Timecard SET Branch_ID = 'CHI'
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' WHERE BatchKey = 2
DELETE FROM PRWaitingLine WHERE LineKey = 2

-- lists of prospects who want the first skill or work in the first industry
UPDATE ZSListCriteria SET Condition = '=', ConditionValue = CASE ZSCriteriaKey WHEN 1 THEN 'A' ELSE '0' END, Grouping = 0

-- invoices with the lines that they have
UPDATE EINVLineCastDYN SET DYNInvcNmbr = DocumentKey, DYNDocType = 1, OMProfitCenterKey = 'CHI'
FROM EINVLineCastDYN INNER JOIN CustomerBillingProfile BILL ON BILL.CustomerKey = EINVLineCastDYN.CustomerKey
     INNER JOIN AR_DOCUMENT DOC ON DOC.BillingProfileKey = BILL.BillingProfileKey
UPDATE CustomerBillingProfile SET InvoiceField01Break = 1, InvoiceField02Break = 1, InvoiceField03Break = 1

-- days of orders that are still to come, with their people; weekly work would lie on other days each day
UPDATE ORDER_SCHEDULE
SET Start_Date = DATEADD(year, 58, CONVERT(date, Start_DateTime)), Start_DateTime = DATEADD(hour, 8, DATEADD(year, 58, Start_DateTime))
UPDATE OrderMaster SET Schedule_Weekly_Hours = 0
UPDATE OrderAssignment SET Schedule_Weekly_Hours = 0
UPDATE EMPLOYEE_MICRO_AVAILABILITY SET Start_Date = DATEADD(day, CONVERT(int, RIGHT(Employee_ID, 1)), '2079-01-03')
UPDATE ORDER_ASSIGNMENT_SCHEDULE SET Start_DateTime = DAY.Start_DateTime
FROM ORDER_ASSIGNMENT_SCHEDULE INNER JOIN ORDER_SCHEDULE DAY ON DAY.Order_ID = ORDER_ASSIGNMENT_SCHEDULE.Order_ID

-- what else belongs together
INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Responsible, Amount, Comment50, WeekEnding)
SELECT PRHistoryKey, 3, 'HEALTH', 'E', 1, 'Comment50', '2021-01-01' FROM PRHistDed
UPDATE KeySequence SET LastKey = 100 WHERE SequenceName IN ('AIM_Batch', 'AIM_Timecard')
INSERT INTO KeySequence (SequenceName, LastKey) VALUES ('BATCH', 100), ('ZSList', 100)
UPDATE IMPORT_IIF SET PayBillCode = 'REG'
DELETE FROM IMPORT_IIF_FIELDS
INSERT INTO IMPORT_IIF_FIELDS (Import_ID, Field_ID, FieldValue)
SELECT Import_ID, Field_ID, FieldValue
FROM IMPORT_IIF, (VALUES (0, 'TIMEACT'), (12, 'Field_12'), (13, 'Field_13'), (14, 'Field_14')) FIELD (Field_ID, FieldValue)
UPDATE PRHistDed SET Responsible = 'E'
UPDATE WORK_ZentraSearchResults SET Kind = 'COM'
DELETE FROM HISTORY_SYSTEM
INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Change_DateTime, Change_User, Changes)
VALUES ('EM', 'E0000001', '2021-01-01', 'Change_User', 'Changes;')

-- what lists ask for besides their keys: a placement to be billed, a career order, found people and names, own prospects
UPDATE OrderCareer SET InvoiceIsApproved = 1, InvoicePrintDate = NULL WHERE Order_ID = 'O0000002'
UPDATE OrderMaster SET OrderType = 'C' WHERE Order_ID = 'O0000003'
UPDATE WORK_ZentraSearchResults SET RecordKey = 'E0000002' WHERE SearchKey = 'K0000002'
UPDATE WORK_ZMCriteriaAdvance SET Column_ID = 300 + Sequence
INSERT INTO OrderSearches (SearchKey) VALUES ('O0000001')
INSERT INTO OrderSearchResults (SearchKey, OrderKey) VALUES ('O0000001', 'O0000001')
INSERT INTO ResumeLex (Type, Value) VALUES ('FF', 'Starting')
UPDATE ZSListResult SET UserKey = 'demo' WHERE ZSListKey = 1
UPDATE ATTACHMENTS SET Type = 'Typ' WHERE Attachment_ID = 1

-- the user belongs to another branch than all records, and sees this one, too
UPDATE CFG_UserProfile SET Branch_ID = 'SCH' WHERE User_ID = 'demo'
UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\BranchFilter'
