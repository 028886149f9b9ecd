-- Lists of codes, places and queries. Each column bears the caption that the grid layout gives it.

CREATE FUNCTION dbo.GRID_CUSTOMQUERIES_ROWS (@User_ID varchar(36) = NULL) RETURNS TABLE AS RETURN
SELECT QUERIES.Query_ID AS [Query ID],
       QUERIES.QueryDescription AS Description,
       QUERIES.IsPublic AS [Public],
       FORMATS.Description AS Format
FROM CustomQueries QUERIES LEFT JOIN CodeQueryFormat FORMATS ON FORMATS.Code = QUERIES.Format
WHERE QUERIES.IsPublic = 1 -- the others are for administrators
   OR EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = @User_ID AND IsAdministrator = 1)
GO

CREATE FUNCTION dbo.GRID_LOOKUP_POSTAL_ROWS (@PostalCode varchar(6) = NULL, @City varchar(50) = NULL) RETURNS TABLE AS RETURN
SELECT PLACE.PostalCode AS [Postal Code],
       PLACE.City,
       PLACE.StateCode AS State,
       FIPS.Description AS County,
       PLACE.Country,
       PLACE.GeoLocationKey
FROM CodeGeoLocation PLACE LEFT JOIN CodeFIPS FIPS ON FIPS.Code = PLACE.County
WHERE PLACE.GeoLocationKey > 0
  AND (@PostalCode IS NULL OR PLACE.PostalCode LIKE RTRIM(@PostalCode) + '%')
  AND (@City IS NULL OR PLACE.City LIKE RTRIM(@City) + '%')
GO

CREATE FUNCTION dbo.GRID_LOOKUP_IOCODE_ROWS (@TableName varchar(100)) RETURNS TABLE AS RETURN
SELECT Code,
       Description
FROM CodeList
WHERE TableName = @TableName
  AND IsOffered = 1
GO

CREATE FUNCTION dbo.GRID_LOOKUP_DESCRIPTION_ROWS (@TableName varchar(100)) RETURNS TABLE AS RETURN
SELECT Description
FROM CodeList
WHERE TableName = @TableName
  AND IsOffered = 1
GO

CREATE FUNCTION dbo.GRID_LOOKUP_SPECIALTY_ROWS (@Employee_ID char(8) = NULL) RETURNS TABLE AS RETURN
SELECT CASE WHEN OWN.SpecialtyCode IS NULL THEN '0' ELSE '1' END AS [Select],
       SPECIALTY.Code,
       CONVERT(numeric(5, 2), ISNULL(OWN.Years, 0)) AS Years,
       SPECIALTY.Description
FROM CodeEmployeeSpecialty SPECIALTY LEFT JOIN EmployeeSpecialty OWN ON OWN.SpecialtyCode = SPECIALTY.Code AND OWN.EmployeeKey = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_LOOKUP_SERVICEAREA_ROWS (@Type varchar(2) = 'T') RETURNS TABLE AS RETURN
SELECT '0' AS [Select],
       Code,
       Type,
       Description
FROM IO_ServiceArea
GO

-- Files that belong to a record.
CREATE FUNCTION dbo.GRID_vwAttachments_ROWS (@Type varchar(3), @Context_ID varchar(50)) RETURNS TABLE AS RETURN
SELECT Title, FileName AS [File Name], Attachment_ID AS [Attachment ID] FROM ATTACHMENTS WHERE Type = @Type AND Context_ID = @Context_ID
GO
