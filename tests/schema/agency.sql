-- What must hold in the demo agency. Prints a row for each fault, so none when all is well; "today" is true on the day when
-- the demo is made:
--     tools/sql -f tests/schema/agency.sql
SET NOCOUNT ON
DROP TABLE IF EXISTS #Fault, #Invented, #Coded, #Placed, #Keyed, #Moved, #Age, #Filled, #Full -- of an earlier run
CREATE TABLE #Fault (Subject varchar(12), Fault varchar(150), Example varchar(100))
GO

-- Invented: nothing may belong to anybody. Looks at every column that is named like a telephone number, an e-mail address or a street.

SELECT OBJ.name AS TableName, COL.name AS ColumnName,
       CASE WHEN COL.name LIKE '%Address1' THEN '9[0-9][0-9][0-9][0-9] %' WHEN COL.name LIKE '%mail%' THEN '%example.com' ELSE '[2-9][0-9][0-9]55501[0-9][0-9]' END AS Pattern
INTO #Invented
FROM sysobjects OBJ, syscolumns COL
WHERE COL.id = OBJ.id AND OBJ.xtype = 'U' AND OBJ.name <> 'CFG_Domain' AND COL.name NOT LIKE '%Label%' AND COL.name NOT LIKE '%Extension'
  AND COL.name NOT LIKE '%Template%'
  AND (COL.name LIKE '%Phone%' OR COL.name LIKE '%Facsimile' OR COL.name LIKE '%Email%' OR COL.name LIKE '%Address1')
