-- Lists of history entries and open tasks. Each column bears the caption that the grid layout gives it;
-- @SortOrder is a list of column numbers, each with or without DESC.

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryEmployee @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Employee_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryCustomer @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Customer_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryDivision @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Division_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryContact @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Contact_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryOrder @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Order_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- @Filter: 0 everything, 1 entries with a resume, 2 entries with another file.
CREATE PROCEDURE GRID_vwHistoryAssignment @SortOrder varchar(100), @Key char(8) = NULL, @Filter int = 0 AS
BEGIN
    SET NOCOUNT ON
    SELECT H.Actual_DateTime AS [Date],
           EVENT.Description AS Event,
           CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'Resume' ELSE 'Attchmnt' END AS Attachment,
           LEFT(H.Comment, 250) AS Comment,
           H.Actual_User AS [User],
           H.Employee_Name AS [Employee Name],
           H.Customer_Name AS [Customer Name],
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
    INTO #Grid
    FROM History H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
    WHERE H.Assignment_ID = @Key
      AND (@Filter = 0 OR @Filter = 1 AND H.IsAttachResume = 1 OR @Filter = 2 AND H.AttachType IS NOT NULL AND H.IsAttachResume = 0)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Open items of a user, or of all users with '*'.
CREATE PROCEDURE GRID_PLANNER_PENDING @SortOrder varchar(100), @User_ID varchar(36), @AutoPlan int = 1, @PastDue int = 0, @Date datetime = NULL, @TasksOnly int = 1 AS
BEGIN
    SET NOCOUNT ON
    SELECT '0' AS [Select],
           PLAN_ITEM.DatetimeSuggested AS [Date / Time],
           PLAN_ITEM.Subject,
           CASE WHEN PLAN_ITEM.DatetimeActual IS NULL THEN 'Task' ELSE 'Appointment' END AS Actual,
           PLAN_ITEM.EventCode AS [Event Code],
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           CM.Customer_Name AS [Customer Name],
           PLAN_ITEM.UserOwner AS [User],
           CASE WHEN OM.OrderType = 'C' THEN 'Career' ELSE '' END AS [Agenda Type],
           PLAN_ITEM.EmployeeKey AS [Employee ID],
           PLAN_ITEM.OrderKey AS [Order ID],
           PLAN_ITEM.PlannerKey AS [Planner ID]
    INTO #Grid
    FROM Planner PLAN_ITEM
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = PLAN_ITEM.EmployeeKey
         LEFT JOIN CustomerMaster CM ON CM.Customer_ID = PLAN_ITEM.CustomerKey
         LEFT JOIN OrderMaster OM ON OM.Order_ID = PLAN_ITEM.OrderKey
    WHERE PLAN_ITEM.IsCompleted = 0
      AND (@User_ID = '*' OR PLAN_ITEM.UserOwner = @User_ID)
      AND (@TasksOnly = 0 OR PLAN_ITEM.DatetimeActual IS NULL)
      AND (@Date IS NULL OR PLAN_ITEM.DatetimeSuggested < DATEADD(day, 1, @Date))
      AND (@Date IS NULL OR @PastDue = 1 OR PLAN_ITEM.DatetimeSuggested >= @Date)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- The same with the telephone numbers of the employee.
CREATE PROCEDURE GRID_PLANNER_PENDING_EXTRA_NUMBERS @SortOrder varchar(100), @User_ID varchar(36), @AutoPlan int = 1, @PastDue int = 0, @Date datetime = NULL, @TasksOnly int = 1 AS
BEGIN
    SET NOCOUNT ON
    SELECT '0' AS [Select],
           PLAN_ITEM.DatetimeSuggested AS [Date / Time],
           PLAN_ITEM.Subject,
           CASE WHEN PLAN_ITEM.DatetimeActual IS NULL THEN 'Task' ELSE 'Appointment' END AS Actual,
           PLAN_ITEM.EventCode AS [Event Code],
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           EM.Phone,
           EM.MobilePhone AS Cell,
           CM.Customer_Name AS [Customer Name],
           PLAN_ITEM.UserOwner AS [User],
           CASE WHEN OM.OrderType = 'C' THEN 'Career' ELSE '' END AS [Agenda Type],
           PLAN_ITEM.EmployeeKey AS [Employee ID],
           PLAN_ITEM.OrderKey AS [Order ID],
           PLAN_ITEM.PlannerKey AS [Planner ID]
    INTO #Grid
    FROM Planner PLAN_ITEM
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = PLAN_ITEM.EmployeeKey
         LEFT JOIN CustomerMaster CM ON CM.Customer_ID = PLAN_ITEM.CustomerKey
         LEFT JOIN OrderMaster OM ON OM.Order_ID = PLAN_ITEM.OrderKey
    WHERE PLAN_ITEM.IsCompleted = 0
      AND (@User_ID = '*' OR PLAN_ITEM.UserOwner = @User_ID)
      AND (@TasksOnly = 0 OR PLAN_ITEM.DatetimeActual IS NULL)
      AND (@Date IS NULL OR PLAN_ITEM.DatetimeSuggested < DATEADD(day, 1, @Date))
      AND (@Date IS NULL OR @PastDue = 1 OR PLAN_ITEM.DatetimeSuggested >= @Date)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
