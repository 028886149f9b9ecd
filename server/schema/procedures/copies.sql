-- What goes along when an order is duplicated or takes over a match.

-- Entries and their files. They were written for other people, so assignments and planning stay behind.
CREATE PROCEDURE HISTORY_ORDER_COPY @From varchar(8), @To varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Entry char(8), @Key char(8)
    SELECT @Entry = MIN(History_ID) FROM History WHERE Order_ID = @From
    WHILE @Entry IS NOT NULL
    BEGIN
        EXECUTE TakeNextKey 'History', @Key OUTPUT
        INSERT INTO History (History_ID, Event, Event_Method, Event_Additional, InternetSMTPSubject, Comment, Actual_DateTime, Actual_User, MoodIndicator, AutoPlanningStatus,
                             SalesClassification, IsPayrollRelated, Employee_ID, Contact_ID, Order_ID, AttachType, AttachBinary, IsAttachResume)
        SELECT @Key, Event, Event_Method, Event_Additional, InternetSMTPSubject, Comment, Actual_DateTime, Actual_User, MoodIndicator, 'NO',
               SalesClassification, IsPayrollRelated, Employee_ID, Contact_ID, @To, AttachType, AttachBinary, IsAttachResume
        FROM History WHERE History_ID = @Entry
        SELECT @Entry = MIN(History_ID) FROM History WHERE Order_ID = @From AND History_ID > @Entry
    END
END
GO

-- The criteria of one match take the place of another's.
CREATE PROCEDURE COPY_CRITERIA @From char(8), @To char(8) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM ZMCriteriaQuick WHERE ZentraMATCHKey = @To
    DELETE FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @To
    INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue)
    SELECT @To, Sequence, Column_ID, Group_Number, Condition, DataValue FROM ZMCriteriaQuick WHERE ZentraMATCHKey = @From
    INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria)
    SELECT @To, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = @From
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
    INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number, ColumnKey) SELECT @Own, Column_Number, ColumnKey FROM ZMColumnMaster WHERE ZentraMATCHKey = @ZentraMATCHKey
    INSERT INTO ZMColumnData (ZentraMATCHKey, Employee_ID, Column_Number, Value)
    SELECT @Own, Employee_ID, Column_Number, Value FROM ZMColumnData WHERE ZentraMATCHKey = @ZentraMATCHKey
    INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) SELECT @Own, Employee_ID, PercentMatch FROM ZMDetail WHERE ZentraMATCHKey = @ZentraMATCHKey
    COMMIT TRANSACTION
END
GO
