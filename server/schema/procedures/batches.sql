-- Batches of time slips.

CREATE PROCEDURE QORAIM_BatchList AS
SELECT BATCH.Comment AS Description,
       CASE BATCH.BatchType WHEN 'C' THEN 'Career' WHEN 'I' THEN 'Imported' WHEN 'W' THEN 'QX4' WHEN 'Q' THEN 'ProntaPay' ELSE 'Temp' END AS Type,
       BATCH.BatchKey AS Batch,
       (SELECT COUNT(*) FROM AIM_Timecard SLIP WHERE SLIP.BatchKey = BATCH.BatchKey) AS Timecards,
       PAYROLL.Description AS [Pay Status], BATCH.PayrollStatus AS [Pay Status Code],
       BILLING.Description AS [Bill Status], BATCH.BillingStatus AS [Bill Status Code],
       BATCH.InvoiceDate AS [Invoice Date], BATCH.CreateUser AS [Created by], BATCH.LastWeekEnding AS [Week Ending]
FROM AIM_Batch BATCH
     LEFT JOIN CodeAIMTransferStatus PAYROLL ON PAYROLL.Code = BATCH.PayrollStatus
     LEFT JOIN CodeAIMTransferStatus BILLING ON BILLING.Code = BATCH.BillingStatus
ORDER BY CASE WHEN BATCH.BatchType = 'C' THEN 1 ELSE 0 END, BATCH.BatchKey DESC
GO

CREATE PROCEDURE QORAIM_BatchGet
    @BatchKey int, @BatchType char(1) = NULL OUTPUT, @BillingStatus varchar(3) = NULL OUTPUT, @InvoiceDate datetime = NULL OUTPUT,
    @PayrollStatus varchar(3) = NULL OUTPUT, @Comment varchar(60) = NULL OUTPUT, @ProfitCenterKey varchar(6) = NULL OUTPUT AS
SELECT BatchKey, BatchType, BillingStatus, InvoiceDate, PayrollStatus, Comment, ProfitCenterKey FROM AIM_Batch WHERE BatchKey = @BatchKey
GO

-- Makes a batch, or changes one. A career batch has no payroll side.
CREATE PROCEDURE QORAIM_BatchMaintain
    @BatchKey int OUTPUT, @InvoiceDate datetime, @Comment varchar(60), @BatchType char(1), @PayrollStatus varchar(3), @BillingStatus varchar(3),
    @LastWeekEnding datetime, @TransactionCount int, @CreateUser varchar(36), @ProfitCenterKey varchar(6) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
    BEGIN TRANSACTION
    IF ISNULL(@BatchKey, 0) <= 0
    BEGIN
        DECLARE @Key char(8)
        EXECUTE TakeNextKey 'AIM_Batch', @Key OUTPUT
        SET @BatchKey = CONVERT(int, @Key)
        INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, CreateUser)
        VALUES (@BatchKey, @BatchType, CASE @BatchType WHEN 'C' THEN 'N/A' ELSE '0' END, '0', @CreateUser)
    END
    ELSE
    BEGIN
        IF @PayrollStatus <> '' EXECUTE QORAIM_BatchChangeStatus @BatchKey, @PayrollStatus, 'PR'
        IF @BillingStatus <> '' EXECUTE QORAIM_BatchChangeStatus @BatchKey, @BillingStatus, 'RM'
    END
    UPDATE AIM_Batch
    SET InvoiceDate = CASE BillingStatus WHEN '9' THEN InvoiceDate ELSE @InvoiceDate END, Comment = @Comment, LastWeekEnding = @LastWeekEnding, TransactionCount = ISNULL(@TransactionCount, 0), ProfitCenterKey = ISNULL(@ProfitCenterKey, ProfitCenterKey)
    WHERE BatchKey = @BatchKey
    COMMIT TRANSACTION
    SELECT BatchKey, InvoiceDate, Comment, BatchType, PayrollStatus, BillingStatus, LastWeekEnding, TransactionCount, CreateUser, ProfitCenterKey
    FROM AIM_Batch WHERE BatchKey = @BatchKey