DECLARE @Table varchar(128), @Column varchar(128), @Pattern varchar(50), @Statement varchar(max)
WHILE EXISTS (SELECT * FROM #Invented)
BEGIN
    SELECT TOP 1 @Table = TableName, @Column = ColumnName, @Pattern = Pattern FROM #Invented
    DELETE FROM #Invented WHERE TableName = @Table AND ColumnName = @Column
    SET @Statement = 'INSERT INTO #Fault SELECT ''invented'', ''' + @Table + '.' + @Column + ' isn''''t like ' + @Pattern + ''', ' + @Column + ' FROM ' + @Table
                   + ' WHERE ISNULL(' + @Column + ', '''') <> '''' AND ' + @Column + ' NOT LIKE ''' + @Pattern + ''''
    EXECUTE (@Statement)
END
GO
-- Whoever looks for a mobile number finds one person. Only the duplicate applicant has that of his other record.
INSERT INTO #Fault SELECT 'invented', 'People share a mobile number', MobilePhone
FROM EmployeeMaster
WHERE ISNULL(MobilePhone, '') <> '' AND Employee_ID <> '00000008' AND (SELECT COUNT(*) FROM EmployeeMaster) < 1000 GROUP BY MobilePhone HAVING COUNT(*) > 1
GO
-- Numbers that begin with 9 and have 00 to 49 in the middle are never issued.
INSERT INTO #Fault SELECT 'invented', 'A social security number may exist', Employee_ID
FROM EmployeePRMaster WHERE ISNULL(SocialSecurityNumber, '') <> '' AND SocialSecurityNumber NOT LIKE '9[0-9][0-9][0-4][0-9][0-9][0-9][0-9][0-9]'
GO
-- The client looks at the first two digits of a routing number. A wrong check digit passes, and no bank has one.
INSERT INTO #Fault SELECT 'invented', 'A bank may exist: its check digit is right', Bank_RTN
FROM (SELECT Bank_RTN, CONVERT(int, SUBSTRING(Bank_RTN, 1, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 4, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 7, 1)) AS Threes,
             CONVERT(int, SUBSTRING(Bank_RTN, 2, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 5, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 8, 1)) AS Sevens,
             CONVERT(int, SUBSTRING(Bank_RTN, 3, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 6, 1)) + CONVERT(int, SUBSTRING(Bank_RTN, 9, 1)) AS Ones FROM BankMaster) BANK
WHERE (3 * Threes + 7 * Sevens + Ones) % 10 = 0
GO

-- Codes: whatever a lookup offers is stored as one of its codes.

CREATE TABLE #Coded (TableName varchar(128), ColumnName varchar(128), CodeTable varchar(128))
INSERT INTO #Coded (TableName, ColumnName, CodeTable)
SELECT TableName, ColumnName, CodeTable FROM CodeUse WHERE ColumnName NOT LIKE '% %' AND CodeTable IN (SELECT TableName FROM CodeList)
UNION ALL SELECT TableName, ColumnName, 'CFG_UserProfile'
FROM (VALUES
    ('ContactMaster', 'UserOwner'), ('CustomerBillingProfile', 'UserSales'), ('DivisionMaster', 'User_Service'), ('DivisionMaster', 'User_Sales'),
    ('EmployeeCredentials', 'UserToAlert'), ('EmployeeInterviewSummary', 'Interview_User'), ('EmployeeMaster', 'UserOwner'),
    ('EmployeePastEmployer', 'Reference_User'), ('History', 'Actual_User'), ('OrderAssignment', 'OwnerUser'),
    ('OrderAssignment', 'CommissionUser'), ('OrderMaster', 'User_Owner'), ('OrderMaster', 'User_Taken'), ('OrderMaster', 'CommissionUser'),
    ('Planner', 'UserOwner'), ('WorkSite', 'Inspection_User'), ('ZentraMATCHSearches', 'UserKey')) OWNED (TableName, ColumnName)
DECLARE @Table varchar(128), @Column varchar(128), @Codes varchar(128), @Statement varchar(max)
WHILE EXISTS (SELECT * FROM #Coded)
BEGIN
    SELECT TOP 1 @Table = TableName, @Column = ColumnName, @Codes = CodeTable FROM #Coded
    DELETE FROM #Coded WHERE TableName = @Table AND ColumnName = @Column
    SET @Statement = 'INSERT INTO #Fault SELECT ''codes'', ''' + @Table + '.' + @Column + ' isn''''t in ' + @Codes + ''', ' + @Column + ' FROM ' + @Table
                   + ' WHERE ISNULL(CONVERT(varchar(50), ' + @Column + '), '''') <> '''' AND RTRIM(' + @Column + ') NOT IN (SELECT RTRIM(Code) FROM CodeList WHERE TableName = ''' + @Codes + ''')'
    EXECUTE (@Statement)
END
GO

-- Places: whatever is kept with the key of one says the same.

SELECT OBJ.name AS TableName, LEFT(COL.name, LEN(COL.name) - 14) AS Whose, PART.name AS Part
INTO #Placed
FROM sysobjects OBJ, syscolumns COL, syscolumns OWN, syscolumns PART, sysobjects PLACE
WHERE OBJ.xtype = 'U' AND COL.id = OBJ.id AND COL.name LIKE '%GeoLocationKey' AND PLACE.name = 'CodeGeoLocation' AND OBJ.id <> PLACE.id AND PART.id = PLACE.id
  AND PART.name IN ('City', 'StateCode', 'County', 'Country') AND OWN.id = OBJ.id AND OWN.name = LEFT(COL.name, LEN(COL.name) - 14) + PART.name
DECLARE @Table varchar(128), @Whose varchar(128), @Part varchar(128), @Statement varchar(max)
WHILE EXISTS (SELECT * FROM #Placed)
BEGIN
    SELECT TOP 1 @Table = TableName, @Whose = Whose, @Part = Part FROM #Placed
    DELETE FROM #Placed WHERE TableName = @Table AND Whose = @Whose AND Part = @Part
    SET @Statement = 'INSERT INTO #Fault SELECT ''places'', ''' + @Table + '.' + @Whose + @Part + ' is another place''''s'', OWN.' + @Whose + @Part + ' FROM ' + @Table
                   + ' OWN, CodeGeoLocation PLACE WHERE PLACE.GeoLocationKey = OWN.' + @Whose + 'GeoLocationKey AND ISNULL(OWN.' + @Whose + @Part + ', '''') <> ISNULL(PLACE.' + @Part + ', '''')'
    EXECUTE (@Statement)
END
GO

-- Settings and rights.

INSERT INTO #Fault SELECT 'settings', 'A yes/no key holds something else', ConfigKey
FROM QORSysConfig WHERE DataType = 'Y' AND ISNULL(ValueString, '') NOT IN ('Yes', 'No')
INSERT INTO #Fault SELECT 'settings', 'A key names an unknown pay code', ConfigKey
FROM QORSysConfig WHERE ConfigKey LIKE 'TimeCardManager\PayCode\%' AND ValueString NOT IN (SELECT Code FROM CodePayBill)
INSERT INTO #Fault SELECT 'settings', 'A key names an unknown event', ConfigKey
FROM QORSysConfig WHERE ConfigKey LIKE 'Healthcare\Events\%' AND ValueString NOT IN (SELECT Code FROM IO_HistoryEvent)
INSERT INTO #Fault SELECT 'settings', 'A screen can''t be allowed', ScreenID FROM CFG_ScreenSequence WHERE ScreenID NOT IN (SELECT Object_ID FROM SecurityObject)
INSERT INTO #Fault SELECT 'settings', 'A user is in no group', User_ID FROM CFG_UserProfile WHERE Active = 1 AND User_ID NOT IN (SELECT User_ID FROM SecurityGroupMember)
INSERT INTO #Fault SELECT 'settings', 'A user may see payroll, but not open it', User_ID
FROM CFG_UserProfile PROFILE WHERE Active = 1 AND IsPayrollView = 1 AND NOT EXISTS
     (SELECT * FROM SecurityGroupMember MEMBER, SecurityGroupObject RIGHTS
      WHERE MEMBER.User_ID = PROFILE.User_ID AND RIGHTS.GroupName = MEMBER.GroupName AND RIGHTS.Object_ID = 'EM18' AND AccessLevel < 3)
GO

-- Keys: the next new record gets a free one.

DECLARE @Table varchar(128), @Column varchar(128), @Statement varchar(max)
SELECT SequenceName AS TableName, COL.name AS ColumnName INTO #Keyed
FROM KeySequence, sysobjects OBJ, syscolumns COL
WHERE OBJ.name = SequenceName AND OBJ.xtype = 'U' AND COL.id = OBJ.id AND COL.colid = 1
WHILE EXISTS (SELECT * FROM #Keyed)
BEGIN
    SELECT TOP 1 @Table = TableName, @Column = ColumnName FROM #Keyed
    DELETE FROM #Keyed WHERE TableName = @Table
    SET @Statement = 'INSERT INTO #Fault SELECT ''keys'', ''The next key of ' + @Table + ' is taken'', MAX(' + @Column + ') FROM ' + @Table
                   + ' WHERE ' + @Column + ' NOT LIKE ''%[^0-9]%'' HAVING CONVERT(int, MAX(' + @Column + ')) > (SELECT CASE WHEN LastKey > LastNumber THEN LastKey ELSE LastNumber END FROM KeySequence WHERE SequenceName = ''' + @Table + ''')'
    EXECUTE (@Statement)
END
GO

-- Time: what is on record has happened, and nothing comes before what it rests on.

INSERT INTO #Fault SELECT 'time', 'A history entry lies in the future', History_ID FROM History WHERE Actual_DateTime > GETDATE()
INSERT INTO #Fault SELECT 'time', 'A history entry is older than its employee''s application', History_ID
FROM History H, EmployeeMaster EM WHERE EM.Employee_ID = H.Employee_ID AND H.Actual_DateTime < EM.SourceDate
INSERT INTO #Fault SELECT 'time', 'A history entry is older than its order', History_ID
FROM History H, OrderMaster OM WHERE OM.Order_ID = H.Order_ID AND H.Actual_DateTime < OM.Taken_DateTime
INSERT INTO #Fault SELECT 'time', 'A history entry is older than its customer', History_ID
FROM History H, CustomerMaster CM WHERE CM.Customer_ID = H.Customer_ID AND H.Actual_DateTime < CM.SourceDate
INSERT INTO #Fault SELECT 'time', 'An order was taken in the future or after its start', Order_ID
FROM OrderMaster WHERE Taken_DateTime > GETDATE() OR Taken_DateTime > Start_DateTime
INSERT INTO #Fault SELECT 'time', 'An order is older than its customer', Order_ID
FROM OrderMaster OM, CustomerMaster CM WHERE CM.Customer_ID = OM.Customer_ID AND OM.Taken_DateTime < CM.SourceDate
INSERT INTO #Fault SELECT 'time', 'Somebody worked before he was hired', Assignment_ID
FROM OrderAssignment OA LEFT JOIN EmployeePRMaster PRM ON PRM.Employee_ID = OA.Employee_ID
WHERE OA.IsBookedSoft = 0 AND (PRM.HireDate IS NULL OR PRM.HireDate > OA.Start_DateTime)
INSERT INTO #Fault SELECT 'time', 'Somebody was hired before he was sixteen', Employee_ID FROM EmployeePRMaster WHERE HireDate < DATEADD(year, 16, BirthDate)
INSERT INTO #Fault SELECT 'time', 'An end is on record that hasn''t come', Assignment_ID FROM OrderAssignment WHERE End_Actual_Date > GETDATE()
INSERT INTO #Fault SELECT 'time', 'A record was created in the future', Employee_ID FROM EmployeeMaster WHERE CreateDatetime > GETDATE()
INSERT INTO #Fault SELECT 'time', 'A check or invoice is dated in the future', CONVERT(varchar(10), CheckDate, 101) FROM PRHist WHERE CheckDate > GETDATE()
GO

-- Customers.

INSERT INTO #Fault SELECT 'customers', 'A customer has no division or no billing profile', Customer_ID FROM CustomerMaster CM
WHERE NOT EXISTS (SELECT * FROM DivisionMaster DM WHERE DM.Customer_ID = CM.Customer_ID) AND NOT EXISTS (SELECT * FROM OrderMaster OM WHERE OM.Customer_ID = CM.Customer_ID) -- who was sold keeps his past
  OR NOT EXISTS (SELECT * FROM CustomerBillingProfile BP WHERE BP.CustomerKey = CM.Customer_ID)
INSERT INTO #Fault SELECT 'customers', 'A division has another customer''s billing profile', Division_ID
FROM DivisionMaster DM, CustomerBillingProfile BP WHERE BP.BillingProfileKey = DM.BillingProfileKey AND BP.CustomerKey <> DM.Customer_ID
INSERT INTO #Fault SELECT 'customers', 'A division hasn''t exactly one primary contact', Division_ID
FROM DivisionMaster DM WHERE (SELECT COUNT(*) FROM ContactMaster CT WHERE CT.Division_ID = DM.Division_ID AND CT.IsPrimaryContact = 1) <> 1
GO

-- What has gone to another customer or division leaves its past where it was.
SELECT Context, RecordKey INTO #Moved FROM HISTORY_SYSTEM WHERE Context = 'DV' AND Changes LIKE '%Customer: %' OR Context IN ('CT', 'OM') AND Changes LIKE '%Division: %'
GO

-- Orders and assignments.

INSERT INTO #Fault SELECT 'orders', 'An order''s customer, division, profile and contacts don''t belong together', Order_ID
FROM OrderMaster OM, DivisionMaster DM, CustomerBillingProfile BP, ContactMaster CT, DivisionMaster OFFICE
WHERE DM.Division_ID = OM.Division_ID AND BP.BillingProfileKey = OM.BillingProfileKey AND CT.Contact_ID = OM.TakenContactKey AND OFFICE.Division_ID = CT.Division_ID
  AND (DM.Customer_ID <> OM.Customer_ID OR BP.CustomerKey <> OM.Customer_ID OR OFFICE.Customer_ID <> OM.Customer_ID) -- somebody from another division may call
  AND (OM.End_Actual_Date IS NULL OR NOT EXISTS (SELECT * FROM #Moved WHERE Context = 'DV' AND RecordKey = OM.Division_ID OR Context = 'CT' AND RecordKey = CT.Contact_ID))
INSERT INTO #Fault SELECT 'orders', 'An assignment has another customer or division than its order', Assignment_ID
FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND (OA.Customer_ID <> OM.Customer_ID OR OA.Division_ID <> OM.Division_ID)
  AND (OA.End_Actual_Date IS NULL OR NOT EXISTS (SELECT * FROM #Moved WHERE Context = 'OM' AND RecordKey = OA.Order_ID OR Context = 'DV' AND RecordKey = OA.Division_ID))
INSERT INTO #Fault SELECT 'orders', 'An assignment begins before its order', Assignment_ID
FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND OA.Start_DateTime < OM.Start_DateTime
INSERT INTO #Fault SELECT 'orders', 'A closed order has open assignments', Assignment_ID
FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND OM.Status = '4' AND OA.End_Actual_Date IS NULL
INSERT INTO #Fault SELECT 'orders', 'An end has no reason, or a reason no end', Assignment_ID
FROM OrderAssignment WHERE CASE WHEN End_Actual_Date IS NULL THEN 0 ELSE 1 END <> CASE ISNULL(End_Actual_Reason, '') WHEN '' THEN 0 ELSE 1 END
INSERT INTO #Fault SELECT 'orders', 'An open assignment or order should have ended last month', Assignment_ID
FROM OrderAssignment WHERE End_Actual_Date IS NULL AND End_Estimate_Date < GETDATE() - 31
INSERT INTO #Fault SELECT 'orders', 'The status of a temporary order doesn''t follow from its places', Order_ID
FROM OrderMaster WHERE OrderType = 'T' AND Status IN ('1', '2') AND Status <> dbo.open_state(Order_ID)
-- Somebody may have two jobs at a time only where both have days; those are compared below.
INSERT INTO #Fault SELECT 'orders', 'Somebody is on two orders at once', A.Assignment_ID
FROM OrderAssignment A, OrderAssignment B
WHERE B.Employee_ID = A.Employee_ID AND B.Assignment_ID > A.Assignment_ID AND A.IsBookedSoft = 0 AND B.IsBookedSoft = 0
  AND A.Start_DateTime < DATEADD(day, 1, ISNULL(B.End_Actual_Date, B.End_Estimate_Date))
  AND B.Start_DateTime < DATEADD(day, 1, ISNULL(A.End_Actual_Date, A.End_Estimate_Date))
  AND NOT (EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = A.Order_ID) AND EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = B.Order_ID))
INSERT INTO #Fault SELECT 'orders', 'The customer pays less than the employee gets', Assignment_ID FROM OrderAssignment WHERE RateRGBill <= RateRGPay
INSERT INTO #Fault SELECT 'orders', 'Commission shares don''t make 100', Order_ID
FROM OrderCareer WHERE ISNULL(Recruit1Pct, 0) + ISNULL(Recruit2Pct, 0) + ISNULL(Sales1Pct, 0) + ISNULL(Sales2Pct, 0) NOT IN (0, 100)
GO

-- Hours.

INSERT INTO #Fault SELECT 'hours', 'Free hours aren''t the declared ones less the shifts', Employee_ID
FROM EMPLOYEE_MICRO_AVAILABILITY WHERE CurrentBitmask <> dbo.free_quarters(Employee_ID, Start_Date, Bitmask)
    OR Available_Minutes <> 15 * LEN(REPLACE(CurrentBitmask, '-', '')) OR CHARINDEX('A', Bitmask) = 0
GO
INSERT INTO #Fault SELECT 'hours', 'Somebody works on a day that his order or assignment doesn''t have', Assignment_ID
FROM ORDER_ASSIGNMENT_SCHEDULE A WHERE NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = A.Order_ID AND S.Start_DateTime = A.Start_DateTime)
    OR NOT EXISTS (SELECT * FROM OrderAssignment OA WHERE OA.Assignment_ID = A.Assignment_ID AND OA.Order_ID = A.Order_ID
                   AND (OA.End_Actual_Date IS NULL OR A.Start_DateTime < DATEADD(day, 1, OA.End_Actual_Date)))
INSERT INTO #Fault SELECT 'hours', 'A day has no places, no length or another date than its start', Order_ID
FROM ORDER_SCHEDULE WHERE Quantity_Needed < 1 OR Duration_Minutes < 1 OR DATEDIFF(day, Start_Date, Start_DateTime) <> 0
INSERT INTO #Fault SELECT 'hours', 'Somebody has two shifts at once', ONE.Assignment_ID
FROM ORDER_ASSIGNMENT_SCHEDULE A, OrderAssignment ONE, ORDER_SCHEDULE ONEDAY, OrderAssignment OTHER, ORDER_ASSIGNMENT_SCHEDULE B
WHERE ONE.Assignment_ID = A.Assignment_ID AND ONEDAY.Order_ID = A.Order_ID AND ONEDAY.Start_DateTime = A.Start_DateTime
  AND OTHER.Employee_ID = ONE.Employee_ID AND OTHER.Assignment_ID <> ONE.Assignment_ID AND B.Assignment_ID = OTHER.Assignment_ID
  AND B.Start_DateTime >= A.Start_DateTime AND B.Start_DateTime < DATEADD(minute, ONEDAY.Duration_Minutes, A.Start_DateTime)
GO

-- Time slips.

INSERT INTO #Fault SELECT 'timeslips', 'A slip is somebody else''s than its assignment', CONVERT(varchar(10), TimecardKey)
FROM AIM_Timecard SLIP, OrderAssignment OA WHERE OA.Assignment_ID = SLIP.AssignmentKey AND OA.Employee_ID <> SLIP.EmployeeKey
INSERT INTO #Fault SELECT 'timeslips', 'A slip''s week lies outside its assignment', CONVERT(varchar(10), TimecardKey)
FROM AIM_Timecard SLIP, OrderAssignment OA
WHERE OA.Assignment_ID = SLIP.AssignmentKey AND (OA.Start_DateTime >= DATEADD(day, 1, SLIP.WeekEnding)
      OR ISNULL(OA.End_Actual_Date, SLIP.WeekEnding) <= DATEADD(day, -7, SLIP.WeekEnding))
INSERT INTO #Fault SELECT 'timeslips', 'A week doesn''t end on the day that the settings name', CONVERT(varchar(10), TimecardKey)
FROM AIM_Timecard SLIP
WHERE DATEPART(weekday, WeekEnding) <> (SELECT CONVERT(int, CONVERT(varchar(5), ValueString)) FROM QORSysConfig WHERE ConfigKey = 'TimecardManager\DayWeekending')
GO
-- Corrections come in a later batch.
INSERT INTO #Fault SELECT 'timeslips', 'A week is entered twice', AssignmentKey FROM AIM_Timecard GROUP BY BatchKey, AssignmentKey, WeekEnding HAVING COUNT(*) > 1
-- Weeks whose batches are all posted are complete. Orders with single days count only where there are shifts.
INSERT INTO #Fault SELECT 'timeslips', 'Somebody worked a posted week without a slip', OA.Assignment_ID
FROM OrderAssignment OA, (SELECT SLIP.WeekEnding FROM AIM_Timecard SLIP, AIM_Batch HEAD WHERE HEAD.BatchKey = SLIP.BatchKey GROUP BY SLIP.WeekEnding HAVING MIN(CASE WHEN HEAD.PayrollStatus IN ('9', 'N/A') THEN 1 ELSE 0 END) = 1) WORKED
WHERE OA.IsBookedSoft = 0 AND OA.Start_DateTime < DATEADD(day, -6, WORKED.WeekEnding) AND ISNULL(OA.End_Actual_Date, WORKED.WeekEnding) >= WORKED.WeekEnding
  AND NOT EXISTS (SELECT * FROM AIM_Timecard SLIP WHERE SLIP.AssignmentKey = OA.Assignment_ID AND SLIP.WeekEnding = WORKED.WeekEnding)
  AND (NOT EXISTS (SELECT * FROM ORDER_SCHEDULE DAYS WHERE DAYS.Order_ID = OA.Order_ID)
       OR EXISTS (SELECT * FROM ORDER_ASSIGNMENT_SCHEDULE SHIFT WHERE SHIFT.Assignment_ID = OA.Assignment_ID
                  AND SHIFT.Start_DateTime > DATEADD(day, -6, WORKED.WeekEnding) AND SHIFT.Start_DateTime < DATEADD(day, 1, WORKED.WeekEnding)))
INSERT INTO #Fault SELECT 'timeslips', 'Somebody worked more than 80 hours in a week', SLIP.EmployeeKey
FROM AIM_Timecard SLIP, AIM_TimecardLine LINE
WHERE LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayBillCode IN ('REG', 'OT', 'DT') GROUP BY SLIP.EmployeeKey, SLIP.WeekEnding HAVING SUM(LINE.PayUnits) > 80
INSERT INTO #Fault SELECT 'timeslips', 'A batch counts its slips wrongly', CONVERT(varchar(10), BatchKey)
FROM AIM_Batch WHERE ISNULL(TransactionCount, 0) <> (SELECT COUNT(*) FROM AIM_Timecard SLIP WHERE SLIP.BatchKey = AIM_Batch.BatchKey)
GO

-- Money.

INSERT INTO #Fault SELECT 'money', 'An amount isn''t units x rate in whole cents', CONVERT(varchar(10), LineKey)
FROM AIM_TimecardLine
WHERE PayAmount <> ROUND(PayUnits * PayRate, 2) OR BillAmount <> ROUND(BillUnits * BillRate, 2) OR PayRate <> ROUND(PayRate, 2) OR BillRate <> ROUND(BillRate, 2)
INSERT INTO #Fault SELECT 'money', 'A rate isn''t in whole cents', Assignment_ID
FROM OrderAssignment WHERE RateRGPay <> ROUND(RateRGPay, 2) OR RateOTPay <> ROUND(RateOTPay, 2) OR RateDTPay <> ROUND(RateDTPay, 2)
    OR RateRGBill <> ROUND(RateRGBill, 2) OR RateOTBill <> ROUND(RateOTBill, 2) OR RateDTBill <> ROUND(RateDTBill, 2)
GO
-- What corrections take back may wait for the person's next check.
INSERT INTO #Fault SELECT 'money', 'A posted pay line is on no check, or on two valid ones', CONVERT(varchar(10), LINE.LineKey)
FROM AIM_Batch HEAD, AIM_Timecard SLIP, AIM_TimecardLine LINE
WHERE SLIP.BatchKey = HEAD.BatchKey AND LINE.TimecardKey = SLIP.TimecardKey AND HEAD.PayrollStatus = '9' AND LINE.PayAmount <> 0
  AND LINE.LineKey NOT IN (SELECT LineKey FROM PRWaitingLine)
  AND (NOT EXISTS (SELECT * FROM PRHistEarn EARN WHERE EARN.TimecardLineKey = LINE.LineKey AND EARN.Amount = LINE.PayAmount)
       OR (SELECT COUNT(*) FROM PRHistEarn EARN, PRHist CHK WHERE EARN.TimecardLineKey = LINE.LineKey AND CHK.PRHistoryKey = EARN.PRHistoryKey
       AND CHK.VoidDateTime IS NULL) > 1)
GO
INSERT INTO #Fault SELECT 'money', 'Somebody''s waiting pay would make a check', MIN(CONVERT(varchar(10), WAITING.LineKey))
FROM PRWaitingLine WAITING, AIM_TimecardLine LINE, AIM_Timecard SLIP
WHERE LINE.LineKey = WAITING.LineKey AND SLIP.TimecardKey = LINE.TimecardKey GROUP BY SLIP.EmployeeKey HAVING SUM(LINE.PayAmount) > 0
GO
INSERT INTO #Fault SELECT 'money', 'A posted bill line isn''t on one invoice', CONVERT(varchar(10), LINE.LineKey)
FROM AIM_Batch HEAD, AIM_Timecard SLIP, AIM_TimecardLine LINE
WHERE SLIP.BatchKey = HEAD.BatchKey AND LINE.TimecardKey = SLIP.TimecardKey AND HEAD.BillingStatus = '9' AND LINE.BillAmount <>
      ISNULL((SELECT SUM(BILLED.Amount) FROM EINVLineCastDYN BILLED WHERE BILLED.TimecardLineKey = LINE.LineKey AND BILLED.Amount * LINE.BillAmount > 0), 0)
GO
-- Hours x rates are what each person was paid and each customer billed. A reissued check repeats the lines of the first.
INSERT INTO #Fault SELECT 'money', 'A person''s slips don''t add up to the checks', ISNULL(WORKED.EmployeeKey, PAID.EmployeeKey)
FROM (SELECT SLIP.EmployeeKey, SUM(ROUND(LINE.PayUnits * LINE.PayRate, 2)) AS Amount FROM AIM_Batch HEAD, AIM_Timecard SLIP, AIM_TimecardLine LINE
      WHERE SLIP.BatchKey = HEAD.BatchKey AND LINE.TimecardKey = SLIP.TimecardKey AND HEAD.PayrollStatus = '9'
        AND LINE.LineKey NOT IN (SELECT LineKey FROM PRWaitingLine) GROUP BY SLIP.EmployeeKey) WORKED
FULL JOIN (SELECT EmployeeKey, SUM(Amount) AS Amount
      FROM (SELECT DISTINCT CHK.EmployeeKey, EARN.TimecardLineKey, EARN.Amount FROM PRHist CHK, PRHistEarn EARN -- what a void check took back comes again
            WHERE EARN.PRHistoryKey = CHK.PRHistoryKey AND CHK.OriginalPRHistoryKey = CHK.PRHistoryKey AND EARN.TimecardLineKey NOT IN (SELECT LineKey FROM PRWaitingLine)) LINE
      GROUP BY EmployeeKey) PAID
  ON PAID.EmployeeKey = WORKED.EmployeeKey
WHERE ISNULL(WORKED.Amount, 0) <> ISNULL(PAID.Amount, 0)
INSERT INTO #Fault SELECT 'money', 'A customer''s slips don''t add up to the invoices', ISNULL(WORKED.Customer_ID, BILLED.CustomerKey)
FROM (SELECT COALESCE(FORMER.CustomerKey, OA.Customer_ID, OM.Customer_ID) AS Customer_ID, SUM(ROUND(LINE.BillUnits * LINE.BillRate, 2)) AS Amount
      FROM AIM_Batch HEAD INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
      LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey LEFT JOIN OrderMaster OM ON OM.Order_ID = SLIP.OrderKey -- a placement has no assignment
      LEFT JOIN CustomerBillingProfile FORMER ON FORMER.BillingProfileKey = SLIP.BillingProfileKey
      WHERE HEAD.BillingStatus = '9' GROUP BY COALESCE(FORMER.CustomerKey, OA.Customer_ID, OM.Customer_ID)) WORKED
FULL JOIN (SELECT BILLED.CustomerKey, SUM(BILLED.Amount) AS Amount FROM EINVLineCastDYN BILLED, AIM_TimecardLine LINE
      WHERE LINE.LineKey = BILLED.TimecardLineKey AND BILLED.Amount * LINE.BillAmount > 0 GROUP BY BILLED.CustomerKey) BILLED
  ON BILLED.CustomerKey = WORKED.Customer_ID
WHERE ISNULL(WORKED.Amount, 0) <> ISNULL(BILLED.Amount, 0)
GO
INSERT INTO #Fault SELECT 'money', 'An amount has less than a cent', Place
FROM (SELECT 'line of a slip ' + CONVERT(varchar(10), LineKey) AS Place, PayAmount AS Amount FROM AIM_TimecardLine
      UNION ALL SELECT 'billed line ' + CONVERT(varchar(10), LineKey), BillAmount FROM AIM_TimecardLine
      UNION ALL SELECT 'vendor''s line ' + CONVERT(varchar(10), LineKey), VendorAmount FROM AIM_TimecardLine
      UNION ALL SELECT 'earnings of check ' + CONVERT(varchar(10), PRHistoryKey), Amount FROM PRHistEarn
      UNION ALL SELECT DeductionKey + ' of check ' + CONVERT(varchar(10), PRHistoryKey), Amount FROM PRHistDed
      UNION ALL SELECT 'share of check ' + CONVERT(varchar(10), PRHistoryKey), Amount FROM PRHistNet
      UNION ALL SELECT 'invoice ' + DocumentKey, Amount FROM AR_DOCUMENT
      UNION ALL SELECT 'line of invoice ' + DYNInvcNmbr, Amount FROM EINVLineCastDYN) STORED
WHERE Amount <> ROUND(Amount, 2)
GO
INSERT INTO #Fault SELECT 'money', 'A check isn''t what its lines say', CONVERT(varchar(10), PRHistoryKey)
FROM PRHist CHK
WHERE Gross <> (SELECT SUM(Amount) FROM PRHistEarn EARN WHERE EARN.PRHistoryKey = CHK.PRHistoryKey)
   OR Gross - CheckAmount <> (SELECT ISNULL(SUM(Amount), 0) FROM PRHistDed DED WHERE DED.PRHistoryKey = CHK.PRHistoryKey AND Responsible = 'E')
   OR Gross - CheckAmount <> TaxFederal + TaxState + TaxLocal + TaxWC + Deductions OR CheckAmount < 0
   OR CheckAmount <> (SELECT SUM(Amount) FROM PRHistNet NET WHERE NET.PRHistoryKey = CHK.PRHistoryKey)
GO
INSERT INTO #Fault SELECT 'money', 'An invoice is below zero, or a credit memo above', DocumentKey
FROM AR_DOCUMENT WHERE DocumentKey LIKE 'IVC%' AND Amount < 0 OR DocumentKey LIKE 'CRM%' AND Amount > 0
INSERT INTO #Fault SELECT 'money', 'A document isn''t the sum of its lines, or they don''t print together', DocumentKey
FROM AR_DOCUMENT DOC
WHERE Amount <> (SELECT SUM(Amount) FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = DOC.DocumentKey) OR ABS(PaidAmount) > ABS(Amount)
   OR (SELECT COUNT(DISTINCT IsPrintNeeded) FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = DOC.DocumentKey) <> 1
GO
INSERT INTO #Fault SELECT 'money', 'A bill waits that was taken back whole', DocumentKey
FROM AR_DOCUMENT DOC
WHERE EXISTS (SELECT * FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = DOC.DocumentKey AND LINE.IsPrintNeeded > 0)
  AND Amount = -(SELECT SUM(BACK.Amount) FROM EINVLineCastDYN BACK WHERE BACK.DYNInvcNmbr <> DOC.DocumentKey
                 AND BACK.TimecardLineKey IN (SELECT TimecardLineKey FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = DOC.DocumentKey))
GO
INSERT INTO #Fault SELECT 'money', 'The ages don''t add up to the balance', CustomerKey
FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER WHERE Balance <> AgingBin1 + AgingBin2 + AgingBin3 + AgingBin4 + AgingBin5 + AgingBin6 + AgingBin7
GO
INSERT INTO #Fault SELECT 'money', 'A purchase order doesn''t know its use', PurchaseOrder
FROM CUSTOMER_PO_TRACKING PO WHERE RemainingAmount <> LimitAmount - UsedAmount OR UsedAmount <>
     (SELECT ISNULL(SUM(Amount), 0) FROM EINVLineCastDYN LINE WHERE LINE.CustomerKey = PO.CustomerKey AND LINE.PurchaseOrder = PO.PurchaseOrder)
GO
INSERT INTO #Fault SELECT 'money', 'An order carries a purchase order that its customer doesn''t have', OM.Order_ID
FROM OrderMaster OM WHERE ISNULL(OM.PurchaseOrder, '') <> ''
  AND EXISTS (SELECT * FROM CUSTOMER_PO_TRACKING PO WHERE PO.CustomerKey = OM.Customer_ID)
  AND NOT EXISTS (SELECT * FROM CUSTOMER_PO_TRACKING PO WHERE PO.CustomerKey = OM.Customer_ID AND PO.PurchaseOrder = OM.PurchaseOrder)
GO

-- Searches, matches and papers.

INSERT INTO #Fault SELECT 'matching', 'A criterion of a match names no column', CONVERT(varchar(10), Column_ID)
FROM ZMCriteriaQuick WHERE Column_ID NOT IN (SELECT ColumnKey FROM ZMColumn)
INSERT INTO #Fault SELECT 'matching', 'A criterion of a match names no column', CONVERT(varchar(10), Column_ID)
FROM ZMCriteriaAdvance WHERE Column_ID NOT IN (SELECT ColumnKey FROM ZMColumn)
INSERT INTO #Fault SELECT 'matching', 'A criterion of an order search names no column', CONVERT(varchar(10), Column_ID)
FROM OrderSearchCriteria WHERE Column_ID NOT IN (SELECT ColumnKey FROM OSColumn)
INSERT INTO #Fault SELECT 'matching', 'A column of codes names no code table', CONVERT(varchar(10), ColumnKey)
FROM ZMColumn WHERE SearchDataType IN ('IOCode', 'ServiceArea') AND SearchIOTable IS NULL
GO
INSERT INTO #Fault SELECT 'matching', 'A column can''t be shown', CONVERT(varchar(10), ColumnKey)
FROM ZMColumn WHERE ColumnKey > 999 OR (Viewable > 0 AND ResultExpression IS NULL)
GO
INSERT INTO #Fault SELECT 'papers', 'An invoice format has no paper', Code FROM CodeRMInvoiceFormat WHERE ISNULL(CrystalRPT, '') = ''
INSERT INTO #Fault SELECT 'papers', 'A report''s checksum is wrong', CONVERT(varchar(10), Report_ID)
FROM CFG_Reports WHERE ISNULL(File_Checksum, -1) <> ISNULL(DATALENGTH(File_Data), 0)
GO
INSERT INTO #Fault SELECT 'papers', 'An invoice can''t be printed', DYNInvcNmbr
FROM EINVLineCastDYN LINE WHERE DYNDocType = 1 AND NOT EXISTS (SELECT * FROM V_EnhancedInvoiceDYN SEEN WHERE SEEN.DYNInvcNmbr = LINE.DYNInvcNmbr)
GO

-- History.

INSERT INTO #Fault SELECT 'history', 'An entry names its employee wrongly', History_ID
FROM History H, EmployeeMaster EM WHERE EM.Employee_ID = H.Employee_ID AND H.Employee_Name <> RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name)
INSERT INTO #Fault SELECT 'history', 'An entry''s assignment is another employee''s or order''s', History_ID
FROM History H, OrderAssignment OA WHERE OA.Assignment_ID = H.Assignment_ID AND (OA.Employee_ID <> H.Employee_ID OR OA.Order_ID <> H.Order_ID)
INSERT INTO #Fault SELECT 'history', 'An entry''s division or contact is another customer''s', History_ID
FROM History H, DivisionMaster DM, ContactMaster CT
WHERE DM.Division_ID = H.Division_ID AND CT.Contact_ID = H.Contact_ID AND (DM.Customer_ID <> H.Customer_ID OR CT.Division_ID <> H.Division_ID)
  AND NOT EXISTS (SELECT * FROM #Moved WHERE Context = 'DV' AND RecordKey = H.Division_ID OR Context = 'CT' AND RecordKey = H.Contact_ID)
INSERT INTO #Fault SELECT 'history', 'A text still has a placeholder', History_ID FROM History WHERE Comment LIKE '%{_}%' OR Comment LIKE '%$$$%'
GO
INSERT INTO #Fault SELECT 'history', 'An entry is about nothing, or about a record whose customer, order or employee it leaves out', History_ID
FROM History WHERE COALESCE(Employee_ID, Customer_ID, Division_ID, Contact_ID, Order_ID, Assignment_ID) IS NULL
    OR (Assignment_ID IS NOT NULL AND (Order_ID IS NULL OR Employee_ID IS NULL)) OR (COALESCE(Order_ID, Contact_ID) IS NOT NULL AND Division_ID IS NULL)
    OR (Division_ID IS NOT NULL AND Customer_ID IS NULL) OR Event IS NULL
INSERT INTO #Fault SELECT 'history', 'An entry has a file without a name, or a name without a file', History_ID
FROM History WHERE CASE WHEN AttachType IS NULL THEN 0 ELSE 1 END <> CASE WHEN AttachBinary IS NULL THEN 0 ELSE 1 END
INSERT INTO #Fault SELECT 'agenda', 'A task has an alarm', PlannerKey FROM Planner WHERE DatetimeActual IS NULL AND DatetimeAlarm IS NOT NULL
INSERT INTO #Fault SELECT 'orders', 'A career order is filled but still open', OC.Order_ID
FROM OrderCareer OC, OrderMaster OM WHERE OM.Order_ID = OC.Order_ID AND OC.Employee_ID IS NOT NULL AND OM.Status = '1'
GO
INSERT INTO #Fault SELECT 'agenda', 'A planned contact has no open item, or one of another day', CT.Contact_ID
FROM ContactMaster CT LEFT JOIN Planner ITEM ON ITEM.ContactKey = CT.Contact_ID AND ITEM.EventCode = 'PF' AND ITEM.IsCompleted = 0
WHERE (CT.Auto_Planning_Next_Date IS NOT NULL AND ITEM.PlannerKey IS NULL) OR (ITEM.IsTimeless = 1 AND ITEM.DatetimeSuggested <> ISNULL(CT.Auto_Planning_Next_Date, 0))
GO

-- Resumes and time cards.

INSERT INTO #Fault SELECT 'resumes', 'A resume lacks one of its texts, or its words aren''t ready for the search', Employee_ID
FROM Resume WHERE ISNULL(Resume_Text, '') = '' OR ISNULL(Resume_RTF, '') NOT LIKE '{\rtf%' OR Resume_Text LIKE '%+%'
INSERT INTO #Fault SELECT 'resumes', 'A keyword names no skill, or two', Keyword
FROM (SELECT Keyword FROM IO_CodeKeyword WHERE SkillCode NOT IN (SELECT Code FROM IO_Skill)
      UNION ALL SELECT Keyword FROM IO_CodeKeyword GROUP BY Keyword HAVING COUNT(*) > 1) WORDS
INSERT INTO #Fault SELECT 'resumes', 'An archived resume has no file', History_ID FROM History WHERE IsAttachResume = 1 AND AttachBinary IS NULL
INSERT INTO #Fault SELECT 'timeslips', 'An imported field has no line', CONVERT(varchar(10), Import_ID)
FROM IMPORT_IIF_FIELDS WHERE Import_ID NOT IN (SELECT Import_ID FROM IMPORT_IIF)
GO
INSERT INTO #Fault SELECT 'timeslips', 'A web time card is checked out', CONVERT(varchar(10), CardKey) FROM WEB_TIMECARD WHERE CheckedOutBy IS NOT NULL
GO

-- Today: lists, calendars and figures have something to show, whenever the demo was made. On later days these may fail.

DECLARE @Today datetime
SET @Today = CONVERT(datetime, CONVERT(varchar(10), GETDATE(), 101), 101)
INSERT INTO #Fault SELECT 'today', 'A user has no open task that is due', User_ID
FROM CFG_UserProfile WHERE DefaultRoleTab IN ('Service', 'Sales')
  AND NOT EXISTS (SELECT * FROM Planner WHERE UserOwner = User_ID AND DatetimeActual IS NULL AND IsCompleted = 0 AND DatetimeSuggested < DATEADD(day, 1, @Today))
INSERT INTO #Fault SELECT 'today', 'A user has no appointment in the next four days', User_ID
FROM CFG_UserProfile WHERE DefaultRoleTab IN ('Service', 'Sales')
  AND NOT EXISTS (SELECT * FROM Planner WHERE UserOwner = User_ID AND DatetimeActual BETWEEN GETDATE() AND DATEADD(day, 4, @Today))
INSERT INTO #Fault SELECT 'today', 'Nobody works on this day', CONVERT(varchar(10), DAYS.Start_Date, 101)
FROM (SELECT @Today AS Start_Date
      UNION ALL SELECT DATEADD(day, 1, @Today) UNION ALL SELECT DATEADD(day, 2, @Today) UNION ALL SELECT DATEADD(day, 3, @Today)
      UNION ALL SELECT DATEADD(day, 4, @Today) UNION ALL SELECT DATEADD(day, 5, @Today) UNION ALL SELECT DATEADD(day, 6, @Today)) DAYS
WHERE NOT EXISTS (SELECT * FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Start_DateTime >= DAYS.Start_Date AND Start_DateTime < DATEADD(day, 1, DAYS.Start_Date))
INSERT INTO #Fault SELECT 'today', 'No assignment begins in the next week', ''
WHERE NOT EXISTS (SELECT * FROM OrderAssignment WHERE Start_DateTime BETWEEN GETDATE() AND DATEADD(day, 8, @Today))
INSERT INTO #Fault SELECT 'today', 'No assignment ends in the next week', ''
WHERE NOT EXISTS (SELECT * FROM OrderAssignment WHERE End_Actual_Date IS NULL AND End_Estimate_Date BETWEEN @Today AND DATEADD(day, 8, @Today))
INSERT INTO #Fault SELECT 'today', 'Nobody applied in the last week', '' WHERE NOT EXISTS (SELECT * FROM EmployeeMaster WHERE SourceDate >= DATEADD(day, -7, @Today))
INSERT INTO #Fault SELECT 'today', 'No order was taken in the last week', '' WHERE NOT EXISTS (SELECT * FROM OrderMaster WHERE Taken_DateTime >= DATEADD(day, -7, @Today))
INSERT INTO #Fault SELECT 'today', 'Nothing was noted in the last four days', ''
WHERE NOT EXISTS (SELECT * FROM History WHERE Actual_DateTime >= DATEADD(day, -4, @Today))
INSERT INTO #Fault SELECT 'today', 'No active employee has his birthday this month', ''
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster EM, EmployeePRMaster PRM WHERE PRM.Employee_ID = EM.Employee_ID AND EM.Status = '1'
      AND MONTH(PRM.BirthDate) = MONTH(GETDATE()))
INSERT INTO #Fault SELECT 'today', 'No credential expires in the next month', ''
WHERE NOT EXISTS (SELECT * FROM EmployeeCredentials WHERE ExpirationDate BETWEEN @Today AND DATEADD(month, 1, @Today))
INSERT INTO #Fault SELECT 'today', 'A branch has no open order or nobody on assignment', Branch_ID
FROM CFG_BranchProfile BRANCH
WHERE NOT EXISTS (SELECT * FROM OrderMaster OM WHERE OM.Branch_ID = BRANCH.Branch_ID AND OM.Status = '1')
   OR NOT EXISTS (SELECT * FROM OrderMaster OM, OrderAssignment OA WHERE OM.Branch_ID = BRANCH.Branch_ID AND OA.Order_ID = OM.Order_ID AND OA.End_Actual_Date IS NULL
       AND OA.Start_DateTime <= GETDATE())
INSERT INTO #Fault SELECT 'today', 'No order has this status', Code FROM IO_OrderStatus WHERE Code NOT IN (SELECT Status FROM OrderMaster)
INSERT INTO #Fault SELECT 'today', 'One of the last 52 weeks has no time slips', CONVERT(varchar(5), NUMBERS.Weeks)
FROM (SELECT TENS.N * 10 + ONES.N AS Weeks
      FROM (SELECT 0 AS N UNION SELECT 1 UNION SELECT 2 UNION SELECT 3 UNION SELECT 4 UNION SELECT 5) TENS,
           (SELECT 0 AS N UNION SELECT 1 UNION SELECT 2 UNION SELECT 3 UNION SELECT 4 UNION SELECT 5 UNION SELECT 6 UNION SELECT 7 UNION SELECT 8 UNION SELECT 9) ONES) NUMBERS
WHERE NUMBERS.Weeks BETWEEN 1 AND 52
  AND NOT EXISTS (SELECT * FROM AIM_Timecard WHERE WeekEnding >= DATEADD(day, -7 * NUMBERS.Weeks, @Today) AND WeekEnding < DATEADD(day, 7 - 7 * NUMBERS.Weeks, @Today))
INSERT INTO #Fault SELECT 'today', 'No time-slip batch has this payroll status', Code
FROM CodeAIMTransferStatus WHERE Code NOT IN ('351') AND Code NOT IN (SELECT PayrollStatus FROM AIM_Batch)
GO
SELECT SUM(AgingBin1) AS One, SUM(AgingBin2) AS Two, SUM(AgingBin3) AS Three, SUM(AgingBin4) AS Four, SUM(AgingBin5) AS Five, SUM(AgingBin6) AS Six, SUM(AgingBin7) AS Seven
INTO #Age FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER
INSERT INTO #Fault SELECT 'today', 'No customer owes money of this age', 'AgingBin' + Bin
FROM (SELECT '1' AS Bin, One AS Owed FROM #Age UNION ALL SELECT '2', Two FROM #Age UNION ALL SELECT '3', Three FROM #Age UNION ALL SELECT '4', Four FROM #Age
      UNION ALL SELECT '5', Five FROM #Age UNION ALL SELECT '6', Six FROM #Age UNION ALL SELECT '7', Seven FROM #Age) AGES
WHERE ISNULL(Owed, 0) <= 0
GO

-- Variety: what screens want to show beside the cases.

INSERT INTO #Fault SELECT Subject, What, CONVERT(varchar(10), Times)
FROM (          SELECT 'hours' AS Subject, 'Fewer than 30 people let their hours be managed' AS What, 30 AS Least, COUNT(*) AS Times FROM EmployeeMaster
      WHERE IsManageSchedule = 1
      UNION ALL SELECT 'hours', 'Fewer than five people declare hours and work in them', 5, COUNT(DISTINCT Employee_ID)
                FROM EMPLOYEE_MICRO_AVAILABILITY WHERE CurrentBitmask <> Bitmask
      UNION ALL SELECT 'hours', 'Fewer than ten open orders have a weekly schedule', 10, COUNT(*)
                FROM OrderMaster OM WHERE OM.OrderType = 'T' AND OM.Status IN ('1', '2') AND NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = OM.Order_ID)
      UNION ALL SELECT 'hours', 'Fewer than ten open orders have days', 10, COUNT(*)
                FROM OrderMaster OM WHERE OM.OrderType = 'T' AND OM.Status IN ('1', '2') AND EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = OM.Order_ID)
      UNION ALL SELECT 'orders', 'Fewer than three people are soft booked', 3, COUNT(*) FROM OrderAssignment WHERE IsBookedSoft = 1 AND End_Actual_Date IS NULL
      UNION ALL SELECT 'timeslips', 'No slip is a vendor''s', 1, COUNT(*) FROM AIM_TimecardLine WHERE VendorAmount > 0 AND PayAmount = 0
      UNION ALL SELECT 'timeslips', 'No customer has an overtime threshold of its own', 1, COUNT(*) FROM CustomerBillingProfile WHERE InvoiceHandlingCode = '48'
      UNION ALL SELECT 'money', 'Not all invoice formats and ways of delivery are used', 4, COUNT(DISTINCT RTRIM(InvoiceFormat) + Invoice_Delivery_Method)
      FROM CustomerBillingProfile
      UNION ALL SELECT 'resumes', 'Nobody has a resume but no skills yet', 10, COUNT(*) FROM Resume R
WHERE NOT EXISTS (SELECT * FROM EmployeeSkill S WHERE S.Employee_ID = R.Employee_ID)
      UNION ALL SELECT 'resumes', 'Fewer than 20 older resumes are archived', 20, COUNT(*) FROM History WHERE IsAttachResume = 1
      UNION ALL SELECT 'history', 'Sent resumes don''t show every status', 5, COUNT(DISTINCT Status) FROM ResumeStatus
      UNION ALL SELECT 'history', 'Fewer than 30 contacts are planned', 30, COUNT(*) FROM ContactMaster WHERE Auto_Planning <> 'N'
      UNION ALL SELECT 'history', 'No contact is overdue', 1, COUNT(*) FROM ContactMaster WHERE Auto_Planning_Next_Date < GETDATE()
      UNION ALL SELECT 'history', 'No call counts for the automatic planning', 1, COUNT(*) FROM History
WHERE AutoPlanningStatus = 'YES' AND SalesClassification IS NOT NULL
      UNION ALL SELECT 'history', 'No mail with recipients is on record', 1, COUNT(*) FROM History WHERE IsSMTPEmployee = 1 OR IsSMTPContact = 1) ASKED
WHERE Times < Least
GO
INSERT INTO #Fault SELECT 'money', 'No old invoice is half paid', ''
WHERE NOT EXISTS (SELECT * FROM AR_DOCUMENT WHERE PaidAmount > 0 AND PaidAmount < Amount AND DueDate < GETDATE())
GO
INSERT INTO #Fault SELECT 'timeslips', 'Web time cards don''t show all four statuses', CONVERT(varchar(10), COUNT(DISTINCT Status))
FROM WEB_TIMECARD HAVING COUNT(DISTINCT Status) < 4
GO
INSERT INTO #Fault SELECT 'settings', 'No role is for Windows logins', '' WHERE NOT EXISTS (SELECT * FROM USERROLE WHERE LoginGroup IS NOT NULL)
GO

-- Quantities: who fills each table in the small agency, and with how many rows at least.

CREATE TABLE #Filled (Subject varchar(12), TableName varchar(128), Least int)
INSERT INTO #Filled (Subject, TableName, Least) VALUES
    ('employees', 'EmployeeMaster', 300), ('employees', 'EmployeeSkill', 900), ('employees', 'EmployeeServiceArea', 300),
    ('employees', 'EmployeeSpecialty', 300), ('employees', 'EmployeeDOT', 250), ('employees', 'EmployeeEducation', 250),
    ('employees', 'EmployeePastEmployer', 400), ('employees', 'EmployeeCredentials', 50), ('employees', 'EmployeeAssignmentRequirements', 60),
    ('employees', 'EmployeeTestScore', 90), ('employees', 'EmployeeInterview', 60), ('employees', 'EmployeeInterviewSummary', 60),
    ('employees', 'EmployeeApplication', 300), ('employees', 'EmployeeAvailability', 300), ('employees', 'EmployeePRMaster', 200),
    ('employees', 'EmployeePRState', 200), ('employees', 'EmployeePRLocal', 5), ('employees', 'ATTACHMENTS', 5),
    ('employees', 'QORCustomFieldDefinitions', 2), ('employees', 'QORCustomFieldValues', 20),
    ('resumes', 'Resume', 250), ('resumes', 'Biography', 20), ('resumes', 'EMPLOYEESKILL_DAXTRA', 20), ('resumes', 'CodeResumeTemplate', 2),
    ('resumes', 'SKILLS_DAXTRA_SKILLS', 10),
    ('customers', 'CustomerMaster', 40), ('customers', 'DivisionMaster', 60), ('customers', 'ContactMaster', 100),
    ('customers', 'CustomerBillingProfile', 40), ('customers', 'CustomerBillingProfileRecipient', 2), ('customers', 'CustomerCompetitor', 10),
    ('customers', 'CustomerCreditDetail', 5), ('customers', 'CustomerBenefitMaster', 5), ('customers', 'CustomerAssignmentRequirements', 15),
    ('customers', 'DivisionAssignmentRequirements', 10), ('customers', 'DivisionCareerMaster', 5), ('customers', 'DivisionProject', 10),
    ('customers', 'DivisionTargetSkill', 20), ('customers', 'DivisionTargetDOT', 20), ('customers', 'CUSTOMER_PO_TRACKING', 10),
    ('customers', 'ContactEventDetail', 20), ('customers', 'WorkSite', 30), ('customers', 'WorksiteSupplement', 10), ('customers', 'VendorAffiliated', 3),
    ('orders', 'OrderMaster', 200), ('orders', 'OrderAssignment', 350), ('orders', 'OrderSkill', 300), ('orders', 'OrderSpecialty', 200),
    ('orders', 'OrderMasterAssignmentRequirements', 30), ('orders', 'OrderMasterPayCodes', 5), ('orders', 'OrderAssignmentPayCodes', 5),
    ('orders', 'OrderCareer', 20), ('orders', 'OrderCareerSupplement', 20),
    ('hours', 'ORDER_SCHEDULE', 500), ('hours', 'ORDER_ASSIGNMENT_SCHEDULE', 800), ('hours', 'EMPLOYEE_MICRO_AVAILABILITY', 300),
    ('timeslips', 'AIM_Batch', 55), ('timeslips', 'AIM_Timecard', 2500), ('timeslips', 'AIM_TimecardLine', 2800), ('timeslips', 'AIM_Deduction', 5),
    ('timeslips', 'AID_BatchError', 1), ('timeslips', 'WEB_TIMECARD', 10), ('timeslips', 'IMPORT_TC_PAYCODE_FORMAT', 1),
    ('timeslips', 'IMPORT_TC_PAYCODE_MAPPING', 3),
    ('money', 'BATCH', 50), ('money', 'PRHist', 2300), ('money', 'PRHistEarn', 2500), ('money', 'PRHistDed', 15000), ('money', 'PRHistNet', 2300),
    ('money', 'PRHistPaid', 2300), ('money', 'GL_CHECKBOOK_REGISTER', 2300), ('money', 'AR_DOCUMENT', 600), ('money', 'EINVLineCastDYN', 2500),
    ('money', 'PRVacSic', 10), ('money', 'HEALTHCARE_EMPLOYEE_SUMMARIES', 50),
    ('matching', 'ZentraMATCHSearches', 5), ('matching', 'ZMDetail', 100), ('matching', 'ZMResponse', 10), ('matching', 'ZMCriteriaQuick', 5),
    ('matching', 'ZMCriteriaAdvance', 10), ('matching', 'ZMColumnMaster', 9), ('matching', 'ZMColumnData', 100), ('matching', 'ZMAuditTrail', 5),
    ('matching', 'OrderSearches', 2), ('matching', 'OrderSearchCriteria', 4), ('matching', 'OrderSearchResults', 10), ('matching', 'ZentraSEARCHLibrary', 2),
    ('matching', 'ZentraSearchRecentSearches', 3), ('matching', 'ZSList', 2), ('matching', 'ZSListCriteria', 4), ('matching', 'ZSListResult', 20),
    ('history', 'History', 2000), ('history', 'ResumeStatus', 100), ('history', 'RAVL_AssignmentMerit', 60), ('history', 'RAVL_EmployeeSatisfaction', 60),
    ('agenda', 'Planner', 150),
    ('portal', 'portal_accounts', 20), ('portal', 'portal_jobs_applied', 5), ('portal', 'ONBOARDING_REQUESTS', 6), ('portal', 'ONBOARDING_LOG', 6),
    ('portal', 'BC_Batch', 2),
    ('seed', 'CFG_Reports', 3), ('seed', 'CFG_REPORT_GROUP', 2), ('seed', 'CFG_Report_Group_Members', 3), ('seed', 'CFG_Report_Params', 3),
    ('seed', 'QORRAVLDefinitions', 14)
DECLARE @Subject varchar(12), @Table varchar(128), @Least int, @Statement varchar(max)
INSERT INTO #Fault SELECT Subject, TableName + ' doesn''t exist yet', '' FROM #Filled WHERE OBJECT_ID(TableName) IS NULL
DELETE FROM #Filled WHERE OBJECT_ID(TableName) IS NULL
WHILE EXISTS (SELECT * FROM #Filled)
BEGIN
    SELECT TOP 1 @Subject = Subject, @Table = TableName, @Least = Least FROM #Filled
    DELETE FROM #Filled WHERE TableName = @Table
    SET @Statement = 'INSERT INTO #Fault SELECT ''' + @Subject + ''', ''' + @Table + ' has fewer than ' + CONVERT(varchar(10), @Least) + ' rows'', CONVERT(varchar(10), COUNT(*)) FROM ' + @Table
                   + ' HAVING COUNT(*) < ' + CONVERT(varchar(10), @Least)
    EXECUTE (@Statement)
END
GO

-- Cases: schema/demo/cast.h says what each shows.
INSERT INTO #Fault SELECT 'cases', First_Name + ' ' + Last_Name + ' isn''t there', RecordKey
FROM (          SELECT '00000001' AS RecordKey, 'Rosa' AS First_Name, 'Quintero' AS Last_Name
      UNION ALL SELECT '00000002', 'Marcus', 'O''Dell'
      UNION ALL SELECT '00000003', 'Terrence', 'Boyd'
      UNION ALL SELECT '00000004', 'Keisha', 'Palmer'
      UNION ALL SELECT '00000005', 'Dmitri', 'Volkov'
      UNION ALL SELECT '00000006', 'Beatriz', 'Salgado'
      UNION ALL SELECT '00000007', 'Tyrone', 'Maddox'
      UNION ALL SELECT '00000008', 'Priya', 'Raman'
      UNION ALL SELECT '00000009', 'Priya', 'Raman'
      UNION ALL SELECT '00000010', 'Walter', 'Novak'
      UNION ALL SELECT '00000011', 'Aisha', 'Coleman'
      UNION ALL SELECT '00000012', 'Omar', 'Haddad'
      UNION ALL SELECT '00000013', 'Lucia', 'Ferrante'
      UNION ALL SELECT '00000014', 'Jasmine', 'Ortega'
      UNION ALL SELECT '00000015', 'Victor', 'Lindahl'
      UNION ALL SELECT '00000016', 'Helen', 'Br%ckner'
      UNION ALL SELECT '00000017', 'Frank', 'Deluca'
      UNION ALL SELECT '00000018', 'Mei', 'Tanaka') CASES
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster EM WHERE EM.Employee_ID = RecordKey AND EM.First_Name = CASES.First_Name AND EM.Last_Name LIKE CASES.Last_Name)
INSERT INTO #Fault SELECT 'cases', Name + ' isn''t there', RecordKey
FROM (SELECT '00000001' AS RecordKey, 'Lakeshore Distribution' AS Name
      UNION ALL SELECT '00000002', 'Prairie Foods'
      UNION ALL SELECT '00000003', 'Harmon & Wells'
      UNION ALL SELECT '00000009', 'Dorsey Auto Parts'
      UNION ALL SELECT '00000015', 'Badger Steel Fabricators'
      UNION ALL SELECT '00000040', 'Whitfield Engineering') CASES
