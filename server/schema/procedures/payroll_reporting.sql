-- What outside services are told about people and their pay: for taxes, unemployment claims, tax credits and health plans.

CREATE PROCEDURE PR_GREENSHADES_OPTIONS_SELECT @code varchar(15), @file_extension varchar(8) = NULL, @filename_prefix varchar(40) = NULL,
                                               @filename_suffix varchar(40) = NULL, @description varchar(50) = NULL AS
SELECT Code, File_Extension, File_Name_Prefix, File_Name_Suffix, Description FROM PR_GREENSHADES_OPTION WHERE Code = @code
GO

-- What a valid check says of its work: hours, and the pay that is taxed.
CREATE VIEW WorkOnCheck AS
SELECT CHK.PRHistoryKey, CHK.EmployeeKey, CHK.PRTaxGroupKey, CHK.BranchKey, CHK.CheckDate, EARN.StateUC, EARN.WeekEnding,
       CASE WHEN EARN.EarningsType IN ('RG', 'OT', 'DT') THEN EARN.Units ELSE 0 END AS Hours,
       CASE EARN.EarningsType WHEN 'EX' THEN 0 ELSE EARN.Amount END AS Wages
FROM PRHist CHK INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey
WHERE CHK.VoidDateTime IS NULL
GO

