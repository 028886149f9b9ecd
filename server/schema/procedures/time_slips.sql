-- Single time slips, and what is known when one is entered. A slip without an assignment is the invoice of a career order.

CREATE PROCEDURE QORAIM_TimeCardList @BatchKey int AS
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Employee, CM.Customer_Name AS Customer, SLIP.TimecardKey AS [Time Slip Number], SLIP.DocumentNumber AS Document,
       SLIP.WeekEnding AS [Week Ending], OM.WCState AS [WC State], VENDOR.Vendor_Name AS Vendor
FROM AIM_Timecard SLIP
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SLIP.EmployeeKey
     LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = ISNULL(SLIP.OrderKey, OA.Order_ID)
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN VendorAffiliated VENDOR ON VENDOR.Vendor_ID = OA.VendorKey
WHERE SLIP.BatchKey = @BatchKey
ORDER BY Employee, SLIP.TimecardKey
GO

CREATE PROCEDURE QORAIM_TimeCardDelete @TimecardKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
    DECLARE @BatchKey int = (SELECT BatchKey FROM AIM_Timecard WHERE TimecardKey = @TimecardKey)
    BEGIN TRANSACTION
    IF EXISTS (SELECT *
               FROM AIM_Timecard SLIP
                    INNER JOIN AIM_Batch HEAD WITH (UPDLOCK, HOLDLOCK) ON HEAD.BatchKey = SLIP.BatchKey
                    INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
               WHERE SLIP.TimecardKey = @TimecardKey
                 AND ((HEAD.PayrollStatus NOT IN (SELECT Code FROM AIM_OpenStatus) AND (LINE.PayAmount <> 0 OR LINE.VendorAmount <> 0))
                      OR (HEAD.BillingStatus NOT IN (SELECT Code FROM AIM_OpenStatus) AND LINE.BillAmount <> 0)))
        THROW 50000, 'What is approved, paid or billed can''t be deleted.', 1
    DELETE FROM AIM_Timecard WHERE TimecardKey = @TimecardKey
    EXECUTE QORAIM_BATCH_REOPEN @BatchKey
    COMMIT TRANSACTION
END
GO

-- The numbers that a customer's file brought stay with his hours when somebody else has worked them.
CREATE PROCEDURE QORAIM_CARD_KEEP_NUMBERS
    @TimecardKey int, @PONumber varchar(50), @Field01 varchar(15), @Field02 varchar(15), @Field03 varchar(15), @Customer_ID char(8) AS
IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
UPDATE AIM_Timecard
SET PONumber = NULLIF(@PONumber, ''), InvoiceField01Data = NULLIF(@Field01, ''), InvoiceField02Data = NULLIF(@Field02, ''), InvoiceField03Data = NULLIF(@Field03, '')
WHERE TimecardKey = @TimecardKey AND AssignmentKey IN (SELECT Assignment_ID FROM OrderAssignment WHERE Customer_ID = @Customer_ID)
  AND BatchKey IN (SELECT BatchKey FROM AIM_Batch WHERE BillingStatus IN (SELECT Code FROM AIM_OpenStatus))
GO

CREATE PROCEDURE QOREMP_CheckHandling @EmployeeKey char(8), @HandlingCode varchar(15) AS
IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
UPDATE EmployeePRMaster SET CheckHandlingCode = @HandlingCode WHERE Employee_ID = @EmployeeKey
GO

-- Whose hours a slip has, and who pays him.
CREATE PROCEDURE QORAIM_CARD_OA_RESOLVE @Assignment_ID varchar(8) AS
SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Employee, EM.Employee_ID, PR.Employee_ID AS Payroll, RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DIVISION.Division_Name) AS Customer,
       OM.Position_Title, OM.Billing_Code, OM.Processing_Comment, PR.CheckHandlingCode, OA.VendorKey, VENDOR.Vendor_Name
FROM OrderAssignment OA
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = OA.Employee_ID
     LEFT JOIN VendorAffiliated VENDOR ON VENDOR.Vendor_ID = OA.VendorKey
WHERE OA.Assignment_ID = @Assignment_ID
GO

CREATE PROCEDURE QORAIM_CARD_OC_RESOLVE @Order_ID varchar(8) AS
SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Employee, CAREER.Employee_ID, RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DIVISION.Division_Name) AS Customer,
       OM.Position_Title, OM.Billing_Code, OM.Processing_Comment, CAREER.ActualFee, DIVISION.Division_Name, OM.Start_DateTime
