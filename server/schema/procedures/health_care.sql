-- Who must be offered health coverage, and the fee that customers pay for it.

-- Writes anew where somebody, or everybody who was ever paid, stands under the health-care act. T is the year that is being measured, C the one before, which
-- decides today. Years begin on the first of the month after hiring and take effect one month after their end.
-- With "@Employee_ID IS NULL OR ..." the embedded server would read everybody's checks for one.
CREATE PROCEDURE HEALTHCARE_EVALUATE @Employee_ID char(8) = NULL WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SELECT CHK.EmployeeKey, CHK.PRTaxGroupKey AS TaxGroup, 0 AS IsCombined, EARN.WeekEnding, SUM(EARN.Units) AS Hours
    INTO #Week FROM PRHist CHK INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey
    WHERE CHK.VoidDateTime IS NULL AND EARN.EarningsType IN ('RG', 'OT', 'DT') AND CHK.EmployeeKey BETWEEN ISNULL(@Employee_ID, '') AND ISNULL(@Employee_ID, 'ZZZZZZZZ')
    GROUP BY CHK.EmployeeKey, CHK.PRTaxGroupKey, EARN.WeekEnding
    INSERT INTO #Week SELECT EmployeeKey, '(CMB)', 1, WeekEnding, SUM(Hours) FROM #Week
    WHERE EmployeeKey IN (SELECT EmployeeKey FROM #Week GROUP BY EmployeeKey HAVING COUNT(DISTINCT TaxGroup) > 1) GROUP BY EmployeeKey, WeekEnding
    CREATE INDEX Week_Employee ON #Week (EmployeeKey, TaxGroup)

    SELECT PAID.EmployeeKey, PAID.TaxGroup, PAID.IsCombined, KIND.Period, PRM.ACA_Classification, ISNULL(PRM.HireDateAdjusted, PRM.HireDate) AS Hired,
           DATEADD(month, DATEDIFF(month, 0, ISNULL(PRM.HireDateAdjusted, PRM.HireDate)) + 1
                          + 12 * ((DATEDIFF(month, ISNULL(PRM.HireDateAdjusted, PRM.HireDate), GETDATE()) - 2) / 12 + KIND.Later), 0) AS YearEnd,
           CASE WHEN KIND.Later = 1 OR DATEDIFF(month, ISNULL(PRM.HireDateAdjusted, PRM.HireDate), GETDATE()) >= 14 THEN 1 ELSE 0 END AS IsMeasured,
           (SELECT TOP 1 H.History_ID FROM History H INNER JOIN QORSysConfig CFG ON CFG.ValueString = H.Event
            WHERE H.Employee_ID = PAID.EmployeeKey AND CFG.ConfigKey IN ('Healthcare\Events\HCA', 'Healthcare\Events\HCC', 'Healthcare\Events\HCD', 'Healthcare\Events\HCN', 'Healthcare\Events\HCO')
              AND (PAID.IsCombined = 1 OR ISNULL(H.Healthcare_Tax_Group_Company, PAID.TaxGroup) = PAID.TaxGroup)
            ORDER BY H.Actual_DateTime DESC, H.History_ID DESC) AS Decision
    INTO #Year
    FROM (SELECT DISTINCT EmployeeKey, TaxGroup, IsCombined FROM #Week) PAID
         INNER JOIN EmployeePRMaster PRM ON PRM.Employee_ID = PAID.EmployeeKey AND PRM.HireDate IS NOT NULL
         CROSS JOIN (SELECT 'C' AS Period, 0 AS Later UNION ALL SELECT 'T', 1) KIND

    DELETE FROM HEALTHCARE_EMPLOYEE_SUMMARIES WHERE Employee_ID BETWEEN ISNULL(@Employee_ID, '') AND ISNULL(@Employee_ID, 'ZZZZZZZZ')
    INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, IsCombinedTaxGroups, ACA_Report_Period, ACA_Classification, ACA_Hire_Date, Modify_Timestamp,
           Measurement_Period_Begin, Measurement_Period_End, Eligibility_Hours, Eligibility_Status, Last_ACA_Eval, Admin_Period_Begin, Admin_Period_End,
           Stability_Period_Begin, Stability_Period_End, ACA_Admin_Status, Coverage_Status, Coverage_Date_Begin, Coverage_Date_End)
    SELECT EmployeeKey, TaxGroup, IsCombined, Period, ACA_Classification, Hired, GETDATE(),
           CASE IsMeasured WHEN 1 THEN DATEADD(month, -12, YearEnd) END, CASE IsMeasured WHEN 1 THEN DATEADD(day, -1, YearEnd) END, CASE IsMeasured WHEN 1 THEN Hours END,
           CASE WHEN ACA_Classification = 'F' OR (IsMeasured = 1 AND Hours >= 1560) THEN 'E' WHEN IsMeasured = 0 OR GETDATE() < YearEnd THEN 'M' ELSE 'N' END,
           YearEnd, YearEnd, DATEADD(day, -1, DATEADD(month, 1, YearEnd)), DATEADD(month, 1, YearEnd), DATEADD(day, -1, DATEADD(month, 13, YearEnd)),
           CASE WHEN GETDATE() < YearEnd THEN 'N' WHEN Actual_DateTime >= YearEnd THEN 'C' ELSE 'P' END,
           CASE Kind WHEN 'HCA' THEN 'C' WHEN 'HCC' THEN 'T' WHEN 'HCD' THEN 'D' ELSE 'N' END,
           CASE WHEN Kind IN ('HCA', 'HCC') THEN (SELECT MAX(BEGUN.Healthcare_Date) FROM History BEGUN INNER JOIN QORSysConfig CFG ON CFG.ValueString = BEGUN.Event
                                                  WHERE BEGUN.Employee_ID = EmployeeKey AND CFG.ConfigKey = 'Healthcare\Events\HCA') END,
           CASE Kind WHEN 'HCC' THEN Healthcare_Date END
    FROM (SELECT YEARS.*, ENTRY.Actual_DateTime, ENTRY.Healthcare_Date, RIGHT(CFG.ConfigKey, 3) AS Kind,
                 (SELECT ISNULL(SUM(WORKED.Hours), 0) FROM #Week WORKED WHERE WORKED.EmployeeKey = YEARS.EmployeeKey AND WORKED.TaxGroup = YEARS.TaxGroup
                     AND WORKED.WeekEnding >= DATEADD(month, -12, YEARS.YearEnd) AND WORKED.WeekEnding < YEARS.YearEnd) AS Hours
          FROM #Year YEARS
               LEFT JOIN History ENTRY ON ENTRY.History_ID = YEARS.Decision
               LEFT JOIN QORSysConfig CFG ON CFG.ValueString = ENTRY.Event AND CFG.ConfigKey LIKE 'Healthcare\Events\HC%') RESULT
END
GO

-- The health-care fee of slips that weren't typed by hand: one more line that bills the units of another.
CREATE PROCEDURE ACA_FEE_LINES @FirstTimecard int, @LastTimecard int AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillUnits, BillRate, BillAmount)
    SELECT TimecardKey, Code, BillUnits, FeeRate, ROUND(BillUnits * FeeRate, 2)
    FROM (SELECT LINE.TimecardKey, FEE.Code, LINE.BillUnits,
                 ROUND(CASE OA.ACAFee_IsPercentOrAmount WHEN 'P' THEN LINE.BillRate * OA.ACAFee_Amount / 100 ELSE OA.ACAFee_Amount END, 2) AS FeeRate
          FROM AIM_TimecardLine LINE
               INNER JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = LINE.TimecardKey
               INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
               INNER JOIN CodePayBill FEE ON FEE.ACA_Fee_Copy_BillUnits_Code = LINE.PayBillCode AND FEE.Is_ACA_Fee_Related = 1
          WHERE LINE.TimecardKey BETWEEN @FirstTimecard AND @LastTimecard AND LINE.BillUnits <> 0) FEES
    WHERE FeeRate <> 0
