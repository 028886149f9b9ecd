-- What searches and matches ask of the server.

-- The columns that the criterion editor offers. It finds them by position.
CREATE PROCEDURE QORZM_ZMCOLUMN_SELECT @Order_ID varchar(8), @HideDOT int AS
BEGIN
    SET NOCOUNT ON
    SELECT ColumnKey, Category, Label, SearchColumn, SearchTable, SearchClause, SearchDataType, SearchIOTable, JoinClause,
           NULL AS F9, NULL AS F10, NULL AS F11, NULL AS F12, Viewable, IsBetweenDriven, NULL AS F15, SecondCriteriaBetweenDriven
    FROM ZMColumn
    WHERE (@HideDOT = 0 OR SearchDataType <> 'DOTCode')
      AND (ISNULL(@Order_ID, '') <> '' OR ColumnKey NOT IN (126, 172, 265, 266, 281, 315))
    ORDER BY Category, Label, ColumnKey
END
GO

-- The values of the columns A to C for all candidates of a match. Only what has changed is written: lists are opened often.
CREATE PROCEDURE EW_ZM_ChangeColumn @ZentraMATCHKey char(8), @Unused1 varchar(50) = NULL, @Unused2 varchar(50) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Number int, @Statement varchar(max)
    CREATE TABLE #Value (Employee_ID char(8), Column_Number int, Value varchar(255), PRIMARY KEY (Employee_ID, Column_Number))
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
BEGIN
    SET NOCOUNT ON
    SELECT Degree_Weight FROM (SELECT 1 AS Place, Degree_Weight FROM IO_EducationDegree WHERE Code = @First
                               UNION ALL SELECT 2, Degree_Weight FROM IO_EducationDegree WHERE Code = @Second AND @Second <> '') AS WEIGHTS
    ORDER BY Place
END
GO

CREATE PROCEDURE QORSYS_GetIndustryCodeRangeEnd @Code varchar(4) AS
BEGIN
    SET NOCOUNT ON
    SELECT ISNULL(MAX(Code), @Code) FROM IO_IndustryCode WHERE Code LIKE @Code + '%'
END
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
