-- An employee's checks, and what stands on one of them.

CREATE FUNCTION dbo.GRID_EMP_PRListCheckSummary_ROWS (@Employee_ID varchar(8)) RETURNS TABLE AS RETURN
SELECT CHK.CheckDate AS [Check Date],
       CASE WHEN CHK.CheckbookKey IS NULL THEN '(NOT ISSUED)' ELSE CONVERT(varchar(15), CONVERT(bigint, CHK.CheckNumber)) END
           + CASE WHEN CHK.VoidDateTime IS NULL THEN '' ELSE ' VOID' END AS [Check Number],
       CHK.Gross, CHK.TaxFederal + CHK.TaxState + CHK.TaxLocal + CHK.TaxWC AS Taxes, CHK.Deductions, CHK.CheckAmount AS [Net Amount],
       CASE PAID.CheckMethod WHEN 'D' THEN 'Direct deposit' ELSE 'Check' END AS [Paid By], CHK.VoidDateTime AS [Void Date], CHK.PRHistoryKey AS [History Key]
FROM PRHist CHK LEFT JOIN PRHistPaid PAID ON PAID.PRHistoryKey = CHK.PRHistoryKey
WHERE CHK.EmployeeKey = @Employee_ID
GO

-- What was held back from somebody under a code, check by check.
CREATE FUNCTION dbo.DeductionOnChecks (@Employee_ID varchar(8), @DeductionKey varchar(15), @From datetime, @To datetime) RETURNS TABLE AS RETURN (
    SELECT CHK.CheckDate AS [Check Date],
           CASE WHEN CHK.CheckbookKey IS NULL THEN '(NOT ISSUED)' ELSE CONVERT(varchar(15), CONVERT(bigint, CHK.CheckNumber)) END
               + CASE WHEN CHK.VoidDateTime IS NULL THEN '' ELSE ' VOID' END AS [Check Number],
           DED.Amount, CASE DED.Responsible WHEN 'M' THEN 'Employer' ELSE 'Employee' END AS [Paid By], KIND.VendorName AS Vendor, DED.Comment50 AS Comment
    FROM PRHist CHK INNER JOIN PRHistDed DED ON DED.PRHistoryKey = CHK.PRHistoryKey LEFT JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = DED.DeductionKey
    WHERE CHK.EmployeeKey = @Employee_ID AND DED.DeductionKey = @DeductionKey AND CHK.CheckDate BETWEEN @From AND @To)
GO

CREATE FUNCTION dbo.GRID_EMP_PRLISTCHECKDEDUCTIONS_ROWS (@Employee_ID varchar(8), @DeductionKey varchar(15) = '', @From datetime = NULL, @To datetime = NULL) RETURNS TABLE AS RETURN
SELECT [Check Date], [Check Number], Amount, [Paid By], Comment FROM dbo.DeductionOnChecks(@Employee_ID, @DeductionKey, @From, @To)
GO

-- The same with who receives it.
CREATE FUNCTION dbo.GRID_EMP_PRLISTCHECKDEDUCTIONS_VENDORNAME_ROWS (@Employee_ID varchar(8), @DeductionKey varchar(15) = '', @From datetime = NULL, @To datetime = NULL) RETURNS TABLE AS RETURN
SELECT * FROM dbo.DeductionOnChecks(@Employee_ID, @DeductionKey, @From, @To)
GO

CREATE VIEW LineOnCheck AS
SELECT EARN.PRHistoryKey, EARN.LineKey, 'Earnings' AS Kind, ISNULL(CODE.Description, EARN.EarningsKey) AS Description, EARN.CMName AS Comment,
       EARN.WeekEnding, EARN.Units, EARN.Rate, EARN.Amount, '' AS PaidBy
FROM PRHistEarn EARN LEFT JOIN CodePayBill CODE ON CODE.Code = EARN.EarningsKey
UNION ALL
SELECT DED.PRHistoryKey, DED.LineKey, CASE LEFT(KIND.Classification, 1) WHEN 'O' THEN 'Deduction' ELSE 'Tax' END, ISNULL(KIND.Description50, DED.DeductionKey), DED.Comment50,
       DED.WeekEnding, CONVERT(decimal(19, 4), NULL), NULL, DED.Amount, CASE DED.Responsible WHEN 'M' THEN 'Employer' ELSE 'Employee' END
FROM PRHistDed DED LEFT JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = DED.DeductionKey
GO

CREATE FUNCTION dbo.GRID_EMP_PR_CheckDetails_ROWS (@PRHistoryKey int) RETURNS TABLE AS RETURN
SELECT Kind, Description, Comment, WeekEnding AS [Week Ending], CONVERT(varchar(20), CONVERT(decimal(9, 2), Units)) AS Units, CASE Kind WHEN 'Earnings' THEN '$' + CONVERT(varchar(20), Rate) END AS Rate, Amount, PaidBy AS [Paid By],
       CASE Kind WHEN 'Earnings' THEN 1 WHEN 'Tax' THEN 2 ELSE 3 END AS Place
FROM LineOnCheck WHERE PRHistoryKey = @PRHistoryKey
GO

CREATE FUNCTION dbo.GRID_EMP_PR_CheckEarnings_ROWS (@PRHistoryKey int) RETURNS TABLE AS RETURN
SELECT Comment AS Customer, Description AS [Pay Code], Units, Rate, Amount, WeekEnding AS [Week Ending]
FROM LineOnCheck WHERE PRHistoryKey = @PRHistoryKey AND Kind = 'Earnings'
GO

CREATE FUNCTION dbo.GRID_EMP_PR_CheckTaxes_ROWS (@PRHistoryKey int) RETURNS TABLE AS RETURN
SELECT Description, Amount, PaidBy AS [Paid By], Comment, WeekEnding AS [Week Ending]
FROM LineOnCheck WHERE PRHistoryKey = @PRHistoryKey AND Kind = 'Tax'
GO

CREATE FUNCTION dbo.GRID_EMP_PR_CheckDeductions_ROWS (@PRHistoryKey int) RETURNS TABLE AS RETURN
SELECT Description, Amount, PaidBy AS [Paid By], Comment, WeekEnding AS [Week Ending]
FROM LineOnCheck WHERE PRHistoryKey = @PRHistoryKey AND Kind = 'Deduction'
GO

-- How the amounts of a check came about, as a file.
CREATE PROCEDURE STE_GET_LOG @PRHistoryKey int AS
SELECT Kind, Description, Comment, CONVERT(varchar(10), WeekEnding, 101) AS WeekEnding, Units, Rate, Amount, PaidBy
FROM LineOnCheck WHERE PRHistoryKey = @PRHistoryKey ORDER BY CASE Kind WHEN 'Earnings' THEN 1 WHEN 'Tax' THEN 2 ELSE 3 END, LineKey
GO
