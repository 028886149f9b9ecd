-- Your office: what it has to know before anybody can log in, and no screen offers. Fill in the values, then run this
-- once, after office.sql. Everything else is set up on the screens.

DECLARE @Company varchar(50), @Phone varchar(20), @State varchar(2), @BranchID varchar(6), @BranchName varchar(30),
        @User varchar(8), @FirstName varchar(15), @LastName varchar(20), @Password nvarchar(128), @Command varchar(200)
SELECT @Company = '',    -- on checks, invoices and published orders: Lone Star Staffing, Inc.
       @Phone = '',      -- on invoices and letters: (512) 555-0100
       @State = '',      -- where it works: TX
       @BranchID = '',   -- its first branch, in up to six letters and digits: AUS
       @BranchName = '', -- Austin
       @User = '',       -- who administers it, in up to eight letters and digits: PAULA
       @FirstName = '',
       @LastName = '',
       @Password = ''
IF '' IN (@Company, @Phone, @State, @BranchID, @BranchName, @User, @FirstName, @LastName, @Password)
BEGIN
    RAISERROR('Nothing was done: fill in all values at the top of new_office.sql first.', 16, 1)
    RETURN
END

IF NOT EXISTS (SELECT * FROM CodeGeoState WHERE StateCode = @State)
BEGIN
    RAISERROR('Nothing was done: %s is no state. Two letters name one, TX for Texas.', 16, 1, @State)
    RETURN
END
SET @State = UPPER(@State)

IF EXISTS (SELECT * FROM CFG_UserProfile)
BEGIN
    RAISERROR('Nothing was done: this office has begun already. "Administration" changes it.', 16, 1)
    RETURN
END

-- The login of its administrator. The embedded server has no account of its own yet, and gets "sa" with the same password.
SET XACT_ABORT ON
IF NOT EXISTS (SELECT * FROM master..syslogins WHERE sysadmin = 1)
BEGIN
    EXECUTE sp_addlogin 'sa', @Password
    EXECUTE ('sp_addsrvrolemember ''sa'', ''sysadmin''')
END
IF NOT EXISTS (SELECT * FROM master..syslogins WHERE name = @User) EXECUTE sp_addlogin @User, @Password
SET @Command = 'CREATE USER [' + @User + '] FOR LOGIN [' + @User + '] WITH DEFAULT_SCHEMA = dbo'
IF NOT EXISTS (SELECT * FROM sysusers WHERE name = @User) EXECUTE (@Command)
EXECUTE sp_addrolemember 'CALVANE_USER', @User
EXECUTE sp_addrolemember 'CALVANE_ADMINISTRATOR', @User
EXECUTE sp_addrolemember 'CALVANE_PAYROLL', @User
EXECUTE sp_addrolemember 'CALVANE_SSN', @User

BEGIN TRANSACTION
-- The company that pays, its ledger and the account of its checks. Further companies get rows like these.
INSERT INTO GL_CORPORATION (Corporation, Description) VALUES (1, @Company)
INSERT INTO GL_DEPARTMENT (Department, Description) VALUES (100, @BranchName)
INSERT INTO PR_TAX_GROUP (PRTaxGroupKey, CompanyName1, Corporation) VALUES ('MAIN', @Company, 1)
INSERT INTO PR_TAX_STATE (PRTaxGroupKey, StateCode, IsActive) VALUES ('MAIN', @State, 1)
INSERT INTO DYNAMICS_COMPANIES (Code, Description, IsDefault) VALUES ('MAIN', @Company, 1)
INSERT INTO CFG_BranchProfile (Branch_ID, Branch_Name, BranchNumber, PRTaxGroupKey, Department, Gross_Profit_Estimator, Phone)
VALUES (@BranchID, @BranchName, 100, 'MAIN', 100, 0.1125, REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(@Phone, '(', ''), ')', ''), '-', ''), '.', ''), ' ', ''))
INSERT INTO GL_CHECKBOOK (CheckbookKey, Description50, BranchKey, ACH_ActivateDD) VALUES ('PAYROLL', 'Payroll account', @BranchID, 1)

UPDATE QORSysConfig SET ValueString = @Company WHERE ConfigKey IN ('Calvane\BrandCaption', 'Calvane\Lintor\InvoiceName', 'Internet\Web\AuthorizedName')
UPDATE QORSysConfig SET ValueString = @Phone WHERE ConfigKey = 'Calvane\Lintor\InvoicePhoneFax'
UPDATE QORSysConfig SET ValueString = @State WHERE ConfigKey = 'CareerPlacement\DefaultStateUC'
-- Until a back office of your own pays and bills: this offers the run that is built in, "Total and Transfer" in an approved batch.
UPDATE QORSysConfig SET ValueString = '--PROOFINGPREVIEW' WHERE ConfigKey = 'Calvane\CommandLine'
-- A proof without errors is one report, not two.
UPDATE QORSysConfig SET ValueString = 'Yes' WHERE ConfigKey = 'TimecardManager\Proof\SuppressWarningReportIfNoError'
UPDATE CodeGeoState SET IsDefault = 1 WHERE StateCode = @State
UPDATE CodePRState SET IsDefault = 1 WHERE Code = @State
UPDATE CodePRStateUC SET IsDefault = 1 WHERE Code = @State
UPDATE USERROLE SET BranchKey = @BranchID
INSERT INTO USERROLEBRANCH (UserRoleKey, BranchKey) SELECT UserRoleKey, @BranchID FROM USERROLE

INSERT INTO CFG_UserProfile (User_ID, First_Name, Last_Name, Title, Branch_ID, LabelGroup, DefaultRoleTab, IsAdministrator, IsChangeRoles, IsPersonalRoles, IsPayrollEdit,
                             IsPayrollView, IsBillingEdit, IsBillingView, IsHistoryEdit, IsPrintDossier, IsPrintReporter, IsFullSSNVisible)
VALUES (@User, @FirstName, @LastName, 'Administrator', @BranchID, 'DEFAULT', 'Management', 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1)
INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES ('Everything', @User)
INSERT INTO PHYSICAL_SS_BRANCH_PRIVILEGE (UserKey, BranchKey) VALUES (@User, @BranchID)
COMMIT TRANSACTION
GO
