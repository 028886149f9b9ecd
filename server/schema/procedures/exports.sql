-- People sent to a calling or messaging service.

-- Exports of a match, and what the call service answered.
CREATE PROCEDURE EXPORT_CREATE @Format varchar(10), @Description varchar(128), @Match varchar(8) AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO EXPORT_LIST (Format_Code, Description, ZentraMATCHKey) VALUES (@Format, @Description, @Match)
    SELECT CAST(SCOPE_IDENTITY() AS int)
END
GO

CREATE PROCEDURE ZENTRAMATCH_CALL_STATUS @Match varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Export int
    SELECT @Export = MAX(Export_ID) FROM EXPORT_LIST WHERE ZentraMATCHKey = @Match
        AND (Format_Code = 'I01' OR Format_Code = 'C05' AND Broadcast_ID IS NOT NULL) -- else it never reached the service
    SELECT 'message', Description + ', ' + CONVERT(varchar(10), Created, 101) FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'Type', CASE Format_Code WHEN 'I01' THEN 'ProntaStaff' ELSE 'Call-Em-All' END FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'broadcast_id', Broadcast_ID FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'export_id', CAST(Export_ID AS varchar(10)) FROM EXPORT_LIST WHERE Export_ID = @Export
END
GO

-- The formats. Those with a service of their own are known to the client by their codes; every other one is a file.
CREATE PROCEDURE GRID_EXPORT_DEFINITION AS
SELECT 'Call-Em-All' AS Format, 'C05' AS Code, 50 AS MaximumLength, 'Telephone numbers and names, sent to the calling service.' AS Description, 'txt' AS Extension
UNION ALL SELECT 'ProntaStaff', 'I01', 50, 'Telephone numbers and names for the messaging service.', 'txt'
UNION ALL SELECT 'Address list', 'A01', 0, 'Names, addresses, telephone numbers and e-mail addresses, for a spreadsheet or a letter.', 'txt'
UNION ALL SELECT 'Custom format', '000', 0, 'A format of your own.', ''
GO

CREATE VIEW ExportedPerson AS
SELECT MEMBER.Export_ID, EM.First_Name, EM.Last_Name, EM.Address1, EM.City, EM.StateCode, EM.PostalCode, ISNULL(NULLIF(EM.MobilePhone, ''), EM.Phone) AS Phone, EM.InternetSMTPEmail
FROM EXPORT_LIST_MEMBERSHIP MEMBER INNER JOIN EmployeeMaster EM ON EM.Employee_ID = MEMBER.Employee_ID
UNION ALL
SELECT MEMBER.Export_ID, CT.First_Name, CT.Last_Name, DM.Address1, DM.City, DM.StateCode, DM.PostalCode, ISNULL(NULLIF(CT.MobilePhone, ''), CT.Phone), CT.InternetSMTPEmail
FROM EXPORT_LIST_MEMBERSHIP MEMBER INNER JOIN ContactMaster CT ON CT.Contact_ID = MEMBER.Contact_ID INNER JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID
GO

-- One row for each line of the file.
CREATE PROCEDURE EXPORT_FORMAT_C05 @Export_ID int AS
SELECT Phone, First_Name, Last_Name FROM ExportedPerson WHERE Export_ID = @Export_ID AND Phone <> '' ORDER BY Last_Name, First_Name
GO

CREATE PROCEDURE EXPORT_FORMAT_I01 @Export_ID int AS
EXECUTE EXPORT_FORMAT_C05 @Export_ID
GO

CREATE PROCEDURE EXPORT_FORMAT_A01 @Export_ID int AS
SELECT First_Name, Last_Name, Address1, City, StateCode, PostalCode, Phone, InternetSMTPEmail FROM ExportedPerson WHERE Export_ID = @Export_ID ORDER BY Last_Name, First_Name
GO

CREATE PROCEDURE CALLEMALL_UPLOAD_RESULT @Export_ID int AS
SELECT '<h3>' + dbo.xml_text(Description) + '</h3><p>The service has '
       + CONVERT(varchar(10), (SELECT COUNT(*) FROM ExportedPerson WHERE Export_ID = @Export_ID AND Phone <> '')) + ' telephone numbers.</p>'
       + '<ol><li>Sign in to the service.</li><li>Choose the list, then record the message or write the text.</li><li>Start the broadcast.</li></ol>' AS Page
FROM EXPORT_LIST WHERE Export_ID = @Export_ID
GO