FROM OrderCareer CAREER
     INNER JOIN OrderMaster OM ON OM.Order_ID = CAREER.Order_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = CAREER.Employee_ID
WHERE CAREER.Order_ID = @Order_ID
GO

-- The lines of a slip for an assignment, or for the placement of an order, and an empty one wherever a code may be used once more. New ones have the agreed
-- rates; those that are stored keep theirs, unless the slip was somebody else's. On a vendor's slip the pay is his. They come in the order of the codes:
-- whoever types relies on overtime below the regular hours.
CREATE PROCEDURE QORAIM_CARD_FORMAT2 @TimecardKey int, @Assignment_ID varchar(8) = '', @Order_ID varchar(8) = '' AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Career varchar(6), @Fee money, @FeeType char(1), @IsSame bit
    SELECT @Career = ValueString FROM QORSysConfig WHERE ConfigKey = 'TimeCardManager\PayCode\Career'
    SELECT @Fee = ACAFee_Amount, @FeeType = ACAFee_IsPercentOrAmount FROM OrderAssignment WHERE Assignment_ID = @Assignment_ID
    SELECT @IsSame = COUNT(*) FROM AIM_Timecard WHERE TimecardKey = @TimecardKey AND (AssignmentKey = @Assignment_ID OR OrderKey = @Order_ID)

    SELECT PayBillCode, ROW_NUMBER() OVER (PARTITION BY PayBillCode ORDER BY LineKey) AS Number, LineKey + 0 AS LineKey,
           PayUnits + VendorUnits AS PayUnits, PayRate + VendorRate AS PayRate, BillUnits, BillRate
    INTO #Line
    FROM AIM_TimecardLine WHERE TimecardKey = @TimecardKey
    INSERT INTO #Line (PayBillCode, Number, LineKey, PayUnits, PayRate, BillUnits, BillRate)
    SELECT CODE.Code, PLACE.Number, 0, 0, 0, 0, 0
    FROM CodePayBill CODE INNER JOIN (VALUES (1), (2), (3), (4), (5), (6), (7), (8), (9)) PLACE (Number) ON PLACE.Number <= CODE.Occurrences
    WHERE ((@Assignment_ID = '' AND CODE.Code = @Career) OR (@Assignment_ID <> '' AND CODE.Code <> @Career)) AND CODE.Is_ACA_Fee_Related = 0
      AND NOT EXISTS (SELECT * FROM #Line STORED WHERE STORED.PayBillCode = CODE.Code AND STORED.Number = PLACE.Number)
    IF @Fee <> 0
        INSERT INTO #Line (PayBillCode, Number, LineKey, PayUnits, PayRate, BillUnits, BillRate)
        SELECT FEE.Code, WORK.Number, 0, 0, 0, 0, 0
        FROM #Line WORK INNER JOIN CodePayBill FEE ON FEE.ACA_Fee_Copy_BillUnits_Code = WORK.PayBillCode AND FEE.Is_ACA_Fee_Related = 1
        WHERE NOT EXISTS (SELECT * FROM #Line STORED WHERE STORED.PayBillCode = FEE.Code AND STORED.Number = WORK.Number)

    SELECT LINE.PayBillCode AS Code, CODE.Description, LINE.LineKey, LINE.PayUnits, ISNULL(AGREED.PayRate, LINE.PayRate) AS PayRate,
           CONVERT(decimal(9, 4), CASE WHEN LINE.PayBillCode = @Career THEN 1 ELSE LINE.BillUnits END) AS BillUnits, ISNULL(AGREED.BillRate, LINE.BillRate) AS BillRate,
           CASE CODE.IsAmountOnly WHEN 0 THEN 0 ELSE 1 END AS IsAmountOnly, CODE.IsCopyPay,
           FEE.Code AS FeeCode, CASE @FeeType WHEN 'P' THEN 1 ELSE 0 END AS FeeIsPercent, @Fee AS FeeRate
    FROM #Line LINE
         INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
         LEFT JOIN CodePayBill FEE ON FEE.ACA_Fee_Copy_BillUnits_Code = LINE.PayBillCode AND FEE.Is_ACA_Fee_Related = 1
         LEFT JOIN (SELECT RATE.Code, ROUND(ISNULL(RATE.PayRate, 0), 2) AS PayRate, ROUND(ISNULL(RATE.BillRate, 0), 2) AS BillRate
                    FROM AssignmentRate RATE
                    WHERE RATE.Assignment_ID = @Assignment_ID AND (RATE.PayRate <> 0 OR RATE.BillRate <> 0 OR RATE.Code NOT IN (SELECT Code FROM OtherPayCode))
                    UNION ALL
                    SELECT @Career, 0, ROUND(ISNULL(NULLIF(InvoiceAmount, 0), ActualFee), 2) FROM OrderCareer WHERE Order_ID = @Order_ID) AGREED
              ON AGREED.Code = LINE.PayBillCode AND (LINE.LineKey = 0 OR @IsSame = 0)
    ORDER BY CODE.SortOrder, LINE.Number, CODE.Code
END
GO

-- Stores a slip with one of its lines, and answers the slip's key. A line with nothing on either side is none. What is approved, paid or billed stays as it was.
CREATE PROCEDURE QORAIM_CARD_WRITE
    @Kind varchar(6), @TimecardKey int, @LineKey int, @BatchKey int, @DocumentNumber varchar(10), @WeekEnding datetime, @StartDate datetime,
    @DaysWorked int, @WeeksWorked int, @For char(8), @Code varchar(6), @PayUnits decimal(9, 4) = 0, @PayRate money = 0, @PayAmount money = 0,
    @BillUnits decimal(9, 4) = 0, @BillRate money = 0, @BillAmount money = 0,
    @VendorKey char(8) = NULL, @VendorUnits decimal(9, 4) = 0, @VendorRate money = 0, @VendorAmount money = 0, @HasOwnFee bit = 0 AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.MayEnterSlips() = 0 THROW 50000, 'You are not allowed to enter time slips.', 1
    DECLARE @Key char(8), @IsPaid bit, @IsBilled bit
    BEGIN TRANSACTION
    -- Two people may have chosen it at the same time; a fee is billed once.
    IF @Kind = 'CAREER' AND @TimecardKey < 0
        AND EXISTS (SELECT * FROM OrderCareer CAREER WITH (UPDLOCK, HOLDLOCK)
                    WHERE Order_ID = @For AND (InvoicePrintDate IS NOT NULL -- or approved anew, while its first slip still waits
                                               OR EXISTS (SELECT * FROM AIM_Timecard SLIP INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus <> '9'
                                                          WHERE SLIP.OrderKey = CAREER.Order_ID AND SLIP.EmployeeKey = CAREER.Employee_ID)))
    BEGIN
        COMMIT TRANSACTION
        RAISERROR('Order %s is being invoiced already.', 16, 1, @For)
        RETURN
    END
    SELECT @BatchKey = BatchKey FROM AIM_Timecard WHERE TimecardKey = @TimecardKey
    SELECT @IsPaid = CASE WHEN PayrollStatus <> 'N/A' AND PayrollStatus IN (SELECT Code FROM AIM_OpenStatus) THEN 0 ELSE 1 END, @IsBilled = CASE WHEN BillingStatus IN (SELECT Code FROM AIM_OpenStatus) THEN 0 ELSE 1 END
    FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK) WHERE BatchKey = @BatchKey
    IF @IsPaid = 1 AND @IsBilled = 1
    BEGIN
        COMMIT TRANSACTION
        SELECT @TimecardKey AS TimecardKey
        RETURN
    END
    IF @TimecardKey < 0
    BEGIN
        EXECUTE TakeNextKey 'AIM_Timecard', @Key OUTPUT
        SET @TimecardKey = CONVERT(int, @Key)
        INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, OrderKey, EmployeeKey)
        SELECT @TimecardKey, @BatchKey, Assignment_ID, NULL, Employee_ID FROM OrderAssignment WHERE @Kind = 'TEMP' AND Assignment_ID = @For
        UNION ALL SELECT @TimecardKey, @BatchKey, NULL, Order_ID, Employee_ID FROM OrderCareer WHERE @Kind = 'CAREER' AND Order_ID = @For
        UPDATE AIM_Batch SET TransactionCount = (SELECT COUNT(*) FROM AIM_Timecard WHERE BatchKey = @BatchKey) WHERE BatchKey = @BatchKey
    END
    UPDATE AIM_Timecard
    SET DocumentNumber = @DocumentNumber, WeekEnding = @WeekEnding, StartDate = @StartDate, DaysWorked = @DaysWorked, WeeksWorked = @WeeksWorked, HasOwnFee = @HasOwnFee
    WHERE TimecardKey = @TimecardKey

    IF NOT EXISTS (SELECT * FROM AIM_TimecardLine WHERE TimecardKey = @TimecardKey AND LineKey = @LineKey)
    BEGIN
        INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode) VALUES (@TimecardKey, @Code)
        SET @LineKey = SCOPE_IDENTITY()
    END
    IF @IsPaid = 0
        UPDATE AIM_TimecardLine
        SET PayUnits = CASE WHEN @VendorKey IS NULL THEN @PayUnits ELSE 0 END, PayRate = CASE WHEN @VendorKey IS NULL THEN @PayRate ELSE 0 END,
            PayAmount = CASE WHEN @VendorKey IS NULL THEN ROUND(@PayUnits * @PayRate, 2) ELSE 0 END,
            VendorKey = @VendorKey, VendorUnits = @VendorUnits, VendorRate = @VendorRate, VendorAmount = ROUND(@VendorUnits * @VendorRate, 2)
        WHERE LineKey = @LineKey
    IF @IsBilled = 0
        UPDATE AIM_TimecardLine SET BillUnits = @BillUnits, BillRate = @BillRate, BillAmount = ROUND(@BillUnits * @BillRate, 2) WHERE LineKey = @LineKey
    DELETE FROM AIM_TimecardLine
    WHERE LineKey = @LineKey AND PayAmount = 0 AND BillAmount = 0 AND VendorAmount = 0
      AND ((PayUnits = 0 AND BillUnits = 0 AND VendorUnits = 0) OR EXISTS (SELECT * FROM CodePayBill CODE WHERE CODE.Code = @Code AND CODE.IsAmountOnly <> 0))
    EXECUTE QORAIM_BATCH_REOPEN @BatchKey
    COMMIT TRANSACTION
    SELECT @TimecardKey AS TimecardKey
