-- Lists that administrators work with. Each column bears the caption that the grid layout gives it;
-- @SortOrder is a list of column numbers, each with or without DESC.

CREATE PROCEDURE GRID_LIST_BRANCH @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT Branch_ID AS [Branch ID],
           Branch_Name AS [Branch Name],
           City + ', ' + StateCode AS City,
           Phone,
           PRTaxGroupKey AS [Tax Group],
           IsVisible AS Visible
    INTO #Grid
    FROM CFG_BranchProfile
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_ManageUsers @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT User_ID AS [User ID],
           RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Name,
           Title,
           Branch_ID AS Branch,
           Active,
           IsAdministrator AS Administrator,
           InternetSMTPEmail AS [Email Address]
    INTO #Grid
    FROM CFG_UserProfile
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_ManageRoles @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT UserRoleKey AS Role,
           ScreenGroupKey AS [Security Group],
           BranchKey AS Branch,
           DefaultRoleTab AS [Default Tabs],
           LabelGroup AS [Label Group],
           UserRoleKey AS [Role Key]
    INTO #Grid
    FROM USERROLE
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- The user's own branch is always open.
CREATE PROCEDURE GRID_USER_SECURITY @SortOrder varchar(100), @User_ID varchar(36) AS
BEGIN
    SET NOCOUNT ON
    SELECT CASE WHEN OPEN_BRANCH.BranchKey IS NOT NULL OR PROFILE.Branch_ID IS NOT NULL THEN 'Yes' ELSE '-' END AS Access,
           BRANCH.Branch_ID AS [Branch ID],
           BRANCH.Branch_Name AS [Branch Name]
    INTO #Grid
    FROM CFG_BranchProfile BRANCH
         LEFT JOIN PHYSICAL_SS_BRANCH_PRIVILEGE OPEN_BRANCH ON OPEN_BRANCH.BranchKey = BRANCH.Branch_ID AND OPEN_BRANCH.UserKey = @User_ID AND OPEN_BRANCH.IsAccessList <> 0
         LEFT JOIN CFG_UserProfile PROFILE ON PROFILE.Branch_ID = BRANCH.Branch_ID AND PROFILE.User_ID = @User_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_ROLE_SECURITY @SortOrder varchar(100), @UserRoleKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT CASE WHEN OPEN_BRANCH.BranchKey IS NULL THEN '-' ELSE 'Yes' END AS Access,
           BRANCH.Branch_ID AS [Branch ID],
           BRANCH.Branch_Name AS [Branch Name]
    INTO #Grid
    FROM CFG_BranchProfile BRANCH LEFT JOIN USERROLEBRANCH OPEN_BRANCH ON OPEN_BRANCH.BranchKey = BRANCH.Branch_ID AND OPEN_BRANCH.UserRoleKey = @UserRoleKey AND OPEN_BRANCH.IsAccessList = 1
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_JobBillCode @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Billing_Code AS [Code],
           Billing_Description AS Description,
           Service_Area AS [Service Area],
           IsVisible AS Visible
    INTO #Grid
    FROM JobBillCode
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_WCPolicy @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT WCPolicyKey AS State,
           DescriptionShort AS Description,
           PolicyNumber AS [Policy Number],
           AgentName AS Agent,
           IsVisible AS Active
    INTO #Grid
    FROM WCPolicy
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_WCRate @SortOrder varchar(100), @WCPolicyKey varchar(20) AS
BEGIN
    SET NOCOUNT ON
    SELECT WCCode AS [Code],
           DescriptionShort AS Description,
           CalculationPercent AS [Percent],
           CalculationAmount AS Amount,
           IsVisible AS Active
    INTO #Grid
    FROM WCRate
    WHERE WCPolicyKey = @WCPolicyKey
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_CEVT @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Event_ID,
           Frequency,
           Frequency_Comment,
           Audience,
           Unit_Description,
           Unit_Cost,
           Unit_Postage,
           Description
    INTO #Grid
    FROM ContactEventMaster
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_IOInterview @SortOrder varchar(100), @Category varchar(15) AS
BEGIN
    SET NOCOUNT ON
    SELECT Question_ID,
           Sequence,
           Category,
           Question_Long,
           Prompt,
           Choice_List,
           Question_Short
    INTO #Grid
    FROM CFG_EmployeeInterview
    WHERE Category = @Category
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_WDEF @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT ContextID AS Context,
           ScreenID,
           Description
    INTO #Grid
    FROM CFG_ScreenSequence
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_INDIRECTEDADD @SortOrder varchar(100), @IsIncluded int = 1, @ContextID int = 1 AS
BEGIN
    SET NOCOUNT ON
    SELECT CASE WHEN Fixed = 1 THEN 'F' ELSE '' END AS Fixed,
           ScreenID,
           Description,
           Position
    INTO #Grid
    FROM CFG_ScreenSequence
    WHERE ContextID = @ContextID
      AND Required = @IsIncluded
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_HISTORYTEMPLATES @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT DescriptionShort AS Description,
           TemplateText,
           HistorySubject AS Subject,
           HistoryEvent AS Event,
           Template_Type AS Type,
           TemplateKey
    INTO #Grid
    FROM HistoryTemplate
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_RESUME_TEMPLATES @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code,
           Description,
           IsDefault AS [Default]
    INTO #Grid
    FROM CodeResumeTemplate
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_INVOICE_TEMPLATES @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code AS Identification,
           Description,
           CrystalRPT AS [Form Description],
           FormDescription AS [Invoice Format]
    INTO #Grid
    FROM CodeRMInvoiceFormat
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_SKILLGROUP @SortOrder varchar(100), @SkillChart varchar(15) AS
BEGIN
    SET NOCOUNT ON
    SELECT GROUPED.SkillCode AS [Skill Code],
           SKILL.Description AS Skill,
           GROUPED.SkillName AS Name
    INTO #Grid
    FROM SkillToChart GROUPED LEFT JOIN IO_Skill SKILL ON SKILL.Code = GROUPED.SkillCode
    WHERE GROUPED.SkillChart = @SkillChart
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_INSERVICEAREA @SortOrder varchar(100), @ServiceArea varchar(15) AS
BEGIN
    SET NOCOUNT ON
    SELECT CHART.Code,
           CHART.Description,
           AREA.Sequence AS Position
    INTO #Grid
    FROM ChartToServiceArea AREA, IO_SkillChart CHART
    WHERE AREA.ServiceArea = @ServiceArea
      AND CHART.Code = AREA.SkillChart
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_OUTSERVICEAREA @SortOrder varchar(100), @ServiceArea varchar(15) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code,
           Description
    INTO #Grid
    FROM IO_SkillChart
    WHERE Code NOT IN (SELECT SkillChart FROM ChartToServiceArea WHERE ServiceArea = @ServiceArea)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_MULTICHOICE @SortOrder varchar(100), @TableName varchar(50) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code,
           Ferrow_Name AS Name,
           Ferrow_Order AS Position
    INTO #Grid
    FROM Ferrow_MultiChoice
    WHERE IO_Table = @TableName
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_MULTIUNMAPPED @SortOrder varchar(100), @TableName varchar(50) AS
BEGIN
    SET NOCOUNT ON
    SELECT Code,
           Description
    INTO #Grid
    FROM CodeList
    WHERE TableName = @TableName
      AND Code NOT IN (SELECT Code FROM Ferrow_MultiChoice WHERE IO_Table = @TableName)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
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

