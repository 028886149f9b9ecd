-- The forecasting program takes its figures from this view.
CREATE VIEW PrognosForecast AS
SELECT SENT.CompanyKey, SENT.Exported, OA.Assignment_ID, OA.Employee_ID, RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Employee_Name, CM.Customer_Name,
       OM.Position_Title, OM.Branch_ID, OA.Start_DateTime, ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date) AS End_Date, OA.Schedule_Weekly_Hours, OA.RateRGPay, OA.RateRGBill
FROM PROGNOS_ASSIGNMENT SENT
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SENT.Assignment_ID
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
GO

-- Code, name, and how many assignments the company has there.
CREATE PROCEDURE PROGNOS_COMPANY_LIST AS
SELECT CompanyKey, Description50, (SELECT COUNT(*) FROM PROGNOS_ASSIGNMENT SENT WHERE SENT.CompanyKey = COMPANY.CompanyKey) AS Assignments
FROM COMPANY ORDER BY Description50
GO

CREATE PROCEDURE PROGNOS_EXPORT @Assignment_ID varchar(8), @CompanyKey varchar(10) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM PROGNOS_ASSIGNMENT WHERE Assignment_ID = @Assignment_ID
    INSERT INTO PROGNOS_ASSIGNMENT (Assignment_ID, CompanyKey) VALUES (@Assignment_ID, @CompanyKey)
    COMMIT TRANSACTION
END
GO
