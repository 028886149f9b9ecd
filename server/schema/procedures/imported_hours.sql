-- How hours from files and from the portal become batches. The procedures run inside the client's transaction.

-- Makes batches of the rows of #Hours, which the caller has filled: one for each week, and for each branch where batches belong to one.
-- Each row becomes one line of a slip.
CREATE PROCEDURE TIMECARD_MAKE_BATCHES @Comment varchar(60), @BatchType char(1) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.RightTo('TC02') > 1 THROW 50000, 'You are not allowed to enter time slips.', 1
    DECLARE @LastDay int, @Regular varchar(6), @Overtime varchar(6), @Double varchar(6), @Unknown varchar(6), @Batch int, @Slip int
    -- Whoever makes batches waits here for the one before.
    UPDATE KeySequence SET LastKey = LastKey WHERE SequenceName IN ('AIM_Batch', 'AIM_Timecard')
    -- The join below would lose these hours without a word.
    SELECT @Unknown = MIN(PayBillCode) FROM #Hours WHERE Units <> 0 AND PayBillCode NOT IN (SELECT Code FROM CodePayBill)
    IF @Unknown IS NOT NULL
    BEGIN
        RAISERROR('There is no pay code %s. Nothing was imported.', 16, 1, @Unknown)
        RETURN
    END
    SET @LastDay = 1
    SELECT @LastDay = CONVERT(int, ValueString) FROM QORSysConfig WHERE ConfigKey = 'TimecardManager\DayWeekending'
    SELECT @Regular = ValueString FROM QORSysConfig WHERE ConfigKey = 'TimeCardManager\PayCode\RegularCode'
    SELECT @Overtime = ValueString FROM QORSysConfig WHERE ConfigKey = 'TimeCardManager\PayCode\OvertimeCode'
    SELECT @Double = ValueString FROM QORSysConfig WHERE ConfigKey = 'TimeCardManager\PayCode\DoubletimeCode'

    -- A file's rate, else the assignment's, in whole cents as papers show it. An amount is one unit at that rate. Day 0 was a Monday.
    SELECT HOURS.AssignmentKey, HOURS.WeekEnding, CODE.Code AS PayBillCode, HOURS.Reference, HOURS.Invoice1, HOURS.Invoice2, HOURS.Invoice3,
           CASE WHEN HOURS.PayRate IS NULL AND HOURS.BillRate IS NULL THEN 0 ELSE 1 END AS HasOwnRates,
           HOURS.RowNumber, OA.Employee_ID, OA.VendorKey, CASE WHEN OA.VendorKey IS NULL THEN 1 ELSE 0 END AS IsOwn,
           DATEADD(day, (@LastDay + 12 - DATEDIFF(day, 0, HOURS.WeekEnding) % 7) % 7, HOURS.WeekEnding) AS LastWeekEnding,
           CASE (SELECT ValueString FROM QORSysConfig WHERE ConfigKey = 'Accounting\PayrollType') WHEN 'DYN-QUEL' THEN OM.Branch_ID ELSE '' END AS Branch,
           CASE WHEN CODE.IsAmountOnly = 1 THEN 1 ELSE HOURS.Units END AS Units,
           CASE WHEN CODE.IsCopyPay = 0 AND HOURS.BillRate IS NULL THEN 0 ELSE 1 END AS IsBilled,
           ROUND(CASE WHEN CODE.IsAmountOnly = 1 THEN HOURS.Units * ISNULL(HOURS.PayRate, CASE WHEN HOURS.BillRate IS NULL THEN 1 ELSE 0 END)
                      ELSE COALESCE(HOURS.PayRate, RATE.PayRate, 0) END, 2) AS PayRate,
           ROUND(CASE WHEN CODE.IsAmountOnly = 1 THEN HOURS.Units * ISNULL(HOURS.BillRate, CASE WHEN HOURS.PayRate IS NULL THEN 1 ELSE 0 END)
                      ELSE COALESCE(HOURS.BillRate, RATE.BillRate, 0) END, 2) AS BillRate
    INTO #Work
    FROM #Hours HOURS
         INNER JOIN OrderAssignment OA ON OA.Assignment_ID = HOURS.AssignmentKey
         INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
         INNER JOIN CodePayBill CODE ON CODE.Code = HOURS.PayBillCode
         OUTER APPLY dbo.SlipRate(HOURS.AssignmentKey, HOURS.WeekEnding, HOURS.PayBillCode, HOURS.Units, -1) RATE
    WHERE HOURS.Units <> 0

    SELECT @Batch = LastKey FROM KeySequence WHERE SequenceName = 'AIM_Batch'
    SELECT @Slip = LastKey FROM KeySequence WHERE SequenceName = 'AIM_Timecard'
    SELECT @Batch + ROW_NUMBER() OVER (ORDER BY LastWeekEnding, Branch) AS BatchKey, LastWeekEnding, Branch INTO #Batch FROM #Work GROUP BY LastWeekEnding, Branch
    SELECT @Slip + ROW_NUMBER() OVER (ORDER BY WORK.AssignmentKey, WORK.WeekEnding, WORK.Reference, WORK.Invoice1, WORK.Invoice2, WORK.Invoice3) AS TimecardKey,
           MIN(HEAD.BatchKey) AS BatchKey, WORK.AssignmentKey, WORK.Employee_ID, WORK.WeekEnding, WORK.Reference, WORK.Invoice1, WORK.Invoice2, WORK.Invoice3,
           SUM(CASE WHEN WORK.PayBillCode IN (@Regular, @Overtime, @Double) THEN WORK.Units ELSE 0 END) AS WorkedHours, MAX(WORK.HasOwnRates) AS HasOwnRates
    INTO #Slip
    FROM #Work WORK INNER JOIN #Batch HEAD ON HEAD.LastWeekEnding = WORK.LastWeekEnding AND HEAD.Branch = WORK.Branch
    GROUP BY WORK.AssignmentKey, WORK.Employee_ID, WORK.WeekEnding, WORK.Reference, WORK.Invoice1, WORK.Invoice2, WORK.Invoice3
    UPDATE KeySequence SET LastKey = LastKey + (SELECT COUNT(*) FROM #Batch) WHERE SequenceName = 'AIM_Batch'
    UPDATE KeySequence SET LastKey = LastKey + (SELECT COUNT(*) FROM #Slip) WHERE SequenceName = 'AIM_Timecard'

    INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, InvoiceDate, Comment, ProfitCenterKey, TransactionCount, LastWeekEnding)
    SELECT BatchKey, @BatchType, '0', '0', LastWeekEnding, ISNULL(@Comment, 'Imported ' + CONVERT(varchar(10), GETDATE(), 101)), NULLIF(Branch, ''),
           (SELECT COUNT(*) FROM #Slip SLIP WHERE SLIP.BatchKey = #Batch.BatchKey), LastWeekEnding FROM #Batch
    INSERT INTO AIM_Timecard (TimecardKey, BatchKey, WeekEnding, StartDate, DaysWorked, WeeksWorked, AssignmentKey, EmployeeKey, PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data, HasOwnRates)
    SELECT TimecardKey, BatchKey, WeekEnding, DATEADD(day, -6, WeekEnding), CONVERT(int, ROUND(WorkedHours, 0)) / 8, 1, AssignmentKey, Employee_ID,
           NULLIF(Reference, ''), NULLIF(Invoice1, ''), NULLIF(Invoice2, ''), NULLIF(Invoice3, ''), HasOwnRates FROM #Slip
    INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayRate, PayAmount, BillUnits, BillRate, BillAmount, VendorKey, VendorUnits, VendorRate, VendorAmount)
    SELECT SLIP.TimecardKey, WORK.PayBillCode, WORK.Units * IsOwn, WORK.PayRate * IsOwn, ROUND(WORK.Units * WORK.PayRate, 2) * IsOwn,
           WORK.Units * IsBilled, WORK.BillRate * IsBilled, ROUND(WORK.Units * WORK.BillRate, 2) * IsBilled,
           WORK.VendorKey, WORK.Units * (1 - IsOwn), WORK.PayRate * (1 - IsOwn), ROUND(WORK.Units * WORK.PayRate, 2) * (1 - IsOwn)
    FROM #Work WORK INNER JOIN #Slip SLIP ON SLIP.AssignmentKey = WORK.AssignmentKey AND SLIP.WeekEnding = WORK.WeekEnding AND SLIP.Reference = WORK.Reference
                               AND SLIP.Invoice1 = WORK.Invoice1 AND SLIP.Invoice2 = WORK.Invoice2 AND SLIP.Invoice3 = WORK.Invoice3
    ORDER BY WORK.RowNumber
    SELECT @Slip = MIN(TimecardKey), @Batch = MAX(TimecardKey) FROM #Slip
    EXECUTE ACA_FEE_LINES @Slip, @Batch
END
GO

CREATE PROCEDURE IMPORT_IIF_BATCHES @Comment varchar(60) AS
BEGIN
    SET NOCOUNT ON
    -- The fields of other files are numbered otherwise.
    SELECT STAGED.Import_ID AS RowNumber, STAGED.AssignmentKey, STAGED.WeekEnding, STAGED.PayBillCode, STAGED.Units,
           STAGED.PayRateOverride AS PayRate, STAGED.BillRateOverride AS BillRate, ISNULL(STAGED.Reference, '') AS Reference,
           ISNULL(FIRST_ONE.FieldValue, '') AS Invoice1, ISNULL(SECOND_ONE.FieldValue, '') AS Invoice2, ISNULL(THIRD_ONE.FieldValue, '') AS Invoice3
    INTO #Hours
    FROM IMPORT_IIF STAGED
         LEFT JOIN IMPORT_IIF_FIELDS KIND ON KIND.Import_ID = STAGED.Import_ID AND KIND.Field_ID = 0 AND KIND.FieldValue = 'TIMEACT'
         LEFT JOIN IMPORT_IIF_FIELDS FIRST_ONE ON FIRST_ONE.Import_ID = KIND.Import_ID AND FIRST_ONE.Field_ID = 12
         LEFT JOIN IMPORT_IIF_FIELDS SECOND_ONE ON SECOND_ONE.Import_ID = KIND.Import_ID AND SECOND_ONE.Field_ID = 13
         LEFT JOIN IMPORT_IIF_FIELDS THIRD_ONE ON THIRD_ONE.Import_ID = KIND.Import_ID AND THIRD_ONE.Field_ID = 14
    EXECUTE TIMECARD_MAKE_BATCHES @Comment, 'I'
END
GO

-- Whose hours the files are that name no customer. Whoever imports the first one says so.
CREATE PROCEDURE IMPORT_CSV_CUSTOMER @Customer_ID varchar(8) AS
EXECUTE QORConfigWriteString 'TimeCardManager\IIF\Format3\Customer_ID', @Customer_ID
GO

-- Marks the cards that this import takes. A card that is in a batch can't be taken again.
CREATE PROCEDURE QOR_SET_WEB_TIMECARD_CHECKOUT @customer_id varchar(8), @weekending varchar(20), @branch_id varchar(10), @status_list varchar(20) AS
BEGIN
    SET NOCOUNT ON
    UPDATE CARD SET CheckedOutBy = @@SPID
    FROM WEB_TIMECARD CARD INNER JOIN OrderAssignment OA ON OA.Assignment_ID = CARD.AssignmentKey INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
    WHERE CARD.Source = 'W' AND CARD.BatchKey IS NULL AND OM.Customer_ID = @customer_id AND OM.Branch_ID = @branch_id
      AND CARD.WeekEnding = CONVERT(datetime, @weekending, 101) AND CHARINDEX(CARD.Status, @status_list) > 0
END
GO

CREATE PROCEDURE WebTimecardMakeBatches AS
BEGIN
    SET NOCOUNT ON
    SELECT CARD.CardKey AS RowNumber, CARD.AssignmentKey, CARD.WeekEnding, LINE.PayBillCode, LINE.Units,
           CONVERT(money, NULL) AS PayRate, CONVERT(money, NULL) AS BillRate, '' AS Reference, '' AS Invoice1, '' AS Invoice2, '' AS Invoice3
    INTO #Hours
    FROM WEB_TIMECARD CARD INNER JOIN WEB_TIMECARD_LINE LINE ON LINE.CardKey = CARD.CardKey
    WHERE CARD.CheckedOutBy = @@SPID
    EXECUTE TIMECARD_MAKE_BATCHES 'Web time cards', 'W'
    UPDATE CARD
    SET CheckedOutBy = NULL, BatchKey = (SELECT MAX(SLIP.BatchKey) FROM AIM_Timecard SLIP WHERE SLIP.AssignmentKey = CARD.AssignmentKey AND SLIP.WeekEnding = CARD.WeekEnding)
    FROM WEB_TIMECARD CARD WHERE CARD.CheckedOutBy = @@SPID
END
GO

-- Payslips of the time-sheet service come as approved cards, and are taken like those of the portal.
CREATE PROCEDURE QOR_SET_TEMPBUDDY_PAYSLIP_CHECKOUT @assignment_id varchar(8), @weekending varchar(20), @branch_id varchar(10), @status_list varchar(20) AS
BEGIN
    SET NOCOUNT ON
    UPDATE WEB_TIMECARD SET CheckedOutBy = @@SPID
    WHERE Source = 'T' AND BatchKey IS NULL AND AssignmentKey = @assignment_id AND WeekEnding = CONVERT(datetime, @weekending, 101) AND CHARINDEX(Status, @status_list) > 0
END
GO

CREATE PROCEDURE TempBuddyPayslipMakeBatches AS
EXECUTE WebTimecardMakeBatches
GO

-- Cards that no batch has taken yet.
CREATE VIEW WaitingTimecard AS
SELECT CARD.CardKey, CARD.Source, CARD.Status, CARD.WeekEnding, CARD.AssignmentKey, OM.Branch_ID, OM.Customer_ID, CM.Customer_Name, OM.Position_Title,
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS EmployeeName,
       (SELECT ISNULL(SUM(LINE.Units), 0) FROM WEB_TIMECARD_LINE LINE INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
        WHERE LINE.CardKey = CARD.CardKey AND CODE.EarningsType IN ('RG', 'OT', 'DT')) AS Hours
FROM WEB_TIMECARD CARD
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = CARD.AssignmentKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
WHERE CARD.BatchKey IS NULL
GO

CREATE PROCEDURE QOR_GET_WEB_TIMECARD_CUSTOMERS AS
SELECT DISTINCT Customer_ID, Customer_Name FROM WaitingTimecard WHERE Source = 'W' ORDER BY Customer_Name
GO

CREATE PROCEDURE QOR_GET_TEMPBUDDY_PAYSLIP_CUSTOMERS AS
SELECT DISTINCT Customer_ID, Customer_Name FROM WaitingTimecard WHERE Source = 'T' ORDER BY Customer_Name
GO

CREATE FUNCTION dbo.GRID_WEB_TIMECARD_SUMMARY_ROWS (@Branch_ID varchar(6) = NULL, @Customer_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT '0' AS [Select], Branch_ID AS Branch, Customer_ID AS [Customer Key], Customer_Name AS [Customer Name], WeekEnding AS [Week Ending],
       SUM(CASE Status WHEN '0' THEN 1 ELSE 0 END) AS Editing, SUM(CASE Status WHEN 'P' THEN 1 ELSE 0 END) AS Pending,
       SUM(CASE Status WHEN 'A' THEN 1 ELSE 0 END) AS Approved, SUM(CASE Status WHEN 'R' THEN 1 ELSE 0 END) AS Rejected, SUM(Hours) AS Hours
FROM WaitingTimecard
WHERE Source = 'W' AND ISNULL(@Branch_ID, '(ALL)') IN ('(ALL)', Branch_ID) AND ISNULL(@Customer_ID, '(ALL)') IN ('(ALL)', Customer_ID)
GROUP BY Branch_ID, Customer_ID, Customer_Name, WeekEnding
GO

CREATE FUNCTION dbo.GRID_WEB_TIMECARD_DETAIL_ROWS (@Branch_ID varchar(6), @Customer_ID varchar(8), @WeekEnding datetime) RETURNS TABLE AS RETURN
SELECT EmployeeName AS [Employee Name], Position_Title AS Position, CASE Status WHEN '0' THEN 'Editing' WHEN 'P' THEN 'Pending' WHEN 'A' THEN 'Approved' ELSE 'Rejected' END AS Status,
       LINE.PayBillCode AS [Pay Code], LINE.Units
FROM WaitingTimecard CARD LEFT JOIN WEB_TIMECARD_LINE LINE ON LINE.CardKey = CARD.CardKey
WHERE Source = 'W' AND Branch_ID = @Branch_ID AND Customer_ID = @Customer_ID AND WeekEnding = @WeekEnding
GO

CREATE FUNCTION dbo.GRID_TEMPBUDDY_PAYSLIP_SUMMARY_ROWS (@Branch_ID varchar(6) = NULL, @Customer_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT '0' AS [Select], Branch_ID AS Branch, AssignmentKey AS [Assignment Key], Customer_ID AS [Customer Key], Customer_Name AS [Customer Name], WeekEnding AS [Week Ending],
       CardKey AS [Card Key], EmployeeName AS [Employee Name], Position_Title AS Position, Hours
FROM WaitingTimecard
WHERE Source = 'T' AND ISNULL(@Branch_ID, '(ALL)') IN ('(ALL)', Branch_ID) AND ISNULL(@Customer_ID, '(ALL)') IN ('(ALL)', Customer_ID)
GO

CREATE FUNCTION dbo.GRID_TEMPBUDDY_PAYSLIP_DETAIL_ROWS (@CardKey int) RETURNS TABLE AS RETURN
SELECT LINE.PayBillCode AS [Pay Code], CODE.Description, LINE.Units
FROM WEB_TIMECARD_LINE LINE LEFT JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
WHERE LINE.CardKey = @CardKey
GO

-- The portal tells people what their cards are marked with. What employees were editing goes to their supervisors (APP), or waits for
-- its last hours (REM); what a supervisor returned can be edited again (REJ).
CREATE PROCEDURE portal_ee_timecard_notify @Code varchar(15) AS
UPDATE WEB_TIMECARD SET NotifyType = @Code, Status = CASE @Code WHEN 'APP' THEN 'P' ELSE '0' END
WHERE Source = 'W' AND Status = CASE @Code WHEN 'REJ' THEN 'R' ELSE '0' END AND BatchKey IS NULL
GO

-- Files whose pay codes have other names are read by a profile.
CREATE FUNCTION dbo.GRID_TIMECARD_IMPORT_FORMATS_ROWS () RETURNS TABLE AS RETURN
SELECT Format_ID AS ID, Format_Name AS Format, Format_Description AS Description FROM IMPORT_TC_PAYCODE_FORMAT
GO

CREATE FUNCTION dbo.GRID_TIMECARD_IMPORT_PAYCODE_MAPPINGS_ROWS (@Format_ID int) RETURNS TABLE AS RETURN
SELECT PayCode_ToMap AS [Code in File], Calvane_PayCode AS [Pay Code] FROM IMPORT_TC_PAYCODE_MAPPING WHERE Format_ID = @Format_ID
GO

-- One code of a profile, or all with the profile itself.
CREATE PROCEDURE DELETE_MAPPING_PROFILE @Format_ID int, @Code varchar(50) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM IMPORT_TC_PAYCODE_MAPPING WHERE Format_ID = @Format_ID AND PayCode_ToMap = @Code
    IF @Code = '(ALL)' DELETE FROM IMPORT_TC_PAYCODE_FORMAT WHERE Format_ID = @Format_ID
END
GO
