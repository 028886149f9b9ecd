-- Lists of orders and assignments. Each column bears the caption that the grid layout gives it.

CREATE VIEW OrderInList AS
SELECT OM.Start_DateTime AS Start,
       RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DIVISION.Division_Name) AS [Customer / Division],
       CASE OM.OrderType WHEN 'C' THEN 'Career Order' ELSE 'Temp Order' END AS Type,
       OM.Position_Title AS Description,
       STATUS.Description AS Status,
       OM.Quantity_Needed AS Needed,
       OM.Quantity_Active_Count + (SELECT COUNT(CAREER.Employee_ID) FROM OrderCareer CAREER WHERE CAREER.Order_ID = OM.Order_ID) AS Assigned,
       CASE WHEN OM.Quantity_Active_Count > 0 THEN 'YES' ELSE 'NO' END AS [Active Assignments],
       OM.Assignment_Active_SoftBooked_Count AS [Total In Process],
       ISNULL(OM.End_Actual_Date, CASE WHEN OM.OrderType <> 'C' THEN OM.End_Estimate_Date END) AS [Estimated End],
       OM.Branch_ID AS Branch,
       OM.User_Owner AS Owner,
       OM.Order_ID AS [Order ID],
       OM.Schedule,
       OM.RateRGPay AS [Pay Rate],
       OM.RateRGBill AS [Bill Rate],
       OM.DF_JobPublishCreateDate AS Posted,
       OM.DF_JobPublishLastUpdated AS [Last Updated],
       OM.DF_JobAutoExpireDate AS Expires,
       LEFT(OM.Job_Description, 200) AS [Job Description]
FROM OrderMaster OM, DivisionMaster DIVISION, CustomerMaster CM, IO_OrderStatus STATUS
WHERE DIVISION.Division_ID = OM.Division_ID
  AND CM.Customer_ID = OM.Customer_ID
  AND STATUS.Code = OM.Status
GO

-- What the three lookups below have in common; each puts columns of its own among the others. @OrderTypes: 1 both, 2 temporary, 3 career. Without any of
-- the three states all orders are listed.
CREATE PROCEDURE LIST_ORDERS
    @OwnColumns varchar(100), @SortOrder varchar(100), @User_ID varchar(36), @Branch_ID varchar(6), @Active int, @Unfilled int, @Inquiry int,
    @BatchBranch varchar(6), @OrderTypes int, @NotPosted int, @Submitted int, @Posted int, @Removed int, @Expired int AS
