-- Lists of history entries and open tasks. Each column bears the caption that the grid layout gives it.

CREATE VIEW HistoryOfRecord AS
SELECT H.Actual_DateTime AS [Date],
       EVENT.Description AS Event,
       CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
       LEFT(COALESCE(NULLIF(H.Comment, ''), NULLIF(H.InternetSMTPSubject, ''), H.Event_Additional), 250) AS Comment, -- a short entry is often a subject alone, or an answer
       H.Actual_User AS [User],
       H.Employee_Name AS [Employee Name],
       H.Customer_Name AS [Customer Name],
       H.Contact_Name AS [Contact Name],
       H.AttachType AS [File Name],
       H.Employee_ID AS [Employee ID],
       H.Customer_ID AS [Customer ID],
       H.Division_ID AS [Division ID],
       H.Contact_ID AS [Contact ID],
       H.Order_ID AS [Order ID],
       H.Assignment_ID AS [Assignment ID],
       H.Event_Method AS Method,
       H.IsPayrollRelated AS Payroll,
       H.History_ID AS [History ID],
       CASE WHEN H.MoodIndicator = 'C' THEN 1 ELSE 0 END AS Red
FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
GO

-- What the lists of one record have in common. @Filter: 0 everything, 1 entries with a file, 2 those with a resume.
-- An employee deals with several customers; all others belong to one, and it counts whom somebody spoke with.
CREATE PROCEDURE LIST_HISTORY @Context char(2), @Key char(8), @Filter int, @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SELECT LIST.* INTO #Grid
    FROM dbo.EntriesOfRecord(@Context, @Key) ENTRY JOIN HistoryOfRecord LIST ON LIST.[History ID] = ENTRY.History_ID
    WHERE @Filter = 0 OR Attachment = 'Resume' OR @Filter = 1 AND Attachment <> ''
    DECLARE @Other varchar(20) = CASE @Context WHEN 'EM' THEN '[Customer Name]' ELSE '[Contact Name]' END
    EXECUTE ('SELECT [Date], Event, Attachment, Comment, [User], [Employee Name], ' + @Other + ', [File Name], [Employee ID], [Customer ID], [Division ID], '
             + '[Contact ID], [Order ID], [Assignment ID], Method, Payroll, [History ID], Red FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_vwHistoryEmployee @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'EM', @Key, @Filter, @SortOrder
GO

CREATE PROCEDURE GRID_vwHistoryCustomer @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'CM', @Key, @Filter, @SortOrder
GO

CREATE PROCEDURE GRID_vwHistoryDivision @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'DV', @Key, @Filter, @SortOrder
GO

CREATE PROCEDURE GRID_vwHistoryContact @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'CT', @Key, @Filter, @SortOrder
GO

CREATE PROCEDURE GRID_vwHistoryOrder @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'OM', @Key, @Filter, @SortOrder
GO

CREATE PROCEDURE GRID_vwHistoryAssignment @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
EXECUTE LIST_HISTORY 'OA', @Key, @Filter, @SortOrder
GO

-- The call reports of the contact whose report @Key is.
CREATE FUNCTION dbo.GRID_vwHistoryCallReport_ROWS (@Key char(8) = NULL, @Filter int = 0) RETURNS TABLE AS RETURN
SELECT Attachment, [Date], CASE WHEN EXISTS (SELECT * FROM ReadableHistory READABLE WHERE READABLE.History_ID = ENTRY.[History ID]) THEN Comment END AS Comment,
       [User], [File Name], [History ID], Red
FROM HistoryOfRecord ENTRY
WHERE [Contact ID] = (SELECT Contact_ID FROM History WHERE History_ID = @Key)
  AND [History ID] IN (SELECT History_ID FROM History WHERE SalesClassification IS NOT NULL)
  AND (@Filter = 0 OR Attachment = 'Resume' OR @Filter = 1 AND Attachment <> '')
GO

-- What was changed in a record, by whom. A customer's billing profiles are part of him.
CREATE FUNCTION dbo.GRID_vwHistorySystem_ROWS (@Context char(2) = NULL, @Key char(8) = NULL) RETURNS TABLE AS RETURN
SELECT Change_DateTime AS [Date], UPPER(Change_User) AS [User], LEFT(Changes, LEN(Changes) - 1) AS Changes
FROM HISTORY_SYSTEM WHERE Context IN (@Context, CASE @Context WHEN 'CM' THEN 'BP' END) AND RecordKey = @Key
GO

-- Whom a colleague has removed is named only to who sees all branches.
CREATE FUNCTION dbo.GRID_vwZentraMATCHAudit_ROWS (@Key char(8) = NULL) RETURNS TABLE AS RETURN
SELECT Change_DateTime AS [Date], Change_User AS [User],
       CASE WHEN Action_Performed LIKE 'Removed% - %' AND Change_User <> dbo.LoginUser() AND NOT EXISTS (SELECT * FROM SeesAllBranches)
            THEN LEFT(Action_Performed, CHARINDEX(' - ', Action_Performed) - 1) ELSE Action_Performed END AS Changes
FROM ZMAuditTrail WHERE ZentraMATCHKey = @Key
GO

-- What quick notes show above a new one: the last entries as text, all with @Count 0. @Events holds codes between "/".
CREATE PROCEDURE QOR_QUICKHISTORY_VIEW @Context char(2), @Key char(8), @Events varchar(max) = '', @Count int = 50, @WithPayroll int = 0 AS
BEGIN
    SET NOCOUNT ON
    IF @Count = 0
        SELECT @Count = COUNT(*) + 1 FROM dbo.EntriesOfRecord(@Context, @Key)
    SELECT TOP (@Count) dbo.fmt_datetime(H.Actual_DateTime)
                        + '   ' + ISNULL(H.Actual_User, '') + '   ' + ISNULL(EVENT.Description, '') AS Heading,
           COALESCE(NULLIF(H.Comment, ''), H.InternetSMTPSubject) AS Comment, '' AS Space
    FROM dbo.EntriesOfRecord(@Context, @Key) ENTRY JOIN History H ON H.History_ID = ENTRY.History_ID LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE (ISNULL(@Events, '') = '' OR CHARINDEX('/' + RTRIM(H.Event) + '/', @Events) > 0) AND (@WithPayroll = 1 OR H.IsPayrollRelated = 0)
    ORDER BY H.Actual_DateTime DESC, H.History_ID DESC
END
GO

-- Open items about a contact.
CREATE FUNCTION dbo.GRID_QORCT_GET_CALENDAR_ROWS (@Contact_ID char(8) = NULL) RETURNS TABLE AS RETURN
SELECT ISNULL(DatetimeActual, DatetimeSuggested) AS [Date / Time],
       LEFT(COALESCE(NULLIF(Subject, ''), Comment), 250) AS Subject,
       CASE WHEN DatetimeActual IS NULL THEN 'Task' ELSE 'Appointment' END AS Scheduled,
       EventCode AS [Event Code],
       UserOwner AS [User],
       PlannerKey AS [Planner ID]
FROM Planner
WHERE IsCompleted = 0 AND ContactKey = @Contact_ID
GO

CREATE VIEW OpenPlanItem AS
SELECT '0' AS [Select],
       ISNULL(PLAN_ITEM.DatetimeActual, PLAN_ITEM.DatetimeSuggested) AS [Date / Time],
       LEFT(COALESCE(NULLIF(PLAN_ITEM.Subject, ''), PLAN_ITEM.Comment), 250) AS Subject, -- a follow-up may have a comment alone
       CASE WHEN PLAN_ITEM.DatetimeActual IS NULL THEN 'Task' ELSE 'Appointment' END AS Actual,
       PLAN_ITEM.EventCode AS [Event Code],
       CASE WHEN EM.Employee_ID IS NOT NULL THEN RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) END AS [Employee Name],
       EM.Phone,
       EM.MobilePhone AS Cell,
       CM.Customer_Name AS [Customer Name],
       PLAN_ITEM.UserOwner AS [User],
       CASE WHEN OM.OrderType = 'C' THEN 'Career' ELSE '' END AS [Agenda Type],
       PLAN_ITEM.EmployeeKey AS [Employee ID],
       PLAN_ITEM.OrderKey AS [Order ID],
       PLAN_ITEM.PlannerKey AS [Planner ID],
       PLAN_ITEM.IsTimeless
