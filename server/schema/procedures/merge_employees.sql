-- Somebody who was there already has entered himself anew: all that hangs on the new record goes to the old one.

-- Two rows of one thing, the old one's and the new one's, become the old one's: what the first has to say, and where it says
-- nothing, the other. @Same names the thing in a table with several rows a person ('OLD.Credential_ID = NEW.Credential_ID'),
-- @First is NEW or OLD. @Only limits the columns, @Except leaves some out ('Phone,Residence%').
CREATE PROCEDURE FillEmployeeRow @Table varchar(128), @Owner varchar(128), @Same varchar(500), @New_ID char(8), @Employee_ID char(8), @First char(3), @Only varchar(1000) = '%', @Except varchar(1000) = '' AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Values varchar(max), @Then char(3) = CASE @First WHEN 'NEW' THEN 'OLD' ELSE 'NEW' END
    SELECT @Values = STRING_AGG(CONVERT(varchar(max), COLUMN_NAME) + ' = '
                     + CASE WHEN DATA_TYPE = 'bit' THEN 'CASE WHEN ' + @First + '.' + COLUMN_NAME + ' = 1 THEN 1 ELSE ' + @Then + '.' + COLUMN_NAME + ' END'
                            WHEN DATA_TYPE IN ('char', 'varchar') THEN 'ISNULL(NULLIF(' + @First + '.' + COLUMN_NAME + ', ''''), ' + @Then + '.' + COLUMN_NAME + ')'
                            WHEN DATA_TYPE IN ('int', 'money', 'decimal') THEN 'ISNULL(NULLIF(' + @First + '.' + COLUMN_NAME + ', 0), ' + @Then + '.' + COLUMN_NAME + ')'
                            ELSE 'ISNULL(' + @First + '.' + COLUMN_NAME + ', ' + @Then + '.' + COLUMN_NAME + ')' END, ', ')
    FROM INFORMATION_SCHEMA.COLUMNS
    WHERE TABLE_NAME = @Table AND COLUMN_NAME <> @Owner AND COLUMNPROPERTY(OBJECT_ID(@Table), COLUMN_NAME, 'IsIdentity') = 0
      AND EXISTS (SELECT * FROM STRING_SPLIT(@Only, ',') WHERE COLUMN_NAME LIKE value)
      AND NOT EXISTS (SELECT * FROM STRING_SPLIT(@Except, ',') WHERE COLUMN_NAME LIKE value)
    SET @Values = 'UPDATE OLD SET ' + @Values + ' FROM ' + @Table + ' OLD, ' + @Table + ' NEW WHERE OLD.' + @Owner + ' = ' + QUOTENAME(@Employee_ID, '''')
                + ' AND NEW.' + @Owner + ' = ' + QUOTENAME(@New_ID, '''') + ' AND ' + @Same
    EXECUTE (@Values)
END
GO

-- The rows of a table in which somebody has each thing once.
CREATE PROCEDURE MoveEmployeeRows @Table varchar(128), @Owner varchar(128), @Same varchar(500), @New_ID char(8), @Employee_ID char(8), @First char(3) = 'NEW' AS
BEGIN
    SET NOCOUNT ON
    EXECUTE FillEmployeeRow @Table, @Owner, @Same, @New_ID, @Employee_ID, @First
    DECLARE @Moves varchar(max) = 'DELETE NEW FROM ' + @Table + ' NEW, ' + @Table + ' OLD WHERE OLD.' + @Owner + ' = ' + QUOTENAME(@Employee_ID, '''')
                                + ' AND NEW.' + @Owner + ' = ' + QUOTENAME(@New_ID, '''') + ' AND ' + @Same
                                + ' UPDATE ' + @Table + ' SET ' + @Owner + ' = ' + QUOTENAME(@Employee_ID, '''') + ' WHERE ' + @Owner + ' = ' + QUOTENAME(@New_ID, '''')
    EXECUTE (@Moves)
END
GO

-- What he tells today holds: where he lives, what he wants, what he can do. What the office knows about him holds against it:
-- his name, his owner, his payroll.
CREATE PROCEDURE QOREM_MERGE_SANCTRA @New_ID char(8), @Employee_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF dbo.RightTo('EM01') > 1 THROW 50000, 'You are not allowed to change employees.', 1
    IF dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), @New_ID) + dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), @Employee_ID) > 0
        THROW 50000, 'One of the two employees belongs to another branch.', 1
    IF @New_ID = @Employee_ID OR (SELECT COUNT(*) FROM EmployeeMaster WHERE Employee_ID IN (@New_ID, @Employee_ID)) < 2
        THROW 50000, 'One of the two employees is no longer there.', 1
    -- His checks and approved hours would become somebody else's.
    IF NOT EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser() AND IsPayrollEdit = 1)
       AND (EXISTS (SELECT * FROM PRHist WHERE EmployeeKey = @New_ID)
            OR EXISTS (SELECT * FROM AIM_Timecard SLIP INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey
                       WHERE SLIP.EmployeeKey = @New_ID AND HEAD.PayrollStatus = '1'))
        THROW 50000, 'You are not allowed to merge somebody who has checks or approved hours. Payroll moves the check history first.', 1
    BEGIN TRANSACTION

    -- An address moves whole. That of his residence stays once he is paid, since his taxes follow from it.
    IF EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @New_ID AND Address1 <> '')
    BEGIN
        UPDATE EmployeeMaster SET Address2 = NULL, PostalCodePlus = NULL WHERE Employee_ID = @Employee_ID
        EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'NEW', 'Address_,PostalCode%,GeoLocationKey'
    END
    IF EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @New_ID AND ResidenceAddress1 <> '')
       AND NOT EXISTS (SELECT * FROM EmployeePRMaster WHERE Employee_ID = @Employee_ID)
    BEGIN
        UPDATE EmployeeMaster SET ResidenceAddress2 = NULL, ResidencePostalCodePlus = NULL WHERE Employee_ID = @Employee_ID
        EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'NEW', 'Residence%'
    END
    EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'NEW', 'Phone,MobilePhone,SMSCarrier,InternetSMTPEmail'
    IF EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @Employee_ID AND ISNULL(EmergencyContact_Last_Name, '') = '')
        EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'OLD', 'EmergencyContact%'
    UPDATE OLD
    SET Phone2Label = CASE WHEN OLD.Phone2 <> '' THEN OLD.Phone2Label ELSE NEW.Phone2Label END, Phone3Label = CASE WHEN OLD.Phone3 <> '' THEN OLD.Phone3Label ELSE NEW.Phone3Label END,
        UserDefined4Label = CASE WHEN OLD.UserDefined4 <> '' THEN OLD.UserDefined4Label ELSE NEW.UserDefined4Label END,
        UserDefined5Label = CASE WHEN OLD.UserDefined5 <> '' THEN OLD.UserDefined5Label ELSE NEW.UserDefined5Label END
    FROM EmployeeMaster OLD, EmployeeMaster NEW WHERE OLD.Employee_ID = @Employee_ID AND NEW.Employee_ID = @New_ID
    -- All else that the office doesn't know yet, but for: what it decides itself; what has moved above; accounts; what is kept from other tables.
    EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'OLD', '%',
                            'EmployeeNumber,First_Name,Last_Name,Status,Branch_ID,UserOwner,Classification,Hot%,ApprovalPending%,Residence%,Address_,PostalCode%,GeoLocationKey,City,StateCode,County,Country,EmergencyContact%,%Label,Web%,InternetPassword,TempBuddyId,DynamicsKey,IsManage%,Service_Area,Specialty,Assignment%,CALC%,HoursAvailable,Create%,Modify%'
    IF EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @Employee_ID AND ISNULL(WebAccount, 0) = 0)
    BEGIN -- else he has two accounts at the portal, and the older one stays
        EXECUTE FillEmployeeRow 'EmployeeMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'NEW', 'Web%,InternetPassword'
        UPDATE EmployeeMaster SET WebAccount = NULL WHERE Employee_ID = @New_ID
    END

    -- Who has married is asked for by the new name.
    DECLARE @Comment varchar(200), @Since datetime
    SELECT @Comment = 'Entered anew as ' + RTRIM(NEW.First_Name) + ' ' + RTRIM(NEW.Last_Name) + ', and merged into this record', @Since = NEW.CreateDatetime
    FROM EmployeeMaster NEW, EmployeeMaster OLD WHERE NEW.Employee_ID = @New_ID AND OLD.Employee_ID = @Employee_ID AND NEW.Last_Name <> OLD.Last_Name
    IF @Comment <> '' EXECUTE HISTORY_INSERT @EventCode = '?', @Comment = @Comment, @ActualDateTime = @Since, @EmployeeKey = @Employee_ID

    -- One row a person.
    EXECUTE MoveEmployeeRows 'EmployeeApplication', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeAvailability', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeTestScore', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeInterviewSummary', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'Biography', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'Resume', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'ONBOARDING_REQUESTS', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID
    UPDATE AIM_Timecard SET EmployeeKey = @Employee_ID WHERE EmployeeKey = @New_ID -- whoever has hours keeps his payroll record
    EXECUTE MoveEmployeeRows 'EmployeePRMaster', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID, 'OLD'
    EXECUTE MoveEmployeeRows 'EmployeeToldNumber', 'Employee_ID', '1 = 1', @New_ID, @Employee_ID

    -- Many rows a person, each thing once.
    EXECUTE MoveEmployeeRows 'EmployeeServiceArea', 'Employee_ID', 'OLD.Service_Area = NEW.Service_Area', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeSpecialty', 'EmployeeKey', 'OLD.SpecialtyCode = NEW.SpecialtyCode', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeSkill', 'Employee_ID', 'OLD.Skill_ID = NEW.Skill_ID', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeCredentials', 'Employee_ID', 'OLD.Credential_ID = NEW.Credential_ID', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeAssignmentRequirements', 'Employee_ID', 'OLD.Assignment_Requirement = NEW.Assignment_Requirement', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeeInterview', 'Employee_ID', 'OLD.Question_ID = NEW.Question_ID', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EMPLOYEE_MICRO_AVAILABILITY', 'Employee_ID', 'OLD.Start_Date = NEW.Start_Date', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'EmployeePRState', 'Employee_ID', 'OLD.StateCode = NEW.StateCode', @New_ID, @Employee_ID, 'OLD'
    EXECUTE MoveEmployeeRows 'EmployeePRLocal', 'Employee_ID', 'OLD.LocalCode = NEW.LocalCode', @New_ID, @Employee_ID, 'OLD'
    EXECUTE MoveEmployeeRows 'HEALTHCARE_EMPLOYEE_SUMMARIES', 'Employee_ID',
                             'OLD.Tax_Group = NEW.Tax_Group AND OLD.IsCombinedTaxGroups = NEW.IsCombinedTaxGroups AND OLD.ACA_Report_Period = NEW.ACA_Report_Period',
                             @New_ID, @Employee_ID, 'OLD'
    EXECUTE MoveEmployeeRows 'ResumeStatus', 'EmployeeKey', 'OLD.OrderKey = NEW.OrderKey', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'portal_jobs_applied', 'Employee_ID', 'OLD.Order_ID = NEW.Order_ID', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'ZMDetail', 'Employee_ID', 'OLD.ZentraMATCHKey = NEW.ZentraMATCHKey', @New_ID, @Employee_ID, 'OLD'
    EXECUTE MoveEmployeeRows 'ZMResponse', 'Employee_ID', 'OLD.ZentraMATCHKey = NEW.ZentraMATCHKey', @New_ID, @Employee_ID
    EXECUTE MoveEmployeeRows 'ZMColumnData', 'Employee_ID', 'OLD.ZentraMATCHKey = NEW.ZentraMATCHKey AND OLD.Column_Number = NEW.Column_Number', @New_ID, @Employee_ID, 'OLD'

    -- All other rows that name him go along as they are, whatever tables there may be.
    DECLARE @Moves varchar(max)
    SELECT @Moves = STRING_AGG(CONVERT(varchar(max), 'UPDATE ') + C.TABLE_NAME + ' SET ' + C.COLUMN_NAME + ' = ' + QUOTENAME(@Employee_ID, '''') + ' WHERE ' + C.COLUMN_NAME + ' = ' + QUOTENAME(@New_ID, ''''), ' ')
    FROM INFORMATION_SCHEMA.COLUMNS C INNER JOIN INFORMATION_SCHEMA.TABLES T ON T.TABLE_NAME = C.TABLE_NAME
    WHERE T.TABLE_TYPE = 'BASE TABLE' AND C.COLUMN_NAME IN ('Employee_ID', 'EmployeeKey') AND C.TABLE_NAME <> 'EmployeeMaster'
    EXECUTE (@Moves)
    UPDATE ContactMaster SET Person_ID = @Employee_ID WHERE Person_ID = @New_ID
    UPDATE HISTORY_SYSTEM SET RecordKey = @Employee_ID WHERE Context = 'EM' AND RecordKey = @New_ID
    UPDATE ATTACHMENTS SET Context_ID = @Employee_ID + SUBSTRING(Context_ID, 9, 50) WHERE Type = 'ECR' AND LEFT(Context_ID, 8) = @New_ID
    UPDATE ONBOARDING_INBOUND_OBJECTS SET Inbound_Filename = @Employee_ID + SUBSTRING(Inbound_Filename, 9, 255)
    WHERE LEFT(Inbound_Filename, 8) = @New_ID AND @Employee_ID + SUBSTRING(Inbound_Filename, 9, 255) NOT IN (SELECT Inbound_Filename FROM ONBOARDING_INBOUND_OBJECTS)
    UPDATE NEW SET ComponentKey = @Employee_ID
    FROM QORCustomFieldValues NEW
    WHERE ComponentKey = @New_ID AND (ComponentID LIKE 'EM%' OR ComponentID LIKE 'EN%')
      AND NOT EXISTS (SELECT * FROM QORCustomFieldValues OLD WHERE OLD.ComponentID = NEW.ComponentID AND OLD.ComponentKey = @Employee_ID)

    -- His master repeats the codes of these rows in one text.
    UPDATE EmployeeMaster
    SET Service_Area = ISNULL((SELECT STRING_AGG(Service_Area, '/') FROM EmployeeServiceArea WHERE Employee_ID = @Employee_ID HAVING SUM(LEN(Service_Area) + 1) <= 51), Service_Area),
        Specialty = ISNULL((SELECT STRING_AGG(SpecialtyCode, '/') FROM EmployeeSpecialty WHERE EmployeeKey = @Employee_ID HAVING SUM(LEN(SpecialtyCode) + 1) <= 51), Specialty)
    WHERE Employee_ID = @Employee_ID

    EXECUTE DELETE_EMPLOYEE @New_ID
    COMMIT TRANSACTION
END
GO
