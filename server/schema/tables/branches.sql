-- Branch security: while it is on, a login sees the employees, divisions and orders of its own branches, and what hangs on
-- them. The server leaves the other rows out of every statement, so that no list and no screen has to think of it. What
-- counts, keeps columns, deletes or pays sees all of them: it is written WITH EXECUTE AS OWNER.

CREATE VIEW SeesAllBranches AS
SELECT 1 AS Yes
WHERE USER_NAME() = 'dbo' OR NOT EXISTS (SELECT * FROM dbo.CFG_BranchProfile WHERE Branch_ID NOT IN (SELECT BranchKey FROM dbo.BranchesOf(dbo.LoginUser())))
GO

-- What has no branch is everybody's.
CREATE VIEW MyBranches AS
SELECT BranchKey FROM dbo.BranchesOf(dbo.LoginUser()) UNION ALL SELECT ''
GO

CREATE FUNCTION dbo.IsInMyBranches (@Branch_ID varchar(6)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches) OR ISNULL(@Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)
GO

-- What belongs to a record is seen by those who see the record; what belongs to several, by those who see all of them.
CREATE FUNCTION dbo.IsOfMyEmployees (@Employee_ID char(8)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches)
          OR (@Employee_ID IS NULL OR EXISTS (SELECT * FROM dbo.EmployeeMaster WHERE Employee_ID = @Employee_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
GO

CREATE FUNCTION dbo.IsOfMyDivisions (@Division_ID char(8)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches)
          OR (@Division_ID IS NULL OR EXISTS (SELECT * FROM dbo.DivisionMaster WHERE Division_ID = @Division_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
GO

CREATE FUNCTION dbo.IsOfMyOrders (@Order_ID char(8)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches)
          OR (@Order_ID IS NULL OR EXISTS (SELECT * FROM dbo.OrderMaster WHERE Order_ID = @Order_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
GO

CREATE FUNCTION dbo.IsOfMyApplicants (@Employee_ID char(8), @Order_ID char(8)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches)
          OR (@Employee_ID IS NULL OR EXISTS (SELECT * FROM dbo.EmployeeMaster WHERE Employee_ID = @Employee_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
         AND (@Order_ID IS NULL OR EXISTS (SELECT * FROM dbo.OrderMaster WHERE Order_ID = @Order_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
GO

CREATE FUNCTION dbo.IsOfMyRecords (@Employee_ID char(8), @Division_ID char(8), @Order_ID char(8)) RETURNS TABLE AS
RETURN SELECT 1 AS Yes
       WHERE EXISTS (SELECT * FROM dbo.SeesAllBranches)
          OR (@Employee_ID IS NULL OR EXISTS (SELECT * FROM dbo.EmployeeMaster WHERE Employee_ID = @Employee_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
         AND (@Division_ID IS NULL OR EXISTS (SELECT * FROM dbo.DivisionMaster WHERE Division_ID = @Division_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
         AND (@Order_ID IS NULL OR EXISTS (SELECT * FROM dbo.OrderMaster WHERE Order_ID = @Order_ID AND ISNULL(Branch_ID, '') IN (SELECT BranchKey FROM dbo.MyBranches)))
GO

-- Whether a record is there, but in a branch that this user doesn't see. An assignment is of its order and its employee.
CREATE FUNCTION dbo.IsHidden (@TableName varchar(50), @User varchar(36), @Key varchar(50)) RETURNS int WITH EXECUTE AS OWNER AS
BEGIN
    DECLARE @Branch varchar(6), @Other varchar(6)
    IF @TableName = 'EMPLOYEEMASTER'
        SELECT @Branch = Branch_ID FROM EmployeeMaster WHERE Employee_ID = @Key
    IF @TableName = 'DIVISIONMASTER'
        SELECT @Branch = Branch_ID FROM DivisionMaster WHERE Division_ID = @Key
    IF @TableName = 'CONTACTMASTER'
        SELECT @Branch = DIVISION.Branch_ID FROM ContactMaster CONTACT, DivisionMaster DIVISION WHERE CONTACT.Contact_ID = @Key AND DIVISION.Division_ID = CONTACT.Division_ID
    IF @TableName = 'CUSTOMERBILLINGPROFILE'
        SELECT @Branch = ProfitCenterKey FROM CustomerBillingProfile WHERE BillingProfileKey = @Key
    IF @TableName IN ('ORDERMASTER', 'ORDERMASTER-DESCRIPTION')
        SELECT @Branch = Branch_ID FROM OrderMaster WHERE Order_ID = @Key
    IF @TableName = 'ORDERASSIGNMENT'
        SELECT @Branch = OM.Branch_ID, @Other = EM.Branch_ID
        FROM OrderAssignment OA, OrderMaster OM, EmployeeMaster EM WHERE OA.Assignment_ID = @Key AND OM.Order_ID = OA.Order_ID AND EM.Employee_ID = OA.Employee_ID
    RETURN CASE WHEN EXISTS (SELECT * FROM CFG_BranchProfile WHERE Branch_ID IN (@Branch, @Other) AND Branch_ID NOT IN (SELECT BranchKey FROM dbo.BranchesOf(@User)))
                THEN 1 ELSE 0 END
END
GO

-- Assignments have no filter of their own: whether somebody is free depends on all of them. Their lists join the order and
-- the employee, and lack what the login doesn't see.
CREATE SECURITY POLICY BranchFilter
    ADD FILTER PREDICATE dbo.IsInMyBranches(Branch_ID) ON dbo.EmployeeMaster,
    ADD FILTER PREDICATE dbo.IsInMyBranches(Branch_ID) ON dbo.DivisionMaster,
    ADD FILTER PREDICATE dbo.IsInMyBranches(Branch_ID) ON dbo.OrderMaster,
    ADD FILTER PREDICATE dbo.IsOfMyDivisions(Division_ID) ON dbo.ContactMaster,
    ADD FILTER PREDICATE dbo.IsOfMyRecords(Employee_ID, Division_ID, Order_ID) ON dbo.History,
    ADD FILTER PREDICATE dbo.IsOfMyEmployees(Employee_ID) ON dbo.Resume,
    ADD FILTER PREDICATE dbo.IsOfMyApplicants(EmployeeKey, OrderKey) ON dbo.ResumeStatus,
    ADD FILTER PREDICATE dbo.IsOfMyRecords(EmployeeKey, DivisionKey, OrderKey) ON dbo.Planner,
    ADD FILTER PREDICATE dbo.IsOfMyOrders(OrderKey) ON dbo.ZentraMATCHSearches
    WITH (STATE = ON, SCHEMABINDING = OFF)
GO
