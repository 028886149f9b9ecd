-- What people have earned, what customers owe, and what is kept up to date from it.

-- The last day on which somebody's year at work was full.
CREATE VIEW WorkAnniversary AS
SELECT Employee_ID, DATEADD(year, DATEDIFF(year, HireDate, GETDATE()) - CASE WHEN DATEADD(year, DATEDIFF(year, HireDate, GETDATE()), HireDate) > GETDATE() THEN 1 ELSE 0 END, HireDate) AS Anniversary
FROM EmployeePRMaster
GO

-- How an employee has been paid, in hourly pay codes: this year, since the last anniversary of hiring, ever. Only the checks of
-- those who are asked for are read, however many there are.
CREATE VIEW DYNCLONE_SUMMARY_EMPLOYEE AS
SELECT EM.Employee_ID AS EmployeeKey, PAID.YTDEarnings, PAID.YTDHours, PAID.HTDEarnings, PAID.HTDHours, PAID.ACTDEarnings, PAID.ACTDHours, PAID.LastCheck AS YTDEnd, PAID.LastCheck AS HTDEnd
FROM EmployeeMaster EM
     CROSS APPLY (SELECT MAX(CHK.CheckDate) AS LastCheck,
                         SUM(CASE WHEN HOURLY.Code IS NULL THEN 0 ELSE EARN.Amount END) AS HTDEarnings, SUM(CASE WHEN HOURLY.Code IS NULL THEN 0 ELSE EARN.Units END) AS HTDHours,
                         SUM(CASE WHEN HOURLY.Code IS NULL OR YEAR(CHK.CheckDate) <> YEAR(GETDATE()) THEN 0 ELSE EARN.Amount END) AS YTDEarnings,
                         SUM(CASE WHEN HOURLY.Code IS NULL OR YEAR(CHK.CheckDate) <> YEAR(GETDATE()) THEN 0 ELSE EARN.Units END) AS YTDHours,
                         SUM(CASE WHEN HOURLY.Code IS NOT NULL AND CHK.CheckDate >= HIRED.Anniversary THEN EARN.Amount ELSE 0 END) AS ACTDEarnings,
                         SUM(CASE WHEN HOURLY.Code IS NOT NULL AND CHK.CheckDate >= HIRED.Anniversary THEN EARN.Units ELSE 0 END) AS ACTDHours
                  FROM PRHist CHK INNER JOIN PRHistEarn EARN ON EARN.PRHistoryKey = CHK.PRHistoryKey
                       LEFT JOIN (SELECT 'RG' AS Code UNION ALL SELECT 'OT' UNION ALL SELECT 'DT') HOURLY ON HOURLY.Code = EARN.EarningsType
                       LEFT JOIN WorkAnniversary HIRED ON HIRED.Employee_ID = CHK.EmployeeKey
                  WHERE CHK.EmployeeKey = EM.Employee_ID AND CHK.VoidDateTime IS NULL) PAID
WHERE PAID.LastCheck IS NOT NULL
GO

-- What became of each line of a slip: a voided check pays nobody, and a memo takes back what was billed. Only some units are
-- hours: not those of fees, bonuses or miles.
CREATE VIEW WorkDone AS
SELECT LINE.LineKey, LINE.TimecardKey, LINE.BillAmount,
       CASE WHEN CODE.EarningsType IN ('RG', 'OT', 'DT') AND LINE.IsVoid = 0 THEN LINE.PayUnits + LINE.VendorUnits ELSE 0 END AS Hours,
       CASE WHEN CODE.EarningsType IN ('RG', 'OT', 'DT') AND LINE.IsCredited = 0 THEN LINE.BillUnits ELSE 0 END AS BillHours,
       CASE LINE.IsCredited WHEN 0 THEN LINE.BillAmount ELSE 0 END AS Sales, CASE LINE.IsVoid WHEN 0 THEN LINE.PayAmount ELSE 0 END AS Wages,
       CASE LINE.IsVoid WHEN 0 THEN LINE.PayAmount + LINE.VendorAmount ELSE 0 END AS Cost
