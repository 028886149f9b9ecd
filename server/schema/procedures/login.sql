-- What a workstation asks while it logs in.

CREATE PROCEDURE QORWKS_CLIENT_DBCONNECT AS
BEGIN
    SET NOCOUNT ON
    EXECUTE CLEAR_ABANDONED_LOCKS
    EXECUTE BEGIN_DAY
    DELETE FROM OrderAssignmentPayCodes WHERE Assignment_ID = 'A-' + RIGHT(CONVERT(varchar(10), @@SPID), 6) -- of an offer that an older connection of this number never saved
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
DECLARE @PrintsDossiers char(1) = '0', @SeesFlashReport char(1) = '0', @ChangesBilling char(1) = '0'
SELECT @PrintsDossiers = CONVERT(char(1), IsPrintDossier), @SeesFlashReport = CONVERT(char(1), IsDynamicsControl), @ChangesBilling = CONVERT(char(1), IsBillingEdit) FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser()
SELECT '1' AS Timecards, '0' AS BackOffice, '1' AS PrintInvoices, @ChangesBilling AS ReprintInvoices, @ChangesBilling AS RecastInvoices,
       '1' AS CareerInvoices, @PrintsDossiers AS PayrollReport, @PrintsDossiers AS PayrollExceptions, @SeesFlashReport AS FlashReport
GO

-- How many records wait for a user's approval. What has no owner is everybody's.
CREATE PROCEDURE user_notification_client @User_ID varchar(36) AS
SELECT COUNT(*) AS Pending FROM ApprovalQueue WHERE ISNULL(UserOwner, '') IN ('', @User_ID)
GO
