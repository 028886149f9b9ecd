-- How résumés, biographies and pictures are stored and read, and how the words read from a résumé become skills.

-- The only writer of Resume. A résumé without words is none.
CREATE PROCEDURE QOREM_UPDATERESUME @EmployeeID varchar(8), @ResumeRTF varchar(max), @ResumeTXT varchar(max) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM Resume WHERE Employee_ID = @EmployeeID
    IF LTRIM(RTRIM(ISNULL(@ResumeTXT, ''))) <> ''
        INSERT INTO Resume (Employee_ID, Resume_Text, Resume_RTF, Mod_Date_Time, Mod_User)
        VALUES (@EmployeeID, @ResumeTXT, @ResumeRTF, GETDATE(), dbo.LoginUser())
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE VORIC_SOVREN_PENDING_INSERT @daxtra_code varchar(128), @session_guid varchar(38) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM ResumeSkillPending WHERE Create_Timestamp < DATEADD(day, -1, GETDATE())
    IF @daxtra_code <> '' AND NOT EXISTS (SELECT * FROM ResumeSkillPending WHERE Session_GUID = @session_guid AND Daxtra_Code = @daxtra_code)
        INSERT INTO ResumeSkillPending (Session_GUID, Daxtra_Code) VALUES (@session_guid, @daxtra_code)
END
GO

-- What each word may mean, with how sure that is.
CREATE VIEW ResumeSkillMeaning AS
SELECT Daxtra_Code AS Word, Skill_ID AS SkillCode, CASE Mapping_Status WHEN 'P' THEN 100 ELSE 80 END AS Rating FROM SKILLS_DAXTRA_SKILLS
UNION ALL SELECT Keyword, SkillCode, 99 FROM IO_CodeKeyword
UNION ALL SELECT Description, Code, 98 FROM IO_Skill
GO

CREATE PROCEDURE VORIC_SOVREN_PENDING_SELECT @session_guid varchar(38) AS
SELECT FOUND.Daxtra_Code, SKILL.Code, SKILL.Description, CASE WHEN BEST.Rating >= 98 THEN 100 ELSE ISNULL(BEST.Rating, 0) END AS MatchRating
FROM ResumeSkillPending FOUND
     LEFT JOIN ResumeSkillMeaning BEST ON BEST.Word = FOUND.Daxtra_Code
         AND NOT EXISTS (SELECT * FROM ResumeSkillMeaning OTHER WHERE OTHER.Word = BEST.Word
                         AND (OTHER.Rating > BEST.Rating OR (OTHER.Rating = BEST.Rating AND OTHER.SkillCode < BEST.SkillCode)))
     LEFT JOIN IO_Skill SKILL ON SKILL.Code = BEST.SkillCode
WHERE FOUND.Session_GUID = @session_guid
ORDER BY 4 DESC, 1
GO

CREATE PROCEDURE VORIC_SOVREN_SKILL_UPDATE @employee_id varchar(8), @daxtra_code varchar(128), @skill_id varchar(9), @match_rating int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    IF NOT EXISTS (SELECT * FROM EmployeeSkill WHERE Employee_ID = @employee_id AND Skill_ID = @skill_id)
        INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Status, Actual_Job_Experience)
        SELECT Employee_ID, @skill_id, CASE Status WHEN '1' THEN '1' ELSE '2' END, 0 FROM EmployeeMaster WHERE Employee_ID = @employee_id
    IF @match_rating < 100 AND NOT EXISTS (SELECT * FROM SKILLS_DAXTRA_SKILLS WHERE Daxtra_Code = @daxtra_code AND Skill_ID = @skill_id)
        INSERT INTO SKILLS_DAXTRA_SKILLS (Daxtra_Code, Skill_ID, Description, Mapping_Status, Create_User, Create_Timestamp)
        SELECT @daxtra_code, Code, Description,
               CASE WHEN EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Calvane\Resume\Daxtra\OptimisticSkillMapping' AND ValueString = 'Yes') THEN 'P' ELSE 'T' END,
               dbo.LoginUser(), GETDATE()
        FROM IO_Skill WHERE Code = @skill_id
    IF NOT EXISTS (SELECT * FROM EMPLOYEESKILL_DAXTRA WHERE Employee_ID = @employee_id)
        INSERT INTO EMPLOYEESKILL_DAXTRA (Employee_ID, Daxtra_Skill_Code) VALUES (@employee_id, @daxtra_code)
    UPDATE EMPLOYEESKILL_DAXTRA SET Daxtra_Skill_Code = Daxtra_Skill_Code + '; ' + @daxtra_code
    WHERE Employee_ID = @employee_id AND CHARINDEX('; ' + @daxtra_code + ';', '; ' + Daxtra_Skill_Code + ';') = 0
    COMMIT TRANSACTION