FROM (SELECT WORK.*, CASE WHEN EXISTS (SELECT * FROM EINVLineCastDYN BACK WHERE BACK.TimecardLineKey = WORK.LineKey AND BACK.Amount * WORK.BillAmount < 0) THEN 1 ELSE 0 END AS IsCredited,
             ISNULL((SELECT MIN(CASE WHEN CHK.VoidDateTime IS NULL THEN 0 ELSE 1 END) FROM PRHistEarn EARN INNER JOIN PRHist CHK ON CHK.PRHistoryKey = EARN.PRHistoryKey
                     WHERE EARN.TimecardLineKey = WORK.LineKey AND WORK.LineKey NOT IN (SELECT LineKey FROM PRWaitingLine)), 0) AS IsVoid
      FROM AIM_TimecardLine WORK) LINE
     LEFT JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
GO

-- What the invoices of a billing profile cost, and how many hours they are. Sick days and holidays that the customer doesn't pay cost, too.
-- With IS NULL the embedded server would begin with all slips that name no profile.
CREATE VIEW BilledWork AS
SELECT DOC.BillingProfileKey, DOC.DocumentDate AS InvoiceDate, WORK.BillHours AS Hours, WORK.Cost
FROM AR_DOCUMENT DOC
     INNER JOIN EINVLineCastDYN BILLED ON BILLED.DYNInvcNmbr = DOC.DocumentKey
     INNER JOIN WorkDone WORK ON WORK.LineKey = BILLED.TimecardLineKey AND BILLED.Amount * WORK.BillAmount > 0
UNION ALL
SELECT OM.BillingProfileKey, HEAD.InvoiceDate, 0, WORK.Cost
FROM OrderMaster OM
     INNER JOIN OrderAssignment OA ON OA.Order_ID = OM.Order_ID
     INNER JOIN AIM_Timecard SLIP ON SLIP.AssignmentKey = OA.Assignment_ID AND ISNULL(SLIP.BillingProfileKey, '') = ''
     INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus = '9'
     INNER JOIN WorkDone WORK ON WORK.TimecardKey = SLIP.TimecardKey AND WORK.BillAmount = 0
UNION ALL
SELECT SLIP.BillingProfileKey, HEAD.InvoiceDate, 0, WORK.Cost
FROM AIM_Timecard SLIP
     INNER JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus = '9'
     INNER JOIN WorkDone WORK ON WORK.TimecardKey = SLIP.TimecardKey AND WORK.BillAmount = 0
GO

-- What a billing profile bought, owes, and for how long past the day it was due. Only documents of the profiles that are asked
-- for are read, however many there are.
CREATE VIEW DYNCLONE_SUMMARY_BILLINGPROFILE AS
SELECT BILL.BillingProfileKey, BILL.CustomerKey,
       ISNULL(WORKED.YTDHours, 0) AS YTDHours, OWED.YTDSales, ISNULL(WORKED.YTDCost, 0) AS YTDCost,
       ISNULL(WORKED.HTDHours, 0) AS HTDHours, OWED.HTDSales, ISNULL(WORKED.HTDCost, 0) AS HTDCost,
       OWED.FirstInvoiceDate, CASE WHEN OWED.LastPaymentDate > OWED.LastInvoiceDate THEN OWED.LastPaymentDate ELSE OWED.LastInvoiceDate END AS LastTransactionDate,
       OWED.Balance, OWED.LastPaymentDate,
       (SELECT SUM(PaidAmount) FROM AR_DOCUMENT LAST WHERE LAST.BillingProfileKey = BILL.BillingProfileKey AND LAST.PaidDate = OWED.LastPaymentDate) AS LastPaymentAmount,
       OWED.DaysToPayYTD, OWED.DaysToPayHTD, OWED.AgingBin1, OWED.AgingBin2, OWED.AgingBin3, OWED.AgingBin4, OWED.AgingBin5, OWED.AgingBin6, OWED.AgingBin7