END
GO

-- One row for each company that pays an employee: where he stands today (C), and what the year that is being measured will bring (T).
CREATE FUNCTION dbo.GRID_vwEmployeeACASummary_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT ISNULL(COMPANY.CompanyName1, 'All companies') AS [Tax Group],
       KIND.Description AS Classification,
       TODAY.ACA_Hire_Date AS Hired,
       ELIGIBLE.Description AS [Eligibility (C)],
       TODAY.Eligibility_Hours AS [Hours (C)],
       COVERED.Description AS [Coverage (C)],
       TODAY.Stability_Period_End AS [Holds Until (C)],
       TREND.Description AS [Eligibility (T)],
       NEXT.Eligibility_Hours AS [Hours (T)],
       NEXT.Measurement_Period_End AS [Measured Until (T)],
       TODAY.Tax_Group AS [Tax Group Code],
       TODAY.IsCombinedTaxGroups AS [Is Combined]
FROM HEALTHCARE_EMPLOYEE_SUMMARIES TODAY
     INNER JOIN HEALTHCARE_EMPLOYEE_SUMMARIES NEXT ON NEXT.Employee_ID = TODAY.Employee_ID AND NEXT.Tax_Group = TODAY.Tax_Group AND NEXT.ACA_Report_Period = 'T'
     LEFT JOIN PR_TAX_GROUP COMPANY ON COMPANY.PRTaxGroupKey = TODAY.Tax_Group
     LEFT JOIN HEALTHCARE_ACA_CLASSIFICATIONS KIND ON KIND.Code = TODAY.ACA_Classification
     LEFT JOIN HEALTHCARE_ELIGIBILITY_STATUSES ELIGIBLE ON ELIGIBLE.Code = TODAY.Eligibility_Status
     LEFT JOIN HEALTHCARE_ELIGIBILITY_STATUSES TREND ON TREND.Code = NEXT.Eligibility_Status
     LEFT JOIN HEALTHCARE_COVERAGE_STATUSES COVERED ON COVERED.Code = TODAY.Coverage_Status
WHERE TODAY.Employee_ID = @Employee_ID AND TODAY.ACA_Report_Period = 'C'
GO
