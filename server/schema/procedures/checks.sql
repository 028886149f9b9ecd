-- Checks that are written by hand, voided and issued again.

-- A check entered by hand gets its names, number and totals from here.
CREATE PROCEDURE PR_CLEANUP_MANUAL @PRHistoryKey int WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    UPDATE PRHist
    SET EMNameFirstLast = RTRIM(EM.First_Name) + ', ' + RTRIM(EM.Last_Name), EMNameLastFirst = RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), EMSSN = PRM.SocialSecurityNumber,
        BranchKey = (SELECT MIN(EARN.BranchKey) FROM PRHistEarn EARN WHERE EARN.PRHistoryKey = PRHist.PRHistoryKey)
    FROM PRHist INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PRHist.EmployeeKey INNER JOIN EmployeePRMaster PRM ON PRM.Employee_ID = PRHist.EmployeeKey
    WHERE PRHist.PRHistoryKey = @PRHistoryKey
    EXECUTE PR_TOTAL_CHECKS @PRHistoryKey
    SELECT CheckAmount FROM PRHist WHERE PRHistoryKey = @PRHistoryKey
END
GO

-- A memo for each invoice of the lines in #Back, which the caller has filled: it takes back what they were billed. An invoice of which
-- nothing is left doesn't go out any more.
CREATE PROCEDURE CREDIT_BILLED_LINES @Date datetime AS
BEGIN
    SET NOCOUNT ON
    SELECT DYNInvcNmbr, SUM(Amount) AS Amount, CASE WHEN SUM(Amount) > 0 THEN 'DRM' ELSE 'CRM' END AS Kind INTO #Sum FROM #Back GROUP BY DYNInvcNmbr -- what a credit memo gave is owed again
    SELECT MEMO.Kind + RIGHT('0000000' + CONVERT(varchar(7), LAST.Number + ROW_NUMBER() OVER (PARTITION BY MEMO.Kind ORDER BY MEMO.DYNInvcNmbr)), 7) AS DocumentKey,
           CASE MEMO.Kind WHEN 'CRM' THEN 2 ELSE 3 END AS DocType, MEMO.DYNInvcNmbr, MEMO.Amount
    INTO #Memo FROM #Sum MEMO INNER JOIN LastDocument LAST ON LAST.Kind = MEMO.Kind
    INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, BatchKey, DocumentDate, DueDate, Amount)
    SELECT MEMO.DocumentKey, DOC.BillingProfileKey, DOC.BatchKey, @Date, DOC.DueDate, MEMO.Amount
    FROM #Memo MEMO INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = MEMO.DYNInvcNmbr
    INSERT INTO EINVLineCastDYN (DYNInvcNmbr, IsPrintNeeded, BPTemplateCode, OMProfitCenterKey, InvoiceDate, CustomerKey, Amount, Invoice_Delivery_Method, DYNDocType, PurchaseOrder, TimecardLineKey)
    SELECT MEMO.DocumentKey, 0, LINE.BPTemplateCode, LINE.OMProfitCenterKey, @Date, LINE.CustomerKey, BACK.Amount, LINE.Invoice_Delivery_Method, MEMO.DocType, LINE.PurchaseOrder, LINE.TimecardLineKey
    FROM #Memo MEMO INNER JOIN #Back BACK ON BACK.DYNInvcNmbr = MEMO.DYNInvcNmbr
         INNER JOIN EINVLineCastDYN LINE ON LINE.DYNInvcNmbr = BACK.DYNInvcNmbr AND LINE.TimecardLineKey = BACK.TimecardLineKey
    UPDATE EINVLineCastDYN SET IsPrintNeeded = 0
    WHERE DYNInvcNmbr IN (SELECT DYNInvcNmbr FROM #Memo)
      AND DYNInvcNmbr NOT IN (SELECT LINE.DYNInvcNmbr FROM #Memo MEMO INNER JOIN EINVLineCastDYN LINE ON LINE.DYNInvcNmbr = MEMO.DYNInvcNmbr
                                                                 INNER JOIN WorkDone WORK ON WORK.LineKey = LINE.TimecardLineKey AND WORK.Sales <> 0)
END
GO

-- Voids a check. A reissue pays the same once more, less a fee; otherwise the customer may get back what the hours were billed.
CREATE PROCEDURE GL_CHECK_VOID @PRHistoryKey int, @EffectiveDate datetime, @Comment varchar(100), @IsReissue int, @VoidLineItems int, @Unused int = NULL, @ReissueFee money = 0, @FeeBranch varchar(6) = NULL WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @New int, @Posted varchar(200) = ',PR_DR_Account,PR_DR_Subaccount,PR_DR_Amount,PR_CR_Account,PR_CR_Subaccount,PR_CR_Amount,' -- by the ledger
    IF @EffectiveDate < CONVERT(date, GETDATE()) AND @EffectiveDate < (SELECT CheckDate FROM PRHist WHERE PRHistoryKey = @PRHistoryKey) THROW 50000, 'A check can''t be void before the day that it was written for.', 1
    BEGIN TRANSACTION
    UPDATE PRHist SET VoidDateTime = @EffectiveDate WHERE PRHistoryKey = @PRHistoryKey AND CheckbookKey IS NOT NULL AND VoidDateTime IS NULL
    IF @@ROWCOUNT = 0 -- or a colleague was faster
    BEGIN
        COMMIT TRANSACTION
        RAISERROR('This check was not issued, or it is void already.', 16, 1)
        RETURN
    END
    UPDATE GL_CHECKBOOK_REGISTER SET VoidDate = @EffectiveDate, VoidComment = @Comment WHERE PRHistoryKey = @PRHistoryKey
    IF @IsReissue = 1
    BEGIN
        EXECUTE CopyRows 'PRHist', 'PRHistoryKey', @PRHistoryKey, NULL, ',CheckNumber,VoidDateTime,'
        SET @New = @@IDENTITY
        UPDATE PRHist SET CheckDate = @EffectiveDate WHERE PRHistoryKey = @New
        EXECUTE PR_NUMBER_CHECKS @New
        INSERT INTO PRHistPaid (PRHistoryKey, CheckMethod, DDPrenoteAmount) VALUES (@New, 'P', 0)
        EXECUTE CopyRows 'PRHistEarn', 'PRHistoryKey', @PRHistoryKey, @New, @Posted
        EXECUTE CopyRows 'PRHistDed', 'PRHistoryKey', @PRHistoryKey, @New, @Posted
        EXECUTE CopyRows 'PRHistHealthcare', 'Payroll_ID', @PRHistoryKey, @New
        IF @ReissueFee > 0
            INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, DedEff, Amount, AmountRequired, Responsible, Source, Comment50, BranchKey)
            SELECT @New, (SELECT ISNULL(MAX(LineKey), 0) + 1 FROM PRHistDed WHERE PRHistoryKey = @New), ValueString, ValueString, CASE WHEN CHK.CheckAmount < @ReissueFee THEN CHK.CheckAmount ELSE @ReissueFee END, @ReissueFee, 'E', 'R', 'Reissue fee', @FeeBranch
            FROM QORSysConfig, PRHist CHK WHERE ConfigKey = 'Calvane\Lintor\ReissueCheckDeductionCode' AND CHK.PRHistoryKey = @New
        EXECUTE PR_TOTAL_CHECKS @New
        INSERT INTO GL_CHECKBOOK_REGISTER (PRHistoryKey, Payee) SELECT PRHistoryKey, EMNameLastFirst FROM PRHist WHERE PRHistoryKey = @New
    END
    ELSE
    BEGIN
        -- What it paid is void. What it took back for a week of a batch, all in all, is owed still: the next check takes it, and the
        -- customer's side stays.
        SELECT LINE.LineKey, LINE.TimecardKey, SLIP.BatchKey, SLIP.WeekEnding, EARN.Amount INTO #Paid
        FROM PRHistEarn EARN INNER JOIN AIM_TimecardLine LINE ON LINE.LineKey = EARN.TimecardLineKey INNER JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = LINE.TimecardKey
        WHERE EARN.PRHistoryKey = @PRHistoryKey
        INSERT INTO PRWaitingLine (LineKey)
        SELECT LineKey FROM #Paid PAID
        WHERE (SELECT SUM(Amount) FROM #Paid TAKEN WHERE TAKEN.BatchKey = PAID.BatchKey AND TAKEN.WeekEnding = PAID.WeekEnding) < 0
        DELETE FROM #Paid WHERE LineKey IN (SELECT LineKey FROM PRWaitingLine)
        -- So is an amount that it held back, such as an advance; a share of its wages isn't.
        UPDATE AIM_Deduction SET IsWaiting = 1
        WHERE RowKey IN (SELECT MAX(ASKED.RowKey)
                         FROM AIM_Deduction ASKED
                              INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = ASKED.BatchKey AND HEAD.PayrollStatus = '9'
                              INNER JOIN PRHist CHK ON CHK.EmployeeKey = ASKED.EmployeeKey
                              INNER JOIN PRHistDed TAKEN ON TAKEN.PRHistoryKey = CHK.PRHistoryKey AND TAKEN.Source = 'R' AND TAKEN.DeductionKey = ASKED.DeductionKey
                                                        AND TAKEN.AmountRequired = ASKED.Amount AND ISNULL(TAKEN.WeekEnding, 0) = ISNULL(ASKED.WeekEnding, 0)
                         WHERE CHK.PRHistoryKey = @PRHistoryKey AND ASKED.DeductionMethod NOT IN ('1', '2')
                         GROUP BY TAKEN.LineKey) -- another batch of the week may have had the same
    END
    IF @IsReissue = 0 AND @VoidLineItems = 1
    BEGIN
        -- All lines of the slips that it paid, fees too, but none a second time. What isn't billed yet never will be.
        UPDATE AIM_TimecardLine SET BillUnits = 0, BillAmount = 0
        WHERE TimecardKey IN (SELECT PAID.TimecardKey FROM #Paid PAID INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = PAID.BatchKey AND HEAD.BillingStatus <> '9')
        SELECT BILLED.DYNInvcNmbr, BILLED.TimecardLineKey, -BILLED.Amount AS Amount
        INTO #Back
        FROM EINVLineCastDYN BILLED INNER JOIN WorkDone WORK ON WORK.LineKey = BILLED.TimecardLineKey AND WORK.Sales * BILLED.Amount > 0
        WHERE WORK.TimecardKey IN (SELECT TimecardKey FROM #Paid)
        EXECUTE CREDIT_BILLED_LINES @EffectiveDate
    END
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE GL_CHECK_VOID_ADJUST @PRHistoryKey int, @NewVoidDate datetime AS
BEGIN
    SET NOCOUNT ON
    IF @NewVoidDate < CONVERT(date, GETDATE()) AND @NewVoidDate < (SELECT CheckDate FROM PRHist WHERE PRHistoryKey = @PRHistoryKey) THROW 50000, 'A check can''t be void before the day that it was written for.', 1
    UPDATE PRHist SET VoidDateTime = @NewVoidDate WHERE PRHistoryKey = @PRHistoryKey AND VoidDateTime IS NOT NULL
    UPDATE GL_CHECKBOOK_REGISTER SET VoidDate = @NewVoidDate WHERE PRHistoryKey = @PRHistoryKey AND VoidDate IS NOT NULL
END
GO

CREATE PROCEDURE PR_OPEN_MANUAL_CHECK_BATCH AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'BATCH', @Key OUTPUT
    INSERT INTO BATCH (BatchKey, Status, BatchType, Description50) VALUES (CONVERT(int, @Key), 'O', 'PRM', 'Manual checks')
    SELECT CONVERT(int, @Key) AS BatchKey
END
GO

-- A check whose print was prepared enters the register, under a number that no other check of its checkbook has.
CREATE PROCEDURE PR_UPDATE_CHECKS @BatchKey int, @PRTaxGroupKey varchar(15), @CheckbookKey varchar(15), @Process_ID int, @PRHistoryKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF EXISTS (SELECT * FROM PR_WORK_BUILD_CHECK_PRINT WHERE PRHistoryKey = @PRHistoryKey AND CONVERT(bigint, CheckNumber) <= 0)
    BEGIN
        RAISERROR('A check needs a number.', 16, 1)
        RETURN
    END
    BEGIN TRANSACTION
    IF EXISTS (SELECT * FROM PR_WORK_BUILD_CHECK_PRINT WORK INNER JOIN PRHist OTHER WITH (UPDLOCK, HOLDLOCK) ON OTHER.CheckbookKey = WORK.CheckbookKey AND OTHER.CheckNumber = WORK.CheckNumber
               WHERE WORK.PRHistoryKey = @PRHistoryKey AND OTHER.PRHistoryKey <> @PRHistoryKey)
    BEGIN
        COMMIT TRANSACTION
        RAISERROR('This checkbook has a check with this number already.', 16, 1)
        RETURN
    END
    UPDATE PRHist SET CheckbookKey = WORK.CheckbookKey, CheckNumber = WORK.CheckNumber, CheckDate = WORK.CheckDate
    FROM PRHist INNER JOIN PR_WORK_BUILD_CHECK_PRINT WORK ON WORK.PRHistoryKey = PRHist.PRHistoryKey WHERE PRHist.PRHistoryKey = @PRHistoryKey
    INSERT INTO GL_CHECKBOOK_REGISTER (PRHistoryKey, Payee)
    SELECT WORK.PRHistoryKey, CHK.EMNameLastFirst
    FROM PR_WORK_BUILD_CHECK_PRINT WORK INNER JOIN PRHist CHK ON CHK.PRHistoryKey = WORK.PRHistoryKey
    WHERE WORK.PRHistoryKey = @PRHistoryKey AND NOT EXISTS (SELECT * FROM GL_CHECKBOOK_REGISTER REG WHERE REG.PRHistoryKey = WORK.PRHistoryKey)
    DELETE FROM PR_WORK_BUILD_CHECK_PRINT WHERE PRHistoryKey = @PRHistoryKey
    COMMIT TRANSACTION
END
GO

-- Each line of a payroll batch gets its accounts, from which the ledger takes it over: wages are paid from the checkbook, what is
-- held back from them is owed to others, and so is what the employer adds.
CREATE PROCEDURE GL_BATCH_PREPARE_PR @PRTaxGroupKey varchar(15), @From datetime, @To datetime, @Unused int, @BatchKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Cash int, @Wages int, @Taxes int, @TaxesDue int, @DeductionsDue int
    SELECT @Cash = MAX(CASE Posting_ID WHEN 'PR_CASH' THEN Account END), @Wages = MAX(CASE Posting_ID WHEN 'PR_WAGES' THEN Account END),
           @Taxes = MAX(CASE Posting_ID WHEN 'PR_TAXES' THEN Account END), @TaxesDue = MAX(CASE Posting_ID WHEN 'PR_TAXES_DUE' THEN Account END),
           @DeductionsDue = MAX(CASE Posting_ID WHEN 'PR_DEDUCTIONS_DUE' THEN Account END)
    FROM GL_POSTING_DEFAULT
    IF @Cash + @Wages + @Taxes + @TaxesDue + @DeductionsDue IS NULL
    BEGIN
        RAISERROR('An account for payroll is missing.', 16, 1)
        RETURN
    END
    BEGIN TRANSACTION
    UPDATE PRHistEarn SET PR_DR_Account = @Wages, PR_DR_Amount = Amount, PR_CR_Account = @Cash, PR_CR_Amount = Amount
    FROM PRHistEarn INNER JOIN PRHist CHK ON CHK.PRHistoryKey = PRHistEarn.PRHistoryKey
    WHERE CHK.BatchKey = @BatchKey AND CHK.PRTaxGroupKey = @PRTaxGroupKey
    UPDATE PRHistDed SET PR_DR_Account = CASE Responsible WHEN 'M' THEN @Taxes ELSE @Cash END, PR_DR_Amount = Amount,
                         PR_CR_Account = CASE KIND.Classification WHEN 'O' THEN @DeductionsDue ELSE @TaxesDue END, PR_CR_Amount = Amount
    FROM PRHistDed INNER JOIN PRHist CHK ON CHK.PRHistoryKey = PRHistDed.PRHistoryKey INNER JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = PRHistDed.DeductionKey
    WHERE CHK.BatchKey = @BatchKey AND CHK.PRTaxGroupKey = @PRTaxGroupKey
    COMMIT TRANSACTION
END
GO

-- All totals are worked out when they are asked for.
CREATE PROCEDURE PR_UPDATE_TOTALS @Mode char(1), @Employee_ID varchar(8), @BatchKey int = NULL AS
RETURN
GO

-- All checks of an employee who was entered twice go to the other entry. Runs in the client's transaction.
CREATE PROCEDURE PR_MOVE_CHECK_HISTORY @From varchar(8), @To varchar(8) AS
BEGIN
    SET NOCOUNT ON
    UPDATE PRHist SET EmployeeKey = @To WHERE EmployeeKey = @From
    UPDATE PRVacSic SET EmployeeKey = @To WHERE EmployeeKey = @From
    EXECUTE PR_UPDATE_TOTALS 'S', @From
    EXECUTE PR_UPDATE_TOTALS 'S', @To
END
GO
