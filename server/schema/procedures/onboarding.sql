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

CREATE PROCEDURE ONBOARDING_EF_REQUEST @EmployeeKey varchar(8), @FileNameAndPath varchar(255) = NULL, @FileContent varchar(max) = NULL AS
SELECT Employee_ID AS EmployeeKey,
       'request-' + Employee_ID + '.txt' AS FileNameAndPath,
       'MORVANT_EID|FirstName|LastName|Email|' + CHAR(13) + CHAR(10) + Employee_ID + '|' + RTRIM(First_Name) + '|' + RTRIM(Last_Name) + '|' + ISNULL(InternetSMTPEmail, '') + '|' + CHAR(13) + CHAR(10) AS FileContent
FROM EmployeeMaster WHERE Employee_ID = @EmployeeKey
GO

-- The client calls the one of the office's provider.
CREATE PROCEDURE ONBOARDING_VNO_REQUEST @EmployeeKey varchar(8), @FileNameAndPath varchar(255) = NULL, @FileContent varchar(max) = NULL AS
EXECUTE ONBOARDING_EF_REQUEST @EmployeeKey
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

-- An office lets the fields go where it wants them; here only the e-mail address does. Somebody then looks at the record.
CREATE PROCEDURE ONBOARDING_EF_UPDATE_EMPLOYEE_DATA @Inbound int, @Employee varchar(8), @FIT2020 bit, @MarylandCounty bit AS
UPDATE EmployeeMaster
SET InternetSMTPEmail = ISNULL((SELECT MAX(Value) FROM ONBOARDING_INBOUND_VALUES WHERE Onboarding_Inbound_ID = @Inbound AND Field_Name = 'Email' AND Value > ''), InternetSMTPEmail),
    ApprovalPending = ISNULL(ApprovalPending, GETDATE()), ApprovalPendingType = ISNULL(ApprovalPendingType, 'ONBOARD')
WHERE Employee_ID = @Employee
GO

CREATE PROCEDURE ONBOARDING_EF_MARK_REQUEST_OVERDUE @Employee varchar(8) AS
UPDATE ONBOARDING_REQUESTS SET Last_Status = '900', Last_Status_DateTime = GETDATE() WHERE Employee_ID = @Employee
GO

CREATE PROCEDURE ONBOARDING_EF_GET_FILE @FileName varchar(255), @FileBody varbinary(max) = NULL AS
SELECT Inbound_Filename AS FileName, Value AS FileBody FROM ONBOARDING_INBOUND_EF WHERE Inbound_Filename = @FileName
GO

-- Documents are named by the person's key: "00000001 W-4.pdf".
CREATE PROCEDURE ONBOARDING_EF_GET_PDF_FILE @PDFFileName varchar(255), @PDFFile varbinary(max) = NULL AS
SELECT Inbound_Filename AS PDFFileName, Value AS PDFFile FROM ONBOARDING_INBOUND_OBJECTS WHERE Inbound_Filename = @PDFFileName
GO

-- The plain document takes the place of the enciphered one.
CREATE PROCEDURE ONBOARDING_EF_SAVE_DECRYPTED_PDF @OSFilename varchar(255), @BinaryImage varbinary(max) AS
UPDATE ONBOARDING_INBOUND_OBJECTS SET Value = @BinaryImage, Is_Processed = 1 WHERE Inbound_Filename = @OSFilename
GO

CREATE PROCEDURE ONBOARDING_RESET_EMPLOYEE @Employee varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM ONBOARDING_REQUESTS WHERE Employee_ID = @Employee
    DELETE FROM ONBOARDING_LOG WHERE Employee_ID = @Employee
    DELETE FROM ONBOARDING_INBOUND_VALUES WHERE Onboarding_Inbound_ID IN (SELECT Onboarding_Inbound_ID FROM ONBOARDING_INBOUND WHERE Employee_ID = @Employee)
    DELETE FROM ONBOARDING_INBOUND WHERE Employee_ID = @Employee
    DELETE FROM ONBOARDING_INBOUND_OBJECTS WHERE Inbound_Filename LIKE @Employee + ' %'
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE ONBOARDING_GRID_SHOW_EMPLOYEE_LOG @SortOrder varchar(100), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT Create_Timestamp AS [Date], Message_Text AS Message INTO #Grid FROM ONBOARDING_LOG WHERE Employee_ID = @Employee_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE ONBOARDING_GRID_SHOW_EMPLOYEE_TOKEN_DATA @SortOrder varchar(100), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT ANSWER.Field_Name AS Field, ANSWER.Value, RECEIVED.Received
    INTO #Grid FROM ONBOARDING_INBOUND RECEIVED, ONBOARDING_INBOUND_VALUES ANSWER
    WHERE RECEIVED.Employee_ID = @Employee_ID AND ANSWER.Onboarding_Inbound_ID = RECEIVED.Onboarding_Inbound_ID
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE ONBOARDING_GRID_SHOW_EMPLOYEE_DOCUMENTS @SortOrder varchar(100), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT Inbound_Filename AS [File Name], CASE Is_Processed WHEN 1 THEN 'Yes' ELSE '' END AS Readable
    INTO #Grid FROM ONBOARDING_INBOUND_OBJECTS WHERE Inbound_Filename LIKE @Employee_ID + ' %'
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Who is in a state of onboarding, '*' in any, and how he can be written to: a mark is empty where he can't.
CREATE PROCEDURE ONBOARDING_GRID_SHOW_EMPLOYEES_ON_REQUEST @SortOrder varchar(100), @Status varchar(10) = '*' AS
BEGIN
    SET NOCOUNT ON
    SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
           EM.Branch_ID AS Branch,
           STATE.Name AS Status,
           REQUEST.Last_Status_DateTime AS Since,
           CASE WHEN EM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN '0' ELSE '' END AS [SMS ?],
           EM.Phone,
           EM.MobilePhone AS Cell,
           EM.UserOwner AS Owner,
           EM.InternetSMTPEmail AS [Email Address],
           CASE WHEN EM.MobilePhone <> '' AND CARRIER.DomainName <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Address],
           EM.Classification,
           REQUEST.Employee_ID AS [Employee ID],
           EM.Status AS [Employee Status],
           REQUEST.Employee_ID AS [Employee Key]
    INTO #Grid
    FROM ONBOARDING_REQUESTS REQUEST
         INNER JOIN EmployeeMaster EM ON EM.Employee_ID = REQUEST.Employee_ID
         LEFT JOIN ONBOARDING_STATUS_CODES STATE ON STATE.Onboarding_Status_ID = REQUEST.Last_Status
         LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
    WHERE @Status = '*' OR REQUEST.Last_Status = @Status
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Background checks: a batch is opened, its document is shown as a page that the user sends. Its end is told by the service.
CREATE PROCEDURE BC_Open_Batch @EmployeeKey varchar(8), @PartnerCode varchar(10), @batch_id int = NULL AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    SELECT @batch_id = ISNULL(MAX(Batch_ID), 0) + 1 FROM BC_Batch WITH (UPDLOCK, HOLDLOCK)
    INSERT INTO BC_Batch (Batch_ID, Employee_ID, Status, Requested_By) VALUES (@batch_id, @EmployeeKey, 'NEW', dbo.LoginUser())
    COMMIT TRANSACTION
    SELECT @EmployeeKey AS EmployeeKey, @PartnerCode AS PartnerCode, @batch_id AS batch_id
