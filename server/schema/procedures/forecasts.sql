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
