-- Lists of customers, divisions, contacts, vendors and banks. Each column bears the caption that the grid layout gives it.

-- By any word of his name or of his legal name, with or without its signs: what typed_company leaves out is left out here by hand, as
-- calling it for each customer takes longer.
CREATE FUNCTION dbo.CustomerNamed (@Name varchar(300)) RETURNS TABLE AS RETURN (
    SELECT Customer_ID FROM CustomerMaster
    WHERE REPLACE(REPLACE(REPLACE(REPLACE(' ' + Customer_Name + ' ' + ISNULL(Legal_Name, ''), '''', ''), '.', ''), '-', ' '), ' & ', ' ') COLLATE Latin1_General_CI_AI LIKE '% ' + dbo.typed_company(@Name) + '%'
       OR (Customer_Name + ' ' + ISNULL(Legal_Name, '')) COLLATE Latin1_General_CI_AI LIKE '%''' + dbo.typed_company(@Name) + '%') -- O'Fallon
GO

-- He may also be known by an e-mail address or a telephone number, his own or that of somebody who works there.
CREATE PROCEDURE GRID_LOOKUP_CUSTOMER @SortOrder varchar(100), @Find varchar(100) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Phone varchar(100), @Key varchar(100)
    SET @Phone = dbo.typed_phone(@Find) + '%'
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)
    SELECT Customer_ID INTO #Found FROM CustomerMaster WHERE ISNULL(@Find, '') = '' OR Customer_ID = @Key
    IF @Find <> ''
        INSERT INTO #Found SELECT Customer_ID FROM dbo.CustomerNamed(@Find)
    IF @Phone <> '%'
        INSERT INTO #Found SELECT Customer_ID FROM DivisionMaster WHERE Phone LIKE @Phone
                     UNION SELECT DIVISION.Customer_ID FROM ContactMaster CONTACT, DivisionMaster DIVISION
                           WHERE DIVISION.Division_ID = CONTACT.Division_ID AND (CONTACT.Phone LIKE @Phone OR CONTACT.MobilePhone LIKE @Phone)
    IF @Find LIKE '%_@%'
        INSERT INTO #Found SELECT Customer_ID FROM V_INVOICE_EMAIL_CANDIDATES WHERE InternetSMTPEmail LIKE @Find + '%'

    SELECT CM.Customer_Name AS [Customer Name],
           INDUSTRY.Description AS Industry,
           (SELECT COUNT(*) FROM DivisionMaster DIVISION WHERE DIVISION.Customer_ID = CM.Customer_ID) AS Divisions,
           CM.DoNotService AS [Do Not Service],
           CASE WHEN EXISTS (SELECT * FROM CustomerBillingProfile BP, AR_DOCUMENT DOC WHERE BP.CustomerKey = CM.Customer_ID AND DOC.BillingProfileKey = BP.BillingProfileKey) THEN 1 ELSE 0 END AS Billing,
           CASE WHEN CM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           CM.InternetSMTPEmail AS [Email Address],
           CM.InternetHTTPWeb AS [Web Site],
           CM.Customer_ID AS [Customer ID]
    INTO #Grid
    FROM CustomerMaster CM LEFT JOIN IO_IndustryCode INDUSTRY ON INDUSTRY.Code = CM.Industry_Code
    WHERE CM.Customer_ID IN (SELECT Customer_ID FROM #Found)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_DIVISION @SortOrder varchar(100), @Find varchar(100) = NULL, @ShowHidden int = 0 AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    DECLARE @Phone varchar(100), @Key varchar(100)
    SET @Phone = dbo.typed_phone(@Find) + '%'
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)
    SELECT 0 AS [Select],
           CM.Customer_Name AS [Customer Name],
           DIVISION.Division_Name AS [Division Name],
           DIVISION.City + ', ' + DIVISION.StateCode AS City,
           DIVISION.Phone,
           DIVISION.Branch_ID AS Branch,
           DIVISION.Sales_Level AS [Level],
           DIVISION.User_Sales AS Sales,
           CASE WHEN EXISTS (SELECT * FROM CustomerBillingProfile BP, AR_DOCUMENT DOC WHERE BP.CustomerKey = DIVISION.Customer_ID AND DOC.BillingProfileKey = BP.BillingProfileKey) THEN 1 ELSE 0 END AS Billing,
           CASE WHEN DIVISION.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           DIVISION.InternetSMTPEmail AS [Email Address],
           DIVISION.Division_ID AS [Division ID]
    INTO #Grid
    FROM DivisionMaster DIVISION, CustomerMaster CM
    WHERE CM.Customer_ID = DIVISION.Customer_ID
      AND (DIVISION.Is_Hidden = 0 OR @ShowHidden = 1)
      AND (ISNULL(@Find, '') = '' OR CM.Customer_ID IN (SELECT Customer_ID FROM dbo.CustomerNamed(@Find))
           OR (' ' + DIVISION.Division_Name) COLLATE Latin1_General_CI_AI LIKE '% ' + @Find + '%' OR DIVISION.Division_ID = @Key
           OR @Phone <> '%' AND DIVISION.Phone LIKE @Phone)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_CONTACT @SortOrder varchar(100), @Find varchar(100) = NULL, @ShowHidden int = 0 AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Phone varchar(100), @Key varchar(100), @Comma int, @Blank int, @First varchar(100), @Last varchar(100)
    SET @Phone = dbo.typed_phone(@Find) + '%'
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)
    SET @Comma = CHARINDEX(',', @Find) -- Jacobs, Mei
    SET @Blank = CHARINDEX(' ', @Find) -- Mei Jacobs
    IF @Comma > 0
        SELECT @Last = LEFT(@Find, @Comma - 1) + '%', @First = LTRIM(SUBSTRING(@Find, @Comma + 1, 100)) + '%'
    ELSE IF @Blank > 0
        SELECT @First = LEFT(@Find, @Blank - 1) + '%', @Last = LTRIM(SUBSTRING(@Find, @Blank + 1, 100)) + '%'
    SELECT 0 AS [Select],
           RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name) AS [Contact Name],
           CONTACT.Title,
           CONTACT.Phone,
           CONTACT.Phone_Extension AS Extension,
           CM.Customer_Name AS [Customer Name],
           DIVISION.Division_Name AS [Division Name],
           CONTACT.InternetSMTPEmail AS [Email Address],
           CASE WHEN CONTACT.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           CONTACT.MobilePhone AS Cell,
           CONTACT.UserOwner AS Owner,
           CONTACT.Contact_ID AS [Contact ID]
    INTO #Grid
    FROM ContactMaster CONTACT, DivisionMaster DIVISION, CustomerMaster CM
    WHERE DIVISION.Division_ID = CONTACT.Division_ID
      AND CM.Customer_ID = DIVISION.Customer_ID
      AND (CONTACT.Inactive = 0 OR @ShowHidden = 1)
      AND (ISNULL(@Find, '') = '' OR REPLACE(CONTACT.Last_Name, '''', '') COLLATE Latin1_General_CI_AI LIKE REPLACE(@Find, '''', '') + '%'
           OR CONTACT.Last_Name COLLATE Latin1_General_CI_AI LIKE '%''' + @Find + '%'
           OR REPLACE(REPLACE(RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name), '''', ''), '-', ' ') COLLATE Latin1_General_CI_AI LIKE REPLACE(REPLACE(@Find, '''', ''), '-', ' ') + '%'
           OR CONTACT.Contact_ID = @Key OR CM.Customer_ID IN (SELECT Customer_ID FROM dbo.CustomerNamed(@Find))
           OR REPLACE(CONTACT.Last_Name, '''', '') COLLATE Latin1_General_CI_AI LIKE REPLACE(@Last, '''', '') AND CONTACT.First_Name COLLATE Latin1_General_CI_AI LIKE @First
           OR @Phone <> '%' AND (CONTACT.Phone LIKE @Phone OR CONTACT.MobilePhone LIKE @Phone))
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Contacts that may fill a field of an order: those of the division, else those of the customer.
CREATE FUNCTION dbo.GRID_LIST_CONTACT_ROWS (@BoundTable varchar(50), @BoundColumn varchar(50), @Customer_ID char(8) = NULL, @Division_ID char(8) = NULL, @Contact_ID char(8) = NULL, @ShowHidden int = 0) RETURNS TABLE AS RETURN
SELECT RTRIM(CONTACT.Last_Name) + ', ' + RTRIM(CONTACT.First_Name) AS Name,
       CONTACT.Phone,
       CONTACT.Phone_Extension AS Extension,
       CONTACT.Title,
       DIVISION.Division_Name AS [Division Name],
       CONTACT.MobilePhone AS Cell,
       CONTACT.InternetSMTPEmail AS [Email Address],
       CONTACT.Contact_ID AS [Contact ID]
FROM ContactMaster CONTACT, DivisionMaster DIVISION
WHERE DIVISION.Division_ID = CONTACT.Division_ID
  AND (CONTACT.Inactive = 0 OR @ShowHidden = 1)
  AND DIVISION.Division_ID IN (SELECT Division_ID FROM DivisionMaster
                               WHERE Customer_ID = @Customer_ID OR @Customer_ID IS NULL AND (Division_ID = @Division_ID OR @Division_ID IS NULL))
GO

CREATE PROCEDURE GRID_LOOKUP_VENDOR @SortOrder varchar(100), @Find varchar(100) = NULL, @AffiliatedOnly int = 0, @ShowHidden int = 0 AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    DECLARE @Phone varchar(100), @Key varchar(100)
    SET @Phone = dbo.typed_phone(@Find) + '%'
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)
    SELECT CLASSIFICATION.Description AS Classification,
           VENDOR.Vendor_Name AS [Vendor Name],
           VENDOR.Contact_Name AS Contact,
           VENDOR.Phone,
           VENDOR.City + ', ' + VENDOR.StateCode AS City,
           VENDOR.IsThirdParty AS Affiliated,
           VENDOR.Vendor_ID AS [Vendor ID]
    INTO #Grid
    FROM VendorAffiliated VENDOR LEFT JOIN CodeVendorClassification CLASSIFICATION ON CLASSIFICATION.Code = VENDOR.Classification
    WHERE (ISNULL(@AffiliatedOnly, 0) = 0 OR VENDOR.IsThirdParty = 1)
      AND (ISNULL(@Find, '') IN ('', '0', '1') OR VENDOR.Vendor_Name LIKE @Find + '%' OR VENDOR.Vendor_ID = @Key
           OR @Phone <> '%' AND VENDOR.Phone LIKE @Phone)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_LOOKUP_SUPPLEMENT_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT Description,
       ActualDate AS [Date],
       LEFT(Job_Description, 100) AS [Job Description],
       Supplement_ID AS [Supplement ID]
FROM WorksiteSupplement
WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_LOOKUP_BANK_ROWS (@Find varchar(100) = NULL) RETURNS TABLE AS RETURN
SELECT BANK.Bank_Name AS [Bank Name],
       CONCAT_WS(', ', PLACE.City, PLACE.StateCode) AS City,
       BANK.Phone,
       BANK.Bank_RTN AS [Routing Number]
FROM BankMaster BANK LEFT JOIN CodeGeoLocation PLACE ON PLACE.GeoLocationKey = BANK.GeoLocationKey
WHERE ISNULL(@Find, '') = ''
   OR BANK.Bank_Name LIKE dbo.typed_text(@Find) + '%'
GO

CREATE FUNCTION dbo.GRID_VWCUSTOMERBILLINGPROFILE_ROWS (@Customer_ID char(8), @ShowHidden int = 0) RETURNS TABLE AS RETURN
SELECT PROFILE.ProfileDescription AS [Profile Description],
       PROFILE.ProfitCenterKey AS Branch,
       STATUS.Description AS [Credit Status],
       PROFILE.BillingProfileKey AS [Profile ID],
       PROFILE.CreditTerms AS Terms,
       PROFILE.BillingProfileKey AS [Profile Key]
FROM CustomerBillingProfile PROFILE LEFT JOIN IO_CreditStatus STATUS ON STATUS.Code = PROFILE.CreditStatus
WHERE PROFILE.CustomerKey = @Customer_ID
  AND (PROFILE.Is_Hidden = 0 OR @ShowHidden = 1)
GO

CREATE FUNCTION dbo.GRID_vwCustomerDivision_ROWS (@Customer_ID char(8), @ShowHidden int = 0) RETURNS TABLE AS RETURN
SELECT Division_Name AS [Division Name],
       CONCAT_WS(', ', City, StateCode) AS City,
       Phone,
       Branch_ID AS Branch,
       User_Service AS Service,
       User_Sales AS Sales,
       Division_ID AS [Division ID]
FROM DivisionMaster
WHERE Customer_ID = @Customer_ID
  AND (Is_Hidden = 0 OR @ShowHidden = 1)
GO

CREATE FUNCTION dbo.GRID_vwCustomerContact_ROWS (@Customer_ID char(8), @ShowHidden int = 0) RETURNS TABLE AS RETURN
SELECT RTRIM(CONTACT.Last_Name) + ', ' + RTRIM(CONTACT.First_Name) AS Name,
       CONTACT.Title,
       CONTACT.Phone,
       CONTACT.Phone_Extension AS Extension,
       DIVISION.Division_Name AS [Division Name],
       CONTACT.InternetSMTPEmail AS [Email Address],
       CONTACT.Contact_ID AS [Contact ID]
FROM ContactMaster CONTACT, DivisionMaster DIVISION
WHERE DIVISION.Division_ID = CONTACT.Division_ID
  AND DIVISION.Customer_ID = @Customer_ID
  AND (CONTACT.Inactive = 0 OR @ShowHidden = 1)
GO

CREATE FUNCTION dbo.GRID_vwDivisionContact_ROWS (@Division_ID char(8), @ShowHidden int = 0) RETURNS TABLE AS RETURN
SELECT RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS Name,
       Title,
       Phone,
       Phone_Extension AS Extension,
       MobilePhone AS Cell,
       InternetSMTPEmail AS [Email Address],
       Contact_ID AS [Contact ID]
FROM ContactMaster
WHERE Division_ID = @Division_ID
  AND (Inactive = 0 OR @ShowHidden = 1)
GO

CREATE FUNCTION dbo.GRID_vwCustomerAssignment_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT Active, [Employee Name], [Division Name], Position, Start, [Estimated End], [End], [Pay Rate], [Bill Rate], [Soft Booked], [Assignment ID]
FROM AssignmentOfCustomer WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionAssignment_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT Active, [Employee Name], [Division Name], Position, Start, [Estimated End], [End], [Pay Rate], [Bill Rate], [Soft Booked], [Assignment ID]
FROM AssignmentOfCustomer WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerOrderTemp_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT Start, [Division Name], Position, Status, Needed, Assigned, [Active Assignments], [Estimated End], [Order ID]
FROM TemporaryOrderOfCustomer WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionOrderTemp_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT Start, [Division Name], Position, Status, Needed, Assigned, [Active Assignments], [Estimated End], [Order ID]
FROM TemporaryOrderOfCustomer WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerOrderCareer_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT Taken, [Division Name], Position, Status, Placed, Fee, [Order ID]
FROM CareerOrderOfCustomer WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionOrderCareer_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT Taken, [Division Name], Position, Status, Placed, Fee, [Order ID]
FROM CareerOrderOfCustomer WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerCallReport_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Date], Contact, Attachment, Method, [User], Classification, Summary, [File Name], [History ID]
FROM CallReport WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionCallReport_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Date], Contact, Attachment, Method, [User], Classification, Summary, [File Name], [History ID]
FROM CallReport WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerRequirements_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT REQUIREMENT.Description AS Requirement,
       OWN.Comment,
       OWN.Assignment_Requirement AS [Requirement Key]
FROM CustomerAssignmentRequirements OWN LEFT JOIN IO_AssignmentRequirements REQUIREMENT ON REQUIREMENT.Code = OWN.Assignment_Requirement
WHERE OWN.Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionRequirements_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT REQUIREMENT.Description AS Requirement,
       OWN.Comment,
       OWN.Assignment_Requirement AS [Requirement Key]
FROM DivisionAssignmentRequirements OWN LEFT JOIN IO_AssignmentRequirements REQUIREMENT ON REQUIREMENT.Code = OWN.Assignment_Requirement
WHERE OWN.Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwContactCallReport_ROWS (@Contact_ID char(8)) RETURNS TABLE AS RETURN
SELECT Attachment, [Date], Method, [User], Classification, Summary, [File Name], [History ID]
FROM CallReport WHERE Contact_ID = @Contact_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerCompetitor_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.ActualDate AS [Date],
       COMPETITOR.Description AS Competitor,
       INFORMATION.Description AS Information,
       OWN.Bill_Rate AS [Bill Rate],
       OWN.Pay_Rate AS [Pay Rate],
       OWN.Comment,
       OWN.Competitor_ID AS [Competitor ID]
FROM CustomerCompetitor OWN
     LEFT JOIN IO_Competitor COMPETITOR ON COMPETITOR.Code = OWN.Competitor
     LEFT JOIN IO_CompetitorInformation INFORMATION ON INFORMATION.Code = OWN.Information
WHERE OWN.Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerCreditDetail_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.ActualDate AS [Date],
       INFORMATION.Description AS Information,
       OWN.Source,
       OWN.Amount,
       OWN.Comment,
       OWN.Credit_Detail_ID AS [Credit Detail ID]
FROM CustomerCreditDetail OWN LEFT JOIN IO_CreditInformation INFORMATION ON INFORMATION.Code = OWN.Information
WHERE OWN.Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerSupplement_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT Description,
       ActualDate AS [Date],
       LEFT(Job_Description, 100) AS [Job Description],
       Supplement_ID AS [Supplement ID]
FROM WorksiteSupplement
WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerMerit_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Employee Name], [Customer Name], Appraised, Sent, Score, Rating, [Merit ID]
FROM MeritOfAssignment WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionMerit_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Employee Name], [Customer Name], Appraised, Sent, Score, Rating, [Merit ID]
FROM MeritOfAssignment WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerSatisfaction_ROWS (@Customer_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Customer Name], [Employee Name], Appraised, Sent, Score, Rating, [Satisfaction ID]
FROM SatisfactionOfAssignment WHERE Customer_ID = @Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionSatisfaction_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Customer Name], [Employee Name], Appraised, Sent, Score, Rating, [Satisfaction ID]
FROM SatisfactionOfAssignment WHERE Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionProject_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT CONCAT_WS(' - ', RTRIM(MONTHS.Code), MONTHS.Description) AS Month,
       CASE WHEN CONTACT.Contact_ID IS NULL THEN OWN.ContactComment ELSE RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name) END AS Contact,
       OWN.Comment,
       OWN.Project_ID AS [Project ID]
