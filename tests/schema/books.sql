-- What a new agency has paid and billed, as its accountant reads it: with all that anybody is paid, taxed or billed by. The test Month compares it with month.txt.
SET NOCOUNT ON
SET CONCAT_NULL_YIELDS_NULL ON
DECLARE @Today datetime
SET @Today = CONVERT(date, GETDATE())
CREATE TABLE #Book (Part int, Number varchar(20) COLLATE DATABASE_DEFAULT, Place int, Line varchar(1000) COLLATE DATABASE_DEFAULT)

INSERT INTO #Book (Part, Number, Place, Line)
SELECT 1, CONVERT(varchar(10), CHK.PRHistoryKey + 100), 1,
       CONCAT_WS(' ', CHK.EMNameLastFirst, 'by', CHK.PRTaxGroupKey, CHK.BranchKey, CHK.CheckbookKey, CONVERT(int, CHK.CheckNumber),
                 CASE WHEN PAID.CheckMethod = 'D' AND CHK.DirectDepositAmount = CHK.CheckAmount THEN 'deposited' WHEN PAID.CheckMethod = 'P' AND CHK.CashAmount = CHK.CheckAmount THEN 'by mail' END,
                 CASE WHEN KEPT.PRHistoryKey IS NULL THEN 'not issued' WHEN KEPT.VoidDate = CHK.VoidDateTime THEN 'void: ' + KEPT.VoidComment WHEN CHK.VoidDateTime IS NOT NULL THEN 'void?' END,
                 'for ' + CONVERT(varchar(10), NULLIF(CHK.OriginalPRHistoryKey, CHK.PRHistoryKey)), CONVERT(varchar(10), NULLIF(CHK.CheckDate, @Today), 101))
FROM PRHist CHK LEFT JOIN PRHistPaid PAID ON PAID.PRHistoryKey = CHK.PRHistoryKey AND PAID.PayAmount = CHK.CheckAmount
     LEFT JOIN GL_CHECKBOOK_REGISTER KEPT ON KEPT.PRHistoryKey = CHK.PRHistoryKey AND KEPT.Payee = CHK.EMNameLastFirst
UNION ALL
SELECT 1, CONVERT(varchar(10), PRHistoryKey + 100), 2, '    earns ' + STRING_AGG(CONCAT_WS(' ', CONVERT(varchar(5), WeekEnding, 101), AssignmentKey, EarningsKey, CONVERT(varchar(12), CONVERT(float, Units)), 'x', CONVERT(varchar(12), Rate), '=', CONVERT(varchar(12), Amount)), ', ')
                                            WITHIN GROUP (ORDER BY LineKey)
FROM PRHistEarn GROUP BY PRHistoryKey
UNION ALL
SELECT 1, CONVERT(varchar(10), LINE.PRHistoryKey + 100), CASE LINE.Responsible WHEN 'E' THEN 3 ELSE 4 END, CASE LINE.Responsible WHEN 'E' THEN '    pays ' ELSE '    costs ' END
       + STRING_AGG(CONCAT_WS(' ', LINE.DeductionKey, CONVERT(varchar(12), LINE.Amount), 'instead of ' + CONVERT(varchar(12), NULLIF(LINE.AmountRequired, LINE.Amount)),
                              'on ' + CONVERT(varchar(12), NULLIF(LINE.EarningsTaxed, CHK.Gross))), ', ') WITHIN GROUP (ORDER BY LINE.LineKey)
FROM PRHistDed LINE INNER JOIN PRHist CHK ON CHK.PRHistoryKey = LINE.PRHistoryKey GROUP BY LINE.PRHistoryKey, LINE.Responsible
UNION ALL
SELECT 1, CONVERT(varchar(10), CHK.PRHistoryKey + 100), 5, '    gets ' + CONCAT_WS(' - ', CONVERT(varchar(12), CHK.Gross), CONVERT(varchar(12), CHK.TaxFederal), CONVERT(varchar(12), CHK.TaxState), CONVERT(varchar(12), CHK.TaxLocal),
                                                              CONVERT(varchar(12), CHK.Deductions)) + ' = ' + CONVERT(varchar(12), CHK.CheckAmount)
       + ISNULL((SELECT ' from ' + STRING_AGG(Branch + ' ' + CONVERT(varchar(12), Amount), ', ') WITHIN GROUP (ORDER BY Branch) FROM PRHistNet SHARE WHERE SHARE.PRHistoryKey = CHK.PRHistoryKey), '')
