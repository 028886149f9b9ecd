-- The steps that lead to a placement: who was proposed, met, offered the job, and what he said.

-- The latest word on a candidate, as the match and the career process show it.
CREATE PROCEDURE SET_RESPONSE @Order_ID varchar(8), @Employee_ID varchar(8), @State varchar(50) AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM ZMResponse WHERE Employee_ID = @Employee_ID AND ZentraMATCHKey IN (SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey = @Order_ID)
    INSERT INTO ZMResponse (ZentraMATCHKey, Employee_ID, State) SELECT ZentraMATCHKey, @Employee_ID, @State FROM ZentraMATCHSearches WHERE OrderKey = @Order_ID
END
GO

CREATE PROCEDURE ZentraMatchAssignResponse @Order_ID varchar(8), @Employee_ID varchar(8), @State int, @When datetime, @Reason varchar(50), @Comment varchar(max) AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Answer varchar(50), @Assignment char(8), @Key char(8)
    IF @State = 1 OR @When > GETDATE() SET @When = GETDATE() -- who accepts gives the day on which he begins
    SET @Answer = RTRIM(LEFT(CASE @State WHEN 1 THEN 'Accepted' WHEN 2 THEN 'Considering' WHEN 3 THEN 'Declined ' + @Reason ELSE 'Other ' + @Reason END, 50))
    BEGIN TRANSACTION
    EXECUTE SET_RESPONSE @Order_ID, @Employee_ID, @Answer
    IF @State = 1
        SELECT @Assignment = MAX(Assignment_ID) FROM OrderAssignment WHERE Order_ID = @Order_ID AND Employee_ID = @Employee_ID
    UPDATE History SET Actual_DateTime = @When, Comment = @Comment WHERE Assignment_ID = @Assignment AND Event = 'AO'
    IF @@ROWCOUNT = 0
    BEGIN
        EXECUTE TakeNextKey 'History', @Key OUTPUT
        INSERT INTO History (History_ID, Event, Event_Additional, Comment, Actual_DateTime, Actual_User, AutoPlanningStatus, Employee_ID, Order_ID, Assignment_ID)
        VALUES (@Key, 'AO', @Answer, @Comment, @When, dbo.LoginUser(), 'NO', @Employee_ID, @Order_ID, @Assignment)
    END
    COMMIT TRANSACTION
END
GO

CREATE PROCEDURE QOROM_CREATE_CAREER_AGENDA
    @OrderID varchar(8), @EmployeeID varchar(8), @ContactID varchar(8), @AgendaDateTime datetime, @AgendaUser varchar(36), @AgendaEvent varchar(15),
    @AgendaComment varchar(max) = NULL, @AgendaID varchar(8) = NULL OUTPUT AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    EXECUTE TakeNextKey 'Planner', @Key OUTPUT
    INSERT INTO Planner (PlannerKey, UserOwner, EventCode, Subject, Comment, DatetimeSuggested, OrderKey, EmployeeKey, ContactKey)
    SELECT @Key, @AgendaUser, @AgendaEvent, Description, @AgendaComment, @AgendaDateTime, @OrderID, NULLIF(@EmployeeID, ''), NULLIF(@ContactID, '')
    FROM IO_HistoryEvent WHERE Code = @AgendaEvent
    SET @AgendaID = @Key
    SELECT @AgendaID AS AgendaID
END
GO

-- After the entry of a step: the candidate's state, and an order without him when he fell off.
CREATE PROCEDURE QORSYS_CompleteCareerAgenda @OrderID varchar(8), @EmployeeID varchar(8), @EventCode varchar(15), @ResponseDateTime datetime AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Step varchar(50)
    SELECT @Step = Description FROM IO_HistoryEvent WHERE Code = @EventCode AND CodeClass = 'CP'
    IF @Step IS NULL
        RETURN
    EXECUTE SET_RESPONSE @OrderID, @EmployeeID, @Step
    IF @EventCode = 'FO' AND EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = @OrderID AND Employee_ID = @EmployeeID)
    BEGIN
        UPDATE OrderCareer SET Employee_ID = NULL, StartDate = NULL, SalaryAccepted = NULL, ActualFee = NULL,
                               InvoiceIsApproved = CASE WHEN InvoicePrintDate IS NULL THEN 0 ELSE InvoiceIsApproved END
        WHERE Order_ID = @OrderID
        UPDATE OrderMaster SET Status = '1', End_Actual_Date = NULL, End_Actual_Reason = NULL, End_Actual_Comment = NULL WHERE Order_ID = @OrderID
    END
END
GO