END
GO

-- Enters what the next pay run takes from somebody, changes it, or removes it where there is no amount. One that waits from before is changed
-- with any batch. Below zero it is paid, so what has been approved gets none.
CREATE PROCEDURE QORAIM_DEDUCTION_WRITE
    @RowKey int, @BatchKey int, @Amount money = NULL, @Comment50 varchar(50) = NULL,
    @EmployeeKey char(8) = NULL, @DeductionKey varchar(15) = NULL, @DeductionMethod varchar(10) = NULL, @WeekEnding datetime = NULL AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.RightTo(CASE WHEN @Amount IS NULL THEN 'TC07' ELSE 'EM14' END) > 1 THROW 50000, 'You are not allowed to change deductions.', 1
    BEGIN TRANSACTION
    IF NOT EXISTS (SELECT * FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK) WHERE BatchKey = @BatchKey AND PayrollStatus IN (SELECT Code FROM AIM_OpenStatus))
        THROW 50000, 'What is approved or paid keeps its deductions.', 1
    IF @RowKey IS NULL
        INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount, WeekEnding, Comment50)
        VALUES (@BatchKey, @EmployeeKey, @DeductionKey, @DeductionMethod, @Amount, @WeekEnding, @Comment50)
    ELSE IF @Amount IS NULL
        DELETE FROM AIM_Deduction WHERE RowKey = @RowKey AND (BatchKey = @BatchKey OR IsWaiting = 1)
    ELSE
        UPDATE AIM_Deduction SET Amount = @Amount, Comment50 = @Comment50 WHERE RowKey = @RowKey AND (BatchKey = @BatchKey OR IsWaiting = 1)
    EXECUTE QORAIM_BATCH_REOPEN @BatchKey
    COMMIT TRANSACTION
