-- What keeps a person's hours and an order's days in step. People write what they declare and where somebody works;
-- the database works out what is left.

-- What his shifts leave of the hours that an employee has declared for a day. A quarter that a shift touches is taken.
CREATE FUNCTION dbo.free_quarters (@Employee_ID char(8), @Day datetime, @Bitmask char(96)) RETURNS char(96) AS
BEGIN
    DECLARE @Free char(96), @Start datetime, @From int, @To int
    SET @Free = @Bitmask
    SET @Start = DATEADD(day, -1, @Day)
    WHILE @Start IS NOT NULL
    BEGIN
        SET @Start = (SELECT MIN(Start_DateTime) FROM EmployeeShift
                      WHERE Employee_ID = @Employee_ID AND Start_DateTime > @Start AND Start_DateTime < DATEADD(day, 1, @Day))
        SET @From = DATEDIFF(minute, @Day, @Start)
        SET @To = (@From + 14 + (SELECT MAX(Duration_Minutes) FROM EmployeeShift WHERE Employee_ID = @Employee_ID AND Start_DateTime = @Start)) / 15
        SET @From = CASE WHEN @From < 0 THEN 0 ELSE @From / 15 END
        IF @To > 96 SET @To = 96
        IF @To > @From SET @Free = STUFF(@Free, @From + 1, @To - @From, REPLICATE('-', @To - @From))
    END
    RETURN @Free
END
GO

CREATE TRIGGER EMPLOYEE_MICRO_AVAILABILITY_Kept ON EMPLOYEE_MICRO_AVAILABILITY AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(Bitmask)
        UPDATE EMPLOYEE_MICRO_AVAILABILITY
        SET CurrentBitmask = REST.Quarters, Available_Minutes = 15 * LEN(REPLACE(REST.Quarters, '-', ''))
        FROM EMPLOYEE_MICRO_AVAILABILITY OWN
             INNER JOIN (SELECT Employee_ID, Start_Date, dbo.free_quarters(Employee_ID, Start_Date, Bitmask) AS Quarters FROM inserted) REST
                 ON REST.Employee_ID = OWN.Employee_ID AND REST.Start_Date = OWN.Start_Date
END
GO

-- Whoever is put on a day or taken off it has other hours left, on that day and after midnight, and his order has other places.
CREATE TRIGGER ORDER_ASSIGNMENT_SCHEDULE_Kept ON ORDER_ASSIGNMENT_SCHEDULE AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    UPDATE EMPLOYEE_MICRO_AVAILABILITY SET Bitmask = OWN.Bitmask
    FROM EMPLOYEE_MICRO_AVAILABILITY OWN, OrderAssignment OA,
         (SELECT Assignment_ID, Start_DateTime FROM inserted UNION SELECT Assignment_ID, Start_DateTime FROM deleted) CHANGED
    WHERE OA.Assignment_ID = CHANGED.Assignment_ID AND OWN.Employee_ID = OA.Employee_ID
      AND OWN.Start_Date > DATEADD(day, -1, CHANGED.Start_DateTime) AND OWN.Start_Date <= DATEADD(day, 1, CHANGED.Start_DateTime)
    UPDATE OrderMaster SET Status = dbo.open_state(Order_ID)
    WHERE Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted) AND Status IN ('1', '2') AND Status <> dbo.open_state(Order_ID)
END
GO

