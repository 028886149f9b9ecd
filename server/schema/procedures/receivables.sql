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

-- The documents of a billing profile ('BP') or of a whole customer ('CM'). Clients read the number by its place.
CREATE PROCEDURE GRID_CM_GetInvoiceDetails @SortOrder varchar(100), @Key varchar(8), @Scope char(2) = 'BP' AS
BEGIN
    SET NOCOUNT ON
    SELECT DOC.DocumentDate AS [Date],
           DOC.DueDate AS Due,
           BP.ProfileDescription AS [Billing Profile],
           DOC.DocumentKey AS Document,
           DOC.Amount,
           DOC.PaidAmount AS Paid,
           DOC.Amount - DOC.PaidAmount AS Balance,
           CASE WHEN DOC.Amount > DOC.PaidAmount AND DOC.DueDate < GETDATE() THEN DATEDIFF(day, DOC.DueDate, GETDATE()) END AS [Days Past Due],
           CASE WHEN EXISTS (SELECT * FROM ATTACHMENTS WHERE FileName = DOC.DocumentKey + '.pdf') THEN 'Yes' ELSE 'NA' END AS Attached
    INTO #Grid
    FROM AR_DOCUMENT DOC INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
    WHERE @Scope = 'BP' AND DOC.BillingProfileKey = @Key OR @Scope = 'CM' AND BP.CustomerKey = @Key
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- The tracked purchase orders of a profile's customer: '(ALL)', '(ONLYVISIBLE)', or those with the text in number or description.
CREATE PROCEDURE GRID_LOOKUP_BILLPROFILE_PO @SortOrder varchar(100), @BillingProfileKey varchar(8), @Find varchar(50) = '(ALL)' AS
BEGIN
    SET NOCOUNT ON
    SELECT CASE TRACKED.IsVisible WHEN 1 THEN 'Yes' ELSE '' END AS Visible,
           TRACKED.Description30 AS Description,
           TRACKED.PurchaseOrder AS [PO Number],
           TRACKED.ValidDateBegin AS [From],
           TRACKED.ValidDateEnd AS [To],
           TRACKED.LimitAmount AS Limit,
           TRACKED.UsedAmount AS Used,
           TRACKED.RemainingAmount AS Remaining,
           TRACKED.UsedPercent AS [Percent]
    INTO #Grid
    FROM CUSTOMER_PO_TRACKING TRACKED INNER JOIN CustomerBillingProfile BP ON BP.CustomerKey = TRACKED.CustomerKey
    WHERE BP.BillingProfileKey = @BillingProfileKey
      AND (@Find = '(ALL)' OR @Find = '(ONLYVISIBLE)' AND TRACKED.IsVisible = 1 OR TRACKED.PurchaseOrder LIKE '%' + @Find + '%' OR TRACKED.Description30 LIKE '%' + @Find + '%')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_BILLPROFILE_PO_INVOICEID @SortOrder varchar(100), @BillingProfileKey varchar(8), @PurchaseOrder varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT DOC.DocumentKey AS Document, DOC.DocumentDate AS [Date], SUM(LINE.Amount) AS Amount
    INTO #Grid
    FROM EINVLineCastDYN LINE INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = LINE.DYNInvcNmbr
    WHERE DOC.BillingProfileKey = @BillingProfileKey AND LINE.PurchaseOrder = @PurchaseOrder
    GROUP BY DOC.DocumentKey, DOC.DocumentDate
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- REPRINT: the documents from the first to the last wait for print again, in a group of their own. RECAST: also as the billing
-- profile wants them today; amounts never change.
CREATE PROCEDURE DYN_EINV_RANGESET @Action varchar(10), @First varchar(20), @Last varchar(20), @User varchar(36) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF NOT EXISTS (SELECT * FROM AR_DOCUMENT WHERE DocumentKey BETWEEN @First AND @Last)
    BEGIN
        RAISERROR('There is no document from %s to %s.', 16, 1, @First, @Last)
        RETURN
    END
    BEGIN TRANSACTION
    IF @Action = 'RECAST'
        UPDATE EINVLineCastDYN
        SET BPTemplateCode = BP.InvoiceFormat, Invoice_Delivery_Method = BP.Invoice_Delivery_Method,
            PurchaseOrder = COALESCE(NULLIF(SLIP.PONumber, ''), NULLIF(OA.PurchaseOrder, ''), OM.PurchaseOrder, LINE.PurchaseOrder)
        FROM EINVLineCastDYN LINE
             INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = LINE.DYNInvcNmbr
             INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
             LEFT JOIN AIM_TimecardLine WORK ON WORK.LineKey = LINE.TimecardLineKey
             LEFT JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = WORK.TimecardKey
             LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
             LEFT JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
        WHERE LINE.DYNInvcNmbr BETWEEN @First AND @Last
    UPDATE EINVLineCastDYN SET IsPrintNeeded = (SELECT ISNULL(MAX(IsPrintNeeded), 0) + 1 FROM EINVLineCastDYN) WHERE DYNInvcNmbr BETWEEN @First AND @Last
    COMMIT TRANSACTION
END
GO

-- These documents of a print group are out. @DocKeySet holds their numbers, joined by commas.
CREATE PROCEDURE AR_INVOICE_PRINTNEEDED_UPDATE @DocKeySet varchar(max), @ReprintKey int AS
UPDATE EINVLineCastDYN SET IsPrintNeeded = 0, PrintDate = GETDATE()
WHERE IsPrintNeeded = @ReprintKey AND CHARINDEX(',' + RTRIM(DYNInvcNmbr) + ',', ',' + REPLACE(@DocKeySet, ' ', '') + ',') > 0
GO