FROM CustomerBillingProfile BILL
     CROSS APPLY (SELECT COUNT(*) AS Documents,
                         SUM(CASE WHEN YEAR(DocumentDate) = YEAR(GETDATE()) THEN Amount ELSE 0 END) AS YTDSales, SUM(Amount) AS HTDSales,
                         MIN(DocumentDate) AS FirstInvoiceDate, MAX(DocumentDate) AS LastInvoiceDate, MAX(PaidDate) AS LastPaymentDate,
                         SUM(Amount - PaidAmount) AS Balance,
                         AVG(CASE WHEN YEAR(PaidDate) = YEAR(GETDATE()) THEN DATEDIFF(day, DocumentDate, PaidDate) END) AS DaysToPayYTD,
                         AVG(DATEDIFF(day, DocumentDate, PaidDate)) AS DaysToPayHTD,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) <= 0 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin1,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) BETWEEN 1 AND 30 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin2,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) BETWEEN 31 AND 60 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin3,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) BETWEEN 61 AND 90 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin4,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) BETWEEN 91 AND 120 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin5,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) BETWEEN 121 AND 180 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin6,
                         SUM(CASE WHEN DATEDIFF(day, DueDate, GETDATE()) > 180 THEN Amount - PaidAmount ELSE 0 END) AS AgingBin7
                  FROM AR_DOCUMENT DOC WHERE DOC.BillingProfileKey = BILL.BillingProfileKey) OWED
     CROSS APPLY (SELECT SUM(CASE WHEN YEAR(InvoiceDate) = YEAR(GETDATE()) THEN Hours ELSE 0 END) AS YTDHours, SUM(Hours) AS HTDHours,
                         SUM(CASE WHEN YEAR(InvoiceDate) = YEAR(GETDATE()) THEN Cost ELSE 0 END) AS YTDCost, SUM(Cost) AS HTDCost
                  FROM BilledWork WORK WHERE WORK.BillingProfileKey = BILL.BillingProfileKey) WORKED
WHERE OWED.Documents > 0
GO

CREATE VIEW DYNCLONE_SUMMARY_BILLINGCUSTOMER AS
SELECT CM.Customer_ID AS CustomerKey, ALL_OF.YTDHours, ALL_OF.YTDSales, ALL_OF.YTDCost, ALL_OF.HTDHours, ALL_OF.HTDSales, ALL_OF.HTDCost,
       ALL_OF.FirstInvoiceDate, ALL_OF.LastTransactionDate, ALL_OF.Balance, ALL_OF.LastPaymentDate,
       (SELECT SUM(LastPaymentAmount) FROM DYNCLONE_SUMMARY_BILLINGPROFILE LAST WHERE LAST.CustomerKey = CM.Customer_ID AND LAST.LastPaymentDate = ALL_OF.LastPaymentDate) AS LastPaymentAmount,
       ALL_OF.DaysToPayYTD, ALL_OF.DaysToPayHTD, ALL_OF.AgingBin1, ALL_OF.AgingBin2, ALL_OF.AgingBin3, ALL_OF.AgingBin4, ALL_OF.AgingBin5, ALL_OF.AgingBin6, ALL_OF.AgingBin7
FROM CustomerMaster CM
     CROSS APPLY (SELECT COUNT(*) AS Profiles, SUM(YTDHours) AS YTDHours, SUM(YTDSales) AS YTDSales, SUM(YTDCost) AS YTDCost, SUM(HTDHours) AS HTDHours, SUM(HTDSales) AS HTDSales, SUM(HTDCost) AS HTDCost,
                         MIN(FirstInvoiceDate) AS FirstInvoiceDate, MAX(LastTransactionDate) AS LastTransactionDate, SUM(Balance) AS Balance, MAX(LastPaymentDate) AS LastPaymentDate,
                         AVG(DaysToPayYTD) AS DaysToPayYTD, AVG(DaysToPayHTD) AS DaysToPayHTD,
                         SUM(AgingBin1) AS AgingBin1, SUM(AgingBin2) AS AgingBin2, SUM(AgingBin3) AS AgingBin3, SUM(AgingBin4) AS AgingBin4, SUM(AgingBin5) AS AgingBin5, SUM(AgingBin6) AS AgingBin6, SUM(AgingBin7) AS AgingBin7
                  FROM DYNCLONE_SUMMARY_BILLINGPROFILE PROFILE WHERE PROFILE.CustomerKey = CM.Customer_ID) ALL_OF