-- The comment arrives as a literal in quotes. The client may have a transaction of his own open.
CREATE PROCEDURE CareerOrderOfferResponse
    @AgendaID varchar(8), @OrderID varchar(8), @EmployeeID varchar(8), @ContactID varchar(8), @AssignState int, @Date datetime,
    @SalaryAccepted float, @ActualFee float, @Additional varchar(50), @Comment varchar(max), @ConvertedAssignment int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Answer varchar(50), @Key char(8)
    SET @Answer = RTRIM(LEFT(CASE @AssignState WHEN 1 THEN 'Accepted' WHEN 2 THEN 'Considering' WHEN 3 THEN 'Declined ' + @Additional ELSE 'Other ' + @Additional END, 50))
    IF @Comment LIKE '''%'''
        SET @Comment = REPLACE(SUBSTRING(@Comment, 2, LEN(@Comment) - 2), '''''''''', '''')
    BEGIN TRANSACTION
    IF @AssignState = 1
    BEGIN
        -- The invoice was for somebody who fell off again; this placement has its own fee.
        UPDATE OrderCareer SET InvoiceIsApproved = 0, InvoiceDate = NULL, InvoiceReference = NULL, InvoiceAmount = NULL, InvoicePrintDate = NULL, InvoiceDYNInvcNmbr = NULL
        WHERE Order_ID = @OrderID AND Employee_ID IS NULL
        UPDATE OrderCareer SET Employee_ID = @EmployeeID, StartDate = CONVERT(date, @Date), SalaryAccepted = @SalaryAccepted, ActualFee = @ActualFee
        WHERE Order_ID = @OrderID AND ISNULL(Employee_ID, @EmployeeID) = @EmployeeID
        IF @@ROWCOUNT = 0
        BEGIN
            COMMIT TRANSACTION -- nothing was written yet, and the caller's own transaction stays his
            RAISERROR ('Somebody else has been placed on this career order.', 16, 1)
            RETURN
        END
        UPDATE OrderMaster SET Status = '2' WHERE Order_ID = @OrderID
    END
    EXECUTE SET_RESPONSE @OrderID, @EmployeeID, @Answer
    EXECUTE TakeNextKey 'History', @Key OUTPUT
    INSERT INTO History (History_ID, Event, Event_Additional, Comment, Actual_DateTime, Actual_User, AutoPlanningStatus, Employee_ID, Contact_ID, Order_ID, Agenda_DateTime, Agenda_User)
    SELECT @Key, 'MO', @Answer, @Comment, GETDATE(), dbo.LoginUser(), 'NO', @EmployeeID, NULLIF(@ContactID, ''), @OrderID, ITEM.DatetimeSuggested, ITEM.UserOwner
    FROM (SELECT 1 AS One) ALWAYS LEFT JOIN Planner ITEM ON ITEM.PlannerKey = @AgendaID
    UPDATE Planner SET IsCompleted = 1 WHERE PlannerKey = @AgendaID
    COMMIT TRANSACTION
END
GO

-- Open items about career orders. Clients read the key, the event and the employee by their place.
CREATE VIEW CareerAgendaItem AS
SELECT ISNULL(ITEM.DatetimeActual, ITEM.DatetimeSuggested) AS [Date / Time],
       EVENT.Description AS Event,
       ITEM.Subject,
       CASE WHEN EM.Employee_ID IS NOT NULL THEN RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) END AS [Employee Name],
       RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) AS [Contact Name],
       CM.Customer_Name AS [Customer Name],
       OM.Position_Title AS Position,
       ITEM.UserOwner AS [User],
       ITEM.OrderKey AS [Order ID],
       ITEM.PlannerKey AS [Planner ID],
       ITEM.EventCode AS [Event Code],
       'Career' AS [Agenda Type],
       ITEM.ContactKey AS [Contact ID],
       ITEM.EmployeeKey AS [Employee ID]
FROM Planner ITEM
     INNER JOIN OrderMaster OM ON OM.Order_ID = ITEM.OrderKey AND OM.OrderType = 'C'
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = ITEM.EventCode
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = ITEM.EmployeeKey
     LEFT JOIN ContactMaster CT ON CT.Contact_ID = ITEM.ContactKey
WHERE ITEM.IsCompleted = 0
GO

CREATE FUNCTION dbo.GRID_QOROM_GET_CAREERAGENDA_ROWS (@Order_ID varchar(8)) RETURNS TABLE AS RETURN
SELECT * FROM CareerAgendaItem WHERE [Order ID] = @Order_ID
GO

