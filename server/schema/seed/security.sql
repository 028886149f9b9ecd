-- What groups of users may do.

INSERT INTO SecurityObject (Object_ID, Description) SELECT DISTINCT ScreenID, Description FROM CFG_ScreenSequence

INSERT INTO SecurityObject (Object_ID, ObjectType, Description) VALUES
    ('GRIDPRINT', 'Feature', 'Print lists'), ('MSWORD', 'Feature', 'Word processor'), ('OUTLOOK', 'Feature', 'Mail and calendar'),
    ('OL02', 'Feature', 'Export contacts to the calendar program'), ('PLANNER', 'Feature', 'Planner'),
    ('DUPLICATEORDER', 'Feature', 'Duplicate orders'), ('ExportGrid', 'Feature', 'Export lists'), ('ExportReport', 'Feature', 'Export reports'),
    ('ExportZentraMATCH', 'Feature', 'Export match lists'), ('ApproveTimecardPayroll', 'Feature', 'Approve time slips for payroll'),
    ('ApproveTimecardInvoicing', 'Feature', 'Approve time slips for invoicing'),
    ('AIM-TIMESLIP-STATUS', 'Feature', 'Change the status of time-slip batches'), ('EM01-DIRECTEDADD', 'Feature', 'Directed add of employees'),
    ('EM01-DELETE-EMPLOYEE', 'Feature', 'Delete employees'), ('EM01-ONBOARDTAB', 'Feature', 'Onboarding page'),
    ('EM01-ONBOARDTAB-SUBMITBUTTON', 'Feature', 'Submit an onboarding request'), ('EM01-ONBOARDTAB-RESETBUTTON', 'Feature', 'Reset onboarding'),
    ('EM01-ONBOARDTAB-FIELDTAB', 'Feature', 'Onboarding fields'), ('EM01-ONBOARDTAB-DOCUMENTTAB', 'Feature', 'Onboarding documents'),
    ('EM13-CRIME', 'Feature', 'Convictions'), ('EM13-CONTRACT', 'Feature', 'Contracts'), ('EM13-COMPLY', 'Feature', 'Compliance'),
    ('EM27-CreateManualCheck', 'Feature', 'Enter checks by hand'), ('EM36-PROCESSFILEMENU', 'Feature', 'Process onboarding files'),
    ('EZ01', 'Feature', 'Rich-text editor'), ('LQ03', 'Feature', 'Post orders to the portal'), ('LQ04', 'Feature', 'Import approved web time cards'),
    ('LQ05', 'Feature', 'Import time cards that wait for the supervisor'), ('LQ06', 'Feature', 'Import rejected web time cards'),
    ('LQ07', 'Feature', 'Import time cards still being edited'), ('ZM09-CHANGE-USEROWNER', 'Feature', 'Give matches another owner')

INSERT INTO SecurityGroup (GroupName, Description) VALUES
    ('Everything', 'All screens and features'), ('Recruiting', 'Employees, customers, orders, matches and hours; no checks and no administration'),
    ('Accounting', 'Payroll and billing; the rest to read'), ('Front Desk', 'Look up, no changes')

-- 0 full, 1 change, 2 read, 3 none
INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel) SELECT 'Everything', Object_ID, 0 FROM SecurityObject

INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
SELECT 'Recruiting', Object_ID,
       CASE WHEN Object_ID LIKE 'AD%' OR Object_ID LIKE 'Approve%' THEN 3
            WHEN Object_ID IN ('EM03', 'EM14', 'EM18', 'EM19', 'EM20', 'EM26', 'EM27', 'EM27-CreateManualCheck', 'EM28', 'EM29', 'EX16', 'EX22', 'UT11', 'UT12',
                               'AIM-TIMESLIP-STATUS', 'EM01-DELETE-EMPLOYEE', 'ZM09-CHANGE-USEROWNER') THEN 3
            WHEN Object_ID IN ('EM01-DIRECTEDADD', 'EM01-ONBOARDTAB', 'EM01-ONBOARDTAB-DOCUMENTTAB', 'EM01-ONBOARDTAB-FIELDTAB', 'EM01-ONBOARDTAB-SUBMITBUTTON',
                               'EM36-PROCESSFILEMENU') THEN 0
            ELSE 1 END FROM SecurityObject

INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
SELECT 'Accounting', Object_ID,
       CASE WHEN Object_ID LIKE 'AD%' OR Object_ID IN ('UT11', 'UT12', 'ZM09-CHANGE-USEROWNER') THEN 3
            WHEN Object_ID LIKE 'EM01%' OR Object_ID LIKE 'OM%' OR Object_ID LIKE 'ZM%' THEN 2
            ELSE 0 END FROM SecurityObject

INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
SELECT 'Front Desk', Object_ID,
       CASE WHEN ObjectType = 'Feature' OR Object_ID LIKE 'AD%' OR Object_ID LIKE 'EX%' OR Object_ID LIKE 'TC%' THEN 3
            WHEN Object_ID IN ('BO01', 'EM03', 'EM14', 'EM18', 'EM19', 'EM20', 'EM21', 'EM25', 'EM26', 'EM27', 'EM28', 'EM29', 'EM39', 'EM40', 'LQ02', 'UT11', 'UT12') THEN 3
            WHEN Object_ID IN ('PW01', 'RE01') THEN 1
            ELSE 2 END FROM SecurityObject
GO

INSERT INTO USERROLE (UserRoleKey, ScreenGroupKey, DefaultRoleTab, LabelGroup, IsPrintDossier, IsPrintReporter, IsHistoryEdit, IsBillingView) VALUES
    ('RECRUIT', 'Recruiting', 'Service', 'DEFAULT', 1, 1, 1, 0), ('SALES', 'Recruiting', 'Sales', 'DEFAULT', 1, 1, 1, 1),
    ('ACCOUNT', 'Accounting', 'Accounting', 'DEFAULT', 1, 1, 0, 1)
GO
