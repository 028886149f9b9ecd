-- What people are paid and customers billed for a slip: what the proof says of it, and then the status of its batch, checks, invoices and
-- what vendors get. Ann has 15 an hour, for which Acme pays 22.50. 6.2, 1.45 and 4.95 % are held back, and 10 % of what is above 250.
-- @Today is today.
UPDATE OrderAssignment SET Start_DateTime = '2026-01-05'
INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'MAIL')

-- A batch with one slip, as the client stores it.
CREATE PROCEDURE EnterSlip @Code varchar(10), @Units money, @Rate money, @BillUnits money, @BillRate money, @Week datetime = '2026-12-27',
    @Vendor varchar(8) = NULL AS
DECLARE @Batch int, @VendorUnits money = 0, @VendorRate money = 0
IF @Vendor IS NOT NULL SELECT @VendorUnits = @Units, @VendorRate = @Rate
EXECUTE QORAIM_BatchMaintain 0, '2026-12-28', 'Week', 'T', '0', '0', '2026-12-27', 0, 'demo', NULL
SELECT @Batch = MAX(BatchKey) FROM AIM_Batch
EXECUTE QORAIM_CARD_WRITE 'TEMP', -1, 0, @Batch, NULL, @Week, NULL, 5, 1, 'A0000001', @Code, @Units, @Rate, 0, @BillUnits, @BillRate, 0,
    @Vendor, @VendorUnits, @VendorRate, 0

CREATE PROCEDURE ApproveSlips AS
DECLARE @Batch int
SELECT @Batch = MAX(BatchKey) FROM AIM_Batch
EXECUTE QORAIM_BatchProof @Batch
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' WHERE PayrollStatus = '7'

-- Also what isn't approved yet.
CREATE PROCEDURE PayAndBill AS
IF EXISTS (SELECT * FROM AIM_Batch WHERE PayrollStatus = '0') EXECUTE ApproveSlips
EXECUTE QORAIM_DEBUG2
SELECT Line
FROM (SELECT 1 AS Place, Message AS Line FROM AID_BatchError
      UNION ALL SELECT 2, PayrollStatus + '/' + BillingStatus
             + ISNULL((SELECT '; ' + STRING_AGG(ISNULL(CONVERT(varchar(15), CONVERT(bigint, CheckNumber)), '-') + ': ' + CONVERT(varchar(12), Gross) + ' - ' + CONVERT(varchar(12), TaxState) + ' IL = ' + CONVERT(varchar(12), CheckAmount), ', ')
                                       WITHIN GROUP (ORDER BY PRHistoryKey) FROM PRHist WHERE VoidDateTime IS NULL), '; unpaid')
             + CASE WHEN EXISTS (SELECT * FROM PRHist CHK WHERE Gross > 0 AND NOT EXISTS (SELECT * FROM PRHistDed DED WHERE DED.PRHistoryKey = CHK.PRHistoryKey AND DeductionKey = 'FUTA')) THEN '; uninsured' ELSE '' END
             + ISNULL((SELECT '; ' + STRING_AGG(CONVERT(varchar(12), Amount), ', ') WITHIN GROUP (ORDER BY DocumentKey) FROM AR_DOCUMENT), '; unbilled')
             + ISNULL((SELECT '; ' + CONVERT(varchar(12), SUM(VendorAmount)) + ' to vendors' FROM AIM_TimecardLine HAVING SUM(VendorAmount) <> 0), '')
      FROM AIM_Batch WHERE BatchKey = (SELECT MAX(BatchKey) FROM AIM_Batch)) TOLD
ORDER BY Place, Line

-- as agreed
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- half a dollar more than is free of taxes
EXECUTE EnterSlip 'REG', 16.7, 15, 16.7, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 250.50 - 12.40 IL = 218.89; 375.75

-- more to be withheld than she earns
UPDATE EmployeePRMaster SET FedAdditionalWith = 60
EXECUTE EnterSlip 'REG', 2, 15, 2, 22.5
EXECUTE PayAndBill
--> Ann Smith earns 30.00, but 60.00 are to be deducted or withheld: the rest is not carried over
--> 9/9; -: 30.00 - 1.49 IL = 0.00; 45.00

-- taxes come first, also where more is to be withheld than is left
INSERT INTO EmployeePRState (Employee_ID, StateCode, AdditionalAmount) VALUES ('E0000001', 'IL', 580)
UPDATE EmployeePRMaster SET FedAdditionalWith = 400
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> Ann Smith earns 600.00, but 980.00 are to be deducted or withheld: the rest is not carried over
--> 9/9; -: 600.00 - 119.10 IL = 0.00; 900.00

