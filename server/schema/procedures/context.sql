-- The records around a record: the six kinds with their details, and the history of one of them.

-- Rows 1 to 6 describe employee, customer, division, contact, order and assignment: a title and ten lines. Row 8 holds the keys.
CREATE PROCEDURE QOR_CONTEXTBROWSER
    @Employee varchar(20) = NULL, @Customer varchar(20) = NULL, @Division varchar(20) = NULL, @Contact varchar(20) = NULL,
    @Order varchar(20) = NULL, @Assignment varchar(20) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    -- What is not given follows from what is.
    IF @Assignment IS NOT NULL
        SELECT @Order = ISNULL(@Order, Order_ID), @Employee = ISNULL(@Employee, Employee_ID) FROM OrderAssignment WHERE Assignment_ID = @Assignment
    IF @Order IS NOT NULL
        SELECT @Division = ISNULL(@Division, Division_ID), @Contact = ISNULL(@Contact, TakenContactKey) FROM OrderMaster WHERE Order_ID = @Order
    IF @Contact IS NOT NULL
        SELECT @Division = ISNULL(@Division, Division_ID) FROM ContactMaster WHERE Contact_ID = @Contact
    IF @Division IS NOT NULL
        SELECT @Customer = ISNULL(@Customer, Customer_ID) FROM DivisionMaster WHERE Division_ID = @Division

    CREATE TABLE #Context (Position int, Title varchar(100), Line1 varchar(100), Line2 varchar(100), Line3 varchar(100), Line4 varchar(100), Line5 varchar(100),
                           Line6 varchar(100), Line7 varchar(100), Line8 varchar(100), Line9 varchar(100), Line10 varchar(100))
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3, Line4, Line5)
    SELECT 1, RTRIM(First_Name) + ' ' + RTRIM(Last_Name), Address1, dbo.fmt_city_state_zip(City, StateCode, PostalCode, PostalCodePlus),
           dbo.fmt_phone(Phone), InternetSMTPEmail, 'Owner ' + UserOwner
    FROM EmployeeMaster WHERE Employee_ID = @Employee
    INSERT INTO #Context (Position, Title, Line1, Line2)
    SELECT 2, Customer_Name, InternetSMTPEmail, InternetHTTPWeb FROM CustomerMaster WHERE Customer_ID = @Customer
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3, Line4, Line5)
    SELECT 3, Division_Name, Address1, dbo.fmt_city_state_zip(City, StateCode, PostalCode, PostalCodePlus), dbo.fmt_phone(Phone), 'Service ' + User_Service, 'Sales ' + User_Sales
    FROM DivisionMaster WHERE Division_ID = @Division
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3)
    SELECT 4, RTRIM(First_Name) + ' ' + RTRIM(Last_Name), Title, dbo.fmt_phone(Phone), InternetSMTPEmail FROM ContactMaster WHERE Contact_ID = @Contact
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3, Line4)
    SELECT 5, Position_Title, 'Starts ' + CONVERT(varchar(10), Start_DateTime, 101),
           'Needs ' + CONVERT(varchar(10), Quantity_Needed) + ', has '
           + CONVERT(varchar(10), Quantity_Active_Count + (SELECT COUNT(Employee_ID) FROM OrderCareer WHERE Order_ID = @Order)), Schedule, 'Owner ' + User_Owner
    FROM OrderMaster WHERE Order_ID = @Order
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3)
    SELECT 6, OM.Position_Title, 'From ' + CONVERT(varchar(10), OA.Start_DateTime, 101) + ISNULL(' to ' + CONVERT(varchar(10), OA.End_Estimate_Date, 101), ''),
           'Pay $' + CONVERT(varchar(12), OA.RateRGPay), OA.Schedule
    FROM OrderAssignment OA, OrderMaster OM WHERE OA.Assignment_ID = @Assignment AND OM.Order_ID = OA.Order_ID
    INSERT INTO #Context (Position, Title, Line1, Line2, Line3, Line4, Line5, Line6) VALUES (8, '', @Employee, @Customer, @Division, @Contact, @Order, @Assignment)

    SELECT ISNULL(Title, '') AS Title, ISNULL(Line1, '') AS Line1, ISNULL(Line2, '') AS Line2, ISNULL(Line3, '') AS Line3, ISNULL(Line4, '') AS Line4, ISNULL(Line5, '') AS Line5,
           ISNULL(Line6, '') AS Line6, ISNULL(Line7, '') AS Line7, ISNULL(Line8, '') AS Line8, ISNULL(Line9, '') AS Line9, ISNULL(Line10, '') AS Line10
    FROM (SELECT 1 AS Place UNION SELECT 2 UNION SELECT 3 UNION SELECT 4 UNION SELECT 5 UNION SELECT 6 UNION SELECT 7 UNION SELECT 8) PLACES
         LEFT JOIN #Context ON Position = Place
    ORDER BY Place
END
GO

CREATE PROCEDURE QOR_CONTEXTHISTORY @Kind char(2), @Key varchar(20) AS
SELECT H.Actual_DateTime AS [Date], EVENT.Description AS Event, COALESCE(NULLIF(H.Comment, ''), H.InternetSMTPSubject) AS Comment
FROM dbo.EntriesOfRecord(@Kind, @Key) ENTRY JOIN ReadableHistory H ON H.History_ID = ENTRY.History_ID LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
ORDER BY H.Actual_DateTime DESC
GO
