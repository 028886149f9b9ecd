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

UPDATE CFG_UserProfile SET IsDynamicsControl = 1 WHERE User_ID IN ('demo', 'ERIN')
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
    IF EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = @User AND IsFullSSNVisible = 1) EXECUTE sp_addrolemember 'CALVANE_SSN', @User
    SELECT @User = MIN(User_ID) FROM CFG_UserProfile WHERE User_ID > @User
END
EXECUTE sp_addrolemember 'CALVANE_ADMINISTRATOR', 'demo'
EXECUTE sp_addrolemember 'CALVANE_PAYROLL', 'demo'
EXECUTE sp_addrolemember 'CALVANE_PAYROLL', 'ERIN'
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

-- A report of its own, with every kind of question that a report can ask.
INSERT INTO CFG_Reports (Report_ID, Report_Number, Title, Description, Data_Used, Sorted_By, Product_Code, Can_Suppress_Details, File_DateTime) VALUES
    (50001, 'OM900', 'Assignments in Detail', 'Assignments that began in a period, as far as they suit what you ask for', 'Assignments, open and ended', 'Customer, start', 'B', 1, '01/02/2026')
UPDATE CFG_Reports SET File_Data = CONVERT(varbinary(max), PAPER.Text), File_Checksum = DATALENGTH(PAPER.Text) FROM #Papers PAPER WHERE PAPER.Name = Report_Number
INSERT INTO CFG_Report_Group_Members (Report_ID, Group_ID) VALUES (50001, 1)
INSERT INTO CFG_Report_Params (Report_ID, Parameter_Number, SQL_Parameter_Name, Screen_Prompt, Control_Type, Parameter_Type, Parameter_Default, Dropdown_Type, Dropdown_All, Dropdown_Show_Code, Is_Crystal_Selection) VALUES
    (50001, 1, 'FirstDay', 'Started', 'DATE_RANGE', 'DATE_RANGE_START', NULL, NULL, 0, 0, 0), (50001, 2, 'LastDay', 'Started', 'DATE_RANGE', 'DATE_RANGE_END', NULL, NULL, 0, 0, 0),
    (50001, 3, 'Branch_ID', 'Branch', 'DROP_DOWN', 'TEXT', NULL, 'BRANCH', 1, 1, 1), (50001, 4, 'Customer', 'Customer', 'LOOK_UP', 'CUSTOMERKEY', NULL, 'CUSTOMERMASTER', 0, 0, 0),
    (50001, 5, 'EndsAfter', 'Not Ended Before', 'DATE', 'DATE', NULL, NULL, 0, 0, 0), (50001, 6, 'LeastPeople', 'People Needed', 'INTEGER', 'NUMBER', '1', NULL, 0, 0, 0),
    (50001, 7, 'LeastPay', 'Pay of at Least', 'FLOAT', 'NUMBER', '0', NULL, 0, 0, 0), (50001, 8, 'Position', 'Position', 'TEXT', 'TEXT', NULL, NULL, 0, 0, 0),
    (50001, 9, 'OnlyOpen', 'Still at Work', 'CHECKBOX', 'YESNO', NULL, NULL, 0, 0, 0)
INSERT INTO SecurityObject (Object_ID, ObjectType, Description) SELECT Report_Number, 'Report', Title FROM CFG_Reports WHERE Report_ID = 50001
INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel) SELECT GroupName, 'OM900', CASE GroupName WHEN 'Front Desk' THEN 3 ELSE 2 END FROM SecurityGroup
GO

-- What the office calls the fields that it defines for itself.
UPDATE CFG_Domain
SET Employee_UD_1 = 'Badge', Employee_UD_2 = 'Uniform Size', Employee_UD_3 = 'Parking', Employee_UD_Phone_1 = 'Evening', Employee_UD_Phone_2 = 'Other',
    Employee_UD_Email_Address_1 = 'School E-mail', Employee_UD_Email_Address_2 = 'Family E-mail',
    Availability_UD_1 = 'Next Vacation', Availability_UD_2 = 'Call Before', Application_UD_1 = 'Desk', Application_UD_2 = 'Language', Application_UD_3 = 'Shirt Size',
    Interview_UD_1 = 'Room', Interview_UD_2 = 'Present', Interview_UD_3 = 'Follow-up', Payroll_UD_1 = 'Payroll Note 1', Payroll_UD_2 = 'Payroll Note 2', Payroll_UD_3 = 'Payroll Note 3',
    Customer_UD_1 = 'Region', Customer_UD_2 = 'Safety Rating', Customer_UD_3 = 'Contract', Customer_UD_Email_Address_1 = 'Billing E-mail', Customer_UD_Email_Address_2 = 'Purchasing E-mail',
    Division_UD_1 = 'Dock', Division_UD_2 = 'Security Desk', Division_UD_3 = 'Parking', Division_UD_Email_Address_1 = 'Front Desk E-mail', Division_UD_Email_Address_2 = 'Shift E-mail',
    Contact_UD_1 = 'Assistant', Contact_UD_2 = 'Interests', Contact_UD_3 = 'Reports To', Contact_UD_Email_Address_1 = 'Assistant E-mail', Contact_UD_Email_Address_2 = 'Private E-mail',
    Vendor_UD_1 = 'Contract', Vendor_UD_2 = 'Insurance', Vendor_UD_3 = 'Rating', Vendor_UD_Email_Address_1 = 'Billing E-mail', Vendor_UD_Email_Address_2 = 'Other E-mail',
    Credit_UD_1 = 'Credit Note 1', Credit_UD_2 = 'Credit Note 2', Credit_UD_3 = 'Credit Note 3',
    BillingMaster_UD_1 = 'Cost Center', BillingMaster_UD_2 = 'Project', BillingMaster_UD_3 = 'Buyer', BillingMaster_UD_4 = 'Region', BillingMaster_UD_5 = 'Contract', BillingMaster_UD_6 = 'Note',
    BillingCode_UD_1 = 'Grade A', BillingCode_UD_2 = 'Grade B', BillingCode_UD_3 = 'Grade C',
    Order_UD_1 = 'Work Order', Order_UD_2 = 'Line', Order_UD_3 = 'Group Time Sheet', Assignment_UD_1 = 'Work Order', Assignment_UD_2 = 'Locker', Assignment_UD_3 = 'Mentor',
    Worksite_UD_1 = 'Entrance', Worksite_UD_2 = 'Elevator', Worksite_UD_3 = 'Wireless Access',
    Benefit_UD_1 = 'Gym', Benefit_UD_2 = 'Bicycle', Benefit_UD_3 = 'Transit Pass', Benefit_UD_4 = 'Company Car', Benefit_UD_5 = 'Phone', Benefit_UD_6 = 'Home Office', Benefit_UD_7 = 'Events', Benefit_UD_8 = 'Other',
    Test_UD_1 = 'Typing, words a minute', Test_UD_2 = 'Ten-key, strokes an hour', Test_UD_3 = 'Word processing', Test_UD_4 = 'Spreadsheets', Test_UD_5 = 'Filing', Test_UD_6 = 'Spelling', Test_UD_7 = 'Arithmetic', Test_UD_8 = 'Safety', Test_UD_9 = 'Blueprint reading', Test_UD_10 = 'Measuring'
GO
