-- A duplicated order takes over what was written about the first one.
CREATE PROCEDURE HISTORY_ORDER_COPY @From varchar(8), @To varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Entry char(8), @Key char(8)
    SET @Entry = (SELECT MIN(History_ID) FROM History WHERE Order_ID = @From AND Assignment_ID IS NULL)
    WHILE @Entry IS NOT NULL
    BEGIN
        EXECUTE TakeNextKey 'History', @Key OUTPUT
        INSERT INTO History (History_ID, Order_ID, Event, Event_Method, Event_Additional, InternetSMTPSubject, Comment, Actual_DateTime, Actual_User, MoodIndicator,
                             SalesClassification, Employee_ID, Customer_ID, Division_ID, Contact_ID, AttachType, AttachBinary, IsAttachResume)
        SELECT @Key, @To, Event, Event_Method, Event_Additional, InternetSMTPSubject, Comment, Actual_DateTime, Actual_User, MoodIndicator,
               SalesClassification, Employee_ID, Customer_ID, Division_ID, Contact_ID, AttachType, AttachBinary, IsAttachResume
        FROM History WHERE History_ID = @Entry
        SET @Entry = (SELECT MIN(History_ID) FROM History WHERE Order_ID = @From AND Assignment_ID IS NULL AND History_ID > @Entry)
    END
END
GO
