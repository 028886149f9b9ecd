-- What the main window shows beside the records: key figures, the flash report, recent searches, builds.

-- The key figures of one user, or of everybody with '*'. RangeMarker1 is the average, RangeHigh the end of the scale.
CREATE PROCEDURE GRID_PERFORMANCE_SNAPSHOT @SortOrder varchar(100), @User_ID varchar(36) = '*' AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Week datetime, @Month datetime
    SET @Week = DATEADD(day, 1 - DATEPART(weekday, GETDATE()), CONVERT(varchar(10), GETDATE(), 101))
    SET @Month = DATEADD(day, 1 - DAY(GETDATE()), CONVERT(varchar(10), GETDATE(), 101))
    CREATE TABLE #Grid (Description varchar(512), Value money, RangeHigh money, RangeMarker1 money, Figure int)
    INSERT INTO #Grid (Description, Value, Figure) SELECT Description512, 0, Snapshot_ID FROM PERFORMANCE_SNAPSHOT_CONFIGURATION

    UPDATE #Grid SET Value = (SELECT COUNT(*) FROM AssignmentToday WHERE IsOpen = 1 AND IsBookedSoft = 0 AND (@User_ID = '*' OR OwnerUser = @User_ID)),
                     RangeMarker1 = (SELECT COUNT(*) FROM OrderAssignment
                                     WHERE Start_DateTime <= DATEADD(month, -1, GETDATE()) AND (End_Actual_Date IS NULL OR End_Actual_Date > DATEADD(month, -1, GETDATE()))
                                       AND (@User_ID = '*' OR OwnerUser = @User_ID)) WHERE Figure = 1
    UPDATE #Grid SET Value = (SELECT COUNT(*) FROM OrderMaster WHERE Status = '1' AND (@User_ID = '*' OR User_Owner = @User_ID)), RangeMarker1 = 10 WHERE Figure = 2
    UPDATE #Grid SET Value = (SELECT COUNT(*) FROM OrderMaster WHERE Taken_DateTime >= @Week AND (@User_ID = '*' OR User_Taken = @User_ID)),
                     RangeMarker1 = (SELECT COUNT(*) / 12.0 FROM OrderMaster
                                     WHERE Taken_DateTime >= DATEADD(week, -12, @Week) AND Taken_DateTime < @Week AND (@User_ID = '*' OR User_Taken = @User_ID)) WHERE Figure = 3
    UPDATE #Grid SET Value = (SELECT COUNT(*) FROM OrderCareer CAREER, OrderMaster OM
                              WHERE OM.Order_ID = CAREER.Order_ID AND CAREER.StartDate >= @Month AND CAREER.StartDate < DATEADD(month, 1, @Month) AND (@User_ID = '*' OR OM.User_Owner = @User_ID)), RangeMarker1 = 2 WHERE Figure = 4
    SELECT ISNULL(SUM(Hours), 0) AS Hours, ISNULL(SUM(GrossProfit), 0) AS GrossProfit INTO #Worked FROM SlipFigures
    WHERE WeekEnding >= DATEADD(day, -7, CONVERT(date, GETDATE())) AND WeekEnding < CONVERT(date, GETDATE()) AND (@User_ID = '*' OR OwnerUser = @User_ID)
    UPDATE #Grid SET Value = (SELECT Hours FROM #Worked), RangeMarker1 = 2000 WHERE Figure = 5
    UPDATE #Grid SET Value = (SELECT GrossProfit FROM #Worked), RangeMarker1 = 20000 WHERE Figure = 6
    UPDATE #Grid SET RangeHigh = CASE WHEN Value > RangeMarker1 THEN Value ELSE RangeMarker1 END * 1.25
    EXECUTE ('SELECT Description, Value, RangeHigh, RangeMarker1 FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- The figures are worked out when they are asked for.
CREATE PROCEDURE PERFORMANCE_SNAPSHOT_ALL AS
RETURN
GO

-- Sales and gross profit of what was invoiced in these days, usually the work of the week before: by week, then by customer.
CREATE PROCEDURE DYN_FLASH_REPORT_ALL @Begin datetime, @End datetime AS
BEGIN
    SET NOCOUNT ON
    IF NOT EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser() AND IsDynamicsControl = 1)
        THROW 50000, 'You may not see the flash report.', 1
    SELECT CONVERT(varchar(10), WeekEnding, 101) AS [Week Ending], SUM(Hours) AS Hours, SUM(Sales) AS Sales, SUM(Wages) AS Wages, SUM(GrossProfit) AS [Gross Profit]
    FROM SlipFigures
    WHERE InvoiceDate BETWEEN @Begin AND @End
    GROUP BY WeekEnding
    ORDER BY SlipFigures.WeekEnding

    SELECT CM.Customer_Name AS Customer, SUM(Hours) AS Hours, SUM(Sales) AS Sales, SUM(GrossProfit) AS [Gross Profit]
    FROM SlipFigures SLIP, CustomerMaster CM
    WHERE InvoiceDate BETWEEN @Begin AND @End AND CM.Customer_ID = SLIP.Customer_ID
    GROUP BY CM.Customer_ID, CM.Customer_Name
    ORDER BY 3 DESC
END
GO