WHERE ALL_OF.Profiles > 0
GO

-- The last number of each kind of document. Whoever takes the next one keeps it until his transaction ends.
CREATE VIEW LastDocument AS
SELECT 'IVC' AS Kind, ISNULL(MAX(CONVERT(int, SUBSTRING(DocumentKey, 4, 7))), 0) AS Number FROM AR_DOCUMENT WITH (UPDLOCK, HOLDLOCK) WHERE DocumentKey LIKE 'IVC%'
UNION ALL SELECT 'CRM', ISNULL(MAX(CONVERT(int, SUBSTRING(DocumentKey, 4, 7))), 0) FROM AR_DOCUMENT WITH (UPDLOCK, HOLDLOCK) WHERE DocumentKey LIKE 'CRM%'
UNION ALL SELECT 'DRM', ISNULL(MAX(CONVERT(int, SUBSTRING(DocumentKey, 4, 7))), 0) FROM AR_DOCUMENT WITH (UPDLOCK, HOLDLOCK) WHERE DocumentKey LIKE 'DRM%'
GO

-- What a slip is billed with. It goes before its assignment, and that before the order. When the order has gone to another customer
-- since, neither speaks for the former one, unless the assignment has stayed with him.
CREATE VIEW SlipTerms AS
SELECT SLIP.TimecardKey, COALESCE(NULLIF(SLIP.PONumber, ''), NULLIF(OA.PurchaseOrder, ''), OM.PurchaseOrder) AS PurchaseOrder,
       COALESCE(NULLIF(SLIP.InvoiceField01Data, ''), NULLIF(OA.InvoiceField01Data, ''), OM.InvoiceField01Data) AS InvoiceField01Data,
       COALESCE(NULLIF(SLIP.InvoiceField02Data, ''), NULLIF(OA.InvoiceField02Data, ''), OM.InvoiceField02Data) AS InvoiceField02Data,
       COALESCE(NULLIF(SLIP.InvoiceField03Data, ''), NULLIF(OA.InvoiceField03Data, ''), OM.InvoiceField03Data) AS InvoiceField03Data
FROM AIM_Timecard SLIP
     LEFT JOIN CustomerBillingProfile FORMER ON FORMER.BillingProfileKey = SLIP.BillingProfileKey
     LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey AND (FORMER.CustomerKey IS NULL OR FORMER.CustomerKey = OA.Customer_ID)
     LEFT JOIN OrderMaster OM ON OM.Order_ID = ISNULL(SLIP.OrderKey, OA.Order_ID) AND FORMER.CustomerKey IS NULL
GO

