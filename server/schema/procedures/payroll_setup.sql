-- What an employee is taxed by.

CREATE PROCEDURE GRID_EMP_PRListStateTax @SortOrder varchar(100), @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT TAX.StateCode AS Code, STATE.Description AS State, RTRIM(TAX.FilingStatus) + ISNULL(' - ' + FILING.Description, '') AS [Filing Status], TAX.Dependents,
           TAX.AdditionalAmount AS Additional, TAX.Inactive
    INTO #Grid
    FROM EmployeePRState TAX
         LEFT JOIN CodePRState STATE ON STATE.Code = TAX.StateCode
         LEFT JOIN CodePRFilingStatus FILING ON FILING.TaxCode = TAX.StateCode AND FILING.FilingStatus = TAX.FilingStatus
    WHERE TAX.Employee_ID = @Employee_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_EMP_PRListLocalTax @SortOrder varchar(100), @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT TAX.LocalCode AS Code, ISNULL(PLACE.Description, KIND.Description50) AS [Local], RTRIM(TAX.FilingStatus) + ISNULL(' - ' + FILING.Description, '') AS [Filing Status],
           TAX.Exemptions, TAX.AdditionalAmount AS Additional, TAX.Inactive
    INTO #Grid
    FROM EmployeePRLocal TAX
         LEFT JOIN CodePRLocal PLACE ON PLACE.Code = TAX.LocalCode
         LEFT JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = TAX.LocalCode
         LEFT JOIN CodePRFilingStatus FILING ON FILING.TaxCode = TAX.LocalCode AND FILING.FilingStatus = TAX.FilingStatus
    WHERE TAX.Employee_ID = @Employee_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
