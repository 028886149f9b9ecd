-- What is open follows a record that moves; what is past stays where it was. Each takes along what belongs to it: a division
-- its open orders, an order its open assignments, and all of them, like a contact, what is planned with them.

-- By which of its billing profiles a customer pays for a division's work.
CREATE FUNCTION dbo.billing_profile_of (@Customer_ID char(8), @Division_ID char(8)) RETURNS char(8) AS
BEGIN
    RETURN ISNULL((SELECT BP.BillingProfileKey FROM DivisionMaster DM INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DM.BillingProfileKey
                   WHERE DM.Division_ID = @Division_ID AND BP.CustomerKey = @Customer_ID),
                  (SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey = @Customer_ID))
END
GO

-- The contact of something that now belongs to a customer and, perhaps, has left a division: nobody from there.
CREATE FUNCTION dbo.contact_after_move (@Contact_ID char(8), @Customer_ID char(8), @Left_ID char(8)) RETURNS char(8) WITH EXECUTE AS OWNER AS
BEGIN
    RETURN (SELECT CT.Contact_ID FROM ContactMaster CT INNER JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID
            WHERE CT.Contact_ID = @Contact_ID AND DM.Customer_ID = @Customer_ID AND CT.Division_ID <> ISNULL(@Left_ID, ''))
END
GO

CREATE TRIGGER DivisionMaster_Moves ON DivisionMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(Customer_ID) OR NOT EXISTS (SELECT * FROM inserted N, deleted O WHERE O.Division_ID = N.Division_ID AND O.Customer_ID <> N.Customer_ID) RETURN
    UPDATE OrderMaster SET Division_ID = Division_ID WHERE (End_Actual_Date IS NULL OR End_Actual_Date > GETDATE()) AND Division_ID IN (SELECT Division_ID FROM inserted)
    UPDATE ContactMaster SET Division_ID = Division_ID WHERE Division_ID IN (SELECT Division_ID FROM inserted)
    UPDATE Planner SET CustomerKey = DM.Customer_ID
    FROM Planner P, inserted DM
    WHERE P.DivisionKey = DM.Division_ID AND P.CustomerKey <> DM.Customer_ID AND P.IsCompleted = 0
END
GO

-- The billing profiles of a contact's customer whose invoices he gets a copy of.
CREATE VIEW InvoicesOfContact AS
SELECT CT.Contact_ID, BP.BillingProfileKey, BP.ProfileDescription, BP.CustomerKey AS Customer_ID, COPY.InternetSMTPEmail
FROM ContactMaster CT
     INNER JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID
     INNER JOIN CustomerBillingProfile BP ON BP.CustomerKey = DM.Customer_ID
     INNER JOIN CustomerBillingProfileRecipient COPY ON COPY.BillingProfileKey = BP.BillingProfileKey AND COPY.InternetSMTPEmail = CT.InternetSMTPEmail
GO