WHERE NOT EXISTS (SELECT * FROM CustomerMaster CM WHERE CM.Customer_ID = RecordKey AND CM.Customer_Name = Name)
GO
CREATE TABLE #Full (TableName varchar(128), ColumnName varchar(128))
INSERT INTO #Full (TableName, ColumnName) VALUES
    ('EmployeeSkill', 'Employee_ID'), ('EmployeeDOT', 'Employee_ID'), ('EmployeeEducation', 'Employee_ID'), ('EmployeePastEmployer', 'Employee_ID'),
    ('EmployeeCredentials', 'Employee_ID'), ('EmployeeTestScore', 'Employee_ID'), ('EmployeeInterviewSummary', 'Employee_ID'),
    ('EmployeeAssignmentRequirements', 'Employee_ID'), ('EmployeeApplication', 'Employee_ID'), ('EmployeeAvailability', 'Employee_ID'),
    ('EmployeePRMaster', 'Employee_ID'), ('EmployeePRState', 'Employee_ID'), ('EmployeePRLocal', 'Employee_ID'), ('Biography', 'Employee_ID'),
    ('Resume', 'Employee_ID'), ('History', 'Employee_ID'), ('OrderAssignment', 'Employee_ID'), ('RAVL_AssignmentMerit', 'Employee_ID'),
    ('RAVL_EmployeeSatisfaction', 'Employee_ID'), ('ZMDetail', 'Employee_ID'), ('HEALTHCARE_EMPLOYEE_SUMMARIES', 'Employee_ID'),
    ('ResumeStatus', 'EmployeeKey'), ('AIM_Timecard', 'EmployeeKey'), ('PRHist', 'EmployeeKey'), ('Planner', 'EmployeeKey')
