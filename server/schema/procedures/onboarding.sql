-- Onboarding and background checks: requests go out, answers come back as rows.

-- Onboarding: the request goes out as a file, the answer comes back as rows.
CREATE PROCEDURE ONBOARDING_REQUEST @Employee varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM ONBOARDING_REQUESTS WHERE Employee_ID = @Employee
    INSERT INTO ONBOARDING_REQUESTS (Employee_ID, Last_Status, Last_Status_DateTime) VALUES (@Employee, '100', GETDATE())
    SELECT ValueString FROM QORSysConfig WHERE ConfigKey = 'Onboarding\Default Provider'
END
GO

CREATE PROCEDURE ONBOARDING_EF_REQUEST @EmployeeKey varchar(8), @FileNameAndPath varchar(255) OUTPUT, @FileContent varchar(max) OUTPUT AS
SELECT @FileNameAndPath = 'request-' + @EmployeeKey + '.txt',
       @FileContent = 'MORVANT_EID|FirstName|LastName|Email|' + CHAR(13) + CHAR(10) + Employee_ID + '|' + RTRIM(First_Name) + '|' + RTRIM(Last_Name) + '|' + ISNULL(InternetSMTPEmail, '') + '|' + CHAR(13) + CHAR(10)
FROM EmployeeMaster WHERE Employee_ID = @EmployeeKey
GO

CREATE PROCEDURE ONBOARDING_VNO_REQUEST @EmployeeKey varchar(8), @FileNameAndPath varchar(255) OUTPUT, @FileContent varchar(max) OUTPUT AS
EXECUTE ONBOARDING_EF_REQUEST @EmployeeKey, @FileNameAndPath OUTPUT, @FileContent OUTPUT
GO

CREATE PROCEDURE ONBOARDING_EF_WRITE_OUTBOUND @FileNameAndPath varchar(255), @EncryptedFile varchar(max) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM ONBOARDING_OUTBOUND WHERE Outbound_Filename = @FileNameAndPath
    INSERT INTO ONBOARDING_OUTBOUND (Outbound_Filename, Value) VALUES (@FileNameAndPath, @EncryptedFile)
END
GO

CREATE PROCEDURE ONBOARDING_INBOUND_INSERT @Employee varchar(8), @Provider varchar(10) AS
BEGIN
    SET NOCOUNT ON
    IF NOT EXISTS (SELECT * FROM EmployeeMaster WHERE Employee_ID = @Employee)
    BEGIN
        SELECT -1
        RETURN
    END
    INSERT INTO ONBOARDING_INBOUND (Employee_ID, Onboarding_Vendor_ID) VALUES (@Employee, @Provider)
    SELECT CAST(SCOPE_IDENTITY() AS int)
END
GO

-- An office lets the fields go where it wants them; here only the e-mail address does.
CREATE PROCEDURE ONBOARDING_EF_UPDATE_EMPLOYEE_DATA @Inbound int, @Employee varchar(8), @FIT2020 bit, @MarylandCounty bit AS
UPDATE EmployeeMaster SET InternetSMTPEmail = V.Value
FROM EmployeeMaster, ONBOARDING_INBOUND_VALUES V
WHERE EmployeeMaster.Employee_ID = @Employee AND V.Onboarding_Inbound_ID = @Inbound AND V.Field_Name = 'Email' AND V.Value > ''
GO

-- Background checks: a batch is opened, its document is shown as a page that the user sends. Its end is told by the service.
CREATE PROCEDURE BC_Open_Batch @EmployeeKey varchar(8), @PartnerCode varchar(10), @batch_id int OUTPUT AS
BEGIN
    SET NOCOUNT ON
    SELECT @batch_id = ISNULL(MAX(Batch_ID), 0) + 1 FROM BC_Batch WITH (UPDLOCK, HOLDLOCK)
    INSERT INTO BC_Batch (Batch_ID, Employee_ID, Status, Requested_By) VALUES (@batch_id, @EmployeeKey, 'NEW', dbo.LoginUser())
END
GO

CREATE PROCEDURE GRID_vwEmpBackgroundCheckRequests @SortOrder varchar(100), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT Status, Batch_ID AS Batch, Requested, Requested_By AS [User], 'ITW' AS Partner, Employee_ID AS [Employee ID], Report_URL AS [Report Address]
    INTO #Grid FROM BC_Batch WHERE Employee_ID = @Employee_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
