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
    VALUES (@Key, @Subject, ISNULL(@UserOwner, dbo.LoginUser()), @EventCode, ISNULL(@IsCompleted, 0), ISNULL(@IsTimeless, 0), ISNULL(@DatetimeSuggested, GETDATE()), @DatetimeActual,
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

-- The days on which something is still to be done. Contacts that are planned automatically don't mark a day.
CREATE PROCEDURE PLANNER_COUNTCALENDAR_RANGE @First datetime, @Last datetime, @User varchar(36) = NULL AS
SELECT DISTINCT CONVERT(varchar(10), ISNULL(DatetimeActual, DatetimeSuggested), 101) AS Day
FROM Planner
WHERE IsCompleted = 0 AND IsTimeless = 0 AND ISNULL(DatetimeActual, DatetimeSuggested) >= @First AND ISNULL(DatetimeActual, DatetimeSuggested) < DATEADD(day, 1, @Last)
  AND (@User IS NULL OR UserOwner = @User)
GO

-- The appointments of the month that begins with @First. Clients read the columns by their place. An item of a career
-- order belongs to the order's steps: without its time it is a task again.
CREATE PROCEDURE PLANNER_SCHEDULED_MONTH @First datetime, @User varchar(36) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT ITEM.UserOwner, ITEM.CustomerKey, ITEM.ContactKey,
           CM.Customer_Name AS Customer, RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) AS Contact, RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Employee,
           ITEM.EmployeeKey, ITEM.DatetimeActual AS StartDate, ITEM.DatetimeActual AS StartTime, ITEM.EventCode, ITEM.PlannerKey, ITEM.DurationMinutes,
           ITEM.DatetimeAlarm AS AlarmDate, ITEM.DatetimeAlarm AS AlarmTime, ITEM.IsCompleted, EVENT.Description AS Hint, ITEM.Subject, ITEM.Comment,
           CASE WHEN OM.OrderType = 'C' THEN 1 ELSE 0 END AS IsManaged, '' AS HistoryKey
    FROM Planner ITEM
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = ITEM.EmployeeKey
         LEFT JOIN CustomerMaster CM ON CM.Customer_ID = ITEM.CustomerKey
         LEFT JOIN ContactMaster CT ON CT.Contact_ID = ITEM.ContactKey
         LEFT JOIN OrderMaster OM ON OM.Order_ID = ITEM.OrderKey
         LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = ITEM.EventCode
    WHERE ITEM.DatetimeActual >= @First AND ITEM.DatetimeActual < DATEADD(month, 1, @First) AND (@User IS NULL OR ITEM.UserOwner = @User)
    ORDER BY ITEM.DatetimeActual
END
GO

-- How much there is on each day from @First until before @End: appointments, and the tasks that are not done yet.
CREATE PROCEDURE PLANNER_COUNTALL_RANGE @First datetime, @End datetime, @User varchar(36) = NULL AS
SELECT CONVERT(varchar(10), ISNULL(DatetimeActual, DatetimeSuggested), 101) AS Day, COUNT(*) AS Items, COUNT(DatetimeActual) AS Appointments
FROM Planner
WHERE (IsCompleted = 0 OR DatetimeActual IS NOT NULL) AND IsTimeless = 0 AND ISNULL(DatetimeActual, DatetimeSuggested) >= @First AND ISNULL(DatetimeActual, DatetimeSuggested) < @End
  AND (@User IS NULL OR UserOwner = @User)
GROUP BY CONVERT(varchar(10), ISNULL(DatetimeActual, DatetimeSuggested), 101)
GO