END
GO

CREATE PROCEDURE QORAIM_BatchChangeWE @BatchKey int, @LastWeekEnding datetime AS
UPDATE AIM_Batch SET LastWeekEnding = @LastWeekEnding WHERE BatchKey = @BatchKey AND dbo.MayEnterSlips() = 1 -- who only looks changes nothing
GO

CREATE PROCEDURE QORAIM_BATCHRECALC AS
UPDATE AIM_Batch SET TransactionCount = (SELECT COUNT(*) FROM AIM_Timecard SLIP WHERE SLIP.BatchKey = AIM_Batch.BatchKey)
GO

-- Where the login may take one side of a batch from here. Proofing sets 7 and 8, the payroll export 351, the back office 9.
CREATE VIEW AIM_StatusStep AS
SELECT Code, NextCode
FROM (VALUES ('7', '0'), ('8', '0'), ('1', '0'), ('7', '1'), ('351', '1'), ('351', '0')) STEP (Code, NextCode)
WHERE (Code <> '351' AND NextCode = '0' AND dbo.MayEnterSlips() = 1) OR dbo.MaySee('AIM-TIMESLIP-STATUS') = 1
GO

-- What one side may be now: what it is, and each step from there.
CREATE PROCEDURE QORAIM_BATCH_STATUS_ALLOWED @BatchKey int, @Side char(1) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Status varchar(3)
    SELECT @Status = CASE @Side WHEN 'P' THEN PayrollStatus ELSE BillingStatus END FROM AIM_Batch WHERE BatchKey = @BatchKey
    SELECT RTRIM(Code) + ' - ' + Description AS Status
    FROM CodeAIMTransferStatus
    WHERE Code = @Status OR Code IN (SELECT NextCode FROM AIM_StatusStep STEP WHERE STEP.Code = @Status)
    ORDER BY Code
END
GO

-- Where one side of a batch may still be changed or go.
CREATE VIEW AIM_OpenStatus AS
SELECT 'N/A' AS Code UNION ALL SELECT '0' UNION ALL SELECT '7' UNION ALL SELECT '8'
GO

-- What has changed since its proof has to be proofed again. Whatever changes hours or amounts calls this.
CREATE PROCEDURE QORAIM_BATCH_REOPEN @BatchKey int AS
UPDATE AIM_Batch
SET PayrollStatus = CASE WHEN PayrollStatus IN ('7', '8') THEN '0' ELSE PayrollStatus END, BillingStatus = CASE WHEN BillingStatus IN ('7', '8') THEN '0' ELSE BillingStatus END
WHERE BatchKey = @BatchKey
GO

-- Looks and changes in one statement: the back office may take the batch at the same moment.
CREATE PROCEDURE QORAIM_BatchChangeStatus @BatchKey int, @NewStatus varchar(3), @Module varchar(2) = NULL AS
BEGIN
    SET NOCOUNT ON
    UPDATE AIM_Batch
    SET PayrollStatus = CASE WHEN ISNULL(@Module, 'PR') = 'PR' AND PayrollStatus <> 'N/A' THEN @NewStatus ELSE PayrollStatus END,
        BillingStatus = CASE WHEN ISNULL(@Module, 'RM') = 'RM' THEN @NewStatus ELSE BillingStatus END
    WHERE BatchKey = @BatchKey
      AND (@Module = 'RM' OR PayrollStatus IN ('N/A', @NewStatus) OR EXISTS (SELECT * FROM AIM_StatusStep STEP WHERE STEP.Code = PayrollStatus AND STEP.NextCode = @NewStatus))
      AND (@Module = 'PR' OR BillingStatus = @NewStatus OR EXISTS (SELECT * FROM AIM_StatusStep STEP WHERE STEP.Code = BillingStatus AND STEP.NextCode = @NewStatus))
    DECLARE @Refusal varchar(60) = CASE @@ROWCOUNT WHEN 0 THEN 'Batch ' + CONVERT(varchar(10), @BatchKey) + ' cannot take this status now.' END
    IF @Refusal <> '' AND EXISTS (SELECT * FROM AIM_Batch WHERE BatchKey = @BatchKey) THROW 50000, @Refusal, 1