-- What invoices and memos print, one row for each billed line. A placement's invoice has no slip, so its hours stay empty. The invoice
-- fields are those that a customer gets separate invoices for; an order that has left him since tells nothing of his.
CREATE VIEW V_EnhancedInvoiceDYN AS
SELECT LINE.DYNInvcNmbr, LEFT(LINE.DYNInvcNmbr, 3) + REPLACE(LTRIM(REPLACE(SUBSTRING(LINE.DYNInvcNmbr, 4, 18), '0', ' ')), ' ', '0') AS ShortNumber,
       CASE LEFT(LINE.DYNInvcNmbr, 3) WHEN 'CRM' THEN 'Credit Memo' WHEN 'DRM' THEN 'Debit Memo' ELSE 'Invoice' END AS DocumentKind, CASE LINE.DYNDocType WHEN 2 THEN 1 ELSE 0 END AS IsCredit,
       LINE.IsPrintNeeded, LINE.BPTemplateCode, DOC.DocumentDate AS InvoiceDate, DOC.DueDate, TERMS.Description AS Terms,
       CM.Customer_Name, BP.BillingProfileKey, BP.ContactName, BP.Address1, BP.Address2, BP.City, BP.StateCode, BP.PostalCode,
       BRANCH.Branch_Name, BRANCH.Address1 AS BranchAddress1, BRANCH.Address2 AS BranchAddress2, BRANCH.City AS BranchCity,
       BRANCH.StateCode AS BranchStateCode, BRANCH.PostalCode AS BranchPostalCode, BRANCH.Phone AS BranchPhone,
       LINE.PurchaseOrder, SLIP.TimecardKey, SLIP.WeekEnding,
       ISNULL(NULLIF(SLIP.DocumentNumber, ''), CASE WHEN SLIP.AssignmentKey IS NOT NULL THEN CONVERT(varchar(10), SLIP.TimecardKey) END) AS DocumentNumber, -- each slip is named
       CASE BP.InvoiceField01Break WHEN 1 THEN COALESCE(NULLIF(SLIP.InvoiceField01Data, ''), CASE WHEN OA.Customer_ID = BP.CustomerKey THEN NULLIF(OA.InvoiceField01Data, '') END, CASE WHEN OM.Customer_ID = BP.CustomerKey THEN OM.InvoiceField01Data END) END AS InvoiceField1,
       CASE BP.InvoiceField02Break WHEN 1 THEN COALESCE(NULLIF(SLIP.InvoiceField02Data, ''), CASE WHEN OA.Customer_ID = BP.CustomerKey THEN NULLIF(OA.InvoiceField02Data, '') END, CASE WHEN OM.Customer_ID = BP.CustomerKey THEN OM.InvoiceField02Data END) END AS InvoiceField2,
       CASE BP.InvoiceField03Break WHEN 1 THEN COALESCE(NULLIF(SLIP.InvoiceField03Data, ''), CASE WHEN OA.Customer_ID = BP.CustomerKey THEN NULLIF(OA.InvoiceField03Data, '') END, CASE WHEN OM.Customer_ID = BP.CustomerKey THEN OM.InvoiceField03Data END) END AS InvoiceField3,
       EM.First_Name, EM.Last_Name, OM.Position_Title,
       ISNULL(CODE.Description, CASE WHEN CAREER.Order_ID IS NULL THEN 'Adjustment' ELSE 'Placement' END) AS PayBillDescription, CASE WHEN LINE.Amount * WORK.BillAmount < 0 THEN -WORK.BillUnits ELSE WORK.BillUnits END AS BillUnits, WORK.BillRate, LINE.Amount AS BillAmount,
       CASE WHEN CODE.EarningsType IN ('RG', 'OT', 'DT') THEN CASE WHEN LINE.Amount * WORK.BillAmount < 0 THEN -WORK.BillUnits ELSE WORK.BillUnits END END AS BillHours
FROM EINVLineCastDYN LINE
     INNER JOIN AR_DOCUMENT DOC ON DOC.DocumentKey = LINE.DYNInvcNmbr
     INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = BP.CustomerKey
     LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = BP.ProfitCenterKey
     LEFT JOIN CodeRMPaymentTerms TERMS ON TERMS.Code = BP.CreditTerms
     LEFT JOIN AIM_TimecardLine WORK ON WORK.LineKey = LINE.TimecardLineKey
     LEFT JOIN CodePayBill CODE ON CODE.Code = WORK.PayBillCode
     LEFT JOIN AIM_Timecard SLIP ON SLIP.TimecardKey = WORK.TimecardKey
     LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     LEFT JOIN OrderCareer CAREER ON CAREER.InvoiceDYNInvcNmbr = LINE.DYNInvcNmbr
     LEFT JOIN OrderMaster OM ON OM.Order_ID = COALESCE(OA.Order_ID, SLIP.OrderKey, CAREER.Order_ID)
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = ISNULL(SLIP.EmployeeKey, CAREER.Employee_ID)
GO

CREATE VIEW V_EnhancedInvoiceMAN AS SELECT * FROM V_EnhancedInvoiceDYN
GO

-- What the slips come to, for reports.
CREATE VIEW SlipFigures AS
SELECT SLIP.WeekEnding, HEAD.InvoiceDate, ISNULL(SLIP.Branch_ID, OM.Branch_ID) AS Branch_ID, ISNULL(FORMER.CustomerKey, OM.Customer_ID) AS Customer_ID, ISNULL(SLIP.OwnerUser, OA.OwnerUser) AS OwnerUser,
       WORK.Hours, WORK.BillHours, WORK.Sales, WORK.Wages, WORK.Sales - WORK.Cost AS GrossProfit
