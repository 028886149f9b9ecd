-- An employee at a glance: each value of the answer is one line of text.
CREATE PROCEDURE QORZM_CAREER_QUICKVIEW @Topic varchar(30), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    IF @Topic = 'Chunky'
        SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ', ' + ISNULL(KIND.Description, 'not classified')
               + ISNULL(CHAR(10) + NULLIF(dbo.fmt_phone(EM.Phone), ''), '') + ISNULL(CHAR(10) + NULLIF(EM.InternetSMTPEmail, ''), '')
               + ISNULL(CHAR(10) + (SELECT Told FROM WhenAvailable TOLD WHERE TOLD.Employee_ID = EM.Employee_ID), '')
               + ISNULL(CHAR(10) + 'Wants $' + CONVERT(varchar(12), NULLIF(FREE.WageDesired, 0)) + ' an hour', '') AS Who, -- without gaps
               CONVERT(varchar(10), EM.Assignment_Total_Count) + CASE EM.Assignment_Total_Count WHEN 1 THEN ' assignment, ' ELSE ' assignments, ' END + CONVERT(varchar(10), EM.Assignment_Active_Count) + ' of them open' AS Assignments
        FROM EmployeeMaster EM
             LEFT JOIN CodeEmployeeClassification KIND ON KIND.Code = EM.Classification
             LEFT JOIN EmployeeAvailability FREE ON FREE.Employee_ID = EM.Employee_ID
        WHERE EM.Employee_ID = @Employee_ID
    IF @Topic = 'Interview'
        SELECT QUESTION.Question_Short + ':' AS Question, OWN.Answer_Text, '' AS Space
        FROM EmployeeInterview OWN, CFG_EmployeeInterview QUESTION
        WHERE OWN.Employee_ID = @Employee_ID AND QUESTION.Question_ID = OWN.Question_ID
        ORDER BY QUESTION.Category, QUESTION.Sequence
    IF @Topic = 'Interview Summary'
        SELECT CONVERT(varchar(10), OWN.Interview_DateTime, 101) + ISNULL(' ' + OWN.Interview_User, '') AS Held, 'Communication: ' + SPOKEN.Description AS Communication,
               'Composure: ' + CALM.Description AS Composure, 'Speech: ' + VOICE.Description AS Speech, OWN.Comment
        FROM EmployeeInterviewSummary OWN
             LEFT JOIN IO_InterviewCommunication SPOKEN ON SPOKEN.Code = OWN.Communication
             LEFT JOIN IO_InterviewComposure CALM ON CALM.Code = OWN.Composure
             LEFT JOIN IO_InterviewSpeech VOICE ON VOICE.Code = OWN.Speech
        WHERE OWN.Employee_ID = @Employee_ID
    IF @Topic = 'Skill'
        SELECT SKILL.Description + dbo.counted(OWN.Years_Experience, 'year') AS Skill
        FROM EmployeeSkill OWN, IO_Skill SKILL WHERE OWN.Employee_ID = @Employee_ID AND SKILL.Code = OWN.Skill_ID ORDER BY SKILL.Description
    IF @Topic = 'TestScore'
    BEGIN
        DECLARE @Place int, @Number varchar(2)
        CREATE TABLE #Score (Place int, Score varchar(310))
        SET @Place = 1
        WHILE @Place <= 50
        BEGIN
            SET @Number = @Place
            EXECUTE ('INSERT INTO #Score SELECT ' + @Number + ', ISNULL(Test_UD_' + @Number + ', ''Test ' + @Number + ''') + '': '' + Score_' + @Number
                     + ' FROM EmployeeTestScore, CFG_Domain WHERE Score_' + @Number + ' <> '''' AND Employee_ID = ''' + @Employee_ID + '''')
            SET @Place = @Place + 1
        END
        SELECT Score FROM #Score ORDER BY Place
    END
    IF @Topic = 'History'
        SELECT TOP 50 CONVERT(varchar(10), H.Actual_DateTime, 101) + ' ' + ISNULL(H.Actual_User, '') + ', ' + ISNULL(EVENT.Description, '') AS Heading,
               COALESCE(NULLIF(H.Comment, ''), H.InternetSMTPSubject) AS Comment, '' AS Space
        FROM ReadableHistory H LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
        WHERE H.Employee_ID = @Employee_ID ORDER BY H.Actual_DateTime DESC
    IF @Topic = 'Assignment'
        SELECT CONVERT(varchar(10), OA.Start_DateTime, 101) + ' to ' + ISNULL(CONVERT(varchar(10), OA.End_Actual_Date, 101), 'now') + ': ' + ISNULL(OM.Position_Title + ' at ', '') + CM.Customer_Name AS Assignment
        FROM OrderAssignment OA, OrderMaster OM, CustomerMaster CM
        WHERE OA.Employee_ID = @Employee_ID AND OM.Order_ID = OA.Order_ID AND CM.Customer_ID = OM.Customer_ID ORDER BY OA.Start_DateTime DESC
    IF @Topic = 'Merit'
        SELECT CONVERT(varchar(10), Appraised, 101) + ' ' + [Customer Name] + ': ' + CONVERT(varchar(10), Score) + '%, ' + Rating AS Merit
        FROM MeritOfAssignment WHERE Employee_ID = @Employee_ID ORDER BY Appraised DESC
    IF @Topic = 'Education'
        SELECT ISNULL(DEGREE.Description + ', ', '') + ISNULL(OWN.Institution_Name, '') + ISNULL(' (' + RIGHT(OWN.End_Date, 4) + ')', '') AS Education
        FROM EmployeeEducation OWN LEFT JOIN IO_EducationDegree DEGREE ON DEGREE.Code = OWN.Degree WHERE OWN.Employee_ID = @Employee_ID ORDER BY ISNULL(dbo.year_month(OWN.End_Date), '9') DESC, dbo.year_month(OWN.Start_Date) DESC
    IF @Topic = 'Emppemp'
        SELECT ISNULL(Job_Title + ' at ', '') + Company_Name AS Job, ISNULL(STUFF(Start_Date, 3, 0, '/'), '') + ' to ' + ISNULL(STUFF(End_Date, 3, 0, '/'), 'now') AS Time, Job_Description, '' AS Space
        FROM EmployeePastEmployer WHERE Employee_ID = @Employee_ID ORDER BY ISNULL(dbo.year_month(End_Date), '9') DESC, dbo.year_month(Start_Date) DESC
    IF @Topic = 'Credentials'
        SELECT KIND.Description + ISNULL(', valid until ' + CONVERT(varchar(10), OWN.ExpirationDate, 101), '') AS Credential
        FROM EmployeeCredentials OWN, IO_Credential KIND WHERE OWN.Employee_ID = @Employee_ID AND KIND.Code = OWN.Credential_ID
    IF @Topic = 'Assignment Requirements'
        SELECT KIND.Description + ISNULL(', met on ' + CONVERT(varchar(10), OWN.Date_Met, 101), ', not met yet') AS Requirement
        FROM EmployeeAssignmentRequirements OWN, IO_AssignmentRequirements KIND WHERE OWN.Employee_ID = @Employee_ID AND KIND.Code = OWN.Assignment_Requirement
END
GO
