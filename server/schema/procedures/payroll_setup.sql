-- What an employee is taxed by.

CREATE FUNCTION dbo.GRID_EMP_PRListStateTax_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT TAX.StateCode AS Code, STATE.Description AS State, CONCAT_WS(' - ', RTRIM(TAX.FilingStatus), FILING.Description) AS [Filing Status], TAX.Dependents,
       TAX.AdditionalAmount AS Additional, TAX.Inactive
FROM EmployeePRState TAX
     LEFT JOIN CodePRState STATE ON STATE.Code = TAX.StateCode
     LEFT JOIN CodePRFilingStatus FILING ON FILING.TaxCode = TAX.StateCode AND FILING.FilingStatus = TAX.FilingStatus
WHERE TAX.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_EMP_PRListLocalTax_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT TAX.LocalCode AS Code, ISNULL(PLACE.Description, KIND.Description50) AS [Local], CONCAT_WS(' - ', RTRIM(TAX.FilingStatus), FILING.Description) AS [Filing Status],
       TAX.Exemptions, TAX.AdditionalAmount AS Additional, TAX.Inactive
FROM EmployeePRLocal TAX
     LEFT JOIN CodePRLocal PLACE ON PLACE.Code = TAX.LocalCode
     LEFT JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = TAX.LocalCode
     LEFT JOIN CodePRFilingStatus FILING ON FILING.TaxCode = TAX.LocalCode AND FILING.FilingStatus = TAX.FilingStatus
WHERE TAX.Employee_ID = @Employee_ID
GO
