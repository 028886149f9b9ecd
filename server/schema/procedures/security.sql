-- Rights: what the login may open, change and see.

-- The login's level for every screen and named object.
CREATE PROCEDURE SECURITY_GET_OBJECTS AS
SELECT RTRIM(Object_ID) + ',' + CONVERT(varchar(1), dbo.RightTo(Object_ID)) AS ObjectLevel FROM SecurityObject ORDER BY 1
GO

-- A privilege is a named object on which the login has any access.
CREATE PROCEDURE QORSYS_SecurityCheck @ProcessName varchar(100) AS
SELECT CONVERT(char(1), dbo.MaySee(@ProcessName)) AS IsAllowed
GO

-- Branch security of one record: "1" when the user may see it. Records without a branch and tables without one pass.
CREATE PROCEDURE CHECK_NSP @TableName varchar(50), @User varchar(36), @Key varchar(50), @Res char(1) OUTPUT AS
SET @Res = 1 - dbo.IsHidden(@TableName, @User, @Key)
GO

CREATE PROCEDURE QORCOMBO_CFG_USERPROFILE AS
SELECT RTRIM(User_ID) + ' - ' + RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS UserItem
FROM CFG_UserProfile
WHERE IsVisible = 1 AND (ISNULL(Branch_ID, '') = '' OR Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches))
ORDER BY User_ID
GO

CREATE PROCEDURE SECURITY_BRANCH_HELPER @User_ID varchar(36), @Branch_ID varchar(6), @IsGranted int AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = @User_ID AND BranchKey = @Branch_ID
    IF @IsGranted = 1
        INSERT INTO PHYSICAL_SS_BRANCH_PRIVILEGE (UserKey, BranchKey) VALUES (@User_ID, @Branch_ID)
END
GO

-- Groups, their members and their objects. The values of OBJECTUPDATE are those that LOOKUP_SECURITY_GROUP_OBJECT gave.
CREATE PROCEDURE SECURITY_GROUP_HELPER @Action varchar(30), @Value1 varchar(100) = NULL, @Value2 varchar(100) = NULL, @Value3 varchar(100) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Role varchar(8)
    IF @Action = 'LIST'
        SELECT GroupName FROM SecurityGroup ORDER BY GroupName
    IF @Action = 'USERLIST'
        SELECT User_ID FROM SecurityGroupMember WHERE GroupName = @Value1 ORDER BY User_ID
    IF @Action = 'USERLISTMEMBERSHIP'
        SELECT GroupName FROM SecurityGroupMember WHERE User_ID = @Value1 ORDER BY GroupName
    IF @Action = 'USERADD' AND NOT EXISTS (SELECT * FROM SecurityGroupMember WHERE GroupName = @Value1 AND User_ID = @Value2)
        INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES (@Value1, @Value2)
    IF @Action = 'USERREMOVE'
        DELETE FROM SecurityGroupMember WHERE GroupName = @Value1 AND User_ID = @Value2
    IF @Action = 'OBJECTUPDATE'
    BEGIN
        DELETE FROM SecurityGroupObject WHERE GroupName = @Value1 AND Object_ID = @Value2
        INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel) VALUES (@Value1, @Value2, @Value3)
    END
    IF @Action = 'ADD'
    BEGIN
        INSERT INTO SecurityGroup (GroupName, Description) VALUES (@Value1, ISNULL(@Value2, ''))
        INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
        SELECT @Value1, Object_ID, AccessLevel FROM SecurityGroupObject WHERE GroupName = @Value3
    END
    IF @Action = 'REMOVE'
    BEGIN
        SELECT @Role = MIN(UserRoleKey) FROM USERROLE WHERE ScreenGroupKey = @Value1
        IF @Role IS NOT NULL
            RAISERROR('The role %s still gives this group to its users.', 16, 1, @Role)
        ELSE
            DELETE FROM SecurityGroup WHERE GroupName = @Value1
    END
END
GO

CREATE PROCEDURE SECURITY_REPORT_GROUPS AS
SELECT RIGHTS.GroupName AS [Group], OBJECT.ObjectType AS Type, OBJECT.Object_ID AS Object, OBJECT.Description,
       CASE RIGHTS.AccessLevel WHEN 0 THEN 'R/W/D' WHEN 1 THEN 'R/W' WHEN 2 THEN 'R' ELSE 'None' END AS Access
FROM SecurityGroupObject RIGHTS, SecurityObject OBJECT
WHERE OBJECT.Object_ID = RIGHTS.Object_ID
ORDER BY 1, 2, 3
GO

CREATE PROCEDURE SECURITY_REPORT_XREF AS
SELECT MEMBER.User_ID AS [User], RTRIM(PROFILE.First_Name) + ' ' + RTRIM(PROFILE.Last_Name) AS Name, MEMBER.GroupName AS [Group]
FROM SecurityGroupMember MEMBER, CFG_UserProfile PROFILE
WHERE PROFILE.User_ID = MEMBER.User_ID
ORDER BY 1, 3
GO
