-- What logins may write. Whoever works with the client belongs to CALVANE_USER, an administrator to both roles. Only
-- administrators write what their desk keeps: people's rights, settings, codes, and the programs of the workstations.
-- Others reach their own part of it through procedures, which may do more than who calls them.

CREATE ROLE CALVANE_USER
CREATE ROLE CALVANE_ADMINISTRATOR
GRANT SELECT ON SCHEMA::dbo TO CALVANE_USER
GO

DECLARE @Name varchar(128), @Role varchar(30)
SELECT @Name = MIN(name) FROM sysobjects WHERE type IN ('U', 'P', 'FN')
WHILE @Name IS NOT NULL
BEGIN
    SET @Role = 'CALVANE_USER'
    IF @Name IN ('CFG_BranchProfile', 'CFG_Configuration', 'CFG_Domain', 'CFG_EmployeeInterview', 'CFG_Reports', 'CFG_ScreenSequence', 'CFG_UserProfile',
                 'QORSysConfig', 'QORSysWorkstationFiles', 'ResumeLex', 'USERROLE', 'USERROLEBRANCH',
                 'ChartToServiceArea', 'ContactEventMaster', 'Ferrow_MultiChoice', 'JobBillCode', 'JobBillRate', 'SkillToChart', 'WCCode', 'WCPolicy', 'WCRate',
                 'BINARY_WSF_MERGE_ROW', 'CopyJobBillRate', 'QORConfigWriteString', 'QORSetBinaryFile', 'QORUpLoad', 'SECURITY_BRANCH_HELPER', 'SECURITY_GROUP_HELPER')
       OR @Name LIKE 'SecurityGroup%' OR @Name LIKE 'SecurityObject%' OR @Name LIKE 'PHYSICAL%'
       OR @Name LIKE 'IO[_]%' OR @Name LIKE 'HEALTHCARE[_]HC_[_]REASONS'
       OR @Name LIKE 'Code[^_]%' AND @Name NOT IN ('CodeGeoLocation', 'CodeRMInvoiceFormat') -- a new place, an invoice's paper
        SET @Role = 'CALVANE_ADMINISTRATOR'
    IF EXISTS (SELECT * FROM sysobjects WHERE name = @Name AND type = 'U')
        EXECUTE ('GRANT INSERT, UPDATE, DELETE ON [' + @Name + '] TO ' + @Role)
    ELSE
        EXECUTE ('GRANT EXECUTE ON [' + @Name + '] TO ' + @Role)
    SELECT @Name = MIN(name) FROM sysobjects WHERE type IN ('U', 'P', 'FN') AND name > @Name
END
GO