END
GO

CREATE FUNCTION dbo.GRID_vwEmpBackgroundCheckRequests_ROWS (@Employee_ID varchar(8)) RETURNS TABLE AS RETURN
SELECT Status, Batch_ID AS Batch, Requested, Requested_By AS [User], 'ITW' AS Partner, Employee_ID AS [Employee ID], Report_URL AS [Report Address]
FROM BC_Batch WHERE Employee_ID = @Employee_ID
GO

-- The page on which the user looks at a request and sends it. The service's own fields are the office's business: it puts
-- its procedure in place of this one. Each row is a line of the page.
CREATE PROCEDURE BC_ITW_REQUEST_TEMPLATE @Employee_ID varchar(8), @Program_Folder varchar(255), @User_ID varchar(36), @Batch_ID int AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Address varchar(255), @Client varchar(50), @SubClient varchar(50), @AuthKey varchar(50)
    SELECT @Address = LTRIM(RTRIM(ValueString)) FROM QORSysConfig WHERE ConfigKey = 'Employee\BackgroundCheck\MorvantTestOnly\TalentWiseIntegrationURL'
    IF EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Employee\BackgroundCheck\SiteLoginType' AND UPPER(ValueString) = 'SINGLE')
    BEGIN
        SELECT @Client = ValueString FROM QORSysConfig WHERE ConfigKey = 'Employee\BackgroundCheck\ClientID'
        SELECT @SubClient = ValueString FROM QORSysConfig WHERE ConfigKey = 'Employee\BackgroundCheck\SubClientID'
        SELECT @AuthKey = ValueString FROM QORSysConfig WHERE ConfigKey = 'Employee\BackgroundCheck\AuthKey'
    END
    ELSE
        SELECT @Client = TalentWise_ClientID, @AuthKey = TalentWise_AuthKey FROM CFG_UserProfile WHERE User_ID = @User_ID
    CREATE TABLE #Field (Place int, Name varchar(30), Shown varchar(30), Value varchar(255))
    INSERT INTO #Field SELECT 1, 'ClientID', '', @Client UNION ALL SELECT 2, 'SubClientID', '', @SubClient UNION ALL SELECT 3, 'AuthKey', '', @AuthKey
    INSERT INTO #Field SELECT 4, 'BatchID', '', CONVERT(varchar(10), @Batch_ID) UNION ALL SELECT 5, 'ClientRefID', '', @Employee_ID
    INSERT INTO #Field SELECT 6, 'FirstName', 'First Name', RTRIM(First_Name) FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
    INSERT INTO #Field SELECT 7, 'LastName', 'Last Name', RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
    INSERT INTO #Field SELECT 8, 'Email', 'E-mail', InternetSMTPEmail FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
    SELECT Line FROM (
        SELECT 0 AS Place, '<html><body style="font-family: sans-serif"><h2>Background Check</h2><form method="post" action="' + dbo.xml_text(@Address) + '">' AS Line
        UNION ALL SELECT Place, CASE Shown WHEN '' THEN '<input type="hidden"' ELSE '<p>' + Shown + '<br><input size="40"' END + ' name="' + Name + '" value="' + dbo.xml_text(Value) + '">' FROM #Field
        UNION ALL SELECT 99, '<p><input type="submit" value="Request Background Check"></form></body></html>') PAGE
    ORDER BY Place
END
GO

-- The office's server asks the service how far a request is, and stores its answer in BC_Batch. This one knows no service.
CREATE PROCEDURE BC_ITW_CheckBatchStatus @Batch_ID int, @Employee_ID varchar(8), @User_ID varchar(36) AS
SELECT Status FROM BC_Batch WHERE Batch_ID = @Batch_ID
GO

-- What the service answers at its address for somebody's status.
CREATE PROCEDURE BC_ITW_CheckStatus @URL varchar(1000) AS
SELECT 'This server does not ask the service.'
GO
