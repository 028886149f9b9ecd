-- New keys. One statement takes the next one, so that two clients never get the same, not even the first.

CREATE PROCEDURE TakeNextKey @SequenceName varchar(50), @Key char(8) OUTPUT, @Count int = 1 AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Last int
    BEGIN TRANSACTION
    UPDATE KeySequence WITH (HOLDLOCK) SET LastKey = LastKey + @Count WHERE SequenceName = @SequenceName
    IF @@ROWCOUNT = 0
        INSERT INTO KeySequence (SequenceName, LastKey) VALUES (@SequenceName, @Count)
    SELECT @Last = LastKey FROM KeySequence WHERE SequenceName = @SequenceName
    COMMIT TRANSACTION
    SET @Key = RIGHT('00000000' + CONVERT(varchar(8), @Last), 8)
END
GO

CREATE PROCEDURE FetchNextSequence @SequenceName varchar(50) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey @SequenceName, @Key OUTPUT
    SELECT @Key AS NextKey
END
GO

-- Whole numbers: badge and assignment numbers, file numbers.
CREATE PROCEDURE NEXTKEYINTEGER @SequenceName varchar(50) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    UPDATE KeySequence WITH (HOLDLOCK) SET LastNumber = LastNumber + 1 WHERE SequenceName = @SequenceName
    IF @@ROWCOUNT = 0
        INSERT INTO KeySequence (SequenceName, LastNumber) VALUES (@SequenceName, 1)
    SELECT LastNumber AS NextNumber FROM KeySequence WHERE SequenceName = @SequenceName
    COMMIT TRANSACTION
END
GO