CREATE PROCEDURE GRID_vwZentraSearchRecentList @SortOrder varchar(100), @User_ID varchar(36) = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT SearchType AS Kind, PrettySearchText AS Search, SearchKey AS [Search Key], SearchDatetime INTO #Grid FROM ZentraSearchRecentSearches WHERE UserID = @User_ID
    EXECUTE ('SELECT Kind, Search, [Search Key] FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_LIST_BUILDS_ROWS () RETURNS TABLE AS RETURN
SELECT LEFT(OSFileName, CHARINDEX('SETUP.EXE', OSFileName) - 1) AS Build FROM QORSysWorkstationFiles WHERE OSFileName LIKE '[0-9][0-9]-%SETUP.EXE'
GO

-- How far each workstation has fetched the installer of a build, by what its last line in the log says.
CREATE PROCEDURE GRID_UPLOADADMIN_DOWNLOADS @SortOrder varchar(100), @Build varchar(30) = NULL, @Show varchar(20) = 'ALL' AS
BEGIN
    SET NOCOUNT ON
    SELECT SMIdentifier, MAX(ServerDateTime) AS Latest INTO #Latest
    FROM HISTORY_SYSTEM_SM WHERE SQLCommand LIKE @Build + 'SETUP.EXE: %(%)%' GROUP BY SMIdentifier
    SELECT LOG.SMIdentifier AS Workstation,
           CONVERT(varchar(3), MAX(CONVERT(int, SUBSTRING(LOG.SQLCommand, CHARINDEX('(', LOG.SQLCommand) + 1,
                                                          CHARINDEX('%)', LOG.SQLCommand) - CHARINDEX('(', LOG.SQLCommand) - 1)))) + '%' AS Downloaded,
           MAX(CASE WHEN LOG.SQLCommand LIKE '%: COMPLETE%' THEN 'Yes' ELSE 'No' END) AS Finished,
           LOG.ServerDateTime AS [Last Activity]
    INTO #Grid
    FROM HISTORY_SYSTEM_SM LOG INNER JOIN #Latest ON #Latest.SMIdentifier = LOG.SMIdentifier AND #Latest.Latest = LOG.ServerDateTime
    WHERE LOG.SQLCommand LIKE @Build + 'SETUP.EXE: %(%)%'
    GROUP BY LOG.SMIdentifier, LOG.ServerDateTime
    IF @Show = 'FINISHED'
        DELETE FROM #Grid WHERE Finished = 'No'
    IF @Show = 'UNFINISHED'
        DELETE FROM #Grid WHERE Finished = 'Yes'
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- A file uploaded in pieces is put together under its own name.
CREATE PROCEDURE BINARY_WSF_MERGE_ROW @RowKeySource varchar(255), @RowKeyTarget varchar(255), @IsAppend bit AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Piece varbinary(max), @Before varbinary(max)
    SELECT @Piece = BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = @RowKeySource
    IF @IsAppend = 1
        SELECT @Before = BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = @RowKeyTarget
    IF @Before IS NOT NULL
        SET @Piece = @Before + @Piece
    EXECUTE QORUpLoad @RowKeyTarget, @Piece
END
GO

-- One match with @ZentraMATCHKey, or all those of the old owner.
CREATE PROCEDURE QORZM_UPDATE_USER_OWNER @OldOwner varchar(36), @NewOwner varchar(36), @ZentraMATCHKey varchar(8) AS
UPDATE ZentraMATCHSearches SET UserKey = @NewOwner WHERE ZentraMATCHKey = @ZentraMATCHKey OR @ZentraMATCHKey IS NULL AND UserKey = @OldOwner
GO

CREATE PROCEDURE TW_INSERT_TWITTER_CREDENTIALS @User_ID varchar(36), @Token varchar(255), @Secret varchar(255), @Pin varchar(255) AS
IF @User_ID <> dbo.LoginUser()
    RAISERROR('These are somebody else''s.', 16, 1)
ELSE
    UPDATE CFG_UserProfile SET Twitter_Access_Token = @Token, Twitter_Access_Secret = @Secret, Twitter_Auth_Pin = @Pin WHERE User_ID = @User_ID
GO

CREATE PROCEDURE TW_UPDATE_TWITTER_CREDENTIALS @User_ID varchar(36) AS
IF @User_ID <> dbo.LoginUser() AND ISNULL(IS_MEMBER('CALVANE_ADMINISTRATOR'), 0) = 0
    RAISERROR('These are somebody else''s.', 16, 1)
ELSE
    UPDATE CFG_UserProfile SET Twitter_Access_Token = NULL, Twitter_Access_Secret = NULL, Twitter_Auth_Pin = NULL WHERE User_ID = @User_ID
GO

-- Accounts of the general ledger as lists show them.
CREATE PROCEDURE GL_ACCOUNT_LIST AS
SELECT dbo.fmt_account(Account, 0) + ' - ' + Description AS Account FROM GL_ACCOUNT ORDER BY GL_ACCOUNT.Account
GO

CREATE PROCEDURE GL_ACCOUNT_SHOW @Account int AS
SELECT dbo.fmt_account(Account, 0) + ' - ' + Description AS Account FROM GL_ACCOUNT WHERE Account = @Account
GO
