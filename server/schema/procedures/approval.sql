-- Records that wait for approval, and employees who may be entered twice.

-- '*' shows what waits for all users. What has no owner is everybody's.
CREATE PROCEDURE GRID_SANCTRA @SortOrder varchar(100), @User_ID varchar(36) = '*' AS
BEGIN
    SET NOCOUNT ON
    SELECT Type, Status, Name, Since, UserOwner AS Owner, Employee_ID AS [Employee ID], Contact_ID AS [Contact ID], Order_ID AS [Order ID]
    INTO #Grid FROM ApprovalQueue WHERE @User_ID = '*' OR ISNULL(UserOwner, '') IN ('', @User_ID)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Others who bear the name, also the other way round, or have the telephone number or e-mail address of this employee.
CREATE PROCEDURE GRID_vwEmpDuplicates @SortOrder varchar(100), @Last_Name varchar(25), @First_Name varchar(20), @Employee_ID char(8) = NULL, @ShowBoth bit = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           EM.Address1 AS Address,
           EM.City + ', ' + EM.StateCode AS City,
           EM.Phone,
           EM.MobilePhone AS Cell,
           EM.InternetSMTPEmail AS [Email Address],
           CASE WHEN EM.ApprovalPending IS NULL THEN 'Yes' ELSE 'No' END AS Approved,
           EM.Employee_ID AS [Employee ID],
           EM.Employee_ID AS [Employee Key]
    INTO #Grid
    FROM EmployeeMaster EM LEFT JOIN EmployeeMaster OWN ON OWN.Employee_ID = @Employee_ID
    WHERE EM.Employee_ID <> ISNULL(@Employee_ID, '')
      AND (@ShowBoth = 1 OR EM.ApprovalPending IS NULL)
      AND (EM.Last_Name = @Last_Name AND LEFT(EM.First_Name, 1) = LEFT(@First_Name, 1)
           OR EM.Last_Name = @First_Name AND EM.First_Name = @Last_Name
           OR EM.Phone <> '' AND EM.Phone = OWN.Phone
           OR EM.MobilePhone <> '' AND EM.MobilePhone = OWN.MobilePhone
           OR EM.InternetSMTPEmail <> '' AND EM.InternetSMTPEmail = OWN.InternetSMTPEmail)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- How many other employees have this social security number.
CREATE PROCEDURE ExistEmployeeSSN @Number varchar(11), @Employee_ID varchar(8) AS
SELECT COUNT(*) AS Others FROM EmployeePRMaster
WHERE REPLACE(SocialSecurityNumber, '-', '') = REPLACE(@Number, '-', '') AND Employee_ID <> @Employee_ID
GO

-- Somebody who was there already has entered himself anew: the new record goes into the old one. Where he can be reached is
-- taken from the new one; of all else, what the old one doesn't have.
CREATE PROCEDURE QOREM_MERGE_SANCTRA @New_ID char(8), @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    UPDATE EmployeeMaster
    SET Address1 = CASE WHEN NEW.Address1 <> '' THEN NEW.Address1 ELSE EM.Address1 END, Address2 = CASE WHEN NEW.Address1 <> '' THEN NEW.Address2 ELSE EM.Address2 END,
        PostalCode = CASE WHEN NEW.Address1 <> '' THEN NEW.PostalCode ELSE EM.PostalCode END,
        PostalCodePlus = CASE WHEN NEW.Address1 <> '' THEN NEW.PostalCodePlus ELSE EM.PostalCodePlus END,
        GeoLocationKey = CASE WHEN NEW.Address1 <> '' THEN NEW.GeoLocationKey ELSE EM.GeoLocationKey END,
        Phone = ISNULL(NULLIF(NEW.Phone, ''), EM.Phone), MobilePhone = ISNULL(NULLIF(NEW.MobilePhone, ''), EM.MobilePhone),
        InternetSMTPEmail = ISNULL(NULLIF(NEW.InternetSMTPEmail, ''), EM.InternetSMTPEmail)
    FROM EmployeeMaster EM, EmployeeMaster NEW WHERE EM.Employee_ID = @Employee_ID AND NEW.Employee_ID = @New_ID

    -- One row a person.
    UPDATE EmployeeApplication SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND NOT EXISTS (SELECT * FROM EmployeeApplication WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeeAvailability SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND NOT EXISTS (SELECT * FROM EmployeeAvailability WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeeTestScore SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND NOT EXISTS (SELECT * FROM EmployeeTestScore WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeePRMaster SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND NOT EXISTS (SELECT * FROM EmployeePRMaster WHERE Employee_ID = @Employee_ID)
    UPDATE Biography SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND NOT EXISTS (SELECT * FROM Biography WHERE Employee_ID = @Employee_ID)
    IF EXISTS (SELECT * FROM Resume WHERE Employee_ID = @New_ID)
        DELETE FROM Resume WHERE Employee_ID = @Employee_ID
    UPDATE Resume SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID

    -- Many rows a person, each thing once.
    UPDATE EmployeeSkill SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID AND Skill_ID NOT IN (SELECT Skill_ID FROM EmployeeSkill WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeeCredentials SET Employee_ID = @Employee_ID
    WHERE Employee_ID = @New_ID AND Credential_ID NOT IN (SELECT Credential_ID FROM EmployeeCredentials WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeeAssignmentRequirements SET Employee_ID = @Employee_ID
    WHERE Employee_ID = @New_ID AND Assignment_Requirement NOT IN (SELECT Assignment_Requirement FROM EmployeeAssignmentRequirements WHERE Employee_ID = @Employee_ID)
    UPDATE portal_jobs_applied SET Employee_ID = @Employee_ID
    WHERE Employee_ID = @New_ID AND Order_ID NOT IN (SELECT Order_ID FROM portal_jobs_applied WHERE Employee_ID = @Employee_ID)
    UPDATE EmployeeEducation SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID
    UPDATE EmployeePastEmployer SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID
    UPDATE ResumeStatus SET EmployeeKey = @Employee_ID WHERE EmployeeKey = @New_ID
    UPDATE OrderAssignment SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID
    UPDATE History SET Employee_ID = @Employee_ID WHERE Employee_ID = @New_ID
    UPDATE Planner SET EmployeeKey = @Employee_ID WHERE EmployeeKey = @New_ID
    EXECUTE DELETE_EMPLOYEE @New_ID
    COMMIT TRANSACTION
END
GO
