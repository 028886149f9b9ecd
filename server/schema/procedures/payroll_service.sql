-- Files for an agency whose payroll runs at a service. Each row is a line; the service is told once what the columns are.

CREATE PROCEDURE QORADP_SELECT_COMPANY_CODES AS
SELECT DISTINCT ADPCompanyCode FROM EmployeePRMaster WHERE ADPIsActive = 1 AND ADPCompanyCode <> '' ORDER BY ADPCompanyCode
GO

-- The lines of approved slips. The batches stay locked until the client's transaction ends, so that it marks those that it has exported, and no other.
CREATE PROCEDURE QORADP_CollectTimecardFileInfo_CS @CompanyCode varchar(3) WITH EXECUTE AS OWNER AS
SELECT PR.ADPCompanyCode, BATCH.BatchKey, PR.ADPFileNumber, RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name, PR.ADPHomeDepartment,
       CONVERT(varchar(10), SLIP.WeekEnding, 101) AS WeekEnding, LINE.PayBillCode, LINE.PayUnits, LINE.PayRate, LINE.PayAmount
FROM AIM_Batch BATCH WITH (UPDLOCK, HOLDLOCK)
     INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = BATCH.BatchKey
     INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayAmount <> 0
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SLIP.EmployeeKey
     INNER JOIN EmployeePRMaster PR ON PR.Employee_ID = SLIP.EmployeeKey
WHERE BATCH.PayrollStatus = '1' AND PR.ADPIsActive = 1 AND (@CompanyCode IS NULL OR PR.ADPCompanyCode = @CompanyCode)
ORDER BY PR.ADPCompanyCode, PR.ADPFileNumber, SLIP.WeekEnding, LINE.LineKey
GO

-- Marks these batches, "12,15"; without a list all of which the service pays anybody.
CREATE PROCEDURE QORADP_AIMBATCH_UPDATE_CS @NewStatus varchar(3), @OldStatus varchar(3), @Batches varchar(8000) = NULL AS
UPDATE AIM_Batch SET PayrollStatus = @NewStatus
WHERE PayrollStatus = @OldStatus
  AND (CHARINDEX(',' + CONVERT(varchar(10), BatchKey) + ',', ',' + @Batches + ',') > 0
       OR (@Batches IS NULL AND EXISTS (SELECT * FROM AIM_Timecard SLIP
                                             INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey AND LINE.PayAmount <> 0
                                             INNER JOIN EmployeePRMaster PR ON PR.Employee_ID = SLIP.EmployeeKey AND PR.ADPIsActive = 1
                                        WHERE SLIP.BatchKey = AIM_Batch.BatchKey)))
GO

-- One file for all companies: here the batches are marked with it.
CREATE PROCEDURE QORADP_CollectTimecardFileInfo AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    EXECUTE QORADP_CollectTimecardFileInfo_CS NULL
    EXECUTE QORADP_AIMBATCH_UPDATE_CS '351', '1'
    COMMIT TRANSACTION
END
GO

-- All people whom the service pays, as they are today: what it knows already changes nothing there.
CREATE PROCEDURE QORADP_CollectEmployeeFileInfo_CS @CompanyCode varchar(3) WITH EXECUTE AS OWNER AS
SELECT PR.ADPCompanyCode, PR.ADPFileNumber, EM.Last_Name, EM.First_Name, PR.SocialSecurityNumber, EM.Address1, EM.City, EM.StateCode, EM.PostalCode,
       CONVERT(varchar(10), PR.BirthDate, 101) AS BirthDate, PR.Gender, CONVERT(varchar(10), PR.HireDate, 101) AS HireDate,
       CONVERT(varchar(10), PR.ADPTerminationDate, 101) AS TerminationDate, PR.ADPHomeDepartment, PR.ADPTaxJurisdictionCode,
       PR.FedFilingStatus, PR.FedExemptions, PR.FedAdditionalWith
FROM EmployeePRMaster PR INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PR.Employee_ID
WHERE PR.ADPIsActive = 1 AND (@CompanyCode IS NULL OR PR.ADPCompanyCode = @CompanyCode)
ORDER BY PR.ADPCompanyCode, PR.ADPFileNumber
GO

CREATE PROCEDURE QORADP_CollectEmployeeFileInfo AS
EXECUTE QORADP_CollectEmployeeFileInfo_CS NULL
GO
