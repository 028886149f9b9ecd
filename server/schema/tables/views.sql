-- Every code of the tables that lookups offer, in one shape. All lists of codes are made from it.
-- KeyType narrows a list: the class of an event, the tax of a filing status.
CREATE VIEW CodeList AS
          SELECT 'ADMINISTRATIVE_PROCESSES' AS TableName, Process_ID AS Code, Description AS Description, 0 AS IsDefault, 1 AS IsOffered, CONVERT(varchar(15), NULL) AS KeyType FROM ADMINISTRATIVE_PROCESSES
UNION ALL SELECT 'AR_DISCOUNT_TYPE', Code, Description, IsDefault, 1, NULL FROM AR_DISCOUNT_TYPE
UNION ALL SELECT 'AR_DISTRIBUTION_TYPE', Code, Description, IsDefault, 1, NULL FROM AR_DISTRIBUTION_TYPE
UNION ALL SELECT 'AR_INVOICE_DELIVERY_METHODS', Delivery_Method, Delivery_Method_Description, 0, 1, NULL FROM AR_INVOICE_DELIVERY_METHODS
UNION ALL SELECT 'BATCH_TYPE', Source, Description50, 0, IsCreatable, NULL FROM BATCH_TYPE
UNION ALL SELECT 'CFG_BranchProfile', Branch_ID, Branch_Name, 0, IsVisible, NULL FROM CFG_BranchProfile
UNION ALL SELECT 'CFG_UserProfile', RTRIM(User_ID), RTRIM(First_Name) + ' ' + RTRIM(Last_Name), 0, IsVisible, NULL FROM CFG_UserProfile
UNION ALL SELECT 'CodeABLEmployeeSize', Code, Description, IsDefault, 1, NULL FROM CodeABLEmployeeSize
UNION ALL SELECT 'CodeABLSalesSize', Code, Description, IsDefault, 1, NULL FROM CodeABLSalesSize
UNION ALL SELECT 'CodeABLTitle', Code, Description, IsDefault, 1, NULL FROM CodeABLTitle
UNION ALL SELECT 'CodeAIMTransferStatus', Code, Description, IsDefault, 1, NULL FROM CodeAIMTransferStatus
UNION ALL SELECT 'CodeCareerExtendOffer', Code, Description, IsDefault, 1, NULL FROM CodeCareerExtendOffer
UNION ALL SELECT 'CodeCareerFeeSchedule', Code, Description, IsDefault, 1, NULL FROM CodeCareerFeeSchedule
UNION ALL SELECT 'CodeCareerGuarantee', Code, Description, IsDefault, 1, NULL FROM CodeCareerGuarantee
UNION ALL SELECT 'CodeCareerOrderDecline', Code, Description, IsDefault, 1, NULL FROM CodeCareerOrderDecline
UNION ALL SELECT 'CodeCommissionPlan', Code, Description, IsDefault, 1, NULL FROM CodeCommissionPlan
UNION ALL SELECT 'CodeDFJobEducation', Code, Description, IsDefault, 1, NULL FROM CodeDFJobEducation
UNION ALL SELECT 'CodeDFJobEmploymentType', Code, Description, IsDefault, 1, NULL FROM CodeDFJobEmploymentType
UNION ALL SELECT 'CodeDFJobTravel', Code, Description, IsDefault, 1, NULL FROM CodeDFJobTravel
UNION ALL SELECT 'CodeDFJobYearsExperience', Code, Description, IsDefault, 1, NULL FROM CodeDFJobYearsExperience
UNION ALL SELECT 'CodeEmployeeAppliedStatus', Code, Description, IsDefault, 1, NULL FROM CodeEmployeeAppliedStatus
UNION ALL SELECT 'CodeEmployeeClassification', Code, Description, IsDefault, 1, NULL FROM CodeEmployeeClassification
UNION ALL SELECT 'CodeEmployeeSpecialty', Code, Description, IsDefault, 1, NULL FROM CodeEmployeeSpecialty
UNION ALL SELECT 'CodeFIPS', Code, Description, IsDefault, 1, Code FROM CodeFIPS
UNION ALL SELECT 'CodeGeoCountry', Code, Description, IsDefault, 1, NULL FROM CodeGeoCountry
UNION ALL SELECT 'CodeGeoState', StateCode, Description, IsDefault, 1, NULL FROM CodeGeoState
UNION ALL SELECT 'CodeOrderPipelineStage', Code, Description, IsDefault, 1, NULL FROM CodeOrderPipelineStage
UNION ALL SELECT 'CodeOrderType', Code, Description, IsDefault, 1, NULL FROM CodeOrderType
UNION ALL SELECT 'CodePayBill', Code, Description, IsDefault, 1, NULL FROM CodePayBill
UNION ALL SELECT 'CodePRCheckHandling', Code, Description, IsDefault, IsVisible, NULL FROM CodePRCheckHandling
UNION ALL SELECT 'CodePRCostMethod', Code, Description, IsDefault, 1, NULL FROM CodePRCostMethod
UNION ALL SELECT 'CodePRDeduction', Code, Description, IsDefault, 1, NULL FROM CodePRDeduction
UNION ALL SELECT 'CodePREthnicOrigin', Code, Description, IsDefault, 1, NULL FROM CodePREthnicOrigin
UNION ALL SELECT 'CodePRFilingEIC', Code, Description, IsDefault, 1, NULL FROM CodePRFilingEIC
UNION ALL SELECT 'CodePRFilingFED', Code, Description, IsDefault, 1, NULL FROM CodePRFilingFED
UNION ALL SELECT 'CodePRFilingStatus', FilingStatus, Description, IsDefault, 1, TaxCode FROM CodePRFilingStatus
UNION ALL SELECT 'CodePRGender', Code, Description, IsDefault, 1, NULL FROM CodePRGender
UNION ALL SELECT 'CodePRLocal', Code, Description, IsDefault, 1, NULL FROM CodePRLocal
UNION ALL SELECT 'CodePRMaritalStatus', Code, Description, IsDefault, 1, NULL FROM CodePRMaritalStatus
UNION ALL SELECT 'CodePRPAPSD', Code, Description, IsDefault, 1, NULL FROM CodePRPAPSD
UNION ALL SELECT 'CodePRState', Code, Description, IsDefault, 1, NULL FROM CodePRState
UNION ALL SELECT 'CodePRStateUC', Code, Description, IsDefault, 1, NULL FROM CodePRStateUC
UNION ALL SELECT 'CodeQX4CollectionFormat', Code, Description, IsDefault, 1, NULL FROM CodeQX4CollectionFormat
UNION ALL SELECT 'CodeQX4TemplateID', Code, Description, IsDefault, 1, NULL FROM CodeQX4TemplateID
UNION ALL SELECT 'CodeResumeStatus', Code, Description, IsDefault, 1, NULL FROM CodeResumeStatus
UNION ALL SELECT 'CodeRMCostMethod', Code, Description, IsDefault, 1, NULL FROM CodeRMCostMethod
UNION ALL SELECT 'CodeRMInvoiceFormat', Code, Description, IsDefault, 1, NULL FROM CodeRMInvoiceFormat
UNION ALL SELECT 'CodeRMInvoiceHandling', Code, Description, IsDefault, 1, NULL FROM CodeRMInvoiceHandling
UNION ALL SELECT 'CodeRMInvoiceSort', Code, Description, IsDefault, 1, NULL FROM CodeRMInvoiceSort
UNION ALL SELECT 'CodeRMPaymentTerms', Code, Description, IsDefault, 1, NULL FROM CodeRMPaymentTerms
UNION ALL SELECT 'CodeRMSalesTax', Code, Description, IsDefault, 1, NULL FROM CodeRMSalesTax
UNION ALL SELECT 'CodeRMStatementCycle', Code, Description, IsDefault, 1, NULL FROM CodeRMStatementCycle
UNION ALL SELECT 'CodeSick', Code, Description50, IsDefault, 1, NULL FROM CodeSick
UNION ALL SELECT 'CodeSMSCarrier', Code, Description, IsDefault, 1, NULL FROM CodeSMSCarrier
UNION ALL SELECT 'CodeSourceCustomer', Code, Description, IsDefault, 1, NULL FROM CodeSourceCustomer
UNION ALL SELECT 'CodeSourceEmployee', Code, Description, IsDefault, 1, NULL FROM CodeSourceEmployee
UNION ALL SELECT 'CodeSourceOrder', Code, Description, IsDefault, 1, NULL FROM CodeSourceOrder
UNION ALL SELECT 'CodeVacation', Code, Description50, IsDefault, 1, NULL FROM CodeVacation
UNION ALL SELECT 'CodeVendorClassification', Code, Description, IsDefault, 1, NULL FROM CodeVendorClassification
UNION ALL SELECT 'COMPANY', CompanyKey, Description50, 0, 1, NULL FROM COMPANY
UNION ALL SELECT 'ContactEventMaster', Event_ID, Description, 0, 1, NULL FROM ContactEventMaster
UNION ALL SELECT 'DAYOFWEEK', Code, Description, IsDefault, 1, NULL FROM DAYOFWEEK
UNION ALL SELECT 'DYNAMICS_COMPANIES', Code, Description, IsDefault, 1, NULL FROM DYNAMICS_COMPANIES
UNION ALL SELECT 'GL_ACCOUNT_CATEGORY', Code, Description, 0, 1, NULL FROM GL_ACCOUNT_CATEGORY
UNION ALL SELECT 'GL_BATCH_FREQUENCY', Code, Description, IsDefault, 1, NULL FROM GL_BATCH_FREQUENCY
UNION ALL SELECT 'GL_BATCH_STATUS', Code, Description, IsDefault, 1, NULL FROM GL_BATCH_STATUS
UNION ALL SELECT 'GL_CHECKBOOK', CheckbookKey, Description50, 0, IsVisible, NULL FROM GL_CHECKBOOK
UNION ALL SELECT 'GL_CORPORATION', CONVERT(varchar(10), Corporation), Description, 0, 1, NULL FROM GL_CORPORATION
UNION ALL SELECT 'GL_DEPARTMENT', CONVERT(varchar(10), Department), Description, 0, 1, NULL FROM GL_DEPARTMENT
UNION ALL SELECT 'GL_JOURNAL_TYPE', Code, Description, IsDefault, 1, NULL FROM GL_JOURNAL_TYPE
UNION ALL SELECT 'HEALTHCARE_ACA_ADMIN_STATUSES', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_ACA_ADMIN_STATUSES
UNION ALL SELECT 'HEALTHCARE_ACA_CLASSIFICATIONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_ACA_CLASSIFICATIONS
UNION ALL SELECT 'HEALTHCARE_COVERAGE_STATUSES', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_COVERAGE_STATUSES
UNION ALL SELECT 'HEALTHCARE_ELIGIBILITY_STATUSES', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_ELIGIBILITY_STATUSES
UNION ALL SELECT 'HEALTHCARE_HCA_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCA_REASONS
UNION ALL SELECT 'HEALTHCARE_HCC_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCC_REASONS
UNION ALL SELECT 'HEALTHCARE_HCD_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCD_REASONS
UNION ALL SELECT 'HEALTHCARE_HCE_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCE_REASONS
UNION ALL SELECT 'HEALTHCARE_HCN_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCN_REASONS
UNION ALL SELECT 'HEALTHCARE_HCO_REASONS', Code, Description, IsDefault, 1, NULL FROM HEALTHCARE_HCO_REASONS
UNION ALL SELECT 'IO_ActivityLevel', Code, Description, IsDefault, 1, NULL FROM IO_ActivityLevel
UNION ALL SELECT 'IO_AssignDecline', Code, Description, IsDefault, 1, NULL FROM IO_AssignDecline
UNION ALL SELECT 'IO_AssignmentDuration', Code, Description, IsDefault, 1, NULL FROM IO_AssignmentDuration
UNION ALL SELECT 'IO_AssignmentRequirements', Code, Description, IsDefault, 1, NULL FROM IO_AssignmentRequirements
UNION ALL SELECT 'IO_AssignOther', Code, Description, IsDefault, 1, NULL FROM IO_AssignOther
UNION ALL SELECT 'IO_AttachTimeslip', Code, Description, IsDefault, 1, NULL FROM IO_AttachTimeslip
UNION ALL SELECT 'IO_BankAccountType', Code, Description, IsDefault, 1, NULL FROM IO_BankAccountType
UNION ALL SELECT 'IO_BusinessEntity', Code, Description, IsDefault, 1, NULL FROM IO_BusinessEntity
UNION ALL SELECT 'IO_Competitor', Code, Description, IsDefault, 1, NULL FROM IO_Competitor
UNION ALL SELECT 'IO_CompetitorInformation', Code, Description, IsDefault, 1, NULL FROM IO_CompetitorInformation
UNION ALL SELECT 'IO_ContactAutoPlan', Code, Description, IsDefault, 1, NULL FROM IO_ContactAutoPlan
UNION ALL SELECT 'IO_ContactCallClass', Code, Description, IsDefault, 1, NULL FROM IO_ContactCallClass
UNION ALL SELECT 'IO_ContactCallTime', Code, Description, IsDefault, 1, NULL FROM IO_ContactCallTime
UNION ALL SELECT 'IO_Credential', Code, Description, IsDefault, 1, NULL FROM IO_Credential
UNION ALL SELECT 'IO_CreditInformation', Code, Description, IsDefault, 1, NULL FROM IO_CreditInformation
UNION ALL SELECT 'IO_CreditSource', Code, Description, IsDefault, 1, NULL FROM IO_CreditSource
UNION ALL SELECT 'IO_CreditStatus', Code, Description, IsDefault, 1, NULL FROM IO_CreditStatus
UNION ALL SELECT 'IO_DBPaydex', Code, Description, IsDefault, 1, NULL FROM IO_DBPaydex
UNION ALL SELECT 'IO_DBRating', Code, Description, IsDefault, 1, NULL FROM IO_DBRating
UNION ALL SELECT 'IO_DivisionLevel', Code, Description, IsDefault, 1, NULL FROM IO_DivisionLevel
UNION ALL SELECT 'IO_DOTCode', DOT_Code, DOT_Title, IsDefault, 1, NULL FROM IO_DOTCode
UNION ALL SELECT 'IO_DrugTestResult', Code, Description, IsDefault, 1, NULL FROM IO_DrugTestResult
UNION ALL SELECT 'IO_EducationDegree', Code, Description, IsDefault, 1, NULL FROM IO_EducationDegree
UNION ALL SELECT 'IO_EducationInstitution', Code, Description, IsDefault, 1, NULL FROM IO_EducationInstitution
UNION ALL SELECT 'IO_EmployeeStatus', Code, Description, IsDefault, 1, NULL FROM IO_EmployeeStatus
UNION ALL SELECT 'IO_EquipmentProvider', Code, Description, IsDefault, 1, NULL FROM IO_EquipmentProvider
UNION ALL SELECT 'IO_EventFrequency', Code, Description, IsDefault, 1, NULL FROM IO_EventFrequency
UNION ALL SELECT 'IO_FinanceCharge', Code, Description, IsDefault, 1, NULL FROM IO_FinanceCharge
UNION ALL SELECT 'IO_HistoryEvent', Code, Description, IsDefault, CASE CodeClass WHEN 'DND' THEN 0 ELSE 1 END, CodeClass FROM IO_HistoryEvent
UNION ALL SELECT 'IO_HistoryMethod', Code, Description, IsDefault, 1, NULL FROM IO_HistoryMethod
UNION ALL SELECT 'IO_IndustryCode', Code, Description, IsDefault, 1, NULL FROM IO_IndustryCode
UNION ALL SELECT 'IO_InterviewAttire', Code, Description, IsDefault, 1, NULL FROM IO_InterviewAttire
UNION ALL SELECT 'IO_InterviewCategory', Code, Description, IsDefault, 1, NULL FROM IO_InterviewCategory
UNION ALL SELECT 'IO_InterviewCommunication', Code, Description, IsDefault, 1, NULL FROM IO_InterviewCommunication
UNION ALL SELECT 'IO_InterviewComposure', Code, Description, IsDefault, 1, NULL FROM IO_InterviewComposure
UNION ALL SELECT 'IO_InterviewGrooming', Code, Description, IsDefault, 1, NULL FROM IO_InterviewGrooming
UNION ALL SELECT 'IO_InterviewPenmanship', Code, Description, IsDefault, 1, NULL FROM IO_InterviewPenmanship
UNION ALL SELECT 'IO_InterviewSpeech', Code, Description, IsDefault, 1, NULL FROM IO_InterviewSpeech
UNION ALL SELECT 'IO_InvoiceCycle', Code, Description, IsDefault, 1, NULL FROM IO_InvoiceCycle
UNION ALL SELECT 'IO_InvoiceCycleEnding', Code, Description, IsDefault, 1, NULL FROM IO_InvoiceCycleEnding
UNION ALL SELECT 'IO_MethodPayment', Code, Description, IsDefault, 1, NULL FROM IO_MethodPayment
UNION ALL SELECT 'IO_Month', Code, Description, IsDefault, 1, NULL FROM IO_Month
UNION ALL SELECT 'IO_NoticeRequired', Code, Description, IsDefault, 1, NULL FROM IO_NoticeRequired
UNION ALL SELECT 'IO_OrderClose', Code, Description, IsDefault, 1, NULL FROM IO_OrderClose
UNION ALL SELECT 'IO_OrderReason', Code, Description, IsDefault, 1, NULL FROM IO_OrderReason
UNION ALL SELECT 'IO_OrderStatus', Code, Description, IsDefault, 1, NULL FROM IO_OrderStatus
UNION ALL SELECT 'IO_PayGrade', Code, Description, IsDefault, 1, NULL FROM IO_PayGrade
UNION ALL SELECT 'IO_PerformanceFrequency', Code, Description, IsDefault, 1, NULL FROM IO_PerformanceFrequency
UNION ALL SELECT 'IO_RAVLRating', CONVERT(varchar(15), Code), Description, IsDefault, 1, NULL FROM IO_RAVLRating
UNION ALL SELECT 'IO_RecruitingSource', Code, Description, IsDefault, 1, NULL FROM IO_RecruitingSource
UNION ALL SELECT 'IO_ReferenceRating', Code, Description, IsDefault, 1, NULL FROM IO_ReferenceRating
UNION ALL SELECT 'IO_ReferenceRehire', Code, Description, IsDefault, 1, NULL FROM IO_ReferenceRehire
UNION ALL SELECT 'IO_SalesType', Code, Description, IsDefault, 1, NULL FROM IO_SalesType
UNION ALL SELECT 'IO_ServiceArea', Code, Description, IsDefault, 1, Type FROM IO_ServiceArea
UNION ALL SELECT 'IO_ShiftAvailability', Code, Description, IsDefault, 1, NULL FROM IO_ShiftAvailability
UNION ALL SELECT 'IO_Skill', Code, Description, IsDefault, 1, NULL FROM IO_Skill
UNION ALL SELECT 'IO_SkillChart', Code, Description, IsDefault, 1, NULL FROM IO_SkillChart
UNION ALL SELECT 'IO_SkillConfidence', Code, Description, IsDefault, 1, NULL FROM IO_SkillConfidence
UNION ALL SELECT 'IO_SmokingPolicy', Code, Description, IsDefault, 1, NULL FROM IO_SmokingPolicy
UNION ALL SELECT 'IO_SOCCode', Code, Description, IsDefault, 1, NULL FROM IO_SOCCode
UNION ALL SELECT 'IO_SystemRequirementCodes', Code, Description, IsDefault, 1, NULL FROM IO_SystemRequirementCodes
UNION ALL SELECT 'IO_TaskFrequency', Code, Description, IsDefault, 1, NULL FROM IO_TaskFrequency
UNION ALL SELECT 'IO_TerminationCode', Code, Description, IsDefault, 1, NULL FROM IO_TerminationCode
UNION ALL SELECT 'IO_Transportation', Code, Description, IsDefault, 1, NULL FROM IO_Transportation
UNION ALL SELECT 'IO_USSecurityClearance', Code, Description, IsDefault, 1, NULL FROM IO_USSecurityClearance
UNION ALL SELECT 'IO_Weight', Code, Description, IsDefault, 1, NULL FROM IO_Weight
UNION ALL SELECT 'IO_WorkforceSize', Code, Description, IsDefault, 1, NULL FROM IO_WorkforceSize
UNION ALL SELECT 'JobBillCode', Billing_Code, Billing_Description, 0, IsVisible, NULL FROM JobBillCode
UNION ALL SELECT 'OFCCP_DISABILITY_CODES', Code, Description, IsDefault, 1, NULL FROM OFCCP_DISABILITY_CODES
UNION ALL SELECT 'OFCCP_VETERAN_PRE_OFFER_CODES', Code, Description, IsDefault, 1, NULL FROM OFCCP_VETERAN_PRE_OFFER_CODES
UNION ALL SELECT 'ONBOARDING_STATUS_CODES', Onboarding_Status_ID, Name, 0, 1, NULL FROM ONBOARDING_STATUS_CODES
UNION ALL SELECT 'portal_contact_ar_access', Code, Description, IsDefault, 1, NULL FROM portal_contact_ar_access
UNION ALL SELECT 'portal_contact_order_access', Code, Description, IsDefault, 1, NULL FROM portal_contact_order_access
UNION ALL SELECT 'portal_site', Site_ID, Description, 0, 1, NULL FROM portal_site
UNION ALL SELECT 'PR_DEDUCTION', DeductionKey, Description50, 0, IsVisible, Classification FROM PR_DEDUCTION
UNION ALL SELECT 'PR_DEDUCTION_CLASSIFICATION', Code, Description, 0, IsVisible, NULL FROM PR_DEDUCTION_CLASSIFICATION
UNION ALL SELECT 'PR_GREENSHADES_OPTION', Code, Description, 0, IsVisible, NULL FROM PR_GREENSHADES_OPTION
UNION ALL SELECT 'PR_TAX_GROUP', PRTaxGroupKey, CompanyName1, 0, IsVisible, NULL FROM PR_TAX_GROUP
UNION ALL SELECT 'WCCode', WCCode, Description50, 0, IsVisible, NULL FROM WCCode
UNION ALL SELECT 'WCPolicy', WCPolicyKey, DescriptionShort, 0, IsVisible, NULL FROM WCPolicy
UNION ALL SELECT 'WebTimecardEmployeeFormat', Code, Description, IsDefault, 1, NULL FROM WebTimecardEmployeeFormat
GO

