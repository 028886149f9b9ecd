-- What an employee is taxed by.

-- Who has moved lives under other local taxes: the places that his old address gave are found anew. Whoever may change the address does so.
CREATE PROCEDURE FORGET_TAX_PLACES @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), @Employee_ID) = 1 THROW 50000, 'This record belongs to another branch.', 1
    UPDATE EmployeePRMaster SET BaseGNIS = NULL, GNIS_Reside_Munic = NULL, GNIS_Reside_School = NULL, pa_psd_code = NULL WHERE Employee_ID = @Employee_ID
    UPDATE EmployeePRState SET ChangeChecked = 0 WHERE Employee_ID = @Employee_ID
    UPDATE EmployeePRLocal SET ChangeChecked = 0 WHERE Employee_ID = @Employee_ID
END
GO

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
