-- How a billing profile ('BP') or a whole customer ('CM') stands: first all in one line, then line by line. The second answer
-- tells how long past their day the open amounts are.
CREATE PROCEDURE QORCUS_RMSummaryQuick @Key varchar(8), @Scope varchar(2) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT * INTO #Own FROM DYNCLONE_SUMMARY_BILLINGPROFILE
    WHERE BillingProfileKey IN (SELECT BillingProfileKey FROM CustomerBillingProfile WHERE CASE @Scope WHEN 'BP' THEN BillingProfileKey ELSE CustomerKey END = @Key)
    IF NOT EXISTS (SELECT * FROM #Own)
    BEGIN
        SELECT 'Nothing invoiced yet' AS Summary
        RETURN
    END
    DECLARE @Paid datetime, @Limit money
    SELECT @Paid = MAX(LastPaymentDate) FROM #Own
    SELECT @Limit = SUM(CreditLimit) FROM CustomerBillingProfile WHERE CASE @Scope WHEN 'BP' THEN BillingProfileKey ELSE CustomerKey END = @Key
    SELECT Summary
    FROM (SELECT 1 AS Line, 'Balance $' + CONVERT(varchar(30), SUM(Balance), 1) + ISNULL(', last payment ' + CONVERT(varchar(10), @Paid, 101), '') AS Summary FROM #Own
          UNION ALL SELECT 2, 'Sales this year: $' + CONVERT(varchar(30), SUM(YTDSales), 1) FROM #Own
          UNION ALL SELECT 3, 'Last payment: $' + CONVERT(varchar(30), ISNULL(SUM(LastPaymentAmount), 0), 1) FROM #Own WHERE LastPaymentDate = @Paid
          UNION ALL SELECT 4, 'Credit limit: $' + CONVERT(varchar(30), ISNULL(@Limit, 0), 1)) LINES
    ORDER BY Line
    SELECT Age, RIGHT(SPACE(14) + CONVERT(varchar(30), Amount, 1), 14) AS Amount
    FROM (SELECT 1 AS Line, 'Not due yet' AS Age, SUM(AgingBin1) AS Amount FROM #Own
          UNION ALL SELECT 2, '1 to 30 days past due', SUM(AgingBin2) FROM #Own
          UNION ALL SELECT 3, '31 to 60 days', SUM(AgingBin3) FROM #Own
          UNION ALL SELECT 4, '61 to 90 days', SUM(AgingBin4) FROM #Own
          UNION ALL SELECT 5, '91 to 120 days', SUM(AgingBin5) FROM #Own
          UNION ALL SELECT 6, '121 to 180 days', SUM(AgingBin6) FROM #Own
          UNION ALL SELECT 7, 'More than 180 days', SUM(AgingBin7) FROM #Own
          UNION ALL SELECT 8, 'Balance', SUM(Balance) FROM #Own) AGES
    ORDER BY Line
END
GO

-- The documents of a billing profile ('BP') or of a whole customer ('CM'). Clients read the number by its place.
CREATE FUNCTION dbo.GRID_CM_GetInvoiceDetails_ROWS (@Key varchar(8), @Scope char(2) = 'BP') RETURNS TABLE AS RETURN
SELECT DOC.DocumentDate AS [Date],
       DOC.DueDate AS Due,
       BP.ProfileDescription AS [Billing Profile],
       DOC.DocumentKey AS Document,
       DOC.Amount,
       DOC.PaidAmount AS Paid,
       DOC.Amount - DOC.PaidAmount AS Balance,
       CASE WHEN DOC.Amount > DOC.PaidAmount AND DATEDIFF(day, DOC.DueDate, GETDATE()) > 0 THEN DATEDIFF(day, DOC.DueDate, GETDATE()) END AS [Days Past Due],
       CASE WHEN EXISTS (SELECT * FROM ATTACHMENTS WHERE FileName = DOC.DocumentKey + '.pdf') THEN 'Yes' ELSE 'NA' END AS Attached
FROM AR_DOCUMENT DOC INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
WHERE @Scope = 'BP' AND DOC.BillingProfileKey = @Key OR @Scope = 'CM' AND BP.CustomerKey = @Key
GO

-- The tracked purchase orders of a profile's customer: '(ALL)', '(ONLYVISIBLE)', or those with the text in number or description.
CREATE FUNCTION dbo.GRID_LOOKUP_BILLPROFILE_PO_ROWS (@BillingProfileKey varchar(8), @Find varchar(50) = '(ALL)') RETURNS TABLE AS RETURN
SELECT CASE TRACKED.IsVisible WHEN 1 THEN 'Yes' ELSE '' END AS Visible,
       TRACKED.Description30 AS Description,
       TRACKED.PurchaseOrder AS [PO Number],
       TRACKED.ValidDateBegin AS [From],
       TRACKED.ValidDateEnd AS [To],
       TRACKED.LimitAmount AS Limit,
       TRACKED.UsedAmount AS Used,
       TRACKED.RemainingAmount AS Remaining,
       TRACKED.UsedPercent AS [Percent]
FROM CUSTOMER_PO_TRACKING TRACKED INNER JOIN CustomerBillingProfile BP ON BP.CustomerKey = TRACKED.CustomerKey
WHERE BP.BillingProfileKey = @BillingProfileKey
  AND (@Find = '(ALL)' OR @Find = '(ONLYVISIBLE)' AND TRACKED.IsVisible = 1 OR TRACKED.PurchaseOrder LIKE '%' + @Find + '%' OR TRACKED.Description30 LIKE '%' + @Find + '%')
GO

CREATE FUNCTION dbo.GRID_LOOKUP_BILLPROFILE_PO_INVOICEID_ROWS (@BillingProfileKey varchar(8), @PurchaseOrder varchar(50) = NULL) RETURNS TABLE AS RETURN
SELECT DOC.DocumentKey AS Document, DOC.DocumentDate AS [Date], SUM(LINE.Amount) AS Amount
FROM EINVLineCastDYN LINE INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = LINE.DYNInvcNmbr
WHERE DOC.BillingProfileKey = @BillingProfileKey AND LINE.PurchaseOrder = @PurchaseOrder
GROUP BY DOC.DocumentKey, DOC.DocumentDate
GO

-- REPRINT: the documents from the first to the last wait for print again, in a group of their own. RECAST: also as the billing
-- profile wants them today; amounts never change.
CREATE PROCEDURE DYN_EINV_RANGESET @Action varchar(10), @First varchar(20), @Last varchar(20), @User varchar(36) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF NOT EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser() AND IsBillingEdit = 1) THROW 50000, 'You are not allowed to change what customers are billed.', 1
    -- An office may print "IVC925" for IVC0000925.
    SELECT @First = ISNULL((SELECT MIN(DocumentKey) FROM AR_DOCUMENT WHERE DocumentKey = LEFT(@First, 3) + RIGHT('0000000' + SUBSTRING(@First, 4, 7), 7)), @First),
           @Last = ISNULL((SELECT MIN(DocumentKey) FROM AR_DOCUMENT WHERE DocumentKey = LEFT(@Last, 3) + RIGHT('0000000' + SUBSTRING(@Last, 4, 7), 7)), @Last)
    -- Nobody changes what is billed for branches that aren't his.
    SELECT DISTINCT DYNInvcNmbr INTO #Document FROM EINVLineCastDYN WHERE DYNDocType = 1 AND DYNInvcNmbr BETWEEN @First AND @Last
    DELETE FROM #Document WHERE DYNInvcNmbr IN (SELECT DYNInvcNmbr FROM EINVLineCastDYN WHERE OMProfitCenterKey NOT IN (SELECT BranchKey FROM SecurityFilterUserBranches))
    IF NOT EXISTS (SELECT * FROM #Document)
    BEGIN
        RAISERROR('There is no invoice from %s to %s.', 16, 1, @First, @Last)
        RETURN
    END
    BEGIN TRANSACTION
    IF @Action = 'RECAST'
        UPDATE EINVLineCastDYN
        SET BPTemplateCode = BP.InvoiceFormat, Invoice_Delivery_Method = BP.Invoice_Delivery_Method,
            PurchaseOrder = COALESCE(NULLIF(TERM.PurchaseOrder, ''), CASE WHEN TERM.TimecardKey IS NULL THEN NULLIF(LINE.PurchaseOrder, '') END, BP.PurchaseOrder, LINE.PurchaseOrder) -- what has no slip has only its own
        FROM EINVLineCastDYN LINE
             INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = LINE.DYNInvcNmbr
             INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
             LEFT JOIN AIM_TimecardLine WORK ON WORK.LineKey = LINE.TimecardLineKey
             LEFT JOIN SlipTerms TERM ON TERM.TimecardKey = WORK.TimecardKey
        WHERE LINE.DYNInvcNmbr IN (SELECT DYNInvcNmbr FROM #Document)
    UPDATE EINVLineCastDYN SET IsPrintNeeded = (SELECT ISNULL(MAX(IsPrintNeeded), 0) + 1 FROM EINVLineCastDYN) WHERE DYNInvcNmbr IN (SELECT DYNInvcNmbr FROM #Document)
    COMMIT TRANSACTION
END
GO

-- These documents of a print group are out. @DocKeySet holds their numbers, joined by commas.
CREATE PROCEDURE AR_INVOICE_PRINTNEEDED_UPDATE @DocKeySet varchar(max), @ReprintKey int AS
IF dbo.RightTo('BO01') > 1 THROW 50000, 'You are not allowed to print invoices.', 1
UPDATE EINVLineCastDYN SET IsPrintNeeded = 0, PrintDate = GETDATE()
WHERE IsPrintNeeded = @ReprintKey AND CHARINDEX(',' + RTRIM(DYNInvcNmbr) + ',', ',' + REPLACE(@DocKeySet, ' ', '') + ',') > 0
  AND DYNInvcNmbr NOT IN (SELECT DYNInvcNmbr FROM EINVLineCastDYN WHERE IsPrintNeeded = @ReprintKey AND OMProfitCenterKey NOT IN (SELECT BranchKey FROM SecurityFilterUserBranches))
GO