-- The lines of the code-table file that workstations keep: a header for each table, its default entry, its entries.
CREATE VIEW QORSysFileIOIni AS
SELECT ROW_NUMBER() OVER (ORDER BY TableName, Kind, Code, Description) AS LineNumber, Line AS Code, Description
FROM (SELECT DISTINCT TableName, 0 AS Kind, '' AS Code, '[' + UPPER(TableName) + ']' AS Line, '' AS Description FROM CodeList
      UNION ALL
      SELECT TableName, 1, Code, 'DEFAULT=' + RTRIM(Code) + '=00001', ISNULL(Description, '') FROM CodeList WHERE IsDefault = 1
      UNION ALL
      SELECT DISTINCT TableName, 2, Code, RTRIM(Code) + CASE IsOffered WHEN 1 THEN '=00001' ELSE '=00000' END, ISNULL(Description, '') FROM CodeList) LINES
GO

-- Parts of code tables that have a lookup of their own.
CREATE VIEW CFG_USERPROFILE_ACTIVE AS
SELECT User_ID AS Code, RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS Description FROM CFG_UserProfile WHERE Active = 1 AND IsVisible = 1
GO

CREATE VIEW CODEPRCHECKHANDLING_VISIBLE_ONLY AS
SELECT Code, Description, IsDefault FROM CodePRCheckHandling WHERE IsVisible = 1
GO

