-- Columns that the database keeps by itself; the client only reads them.

-- The places of addresses, and the names that the history shows. Key 0 is a place of its own, without names, for an address not resolved yet.
CREATE TRIGGER EmployeeMaster_Kept ON EmployeeMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(First_Name) OR UPDATE(Last_Name) UPDATE History SET Employee_ID = Employee_ID WHERE Employee_ID IN (SELECT Employee_ID FROM deleted)
    IF UPDATE(GeoLocationKey)
        UPDATE EmployeeMaster
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM EmployeeMaster EM, inserted CHANGED, CodeGeoLocation PLACE
        WHERE EM.Employee_ID = CHANGED.Employee_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    IF UPDATE(ResidenceGeoLocationKey)
        UPDATE EmployeeMaster
        SET ResidenceCity = PLACE.City, ResidenceStateCode = PLACE.StateCode, ResidenceCounty = PLACE.County, ResidenceCountry = PLACE.Country
        FROM EmployeeMaster EM, inserted CHANGED, CodeGeoLocation PLACE
        WHERE EM.Employee_ID = CHANGED.Employee_ID AND PLACE.GeoLocationKey = CHANGED.ResidenceGeoLocationKey
    IF NOT UPDATE(HoursAvailable) -- the result of a match is no change of the record
        UPDATE EmployeeMaster SET ModifyDatetime = GETDATE() WHERE Employee_ID IN (SELECT Employee_ID FROM deleted)
END
GO

CREATE TRIGGER CustomerBillingProfile_Kept ON CustomerBillingProfile AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(GeoLocationKey)
        UPDATE CustomerBillingProfile
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM CustomerBillingProfile OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.BillingProfileKey = CHANGED.BillingProfileKey AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    UPDATE CustomerBillingProfile SET ModifyDatetime = GETDATE() WHERE BillingProfileKey IN (SELECT BillingProfileKey FROM deleted)
END
GO

CREATE TRIGGER DivisionMaster_Kept ON DivisionMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(Division_Name) UPDATE History SET Division_ID = Division_ID WHERE Division_ID IN (SELECT Division_ID FROM deleted)
    IF UPDATE(GeoLocationKey)
        UPDATE DivisionMaster
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM DivisionMaster OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Division_ID = CHANGED.Division_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    UPDATE DivisionMaster SET ModifyDatetime = GETDATE() WHERE Division_ID IN (SELECT Division_ID FROM deleted)
END
GO

CREATE TRIGGER ContactMaster_Kept ON ContactMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(First_Name) OR UPDATE(Last_Name) UPDATE History SET Contact_ID = Contact_ID WHERE Contact_ID IN (SELECT Contact_ID FROM deleted)
    IF UPDATE(GeoLocationKey)
        UPDATE ContactMaster
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM ContactMaster OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Contact_ID = CHANGED.Contact_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    IF NOT UPDATE(Auto_Planning_Next_Date) -- kept by automatic planning
        UPDATE ContactMaster SET ModifyDatetime = GETDATE() WHERE Contact_ID IN (SELECT Contact_ID FROM deleted)
END
GO

CREATE TRIGGER VendorAffiliated_Kept ON VendorAffiliated AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(GeoLocationKey)
        UPDATE VendorAffiliated
        SET City = PLACE.City, StateCode = PLACE.StateCode, Country = PLACE.Country
        FROM VendorAffiliated OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Vendor_ID = CHANGED.Vendor_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    UPDATE VendorAffiliated SET ModifyDatetime = GETDATE() WHERE Vendor_ID IN (SELECT Vendor_ID FROM deleted)
END
GO

CREATE TRIGGER CFG_BranchProfile_Kept ON CFG_BranchProfile AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(GeoLocationKey)
        UPDATE CFG_BranchProfile
        SET City = PLACE.City, StateCode = PLACE.StateCode, Country = PLACE.Country
        FROM CFG_BranchProfile OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Branch_ID = CHANGED.Branch_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
    -- A new branch pays with the company that is registered in its state, else with the office's first one, which is registered there with it.
    UPDATE CFG_BranchProfile
    SET PRTaxGroupKey = ISNULL((SELECT MIN(PRTaxGroupKey) FROM PR_TAX_STATE WHERE StateCode = CFG_BranchProfile.StateCode AND IsActive = 1),
                               (SELECT MIN(PRTaxGroupKey) FROM PR_TAX_GROUP WHERE IsVisible = 1)),
        Department = ISNULL(Department, (SELECT MIN(Department) FROM GL_DEPARTMENT))
    WHERE PRTaxGroupKey IS NULL AND Branch_ID IN (SELECT Branch_ID FROM inserted)
    INSERT INTO PR_TAX_STATE (PRTaxGroupKey, StateCode, IsActive)
    SELECT DISTINCT PRTaxGroupKey, StateCode, 1
    FROM CFG_BranchProfile BRANCH
    WHERE Branch_ID IN (SELECT Branch_ID FROM inserted) AND PRTaxGroupKey IN (SELECT PRTaxGroupKey FROM PR_TAX_GROUP) AND StateCode IS NOT NULL
      AND NOT EXISTS (SELECT * FROM PR_TAX_STATE STATE WHERE STATE.PRTaxGroupKey = BRANCH.PRTaxGroupKey AND STATE.StateCode = BRANCH.StateCode)
