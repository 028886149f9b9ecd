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

-- When an employee is available, and when he works. Ends are the last second that belongs to it.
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
    FROM (SELECT Employee_ID, Assignment_ID, Start_DateTime, End_DateTime FROM EmployeeShift UNION ALL SELECT Employee_ID, Assignment_ID, Start_DateTime, End_DateTime FROM WeeklyShift) S
         JOIN OrderAssignment A ON A.Assignment_ID = S.Assignment_ID
         JOIN OrderMaster O ON O.Order_ID = A.Order_ID
         LEFT JOIN CustomerMaster C ON C.Customer_ID = A.Customer_ID
         LEFT JOIN DivisionMaster D ON D.Division_ID = A.Division_ID
    WHERE S.Employee_ID = @employee_id
    ORDER BY 2
END
GO

-- What is left from today on of the hours that somebody has declared, and what his work takes, declared or not. Weekly work goes on for
-- long, so it counts as far as he declares.
CREATE PROCEDURE GRID_EMPLOYEE_AVAILABILITY_TOTALS @Employee_ID char(8) AS
SELECT MIN(Start_Date) AS [First Date],
       MAX(Start_Date) AS [Last Date],
       ISNULL(SUM(Available_Minutes), 0)
       - (SELECT ISNULL(SUM(15 * LEN(REPLACE(SUBSTRING(OWN.CurrentBitmask, DATEDIFF(minute, WORK.Start_Date, WORK.Start_DateTime) / 15 + 1, WORK.Duration_Minutes / 15), '-', ''))), 0)
          FROM EMPLOYEE_MICRO_AVAILABILITY OWN INNER JOIN WeeklyShift WORK ON WORK.Employee_ID = OWN.Employee_ID AND WORK.Start_Date = OWN.Start_Date
          WHERE OWN.Employee_ID = @Employee_ID AND OWN.Start_Date >= CONVERT(varchar(10), GETDATE(), 101)) AS [Available Minutes],
       (SELECT ISNULL(SUM(Duration_Minutes), 0) FROM EmployeeShift WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101))
       + (SELECT ISNULL(SUM(Duration_Minutes), 0) FROM WeeklyShift
          WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101)
            AND Start_Date <= (SELECT MAX(Start_Date) FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID)) AS [Scheduled Minutes]
FROM EMPLOYEE_MICRO_AVAILABILITY
WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(varchar(10), GETDATE(), 101)
GO

-- When employees are available, as one tells it to a customer. What somebody said before a placement began no longer counts.
CREATE VIEW WhenAvailable AS
SELECT EM.Employee_ID, CASE WHEN FREE.First_Date_Available > GETDATE() AND FREE.First_Date_Available > ISNULL(EM.CALC_Estimated_End, 0) THEN 'Available from ' + CONVERT(varchar(10), FREE.First_Date_Available, 101)
                            WHEN EM.Assignment_Active_Count > 0 AND EM.CALC_Estimated_End >= CONVERT(date, GETDATE()) THEN 'Available after ' + CONVERT(varchar(10), EM.CALC_Estimated_End, 101)
                            WHEN FREE.First_Date_Available IS NOT NULL AND EM.Assignment_Active_Count = 0 THEN 'Available now' END AS Told
FROM EmployeeMaster EM
     LEFT JOIN EmployeeAvailability FREE ON FREE.Employee_ID = EM.Employee_ID
                                        AND NOT EXISTS (SELECT * FROM OrderCareer PLACED WHERE PLACED.Employee_ID = EM.Employee_ID AND PLACED.StartDate >= FREE.First_Date_Available)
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
    SET @Hours = @Hours - ISNULL((SELECT SUM(Schedule_Weekly_Hours) FROM WeeklyWork
                                  WHERE Employee_ID = @EmployeeKey AND Order_ID <> @OrderKey AND Start_DateTime < @End AND Last_Date >= @DateBegin), 0)
    RETURN CASE WHEN @Hours > 0 THEN @Hours ELSE 0 END
END
GO

CREATE PROCEDURE QOREM_GETHOURSAVAILABLE_FRONTEND
    @OrderKey varchar(8), @DateBegin datetime, @DateEnd datetime, @EmployeeKey varchar(8), @HoursAvailable float = NULL OUTPUT AS
SET @HoursAvailable = dbo.hours_available(@OrderKey, @DateBegin, @DateEnd, @EmployeeKey)
GO

