-- The administration's view of the code tables: one row layout that serves all of them.

-- A column of a table as text, or an empty text where the table has no such column.
CREATE FUNCTION dbo.code_column (@Table varchar(128), @Column varchar(128)) RETURNS varchar(400) AS
BEGIN
    RETURN ', ' + CASE WHEN EXISTS (SELECT * FROM syscolumns WHERE id = OBJECT_ID(@Table) AND name = @Column)
                       THEN 'CONVERT(varchar(254), ' + @Column + ')' ELSE '''''' END + ' AS ' + @Column
END
GO

CREATE PROCEDURE GRID_LIST_IOCodeTable @SortOrder varchar(100), @PrettyName varchar(50) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Table varchar(128), @Class char(1), @Code varchar(128), @Sql varchar(8000)
    SELECT @Table = TableKey, @Class = IOClass FROM PHYSICAL_OB_TABLE WHERE PrettyName = ISNULL(@PrettyName, 'Activity Level')
    SET @Code = CASE WHEN @Table = 'CodeGeoState' THEN 'StateCode' WHEN @Class = 'T' THEN '''''' ELSE 'Code' END
    SET @Sql = 'SELECT ' + @Code + ' AS Code, ' + CASE WHEN @Class = 'L' THEN 'Literal' ELSE 'Description' END + ' AS Description'
        + dbo.code_column(@Table, 'SortOrder') + dbo.code_column(@Table, 'Occurrences') + dbo.code_column(@Table, 'IsAmountOnly') + dbo.code_column(@Table, 'IsCopyPay')
        + ', '''' AS Unused7' + dbo.code_column(@Table, 'PayCostMethod') + dbo.code_column(@Table, 'PayCostPercent') + dbo.code_column(@Table, 'BillCostMethod')
        + dbo.code_column(@Table, 'BillCostPercent') + ', '''' AS Unused12' + dbo.code_column(@Table, 'IsQOROnly') + dbo.code_column(@Table, 'CodeClass')
        + dbo.code_column(@Table, 'Degree_Weight') + dbo.code_column(@Table, 'Upper_Bound') + dbo.code_column(@Table, 'Auto_Planning_Count') + dbo.code_column(@Table, 'DueType')
        + dbo.code_column(@Table, 'DueDays') + dbo.code_column(@Table, 'DiscountType') + dbo.code_column(@Table, 'DiscountDays') + dbo.code_column(@Table, 'DiscountCalc')
        + dbo.code_column(@Table, 'DiscountAmount') + dbo.code_column(@Table, 'DiscountPercent') + dbo.code_column(@Table, 'IsPurchases') + dbo.code_column(@Table, 'IsDiscount')
        + dbo.code_column(@Table, 'IsFreight') + dbo.code_column(@Table, 'IsMisc') + dbo.code_column(@Table, 'IsTax') + dbo.code_column(@Table, 'NumOfDays')
        + dbo.code_column(@Table, 'Probability_Min') + dbo.code_column(@Table, 'Probability_Max') + dbo.code_column(@Table, 'Is_Lost') + dbo.code_column(@Table, 'IsIssueDateRequired')
        + dbo.code_column(@Table, 'IsExpirationDateRequired') + dbo.code_column(@Table, 'DefaultRestrictAssignment') + dbo.code_column(@Table, 'DefaultAlertUponExpiration')
        + dbo.code_column(@Table, 'DefaultAlertDays') + dbo.code_column(@Table, 'DefaultUserToAlert') + dbo.code_column(@Table, 'IsShowOnOMAndOA')
        + ', CASE IsDefault WHEN 1 THEN ''Yes'' ELSE ''No'' END AS IsDefault' + dbo.code_column(@Table, 'SystemCode') + dbo.code_column(@Table, 'DomainName')
        + dbo.code_column(@Table, 'Is_ACA_Fee_Related') + dbo.code_column(@Table, 'ACA_Fee_Copy_BillUnits_Code') + dbo.code_column(@Table, 'Offer_Code')
        + dbo.code_column(@Table, 'No_Offer_Code') + dbo.code_column(@Table, 'Employee_Premium_Share') + dbo.code_column(@Table, 'IsMinimumEssentialCoverage')
        + dbo.code_column(@Table, 'IsTerminated') + dbo.code_column(@Table, 'Billing_Code') + dbo.code_column(@Table, 'PayBillCode')
        + dbo.code_column(@Table, 'IsTempBuddyRequirement') + dbo.code_column(@Table, 'IsVisible') + ' FROM ' + @Table + ' ORDER BY ' + @SortOrder
    EXECUTE (@Sql)
END
GO

-- The captions of the fields that the agency defines for itself: the columns of the one row of CFG_Domain.
CREATE PROCEDURE GRID_LIST_UDEF @SortOrder varchar(100) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Column varchar(128)
    CREATE TABLE #Grid (Screen varchar(50), Field varchar(50), [Field Name] varchar(50), Label varchar(50))
    SELECT @Column = MIN(name) FROM syscolumns WHERE id = OBJECT_ID('CFG_Domain') AND name LIKE '%[_]UD[_]%'
    WHILE @Column IS NOT NULL
    BEGIN
        EXECUTE ('INSERT INTO #Grid SELECT ''' + @Column + ''', ''' + @Column + ''', ''' + @Column + ''', ' + @Column + ' FROM CFG_Domain')
        SELECT @Column = MIN(name) FROM syscolumns WHERE id = OBJECT_ID('CFG_Domain') AND name LIKE '%[_]UD[_]%' AND name > @Column
    END
    UPDATE #Grid SET Screen = LEFT(Screen, CHARINDEX('_UD_', Screen) - 1), Field = REPLACE(SUBSTRING(Field, CHARINDEX('_UD_', Field) + 4, 50), '_', ' ')
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
