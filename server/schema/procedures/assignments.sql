-- What an order demands of everybody who works there, and what its division and its customer demand on all orders.
CREATE FUNCTION dbo.RequirementsOfOrder (@Order_ID char(8)) RETURNS TABLE AS RETURN (
    SELECT Assignment_Requirement FROM OrderMasterAssignmentRequirements WHERE Order_ID = @Order_ID
    UNION SELECT ASKED.Assignment_Requirement FROM OrderMaster OM INNER JOIN DivisionAssignmentRequirements ASKED ON ASKED.Division_ID = OM.Division_ID WHERE OM.Order_ID = @Order_ID
    UNION SELECT ASKED.Assignment_Requirement FROM OrderMaster OM INNER JOIN CustomerAssignmentRequirements ASKED ON ASKED.Customer_ID = OM.Customer_ID WHERE OM.Order_ID = @Order_ID)
GO

-- What speaks against working for a customer, as one reads it at the head of his orders; NULL if nothing does.
CREATE FUNCTION dbo.service_warning (@Customer_ID char(8), @BillingProfileKey char(8)) RETURNS varchar(200) AS
BEGIN
    IF EXISTS (SELECT * FROM CustomerMaster WHERE Customer_ID = @Customer_ID AND DoNotService = 1) RETURN 'Customer is designated "Do Not Service", so no assignments are allowed'
    RETURN (SELECT 'Credit status of this customer: ' + STATUS.Description FROM CustomerBillingProfile BP INNER JOIN IO_CreditStatus STATUS ON STATUS.Code = BP.CreditStatus
            WHERE BP.BillingProfileKey = @BillingProfileKey AND STATUS.Code IN ('H', 'R')) -- on hold, refused
END
GO

-- What has to be known before an employee is put on an order. Eleven facts that every client reads by position, then
-- whether the credit was never checked, how many assignments he has, since when one of them is for this order, and what else to heed.
CREATE PROCEDURE EM_ASSIGN_TO_OM_INFO @Order_ID varchar(8), @Employee_ID varchar(8) AS
SELECT CASE WHEN EXISTS (SELECT * FROM EmployeeCredentials WHERE Employee_ID = EM.Employee_ID AND RestrictAssignmentIfExpired = 1
                                                             AND ExpirationDate < CONVERT(varchar(10), GETDATE(), 101)) THEN 1 ELSE 0 END AS ExpiredCredentials,
       CASE WHEN EXISTS (SELECT * FROM dbo.RequirementsOfOrder(@Order_ID) ASKED
                         WHERE NOT EXISTS (SELECT * FROM EmployeeAssignmentRequirements MET WHERE MET.Employee_ID = EM.Employee_ID
                                               AND MET.Assignment_Requirement = ASKED.Assignment_Requirement AND MET.Date_Met IS NOT NULL))
            THEN 1 ELSE 0 END AS MissingRequirements,
       CASE WHEN EXISTS (SELECT * FROM EmployeePRMaster WHERE Employee_ID = EM.Employee_ID) THEN 1 ELSE 0 END AS PayrollOnFile,
       CASE WHEN EXISTS (SELECT * FROM EmployeePRState WHERE Employee_ID = EM.Employee_ID AND Inactive = 0) THEN 1 ELSE 0 END AS StateTaxOnFile,
       CASE WHEN EM.ApprovalPending IS NULL THEN 1 ELSE 0 END AS EmployeeApproved,
       CASE WHEN EXISTS (SELECT * FROM OrderAssignment WHERE Employee_ID = EM.Employee_ID AND (Division_ID = OM.Division_ID AND DNSBCode = 1
                                                                                              OR Customer_ID = OM.Customer_ID AND DNSBCode IN (2, 3)))
            THEN 1 ELSE 0 END AS EmployeeIsDNSBToCustomer,
       (SELECT COUNT(*) FROM QORSysConfig WHERE ConfigKey = 'Calvane\ZentraMATCH\StopDNSBToCustomer' AND ValueString LIKE 'Y%') AS StopDNSBToCustomer,
       CM.DoNotService,
       (SELECT COUNT(*) FROM QORSysConfig WHERE ConfigKey = 'Calvane\ZentraMATCH\AllowHistoryInactiveEmployee' AND ValueString LIKE 'Y%') AS AllowHistoryInactiveEmployee,
       CASE WHEN EM.Status = '1' THEN 0 ELSE 1 END AS EmployeeInactive,
       EM.Alert_Message,
       CASE WHEN EXISTS (SELECT * FROM CustomerBillingProfile BP, IO_CreditStatus STATUS
                         WHERE BP.BillingProfileKey = OM.BillingProfileKey AND STATUS.Code = BP.CreditStatus AND STATUS.IsDefault = 1)
            THEN 1 ELSE 0 END AS CreditUnchecked,
       EM.Assignment_Active_Count, EM.Assignment_Active_SoftBooked_Count,
       (SELECT MIN(Start_DateTime) FROM AssignmentToday WHERE Employee_ID = EM.Employee_ID AND Order_ID = OM.Order_ID AND IsOpen = 1) AS HereSince,
       dbo.service_warning(OM.Customer_ID, OM.BillingProfileKey) AS Warning
