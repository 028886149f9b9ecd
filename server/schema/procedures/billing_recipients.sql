CREATE PROCEDURE CUST_BILL_PROFILE_RECIPIENTS_SELECT @BillingProfileKey char(8) AS
SELECT InternetSMTPEmail FROM CustomerBillingProfileRecipient WHERE BillingProfileKey = @BillingProfileKey ORDER BY InternetSMTPEmail
GO

-- The addresses, separated by commas, take the place of those before.
CREATE PROCEDURE CUST_BILL_PROFILE_RECIPIENTS_UPDATE @Recipients varchar(1000), @BillingProfileKey char(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @End int
    BEGIN TRANSACTION
    DELETE FROM CustomerBillingProfileRecipient WHERE BillingProfileKey = @BillingProfileKey
    WHILE @Recipients <> ''
    BEGIN
        SET @End = CHARINDEX(',', @Recipients + ',')
        INSERT INTO CustomerBillingProfileRecipient (BillingProfileKey, InternetSMTPEmail) VALUES (@BillingProfileKey, LEFT(@Recipients, @End - 1))
        SET @Recipients = SUBSTRING(@Recipients, @End + 1, 1000)
    END
    COMMIT TRANSACTION
END
GO
