-- The hours that employees declare, and what is left of them.

-- Declares hours (I) or withdraws them (D). An end that isn't after the start is meant for the next day.
CREATE PROCEDURE EM_UPDATE_MICRO_AVAIL @starttime datetime, @endtime datetime, @ema_id bigint, @employee_id varchar(8), @mode char(1) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Day datetime, @From int, @To int, @Count int
    IF @endtime <= @starttime SET @endtime = DATEADD(day, 1, @endtime)
    SET @Day = CONVERT(datetime, CONVERT(varchar(10), @starttime, 101), 101)
    SET @From = DATEDIFF(minute, @Day, @starttime) / 15
    SET @To = (DATEDIFF(second, @Day, @endtime) + 899) / 900
    BEGIN TRANSACTION
    SELECT @Count = 0 FROM EmployeeMaster WITH (UPDLOCK) WHERE Employee_ID = @employee_id
    WHILE @To > 0
    BEGIN
        SET @Count = CASE WHEN @To > 96 THEN 96 ELSE @To END - @From
        IF @mode <> 'D' AND NOT EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @employee_id AND Start_Date = @Day)
            INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (Employee_ID, Start_Date, Bitmask) VALUES (@employee_id, @Day, REPLICATE('-', 96))
        UPDATE EMPLOYEE_MICRO_AVAILABILITY SET Bitmask = STUFF(Bitmask, @From + 1, @Count, REPLICATE(CASE @mode WHEN 'D' THEN '-' ELSE 'A' END, @Count))
        WHERE Employee_ID = @employee_id AND Start_Date = @Day
        DELETE FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @employee_id AND Start_Date = @Day AND CHARINDEX('A', Bitmask) = 0
        SET @Day = DATEADD(day, 1, @Day)
        SET @From = 0
        SET @To = @To - 96
    END
    COMMIT TRANSACTION
END
GO

-- Works the free hours of an employee out again.
CREATE PROCEDURE FIX_AVAILABILITY_BITMASK @Employee_ID varchar(8) AS
UPDATE EMPLOYEE_MICRO_AVAILABILITY SET Bitmask = Bitmask WHERE Employee_ID = @Employee_ID
GO

-- When an employee is available, and the shifts he is scheduled for. Ends are the last second that belongs to it.
CREATE PROCEDURE EM_SELECT_MICRO_AVAIL @employee_id varchar(8), @debug int = 0 AS
BEGIN
    SET NOCOUNT ON
    CREATE TABLE #Quarter (N int)
    DECLARE @N int
    SET @N = 1
    WHILE @N <= 96
    BEGIN
        INSERT INTO #Quarter VALUES (@N)
        SET @N = @N + 1
    END
    SELECT DATEADD(minute, 15 * (Q.N - 1), M.Start_Date) AS starttime,
           DATEADD(second, 900 * (CHARINDEX('-', RTRIM(M.CurrentBitmask) + '-', Q.N) - 1) - 1, M.Start_Date) AS endtime,
           'Available' AS subject, '' AS notes, 'eaAvailable' AS PlannerItemType, M.EMA_ID AS ema_id
    INTO #Item
    FROM EMPLOYEE_MICRO_AVAILABILITY M JOIN #Quarter Q ON SUBSTRING('-' + M.CurrentBitmask, Q.N, 2) = '-A'
    WHERE M.Employee_ID = @employee_id
    SELECT 0 AS keyfield, starttime, endtime, subject AS subjectDay, subject AS subjectWeek, subject AS subjectMonth,
           notes AS notesDay, notes AS notesWeek, notes AS notesMonth, PlannerItemType, ema_id, 'Y' AS caption
    FROM #Item
    UNION ALL
    SELECT 0, S.Start_DateTime, DATEADD(second, -1, S.End_DateTime), 'Scheduled', 'Scheduled', 'Scheduled',
           '<a href="Customer:' + ISNULL(A.Customer_ID, '') + '">' + dbo.xml_text(C.Customer_Name) + '</a>'
               + CASE WHEN D.Division_ID IS NULL THEN '' ELSE ' / <a href="Division:' + D.Division_ID + '">' + dbo.xml_text(D.Division_Name) + '</a>' END
               + '<br>Order <a href="Order:' + A.Order_ID + '">' + A.Order_ID
               + '</a><br>Assignment <a href="Assignment:' + A.Assignment_ID + '">' + A.Assignment_ID + '</a><br>Position: '
               + dbo.xml_text(O.Position_Title),
           '<a href="Customer:' + ISNULL(A.Customer_ID, '') + '">' + dbo.xml_text(C.Customer_Name) + '</a><br>Order <a href="Order:' + A.Order_ID + '">'
               + A.Order_ID + '</a>',
           '<a href="Order:' + A.Order_ID + '"></a>' + dbo.xml_text(C.Customer_Name),
           'eaAssigned', 0, 'Y'
    FROM EmployeeShift S
         JOIN OrderAssignment A ON A.Assignment_ID = S.Assignment_ID
         JOIN OrderMaster O ON O.Order_ID = A.Order_ID
         LEFT JOIN CustomerMaster C ON C.Customer_ID = A.Customer_ID
         LEFT JOIN DivisionMaster D ON D.Division_ID = A.Division_ID
    WHERE S.Employee_ID = @employee_id
    ORDER BY 2