-- less than nothing to be withheld
UPDATE EmployeePRMaster SET FedAdditionalWith = -60
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- expenses that are not billed
EXECUTE EnterSlip 'EXP', 1, 120, 1, 0
EXECUTE PayAndBill
--> EXP: 120.00 is paid, but not billed
--> 9/9; 10001: 120.00 - 0.00 IL = 120.00; uninsured; unbilled

-- taxes of a town and a state that are new
INSERT INTO CodePRLocal (Code, Description) VALUES ('AUR', 'Aurora')
INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, IsAutomatic) VALUES ('E0000001', 'AUR', 1)
INSERT INTO CodePRState (Code, Description, Withholding) VALUES ('PR', 'Puerto Rico', 10)
UPDATE OrderAssignment SET EmployeeTaxState = 'PR'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 60.00 IL = 453.10; 900.00

-- two exemptions
UPDATE EmployeePRMaster SET FedExemptions = 2
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 505.40; 900.00

-- a town where she doesn't live any more
INSERT INTO CodePRLocal (Code, Description) VALUES ('AUR', 'Aurora')
INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, IsAutomatic, Inactive) VALUES ('E0000001', 'AUR', 1, 1)
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- her payroll record can't go between approval and payment
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
DELETE FROM EmployeePRMaster
--> This payroll record is needed: its owner has hours that are not paid yet.

-- but the company that pays can, which is told
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
UPDATE CFG_BranchProfile SET PRTaxGroupKey = '?' + PRTaxGroupKey
EXECUTE PayAndBill
--> Branch CHI has no company that pays: new_office.sql among the scripts of the database registers it with its account;
-->     then save the branch again
--> 8/8; unpaid; unbilled

-- and its account
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
UPDATE GL_CHECKBOOK SET ACH_ActivateDD = 0
EXECUTE PayAndBill
--> Branch CHI has no company that pays: new_office.sql among the scripts of the database registers it with its account;
-->     then save the branch again
--> 8/8; unpaid; unbilled

-- and the billing profile of the order
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
UPDATE OrderMaster SET BillingProfileKey = NULL
EXECUTE PayAndBill
--> Order O0000001 has no billing profile
--> 8/8; unpaid; unbilled

-- one cause of two errors
UPDATE OrderMaster SET BillingProfileKey = NULL
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
DECLARE @Batch int
SELECT @Batch = MAX(BatchKey) FROM AIM_Batch
EXECUTE QORAIM_CARD_WRITE 'TEMP', -1, 0, @Batch, NULL, '2026-12-20', NULL, 5, 1, 'A0000001', 'REG', 40, 15, 0, 40, 22.5, 0
EXECUTE PayAndBill
--> Order O0000001 has no billing profile (2 slips)
--> 8/8; unpaid; unbilled

-- somebody whom the payroll service doesn't know
UPDATE QORSysConfig SET ValueString = 'ADP' WHERE ConfigKey = 'Accounting\PayrollType'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> The payroll service does not know Ann Smith
--> 8/8; unpaid; unbilled

-- a deduction where the service pays
UPDATE QORSysConfig SET ValueString = 'ADP' WHERE ConfigKey = 'Accounting\PayrollType'
UPDATE EmployeePRMaster SET ADPIsActive = 1, ADPCompanyCode = 'CAL'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount)
SELECT MAX(BatchKey), 'E0000001', 'ADVANCE', '3', 50 FROM AIM_Batch
EXECUTE PayAndBill
--> Ann Smith has a deduction (ADVANCE), which the payroll service is not told
--> 1/9; unpaid; 900.00

-- a tenth of what she earns is deducted, and a tenth of what is left then
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount)
SELECT MAX(BatchKey), 'E0000001', 'ADVANCE', '1', 10 FROM AIM_Batch
UNION ALL SELECT MAX(BatchKey), 'E0000001', 'HEALTH', '2', 10 FROM AIM_Batch
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 386.46; 900.00

-- a deduction that is given back
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount)
SELECT MAX(BatchKey), 'E0000001', 'ADVANCE', '3', -50 FROM AIM_Batch
EXECUTE PayAndBill
--> Ann Smith has a deduction (ADVANCE), which is below zero and adds to the pay
--> 9/9; 10001: 600.00 - 29.70 IL = 539.40; 900.00

-- a state whose taxes are still to be paid
UPDATE OrderAssignment SET EmployeeTaxState = 'MI'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
DELETE FROM CodePRState WHERE Code = 'MI'
--> "MI" is still used by 1 assignment.

-- payment terms that a profile still has
UPDATE CustomerBillingProfile SET CreditTerms = 'NET30'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
DELETE FROM CodeRMPaymentTerms WHERE Code = 'NET30'
--> "NET30" is still used by 1 billing profile.

