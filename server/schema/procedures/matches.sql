-- Matches: their candidates, and what only the server can judge.

-- How well an employee's time suits the days of an order from today on: the percentage on which he works there or could.
CREATE FUNCTION dbo.schedule_percent (@Order_ID char(8), @Employee_ID char(8)) RETURNS int AS
BEGIN
    RETURN (SELECT SUM(Suits) * 100 / COUNT(*)
            FROM (SELECT CASE WHEN EXISTS (SELECT * FROM EmployeeShift S WHERE S.Employee_ID = @Employee_ID AND S.Order_ID = D.Order_ID AND S.Start_DateTime = D.Start_DateTime) THEN 1
                              WHEN D.Quantity_Filled >= D.Quantity_Needed THEN 0
                              WHEN dbo.why_not_free(@Order_ID, 0, @Employee_ID, D.Start_DateTime, D.Duration_Minutes) IS NULL THEN 1 ELSE 0 END AS Suits
                  FROM OrderDay D WHERE D.Order_ID = @Order_ID AND D.Start_Date >= CONVERT(varchar(10), GETDATE(), 101)) DAYS)
END
GO

-- Whom it makes sense to ask for: all others are free at any time.
CREATE VIEW OccupiedEmployee AS
SELECT Employee_ID FROM AssignmentToday WHERE IsOpen = 1
UNION SELECT Employee_ID FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Start_Date >= CONVERT(date, GETDATE())
UNION SELECT Employee_ID FROM EmployeeAvailability WHERE First_Date_Available > GETDATE()
GO

-- Most of them work by the week for one order and have nothing else, or are only free from a later day on: all for whom that is the same
-- are free at the same times, and one answer does for them. Everybody else is a kind of his own.
CREATE VIEW EmployeeTime AS
SELECT OCCUPIED.Employee_ID, COALESCE(WEEKS.Kind, LATER.Kind, OCCUPIED.Employee_ID) AS Kind, WEEKS.Order_ID
FROM OccupiedEmployee OCCUPIED
     LEFT JOIN (SELECT Employee_ID, 'from ' + CONVERT(varchar(10), First_Date_Available, 101) + ' ' + ISNULL(CONVERT(varchar(12), Weekly_Hour_Preference), '') AS Kind
                FROM EmployeeAvailability
                WHERE First_Date_Available > GETDATE() AND Employee_ID NOT IN (SELECT Employee_ID FROM AssignmentToday WHERE IsOpen = 1)
                  AND Employee_ID NOT IN (SELECT Employee_ID FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Start_Date >= CONVERT(date, GETDATE()))) LATER ON LATER.Employee_ID = OCCUPIED.Employee_ID
     LEFT JOIN (SELECT WORK.Employee_ID, MIN(WORK.Order_ID) AS Order_ID,
                       MIN(CONVERT(varchar(10), CASE WHEN WORK.Start_DateTime < GETDATE() - 8 THEN 0 ELSE WORK.Start_DateTime END, 101) + CONVERT(varchar(10), WORK.Last_Date, 101)
                           + CONVERT(varchar(12), WORK.Schedule_Weekly_Hours) + ' ' + ISNULL(CONVERT(varchar(12), WANTS.Weekly_Hour_Preference), '')
                           + ' ' + ISNULL(CONVERT(varchar(10), CASE WHEN WANTS.First_Date_Available > GETDATE() THEN WANTS.First_Date_Available END, 101), '')) AS Kind
                FROM WeeklyWork WORK LEFT JOIN EmployeeAvailability WANTS ON WANTS.Employee_ID = WORK.Employee_ID
                WHERE WORK.Last_Date >= GETDATE() - 8
                  AND NOT EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY OWN WHERE OWN.Employee_ID = WORK.Employee_ID AND OWN.Start_Date >= CONVERT(date, GETDATE()))
                  AND NOT EXISTS (SELECT * FROM EmployeeShift SHIFT WHERE SHIFT.Employee_ID = WORK.Employee_ID AND SHIFT.Start_DateTime >= GETDATE() - 8)
                GROUP BY WORK.Employee_ID HAVING COUNT(*) = 1) WEEKS ON WEEKS.Employee_ID = OCCUPIED.Employee_ID
