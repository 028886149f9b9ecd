-- Deleting a master record. What only belongs to it goes with it; what others rely on makes the delete fail,
-- and the client rolls back. Satellite tables go by their foreign keys.

-- ', 3 orders', or nothing.
CREATE FUNCTION dbo.counted (@Number int, @Noun varchar(30)) RETURNS varchar(50) AS
BEGIN
    RETURN CASE WHEN @Number > 0 THEN ', ' + CONVERT(varchar(10), @Number) + ' ' + CASE @Number WHEN 1 THEN @Noun ELSE REPLACE(@Noun + 's', 'rys', 'ries') END ELSE '' END
END
GO

-- What somebody has to be told who wants to delete a record of this context; empty where nothing stops him.
CREATE FUNCTION dbo.stops_deletion (@Context char(2), @Key char(8)) RETURNS varchar(400) WITH EXECUTE AS OWNER AS
BEGIN
    DECLARE @Found varchar(200)
    IF @Context = 'PR' -- an employee's payroll master
        RETURN CASE WHEN EXISTS (SELECT * FROM AIM_Timecard SLIP INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
                                 WHERE SLIP.EmployeeKey = @Key AND LINE.PayAmount <> 0 AND (HEAD.PayrollStatus <> '9' OR LINE.LineKey IN (SELECT LineKey FROM PRWaitingLine)))
                    THEN 'This payroll record is needed: its owner has hours that are not paid yet.' ELSE '' END
    IF @Context = 'EM'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM OrderAssignment WHERE Employee_ID = @Key), 'assignment') + dbo.counted((SELECT COUNT(*) FROM OrderCareer WHERE Employee_ID = @Key), 'placement')
                   + dbo.counted((SELECT COUNT(*) FROM PRHist WHERE EmployeeKey = @Key), 'check') + dbo.counted((SELECT COUNT(*) FROM AIM_Timecard WHERE EmployeeKey = @Key), 'time slip')
    IF @Context = 'CM'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM DivisionMaster WHERE Customer_ID = @Key), 'division') + dbo.counted((SELECT COUNT(*) FROM OrderMaster WHERE Customer_ID = @Key), 'order')
                   + dbo.counted((SELECT COUNT(*) FROM OrderAssignment WHERE Customer_ID = @Key), 'assignment')
                   + dbo.counted((SELECT COUNT(*) FROM AR_DOCUMENT DOC, CustomerBillingProfile BP WHERE BP.CustomerKey = @Key AND DOC.BillingProfileKey = BP.BillingProfileKey), 'invoice')
    IF @Context = 'DV'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM ContactMaster WHERE Division_ID = @Key), 'contact') + dbo.counted((SELECT COUNT(*) FROM OrderMaster WHERE Division_ID = @Key), 'order')
                   + dbo.counted((SELECT COUNT(*) FROM OrderAssignment WHERE Division_ID = @Key), 'assignment')
    IF @Context = 'CT'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM OrderMaster WHERE @Key IN (TakenContactKey, StartContactKey, SupervisorContactKey)), 'order')
    IF @Context = 'BP'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM DivisionMaster WHERE BillingProfileKey = @Key), 'division') + dbo.counted((SELECT COUNT(*) FROM OrderMaster WHERE BillingProfileKey = @Key), 'order')
                   + dbo.counted((SELECT COUNT(*) FROM AR_DOCUMENT WHERE BillingProfileKey = @Key), 'invoice')
                   + dbo.counted((SELECT COUNT(*) FROM AIM_Timecard SLIP INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey WHERE SLIP.BillingProfileKey = @Key AND HEAD.BillingStatus <> '9'), 'unbilled time slip')
    IF @Context = 'AV'
        SET @Found = dbo.counted((SELECT COUNT(*) FROM OrderAssignment WHERE VendorKey = @Key), 'assignment') + dbo.counted((SELECT COUNT(*) FROM OrderCareer WHERE VendorKey = @Key), 'placement')
                   + dbo.counted((SELECT COUNT(DISTINCT TimecardKey) FROM AIM_TimecardLine WHERE VendorKey = @Key), 'time slip')
    RETURN CASE WHEN @Found <> ''
                THEN 'This ' + CASE @Context WHEN 'EM' THEN 'employee' WHEN 'CM' THEN 'customer' WHEN 'DV' THEN 'division' WHEN 'BP' THEN 'billing profile' WHEN 'AV' THEN 'vendor' ELSE 'contact' END
                   + ' can''t be deleted because of ' + SUBSTRING(@Found, 3, 200)
                   + CASE @Context WHEN 'EM' THEN '. Set the employee to inactive instead.' WHEN 'CM' THEN '. Tick "Do Not Service" instead.'
                     WHEN 'AV' THEN '. Untick "Show on Affiliated Vendor Lookups" instead.' ELSE '. Tick "Hidden" instead.' END
                ELSE '' END
END
GO