DECLARE @Table varchar(128), @Column varchar(128), @Statement varchar(max)
WHILE EXISTS (SELECT * FROM #Full)
BEGIN
    SELECT TOP 1 @Table = TableName, @Column = ColumnName FROM #Full
    DELETE FROM #Full WHERE TableName = @Table
    SET @Statement = 'INSERT INTO #Fault SELECT ''cases'', ''fullRecord has no row in ' + @Table + ''', ''00000001'' WHERE NOT EXISTS (SELECT * FROM ' + @Table
                   + ' WHERE ' + @Column + ' = ''00000001'')'
    EXECUTE (@Statement)
END
GO
INSERT INTO #Fault SELECT 'cases', 'overtime isn''t as described', '00000002'
WHERE NOT ((SELECT COUNT(*) FROM AIM_Timecard SLIP, AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey AND SLIP.EmployeeKey = '00000002'
      AND LINE.PayBillCode = 'OT') >= 30)
GO
INSERT INTO #Fault SELECT 'cases', 'voidCheck isn''t as described', '00000003'
WHERE NOT EXISTS (SELECT * FROM PRHist CHK, PRHistEarn EARN, EINVLineCastDYN MEMO WHERE CHK.EmployeeKey = '00000003' AND CHK.VoidDateTime IS NOT NULL
      AND EARN.PRHistoryKey = CHK.PRHistoryKey AND MEMO.TimecardLineKey = EARN.TimecardLineKey AND MEMO.DYNDocType = 2)
GO
INSERT INTO #Fault SELECT 'cases', 'reissuedCheck isn''t as described', '00000004'
WHERE NOT EXISTS (SELECT * FROM PRHist CHK, PRHistDed FEE WHERE CHK.EmployeeKey = '00000004' AND CHK.OriginalPRHistoryKey <> CHK.PRHistoryKey
      AND FEE.PRHistoryKey = CHK.PRHistoryKey AND FEE.DeductionKey = 'REISSUE')
GO
INSERT INTO #Fault SELECT 'cases', 'noNetPay isn''t as described', '00000005'
WHERE NOT EXISTS (SELECT * FROM PRHist WHERE EmployeeKey = '00000005' AND CheckAmount = 0 AND CheckbookKey IS NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'injured isn''t as described', '00000006'
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster EM, History H WHERE EM.Employee_ID = '00000006' AND EM.Alert_Message IS NOT NULL AND H.Employee_ID = EM.Employee_ID
      AND H.IsPayrollRelated = 1 AND H.AttachType IS NOT NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'noShow isn''t as described', '00000007'
WHERE NOT EXISTS (SELECT * FROM OrderAssignment OA WHERE Employee_ID = '00000007' AND End_Actual_Reason = 'NS' AND DNSBCode = 2
      AND NOT EXISTS (SELECT * FROM AIM_Timecard SLIP WHERE SLIP.AssignmentKey = OA.Assignment_ID))
GO
INSERT INTO #Fault SELECT 'cases', 'applicant isn''t as described', '00000008'
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster, portal_jobs_applied APPLIED WHERE EmployeeMaster.Employee_ID = '00000008' AND EmployeeMaster.ApprovalPending IS NOT NULL
      AND APPLIED.Employee_ID = EmployeeMaster.Employee_ID)
GO
INSERT INTO #Fault SELECT 'cases', 'knownApplicant isn''t as described', '00000009'
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster, Resume WHERE EmployeeMaster.Employee_ID = '00000009' AND ApprovalPending IS NULL
      AND Resume.Employee_ID = EmployeeMaster.Employee_ID)
GO
INSERT INTO #Fault SELECT 'cases', 'bouncedMail isn''t as described', '00000010'
WHERE NOT EXISTS (SELECT * FROM History WHERE Employee_ID = '00000010' AND Event_Method = 'E' AND Comment LIKE '%came back%')
GO
INSERT INTO #Fault SELECT 'cases', 'expiredCredential isn''t as described', '00000011'
WHERE NOT EXISTS (SELECT * FROM EmployeeCredentials WHERE Employee_ID = '00000011' AND ExpirationDate < GETDATE() AND RestrictAssignmentIfExpired = 1)
GO
INSERT INTO #Fault SELECT 'cases', 'nights isn''t as described', '00000012'
WHERE NOT EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY ONE, EMPLOYEE_MICRO_AVAILABILITY NEXT WHERE ONE.Employee_ID = '00000012'
      AND NEXT.Employee_ID = ONE.Employee_ID AND NEXT.Start_Date = DATEADD(day, 1, ONE.Start_Date) AND RIGHT(ONE.Bitmask, 1) = 'A' AND LEFT(NEXT.Bitmask, 1) = 'A')
GO
INSERT INTO #Fault SELECT 'cases', 'hot isn''t as described', '00000013'
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster EM, ZMDetail WHERE EM.Employee_ID = '00000013' AND EM.HotDate IS NOT NULL AND EM.Assignment_Active_Count = 0
      AND ZMDetail.Employee_ID = EM.Employee_ID)
GO
INSERT INTO #Fault SELECT 'cases', 'startsNext isn''t as described', '00000014'
WHERE NOT EXISTS (SELECT * FROM OrderAssignment WHERE Employee_ID = '00000014' AND Start_DateTime > GETDATE() AND Start_DateTime < DATEADD(day, 5, GETDATE()))
GO
INSERT INTO #Fault SELECT 'cases', 'endsSoon isn''t as described', '00000015'
WHERE NOT EXISTS (SELECT * FROM OrderAssignment WHERE Employee_ID = '00000015' AND End_Actual_Date IS NULL AND End_Estimate_Date > DATEADD(day, -1, GETDATE())
      AND End_Estimate_Date < DATEADD(day, 7, GETDATE()))
GO
INSERT INTO #Fault SELECT 'cases', 'placed isn''t as described', '00000016'
WHERE NOT EXISTS (SELECT * FROM OrderCareer WHERE Employee_ID = '00000016')
GO
INSERT INTO #Fault SELECT 'cases', 'inactive isn''t as described', '00000017'
WHERE NOT EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = '00000017' AND Status = '2')
GO
INSERT INTO #Fault SELECT 'cases', 'softBooked isn''t as described', '00000018'
WHERE NOT EXISTS (SELECT * FROM OrderAssignment WHERE Employee_ID = '00000018' AND IsBookedSoft = 1 AND End_Actual_Date IS NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'largeCustomer isn''t as described', '00000001'
WHERE NOT EXISTS (SELECT DYNInvcNmbr FROM EINVLineCastDYN WHERE CustomerKey = '00000001' AND IsPrintNeeded <> 0 AND Invoice_Delivery_Method = 'EML'
      GROUP BY DYNInvcNmbr HAVING COUNT(*) > 25)
GO
INSERT INTO #Fault SELECT 'cases', 'overdrawnPO isn''t as described', '00000002'
WHERE NOT EXISTS (SELECT * FROM CUSTOMER_PO_TRACKING WHERE CustomerKey = '00000002' AND RemainingAmount < 0)
GO
INSERT INTO #Fault SELECT 'cases', 'smallCustomer isn''t as described', '00000003'
WHERE NOT ((SELECT COUNT(*) FROM DivisionMaster WHERE Customer_ID = '00000003') = 1 AND (SELECT COUNT(*) FROM OrderMaster WHERE Customer_ID = '00000003') = 1)
GO
INSERT INTO #Fault SELECT 'cases', 'overdue isn''t as described', '00000009'
WHERE NOT EXISTS (SELECT * FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER SUMS, CustomerBillingProfile BP WHERE SUMS.CustomerKey = '00000009' AND BP.CustomerKey = SUMS.CustomerKey
      AND SUMS.AgingBin7 > 0 AND SUMS.Balance > BP.CreditLimit AND BP.CreditStatus = 'H')
GO
INSERT INTO #Fault SELECT 'cases', 'secondCompany isn''t as described', '00000015'
WHERE NOT EXISTS (SELECT * FROM CustomerBillingProfile WHERE CustomerKey = '00000015' AND PRTaxGroupKey = 'CALVWI')
GO
INSERT INTO #Fault SELECT 'cases', 'prospect isn''t as described', '00000040'
WHERE NOT (NOT EXISTS (SELECT * FROM OrderMaster WHERE Customer_ID = '00000040')
      AND EXISTS (SELECT * FROM DivisionMaster WHERE Customer_ID = '00000040' AND Pipeline_Stage = 'PRO'))
GO
INSERT INTO #Fault SELECT 'cases', 'yearOrder isn''t as described', '00000001'
WHERE NOT EXISTS (SELECT * FROM OrderMaster OM WHERE Order_ID = '00000001' AND Status = '2' AND Quantity_Needed = 6 AND Start_DateTime < DATEADD(day, -364, GETDATE())
      AND NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = OM.Order_ID))
GO
INSERT INTO #Fault SELECT 'cases', 'openOrder isn''t as described', '00000002'
WHERE NOT EXISTS (SELECT * FROM OrderMaster OM, ZentraMATCHSearches ZM WHERE OM.Order_ID = '00000002' AND OM.Status = '1' AND OM.Quantity_Active_Count = 2
      AND OM.Assignment_Active_SoftBooked_Count = 1 AND ZM.OrderKey = OM.Order_ID)
GO
INSERT INTO #Fault SELECT 'cases', 'nightOrder isn''t as described', '00000003'
WHERE NOT EXISTS (SELECT * FROM ORDER_SCHEDULE WHERE Order_ID = '00000003' AND DATEPART(hour, Start_DateTime) = 22 AND Duration_Minutes = 480
      AND Start_DateTime >= GETDATE())
GO
INSERT INTO #Fault SELECT 'cases', 'dayOrder isn''t as described', '00000004'
WHERE NOT ((SELECT COUNT(DISTINCT Quantity_Needed) FROM ORDER_SCHEDULE WHERE Order_ID = '00000004') > 1
      AND EXISTS (SELECT * FROM ORDER_SCHEDULE WHERE Order_ID = '00000004' AND DATEPART(weekday, Start_Date) IN (1, 7)))
GO
INSERT INTO #Fault SELECT 'cases', 'careerOpen isn''t as described', '00000005'
WHERE NOT ((SELECT COUNT(DISTINCT EmployeeKey) FROM Planner WHERE OrderKey = '00000005' AND IsCompleted = 0) >= 2)
GO
INSERT INTO #Fault SELECT 'cases', 'careerApproved isn''t as described', '00000006'
WHERE NOT EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = '00000006' AND InvoiceIsApproved = 1 AND InvoicePrintDate IS NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'careerOnSlip isn''t as described', '00000007'
WHERE NOT EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = '00000007' AND InvoicePrintDate IS NOT NULL AND InvoiceDYNInvcNmbr IS NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'careerBilled isn''t as described', '00000008'
WHERE NOT EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = '00000008' AND InvoiceDYNInvcNmbr IS NOT NULL)
GO
INSERT INTO #Fault SELECT 'cases', 'careerFellOff isn''t as described', '00000009'
WHERE NOT EXISTS (SELECT * FROM History WHERE Order_ID = '00000009' AND Event = 'FO')
GO
INSERT INTO #Fault SELECT 'cases', 'cancelled isn''t as described', '00000010'
WHERE NOT EXISTS (SELECT * FROM OrderMaster WHERE Order_ID = '00000010' AND Status = '4' AND End_Actual_Reason = 'CAN')
GO

SELECT Subject, Fault, COUNT(*) AS Times, MIN(Example) AS Example FROM #Fault GROUP BY Subject, Fault ORDER BY Subject, Fault
GO