CREATE VIEW CodePayBillNoACAFee AS
SELECT Code, Description, IsDefault FROM CodePayBill WHERE Is_ACA_Fee_Related = 0
GO

CREATE VIEW CODEPAYBILLWITHOCCURRENCES AS
SELECT Code, Description, IsDefault FROM CodePayBill WHERE Occurrences > 0
GO

CREATE VIEW CodePayBillHourlyTypesOnlyPlus AS
SELECT Code, Description, IsDefault FROM CodePayBill WHERE EarningsType IN ('RG', 'OT', 'DT', 'MSC') AND Is_ACA_Fee_Related = 0
GO

-- The branches that a user may see: his own, those he was given, or all while the filter is off. Who administers the server sees all of them.
CREATE FUNCTION dbo.BranchesOf (@User varchar(36)) RETURNS TABLE AS
RETURN SELECT Branch_ID AS BranchKey FROM dbo.CFG_BranchProfile
       WHERE Branch_ID IN (SELECT BranchKey FROM dbo.PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = @User AND IsAccessList <> 0)
          OR Branch_ID IN (SELECT Branch_ID FROM dbo.CFG_UserProfile WHERE User_ID = @User)
          OR IS_SRVROLEMEMBER('sysadmin', CASE @User WHEN dbo.LoginUser() THEN ORIGINAL_LOGIN() ELSE @User END) = 1
          OR EXISTS (SELECT * FROM dbo.QORSysConfig WHERE ConfigKey = 'Security\BranchFilter' AND ValueString = 'NONE')
