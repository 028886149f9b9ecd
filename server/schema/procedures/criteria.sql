-- What searches and matches ask of the server.

-- The columns that the criterion editor offers. It finds them by position. What orders ask for most stands first: who lives
-- near, and among calendars who is free on certain days.
CREATE PROCEDURE QORZM_ZMCOLUMN_SELECT @Order_ID varchar(8), @HideDOT int AS
SELECT ColumnKey, Category, Label, SearchColumn, SearchTable, SearchClause, SearchDataType, SearchIOTable, JoinClause,
       NULL AS F9, NULL AS F10, NULL AS F11, NULL AS F12, Viewable, IsBetweenDriven, NULL AS F15, SecondCriteriaBetweenDriven
FROM ZMColumn
WHERE (@HideDOT = 0 OR SearchDataType <> 'DOTCode')
  AND (ISNULL(@Order_ID, '') <> '' OR ColumnKey NOT IN (126, 172, 265, 266, 281, 315))
ORDER BY CASE Category WHEN 'Employee' THEN 0 ELSE 1 END, Category, CASE WHEN ColumnKey IN (70, 281) THEN 0 ELSE 1 END, Label, ColumnKey
GO

-- The values of the columns A to C for all candidates of a match. Only what has changed is written: lists are opened often.
CREATE PROCEDURE EW_ZM_ChangeColumn @ZentraMATCHKey char(8), @Unused1 varchar(50) = NULL, @Unused2 varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Number int, @Statement varchar(max)
    CREATE TABLE #Value (Employee_ID char(8) COLLATE DATABASE_DEFAULT, Column_Number int, Value varchar(255) COLLATE DATABASE_DEFAULT, PRIMARY KEY (Employee_ID, Column_Number))
    SET @Number = 1
    WHILE @Number <= 3
    BEGIN
        SET @Statement = NULL
        SELECT @Statement = 'INSERT INTO #Value (Employee_ID, Column_Number, Value) SELECT Employee_ID, '
               + CONVERT(varchar(1), @Number) + ', (SELECT ' + ResultExpression + ' FROM ' + SearchTable + ' WHERE '
               + REPLACE(SearchClause, '#ZMDetailTemp', 'ZMDetail') + CASE WHEN ISNULL(JoinClause, '') = '' THEN '' ELSE ' AND ' + JoinClause END
               + ') FROM ZMDetail WHERE ZentraMATCHKey = ''' + @ZentraMATCHKey + ''''
        FROM ZMColumnMaster CHOSEN, ZMColumn
        WHERE CHOSEN.ZentraMATCHKey = @ZentraMATCHKey AND CHOSEN.Column_Number = @Number AND ZMColumn.ColumnKey = CHOSEN.ColumnKey AND Viewable > 0
        IF @Statement IS NOT NULL EXECUTE (@Statement)
        SET @Number = @Number + 1
    END
    DELETE FROM ZMColumnData
    WHERE ZentraMATCHKey = @ZentraMATCHKey
      AND NOT EXISTS (SELECT * FROM #Value V WHERE V.Employee_ID = ZMColumnData.Employee_ID AND V.Column_Number = ZMColumnData.Column_Number
                                               AND ISNULL(V.Value, '') = ISNULL(ZMColumnData.Value, ''))
    INSERT INTO ZMColumnData (ZentraMATCHKey, Employee_ID, Column_Number, Value)
    SELECT @ZentraMATCHKey, Employee_ID, Column_Number, Value FROM #Value V
    WHERE NOT EXISTS (SELECT * FROM ZMColumnData D WHERE D.ZentraMATCHKey = @ZentraMATCHKey AND D.Employee_ID = V.Employee_ID AND D.Column_Number = V.Column_Number)
END
GO

-- One row for each degree, in the order of the arguments.
CREATE PROCEDURE QORSYS_GetDegreeWeight @First varchar(15), @Second varchar(15) = '' AS
SELECT Degree_Weight FROM (SELECT 1 AS Place, Degree_Weight FROM IO_EducationDegree WHERE Code = @First
                           UNION ALL SELECT 2, Degree_Weight FROM IO_EducationDegree WHERE Code = @Second AND @Second <> '') AS WEIGHTS
ORDER BY Place
GO

CREATE PROCEDURE QORSYS_GetIndustryCodeRangeEnd @Code varchar(4) AS
SELECT ISNULL(MAX(Code), @Code) FROM IO_IndustryCode WHERE Code LIKE @Code + '%'
GO

-- RADIUS on the columns 70 and 189: keeps who lives within the miles of a postal code. Called by QORZM_EXECUTE_SPECIALCRITERIA.
CREATE PROCEDURE ZM_KEEP_WITHIN_RADIUS @ColumnKey int, @Miles float, @PostalCode varchar(6) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Latitude float, @Longitude float
    SELECT @Latitude = AVG(Latitude), @Longitude = AVG(Longitude) FROM CodeGeoLocation WHERE PostalCode = @PostalCode
    DELETE FROM #ZMDetailTemp
    WHERE Employee_ID NOT IN
          (SELECT EM.Employee_ID
           FROM EmployeeMaster EM, CodeGeoLocation PLACE
           WHERE PLACE.GeoLocationKey = CASE @ColumnKey WHEN 70 THEN EM.GeoLocationKey ELSE EM.ResidenceGeoLocationKey END
             AND SQUARE(69.1 * (PLACE.Latitude - @Latitude)) + SQUARE(69.1 * (PLACE.Longitude - @Longitude) * COS(@Latitude / 57.3)) <= SQUARE(@Miles))
END
GO

-- Who has worked fewer hours than asked for in the first weeks after he was hired.
CREATE PROCEDURE ZM_KEEP_WAITING_PERIOD @ZentraMATCHKey varchar(8) AS
DELETE FROM #ZMDetailTemp
WHERE EXISTS (SELECT * FROM ZMCriteriaACAWaitingPeriodSearch WHERE ZentraMATCHKey = @ZentraMATCHKey)
  AND Employee_ID NOT IN
      (SELECT HIRED.Employee_ID
       FROM ZMCriteriaACAWaitingPeriodSearch ASKED
            INNER JOIN HEALTHCARE_EMPLOYEE_SUMMARIES HIRED ON HIRED.Tax_Group = ASKED.PRTaxGroupKey AND HIRED.ACA_Classification = ASKED.ACAClassification
       WHERE ASKED.ZentraMATCHKey = @ZentraMATCHKey AND HIRED.ACA_Report_Period = 'T' AND HIRED.IsCombinedTaxGroups = 0
         AND (ASKED.ACAHireDateRangeLower IS NULL OR HIRED.ACA_Hire_Date >= ASKED.ACAHireDateRangeLower)
         AND (ASKED.ACAHireDateRangeUpper IS NULL OR HIRED.ACA_Hire_Date < DATEADD(day, 1, ASKED.ACAHireDateRangeUpper))
         AND ASKED.NumOfHours > (SELECT ISNULL(SUM(EARN.Units), 0)
                                 FROM PRHist CHK INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey
                                 WHERE CHK.EmployeeKey = HIRED.Employee_ID AND CHK.PRTaxGroupKey = HIRED.Tax_Group AND CHK.VoidDateTime IS NULL
                                   AND EARN.EarningsType IN ('RG', 'OT', 'DT') AND EARN.WeekEnding >= HIRED.ACA_Hire_Date
                                   AND EARN.WeekEnding < DATEADD(week, ASKED.NumOfWeeks, HIRED.ACA_Hire_Date)))
GO

-- Who has such a balance of a plan, and no work since more than so many days.
CREATE PROCEDURE ZM_KEEP_ELIGIBLE @ZentraMATCHKey varchar(8) AS
DELETE FROM #ZMDetailTemp
WHERE EXISTS (SELECT * FROM ZMCriteriaEligibilityReportSearch WHERE ZentraMATCHKey = @ZentraMATCHKey)
  AND Employee_ID NOT IN
      (SELECT PLANNED.EmployeeKey
       FROM ZMCriteriaEligibilityReportSearch ASKED
            INNER JOIN (SELECT EmployeeKey, BranchKey, PlanType, PlanCode, SUM(EarnedAmount) AS Balance
                        FROM PRVacSic GROUP BY EmployeeKey, BranchKey, PlanType, PlanCode) PLANNED
                       ON PLANNED.BranchKey = ASKED.BranchKey AND PLANNED.PlanType = ASKED.PlanType AND PLANNED.PlanCode = ASKED.PlanCode
       WHERE ASKED.ZentraMATCHKey = @ZentraMATCHKey
         AND 1 = CASE WHEN PLANNED.Balance = ASKED.Balance AND ASKED.BalanceCondition IN ('=', '<=', '>=') THEN 1
                      WHEN PLANNED.Balance < ASKED.Balance AND ASKED.BalanceCondition IN ('<', '<=') THEN 1
                      WHEN PLANNED.Balance > ASKED.Balance AND ASKED.BalanceCondition IN ('>', '>=') THEN 1 END
         AND NOT EXISTS (SELECT * FROM AssignmentToday OA WHERE OA.Employee_ID = PLANNED.EmployeeKey AND OA.IsOpen = 1)
         AND (SELECT MAX(OA.End_Actual_Date) FROM OrderAssignment OA WHERE OA.Employee_ID = PLANNED.EmployeeKey) < DATEADD(day, -ASKED.NumOfDays, GETDATE()))
GO