-- Without its profile an invoice would be owed by nobody, and hours would be billed to nobody.
CREATE TRIGGER CustomerBillingProfile_Unbilled ON CustomerBillingProfile AFTER DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Reason varchar(400)
    SELECT @Reason = MAX(dbo.stops_deletion('BP', BillingProfileKey)) FROM deleted
    IF @Reason <> '' THROW 50000, @Reason, 1
END
GO

CREATE TRIGGER EmployeePRMaster_Unpaid ON EmployeePRMaster AFTER DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Reason varchar(400)
    SELECT @Reason = MAX(dbo.stops_deletion('PR', Employee_ID)) FROM deleted
    IF @Reason <> '' THROW 50000, @Reason, 1
END
GO

CREATE PROCEDURE DELETE_EMPLOYEE @Employee_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('EMPLOYEEMASTER', dbo.LoginUser(), @Employee_ID) = 1 THROW 50000, 'This record belongs to another branch.', 1
    DECLARE @Reason varchar(400) = dbo.stops_deletion('EM', @Employee_ID)
    IF @Reason <> '' THROW 50000, @Reason, 1
    EXECUTE LINQO_RESET_ACCOUNT 'E', @Employee_ID
    DELETE FROM History WHERE Employee_ID = @Employee_ID AND Order_ID IS NULL AND Customer_ID IS NULL
    UPDATE History SET Employee_ID = NULL WHERE Employee_ID = @Employee_ID AND Assignment_ID IS NULL
    DELETE FROM Planner WHERE EmployeeKey = @Employee_ID
    UPDATE ContactMaster SET Person_ID = NULL WHERE Person_ID = @Employee_ID

    -- His papers, and what waits to be sent about him.
    EXECUTE ONBOARDING_RESET_EMPLOYEE @Employee_ID
    DELETE FROM ONBOARDING_OUTBOUND WHERE Outbound_Filename = 'request-' + @Employee_ID + '.txt'
    DELETE FROM ATTACHMENTS WHERE Type = 'ECR' AND LEFT(Context_ID, 8) = @Employee_ID
    DELETE FROM BC_Batch WHERE Employee_ID = @Employee_ID
    DELETE FROM AIM_Deduction WHERE EmployeeKey = @Employee_ID
    DELETE FROM PORTAL_LETTER WHERE Employee_ID = @Employee_ID
    DELETE FROM EXPORT_LIST_MEMBERSHIP WHERE Employee_ID = @Employee_ID
    DELETE FROM QORCustomFieldValues WHERE ComponentKey = @Employee_ID AND (ComponentID LIKE 'EM%' OR ComponentID LIKE 'EN%')
    DELETE FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
END
GO

-- What is left of a past that has moved on with a division, order or contact goes after them.
CREATE PROCEDURE DELETE_CUSTOMER @Customer_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.RightTo('CM02') > 0 THROW 50000, 'You are not allowed to delete customers.', 1
    DECLARE @Reason varchar(400) = dbo.stops_deletion('CM', @Customer_ID)
    IF @Reason <> '' THROW 50000, @Reason, 1
    DELETE FROM History WHERE Customer_ID = @Customer_ID AND Division_ID IS NULL AND Employee_ID IS NULL
    UPDATE History SET Customer_ID = NULL WHERE Customer_ID = @Customer_ID
    DELETE FROM Planner WHERE CustomerKey = @Customer_ID AND DivisionKey IS NULL
    UPDATE Planner SET CustomerKey = NULL, DivisionKey = DivisionKey WHERE CustomerKey = @Customer_ID
    DELETE FROM WorksiteSupplement WHERE Customer_ID = @Customer_ID
    DELETE FROM CustomerBillingProfile WHERE CustomerKey = @Customer_ID
    DELETE FROM CustomerMaster WHERE Customer_ID = @Customer_ID
END
GO

CREATE PROCEDURE DELETE_DIVISION @Division_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('DIVISIONMASTER', dbo.LoginUser(), @Division_ID) = 1 THROW 50000, 'This record belongs to another branch.', 1
    DECLARE @Reason varchar(400) = dbo.stops_deletion('DV', @Division_ID)
    IF @Reason <> '' THROW 50000, @Reason, 1
    DELETE FROM History WHERE Division_ID = @Division_ID AND COALESCE(Contact_ID, Order_ID, Employee_ID) IS NULL
    UPDATE History SET Division_ID = NULL, Customer_ID = CASE WHEN COALESCE(Contact_ID, Order_ID) IS NULL THEN Customer_ID END WHERE Division_ID = @Division_ID
    DELETE FROM Planner WHERE DivisionKey = @Division_ID AND ContactKey IS NULL AND OrderKey IS NULL
    UPDATE Planner SET DivisionKey = NULL, CustomerKey = NULL WHERE DivisionKey = @Division_ID
    DELETE FROM DivisionMaster WHERE Division_ID = @Division_ID
END
GO

