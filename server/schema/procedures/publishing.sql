-- Orders on the agency's web pages and on the portal.

-- An order whose billing profile asks for a purchase order or invoice fields that it lacks isn't published.
CREATE VIEW PublishableOrder AS
SELECT OM.Order_ID,
       CASE WHEN BP.PurchaseOrderRequired = 1 AND ISNULL(OM.PurchaseOrder, '') = '' OR BP.InvoiceField01Required = 1 AND ISNULL(OM.InvoiceField01Data, '') = ''
              OR BP.InvoiceField02Required = 1 AND ISNULL(OM.InvoiceField02Data, '') = '' OR BP.InvoiceField03Required = 1 AND ISNULL(OM.InvoiceField03Data, '') = ''
            THEN 1 ELSE 0 END AS IsIncomplete
FROM OrderMaster OM LEFT JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = OM.BillingProfileKey
WHERE OM.WebIsPublished = 1
  AND EXISTS (SELECT * FROM QORSysConfig
              WHERE ValueString = 'Yes' AND ConfigKey = 'Internet\Web\OrderPublisher\'
                    + CASE WHEN OM.OrderType = 'C' THEN CASE OM.Status WHEN '1' THEN 'PublishCareerOpen' END
                           ELSE CASE OM.Status WHEN '1' THEN 'PublishTemporaryUnfilled' WHEN '2' THEN 'PublishTemporaryActive' WHEN '3' THEN 'PublishTemporaryInquiry' END END)
GO

-- By place (GEO) or by job title (JOB). The last column says whether an incomplete one was left out.
CREATE PROCEDURE QOR_OM_WEBTEMP @Arrangement varchar(3) AS
SELECT OM.Order_ID AS OrderKey, CM.Customer_Name AS CustomerName, DIVISION.Division_Name AS DivisionName, DIVISION.StateCode, DIVISION.City, DIVISION.PostalCode,
       DIVISION.City + ', ' + DIVISION.StateCode AS Location, BRANCH.Branch_Name AS ProfitCenter, CONVERT(varchar(10), OM.Start_DateTime, 101) AS StartDate, OM.Schedule,
       CONVERT(varchar(10), CASE WHEN OM.OrderType <> 'C' THEN OM.End_Estimate_Date END, 101) AS EndEstimateDate, OM.End_Estimate_Comment AS EndEstimateComment, OM.Billing_Code AS BillingCode,
       CODE.Billing_Description AS BillingCodeDescription, OM.Client_Job_Title AS ClientJobTitle, COALESCE(NULLIF(OM.Client_Job_Title, ''), OM.Position_Title) AS BestJobTitle,
       OM.Essential_Functions AS EssentialFunctions, OM.WebSMTPEmailReply AS ReplyEmail, STATUS.Description AS OrderStatus, OM.OrderType, OM.RateRGPay AS OrderPayRate,
       OM.Lower_SalaryRange AS OrderLowerSalary, OM.Upper_SalaryRange AS OrderUpperSalary, CAREER.AdditionalCompensation AS CareerOrderAdditional,
       OM.Schedule_Weekly_Hours AS OrderScheduleHours, OM.Position_Title AS PositionTitle,
       CASE WHEN EXISTS (SELECT * FROM PublishableOrder WHERE IsIncomplete = 1) THEN 1 ELSE 0 END AS IsIncompleteLeftOut
FROM PublishableOrder PUBLISHED
     INNER JOIN OrderMaster OM ON OM.Order_ID = PUBLISHED.Order_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID
     INNER JOIN IO_OrderStatus STATUS ON STATUS.Code = OM.Status
     LEFT JOIN OrderCareer CAREER ON CAREER.Order_ID = OM.Order_ID
     LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = OM.Branch_ID
     LEFT JOIN JobBillCode CODE ON CODE.Billing_Code = OM.Billing_Code
WHERE PUBLISHED.IsIncomplete = 0
ORDER BY CASE @Arrangement WHEN 'JOB' THEN COALESCE(NULLIF(OM.Client_Job_Title, ''), OM.Position_Title) END, DIVISION.StateCode, DIVISION.City, OM.Order_ID
GO

-- How an order stands on the portal: three characters that clients know, then the text for the user. With an action, S submit,
-- P post or R remove, it is carried out; what can't be done is told.
CREATE PROCEDURE LINQO_JOB_POSTING_ACTION @Order_ID varchar(8), @Action char(1) = NULL AS
BEGIN
    SET NOCOUNT ON
    IF @Action IS NULL
        SELECT CASE WHEN Linqo_Posting_Status = 'P' AND Linqo_Posting_End_Date < CONVERT(varchar(10), GETDATE(), 101) THEN '15E Expired on ' + CONVERT(varchar(10), Linqo_Posting_End_Date, 101)
                    WHEN Linqo_Posting_Status = 'P' THEN '10P Posted until ' + CONVERT(varchar(10), Linqo_Posting_End_Date, 101)
                    WHEN Linqo_Posting_Status = 'S' THEN '05S Submitted for posting'
                    WHEN Linqo_Posting_Status = 'R' THEN '20R Removed'
                    ELSE '00N Not posted' END AS Status
        FROM OrderMaster WHERE Order_ID = @Order_ID
    ELSE IF @Action = 'P' AND NOT EXISTS (SELECT * FROM OrderMaster WHERE Order_ID = @Order_ID AND Linqo_Posting_End_Date >= CONVERT(varchar(10), GETDATE(), 101))
        SELECT 'The order was not posted: its remove date is over.' AS Message
    ELSE
    BEGIN
        UPDATE OrderMaster SET Linqo_Posting_Status = @Action WHERE Order_ID = @Order_ID
        SELECT '' AS Message
    END
END
GO
