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

-- An employee's place of residence decides his payroll taxes: it stays while time cards of his are proofed or approved.
CREATE PROCEDURE POSTAL_CODE_EDITABLE @Context varchar(2), @ID char(8) AS
SELECT CASE WHEN EXISTS (SELECT * FROM AIM_Timecard CARD, AIM_Batch BATCH
                         WHERE CARD.EmployeeKey = @ID AND BATCH.BatchKey = CARD.BatchKey AND BATCH.PayrollStatus IN ('7', '1'))
            THEN 0 ELSE 1 END AS Editable
GO