FROM DivisionProject OWN
     LEFT JOIN IO_Month MONTHS ON MONTHS.Code = OWN.ProjectMonth
     LEFT JOIN ContactMaster CONTACT ON CONTACT.Contact_ID = OWN.ContactKey
WHERE OWN.Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionTargetDOT_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT DOT.DOT_Title AS Occupation,
       CASE WHEN CONTACT.Contact_ID IS NULL THEN OWN.ContactComment ELSE RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name) END AS Contact,
       OWN.Comment,
       OWN.Target_DOT_ID AS [Target DOT ID]
FROM DivisionTargetDOT OWN
     LEFT JOIN IO_DOTCode DOT ON DOT.DOT_Code = OWN.DOT_Code
     LEFT JOIN ContactMaster CONTACT ON CONTACT.Contact_ID = OWN.ContactKey
WHERE OWN.Division_ID = @Division_ID
GO

CREATE FUNCTION dbo.GRID_vwDivisionTargetSkill_ROWS (@Division_ID char(8)) RETURNS TABLE AS RETURN
SELECT SKILL.Description AS Skill,
       CASE WHEN CONTACT.Contact_ID IS NULL THEN OWN.ContactComment ELSE RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name) END AS Contact,
       OWN.Comment,
       OWN.Target_Skill_ID AS [Target Skill ID]
FROM DivisionTargetSkill OWN
     LEFT JOIN IO_Skill SKILL ON SKILL.Code = OWN.Skill_ID
     LEFT JOIN ContactMaster CONTACT ON CONTACT.Contact_ID = OWN.ContactKey
WHERE OWN.Division_ID = @Division_ID
GO