BEGIN
    SET NOCOUNT ON
    SELECT OM.Order_ID
    INTO #Order
    FROM OrderMaster OM
    WHERE (@User_ID IS NULL OR OM.User_Owner = @User_ID)
      AND (@Branch_ID IS NULL OR OM.Branch_ID = @Branch_ID)
      AND (ISNULL(@BatchBranch, '') = '' OR OM.Branch_ID = @BatchBranch)
      AND (@OrderTypes = 1 OR @OrderTypes = 2 AND OM.OrderType <> 'C' OR @OrderTypes = 3 AND OM.OrderType = 'C')
      AND (@Unfilled = 1 AND OM.Status = '1' OR @Active = 1 AND OM.Status = '2' OR @Inquiry = 1 AND OM.Status = '3' OR @Unfilled = 0 AND @Active = 0 AND @Inquiry = 0)
      -- Posted on the portal or by the service that sends jobs to others.
      AND CASE WHEN OM.Linqo_Posting_Status = 'P' AND OM.Linqo_Posting_End_Date >= CONVERT(date, GETDATE())
                 OR OM.DF_JobPublishCreateDate IS NOT NULL AND OM.DF_JobPublishInactivateDate IS NULL
                    AND (OM.DF_JobAutoExpireDate IS NULL OR OM.DF_JobAutoExpireDate >= GETDATE()) THEN @Posted
               WHEN OM.Linqo_Posting_Status = 'S' THEN @Submitted
               WHEN OM.Linqo_Posting_Status = 'R' OR OM.DF_JobPublishInactivateDate IS NOT NULL THEN @Removed
               WHEN OM.Linqo_Posting_Status = 'P' OR OM.DF_JobPublishCreateDate IS NOT NULL THEN @Expired
               ELSE @NotPosted END = 1
    EXECUTE ('SELECT Start, [Customer / Division], Type, Description, Status, Needed, Assigned, [Active Assignments], [Total In Process], '
             + @OwnColumns + ', Branch, Owner, [Order ID] FROM OrderInList WHERE [Order ID] IN (SELECT Order_ID FROM #Order) ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_ORDER
    @SortOrder varchar(100), @User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @Active int = 1, @Unfilled int = 1,
    @Inquiry int = 1, @BatchBranch varchar(6) = '', @OrderTypes int = 1, @ViewKind varchar(10) = NULL, @NotPosted int = 1,
    @Submitted int = 1, @Posted int = 1, @Removed int = 1, @Expired int = 1 AS
EXECUTE LIST_ORDERS '[Estimated End]', @SortOrder, @User_ID, @Branch_ID, @Active, @Unfilled, @Inquiry, @BatchBranch, @OrderTypes, @NotPosted, @Submitted, @Posted, @Removed, @Expired
GO

CREATE PROCEDURE GRID_LOOKUP_ALTERNATE_ORDER
    @SortOrder varchar(100), @User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @Active int = 1, @Unfilled int = 1,
    @Inquiry int = 1, @BatchBranch varchar(6) = '', @OrderTypes int = 1, @ViewKind varchar(10) = NULL, @NotPosted int = 1,
    @Submitted int = 1, @Posted int = 1, @Removed int = 1, @Expired int = 1 AS
EXECUTE LIST_ORDERS 'Schedule, [Pay Rate], [Bill Rate], [Estimated End]', @SortOrder, @User_ID, @Branch_ID, @Active, @Unfilled, @Inquiry, @BatchBranch, @OrderTypes, @NotPosted, @Submitted, @Posted, @Removed, @Expired
GO

CREATE PROCEDURE GRID_LOOKUP_DATAFRENZY_ORDER
    @SortOrder varchar(100), @User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @Active int = 1, @Unfilled int = 1,
    @Inquiry int = 1, @BatchBranch varchar(6) = '', @OrderTypes int = 1, @ViewKind varchar(10) = NULL, @NotPosted int = 1,
    @Submitted int = 1, @Posted int = 1, @Removed int = 1, @Expired int = 1 AS
EXECUTE LIST_ORDERS 'Posted, [Last Updated], Expires', @SortOrder, @User_ID, @Branch_ID, @Active, @Unfilled, @Inquiry, @BatchBranch, @OrderTypes, @NotPosted, @Submitted, @Posted, @Removed, @Expired
GO

-- Patterns for a new order. @OrderTypes: 0 temporary, 1 career, 2 both.
CREATE FUNCTION dbo.GRID_LOOKUP_ASAPORDER_ROWS (@User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @LibraryOnly int = 0, @OrderTypes int = 2) RETURNS TABLE AS RETURN
SELECT OM.Position_Title AS Position,
       KIND.Description AS Type,
       RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DIVISION.Division_Name) AS [Customer / Division],
       OM.Quantity_Needed AS Needed,
       OM.RateRGPay AS [Pay Rate],
       OM.RateRGBill AS [Bill Rate],
       OM.Start_DateTime AS Start,
       OM.User_Owner AS Owner,
       OM.Order_ID AS [Order ID]
FROM OrderMaster OM, CodeOrderType KIND, DivisionMaster DIVISION, CustomerMaster CM
WHERE KIND.Code = OM.OrderType
  AND DIVISION.Division_ID = OM.Division_ID
  AND CM.Customer_ID = OM.Customer_ID
  AND (@User_ID IS NULL OR OM.User_Owner = @User_ID)
  AND (@Branch_ID IS NULL OR OM.Branch_ID = @Branch_ID)
  AND (@LibraryOnly = 0 OR OM.IsJobLibrary = 1)
  AND (@OrderTypes = 2 OR @OrderTypes = 1 AND OM.OrderType = 'C' OR @OrderTypes = 0 AND OM.OrderType <> 'C')
GO

CREATE FUNCTION dbo.GRID_vwOrderSearchResults_ROWS (@SearchKey char(8)) RETURNS TABLE AS RETURN
SELECT Start, [Customer / Division], Type, Description, Status, Needed, Assigned, [Active Assignments], [Total In Process], [Estimated End], Branch, Owner,
       [Job Description], [Pay Rate], [Bill Rate], [Order ID], [Order ID] AS [Order Key]
