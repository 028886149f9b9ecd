-- What a name has in common however it is written, with a blank behind its last word.
CREATE FUNCTION dbo.plain_name (@Name varchar(100)) RETURNS varchar(200) AS
BEGIN
    RETURN REPLACE(REPLACE(REPLACE(REPLACE(RTRIM(@Name), '''', ''), '.', ''), ',', ''), '&', 'and') + ' '
END
GO

-- Who a new customer may already be: the likeliest, and what they have in common. A name may go on: Harmon & Wells, Inc.
CREATE PROCEDURE FindSimilarCustomer @Name varchar(200), @Phone varchar(20), @Email varchar(75) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET @Name = dbo.plain_name(@Name)
    SELECT TOP 1 CM.Customer_Name, ALIKE.Reason
    FROM CustomerMaster CM,
         (      SELECT Customer_ID, 1 AS Doubt, Reason
                FROM (SELECT Customer_ID, dbo.plain_name(Customer_Name) AS Known, 'similar name' AS Reason FROM CustomerMaster
                      UNION ALL SELECT Customer_ID, dbo.plain_name(Legal_Name), 'legal name ' + Legal_Name FROM CustomerMaster) NAMED
                WHERE CHARINDEX(Known, @Name) = 1 OR CHARINDEX(@Name, Known) = 1
          UNION SELECT Customer_ID, 2, 'same e-mail address' FROM V_INVOICE_EMAIL_CANDIDATES WHERE InternetSMTPEmail = @Email
          UNION SELECT Customer_ID, 3, 'same telephone' FROM DivisionMaster WHERE Phone = @Phone AND @Phone <> ''
          UNION SELECT DIVISION.Customer_ID, 3, 'same telephone' FROM ContactMaster CONTACT, DivisionMaster DIVISION
                WHERE DIVISION.Division_ID = CONTACT.Division_ID AND @Phone IN (CONTACT.Phone, CONTACT.MobilePhone) AND @Phone <> '') ALIKE
    WHERE CM.Customer_ID = ALIKE.Customer_ID
    ORDER BY ALIKE.Doubt, CM.Customer_Name, ALIKE.Reason DESC
END
GO

-- The first division of a new customer: at the first stage of the pipeline. Taxes are those of its state until somebody says otherwise.
CREATE PROCEDURE DIVISIONMASTER_BASIC_INSERT
    @Division_ID char(8), @Customer_ID char(8), @BillingProfileKey char(8), @Division_Name varchar(50), @Branch_ID varchar(6),
    @User_Service varchar(36), @User_Sales varchar(36), @Sales_Level varchar(15), @Address1 varchar(50), @Address2 varchar(50),
    @City varchar(50), @StateCode varchar(2), @PostalCode varchar(6), @PostalCodePlus varchar(4), @County varchar(10),
    @Country varchar(10), @GeoLocationKey int, @Phone varchar(20), @Facsimile varchar(20), @InternetSMTPEmail varchar(75),
    @InternetHTTPWeb varchar(200), @Industry_Code varchar(4), @LocalTaxCode varchar(10), @DefaultCommissionPlan varchar(15),
    @StateTaxCode varchar(2) AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO DivisionMaster (Division_ID, Customer_ID, BillingProfileKey, Division_Name, Branch_ID, User_Service, User_Sales,
                                Sales_Level, Address1, Address2, City, StateCode, PostalCode, PostalCodePlus, County, Country,
                                GeoLocationKey, Phone, Facsimile, InternetSMTPEmail, InternetHTTPWeb, Industry_Code,
                                LocalTaxCode, DefaultCommissionPlan, StateTaxCode, Pipeline_Stage)
    VALUES (@Division_ID, @Customer_ID, @BillingProfileKey, @Division_Name, @Branch_ID, @User_Service, @User_Sales,
            @Sales_Level, @Address1, @Address2, @City, @StateCode, @PostalCode, @PostalCodePlus, @County, @Country,
            @GeoLocationKey, @Phone, @Facsimile, @InternetSMTPEmail, @InternetHTTPWeb, @Industry_Code,
            @LocalTaxCode, @DefaultCommissionPlan, @StateTaxCode, (SELECT MIN(Code) FROM CodeOrderPipelineStage WHERE IsDefault = 1))
END
GO
