-- Evaluations of assignments: by the customer (merit) and by the employee (satisfaction).

-- Whom to ask about the assignments that somebody worked on between two days, for the orders of a user or of all with '*'.
CREATE FUNCTION dbo.GRID_LIST_ASSIGNMENT_RAVL_ROWS (@User_ID varchar(36) = '*', @Start datetime, @End datetime) RETURNS TABLE AS RETURN
SELECT '0' AS [Select],
       CASE WHEN Supervisor_Email <> '' THEN '0' ELSE '' END AS [Email ?],
       Supervisor_Name AS Supervisor,
       Customer_Name AS [Customer Name],
       Employee_Name AS [Employee Name],
       Position_Title AS Position,
       Start_DateTime AS Start,
       RAVL_Merit_Printed AS Printed,
       Last_Merit AS Appraised,
       Supervisor_Email AS [Email Address],
       Assignment_ID AS [Assignment ID]
FROM EvaluationForm
WHERE (@User_ID = '*' OR User_Owner = @User_ID) AND Start_DateTime < DATEADD(day, 1, @End) AND (End_Actual_Date IS NULL OR End_Actual_Date >= @Start)
GO

CREATE FUNCTION dbo.GRID_LIST_SATISFACTION_RAVL_ROWS (@User_ID varchar(36) = '*', @Start datetime, @End datetime) RETURNS TABLE AS RETURN
SELECT '0' AS [Select],
       CASE WHEN Employee_Email <> '' THEN '0' ELSE '' END AS [Email ?],
       Employee_Name AS [Employee Name],
       Customer_Name AS [Customer Name],
       Position_Title AS Position,
       Start_DateTime AS Start,
       RAVL_Satisfaction_Printed AS Printed,
       Last_Satisfaction AS Appraised,
       Employee_Email AS [Email Address],
       Assignment_ID AS [Assignment ID]
FROM EvaluationForm
WHERE (@User_ID = '*' OR User_Owner = @User_ID) AND Start_DateTime < DATEADD(day, 1, @End) AND (End_Actual_Date IS NULL OR End_Actual_Date >= @Start)
GO

-- The values of one printed form, by their place. What is called Customer_ID holds the customer's name.
CREATE PROCEDURE EP_GET_RAVL_PRINT @Form varchar(30), @Assignment_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    IF @Form = 'Merit Evaluation'
        SELECT RAVL_Line_1, RAVL_Line_2, Customer_Name AS Customer_ID, Supervisor_Name, Customer_Address1 AS Address_1, Customer_Address2 AS Address_2,
               Customer_City AS CityStateZIP, Employee_ID, Employee_Name, Position_Title AS Job_Title, Start AS OAStart_DateTime, Last_Merit AS Last_Eval, RAVL_Line_3
        FROM EvaluationForm WHERE Assignment_ID = @Assignment_ID
    ELSE
        SELECT RAVL_Line_1, RAVL_Line_2, Employee_Name, Employee_Address1 AS Address_1, Employee_Address2 AS Address_2, Employee_City AS CityStateZIP,
               Customer_Name AS Customer_ID, Position_Title AS Job_Title, Start AS OAStart_DateTime, Last_Satisfaction AS Last_Eval, RAVL_Line_3
        FROM EvaluationForm WHERE Assignment_ID = @Assignment_ID
END
GO