FROM OrderInList WHERE [Order ID] IN (SELECT OrderKey FROM OrderSearchResults WHERE SearchKey = @SearchKey)
GO

CREATE FUNCTION dbo.GRID_vwOrderSearchCriteriaAdvanced_ROWS (@SearchKey char(8)) RETURNS TABLE AS RETURN
SELECT COL.Label AS Criterion,
       OWN.Condition AS [Condition Text],
       OWN.DataValue AS Value,
       CASE OWN.Group_Number WHEN 0 THEN 'Required' ELSE 'Group ' + CONVERT(varchar(1), OWN.Group_Number) END AS [Group],
       OWN.Condition,
       COL.SearchDataType AS Kind,
       COL.LookupTable AS Lookup,
       OWN.Column_ID AS [Column Key],
       OWN.Column_ID AS [Column ID],
       OWN.Sequence
FROM OrderSearchCriteria OWN, OSColumn COL
WHERE OWN.SearchKey = @SearchKey AND OWN.Criteria_Type = 'A' AND COL.ColumnKey = OWN.Column_ID
GO

-- Open assignments, with what their lists choose by.
CREATE VIEW AssignmentInList AS
SELECT CASE WHEN OA.IsOpen = 1 THEN 'Yes' ELSE '' END AS Active,
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
       RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DIVISION.Division_Name) AS [Customer / Division],
       CASE WHEN EM.InternetSMTPEmail <> '' THEN '0' ELSE '' END AS [Email ?],
       OM.Position_Title AS Position,
       OA.Start_DateTime AS Start,
       ISNULL(OA.End_Actual_Date, OA.End_Estimate_Date) AS [Estimated End],
       CASE WHEN OA.IsBookedSoft = 1 THEN 'Yes' ELSE '' END AS [Soft Booked],
       OA.RateRGPay AS [Pay Rate],
       OA.RateRGBill AS [Bill Rate],
       EM.Phone,
       EM.InternetSMTPEmail AS [Email Address],
       OM.Branch_ID AS Branch,
       OA.OwnerUser AS Owner,
       COMMISSION.Description AS [Commission Plan],
       OA.Order_ID AS [Order ID],
       OA.Assignment_ID AS [Assignment ID],
       OA.Employee_ID AS [Employee Key],
       OA.Assignment_ID AS [Assignment Key]
FROM AssignmentToday OA
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     LEFT JOIN CodeCommissionPlan COMMISSION ON COMMISSION.Code = OA.CommissionPlan
WHERE OA.IsOpen = 1
GO

CREATE PROCEDURE LIST_ASSIGNMENTS
    @OwnColumn varchar(50), @SortOrder varchar(100), @User_ID varchar(36), @Branch_ID varchar(6), @ExpiredOnly int, @SoftBooked int, @HardBooked int,
    @BatchBranch varchar(6) AS
BEGIN
    SET NOCOUNT ON
    SELECT *
    INTO #Grid
    FROM AssignmentInList
    WHERE (@User_ID IS NULL OR Owner = @User_ID)
      AND (@Branch_ID IS NULL OR Branch = @Branch_ID)
      AND (ISNULL(@BatchBranch, '') = '' OR Branch = @BatchBranch)
      AND (@ExpiredOnly = 0 OR [Estimated End] < CONVERT(date, GETDATE()))
      AND (@SoftBooked = 1 AND [Soft Booked] = 'Yes' OR @HardBooked = 1 AND [Soft Booked] = '')
    EXECUTE ('SELECT Active, Name, [Customer / Division], [Email ?], Position, Start, [Estimated End], [Soft Booked], [Pay Rate], [Bill Rate], Phone, [Email Address], Branch, Owner, '
             + @OwnColumn + '[Order ID], [Assignment ID], [Employee Key], [Assignment Key] FROM #Grid ORDER BY ' + @SortOrder)
END
GO

CREATE PROCEDURE GRID_LOOKUP_ASSIGNMENT
    @SortOrder varchar(100), @User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @ExpiredOnly int = 0,
    @SoftBooked int = 1, @HardBooked int = 1, @BatchBranch varchar(6) = '' AS
