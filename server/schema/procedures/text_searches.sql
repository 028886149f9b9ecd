-- Searches for words in résumés, biographies and history entries; each user has his recent ones and a library.

CREATE PROCEDURE QORZS_GET_CRITERIA
    @SearchKey varchar(8), @LibraryKey varchar(8) = NULL, @PrettySearchText varchar(150) = NULL, @BooleanSearchText varchar(max) = NULL, @SearchType varchar(255) = NULL,
    @FreeTextQuery int = NULL, @AdvancedQuery int = NULL AS
SELECT SearchKey, LibraryKey, PrettySearchText, BooleanSearchText, SearchType, FreeTextQuery, AdvancedQuery FROM ZentraSearchRecentSearches WHERE SearchKey = @SearchKey
GO

CREATE PROCEDURE QORZS_GET_LIBRARY_CRITERIA
    @LibraryKey varchar(8), @PrettySearchText varchar(max) = NULL, @BooleanSearchText varchar(max) = NULL, @SearchType varchar(255) = NULL, @FreeTextQuery int = NULL, @AdvancedQuery int = NULL AS
SELECT LibraryKey, PrettySearchText, BooleanSearchText, SearchType, FreeTextQuery, AdvancedQuery FROM ZentraSEARCHLibrary WHERE LibraryKey = @LibraryKey
GO

