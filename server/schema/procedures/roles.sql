-- Rights of new screens and reports, and the roles of Windows logins.

-- New screens and reports become objects; the group Everything may use them, the others not yet.
CREATE PROCEDURE SECURITY_RECONCILE AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM SecurityGroupMember WHERE User_ID NOT IN (SELECT User_ID FROM CFG_UserProfile)
    INSERT INTO SecurityObject (Object_ID, Description)
    SELECT ScreenID, MIN(Description) FROM CFG_ScreenSequence WHERE ScreenID NOT IN (SELECT Object_ID FROM SecurityObject) GROUP BY ScreenID
    INSERT INTO SecurityObject (Object_ID, ObjectType, Description)
    SELECT Report_Number, 'Report', MIN(Title) FROM CFG_Reports WHERE Report_Number NOT IN (SELECT Object_ID FROM SecurityObject) GROUP BY Report_Number
    INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
    SELECT 'Everything', Object_ID, CASE ObjectType WHEN 'Report' THEN 1 ELSE 0 END FROM SecurityObject
    WHERE Object_ID NOT IN (SELECT Object_ID FROM SecurityGroupObject WHERE GroupName = 'Everything')
      AND EXISTS (SELECT * FROM SecurityGroup WHERE GroupName = 'Everything')
END
GO

-- After a Windows login: the role becomes the user's profile, group and branches. From there on all logins are alike.
CREATE PROCEDURE SECURITY_APPLY_ROLE @UserRoleKey varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @User varchar(36), @Group varchar(128)
    SET @User = dbo.LoginUser()
    SELECT @Group = LoginGroup FROM USERROLE WHERE UserRoleKey = @UserRoleKey
    IF ISNULL(IS_MEMBER(@Group), 0) = 0
    BEGIN
        RAISERROR('This login may not take the role %s.', 16, 1, @UserRoleKey)
        RETURN
    END
    BEGIN TRANSACTION
    IF NOT EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = @User)
        INSERT INTO CFG_UserProfile (User_ID, First_Name, Last_Name) VALUES (@User, '', @User)
    UPDATE CFG_UserProfile
    SET Branch_ID = R.BranchKey, LabelGroup = R.LabelGroup, DefaultRoleTab = R.DefaultRoleTab, IsPersonalRoles = R.IsPersonalRole,
        IsAdministrator = R.IsAdministrator, IsWebPublisher = R.IsWebPublisher, IsPrintDossier = R.IsPrintDossier, IsPrintReporter = R.IsPrintReporter,
        IsPayrollEdit = R.IsPayrollEdit, IsPayrollView = R.IsPayrollView, IsBillingEdit = R.IsBillingEdit, IsBillingView = R.IsBillingView,
        IsTallyrowEdit = R.IsTallyrowEdit, IsTallyrowStatus = R.IsTallyrowStatus, IsHistoryEdit = R.IsHistoryEdit, IsLogViewable = R.IsLogViewable,
        IsDynamicsControl = R.IsDynamicsControl, IsEnhancedInvoicing = R.IsEnhancedInvoicing, IsInternetPasswordEdit = R.IsInternetPasswordEdit,
        IsAutoUpdate = R.IsAutoUpdate, IsFullSSNVisible = R.IsFullSSNVisible, IsChangeRoles = R.IsChangeRoles,
        IsBackgroundCheckRequestAllowed = R.IsBackgroundCheckRequestAllowed, IsBackgroundCheckResultsAllowed = R.IsBackgroundCheckResultsAllowed,
        IsTwitterUser = R.IsTwitterUser, PrePayrollOnly = R.PrePayrollOnly, IsACAFeeEdit = R.IsACAFeeEdit, IsCommission = R.IsCommission,
        IsCommAllowed = R.IsCommAllowed, IsUtilityAllowed = R.IsUtilityAllowed
    FROM CFG_UserProfile, USERROLE R
    WHERE CFG_UserProfile.User_ID = @User AND R.UserRoleKey = @UserRoleKey
    DELETE FROM SecurityGroupMember WHERE User_ID = @User
    INSERT INTO SecurityGroupMember (GroupName, User_ID) SELECT ScreenGroupKey, @User FROM USERROLE WHERE UserRoleKey = @UserRoleKey
    DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = @User
    INSERT INTO PHYSICAL_SS_BRANCH_PRIVILEGE (UserKey, BranchKey)
    SELECT @User, BranchKey FROM USERROLEBRANCH WHERE UserRoleKey = @UserRoleKey AND IsAccessList = 1
    COMMIT TRANSACTION
END
GO
