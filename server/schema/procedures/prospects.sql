-- Prospect lists: whom to call, chosen by what is known of customers, divisions, contacts and orders.

CREATE PROCEDURE ZSMaintainListGet AS
SELECT ListName AS [List Name], UserOwner AS Owner, CONVERT(date, CreateDatetime) AS [Create Date],
       CASE IsPublic WHEN 1 THEN 'Yes' ELSE 'No' END AS [Public], ZSListKey
FROM ZSList WHERE IsPublic = 1 OR UserOwner = dbo.LoginUser() ORDER BY ListName
GO

-- NEW and COPY answer with the key of the new list.
CREATE PROCEDURE ZSListMaintain @Mode varchar(10), @ZSListKey int = NULL AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Key char(8)
    IF @Mode = 'DELETE'
    BEGIN
        DELETE FROM ZSList WHERE ZSListKey = @ZSListKey
        RETURN
    END
    BEGIN TRANSACTION
    EXECUTE TakeNextKey 'ZSList', @Key OUTPUT
    IF @Mode = 'COPY'
    BEGIN
        INSERT INTO ZSList (ZSListKey, ListName, IsPublic, IsExpanded, IsMerge, UserOwner)
        SELECT CONVERT(int, @Key), LEFT('Copy of ' + ListName, 100), 0, IsExpanded, IsMerge, dbo.LoginUser() FROM ZSList WHERE ZSListKey = @ZSListKey
        INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue, ConditionValue2)
        SELECT CONVERT(int, @Key), ZSCriteriaKey, Grouping, Condition, ConditionValue, ConditionValue2 FROM ZSListCriteria WHERE ZSListKey = @ZSListKey
    END
    ELSE
        INSERT INTO ZSList (ZSListKey, ListName, UserOwner) VALUES (CONVERT(int, @Key), 'New List', dbo.LoginUser())
    COMMIT TRANSACTION
    SELECT CONVERT(int, @Key) AS ZSListKey
END
GO

CREATE PROCEDURE ZSCriteriaGetGeneral @ZSListKey int AS
SELECT ListName, UserOwner, IsPublic, IsExpanded, IsMerge FROM ZSList WHERE ZSListKey = @ZSListKey
GO

CREATE PROCEDURE ZSCriteriaGetColumns @ZSListKey int AS
SELECT ITEM.Description, OWN.Condition, OWN.ConditionValue, CASE OWN.Grouping WHEN 0 THEN 'All' ELSE 'Group ' + CONVERT(varchar(1), OWN.Grouping) END AS GroupingText,
       OWN.ZSCriteriaKey, OWN.Grouping, '' AS Unused, OWN.ConditionValue2
FROM ZSListCriteria OWN, ZSCriteria ITEM WHERE OWN.ZSListKey = @ZSListKey AND ITEM.ZSCriteriaKey = OWN.ZSCriteriaKey
ORDER BY OWN.Grouping, OWN.ZSCriteriaKey
GO

CREATE VIEW MyProspect AS
SELECT * FROM ZSListResult WHERE UserKey = dbo.LoginUser()
GO

