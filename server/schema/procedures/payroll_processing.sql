-- What payroll looks at before an assignment is paid and billed.

-- Who is new or was changed since then.
CREATE PROCEDURE EP_VB_GET_OAPROCID @Since datetime AS
SELECT Assignment_ID FROM OrderAssignment WHERE IsBookedSoft = 0 AND (CreateDatetime >= @Since OR ModifyDatetime >= @Since) ORDER BY AssignmentNumber
GO

-- Who works on any of these days.
CREATE PROCEDURE EP_VB_GET_OA_RANGE @Start datetime, @End datetime AS
SELECT Assignment_ID FROM AssignmentToday
WHERE IsBookedSoft = 0 AND Start_DateTime < DATEADD(day, 1, CONVERT(date, @End)) AND Last_Date >= @Start ORDER BY AssignmentNumber
GO

-- GPDOMAIN: what the agency keeps of an hour, by the same reckoning as PAYBILL_RATE_CALCULATOR.
CREATE PROCEDURE EP_GET_ASSIGNMENT @What varchar(20), @Assignment_ID varchar(8) AS
SELECT CONVERT(varchar(20), CONVERT(money, OA.RateRGBill - OA.RateRGPay * (1 + ISNULL(BRANCH.Gross_Profit_Estimator, 0) + ISNULL(WC.CalculationPercent, 0) / 100.0)), 1) AS GROSS_PROFIT
FROM OrderAssignment OA JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = OM.Branch_ID
     LEFT JOIN WCRate WC ON WC.WCPolicyKey = OM.WCState AND WC.WCCode = OM.WCCode
WHERE OA.Assignment_ID = @Assignment_ID AND @What = 'GPDOMAIN'
GO

-- An employee as payroll knows him.
CREATE VIEW EmployeeInProcessing AS
SELECT EM.Employee_ID, EM.Branch_ID, EM.Assignment_Active_Count, EM.First_Name, LEFT(EM.Middle_Name, 1) AS Initial, EM.Last_Name, EM.Address1, EM.Address2,
       EM.City, EM.StateCode, EM.PostalCode, EM.PostalCodePlus, EM.Phone, EM.UserDefined1, EM.UserDefined2, EM.UserDefined3,
       PR.SocialSecurityNumber, PR.CheckHandlingCode, PR.HireDate, PR.FedFilingStatus, PR.FedExemptions, PR.FedAdditionalWith,
       TAX.StateCode AS TaxState, TAX.FilingStatus AS StateFilingStatus, TAX.AdditionalAmount AS StateAdditional,
       TAX.IsExemptSelf + TAX.IsExemptSpouse + TAX.IsExemptBlind + TAX.IsExemptBlindSpouse + TAX.IsExemptOver65 + TAX.IsExemptSpouse65 + TAX.IsExemptSpecial
           + TAX.Dependents + TAX.AdditionalAllowance + TAX.EstimatedAllowance AS StateExemptions,
       (SELECT MIN(LocalCode) FROM EmployeePRLocal WHERE Employee_ID = EM.Employee_ID) AS TaxLocal
FROM EmployeeMaster EM LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = EM.Employee_ID
     LEFT JOIN EmployeePRState TAX ON TAX.Employee_ID = EM.Employee_ID
                                  AND TAX.StateCode = (SELECT MIN(StateCode) FROM EmployeePRState WHERE Employee_ID = EM.Employee_ID AND Inactive = 0)
GO