-- The people of a day go with it: to its new hours, or off it.
CREATE TRIGGER ORDER_SCHEDULE_Kept ON ORDER_SCHEDULE AFTER UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    UPDATE ORDER_ASSIGNMENT_SCHEDULE SET Start_DateTime = CHANGED.Start_DateTime
    FROM ORDER_ASSIGNMENT_SCHEDULE A, deleted BEFORE, inserted CHANGED
    WHERE A.Order_ID = BEFORE.Order_ID AND A.Start_DateTime = BEFORE.Start_DateTime
      AND CHANGED.Order_ID = BEFORE.Order_ID AND CHANGED.Start_Date = BEFORE.Start_Date
    UPDATE OrderAssignment SET Start_DateTime = CHANGED.Start_DateTime
    FROM OrderAssignment OA, deleted BEFORE, inserted CHANGED
    WHERE OA.Order_ID = BEFORE.Order_ID AND OA.Start_DateTime = BEFORE.Start_DateTime
      AND CHANGED.Order_ID = BEFORE.Order_ID AND CHANGED.Start_Date = BEFORE.Start_Date AND CHANGED.Start_DateTime <> BEFORE.Start_DateTime
    DELETE FROM ORDER_ASSIGNMENT_SCHEDULE
    WHERE Order_ID IN (SELECT Order_ID FROM deleted)
      AND EXISTS (SELECT * FROM deleted GONE
                  WHERE GONE.Order_ID = ORDER_ASSIGNMENT_SCHEDULE.Order_ID AND GONE.Start_DateTime = ORDER_ASSIGNMENT_SCHEDULE.Start_DateTime)
      AND NOT EXISTS (SELECT * FROM ORDER_SCHEDULE S
                      WHERE S.Order_ID = ORDER_ASSIGNMENT_SCHEDULE.Order_ID AND S.Start_DateTime = ORDER_ASSIGNMENT_SCHEDULE.Start_DateTime)
    -- Who would have begun or ended on a day that isn't wanted any more begins with the first and ends with the last that he still has.
    UPDATE OrderAssignment SET Start_DateTime = DAYS.First
    FROM OrderAssignment OA
         INNER JOIN deleted GONE ON GONE.Order_ID = OA.Order_ID AND GONE.Start_Date = CONVERT(date, OA.Start_DateTime)
         INNER JOIN (SELECT Assignment_ID, MIN(Start_DateTime) AS First FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID IN (SELECT Order_ID FROM deleted) GROUP BY Assignment_ID) DAYS ON DAYS.Assignment_ID = OA.Assignment_ID
    WHERE GONE.Start_Date >= CONVERT(date, GETDATE()) AND DAYS.First >= DATEADD(day, 1, GONE.Start_Date)
    UPDATE OrderAssignment SET End_Estimate_Date = DAYS.Last
    FROM OrderAssignment OA
         INNER JOIN deleted GONE ON GONE.Order_ID = OA.Order_ID AND GONE.Start_Date = OA.End_Estimate_Date
         INNER JOIN (SELECT Assignment_ID, CONVERT(date, MAX(Start_DateTime)) AS Last FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID IN (SELECT Order_ID FROM deleted) GROUP BY Assignment_ID) DAYS ON DAYS.Assignment_ID = OA.Assignment_ID
    WHERE GONE.Start_Date >= CONVERT(date, GETDATE()) AND DAYS.Last < GONE.Start_Date
    -- Who has none begins with the order's next one, and doesn't work by the week until then.
    UPDATE OrderAssignment SET Start_DateTime = DAYS.First
    FROM OrderAssignment OA
         INNER JOIN deleted GONE ON GONE.Order_ID = OA.Order_ID AND GONE.Start_Date = CONVERT(date, OA.Start_DateTime)
         INNER JOIN (SELECT Order_ID, MIN(Start_DateTime) AS First FROM ORDER_SCHEDULE WHERE Order_ID IN (SELECT Order_ID FROM deleted) GROUP BY Order_ID) DAYS ON DAYS.Order_ID = OA.Order_ID
    WHERE GONE.Start_Date >= CONVERT(date, GETDATE()) AND DAYS.First >= DATEADD(day, 1, GONE.Start_Date)
END
GO

-- Lists, letters and searches for people go by the order itself: it lasts as long as it has days, or somebody begins before them,
-- and needs as many people as the fullest.
CREATE TRIGGER ORDER_SCHEDULE_Order ON ORDER_SCHEDULE AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    UPDATE OrderMaster SET Start_DateTime = DAYS.First, End_Estimate_Date = DAYS.Last, Quantity_Needed = DAYS.Needed
    FROM OrderMaster OM
         INNER JOIN (SELECT Order_ID, Last, Needed, CASE WHEN Begun < First THEN Begun ELSE First END AS First
                     FROM (SELECT S.Order_ID, MIN(S.Start_DateTime) AS First, MAX(S.Start_Date) AS Last, MAX(S.Quantity_Needed) AS Needed,
                                  (SELECT MIN(OA.Start_DateTime) FROM OrderAssignment OA WHERE OA.Order_ID = S.Order_ID) AS Begun
                           FROM ORDER_SCHEDULE S WHERE S.Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted) GROUP BY S.Order_ID) PLANNED) DAYS ON DAYS.Order_ID = OM.Order_ID
    WHERE ISNULL(OM.Start_DateTime, 0) <> DAYS.First OR ISNULL(OM.End_Estimate_Date, 0) <> DAYS.Last OR OM.Quantity_Needed <> DAYS.Needed
    UPDATE OrderMaster SET Status = dbo.open_state(Order_ID)
    WHERE Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted) AND Status IN ('1', '2') AND Status <> dbo.open_state(Order_ID)
END
GO

-- An ended assignment gives back the days after its end. Where it goes to another person, both have other hours left.
CREATE TRIGGER OrderAssignment_Days ON OrderAssignment AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(End_Actual_Date)
        DELETE FROM ORDER_ASSIGNMENT_SCHEDULE
        WHERE Assignment_ID IN (SELECT Assignment_ID FROM inserted)
          AND EXISTS (SELECT * FROM inserted ENDED WHERE ENDED.Assignment_ID = ORDER_ASSIGNMENT_SCHEDULE.Assignment_ID
                                                     AND ORDER_ASSIGNMENT_SCHEDULE.Start_DateTime >= DATEADD(day, 1, ENDED.End_Actual_Date))
    IF EXISTS (SELECT * FROM inserted N, deleted O WHERE O.Assignment_ID = N.Assignment_ID AND O.Employee_ID <> N.Employee_ID)
        UPDATE EMPLOYEE_MICRO_AVAILABILITY SET Bitmask = Bitmask
        WHERE Employee_ID IN (SELECT Employee_ID FROM inserted UNION SELECT Employee_ID FROM deleted)
END
GO
