-- Lists of employees and of what belongs to them. Each column bears the caption that the grid layout gives it.

-- People with both names in either order, as they are typed: without apostrophes and hyphens.
CREATE VIEW PersonName AS
SELECT 'E' AS Kind, Employee_ID AS ID, Last_Name, First_Name, REPLACE(REPLACE(Last_Name + ' ' + First_Name, '''', ''), '-', ' ') AS LastFirst,
       REPLACE(REPLACE(First_Name + ' ' + Last_Name, '''', ''), '-', ' ') AS FirstLast FROM EmployeeMaster
UNION ALL
SELECT 'T', Contact_ID, Last_Name, First_Name, REPLACE(REPLACE(Last_Name + ' ' + First_Name, '''', ''), '-', ' '),
       REPLACE(REPLACE(First_Name + ' ' + Last_Name, '''', ''), '-', ' ') FROM ContactMaster
GO

-- Employees ('E'), contacts ('T') or both (NULL) by the beginnings of their names: "smi", "smi an", "an smi", "smith, an", "mary ann smi".
-- First names alone count where it is nobody's last name. A letter and its accented forms stand together in the index, so only
-- names that begin with it are looked at closely.
CREATE FUNCTION dbo.PeopleNamed (@Typed varchar(300), @Kind char(1)) RETURNS @Found TABLE (Kind char(1), ID char(8)) AS
BEGIN
    DECLARE @Words varchar(300), @Begins varchar(610), @Letter varchar(1), @Second varchar(1)
    SET @Words = RTRIM(REPLACE(REPLACE(REPLACE(REPLACE(@Typed, '''', ''), '-', ' '), ',', ' '), '  ', ' '))
    SET @Begins = REPLACE(@Words, ' ', '% ') + '%'
    SET @Letter = REPLACE(LEFT(@Words, 1), '%', '')
    SET @Second = CASE WHEN CHARINDEX(' ', @Words) > 0 AND CHARINDEX(',', @Typed) = 0 THEN SUBSTRING(@Words, CHARINDEX(' ', @Words) + 1, 1) END

    INSERT INTO @Found SELECT Kind, ID FROM PersonName
                       WHERE Kind = ISNULL(@Kind, Kind) AND Last_Name BETWEEN @Letter AND @Letter + 'zzz' AND LastFirst COLLATE Latin1_General_CI_AI LIKE @Begins
    IF @Second IS NOT NULL
        INSERT INTO @Found SELECT Kind, ID FROM PersonName
                           WHERE Kind = ISNULL(@Kind, Kind) AND Last_Name BETWEEN @Second AND @Second + 'zzz' AND FirstLast COLLATE Latin1_General_CI_AI LIKE @Begins
    -- By the second of two last names, too, and by what follows an apostrophe: Núñez-O'Brien, O'Fallon.
    INSERT INTO @Found SELECT Kind, ID FROM PersonName
                       WHERE Kind = ISNULL(@Kind, Kind)
                         AND (Last_Name LIKE '%-%' AND SUBSTRING(LastFirst, CHARINDEX('-', REPLACE(Last_Name, '''', '')) + 1, 200) COLLATE Latin1_General_CI_AI LIKE @Begins
                              OR Last_Name LIKE '%''%' AND SUBSTRING(LastFirst, CHARINDEX('''', Last_Name), 200) COLLATE Latin1_General_CI_AI LIKE @Begins)
    IF NOT EXISTS (SELECT * FROM @Found)
        INSERT INTO @Found SELECT Kind, ID FROM PersonName
                           WHERE Kind = ISNULL(@Kind, Kind) AND Last_Name >= '' -- by the index of names
                             AND First_Name BETWEEN @Letter AND @Letter + 'zzz' AND FirstLast COLLATE Latin1_General_CI_AI LIKE @Begins
    RETURN
END
GO

-- By name, the beginning of a mail address or of a phone number, or an employee's ID.
CREATE PROCEDURE GRID_LOOKUP_EMPLOYEE @SortOrder varchar(100), @Find varchar(100) = NULL AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    DECLARE @Phone varchar(100), @Key varchar(100)
    SET @Find = LTRIM(RTRIM(ISNULL(@Find, '')))
    SET @Phone = dbo.typed_phone(@Find)
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)

    -- A number of his own finds him alone, so that nobody pays a stranger; only others begin a telephone number.
    SELECT Employee_ID INTO #Found FROM EmployeeMaster WHERE Employee_ID = @Key
    IF @Find = ''
        INSERT INTO #Found SELECT Employee_ID FROM EmployeeMaster
    ELSE IF @Find LIKE '%_@%' -- pasted from a mail
        INSERT INTO #Found SELECT Employee_ID FROM EmployeeMaster WHERE InternetSMTPEmail LIKE @Find + '%' OR Email_2 LIKE @Find + '%'
    ELSE IF @Phone = ''
        INSERT INTO #Found SELECT ID FROM dbo.PeopleNamed(@Find, 'E')
    ELSE IF NOT EXISTS (SELECT * FROM #Found)
    BEGIN
        INSERT INTO #Found SELECT Employee_ID FROM EmployeeMaster WHERE Phone LIKE @Phone + '%'
                           UNION SELECT Employee_ID FROM EmployeeMaster WHERE MobilePhone LIKE @Phone + '%'
        IF LEN(@Phone) = 7 AND NOT EXISTS (SELECT * FROM #Found) -- without the area code
            INSERT INTO #Found SELECT Employee_ID FROM EmployeeMaster WHERE Phone LIKE '___' + @Phone OR MobilePhone LIKE '___' + @Phone
    END

    SELECT '0' AS [Select],
           RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
           EM.City + ', ' + EM.StateCode AS City,
           EM.Status,
           EM.Phone,
           CASE WHEN EM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
           CASE WHEN EM.MobilePhone <> '' AND EM.SMSCarrier <> '' THEN '0' ELSE '' END AS [SMS ?],
           EM.Specialty,
           EM.Branch_ID AS Branch,
           CASE WHEN EM.Assignment_Active_Count > 0 THEN 'Yes' ELSE '' END AS [On Assignment],
           CASE WHEN EM.Assignment_Active_SoftBooked_Count > 0 THEN 'Yes' ELSE '' END AS [Soft Booked],
           EM.CALC_Estimated_End AS [Estimated End],
           EM.UserOwner AS Owner,
           EM.InternetSMTPEmail AS [Email Address],
           CASE WHEN PR.Employee_ID IS NULL THEN '0' ELSE '1' END AS Payroll,
           CASE WHEN EM.MobilePhone <> '' THEN RTRIM(EM.MobilePhone) + '@' + RTRIM(CARRIER.DomainName) ELSE '' END AS [SMS Address],
           EM.MobilePhone AS Cell,
           EM.Classification,
           EM.Employee_ID AS [Employee ID],
           EM.Employee_ID AS [Employee Key]
    INTO #Grid
    FROM EmployeeMaster EM
         LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = EM.Employee_ID
         LEFT JOIN CodeSMSCarrier CARRIER ON CARRIER.Code = EM.SMSCarrier
    WHERE EM.Employee_ID IN (SELECT Employee_ID FROM #Found)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_LOOKUP_HOTLIST_ROWS (@Criteria varchar(50) = NULL) RETURNS TABLE AS RETURN
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
       EM.HotDate AS [Hot Date],
       EM.HotComment AS Reason,
       EM.Specialty,
       EM.Phone,
       EM.MobilePhone AS Cell,
       CONCAT_WS(', ', EM.City, EM.StateCode) AS City,
       EM.Branch_ID AS Branch,
       EM.UserOwner AS Owner,
       AVAILABLE.First_Date_Available AS Available,
       AVAILABLE.Wage_Required AS Wage,
       CASE WHEN EM.HotDate > GETDATE() THEN 0 ELSE DATEDIFF(day, EM.HotDate, GETDATE()) END AS Days, -- a workstation's day may begin first
       EM.Status,
       EM.Employee_ID AS [Employee ID]
FROM EmployeeMaster EM LEFT JOIN EmployeeAvailability AVAILABLE ON AVAILABLE.Employee_ID = EM.Employee_ID
WHERE EM.HotDate IS NOT NULL AND dbo.MaySee('EM02') = 1
GO

CREATE PROCEDURE GRID_LOOKUP_BIO @SortOrder varchar(100), @Find varchar(100) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key varchar(100)
    SET @Key = dbo.typed_key(@Find)
    SET @Find = dbo.typed_text(@Find)
    SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
           CASE WHEN BIO.BIO_Text <> '' THEN 'Yes' ELSE '' END AS Biography,
           BIO.OkToPublishBio AS [Publish Biography],
           BIO.OkToPublishPicture AS [Publish Picture],
           BIO.BIO_Picture_Name AS Picture,
           BIO.OkToPublishBio AS [Stored Biography],
           BIO.OkToPublishPicture AS [Stored Picture],
           EM.Status,
           EM.Employee_ID AS [Employee ID]
    INTO #Grid
    FROM EmployeeMaster EM, Biography BIO
    WHERE BIO.Employee_ID = EM.Employee_ID
      AND (ISNULL(@Find, '') = '' OR EM.Last_Name LIKE @Find + '%' OR EM.Employee_ID = @Key
           OR RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) LIKE @Find + '%'
           OR RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) LIKE REPLACE(REPLACE(REPLACE(@Find, ', ', ' '), ',', ' '), ' ', '%, ') + '%')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE FUNCTION dbo.GRID_vwEmployeeSkill_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT HAVING_SKILL.Skill_ID AS [Skill ID],
       SKILL.Description AS [Skill Description],
       HAVING_SKILL.Years_Experience AS Years,
       CASE WHEN HAVING_SKILL.Actual_Job_Experience = 1 THEN 'Yes' ELSE '' END AS AJE,
       CONCAT_WS(' - ', HAVING_SKILL.Confidence, CONFIDENCE.Description) AS Confidence,
       HAVING_SKILL.Comment
FROM EmployeeSkill HAVING_SKILL
     LEFT JOIN IO_Skill SKILL ON SKILL.Code = HAVING_SKILL.Skill_ID
     LEFT JOIN IO_SkillConfidence CONFIDENCE ON CONFIDENCE.Code = HAVING_SKILL.Confidence
WHERE HAVING_SKILL.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeDOT_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.EmployeeDOT_ID AS [Employee DOT ID],
       OWN.DOT_Code AS [DOT Code],
       DOT.DOT_Title AS [DOT Description],
       OWN.Industry_Code AS [Industry Code],
       INDUSTRY.Description AS [Industry Description],
       OWN.Years_Experience AS Years,
       CONCAT_WS(' - ', OWN.Confidence, CONFIDENCE.Description) AS Confidence,
       OWN.Comment
FROM EmployeeDOT OWN
     LEFT JOIN IO_DOTCode DOT ON DOT.DOT_Code = OWN.DOT_Code
     LEFT JOIN IO_IndustryCode INDUSTRY ON INDUSTRY.Code = OWN.Industry_Code
     LEFT JOIN IO_SkillConfidence CONFIDENCE ON CONFIDENCE.Code = OWN.Confidence
WHERE OWN.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeEducation_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT EDUCATION.Institution_Name AS Institution,
       DEGREE.Description AS Degree,
       EDUCATION.Major_Study AS Major,
       dbo.year_month(EDUCATION.Start_Date) AS Start,
       dbo.year_month(EDUCATION.End_Date) AS [End],
       EDUCATION.Reference_Check AS Checked,
       EDUCATION.Education_ID AS [Education ID]
FROM EmployeeEducation EDUCATION LEFT JOIN IO_EducationDegree DEGREE ON DEGREE.Code = EDUCATION.Degree
WHERE EDUCATION.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeePastEmployer_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT Company_Name AS [Company Name],
       Job_Title AS [Job Title],
       dbo.year_month(Start_Date) AS Start,
       dbo.year_month(End_Date) AS [End],
       Phone,
       Supervisor_Name AS Supervisor,
       Hourly_End_Pay AS [Last Pay],
       Reference_Check AS Checked,
       Past_Employer_ID AS [Past Employer ID]
FROM EmployeePastEmployer
WHERE Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeCredential_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.Credential_ID AS [Credential Code],
       CREDENTIAL.Description AS Credential,
       OWN.IssueDate AS Issued,
       OWN.ExpirationDate AS Expires,
       CASE WHEN OWN.ExpirationDate < CONVERT(varchar(10), GETDATE(), 101) THEN 'Yes' ELSE '' END AS Expired,
       OWN.RestrictAssignmentIfExpired AS [Restrict],
       OWN.Comment,
       OWN.Credential_ID AS [Credential Key]
FROM EmployeeCredentials OWN LEFT JOIN IO_Credential CREDENTIAL ON CREDENTIAL.Code = OWN.Credential_ID
WHERE OWN.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeRequirements_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT REQUIREMENT.Description AS Requirement,
       OWN.Date_Met AS Met,
       OWN.Comment,
       OWN.Assignment_Requirement AS [Requirement Key]
FROM EmployeeAssignmentRequirements OWN LEFT JOIN IO_AssignmentRequirements REQUIREMENT ON REQUIREMENT.Code = OWN.Assignment_Requirement
WHERE OWN.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeAssignment_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT CASE WHEN OA.IsOpen = 1 THEN 'Yes' ELSE '' END AS Active,
       CM.Customer_Name AS [Customer Name],
       OM.Position_Title AS Position,
       OA.Start_DateTime AS Start,
       OA.End_Estimate_Date AS [Estimated End],
       OA.End_Actual_Date AS [End],
       REASON.Description AS Reason,
       OA.RateRGPay AS [Pay Rate],
       OA.IsBookedSoft AS [Soft Booked],
       OA.Order_ID AS [Order ID],
       OA.Assignment_ID AS [Assignment ID]
FROM AssignmentToday OA
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN IO_TerminationCode REASON ON REASON.Code = OA.End_Actual_Reason
WHERE OA.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeOrderCareer_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS [Customer Name],
       OM.Position_Title AS Position,
       CAREER.StartDate AS Start,
       CAREER.SalaryAccepted AS Salary,
       CAREER.ActualFee AS Fee,
       OM.Order_ID AS [Order ID]
FROM OrderCareer CAREER, OrderMaster OM, CustomerMaster CM
WHERE CAREER.Employee_ID = @Employee_ID
  AND OM.Order_ID = CAREER.Order_ID
  AND CM.Customer_ID = OM.Customer_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeTargetSkill_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS [Customer Name],
       DIVISION.Division_Name AS [Division Name],
       SKILL.Description AS Skill,
       TARGET.Comment,
       TARGET.Target_Skill_ID AS [Target Skill ID]
FROM DivisionTargetSkill TARGET, DivisionMaster DIVISION, CustomerMaster CM, IO_Skill SKILL
WHERE TARGET.Skill_ID IN (SELECT Skill_ID FROM EmployeeSkill WHERE Employee_ID = @Employee_ID)
  AND DIVISION.Division_ID = TARGET.Division_ID
  AND CM.Customer_ID = DIVISION.Customer_ID
  AND SKILL.Code = TARGET.Skill_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeTargetDOT_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS [Customer Name],
       DIVISION.Division_Name AS [Division Name],
       DOT.DOT_Title AS Occupation,
       TARGET.Comment,
       TARGET.Target_DOT_ID AS [Target DOT ID]
FROM DivisionTargetDOT TARGET, DivisionMaster DIVISION, CustomerMaster CM, IO_DOTCode DOT
WHERE TARGET.DOT_Code IN (SELECT DOT_Code FROM EmployeeDOT WHERE Employee_ID = @Employee_ID)
  AND DIVISION.Division_ID = TARGET.Division_ID
  AND CM.Customer_ID = DIVISION.Customer_ID
  AND DOT.DOT_Code = TARGET.DOT_Code
GO

CREATE FUNCTION dbo.GRID_vwEmployeeZentraMATCH_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT SEARCHES.ZentraMATCHDescription AS Match,
       RESPONSE.State AS Response,
       OM.Start_DateTime AS Start,
       DETAIL.PercentMatch AS [Percent],
       OM.Position_Title AS Position,
       CM.Customer_Name AS [Customer Name],
       OM.Order_ID AS [Order ID]
FROM ZMDetail DETAIL
     INNER JOIN ZentraMATCHSearches SEARCHES ON SEARCHES.ZentraMATCHKey = DETAIL.ZentraMATCHKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = SEARCHES.OrderKey
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN ZMResponse RESPONSE ON RESPONSE.ZentraMATCHKey = DETAIL.ZentraMATCHKey AND RESPONSE.Employee_ID = DETAIL.Employee_ID
WHERE DETAIL.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeMerit_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Employee Name], [Customer Name], Appraised, Sent, Score, Rating, [Merit ID]
FROM MeritOfAssignment WHERE Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwEmployeeSatisfaction_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Customer Name], [Employee Name], Appraised, Sent, Score, Rating, [Satisfaction ID]
FROM SatisfactionOfAssignment WHERE Employee_ID = @Employee_ID
GO
