-- Deleting a master record. What only belongs to it goes with it; what others rely on makes the delete fail,
-- and the client rolls back. Satellite tables go by their foreign keys.

CREATE PROCEDURE DELETE_EMPLOYEE @Employee_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM OrderAssignment WHERE Employee_ID = @Employee_ID) OR EXISTS (SELECT * FROM OrderCareer WHERE Employee_ID = @Employee_ID)
    BEGIN
        RAISERROR('An employee who has been on an assignment can''t be deleted. He can be made inactive instead.', 16, 1)
        RETURN
    END
    EXECUTE LINQO_RESET_ACCOUNT 'E', @Employee_ID
    DELETE FROM History WHERE Employee_ID = @Employee_ID AND Order_ID IS NULL AND Customer_ID IS NULL
    UPDATE History SET Employee_ID = NULL WHERE Employee_ID = @Employee_ID AND Assignment_ID IS NULL
    DELETE FROM Planner WHERE EmployeeKey = @Employee_ID
    UPDATE ContactMaster SET Person_ID = NULL WHERE Person_ID = @Employee_ID
    DELETE FROM EmployeeMaster WHERE Employee_ID = @Employee_ID
END
GO

CREATE PROCEDURE DELETE_CUSTOMER @Customer_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM DivisionMaster WHERE Customer_ID = @Customer_ID)
    BEGIN
        RAISERROR('A customer who has divisions can''t be deleted. Tick "Do Not Service" instead.', 16, 1)
        RETURN
    END
    DELETE FROM History WHERE Customer_ID = @Customer_ID AND Division_ID IS NULL
    DELETE FROM Planner WHERE CustomerKey = @Customer_ID AND DivisionKey IS NULL
    DELETE FROM WorksiteSupplement WHERE Customer_ID = @Customer_ID
    DELETE FROM CustomerBillingProfile WHERE CustomerKey = @Customer_ID
    DELETE FROM CustomerMaster WHERE Customer_ID = @Customer_ID
END
GO

CREATE PROCEDURE DELETE_DIVISION @Division_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM ContactMaster WHERE Division_ID = @Division_ID) OR EXISTS (SELECT * FROM OrderMaster WHERE Division_ID = @Division_ID)
    BEGIN
        RAISERROR('A division that has contacts or orders can''t be deleted. It can be hidden instead.', 16, 1)
        RETURN
    END
    DELETE FROM History WHERE Division_ID = @Division_ID AND Contact_ID IS NULL AND Order_ID IS NULL
    DELETE FROM Planner WHERE DivisionKey = @Division_ID AND ContactKey IS NULL AND OrderKey IS NULL
    DELETE FROM DivisionMaster WHERE Division_ID = @Division_ID
END
GO

CREATE PROCEDURE DELETE_CONTACT @Contact_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM OrderMaster
               WHERE TakenContactKey = @Contact_ID OR StartContactKey = @Contact_ID OR SupervisorContactKey = @Contact_ID)
    BEGIN
        RAISERROR('A contact whom an order names can''t be deleted. He can be hidden instead.', 16, 1)
        RETURN
    END
    EXECUTE LINQO_RESET_ACCOUNT 'C', @Contact_ID
    DELETE FROM History WHERE Contact_ID = @Contact_ID AND Order_ID IS NULL
    UPDATE History SET Contact_ID = NULL WHERE Contact_ID = @Contact_ID
    DELETE FROM Planner WHERE ContactKey = @Contact_ID
    UPDATE EmployeeMaster SET Person_ID = NULL WHERE Person_ID = @Contact_ID
    DELETE FROM ContactMaster WHERE Contact_ID = @Contact_ID
END
GO

CREATE PROCEDURE DELETE_VENDOR @Vendor_ID char(8) AS
DELETE FROM VendorAffiliated WHERE Vendor_ID = @Vendor_ID
GO

CREATE PROCEDURE DELETE_ORDER @Order_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM OrderAssignment WHERE Order_ID = @Order_ID)
       OR EXISTS (SELECT * FROM OrderCareer WHERE Order_ID = @Order_ID AND (Employee_ID IS NOT NULL OR InvoicePrintDate IS NOT NULL))
    BEGIN
        RAISERROR('An order that somebody has been found for can''t be deleted. It can be closed instead.', 16, 1)
        RETURN
    END
    DELETE FROM History WHERE Order_ID = @Order_ID AND Assignment_ID IS NULL
    DELETE FROM Planner WHERE OrderKey = @Order_ID AND AssignmentKey IS NULL
    DELETE FROM ZentraMATCHSearches WHERE OrderKey = @Order_ID
    DELETE FROM OrderMaster WHERE Order_ID = @Order_ID
END
GO

-- A withdrawn acceptance leaves no trace.
CREATE PROCEDURE DELETE_ASSIGNMENT @Assignment_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM AIM_Timecard WHERE AssignmentKey = @Assignment_ID)
       OR EXISTS (SELECT * FROM WEB_TIMECARD WHERE AssignmentKey = @Assignment_ID)
    BEGIN
        RAISERROR('An assignment that hours have been entered for can''t be deleted. It can be ended instead.', 16, 1)
        RETURN
    END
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
