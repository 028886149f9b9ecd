-- What an office's report writer asks the database, a query a line. tools/compare-servers puts them to two servers.

-- People
SELECT Branch_ID, COUNT(*) AS Employees FROM EmployeeMaster GROUP BY Branch_ID ORDER BY 2 DESC, 1
SELECT E.Last_Name + ', ' + E.First_Name AS Name, B.Branch_Name FROM EmployeeMaster E INNER JOIN CFG_BranchProfile B ON B.Branch_ID = E.Branch_ID WHERE E.Last_Name BETWEEN 'A' AND 'D' ORDER BY 1
SELECT UPPER(LEFT(Last_Name, 1)) AS Letter, COUNT(*), MIN(Last_Name), MAX(Last_Name) FROM EmployeeMaster GROUP BY UPPER(LEFT(Last_Name, 1)) ORDER BY 1
SELECT DISTINCT LEFT(City, 3) FROM EmployeeMaster ORDER BY LEFT(City, 3)
SELECT Employee_ID, ISNULL(NULLIF(RTRIM(MobilePhone), ''), Phone) AS Reach FROM EmployeeMaster WHERE StateCode <> 'IL' ORDER BY Employee_ID
SELECT '(' + SUBSTRING(Phone, 1, 3) + ') ' + SUBSTRING(Phone, 4, 3) + '-' + SUBSTRING(Phone, 7, 4) AS Phone FROM EmployeeMaster WHERE LEN(Phone) = 10 AND Employee_ID < '00000050' ORDER BY 1
SELECT Status, StateCode, COUNT(*) N FROM EmployeeMaster GROUP BY Status, StateCode HAVING COUNT(*) > 2 ORDER BY N DESC, Status, StateCode
SELECT Employee_ID, City FROM EmployeeMaster WHERE City LIKE '%[aeiou]' AND City NOT LIKE 'C%' ORDER BY City, Employee_ID
SELECT Employee_ID, Last_Name FROM EmployeeMaster WHERE Last_Name LIKE '%''%' OR First_Name LIKE '_o%' ORDER BY Last_Name, Employee_ID
SELECT E.Employee_ID, P.HireDate, DATEDIFF(month, P.HireDate, '1/1/2027') AS Months FROM EmployeeMaster E JOIN EmployeePRMaster P ON P.Employee_ID = E.Employee_ID ORDER BY P.HireDate, E.Employee_ID
SELECT DATEPART(year, HireDate) AS Y, DATENAME(month, HireDate) AS M, COUNT(*) FROM EmployeePRMaster GROUP BY DATEPART(year, HireDate), DATENAME(month, HireDate) ORDER BY 1, 2
SELECT Employee_ID, CONVERT(varchar(10), BirthDate, 101) AS Born, DATEDIFF(year, BirthDate, '6/30/2026') - CASE WHEN DATEADD(year, DATEDIFF(year, BirthDate, '6/30/2026'), BirthDate) > '6/30/2026' THEN 1 ELSE 0 END AS Age FROM EmployeePRMaster ORDER BY Age DESC, Employee_ID
SELECT TOP 10 PERCENT Employee_ID, HireDate FROM EmployeePRMaster ORDER BY HireDate, Employee_ID
SELECT TOP 5 WITH TIES City, COUNT(*) FROM EmployeeMaster GROUP BY City ORDER BY COUNT(*) DESC
SELECT E.Employee_ID FROM EmployeeMaster E WHERE NOT EXISTS (SELECT * FROM Resume R WHERE R.Employee_ID = E.Employee_ID) ORDER BY 1
SELECT E.Employee_ID, E.Last_Name FROM EmployeeMaster E LEFT OUTER JOIN OrderAssignment A ON A.Employee_ID = E.Employee_ID WHERE A.Assignment_ID IS NULL AND E.Branch_ID = 'CHI' ORDER BY 2, 1
SELECT E.Last_Name, COUNT(A.Assignment_ID) AS Jobs FROM {oj EmployeeMaster E LEFT OUTER JOIN OrderAssignment A ON E.Employee_ID = A.Employee_ID} GROUP BY E.Last_Name ORDER BY 2 DESC, 1
SELECT Skill_ID, COUNT(DISTINCT Employee_ID) AS People, AVG(Years_Experience) AS Years FROM EmployeeSkill GROUP BY Skill_ID ORDER BY 2 DESC, 1
SELECT S.Skill_ID FROM EmployeeSkill S GROUP BY S.Skill_ID HAVING COUNT(*) >= ALL (SELECT COUNT(*) FROM EmployeeSkill GROUP BY Skill_ID)
SELECT Degree, COUNT(*) FROM EmployeeEducation WHERE End_Date >= '1/1/2000' GROUP BY Degree ORDER BY Degree
SELECT Employee_ID, Company_Name, Hourly_End_Pay - Hourly_Start_Pay AS Raise FROM EmployeePastEmployer WHERE Hourly_End_Pay > Hourly_Start_Pay * 1.1 ORDER BY Raise DESC, Employee_ID, Company_Name
SELECT Employee_ID, CAST(RIGHT(End_Date, 4) AS int) - RIGHT(Start_Date, 4) AS Years FROM EmployeePastEmployer WHERE LEN(Start_Date) = 6 AND LEN(End_Date) = 6 ORDER BY Past_Employer_ID
SELECT Source, SUM(CASE WHEN PlacementTemporary = 1 THEN 1 ELSE 0 END) AS Temps, SUM(CASE WHEN PlacementCareer = 1 THEN 1 ELSE 0 END) AS Careers FROM EmployeeMaster GROUP BY Source ORDER BY Source
SELECT Employee_ID, COALESCE(InternetSMTPEmail, Email_2, 'none') FROM EmployeeMaster WHERE CHARINDEX('@', ISNULL(InternetSMTPEmail, '')) > 10 ORDER BY Employee_ID
SELECT SOUNDEX(Last_Name) AS Sound, COUNT(*) FROM EmployeeMaster GROUP BY SOUNDEX(Last_Name) HAVING COUNT(*) > 3 ORDER BY 2 DESC, 1

