-- What the report explorer asks.

-- All that the drop-downs of the catalogue offer: the branches of the user, and code tables.
CREATE PROCEDURE REPORTER_GET_DROPDOWN AS
SELECT 'BRANCH' AS IO_TYPE, Branch_ID AS IO_CODE, Branch_Name AS IO_DESCRIPTION
FROM CFG_BranchProfile
WHERE IsVisible = 1 AND Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches)
UNION ALL
SELECT TableName, Code, Description
FROM CodeList
WHERE IsOffered = 1 AND TableName IN (SELECT Dropdown_Type FROM CFG_Report_Params WHERE Dropdown_Type <> 'BRANCH')
ORDER BY IO_TYPE, IO_DESCRIPTION
GO

-- Whether a report can run with these values, in the order of its parameters. The answer is a letter and a text: F stops
-- the run, W warns, I informs. No answer: nothing is against it.
CREATE PROCEDURE RP_PRECHECK @Report_Number varchar(20), @Value1 varchar(255) = NULL, @Value2 varchar(255) = NULL, @Value3 varchar(255) = NULL,
    @Value4 varchar(255) = NULL, @Value5 varchar(255) = NULL, @Value6 varchar(255) = NULL, @Value7 varchar(255) = NULL, @Value8 varchar(255) = NULL,
    @Value9 varchar(255) = NULL, @Value10 varchar(255) = NULL, @Value11 varchar(255) = NULL, @Value12 varchar(255) = NULL AS
SELECT 'FThe file of this report is missing in the database.' FROM CFG_Reports WHERE Report_Number = @Report_Number AND File_Data IS NULL
GO
