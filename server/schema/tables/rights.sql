-- What logins may write. Whoever works with the client belongs to CALVANE_USER, an administrator to both roles. What decides
-- over people's rights, the office's settings and the programs of its workstations is written by administrators alone;
-- others reach their own part of it through procedures, which may do more than who calls them.

CREATE ROLE CALVANE_USER
CREATE ROLE CALVANE_ADMINISTRATOR
GRANT SELECT ON SCHEMA::dbo TO CALVANE_USER
GO

DECLARE @Name varchar(128), @Role varchar(30)
SELECT @Name = MIN(name) FROM sysobjects WHERE type IN ('U', 'P', 'FN')
WHILE @Name IS NOT NULL
BEGIN
    SET @Role = CASE WHEN @Name IN ('CFG_BranchProfile', 'CFG_Configuration', 'CFG_UserProfile', 'PHYSICAL_SS_BRANCH_PRIVILEGE', 'QORSysConfig', 'QORSysWorkstationFiles',
                                    'SecurityGroup', 'SecurityGroupMember', 'SecurityGroupObject', 'SecurityObject', 'USERROLE', 'USERROLEBRANCH',
                                    'BINARY_WSF_MERGE_ROW', 'QORConfigWriteString', 'QORSetBinaryFile', 'QORUpLoad', 'SECURITY_BRANCH_HELPER', 'SECURITY_GROUP_HELPER')
                     THEN 'CALVANE_ADMINISTRATOR' ELSE 'CALVANE_USER' END
    IF EXISTS (SELECT * FROM sysobjects WHERE name = @Name AND type = 'U')
        EXECUTE ('GRANT INSERT, UPDATE, DELETE ON [' + @Name + '] TO ' + @Role)
    ELSE
        EXECUTE ('GRANT EXECUTE ON [' + @Name + '] TO ' + @Role)
    SELECT @Name = MIN(name) FROM sysobjects WHERE type IN ('U', 'P', 'FN') AND name > @Name
END
GO