GO

CREATE VIEW SecurityFilterUserBranches AS
SELECT BranchKey FROM dbo.BranchesOf(dbo.LoginUser())
GO

-- Payroll-related entries are for those who may edit payroll. What isn't a list of entries reads this view.
CREATE VIEW ReadableHistory AS
SELECT * FROM History WHERE IsPayrollRelated = 0 OR EXISTS (SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser() AND IsPayrollEdit = 1)
GO

CREATE FUNCTION dbo.EntriesOfRecord (@Context char(2), @Key char(8)) RETURNS TABLE AS RETURN (
    SELECT History_ID FROM History WHERE @Context = 'EM' AND Employee_ID = @Key
    UNION ALL SELECT History_ID FROM History WHERE @Context = 'CM' AND Customer_ID = @Key
    UNION ALL SELECT History_ID FROM History WHERE @Context = 'DV' AND Division_ID = @Key
    UNION ALL SELECT History_ID FROM History WHERE @Context = 'CT' AND Contact_ID = @Key
    UNION ALL SELECT History_ID FROM History WHERE @Context IN ('OM', 'OC') AND Order_ID = @Key
    UNION ALL SELECT History_ID FROM History WHERE @Context = 'OA' AND Assignment_ID = @Key)
GO

-- A history entry with a sales classification is a call report.
CREATE VIEW ContactCallReport AS
SELECT History_ID AS Call_ID, Contact_ID, Actual_DateTime AS CallDate, Event_Method AS Method, Actual_User AS CallUser, SalesClassification AS Classification, Comment AS Summary,
       CreateDatetime, Actual_User AS CreateUser, ModifyDatetime