-- An XML file, line by line: companies, their people, and each tax with what both sides owe.
CREATE PROCEDURE PR_GREENSHADES @First datetime, @Last datetime, @Type varchar(15) = NULL WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SELECT PRTaxGroupKey AS Company, EmployeeKey AS Person, SUM(Wages) AS Wages INTO #Paid
    FROM WorkOnCheck WHERE (@First IS NULL OR CheckDate >= @First) AND (@Last IS NULL OR CheckDate < @Last + 1) GROUP BY PRTaxGroupKey, EmployeeKey
    SELECT CHK.PRTaxGroupKey AS Company, CHK.EmployeeKey AS Person, DED.DeductionKey AS Tax, SUM(CASE DED.Responsible WHEN 'E' THEN DED.Amount ELSE 0 END) AS Withheld,
           SUM(CASE DED.Responsible WHEN 'M' THEN DED.Amount ELSE 0 END) AS Owed
    INTO #Tax
    FROM PRHist CHK
         INNER JOIN PRHistDed DED ON DED.PRHistoryKey = CHK.PRHistoryKey
         INNER JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = DED.DeductionKey AND LEFT(KIND.Classification, 1) IN ('F', 'S', 'L')
    WHERE CHK.VoidDateTime IS NULL AND (@First IS NULL OR CHK.CheckDate >= @First) AND (@Last IS NULL OR CHK.CheckDate < @Last + 1)
    GROUP BY CHK.PRTaxGroupKey, CHK.EmployeeKey, DED.DeductionKey
    SELECT Line
    FROM (SELECT 1 AS Part, '' AS Company, 1 AS Place, '' AS Person, 1 AS Step, '' AS Tax, '<?xml version="1.0" encoding="UTF-8"?>' AS Line
          UNION ALL SELECT 2, '', 1, '', 1, '', '<PayrollTaxes from="' + ISNULL(CONVERT(varchar(10), @First, 120), '') + '" to="' + ISNULL(CONVERT(varchar(10), @Last, 120), '') + '">'
          UNION ALL SELECT 3, PRTaxGroupKey, 1, '', 1, '', '<Company key="' + dbo.xml_text(PRTaxGroupKey) + '" name="' + dbo.xml_text(CompanyName1) + '">'
                    FROM PR_TAX_GROUP WHERE PRTaxGroupKey IN (SELECT Company FROM #Paid)
          UNION ALL SELECT 3, PAID.Company, 2, PAID.Person, 1, '', '<Employee ssn="' + dbo.xml_text(PR.SocialSecurityNumber) + '" last="' + dbo.xml_text(EM.Last_Name)
                           + '" first="' + dbo.xml_text(EM.First_Name) + '" wages="' + CONVERT(varchar(20), PAID.Wages) + '">'
                    FROM #Paid PAID INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PAID.Person LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = PAID.Person
          UNION ALL SELECT 3, Company, 2, Person, 2, Tax, '<Tax code="' + dbo.xml_text(Tax) + '" employee="' + CONVERT(varchar(20), Withheld) + '" employer="' + CONVERT(varchar(20), Owed) + '"/>' FROM #Tax
          UNION ALL SELECT 3, Company, 2, Person, 3, '', '</Employee>' FROM #Paid
          UNION ALL SELECT DISTINCT 3, Company, 3, '', 1, '', '</Company>' FROM #Paid
          UNION ALL SELECT 4, '', 1, '', 1, '', '</PayrollTaxes>') LINES
    ORDER BY Part, Company, Place, Person, Step, Tax
END
GO

-- For unemployment claims (TALXUC) one line for each state that insures a person, for tax credits one for each person. With heads
-- the first line names the columns.
CREATE PROCEDURE TALX_PREPARE_UC_FILE @First datetime, @Last datetime, @Type varchar(15), @WithHeads bit WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SELECT PRTaxGroupKey AS Company, EmployeeKey AS Person, CASE @Type WHEN 'TALXUC' THEN StateUC ELSE '' END AS State,
           SUM(Hours) AS Hours, SUM(Wages) AS Wages, MAX(WeekEnding) AS LastWeek
    INTO #Paid
    FROM WorkOnCheck WHERE (@First IS NULL OR CheckDate >= @First) AND (@Last IS NULL OR CheckDate < @Last + 1)
    GROUP BY PRTaxGroupKey, EmployeeKey, CASE @Type WHEN 'TALXUC' THEN StateUC ELSE '' END
    SELECT SSN, LastName, FirstName, BirthDate, HireDate, LastWeek, State, Hours, Wages, Company
    FROM (SELECT 0 AS Place, 'SSN' AS SSN, 'Last Name' AS LastName, 'First Name' AS FirstName, 'Birth Date' AS BirthDate, 'Hire Date' AS HireDate,
                 'Last Week' AS LastWeek, 'State' AS State, 'Hours' AS Hours, 'Wages' AS Wages, 'Company' AS Company
          WHERE @WithHeads = 1
          UNION ALL
          SELECT 1, PR.SocialSecurityNumber, EM.Last_Name, EM.First_Name, CONVERT(varchar(10), PR.BirthDate, 101), CONVERT(varchar(10), PR.HireDate, 101),
                 CONVERT(varchar(10), PAID.LastWeek, 101), PAID.State, CONVERT(varchar(20), CONVERT(money, PAID.Hours)), CONVERT(varchar(20), PAID.Wages), PAID.Company
          FROM #Paid PAID INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PAID.Person LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = PAID.Person) LINES
    ORDER BY Place, Company, LastName, FirstName, SSN, State
END
GO

-- The tax groups that have paid somebody, or the people of one of them ('(ALL)': of all) with what their health plan took. The file of
-- minimum essential coverage counts the deductions that the office has named for it. Location type B sorts people by branch.
CREATE PROCEDURE QORDYN_EssentialStaffCare @First datetime, @Last datetime, @LocationType varchar(15), @OnlyGroups bit, @TaxGroup varchar(15), @IsMEC bit WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF @OnlyGroups = 1
    BEGIN
        SELECT DISTINCT PRTaxGroupKey FROM WorkOnCheck
        WHERE (@First IS NULL OR CheckDate >= @First) AND (@Last IS NULL OR CheckDate < @Last + 1) AND (@TaxGroup = '(ALL)' OR PRTaxGroupKey = @TaxGroup)
        ORDER BY PRTaxGroupKey
        RETURN
    END
    DECLARE @Codes varchar(1000)
    SELECT @Codes = ',' + REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(ValueString, ' ', ''), ';', ','), '/', ','), '|', ','), '-', ',') + ',' FROM QORSysConfig WHERE ConfigKey = 'Calvane\EssentialStaffCare\MEC_DeductionCodes'
    SELECT CASE @LocationType WHEN 'B' THEN BranchKey ELSE PRTaxGroupKey END AS Location, EmployeeKey AS Person, SUM(Hours) AS Hours, SUM(Wages) AS Wages,
           MAX(CheckDate) AS LastCheck
    INTO #Paid
    FROM WorkOnCheck
    WHERE (@First IS NULL OR CheckDate >= @First) AND (@Last IS NULL OR CheckDate < @Last + 1) AND (@TaxGroup = '(ALL)' OR PRTaxGroupKey = @TaxGroup)
    GROUP BY CASE @LocationType WHEN 'B' THEN BranchKey ELSE PRTaxGroupKey END, EmployeeKey
    SELECT CASE @LocationType WHEN 'B' THEN CHK.BranchKey ELSE CHK.PRTaxGroupKey END AS Location, CHK.EmployeeKey AS Person, SUM(DED.Amount) AS Amount
    INTO #Taken
    FROM PRHist CHK
         INNER JOIN PRHistDed DED ON DED.PRHistoryKey = CHK.PRHistoryKey AND DED.Responsible = 'E'
         INNER JOIN PR_DEDUCTION KIND ON KIND.DeductionKey = DED.DeductionKey
    WHERE CHK.VoidDateTime IS NULL AND (@First IS NULL OR CHK.CheckDate >= @First) AND (@Last IS NULL OR CHK.CheckDate < @Last + 1)
      AND (@TaxGroup = '(ALL)' OR CHK.PRTaxGroupKey = @TaxGroup)
      AND (@IsMEC = 0 AND KIND.Is_Healthcare_Deduction = 1 OR @IsMEC = 1 AND CHARINDEX(',' + DED.DeductionKey + ',', @Codes) > 0)
    GROUP BY CASE @LocationType WHEN 'B' THEN CHK.BranchKey ELSE CHK.PRTaxGroupKey END, CHK.EmployeeKey
    SELECT PAID.Location, PR.SocialSecurityNumber, EM.Last_Name, EM.First_Name, CONVERT(varchar(10), PR.BirthDate, 101) AS BirthDate, PR.Gender,
           EM.Address1, EM.City, EM.StateCode, EM.PostalCode, EM.Phone, CONVERT(varchar(10), PR.HireDate, 101) AS HireDate,
           CONVERT(varchar(10), PAID.LastCheck, 101) AS LastCheck, CONVERT(money, PAID.Hours) AS Hours, PAID.Wages, ISNULL(TAKEN.Amount, 0) AS Deducted
    FROM #Paid PAID
         INNER JOIN EmployeeMaster EM ON EM.Employee_ID = PAID.Person
         LEFT JOIN EmployeePRMaster PR ON PR.Employee_ID = PAID.Person
         LEFT JOIN #Taken TAKEN ON TAKEN.Location = PAID.Location AND TAKEN.Person = PAID.Person
    ORDER BY PAID.Location, EM.Last_Name, EM.First_Name, EM.Employee_ID
END
GO
