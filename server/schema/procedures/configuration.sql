-- Configuration keys and the files that workstations fetch. A procedure that gives values back answers with one row, a
-- column for each parameter.

CREATE PROCEDURE QORConfigReadString @ConfigKey varchar(255) AS
SELECT ValueString FROM QORSysConfig WHERE ConfigKey = @ConfigKey
GO

CREATE PROCEDURE QORConfigWriteString @ConfigKey varchar(255), @ValueString varchar(max) AS
BEGIN
    SET NOCOUNT ON
    UPDATE QORSysConfig SET ValueString = @ValueString WHERE ConfigKey = @ConfigKey
    IF @@ROWCOUNT = 0
        INSERT INTO QORSysConfig (ConfigKey, ValueString) VALUES (@ConfigKey, @ValueString)
END
GO

-- What the office's clients seal their secrets with. Whoever stores the first one brings it, be it his own password.
CREATE PROCEDURE QORSharedKey @NewKey varchar(64) AS
BEGIN
    SET NOCOUNT ON
    UPDATE CFG_Configuration SET SecretKey = @NewKey WHERE SecretKey IS NULL
    SELECT SecretKey FROM CFG_Configuration
END
GO

CREATE PROCEDURE QORConfigGetWorkstationFile @OSFilename varchar(255), @BinaryImage varbinary(max) = NULL AS
SELECT OSFileName, BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = @OSFilename
GO

CREATE PROCEDURE QORUpLoad @OSFilename varchar(255), @BinaryImage varbinary(max) AS
BEGIN
    SET NOCOUNT ON
    UPDATE QORSysWorkstationFiles SET BinaryImage = @BinaryImage WHERE OSFileName = @OSFilename
    IF @@ROWCOUNT = 0
        INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES (@OSFilename, @BinaryImage)
END
GO

-- Files made by the administration for all workstations are kept beside the others, under their kind.
CREATE PROCEDURE QORSetBinaryFile @FileName varchar(50), @BinaryImage varbinary(max), @FileDateTime varchar(30) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Stored varchar(255)
    SET @Stored = 'CFG:' + @FileName
    EXECUTE QORUpLoad @Stored, @BinaryImage
END
GO

-- Until the administration has stored one, the INI file is made from the captions in CFG_Domain.
CREATE PROCEDURE QORGetCFGFile @TheExtension varchar(50), @TheBinary varbinary(max) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Text varchar(max), @Name varchar(50)
    SELECT @TheBinary = BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = 'CFG:' + @TheExtension
    IF @TheBinary IS NOT NULL OR @TheExtension <> 'INI'
    BEGIN
        SELECT @TheExtension AS TheExtension, @TheBinary AS TheBinary
        RETURN
    END
    CREATE TABLE #Captions (Screen varchar(50), Field varchar(50), ColumnName varchar(50), Caption varchar(50))
    INSERT INTO #Captions EXECUTE GRID_LIST_UDEF '3'
    SET @Text = '[CustomLabel]' + CHAR(13) + CHAR(10)
    SELECT @Name = MIN(ColumnName) FROM #Captions WHERE Caption <> ''
    WHILE @Name IS NOT NULL
    BEGIN
        SELECT @Text = @Text + ColumnName + '=' + Caption + CHAR(13) + CHAR(10) FROM #Captions WHERE ColumnName = @Name
        SELECT @Name = MIN(ColumnName) FROM #Captions WHERE Caption <> '' AND ColumnName > @Name
    END
    SELECT @TheExtension AS TheExtension, CONVERT(varbinary(max), @Text) AS TheBinary
END
GO

CREATE PROCEDURE QORBinaryGetOffset @OSFilename varchar(255), @Offset int, @Length int AS
SELECT SUBSTRING(BinaryImage, @Offset + 1, @Length) AS BinaryPart FROM QORSysWorkstationFiles WHERE OSFileName = @OSFilename
GO

-- The code-table file is a view and needs no rebuilding; workstations learn by the date that something has changed.
CREATE PROCEDURE QORWKS_MAKESERVERFILES AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Now varchar(30)
    SET @Now = CONVERT(varchar(10), GETDATE(), 101) + ' ' + CONVERT(varchar(8), GETDATE(), 108)
    EXECUTE QORConfigWriteString 'Calvane\ServerManager\LastUpdate', @Now
END
GO

CREATE PROCEDURE ATTACHMENT_GET_BLOB @Attachment_ID int, @blob varbinary(max) = NULL AS
SELECT Attachment_ID, Blob FROM ATTACHMENTS WHERE Attachment_ID = @Attachment_ID
GO

CREATE PROCEDURE ATTACHMENT_INSERT @Attachment_ID int, @Type varchar(3), @Context_ID varchar(50), @Title varchar(100), @FileName varchar(256), @Blob varbinary(max) AS
BEGIN
    SET NOCOUNT ON
    IF @Attachment_ID > 0
        UPDATE ATTACHMENTS SET Type = @Type, Context_ID = @Context_ID, Title = @Title, FileName = @FileName, Blob = @Blob WHERE Attachment_ID = @Attachment_ID
    ELSE
        INSERT INTO ATTACHMENTS (Type, Context_ID, Title, FileName, Blob) VALUES (@Type, @Context_ID, @Title, @FileName, @Blob)
END
GO

-- After an administrator has changed what clients keep on their machines.
CREATE PROCEDURE EW_ADMIN_Update @What varchar(10) AS
UPDATE CFG_Domain SET Admin_Last_Update = GETDATE()
GO

-- How full the files of the database are, in percent: those of its DATA or of its LOG.
CREATE PROCEDURE EMANAGE_SPACEUSED @What varchar(4) AS
SELECT ISNULL(CAST(ROUND(100.0 * SUM(FILEPROPERTY(name, 'SpaceUsed')) / SUM(size), 0) AS int), 0) AS Used
FROM sys.database_files WHERE type_desc = CASE @What WHEN 'LOG' THEN 'LOG' ELSE 'ROWS' END
GO

-- Administration also asks a separate back office to check its settings, and the server to repair its users and its log. Here nothing needs it.
CREATE PROCEDURE PR_SETTINGS_VALIDATE @Unused int AS RETURN 0
GO
CREATE PROCEDURE AR_SETTINGS_VALIDATE AS RETURN 0
GO
CREATE PROCEDURE QORSYS_FIXUSERS @Unused int AS RETURN 0
GO
CREATE PROCEDURE QORSYS_CheckSQLLog @Database varchar(128) AS RETURN 0
GO
