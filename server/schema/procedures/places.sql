-- Keeps the table of postal codes. Without a key it is a new place.
CREATE PROCEDURE QOREM_SAVE_POSTALCODE @GeoLocationKey int = NULL, @PostalCode varchar(6), @City varchar(50), @State varchar(2), @County varchar(10), @Country varchar(10) AS
BEGIN
    SET NOCOUNT ON
    IF @GeoLocationKey IS NOT NULL
    BEGIN
        UPDATE CodeGeoLocation SET PostalCode = @PostalCode, City = @City, StateCode = @State, County = @County, Country = @Country
        WHERE GeoLocationKey = @GeoLocationKey
        IF @@ROWCOUNT = 0 RAISERROR ('This postal code no longer exists. Another user may have deleted it.', 16, 1)
    END
    ELSE
        INSERT INTO CodeGeoLocation (GeoLocationKey, PostalCode, City, StateCode, County, Country)
        SELECT ISNULL(MAX(GeoLocationKey), 0) + 1, @PostalCode, @City, @State, @County, @Country FROM CodeGeoLocation WITH (UPDLOCK, HOLDLOCK)
END
GO