-- a compensation rate that an order still has
INSERT INTO WCRate (WCPolicyKey, WCCode) VALUES ('IL', '1')
UPDATE OrderMaster SET WCCode = '1'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE ApproveSlips
DELETE FROM WCRate WHERE WCCode = '1'
--> "IL*1" is still used by 1 order.

-- a week that lies ahead of its invoice
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5, @Week = '2027-01-04'
EXECUTE PayAndBill
--> The week ending 01/04/2027 lies ahead of the batch, which is invoiced on 12/28/2026
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- checks that were numbered by hand before
INSERT INTO BATCH (BatchKey, BatchType) VALUES (900, 'PRM')
INSERT INTO PRHist (EmployeeKey, BatchKey, CheckbookKey, CheckNumber, VoidDateTime)
SELECT 'E0000001', 900, CheckbookKey, '000000000020001', '2026-12-28' FROM GL_CHECKBOOK
UNION ALL SELECT 'E0000001', 900, CheckbookKey, '000000000010001', '2026-12-28' FROM GL_CHECKBOOK
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10002: 600.00 - 29.70 IL = 489.40; 900.00

-- the same slip again
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1'
EXECUTE QORAIM_DEBUG2
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 80.00 regular hours in the week, over all assignments
--> Slip 1 in batch 1 is for the same assignment and week
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40, 10002: 600.00 - 29.70 IL = 489.40; 900.00, 900.00

-- half an hour too many on the first day of the week, and one on the day before it
EXECUTE EnterSlip 'REG', 1, 15, 1, 22.5, @Week = '2026-12-20'
EXECUTE EnterSlip 'REG', 0.5, 15, 0.5, 22.5, @Week = '2026-12-21'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 40.50 regular hours in the week, over all assignments
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- a holiday beside a full week
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
DECLARE @Batch int
SELECT @Batch = MAX(BatchKey) FROM AIM_Batch
DECLARE @Slip int
SELECT @Slip = MAX(TimecardKey) FROM AIM_Timecard
EXECUTE QORAIM_CARD_WRITE 'TEMP', @Slip, 0, @Batch, NULL, '2026-12-27', NULL, 5, 1, 'A0000001', 'HOL', 8, 15, 0, 8, 22.5, 0
EXECUTE PayAndBill
--> 9/9; 10001: 720.00 - 35.64 IL = 582.28; 1080.00

-- all that she earns is deducted
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount)
SELECT MAX(BatchKey), 'E0000001', 'ADVANCE', '3', 600 FROM AIM_Batch
EXECUTE PayAndBill
--> 9/9; -: 600.00 - 29.70 IL = 0.00; 900.00

-- after a void check
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1'
EXECUTE QORAIM_DEBUG2
DECLARE @Check int
SELECT @Check = MAX(PRHistoryKey) FROM PRHist
EXECUTE GL_CHECK_VOID @Check, @Today, 'Wrong rate', 0, 1
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10002: 600.00 - 29.70 IL = 489.40; -900.00, 900.00, 900.00

-- a reissue fee above the check
EXECUTE EnterSlip 'REG', 2, 15, 2, 22.5, @Week = '2026-12-20'
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1'
EXECUTE QORAIM_DEBUG2
DECLARE @Check int
SELECT @Check = MAX(PRHistoryKey) FROM PRHist
EXECUTE GL_CHECK_VOID @Check, @Today, 'Lost', 1, 0, NULL, 50, 'CHI'
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
EXECUTE PayAndBill
--> 9/9; 10002: 30.00 - 1.49 IL = 0.00, 10003: 600.00 - 29.70 IL = 489.40; 45.00, 900.00

-- a rate that was corrected after the slip
EXECUTE EnterSlip 'REG', 40, 15, 40, 22.5
UPDATE OrderAssignment SET RateRGBill = 22.51
EXECUTE PayAndBill
--> REG has the rates 15.00 and 22.50, its assignment 15.00 and 22.51
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- and after an import
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 40, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
UPDATE OrderAssignment SET RateRGPay = 16
EXECUTE PayAndBill
--> REG has the rates 15.00 and 22.50, its assignment 16.00 and 22.50
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00

-- a rate that the file names
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride) VALUES ('A0000001', 'REG', 40, '2026-12-27', 10)
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; 10001: 400.00 - 19.80 IL = 334.60; 900.00

-- half a cent in a file
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride, BillRateOverride)
VALUES ('A0000001', 'REG', 40, '2026-12-27', 15.495, 22.495)
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; 10001: 620.00 - 30.69 IL = 504.88; 900.00