-- One criterion as a condition. An item that has a table asks whether it has such a row.
CREATE FUNCTION dbo.prospect_condition (@Table varchar(255), @Column varchar(255), @Clause varchar(max), @Condition varchar(20), @Value varchar(255), @Value2 varchar(255)) RETURNS varchar(max) AS
BEGIN
    DECLARE @Test varchar(max), @Part varchar(max)
    SET @Value = REPLACE(@Value, '''', '''''')
    SET @Part = REPLACE(REPLACE(REPLACE(@Value, '[', '[[]'), '_', '[_]'), '%', '[%]')
    SET @Test = @Column + CASE @Condition WHEN 'BEGINS' THEN ' LIKE ''' + @Part + '%'''
                                          WHEN 'CONTAINS' THEN ' LIKE ''%' + @Part + '%'''
                                          WHEN 'BETWEEN' THEN ' BETWEEN ''' + @Value + ''' AND ''' + REPLACE(ISNULL(@Value2, ''), '''', '''''') + ''''
                                          ELSE ' = ''' + @Value + '''' END
    RETURN CASE WHEN @Table IS NULL THEN @Test ELSE 'EXISTS (SELECT * FROM ' + @Table + ' WHERE ' + @Clause + ' AND ' + @Test + ')' END
END
GO

-- Builds the rows of a list: divisions with their contacts, or orders with their callers as soon as one criterion is about orders.
-- All criteria without a group must hold, and one of each group. Without the option or a criterion about them, only a division's
-- primary contact is shown. A list that merges keeps its earlier rows.
CREATE PROCEDURE ZSListExecute @ZSListKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Group int, @Where varchar(max), @Tests varchar(max), @Key varchar(10), @HasOrders varchar(1), @AllContacts varchar(1)
    SET @Key = CONVERT(varchar(10), @ZSListKey)
    SET @Where = ''
    SET @Group = 0
    WHILE @Group <= 3
    BEGIN
        SET @Tests = ''
        SELECT @Tests = @Tests + CASE WHEN @Tests = '' THEN '' WHEN @Group = 0 THEN ' AND ' ELSE ' OR ' END
                      + dbo.prospect_condition(ITEM.SearchTable, ITEM.SearchColumn, ITEM.SearchClause, OWN.Condition, OWN.ConditionValue, OWN.ConditionValue2)
        FROM ZSListCriteria OWN, ZSCriteria ITEM WHERE OWN.ZSListKey = @ZSListKey AND OWN.Grouping = @Group AND ITEM.ZSCriteriaKey = OWN.ZSCriteriaKey
        IF @Tests <> '' SET @Where = @Where + ' AND (' + @Tests + ')'
        SET @Group = @Group + 1
    END
    SELECT @HasOrders = MAX(CASE ITEM.BelongsTo WHEN 'Order' THEN 1 ELSE 0 END), @AllContacts = MAX(CASE ITEM.BelongsTo WHEN 'Contact' THEN 1 ELSE 0 END)
    FROM ZSListCriteria OWN, ZSCriteria ITEM WHERE OWN.ZSListKey = @ZSListKey AND ITEM.ZSCriteriaKey = OWN.ZSCriteriaKey
    SELECT @AllContacts = CASE WHEN IsExpanded = 1 THEN '1' ELSE ISNULL(@AllContacts, '0') END FROM ZSList WHERE ZSListKey = @ZSListKey

    SET CONCAT_NULL_YIELDS_NULL ON -- for the names; a criterion without a value must not take the others along
    BEGIN TRANSACTION
    DELETE FROM ZSListResult WHERE UserKey = dbo.LoginUser() AND ZSListKey IN (SELECT ZSListKey FROM ZSList WHERE ZSListKey = @ZSListKey AND IsMerge = 0)
    SELECT * INTO #Row FROM ZSListResult WHERE 1 = 0
    IF @Where <> '' AND @HasOrders = '1'
        EXECUTE ('INSERT INTO #Row (ZSListKey, CustomerName, DivisionName, ContactName, OrderKey, Phone, Email, CustomerKey, DivisionKey, ContactKey)
                  SELECT ' + @Key + ', CM.Customer_Name, DM.Division_Name, RTRIM(CT.First_Name) + '' '' + RTRIM(CT.Last_Name), OM.Order_ID, ISNULL(CT.Phone, DM.Phone), CT.InternetSMTPEmail,
                         CM.Customer_ID, DM.Division_ID, CT.Contact_ID
                  FROM OrderMaster OM INNER JOIN DivisionMaster DM ON DM.Division_ID = OM.Division_ID INNER JOIN CustomerMaster CM ON CM.Customer_ID = DM.Customer_ID
                       LEFT JOIN ContactMaster CT ON CT.Contact_ID = OM.TakenContactKey
                  WHERE 1 = 1' + @Where)
    ELSE IF @Where <> ''
        EXECUTE ('INSERT INTO #Row (ZSListKey, CustomerName, DivisionName, ContactName, Phone, Email, CustomerKey, DivisionKey, ContactKey)
                  SELECT ' + @Key + ', CM.Customer_Name, DM.Division_Name, RTRIM(CT.First_Name) + '' '' + RTRIM(CT.Last_Name), ISNULL(CT.Phone, DM.Phone), CT.InternetSMTPEmail,
                         CM.Customer_ID, DM.Division_ID, CT.Contact_ID
                  FROM DivisionMaster DM INNER JOIN CustomerMaster CM ON CM.Customer_ID = DM.Customer_ID
                       LEFT JOIN ContactMaster CT ON CT.Division_ID = DM.Division_ID AND CT.Inactive = 0 AND (CT.IsPrimaryContact = 1 OR ' + @AllContacts + ' = 1)
                  WHERE DM.Is_Hidden = 0' + @Where)
    INSERT INTO ZSListResult (ZSListKey, CustomerName, DivisionName, ContactName, OrderKey, Phone, Email, CustomerKey, DivisionKey, ContactKey)
    SELECT ZSListKey, CustomerName, DivisionName, ContactName, OrderKey, Phone, Email, CustomerKey, DivisionKey, ContactKey FROM #Row
    WHERE NOT EXISTS (SELECT * FROM MyProspect THERE WHERE THERE.ZSListKey = #Row.ZSListKey AND THERE.DivisionKey = #Row.DivisionKey
                          AND ISNULL(THERE.ContactKey, '') = ISNULL(#Row.ContactKey, '') AND ISNULL(THERE.OrderKey, '') = ISNULL(#Row.OrderKey, ''))
    COMMIT TRANSACTION
END
GO

CREATE FUNCTION dbo.GRID_ZENTRASOURCE_ROWS (@ZSListKey int) RETURNS TABLE AS RETURN
SELECT CASE WHEN Email <> '' THEN '0' ELSE '' END AS [Email ?], CustomerName AS [Customer Name], DivisionName AS [Division Name], ContactName AS [Contact Name], Phone, Email AS [Email Address],
       OrderKey AS [Order Key], CustomerKey AS [Customer Key], DivisionKey AS [Division Key], ContactKey AS [Contact Key]
FROM MyProspect WHERE ZSListKey = @ZSListKey
GO

CREATE PROCEDURE ZSListExport @ZSListKey int AS
SELECT CustomerName, DivisionName, ContactName, Phone, Email, OrderKey FROM MyProspect WHERE ZSListKey = @ZSListKey ORDER BY CustomerName, DivisionName, ContactName
GO
