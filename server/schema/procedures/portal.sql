-- Accounts and letters of the portal, and the services that ask for complete records.

-- Ends the portal account of an employee, E, or a contact, C; the registration code opens a new one.
CREATE PROCEDURE LINQO_RESET_ACCOUNT @Kind char(1), @ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF @Kind = 'E'
    BEGIN
        UPDATE portal_accounts SET Employee_Is_Enabled = 0 WHERE Account_ID = (SELECT WebAccount FROM EmployeeMaster WHERE Employee_ID = @ID)
        UPDATE EmployeeMaster SET WebAccount = NULL WHERE Employee_ID = @ID
    END
    ELSE
    BEGIN
        UPDATE portal_accounts SET Contact_Is_Enabled = 0 WHERE Account_ID = (SELECT WebAccount FROM ContactMaster WHERE Contact_ID = @ID)
        UPDATE ContactMaster SET WebAccount = NULL WHERE Contact_ID = @ID
    END
END
GO

-- The portal fetches its letters here.
CREATE PROCEDURE portal_notifications_helper_employee_welcome @Site varchar(20), @Template varchar(20), @Employee varchar(8), @IsNew int AS
INSERT INTO PORTAL_LETTER (Site_ID, Employee_ID, Is_New) VALUES (@Site, @Employee, @IsNew)
GO

CREATE PROCEDURE portal_notifications_helper_contact_welcome @Site varchar(20), @Template varchar(20), @Contact varchar(8), @IsNew int AS
INSERT INTO PORTAL_LETTER (Site_ID, Contact_ID, Is_New) VALUES (@Site, @Contact, @IsNew)
GO

-- The time-sheet service takes only complete records.
CREATE PROCEDURE VEXTRA_REQUIREMENTS_EMPLOYEE @Employee varchar(8), @Name varchar(100) AS
SELECT CASE WHEN EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @Employee AND InternetSMTPEmail > '') THEN 'GOOD' ELSE @Name + ' has no e-mail address.' END
GO

CREATE PROCEDURE VEXTRA_REQUIREMENTS_CONTACT @Contact varchar(8), @Name varchar(100) AS
SELECT CASE WHEN EXISTS (SELECT * FROM ContactMaster WHERE Contact_ID = @Contact AND InternetSMTPEmail > '') THEN 'GOOD' ELSE @Name + ' has no e-mail address.' END
GO

CREATE PROCEDURE VEXTRA_REQUIREMENTS_DIVISION @Division varchar(8), @Name varchar(100) AS
SELECT CASE WHEN EXISTS (SELECT * FROM DivisionMaster WHERE Division_ID = @Division AND Address1 > '' AND PostalCode > '') THEN 'GOOD' ELSE @Name + ' has no complete address.' END
GO