CREATE PROCEDURE DELETE_CONTACT @Contact_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('CONTACTMASTER', dbo.LoginUser(), @Contact_ID) = 1 THROW 50000, 'This record belongs to another branch.', 1
    DECLARE @Reason varchar(400) = dbo.stops_deletion('CT', @Contact_ID)
    IF @Reason <> '' THROW 50000, @Reason, 1
    EXECUTE LINQO_RESET_ACCOUNT 'C', @Contact_ID
    DELETE FROM History WHERE Contact_ID = @Contact_ID AND Order_ID IS NULL
    UPDATE History SET Contact_ID = NULL WHERE Contact_ID = @Contact_ID
    DELETE FROM Planner WHERE ContactKey = @Contact_ID
    DELETE FROM PORTAL_LETTER WHERE Contact_ID = @Contact_ID
    DELETE FROM EXPORT_LIST_MEMBERSHIP WHERE Contact_ID = @Contact_ID
    UPDATE EmployeeMaster SET Person_ID = NULL WHERE Person_ID = @Contact_ID
    UPDATE ResumeStatus SET ContactKey = NULL WHERE ContactKey = @Contact_ID
    UPDATE OrderCareerSupplement SET ResumeTo_Contact_ID = NULL WHERE ResumeTo_Contact_ID = @Contact_ID
    UPDATE DivisionCareerMaster SET ResumeTo_Contact_ID = NULL WHERE ResumeTo_Contact_ID = @Contact_ID
    UPDATE DivisionProject SET ContactKey = NULL WHERE ContactKey = @Contact_ID
    UPDATE DivisionTargetDOT SET ContactKey = NULL WHERE ContactKey = @Contact_ID
    UPDATE DivisionTargetSkill SET ContactKey = NULL WHERE ContactKey = @Contact_ID
    DELETE FROM ContactMaster WHERE Contact_ID = @Contact_ID
END
GO

CREATE PROCEDURE DELETE_VENDOR @Vendor_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Reason varchar(400) = dbo.stops_deletion('AV', @Vendor_ID)
    IF @Reason <> '' THROW 50000, @Reason, 1
    DELETE FROM VendorAffiliated WHERE Vendor_ID = @Vendor_ID
END
GO

CREATE PROCEDURE DELETE_ORDER @Order_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('ORDERMASTER', dbo.LoginUser(), @Order_ID) = 1 THROW 50000, 'This record belongs to another branch.', 1
    IF EXISTS (SELECT * FROM OrderAssignment WHERE Order_ID = @Order_ID)
       OR EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = @Order_ID AND (Employee_ID IS NOT NULL OR InvoicePrintDate IS NOT NULL))
        THROW 50000, 'An order that somebody has been found for can''t be deleted. It can be closed instead.', 1
    DELETE FROM History WHERE Order_ID = @Order_ID AND Assignment_ID IS NULL
    DELETE FROM Planner WHERE OrderKey = @Order_ID AND AssignmentKey IS NULL
    DELETE FROM ZentraMATCHSearches WHERE OrderKey = @Order_ID
    UPDATE ResumeStatus SET OrderKey = NULL WHERE OrderKey = @Order_ID
    DELETE FROM OrderMaster WHERE Order_ID = @Order_ID
END
GO

-- A withdrawn acceptance leaves no trace.
CREATE PROCEDURE DELETE_ASSIGNMENT @Assignment_ID char(8) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    IF dbo.IsHidden('ORDERASSIGNMENT', dbo.LoginUser(), @Assignment_ID) = 1 AND NOT EXISTS (SELECT * FROM AbandonedOffer WHERE Assignment_ID = @Assignment_ID) THROW 50000, 'This record belongs to another branch.', 1
    IF EXISTS (SELECT * FROM AIM_Timecard WHERE AssignmentKey = @Assignment_ID)
       OR EXISTS (SELECT * FROM WEB_TIMECARD WHERE AssignmentKey = @Assignment_ID)
        THROW 50000, 'An assignment that hours have been entered for can''t be deleted. It can be ended instead.', 1
    DELETE FROM History WHERE Assignment_ID = @Assignment_ID AND Event = 'AO'
    UPDATE History SET Assignment_ID = NULL WHERE Assignment_ID = @Assignment_ID
    DELETE FROM Planner WHERE AssignmentKey = @Assignment_ID
    DELETE FROM OrderAssignmentPayCodes WHERE Assignment_ID = @Assignment_ID
    DELETE FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Assignment_ID = @Assignment_ID
    DELETE FROM OrderAssignment WHERE Assignment_ID = @Assignment_ID
END
GO

-- A contact that is planned automatically keeps his item until he has been looked after.
CREATE PROCEDURE DELETE_PLANNER @PlannerKey char(8) AS
DELETE FROM Planner WHERE PlannerKey = @PlannerKey AND ISNULL(EventCode, '') <> 'PF'
GO

CREATE PROCEDURE DELETE_ORDERSEARCH @SearchKey char(8) AS
DELETE FROM OrderSearches WHERE SearchKey = @SearchKey
GO

CREATE PROCEDURE DELETE_ZENTRAMATCH @ZentraMATCHKey char(8) AS
DELETE FROM ZentraMATCHSearches WHERE ZentraMATCHKey = @ZentraMATCHKey
GO
