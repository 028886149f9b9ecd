-- What a workstation asks while it logs in.

-- Locks of connections that are gone would keep records closed for ever. Times tell nothing about them: clocks are set back.
-- What bears the number of this new connection is an older one's; about others most logins know nothing.
CREATE PROCEDURE QORWKS_CLIENT_DBCONNECT AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock
    WHERE Host_ID = CONVERT(varchar(30), @@SPID)
       OR HAS_PERMS_BY_NAME(NULL, NULL, 'VIEW SERVER STATE') = 1 AND Host_ID NOT IN (SELECT CONVERT(varchar(30), spid) FROM master..sysprocesses)
    EXECUTE CLEAR_ABANDONED_OFFERS
END
GO

-- Who holds records, and whether his connection has ended. That it hasn't is also said where one may not know.
CREATE PROCEDURE RECORD_LOCK_HOLDERS AS
SELECT User_ID, Host_ID, COUNT(*) AS Records, MIN(Lock_DateTime) AS Since,
       CASE WHEN HAS_PERMS_BY_NAME(NULL, NULL, 'VIEW SERVER STATE') = 1 AND Host_ID NOT IN (SELECT CONVERT(varchar(30), spid) FROM master..sysprocesses)
            THEN 1 ELSE 0 END AS IsGone
FROM CFG_Lock
GROUP BY User_ID, Host_ID
ORDER BY IsGone DESC, User_ID, Host_ID
GO

-- Removes the locks of one user, of one of his connections, or all.
CREATE PROCEDURE QORWKS_CLIENT_CLEAR_LOCKS @LockCount int = NULL OUTPUT, @User_ID varchar(128) = NULL, @Host_ID varchar(30) = NULL AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock WHERE (@User_ID IS NULL OR User_ID = @User_ID) AND (@Host_ID IS NULL OR Host_ID = @Host_ID)
    SET @LockCount = @@ROWCOUNT
    SELECT @LockCount AS LockCount, @User_ID AS User_ID, @Host_ID AS Host_ID
END
GO

-- Whether this build must be replaced now, and by which installer. An installer is stored as "<build>SETUP.EXE".
CREATE PROCEDURE QORWKS_CLIENT_UPDATER_STATUS @Build varchar(30) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Newest varchar(255), @Minimum varchar(255)
    SELECT @Newest = MAX(OSFileName) FROM QORSysWorkstationFiles WHERE OSFileName LIKE '[0-9][0-9]-%SETUP.EXE' AND OSFileName > @Build + 'SETUP.EXE'
    SELECT @Minimum = ValueString FROM QORSysConfig WHERE ConfigKey = 'Calvane\BuildMin'
    SELECT CASE WHEN @Newest IS NOT NULL AND @Build < @Minimum THEN '1' ELSE '0' END AS IsRequired, ISNULL(@Newest, '') AS Installer
END
GO

CREATE PROCEDURE QORLogAutoUpdate @ComputerName varchar(100), @Text varchar(8000) AS
INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier, SQLCommand) VALUES (@ComputerName, @Text)
GO

-- The payroll items of the menus, as "1" or "0".
CREATE PROCEDURE MENU_STATUS_BO AS
DECLARE @PrintsDossiers char(1) = '0', @SeesFlashReport char(1) = '0'
SELECT @PrintsDossiers = CONVERT(char(1), IsPrintDossier), @SeesFlashReport = CONVERT(char(1), IsDynamicsControl) FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser()
SELECT '1' AS Timecards, '0' AS BackOffice, '1' AS PrintInvoices, '1' AS ReprintInvoices, '1' AS RecastInvoices,
       '1' AS CareerInvoices, @PrintsDossiers AS PayrollReport, @PrintsDossiers AS PayrollExceptions, @SeesFlashReport AS FlashReport
GO

-- How many records wait for a user's approval. What has no owner is everybody's.
CREATE PROCEDURE user_notification_client @User_ID varchar(36) AS
SELECT COUNT(*) AS Pending FROM ApprovalQueue WHERE ISNULL(UserOwner, '') IN ('', @User_ID)
GO