CREATE FUNCTION dbo.GRID_QOREM_GET_CAREERAGENDA_ROWS (@Order_ID varchar(8) = NULL, @Employee_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT * FROM CareerAgendaItem WHERE [Employee ID] = @Employee_ID AND (@Order_ID IS NULL OR [Order ID] = @Order_ID)
GO

CREATE FUNCTION dbo.GRID_QORCT_GET_CAREERAGENDA_ROWS (@Order_ID varchar(8) = NULL, @Contact_ID varchar(8) = NULL) RETURNS TABLE AS RETURN
SELECT * FROM CareerAgendaItem WHERE [Contact ID] = @Contact_ID AND (@Order_ID IS NULL OR [Order ID] = @Order_ID)
GO

-- What came of them, as text: each value is one line.
CREATE VIEW CareerEntry AS
SELECT H.History_ID, H.Actual_DateTime, H.Order_ID, H.Employee_ID, H.Contact_ID,
       CONVERT(varchar(10), H.Actual_DateTime, 101) + ' ' + ISNULL(H.Actual_User, '') + ', ' + ISNULL(EVENT.Description, '') + CASE WHEN H.Event_Additional <> '' THEN ': ' + H.Event_Additional ELSE '' END AS Heading,
       COALESCE(NULLIF(H.Comment, ''), H.InternetSMTPSubject) AS Comment
FROM ReadableHistory H
     INNER JOIN OrderMaster OM ON OM.Order_ID = H.Order_ID AND OM.OrderType = 'C'
     LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = H.Event
GO

CREATE PROCEDURE QOREM_GET_CAREERHISTORY @Order_ID varchar(8), @Employee_ID varchar(8) AS
SELECT Heading, Comment, '' AS Space FROM CareerEntry WHERE Employee_ID = @Employee_ID AND (@Order_ID IS NULL OR Order_ID = @Order_ID) ORDER BY Actual_DateTime DESC, History_ID DESC
GO

CREATE PROCEDURE QORCT_GET_CAREERHISTORY @Order_ID varchar(8), @Contact_ID varchar(8) AS
SELECT Heading, Comment, '' AS Space FROM CareerEntry WHERE Contact_ID = @Contact_ID AND (@Order_ID IS NULL OR Order_ID = @Order_ID) ORDER BY Actual_DateTime DESC, History_ID DESC
GO

-- Who speaks for the customer: the caller, else whom people report to, else the supervisor.
CREATE PROCEDURE OM_CAREER_GET_CONTACT @OrderID varchar(8), @ContactID varchar(8) = NULL AS
SELECT Order_ID AS OrderID, COALESCE(TakenContactKey, StartContactKey, SupervisorContactKey) AS ContactID FROM OrderMaster WHERE Order_ID = @OrderID
GO

CREATE PROCEDURE QORCT_GET_CONTACTTITLEPHONE
    @ContactID varchar(8), @ContactName varchar(50) = NULL, @ContactTitle varchar(50) = NULL, @ContactPhone varchar(30) = NULL, @ContactFAX varchar(30) = NULL AS
SELECT Contact_ID AS ContactID, RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS ContactName, Title AS ContactTitle, dbo.fmt_phone(Phone) AS ContactPhone, dbo.fmt_phone(Facsimile) AS ContactFAX
FROM ContactMaster WHERE Contact_ID = @ContactID
GO

-- The offer's fee is a share of the salary, in percent.
CREATE PROCEDURE QOROM_GET_SUMMARYINFO
    @OrderID varchar(8), @ContactID varchar(8), @CustomerName varchar(50) = NULL, @DivisionName varchar(50) = NULL, @ContactName varchar(50) = NULL,
    @ContactPhone varchar(30) = NULL, @SalaryRange varchar(60) = NULL, @PlacementFee decimal(9, 3) = NULL, @JobDescription varchar(5000) = NULL AS
SELECT OM.Order_ID AS OrderID, @ContactID AS ContactID, CM.Customer_Name AS CustomerName, DIVISION.Division_Name AS DivisionName,
       RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) AS ContactName, dbo.fmt_phone(CT.Phone) AS ContactPhone,
       '$' + CONVERT(varchar(20), ISNULL(OM.Lower_SalaryRange, 0), 1) + ' to $' + CONVERT(varchar(20), ISNULL(OM.Upper_SalaryRange, 0), 1) AS SalaryRange,
       CAREER.PlacementFee, OM.Job_Description AS JobDescription
FROM OrderMaster OM
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     LEFT JOIN OrderCareer CAREER ON CAREER.Order_ID = OM.Order_ID
     LEFT JOIN ContactMaster CT ON CT.Contact_ID = @ContactID
WHERE OM.Order_ID = @OrderID
GO
