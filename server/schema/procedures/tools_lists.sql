-- Lists of codes, places and queries. Each column bears the caption that the grid layout gives it;
-- @SortOrder is a list of column numbers, each with or without DESC.

CREATE PROCEDURE GRID_CUSTOMQUERIES @SortOrder varchar(100), @User_ID varchar(36) = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT QUERIES.Query_ID AS [Query ID],
           QUERIES.QueryDescription AS Description,
           QUERIES.IsPublic AS [Public],
           FORMATS.Description AS Format
    INTO #Grid
    FROM CustomQueries QUERIES LEFT JOIN CodeQueryFormat FORMATS ON FORMATS.Code = QUERIES.Format
    WHERE QUERIES.IsPublic = 1 -- the others are for administrators
       OR EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = @User_ID AND IsAdministrator = 1)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_POSTAL @SortOrder varchar(100), @PostalCode varchar(6) = NULL, @City varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT PLACE.PostalCode AS [Postal Code],
           PLACE.City,
           PLACE.StateCode AS State,
           FIPS.Description AS County,
           PLACE.Country,
           PLACE.GeoLocationKey
    INTO #Grid
    FROM CodeGeoLocation PLACE LEFT JOIN CodeFIPS FIPS ON FIPS.Code = PLACE.County
    WHERE PLACE.GeoLocationKey > 0
      AND (@PostalCode IS NULL OR PLACE.PostalCode LIKE RTRIM(@PostalCode) + '%')
      AND (@City IS NULL OR PLACE.City LIKE RTRIM(@City) + '%')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_IOCODE @SortOrder varchar(100), @TableName varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code,
           Description
    INTO #Grid
    FROM CodeList
    WHERE TableName = @TableName
      AND IsOffered = 1
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_DESCRIPTION @SortOrder varchar(100), @TableName varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Description
    INTO #Grid
    FROM CodeList
    WHERE TableName = @TableName
      AND IsOffered = 1
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_SPECIALTY @SortOrder varchar(100), @Employee_ID char(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT CASE WHEN OWN.SpecialtyCode IS NULL THEN '0' ELSE '1' END AS [Select],
           SPECIALTY.Code,
           CONVERT(numeric(5, 2), ISNULL(OWN.Years, 0)) AS Years,
           SPECIALTY.Description
    INTO #Grid
    FROM CodeEmployeeSpecialty SPECIALTY LEFT JOIN EmployeeSpecialty OWN ON OWN.SpecialtyCode = SPECIALTY.Code AND OWN.EmployeeKey = @Employee_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_SERVICEAREA @SortOrder varchar(100), @Type varchar(2) = 'T' AS
BEGIN
    SET NOCOUNT ON
    SELECT '0' AS [Select],
           Code,
           Type,
           Description
    INTO #Grid
    FROM IO_ServiceArea
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Files that belong to a record.
CREATE PROCEDURE GRID_vwAttachments @SortOrder varchar(100), @Type varchar(3), @Context_ID varchar(50) AS
BEGIN
    SET NOCOUNT ON
    SELECT Title, FileName AS [File Name], Attachment_ID AS [Attachment ID] INTO #Grid FROM ATTACHMENTS WHERE Type = @Type AND Context_ID = @Context_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
