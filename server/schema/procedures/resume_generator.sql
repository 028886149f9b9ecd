-- What an employee's written resume can tell, with what was chosen the last time. Months begin with their year, so that they sort.

CREATE FUNCTION dbo.GRID_SELECT_EMPLOYEE_SKILL_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT '1' AS [Select], SKILL.Description AS [Skill Description], OWN.Years_Experience AS Years, OWN.Comment
FROM EmployeeSkill OWN JOIN IO_Skill SKILL ON SKILL.Code = OWN.Skill_ID
WHERE OWN.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_SELECT_EMPLOYEE_PAST_EMPLOYER_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT IncludeInAutoResume AS [Select], Past_Employer_ID AS [Past Employer ID], Company_Name AS [Company Name], Job_Title AS [Job Title],
       NULLIF(RIGHT(RTRIM(Start_Date), 4) + '-' + LEFT(Start_Date, 2), '-') AS Started, NULLIF(RIGHT(RTRIM(End_Date), 4) + '-' + LEFT(End_Date, 2), '-') AS Ended,
       Job_Description AS [Job Description]
FROM EmployeePastEmployer
WHERE Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_SELECT_EMPLOYEE_EDUCATION_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.IncludeInAutoResume AS [Select], OWN.Education_ID AS [Education ID], OWN.Institution_Name AS Institution, DEGREE.Description AS Degree,
       OWN.Degree AS [Degree Code], OWN.Major_Study AS [Major Study],
       NULLIF(RIGHT(RTRIM(OWN.Start_Date), 4) + '-' + LEFT(OWN.Start_Date, 2), '-') AS Started, NULLIF(RIGHT(RTRIM(OWN.End_Date), 4) + '-' + LEFT(OWN.End_Date, 2), '-') AS Ended
FROM EmployeeEducation OWN LEFT JOIN IO_EducationDegree DEGREE ON DEGREE.Code = OWN.Degree
WHERE OWN.Employee_ID = @Employee_ID
GO

CREATE FUNCTION dbo.GRID_SELECT_EMPLOYEE_CREDENTIAL_ROWS (@Employee_ID char(8)) RETURNS TABLE AS RETURN
SELECT OWN.IncludeInAutoResume AS [Select], OWN.Credential_ID AS [Credential Code], RTRIM(OWN.Credential_ID) + ' - ' + CREDENTIAL.Description AS Credential,
       CONVERT(varchar(10), OWN.IssueDate, 101) AS [Issue Date], CONVERT(varchar(10), OWN.ExpirationDate, 101) AS [Expiration Date]
FROM EmployeeCredentials OWN JOIN IO_Credential CREDENTIAL ON CREDENTIAL.Code = OWN.Credential_ID
WHERE OWN.Employee_ID = @Employee_ID
GO

-- What an office adds to the names that a resume template may hold. Without an employee: the names alone.
CREATE PROCEDURE QOR_GetResumeGeneratorFields @Employee_ID char(8) = NULL AS
SELECT FIELD.Name, CASE FIELD.Name WHEN '$$$BranchName$$$' THEN BRANCH.Branch_Name ELSE BRANCH.Phone END AS Value
FROM (SELECT '$$$BranchName$$$' AS Name UNION ALL SELECT '$$$BranchPhone$$$') FIELD
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = @Employee_ID
     LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = EM.Branch_ID
GO
