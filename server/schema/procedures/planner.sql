-- What is planned: tasks, due at some time, and appointments, which have a beginning and a length.

-- Writes one item and answers with its parameters, the new key among them.
CREATE PROCEDURE PLANNER_INSERT
    @Subject varchar(254) = NULL, @UserOwner varchar(36) = NULL, @EventCode varchar(15) = NULL, @IsCompleted int = 0, @IsTimeless int = 0,
    @DatetimeSuggested datetime = NULL, @DatetimeActual datetime = NULL, @DatetimeAlarm datetime = NULL, @DurationMinutes int = 0, @Comment varchar(max) = NULL,
    @EmployeeKey varchar(8) = NULL, @CustomerKey varchar(8) = NULL, @DivisionKey varchar(8) = NULL, @ContactKey varchar(8) = NULL,
    @OrderKey varchar(8) = NULL, @AssignmentKey varchar(8) = NULL,
    @IsSMTPEmployee int = 0, @IsSMTPCustomer int = 0, @IsSMTPDivision int = 0, @IsSMTPContact int = 0,
    @IsSMTPOrderTaken int = 0, @IsSMTPOrderStart int = 0, @IsSMTPOrderSupervisor int = 0, @SMTPOther varchar(75) = NULL,
    @PlannerKey varchar(8) = NULL OUTPUT
AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'Planner', @Key OUTPUT
    INSERT INTO Planner (PlannerKey, Subject, UserOwner, EventCode, IsCompleted, IsTimeless, DatetimeSuggested, DatetimeActual, DatetimeAlarm, DurationMinutes, Comment,
                         EmployeeKey, CustomerKey, DivisionKey, ContactKey, OrderKey, AssignmentKey,
                         IsSMTPEmployee, IsSMTPCustomer, IsSMTPDivision, IsSMTPContact, IsSMTPOrderTaken, IsSMTPOrderStart, IsSMTPOrderSupervisor, SMTPOther)
    VALUES (@Key, @Subject, ISNULL(@UserOwner, SYSTEM_USER), @EventCode, ISNULL(@IsCompleted, 0), ISNULL(@IsTimeless, 0), ISNULL(@DatetimeSuggested, GETDATE()), @DatetimeActual,
            @DatetimeAlarm, ISNULL(@DurationMinutes, 0), REPLACE(@Comment, '''''', ''''),
            NULLIF(@EmployeeKey, ''), NULLIF(@CustomerKey, ''), NULLIF(@DivisionKey, ''), NULLIF(@ContactKey, ''), NULLIF(@OrderKey, ''), NULLIF(@AssignmentKey, ''),
            ISNULL(@IsSMTPEmployee, 0), ISNULL(@IsSMTPCustomer, 0), ISNULL(@IsSMTPDivision, 0), ISNULL(@IsSMTPContact, 0), ISNULL(@IsSMTPOrderTaken, 0),
            ISNULL(@IsSMTPOrderStart, 0), ISNULL(@IsSMTPOrderSupervisor, 0), @SMTPOther)
    SET @PlannerKey = @Key
    SELECT @Subject AS Subject, @UserOwner AS UserOwner, @EventCode AS EventCode, @IsCompleted AS IsCompleted, @IsTimeless AS IsTimeless,
           @DatetimeSuggested AS DatetimeSuggested, @DatetimeActual AS DatetimeActual, @DatetimeAlarm AS DatetimeAlarm, @DurationMinutes AS DurationMinutes, @Comment AS Comment,
           @EmployeeKey AS EmployeeKey, @CustomerKey AS CustomerKey, @DivisionKey AS DivisionKey, @ContactKey AS ContactKey, @OrderKey AS OrderKey, @AssignmentKey AS AssignmentKey,
           @IsSMTPEmployee AS IsSMTPEmployee, @IsSMTPCustomer AS IsSMTPCustomer, @IsSMTPDivision AS IsSMTPDivision, @IsSMTPContact AS IsSMTPContact,
           @IsSMTPOrderTaken AS IsSMTPOrderTaken, @IsSMTPOrderStart AS IsSMTPOrderStart, @IsSMTPOrderSupervisor AS IsSMTPOrderSupervisor, @SMTPOther AS SMTPOther,
           @PlannerKey AS PlannerKey
END
GO

CREATE PROCEDURE PLANNER_COMPLETE @PlannerKey varchar(8) AS
UPDATE Planner SET IsCompleted = 1 WHERE PlannerKey = @PlannerKey
GO

-- The scheduled shifts of a customer's orders, with the people needed and assigned.
CREATE PROCEDURE GRID_CUSTOMER_PLANNER @Customer_ID varchar(8), @From datetime, @To datetime AS
SELECT S.Start_DateTime, DATEADD(minute, S.Duration_Minutes, S.Start_DateTime) AS End_DateTime, S.Order_ID, S.Quantity_Needed,
       (SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE A WHERE A.Order_ID = S.Order_ID AND A.Start_DateTime = S.Start_DateTime) AS Assigned,
       M.Status, M.Position_Title, D.Division_Name
FROM OrderMaster M JOIN ORDER_SCHEDULE S ON S.Order_ID = M.Order_ID LEFT JOIN DivisionMaster D ON D.Division_ID = M.Division_ID
WHERE M.Customer_ID = @Customer_ID AND S.Start_Date BETWEEN @From AND @To
ORDER BY S.Start_DateTime, S.Order_ID
GO

-- The days on which something is still to be done.
CREATE PROCEDURE PLANNER_COUNTCALENDAR_RANGE @First datetime, @Last datetime, @User varchar(36) = NULL AS
SELECT DISTINCT CONVERT(varchar(10), ISNULL(DatetimeActual, DatetimeSuggested), 101) AS Day
FROM Planner
WHERE IsCompleted = 0 AND ISNULL(DatetimeActual, DatetimeSuggested) >= @First AND ISNULL(DatetimeActual, DatetimeSuggested) < DATEADD(day, 1, @Last)
  AND (@User IS NULL OR UserOwner = @User)
GO
