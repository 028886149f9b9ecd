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
    DECLARE @By varchar(3), @Text varchar(100), @Part varchar(110), @Digits varchar(110), @End int, @Last varchar(100), @First varchar(100)
    SET @By = CASE WHEN LEFT(@Search, 3) = ')&&' THEN ')&&'
                   WHEN LEFT(@Search, 1) = ')' THEN UPPER(LEFT(@Search, 2))
                   WHEN CHARINDEX(LEFT(@Search, 1), '~&#$^@/!') > 0 THEN LEFT(@Search, 1)
                   ELSE '' END
    SET @Text = LTRIM(RTRIM(SUBSTRING(@Search, LEN(@By) + 1, 100)))
    IF @By = '' AND CHARINDEX(LEFT(@Text, 1), '0123456789') > 0 SET @By = '9'
    SET @Part = '%' + @Text + '%'
    SET @Digits = REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(@Text, '-', ''), '(', ''), ')', ''), ' ', ''), '.', '') + '%'
    SET @End = CHARINDEX(',', @Text)
    IF @End = 0 SET @End = CHARINDEX(' ', @Text)
    SET @Last = CASE WHEN @End > 0 THEN LEFT(@Text, @End - 1) ELSE @Text END
    SET @First = CASE WHEN @End > 0 THEN LTRIM(SUBSTRING(@Text, @End + 1, 100)) ELSE '' END
    IF @Text = '' AND @By NOT IN ('!', ')A', ')V', ')B') SET @By = '-' -- a letter alone finds nothing

    SELECT 'Employee' AS Kind,
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
           EM.Specialty AS Description,
           EM.Phone,
           EM.City + ', ' + EM.StateCode AS City,
           EM.InternetSMTPEmail AS [Email Address],
           EM.Branch_ID AS Branch,
           NULL AS Start,
           NULL AS [End],
           EM.Status AS [Employee Status],
           EM.Employee_ID AS [Employee ID],
           '' AS [Customer ID],
           '' AS [Division ID],
           '' AS [Contact ID],
           '' AS [Order ID],
           '' AS [Assignment ID]
    INTO #Grid
    FROM EmployeeMaster EM
    WHERE @By = '' AND (EM.Last_Name LIKE @Last + '%' AND EM.First_Name LIKE @First + '%' OR EM.Last_Name LIKE @Text + '%')
       OR @By = '~' AND (EM.UserDefined1 LIKE @Part OR EM.UserDefined2 LIKE @Part OR EM.UserDefined3 LIKE @Part OR EM.UserDefined4 LIKE @Part OR EM.UserDefined5 LIKE @Part)
       OR @By = '#' AND (EM.Phone LIKE '%' + @Digits OR EM.Phone2 LIKE '%' + @Digits OR EM.Phone3 LIKE '%' + @Digits OR EM.MobilePhone LIKE '%' + @Digits)
       OR @By = '9' AND EM.Employee_ID IN (SELECT Employee_ID FROM EmployeePRMaster WHERE REPLACE(SocialSecurityNumber, '-', '') LIKE @Digits)
       OR @By = '$' AND EM.Employee_ID IN (SELECT Employee_ID FROM EmployeeSkill WHERE Skill_ID LIKE @Text + '%')
       OR @By = '^' AND EM.Employee_ID IN (SELECT Employee_ID FROM EmployeeCredentials WHERE Credential_ID LIKE @Text + '%')
       OR @By = '@' AND (EM.InternetSMTPEmail LIKE @Part OR EM.Email_2 LIKE @Part)
       OR @By = '/' AND EM.Employee_ID = @Text
       OR @By = '!' AND EM.HotDate IS NOT NULL AND EM.Last_Name LIKE @Text + '%'
    UNION ALL
    SELECT 'Customer', CM.Customer_Name, CM.Legal_Name, '', '', CM.InternetSMTPEmail, CM.Branch_ID, NULL, NULL, '', '', CM.Customer_ID, '', '', '', ''
    FROM CustomerMaster CM
    WHERE @By = '' AND CM.Customer_Name LIKE @Text + '%'
       OR @By = '@' AND (CM.InternetSMTPEmail LIKE @Part OR CM.Email_2 LIKE @Part)
       OR @By = '/' AND CM.Customer_ID = @Text
    UNION ALL
    SELECT 'Division', CM.Customer_Name, DIVISION.Division_Name, DIVISION.Phone, DIVISION.City + ', ' + DIVISION.StateCode, DIVISION.InternetSMTPEmail, DIVISION.Branch_ID,
           NULL, NULL, '', '', '', DIVISION.Division_ID, '', '', ''
    FROM DivisionMaster DIVISION, CustomerMaster CM
    WHERE CM.Customer_ID = DIVISION.Customer_ID
      AND (@By = '' AND (DIVISION.Division_Name LIKE @Text + '%' OR CM.Customer_Name LIKE @Text + '%')
           OR @By = '#' AND DIVISION.Phone LIKE '%' + @Digits
           OR @By = '@' AND (DIVISION.InternetSMTPEmail LIKE @Part OR DIVISION.Email_2 LIKE @Part)
           OR @By = '/' AND DIVISION.Division_ID = @Text)
    UNION ALL
    SELECT 'Contact', RTRIM(CONTACT.Last_Name) + ', ' + RTRIM(CONTACT.First_Name), CM.Customer_Name, CONTACT.Phone, DIVISION.City + ', ' + DIVISION.StateCode,
           CONTACT.InternetSMTPEmail, DIVISION.Branch_ID, NULL, NULL, '', '', '', '', CONTACT.Contact_ID, '', ''
    FROM ContactMaster CONTACT, DivisionMaster DIVISION, CustomerMaster CM
    WHERE DIVISION.Division_ID = CONTACT.Division_ID
      AND CM.Customer_ID = DIVISION.Customer_ID
      AND (@By = '' AND (CONTACT.Last_Name LIKE @Last + '%' AND CONTACT.First_Name LIKE @First + '%' OR CONTACT.Last_Name LIKE @Text + '%')
           OR @By = '~' AND (CONTACT.User_Defined_1 LIKE @Part OR CONTACT.User_Defined_2 LIKE @Part OR CONTACT.User_Defined_3 LIKE @Part)
           OR @By = '#' AND (CONTACT.Phone LIKE '%' + @Digits OR CONTACT.MobilePhone LIKE '%' + @Digits)
           OR @By = '@' AND (CONTACT.InternetSMTPEmail LIKE @Part OR CONTACT.Email_2 LIKE @Part)
           OR @By = '/' AND CONTACT.Contact_ID = @Text)
    UNION ALL
    SELECT 'Order', CM.Customer_Name, OM.Position_Title, '', '', '', OM.Branch_ID, OM.Start_DateTime, OM.End_Estimate_Date, '', '', '', '', '', OM.OrderType + OM.Order_ID, ''
    FROM OrderMaster OM, CustomerMaster CM
    WHERE CM.Customer_ID = OM.Customer_ID
      AND (@By = '&' AND (OM.Job_Description LIKE @Part OR OM.Position_Title LIKE @Part OR OM.Client_Job_Title LIKE @Part)
           OR @By = '/' AND OM.Order_ID = @Text
           OR @By = ')&&' AND (OM.PurchaseOrder LIKE @Part OR OM.InvoiceField01Data LIKE @Part OR OM.InvoiceField02Data LIKE @Part OR OM.InvoiceField03Data LIKE @Part))
    UNION ALL
    SELECT 'Assignment', RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), RTRIM(CM.Customer_Name) + ' / ' + OM.Position_Title, EM.Phone, '', EM.InternetSMTPEmail, OM.Branch_ID,
           OA.Start_DateTime, ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date), '', '', '', '', '', '', OA.Assignment_ID
    FROM OrderAssignment OA, OrderMaster OM, CustomerMaster CM, EmployeeMaster EM
    WHERE OM.Order_ID = OA.Order_ID
      AND CM.Customer_ID = OM.Customer_ID
      AND EM.Employee_ID = OA.Employee_ID
      AND (@By = '/' AND OA.Assignment_ID = @Text
           OR @By = ')&' AND (OM.Job_Description LIKE @Part OR OM.Position_Title LIKE @Part OR OM.Client_Job_Title LIKE @Part)
           OR @By = ')N' AND EXISTS (SELECT * FROM ContactMaster CONTACT
                                     WHERE CONTACT.Contact_ID IN (OM.TakenContactKey, OM.StartContactKey, OM.SupervisorContactKey)
                                       AND (CONTACT.Last_Name LIKE @Part OR CONTACT.First_Name LIKE @Part))
           OR @By = ')#' AND (OA.PurchaseOrder LIKE @Part OR OA.InvoiceField01Data LIKE @Part OR OA.InvoiceField02Data LIKE @Part OR OA.InvoiceField03Data LIKE @Part)
           OR @By = ')S' AND CONVERT(varchar(10), OA.Start_DateTime, 101) = @Text
           OR @By = ')E' AND CONVERT(varchar(10), OA.End_Estimate_Date, 101) = @Text
           OR @By = ')F' AND CONVERT(varchar(10), OA.End_Actual_Date, 101) = @Text
           OR @By = ')A' AND OA.End_Actual_Date IS NULL
           OR @By = ')V' AND OA.VendorKey <> ''
           OR @By = ')B' AND OA.IsBookedSoft = 1)

    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
