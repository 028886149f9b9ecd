-- One search over employees, customers, divisions, contacts, orders and assignments. The first letters say by what:
-- nothing: the name               ~ user-defined fields        & what an order is for      # telephone
-- a digit: social security number $ skill                      ^ credential                @ e-mail
-- /: the record's own key         ! hot list
-- Assignments: )& by position, )N by contact, )# by purchase order or invoice field; )S )E )F by start, estimated and
-- actual end; )A all active ones, )V with a vendor, )B soft booked. )&&: orders by purchase order or invoice field.
-- Of the ID columns only that of the row's own kind is filled; an order's begins with the letter of its type.
CREATE PROCEDURE GRID_LOOKUP_ALL @SortOrder varchar(100), @Search varchar(100) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    DECLARE @By varchar(3), @Text varchar(100), @Part varchar(110), @Word varchar(110), @Digits varchar(110), @Day datetime, @Kinds varchar(6)
    SET @By = CASE WHEN LEFT(@Search, 3) = ')&&' THEN ')&&'
                   WHEN LEFT(@Search, 1) = ')' THEN UPPER(LEFT(@Search, 2))
                   WHEN CHARINDEX(LEFT(@Search, 1), '~&#$^@/!') > 0 THEN LEFT(@Search, 1)
                   ELSE '' END
    SET @Text = LTRIM(RTRIM(SUBSTRING(@Search, LEN(@By) + 1, 100)))
    IF @By = '' AND (LEN(dbo.typed_phone(@Text)) >= 10 OR @Text LIKE '([0-9]%' OR @Text LIKE '[0-9][0-9][0-9]-[0-9][0-9][0-9]%') SET @By = '#' -- as the lists show it
    IF @By = '' AND @Text LIKE '%_@%' SET @By = '@'
    IF @By = '' AND CHARINDEX(LEFT(@Text, 1), '0123456789') > 0 SET @By = '9'
    SET @Text = dbo.typed_text(@Text)
    SET @Part = '%' + @Text + '%'
    SET @Word = '% ' + @Text + '%' -- any but the first
    SET @Digits = '%' + dbo.typed_phone(@Text) + '%'
    IF @Text = '' AND @By NOT IN ('!', ')A', ')V', ')B') SET @By = '-' -- a letter alone finds nothing
    IF @Digits = '%%' AND @By = '#' SET @By = '-'
    IF @By = '/' SET @Text = dbo.typed_key(@Text)
    IF @By IN (')S', ')E', ')F') SET @Day = TRY_CONVERT(datetime, @Text) -- "1/5/2027", too

    -- Which records: people are found by name through an index.
    CREATE TABLE #Found (Kind char(1) COLLATE DATABASE_DEFAULT, ID char(8) COLLATE DATABASE_DEFAULT)
    IF @By = ''
    BEGIN
        INSERT INTO #Found SELECT Kind, ID FROM dbo.PeopleNamed(@Text, NULL)
        INSERT INTO #Found SELECT 'C', Customer_ID FROM dbo.CustomerNamed(@Text)
        INSERT INTO #Found SELECT 'D', Division_ID FROM DivisionMaster
                           WHERE Division_Name LIKE @Text + '%' OR Division_Name LIKE @Word OR Customer_ID IN (SELECT ID FROM #Found WHERE Kind = 'C')
    END
    IF @By = '~'
        INSERT INTO #Found SELECT 'E', Employee_ID FROM EmployeeMaster WHERE UserDefined1 LIKE @Part OR UserDefined2 LIKE @Part OR UserDefined3 LIKE @Part OR UserDefined4 LIKE @Part OR UserDefined5 LIKE @Part
                     UNION SELECT 'T', Contact_ID FROM ContactMaster WHERE User_Defined_1 LIKE @Part OR User_Defined_2 LIKE @Part OR User_Defined_3 LIKE @Part
    IF @By = '#'
        INSERT INTO #Found SELECT 'E', Employee_ID FROM EmployeeMaster WHERE Phone LIKE @Digits OR Phone2 LIKE @Digits OR Phone3 LIKE @Digits OR MobilePhone LIKE @Digits
                     UNION SELECT 'D', Division_ID FROM DivisionMaster WHERE Phone LIKE @Digits
                     UNION SELECT 'T', Contact_ID FROM ContactMaster WHERE Phone LIKE @Digits OR MobilePhone LIKE @Digits
    IF @By = '9' -- who may not see social security numbers can't feel his way along them either: he knows a whole one or none
        INSERT INTO #Found SELECT 'E', Employee_ID FROM EmployeePRMaster
                           WHERE REPLACE(SocialSecurityNumber, '-', '') LIKE REPLACE(@Text, '-', '') + '%'
                             AND (LEN(REPLACE(@Text, '-', '')) = 9 OR EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser() AND IsFullSSNVisible = 1))
                     UNION SELECT 'E', Employee_ID FROM EmployeeMaster WHERE Employee_ID = dbo.typed_key(@Text)
    IF @By = '$'
        INSERT INTO #Found SELECT DISTINCT 'E', Employee_ID FROM EmployeeSkill WHERE Skill_ID LIKE @Text + '%'
    IF @By = '^'
        INSERT INTO #Found SELECT DISTINCT 'E', Employee_ID FROM EmployeeCredentials WHERE Credential_ID LIKE @Text + '%'
    IF @By = '@'
        INSERT INTO #Found SELECT 'E', Employee_ID FROM EmployeeMaster WHERE InternetSMTPEmail LIKE @Part OR Email_2 LIKE @Part
                     UNION SELECT 'C', Customer_ID FROM CustomerMaster WHERE InternetSMTPEmail LIKE @Part OR Email_2 LIKE @Part
                     UNION SELECT 'D', Division_ID FROM DivisionMaster WHERE InternetSMTPEmail LIKE @Part OR Email_2 LIKE @Part
                     UNION SELECT 'T', Contact_ID FROM ContactMaster WHERE InternetSMTPEmail LIKE @Part OR Email_2 LIKE @Part
    IF @By = '!'
        INSERT INTO #Found SELECT 'E', Employee_ID FROM EmployeeMaster WHERE HotDate IS NOT NULL AND Last_Name LIKE @Text + '%'
    IF @By = '/'
        INSERT INTO #Found VALUES ('E', @Text), ('C', @Text), ('D', @Text), ('T', @Text), ('O', @Text), ('A', @Text)
    IF @By = '&'
        INSERT INTO #Found SELECT 'O', Order_ID FROM OrderMaster WHERE Job_Description LIKE @Part OR Position_Title LIKE @Part OR Client_Job_Title LIKE @Part
    IF @By = ')&&'
        INSERT INTO #Found SELECT 'O', Order_ID FROM OrderMaster WHERE PurchaseOrder LIKE @Part OR InvoiceField01Data LIKE @Part OR InvoiceField02Data LIKE @Part OR InvoiceField03Data LIKE @Part
    IF LEFT(@By, 1) = ')'
        INSERT INTO #Found SELECT 'A', OA.Assignment_ID FROM AssignmentToday OA, OrderMaster OM
        WHERE OM.Order_ID = OA.Order_ID
          AND (@By = ')&' AND (OM.Job_Description LIKE @Part OR OM.Position_Title LIKE @Part OR OM.Client_Job_Title LIKE @Part)
               OR @By = ')N' AND EXISTS (SELECT * FROM ContactMaster CONTACT
                                         WHERE CONTACT.Contact_ID IN (OM.TakenContactKey, OM.StartContactKey, OM.SupervisorContactKey)
                                           AND (CONTACT.Last_Name LIKE @Part OR CONTACT.First_Name LIKE @Part))
               OR @By = ')#' AND (OA.PurchaseOrder LIKE @Part OR OA.InvoiceField01Data LIKE @Part OR OA.InvoiceField02Data LIKE @Part OR OA.InvoiceField03Data LIKE @Part)
               OR @By = ')S' AND OA.Start_DateTime >= @Day AND OA.Start_DateTime < @Day + 1
               OR @By = ')E' AND OA.End_Estimate_Date >= @Day AND OA.End_Estimate_Date < @Day + 1
               OR @By = ')F' AND OA.End_Actual_Date >= @Day AND OA.End_Actual_Date < @Day + 1
               OR @By = ')A' AND OA.IsOpen = 1
               OR @By = ')V' AND OA.VendorKey <> ''
               OR @By = ')B' AND OA.IsBookedSoft = 1)

    -- Only what the user's own lookups would show him.
    SET @Kinds = LEFT('E', dbo.MaySee('EM02')) + LEFT('C', dbo.MaySee('CM01')) + LEFT('D', dbo.MaySee('DV01')) + LEFT('T', dbo.MaySee('CT02')) + LEFT('OA', 2 * dbo.MaySee('OM02'))
    DELETE FROM #Found WHERE CHARINDEX(Kind, @Kinds) = 0

    SELECT 'Employee' AS Kind,
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
           EM.Specialty AS Description,
           EM.Phone,
           EM.City + ', ' + EM.StateCode AS City,
           EM.InternetSMTPEmail AS [Email Address],
           EM.Branch_ID AS Branch,
           CONVERT(datetime, NULL) AS Start,
           CONVERT(datetime, NULL) AS [End],
           EM.Status AS [Employee Status],
           EM.Employee_ID AS [Employee ID],
           '' AS [Customer ID],
           '' AS [Division ID],
           '' AS [Contact ID],
           '' AS [Order ID],
           '' AS [Assignment ID]
    INTO #Grid
    FROM EmployeeMaster EM
    WHERE EM.Employee_ID IN (SELECT ID FROM #Found WHERE Kind = 'E')
    UNION ALL
    SELECT 'Customer', CM.Customer_Name, CM.Legal_Name, '', '', CM.InternetSMTPEmail, CM.Branch_ID, NULL, NULL, '', '', CM.Customer_ID, '', '', '', ''
    FROM CustomerMaster CM
    WHERE CM.Customer_ID IN (SELECT ID FROM #Found WHERE Kind = 'C')
    UNION ALL
    SELECT 'Division', CM.Customer_Name, DIVISION.Division_Name, DIVISION.Phone, DIVISION.City + ', ' + DIVISION.StateCode, DIVISION.InternetSMTPEmail, DIVISION.Branch_ID,
           NULL, NULL, '', '', '', DIVISION.Division_ID, '', '', ''
    FROM DivisionMaster DIVISION, CustomerMaster CM
    WHERE DIVISION.Division_ID IN (SELECT ID FROM #Found WHERE Kind = 'D')
      AND CM.Customer_ID = DIVISION.Customer_ID
    UNION ALL
    SELECT 'Contact', RTRIM(CONTACT.Last_Name) + ', ' + RTRIM(CONTACT.First_Name), CM.Customer_Name, CONTACT.Phone, DIVISION.City + ', ' + DIVISION.StateCode,
           CONTACT.InternetSMTPEmail, DIVISION.Branch_ID, NULL, NULL, '', '', '', '', CONTACT.Contact_ID, '', ''
    FROM ContactMaster CONTACT, DivisionMaster DIVISION, CustomerMaster CM
    WHERE CONTACT.Contact_ID IN (SELECT ID FROM #Found WHERE Kind = 'T')
      AND DIVISION.Division_ID = CONTACT.Division_ID
      AND CM.Customer_ID = DIVISION.Customer_ID
    UNION ALL
    SELECT 'Order', CM.Customer_Name, OM.Position_Title, '', '', '', OM.Branch_ID, OM.Start_DateTime, CASE WHEN OM.OrderType <> 'C' THEN OM.End_Estimate_Date END, '', '', '', '', '', OM.OrderType + OM.Order_ID, ''
    FROM OrderMaster OM, CustomerMaster CM
    WHERE OM.Order_ID IN (SELECT ID FROM #Found WHERE Kind = 'O')
      AND CM.Customer_ID = OM.Customer_ID
    UNION ALL
    SELECT 'Assignment', RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), RTRIM(CM.Customer_Name) + ISNULL(' / ' + OM.Position_Title, ''), EM.Phone, '', EM.InternetSMTPEmail, OM.Branch_ID,
           OA.Start_DateTime, ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date), '', '', '', '', '', '', OA.Assignment_ID
    FROM OrderAssignment OA, OrderMaster OM, CustomerMaster CM, EmployeeMaster EM
    WHERE OA.Assignment_ID IN (SELECT ID FROM #Found WHERE Kind = 'A')
      AND OM.Order_ID = OA.Order_ID
      AND CM.Customer_ID = OM.Customer_ID
      AND EM.Employee_ID = OA.Employee_ID

    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