-- Customers and contacts
SELECT C.Customer_Name, COUNT(DISTINCT D.Division_ID) AS Divisions, COUNT(O.Order_ID) AS Orders FROM CustomerMaster C LEFT JOIN DivisionMaster D ON D.Customer_ID = C.Customer_ID LEFT JOIN OrderMaster O ON O.Division_ID = D.Division_ID GROUP BY C.Customer_Name ORDER BY C.Customer_Name
SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID IN (SELECT Customer_ID FROM OrderMaster WHERE OrderType = 'T' GROUP BY Customer_ID HAVING COUNT(*) > 5) ORDER BY Customer_Name
SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID NOT IN (SELECT Customer_ID FROM OrderAssignment WHERE Customer_ID IS NOT NULL) ORDER BY Customer_Name
SELECT REPLACE(REPLACE(Customer_Name, ', Inc.', ''), ' LLC', '') AS Short FROM CustomerMaster ORDER BY Short
SELECT Industry_Code, MIN(Year_Established), MAX(Year_Established) FROM CustomerMaster GROUP BY Industry_Code ORDER BY 1
SELECT D.Division_Name, K.Last_Name, K.Title FROM DivisionMaster D JOIN ContactMaster K ON K.Division_ID = D.Division_ID AND K.IsPrimaryContact = 1 ORDER BY D.Division_Name, K.Last_Name
SELECT Division_ID, COUNT(*) FROM ContactMaster WHERE Inactive = 0 OR Inactive IS NULL GROUP BY Division_ID ORDER BY 1
SELECT First_Name + ' ' + Last_Name AS Who, CONVERT(char(5), Birthday, 101) AS Day FROM ContactMaster WHERE MONTH(Birthday) = 6 ORDER BY DAY(Birthday), 1
SELECT Credit = CreditLimit, Terms = CreditTerms, COUNT(*) AS N FROM CustomerBillingProfile GROUP BY CreditLimit, CreditTerms ORDER BY 1, 2
SELECT ProfileDescription, MarkupRG, CAST(MarkupRG * 100 AS int) FROM CustomerBillingProfile ORDER BY 1, 2

