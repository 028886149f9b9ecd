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