END
GO

-- What is left from today on of the hours of single days, and what shifts take, declared or not.
CREATE PROCEDURE GRID_EMPLOYEE_AVAILABILITY_TOTALS @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT MIN(Start_Date) AS [First Date],
           MAX(Start_Date) AS [Last Date],
           ISNULL(SUM(Available_Minutes), 0) AS [Available Minutes],
           (SELECT ISNULL(SUM(Duration_Minutes), 0) FROM EmployeeShift WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101)) AS [Scheduled Minutes]
    FROM EMPLOYEE_MICRO_AVAILABILITY
    WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101)
END
GO

-- The hours that an employee has left for an order from one day to another. What he gives to this order already isn't taken
-- off. Who declares no single days has the hours a week that he wants. Other orders without single days take their weekly hours.
CREATE FUNCTION dbo.hours_available (@OrderKey varchar(8), @DateBegin datetime, @DateEnd datetime, @EmployeeKey varchar(8)) RETURNS float AS
BEGIN
    DECLARE @End datetime, @Hours float
    SET @End = DATEADD(day, 1, @DateEnd)
    IF EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @EmployeeKey AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101))
        SET @Hours = ISNULL((SELECT SUM(Available_Minutes) FROM EMPLOYEE_MICRO_AVAILABILITY
                             WHERE Employee_ID = @EmployeeKey AND Start_Date >= @DateBegin AND Start_Date < @End), 0) / 60.0
                   + ISNULL((SELECT SUM(Duration_Minutes) FROM EmployeeShift
                             WHERE Employee_ID = @EmployeeKey AND Order_ID = @OrderKey AND Start_DateTime >= @DateBegin AND Start_DateTime < @End), 0) / 60.0
    ELSE
        SET @Hours = ISNULL((SELECT Weekly_Hour_Preference FROM EmployeeAvailability WHERE Employee_ID = @EmployeeKey), 0)
                   - ISNULL((SELECT SUM(Duration_Minutes) FROM EmployeeShift
                             WHERE Employee_ID = @EmployeeKey AND Order_ID <> @OrderKey AND Start_DateTime >= @DateBegin AND Start_DateTime < @End), 0) / 60.0
    SET @Hours = @Hours - ISNULL((SELECT SUM(Schedule_Weekly_Hours) FROM OrderAssignment OA
                                  WHERE Employee_ID = @EmployeeKey AND Order_ID <> @OrderKey AND Start_DateTime < @End AND ISNULL(End_Actual_Date, End_Estimate_Date) >= @DateBegin
                                    AND NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S WHERE S.Order_ID = OA.Order_ID)), 0)
    RETURN CASE WHEN @Hours > 0 THEN @Hours ELSE 0 END
END
GO

CREATE PROCEDURE QOREM_GETHOURSAVAILABLE_FRONTEND
    @OrderKey varchar(8), @DateBegin datetime, @DateEnd datetime, @EmployeeKey varchar(8), @HoursAvailable float = NULL OUTPUT AS
SET @HoursAvailable = dbo.hours_available(@OrderKey, @DateBegin, @DateEnd, @EmployeeKey)
GO

-- Whether an employee could work at a time: he has no other shift then and, if he declares single days, has declared it.
CREATE FUNCTION dbo.can_come (@Employee_ID char(8), @Start datetime, @Minutes int) RETURNS int AS
BEGIN
    DECLARE @Day datetime, @Quarters varchar(192), @From int
    IF EXISTS (SELECT * FROM EmployeeShift WHERE Employee_ID = @Employee_ID AND Start_DateTime < DATEADD(minute, @Minutes, @Start) AND End_DateTime > @Start)
        RETURN 0
    IF NOT EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101))
        RETURN 1
    SET @Day = CONVERT(datetime, CONVERT(varchar(10), @Start, 101), 101)
    SET @Quarters = ISNULL((SELECT CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date = @Day), REPLICATE('-', 96))
                  + ISNULL((SELECT CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date = DATEADD(day, 1, @Day)), REPLICATE('-', 96))
    SET @From = DATEDIFF(minute, @Day, @Start)
    RETURN CASE WHEN CHARINDEX('-', SUBSTRING(@Quarters, @From / 15 + 1, (@From % 15 + @Minutes + 14) / 15)) > 0 THEN 0 ELSE 1 END
END
GO