END
GO

-- The employee's deductions that the next pay run takes.
CREATE FUNCTION dbo.GRID_AIM_DEDUCTION_PENDING_ROWS (@BatchKey int, @EmployeeKey char(8)) RETURNS TABLE AS RETURN
SELECT ASKED.RowKey AS [Row Key], ISNULL(KIND.Description50, ASKED.DeductionKey) AS Deduction,
       CASE RTRIM(ASKED.DeductionMethod) WHEN '1' THEN 'Percent of gross' WHEN '2' THEN 'Percent of net' ELSE 'Amount' END AS Method,
       CONVERT(varchar(20), CONVERT(money, ASKED.Amount)) + CASE WHEN RTRIM(ASKED.DeductionMethod) IN ('1', '2') THEN ' %' ELSE '' END AS Amount,
       ASKED.WeekEnding AS [Week Ending], ASKED.Comment50 AS Comment
FROM AIM_Deduction ASKED LEFT JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = ASKED.DeductionKey
WHERE ASKED.EmployeeKey = @EmployeeKey
  AND (ASKED.BatchKey = @BatchKey OR (ASKED.IsWaiting = 1 AND EXISTS (SELECT * FROM AIM_Batch WHERE BatchKey = @BatchKey AND PayrollStatus <> '9')))
