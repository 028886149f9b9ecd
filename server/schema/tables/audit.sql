-- Who changed what in the master records: one row for each save that changed something people ask about.

CREATE TABLE HISTORY_SYSTEM (
    Context         char(2)      NOT NULL,
    RecordKey       char(8)      NOT NULL,
    Change_DateTime datetime     DEFAULT GETDATE(),
    Change_User     varchar(36)  DEFAULT dbo.LoginUser(),
    Changes         varchar(max)
)
GO

CREATE INDEX HISTORY_SYSTEM_Record ON HISTORY_SYSTEM (Context, RecordKey)
GO

-- "Phone: 3125550101 (was 7735550102); ", or nothing.
CREATE FUNCTION dbo.change_text (@Name varchar(30), @Old varchar(255), @New varchar(255)) RETURNS varchar(600) AS
BEGIN
    RETURN CASE WHEN ISNULL(@Old, '') = ISNULL(@New, '') THEN ''
                ELSE @Name + ': ' + RTRIM(ISNULL(@New, '')) + CASE WHEN ISNULL(@Old, '') = '' THEN '' ELSE ' (was ' + RTRIM(@Old) + ')' END + '; ' END
END
GO

CREATE TRIGGER EmployeeMaster_Audit ON EmployeeMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'EM', SAVED.Employee_ID, SAVED.Changes
    FROM (SELECT N.Employee_ID,
               dbo.change_text('First Name', O.First_Name, N.First_Name) + dbo.change_text('Middle Name', O.Middle_Name, N.Middle_Name)
               + dbo.change_text('Last Name', O.Last_Name, N.Last_Name) + dbo.change_text('Nickname', O.NickName, N.NickName) + dbo.change_text('Status', O.Status, N.Status)
               + dbo.change_text('Branch', O.Branch_ID, N.Branch_ID) + dbo.change_text('Owner', O.UserOwner, N.UserOwner)
               + dbo.change_text('Classification', O.Classification, N.Classification)
               + dbo.change_text('Service Area', O.Service_Area, N.Service_Area) + dbo.change_text('Specialty', O.Specialty, N.Specialty)
               + dbo.change_text('Address', O.Address1, N.Address1) + dbo.change_text('Address 2', O.Address2, N.Address2)
               + dbo.change_text('Postal Code', O.PostalCode, N.PostalCode) + dbo.change_text('Phone', O.Phone, N.Phone)
               + dbo.change_text('Mobile Phone', O.MobilePhone, N.MobilePhone)
               + dbo.change_text('E-mail', O.InternetSMTPEmail, N.InternetSMTPEmail) + dbo.change_text('Source', O.Source, N.Source)
               + dbo.change_text('Alert', O.Alert_Message, N.Alert_Message) + dbo.change_text('Hot List', O.HotComment, N.HotComment) AS Changes
          FROM inserted N JOIN deleted O ON O.Employee_ID = N.Employee_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

-- What decides about an employee's taxes. Of a social security number anybody may read the last four digits only.
CREATE TRIGGER EmployeePRMaster_Audit ON EmployeePRMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'EM', SAVED.Employee_ID, SAVED.Changes
    FROM (SELECT N.Employee_ID,
               CASE WHEN REPLACE(ISNULL(O.SocialSecurityNumber, ''), '-', '') = REPLACE(ISNULL(N.SocialSecurityNumber, ''), '-', '') THEN ''
                    ELSE 'Social Security Number: ***-**-' + RIGHT(RTRIM(ISNULL(N.SocialSecurityNumber, '')), 4)
                         + CASE WHEN O.SocialSecurityNumber <> '' THEN ' (was ***-**-' + RIGHT(RTRIM(O.SocialSecurityNumber), 4) + ')' ELSE '' END + '; ' END
               + dbo.change_text('Exemptions', O.FedExemptions, N.FedExemptions) AS Changes
          FROM inserted N JOIN deleted O ON O.Employee_ID = N.Employee_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

CREATE TRIGGER CustomerMaster_Audit ON CustomerMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'CM', SAVED.Customer_ID, SAVED.Changes
    FROM (SELECT N.Customer_ID,
               dbo.change_text('Name', O.Customer_Name, N.Customer_Name) + dbo.change_text('Legal Name', O.Legal_Name, N.Legal_Name)
               + dbo.change_text('Industry', O.Industry_Code, N.Industry_Code) + dbo.change_text('Branch', O.Branch_ID, N.Branch_ID)
               + dbo.change_text('Do Not Service', O.DoNotService, N.DoNotService)
               + dbo.change_text('E-mail', O.InternetSMTPEmail, N.InternetSMTPEmail)
               + dbo.change_text('Web', O.InternetHTTPWeb, N.InternetHTTPWeb) + dbo.change_text('Source', O.Source, N.Source) AS Changes
          FROM inserted N JOIN deleted O ON O.Customer_ID = N.Customer_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

-- On what terms a customer gets his invoices. They are found under him.
CREATE TRIGGER CustomerBillingProfile_Audit ON CustomerBillingProfile AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'BP', SAVED.CustomerKey, RTRIM(SAVED.ProfileDescription) + ' - ' + SAVED.Changes
    FROM (SELECT N.CustomerKey, N.ProfileDescription,
               dbo.change_text('Description', O.ProfileDescription, N.ProfileDescription)
               + dbo.change_text('Credit Limit', CONVERT(varchar(20), O.CreditLimit), CONVERT(varchar(20), N.CreditLimit)) + dbo.change_text('Credit Status', O.CreditStatus, N.CreditStatus)
               + dbo.change_text('Credit Terms', O.CreditTerms, N.CreditTerms) + dbo.change_text('Finance Charge', O.FinanceChargeAPR, N.FinanceChargeAPR)
               + dbo.change_text('Tax Schedule', O.TaxSchedule, N.TaxSchedule) + dbo.change_text('Tax Exempt Number', O.TaxExemptNumber, N.TaxExemptNumber)
               + dbo.change_text('Markup', O.MarkupRG, N.MarkupRG) + dbo.change_text('Margin', O.MarginRG, N.MarginRG)
               + dbo.change_text('Sales', O.UserSales, N.UserSales) + dbo.change_text('Hidden', O.Is_Hidden, N.Is_Hidden)
               + dbo.change_text('Delivery', O.Invoice_Delivery_Method, N.Invoice_Delivery_Method)
               + dbo.change_text('Contact', O.ContactName, N.ContactName) + dbo.change_text('Address', O.Address1, N.Address1)
               + dbo.change_text('Address 2', O.Address2, N.Address2) + dbo.change_text('Postal Code', O.PostalCode, N.PostalCode)
               + dbo.change_text('E-mail', O.InternetSMTPEmail, N.InternetSMTPEmail) AS Changes
          FROM inserted N JOIN deleted O ON O.BillingProfileKey = N.BillingProfileKey) SAVED
    WHERE SAVED.Changes <> ''
END
GO

CREATE TRIGGER DivisionMaster_Audit ON DivisionMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'DV', SAVED.Division_ID, SAVED.Changes
    FROM (SELECT N.Division_ID,
               dbo.change_text('Name', O.Division_Name, N.Division_Name)
               + dbo.change_text('Customer', (SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID = O.Customer_ID),
                                 (SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID = N.Customer_ID))
               + dbo.change_text('Billing Profile', (SELECT ProfileDescription FROM CustomerBillingProfile WHERE BillingProfileKey = O.BillingProfileKey),
                                 (SELECT ProfileDescription FROM CustomerBillingProfile WHERE BillingProfileKey = N.BillingProfileKey))
               + dbo.change_text('Branch', O.Branch_ID, N.Branch_ID)
               + dbo.change_text('Service', O.User_Service, N.User_Service) + dbo.change_text('Sales', O.User_Sales, N.User_Sales)
               + dbo.change_text('Hidden', O.Is_Hidden, N.Is_Hidden) + dbo.change_text('Alert', O.Alert_Message, N.Alert_Message)
               + dbo.change_text('Stage', O.Pipeline_Stage, N.Pipeline_Stage) + dbo.change_text('Sales Level', O.Sales_Level, N.Sales_Level) + dbo.change_text('Address', O.Address1, N.Address1)
               + dbo.change_text('Address 2', O.Address2, N.Address2) + dbo.change_text('Postal Code', O.PostalCode, N.PostalCode)
               + dbo.change_text('Phone', O.Phone, N.Phone) + dbo.change_text('E-mail', O.InternetSMTPEmail, N.InternetSMTPEmail) AS Changes
          FROM inserted N JOIN deleted O ON O.Division_ID = N.Division_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

CREATE TRIGGER ContactMaster_Audit ON ContactMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'CT', SAVED.Contact_ID, SAVED.Changes
    FROM (SELECT N.Contact_ID,
               dbo.change_text('First Name', O.First_Name, N.First_Name) + dbo.change_text('Last Name', O.Last_Name, N.Last_Name)
               + dbo.change_text('Title', O.Title, N.Title) + dbo.change_text('Division', O.Division_ID, N.Division_ID)
               + dbo.change_text('Owner', O.UserOwner, N.UserOwner) + dbo.change_text('Inactive', O.Inactive, N.Inactive)
               + dbo.change_text('Phone', O.Phone, N.Phone) + dbo.change_text('Mobile Phone', O.MobilePhone, N.MobilePhone)
               + dbo.change_text('E-mail', O.InternetSMTPEmail, N.InternetSMTPEmail) + dbo.change_text('Address', O.Address1, N.Address1)
               + dbo.change_text('Address 2', O.Address2, N.Address2) + dbo.change_text('Postal Code', O.PostalCode, N.PostalCode) AS Changes
          FROM inserted N JOIN deleted O ON O.Contact_ID = N.Contact_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

CREATE TRIGGER OrderMaster_Audit ON OrderMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'OM', SAVED.Order_ID, SAVED.Changes
    FROM (SELECT N.Order_ID,
               dbo.change_text('Status', O.Status, N.Status) + dbo.change_text('Position', O.Position_Title, N.Position_Title)
               + dbo.change_text('Quantity', O.Quantity_Needed, N.Quantity_Needed) + dbo.change_text('Division', O.Division_ID, N.Division_ID)
               + dbo.change_text('Owner', O.User_Owner, N.User_Owner) + dbo.change_text('Start', dbo.fmt_datetime(O.Start_DateTime), dbo.fmt_datetime(N.Start_DateTime))
               + dbo.change_text('Estimated End', dbo.fmt_datetime(O.End_Estimate_Date), dbo.fmt_datetime(N.End_Estimate_Date))
               + dbo.change_text('Actual End', dbo.fmt_datetime(O.End_Actual_Date), dbo.fmt_datetime(N.End_Actual_Date))
               + dbo.change_text('Billing Code', O.Billing_Code, N.Billing_Code) + dbo.change_text('Pay Rate', CONVERT(varchar(20), O.RateRGPay), CONVERT(varchar(20), N.RateRGPay))
               + dbo.change_text('Bill Rate', CONVERT(varchar(20), O.RateRGBill), CONVERT(varchar(20), N.RateRGBill))
               + dbo.change_text('Overtime Pay', CONVERT(varchar(20), O.RateOTPay), CONVERT(varchar(20), N.RateOTPay)) + dbo.change_text('Overtime Bill', CONVERT(varchar(20), O.RateOTBill), CONVERT(varchar(20), N.RateOTBill))
               + dbo.change_text('Double Time Pay', CONVERT(varchar(20), O.RateDTPay), CONVERT(varchar(20), N.RateDTPay)) + dbo.change_text('Double Time Bill', CONVERT(varchar(20), O.RateDTBill), CONVERT(varchar(20), N.RateDTBill)) + dbo.change_text('Career Fee', CONVERT(varchar(20), O.Career_Fee), CONVERT(varchar(20), N.Career_Fee))
               + dbo.change_text('Purchase Order', O.PurchaseOrder, N.PurchaseOrder) AS Changes
          FROM inserted N JOIN deleted O ON O.Order_ID = N.Order_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

CREATE TRIGGER OrderAssignment_Audit ON OrderAssignment AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Changes)
    SELECT 'OA', SAVED.Assignment_ID, SAVED.Changes
    FROM (SELECT N.Assignment_ID,
               dbo.change_text('Employee', O.Employee_ID, N.Employee_ID) + dbo.change_text('Owner', O.OwnerUser, N.OwnerUser)
               + dbo.change_text('Soft Booked', O.IsBookedSoft, N.IsBookedSoft) + dbo.change_text('Start', dbo.fmt_datetime(O.Start_DateTime), dbo.fmt_datetime(N.Start_DateTime))
               + dbo.change_text('Estimated End', dbo.fmt_datetime(O.End_Estimate_Date), dbo.fmt_datetime(N.End_Estimate_Date))
               + dbo.change_text('Actual End', dbo.fmt_datetime(O.End_Actual_Date), dbo.fmt_datetime(N.End_Actual_Date))
               + dbo.change_text('End Reason', O.End_Actual_Reason, N.End_Actual_Reason)
               + dbo.change_text('Pay Rate', CONVERT(varchar(20), O.RateRGPay), CONVERT(varchar(20), N.RateRGPay)) + dbo.change_text('Bill Rate', CONVERT(varchar(20), O.RateRGBill), CONVERT(varchar(20), N.RateRGBill))
               + dbo.change_text('Overtime Pay', CONVERT(varchar(20), O.RateOTPay), CONVERT(varchar(20), N.RateOTPay)) + dbo.change_text('Overtime Bill', CONVERT(varchar(20), O.RateOTBill), CONVERT(varchar(20), N.RateOTBill))
               + dbo.change_text('Double Time Pay', CONVERT(varchar(20), O.RateDTPay), CONVERT(varchar(20), N.RateDTPay)) + dbo.change_text('Double Time Bill', CONVERT(varchar(20), O.RateDTBill), CONVERT(varchar(20), N.RateDTBill))
               + dbo.change_text('Career Fee', CONVERT(varchar(20), O.Career_Fee), CONVERT(varchar(20), N.Career_Fee))
               + dbo.change_text('Purchase Order', O.PurchaseOrder, N.PurchaseOrder) AS Changes
          FROM inserted N JOIN deleted O ON O.Assignment_ID = N.Assignment_ID) SAVED
    WHERE SAVED.Changes <> ''
END
GO

-- Who made a match, and when: the window looks for it.
CREATE TRIGGER ZentraMATCHSearches_Created ON ZentraMATCHSearches AFTER INSERT AS
INSERT INTO ZMAuditTrail (ZentraMATCHKey, Change_DateTime, Change_User, Action_Performed) SELECT ZentraMATCHKey, GETDATE(), dbo.LoginUser(), 'Created' FROM inserted
GO