-- What keeps an employee from one shift, whatever else he is wanted for: another shift then, that he isn't available yet or, if he
-- declares single days, that he hasn't declared it.
CREATE FUNCTION dbo.why_not_then (@Employee_ID char(8), @Start datetime, @Minutes int) RETURNS varchar(100) AS
BEGIN
    DECLARE @Day datetime, @Quarters varchar(192), @From int, @Other char(8)
    SET @Other = (SELECT MIN(Order_ID) FROM EmployeeShift
                  WHERE Employee_ID = @Employee_ID AND Start_DateTime > DATEADD(day, -1, @Start) AND Start_DateTime < DATEADD(minute, @Minutes, @Start) AND End_DateTime > @Start)
    IF @Other IS NOT NULL RETURN 'Has a shift for order ' + @Other
    SET @Day = (SELECT First_Date_Available FROM EmployeeAvailability WHERE Employee_ID = @Employee_ID AND First_Date_Available > GETDATE())
    IF @Start < @Day RETURN 'Available from ' + CONVERT(varchar(10), @Day, 101)
    IF NOT EXISTS (SELECT * FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date >= CONVERT(date, GETDATE())) RETURN NULL
    SET @Day = CONVERT(date, @Start)
    SET @Quarters = ISNULL((SELECT CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date = @Day), REPLICATE('-', 96))
                  + ISNULL((SELECT CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = @Employee_ID AND Start_Date = DATEADD(day, 1, @Day)), REPLICATE('-', 96))
    SET @From = DATEDIFF(minute, @Day, @Start)
    RETURN CASE WHEN CHARINDEX('-', SUBSTRING(@Quarters, @From / 15 + 1, (@From % 15 + @Minutes + 14) / 15)) > 0 THEN 'Hasn''t declared these hours' END
END
GO

-- The shifts that an order has to offer, and those of the schedule that its match asks for instead.
CREATE VIEW OfferedShift AS
SELECT Order_ID, 0 AS IsOfMatch, Start_DateTime, Duration_Minutes FROM OrderDay WHERE Quantity_Filled < Quantity_Needed AND Start_Date >= CONVERT(date, GETDATE())
UNION ALL
SELECT Order_ID, 1, ISNULL(Start_DateTime, DATEADD(hour, 8, Start_Date)), ISNULL(Duration_Minutes, 480) FROM ZM_CUSTOM_SCHEDULE WHERE Start_Date >= CONVERT(date, GETDATE())
GO

-- Why an employee isn't free for an offered shift; NULL when he is. Matches, quick view, offers and calendars all ask here. Who
-- works by the week for others takes as many shifts of a week, from its first one on, as he has hours left. Without @IsOfMatch
-- the shift is looked at alone, as if no other were offered.
CREATE FUNCTION dbo.why_not_free (@Order_ID char(8), @IsOfMatch int, @Employee_ID char(8), @Start datetime, @Minutes int) RETURNS varchar(100) AS
BEGIN
    DECLARE @Reason varchar(100), @Other char(8), @Monday datetime, @Left int, @Earlier datetime, @Length int
    SET @Reason = dbo.why_not_then(@Employee_ID, @Start, @Minutes)
    IF @Reason IS NOT NULL RETURN @Reason
    SET @Other = (SELECT MIN(Order_ID) FROM WeeklyWork WHERE Employee_ID = @Employee_ID AND Order_ID <> @Order_ID AND Start_DateTime < DATEADD(day, 1, CONVERT(date, @Start)) AND Last_Date >= CONVERT(date, @Start))
    IF @Other IS NULL RETURN NULL
    SET @Monday = DATEADD(day, -DATEDIFF(day, '01/01/1900', @Start) % 7, CONVERT(date, @Start))
    SET @Left = dbo.hours_available(@Order_ID, @Monday, DATEADD(day, 6, @Monday), @Employee_ID) * 60
              - ISNULL((SELECT SUM(Duration_Minutes) FROM EmployeeShift WHERE Employee_ID = @Employee_ID AND Order_ID = @Order_ID AND Start_DateTime >= @Monday AND Start_DateTime < DATEADD(day, 7, @Monday)), 0)
    SET @Earlier = DATEADD(minute, -1, @Monday)
    WHILE @Left >= @Minutes AND @Earlier IS NOT NULL
    BEGIN
        SET @Earlier = (SELECT MIN(Start_DateTime) FROM OfferedShift WHERE Order_ID = @Order_ID AND IsOfMatch = @IsOfMatch AND Start_DateTime > @Earlier AND Start_DateTime < @Start)
        SET @Length = (SELECT MAX(Duration_Minutes) FROM OfferedShift WHERE Order_ID = @Order_ID AND IsOfMatch = @IsOfMatch AND Start_DateTime = @Earlier)
        IF @Length <= @Left AND dbo.why_not_then(@Employee_ID, @Earlier, @Length) IS NULL SET @Left = @Left - @Length
    END
    RETURN CASE WHEN @Left < @Minutes THEN 'Works by the week for order ' + @Other END
END
GO
