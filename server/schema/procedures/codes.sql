-- Lookups over the code tables.

CREATE FUNCTION dbo.GRID_LOOKUP_LITERAL_ROWS (@TableName varchar(100)) RETURNS TABLE AS RETURN
SELECT Description
FROM (SELECT Literal AS Description FROM IO_Title WHERE @TableName = 'IO_Title'
      UNION SELECT Literal FROM IO_Salutation WHERE @TableName = 'IO_Salutation'
      UNION SELECT Description FROM CodeList WHERE TableName = @TableName) LITERALS
GO

-- Some lookups are a part of a table under a name of their own, or begin with a choice of all.
CREATE PROCEDURE GRID_LOOKUP_IOCODEDESCRIPTION @SortOrder varchar(100), @TableName varchar(100), @KeyType varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Source varchar(100)
    SET @Source = CASE
        WHEN @TableName LIKE 'PR_TAX_GROUP%' THEN 'PR_TAX_GROUP'
        WHEN @TableName LIKE 'GL_CHECKBOOK %' THEN 'GL_CHECKBOOK'
        WHEN @TableName LIKE 'BATCH_TYPE %' THEN 'BATCH_TYPE'
        WHEN @TableName LIKE 'CODEPRFILINGFED%' THEN 'CodePRFilingFED'
        WHEN @TableName LIKE 'CODEPAYBILL%' THEN 'CodePayBill'
        WHEN @TableName LIKE 'CODESICK%' THEN 'CodeSick'
        WHEN @TableName LIKE 'CODEVACATION%' THEN 'CodeVacation'
        WHEN @TableName LIKE 'CODEPRCHECKHANDLING%' THEN 'CodePRCheckHandling'
        WHEN @TableName LIKE 'CFG_USERPROFILE%' THEN 'CFG_UserProfile'
        WHEN @TableName = 'IO_HISTORYEVENT_NOHC' THEN 'IO_HistoryEvent'
        ELSE @TableName END
    SELECT DISTINCT Code, Description INTO #Grid
    FROM CodeList
    WHERE TableName = @Source AND IsOffered = 1
      AND (ISNULL(@KeyType, '') IN ('', 'ALL', 'EM') OR KeyType IS NULL OR KeyType LIKE RTRIM(@KeyType) + '%')
      AND (@TableName <> 'IO_HISTORYEVENT_NOHC' -- what only the system writes
           OR Code NOT IN (SELECT ValueString FROM QORSysConfig WHERE ConfigKey LIKE 'Healthcare\Events\%'))
    IF @TableName LIKE 'PR_TAX_GROUP_ALL%'
        INSERT INTO #Grid (Code, Description) VALUES ('(ALL)', 'All Tax Groups')
    IF @TableName LIKE 'PR_TAX_GROUP%COMBINED'
        INSERT INTO #Grid (Code, Description) VALUES ('(CMB)', 'Combined Tax Group')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