END
GO

-- Slips go by a statement of their own, so that their triggers run: a career order among them can be chosen again. Portal cards are free too.
CREATE PROCEDURE QORAIM_BatchDelete @BatchKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
    BEGIN TRANSACTION
    IF EXISTS (SELECT * FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK)
               WHERE BatchKey = @BatchKey AND (PayrollStatus NOT IN (SELECT Code FROM AIM_OpenStatus) OR BillingStatus NOT IN (SELECT Code FROM AIM_OpenStatus)))
        THROW 50000, 'What is approved, paid or billed can''t be deleted.', 1
    DELETE FROM AID_BatchError WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Deduction WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Timecard WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Batch WHERE BatchKey = @BatchKey
    COMMIT TRANSACTION
END
GO

-- The company that pays for a branch, and the account that it pays from.
CREATE VIEW PayrollAccount AS
SELECT BRANCH.Branch_ID, BRANCH.PRTaxGroupKey, MIN(BOOK.CheckbookKey) AS CheckbookKey
FROM CFG_BranchProfile BRANCH
     INNER JOIN PR_TAX_GROUP TAXES ON TAXES.PRTaxGroupKey = BRANCH.PRTaxGroupKey
     INNER JOIN CFG_BranchProfile HOLDER ON HOLDER.PRTaxGroupKey = BRANCH.PRTaxGroupKey
     INNER JOIN GL_CHECKBOOK BOOK ON BOOK.BranchKey = HOLDER.Branch_ID AND BOOK.ACH_ActivateDD = 1
GROUP BY BRANCH.Branch_ID, BRANCH.PRTaxGroupKey
GO

-- What can't be paid or can't be billed, unless it has been already.
CREATE VIEW SlipFault AS
SELECT SLIP.BatchKey, SLIP.TimecardKey,
       CASE WHEN PR.Employee_ID IS NULL THEN 'No payroll on file for ' ELSE 'The payroll service does not know ' END + RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Message
FROM AIM_Batch HEAD
     INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SLIP.EmployeeKey
     LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = SLIP.EmployeeKey