FROM ReadableHistory WHERE SalesClassification <> ''
GO

-- Invoices as the back office left them, and who may receive them by e-mail.
CREATE VIEW V_INVOICE_QUOVA AS
SELECT DYNInvcNmbr, IsPrintNeeded, BPTemplateCode, Invoice_Delivery_Method, DYNDocType FROM EINVLineCastDYN
GO

CREATE VIEW V_INVOICE_EMAIL_CANDIDATES AS
SELECT DIVISION.Customer_ID, CONTACT.InternetSMTPEmail FROM ContactMaster CONTACT, DivisionMaster DIVISION
WHERE CONTACT.Division_ID = DIVISION.Division_ID AND CONTACT.InternetSMTPEmail <> ''
UNION SELECT Customer_ID, InternetSMTPEmail FROM DivisionMaster WHERE InternetSMTPEmail <> ''
UNION SELECT CustomerKey, InternetSMTPEmail FROM CustomerBillingProfile WHERE InternetSMTPEmail <> ''
UNION SELECT Customer_ID, InternetSMTPEmail FROM CustomerMaster WHERE InternetSMTPEmail <> ''
GO

-- What several lists of records show, with the captions of the grid layout and the keys that the lists choose by.
-- A score bears the name of the highest rating that isn't above it.

CREATE VIEW MeritOfAssignment AS
SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       CM.Customer_Name AS [Customer Name],
       MERIT.Appraisal_Date AS Appraised,
       MERIT.Date_Sent AS Sent,
       MERIT.Score,
       RATING.Description AS Rating,
       MERIT.Merit_ID AS [Merit ID],
       OA.Employee_ID, OA.Customer_ID, OA.Division_ID, OA.Order_ID, OA.Assignment_ID
