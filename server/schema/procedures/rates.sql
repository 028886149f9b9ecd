-- What an hour costs the agency, and whether its bill rate earns what the billing profile asks for, or else the branch.
-- One row each for regular time, overtime and double time. Green: as much as is asked; yellow: less; red: below the
-- branch's warning.
CREATE PROCEDURE PAYBILL_RATE_CALCULATOR @Unused int, @BillingProfileKey varchar(8), @Branch_ID varchar(6), @Billing_Code varchar(4),
    @WCPolicyKey varchar(20), @WCCode varchar(10), @VendorKey varchar(8), @RGPay money, @RGBill money, @OTPay money, @OTBill money,
    @DTPay money, @DTBill money AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Load decimal(19, 6), @Warning decimal(9, 4), @MarkupRG decimal(9, 4), @MarkupOT decimal(9, 4), @MarkupDT decimal(9, 4),
            @MarginRG decimal(9, 4), @MarginOT decimal(9, 4), @MarginDT decimal(9, 4)
    SET @Load = 1 + ISNULL((SELECT Gross_Profit_Estimator FROM CFG_BranchProfile WHERE Branch_ID = @Branch_ID), 0)
                  + ISNULL((SELECT CalculationPercent FROM WCRate WHERE WCPolicyKey = @WCPolicyKey AND WCCode = @WCCode), 0) / 100.0
    SELECT @MarkupRG = MarkupRG, @MarkupOT = MarkupOT, @MarkupDT = MarkupDT, @MarginRG = MarginRG, @MarginOT = MarginOT, @MarginDT = MarginDT,
           @Warning = MarginWARN
    FROM JobBillRate WHERE Branch_ID = @Branch_ID AND Billing_Code = @Billing_Code
    SELECT @MarkupRG = ISNULL(NULLIF(MarkupRG, 0), @MarkupRG), @MarkupOT = ISNULL(NULLIF(MarkupOT, 0), @MarkupOT),
           @MarkupDT = ISNULL(NULLIF(MarkupDT, 0), @MarkupDT), @MarginRG = ISNULL(NULLIF(MarginRG, 0), @MarginRG),
           @MarginOT = ISNULL(NULLIF(MarginOT, 0), @MarginOT), @MarginDT = ISNULL(NULLIF(MarginDT, 0), @MarginDT)
    FROM CustomerBillingProfile WHERE BillingProfileKey = @BillingProfileKey

    SELECT Band, Markup, Margin, Cost, Bill - Cost AS Profit,
           CASE WHEN Markup = 0 OR MarkupAsked IS NULL THEN '' WHEN Markup >= MarkupAsked THEN 'G' ELSE 'Y' END AS MarkupSign,
           CASE WHEN Markup = 0 OR MarginAsked IS NULL THEN '' WHEN Margin >= MarginAsked THEN 'G' WHEN Margin >= ISNULL(@Warning, 0) THEN 'Y'
                ELSE 'R' END AS MarginSign,
           CASE WHEN Markup = 0 OR MarginAsked IS NULL OR Margin >= MarginAsked THEN ''
                WHEN Margin >= ISNULL(@Warning, 0) THEN 'The margin is below the ' + CONVERT(varchar(12), CONVERT(float, ROUND(MarginAsked, 2))) + '% that is asked for.'
                ELSE 'The margin is below ' + CONVERT(varchar(12), CONVERT(float, ROUND(ISNULL(@Warning, 0), 2))) + '%, where the branch warns.' END AS Message
    FROM (SELECT Band, Pay, Bill, MarkupAsked, MarginAsked, ROUND(Pay * @Load, 4) AS Cost,
                 CASE WHEN Pay > 0 THEN ROUND(Bill / Pay, 4) ELSE 0 END AS Markup,
                 CASE WHEN Bill > 0 THEN ROUND((Bill - Pay * @Load) * 100 / Bill, 4) ELSE 0 END AS Margin
          FROM (SELECT 'RG' AS Band, @RGPay AS Pay, @RGBill AS Bill, @MarkupRG AS MarkupAsked, @MarginRG AS MarginAsked
                UNION ALL SELECT 'OT', @OTPay, @OTBill, @MarkupOT, @MarginOT
                UNION ALL SELECT 'DT', @DTPay, @DTBill, @MarkupDT, @MarginDT) ENTERED) RECKONED
    ORDER BY CASE Band WHEN 'RG' THEN 1 WHEN 'OT' THEN 2 ELSE 3 END
END
GO

-- Another branch gets the rates that a bill code has in this one.
CREATE PROCEDURE CopyJobBillRate @From varchar(6), @To varchar(6), @Billing_Code varchar(4) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    IF @From = @To RETURN
    BEGIN TRANSACTION
    DELETE FROM JobBillRate WHERE Branch_ID = @To AND Billing_Code = @Billing_Code AND EXISTS (SELECT * FROM JobBillRate WHERE Branch_ID = @From AND Billing_Code = @Billing_Code)
    INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, Bill_Rate_A, Bill_Rate_B, Bill_Rate_C, WCPolicyKey, WCCode, IsCareer,
                             MarkupRG, MarkupOT, MarkupDT, MarginRG, MarginOT, MarginDT, MarginWARN, IsVisible)
    SELECT Billing_Code, @To, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, Bill_Rate_A, Bill_Rate_B, Bill_Rate_C, WCPolicyKey, WCCode, IsCareer,
           MarkupRG, MarkupOT, MarkupDT, MarginRG, MarginOT, MarginDT, MarginWARN, IsVisible
    FROM JobBillRate WHERE Branch_ID = @From AND Billing_Code = @Billing_Code
    -- In another state the work is insured by that state's policy. Where there is none, somebody has to choose.
    UPDATE COPIED SET WCPolicyKey = OWN.WCPolicyKey, WCCode = OWN.WCCode
    FROM JobBillRate COPIED
         INNER JOIN CFG_BranchProfile HERE ON HERE.Branch_ID = @From
         INNER JOIN CFG_BranchProfile THERE ON THERE.Branch_ID = @To AND THERE.StateCode <> HERE.StateCode
         INNER JOIN WCRate RISK ON RISK.WCPolicyKey = COPIED.WCPolicyKey AND RISK.WCCode = COPIED.WCCode AND RISK.CalculationState = HERE.StateCode
         LEFT JOIN WCRate OWN ON OWN.CalculationState = THERE.StateCode AND OWN.WCCode = COPIED.WCCode AND OWN.IsVisible = 1
    WHERE COPIED.Branch_ID = @To AND COPIED.Billing_Code = @Billing_Code
    COMMIT TRANSACTION
END
GO