-- Orders and assignments
SELECT Status, OrderType, COUNT(*) FROM OrderMaster GROUP BY Status, OrderType ORDER BY Status, OrderType
SELECT Order_ID, Quantity_Needed - ISNULL(Quantity_Active_Count, 0) AS Open_Places FROM OrderMaster WHERE Quantity_Needed > ISNULL(Quantity_Active_Count, 0) ORDER BY Open_Places DESC, Order_ID
SELECT YEAR(Start_DateTime) * 100 + MONTH(Start_DateTime) AS Month, COUNT(*), SUM(Quantity_Needed) FROM OrderMaster GROUP BY YEAR(Start_DateTime) * 100 + MONTH(Start_DateTime) ORDER BY 1
SELECT CONVERT(varchar(7), Taken_DateTime, 120) AS Month, COUNT(*) FROM OrderMaster GROUP BY CONVERT(varchar(7), Taken_DateTime, 120) ORDER BY 1
SELECT DATENAME(weekday, Taken_DateTime), COUNT(*) FROM OrderMaster GROUP BY DATENAME(weekday, Taken_DateTime), DATEPART(weekday, Taken_DateTime) ORDER BY DATEPART(weekday, Taken_DateTime)
SELECT Position_Title, AVG(RateRGBill) AS Bill, AVG(RateRGPay) AS Pay, AVG(RateRGBill - RateRGPay) AS Margin FROM OrderMaster WHERE RateRGPay > 0 GROUP BY Position_Title ORDER BY 1
SELECT Order_ID, ROUND((RateRGBill - RateRGPay) / NULLIF(RateRGBill, 0) * 100, 1) AS Percentage FROM OrderMaster WHERE RateRGBill > 0 ORDER BY 2 DESC, 1
SELECT A.Assignment_ID, E.Last_Name, C.Customer_Name, A.Start_DateTime FROM OrderAssignment A, EmployeeMaster E, CustomerMaster C WHERE E.Employee_ID = A.Employee_ID AND C.Customer_ID = A.Customer_ID AND A.End_Actual_Date IS NULL ORDER BY A.Start_DateTime, A.Assignment_ID
SELECT OwnerUser, COUNT(*) AS Jobs, SUM(RateRGBill * Schedule_Weekly_Hours) AS Week FROM OrderAssignment WHERE IsBookedSoft = 0 GROUP BY OwnerUser ORDER BY Week DESC
SELECT End_Actual_Reason, COUNT(*), AVG(DATEDIFF(day, Start_DateTime, End_Actual_Date)) AS Days FROM OrderAssignment WHERE End_Actual_Date IS NOT NULL GROUP BY End_Actual_Reason ORDER BY 1
SELECT Employee_ID, COUNT(*) FROM OrderAssignment GROUP BY Employee_ID HAVING COUNT(*) = (SELECT MAX(N) FROM (SELECT COUNT(*) AS N FROM OrderAssignment GROUP BY Employee_ID) T)
SELECT O.Order_ID, (SELECT COUNT(*) FROM OrderAssignment A WHERE A.Order_ID = O.Order_ID) AS People FROM OrderMaster O WHERE O.Branch_ID = 'CHI' ORDER BY People DESC, O.Order_ID
SELECT A.Assignment_ID, (SELECT MAX(D) FROM (VALUES (A.End_Estimate_Date), (A.End_Actual_Date)) V(D)) AS Last FROM OrderAssignment A ORDER BY A.Assignment_ID
SELECT Assignment_ID, RateRGPay, CASE WHEN RateRGPay < 15 THEN 'low' WHEN RateRGPay < 20 THEN 'middle' ELSE 'high' END AS Band FROM OrderAssignment ORDER BY RateRGPay, Assignment_ID
SELECT CASE WHEN RateRGPay < 15 THEN 'low' ELSE 'high' END AS Band, COUNT(*), MIN(RateRGPay), MAX(RateRGPay) FROM OrderAssignment GROUP BY CASE WHEN RateRGPay < 15 THEN 'low' ELSE 'high' END ORDER BY 1
SELECT Order_ID, SUM(Duration_Minutes) / 60.0 AS Hours FROM ORDER_SCHEDULE GROUP BY Order_ID ORDER BY Hours DESC, Order_ID
SELECT CONVERT(varchar(5), Start_DateTime, 108) AS Begins, COUNT(*) FROM ORDER_SCHEDULE GROUP BY CONVERT(varchar(5), Start_DateTime, 108) ORDER BY 1
SELECT Order_ID, MIN(Start_Date), MAX(Start_Date), COUNT(DISTINCT DATEPART(week, Start_Date)) AS Weeks FROM OrderDay GROUP BY Order_ID ORDER BY Order_ID
SELECT SalaryAccepted, ActualFee, ActualFee / SalaryAccepted AS Share FROM OrderCareer WHERE SalaryAccepted > 0 ORDER BY Order_ID
SELECT Recruiter1, SUM(ActualFee * Recruit1Pct / 100) FROM OrderCareer GROUP BY Recruiter1 ORDER BY Recruiter1

