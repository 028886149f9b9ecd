-- The days of orders and who works on them.

CREATE PROCEDURE ORDER_SCHEDULE_INSERT @Order_ID varchar(8), @Day datetime, @Start datetime, @Duration_Minutes int, @Quantity_Needed int AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Shift datetime
    SET @Shift = DATEADD(minute, DATEPART(hour, @Start) * 60 + DATEPART(minute, @Start), @Day)
    INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed)
    VALUES (@Order_ID, @Day, @Shift, @Duration_Minutes, @Quantity_Needed)
END
GO

-- The people of the days are taken off with them.
CREATE PROCEDURE ORDER_SCHEDULE_DELETE_ALL @Order_ID varchar(8) AS
DELETE FROM ORDER_SCHEDULE WHERE Order_ID = @Order_ID
GO

-- An order's days in one row. Places, people and what is short count from today on; the kind is V where the days differ.
CREATE PROCEDURE ORDER_SCHEDULE_DETAIL @Order_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Today datetime
    SET @Today = CONVERT(datetime, CONVERT(varchar(10), GETDATE(), 101), 101)
    SELECT MIN(Start_DateTime) AS [First Day],
           MAX(Start_Date) AS [Last Day],
           MIN(CASE WHEN Start_Date >= @Today AND Quantity_Filled < Quantity_Needed THEN Start_DateTime END) AS [Next Open],
           CASE WHEN MIN(Quantity_Needed) <> MAX(Quantity_Needed) THEN 'V' ELSE '' END AS Kind,
           MAX(Quantity_Needed) AS Needed,
           SUM(CASE WHEN Start_Date >= @Today THEN Quantity_Needed ELSE 0 END) AS Opportunities,
           SUM(CASE WHEN Start_Date >= @Today THEN Quantity_Filled ELSE 0 END) AS Assigned,
           SUM(CASE WHEN Start_Date >= @Today AND Quantity_Filled < Quantity_Needed THEN Quantity_Needed - Quantity_Filled ELSE 0 END) AS Short,
           CONVERT(decimal(12, 2), SUM(Duration_Minutes) / 60.0) AS Hours
    FROM OrderDay WHERE Order_ID = @Order_ID
END
GO

