-- Lists that administrators work with. Each column bears the caption that the grid layout gives it.

CREATE FUNCTION dbo.GRID_LIST_BRANCH_ROWS () RETURNS TABLE AS RETURN
SELECT Branch_ID AS [Branch ID],
       Branch_Name AS [Branch Name],
       CONCAT_WS(', ', City, StateCode) AS City,
       Phone,
       PRTaxGroupKey AS [Tax Group],
       IsVisible AS Visible
FROM CFG_BranchProfile
GO

CREATE FUNCTION dbo.GRID_LOOKUP_ManageUsers_ROWS () RETURNS TABLE AS RETURN
SELECT User_ID AS [User ID],
       RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Name,
       Title,
       Branch_ID AS Branch,
       Active,
       IsAdministrator AS Administrator,
       InternetSMTPEmail AS [Email Address]
FROM CFG_UserProfile
GO

CREATE FUNCTION dbo.GRID_LOOKUP_ManageRoles_ROWS () RETURNS TABLE AS RETURN
SELECT UserRoleKey AS Role,
       ScreenGroupKey AS [Security Group],
       BranchKey AS Branch,
       DefaultRoleTab AS [Default Tabs],
       LabelGroup AS [Label Group],
       UserRoleKey AS [Role Key]
FROM USERROLE
GO

-- The user's own branch is always open.
CREATE FUNCTION dbo.GRID_USER_SECURITY_ROWS (@User_ID varchar(36)) RETURNS TABLE AS RETURN
SELECT CASE WHEN OPEN_BRANCH.BranchKey IS NOT NULL OR PROFILE.Branch_ID IS NOT NULL THEN 'Yes' ELSE '-' END AS Access,
       BRANCH.Branch_ID AS [Branch ID],
       BRANCH.Branch_Name AS [Branch Name]
FROM CFG_BranchProfile BRANCH
     LEFT JOIN PHYSICAL_SS_BRANCH_PRIVILEGE OPEN_BRANCH ON OPEN_BRANCH.BranchKey = BRANCH.Branch_ID AND OPEN_BRANCH.UserKey = @User_ID AND OPEN_BRANCH.IsAccessList <> 0
     LEFT JOIN CFG_UserProfile PROFILE ON PROFILE.Branch_ID = BRANCH.Branch_ID AND PROFILE.User_ID = @User_ID
GO

CREATE FUNCTION dbo.GRID_ROLE_SECURITY_ROWS (@UserRoleKey varchar(8)) RETURNS TABLE AS RETURN
SELECT CASE WHEN OPEN_BRANCH.BranchKey IS NULL THEN '-' ELSE 'Yes' END AS Access,
       BRANCH.Branch_ID AS [Branch ID],
       BRANCH.Branch_Name AS [Branch Name]
FROM CFG_BranchProfile BRANCH LEFT JOIN USERROLEBRANCH OPEN_BRANCH ON OPEN_BRANCH.BranchKey = BRANCH.Branch_ID AND OPEN_BRANCH.UserRoleKey = @UserRoleKey AND OPEN_BRANCH.IsAccessList = 1
GO

CREATE FUNCTION dbo.GRID_LIST_JobBillCode_ROWS () RETURNS TABLE AS RETURN
SELECT Billing_Code AS [Code],
       Billing_Description AS Description,
       Service_Area AS [Service Area],
       IsVisible AS Visible
FROM JobBillCode
GO

CREATE FUNCTION dbo.GRID_LIST_WCPolicy_ROWS () RETURNS TABLE AS RETURN
SELECT WCPolicyKey AS State,
       DescriptionShort AS Description,
       PolicyNumber AS [Policy Number],
       AgentName AS Agent,
       IsVisible AS Active
FROM WCPolicy
GO

CREATE FUNCTION dbo.GRID_LIST_WCRate_ROWS (@WCPolicyKey varchar(20)) RETURNS TABLE AS RETURN
SELECT WCCode AS [Code],
       DescriptionShort AS Description,
       CalculationPercent AS [Percent],
       CalculationAmount AS Amount,
       IsVisible AS Active
FROM WCRate
WHERE WCPolicyKey = @WCPolicyKey
GO

CREATE FUNCTION dbo.GRID_LIST_CEVT_ROWS () RETURNS TABLE AS RETURN
SELECT Event_ID,
       Frequency,
       Frequency_Comment,
       Audience,
       Unit_Description,
       Unit_Cost,
       Unit_Postage,
       Description
FROM ContactEventMaster
GO

CREATE FUNCTION dbo.GRID_LIST_IOInterview_ROWS (@Category varchar(15)) RETURNS TABLE AS RETURN
SELECT Question_ID,
       Sequence,
       Category,
       Question_Long,
       Prompt,
       Choice_List,
       Question_Short
FROM CFG_EmployeeInterview
WHERE Category = @Category
GO

CREATE FUNCTION dbo.GRID_LIST_WDEF_ROWS () RETURNS TABLE AS RETURN
SELECT ContextID AS Context,
       ScreenID,
       Description
FROM CFG_ScreenSequence
GO

CREATE FUNCTION dbo.GRID_LIST_INDIRECTEDADD_ROWS (@IsIncluded int = 1, @ContextID int = 1) RETURNS TABLE AS RETURN
SELECT CASE WHEN Fixed = 1 THEN 'F' ELSE '' END AS Fixed,
       ScreenID,
       Description,
       Position
