-- What keeps history entries, planned items and contacts in step.

-- What is not given follows from what is: assignment, order, contact, division, customer.
CREATE TRIGGER History_Kept ON History AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    IF UPDATE(Employee_ID) OR UPDATE(Customer_ID) OR UPDATE(Division_ID) OR UPDATE(Contact_ID) OR UPDATE(Order_ID) OR UPDATE(Assignment_ID)
        UPDATE History
        SET Order_ID = OM.Order_ID, Employee_ID = EM.Employee_ID, Division_ID = DM.Division_ID, Customer_ID = CM.Customer_ID,
            Employee_Name = RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), Customer_Name = CM.Customer_Name, Division_Name = DM.Division_Name,
            Contact_Name = RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name)
        FROM History H
             INNER JOIN inserted CHANGED ON CHANGED.History_ID = H.History_ID
             LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = H.Assignment_ID
             LEFT JOIN OrderMaster OM ON OM.Order_ID = ISNULL(H.Order_ID, OA.Order_ID)
             LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = ISNULL(H.Employee_ID, OA.Employee_ID)
             LEFT JOIN ContactMaster CT ON CT.Contact_ID = H.Contact_ID
             LEFT JOIN DivisionMaster DM ON DM.Division_ID = COALESCE(H.Division_ID, OM.Division_ID, CT.Division_ID)
             LEFT JOIN CustomerMaster CM ON CM.Customer_ID = ISNULL(H.Customer_ID, DM.Customer_ID)
END
GO

CREATE TRIGGER Planner_Kept ON Planner AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(AssignmentKey) OR UPDATE(OrderKey) OR UPDATE(ContactKey) OR UPDATE(DivisionKey)
        UPDATE Planner
        SET OrderKey = OM.Order_ID, EmployeeKey = ISNULL(P.EmployeeKey, OA.Employee_ID), DivisionKey = DM.Division_ID, CustomerKey = ISNULL(P.CustomerKey, DM.Customer_ID)
        FROM Planner P
             INNER JOIN inserted CHANGED ON CHANGED.PlannerKey = P.PlannerKey
             LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = P.AssignmentKey
             LEFT JOIN OrderMaster OM ON OM.Order_ID = ISNULL(P.OrderKey, OA.Order_ID)
             LEFT JOIN ContactMaster CT ON CT.Contact_ID = P.ContactKey
             LEFT JOIN DivisionMaster DM ON DM.Division_ID = COALESCE(P.DivisionKey, OM.Division_ID, CT.Division_ID)
END
GO

-- The next date of a contact, and the open item for it. A code of IO_ContactAutoPlan is a number of days, L (by the sales level) or N.
-- A date that somebody has chosen stays until the plan changes or the contact has been looked after.
CREATE PROCEDURE PLAN_CONTACT @Contact_ID char(8), @KeepsDate bit = 0 AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Days int, @Last datetime, @Next datetime, @Owner varchar(36), @Name varchar(60), @Item char(8)
    SELECT @Owner = CT.UserOwner, @Name = RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name), @Next = CT.Auto_Planning_Next_Date,
           @Days = CASE WHEN CT.Inactive = 1 THEN NULL WHEN CT.Auto_Planning = 'L' THEN 365 / NULLIF(SALES.Auto_Planning_Count, 0)
                        WHEN CT.Auto_Planning LIKE '[1-9]%' AND CT.Auto_Planning NOT LIKE '%[^0-9]%' THEN CONVERT(int, CT.Auto_Planning) END
    FROM ContactMaster CT JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID LEFT JOIN IO_DivisionLevel SALES ON SALES.Code = DM.Sales_Level
    WHERE CT.Contact_ID = @Contact_ID
    SELECT @Last = MAX(Actual_DateTime) FROM History WHERE Contact_ID = @Contact_ID AND AutoPlanningStatus = 'YES'
    SET @Next = CASE WHEN @Days IS NULL THEN NULL WHEN @Last IS NULL OR @KeepsDate = 1 THEN ISNULL(@Next, CONVERT(date, GETDATE())) ELSE DATEADD(day, @Days, CONVERT(date, @Last)) END
    UPDATE ContactMaster SET Auto_Planning_Next_Date = @Next WHERE Contact_ID = @Contact_ID

    SELECT @Item = MIN(PlannerKey) FROM Planner WHERE ContactKey = @Contact_ID AND EventCode = 'PF' AND IsCompleted = 0
    IF @Next IS NULL
        DELETE FROM Planner WHERE PlannerKey = @Item AND IsTimeless = 1
    ELSE IF @Item IS NOT NULL
        UPDATE Planner SET DatetimeSuggested = @Next, UserOwner = @Owner WHERE PlannerKey = @Item AND IsTimeless = 1
    ELSE
    BEGIN
        EXECUTE TakeNextKey 'Planner', @Item OUTPUT
        INSERT INTO Planner (PlannerKey, UserOwner, EventCode, Subject, DatetimeSuggested, IsTimeless, CustomerKey, DivisionKey, ContactKey)
        SELECT @Item, @Owner, 'PF', 'Contact ' + @Name, @Next, 1, DM.Customer_ID, DM.Division_ID, @Contact_ID
        FROM ContactMaster CT JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID WHERE CT.Contact_ID = @Contact_ID
    END
