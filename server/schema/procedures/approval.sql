-- Records that wait for approval, and employees who may be entered twice.

-- '*' shows what waits for all users. What has no owner is everybody's.
CREATE FUNCTION dbo.GRID_SANCTRA_ROWS (@User_ID varchar(36) = '*') RETURNS TABLE AS RETURN
SELECT Type, Status, Name, CONVERT(smalldatetime, Since) AS Since, UserOwner AS Owner, Employee_ID AS [Employee ID], Contact_ID AS [Contact ID], Order_ID AS [Order ID]
FROM ApprovalQueue WHERE @User_ID = '*' OR ISNULL(UserOwner, '') IN ('', @User_ID)
GO

-- Others who bear the name, also the other way round, or have the telephone number or e-mail address of this employee; with
-- what they have in common, and the likeliest first.
CREATE PROCEDURE FindSimilarEmployees @Last_Name varchar(25), @First_Name varchar(20), @Employee_ID char(8), @ShowBoth bit WITH EXECUTE AS OWNER AS
BEGIN
    -- Somebody of another branch is found by his whole name, not by a pattern, and not by whom he resembles.
    SELECT @Last_Name = REPLACE(REPLACE(REPLACE(@Last_Name, '%', ''), '_', ''), '[', ''), @First_Name = REPLACE(REPLACE(REPLACE(@First_Name, '%', ''), '_', ''), '[', '')
    IF dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), @Employee_ID) = 1 SET @Employee_ID = NULL
    SELECT EM.Employee_ID, EM.Branch_ID, MIN(ALIKE.Doubt) AS Doubt, STRING_AGG(ALIKE.Reason, ', ') WITHIN GROUP (ORDER BY ALIKE.Doubt) AS Reasons
    FROM EmployeeMaster EM,
         (      SELECT Employee_ID, CASE WHEN First_Name COLLATE Latin1_General_CI_AI LIKE @First_Name THEN 1 ELSE 3 END AS Doubt, CASE WHEN First_Name COLLATE Latin1_General_CI_AI LIKE @First_Name THEN 'Name' ELSE 'Last name' END AS Reason
                FROM EmployeeMaster WHERE Last_Name BETWEEN LEFT(@Last_Name, 1) AND LEFT(@Last_Name, 1) + 'zzz'
                                       AND REPLACE(REPLACE(Last_Name, '''', ''), '-', ' ') COLLATE Latin1_General_CI_AI LIKE REPLACE(REPLACE(@Last_Name, '''', ''), '-', ' ') AND First_Name COLLATE Latin1_General_CI_AI LIKE LEFT(@First_Name, 1) + '%'
          UNION SELECT Employee_ID, 2, 'Names exchanged' FROM EmployeeMaster WHERE Last_Name = @First_Name AND First_Name = @Last_Name AND Last_Name <> @Last_Name
          UNION SELECT Employee_ID, 4, 'Similar name' FROM EmployeeMaster -- somebody has mistyped it
                WHERE First_Name = @First_Name AND Last_Name <> @Last_Name
                  AND SOUNDEX(REPLACE(REPLACE(Last_Name, '''', ''), ' ', '')) = SOUNDEX(REPLACE(REPLACE(@Last_Name, '''', ''), ' ', ''))
          UNION SELECT SAME.Employee_ID, 5, 'E-mail' FROM EmployeeMaster SAME, EmployeeMaster OWN
                WHERE OWN.Employee_ID = @Employee_ID AND OWN.InternetSMTPEmail <> '' AND SAME.InternetSMTPEmail = OWN.InternetSMTPEmail
          UNION SELECT SAME.Employee_ID, 6, 'Telephone' FROM EmployeeMaster SAME, EmployeeMaster OWN
                WHERE OWN.Employee_ID = @Employee_ID AND SAME.Phone IN (NULLIF(OWN.Phone, ''), NULLIF(OWN.MobilePhone, ''))
          UNION SELECT SAME.Employee_ID, 6, 'Telephone' FROM EmployeeMaster SAME, EmployeeMaster OWN
                WHERE OWN.Employee_ID = @Employee_ID AND SAME.MobilePhone IN (NULLIF(OWN.Phone, ''), NULLIF(OWN.MobilePhone, ''))) ALIKE
    WHERE EM.Employee_ID = ALIKE.Employee_ID
      AND EM.Employee_ID <> ISNULL(@Employee_ID, '')
      AND (@ShowBoth = 1 OR EM.ApprovalPending IS NULL)
    GROUP BY EM.Employee_ID, EM.Branch_ID
END
GO

-- Who a new employee may already be: the likeliest, and what they have in common.
CREATE PROCEDURE FindKnownEmployee @Last_Name varchar(25), @First_Name varchar(20), @Phone varchar(20), @Email varchar(75) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.MaySee('EM35') = 0 THROW 50000, 'You are not allowed to import résumés.', 1
    SELECT TOP 1 CASE dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), EM.Employee_ID) WHEN 0 THEN RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) ELSE 'Somebody in another branch' END AS Name,
           ALIKE.Reason
    FROM EmployeeMaster EM,
         (      SELECT Employee_ID, 1 AS Doubt, 'same e-mail address' AS Reason FROM EmployeeMaster WHERE InternetSMTPEmail = @Email AND @Email <> ''
          UNION SELECT Employee_ID, 2, 'same telephone' FROM EmployeeMaster WHERE Phone = @Phone AND @Phone <> ''
          UNION SELECT Employee_ID, 2, 'same telephone' FROM EmployeeMaster WHERE MobilePhone = @Phone AND @Phone <> ''
          UNION SELECT Employee_ID, 3, 'same name' FROM EmployeeMaster WHERE Last_Name = @Last_Name AND First_Name = @First_Name) ALIKE
    WHERE EM.Employee_ID = ALIKE.Employee_ID
    ORDER BY ALIKE.Doubt, EM.Employee_ID
END
GO

-- Of somebody in a branch that the login doesn't see it says no more than that he is there.
CREATE PROCEDURE GRID_vwEmpDuplicates @SortOrder varchar(100), @Last_Name varchar(25), @First_Name varchar(20), @Employee_ID char(8) = NULL, @ShowBoth bit = 0 AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    CREATE TABLE #Similar (Employee_ID char(8) COLLATE DATABASE_DEFAULT, Branch_ID varchar(6) COLLATE DATABASE_DEFAULT, Doubt int, Reasons varchar(100))
    INSERT INTO #Similar EXECUTE FindSimilarEmployees @Last_Name, @First_Name, @Employee_ID, @ShowBoth
    SELECT ISNULL(RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), 'Somebody in the branch ' + BRANCH.Branch_Name) AS [Employee Name],
           CASE WHEN EM.Employee_ID IS NOT NULL THEN FOUND.Reasons END AS [In Common],
           EM.Address1 AS Address,
           EM.City + ', ' + EM.StateCode AS City,
           EM.Phone,
           EM.MobilePhone AS Cell,
           EM.InternetSMTPEmail AS [Email Address],
           CASE WHEN EM.Employee_ID IS NULL THEN NULL WHEN EM.ApprovalPending IS NULL THEN 1 ELSE 0 END AS Approved,
           FOUND.Doubt,
           ISNULL(EM.Employee_ID, '') AS [Employee ID],
           ISNULL(EM.Employee_ID, '') AS [Employee Key]
    INTO #Grid
    FROM #Similar FOUND
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = FOUND.Employee_ID
         LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = FOUND.Branch_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- An employee's number as everybody may see it; empty without one.
CREATE FUNCTION dbo.ShownSSN (@Employee_ID char(8)) RETURNS varchar(11) WITH EXECUTE AS OWNER AS
BEGIN
    RETURN dbo.FMTSSN(ISNULL((SELECT SocialSecurityNumber FROM EmployeePRMaster WHERE Employee_ID = @Employee_ID),
                             (SELECT SocialSecurityNumber FROM EmployeeToldNumber WHERE Employee_ID = @Employee_ID)))
END
GO

-- How many other employees have this social security number.
CREATE PROCEDURE ExistEmployeeSSN @Number varchar(11), @Employee_ID varchar(8) AS
SELECT COUNT(*) AS Others FROM EmployeePRMaster
WHERE REPLACE(SocialSecurityNumber, '-', '') = REPLACE(@Number, '-', '') AND Employee_ID <> @Employee_ID
GO