-- A contact who goes to another customer leaves the orders of the first, and nobody is to call him about them or send him its invoices. A division that has its
-- primary contact keeps him when another one comes.
CREATE TRIGGER ContactMaster_Moves ON ContactMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(Division_ID) RETURN
    IF NOT UPDATE(IsPrimaryContact)
        UPDATE ContactMaster SET IsPrimaryContact = 0
        FROM ContactMaster CT, deleted BEFORE
        WHERE CT.Contact_ID = BEFORE.Contact_ID AND CT.Division_ID <> BEFORE.Division_ID AND CT.IsPrimaryContact = 1
          AND EXISTS (SELECT * FROM ContactMaster OWN WHERE OWN.Division_ID = CT.Division_ID AND OWN.Contact_ID <> CT.Contact_ID AND OWN.IsPrimaryContact = 1 AND OWN.Inactive = 0)
    UPDATE Planner
    SET DivisionKey = CASE WHEN P.OrderKey IS NULL THEN CT.Division_ID ELSE P.DivisionKey END, CustomerKey = CASE WHEN P.OrderKey IS NULL THEN DM.Customer_ID ELSE P.CustomerKey END,
        ContactKey = CASE WHEN P.OrderKey IS NULL OR P.CustomerKey = DM.Customer_ID THEN P.ContactKey END
    FROM Planner P, inserted CT, DivisionMaster DM
    WHERE P.ContactKey = CT.Contact_ID AND DM.Division_ID = CT.Division_ID AND (P.DivisionKey <> CT.Division_ID OR P.CustomerKey <> DM.Customer_ID) AND P.IsCompleted = 0
    UPDATE OrderMaster
    SET TakenContactKey = dbo.contact_after_move(OM.TakenContactKey, OM.Customer_ID, NULL), StartContactKey = dbo.contact_after_move(OM.StartContactKey, OM.Customer_ID, NULL),
        SupervisorContactKey = dbo.contact_after_move(OM.SupervisorContactKey, OM.Customer_ID, NULL)
    FROM OrderMaster OM, inserted CT, DivisionMaster DM
    WHERE CT.Contact_ID IN (OM.TakenContactKey, OM.StartContactKey, OM.SupervisorContactKey) AND DM.Division_ID = CT.Division_ID
      AND DM.Customer_ID <> OM.Customer_ID AND (OM.End_Actual_Date IS NULL OR OM.End_Actual_Date > GETDATE())
    DELETE FROM CustomerBillingProfileRecipient
    WHERE EXISTS (SELECT * FROM deleted BEFORE
                       INNER JOIN DivisionMaster FORMER ON FORMER.Division_ID = BEFORE.Division_ID
                       INNER JOIN CustomerBillingProfile BP ON BP.CustomerKey = FORMER.Customer_ID
                       INNER JOIN inserted CT ON CT.Contact_ID = BEFORE.Contact_ID
                       INNER JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID
                  WHERE BP.BillingProfileKey = CustomerBillingProfileRecipient.BillingProfileKey AND DM.Customer_ID <> FORMER.Customer_ID
                    AND BEFORE.InternetSMTPEmail = CustomerBillingProfileRecipient.InternetSMTPEmail)
END
GO