FROM RAVL_AssignmentMerit MERIT
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = MERIT.Assignment_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID
     LEFT JOIN IO_RAVLRating RATING ON RATING.Code = (SELECT MAX(Code) FROM IO_RAVLRating WHERE Code <= MERIT.Score)
GO

CREATE VIEW SatisfactionOfAssignment AS
SELECT CM.Customer_Name AS [Customer Name],
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       SATISFACTION.Appraisal_Date AS Appraised,
       SATISFACTION.Date_Sent AS Sent,
       SATISFACTION.Score,
       RATING.Description AS Rating,
       SATISFACTION.Satisfaction_ID AS [Satisfaction ID],
       OA.Employee_ID, OA.Customer_ID, OA.Division_ID, OA.Order_ID, OA.Assignment_ID
FROM RAVL_EmployeeSatisfaction SATISFACTION
     INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SATISFACTION.Assignment_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     LEFT JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID
     LEFT JOIN IO_RAVLRating RATING ON RATING.Code = (SELECT MAX(Code) FROM IO_RAVLRating WHERE Code <= SATISFACTION.Score)
GO

CREATE VIEW AssignmentOfCustomer AS
SELECT CASE WHEN OA.IsOpen = 1 THEN 'Yes' ELSE '' END AS Active,
       RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name) AS [Employee Name],
       DIVISION.Division_Name AS [Division Name],
       OM.Position_Title AS Position,
       OA.Start_DateTime AS Start,
       OA.End_Estimate_Date AS [Estimated End],
       OA.End_Actual_Date AS [End],
       OA.RateRGPay AS [Pay Rate],
       OA.RateRGBill AS [Bill Rate],
       OA.IsBookedSoft AS [Soft Booked],
       OA.Assignment_ID AS [Assignment ID],
       OA.Customer_ID, OA.Division_ID
