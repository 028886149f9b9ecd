-- Who lacks UNMASK reads the last four digits of a social security number, whatever he asks with. No column takes them back.
-- A column gets its mask while nothing hangs on it; an older database gets it here, too.
IF NOT EXISTS (SELECT * FROM sys.masked_columns WHERE object_id = OBJECT_ID('EmployeePRMaster'))
BEGIN
    DROP INDEX IF EXISTS EmployeePRMaster_Number ON EmployeePRMaster
    ALTER TABLE EmployeePRMaster ALTER COLUMN SocialSecurityNumber ADD MASKED WITH (FUNCTION = 'partial(0, "***-**-", 4)')
    ALTER TABLE EmployeePRMaster WITH NOCHECK ADD CHECK (SocialSecurityNumber NOT LIKE '%*%')
END
GO

IF NOT EXISTS (SELECT * FROM sys.masked_columns WHERE object_id = OBJECT_ID('EmployeeToldNumber'))
BEGIN
    ALTER TABLE EmployeeToldNumber ALTER COLUMN SocialSecurityNumber ADD MASKED WITH (FUNCTION = 'partial(0, "*****", 4)')
    ALTER TABLE EmployeeToldNumber WITH NOCHECK ADD CHECK (SocialSecurityNumber NOT LIKE '%*%')
END
GO

IF NOT EXISTS (SELECT * FROM sys.masked_columns WHERE object_id = OBJECT_ID('PRHist'))
BEGIN
    ALTER TABLE PRHist ALTER COLUMN EMSSN ADD MASKED WITH (FUNCTION = 'partial(0, "*****", 4)')
    ALTER TABLE PRHist WITH NOCHECK ADD CHECK (EMSSN NOT LIKE '%*%')
END
GO

IF NOT EXISTS (SELECT * FROM sys.masked_columns WHERE object_id = OBJECT_ID('CFG_UserProfile'))
BEGIN
    ALTER TABLE CFG_UserProfile ALTER COLUMN Social_Security_Number ADD MASKED WITH (FUNCTION = 'partial(0, "*****", 4)')
    ALTER TABLE CFG_UserProfile WITH NOCHECK ADD CHECK (Social_Security_Number NOT LIKE '%*%')
END
GO