-- An order belongs to the customer of its division. What it had from the former one it leaves behind: contacts, unless the same
-- save names them, and with another customer also work site, approver and billing profile, unless they are this one's.
CREATE TRIGGER OrderMaster_Moves ON OrderMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Named varchar(4) = ''
    IF NOT EXISTS (SELECT * FROM deleted)
        UPDATE OrderMaster SET Customer_ID = DM.Customer_ID
        FROM OrderMaster OM, inserted CHANGED, DivisionMaster DM
        WHERE OM.Order_ID = CHANGED.Order_ID AND DM.Division_ID = CHANGED.Division_ID
    ELSE IF UPDATE(Division_ID) OR UPDATE(End_Actual_Date) -- it is open again
    BEGIN
        IF UPDATE(TakenContactKey) SET @Named = @Named + 'T'
        IF UPDATE(StartContactKey) SET @Named = @Named + 'R'
        IF UPDATE(SupervisorContactKey) SET @Named = @Named + 'S'
        IF UPDATE(QX4ApproverSMTP) SET @Named = @Named + 'A'
        CREATE TABLE #MovedOrder (Order_ID char(8) COLLATE DATABASE_DEFAULT, Customer_ID char(8) COLLATE DATABASE_DEFAULT, Former_ID char(8) COLLATE DATABASE_DEFAULT, Left_ID char(8) COLLATE DATABASE_DEFAULT, BillingProfileKey char(8) COLLATE DATABASE_DEFAULT,
                                  PurchaseOrder varchar(50) COLLATE DATABASE_DEFAULT, Field01 varchar(15) COLLATE DATABASE_DEFAULT, Field02 varchar(15) COLLATE DATABASE_DEFAULT, Field03 varchar(15) COLLATE DATABASE_DEFAULT)
        INSERT INTO #MovedOrder (Order_ID, Customer_ID, Former_ID, Left_ID, BillingProfileKey, PurchaseOrder, Field01, Field02, Field03)
        SELECT OM.Order_ID, DM.Customer_ID, BEFORE.Customer_ID, NULLIF(BEFORE.Division_ID, OM.Division_ID), BEFORE.BillingProfileKey,
               BEFORE.PurchaseOrder, BEFORE.InvoiceField01Data, BEFORE.InvoiceField02Data, BEFORE.InvoiceField03Data
        FROM OrderMaster OM INNER JOIN deleted BEFORE ON BEFORE.Order_ID = OM.Order_ID INNER JOIN DivisionMaster DM ON DM.Division_ID = OM.Division_ID
        WHERE OM.Division_ID <> ISNULL(BEFORE.Division_ID, '') OR (OM.End_Actual_Date IS NULL OR OM.End_Actual_Date > GETDATE()) AND DM.Customer_ID <> ISNULL(OM.Customer_ID, '')
        IF NOT EXISTS (SELECT * FROM #MovedOrder) RETURN

        UPDATE OrderMaster
        SET Customer_ID = MOVED.Customer_ID, Supplement_ID = SITE.Supplement_ID,
            TakenContactKey = CASE WHEN @Named LIKE '%T%' THEN OM.TakenContactKey ELSE dbo.contact_after_move(OM.TakenContactKey, MOVED.Customer_ID, MOVED.Left_ID) END,
            StartContactKey = CASE WHEN @Named LIKE '%R%' THEN OM.StartContactKey ELSE dbo.contact_after_move(OM.StartContactKey, MOVED.Customer_ID, MOVED.Left_ID) END,
            SupervisorContactKey = CASE WHEN @Named LIKE '%S%' THEN OM.SupervisorContactKey ELSE dbo.contact_after_move(OM.SupervisorContactKey, MOVED.Customer_ID, MOVED.Left_ID) END,
            QX4ApproverSMTP = CASE WHEN @Named LIKE '%A%' OR MOVED.Customer_ID = MOVED.Former_ID THEN OM.QX4ApproverSMTP END,
            BillingProfileKey = COALESCE(OWN.BillingProfileKey, USUAL.BillingProfileKey, OM.BillingProfileKey), TaxSchedule = ISNULL(USUAL.TaxSchedule, OM.TaxSchedule),
            PurchaseOrder = CASE WHEN USUAL.BillingProfileKey IS NULL THEN OM.PurchaseOrder ELSE USUAL.PurchaseOrder END,
            InvoiceField01Data = CASE WHEN USUAL.BillingProfileKey IS NULL THEN OM.InvoiceField01Data ELSE USUAL.InvoiceField01Data END,
            InvoiceField02Data = CASE WHEN USUAL.BillingProfileKey IS NULL THEN OM.InvoiceField02Data ELSE USUAL.InvoiceField02Data END,
            InvoiceField03Data = CASE WHEN USUAL.BillingProfileKey IS NULL THEN OM.InvoiceField03Data ELSE USUAL.InvoiceField03Data END
        FROM OrderMaster OM
             INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = OM.Order_ID
             LEFT JOIN WorksiteSupplement SITE ON SITE.Supplement_ID = OM.Supplement_ID AND SITE.Customer_ID = MOVED.Customer_ID
             LEFT JOIN CustomerBillingProfile OWN ON OWN.BillingProfileKey = OM.BillingProfileKey AND OWN.CustomerKey = MOVED.Customer_ID
             LEFT JOIN CustomerBillingProfile USUAL ON OWN.BillingProfileKey IS NULL AND USUAL.BillingProfileKey = dbo.billing_profile_of(MOVED.Customer_ID, OM.Division_ID)
        UPDATE OrderCareerSupplement SET ResumeTo_Contact_ID = dbo.contact_after_move(ResumeTo_Contact_ID, MOVED.Customer_ID, MOVED.Left_ID)
        FROM OrderCareerSupplement INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = OrderCareerSupplement.Order_ID

        -- Who has left worked for the former customer, and hours that are paid or billed are his, too: on his terms.
        UPDATE OrderAssignment
        SET PurchaseOrder = COALESCE(NULLIF(OA.PurchaseOrder, ''), MOVED.PurchaseOrder), InvoiceField01Data = COALESCE(NULLIF(OA.InvoiceField01Data, ''), MOVED.Field01),
            InvoiceField02Data = COALESCE(NULLIF(OA.InvoiceField02Data, ''), MOVED.Field02), InvoiceField03Data = COALESCE(NULLIF(OA.InvoiceField03Data, ''), MOVED.Field03)
        FROM OrderAssignment INNER JOIN AssignmentToday OA ON OA.Assignment_ID = OrderAssignment.Assignment_ID INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = OA.Order_ID AND MOVED.Customer_ID <> MOVED.Former_ID
        WHERE OA.IsOpen = 0 AND OA.Customer_ID = MOVED.Former_ID
        UPDATE AIM_Timecard
        SET BillingProfileKey = MOVED.BillingProfileKey,
            PONumber = COALESCE(NULLIF(SLIP.PONumber, ''), NULLIF(OA.PurchaseOrder, ''), MOVED.PurchaseOrder), InvoiceField01Data = COALESCE(NULLIF(SLIP.InvoiceField01Data, ''), NULLIF(OA.InvoiceField01Data, ''), MOVED.Field01),
            InvoiceField02Data = COALESCE(NULLIF(SLIP.InvoiceField02Data, ''), NULLIF(OA.InvoiceField02Data, ''), MOVED.Field02), InvoiceField03Data = COALESCE(NULLIF(SLIP.InvoiceField03Data, ''), NULLIF(OA.InvoiceField03Data, ''), MOVED.Field03)
        FROM AIM_Timecard SLIP
             INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey
             INNER JOIN AssignmentToday OA ON OA.Assignment_ID = SLIP.AssignmentKey
             INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = OA.Order_ID AND MOVED.Customer_ID <> MOVED.Former_ID
        WHERE SLIP.BillingProfileKey IS NULL AND (HEAD.PayrollStatus = '9' OR HEAD.BillingStatus = '9' OR OA.IsOpen = 0)
        UPDATE AIM_Timecard
        SET BillingProfileKey = MOVED.BillingProfileKey,
            PONumber = COALESCE(NULLIF(SLIP.PONumber, ''), MOVED.PurchaseOrder), InvoiceField01Data = COALESCE(NULLIF(SLIP.InvoiceField01Data, ''), MOVED.Field01),
            InvoiceField02Data = COALESCE(NULLIF(SLIP.InvoiceField02Data, ''), MOVED.Field02), InvoiceField03Data = COALESCE(NULLIF(SLIP.InvoiceField03Data, ''), MOVED.Field03)
        FROM AIM_Timecard SLIP
             INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus = '9'
             INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = SLIP.OrderKey AND MOVED.Customer_ID <> MOVED.Former_ID
        WHERE SLIP.BillingProfileKey IS NULL

        UPDATE OrderAssignment SET Order_ID = OrderAssignment.Order_ID
        FROM OrderAssignment INNER JOIN AssignmentToday OA ON OA.Assignment_ID = OrderAssignment.Assignment_ID INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = OA.Order_ID
        WHERE OA.IsOpen = 1
        UPDATE Planner SET ContactKey = dbo.contact_after_move(P.ContactKey, MOVED.Customer_ID, MOVED.Left_ID), DivisionKey = NULL, CustomerKey = NULL
        FROM Planner P INNER JOIN #MovedOrder MOVED ON MOVED.Order_ID = P.OrderKey
        WHERE P.IsCompleted = 0
    END
END
GO

-- An open assignment belongs to whom its order belongs to, and so do its evaluations that nobody has filled in yet.
CREATE TRIGGER OrderAssignment_Moves ON OrderAssignment AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(Order_ID) AND NOT UPDATE(End_Actual_Date) RETURN
    CREATE TABLE #MovedAssignment (Assignment_ID char(8) COLLATE DATABASE_DEFAULT, Customer_ID char(8) COLLATE DATABASE_DEFAULT, Division_ID char(8) COLLATE DATABASE_DEFAULT, IsOtherCustomer int)
    INSERT INTO #MovedAssignment (Assignment_ID, Customer_ID, Division_ID, IsOtherCustomer)
    SELECT OA.Assignment_ID, OM.Customer_ID, OM.Division_ID, CASE WHEN OA.Customer_ID <> OM.Customer_ID THEN 1 ELSE 0 END
    FROM AssignmentToday OA INNER JOIN inserted CHANGED ON CHANGED.Assignment_ID = OA.Assignment_ID INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
    WHERE OA.IsOpen = 1 AND (ISNULL(OA.Division_ID, '') <> OM.Division_ID OR ISNULL(OA.Customer_ID, '') <> OM.Customer_ID)
    IF NOT EXISTS (SELECT * FROM #MovedAssignment) RETURN
    UPDATE OrderAssignment
    SET Customer_ID = MOVED.Customer_ID, Division_ID = MOVED.Division_ID,
        PurchaseOrder = CASE IsOtherCustomer WHEN 0 THEN PurchaseOrder END, InvoiceField01Data = CASE IsOtherCustomer WHEN 0 THEN InvoiceField01Data END,
        InvoiceField02Data = CASE IsOtherCustomer WHEN 0 THEN InvoiceField02Data END, InvoiceField03Data = CASE IsOtherCustomer WHEN 0 THEN InvoiceField03Data END
    FROM OrderAssignment INNER JOIN #MovedAssignment MOVED ON MOVED.Assignment_ID = OrderAssignment.Assignment_ID
    UPDATE RAVL_AssignmentMerit SET Assignment_ID = Assignment_ID WHERE Appraisal_Date IS NULL AND Assignment_ID IN (SELECT Assignment_ID FROM #MovedAssignment)
    UPDATE RAVL_EmployeeSatisfaction SET Assignment_ID = Assignment_ID WHERE Appraisal_Date IS NULL AND Assignment_ID IN (SELECT Assignment_ID FROM #MovedAssignment)
END
GO

-- What was earned with posted hours stays with the branch and the owner that had them.
CREATE TRIGGER OrderMaster_Branch ON OrderMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(Branch_ID) RETURN
    UPDATE AIM_Timecard SET Branch_ID = BEFORE.Branch_ID
    FROM AIM_Timecard SLIP
         INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND (HEAD.PayrollStatus = '9' OR HEAD.BillingStatus = '9')
         INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
         INNER JOIN deleted BEFORE ON BEFORE.Order_ID = OA.Order_ID
         INNER JOIN inserted CHANGED ON CHANGED.Order_ID = BEFORE.Order_ID AND CHANGED.Branch_ID <> BEFORE.Branch_ID
    WHERE SLIP.Branch_ID IS NULL
    UPDATE AIM_Timecard SET Branch_ID = BEFORE.Branch_ID -- a placement has no assignment
    FROM AIM_Timecard SLIP
         INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus = '9'
         INNER JOIN deleted BEFORE ON BEFORE.Order_ID = SLIP.OrderKey
         INNER JOIN inserted CHANGED ON CHANGED.Order_ID = BEFORE.Order_ID AND CHANGED.Branch_ID <> BEFORE.Branch_ID
    WHERE SLIP.Branch_ID IS NULL
END
GO

CREATE TRIGGER OrderAssignment_Owner ON OrderAssignment AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(OwnerUser) RETURN
    UPDATE AIM_Timecard SET OwnerUser = BEFORE.OwnerUser
    FROM AIM_Timecard SLIP
         INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND (HEAD.PayrollStatus = '9' OR HEAD.BillingStatus = '9')
         INNER JOIN deleted BEFORE ON BEFORE.Assignment_ID = SLIP.AssignmentKey
         INNER JOIN inserted CHANGED ON CHANGED.Assignment_ID = BEFORE.Assignment_ID AND CHANGED.OwnerUser <> BEFORE.OwnerUser
    WHERE SLIP.OwnerUser IS NULL
END
GO

-- Hours of an assignment that had ended before its order went to another customer.
CREATE TRIGGER AIM_Timecard_Moves ON AIM_Timecard AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(AssignmentKey)
        UPDATE AIM_Timecard SET BillingProfileKey = CASE WHEN OA.Customer_ID <> OM.Customer_ID THEN dbo.billing_profile_of(OA.Customer_ID, OA.Division_ID) END
        FROM AIM_Timecard SLIP
             INNER JOIN inserted CHANGED ON CHANGED.TimecardKey = SLIP.TimecardKey
             INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
             INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
        WHERE (OA.Customer_ID <> OM.Customer_ID OR SLIP.BillingProfileKey IS NOT NULL)
          AND NOT EXISTS (SELECT * FROM deleted BEFORE WHERE BEFORE.TimecardKey = SLIP.TimecardKey AND BEFORE.AssignmentKey = SLIP.AssignmentKey)
    IF UPDATE(WeekEnding) -- a correction is for whom the week was
        UPDATE AIM_Timecard
        SET BillingProfileKey = WEEK.BillingProfileKey, PONumber = ISNULL(NULLIF(AIM_Timecard.PONumber, ''), WEEK.PONumber), InvoiceField01Data = ISNULL(NULLIF(AIM_Timecard.InvoiceField01Data, ''), WEEK.InvoiceField01Data),
            InvoiceField02Data = ISNULL(NULLIF(AIM_Timecard.InvoiceField02Data, ''), WEEK.InvoiceField02Data), InvoiceField03Data = ISNULL(NULLIF(AIM_Timecard.InvoiceField03Data, ''), WEEK.InvoiceField03Data)
        FROM AIM_Timecard
             INNER JOIN inserted CHANGED ON CHANGED.TimecardKey = AIM_Timecard.TimecardKey
             INNER JOIN AIM_Timecard WEEK ON WEEK.EmployeeKey = CHANGED.EmployeeKey AND WEEK.WeekEnding = CHANGED.WeekEnding AND WEEK.AssignmentKey = CHANGED.AssignmentKey
        WHERE AIM_Timecard.BillingProfileKey IS NULL AND WEEK.BillingProfileKey IS NOT NULL
END
GO
