-- The catalogue of reports. What each prints stands in papers/, in a file with its number: whoever
-- changes that gives the report a new date, by which workstations fetch it anew.

INSERT INTO CFG_REPORT_GROUP (Group_ID, Description, Display_Order, Is_Expanded) VALUES (1, 'Orders and Assignments', 1, 1), (2, 'Hours and Money', 2, 1)

INSERT INTO CFG_Reports (Report_ID, Report_Number, Title, Description, Data_Used, Sorted_By, Product_Code, File_DateTime) VALUES
    (1, 'OM100', 'People at Work', 'Who works for whom today, with rates and the expected end', 'Open assignments', 'Customer, last name', 'B', '01/01/2027'),
    (2, 'OM110', 'Open Places', 'Orders that still need people', 'Unfilled orders', 'Start', 'B', '01/02/2026'),
    (3, 'TC100', 'Hours by Customer', 'Hours and sales of a period, customer by customer', 'Time slips', 'Customer, week', 'B', '01/01/2027'),
    (4, 'LNTACCSUM', 'Accounting Summary', 'What a department has billed in the month and in the year up to a day', 'Invoices, credit memos', 'Customer', 'L', '01/01/2027')
UPDATE CFG_Reports SET File_Data = CONVERT(varbinary(max), PAPER.Text), File_Checksum = DATALENGTH(PAPER.Text) FROM #Papers PAPER WHERE PAPER.Name = Report_Number
INSERT INTO CFG_Report_Group_Members (Report_ID, Group_ID) VALUES (1, 1), (2, 1), (3, 2), (4, 2)
INSERT INTO CFG_Report_Params (Report_ID, Parameter_Number, SQL_Parameter_Name, Screen_Prompt, Control_Type, Parameter_Type, Dropdown_Type, Dropdown_All) VALUES
    (1, 1, 'Branch', 'Branch', 'DROP_DOWN', 'TEXT', 'BRANCH', 1), (2, 1, 'Branch', 'Branch', 'DROP_DOWN', 'TEXT', 'BRANCH', 1),
    (3, 1, 'FirstDay', 'Weeks', 'DATE_RANGE', 'DATE_RANGE_START', NULL, 0), (3, 2, 'LastDay', 'Weeks', 'DATE_RANGE', 'DATE_RANGE_END', NULL, 0),
    (3, 3, 'Branch', 'Branch', 'DROP_DOWN', 'TEXT', 'BRANCH', 1),
    (4, 1, 'Department', 'Department', 'DROP_DOWN', 'TEXT', 'GL_DEPARTMENT', 0), (4, 2, 'Day', 'Up To', 'DATE', 'DATE', NULL, 0)

-- Whoever may print reports sees them; money only for those who do the accounts.
INSERT INTO SecurityObject (Object_ID, ObjectType, Description) SELECT Report_Number, 'Report', Title FROM CFG_Reports
INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel)
SELECT GroupName, Report_Number, CASE WHEN GroupName = 'Front Desk' OR (GroupName = 'Recruiting' AND Report_Number NOT LIKE 'OM%') THEN 3 ELSE 1 END FROM SecurityGroup, CFG_Reports
GO