EXECUTE LIST_ASSIGNMENTS '', @SortOrder, @User_ID, @Branch_ID, @ExpiredOnly, @SoftBooked, @HardBooked, @BatchBranch
GO

CREATE PROCEDURE GRID_LOOKUP_ASSIGNMENT_COMMISSION_PLAN
    @SortOrder varchar(100), @User_ID varchar(36) = NULL, @Branch_ID varchar(6) = NULL, @ExpiredOnly int = 0,
    @SoftBooked int = 1, @HardBooked int = 1, @BatchBranch varchar(6) = '' AS
EXECUTE LIST_ASSIGNMENTS '[Commission Plan], ', @SortOrder, @User_ID, @Branch_ID, @ExpiredOnly, @SoftBooked, @HardBooked, @BatchBranch
GO

CREATE VIEW AssignmentOfOrder AS
SELECT CASE WHEN OA.IsOpen = 1 THEN 'Yes' ELSE '' END AS Active,
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
       '0' AS [Select],
       OA.Start_DateTime AS Start,
       OA.End_Actual_Date AS [End],
       OA.End_Estimate_Date AS [Estimated End],
       CASE WHEN OA.IsBookedSoft = 1 THEN 'Yes' ELSE '' END AS [Soft Booked],
       EM.Phone,
       OA.RateRGPay AS [Pay Rate],
       OA.RateRGBill AS [Bill Rate],
       REASON.Description AS Reason,
       COMMISSION.Description AS [Commission Plan],
       OA.Order_ID,
       OA.Employee_ID AS [Employee ID],
       OA.Assignment_ID AS [Assignment ID]
FROM AssignmentToday OA
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     LEFT JOIN IO_TerminationCode REASON ON REASON.Code = OA.End_Actual_Reason
     LEFT JOIN CodeCommissionPlan COMMISSION ON COMMISSION.Code = OA.CommissionPlan
GO

CREATE FUNCTION dbo.GRID_OrderAssignment_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT Active, Name, [Select], Start, [End], [Estimated End], [Soft Booked], Phone, [Pay Rate], [Bill Rate], Reason, [Employee ID], [Assignment ID]
FROM AssignmentOfOrder WHERE Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_OrderAssignment_CommissionPlan_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT Active, Name, [Select], Start, [End], [Estimated End], [Soft Booked], Phone, [Pay Rate], [Bill Rate], Reason, [Commission Plan], [Employee ID], [Assignment ID]
FROM AssignmentOfOrder WHERE Order_ID = @Order_ID
GO

-- Those that a career order can take over: nobody who leaves.
CREATE FUNCTION dbo.GRID_vwOrderConvertActiveAssignments_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT Name, Start, [Estimated End], '0' AS [Select], [Pay Rate], [Bill Rate], [Employee ID], [Assignment ID]
FROM AssignmentOfOrder WHERE Order_ID = @Order_ID AND [End] IS NULL
GO

-- Who applied through the portal.
CREATE FUNCTION dbo.GRID_vwOrderApplied_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       EM.Phone,
       EM.InternetSMTPEmail AS [Email Address],
       STATUS.Description AS Status,
       ISNULL(APPLIED.Review_Status, 'NEW') AS [Status Code],
       APPLIED.Employee_ID AS [Employee ID],
       APPLIED.Order_ID AS [Order ID]
FROM portal_jobs_applied APPLIED
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = APPLIED.Employee_ID
     LEFT JOIN CodeEmployeeAppliedStatus STATUS ON STATUS.Code = ISNULL(APPLIED.Review_Status, 'NEW')
WHERE APPLIED.Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_vwOrderAssignment_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Name,
       OA.Start_DateTime AS Start,
       OA.End_Estimate_Date AS [Estimated End],
       OA.End_Actual_Date AS [End],
       OA.RateRGPay AS [Pay Rate],
       OA.RateRGBill AS [Bill Rate],
       OA.IsBookedSoft AS [Soft Booked],
       OA.Assignment_ID AS [Assignment ID]
FROM OrderAssignment OA, EmployeeMaster EM
WHERE OA.Order_ID = @Order_ID
  AND EM.Employee_ID = OA.Employee_ID
