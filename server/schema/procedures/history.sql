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

CREATE PROCEDURE QORSetPlannerAttachment @PlannerKey varchar(8), @IsAttachResume int, @AttachType varchar(255), @AttachBinary varbinary(max) AS
UPDATE Planner SET AttachType = @AttachType, AttachBinary = @AttachBinary WHERE PlannerKey = @PlannerKey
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