GO

CREATE PROCEDURE ZM_AVAILABILITY_PERCENT_MATCH @Order_ID varchar(8), @Unused int = 1 AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Free int
    SET @Free = dbo.schedule_percent(@Order_ID, '')
    UPDATE ZMDetail SET PercentMatch = CASE WHEN Employee_ID IN (SELECT Employee_ID FROM OccupiedEmployee) THEN dbo.schedule_percent(@Order_ID, Employee_ID) ELSE @Free END
    WHERE ZentraMATCHKey IN (SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey = @Order_ID)
END
GO

-- The criteria that no statement of the client can ask for. Who fails one is no candidate; the lowest percentage is kept.
CREATE PROCEDURE QORZM_EXECUTE_SPECIALCRITERIA @ZentraMATCHKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Order_ID char(8), @First datetime, @Last datetime, @Week datetime, @Hours float, @Free int, @Sequence int, @Column int, @Condition varchar(50), @Value varchar(255), @Miles float, @PostalCode varchar(6)
    SELECT @Order_ID = OM.Order_ID, @First = OM.Start_DateTime, @Last = ISNULL(OM.End_Estimate_Date, OM.Start_DateTime), @Hours = NULLIF(OM.Schedule_Weekly_Hours, 0)
    FROM ZentraMATCHSearches SEARCHES, OrderMaster OM WHERE SEARCHES.ZentraMATCHKey = @ZentraMATCHKey AND OM.Order_ID = SEARCHES.OrderKey
    SET @First = CONVERT(varchar(10), CASE WHEN @First < GETDATE() THEN GETDATE() ELSE @First END, 101)
    IF @Last < @First SET @Last = @First -- it goes on
    SELECT @Sequence = MIN(Sequence) FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey AND IsSpecialCriteria = 1
    WHILE @Sequence IS NOT NULL
    BEGIN
        SELECT @Column = Column_ID, @Condition = Condition, @Value = DataValue FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey AND Sequence = @Sequence
        CREATE TABLE #Percent (Employee_ID char(8) COLLATE DATABASE_DEFAULT PRIMARY KEY, Reached int)
        IF @Column IN (70, 189)
        BEGIN
            SET @Miles = CONVERT(float, LEFT(@Value, CHARINDEX('*', @Value) - 1))
            SET @PostalCode = SUBSTRING(@Value, CHARINDEX('*', @Value) + 1, 6)
            EXECUTE ZM_KEEP_WITHIN_RADIUS @Column, @Miles, @PostalCode
        END
        IF @Column IN (265, 266, 281)
        BEGIN
            IF @Column = 281 DELETE FROM #ZMDetailTemp WHERE Employee_ID NOT IN (SELECT Employee_ID FROM EmployeeMaster WHERE IsManageSchedule = 1) -- others can't be compared
            CREATE TABLE #Time (Employee_ID char(8) COLLATE DATABASE_DEFAULT PRIMARY KEY, Kind varchar(50) COLLATE DATABASE_DEFAULT)
            CREATE TABLE #Kind (Kind varchar(50) COLLATE DATABASE_DEFAULT PRIMARY KEY, Employee_ID char(8) COLLATE DATABASE_DEFAULT, Reached int)
            INSERT INTO #Time (Employee_ID, Kind) SELECT Employee_ID, CASE WHEN Order_ID = @Order_ID THEN Employee_ID ELSE Kind END FROM EmployeeTime WHERE Employee_ID IN (SELECT Employee_ID FROM #ZMDetailTemp)
            INSERT INTO #Kind (Kind, Employee_ID, Reached) SELECT Kind, MIN(Employee_ID), 100 FROM #Time GROUP BY Kind
        END
        IF @Column = 265
        BEGIN
            -- The worst week decides; after a quarter of a year nobody knows. Who has nothing else has the hours that he wants.
            SET @Week = @First
            WHILE @Week <= @Last AND @Week < DATEADD(week, 13, @First)
            BEGIN
                UPDATE #Kind SET Reached = LEFT_OVER.Share
                FROM #Kind INNER JOIN (SELECT Employee_ID, dbo.hours_available(@Order_ID, @Week, DATEADD(day, 6, @Week), Employee_ID) * 100 / @Hours AS Share FROM #Kind) LEFT_OVER
                           ON LEFT_OVER.Employee_ID = #Kind.Employee_ID
                WHERE LEFT_OVER.Share < #Kind.Reached
                SET @Week = DATEADD(week, 1, @Week)
            END
            INSERT INTO #Percent (Employee_ID, Reached)
            SELECT FOUND.Employee_ID, CASE WHEN WANTS.Weekly_Hour_Preference >= @Hours OR @Hours IS NULL THEN 100 ELSE ISNULL(WANTS.Weekly_Hour_Preference, 0) * 100 / @Hours END
            FROM #ZMDetailTemp FOUND LEFT JOIN EmployeeAvailability WANTS ON WANTS.Employee_ID = FOUND.Employee_ID
            WHERE FOUND.Employee_ID NOT IN (SELECT Employee_ID FROM #Time)
        END
        IF @Column = 266
        BEGIN
            UPDATE #Kind SET Reached = ISNULL(dbo.schedule_percent(@Order_ID, Employee_ID), 100)
            SET @Free = ISNULL(dbo.schedule_percent(@Order_ID, ''), 100)
            INSERT INTO #Percent (Employee_ID, Reached) SELECT Employee_ID, @Free FROM #ZMDetailTemp WHERE Employee_ID NOT IN (SELECT Employee_ID FROM #Time)
        END
        IF @Column = 281
        BEGIN
            SELECT @Condition = '>=', @Value = '1'
            UPDATE #Kind SET Reached = ISNULL((SELECT SUM(CASE WHEN dbo.why_not_free(@Order_ID, 1, #Kind.Employee_ID, Start_DateTime, Duration_Minutes) IS NULL THEN 100 ELSE 0 END) / COUNT(*)
                                               FROM OfferedShift WHERE Order_ID = @Order_ID AND IsOfMatch = 1), 100) -- no days are no demand
            INSERT INTO #Percent (Employee_ID, Reached) SELECT Employee_ID, 100 FROM #ZMDetailTemp WHERE Employee_ID NOT IN (SELECT Employee_ID FROM #Time)
        END
        IF @Column IN (265, 266, 281)
        BEGIN
            INSERT INTO #Percent (Employee_ID, Reached) SELECT #Time.Employee_ID, #Kind.Reached FROM #Time INNER JOIN #Kind ON #Kind.Kind = #Time.Kind
            DROP TABLE #Time
            DROP TABLE #Kind
            DELETE FROM #ZMDetailTemp
            WHERE Employee_ID NOT IN (SELECT Employee_ID FROM #Percent
                                      WHERE Reached > CONVERT(float, @Value) AND @Condition LIKE '>%' OR Reached = CONVERT(float, @Value) AND @Condition LIKE '%='
                                         OR Reached < CONVERT(float, @Value) AND @Condition LIKE '<%')
            UPDATE #ZMDetailTemp SET PercentMatch = #Percent.Reached
            FROM #ZMDetailTemp INNER JOIN #Percent ON #Percent.Employee_ID = #ZMDetailTemp.Employee_ID
            WHERE #ZMDetailTemp.PercentMatch IS NULL OR #ZMDetailTemp.PercentMatch > #Percent.Reached
        END
        DROP TABLE #Percent
        SELECT @Sequence = MIN(Sequence) FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey AND IsSpecialCriteria = 1 AND Sequence > @Sequence
    END
    EXECUTE ZM_KEEP_WAITING_PERIOD @ZentraMATCHKey
    EXECUTE ZM_KEEP_ELIGIBLE @ZentraMATCHKey