END
GO

-- A place that somebody has added lies where its neighbour does: one of the same postal code, of the same town, or else the next number of its state.
-- Who lives in a place that was corrected gets its new names.
CREATE TRIGGER CodeGeoLocation_Kept ON CodeGeoLocation AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM inserted WHERE Latitude IS NULL AND PostalCode <> '')
        UPDATE OWN SET Latitude = NEIGHBOUR.Latitude, Longitude = NEIGHBOUR.Longitude
        FROM CodeGeoLocation OWN
             INNER JOIN (SELECT ADDED.GeoLocationKey, PLACE.Latitude, PLACE.Longitude,
                                ROW_NUMBER() OVER (PARTITION BY ADDED.GeoLocationKey
                                                   ORDER BY CASE WHEN PLACE.PostalCode = ADDED.PostalCode THEN 0 WHEN PLACE.City = ADDED.City THEN 1 ELSE 2 END,
                                                            ABS(TRY_CONVERT(int, PLACE.PostalCode) - TRY_CONVERT(int, ADDED.PostalCode))) AS Distance
                         FROM inserted ADDED, CodeGeoLocation PLACE
                         WHERE ADDED.Latitude IS NULL AND ADDED.PostalCode <> '' AND PLACE.StateCode = ADDED.StateCode AND PLACE.Latitude IS NOT NULL) NEIGHBOUR
                 ON NEIGHBOUR.GeoLocationKey = OWN.GeoLocationKey AND Distance = 1
    SELECT NEW.GeoLocationKey INTO #Renamed
    FROM inserted NEW INNER JOIN deleted OLD ON OLD.GeoLocationKey = NEW.GeoLocationKey
    WHERE ISNULL(OLD.City, '') <> ISNULL(NEW.City, '') OR ISNULL(OLD.StateCode, '') <> ISNULL(NEW.StateCode, '')
       OR ISNULL(OLD.County, '') <> ISNULL(NEW.County, '') OR ISNULL(OLD.Country, '') <> ISNULL(NEW.Country, '')
    IF NOT EXISTS (SELECT * FROM #Renamed) RETURN
    DECLARE @Statement varchar(max) = ''
    SELECT @Statement = @Statement + 'UPDATE ' + TableName + ' SET ' + ColumnName + ' = ' + ColumnName
                      + ' WHERE ' + ColumnName + ' IN (SELECT GeoLocationKey FROM #Renamed) '
    FROM CodeUse WHERE CodeTable = 'CodeGeoLocation'
    EXECUTE (@Statement)
END
GO

UPDATE CodeGeoLocation SET PostalCode = PostalCode WHERE Latitude IS NULL AND PostalCode <> ''
GO

-- What a code of the office's own pays is asked nowhere: hours, if the customer is billed as many as are paid, else wages without hours.
CREATE TRIGGER CodePayBill_Kept ON CodePayBill AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    UPDATE CodePayBill SET EarningsType = CASE WHEN IsCopyPay = 1 AND IsAmountOnly = 0 THEN 'RG' ELSE 'MSC' END
    WHERE ISNULL(EarningsType, 'MSC') = 'MSC' AND Code IN (SELECT Code FROM inserted) -- billing may be ticked later
END
GO

UPDATE CodePayBill SET Code = Code WHERE EarningsType IS NULL
GO

-- What a state or a town taxes is held back from wages like all else, by its code.
CREATE TRIGGER CodePRState_Kept ON CodePRState AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO PR_DEDUCTION (DeductionKey, Description50, Classification)
    SELECT Code, LEFT(Description + ' income tax', 50), 'S' FROM inserted WHERE Code NOT IN (SELECT DeductionKey FROM PR_DEDUCTION)
END
GO

CREATE TRIGGER CodePRLocal_Kept ON CodePRLocal AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO PR_DEDUCTION (DeductionKey, Description50, Classification)
    SELECT Code, Description, 'L' FROM inserted WHERE Code <> 'NONE' AND Code NOT IN (SELECT DeductionKey FROM PR_DEDUCTION)
END
GO

UPDATE CodePRState SET Code = Code WHERE Code NOT IN (SELECT DeductionKey FROM PR_DEDUCTION)
UPDATE CodePRLocal SET Code = Code WHERE Code NOT IN (SELECT DeductionKey FROM PR_DEDUCTION)
GO

CREATE TRIGGER EmployeeEducation_Kept ON EmployeeEducation AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(GeoLocationKey)
        UPDATE EmployeeEducation
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM EmployeeEducation OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Education_ID = CHANGED.Education_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
END
GO

CREATE TRIGGER EmployeePastEmployer_Kept ON EmployeePastEmployer AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(GeoLocationKey)
        UPDATE EmployeePastEmployer
        SET City = PLACE.City, StateCode = PLACE.StateCode, County = PLACE.County, Country = PLACE.Country
        FROM EmployeePastEmployer OWN, inserted CHANGED, CodeGeoLocation PLACE
        WHERE OWN.Past_Employer_ID = CHANGED.Past_Employer_ID AND PLACE.GeoLocationKey = CHANGED.GeoLocationKey
END
GO

CREATE TRIGGER CustomerMaster_Kept ON CustomerMaster AFTER UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(Customer_Name) UPDATE History SET Customer_ID = Customer_ID WHERE Customer_ID IN (SELECT Customer_ID FROM deleted)
    UPDATE CustomerMaster SET ModifyDatetime = GETDATE() WHERE Customer_ID IN (SELECT Customer_ID FROM inserted)
END
GO

-- An order is closed (4) from its actual end on, which is today if only the reason is told, and open again without a day.
-- A closed one leaves the portal.
-- A temporary one that needs more or fewer people than before may lack some now.
CREATE TRIGGER OrderMaster_Kept ON OrderMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(End_Actual_Date) OR UPDATE(End_Actual_Reason)
    BEGIN
        UPDATE OrderMaster SET Status = '4', End_Actual_Date = ISNULL(End_Actual_Date, CONVERT(date, GETDATE())), Linqo_Posting_Status = CASE WHEN Linqo_Posting_Status IN ('S', 'P') THEN 'R' ELSE Linqo_Posting_Status END
        WHERE Order_ID IN (SELECT Order_ID FROM inserted WHERE End_Actual_Date <= GETDATE() OR End_Actual_Date IS NULL AND End_Actual_Reason <> '')
          AND Order_ID NOT IN (SELECT Order_ID FROM deleted WHERE End_Actual_Date IS NOT NULL AND Status = '4')
        UPDATE OrderMaster
        SET Status = dbo.open_state(OM.Order_ID),
            End_Actual_Reason = CASE WHEN OM.End_Actual_Date IS NOT NULL THEN OM.End_Actual_Reason END
        FROM OrderMaster OM INNER JOIN inserted CHANGED ON CHANGED.Order_ID = OM.Order_ID LEFT JOIN deleted FORMER ON FORMER.Order_ID = OM.Order_ID
        WHERE OM.Status = '4' AND (CHANGED.End_Actual_Date > GETDATE() OR CHANGED.End_Actual_Date IS NULL AND FORMER.End_Actual_Date IS NOT NULL)
    END
    IF UPDATE(Quantity_Needed)
        UPDATE OrderMaster
        SET Status = dbo.open_state(OM.Order_ID)
        FROM OrderMaster OM, deleted FORMER
        WHERE OM.Order_ID = FORMER.Order_ID AND OM.Quantity_Needed <> FORMER.Quantity_Needed AND OM.OrderType = 'T' AND OM.Status IN ('1', '2')
    UPDATE OrderMaster SET ModifyDatetime = GETDATE() WHERE Order_ID IN (SELECT Order_ID FROM deleted)
END
GO

-- Orders and employees know how many of their assignments are open.
CREATE TRIGGER OrderAssignment_Counts ON OrderAssignment AFTER INSERT, UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Held int
    -- Of two that come at once, the second waits here, and counts the first in its next statement.
    SELECT @Held = MAX(Quantity_Active_Count) FROM OrderMaster WITH (UPDLOCK) WHERE Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted)
    SELECT @Held = MAX(Assignment_Active_Count) FROM EmployeeMaster WITH (UPDLOCK) WHERE Employee_ID IN (SELECT Employee_ID FROM inserted UNION SELECT Employee_ID FROM deleted)
    UPDATE OrderMaster
    SET Quantity_Active_Count = (SELECT COUNT(*) FROM AssignmentToday OA WHERE OA.Order_ID = OrderMaster.Order_ID AND OA.IsOpen = 1 AND OA.IsCounted = 1),
        Assignment_Active_SoftBooked_Count = (SELECT COUNT(*) FROM AssignmentToday OA WHERE OA.Order_ID = OrderMaster.Order_ID AND OA.IsOpen = 1 AND OA.IsBookedSoft = 1)
    WHERE Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted)

    UPDATE OrderMaster
    SET Status = dbo.open_state(Order_ID)
    WHERE Order_ID IN (SELECT Order_ID FROM inserted UNION SELECT Order_ID FROM deleted) AND OrderType = 'T' AND Status IN ('1', '2')

    UPDATE EmployeeMaster
    SET Assignment_Active_Count = (SELECT COUNT(*) FROM AssignmentToday OA WHERE OA.Employee_ID = EmployeeMaster.Employee_ID AND OA.IsOpen = 1 AND OA.IsCounted = 1),
        Assignment_Active_SoftBooked_Count = (SELECT COUNT(*) FROM AssignmentToday OA WHERE OA.Employee_ID = EmployeeMaster.Employee_ID AND OA.IsOpen = 1 AND OA.IsBookedSoft = 1),
        Assignment_Total_Count = (SELECT COUNT(*) FROM OrderAssignment OA WHERE OA.Employee_ID = EmployeeMaster.Employee_ID),
        CALC_Estimated_End = (SELECT MAX(ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date)) FROM AssignmentToday OA WHERE OA.Employee_ID = EmployeeMaster.Employee_ID AND OA.IsOpen = 1)
    WHERE Employee_ID IN (SELECT Employee_ID FROM inserted UNION SELECT Employee_ID FROM deleted)

    IF EXISTS (SELECT * FROM QORSysConfig WHERE ConfigKey = 'Workflow\Automated Updates\EMRemoveHotOnAssign' AND ValueString = 'Yes')
        UPDATE EmployeeMaster SET HotDate = NULL, HotComment = NULL
        WHERE HotDate IS NOT NULL -- an offer may still be given up
          AND Employee_ID IN (SELECT Employee_ID FROM inserted WHERE IsOffered = 0 AND Assignment_ID NOT IN (SELECT Assignment_ID FROM deleted WHERE IsOffered = 0))

    UPDATE OrderAssignment SET ModifyDatetime = GETDATE()
    WHERE Assignment_ID IN (SELECT Assignment_ID FROM deleted) AND Assignment_ID IN (SELECT Assignment_ID FROM inserted)
