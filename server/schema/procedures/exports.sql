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
    SELECT @Export = MAX(Export_ID) FROM EXPORT_LIST WHERE ZentraMATCHKey = @Match AND Format_Code IN ('I01', 'C05')
    SELECT 'message', Description + ', ' + CONVERT(varchar(10), Created, 101) FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'Type', CASE Format_Code WHEN 'I01' THEN 'ProntaStaff' ELSE 'Call-Em-All' END FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'broadcast_id', Broadcast_ID FROM EXPORT_LIST WHERE Export_ID = @Export
    UNION ALL SELECT 'export_id', CAST(Export_ID AS varchar(10)) FROM EXPORT_LIST WHERE Export_ID = @Export
END
GO
