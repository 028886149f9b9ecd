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

-- The next dates of the contacts in #Planned, and the open items for them. A code of IO_ContactAutoPlan is a number of days, L (by the
-- sales level) or N. A date that somebody has chosen stays until the plan changes or the contact has been looked after.
CREATE PROCEDURE PLAN_CONTACTS AS
BEGIN
    SET NOCOUNT ON
    UPDATE ContactMaster
    SET Auto_Planning_Next_Date = CASE WHEN FOLLOWED.Days IS NULL THEN NULL
                                       WHEN FOLLOWED.LastMet IS NULL OR FOLLOWED.KeepsDate = 1 THEN ISNULL(CT.Auto_Planning_Next_Date, CONVERT(date, GETDATE()))
                                       ELSE DATEADD(day, FOLLOWED.Days, CONVERT(date, FOLLOWED.LastMet)) END
    FROM ContactMaster CT
         INNER JOIN (SELECT C.Contact_ID, P.KeepsDate, (SELECT MAX(Actual_DateTime) FROM History WHERE Contact_ID = C.Contact_ID AND AutoPlanningStatus = 'YES') AS LastMet,
                            CASE WHEN C.Inactive = 1 THEN NULL WHEN C.Auto_Planning = 'L' THEN 365 / NULLIF(SALES.Auto_Planning_Count, 0)
                                 WHEN C.Auto_Planning LIKE '[1-9]%' AND C.Auto_Planning NOT LIKE '%[^0-9]%' THEN CONVERT(int, C.Auto_Planning) END AS Days
                     FROM #Planned P JOIN ContactMaster C ON C.Contact_ID = P.Contact_ID JOIN DivisionMaster DM ON DM.Division_ID = C.Division_ID
                          LEFT JOIN IO_DivisionLevel SALES ON SALES.Code = DM.Sales_Level) FOLLOWED ON FOLLOWED.Contact_ID = CT.Contact_ID

    SELECT CT.Contact_ID, CT.Auto_Planning_Next_Date AS NextDate, CT.UserOwner,
           (SELECT MIN(PlannerKey) FROM Planner WHERE ContactKey = CT.Contact_ID AND EventCode = 'PF' AND IsCompleted = 0) AS Item
    INTO #Items FROM ContactMaster CT WHERE CT.Contact_ID IN (SELECT Contact_ID FROM #Planned)
    DELETE FROM Planner WHERE IsTimeless = 1 AND PlannerKey IN (SELECT Item FROM #Items WHERE NextDate IS NULL)
    UPDATE Planner SET DatetimeSuggested = I.NextDate, UserOwner = I.UserOwner
    FROM Planner P INNER JOIN #Items I ON I.Item = P.PlannerKey WHERE P.IsTimeless = 1 AND I.NextDate IS NOT NULL

    DECLARE @New int, @LastKey char(8)
    SELECT @New = COUNT(*) FROM #Items WHERE Item IS NULL AND NextDate IS NOT NULL
    IF @New = 0 RETURN
    EXECUTE TakeNextKey 'Planner', @LastKey OUTPUT, @New
    INSERT INTO Planner (PlannerKey, UserOwner, EventCode, Subject, DatetimeSuggested, IsTimeless, CustomerKey, DivisionKey, ContactKey)
    SELECT RIGHT('00000000' + CONVERT(varchar(8), @LastKey + 1 - ROW_NUMBER() OVER (ORDER BY CT.Contact_ID DESC)), 8), CT.UserOwner, 'PF',
           'Contact ' + RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name), I.NextDate, 1, DM.Customer_ID, DM.Division_ID, CT.Contact_ID
    FROM #Items I JOIN ContactMaster CT ON CT.Contact_ID = I.Contact_ID JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID
    WHERE I.Item IS NULL AND I.NextDate IS NOT NULL
END
GO