END
GO

-- Days pass without anybody writing: who logs in first works out again what has ended since.
CREATE PROCEDURE BEGIN_DAY WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    DECLARE @Today datetime, @Former datetime
    SET @Today = CONVERT(date, GETDATE())
    IF EXISTS (SELECT * FROM CFG_Configuration WHERE Day_Begun = @Today) RETURN
    BEGIN TRANSACTION
    SELECT @Former = Day_Begun FROM CFG_Configuration WITH (UPDLOCK)
    UPDATE CFG_Configuration SET Day_Begun = @Today
    UPDATE OrderAssignment SET IsBookedSoft = IsBookedSoft WHERE End_Actual_Date >= ISNULL(@Former, @Today)
    UPDATE OrderMaster SET End_Actual_Date = End_Actual_Date WHERE End_Actual_Date <= @Today AND Status <> '4'
    UPDATE OrderMaster SET Status = '2' -- nobody is missing any more on a day that has passed
    WHERE Status = '1' AND Order_ID IN (SELECT Order_ID FROM ORDER_SCHEDULE WHERE Start_Date >= ISNULL(@Former, 0) AND Start_Date < @Today) AND dbo.open_state(Order_ID) = '2'
    COMMIT TRANSACTION
END
GO

-- An evaluation belongs to whom its assignment belongs to.
CREATE TRIGGER RAVL_AssignmentMerit_Kept ON RAVL_AssignmentMerit AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(Assignment_ID)
        UPDATE RAVL_AssignmentMerit
        SET Order_ID = OA.Order_ID, Employee_ID = OA.Employee_ID, Division_ID = OA.Division_ID, Customer_ID = OA.Customer_ID
        FROM RAVL_AssignmentMerit OWN INNER JOIN inserted CHANGED ON CHANGED.Merit_ID = OWN.Merit_ID INNER JOIN OrderAssignment OA ON OA.Assignment_ID = OWN.Assignment_ID
END
GO

CREATE TRIGGER RAVL_EmployeeSatisfaction_Kept ON RAVL_EmployeeSatisfaction AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(Assignment_ID)
        UPDATE RAVL_EmployeeSatisfaction
        SET Order_ID = OA.Order_ID, Employee_ID = OA.Employee_ID, Division_ID = OA.Division_ID, Customer_ID = OA.Customer_ID
        FROM RAVL_EmployeeSatisfaction OWN INNER JOIN inserted CHANGED ON CHANGED.Satisfaction_ID = OWN.Satisfaction_ID INNER JOIN OrderAssignment OA ON OA.Assignment_ID = OWN.Assignment_ID
END
GO