GO

CREATE FUNCTION dbo.GRID_vwCustomerOrderPast_ROWS (@Customer_ID char(8), @Order_ID char(8) = NULL) RETURNS TABLE AS RETURN
SELECT CASE OM.OrderType WHEN 'C' THEN 'Career Order' ELSE 'Temp Order' END AS Type,
       OM.Start_DateTime AS Start,
       OM.Position_Title AS Position,
       DIVISION.Division_Name AS [Division Name],
       STATUS.Description AS Status,
       OM.Quantity_Needed AS Needed,
       OM.Order_ID AS [Order ID]
FROM OrderMaster OM, DivisionMaster DIVISION, IO_OrderStatus STATUS
WHERE OM.Customer_ID = @Customer_ID
  AND OM.Order_ID <> ISNULL(@Order_ID, '')
  AND DIVISION.Division_ID = OM.Division_ID
  AND STATUS.Code = OM.Status
GO

CREATE FUNCTION dbo.GRID_vwOrderMasterRequirements_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT REQUIREMENT.Description AS Requirement,
       OWN.Comment,
       OWN.Order_ID AS [Order ID],
       OWN.Assignment_Requirement AS [Requirement Key]
FROM OrderMasterAssignmentRequirements OWN LEFT JOIN IO_AssignmentRequirements REQUIREMENT ON REQUIREMENT.Code = OWN.Assignment_Requirement
WHERE OWN.Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_vwOrderSkill_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT NEEDED.Skill_ID AS [Skill ID],
       SKILL.Description AS [Skill Description],
       NEEDED.Years_Experience AS Years,
       CASE WHEN NEEDED.Actual_Job_Experience = 1 THEN 'Yes' ELSE '' END AS AJE,
       CONCAT_WS(' - ', NEEDED.Confidence, CONFIDENCE.Description) AS Confidence,
       NEEDED.Comment
FROM OrderSkill NEEDED
     LEFT JOIN IO_Skill SKILL ON SKILL.Code = NEEDED.Skill_ID
     LEFT JOIN IO_SkillConfidence CONFIDENCE ON CONFIDENCE.Code = NEEDED.Confidence
WHERE NEEDED.Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_vwAssignmentMerit_ROWS (@Assignment_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Employee Name], [Customer Name], Appraised, Sent, Score, Rating, [Merit ID]
FROM MeritOfAssignment WHERE Assignment_ID = @Assignment_ID
GO

CREATE FUNCTION dbo.GRID_vwOrderMerit_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Employee Name], [Customer Name], Appraised, Sent, Score, Rating, [Merit ID]
FROM MeritOfAssignment WHERE Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_vwAssignmentSatisfaction_ROWS (@Assignment_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Customer Name], [Employee Name], Appraised, Sent, Score, Rating, [Satisfaction ID]
FROM SatisfactionOfAssignment WHERE Assignment_ID = @Assignment_ID
GO

CREATE FUNCTION dbo.GRID_vwOrderSatisfaction_ROWS (@Order_ID char(8)) RETURNS TABLE AS RETURN
SELECT [Customer Name], [Employee Name], Appraised, Sent, Score, Rating, [Satisfaction ID]
FROM SatisfactionOfAssignment WHERE Order_ID = @Order_ID
GO

CREATE FUNCTION dbo.GRID_vwOrderCareerInvoicing_ROWS (@Branch_ID varchar(6) = NULL) RETURNS TABLE AS RETURN
SELECT CM.Customer_Name AS [Customer Name],
       DIVISION.Division_Name AS [Division Name],
       OM.Branch_ID AS Branch,
       CAREER.InvoiceIsApproved AS Approved,
       CAREER.InvoicePrintDate AS Printed,
       CAREER.InvoiceDYNInvcNmbr AS Invoice,
       OM.Position_Title AS Position,
       RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS [Employee Name],
       CAREER.SalaryAccepted AS Salary,
       CAREER.StartDate AS Start,
       LEFT(OM.Job_Description, 60) AS [Job Description],
       ISNULL(NULLIF(CAREER.InvoiceAmount, 0), CAREER.ActualFee) AS Fee,
       OM.Order_ID AS [Order ID]
