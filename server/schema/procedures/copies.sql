-- What goes along when an order is duplicated or takes over a match.

-- What hangs on one record, for another one as well: all columns that there are, but those that begin anew (',RatePay,RateBill,').
-- A record that the server itself numbers gets the next number, which @@IDENTITY tells.
CREATE PROCEDURE CopyRows @Table varchar(128), @Owner varchar(128), @From varchar(40), @To varchar(40), @Except varchar(1000) = '' AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Columns varchar(max)
    SELECT @Columns = STRING_AGG(CONVERT(varchar(max), COLUMN_NAME), ', ')
    FROM INFORMATION_SCHEMA.COLUMNS
    WHERE TABLE_NAME = @Table AND COLUMN_NAME <> @Owner AND CHARINDEX(',' + COLUMN_NAME + ',', @Except) = 0
      AND COLUMNPROPERTY(OBJECT_ID(@Table), COLUMN_NAME, 'IsIdentity') + COLUMNPROPERTY(OBJECT_ID(@Table), COLUMN_NAME, 'IsComputed') = 0
    IF COLUMNPROPERTY(OBJECT_ID(@Table), @Owner, 'IsIdentity') = 1
        EXECUTE ('INSERT INTO ' + @Table + ' (' + @Columns + ') SELECT ' + @Columns + ' FROM ' + @Table + ' WHERE ' + @Owner + ' = ''' + @From + '''')
    ELSE
        EXECUTE ('INSERT INTO ' + @Table + ' (' + @Owner + ', ' + @Columns + ') SELECT ''' + @To + ''', ' + @Columns + ' FROM ' + @Table + ' WHERE ' + @Owner + ' = ''' + @From + '''')
END
GO

-- Entries and their files. They were written for other people, so assignments and planning stay behind.
CREATE PROCEDURE HISTORY_ORDER_COPY @From varchar(8), @To varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Count int, @LastKey char(8)
    SELECT * INTO #Entries FROM History WHERE Order_ID = @From
    SET @Count = @@ROWCOUNT
    EXECUTE TakeNextKey 'History', @LastKey OUTPUT, @Count
    UPDATE #Entries
    SET History_ID = RIGHT('00000000' + CONVERT(varchar(8), @LastKey + 1 - PLACE.FromLast), 8), Order_ID = @To, Assignment_ID = NULL, Division_ID = NULL, Customer_ID = NULL,
        CreateDatetime = GETDATE(), ModifyDatetime = GETDATE(),
        AutoPlanningStatus = 'NO', Agenda_DateTime = NULL, Agenda_User = NULL, Healthcare_Reason = NULL, Healthcare_Date = NULL, Healthcare_Tax_Group_Company = NULL
    FROM #Entries INNER JOIN (SELECT History_ID AS Entry, ROW_NUMBER() OVER (ORDER BY History_ID DESC) AS FromLast FROM #Entries) PLACE ON PLACE.Entry = #Entries.History_ID
    INSERT INTO History SELECT * FROM #Entries
END
GO

-- The criteria of one match take the place of another's, the special searches among them.
CREATE PROCEDURE COPY_CRITERIA @From char(8), @To char(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Table varchar(128)
    BEGIN TRANSACTION
    SELECT @Table = MIN(TABLE_NAME) FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME LIKE 'ZMCriteria%' AND COLUMN_NAME = 'ZentraMATCHKey'
    WHILE @Table IS NOT NULL
    BEGIN
        EXECUTE ('DELETE FROM ' + @Table + ' WHERE ZentraMATCHKey = ''' + @To + '''')
        EXECUTE CopyRows @Table, 'ZentraMATCHKey', @From, @To
        SELECT @Table = MIN(TABLE_NAME) FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME LIKE 'ZMCriteria%' AND COLUMN_NAME = 'ZentraMATCHKey' AND TABLE_NAME > @Table
    END
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE XFER_CRITERIA @FromOrder varchar(8), @ToOrder varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @From char(8), @To char(8)
    SELECT @From = MAX(ZentraMATCHKey) FROM ZentraMATCHSearches WHERE OrderKey = @FromOrder
    SELECT @To = MAX(ZentraMATCHKey) FROM ZentraMATCHSearches WHERE OrderKey = @ToOrder
    IF @From IS NOT NULL AND @To IS NOT NULL
        EXECUTE COPY_CRITERIA @From, @To
END
GO

-- An order takes over a match with all that belongs to it, in place of its own.
CREATE PROCEDURE QOROM_CopyZentraMATCHToOrder @ZentraMATCHKey varchar(8), @Order_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Own char(8)
    BEGIN TRANSACTION
    SELECT @Own = MAX(ZentraMATCHKey) FROM ZentraMATCHSearches WITH (UPDLOCK, HOLDLOCK) WHERE OrderKey = @Order_ID
    IF @Own IS NULL
    BEGIN
        EXECUTE TakeNextKey 'ZentraMATCH', @Own OUTPUT
        INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, ZentraMATCHDescription, OrderKey, UserKey, Branch_ID)
        SELECT @Own, SOURCE.ZentraMATCHDescription, OM.Order_ID, OM.User_Owner, OM.Branch_ID
        FROM ZentraMATCHSearches SOURCE, OrderMaster OM WHERE SOURCE.ZentraMATCHKey = @ZentraMATCHKey AND OM.Order_ID = @Order_ID
    END
    EXECUTE COPY_CRITERIA @ZentraMATCHKey, @Own
    DELETE FROM ZMColumnMaster WHERE ZentraMATCHKey = @Own
    DELETE FROM ZMColumnData WHERE ZentraMATCHKey = @Own
    DELETE FROM ZMDetail WHERE ZentraMATCHKey = @Own
    EXECUTE CopyRows 'ZMColumnMaster', 'ZentraMATCHKey', @ZentraMATCHKey, @Own
    EXECUTE CopyRows 'ZMColumnData', 'ZentraMATCHKey', @ZentraMATCHKey, @Own
    EXECUTE CopyRows 'ZMDetail', 'ZentraMATCHKey', @ZentraMATCHKey, @Own
    COMMIT TRANSACTION
END
GO