END
GO

-- Five things move the date: how the contact is planned, how much his division is worth, what happened with him, what becomes of
-- the item, and who moves it.
CREATE TRIGGER ContactMaster_Plan ON ContactMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Contact char(8), @KeepsDate bit
    IF UPDATE(Auto_Planning) OR UPDATE(Inactive) OR UPDATE(UserOwner) OR UPDATE(Division_ID)
        SELECT @Contact = MIN(Contact_ID) FROM inserted
    WHILE @Contact IS NOT NULL
    BEGIN
        SET @KeepsDate = CASE WHEN EXISTS (SELECT * FROM inserted N, deleted O
                                           WHERE N.Contact_ID = @Contact AND O.Contact_ID = @Contact AND O.Auto_Planning = N.Auto_Planning AND O.Inactive = N.Inactive) THEN 1 ELSE 0 END
        EXECUTE PLAN_CONTACT @Contact, @KeepsDate
        SELECT @Contact = MIN(Contact_ID) FROM inserted WHERE Contact_ID > @Contact
    END
END
GO

-- Another sales level asks for another number of contacts a year.
CREATE TRIGGER DivisionMaster_Plan ON DivisionMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Contact char(8)
    IF NOT UPDATE(Sales_Level) RETURN
    SELECT CT.Contact_ID INTO #Followed
    FROM ContactMaster CT, inserted N, deleted O
    WHERE N.Division_ID = CT.Division_ID AND O.Division_ID = N.Division_ID AND CT.Auto_Planning = 'L' AND ISNULL(O.Sales_Level, '') <> ISNULL(N.Sales_Level, '')
    SELECT @Contact = MIN(Contact_ID) FROM #Followed
    WHILE @Contact IS NOT NULL
    BEGIN
        EXECUTE PLAN_CONTACT @Contact
        SELECT @Contact = MIN(Contact_ID) FROM #Followed WHERE Contact_ID > @Contact
    END
END
GO

CREATE TRIGGER History_Plan ON History AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Contact char(8)
    CREATE TABLE #Met (Contact_ID char(8) COLLATE DATABASE_DEFAULT)
    INSERT INTO #Met (Contact_ID)
    SELECT DISTINCT ISNULL(N.Contact_ID, O.Contact_ID)
    FROM (SELECT History_ID, Contact_ID, Actual_DateTime FROM inserted WHERE AutoPlanningStatus = 'YES') N
         FULL JOIN (SELECT History_ID, Contact_ID, Actual_DateTime FROM deleted WHERE AutoPlanningStatus = 'YES') O
         ON O.History_ID = N.History_ID AND O.Contact_ID = N.Contact_ID AND O.Actual_DateTime = N.Actual_DateTime
    WHERE N.History_ID IS NULL OR O.History_ID IS NULL
    SELECT @Contact = MIN(Contact_ID) FROM #Met
    WHILE @Contact IS NOT NULL
    BEGIN
        EXECUTE PLAN_CONTACT @Contact
        SELECT @Contact = MIN(Contact_ID) FROM #Met WHERE Contact_ID > @Contact
    END
END
GO

CREATE TRIGGER Planner_Plan ON Planner AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Contact char(8)
    IF UPDATE(DatetimeSuggested) OR UPDATE(DatetimeActual)
        UPDATE ContactMaster SET Auto_Planning_Next_Date = ISNULL(ITEM.DatetimeActual, ITEM.DatetimeSuggested)
        FROM ContactMaster CT, inserted ITEM
        WHERE CT.Contact_ID = ITEM.ContactKey AND ITEM.EventCode = 'PF' AND ITEM.IsCompleted = 0
          AND CT.Auto_Planning_Next_Date <> ISNULL(ITEM.DatetimeActual, ITEM.DatetimeSuggested)
    IF NOT UPDATE(IsCompleted) AND NOT UPDATE(EventCode) RETURN
    CREATE TABLE #Done (ContactKey char(8) COLLATE DATABASE_DEFAULT)
    INSERT INTO #Done (ContactKey)
    SELECT O.ContactKey FROM deleted O, inserted N
    WHERE N.PlannerKey = O.PlannerKey AND O.EventCode = 'PF' AND (N.IsCompleted <> O.IsCompleted OR ISNULL(N.EventCode, '') <> 'PF')
    SELECT @Contact = MIN(ContactKey) FROM #Done
    WHILE @Contact IS NOT NULL
    BEGIN
        EXECUTE PLAN_CONTACT @Contact
        SELECT @Contact = MIN(ContactKey) FROM #Done WHERE ContactKey > @Contact
    END
END
GO

-- A decision about health coverage shows at once.
CREATE TRIGGER History_HealthCare ON History AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @First char(8), @Last char(8)
    SELECT @First = MIN(Employee_ID), @Last = MAX(Employee_ID)
    FROM (SELECT Employee_ID FROM inserted WHERE Healthcare_Date IS NOT NULL UNION SELECT Employee_ID FROM deleted WHERE Healthcare_Date IS NOT NULL) CHANGED
    IF @First <> @Last SET @First = NULL
    IF @Last IS NOT NULL EXECUTE HEALTHCARE_EVALUATE @First
END
GO
