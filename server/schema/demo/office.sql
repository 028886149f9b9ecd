-- The people of the demo's office. The login "demo" may do everything; the others show what a recruiter and others see.

INSERT INTO CFG_UserProfile (User_ID, First_Name, Last_Name, Title, Branch_ID, DefaultRoleTab, Phone, InternetSMTPEmail, IsAdministrator, IsChangeRoles, IsPersonalRoles, IsPayrollEdit, IsPayrollView, IsBillingEdit, IsBillingView, IsACAFeeEdit, IsEnhancedInvoicing, IsHistoryEdit, IsPrintDossier, IsPrintReporter, IsWebPublisher, IsInternetPasswordEdit, IsFullSSNVisible, IsBackgroundCheckRequestAllowed, IsBackgroundCheckResultsAllowed, IsTallyrowEdit, IsTallyrowStatus, IsLogViewable) VALUES
    ('demo', 'Dana', 'Meyer', 'Branch Manager', 'CHI', 'Service', '3125550101', 'dmeyer@example.com', 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1),
    ('ANNA', 'Anna', 'Keller', 'Senior Recruiter', 'CHI', 'Service', '3125550102', 'akeller@example.com', 0, 1, 0, 0, 0, 0, 1, 0, 0, 1, 1, 1, 0, 0, 0, 0, 0, 1, 0, 0),
    ('BOB', 'Robert', 'Alvarez', 'Recruiter', 'SCH', 'Service', '8475550113', 'ralvarez@example.com', 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0),
    ('CARLA', 'Carla', 'Jensen', 'Account Executive', 'NAP', 'Sales', '6305550124', 'cjensen@example.com', 0, 1, 0, 0, 0, 1, 1, 0, 0, 0, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0),
    ('DAVID', 'David', 'Okafor', 'Account Executive', 'MKE', 'Sales', '4145550155', 'dokafor@example.com', 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0),
    ('ERIN', 'Erin', 'Walsh', 'Payroll Specialist', 'CHI', 'Accounting', '3125550106', 'ewalsh@example.com', 0, 0, 0, 1, 1, 1, 1, 1, 1, 0, 1, 1, 0, 0, 1, 0, 0, 1, 1, 0),
    ('FRANK', 'Frank', 'Nowak', 'Recruiter', 'JOL', 'Service', '8155550137', 'fnowak@example.com', 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0),
    ('GRACE', 'Grace', 'Lindholm', 'Front Desk', 'CHI', 'Reception', '3125550108', 'glindholm@example.com', 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0)
GO

-- Who administers the server.
EXECUTE sp_addlogin 'sa', 'demo'
EXECUTE sp_addsrvrolemember 'sa', 'sysadmin'
GO

DECLARE @User varchar(36)
SELECT @User = MIN(User_ID) FROM CFG_UserProfile
WHILE @User IS NOT NULL
BEGIN
    EXECUTE sp_addlogin @User, 'demo'
    EXECUTE sp_adduser @User, @User, 'CALVANE_USER'
    SELECT @User = MIN(User_ID) FROM CFG_UserProfile WHERE User_ID > @User
END
GO

INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES
    ('Everything', 'demo'), ('Recruiting', 'ANNA'), ('Recruiting', 'BOB'), ('Recruiting', 'CARLA'), ('Recruiting', 'DAVID'), ('Recruiting', 'FRANK'),
    ('Accounting', 'ERIN'), ('Front Desk', 'GRACE')

INSERT INTO PHYSICAL_SS_BRANCH_PRIVILEGE (UserKey, BranchKey) SELECT 'demo', Branch_ID FROM CFG_BranchProfile
INSERT INTO PHYSICAL_SS_BRANCH_PRIVILEGE (UserKey, BranchKey) SELECT User_ID, Branch_ID FROM CFG_UserProfile WHERE User_ID <> 'demo'

INSERT INTO TABROLES (SequenceKey, UserKey, LineData) VALUES
    (1060000, 'demo', 'Order Lookup'), (1060001, 'demo', 'Employee Lookup'), (1060002, 'demo', 'Calendar')

UPDATE USERROLE SET LoginGroup = 'CALVANE\Sales' WHERE UserRoleKey = 'SALES'
UPDATE QORSysConfig SET ValueString = 'DEMO' WHERE ConfigKey = 'Employee\RestrictiveClassificationUsers'
GO

-- Its portal works through the database, and its onboarding provider needs no cipher.
UPDATE QORSysConfig SET ValueString = 'CALVANE' WHERE ConfigKey = 'Linqo\site_id'
UPDATE QORSysConfig SET ValueString = 'VNO' WHERE ConfigKey = 'Onboarding\Default Provider'
GO