-- Who works for an order on one day; with an employee, only he.
CREATE FUNCTION dbo.GRID_ORDER_SCHEDULE_DATE_ROWS (@Order_ID varchar(8), @Day datetime, @Employee_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       EM.Phone,
       SHIFT.Start_DateTime AS Start,
       SHIFT.End_DateTime AS [End],
       (SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE A WHERE A.Assignment_ID = SHIFT.Assignment_ID) AS [Day Count],
       SHIFT.Employee_ID AS [Employee ID],
       SHIFT.Order_ID AS [Order ID],
       SHIFT.Assignment_ID AS [Assignment ID]
FROM EmployeeShift SHIFT INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SHIFT.Employee_ID
WHERE SHIFT.Order_ID = @Order_ID AND SHIFT.Start_Date = @Day AND (ISNULL(@Employee_ID, '') = '' OR SHIFT.Employee_ID = @Employee_ID)
GO

-- The days on which orders want people: none after an order's end.
CREATE VIEW WantedDay AS
SELECT D.*, OM.Customer_ID, OM.Division_ID, OM.Branch_ID, OM.User_Owner, OM.Status, OM.Position_Title
FROM OrderDay D INNER JOIN OrderMaster OM ON OM.Order_ID = D.Order_ID
WHERE OM.End_Actual_Date IS NULL OR D.Start_Date <= OM.End_Actual_Date
GO

-- All orders of an owner and a branch together, day by day; '(ALL)' are all of them.
CREATE PROCEDURE GRID_ORDER_SCHEDULE_ALL @user_id varchar(36) = '(ALL)', @branch_id varchar(6) = '(ALL)' AS
SELECT D.Start_Date AS start_date, SUM(D.Quantity_Needed) AS quantity_needed, SUM(D.Quantity_Filled) AS quantity_filled,
       SUM(CASE WHEN D.Quantity_Filled < D.Quantity_Needed THEN D.Quantity_Needed - D.Quantity_Filled ELSE 0 END) AS quantity_short,
       CONVERT(varchar(10), COUNT(*)) + CASE COUNT(*) WHEN 1 THEN ' order' ELSE ' orders' END AS NotesInfo
FROM WantedDay D
WHERE ISNULL(@user_id, '(ALL)') IN ('(ALL)', D.User_Owner) AND ISNULL(@branch_id, '(ALL)') IN ('(ALL)', D.Branch_ID)
GROUP BY D.Start_Date
ORDER BY D.Start_Date
GO

CREATE FUNCTION dbo.GRID_ORDER_SCHEDULE_ALL_DATE_ROWS (@Day datetime, @Branch_ID varchar(6) = NULL, @User_ID varchar(36) = NULL) RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS [Customer Name],
       D.Position_Title AS Position,
       D.Start_DateTime AS Start,
       D.End_DateTime AS [End],
       D.Quantity_Needed AS Needed,
       D.Quantity_Filled AS Assigned,
       CASE WHEN D.Quantity_Filled < D.Quantity_Needed THEN D.Quantity_Needed - D.Quantity_Filled ELSE 0 END AS Short,
       D.User_Owner AS Owner,
       D.Order_ID AS [Order ID]
FROM WantedDay D INNER JOIN CustomerMaster CM ON CM.Customer_ID = D.Customer_ID
WHERE D.Start_Date = @Day AND ISNULL(@User_ID, '(ALL)') IN ('(ALL)', D.User_Owner) AND ISNULL(@Branch_ID, '(ALL)') IN ('(ALL)', D.Branch_ID)
GO

-- The days of a customer's or a division's orders, with the people needed and assigned. Those of weekly work come every working day.
CREATE PROCEDURE LIST_PLANNED_DAYS @Customer_ID varchar(8), @Division_ID varchar(8), @From datetime, @To datetime AS
BEGIN
    SET NOCOUNT ON
    SELECT Order_ID, Division_ID, Customer_ID, Status, Position_Title, Quantity_Needed, Start_DateTime, CONVERT(date, Start_DateTime) AS First_Date,
           (SELECT MIN(Start_Date) FROM ORDER_SCHEDULE S WHERE S.Order_ID = OM.Order_ID) AS First_Single,
           COALESCE(End_Actual_Date, CASE WHEN End_Estimate_Date >= CONVERT(date, GETDATE()) THEN End_Estimate_Date END, '01/01/9999') AS Last_Date, CONVERT(int, Schedule_Weekly_Hours * 12) AS Minutes
    INTO #Weekly
    FROM OrderMaster OM
    WHERE (Customer_ID = @Customer_ID OR Division_ID = @Division_ID) AND OrderType = 'T' AND Schedule_Weekly_Hours > 0
    SELECT Day INTO #Day FROM WorkingDay WHERE Day BETWEEN @From AND @To

    SELECT D.Start_DateTime, D.End_DateTime, D.Order_ID, D.Quantity_Needed, D.Assigned, D.Status, D.Position_Title,
           CASE WHEN @Division_ID IS NULL THEN DIVISION.Division_Name ELSE CM.Customer_Name END AS Other
    FROM (SELECT Start_DateTime, End_DateTime, Order_ID, Quantity_Needed, Quantity_Filled AS Assigned, Status, Position_Title, Division_ID, Customer_ID
          FROM WantedDay WHERE (Customer_ID = @Customer_ID OR Division_ID = @Division_ID) AND Start_Date BETWEEN @From AND @To
          UNION ALL
          SELECT DATEADD(minute, DATEDIFF(minute, W.First_Date, W.Start_DateTime), #Day.Day), DATEADD(minute, DATEDIFF(minute, W.First_Date, W.Start_DateTime) + W.Minutes, #Day.Day), W.Order_ID, W.Quantity_Needed,
                 (SELECT COUNT(*) FROM AssignmentToday OA WHERE OA.Order_ID = W.Order_ID AND OA.Start_DateTime < DATEADD(day, 1, #Day.Day) AND OA.Last_Date >= #Day.Day), W.Status, W.Position_Title, W.Division_ID, W.Customer_ID
          FROM #Weekly W INNER JOIN #Day ON #Day.Day >= W.First_Date AND #Day.Day <= W.Last_Date AND #Day.Day < ISNULL(W.First_Single, '01/01/9999')) D
         LEFT JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = D.Division_ID
         LEFT JOIN CustomerMaster CM ON CM.Customer_ID = D.Customer_ID
    ORDER BY D.Start_DateTime, D.Order_ID
END
GO

CREATE PROCEDURE GRID_CUSTOMER_PLANNER @Customer_ID varchar(8), @From datetime, @To datetime AS
EXECUTE LIST_PLANNED_DAYS @Customer_ID, NULL, @From, @To
GO

CREATE PROCEDURE GRID_DIVISION_PLANNER @Division_ID varchar(8), @From datetime, @To datetime AS
EXECUTE LIST_PLANNED_DAYS NULL, @Division_ID, @From, @To
GO

-- Puts an assignment on a day of its order. Neither the day nor the assignment's end changes meanwhile, and nobody works twice at once.
CREATE PROCEDURE ORDER_ASSIGNMENT_SCHEDULE_INSERT @Assignment_ID varchar(8), @Order_ID varchar(8), @Start datetime AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Needed int, @Employee_ID char(8), @Fault varchar(200), @Held int
    SELECT @Employee_ID = Employee_ID FROM OrderAssignment WHERE Assignment_ID = @Assignment_ID
    BEGIN TRANSACTION
    EXECUTE @Held = HOLD_ORDER_AND_EMPLOYEE @Order_ID, @Employee_ID
    SET @Employee_ID = NULL -- unless he still works there
    SELECT @Needed = Quantity_Needed FROM ORDER_SCHEDULE WITH (UPDLOCK, HOLDLOCK)
    WHERE Order_ID = @Order_ID AND Start_DateTime = @Start AND Start_Date <= ISNULL((SELECT End_Actual_Date FROM OrderMaster WHERE Order_ID = @Order_ID), Start_Date)
    SELECT @Employee_ID = Employee_ID FROM OrderAssignment WITH (UPDLOCK)
    WHERE Assignment_ID = @Assignment_ID AND Order_ID = @Order_ID AND (End_Actual_Date IS NULL OR @Start < DATEADD(day, 1, End_Actual_Date))
    SELECT @Employee_ID = Employee_ID FROM EmployeeMaster WITH (UPDLOCK) WHERE Employee_ID = @Employee_ID
    IF @Held >= 0 AND NOT EXISTS (SELECT * FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = @Order_ID AND Start_DateTime = @Start AND Assignment_ID = @Assignment_ID)
    BEGIN
        SET @Fault = CASE WHEN @Needed IS NULL THEN 'This day is no longer in the schedule of the order.'
                          WHEN @Employee_ID IS NULL THEN 'This assignment has ended or was deleted.'
                          WHEN (SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = @Order_ID AND Start_DateTime = @Start) >= @Needed
                              THEN 'All places of this day are filled.'
                          ELSE (SELECT 'This employee already works at that time, for order ' + MIN(S.Order_ID) + '.'
                                FROM EmployeeShift S INNER JOIN OrderDay D ON S.Start_DateTime < D.End_DateTime AND S.End_DateTime > D.Start_DateTime
                                WHERE S.Employee_ID = @Employee_ID AND D.Order_ID = @Order_ID AND D.Start_DateTime = @Start
                                HAVING COUNT(*) > 0) END
        IF @Fault IS NULL INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) VALUES (@Order_ID, @Start, @Assignment_ID)
    END
    COMMIT TRANSACTION
    IF @Fault IS NOT NULL RAISERROR('%s', 16, 1, @Fault)
END
GO

CREATE PROCEDURE ORDER_ASSIGNMENT_SCHEDULE_DELETE @Order_ID varchar(8), @Start datetime, @Assignment_ID varchar(8), @Employee_ID varchar(8) = NULL AS
DELETE FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = @Order_ID AND Start_DateTime = @Start AND Assignment_ID = @Assignment_ID
GO

CREATE PROCEDURE ORDER_ASSIGNMENT_SCHEDULE_DELETE_ALL @Order_ID varchar(8), @Assignment_ID varchar(8), @Employee_ID varchar(8) = NULL AS
DELETE FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = @Order_ID AND Assignment_ID = @Assignment_ID
GO

-- People who worked for an order by the week get its days: those from their start to their end on which they are free.
CREATE PROCEDURE ORDER_SCHEDULE_TAKE_PEOPLE @Order_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Assignment_ID char(8), @Employee_ID char(8)
    SELECT @Assignment_ID = MIN(Assignment_ID) FROM AssignmentToday WHERE Order_ID = @Order_ID AND IsOpen = 1
    WHILE @Assignment_ID IS NOT NULL
    BEGIN
        SELECT @Employee_ID = Employee_ID FROM OrderAssignment WHERE Assignment_ID = @Assignment_ID
        EXECUTE GRID_SCHEDULE_OVERLAY @Order_ID, @Employee_ID, @Assignment_ID
        DELETE FROM ORDER_ASSIGNMENT_SCHEDULE
        WHERE Assignment_ID = @Assignment_ID
          AND NOT EXISTS (SELECT * FROM AssignmentToday OA
                          WHERE OA.Assignment_ID = ORDER_ASSIGNMENT_SCHEDULE.Assignment_ID AND ORDER_ASSIGNMENT_SCHEDULE.Start_DateTime >= CONVERT(date, OA.Start_DateTime)
                            AND ORDER_ASSIGNMENT_SCHEDULE.Start_DateTime < DATEADD(day, 1, OA.Last_Date))
        SELECT @Assignment_ID = MIN(Assignment_ID) FROM AssignmentToday WHERE Order_ID = @Order_ID AND IsOpen = 1 AND Assignment_ID > @Assignment_ID
    END
END
GO

-- First and last day on which an assignment works; no row without one.
CREATE PROCEDURE ORDER_ASSIGNMENT_SCHEDULE_GET_FIRST_LAST @Assignment_ID char(8), @Employee_ID char(8) = NULL AS
SELECT MIN(Start_DateTime) AS FirstDay, MAX(Start_DateTime) AS LastDay FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Assignment_ID = @Assignment_ID HAVING COUNT(*) > 0
GO

CREATE FUNCTION dbo.GRID_LIST_ADVANCED_SCHEDULE_ROWS (@Assignment_ID varchar(8)) RETURNS TABLE AS RETURN
SELECT Start_Date AS [Date],
       REPLACE(REPLACE(LTRIM(RIGHT(CONVERT(varchar(20), Start_DateTime, 100), 7)) + ' to ' +
                       LTRIM(RIGHT(CONVERT(varchar(20), End_DateTime, 100), 7)), 'AM', ' AM'), 'PM', ' PM') AS Schedule,
       CONVERT(decimal(9, 2), Duration_Minutes / 60.0) AS Hours
FROM EmployeeShift WHERE Assignment_ID = @Assignment_ID
GO

-- What a person's calendar shows beside an order: 0 his days there, 1 those of another assignment of his, 2 his shifts for
-- other orders, 3 open days that clash with none of them, and why he wouldn't be free then.
CREATE PROCEDURE ORDER_ASSIGNMENT_SCHEDULE_GET_CALENDAR @assignment_id varchar(8), @employee_id varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Order_ID char(8)
    SELECT @Order_ID = Order_ID FROM OrderAssignment WHERE Assignment_ID = @assignment_id
    SELECT OM.Branch_ID AS branch_id, DAYS.Start_DateTime AS start_datetime, DAYS.Assignment_ID AS assignment_id, DAYS.Order_ID AS order_id, @employee_id AS employee_id,
           DAYS.Status AS status_flag, DAYS.Duration_Minutes AS duration_minutes, RTRIM(CM.Customer_Name) + CASE WHEN OM.Position_Title <> '' THEN ', ' + OM.Position_Title ELSE '' END AS GridNote,
           CASE DAYS.Status WHEN 3 THEN dbo.why_not_free(DAYS.Order_ID, NULL, @employee_id, DAYS.Start_DateTime, DAYS.Duration_Minutes) END AS NotFree
    FROM (SELECT Order_ID, Assignment_ID, Start_DateTime, Duration_Minutes,
                 CASE WHEN Assignment_ID = @assignment_id THEN 0 WHEN Order_ID = @Order_ID THEN 1 ELSE 2 END AS Status
          FROM EmployeeShift WHERE Employee_ID = @employee_id
          UNION ALL
          SELECT Order_ID, NULL, Start_DateTime, Duration_Minutes, 3
          FROM OrderDay D
          WHERE Order_ID = @Order_ID AND Quantity_Filled < Quantity_Needed
            AND NOT EXISTS (SELECT * FROM EmployeeShift S WHERE S.Employee_ID = @employee_id AND S.Start_DateTime < D.End_DateTime AND S.End_DateTime > D.Start_DateTime)) DAYS
         INNER JOIN OrderMaster OM ON OM.Order_ID = DAYS.Order_ID
         INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
    ORDER BY DAYS.Start_DateTime
END
GO

-- How an order's days from today on suit an employee: 0 not, and why, 1 he could come, 2 he does, 3 others have filled it. With an
-- assignment, it is put on all the days on which he could come.
CREATE PROCEDURE GRID_SCHEDULE_OVERLAY @Order_ID varchar(8), @Employee_ID varchar(8), @Assignment_ID varchar(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @All int, @Held int
    BEGIN TRANSACTION
    IF @Assignment_ID IS NOT NULL
    BEGIN
        EXECUTE @Held = HOLD_ORDER_AND_EMPLOYEE @Order_ID, @Employee_ID
        SELECT @All = MAX(Quantity_Needed) FROM ORDER_SCHEDULE WITH (UPDLOCK, HOLDLOCK) WHERE Order_ID = @Order_ID
        SELECT @All = COUNT(*) FROM EmployeeMaster WITH (UPDLOCK) WHERE Employee_ID = @Employee_ID
    END
    SELECT D.Start_DateTime,
           CASE WHEN EXISTS (SELECT * FROM EmployeeShift S WHERE S.Employee_ID = @Employee_ID AND S.Order_ID = D.Order_ID AND S.Start_DateTime = D.Start_DateTime) THEN 2
                WHEN D.Quantity_Filled >= D.Quantity_Needed THEN 3
                WHEN dbo.why_not_free(@Order_ID, 0, @Employee_ID, D.Start_DateTime, D.Duration_Minutes) IS NULL THEN 1 ELSE 0 END AS Status, D.Duration_Minutes
    INTO #Day
    FROM WantedDay D WHERE D.Order_ID = @Order_ID AND D.Start_Date >= CONVERT(varchar(10), GETDATE(), 101)
    IF @Held >= 0
        INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID)
        SELECT OA.Order_ID, D.Start_DateTime, OA.Assignment_ID FROM #Day D, OrderAssignment OA WITH (UPDLOCK)
        WHERE D.Status = 1 AND OA.Assignment_ID = @Assignment_ID AND OA.Order_ID = @Order_ID AND OA.Employee_ID = @Employee_ID
          AND (OA.End_Actual_Date IS NULL OR D.Start_DateTime < DATEADD(day, 1, OA.End_Actual_Date))
    COMMIT TRANSACTION
    IF @Assignment_ID IS NULL
    BEGIN
        SELECT @All = COUNT(*) FROM #Day
        SELECT Start_DateTime, Status, (SELECT COUNT(*) FROM #Day WHERE Status IN (1, 2)) * 100 / @All AS [Percent], @All AS Days,
               (SELECT COUNT(*) FROM #Day WHERE Status = 0) AS Unmatched, (SELECT COUNT(*) FROM #Day WHERE Status = 1) AS Matched,
               (SELECT COUNT(*) FROM #Day WHERE Status = 2) AS Assigned, (SELECT COUNT(*) FROM #Day WHERE Status = 3) AS Filled,
               CASE Status WHEN 0 THEN dbo.why_not_free(@Order_ID, 0, @Employee_ID, Start_DateTime, Duration_Minutes) END AS NotFree
        FROM #Day ORDER BY Start_DateTime
    END
END
GO