-- Hours, pay and invoices
SELECT T.WeekEnding, SUM(L.PayUnits) AS Hours, SUM(L.PayAmount) AS Paid, SUM(L.BillAmount) AS Billed FROM AIM_Timecard T JOIN AIM_TimecardLine L ON L.TimecardKey = T.TimecardKey GROUP BY T.WeekEnding ORDER BY T.WeekEnding
SELECT L.PayBillCode, SUM(L.PayUnits * L.PayRate) AS Calculated, SUM(L.PayAmount) AS Kept FROM AIM_TimecardLine L GROUP BY L.PayBillCode ORDER BY 1
SELECT TOP 20 T.EmployeeKey, SUM(L.PayUnits) AS Hours FROM AIM_Timecard T, AIM_TimecardLine L WHERE L.TimecardKey = T.TimecardKey GROUP BY T.EmployeeKey ORDER BY Hours DESC, T.EmployeeKey
SELECT T.OrderKey, SUM(L.BillAmount) - SUM(L.PayAmount) AS Margin FROM AIM_Timecard T JOIN AIM_TimecardLine L ON L.TimecardKey = T.TimecardKey GROUP BY T.OrderKey HAVING SUM(L.BillAmount) - SUM(L.PayAmount) > 5000 ORDER BY Margin DESC, T.OrderKey
SELECT DATEPART(quarter, T.WeekEnding) AS Q, COUNT(DISTINCT T.EmployeeKey) FROM AIM_Timecard T GROUP BY DATEPART(quarter, T.WeekEnding) ORDER BY Q
SELECT B.BatchKey, B.Comment, COUNT(T.TimecardKey) FROM AIM_Batch B LEFT JOIN AIM_Timecard T ON T.BatchKey = B.BatchKey GROUP BY B.BatchKey, B.Comment ORDER BY B.BatchKey
SELECT DATEADD(day, -DATEPART(weekday, CheckDate) + 1, CheckDate) AS Sunday, SUM(Gross), SUM(CheckAmount) FROM PRHist GROUP BY DATEADD(day, -DATEPART(weekday, CheckDate) + 1, CheckDate) ORDER BY 1
SELECT EmployeeKey, SUM(Gross) AS Gross, SUM(TaxFederal + TaxState + TaxLocal) AS Taxes, SUM(TaxFederal + TaxState + TaxLocal) / SUM(Gross) AS Share FROM PRHist WHERE VoidDateTime IS NULL GROUP BY EmployeeKey HAVING SUM(Gross) > 20000 ORDER BY Gross DESC, EmployeeKey
SELECT MONTH(CheckDate), COUNT(*), AVG(Gross), STDEV(CAST(Gross AS float)) FROM PRHist GROUP BY MONTH(CheckDate) ORDER BY 1
SELECT EarningsType, SUM(Amount), SUM(Units), SUM(Amount) / NULLIF(SUM(Units), 0) AS Rate FROM PRHistEarn GROUP BY EarningsType ORDER BY 1
SELECT CMName, SUM(Amount) FROM PRHistEarn WHERE WeekEnding >= '2026-01-01' AND WeekEnding < '2026-07-01' GROUP BY CMName ORDER BY CMName
SELECT DeductionKey, COUNT(*), SUM(Amount) FROM PRHistDed WHERE Amount <> 0 GROUP BY DeductionKey ORDER BY 3 DESC, 1
SELECT CAST(Gross AS int) / 250 * 250 AS Class, COUNT(*) FROM PRHist GROUP BY CAST(Gross AS int) / 250 * 250 ORDER BY 1
SELECT '$' + CONVERT(varchar(20), SUM(Gross), 1) FROM PRHist
SELECT STR(SUM(CheckAmount), 12, 2), CAST(SUM(CheckAmount) AS decimal(12, 1)), CAST(SUM(CheckAmount) AS float) / COUNT(*) FROM PRHist
SELECT DocumentKey, DATEDIFF(day, DueDate, ISNULL(PaidDate, '2026-12-31')) AS Late FROM AR_DOCUMENT WHERE ISNULL(PaidDate, '2026-12-31') > DueDate ORDER BY Late DESC, DocumentKey
SELECT CASE WHEN DATEDIFF(day, DueDate, '2026-12-31') <= 0 THEN 'current' WHEN DATEDIFF(day, DueDate, '2026-12-31') <= 30 THEN '1-30' ELSE 'over 30' END AS Age, SUM(Amount - PaidAmount) FROM AR_DOCUMENT WHERE PaidAmount < Amount GROUP BY CASE WHEN DATEDIFF(day, DueDate, '2026-12-31') <= 0 THEN 'current' WHEN DATEDIFF(day, DueDate, '2026-12-31') <= 30 THEN '1-30' ELSE 'over 30' END ORDER BY 1
SELECT P.ProfileDescription, SUM(D.Amount) FROM AR_DOCUMENT D JOIN CustomerBillingProfile P ON P.BillingProfileKey = D.BillingProfileKey GROUP BY P.ProfileDescription ORDER BY 2 DESC
SELECT Customer_ID, Hours = SUM(Hours), Sales = SUM(Sales), GrossProfit = SUM(GrossProfit) FROM SlipFigures GROUP BY Customer_ID ORDER BY Customer_ID
SELECT CustomerKey, PurchaseOrder, SUM(Amount) FROM EINVLineCastDYN WHERE PurchaseOrder > '' GROUP BY CustomerKey, PurchaseOrder ORDER BY 1, 2

