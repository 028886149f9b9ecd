-- The back office that a single machine plays for itself: it pays and bills approved batches.

-- Makes checks what their lines add up to: one check, or all of a payroll run. How a check is paid stands in PRHistPaid before.
CREATE PROCEDURE PR_TOTAL_CHECKS @PRHistoryKey int, @BatchKey int = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT PRHistoryKey INTO #Check FROM PRHist WHERE PRHistoryKey = @PRHistoryKey OR BatchKey = @BatchKey
    UPDATE PRHist
    SET Gross = (SELECT ISNULL(SUM(EARN.Amount), 0) FROM PRHistEarn EARN WHERE EARN.PRHistoryKey = PRHist.PRHistoryKey),
        TaxFederal = ISNULL(TAKEN.Federal, 0), TaxState = ISNULL(TAKEN.State, 0), TaxLocal = ISNULL(TAKEN.Local, 0), TaxWC = ISNULL(TAKEN.WC, 0),
        Deductions = ISNULL(TAKEN.Other, 0), DeductionsV = ISNULL(TAKEN.Other, 0), DeductionsI = 0, ADE = 0
    FROM PRHist
         INNER JOIN #Check TOTALLED ON TOTALLED.PRHistoryKey = PRHist.PRHistoryKey
         LEFT JOIN (SELECT DED.PRHistoryKey,
                           SUM(CASE LEFT(KIND.Classification, 1) WHEN 'F' THEN DED.Amount ELSE 0 END) AS Federal,
                           SUM(CASE LEFT(KIND.Classification, 1) WHEN 'S' THEN DED.Amount ELSE 0 END) AS State,
                           SUM(CASE LEFT(KIND.Classification, 1) WHEN 'L' THEN DED.Amount ELSE 0 END) AS Local,
                           SUM(CASE LEFT(KIND.Classification, 1) WHEN 'W' THEN DED.Amount ELSE 0 END) AS WC,
                           SUM(CASE LEFT(KIND.Classification, 1) WHEN 'O' THEN DED.Amount ELSE 0 END) AS Other
                    FROM PRHistDed DED INNER JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = DED.DeductionKey
                    WHERE DED.PRHistoryKey IN (SELECT PRHistoryKey FROM #Check) AND DED.Responsible = 'E'
                    GROUP BY DED.PRHistoryKey) TAKEN ON TAKEN.PRHistoryKey = PRHist.PRHistoryKey
    UPDATE PRHist SET CheckAmount = Gross - TaxFederal - TaxState - TaxLocal - TaxWC - Deductions WHERE PRHistoryKey IN (SELECT PRHistoryKey FROM #Check)
    UPDATE PRHistPaid SET PayAmount = CHK.CheckAmount
    FROM PRHistPaid INNER JOIN PRHist CHK ON CHK.PRHistoryKey = PRHistPaid.PRHistoryKey WHERE CHK.PRHistoryKey IN (SELECT PRHistoryKey FROM #Check)
    UPDATE PRHist
    SET DirectDepositAmount = CASE PAID.CheckMethod WHEN 'D' THEN CheckAmount ELSE 0 END, CashAmount = CASE PAID.CheckMethod WHEN 'D' THEN 0 ELSE CheckAmount END, PayCardAmount = 0
    FROM PRHist INNER JOIN PRHistPaid PAID ON PAID.PRHistoryKey = PRHist.PRHistoryKey WHERE PRHist.PRHistoryKey IN (SELECT PRHistoryKey FROM #Check)

    -- Each branch has its share of the net amount; the first one has the odd cents.
    DELETE FROM PRHistNet WHERE PRHistoryKey IN (SELECT PRHistoryKey FROM #Check)
    INSERT INTO PRHistNet (PRHistoryKey, Branch, Amount)
    SELECT CHK.PRHistoryKey, EARN.BranchKey, CASE WHEN CHK.Gross <> 0 THEN ROUND(SUM(EARN.Amount) * CHK.CheckAmount / CHK.Gross, 2) ELSE 0 END
    FROM PRHist CHK INNER JOIN #Check TOTALLED ON TOTALLED.PRHistoryKey = CHK.PRHistoryKey INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey
    GROUP BY CHK.PRHistoryKey, EARN.BranchKey, CHK.CheckAmount, CHK.Gross
    UPDATE PRHistNet
    SET Amount = PRHistNet.Amount + CHK.CheckAmount - (SELECT SUM(SHARE.Amount) FROM PRHistNet SHARE WHERE SHARE.PRHistoryKey = PRHistNet.PRHistoryKey)
    FROM PRHistNet INNER JOIN PRHist CHK ON CHK.PRHistoryKey = PRHistNet.PRHistoryKey
    WHERE PRHistNet.PRHistoryKey IN (SELECT PRHistoryKey FROM #Check) AND PRHistNet.Branch = (SELECT MIN(LOWEST.Branch) FROM PRHistNet LOWEST WHERE LOWEST.PRHistoryKey = PRHistNet.PRHistoryKey)
END
GO

-- Numbers one check, or all of a payroll run, after the last one of their checkbook that the program has numbered. Checks written by hand may come from
-- another pile: none gets a number of theirs.
CREATE PROCEDURE PR_NUMBER_CHECKS @PRHistoryKey int, @BatchKey int = NULL AS
BEGIN
    SET NOCOUNT ON
    SELECT CHK.PRHistoryKey, CHK.CheckbookKey, ISNULL(LAST.Number, 10000) AS Last, CONVERT(bigint, 0) AS Number,
           ISNULL(LAST.Number, 10000) + ROW_NUMBER() OVER (PARTITION BY CHK.CheckbookKey ORDER BY CHK.PRHistoryKey) AS First
    INTO #Next
    FROM PRHist CHK
         LEFT JOIN (SELECT GIVEN.CheckbookKey, MAX(CONVERT(bigint, GIVEN.CheckNumber)) AS Number
                    FROM PRHist GIVEN WITH (UPDLOCK, HOLDLOCK) INNER JOIN BATCH RUN ON RUN.BatchKey = GIVEN.BatchKey AND RUN.BatchType = 'PRR'
                    GROUP BY GIVEN.CheckbookKey) LAST ON LAST.CheckbookKey = CHK.CheckbookKey
    WHERE (CHK.PRHistoryKey = @PRHistoryKey OR CHK.BatchKey = @BatchKey) AND CHK.CheckbookKey IS NOT NULL
    WHILE @@ROWCOUNT > 0
        UPDATE #Next SET Number = First + TAKEN.Checks
        FROM #Next CROSS APPLY (SELECT COUNT(*) AS Checks FROM PRHist GIVEN
                                WHERE GIVEN.CheckbookKey = #Next.CheckbookKey AND CONVERT(bigint, GIVEN.CheckNumber) > #Next.Last AND CONVERT(bigint, GIVEN.CheckNumber) <= #Next.Number) TAKEN
        WHERE Number <> First + TAKEN.Checks
    UPDATE PRHist SET CheckNumber = RIGHT('000000000000000' + CONVERT(varchar(15), #Next.Number), 15) FROM PRHist INNER JOIN #Next ON #Next.PRHistoryKey = PRHist.PRHistoryKey
END
GO

-- Pays an approved batch: a check for each employee and payroll company. What corrections take back is held back from his other
-- hours, in this batch or in the next one that has any.
CREATE PROCEDURE BACKOFFICE_PAY @BatchKey int WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Run int, @Key char(8), @Payday datetime
    EXECUTE TakeNextKey 'BATCH', @Key OUTPUT
    SET @Run = CONVERT(int, @Key)
    SET @Payday = CONVERT(varchar(10), GETDATE(), 101) -- also for old weeks: the tax year that is over is reported
    INSERT INTO BATCH (BatchKey, Status, BatchType, Description50) VALUES (@Run, 'C', 'PRR', 'Time slips ' + CONVERT(varchar(10), @BatchKey))

    SELECT LINE.LineKey INTO #Due FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey WHERE SLIP.BatchKey = @BatchKey AND LINE.PayAmount <> 0
    INSERT INTO #Due (LineKey)
    SELECT WAITING.LineKey
    FROM PRWaitingLine WAITING INNER JOIN AIM_TimecardLine LINE ON LINE.LineKey = WAITING.LineKey INNER JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = LINE.TimecardKey
    WHERE SLIP.EmployeeKey IN (SELECT EmployeeKey FROM AIM_Timecard WHERE BatchKey = @BatchKey)
    DELETE FROM PRWaitingLine WHERE LineKey IN (SELECT LineKey FROM #Due)

    SELECT LINE.LineKey, SLIP.EmployeeKey, BRANCH.PRTaxGroupKey, BRANCH.Branch_ID, BRANCH.Department, TAXES.Corporation,
           LINE.PayBillCode, CODE.EarningsType, LINE.PayUnits, LINE.PayRate, LINE.PayAmount, CM.Customer_Name, SLIP.WeekEnding, OM.Billing_Code,
           RTRIM(OM.WCState) + ' - ' + OM.WCCode AS WCCode, OM.WCCode AS WCClass, RATE.CalculationPercent AS WCPercent, OM.UCState, ISNULL(OA.EmployeeTaxState, OM.UCState) AS StateWith,
           OA.Assignment_ID, CM.Customer_ID, OA.Division_ID, BILL.BillingProfileKey, OM.Order_ID
    INTO #Pay
    FROM #Due DUE
         INNER JOIN AIM_TimecardLine LINE ON LINE.LineKey = DUE.LineKey
         INNER JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = LINE.TimecardKey
         INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
         INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
         INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
         LEFT JOIN CustomerBillingProfile BILL ON BILL.BillingProfileKey = ISNULL(SLIP.BillingProfileKey, OM.BillingProfileKey)
         INNER JOIN CustomerMaster CM ON CM.Customer_ID = ISNULL(BILL.CustomerKey, OM.Customer_ID)
         INNER JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = ISNULL(SLIP.Branch_ID, OM.Branch_ID)
         INNER JOIN PR_TAX_GROUP TAXES ON TAXES.PRTaxGroupKey = BRANCH.PRTaxGroupKey
         LEFT JOIN WCRate RATE ON RATE.WCPolicyKey = OM.WCState AND RATE.WCCode = OM.WCCode

    INSERT INTO PRHist (EmployeeKey, BatchKey, PRTaxGroupKey, BranchKey, CheckbookKey, CheckDate, HandlingCode, EMNameFirstLast, EMNameLastFirst, EMSSN)
    SELECT PAY.EmployeeKey, @Run, PAY.PRTaxGroupKey, MIN(PAY.Branch_ID),
           (SELECT MIN(CheckbookKey) FROM PayrollAccount BOOK WHERE BOOK.PRTaxGroupKey = PAY.PRTaxGroupKey), @Payday, PRM.CheckHandlingCode, RTRIM(EM.First_Name) + ', ' + RTRIM(EM.Last_Name), RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), PRM.SocialSecurityNumber
    FROM #Pay PAY INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PAY.EmployeeKey INNER JOIN EmployeePRMaster PRM ON PRM.Employee_ID = PAY.EmployeeKey
    GROUP BY PAY.EmployeeKey, PAY.PRTaxGroupKey, PRM.CheckHandlingCode, EM.First_Name, EM.Last_Name, PRM.SocialSecurityNumber
    UPDATE PRHist SET OriginalPRHistoryKey = PRHistoryKey WHERE BatchKey = @Run
    INSERT INTO PRHistPaid (PRHistoryKey, CheckMethod, DDPrenoteAmount)
    SELECT PRHistoryKey, CASE HandlingCode WHEN 'DD' THEN 'D' ELSE 'P' END, 0 FROM PRHist WHERE BatchKey = @Run

    INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsKey, EarningsType, Amount, Units, Rate, CMName, WeekEnding, Frequency,
                            BranchKey, Branch_ID_EM, JobBillCode, WCCode, StateUC, StateWith, AssignmentKey,
                            CustomerKey, DivisionKey, BillingProfileKey, OrderKey, TimecardLineKey, PR_Corporation, PR_Department)
    SELECT CHK.PRHistoryKey, ROW_NUMBER() OVER (PARTITION BY CHK.PRHistoryKey ORDER BY PAY.LineKey), PAY.PayBillCode, PAY.EarningsType, PAY.PayAmount, PAY.PayUnits, PAY.PayRate,
           LEFT(PAY.Customer_Name, 50), PAY.WeekEnding, 'W', PAY.Branch_ID, PAY.Branch_ID, PAY.Billing_Code, PAY.WCCode, PAY.UCState, PAY.StateWith, PAY.Assignment_ID, PAY.Customer_ID,
           PAY.Division_ID, PAY.BillingProfileKey, PAY.Order_ID, PAY.LineKey, PAY.Corporation, PAY.Department
    FROM #Pay PAY INNER JOIN PRHist CHK ON CHK.BatchKey = @Run AND CHK.EmployeeKey = PAY.EmployeeKey AND CHK.PRTaxGroupKey = PAY.PRTaxGroupKey

    -- Taxes are a share of all earnings but expenses. FIT leaves 250 a week and 80 for each exemption free.
    CREATE TABLE #Tax (PRHistoryKey int, DeductionKey varchar(15) COLLATE DATABASE_DEFAULT, Responsible char(1), MagMedia01 varchar(15) COLLATE DATABASE_DEFAULT, Taxed money, Amount money,
                       IsAsked bit DEFAULT 0)
    INSERT INTO #Tax (PRHistoryKey, DeductionKey, Responsible, MagMedia01, Taxed, Amount)
    SELECT CHK.PRHistoryKey, TAX.DeductionKey, TAX.Responsible, '', SUM(EARN.Amount),
           ROUND(CASE WHEN TAX.DeductionKey <> 'FIT' THEN SUM(EARN.Amount)
                      WHEN SUM(EARN.Amount) > 250 + 80 * ISNULL(PRM.FedExemptions, 0) THEN SUM(EARN.Amount) - 250 - 80 * ISNULL(PRM.FedExemptions, 0)
                      ELSE 0 END * TAX.Percentage / 100, 2)
    FROM PRHist CHK
         INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey AND EARN.EarningsType <> 'EX'
         INNER JOIN EmployeePRMaster PRM ON PRM.Employee_ID = CHK.EmployeeKey
         CROSS JOIN (SELECT 'FIT' AS DeductionKey, 'E' AS Responsible, 10.0 AS Percentage UNION ALL SELECT 'OASDI', 'E', 6.2 UNION ALL SELECT 'OASDI', 'M', 6.2
                     UNION ALL SELECT 'MEDICARE', 'E', 1.45 UNION ALL SELECT 'MEDICARE', 'M', 1.45) TAX
    WHERE CHK.BatchKey = @Run
    GROUP BY CHK.PRHistoryKey, TAX.DeductionKey, TAX.Responsible, TAX.Percentage, PRM.FedExemptions
    UNION ALL
    SELECT CHK.PRHistoryKey, TAX.DeductionKey, TAX.Responsible, EARN.StateWith, SUM(EARN.Amount), ROUND(SUM(EARN.Amount) * TAX.Percentage / 100, 2)
    FROM PRHist CHK
         INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey AND EARN.EarningsType <> 'EX'
         INNER JOIN (SELECT Code AS DeductionKey, 'E' AS Responsible, Code AS Place, Withholding AS Percentage FROM CodePRState WHERE Withholding > 0
                     UNION ALL SELECT 'SUI', 'M', Code, 3.0 FROM CodePRState UNION ALL SELECT 'FUTA', 'M', Code, 0.6 FROM CodePRState) TAX ON TAX.Place = EARN.StateWith
    WHERE CHK.BatchKey = @Run
    GROUP BY CHK.PRHistoryKey, TAX.DeductionKey, TAX.Responsible, TAX.Percentage, EARN.StateWith
    UNION ALL
    SELECT CHK.PRHistoryKey, OWN.LocalCode, 'E', OWN.LocalCode, SUM(EARN.Amount),
           CASE OWN.IsAutomatic WHEN 1 THEN ROUND(SUM(EARN.Amount) / 100, 2) ELSE 0 END
    FROM PRHist CHK
         INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey AND EARN.EarningsType <> 'EX'
         INNER JOIN EmployeePRLocal OWN ON OWN.Employee_ID = CHK.EmployeeKey AND OWN.Inactive = 0 AND OWN.LocalCode <> 'NONE'
    WHERE CHK.BatchKey = @Run
    GROUP BY CHK.PRHistoryKey, OWN.LocalCode, OWN.IsAutomatic
    UNION ALL
    SELECT CHK.PRHistoryKey, 'WC', 'M', PAY.WCClass, SUM(PAY.PayAmount), ROUND(SUM(PAY.PayAmount) * PAY.WCPercent / 100, 2)
    FROM #Pay PAY INNER JOIN PRHist CHK ON CHK.BatchKey = @Run AND CHK.EmployeeKey = PAY.EmployeeKey AND CHK.PRTaxGroupKey = PAY.PRTaxGroupKey
    WHERE PAY.EarningsType <> 'EX' AND PAY.WCPercent > 0
    GROUP BY CHK.PRHistoryKey, PAY.WCClass, PAY.WCPercent

    INSERT INTO #Tax (PRHistoryKey, DeductionKey, Responsible, MagMedia01, Taxed, Amount, IsAsked)
    SELECT TAX.PRHistoryKey, TAX.DeductionKey, 'E', TAX.MagMedia01, 0, CASE TAX.DeductionKey WHEN 'FIT' THEN PRM.FedAdditionalWith ELSE ISNULL(STATE.AdditionalAmount, PLACE.AdditionalAmount) END, 1
    FROM #Tax TAX
         INNER JOIN PRHist CHK ON CHK.PRHistoryKey = TAX.PRHistoryKey
         INNER JOIN EmployeePRMaster PRM ON PRM.Employee_ID = CHK.EmployeeKey
         LEFT JOIN EmployeePRState STATE ON STATE.Employee_ID = CHK.EmployeeKey AND STATE.StateCode = TAX.DeductionKey AND STATE.Inactive = 0
         LEFT JOIN EmployeePRLocal PLACE ON PLACE.Employee_ID = CHK.EmployeeKey AND PLACE.LocalCode = TAX.DeductionKey
    WHERE TAX.Responsible = 'E'

    -- Nobody has more withheld than he earns: what he asked for beyond his taxes gives way first.
    INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, DedEff, Amount, AmountRequired, Responsible,
                           Earnings, EarningsTaxed, EarningsUsed, Source, WeekEnding, MagMedia01, BranchKey)
    SELECT TAX.PRHistoryKey, ROW_NUMBER() OVER (PARTITION BY TAX.PRHistoryKey ORDER BY TAX.Responsible, TAX.DeductionKey, TAX.MagMedia01),
           TAX.DeductionKey, TAX.DeductionKey, TAX.Amount, TAX.Asked, TAX.Responsible, TAX.Taxed, TAX.Taxed, TAX.Taxed,
           'R', (SELECT LastWeekEnding FROM AIM_Batch WHERE BatchKey = @BatchKey), TAX.MagMedia01, CHK.BranchKey
    FROM (SELECT PRHistoryKey, DeductionKey, Responsible, MagMedia01, SUM(Taxed) AS Taxed, SUM(Amount) AS Asked,
                 SUM(CASE WHEN Responsible = 'M' OR Amount <= 0 OR Amount <= Remaining THEN Amount WHEN Remaining > 0 THEN Remaining ELSE 0 END) AS Amount
          FROM (SELECT EACH.*, (SELECT SUM(EARN.Amount) FROM PRHistEarn EARN WHERE EARN.PRHistoryKey = EACH.PRHistoryKey) + EACH.Amount
                               - SUM(EACH.Amount) OVER (PARTITION BY EACH.PRHistoryKey, EACH.Responsible ORDER BY CASE WHEN EACH.Amount < 0 THEN 0 ELSE 1 END, EACH.IsAsked, EACH.DeductionKey, EACH.MagMedia01
                                                        ROWS UNBOUNDED PRECEDING) AS Remaining
                FROM #Tax EACH WHERE EACH.Amount > 0 OR (EACH.Amount < 0 AND EACH.IsAsked = 0)) ORDERED
          GROUP BY PRHistoryKey, DeductionKey, Responsible, MagMedia01) TAX
         INNER JOIN PRHist CHK ON CHK.PRHistoryKey = TAX.PRHistoryKey
    EXECUTE PR_TOTAL_CHECKS NULL, @Run
    INSERT INTO PRWaitingLine (LineKey)
    SELECT EARN.TimecardLineKey FROM PRHist CHK INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey WHERE CHK.BatchKey = @Run AND CHK.Gross < 0
    DELETE FROM PRHist WHERE BatchKey = @Run AND Gross < 0

    -- Pending deductions, in the order in which they were entered, as far as the money goes.
    DECLARE @Row int, @Check int, @Asked money, @Left money
    SELECT @Row = MIN(RowKey) FROM AIM_Deduction WHERE BatchKey = @BatchKey OR IsWaiting = 1
    WHILE @Row IS NOT NULL
    BEGIN
        SET @Check = NULL
        SELECT TOP 1 @Check = CHK.PRHistoryKey FROM PRHist CHK, AIM_Deduction ASKED
        WHERE ASKED.RowKey = @Row AND CHK.BatchKey = @Run AND CHK.EmployeeKey = ASKED.EmployeeKey
        ORDER BY CHK.CheckAmount DESC, CHK.PRHistoryKey -- two companies may pay him
        UPDATE AIM_Deduction SET IsWaiting = CASE WHEN @Check IS NULL THEN 1 ELSE 0 END WHERE RowKey = @Row
        IF @Check IS NOT NULL
        BEGIN
            SELECT @Left = CHK.CheckAmount, @Asked = ROUND(CASE RTRIM(ASKED.DeductionMethod) WHEN '1' THEN CHK.Gross * ASKED.Amount / 100
                                                               WHEN '2' THEN CHK.CheckAmount * ASKED.Amount / 100 ELSE ASKED.Amount END, 2)
            FROM AIM_Deduction ASKED, PRHist CHK WHERE ASKED.RowKey = @Row AND CHK.PRHistoryKey = @Check
            INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, DedEff, Amount, AmountRequired, Responsible, Source, WeekEnding, Comment50, BranchKey)
            SELECT @Check, (SELECT ISNULL(MAX(LineKey), 0) + 1 FROM PRHistDed WHERE PRHistoryKey = @Check), ASKED.DeductionKey, ASKED.DeductionKey,
                   CASE WHEN @Asked > @Left THEN @Left ELSE @Asked END, @Asked, 'E', 'R', ASKED.WeekEnding, ASKED.Comment50, CHK.BranchKey
            FROM AIM_Deduction ASKED, PRHist CHK WHERE ASKED.RowKey = @Row AND CHK.PRHistoryKey = @Check
            EXECUTE PR_TOTAL_CHECKS @Check
        END
        SELECT @Row = MIN(RowKey) FROM AIM_Deduction WHERE RowKey > @Row AND (BatchKey = @BatchKey OR IsWaiting = 1)
    END

    UPDATE PRHist SET CheckbookKey = NULL WHERE BatchKey = @Run AND CheckAmount <= 0
    EXECUTE PR_NUMBER_CHECKS NULL, @Run
    INSERT INTO GL_CHECKBOOK_REGISTER (PRHistoryKey, Payee)
    SELECT PRHistoryKey, EMNameLastFirst FROM PRHist WHERE BatchKey = @Run AND CheckbookKey IS NOT NULL
    UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = @BatchKey
END
GO

-- Bills an approved batch: an invoice for each billing profile, or several where the profile asks for a break. Where corrections
-- take back more than was worked, the customer gets a credit memo.
CREATE PROCEDURE BACKOFFICE_INVOICE @BatchKey int WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Run int, @Key char(8)
    EXECUTE TakeNextKey 'BATCH', @Key OUTPUT
    SET @Run = CONVERT(int, @Key)
    INSERT INTO BATCH (BatchKey, Status, BatchType, Description50) VALUES (@Run, 'C', 'ARI', 'Time slips ' + CONVERT(varchar(10), @BatchKey))

    SELECT LINE.LineKey, LINE.BillAmount, OM.Order_ID, ISNULL(SLIP.Branch_ID, OM.Branch_ID) AS Branch_ID, BILL.CustomerKey AS Customer_ID, OM.OrderType, BILL.BillingProfileKey, BILL.InvoiceFormat, BILL.Invoice_Delivery_Method, TERMS.DueDays,
           NAMED.PurchaseOrder,
           BILL.BillingProfileKey + '|' + CASE WHEN OM.OrderType = 'C' THEN OM.Order_ID ELSE '' END
               + '|' + CASE WHEN BILL.PurchaseOrderBreak = 1 THEN ISNULL(NAMED.PurchaseOrder, '') ELSE '' END
               + '|' + CASE WHEN BILL.InvoiceIsSeparateWE = 1 THEN CONVERT(varchar(10), SLIP.WeekEnding, 101) ELSE '' END + '|' + CASE WHEN BILL.InvoiceIsOneTemp = 1 THEN SLIP.EmployeeKey ELSE '' END
               + '|' + CASE WHEN BILL.InvoiceField01Break = 1 THEN ISNULL(TERM.InvoiceField01Data, '') ELSE '' END
               + '|' + CASE WHEN BILL.InvoiceField02Break = 1 THEN ISNULL(TERM.InvoiceField02Data, '') ELSE '' END
               + '|' + CASE WHEN BILL.InvoiceField03Break = 1 THEN ISNULL(TERM.InvoiceField03Data, '') ELSE '' END AS Invoice
    INTO #Bill
    FROM AIM_Timecard SLIP
         INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey AND LINE.BillAmount <> 0
         INNER JOIN SlipTerms TERM ON TERM.TimecardKey = SLIP.TimecardKey
         LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
         INNER JOIN OrderMaster OM ON OM.Order_ID = ISNULL(SLIP.OrderKey, OA.Order_ID)
         INNER JOIN CustomerBillingProfile BILL ON BILL.BillingProfileKey = ISNULL(SLIP.BillingProfileKey, OM.BillingProfileKey)
         LEFT JOIN CodeRMPaymentTerms TERMS ON TERMS.Code = BILL.CreditTerms
         CROSS APPLY (SELECT ISNULL(NULLIF(TERM.PurchaseOrder, ''), BILL.PurchaseOrder) AS PurchaseOrder) NAMED -- invoices keep it, whatever the profile says later
    WHERE SLIP.BatchKey = @BatchKey

    SELECT Invoice, CASE WHEN SUM(BillAmount) < 0 THEN 'CRM' ELSE 'IVC' END AS Kind INTO #Kind FROM #Bill GROUP BY Invoice
    SELECT KIND.Invoice, KIND.Kind + RIGHT('0000000' + CONVERT(varchar(7), LAST.Number + ROW_NUMBER() OVER (PARTITION BY KIND.Kind ORDER BY KIND.Invoice)), 7) AS DocumentKey,
           CASE KIND.Kind WHEN 'CRM' THEN 2 ELSE 1 END AS DocType
    INTO #Invoice FROM #Kind KIND INNER JOIN LastDocument LAST ON LAST.Kind = KIND.Kind
    INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, BatchKey, DocumentDate, DueDate, Amount)
    SELECT INVOICE.DocumentKey, BILL.BillingProfileKey, @Run, HEAD.InvoiceDate, DATEADD(day, ISNULL(BILL.DueDays, 0), HEAD.InvoiceDate), SUM(BILL.BillAmount)
    FROM #Bill BILL INNER JOIN #Invoice INVOICE ON INVOICE.Invoice = BILL.Invoice INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = @BatchKey
    GROUP BY INVOICE.DocumentKey, BILL.BillingProfileKey, HEAD.InvoiceDate, BILL.DueDays
    INSERT INTO EINVLineCastDYN (DYNInvcNmbr, IsPrintNeeded, BPTemplateCode, OMProfitCenterKey, InvoiceDate, CustomerKey, Amount, Invoice_Delivery_Method, DYNDocType, PurchaseOrder, TimecardLineKey)
    SELECT INVOICE.DocumentKey, CASE INVOICE.DocType WHEN 1 THEN 1 ELSE 0 END, BILL.InvoiceFormat, BILL.Branch_ID, HEAD.InvoiceDate, BILL.Customer_ID, BILL.BillAmount, BILL.Invoice_Delivery_Method,
           INVOICE.DocType, BILL.PurchaseOrder, BILL.LineKey
    FROM #Bill BILL INNER JOIN #Invoice INVOICE ON INVOICE.Invoice = BILL.Invoice INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = @BatchKey
    UPDATE OrderCareer
    SET InvoicePrintDate = GETDATE(), InvoiceDYNInvcNmbr = INVOICE.DocumentKey
    FROM OrderCareer INNER JOIN #Bill BILL ON BILL.Order_ID = OrderCareer.Order_ID AND BILL.OrderType = 'C' INNER JOIN #Invoice INVOICE ON INVOICE.Invoice = BILL.Invoice

    -- A placement that was approved anew has an invoice already. The new one replaces it.
    DECLARE @Date datetime
    SELECT @Date = InvoiceDate FROM AIM_Batch WHERE BatchKey = @BatchKey
    SELECT DISTINCT BILLED.DYNInvcNmbr, BILLED.TimecardLineKey, -BILLED.Amount AS Amount
    INTO #Back
    FROM AIM_Timecard ANEW
         INNER JOIN AIM_Timecard SLIP ON SLIP.OrderKey = ANEW.OrderKey AND SLIP.EmployeeKey = ANEW.EmployeeKey AND SLIP.BatchKey <> ANEW.BatchKey
         INNER JOIN WorkDone WORK ON WORK.TimecardKey = SLIP.TimecardKey
         INNER JOIN EINVLineCastDYN BILLED ON BILLED.TimecardLineKey = WORK.LineKey AND WORK.Sales * BILLED.Amount > 0
    WHERE ANEW.BatchKey = @BatchKey
    EXECUTE CREDIT_BILLED_LINES @Date
    UPDATE AIM_Batch SET BillingStatus = '9' WHERE BatchKey = @BatchKey
END
GO

-- Takes over what accounting has changed: with one database, nothing.
CREATE PROCEDURE QORAIM_DEBUG1 AS RETURN 0
GO

-- "Total and Transfer": every approved side of every batch, each in a transaction of its own. Whoever transfers at the same time
-- waits for the batch, and finds it done. Answers which batches it left out: they have errors now.
CREATE PROCEDURE QORAIM_DEBUG2 AS
BEGIN
    SET NOCOUNT ON
    DECLARE @BatchKey int, @Wrong varchar(8000) = ''
    SELECT @BatchKey = MIN(BatchKey) FROM AIM_Batch WHERE PayrollStatus = '1' OR BillingStatus = '1'
    WHILE @BatchKey IS NOT NULL
    BEGIN
        BEGIN TRY
            BEGIN TRANSACTION
            EXECUTE QORAIM_BatchProof @BatchKey, 1
            SELECT @Wrong = @Wrong + ', ' + CONVERT(varchar(10), BatchKey) FROM AIM_Batch WHERE BatchKey = @BatchKey AND '8' IN (PayrollStatus, BillingStatus)
            IF EXISTS (SELECT * FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK) WHERE BatchKey = @BatchKey AND PayrollStatus = '1')
                AND NOT EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Accounting\PayrollType' AND UPPER(ValueString) = 'ADP') EXECUTE BACKOFFICE_PAY @BatchKey
            IF EXISTS (SELECT * FROM AIM_Batch WITH (UPDLOCK, HOLDLOCK) WHERE BatchKey = @BatchKey AND BillingStatus = '1') EXECUTE BACKOFFICE_INVOICE @BatchKey
            COMMIT TRANSACTION
        END TRY
        BEGIN CATCH
            ROLLBACK TRANSACTION;
            THROW
        END CATCH
        SELECT @BatchKey = MIN(BatchKey) FROM AIM_Batch WHERE BatchKey > @BatchKey AND (PayrollStatus = '1' OR BillingStatus = '1')
    END
    EXECUTE HEALTHCARE_EVALUATE
    UPDATE QORSysConfig SET ValueString = dbo.fmt_datetime(GETDATE()) WHERE ConfigKey = 'Calvane\Backoffice\Updated'
    SELECT SUBSTRING(@Wrong, 3, 8000) AS Batches
END
GO