-- the health-care fee for hours from a file
UPDATE OrderAssignment SET ACAFee_Amount = 2, ACAFee_IsPercentOrAmount = 'P'
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 40, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 918.00

-- and for hours that are taken back
UPDATE OrderAssignment SET ACAFee_Amount = 2, ACAFee_IsPercentOrAmount = 'P'
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', -8, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> REG: 8.00 hours more are taken back than the week had
--> The slip is below zero: -120.00 to pay, -183.60 to bill
--> 9/9; unpaid; -183.60

-- hours that are taken back after a raise
UPDATE OrderAssignment SET RateRGPay = 14, RateRGBill = 21
EXECUTE EnterSlip 'REG', 40, 14, 40, 21
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1'
EXECUTE QORAIM_DEBUG2
UPDATE OrderAssignment SET RateRGPay = 15, RateRGBill = 22.5
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', -8, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> Slip 1 in batch 1 is for the same assignment and week
--> The slip is below zero: -112.00 to pay, -168.00 to bill
--> 9/9; 10001: 560.00 - 27.72 IL = 458.44; -168.00, 840.00

-- and a vendor's hours
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 20
EXECUTE EnterSlip 'REG', 40, 20, 40, 22.5, @Vendor = 'V0000001'
UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1'
EXECUTE QORAIM_DEBUG2
UPDATE OrderAssignment SET RateRGVendor = 21
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', -8, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> Slip 1 in batch 1 is for the same assignment and week
--> The slip is below zero: -160.00 to pay, -180.00 to bill
--> 9/9; unpaid; -180.00, 900.00; 640.00 to vendors

-- a training day that its file bills
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride, BillRateOverride)
VALUES ('A0000001', 'TRN', 8, '2026-12-27', 15, 20)
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; 10001: 120.00 - 5.94 IL = 104.88; 160.00

-- a training day of its assignment in a file
INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, RatePay, RateBill) VALUES ('A0000001', 'O0000001', 'TRN', 15, 22.5)
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding)
VALUES ('A0000001', 'REG', 32, '2026-12-27'), ('A0000001', 'TRN', 8, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; 10001: 600.00 - 29.70 IL = 489.40; 720.00

-- hours of a vendor
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
EXECUTE EnterSlip 'REG', 7.33, 21.37, 7.33, 22.5, @Vendor = 'V0000001'
EXECUTE PayAndBill
--> 9/9; unpaid; 164.93; 156.64 to vendors

-- a vendor who gets another rate than agreed, and fewer hours than are billed
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
EXECUTE EnterSlip 'REG', 7, 21.36, 8, 22.5, @Vendor = 'V0000001'
EXECUTE PayAndBill
--> REG has the rates 21.36 and 22.50, its assignment 21.37 and 22.50
--> REG: 7.00 units are paid, 8.00 are billed
--> 9/9; unpaid; 180.00; 149.52 to vendors

-- a vendor's expenses that are not billed
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
EXECUTE EnterSlip 'EXP', 1, 120, 1, 0, @Vendor = 'V0000001'
EXECUTE PayAndBill
--> EXP: 120.00 is paid, but not billed
--> 9/9; unpaid; unbilled; 120.00 to vendors

-- more hours of a vendor than a week has
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
EXECUTE EnterSlip 'REG', 169, 21.37, 169, 22.5, @Vendor = 'V0000001'
EXECUTE PayAndBill
--> 169.00 regular hours in the week, over all assignments
--> A week does not have 169.00 hours
--> 9/9; unpaid; 3802.50; 3611.53 to vendors

-- and just as many
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
EXECUTE EnterSlip 'REG', 168, 21.37, 168, 22.5, @Vendor = 'V0000001'
EXECUTE PayAndBill
--> 168.00 regular hours in the week, over all assignments
--> 9/9; unpaid; 3780.00; 3590.16 to vendors

-- a week before the assignment begins
UPDATE OrderAssignment SET Start_DateTime = '2026-12-28'
EXECUTE EnterSlip 'REG', 8, 15, 8, 22.5
EXECUTE PayAndBill
--> The assignment begins on 12/28/2026
--> 9/9; 10001: 120.00 - 5.94 IL = 104.88; 180.00

-- its first day is the last of the week
UPDATE OrderAssignment SET Start_DateTime = '2026-12-27 08:00'
EXECUTE EnterSlip 'REG', 8, 15, 8, 22.5
EXECUTE PayAndBill
--> 9/9; 10001: 120.00 - 5.94 IL = 104.88; 180.00

-- a vendor's hours from a file
INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37
INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 7.33, '2026-12-27')
EXECUTE IMPORT_IIF_BATCHES NULL
EXECUTE PayAndBill
--> 9/9; unpaid; 164.93; 156.64 to vendors