FROM AssignmentToday OA, OrderMaster OM, EmployeeMaster EM, DivisionMaster DIVISION
WHERE OM.Order_ID = OA.Order_ID
  AND EM.Employee_ID = OA.Employee_ID
  AND DIVISION.Division_ID = OM.Division_ID
GO

CREATE VIEW TemporaryOrderOfCustomer AS
SELECT OM.Start_DateTime AS Start,
       DIVISION.Division_Name AS [Division Name],
       OM.Position_Title AS Position,
       STATUS.Description AS Status,
       OM.Quantity_Needed AS Needed,
       OM.Quantity_Active_Count AS Assigned,
       CASE WHEN OM.Quantity_Active_Count > 0 THEN 'YES' ELSE 'NO' END AS [Active Assignments],
       OM.End_Estimate_Date AS [Estimated End],
       OM.Order_ID AS [Order ID],
       OM.Customer_ID, OM.Division_ID
FROM OrderMaster OM, DivisionMaster DIVISION, IO_OrderStatus STATUS
WHERE OM.OrderType <> 'C'
  AND DIVISION.Division_ID = OM.Division_ID
  AND STATUS.Code = OM.Status
GO

CREATE VIEW CareerOrderOfCustomer AS
SELECT OM.Taken_DateTime AS Taken,
       DIVISION.Division_Name AS [Division Name],
       OM.Position_Title AS Position,
       STATUS.Description AS Status,
       CASE WHEN EM.Employee_ID IS NOT NULL THEN RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name)
            WHEN CAREER.Employee_ID IS NOT NULL THEN 'Somebody of another branch' END AS Placed,
       CAREER.ActualFee AS Fee,
       OM.Order_ID AS [Order ID],
       OM.Customer_ID, OM.Division_ID
FROM OrderMaster OM
     INNER JOIN OrderCareer CAREER ON CAREER.Order_ID = OM.Order_ID
     INNER JOIN DivisionMaster DIVISION ON DIVISION.Division_ID = OM.Division_ID
     INNER JOIN IO_OrderStatus STATUS ON STATUS.Code = OM.Status
     LEFT JOIN EmployeeMaster EM ON EM.Employee_ID = CAREER.Employee_ID
GO

CREATE VIEW CallReport AS
SELECT H.Actual_DateTime AS [Date],
       H.Contact_Name AS Contact,
       CASE WHEN H.AttachType IS NULL THEN '' WHEN H.IsAttachResume = 1 THEN 'RESUME' ELSE 'ATTCHMNT' END AS Attachment,
       H.Event_Method AS Method,
       H.Actual_User AS [User],
       CLASS.Description AS Classification,
       LEFT(COALESCE(NULLIF(READABLE.Comment, ''), READABLE.InternetSMTPSubject), 200) AS Summary,
       H.AttachType AS [File Name],
       H.History_ID AS [History ID],
       H.Customer_ID, H.Division_ID, H.Contact_ID