FROM AIM_Timecard SLIP
     LEFT JOIN AIM_Batch HEAD ON HEAD.BatchKey = SLIP.BatchKey AND HEAD.BillingStatus = '9'
     INNER JOIN WorkDone WORK ON WORK.TimecardKey = SLIP.TimecardKey
     LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     INNER JOIN OrderMaster OM ON OM.Order_ID = ISNULL(OA.Order_ID, SLIP.OrderKey) -- a placement has no assignment
     LEFT JOIN CustomerBillingProfile FORMER ON FORMER.BillingProfileKey = SLIP.BillingProfileKey
GO

-- Slips that aren't approved for payroll yet.
CREATE VIEW GPS_Timeslip AS
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS Employee_Name, CM.Customer_Name,
       SUM(CASE CODE.EarningsType WHEN 'RG' THEN LINE.PayUnits ELSE 0 END) AS Hours_Regular,
       SUM(CASE CODE.EarningsType WHEN 'OT' THEN LINE.PayUnits ELSE 0 END) AS Hours_Overtime, SLIP.WeekEnding AS Week_Ending
FROM AIM_Batch HEAD
     INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey
     INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
     INNER JOIN CodePayBill CODE ON CODE.Code = LINE.PayBillCode
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SLIP.AssignmentKey
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID
WHERE HEAD.PayrollStatus IN ('0', '7', '8')
GROUP BY SLIP.TimecardKey, EM.Last_Name, EM.First_Name, CM.Customer_Name, SLIP.WeekEnding
GO

-- What a unit of each code pays and bills by default: by the assignment, or else its order. A vendor is paid in place of the employee.
CREATE VIEW AssignmentRate AS
SELECT OA.Assignment_ID, CODE.Code,
       CASE CODE.Code WHEN REGULAR.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateRGPay ELSE OA.RateRGVendor END
                      WHEN OVERTIME.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateOTPay ELSE OA.RateOTVendor END
                      WHEN DOUBLETIME.ValueString THEN CASE WHEN OA.VendorKey IS NULL THEN OA.RateDTPay ELSE OA.RateDTVendor END
                      ELSE CASE WHEN OA.VendorKey IS NULL THEN ISNULL(OWN.RatePay, PROPOSED.RatePay) ELSE OWN.VendorPay END END AS PayRate,
       CASE CODE.Code WHEN REGULAR.ValueString THEN OA.RateRGBill WHEN OVERTIME.ValueString THEN OA.RateOTBill WHEN DOUBLETIME.ValueString THEN OA.RateDTBill
                      ELSE ISNULL(OWN.RateBill, PROPOSED.RateBill) END AS BillRate
FROM OrderAssignment OA
     INNER JOIN CodePayBill CODE ON CODE.Code <> ''
     LEFT JOIN OrderAssignmentPayCodes OWN ON OWN.Assignment_ID = OA.Assignment_ID AND OWN.PayCode = CODE.Code
     LEFT JOIN OrderMasterPayCodes PROPOSED ON PROPOSED.Order_ID = OA.Order_ID AND PROPOSED.PayCode = CODE.Code
               AND NOT EXISTS (SELECT * FROM OrderAssignmentPayCodes ANY_CODE WHERE ANY_CODE.Assignment_ID = OA.Assignment_ID)
     LEFT JOIN QORSysConfig REGULAR ON REGULAR.ConfigKey = 'TimeCardManager\PayCode\RegularCode'
     LEFT JOIN QORSysConfig OVERTIME ON OVERTIME.ConfigKey = 'TimeCardManager\PayCode\OvertimeCode'
     LEFT JOIN QORSysConfig DOUBLETIME ON DOUBLETIME.ConfigKey = 'TimeCardManager\PayCode\DoubletimeCode'
GO