FROM PRHist CHK
UNION ALL
SELECT DISTINCT 2, AssignmentKey, 1, CONCAT_WS(' ', AssignmentKey, OrderKey, DivisionKey, CustomerKey, CMName, BillingProfileKey, BranchKey, Branch_ID_EM, JobBillCode, WCCode, StateUC, StateWith, Frequency, PR_Corporation, PR_Department)
FROM PRHistEarn
UNION ALL
SELECT 3, CONVERT(varchar(10), DOC.BatchKey + 100) + DOC.DocumentKey, 1,
       CONCAT_WS(' ', DOC.DocumentKey, CONVERT(varchar(5), NULLIF(DOC.DocumentDate, @Today), 101), 'due', CONVERT(varchar(5), DOC.DueDate, 101), DOC.BillingProfileKey, MIN(LINE.CustomerKey), MIN(LINE.OMProfitCenterKey), MAX(LINE.BPTemplateCode),
                 MIN(LINE.Invoice_Delivery_Method), MAX(LINE.PurchaseOrder), 'waits in ' + CONVERT(varchar(10), NULLIF(MAX(LINE.IsPrintNeeded), 0)), CONVERT(varchar(12), DOC.Amount), '=',
                 STRING_AGG(WORK.PayBillCode + ' ' + CONVERT(varchar(12), LINE.Amount), ', ') WITHIN GROUP (ORDER BY LINE.TimecardLineKey))
FROM AR_DOCUMENT DOC LEFT JOIN EINVLineCastDYN LINE ON LINE.DYNInvcNmbr = DOC.DocumentKey AND LINE.InvoiceDate = DOC.DocumentDate LEFT JOIN AIM_TimecardLine WORK ON WORK.LineKey = LINE.TimecardLineKey
GROUP BY DOC.DocumentKey, DOC.BatchKey, DOC.DocumentDate, DOC.DueDate, DOC.BillingProfileKey, DOC.Amount
UNION ALL
SELECT 4, '', BatchKey, CONCAT_WS(' ', 'Batch', BatchKey, BatchType, PayrollStatus + '/' + BillingStatus, CONVERT(varchar(5), InvoiceDate, 101), 'with', TransactionCount, 'slips') FROM AIM_Batch
UNION ALL
SELECT 5, BatchType, 1, CONCAT_WS(' ', COUNT(*), 'runs', BatchType, Status) FROM BATCH GROUP BY BatchType, Status
UNION ALL
SELECT 6, PurchaseOrder, 1, CONCAT_WS(' ', CustomerKey, PurchaseOrder, 'used', UsedAmount, UsedPercent, '% until', CONVERT(varchar(5), UsedDateLast, 101) + ', left', RemainingAmount) FROM CUSTOMER_PO_TRACKING
UNION ALL
SELECT 7, BillingProfileKey, 1, CONCAT_WS(' ', BillingProfileKey, 'owes', Balance, 'of', HTDSales, 'for', CONVERT(float, HTDHours), 'hours, which cost', HTDCost) FROM DYNCLONE_SUMMARY_BILLINGPROFILE
UNION ALL
SELECT 8, EmployeeKey, 1, CONCAT_WS(' ', EmployeeKey, 'earned', HTDEarnings, 'in', CONVERT(float, HTDHours), 'hours') FROM DYNCLONE_SUMMARY_EMPLOYEE
UNION ALL
SELECT 9, Customer_ID, 1, CONCAT_WS(' ', Customer_ID, Branch_ID, 'reports', CONVERT(float, SUM(Hours)), 'hours,', CONVERT(float, SUM(BillHours)), 'billed, sales', SUM(Sales), 'wages', SUM(Wages), 'profit', SUM(GrossProfit))
FROM SlipFigures GROUP BY Customer_ID, Branch_ID
SELECT Line FROM #Book ORDER BY Part, Number, Place, Line