FROM History H
     LEFT JOIN ReadableHistory READABLE ON READABLE.History_ID = H.History_ID
     LEFT JOIN IO_ContactCallClass CLASS ON CLASS.Code = H.SalesClassification
WHERE H.SalesClassification <> ''
GO

-- What a paper or a letter about an assignment's evaluation says. The branch of the order sends it.
CREATE VIEW EvaluationForm AS
SELECT OA.Assignment_ID, BRANCH.RAVL_Line_1, BRANCH.RAVL_Line_2, BRANCH.RAVL_Line_3, CM.Customer_Name,
       RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) AS Supervisor_Name, DM.Address1 AS Customer_Address1, DM.Address2 AS Customer_Address2,
       dbo.fmt_city_state_zip(DM.City, DM.StateCode, DM.PostalCode, DM.PostalCodePlus) AS Customer_City,
       OA.Employee_ID, RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) AS Employee_Name, EM.Address1 AS Employee_Address1, EM.Address2 AS Employee_Address2,
       dbo.fmt_city_state_zip(EM.City, EM.StateCode, EM.PostalCode, EM.PostalCodePlus) AS Employee_City,
       OM.Position_Title, CONVERT(varchar(10), OA.Start_DateTime, 101) AS Start,
       (SELECT CONVERT(varchar(10), MAX(Appraisal_Date), 101) FROM RAVL_AssignmentMerit MERIT WHERE MERIT.Assignment_ID = OA.Assignment_ID) AS Last_Merit,
       (SELECT CONVERT(varchar(10), MAX(Appraisal_Date), 101) FROM RAVL_EmployeeSatisfaction SATISFACTION WHERE SATISFACTION.Assignment_ID = OA.Assignment_ID) AS Last_Satisfaction,
       EM.InternetSMTPEmail AS Employee_Email, CT.InternetSMTPEmail AS Supervisor_Email,
       OM.User_Owner, OA.Start_DateTime, OA.End_Actual_Date, OA.RAVL_Merit_Printed, OA.RAVL_Satisfaction_Printed
FROM OrderAssignment OA
     INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID
     INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID
     INNER JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID
     INNER JOIN DivisionMaster DM ON DM.Division_ID = OA.Division_ID
     LEFT JOIN ContactMaster CT ON CT.Contact_ID = ISNULL(OM.SupervisorContactKey, OM.TakenContactKey)
     LEFT JOIN CFG_BranchProfile BRANCH ON BRANCH.Branch_ID = OM.Branch_ID
GO

-- All that waits for approval. Every client counts it now and then, so whoever waits is found by his date.
CREATE VIEW ApprovalQueue AS
SELECT 'EM' AS Type, CASE ApprovalPendingType WHEN 'FRWNEW' THEN 'Web-New Employee' WHEN 'RESUME' THEN 'Resume Mgr-New Employee' WHEN 'ONBOARD' THEN 'Onboarding Changes'
                                              WHEN 'WEBEMP' THEN 'Web-Employee Changes' WHEN 'WEBDD' THEN 'Web-Direct Deposit' ELSE 'Staff Changes' END AS Status,
       RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS Name, ApprovalPending AS Since, UserOwner, Employee_ID, CONVERT(char(8), NULL) AS Contact_ID, CONVERT(char(8), NULL) AS Order_ID
FROM EmployeeMaster WHERE ApprovalPending > '01/01/1900'
UNION ALL
SELECT 'CT', CASE ApprovalPendingType WHEN 'WEBNEW' THEN 'Web-New Contact' ELSE 'Staff Changes' END, RTRIM(Last_Name) + ', ' + RTRIM(First_Name), ApprovalPending, UserOwner, NULL, Contact_ID, NULL
FROM ContactMaster WHERE ApprovalPending > '01/01/1900'
UNION ALL
SELECT 'OM', CASE OM.ApprovalPendingType WHEN 'WEBNEW' THEN 'Web-New Order' ELSE 'Staff Changes' END, RTRIM(OM.Position_Title) + ' for ' + CM.Customer_Name, OM.ApprovalPending, OM.User_Owner, NULL, NULL, OM.Order_ID
FROM OrderMaster OM INNER JOIN CustomerMaster CM ON CM.Customer_ID = OM.Customer_ID WHERE OM.ApprovalPending > '01/01/1900'
UNION ALL
SELECT 'APPLY', 'Applied for ' + RTRIM(OM.Position_Title), RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), APPLIED.ApprovalPending, OM.User_Owner, APPLIED.Employee_ID, NULL, APPLIED.Order_ID
FROM portal_jobs_applied APPLIED INNER JOIN OrderMaster OM ON OM.Order_ID = APPLIED.Order_ID INNER JOIN EmployeeMaster EM ON EM.Employee_ID = APPLIED.Employee_ID
WHERE APPLIED.ApprovalPending IS NOT NULL
GO
