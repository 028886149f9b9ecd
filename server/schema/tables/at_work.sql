-- Who is at work, and when. All lists, counts, calendars, reports and questions ask here.

-- Assignments as they are today. One is open until its last day is over, and goes on where it should have ended; one that ends
-- before it begins is none. Soft-booked ones are counted apart, and where the office says so also among the others.
CREATE VIEW AssignmentToday AS
SELECT OA.*,
       CASE WHEN OA.End_Actual_Date < CONVERT(date, GETDATE()) OR OA.End_Actual_Date < CONVERT(date, OA.Start_DateTime) THEN 0 ELSE 1 END AS IsOpen,
       CASE WHEN OA.IsBookedSoft = 0 OR EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Calvane\OM\Lookup\IncludeSoftBookIntoCounts' AND ValueString = 'Yes') THEN 1 ELSE 0 END AS IsCounted,
       COALESCE(OA.End_Actual_Date, CASE WHEN OA.End_Estimate_Date >= CONVERT(date, GETDATE()) THEN OA.End_Estimate_Date END, '01/01/9999') AS Last_Date
FROM OrderAssignment OA
GO

-- The days of orders, with their places.
CREATE VIEW OrderDay AS
SELECT S.Order_ID, S.Start_Date, S.Start_DateTime, DATEADD(minute, S.Duration_Minutes, S.Start_DateTime) AS End_DateTime, S.Duration_Minutes, S.Quantity_Needed,
       (SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE A WHERE A.Order_ID = S.Order_ID AND A.Start_DateTime = S.Start_DateTime) AS Quantity_Filled
FROM ORDER_SCHEDULE S
GO

-- An open order is active (2) when it has all the people it needs, also on each day that is still to come, and unfilled (1) before.
CREATE FUNCTION dbo.open_state (@Order_ID char(8)) RETURNS char(1) AS
BEGIN
    RETURN (SELECT CASE WHEN OM.Quantity_Active_Count + (SELECT COUNT(Employee_ID) FROM OrderCareer CAREER WHERE CAREER.Order_ID = OM.Order_ID) < OM.Quantity_Needed
                          OR EXISTS (SELECT * FROM OrderDay D WHERE D.Order_ID = OM.Order_ID AND D.Start_Date >= CONVERT(date, GETDATE()) AND D.Quantity_Filled < D.Quantity_Needed)
                        THEN '1' ELSE '2' END
            FROM OrderMaster OM WHERE OM.Order_ID = @Order_ID)
END
GO

-- The shifts of employees.
CREATE VIEW EmployeeShift AS
SELECT OA.Employee_ID, OA.Assignment_ID, S.Order_ID, S.Start_Date, S.Start_DateTime, DATEADD(minute, S.Duration_Minutes, S.Start_DateTime) AS End_DateTime, S.Duration_Minutes
FROM OrderAssignment OA
     INNER JOIN ORDER_ASSIGNMENT_SCHEDULE A ON A.Assignment_ID = OA.Assignment_ID
     INNER JOIN ORDER_SCHEDULE S ON S.Order_ID = A.Order_ID AND S.Start_DateTime = A.Start_DateTime
GO

-- Assignments as far as their orders have no single days: a running order may get some from next week on.
CREATE VIEW WorkWithoutDays AS
SELECT OA.Employee_ID, OA.Order_ID, OA.Assignment_ID, OA.Start_DateTime, OA.Schedule_Weekly_Hours,
       ISNULL((SELECT DATEADD(day, -1, MIN(S.Start_Date)) FROM ORDER_SCHEDULE S WHERE S.Order_ID = OA.Order_ID AND S.Start_Date <= OA.Last_Date), OA.Last_Date) AS Last_Date
FROM AssignmentToday OA
WHERE NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = OA.Order_ID AND S.Start_Date <= OA.Start_DateTime)
GO

-- What fills an employee's weeks.
CREATE VIEW WeeklyWork AS
SELECT * FROM WorkWithoutDays WHERE Schedule_Weekly_Hours > 0
GO

-- From when to when somebody works: each shift, and all the time while an order has no single days. Two that cross are one person
-- in two places. Whoever asks about people of another table does it with CROSS APPLY, or the embedded server works out everybody's time.
CREATE VIEW EmployeeWork AS
SELECT Employee_ID, Assignment_ID, Order_ID, Start_DateTime, End_DateTime FROM EmployeeShift
UNION ALL
SELECT Employee_ID, Assignment_ID, Order_ID, Start_DateTime, DATEADD(day, 1, Last_Date) FROM WorkWithoutDays
GO

-- Monday to Friday, from a quarter of a year ago until a year ahead. Calendars show weekly work there, a fifth of its hours each day.
CREATE VIEW WorkingDay AS
SELECT Day
FROM (SELECT DATEADD(day, 100 * HUNDREDS.N + 10 * TENS.N + ONES.N - 91, CONVERT(datetime, CONVERT(date, GETDATE()))) AS Day
      FROM (VALUES (0), (1), (2), (3), (4)) HUNDREDS (N), (VALUES (0), (1), (2), (3), (4), (5), (6), (7), (8), (9)) TENS (N),
           (VALUES (0), (1), (2), (3), (4), (5), (6), (7), (8), (9)) ONES (N)) DAYS
WHERE DATEDIFF(day, '01/01/1900', Day) % 7 < 5
GO

CREATE VIEW WeeklyShift AS
SELECT WORK.Employee_ID, WORK.Assignment_ID, WORK.Order_ID, WORKING.Day AS Start_Date,
       DATEADD(minute, DATEDIFF(minute, CONVERT(date, WORK.Start_DateTime), WORK.Start_DateTime), WORKING.Day) AS Start_DateTime,
       DATEADD(minute, DATEDIFF(minute, CONVERT(date, WORK.Start_DateTime), WORK.Start_DateTime) + CONVERT(int, WORK.Schedule_Weekly_Hours * 12), WORKING.Day) AS End_DateTime,
       CONVERT(int, WORK.Schedule_Weekly_Hours * 12) AS Duration_Minutes
FROM WeeklyWork WORK INNER JOIN WorkingDay WORKING ON WORKING.Day > DATEADD(day, -1, WORK.Start_DateTime) AND WORKING.Day <= WORK.Last_Date
GO