-- The same search again is the same row, and the latest. Single quotes of @BooleanSearch arrive doubled and are stored once.
CREATE PROCEDURE QORZS_ADDUPDATE_RECENTSEARCH
    @UserID varchar(36), @LibraryKey varchar(8), @BooleanSearch varchar(max), @PrettySearchText varchar(150), @SearchType varchar(255), @FreeTextQuery int, @AdvancedQuery int,
    @ReturnKey varchar(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    SELECT @Key = MAX(SearchKey) FROM ZentraSearchRecentSearches
    WHERE UserID = @UserID AND PrettySearchText = @PrettySearchText AND SearchType = @SearchType AND FreeTextQuery = @FreeTextQuery AND AdvancedQuery = @AdvancedQuery
    IF @Key IS NULL
    BEGIN
        EXECUTE TakeNextKey 'ZentraSEARCH', @Key OUTPUT
        INSERT INTO ZentraSearchRecentSearches (SearchKey, UserID) VALUES (@Key, @UserID)
    END
    UPDATE ZentraSearchRecentSearches
    SET LibraryKey = ISNULL(NULLIF(@LibraryKey, ''), LibraryKey), PrettySearchText = @PrettySearchText, BooleanSearchText = REPLACE(@BooleanSearch, '''''', ''''), SearchType = @SearchType,
        FreeTextQuery = @FreeTextQuery, AdvancedQuery = @AdvancedQuery, SearchDatetime = GETDATE()
    WHERE SearchKey = @Key
    SELECT @UserID AS UserID, @LibraryKey AS LibraryKey, @BooleanSearch AS BooleanSearch, @PrettySearchText AS PrettySearchText, @SearchType AS SearchType,
           @FreeTextQuery AS FreeTextQuery, @AdvancedQuery AS AdvancedQuery, @Key AS ReturnKey
END
GO

-- @SaveAs 1 makes a new entry; otherwise the entry changes and keeps its description.
CREATE PROCEDURE QORZS_ADDUPDATE_ZENTRASEARCH_LIBRARY
    @SearchKey varchar(8), @LibraryKey varchar(8), @SaveAs int, @UserID varchar(36), @Description varchar(50), @BooleanSearch varchar(max), @PrettySearchText varchar(max),
    @SearchType varchar(255), @FreeTextQuery int, @AdvancedQuery int, @ReturnKey varchar(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    SET @Key = @LibraryKey
    IF @SaveAs = 1
    BEGIN
        EXECUTE TakeNextKey 'ZentraSEARCHLibrary', @Key OUTPUT
        INSERT INTO ZentraSEARCHLibrary (LibraryKey, Description, UserID) VALUES (@Key, @Description, @UserID)
    END
    UPDATE ZentraSEARCHLibrary
    SET PrettySearchText = @PrettySearchText, BooleanSearchText = REPLACE(@BooleanSearch, '''''', ''''), SearchType = @SearchType, FreeTextQuery = @FreeTextQuery, AdvancedQuery = @AdvancedQuery
    WHERE LibraryKey = @Key
    UPDATE ZentraSearchRecentSearches SET LibraryKey = @Key WHERE SearchKey = @SearchKey
    SELECT @SearchKey AS SearchKey, @LibraryKey AS LibraryKey, @SaveAs AS SaveAs, @UserID AS UserID, @Description AS Description, @BooleanSearch AS BooleanSearch,
           @PrettySearchText AS PrettySearchText, @SearchType AS SearchType, @FreeTextQuery AS FreeTextQuery, @AdvancedQuery AS AdvancedQuery, @Key AS ReturnKey
END
GO

-- The eight latest ones stay.
CREATE PROCEDURE QORZS_AdjustRecentSearches @UserID varchar(36) AS
BEGIN
    SET NOCOUNT ON
    SELECT SearchKey INTO #Old
    FROM (SELECT SearchKey, ROW_NUMBER() OVER (ORDER BY SearchDatetime DESC, SearchKey DESC) AS Place FROM ZentraSearchRecentSearches WHERE UserID = @UserID) RECENT WHERE Place > 8
    DELETE FROM WORK_ZentraSearchResults WHERE SearchKey IN (SELECT SearchKey FROM #Old)
    DELETE FROM ZentraSearchRecentSearches WHERE SearchKey IN (SELECT SearchKey FROM #Old)
END
GO

-- The search type names the places between slashes: ACTRES résumés, BIO biographies, COM history entries. With entries the list is
-- mixed; otherwise it is one of people, each once. /APPDATE:from:to/ and /STATUS='1'/ narrow it to such people.
CREATE PROCEDURE QORZS_EXEC_CRITERIA @SearchKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Words varchar(4000), @Type varchar(255), @IsFree int, @At int, @Dates varchar(50), @From datetime, @To datetime, @Status char(1)
    SELECT @Words = BooleanSearchText, @Type = SearchType, @IsFree = FreeTextQuery FROM ZentraSearchRecentSearches WHERE SearchKey = @SearchKey
    SET @At = CHARINDEX('/APPDATE:', @Type)
    IF @At > 0
    BEGIN
        SET @Dates = REPLACE(SUBSTRING(@Type, @At + 9, 50), '''', '')
        SET @From = CASE WHEN @Dates LIKE '[0-9]%' THEN CONVERT(datetime, LEFT(@Dates, 10), 101) END
        SET @Dates = SUBSTRING(@Dates, CHARINDEX(':', @Dates) + 1, 10)
        SET @To = CASE WHEN @Dates LIKE '[0-9]%' THEN CONVERT(datetime, @Dates, 101) END
    END
    SET @At = CHARINDEX('/STATUS=''', @Type)
    IF @At > 0 SET @Status = SUBSTRING(@Type, @At + 9, 1)

    CREATE TABLE #Hit (Kind varchar(6) COLLATE DATABASE_DEFAULT, RecordKey char(8) COLLATE DATABASE_DEFAULT, Employee_ID char(8) COLLATE DATABASE_DEFAULT)
    IF @Type LIKE '%/ACTRES/%' AND @IsFree = 1 INSERT INTO #Hit SELECT 'ACTRES', Employee_ID, Employee_ID FROM Resume WHERE FREETEXT(Resume_Text, @Words)
    IF @Type LIKE '%/ACTRES/%' AND @IsFree = 0 INSERT INTO #Hit SELECT 'ACTRES', Employee_ID, Employee_ID FROM Resume WHERE CONTAINS(Resume_Text, @Words)
    IF @Type LIKE '%/BIO/%' AND @IsFree = 1 INSERT INTO #Hit SELECT 'BIO', Employee_ID, Employee_ID FROM Biography WHERE FREETEXT(BIO_Text, @Words)
    IF @Type LIKE '%/BIO/%' AND @IsFree = 0 INSERT INTO #Hit SELECT 'BIO', Employee_ID, Employee_ID FROM Biography WHERE CONTAINS(BIO_Text, @Words)
    IF @Type LIKE '%/COM/%' AND @IsFree = 1 INSERT INTO #Hit SELECT 'COM', History_ID, Employee_ID FROM History WHERE FREETEXT(Comment, @Words) OR FREETEXT(InternetSMTPSubject, @Words)
    IF @Type LIKE '%/COM/%' AND @IsFree = 0 INSERT INTO #Hit SELECT 'COM', History_ID, Employee_ID FROM History WHERE CONTAINS(Comment, @Words) OR CONTAINS(InternetSMTPSubject, @Words)
    DELETE FROM #Hit WHERE Kind = 'COM' AND RecordKey NOT IN (SELECT History_ID FROM ReadableHistory)
    IF @Status IS NOT NULL
        DELETE FROM #Hit WHERE Employee_ID IS NULL OR Employee_ID NOT IN (SELECT Employee_ID FROM EmployeeMaster WHERE Status = @Status)
    IF @From IS NOT NULL OR @To IS NOT NULL
        DELETE FROM #Hit WHERE Employee_ID IS NULL OR Employee_ID NOT IN (SELECT Employee_ID FROM EmployeeApplication
                                                                        WHERE (@From IS NULL OR Application_Date >= @From) AND (@To IS NULL OR Application_Date < DATEADD(day, 1, @To)))
    DELETE FROM WORK_ZentraSearchResults WHERE SearchKey = @SearchKey
    IF @Type LIKE '%/COM/%' OR @Type LIKE '%/ATT/%' OR @Type LIKE '%/ARCRES/%'
        INSERT INTO WORK_ZentraSearchResults (SearchKey, ObjectKey, Kind, RecordKey) SELECT @SearchKey, Kind + RecordKey, Kind, RecordKey FROM #Hit
    ELSE
        INSERT INTO WORK_ZentraSearchResults (SearchKey, ObjectKey, Kind, RecordKey) SELECT @SearchKey, RecordKey, MIN(Kind), RecordKey FROM #Hit GROUP BY RecordKey
END
GO

-- Clients read most columns of both lists by their place.
CREATE FUNCTION dbo.GRID_vwZentraSearchResultList_ROWS (@SearchKey char(8)) RETURNS TABLE AS RETURN
SELECT '0' AS [Select],
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       KIND.Description AS Classification,
       EM.Specialty,
       EM.City + CASE WHEN EM.StateCode <> '' THEN ', ' + EM.StateCode ELSE '' END AS City,
       EM.Phone,
       EM.MobilePhone AS Cell,
       EM.Branch_ID AS Branch,
       EM.UserOwner AS Owner,
       EM.InternetSMTPEmail AS [Email Address],
       FREE.First_Date_Available AS Available,
       FREE.Wage_Required AS Wage,
       CASE WHEN EM.Assignment_Active_Count > 0 THEN 'Yes' ELSE '' END AS [On Assignment],
       EM.CALC_Estimated_End AS [Estimated End],
       EM.SourceDate AS Applied,
       HIT.Kind AS [Object Type],
       EM.Employee_ID AS [Employee ID],
       EM.HotDate AS [Hot Date],
       CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Email Address],
       EM.Assignment_Total_Count AS Assignments,
       EM.Alert_Message AS Alert,
       EM.NickName,
       EM.Source,
       EM.Status AS [Employee Status]
FROM WORK_ZentraSearchResults HIT
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = HIT.RecordKey
     LEFT JOIN EmployeeAvailability FREE ON FREE.Employee_ID = EM.Employee_ID
     LEFT JOIN CodeEmployeeClassification KIND ON KIND.Code = EM.Classification
     LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
WHERE HIT.SearchKey = @SearchKey
GO

-- A hit belongs to the closest record that it is about. Who may not see that, or no longer, doesn't see the hit.
CREATE PROCEDURE GRID_vwZentraSearchHeteroResultList @SortOrder varchar(100), @SearchKey char(8) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT '0' AS [Select],
           COALESCE(RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), RTRIM(CT.Last_Name) + ', ' + RTRIM(CT.First_Name), H.Division_Name, H.Customer_Name) AS Name,
           CASE WHEN H.Assignment_ID IS NOT NULL THEN 'Assignment' WHEN H.Order_ID IS NOT NULL THEN 'Order' WHEN EM.Employee_ID IS NOT NULL THEN 'Employee'
                WHEN H.Contact_ID IS NOT NULL THEN 'Contact' WHEN H.Division_ID IS NOT NULL THEN 'Division' ELSE 'Customer' END AS Record,
           H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           LEFT(COALESCE(NULLIF(H.Comment, ''), H.InternetSMTPSubject), 200) AS Summary,
           H.Actual_User AS [User],
           COALESCE(EM.InternetSMTPEmail, CT.InternetSMTPEmail) AS [Email Address],
           COALESCE(EM.Phone, CT.Phone) AS Phone,
           CASE WHEN H.Assignment_ID IS NOT NULL THEN 1024 WHEN H.Order_ID IS NOT NULL THEN 1023 WHEN EM.Employee_ID IS NOT NULL THEN 1025
                WHEN H.Contact_ID IS NOT NULL THEN 1022 WHEN H.Division_ID IS NOT NULL THEN 1021 ELSE 1020 END AS Owner,
           H.Customer_ID AS [Customer ID],
           H.Division_ID AS [Division ID],
           H.Contact_ID AS [Contact ID],
           CASE OM.OrderType WHEN 'C' THEN 'C' ELSE '' END + H.Order_ID AS [Order ID],
           HIT.Kind AS [Object Type],
           EM.Employee_ID AS [Employee ID],
           H.Assignment_ID AS [Assignment ID],
           LEFT(H.AttachType, 80) AS [File Name],
           H.Customer_Name AS [Customer Name],
           H.History_ID AS [History ID],
           HIT.ObjectKey,
           CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Email Address]
    INTO #Grid
    FROM WORK_ZentraSearchResults HIT
         LEFT JOIN History H ON H.History_ID = HIT.RecordKey AND HIT.Kind = 'COM'
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = CASE HIT.Kind WHEN 'COM' THEN H.Employee_ID ELSE HIT.RecordKey END
         LEFT JOIN ContactMaster CT ON CT.Contact_ID = H.Contact_ID
         LEFT JOIN OrderMaster OM ON OM.Order_ID = H.Order_ID
         LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
         LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
    WHERE HIT.SearchKey = @SearchKey AND (H.History_ID IS NOT NULL OR EM.Employee_ID IS NOT NULL)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_vwZentraSearchLibrary_ROWS (@UserID varchar(36)) RETURNS TABLE AS RETURN
SELECT Description, PrettySearchText AS Search, SearchType AS Kind, LibraryKey AS [Library Key] FROM ZentraSEARCHLibrary WHERE UserID = @UserID
GO

-- An entry to read, one value a line.
CREATE PROCEDURE QORZS_DISPLAY_HISTORY @History_ID varchar(8) AS
SELECT CONVERT(varchar(10), H.Actual_DateTime, 101) + ' ' + ISNULL(H.Actual_User, '') + ', ' + ISNULL(EVENT.Description, '') AS Heading,
       COALESCE(H.Employee_Name, '') + CASE WHEN H.Employee_Name <> '' AND H.Customer_Name <> '' THEN ' / ' ELSE '' END + COALESCE(H.Customer_Name, '') AS About,
       ISNULL(H.InternetSMTPSubject, '') AS Subject, H.Comment
FROM ReadableHistory H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event WHERE H.History_ID = @History_ID
GO
