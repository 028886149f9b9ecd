-- The invoices that wait for print or mail, one row for what goes out together. Those with a line of a branch that the login may not
-- see are left to others.
CREATE PROCEDURE GRID_INVOICE_PRINT_EX @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT DISTINCT DYNInvcNmbr INTO #Waiting FROM EINVLineCastDYN WHERE IsPrintNeeded > 0 AND DYNDocType = 1
    DELETE FROM #Waiting
    WHERE EXISTS (SELECT * FROM EINVLineCastDYN HIDDEN
                  WHERE HIDDEN.DYNInvcNmbr = #Waiting.DYNInvcNmbr AND HIDDEN.OMProfitCenterKey NOT IN (SELECT BranchKey FROM SecurityFilterUserBranches))
    SELECT RTRIM(LINE.Invoice_Delivery_Method) + ': ' + ISNULL(WAY.Delivery_Method_Description, '') AS [Delivery Method],
           FORMAT.Description AS [Invoice Format],
           FORMAT.FormDescription AS [Paper Form],
           COUNT(DISTINCT LINE.DYNInvcNmbr) AS Invoices,
           SUM(LINE.Amount) AS Amount,
           LINE.IsPrintNeeded AS [Reprint Key],
           LINE.BPTemplateCode AS [Template Key],
           FORMAT.CrystalRPT AS [Crystal Report Template]
    INTO #Grid
    FROM #Waiting
         INNER JOIN EINVLineCastDYN LINE ON LINE.DYNInvcNmbr = #Waiting.DYNInvcNmbr AND LINE.IsPrintNeeded > 0 AND LINE.DYNDocType = 1
         LEFT JOIN AR_INVOICE_DELIVERY_METHODS WAY ON WAY.Delivery_Method = LINE.Invoice_Delivery_Method
         LEFT JOIN CodeRMInvoiceFormat FORMAT ON FORMAT.Code = LINE.BPTemplateCode
    GROUP BY LINE.Invoice_Delivery_Method, WAY.Delivery_Method_Description, FORMAT.Description, FORMAT.FormDescription,
             LINE.IsPrintNeeded, LINE.BPTemplateCode, FORMAT.CrystalRPT
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE INVOICE_TEMPLATE_UPLOAD @FileName varchar(200), @BinaryImage varbinary(max) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Stored varchar(255)
    SET @Stored = 'INVOICING TEMPLATE:' + @FileName
    EXECUTE QORUpLoad @Stored, @BinaryImage
END
GO

-- The mails that carry invoices of a print group: to whom, and what they say. @dockeyset holds the numbers, joined by commas.
CREATE PROCEDURE INVOICE_EMAILABLE_SELECT_QUOVA @dockeyset varchar(max), @reprintkey int AS
BEGIN
    SET NOCOUNT ON
    SELECT BillingProfileKey, InternetSMTPEmail,
           (SELECT COUNT(*) FROM CustomerBillingProfileRecipient BEFORE
            WHERE BEFORE.BillingProfileKey = COPY.BillingProfileKey AND BEFORE.InternetSMTPEmail <= COPY.InternetSMTPEmail) AS Place
    INTO #Copy FROM CustomerBillingProfileRecipient COPY
    SELECT BP.ProfileDescription, BP.ContactName, BP.Address1, BP.Address2, BP.City, BP.StateCode, BP.PostalCode, BP.PostalCodePlus, BP.Phone,
           BP.InternetSMTPEmail, BP.InvoiceHandlingCode, BP.Invoice_Delivery_Method AS invoice_delivery_method,
           TEMPLATE.DescriptionShort, TEMPLATE.HistoryEvent, BP.BillingProfileKey, TEMPLATE.TemplateKey, TEMPLATE.HistorySubject, TEMPLATE.TemplateText,
           CM.Customer_Name, DOC.DocumentKey, BP.InvoiceFormat AS BPTemplateCode, DOC.DocumentDate, DOC.DueDate, BP.ContactName AS BPContactName, DOC.Amount,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 1) AS InternetSMTPEmailCC1,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 2) AS InternetSMTPEmailCC2,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 3) AS InternetSMTPEmailCC3,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 4) AS InternetSMTPEmailCC4,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 5) AS InternetSMTPEmailCC5,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 6) AS InternetSMTPEmailCC6,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 7) AS InternetSMTPEmailCC7,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 8) AS InternetSMTPEmailCC8,
           (SELECT InternetSMTPEmail FROM #Copy WHERE BillingProfileKey = BP.BillingProfileKey AND Place = 9) AS InternetSMTPEmailCC9,
           BP.CustomerKey
    FROM AR_DOCUMENT DOC
         INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
         INNER JOIN CustomerMaster CM ON CM.Customer_ID = BP.CustomerKey
         LEFT JOIN HistoryTemplate TEMPLATE -- a profile without one has the first
             ON TEMPLATE.TemplateKey = ISNULL(BP.Email_Template_Key, (SELECT MIN(TemplateKey) FROM HistoryTemplate WHERE Template_Type = 'INV'))
    WHERE CHARINDEX(',' + RTRIM(DOC.DocumentKey) + ',', ',' + REPLACE(@dockeyset, ' ', '') + ',') > 0
      AND EXISTS (SELECT * FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = DOC.DocumentKey AND LINE.IsPrintNeeded = @reprintkey)
    ORDER BY DOC.DocumentKey
END
GO

CREATE PROCEDURE INVOICE_EMAILABLE_UPDATE @cbp_email_tempplate_key int, @billing_profile_key char(8) AS
UPDATE CustomerBillingProfile SET Email_Template_Key = @cbp_email_tempplate_key WHERE BillingProfileKey = @billing_profile_key
GO