FROM EmployeeMaster EM, OrderMaster OM LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
WHERE EM.Employee_ID = @Employee_ID AND OM.Order_ID = @Order_ID
GO

-- Who was put on days in an offer stays booked when its client dies. The offer holds a lock as long as it lives.
CREATE VIEW AbandonedOffer AS
SELECT Assignment_ID FROM OrderAssignment OA
WHERE IsOffered = 1 AND NOT EXISTS (SELECT * FROM CFG_Lock WHERE Table_Name = 'OrderAssignment' AND ID = OA.Assignment_ID)
  AND NOT EXISTS (SELECT * FROM AIM_Timecard WHERE AssignmentKey = OA.Assignment_ID) AND NOT EXISTS (SELECT * FROM WEB_TIMECARD WHERE AssignmentKey = OA.Assignment_ID)
GO

CREATE PROCEDURE CLEAR_ABANDONED_OFFERS WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Assignment char(8)
    SELECT @Assignment = MIN(Assignment_ID) FROM AbandonedOffer
    WHILE @Assignment IS NOT NULL
    BEGIN
        EXECUTE DELETE_ASSIGNMENT @Assignment
        SELECT @Assignment = MIN(Assignment_ID) FROM AbandonedOffer WHERE Assignment_ID > @Assignment
    END
END
GO

-- In a line (L) what an assignment comes to; after an acceptance (D) whether the order has more people now than it needs.
-- Where single days are planned, people share the places, and a full day takes nobody.
CREATE PROCEDURE OA_NUMBERS_MSG @Assignment_ID varchar(8), @Kind char(1) AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    IF @Kind = 'L'
        SELECT 'Number ' + CONVERT(varchar(10), AssignmentNumber) + ' on time sheets,' AS Number,
               CASE WHEN EXISTS (SELECT * FROM ORDER_SCHEDULE WHERE Order_ID = OA.Order_ID)
                    THEN CONVERT(varchar(12), CONVERT(float, ISNULL((SELECT SUM(Duration_Minutes) / 60.0 FROM EmployeeShift WHERE Assignment_ID = @Assignment_ID), 0))) + ' hours in all'
                    ELSE CONVERT(varchar(12), CONVERT(float, Schedule_Weekly_Hours)) + ' hours a week, ' + CONVERT(varchar(12), CONVERT(float, ScheduleHoursTotal)) + ' in all' END AS Hours
        FROM OrderAssignment OA WHERE Assignment_ID = @Assignment_ID
    ELSE
        SELECT CASE WHEN OM.Quantity_Active_Count > OM.Quantity_Needed AND NOT EXISTS (SELECT * FROM ORDER_SCHEDULE WHERE Order_ID = OM.Order_ID)
                    THEN 'The order needs ' + CONVERT(varchar(10), OM.Quantity_Needed) + CASE OM.Quantity_Needed WHEN 1 THEN ' person' ELSE ' people' END + ' and has ' + CONVERT(varchar(10), OM.Quantity_Active_Count) + ' now.' ELSE '' END AS Message
        FROM OrderAssignment OA, OrderMaster OM WHERE OA.Assignment_ID = @Assignment_ID AND OM.Order_ID = OA.Order_ID
END
GO