FROM OrderCareer CAREER, OrderMaster OM, EmployeeMaster EM, DivisionMaster DIVISION, CustomerMaster CM
WHERE OM.Order_ID = CAREER.Order_ID
  AND EM.Employee_ID = CAREER.Employee_ID
  AND DIVISION.Division_ID = OM.Division_ID
  AND CM.Customer_ID = OM.Customer_ID
  AND CAREER.InvoiceIsApproved = 1 AND CAREER.InvoicePrintDate IS NULL
  AND (ISNULL(@Branch_ID, '') = '' OR OM.Branch_ID = @Branch_ID)
GO

CREATE FUNCTION dbo.GRID_LOOKUP_ORDERSEARCH_ROWS (@Find varchar(100) = NULL, @Owner varchar(36) = NULL) RETURNS TABLE AS RETURN
SELECT SearchDescription AS [Search Description],
       UserKey AS Owner,
       Branch_ID AS Branch,
       SearchKey AS [Search Key]
FROM OrderSearches
WHERE (ISNULL(@Find, '') = '' OR SearchDescription LIKE dbo.typed_text(@Find) + '%')
  AND (@Owner IS NULL OR UserKey = @Owner)
GO

CREATE FUNCTION dbo.GRID_LOOKUP_WCCODE_ROWS (@WCPolicyKey varchar(20) = NULL) RETURNS TABLE AS RETURN
SELECT RTRIM(WCPolicyKey) + ' - ' + RTRIM(WCCode) AS [WC Code],
       DescriptionShort AS Description
FROM WCRate
WHERE IsVisible = 1
  AND (ISNULL(@WCPolicyKey, '') = '' OR WCPolicyKey = @WCPolicyKey)
GO

-- Those for temporary orders, for career orders (1) or all (NULL). Called with the name of the sort column in place of its number.
CREATE PROCEDURE GRID_LOOKUP_BILLCODE @SortOrder varchar(100), @Branch_ID varchar(6), @IsCareer int = 0 AS
BEGIN
    SET NOCOUNT ON
    SET CONCAT_NULL_YIELDS_NULL ON
    SELECT CODE.Billing_Code,
           CODE.Billing_Description AS Description,
           '$' + CONVERT(varchar(12), RATE.Pay_Rate_A) + ' / $' + CONVERT(varchar(12), RATE.Bill_Rate_A) AS [Grade A],
           '$' + CONVERT(varchar(12), RATE.Pay_Rate_B) + ' / $' + CONVERT(varchar(12), RATE.Bill_Rate_B) AS [Grade B],
           '$' + CONVERT(varchar(12), RATE.Pay_Rate_C) + ' / $' + CONVERT(varchar(12), RATE.Bill_Rate_C) AS [Grade C]
    INTO #Grid
    FROM JobBillCode CODE, JobBillRate RATE
    WHERE RATE.Billing_Code = CODE.Billing_Code
      AND RATE.Branch_ID = @Branch_ID
      AND CODE.IsVisible = 1
      AND RATE.IsVisible = 1
      AND RATE.IsCareer = ISNULL(@IsCareer, RATE.IsCareer)
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

-- Who may answer applicants: the users and contacts of the order.
CREATE PROCEDURE GRID_vwGetEmailAddressesForWEB @SortOrder varchar(100), @Order_ID char(8) AS
BEGIN
    SET NOCOUNT ON
    SELECT ADDRESSES.InternetSMTPEmail AS [Email Address],
           ADDRESSES.Name
    INTO #Grid
    FROM (SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Name, InternetSMTPEmail FROM CFG_UserProfile
          WHERE User_ID IN (SELECT User_Owner FROM OrderMaster WHERE Order_ID = @Order_ID UNION SELECT User_Taken FROM OrderMaster WHERE Order_ID = @Order_ID)
          UNION
          SELECT RTRIM(CONTACT.First_Name) + ' ' + RTRIM(CONTACT.Last_Name), CONTACT.InternetSMTPEmail FROM ContactMaster CONTACT, OrderMaster OM
          WHERE OM.Order_ID = @Order_ID AND CONTACT.Contact_ID IN (OM.TakenContactKey, OM.StartContactKey, OM.SupervisorContactKey)) ADDRESSES
    WHERE ADDRESSES.InternetSMTPEmail <> ''
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO
