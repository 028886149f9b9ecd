-- What a workstation asks while it logs in.

-- Locks of connections that are gone would keep records closed for ever.
CREATE PROCEDURE QORWKS_CLIENT_DBCONNECT AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock WHERE Host_ID NOT IN (SELECT CONVERT(varchar(30), spid) FROM master..sysprocesses)
END
GO

CREATE PROCEDURE QORWKS_CLIENT_CLEAR_LOCKS @LockCount int = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT @LockCount = COUNT(*) FROM CFG_Lock
    DELETE FROM CFG_Lock
    SELECT @LockCount AS LockCount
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

-- The payroll items of the main window, as "1" or "0": time cards, back office, three unused, career invoices,
-- payroll report, payroll exceptions, flash report.
CREATE PROCEDURE MENU_STATUS_BO AS
SELECT '1' AS Timecards, '0' AS BackOffice, '0' AS Unused3, '0' AS Unused4, '0' AS Unused5,
       '1' AS CareerInvoices, '1' AS PayrollReport, '1' AS PayrollExceptions, '1' AS FlashReport
GO

-- How many records wait for approval.
CREATE PROCEDURE user_notification_client @User_ID varchar(36) AS
SELECT (SELECT COUNT(*) FROM EmployeeMaster WHERE ApprovalPending IS NOT NULL)
     + (SELECT COUNT(*) FROM ContactMaster WHERE ApprovalPending IS NOT NULL)
     + (SELECT COUNT(*) FROM OrderMaster WHERE ApprovalPending IS NOT NULL) AS Pending
GO