FROM CFG_ScreenSequence
WHERE ContextID = @ContextID
  AND Required = @IsIncluded
GO

CREATE FUNCTION dbo.GRID_LIST_HISTORYTEMPLATES_ROWS () RETURNS TABLE AS RETURN
SELECT DescriptionShort AS Description,
       TemplateText,
       HistorySubject AS Subject,
       HistoryEvent AS Event,
       Template_Type AS Type,
       TemplateKey
FROM HistoryTemplate
GO

CREATE FUNCTION dbo.GRID_LIST_RESUME_TEMPLATES_ROWS () RETURNS TABLE AS RETURN
SELECT Code,
       Description,
       IsDefault AS [Default]
FROM CodeResumeTemplate
GO

CREATE FUNCTION dbo.GRID_LIST_INVOICE_TEMPLATES_ROWS () RETURNS TABLE AS RETURN
SELECT Code AS Identification,
       Description,
       CrystalRPT AS [Form Description],
       FormDescription AS [Invoice Format]
FROM CodeRMInvoiceFormat
GO

CREATE FUNCTION dbo.GRID_LIST_SKILLGROUP_ROWS (@SkillChart varchar(15)) RETURNS TABLE AS RETURN
SELECT GROUPED.SkillCode AS [Skill Code],
       SKILL.Description AS Skill,
       GROUPED.SkillName AS Name
FROM SkillToChart GROUPED LEFT JOIN IO_Skill SKILL ON SKILL.Code = GROUPED.SkillCode
WHERE GROUPED.SkillChart = @SkillChart
GO

CREATE FUNCTION dbo.GRID_LIST_INSERVICEAREA_ROWS (@ServiceArea varchar(15)) RETURNS TABLE AS RETURN
SELECT CHART.Code,
       CHART.Description,
       AREA.Sequence AS Position
FROM ChartToServiceArea AREA, IO_SkillChart CHART
WHERE AREA.ServiceArea = @ServiceArea
  AND CHART.Code = AREA.SkillChart
GO

CREATE FUNCTION dbo.GRID_LIST_OUTSERVICEAREA_ROWS (@ServiceArea varchar(15)) RETURNS TABLE AS RETURN
SELECT Code,
       Description
FROM IO_SkillChart
WHERE Code NOT IN (SELECT SkillChart FROM ChartToServiceArea WHERE ServiceArea = @ServiceArea)
GO

CREATE FUNCTION dbo.GRID_LIST_MULTICHOICE_ROWS (@TableName varchar(50)) RETURNS TABLE AS RETURN
SELECT Code,
       Ferrow_Name AS Name,
       Ferrow_Order AS Position
FROM Ferrow_MultiChoice
WHERE IO_Table = @TableName
GO

CREATE FUNCTION dbo.GRID_LIST_MULTIUNMAPPED_ROWS (@TableName varchar(50)) RETURNS TABLE AS RETURN
SELECT Code,
       Description
FROM CodeList
WHERE TableName = @TableName
  AND Code NOT IN (SELECT Code FROM Ferrow_MultiChoice WHERE IO_Table = @TableName)
GO

-- The first two columns identify the row for SECURITY_GROUP_HELPER.
CREATE PROCEDURE LOOKUP_SECURITY_GROUP_OBJECT @SortOrder varchar(100), @GroupName varchar(30) AS
BEGIN
    SET NOCOUNT ON
    SELECT SECURITY.GroupName AS [Group],
           OBJECT.Object_ID AS Name,
           OBJECT.ObjectType AS Type,
           CASE ISNULL(RIGHTS.AccessLevel, 3) WHEN 0 THEN 'R/W/D' WHEN 1 THEN 'R/W' WHEN 2 THEN 'R' ELSE 'None' END AS Access,
           '0' AS [Select],
           OBJECT.Description
    INTO #Grid
    FROM SecurityGroup SECURITY
         CROSS JOIN SecurityObject OBJECT
         LEFT JOIN SecurityGroupObject RIGHTS ON RIGHTS.GroupName = SECURITY.GroupName AND RIGHTS.Object_ID = OBJECT.Object_ID
    WHERE SECURITY.GroupName = @GroupName
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_LIST_GROUPMEMBERS_ROWS (@GroupName varchar(30), @IsMember int = 1) RETURNS TABLE AS RETURN
SELECT PROFILE.User_ID AS [User ID],
       RTRIM(PROFILE.First_Name) + ' ' + RTRIM(PROFILE.Last_Name) AS Name
FROM CFG_UserProfile PROFILE LEFT JOIN SecurityGroupMember MEMBER ON MEMBER.User_ID = PROFILE.User_ID AND MEMBER.GroupName = @GroupName
WHERE @IsMember = 1 AND MEMBER.User_ID IS NOT NULL
   OR @IsMember = 0 AND MEMBER.User_ID IS NULL AND PROFILE.Active = 1
GO

CREATE FUNCTION dbo.GRID_LIST_USERGROUPS_ROWS (@User_ID varchar(36), @IsMember int = 1) RETURNS TABLE AS RETURN
SELECT SECURITY.GroupName AS [Group],
       SECURITY.Description
FROM SecurityGroup SECURITY LEFT JOIN SecurityGroupMember MEMBER ON MEMBER.GroupName = SECURITY.GroupName AND MEMBER.User_ID = @User_ID
WHERE @IsMember = CASE WHEN MEMBER.User_ID IS NULL THEN 0 ELSE 1 END
GO
