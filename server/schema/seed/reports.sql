-- The catalogue of reports. Their papers are written as src/papers/README.md describes.

INSERT INTO CFG_REPORT_GROUP (Group_ID, Description, Display_Order, Is_Expanded) VALUES (1, 'Orders and Assignments', 1, 1), (2, 'Hours and Money', 2, 1)

INSERT INTO CFG_Reports (Report_ID, Report_Number, Title, Description, Data_Used, Sorted_By, Product_Code, File_DateTime, File_Data) VALUES
    (1, 'OM100', 'People at Work', 'Who works for whom today, with rates and the expected end', 'Open assignments', 'Customer, last name', 'B', '01/02/2026', CONVERT(varbinary(max),
'paper OM100 People at Work
  rows SELECT CM.Customer_Name, RTRIM(EM.Last_Name) + '', '' + RTRIM(EM.First_Name) AS Employee, OM.Position_Title, OA.RateRGPay, OA.RateRGBill, OA.End_Estimate_Date FROM OrderAssignment OA, OrderMaster OM, CustomerMaster CM, EmployeeMaster EM WHERE OM.Order_ID = OA.Order_ID AND CM.Customer_ID = OA.Customer_ID AND EM.Employee_ID = OA.Employee_ID AND OA.End_Actual_Date IS NULL AND OA.IsBookedSoft = 0 AND OA.Start_DateTime < GETDATE() AND :Branch IN (''(ALL)'', OM.Branch_ID) AND OM.Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches) ORDER BY CM.Customer_Name, Employee;
    footer
      text 80 20>
        | ~ People at Work | ~ Page {page}
    text 70 30>
      | # People at Work | ~ {Today}
    each Customer_Name
      text
        |
        | * {Customer_Name}
      list 30 26 12> 12> 14>
        | Employee | Position | Pay | Bill | Until
        | {Employee} | {Position_Title} | {RateRGPay:money} | {RateRGBill:money} | {End_Estimate_Date:date}
')),
    (2, 'OM110', 'Open Places', 'Orders that still need people', 'Unfilled orders', 'Start', 'B', '01/02/2026', CONVERT(varbinary(max),
'paper OM110 Open Places
  rows SELECT CM.Customer_Name, OM.Position_Title, OM.Start_DateTime, OM.Quantity_Needed, OM.Quantity_Active_Count FROM OrderMaster OM, CustomerMaster CM WHERE CM.Customer_ID = OM.Customer_ID AND OM.Status = ''1'' AND :Branch IN (''(ALL)'', OM.Branch_ID) AND OM.Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches) ORDER BY OM.Start_DateTime;
    footer
      text 80 20>
        | ~ Open Places | ~ Page {page}
    text 70 30>
      | # Open Places | ~ {Today}
    list 34 30 14 10> 10>
      | Customer | Position | Start | Needed | Filled
      | {Customer_Name} | {Position_Title} | {Start_DateTime:date} | {Quantity_Needed} | {Quantity_Active_Count}
')),
    (3, 'TC100', 'Hours by Customer', 'Hours and sales of a period, customer by customer', 'Time slips', 'Customer, week', 'B', '01/02/2026', CONVERT(varbinary(max),
'paper TC100 Hours by Customer
  rows SELECT CM.Customer_Name, WeekEnding, SUM(BillHours) AS Hours, SUM(Sales) AS Sales, SUM(Wages) AS Wages FROM SlipFigures SLIP, CustomerMaster CM WHERE CM.Customer_ID = SLIP.Customer_ID AND WeekEnding BETWEEN :FirstDay AND :LastDay AND :Branch IN (''(ALL)'', SLIP.Branch_ID) AND SLIP.Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches) GROUP BY CM.Customer_Name, WeekEnding ORDER BY CM.Customer_Name, WeekEnding;
    footer
      text 80 20>
        | ~ Hours by Customer | ~ Page {page}
    text 70 30>
      | # Hours by Customer | ~ {Today}
    each Customer_Name
      text
        |
        | * {Customer_Name}
      list 30 14> 16> 16>
        | Week Ending | Hours | Sales | Wages
        | {WeekEnding:date} | {Hours:units} | {Sales:money} | {Wages:money}
      text 30 14> 16> 16>
        | * Total | * {sum Hours:units} | * {sum Sales:money} | * {sum Wages:money}
    text 30 14> 16> 16>
      |
      | = All | = {sum Hours:units} | = {sum Sales:money} | = {sum Wages:money}
')),
    (4, 'LNTACCSUM', 'Accounting Summary', 'What a department has billed in the month and in the year up to a day', 'Invoices, credit memos', 'Customer', 'L', '01/02/2026', CONVERT(varbinary(max),
'paper LNTACCSUM Accounting Summary
  rows SELECT CASE :Day WHEN ''12/29/1899'' THEN CONVERT(varchar(10), GETDATE(), 101) ELSE :Day END AS Until;
    rows SELECT DEPARTMENT.Description, CM.Customer_Name, SUM(CASE WHEN MONTH(LINE.InvoiceDate) = MONTH(:Until) THEN LINE.Amount ELSE 0 END) AS OfMonth, SUM(CASE WHEN LINE.DYNDocType <> 2 THEN LINE.Amount ELSE 0 END) AS Invoices, SUM(CASE WHEN LINE.DYNDocType = 2 THEN LINE.Amount ELSE 0 END) AS Credits, SUM(LINE.Amount) AS OfYear FROM EINVLineCastDYN LINE, CFG_BranchProfile BRANCH, CustomerMaster CM, GL_DEPARTMENT DEPARTMENT WHERE BRANCH.Branch_ID = LINE.OMProfitCenterKey AND CM.Customer_ID = LINE.CustomerKey AND BRANCH.Department = :Department AND DEPARTMENT.Department = BRANCH.Department AND YEAR(LINE.InvoiceDate) = YEAR(:Until) AND LINE.InvoiceDate < DATEADD(day, 1, :Until) AND BRANCH.Branch_ID IN (SELECT BranchKey FROM SecurityFilterUserBranches) GROUP BY DEPARTMENT.Description, CM.Customer_Name ORDER BY CM.Customer_Name;
      footer
        text 80 20>
          | ~ Accounting Summary | ~ Page {page}
      text 70 30>
        | # Accounting Summary | ~ {Today}
        | * {Description} | ~ Up to {Until}
        |
      list 36 16> 16> 16> 16>
        | Customer | Net of the Month | Invoices of the Year | Credit Memos | Net of the Year
        | {Customer_Name} | {OfMonth:money} | {Invoices:money} | {Credits:money} | {OfYear:money}
      text 36 16> 16> 16> 16>
        | * Total | * {sum OfMonth:money} | * {sum Invoices:money} | * {sum Credits:money} | * {sum OfYear:money}
'))
UPDATE CFG_Reports SET File_Checksum = DATALENGTH(File_Data)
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