-- History and calls
SELECT Event, COUNT(*) FROM History GROUP BY Event ORDER BY COUNT(*) DESC, Event
SELECT H.Actual_User, H.Event, COUNT(*) FROM History H WHERE H.Actual_DateTime BETWEEN '1/1/2026' AND '12/31/2026 23:59:59' GROUP BY H.Actual_User, H.Event ORDER BY 1, 2
SELECT Employee_ID, MAX(Actual_DateTime) AS Last_Call FROM History WHERE Employee_ID IS NOT NULL GROUP BY Employee_ID HAVING MAX(Actual_DateTime) < '2026-09-01' ORDER BY 1
SELECT H.History_ID FROM History H WHERE H.Actual_DateTime = (SELECT MAX(Actual_DateTime) FROM History WHERE Employee_ID = H.Employee_ID) AND H.Employee_ID < '00000100' ORDER BY 1
SELECT DATEPART(hour, Actual_DateTime) AS Hour, COUNT(*) FROM History GROUP BY DATEPART(hour, Actual_DateTime) ORDER BY Hour
SELECT EventCode, SUM(DurationMinutes) / 60 AS Hours, SUM(DurationMinutes) % 60 AS Minutes FROM Planner GROUP BY EventCode ORDER BY EventCode
SELECT UserOwner, SUM(CASE IsCompleted WHEN 1 THEN 1 ELSE 0 END) * 100 / COUNT(*) AS Done FROM Planner GROUP BY UserOwner ORDER BY UserOwner