CREATE PROCEDURE GRID_LIST_GROUPMEMBERS @SortOrder varchar(100), @GroupName varchar(30), @IsMember int = 1 AS
BEGIN
    SET NOCOUNT ON
    SELECT PROFILE.User_ID AS [User ID],
           RTRIM(PROFILE.First_Name) + ' ' + RTRIM(PROFILE.Last_Name) AS Name
    INTO #Grid
    FROM CFG_UserProfile PROFILE LEFT JOIN SecurityGroupMember MEMBER ON MEMBER.User_ID = PROFILE.User_ID AND MEMBER.GroupName = @GroupName
    WHERE @IsMember = 1 AND MEMBER.User_ID IS NOT NULL
       OR @IsMember = 0 AND MEMBER.User_ID IS NULL AND PROFILE.Active = 1
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LIST_USERGROUPS @SortOrder varchar(100), @User_ID varchar(36), @IsMember int = 1 AS
BEGIN
    SET NOCOUNT ON
    SELECT SECURITY.GroupName AS [Group],
           SECURITY.Description
    INTO #Grid
    FROM SecurityGroup SECURITY LEFT JOIN SecurityGroupMember MEMBER ON MEMBER.GroupName = SECURITY.GroupName AND MEMBER.User_ID = @User_ID
    WHERE @IsMember = CASE WHEN MEMBER.User_ID IS NULL THEN 0 ELSE 1 END
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