END
GO

CREATE PROCEDURE QORZM_INSERT_AUDIT_TRAIL @ZentraMATCHKey varchar(8), @Action varchar(255) AS
INSERT INTO ZMAuditTrail (ZentraMATCHKey, Change_DateTime, Change_User, Action_Performed) VALUES (@ZentraMATCHKey, GETDATE(), dbo.LoginUser(), @Action)
GO

-- The criteria are edited in a copy.
CREATE PROCEDURE InitializeCriteriaWorkTable @ZentraMATCHKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM WORK_ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey
    INSERT INTO WORK_ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria)
    SELECT ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey
    COMMIT TRANSACTION
END
GO

-- The way back. Matches rely on the order: required ones first, the free hours (172) last among them, then the groups.
CREATE PROCEDURE SaveAdvancedCriteria @ZentraMATCHKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey
    INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria)
    SELECT ZentraMATCHKey, ROW_NUMBER() OVER (ORDER BY Group_Number, CASE Column_ID WHEN 172 THEN 1 ELSE 0 END, Sequence), Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria
    FROM WORK_ZMCriteriaAdvance WHERE ZentraMATCHKey = @ZentraMATCHKey
    COMMIT TRANSACTION
END
GO

CREATE FUNCTION dbo.GRID_vwCriteriaAdvanced_ROWS (@ZentraMATCHKey char(8)) RETURNS TABLE AS RETURN
SELECT OWN.Bitmap,
       COL.Label AS Criterion,
       OWN.Condition AS [Condition Text],
       OWN.DataValue AS Value,
       OWN.Group_Number AS [Group],
       OWN.Condition,
       COL.SearchDataType AS Kind,
       COL.SearchIOTable AS Lookup,
       OWN.Column_ID AS [Column Key],
       OWN.Sequence