-- The item is named after the contact, under his present name. Five things move the date: how the contact is planned, how much his
-- division is worth, what happened with him, what becomes of the item, and who moves it.
CREATE TRIGGER ContactMaster_Plan ON ContactMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(First_Name) OR UPDATE(Last_Name)
        UPDATE Planner SET Subject = 'Contact ' + RTRIM(N.First_Name) + ' ' + RTRIM(N.Last_Name)
        FROM Planner P, inserted N, deleted O
        WHERE O.Contact_ID = N.Contact_ID AND P.ContactKey = N.Contact_ID AND P.EventCode = 'PF' AND P.IsCompleted = 0
          AND P.Subject = 'Contact ' + RTRIM(O.First_Name) + ' ' + RTRIM(O.Last_Name)
    IF NOT (UPDATE(Auto_Planning) OR UPDATE(Inactive) OR UPDATE(UserOwner) OR UPDATE(Division_ID)) RETURN
    CREATE TABLE #Planned (Contact_ID char(8) COLLATE DATABASE_DEFAULT, KeepsDate bit)
    INSERT INTO #Planned (Contact_ID, KeepsDate)
    SELECT N.Contact_ID, CASE WHEN O.Auto_Planning = N.Auto_Planning AND O.Inactive = N.Inactive THEN 1 ELSE 0 END
    FROM inserted N LEFT JOIN deleted O ON O.Contact_ID = N.Contact_ID
    EXECUTE PLAN_CONTACTS
END
GO

-- Another sales level asks for another number of contacts a year.
CREATE TRIGGER DivisionMaster_Plan ON DivisionMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(Sales_Level) RETURN
    CREATE TABLE #Planned (Contact_ID char(8) COLLATE DATABASE_DEFAULT, KeepsDate bit)
    INSERT INTO #Planned (Contact_ID, KeepsDate)
    SELECT CT.Contact_ID, 0
    FROM ContactMaster CT, inserted N, deleted O
    WHERE N.Division_ID = CT.Division_ID AND O.Division_ID = N.Division_ID AND CT.Auto_Planning = 'L' AND ISNULL(O.Sales_Level, '') <> ISNULL(N.Sales_Level, '')
    EXECUTE PLAN_CONTACTS
END
GO

CREATE TRIGGER History_Plan ON History AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    CREATE TABLE #Planned (Contact_ID char(8) COLLATE DATABASE_DEFAULT, KeepsDate bit)
    INSERT INTO #Planned (Contact_ID, KeepsDate)
    SELECT DISTINCT ISNULL(N.Contact_ID, O.Contact_ID), 0
    FROM (SELECT History_ID, Contact_ID, Actual_DateTime FROM inserted WHERE AutoPlanningStatus = 'YES') N
         FULL JOIN (SELECT History_ID, Contact_ID, Actual_DateTime FROM deleted WHERE AutoPlanningStatus = 'YES') O
         ON O.History_ID = N.History_ID AND O.Contact_ID = N.Contact_ID AND O.Actual_DateTime = N.Actual_DateTime
    WHERE N.History_ID IS NULL OR O.History_ID IS NULL
    IF @@ROWCOUNT > 0 EXECUTE PLAN_CONTACTS
END
GO

CREATE TRIGGER Planner_Plan ON Planner AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(DatetimeSuggested) OR UPDATE(DatetimeActual)
        UPDATE ContactMaster SET Auto_Planning_Next_Date = ISNULL(ITEM.DatetimeActual, ITEM.DatetimeSuggested)
        FROM ContactMaster CT, inserted ITEM
        WHERE CT.Contact_ID = ITEM.ContactKey AND ITEM.EventCode = 'PF' AND ITEM.IsCompleted = 0
          AND CT.Auto_Planning_Next_Date <> ISNULL(ITEM.DatetimeActual, ITEM.DatetimeSuggested)
    IF NOT UPDATE(IsCompleted) AND NOT UPDATE(EventCode) RETURN
    CREATE TABLE #Planned (Contact_ID char(8) COLLATE DATABASE_DEFAULT, KeepsDate bit)
    INSERT INTO #Planned (Contact_ID, KeepsDate)
    SELECT DISTINCT O.ContactKey, 0 FROM deleted O, inserted N
    WHERE N.PlannerKey = O.PlannerKey AND O.EventCode = 'PF' AND (N.IsCompleted <> O.IsCompleted OR ISNULL(N.EventCode, '') <> 'PF')
    IF @@ROWCOUNT > 0 EXECUTE PLAN_CONTACTS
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
