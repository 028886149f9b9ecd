-- What stands beside the key of a record: its name, or a block of lines, one column a line.

CREATE PROCEDURE ep_get_employee @What varchar(30), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    IF @What = 'PAYGRADE'
        SELECT PayGrade FROM EmployeePRMaster WHERE Employee_ID = @Employee_ID
    ELSE IF @What = 'NAMEADDRESSPHONE'
        SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Name, Address1, dbo.fmt_city_state_zip(City, StateCode, PostalCode, PostalCodePlus) AS Place, dbo.fmt_phone(Phone) AS Phone
        FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
    ELSE
        SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Name FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
END
GO

-- What the program has noted by itself is no contact.
CREATE PROCEDURE GetEmployeeLastContact @Employee_ID varchar(8) AS
SELECT ISNULL((SELECT TOP 1 CONVERT(varchar(10), Actual_DateTime, 101) + ' ' + RTRIM(Actual_User)
               FROM History
               WHERE Employee_ID = @Employee_ID AND Actual_DateTime IS NOT NULL
                 AND Event NOT IN (SELECT Code FROM IO_HistoryEvent WHERE CodeClass IN ('DND', 'EM')) ORDER BY Actual_DateTime DESC), 'None') AS LastContact
GO

-- BILLNAME takes the key of a billing profile.
CREATE PROCEDURE ep_get_customer @What varchar(30), @Key varchar(8) AS
BEGIN
    SET NOCOUNT ON
    IF @What = 'BILLNAME'
        SELECT CM.Customer_Name, PROFILE.ProfileDescription FROM CustomerBillingProfile PROFILE, CustomerMaster CM
        WHERE PROFILE.BillingProfileKey = @Key AND CM.Customer_ID = PROFILE.CustomerKey
    ELSE
        SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID = @Key
END
GO

CREATE PROCEDURE ep_get_division @What varchar(30), @Division_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    IF @What = 'NAMEADDRESSPHONE'
        SELECT CM.Customer_Name, DIVISION.Division_Name, DIVISION.Address1, dbo.fmt_city_state_zip(DIVISION.City, DIVISION.StateCode, DIVISION.PostalCode, DIVISION.PostalCodePlus) AS Place,
               dbo.fmt_phone(DIVISION.Phone) AS Phone
        FROM DivisionMaster DIVISION, CustomerMaster CM WHERE DIVISION.Division_ID = @Division_ID AND CM.Customer_ID = DIVISION.Customer_ID
    ELSE
        SELECT CASE @What WHEN 'CUSTNAME' THEN RTRIM(CM.Customer_Name)
                          WHEN 'CUSTKEY' THEN CM.Customer_ID
                          WHEN 'CUSTDIVNAME' THEN RTRIM(CM.Customer_Name) + ' - ' + RTRIM(DIVISION.Division_Name)
                          WHEN 'TEMPBUDDYID' THEN CONVERT(varchar(12), CM.TempBuddyId)
                          ELSE RTRIM(DIVISION.Division_Name) END AS Name
        FROM DivisionMaster DIVISION, CustomerMaster CM WHERE DIVISION.Division_ID = @Division_ID AND CM.Customer_ID = DIVISION.Customer_ID
END
GO

CREATE PROCEDURE ep_get_contact @What varchar(30), @Contact_ID varchar(8) AS
SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) + CASE WHEN @What = 'NAMEPHONE' AND Phone <> '' THEN ' ' + dbo.fmt_phone(Phone) ELSE '' END AS Name
FROM ContactMaster WHERE Contact_ID = @Contact_ID
GO

CREATE PROCEDURE ep_get_order @What varchar(30), @Order_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    IF @What = 'CAREERSUPPLEMENT'
        SELECT 'Fee: ' + SCHEDULE.Description AS Fee, 'Guarantee: ' + GUARANTEE.Description AS Guarantee, 'Hiring: ' + OWN.Hire_Process_Comment AS Hiring
        FROM OrderCareerSupplement OWN
             LEFT JOIN CodeCareerFeeSchedule SCHEDULE ON SCHEDULE.Code = OWN.Fee_Schedule
             LEFT JOIN CodeCareerGuarantee GUARANTEE ON GUARANTEE.Code = OWN.Guarantee
        WHERE OWN.Order_ID = @Order_ID
    ELSE IF @What = 'ASSIGNSUMMARY'
        SELECT ISNULL(NULLIF(RTRIM(Position_Title), '') + ' from ', 'From ') + CONVERT(varchar(10), Start_DateTime, 101) + ', '
               + CONVERT(varchar(10), Quantity_Active_Count) + ' of ' + CONVERT(varchar(10), Quantity_Needed) + ' assigned, '
               + CONVERT(varchar(10), Assignment_Active_SoftBooked_Count) + ' in processing' AS Summary
        FROM OrderMaster WHERE Order_ID = @Order_ID
    ELSE
        SELECT RTRIM(CM.Customer_Name) AS Customer, OM.Position_Title,
               'Starts ' + CONVERT(varchar(10), OM.Start_DateTime, 101) + ', needs ' + CONVERT(varchar(10), OM.Quantity_Needed) AS Needs,
               'Pay $' + CONVERT(varchar(12), OM.RateRGPay) + ', bill $' + CONVERT(varchar(12), OM.RateRGBill) AS Rates, OM.Schedule
        FROM OrderMaster OM, CustomerMaster CM WHERE OM.Order_ID = @Order_ID AND CM.Customer_ID = OM.Customer_ID
END
GO

-- From a name back to its key.
CREATE PROCEDURE FetchContactFromName @Name varchar(60), @ID varchar(8), @Kind varchar(10) AS
SELECT MIN(CONTACT.Contact_ID) AS Contact_ID
FROM ContactMaster CONTACT, DivisionMaster DIVISION
WHERE DIVISION.Division_ID = CONTACT.Division_ID AND RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name) = @Name
  AND (@Kind = 'CUSTOMER' AND DIVISION.Customer_ID = @ID OR @Kind <> 'CUSTOMER' AND DIVISION.Division_ID = @ID)
GO
