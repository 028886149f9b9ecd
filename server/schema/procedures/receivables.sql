-- How a billing profile ('BP') or a whole customer ('CM') stands: first all in one line, then line by line.
CREATE PROCEDURE QORCUS_RMSummaryQuick @Key varchar(8), @Scope varchar(2) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Balance money, @Paid money, @Day datetime, @Sales money
    SELECT @Balance = SUM(Balance), @Day = MAX(LastPaymentDate), @Sales = SUM(YTDSales)
    FROM DYNCLONE_SUMMARY_BILLINGPROFILE WHERE (@Scope = 'BP' AND BillingProfileKey = @Key) OR (@Scope = 'CM' AND CustomerKey = @Key)
    SELECT @Paid = SUM(LastPaymentAmount)
    FROM DYNCLONE_SUMMARY_BILLINGPROFILE
    WHERE ((@Scope = 'BP' AND BillingProfileKey = @Key) OR (@Scope = 'CM' AND CustomerKey = @Key)) AND LastPaymentDate = @Day
    IF @Balance IS NULL
        SELECT 'Nothing invoiced yet' AS Summary
    ELSE
        SELECT 'Balance $' + CONVERT(varchar(30), @Balance, 1) + CASE WHEN @Day IS NULL THEN '' ELSE ', last payment ' + CONVERT(varchar(10), @Day, 101) END AS Summary,
               'Sales this year: $' + CONVERT(varchar(30), ISNULL(@Sales, 0), 1) AS Sales,
               'Last payment: $' + CONVERT(varchar(30), ISNULL(@Paid, 0), 1) AS Payment
END
GO
