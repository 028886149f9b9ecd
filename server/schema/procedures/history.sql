-- History entries.

-- Writes one entry and answers with its parameters, the new key among them. Single quotes arrive doubled in the comment and the subject and are stored once.
-- The order of the parameters is fixed: some callers pass them by position.
CREATE PROCEDURE HISTORY_INSERT
    @EventCode varchar(15) = NULL, @EventMethod varchar(15) = NULL, @Comment varchar(max) = NULL, @ActualDateTime datetime = NULL, @ActualUser varchar(36) = NULL,
    @MoodIndicator char(1) = NULL, @AutoPlanningStatus varchar(3) = NULL, @SalesClassification varchar(15) = NULL, @InternetSMTPSubject varchar(254) = NULL,
    @IsSMTPEmployee int = NULL, @IsSMTPContact int = NULL, @IsSMTPOrderTaken int = NULL, @IsSMTPOrderStart int = NULL, @IsSMTPOrderSupervisor int = NULL, @SMTPOther varchar(75) = NULL,
    @EmployeeKey varchar(8) = NULL, @CustomerKey varchar(8) = NULL, @DivisionKey varchar(8) = NULL, @ContactKey varchar(8) = NULL,
    @OrderKey varchar(8) = NULL, @AssignmentKey varchar(8) = NULL,
    @HistoryKey varchar(8) = NULL OUTPUT, @PlannerKey varchar(8) = NULL, @IsCompleted int = NULL, @IsSMTPCustomer int = NULL, @IsSMTPDivision int = NULL, @IsPayrollRelated char(1) = NULL,
    @healthcare_reason varchar(15) = NULL, @healthcare_date datetime = NULL, @healthcare_tax_group varchar(15) = NULL
AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Key char(8)
    IF @IsCompleted = 1
    BEGIN
        UPDATE Planner SET IsCompleted = 1 WHERE PlannerKey = @PlannerKey
        IF EXISTS (SELECT * FROM Planner WHERE PlannerKey = @PlannerKey AND EventCode = 'PF')
            SET @AutoPlanningStatus = 'YES' -- a planned contact has been looked after
    END
    EXECUTE TakeNextKey 'History', @Key OUTPUT
    INSERT INTO History (History_ID, Event, Event_Method, Comment, Actual_DateTime, Actual_User, MoodIndicator, AutoPlanningStatus, SalesClassification, InternetSMTPSubject,
                         IsSMTPEmployee, IsSMTPContact, IsSMTPCustomer, IsSMTPDivision, IsSMTPOrderTaken, IsSMTPOrderStart, IsSMTPOrderSupervisor, SMTPOther,
                         Employee_ID, Customer_ID, Division_ID, Contact_ID, Order_ID, Assignment_ID, IsPayrollRelated, Healthcare_Reason, Healthcare_Date, Healthcare_Tax_Group_Company,
                         Agenda_DateTime, Agenda_User)
    VALUES (@Key, @EventCode, @EventMethod, REPLACE(@Comment, '''''', ''''), ISNULL(@ActualDateTime, GETDATE()), ISNULL(@ActualUser, dbo.LoginUser()), @MoodIndicator, @AutoPlanningStatus,
            NULLIF(@SalesClassification, ''), REPLACE(@InternetSMTPSubject, '''''', ''''),
            ISNULL(@IsSMTPEmployee, 0), ISNULL(@IsSMTPContact, 0), ISNULL(@IsSMTPCustomer, 0), ISNULL(@IsSMTPDivision, 0), ISNULL(@IsSMTPOrderTaken, 0), ISNULL(@IsSMTPOrderStart, 0),
            ISNULL(@IsSMTPOrderSupervisor, 0), @SMTPOther,
            NULLIF(@EmployeeKey, ''), NULLIF(@CustomerKey, ''), NULLIF(@DivisionKey, ''), NULLIF(@ContactKey, ''), NULLIF(@OrderKey, ''), NULLIF(@AssignmentKey, ''),
            CASE WHEN @IsPayrollRelated = '1' THEN 1 ELSE 0 END,
            NULLIF(@healthcare_reason, ''), @healthcare_date, NULLIF(@healthcare_tax_group, ''),
            (SELECT ISNULL(DatetimeActual, DatetimeSuggested) FROM Planner WHERE PlannerKey = @PlannerKey), (SELECT UserOwner FROM Planner WHERE PlannerKey = @PlannerKey))
    SET @HistoryKey = @Key
    SELECT @EventCode AS EventCode, @EventMethod AS EventMethod, @Comment AS Comment, @ActualDateTime AS ActualDateTime, @ActualUser AS ActualUser,
           @MoodIndicator AS MoodIndicator, @AutoPlanningStatus AS AutoPlanningStatus, @SalesClassification AS SalesClassification, @InternetSMTPSubject AS InternetSMTPSubject,
           @IsSMTPEmployee AS IsSMTPEmployee, @IsSMTPContact AS IsSMTPContact, @IsSMTPOrderTaken AS IsSMTPOrderTaken, @IsSMTPOrderStart AS IsSMTPOrderStart,
           @IsSMTPOrderSupervisor AS IsSMTPOrderSupervisor, @SMTPOther AS SMTPOther,
           @EmployeeKey AS EmployeeKey, @CustomerKey AS CustomerKey, @DivisionKey AS DivisionKey, @ContactKey AS ContactKey, @OrderKey AS OrderKey, @AssignmentKey AS AssignmentKey,
           @HistoryKey AS HistoryKey, @PlannerKey AS PlannerKey, @IsCompleted AS IsCompleted, @IsSMTPCustomer AS IsSMTPCustomer, @IsSMTPDivision AS IsSMTPDivision,
           @IsPayrollRelated AS IsPayrollRelated, @healthcare_reason AS healthcare_reason, @healthcare_date AS healthcare_date, @healthcare_tax_group AS healthcare_tax_group
END
GO

CREATE PROCEDURE QORGetAttachment @History_ID varchar(8), @AttachBinary varbinary(max) = NULL AS
SELECT History_ID, AttachBinary FROM History WHERE History_ID = @History_ID
GO

CREATE PROCEDURE QORSetAttachment @History_ID varchar(8), @IsAttachResume int, @AttachType varchar(255), @AttachBinary varbinary(max) AS
UPDATE History SET AttachType = @AttachType, AttachBinary = @AttachBinary, IsAttachResume = ISNULL(@IsAttachResume, 0) WHERE History_ID = @History_ID
GO

-- Full-text search reads the tables themselves: there is no index to bring up to date.
CREATE PROCEDURE HISTORY_START_JOB AS
RETURN
GO

CREATE PROCEDURE RESUME_START_JOB AS
RETURN
GO

CREATE PROCEDURE BIOGRAPHY_START_JOB AS
RETURN
GO

-- The approval queue is read from the records that wait; nothing has to be built.
CREATE PROCEDURE SANCTRA_BUILD AS
RETURN
GO

-- The file of one entry for another.
CREATE PROCEDURE CopyHistoryAttachment @To varchar(8), @From varchar(8) AS
UPDATE History SET AttachType = SOURCE.AttachType, AttachBinary = SOURCE.AttachBinary, IsAttachResume = SOURCE.IsAttachResume
FROM History, History SOURCE WHERE History.History_ID = @To AND SOURCE.History_ID = @From
GO

-- Where the people around a record can be written to: first and second address of each, and those of an order's three contacts.
CREATE PROCEDURE QORSYS_GetEmailAddressesForHistory
    @Type char(2), @Key varchar(8), @EmployeeEMailAddress1 varchar(75) = NULL, @EmployeeEMailAddress2 varchar(75) = NULL, @ContactEMailAddress1 varchar(75) = NULL,
    @ContactEMailAddress2 varchar(75) = NULL, @CustomerEMailAddress1 varchar(75) = NULL, @CustomerEMailAddress2 varchar(75) = NULL, @DivisionEMailAddress1 varchar(75) = NULL,
    @DivisionEMailAddress2 varchar(75) = NULL, @TakenContactEmailAddress varchar(75) = NULL, @StartContactEmailAddress varchar(75) = NULL, @SupervisorContactEmailAddress varchar(75) = NULL AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Employee char(8), @Contact char(8), @Customer char(8), @Division char(8), @Order char(8)
    SELECT @Employee = CASE @Type WHEN 'EM' THEN @Key END, @Contact = CASE @Type WHEN 'CT' THEN @Key END, @Customer = CASE @Type WHEN 'CM' THEN @Key END,
           @Division = CASE @Type WHEN 'DV' THEN @Key END, @Order = CASE WHEN @Type IN ('OM', 'OC') THEN @Key END
    IF @Type = 'OA'
        SELECT @Employee = Employee_ID, @Order = Order_ID FROM OrderAssignment WHERE Assignment_ID = @Key
    SELECT @Division = Division_ID FROM OrderMaster WHERE Order_ID = @Order
    SELECT @Division = Division_ID FROM ContactMaster WHERE Contact_ID = @Contact
    SELECT @Customer = Customer_ID FROM DivisionMaster WHERE Division_ID = @Division
    SELECT @Type AS Type, @Key AS [Key], EM.InternetSMTPEmail AS EmployeeEMailAddress1, EM.Email_2 AS EmployeeEMailAddress2, CT.InternetSMTPEmail AS ContactEMailAddress1,
           CT.Email_2 AS ContactEMailAddress2, CM.InternetSMTPEmail AS CustomerEMailAddress1, CM.Email_2 AS CustomerEMailAddress2, DIVISION.InternetSMTPEmail AS DivisionEMailAddress1,
           DIVISION.Email_2 AS DivisionEMailAddress2, CALLER.InternetSMTPEmail AS TakenContactEmailAddress, MET.InternetSMTPEmail AS StartContactEmailAddress,
           SUPERVISOR.InternetSMTPEmail AS SupervisorContactEmailAddress
    FROM (SELECT 1 AS One) ALWAYS
         LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = @Employee
         LEFT JOIN ContactMaster CT ON CT.Contact_ID = @Contact
         LEFT JOIN CustomerMaster CM ON CM.Customer_ID = @Customer
         LEFT JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = @Division
         LEFT JOIN OrderMaster OM ON OM.Order_ID = @Order
         LEFT JOIN ContactMaster CALLER ON CALLER.Contact_ID = OM.TakenContactKey
         LEFT JOIN ContactMaster MET ON MET.Contact_ID = OM.StartContactKey
         LEFT JOIN ContactMaster SUPERVISOR ON SUPERVISOR.Contact_ID = OM.SupervisorContactKey
END
GO

-- Keeps a ready-made text; -1 is the key of a new one, whose own follows as the identity.
CREATE PROCEDURE HISTORY_TEMPLATE_UPDATE_BY_KEY
    @TemplateKey int, @DescriptionShort varchar(30), @HistoryEvent varchar(15), @HistorySubject varchar(254), @TemplateText varchar(max), @template_type varchar(3) AS
BEGIN
    SET NOCOUNT ON
    IF @TemplateKey = -1
        INSERT INTO HistoryTemplate (DescriptionShort, HistoryEvent, HistorySubject, TemplateText, Template_Type)
        VALUES (@DescriptionShort, @HistoryEvent, @HistorySubject, @TemplateText, @template_type)
    ELSE
        UPDATE HistoryTemplate
        SET DescriptionShort = @DescriptionShort, HistoryEvent = @HistoryEvent, HistorySubject = @HistorySubject, TemplateText = @TemplateText, Template_Type = @template_type
        WHERE TemplateKey = @TemplateKey
END
GO