GO

-- The assignments for which an employee may have hours; clients colour those that have ended.
CREATE FUNCTION dbo.GRID_EM_ASSIGNMENT_VIEW_ROWS (@Employee_ID char(8), @Branch_ID varchar(6) = '') RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS Customer, DIVISION.Division_Name AS Division, OM.Position_Title AS Position,
       CONVERT(datetime, CONVERT(varchar(10), OA.Start_DateTime, 101)) AS Start,
       CONVERT(datetime, CONVERT(varchar(10), ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date), 101)) AS [End], OA.RateRGPay AS [Pay Rate], OA.RateRGBill AS [Bill Rate],
       1 - OA.IsOpen AS Ended, OM.Branch_ID AS Branch, OA.Assignment_ID AS [Assignment Key]
FROM AssignmentToday OA
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
WHERE OA.Employee_ID = @Employee_ID AND OA.IsBookedSoft = 0 AND (ISNULL(@Branch_ID, '') = '' OR OM.Branch_ID = @Branch_ID)
GO

-- Whoever works in these days, and whether his slip is there: of one customer (CM), division (DV), order (OM), group of orders (GR) or branch (PC), or of all.
-- Clients find marks and addresses by their places: 4, 5, 22, 23 and 25.
CREATE PROCEDURE GRID_AllTimecards
    @SortOrder varchar(100), @First datetime, @Last datetime, @KeyType varchar(2) = '', @Key varchar(50) = '', @BatchBranch varchar(6) = '' AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT CASE WHEN EXISTS (SELECT * FROM AIM_Timecard SLIP WHERE SLIP.AssignmentKey = OA.Assignment_ID AND SLIP.WeekEnding >= ISNULL(@First, 0) AND SLIP.WeekEnding <= ISNULL(@Last, SLIP.WeekEnding)) THEN '1' ELSE '' END AS Entered,
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           CM.Customer_Name AS [Customer Name],
           CASE WHEN EM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           CASE WHEN EM.MobilePhone <> '' AND EM.SMSCarrier <> '' THEN '0' ELSE '' END AS [SMS ?],
           DIVISION.Division_Name AS [Division Name], OM.Position_Title AS Position, OA.Start_DateTime AS Start, OA.End_Estimate_Date AS [Estimated End], OA.Schedule,
           OA.RateRGPay AS [Pay Rate], OA.RateRGBill AS [Bill Rate], EM.Phone, EM.MobilePhone AS Cell, OM.UserDefined3 AS [Timesheet Group], OA.PurchaseOrder AS [PO Number],
           OM.Branch_ID AS Branch, OA.OwnerUser AS Owner, EM.Employee_ID AS [Employee ID], OA.Assignment_ID AS [Assignment ID], OA.Order_ID AS [Order ID],
           CASE WHEN EM.MobilePhone <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Address],
           EM.Employee_ID AS [Employee Key], OA.Customer_ID AS [Customer Key], EM.InternetSMTPEmail AS [Email Address]
    INTO #Grid
    FROM OrderAssignment OA
         INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
         INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
         INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
         INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
         LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
    WHERE OA.IsBookedSoft = 0 AND (@Last IS NULL OR OA.Start_DateTime < DATEADD(day, 1, @Last)) AND (@First IS NULL OR OA.End_Actual_Date IS NULL OR OA.End_Actual_Date >= @First)
      AND CASE @KeyType WHEN 'CM' THEN OM.Customer_ID WHEN 'DV' THEN OM.Division_ID WHEN 'OM' THEN OM.Order_ID WHEN 'GR' THEN OM.UserDefined3 WHEN 'PC' THEN OM.Branch_ID ELSE @Key END = @Key
      AND (ISNULL(@BatchBranch, '') = '' OR OM.Branch_ID = @BatchBranch)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
