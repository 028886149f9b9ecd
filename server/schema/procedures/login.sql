-- What a workstation asks while it logs in.

-- Locks of connections that are gone would keep records closed for ever. Most logins see only their own connection: they
-- know no more than that a lock is older than the connection which bears its number now.
CREATE PROCEDURE QORWKS_CLIENT_DBCONNECT AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock
    WHERE EXISTS (SELECT * FROM master..sysprocesses WHERE CONVERT(varchar(30), spid) = Host_ID AND login_time > Lock_DateTime)
       OR HAS_PERMS_BY_NAME(NULL, NULL, 'VIEW SERVER STATE') = 1 AND Host_ID NOT IN (SELECT CONVERT(varchar(30), spid) FROM master..sysprocesses)
    EXECUTE CLEAR_ABANDONED_OFFERS
END
GO

-- Removes the locks of one user, or all.
CREATE PROCEDURE QORWKS_CLIENT_CLEAR_LOCKS @LockCount int = NULL OUTPUT, @User_ID varchar(128) = NULL AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock WHERE @User_ID IS NULL OR User_ID = @User_ID
    SET @LockCount = @@ROWCOUNT
    SELECT @LockCount AS LockCount, @User_ID AS User_ID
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
DECLARE @PrintsDossiers char(1) = '0'
SELECT @PrintsDossiers = CONVERT(char(1), IsPrintDossier) FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser()
SELECT '1' AS Timecards, '0' AS BackOffice, '1' AS PrintInvoices, '1' AS ReprintInvoices, '1' AS RecastInvoices,
       '1' AS CareerInvoices, @PrintsDossiers AS PayrollReport, @PrintsDossiers AS PayrollExceptions, '1' AS FlashReport
GO

-- How many records wait for a user's approval. What has no owner is everybody's.
CREATE PROCEDURE user_notification_client @User_ID varchar(36) AS
SELECT COUNT(*) AS Pending FROM ApprovalQueue WHERE ISNULL(UserOwner, '') IN ('', @User_ID)
GO