-- What a unit on a slip pays and bills by default. Hours that are taken back cost what they did in their week, whatever has been agreed on since.
-- A slip that isn't stored yet has the key -1.
CREATE FUNCTION dbo.SlipRate (@Assignment_ID char(8), @WeekEnding datetime, @Code varchar(6), @Units decimal(19, 4), @TimecardKey int) RETURNS TABLE AS RETURN (
    SELECT ISNULL(BEFORE.PayRate, RATE.PayRate) AS PayRate, ISNULL(BEFORE.BillRate, RATE.BillRate) AS BillRate, CASE WHEN BEFORE.PayRate IS NULL THEN 0 ELSE 1 END AS IsTakenBack
    FROM AssignmentRate RATE
         LEFT JOIN (SELECT TOP 1 LINE.PayRate + LINE.VendorRate AS PayRate, LINE.BillRate
                    FROM AIM_Timecard SLIP INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey
                    WHERE @Units < 0 AND SLIP.AssignmentKey = @Assignment_ID AND SLIP.WeekEnding = @WeekEnding AND LINE.PayBillCode = @Code
                      AND LINE.PayUnits + LINE.VendorUnits + LINE.BillUnits > 0 AND (SLIP.TimecardKey < @TimecardKey OR @TimecardKey < 0)
                    ORDER BY LINE.LineKey DESC) BEFORE ON 1 = 1
    WHERE RATE.Assignment_ID = @Assignment_ID AND RATE.Code = @Code)
GO

-- A tracked purchase order knows what has been billed under it.
CREATE TRIGGER CUSTOMER_PO_TRACKING_Kept ON CUSTOMER_PO_TRACKING AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF UPDATE(LimitAmount)
        UPDATE CUSTOMER_PO_TRACKING
        SET UsedAmount = ISNULL(USED.Amount, 0), RemainingAmount = CUSTOMER_PO_TRACKING.LimitAmount - ISNULL(USED.Amount, 0), UsedDateLast = USED.LastDate, RemainingDate = GETDATE(),
            UsedPercent = CASE WHEN ISNULL(CUSTOMER_PO_TRACKING.LimitAmount, 0) <= 0 THEN 0
                               WHEN USED.Amount >= CUSTOMER_PO_TRACKING.LimitAmount * 99999 THEN 9999999.99 -- as much as it holds
                               ELSE ROUND(ISNULL(USED.Amount, 0) * 100 / CUSTOMER_PO_TRACKING.LimitAmount, 2) END
        FROM CUSTOMER_PO_TRACKING
             INNER JOIN inserted CHANGED ON CHANGED.CustomerKey = CUSTOMER_PO_TRACKING.CustomerKey AND CHANGED.PurchaseOrder = CUSTOMER_PO_TRACKING.PurchaseOrder
             LEFT JOIN (SELECT CustomerKey, PurchaseOrder, SUM(Amount) AS Amount, MAX(InvoiceDate) AS LastDate FROM EINVLineCastDYN GROUP BY CustomerKey, PurchaseOrder) USED
                 ON USED.CustomerKey = CHANGED.CustomerKey AND USED.PurchaseOrder = CHANGED.PurchaseOrder
END
GO

CREATE TRIGGER EINVLineCastDYN_PurchaseOrders ON EINVLineCastDYN AFTER INSERT, UPDATE AS
IF UPDATE(PurchaseOrder)
    UPDATE CUSTOMER_PO_TRACKING SET LimitAmount = LimitAmount
    FROM CUSTOMER_PO_TRACKING
         INNER JOIN (SELECT CustomerKey, PurchaseOrder FROM inserted UNION SELECT CustomerKey, PurchaseOrder FROM deleted) BILLED
             ON BILLED.CustomerKey = CUSTOMER_PO_TRACKING.CustomerKey AND BILLED.PurchaseOrder = CUSTOMER_PO_TRACKING.PurchaseOrder
GO

-- A career order on a slip waits for its invoice; taken off again, it can be chosen once more.
CREATE TRIGGER AIM_Timecard_Career ON AIM_Timecard AFTER INSERT, DELETE AS
BEGIN
    SET NOCOUNT ON
    UPDATE OrderCareer SET InvoicePrintDate = NULL WHERE InvoiceDYNInvcNmbr IS NULL AND Order_ID IN (SELECT OrderKey FROM deleted)
    UPDATE OrderCareer SET InvoicePrintDate = GETDATE() WHERE InvoiceDYNInvcNmbr IS NULL AND Order_ID IN (SELECT OrderKey FROM inserted)
END
GO