END
GO

-- With names and addresses as letters begin.
CREATE PROCEDURE QOREM_GET_ADDRESSANDRESUME
    @EmployeeID varchar(8), @Name varchar(50) = NULL, @Address varchar(110) = NULL, @CityStateZIP varchar(80) = NULL, @Phone varchar(30) = NULL, @ResumeRTF varchar(max) = NULL AS
SELECT EM.Employee_ID AS EmployeeID, RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Name, RTRIM(ISNULL(EM.Address1, '') + ' ' + ISNULL(EM.Address2, '')) AS Address,
       dbo.fmt_city_state_zip(EM.City, EM.StateCode, EM.PostalCode, EM.PostalCodePlus) AS CityStateZIP, dbo.fmt_phone(EM.Phone) AS Phone, OWN.Resume_RTF AS ResumeRTF
FROM EmployeeMaster EM LEFT JOIN Resume OWN ON OWN.Employee_ID = EM.Employee_ID WHERE EM.Employee_ID = @EmployeeID
GO

CREATE PROCEDURE QOREM_GET_ADDRESSANDBIO
    @EmployeeID varchar(8), @BIORTF varchar(max) = NULL, @Name varchar(50) = NULL, @Address varchar(110) = NULL, @CityStateZIP varchar(80) = NULL, @Phone varchar(30) = NULL AS
SELECT EM.Employee_ID AS EmployeeID, OWN.BIO_RTF AS BIORTF, RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Name,
       RTRIM(ISNULL(EM.Address1, '') + ' ' + ISNULL(EM.Address2, '')) AS Address,
       dbo.fmt_city_state_zip(EM.City, EM.StateCode, EM.PostalCode, EM.PostalCodePlus) AS CityStateZIP, dbo.fmt_phone(EM.Phone) AS Phone
FROM EmployeeMaster EM LEFT JOIN Biography OWN ON OWN.Employee_ID = EM.Employee_ID WHERE EM.Employee_ID = @EmployeeID
GO

CREATE PROCEDURE QORGetEmployeeImage @EmployeeID varchar(8), @ImageFileName varchar(255) = NULL, @ImageFile varbinary(max) = NULL AS
SELECT Employee_ID AS EmployeeID, BIO_Picture_Name AS ImageFileName, BIO_Picture AS ImageFile FROM Biography WHERE Employee_ID = @EmployeeID
GO

CREATE PROCEDURE QORPutEmployeeImage @EmployeeID varchar(8), @ImageFileName varchar(255), @ImageFile varbinary(max) AS
UPDATE Biography SET BIO_Picture_Name = @ImageFileName, BIO_Picture = @ImageFile, ModifyUser = dbo.LoginUser(), ModifyDatetime = GETDATE() WHERE Employee_ID = @EmployeeID
GO