-- Several steps at once
SELECT 'Employee' AS Kind, Last_Name AS Name, City FROM EmployeeMaster WHERE City = 'Chicago' UNION SELECT 'Contact', Last_Name, City FROM ContactMaster WHERE City = 'Chicago' ORDER BY Name, Kind
SELECT City FROM EmployeeMaster INTERSECT SELECT City FROM DivisionMaster ORDER BY City
SELECT StateCode FROM CodeGeoLocation EXCEPT SELECT StateCode FROM EmployeeMaster ORDER BY 1
SELECT X.Note FROM (SELECT NULL AS Note UNION ALL SELECT Branch_Name FROM CFG_BranchProfile) X WHERE X.Note LIKE 'chi%' OR X.Note = 'MILWAUKEE' ORDER BY 1
WITH Pay AS (SELECT EmployeeKey, SUM(Gross) AS Gross FROM PRHist GROUP BY EmployeeKey) SELECT TOP 10 E.Last_Name, P.Gross FROM Pay P JOIN EmployeeMaster E ON E.Employee_ID = P.EmployeeKey ORDER BY P.Gross DESC
SELECT Last_Name, Branch_ID, Place FROM (SELECT E.Last_Name, E.Branch_ID, ROW_NUMBER() OVER (PARTITION BY E.Branch_ID ORDER BY P.HireDate, E.Employee_ID) AS Place FROM EmployeeMaster E JOIN EmployeePRMaster P ON P.Employee_ID = E.Employee_ID) T WHERE Place <= 3 ORDER BY Branch_ID, Place
SELECT WeekEnding, SUM(SUM(Amount)) OVER (ORDER BY WeekEnding) AS Running FROM PRHistEarn GROUP BY WeekEnding ORDER BY WeekEnding
SELECT Customer_ID, RANK() OVER (ORDER BY COUNT(*) DESC) AS Place FROM OrderMaster GROUP BY Customer_ID ORDER BY Place, Customer_ID
SELECT B.Branch_ID, (SELECT COUNT(*) FROM EmployeeMaster WHERE Branch_ID = B.Branch_ID) AS E, (SELECT COUNT(*) FROM OrderMaster WHERE Branch_ID = B.Branch_ID) AS O FROM CFG_BranchProfile B ORDER BY B.Branch_ID
SELECT O.Customer_ID, COUNT(*), (SELECT COUNT(*) FROM OrderMaster X WHERE X.Quantity_Needed > AVG(O.Quantity_Needed)) AS Larger FROM OrderMaster O GROUP BY O.Customer_ID ORDER BY O.Customer_ID
SELECT E.Employee_ID, L.Event, L.Actual_DateTime FROM EmployeeMaster E CROSS APPLY (SELECT TOP 1 Event, Actual_DateTime FROM History H WHERE H.Employee_ID = E.Employee_ID ORDER BY Actual_DateTime DESC, History_ID DESC) L WHERE E.Employee_ID < '00000060' ORDER BY E.Employee_ID
SELECT D.Division_Name, STUFF((SELECT ', ' + K.Last_Name FROM ContactMaster K WHERE K.Division_ID = D.Division_ID ORDER BY K.Last_Name FOR XML PATH('')), 1, 2, '') AS Contacts FROM DivisionMaster D ORDER BY D.Division_Name, D.Division_ID
SELECT Employee_ID, PATINDEX('%[0-9]%', Address1) AS Digits, ISNUMERIC(LEFT(Address1, 3)), REVERSE(RTRIM(PostalCode)) FROM EmployeeMaster WHERE Employee_ID < '00000040' ORDER BY 1
SELECT DATEDIFF_BIG(second, MIN(Actual_DateTime), MAX(Actual_DateTime)), DATEDIFF(week, MIN(Actual_DateTime), MAX(Actual_DateTime)), EOMONTH(MAX(Actual_DateTime)) FROM History
SELECT CAST(Start_DateTime AS date) AS Day, CAST(CAST(Start_DateTime AS time) AS varchar(8)) AS Begins, COUNT(*) FROM ORDER_SCHEDULE WHERE Order_ID < '00000010' GROUP BY CAST(Start_DateTime AS date), CAST(CAST(Start_DateTime AS time) AS varchar(8)) ORDER BY 1, 2
DECLARE @From datetime, @To datetime SELECT @From = '1/1/2026', @To = DATEADD(month, 6, @From) SELECT COUNT(*), MIN(CheckDate), MAX(CheckDate) FROM PRHist WHERE CheckDate >= @From AND CheckDate < @To
SELECT Branch_ID, COUNT(*) AS N INTO #Count FROM EmployeeMaster GROUP BY Branch_ID UPDATE #Count SET N *= 2 SELECT * FROM #Count ORDER BY Branch_ID DROP TABLE #Count
SELECT IDENTITY(int, 1, 1) AS Line, Customer_Name INTO #Lines FROM CustomerMaster SELECT COUNT(*), MIN(Line), MAX(Line) FROM #Lines DROP TABLE #Lines