FROM Planner PLAN_ITEM
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = PLAN_ITEM.EmployeeKey
     LEFT JOIN CustomerMaster CM ON CM.Customer_ID = PLAN_ITEM.CustomerKey
     LEFT JOIN OrderMaster OM ON OM.Order_ID = PLAN_ITEM.OrderKey
WHERE PLAN_ITEM.IsCompleted = 0
GO

-- Open items of a user, or of all users with '*'; with @PastDue and no day those whose time has passed. Contacts that are
-- planned automatically only come with @AutoPlan, and have all of their day. Who may not look employees up sees only his own
-- items about them.
CREATE FUNCTION dbo.PendingPlanItem (@User_ID varchar(36), @AutoPlan int, @PastDue int, @Date datetime, @TasksOnly int) RETURNS TABLE AS RETURN (
    SELECT * FROM OpenPlanItem
    WHERE (@User_ID = '*' OR [User] = @User_ID)
      AND (ISNULL([Employee ID], '') = '' OR [User] = (SELECT dbo.LoginUser()) OR (SELECT dbo.MaySee('EM02')) = 1)
      AND (@AutoPlan = 1 OR IsTimeless = 0)
      AND (@TasksOnly = 0 OR Actual = 'Task')
      AND (@Date IS NOT NULL OR @PastDue = 0 OR [Date / Time] < CASE WHEN IsTimeless = 1 THEN CONVERT(date, GETDATE()) ELSE GETDATE() END)
      AND (@Date IS NULL OR [Date / Time] < DATEADD(day, 1, @Date))
      AND (@Date IS NULL OR @PastDue = 1 OR [Date / Time] >= @Date))
GO

CREATE FUNCTION dbo.GRID_PLANNER_PENDING_ROWS (@User_ID varchar(36), @AutoPlan int = 1, @PastDue int = 0, @Date datetime = NULL, @TasksOnly int = 1) RETURNS TABLE AS RETURN
SELECT [Select], [Date / Time], Subject, Actual, [Event Code], [Employee Name], [Customer Name], [User], [Agenda Type], [Employee ID], [Order ID], [Planner ID]
FROM dbo.PendingPlanItem(@User_ID, @AutoPlan, @PastDue, @Date, @TasksOnly)
GO

-- The same with the telephone numbers of the employee.
CREATE FUNCTION dbo.GRID_PLANNER_PENDING_EXTRA_NUMBERS_ROWS (@User_ID varchar(36), @AutoPlan int = 1, @PastDue int = 0, @Date datetime = NULL, @TasksOnly int = 1) RETURNS TABLE AS RETURN
SELECT [Select], [Date / Time], Subject, Actual, [Event Code], [Employee Name], Phone, Cell, [Customer Name], [User], [Agenda Type], [Employee ID], [Order ID], [Planner ID]
FROM dbo.PendingPlanItem(@User_ID, @AutoPlan, @PastDue, @Date, @TasksOnly)
GO