-- How sent résumés fare: those of an employee, or those for an order.
CREATE FUNCTION dbo.GRID_EMPRESUMESTATUS_ROWS (@Context char(2) = 'EM', @Employee_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT CONVERT(smalldatetime, SENT.CreateDatetime) AS Sent,
       CONVERT(smalldatetime, SENT.ModifyDatetime) AS Changed,
       STATUS.Description AS Status,
       OM.Position_Title AS Position,
       CM.Customer_Name AS [Customer Name],
       CONCAT_WS(' ', RTRIM(CT.First_Name), RTRIM(CT.Last_Name)) AS [Contact Name],
       SENT.OrderKey AS [Order ID],
       SENT.CreateUser AS [User],
       SENT.EmployeeKey AS [Employee ID],
       SENT.ContactKey AS [Contact ID],
       SENT.InternalID AS [Internal ID],
       OM.OrderType AS [Order Type]
FROM ResumeStatus SENT
     LEFT JOIN CodeResumeStatus STATUS ON STATUS.Code = SENT.Status
     LEFT JOIN OrderMaster OM ON OM.Order_ID = SENT.OrderKey
     LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN ContactMaster CT ON CT.Contact_ID = SENT.ContactKey
WHERE SENT.EmployeeKey = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_RESUMESTATUS_ROWS (@Context char(2) = 'OM', @Order_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT CONVERT(smalldatetime, SENT.CreateDatetime) AS Sent,
       CONCAT_WS(', ', RTRIM(EM.Last_Name), RTRIM(EM.First_Name)) AS [Employee Name],
       STATUS.Description AS Status,
       CONVERT(smalldatetime, SENT.ModifyDatetime) AS Changed,
       CONCAT_WS(' ', RTRIM(CT.First_Name), RTRIM(CT.Last_Name)) AS [Contact Name],
       SENT.EmployeeKey AS [Employee ID],
       SENT.ContactKey AS [Contact ID],
       SENT.OrderKey AS [Order ID],
       SENT.InternalID AS [Internal ID]
FROM ResumeStatus SENT
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = SENT.EmployeeKey
     LEFT JOIN CodeResumeStatus STATUS ON STATUS.Code = SENT.Status
     LEFT JOIN ContactMaster CT ON CT.Contact_ID = SENT.ContactKey
WHERE SENT.OrderKey = @Order_ID
GO

-- --- A new employee out of an imported résumé: his key, himself, then what belongs to him

CREATE PROCEDURE VORIC_SOVREN_INITIALIZE @employee_id varchar(8) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'EmployeeMaster', @Key OUTPUT
    SELECT @Key AS employee_id
END
GO

-- A town that isn't known stays as it is written: it has no location, and 0 would empty it.
CREATE PROCEDURE VORIC_MASTER
    @employeeid varchar(8), @UserOwner varchar(36) = NULL, @BranchCode varchar(6) = NULL, @Classification varchar(15) = NULL, @ServiceArea varchar(50) = NULL,
    @SourceCode varchar(15) = NULL, @SourceComment varchar(50) = NULL, @FirstName varchar(20), @LastName varchar(25), @IsTemporary bit = 0, @IsCareer bit = 0,
    @IsContract bit = 0, @IsTemptoHire bit = 0, @Phone varchar(20) = NULL, @Email varchar(75) = NULL, @Address varchar(30) = NULL, @AddressAPT varchar(31) = NULL,
    @City varchar(50) = NULL, @StateCode varchar(2) = NULL, @PostalCode varchar(6) = NULL, @MobilePhone varchar(20) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Number int, @Place int, @Address2 varchar(30) = NULLIF(REPLACE(@AddressAPT, '|', ''), '')
    IF @PostalCode LIKE '[0-9]%' SET @PostalCode = LEFT(@PostalCode, 5) -- without its extension
    BEGIN TRANSACTION
    UPDATE KeySequence SET LastNumber = LastNumber + 1 WHERE SequenceName = 'OrderAssignment'
    SELECT @Number = LastNumber FROM KeySequence WHERE SequenceName = 'OrderAssignment'
    SELECT @Place = MIN(GeoLocationKey) FROM CodeGeoLocation WHERE PostalCode = @PostalCode AND City = @City
    INSERT INTO EmployeeMaster (Employee_ID, EmployeeNumber, WebRegistrationCode, UserOwner, Branch_ID, Classification, Service_Area, Source, SourceDate, SourceComment,
                                First_Name, Last_Name, PlacementTemporary, PlacementCareer, PlacementContract, PlacementTemporaryToHire, Phone, MobilePhone, InternetSMTPEmail,
                                Address1, Address2, City, StateCode, PostalCode, GeoLocationKey,
                                ResidenceAddress1, ResidenceAddress2, ResidenceCity, ResidenceStateCode, ResidencePostalCode, ResidenceGeoLocationKey)
    VALUES (@employeeid, @Number, @employeeid, @UserOwner, @BranchCode, @Classification, @ServiceArea, @SourceCode, CONVERT(varchar(10), GETDATE(), 101), @SourceComment,
            @FirstName, @LastName, @IsTemporary, @IsCareer, @IsContract, @IsTemptoHire, @Phone, NULLIF(@MobilePhone, ''), @Email,
            @Address, @Address2, @City, @StateCode, @PostalCode, @Place,
            @Address, @Address2, @City, @StateCode, @PostalCode, @Place) -- where he lives, as long as nobody says otherwise
    IF ISNULL(@ServiceArea, '') <> ''
        INSERT INTO EmployeeServiceArea (Employee_ID, Service_Area) VALUES (@employeeid, @ServiceArea)
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE VORIC_EDUCATION @employeeid varchar(8), @SchoolName varchar(50), @EndMonthYear varchar(6) = NULL, @MajorStudy varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'EmployeeEducation', @Key OUTPUT
    INSERT INTO EmployeeEducation (Education_ID, Employee_ID, Institution_Name, End_Date, Major_Study) VALUES (@Key, @employeeid, @SchoolName, @EndMonthYear, @MajorStudy)
END
GO

CREATE PROCEDURE SOVREN_PASTEMPLOYER
    @EmployeeID varchar(8), @EmployerName varchar(50), @JobTitle varchar(50) = NULL, @StartMonthYear varchar(6) = NULL, @EndMonthYear varchar(6) = NULL,
    @JobDescription varchar(4096) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'EmployeePastEmployer', @Key OUTPUT
    INSERT INTO EmployeePastEmployer (Past_Employer_ID, Employee_ID, Company_Name, Job_Title, Start_Date, End_Date, Job_Description)
    VALUES (@Key, @EmployeeID, @EmployerName, @JobTitle, @StartMonthYear, @EndMonthYear, @JobDescription)
END
GO

-- What the import tells at its end. No row: there is no such employee.
CREATE PROCEDURE VORIC_SOVREN_FINALIZE @employee_id varchar(8) AS
SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) + ' (' + Employee_ID + ')' AS Employee FROM EmployeeMaster WHERE Employee_ID = @employee_id
GO

-- --- What the administration keeps for it

CREATE FUNCTION dbo.GRID_LIST_KEYWORDSKILLS_ROWS (@Find varchar(100) = '') RETURNS TABLE AS RETURN
SELECT SKILL.Code, SKILL.Description, (SELECT COUNT(*) FROM IO_CodeKeyword OWN WHERE OWN.SkillCode = SKILL.Code) AS Keywords
FROM IO_Skill SKILL
WHERE CHARINDEX(@Find, SKILL.Code + ' - ' + SKILL.Description) > 0 OR @Find = ''
GO

CREATE FUNCTION dbo.GRID_LIST_IOSKILL_ROWS (@SkillCode varchar(9) = '') RETURNS TABLE AS RETURN
SELECT Keyword FROM IO_CodeKeyword WHERE SkillCode = @SkillCode
GO

-- Without a beginning there would be too many.
CREATE FUNCTION dbo.GRID_LIST_RESUMENAMES_ROWS (@Type char(2) = 'FF', @Start varchar(50) = '') RETURNS TABLE AS RETURN
SELECT Value AS Name, Key_ID FROM ResumeLex WHERE Type = @Type AND @Start <> '' AND LEFT(Value, LEN(@Start)) = @Start
GO

-- Proposals that nobody has approved go after 60 days.
CREATE PROCEDURE VORIC_SKILL_MAP_SELECT @mapstatus char(1) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM SKILLS_DAXTRA_SKILLS WHERE Mapping_Status = 'T' AND Create_Timestamp < DATEADD(day, -60, GETDATE())
    SELECT Daxtra_Code AS daxtra_code, Skill_ID AS skill_id, Description AS description, Mapping_Status AS mapping_status, Create_User AS create_user, Create_Timestamp AS create_timestamp
    FROM SKILLS_DAXTRA_SKILLS WHERE Mapping_Status = @mapstatus ORDER BY 1, 2
END
GO

CREATE PROCEDURE VORIC_SKILL_MAP_UPDATE @daxtra_code varchar(128), @skills_code varchar(9), @new_status char(1), @admin_user_owner varchar(36) AS
UPDATE SKILLS_DAXTRA_SKILLS SET Mapping_Status = @new_status, Create_User = @admin_user_owner WHERE Daxtra_Code = @daxtra_code AND Skill_ID = @skills_code
GO

CREATE PROCEDURE VORIC_SKILL_MAP_DELETE @daxtra_code varchar(128), @skills_code varchar(9), @mapping_status char(1) AS
DELETE FROM SKILLS_DAXTRA_SKILLS WHERE Daxtra_Code = @daxtra_code AND Skill_ID = @skills_code AND Mapping_Status = @mapping_status
GO