FROM WORK_ZMCriteriaAdvance OWN, ZMColumn COL
WHERE OWN.ZentraMATCHKey = @ZentraMATCHKey AND COL.ColumnKey = OWN.Column_ID
GO

CREATE FUNCTION dbo.sortable (@Text varchar(255)) RETURNS varchar(255) AS
BEGIN
    DECLARE @Digits int
    IF @Text LIKE '[0-1][0-9]/[0-3][0-9]/[1-2][0-9][0-9][0-9]' RETURN SUBSTRING(@Text, 7, 4) + LEFT(@Text, 5)
    SET @Text = LTRIM(@Text)
    SET @Digits = PATINDEX('%[^0-9]%', @Text + '.') - 1
    RETURN CASE WHEN @Digits BETWEEN 1 AND 11 THEN REPLICATE('0', 12 - @Digits) ELSE '' END + @Text
END
GO

-- The candidates of a match, for its order if it has one. Clients read most columns by their place. A mark is "0" until it is
-- set, and empty where it means nothing.
CREATE PROCEDURE GRID_vwZentraMATCH @SortOrder varchar(200), @ZentraMATCHKey char(8), @Order_ID varchar(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Export int
    SELECT @Export = MAX(Export_ID) FROM EXPORT_LIST WHERE ZentraMATCHKey = @ZentraMATCHKey AND Format_Code IN ('I01', 'C05')
    SELECT '0' AS [Select],
           CASE WHEN EXISTS (SELECT * FROM OrderAssignment OA
                             WHERE OA.Employee_ID = EM.Employee_ID AND (OA.Division_ID = OM.Division_ID AND OA.DNSBCode = 1 OR OA.Customer_ID = OM.Customer_ID AND OA.DNSBCode IN (2, 3)))
                THEN 'DNSB' ELSE '' END AS DNSB,
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           EM.Phone,
           CASE WHEN EM.ApprovalPending IS NULL THEN 'Yes' ELSE 'No' END AS Approved,
           EM.Employee_ID AS [Employee ID],
           CASE WHEN EM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS Email,
           CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN '0' ELSE '' END AS SMS,
           DETAIL.PercentMatch AS [Percent],
           KIND.Description AS Classification,
           CALLED.Call_Result AS [Call Result],
           ANSWER.State AS Response,
           CASE WHEN EXISTS (SELECT * FROM Resume OWN WHERE OWN.Employee_ID = EM.Employee_ID) THEN '0' ELSE '' END AS Resume,
           '0' AS Assign,
           A.Value AS [ChangeColumn A],
           B.Value AS [ChangeColumn B],
           C.Value AS [ChangeColumn C],
           EM.City + CASE WHEN EM.StateCode <> '' THEN ', ' + EM.StateCode ELSE '' END AS City,
           (SELECT Told FROM WhenAvailable TOLD WHERE TOLD.Employee_ID = EM.Employee_ID) AS Available,
           EM.Assignment_Active_Count AS Assigned,
           EM.Assignment_Active_SoftBooked_Count AS [In Processing],
           (SELECT COUNT(*) FROM OrderCareer CAREER WHERE CAREER.Employee_ID = EM.Employee_ID) AS Placed,
           EM.Assignment_Total_Count - EM.Assignment_Active_Count AS Previous,
           EM.UserOwner AS Owner,
           EM.InternetSMTPEmail AS [Email Address],
           CASE WHEN PR.Employee_ID IS NULL THEN '0' ELSE '1' END AS Payroll,
           CASE WHEN EXISTS (SELECT * FROM EmployeePRState TAX WHERE TAX.Employee_ID = EM.Employee_ID AND TAX.Inactive = 0) THEN '1' ELSE '0' END AS [State Tax],
           EM.Branch_ID AS Branch,
           EM.MobilePhone AS Cell,
           CALLED.Call_Detail AS [Call Detail],
           (SELECT MIN(PAPER.Description) + CASE WHEN COUNT(*) > 1 THEN ' and others' ELSE '' END
            FROM EmployeeCredentials OWN, IO_Credential PAPER
            WHERE OWN.Employee_ID = EM.Employee_ID AND PAPER.Code = OWN.Credential_ID AND OWN.ExpirationDate < CONVERT(varchar(10), GETDATE(), 101)) AS [Expired Credentials],
           (SELECT MIN(REQUIREMENT.Description) + CASE WHEN COUNT(*) > 1 THEN ' and others' ELSE '' END
            FROM dbo.RequirementsOfOrder(@Order_ID) ASKED, IO_AssignmentRequirements REQUIREMENT
            WHERE REQUIREMENT.Code = ASKED.Assignment_Requirement
              AND NOT EXISTS (SELECT * FROM EmployeeAssignmentRequirements MET
                              WHERE MET.Employee_ID = EM.Employee_ID AND MET.Assignment_Requirement = ASKED.Assignment_Requirement AND MET.Date_Met IS NOT NULL)) AS [Missing Requirements],
           CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Address],
           EM.Alert_Message AS Alert,
           EM.Status
    INTO #Grid
    FROM ZMDetail DETAIL
         INNER JOIN EmployeeMaster EM ON EM.Employee_ID = DETAIL.Employee_ID
         LEFT JOIN OrderMaster OM ON OM.Order_ID = @Order_ID
         LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = EM.Employee_ID
         LEFT JOIN CodeEmployeeClassification KIND ON KIND.Code = EM.Classification
         LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
         LEFT JOIN ZMResponse ANSWER ON ANSWER.ZentraMATCHKey = DETAIL.ZentraMATCHKey AND ANSWER.Employee_ID = DETAIL.Employee_ID
         LEFT JOIN ZMColumnData A ON A.ZentraMATCHKey = DETAIL.ZentraMATCHKey AND A.Employee_ID = DETAIL.Employee_ID AND A.Column_Number = 1
         LEFT JOIN ZMColumnData B ON B.ZentraMATCHKey = DETAIL.ZentraMATCHKey AND B.Employee_ID = DETAIL.Employee_ID AND B.Column_Number = 2
         LEFT JOIN ZMColumnData C ON C.ZentraMATCHKey = DETAIL.ZentraMATCHKey AND C.Employee_ID = DETAIL.Employee_ID AND C.Column_Number = 3
         LEFT JOIN EXPORT_LIST_MEMBERSHIP CALLED ON CALLED.Export_ID = @Export AND CALLED.Employee_ID = DETAIL.Employee_ID
    WHERE DETAIL.ZentraMATCHKey = @ZentraMATCHKey
    -- The user's own columns are texts; days sort by their years, numbers by their size.
    SET @SortOrder = REPLACE(REPLACE(REPLACE(@SortOrder, '15', 'dbo.sortable([ChangeColumn A])'), '16', 'dbo.sortable([ChangeColumn B])'), '17', 'dbo.sortable([ChangeColumn C])')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