WHERE HEAD.PayrollStatus NOT IN ('9', '351') AND EXISTS (SELECT * FROM AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayAmount <> 0)
  AND (PR.Employee_ID IS NULL
       OR ((PR.ADPIsActive = 0 OR ISNULL(PR.ADPCompanyCode, '') = '') AND EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Accounting\PayrollType' AND UPPER(ValueString) = 'ADP')))
UNION ALL
SELECT SLIP.BatchKey, SLIP.TimecardKey, 'Branch ' + RTRIM(ISNULL(SLIP.Branch_ID, OM.Branch_ID)) + ' has no company that pays: new_office.sql among the scripts of the database registers it with its account; then save the branch again'
FROM AIM_Batch HEAD
     INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
WHERE HEAD.PayrollStatus NOT IN ('9', '351') AND EXISTS (SELECT * FROM AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayAmount <> 0)
  AND NOT EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Accounting\PayrollType' AND UPPER(ValueString) = 'ADP')
  AND NOT EXISTS (SELECT * FROM PayrollAccount BOOK WHERE BOOK.Branch_ID = ISNULL(SLIP.Branch_ID, OM.Branch_ID))
UNION ALL
SELECT SLIP.BatchKey, SLIP.TimecardKey, 'Order ' + OM.Order_ID + ' has no billing profile'
FROM AIM_Batch HEAD
     INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
     LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = ISNULL(SLIP.OrderKey, OA.Order_ID)
     LEFT JOIN CustomerBillingProfile BILL ON BILL.BillingProfileKey = ISNULL(SLIP.BillingProfileKey, OM.BillingProfileKey)
WHERE HEAD.BillingStatus <> '9' AND BILL.BillingProfileKey IS NULL AND EXISTS (SELECT * FROM AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey AND LINE.BillAmount <> 0)
GO

-- Finds faults (E) and what may have been entered twice or wrongly (W). Sides that are still open follow from that. Whoever pays, bills or hands over an
-- approved batch asks first with @IsApproved: since its proof somebody may have lost what he is paid by. Then its sides are open again, with their errors.
CREATE PROCEDURE QORAIM_BatchProof @BatchKey int, @IsApproved bit = 0 WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.MaySee('TC02') = 0 THROW 50000, 'You are not allowed to see time slips.', 1
    DECLARE @Status varchar(3), @LastDay int, @Holiday varchar(6), @IsHandedOver bit = 0
    SET @LastDay = 1
    SELECT @LastDay = CONVERT(int, ValueString) FROM QORSysConfig WHERE ConfigKey = 'TimecardManager\DayWeekending'
    SELECT @Holiday = ValueString FROM QORSysConfig WHERE ConfigKey = 'TimeCardManager\PayCode\HolidayCode'
    SELECT @IsHandedOver = 1 FROM QORSysConfig WHERE ConfigKey = 'Accounting\PayrollType' AND UPPER(ValueString) = 'ADP'
    BEGIN TRANSACTION
    SELECT @Status = PayrollStatus FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK) WHERE BatchKey = @BatchKey -- no slip changes until the status is set
    IF @IsApproved = 1 AND NOT EXISTS (SELECT * FROM SlipFault WHERE BatchKey = @BatchKey)
    BEGIN
        COMMIT TRANSACTION
        RETURN
    END
    DELETE FROM AID_BatchError WHERE BatchKey = @BatchKey
    INSERT INTO AID_BatchError (BatchKey, TimecardKey, Severity, Message)
    SELECT BatchKey, MIN(TimecardKey), 'E', Message + CASE WHEN COUNT(*) > 1 THEN ' (' + CONVERT(varchar(10), COUNT(*)) + ' slips)' ELSE '' END -- what is to be mended, once
    FROM SlipFault WHERE BatchKey = @BatchKey GROUP BY BatchKey, Message
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W',
           'Slip ' + CONVERT(varchar(10), OTHER.TimecardKey) + CASE WHEN OTHER.BatchKey <> SLIP.BatchKey THEN ' in batch ' + CONVERT(varchar(10), OTHER.BatchKey) ELSE '' END
               + ' is for the same assignment and week'
    FROM AIM_Timecard SLIP
         INNER JOIN AIM_Timecard OTHER ON OTHER.AssignmentKey = SLIP.AssignmentKey AND OTHER.WeekEnding = SLIP.WeekEnding
                                 AND (OTHER.TimecardKey < SLIP.TimecardKey OR OTHER.BatchKey <> SLIP.BatchKey)
    WHERE SLIP.BatchKey = @BatchKey AND EXISTS (SELECT * FROM WorkDone WORK WHERE WORK.TimecardKey = OTHER.TimecardKey AND (WORK.Cost <> 0 OR WORK.Sales <> 0))
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'The week ending ' + CONVERT(varchar(10), SLIP.WeekEnding, 101) + ' lies ahead of the batch, which is invoiced on ' + CONVERT(varchar(10), HEAD.InvoiceDate, 101)
    FROM AIM_Batch HEAD INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey AND SLIP.WeekEnding >= DATEADD(day, 7, HEAD.InvoiceDate)
    WHERE HEAD.BatchKey = @BatchKey
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', LINE.PayBillCode + ' has the rates ' + CONVERT(varchar(20), LINE.PayRate + LINE.VendorRate) + ' and ' + CONVERT(varchar(20), LINE.BillRate)
           + CASE AGREED.IsTakenBack WHEN 1 THEN ', what it takes back ' ELSE ', its assignment ' END + CONVERT(varchar(20), ISNULL(AGREED.PayRate, 0)) + ' and ' + CONVERT(varchar(20), ISNULL(AGREED.BillRate, 0))
    FROM AIM_Batch HEAD
         INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
         INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
         CROSS APPLY dbo.SlipRate(SLIP.AssignmentKey, SLIP.WeekEnding, LINE.PayBillCode, LINE.PayUnits + LINE.VendorUnits + LINE.BillUnits, SLIP.TimecardKey) AGREED
    WHERE HEAD.BatchKey = @BatchKey AND SLIP.HasOwnRates = 0
      AND ((HEAD.PayrollStatus <> '9' AND LINE.PayUnits + LINE.VendorUnits <> 0 AND AGREED.PayRate <> 0 AND ABS(LINE.PayRate + LINE.VendorRate - AGREED.PayRate) >= 0.01)
           OR (HEAD.BillingStatus <> '9' AND LINE.BillUnits <> 0 AND AGREED.BillRate <> 0 AND ABS(LINE.BillRate - AGREED.BillRate) >= 0.01))
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'The fee is ' + CONVERT(varchar(20), SUM(LINE.BillAmount)) + ', but ' + CONVERT(varchar(20), AGREED.Fee) + ' was agreed'
    FROM AIM_Batch HEAD
         INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
         INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
         INNER JOIN (SELECT Order_ID, Employee_ID, ROUND(ISNULL(NULLIF(InvoiceAmount, 0), ActualFee), 2) AS Fee FROM OrderCareer) AGREED
             ON AGREED.Order_ID = SLIP.OrderKey AND AGREED.Employee_ID = SLIP.EmployeeKey AND AGREED.Fee <> 0
    WHERE HEAD.BatchKey = @BatchKey AND HEAD.BillingStatus <> '9'
    GROUP BY SLIP.BatchKey, SLIP.TimecardKey, AGREED.Fee
    HAVING SUM(LINE.BillAmount) <> AGREED.Fee
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'The placement was billed before: its invoice will be credited'
    FROM AIM_Timecard SLIP
    WHERE SLIP.BatchKey = @BatchKey AND EXISTS (SELECT * FROM AIM_Timecard BEFORE INNER JOIN WorkDone WORK ON WORK.TimecardKey = BEFORE.TimecardKey INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = BEFORE.BatchKey
                                                WHERE BEFORE.OrderKey = SLIP.OrderKey AND BEFORE.EmployeeKey = SLIP.EmployeeKey AND BEFORE.BatchKey <> SLIP.BatchKey AND HEAD.BillingStatus = '9' AND WORK.Sales > 0)
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'The assignment ' + CASE WHEN OA.Start_DateTime > SLIP.WeekEnding THEN 'begins on ' + CONVERT(varchar(10), OA.Start_DateTime, 101) ELSE 'ended on ' + CONVERT(varchar(10), OA.End_Actual_Date, 101) END
    FROM AIM_Timecard SLIP INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
    WHERE SLIP.BatchKey = @BatchKey AND (OA.Start_DateTime >= DATEADD(day, 1, SLIP.WeekEnding) OR OA.End_Actual_Date <= DATEADD(day, -7, SLIP.WeekEnding))
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'Units of ' + LINE.PayBillCode + ' have no ' + CASE WHEN LINE.BillUnits <> 0 AND LINE.BillAmount = 0 THEN 'bill' ELSE 'pay' END + ' rate'
    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
    WHERE SLIP.BatchKey = @BatchKey AND CODE.IsAmountOnly = 0
      AND ((LINE.PayUnits <> 0 AND LINE.PayAmount = 0) OR (LINE.VendorUnits <> 0 AND LINE.VendorAmount = 0) OR (LINE.BillUnits <> 0 AND LINE.BillAmount = 0))
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', LINE.PayBillCode + ': ' + CONVERT(varchar(20), SUM(LINE.PayAmount + LINE.VendorAmount)) + ' is paid, but not billed'
    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
    WHERE SLIP.BatchKey = @BatchKey AND CODE.IsAmountOnly = 1 AND CODE.IsCopyPay = 1 AND LINE.BillAmount = 0 AND LINE.PayAmount + LINE.VendorAmount <> 0
    GROUP BY SLIP.BatchKey, SLIP.TimecardKey, LINE.PayBillCode
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'A week does not have ' + CONVERT(varchar(20), CONVERT(money, SUM(LINE.PayUnits + LINE.VendorUnits))) + ' hours'
    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
    WHERE SLIP.BatchKey = @BatchKey AND CODE.EarningsType IN ('RG', 'OT', 'DT')
    GROUP BY SLIP.BatchKey, SLIP.TimecardKey
    HAVING SUM(LINE.PayUnits + LINE.VendorUnits) > 168
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', LINE.PayBillCode + ': ' + CONVERT(varchar(20), CONVERT(money, LINE.PayUnits + LINE.VendorUnits)) + ' units are paid, ' + CONVERT(varchar(20), CONVERT(money, LINE.BillUnits)) + ' are billed'
    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
    WHERE SLIP.BatchKey = @BatchKey AND CODE.IsCopyPay = 1 AND CODE.IsAmountOnly = 0 AND LINE.PayUnits + LINE.VendorUnits <> LINE.BillUnits
    UNION ALL
    SELECT SLIP.BatchKey, SLIP.TimecardKey, 'W', 'The slip is below zero: ' + CONVERT(varchar(20), SUM(LINE.PayAmount + LINE.VendorAmount)) + ' to pay, ' + CONVERT(varchar(20), SUM(LINE.BillAmount)) + ' to bill'
    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
    WHERE SLIP.BatchKey = @BatchKey
    GROUP BY SLIP.BatchKey, SLIP.TimecardKey
    HAVING SUM(LINE.PayAmount + LINE.VendorAmount) < 0 OR SUM(LINE.BillAmount) < 0
    UNION ALL
    SELECT BACK.BatchKey, BACK.TimecardKey, 'W', BACK.PayBillCode + ': ' + CONVERT(varchar(20), CONVERT(money, -SUM(WORK.Hours))) + ' hours more are taken back than the week had'
    FROM (SELECT SLIP.BatchKey, MIN(SLIP.TimecardKey) AS TimecardKey, SLIP.AssignmentKey, SLIP.WeekEnding, LINE.PayBillCode
          FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
          WHERE SLIP.BatchKey = @BatchKey AND LINE.PayUnits + LINE.VendorUnits < 0
          GROUP BY SLIP.BatchKey, SLIP.AssignmentKey, SLIP.WeekEnding, LINE.PayBillCode) BACK
         INNER JOIN AIM_Timecard SLIP ON SLIP.AssignmentKey = BACK.AssignmentKey AND SLIP.WeekEnding = BACK.WeekEnding
         INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayBillCode = BACK.PayBillCode
         INNER JOIN WorkDone WORK ON WORK.LineKey = LINE.LineKey
    GROUP BY BACK.BatchKey, BACK.TimecardKey, BACK.PayBillCode
    HAVING SUM(WORK.Hours) < 0
    UNION ALL
    SELECT ASKED.BatchKey, NULL, 'W', RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ' has a deduction (' + RTRIM(ASKED.DeductionKey) + '), '
           + CASE WHEN @IsHandedOver = 1 THEN 'which the payroll service is not told' WHEN ASKED.Amount < 0 THEN 'which is below zero and adds to the pay' ELSE 'but no pay in this batch' END
    FROM AIM_Deduction ASKED INNER JOIN EmployeeMaster EM ON EM.Employee_ID = ASKED.EmployeeKey
    WHERE ASKED.BatchKey = @BatchKey
      AND (@IsHandedOver = 1 OR ASKED.Amount < 0 OR NOT EXISTS (SELECT * FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
                                            WHERE SLIP.BatchKey = @BatchKey AND SLIP.EmployeeKey = ASKED.EmployeeKey AND LINE.PayAmount > 0))
    UNION ALL
    SELECT @BatchKey, NULL, 'W', RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ' has a deduction (' + RTRIM(ASKED.DeductionKey) + ') from before'
    FROM AIM_Deduction ASKED INNER JOIN EmployeeMaster EM ON EM.Employee_ID = ASKED.EmployeeKey
    WHERE ASKED.IsWaiting = 1 AND ASKED.BatchKey <> @BatchKey AND ASKED.EmployeeKey IN (SELECT EmployeeKey FROM AIM_Timecard WHERE BatchKey = @BatchKey)
    UNION ALL
    SELECT @BatchKey, NULL, 'W', RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ' earns ' + CONVERT(varchar(20), PAY.Amount) + ', but ' + CONVERT(varchar(20), ASKED.Amount) + ' are to be deducted or withheld: the rest is not carried over'
    FROM (SELECT EmployeeKey, SUM(Amount) AS Amount
          FROM (SELECT EmployeeKey, Amount FROM AIM_Deduction WHERE (BatchKey = @BatchKey OR IsWaiting = 1) AND DeductionMethod NOT IN ('1', '2')
                UNION ALL SELECT Employee_ID, FedAdditionalWith FROM EmployeePRMaster WHERE FedAdditionalWith > 0
                UNION ALL SELECT Employee_ID, AdditionalAmount FROM EmployeePRState WHERE AdditionalAmount > 0 AND Inactive = 0) EACH
          GROUP BY EmployeeKey) ASKED
         INNER JOIN (SELECT SLIP.EmployeeKey, SUM(LINE.PayAmount) AS Amount FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
                     WHERE SLIP.BatchKey = @BatchKey GROUP BY SLIP.EmployeeKey) PAY ON PAY.EmployeeKey = ASKED.EmployeeKey AND PAY.Amount > 0 AND PAY.Amount < ASKED.Amount
         INNER JOIN EmployeeMaster EM ON EM.Employee_ID = ASKED.EmployeeKey
    UNION ALL
    SELECT @BatchKey, NULL, 'W', CONVERT(varchar(20), -SUM(LINE.PayAmount)) + ' that ' + RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ' was paid too much before will be held back'
    FROM PRWaitingLine WAITING INNER JOIN AIM_TimecardLine LINE ON LINE.LineKey = WAITING.LineKey
         INNER JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = LINE.TimecardKey INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SLIP.EmployeeKey
    WHERE SLIP.EmployeeKey IN (SELECT EmployeeKey FROM AIM_Timecard WHERE BatchKey = @BatchKey)
    GROUP BY SLIP.EmployeeKey, EM.First_Name, EM.Last_Name
    UNION ALL
    SELECT @BatchKey, WEEK.TimecardKey, 'W', CONVERT(varchar(20), CONVERT(money, WEEK.Hours)) + ' regular hours in the week, over all assignments'
    FROM (SELECT OWN.TimecardKey,
                 (SELECT SUM(WORK.Hours)
                  FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
                       INNER JOIN WorkDone WORK ON WORK.LineKey = LINE.LineKey
                  WHERE SLIP.EmployeeKey = OWN.EmployeeKey AND SLIP.WeekEnding > DATEADD(day, -7, OWN.LastDay) AND SLIP.WeekEnding <= OWN.LastDay
                    AND CODE.EarningsType = 'RG' AND LINE.PayBillCode <> ISNULL(@Holiday, '')) AS Hours
          FROM (SELECT EmployeeKey, LastDay, MIN(TimecardKey) AS TimecardKey
                FROM (SELECT EmployeeKey, TimecardKey, DATEADD(day, (@LastDay + 12 - DATEDIFF(day, 0, WeekEnding) % 7) % 7, WeekEnding) AS LastDay FROM AIM_Timecard WHERE BatchKey = @BatchKey) DAYS
                GROUP BY EmployeeKey, LastDay) OWN) WEEK
    WHERE WEEK.Hours > 40
    SET @Status = CASE WHEN EXISTS (SELECT * FROM AID_BatchError WHERE BatchKey = @BatchKey AND Severity = 'E') THEN '8' ELSE '7' END
    UPDATE AIM_Batch
    SET PayrollStatus = CASE WHEN PayrollStatus IN ('0', '7', '8') OR (PayrollStatus = '1' AND @IsApproved = 1) THEN @Status ELSE PayrollStatus END,
        BillingStatus = CASE WHEN BillingStatus IN ('0', '7', '8') OR (BillingStatus = '1' AND @IsApproved = 1) THEN @Status ELSE BillingStatus END
    WHERE BatchKey = @BatchKey
    COMMIT TRANSACTION
END
GO
