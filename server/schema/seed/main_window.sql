-- The main window, templates, queries and the catalogue of code tables.

-- Sales
INSERT INTO TABROLES (SequenceKey, LineData) VALUES
    (1000001, 'Customer Lookup'), (1000002, 'Division Lookup'), (1000003, 'Contact Lookup'), (1000004, 'ZentraSOURCE'), (1000005, 'Calendar'),
    (1000006, 'Task List')

-- Service
INSERT INTO TABROLES (SequenceKey, LineData) VALUES
    (1010001, 'Employee Lookup'), (1010002, 'Order Lookup'), (1010003, 'Customer Lookup'), (1010004, 'ZentraSEARCH'), (1010005, 'Hot List'),
    (1010006, 'Calendar'), (1010007, 'Task List')

-- Reception
INSERT INTO TABROLES (SequenceKey, LineData) VALUES
    (1020001, 'Quick Lookup'), (1020002, 'Employee Lookup'), (1020003, 'Contact Lookup'), (1020004, 'Calendar')

-- Accounting
INSERT INTO TABROLES (SequenceKey, LineData) VALUES
    (1030001, 'Payroll and Accounting'), (1030002, 'Customer Lookup'), (1030003, 'Employee Lookup'), (1030004, 'Reporter')

-- Management
INSERT INTO TABROLES (SequenceKey, LineData) VALUES
    (1040001, 'Performance Snapshot'), (1040002, 'Order Lookup'), (1040003, 'Employee Lookup'), (1040004, 'Customer Lookup'), (1040005, 'Calendar'),
    (1040006, 'Task List'), (1040007, 'Sanctra'), (1040008, 'Reporter')

INSERT INTO HistoryTemplate (DescriptionShort, Template_Type, HistorySubject, HistoryEvent, TemplateText) VALUES
    ('Interview confirmation', 'EMP', 'Your interview', 'IN', 'Dear $$$EmployeeFirstName$$$,

thank you for your interest. We look forward to meeting you at our office. Please bring two forms of identification and the names of two references.

$$$EUserFirstName$$$ $$$EUserLastName$$$'),
    ('First day', 'EMP', 'Your first day', 'CK', 'Hello $$$EmployeeFirstName$$$,

please call us after your first day and tell us how it went.

$$$EUserFirstName$$$ $$$EUserLastName$$$'),
    ('New opening', 'EMP', 'Work for you', 'AO', 'Hello $$$EmployeeFirstName$$$,

we have an opening that fits your skills. Are you available? Please call us today.

$$$EUserFirstName$$$ $$$EUserLastName$$$'),
    ('Thank you for your order', NULL, 'Thank you for your order', 'GC', 'Dear $$$ContactFirstName$$$,

thank you for your order. We will call you as soon as the first people are confirmed.

$$$EUserFirstName$$$ $$$EUserLastName$$$'),
    ('Invoice', 'INV', 'Your invoice', 'EC', 'Dear customer,

please find our invoice attached. Thank you for your business.')

INSERT INTO CustomQueries (QueryDescription, TheQuery, IsPublic, UseExcel, Format) VALUES
    ('Unfilled orders', 'SELECT OM.Order_ID, CM.Customer_Name, OM.Position_Title, OM.Quantity_Needed, OM.Quantity_Active_Count FROM OrderMaster OM, CustomerMaster CM WHERE OM.Customer_ID = CM.Customer_ID AND OM.Status = ''1'' ORDER BY CM.Customer_Name', 1, 0, 2),
    ('Birthdays of this month', 'SELECT EM.First_Name, EM.Last_Name, CONVERT(VARCHAR(5), PR.BirthDate, 101) AS Birthday FROM EmployeeMaster EM, EmployeePRMaster PR WHERE EM.Employee_ID = PR.Employee_ID AND EM.Status = ''1'' AND MONTH(PR.BirthDate) = MONTH(GETDATE()) ORDER BY 3', 1, 0, 2),
    ('Customers without orders', 'SELECT Customer_ID, Customer_Name FROM CustomerMaster WHERE Customer_ID NOT IN (SELECT Customer_ID FROM OrderMaster WHERE Customer_ID IS NOT NULL) ORDER BY Customer_Name', 1, 0, 1)

INSERT INTO FullTextSearchIgnoreWords (IgnoredWord) VALUES
    ('a'), ('about'), ('after'), ('all'), ('also'), ('an'), ('and'), ('any'), ('are'), ('as'), ('at'), ('be'), ('been'), ('but'), ('by'), ('can'),
    ('for'), ('from'), ('had'), ('has'), ('have'), ('he'), ('her'), ('his'), ('i'), ('if'), ('in'), ('into'), ('is'), ('it'), ('its'), ('me'),
    ('more'), ('my'), ('no'), ('not'), ('of'), ('on'), ('one'), ('or'), ('our'), ('out'), ('she'), ('so'), ('some'), ('than'), ('that'), ('the'),
    ('their'), ('them'), ('then'), ('there'), ('they'), ('this'), ('to'), ('up'), ('was'), ('we'), ('were'), ('what'), ('when'), ('which'), ('who'),
    ('will'), ('with'), ('would'), ('you'), ('your')
GO

-- The code tables that the administration edits. F: only the default may change; M: entries may be added and removed.
INSERT INTO PHYSICAL_OB_TABLE (TableKey, PrettyName, IOClass, IOModify) VALUES
    ('IO_ActivityLevel', 'Activity Level', 'C', 'M'), ('IO_AssignmentDuration', 'Assignment Duration', 'C', 'M'),
    ('IO_AssignmentRequirements', 'Assignment Requirements', 'C', 'M'), ('IO_AttachTimeslip', 'Attach Timeslip', 'C', 'M'),
    ('IO_BankAccountType', 'Bank Account Type', 'C', 'M'), ('CodeRMCostMethod', 'Billing Cost Methods', 'C', 'F'), ('IO_BusinessEntity', 'Business Entity', 'C', 'M'),
    ('CodeCareerExtendOffer', 'Career Extend Offer', 'C', 'M'), ('CodeCareerFeeSchedule', 'Career Fee Schedule', 'C', 'M'),
    ('CodeCareerGuarantee', 'Career Guarantee', 'C', 'M'), ('CodeCareerOrderDecline', 'Career Order Decline', 'C', 'M'),
    ('CodePRCheckHandling', 'Check Handling', 'C', 'M'), ('CodeCommissionPlan', 'Commission Plan', 'C', 'M'), ('IO_Competitor', 'Competitor', 'C', 'M'),
    ('IO_CompetitorInformation', 'Competitor Information', 'C', 'M'), ('IO_ContactAutoPlan', 'Contact Auto Plan', 'C', 'M'),
    ('IO_ContactCallClass', 'Contact Call Class', 'C', 'M'), ('IO_ContactCallTime', 'Contact Call Time', 'C', 'M'), ('CodeGeoCountry', 'Countries', 'C', 'M'),
    ('IO_Credential', 'Credential', 'C', 'M'), ('IO_CreditInformation', 'Credit Information', 'C', 'M'), ('IO_CreditSource', 'Credit Source', 'C', 'M'),
    ('IO_CreditStatus', 'Credit Status', 'C', 'M'), ('CodeSourceCustomer', 'Customer Sources', 'C', 'M'), ('IO_DBPaydex', 'D&B Paydex', 'C', 'M'),
    ('IO_DBRating', 'D&B Rating', 'C', 'M'), ('CodePRDeduction', 'Deduction', 'C', 'M'), ('OFCCP_DISABILITY_CODES', 'Disability Codes', 'C', 'F'),
    ('IO_DivisionLevel', 'Division Level', 'C', 'M'), ('IO_DrugTestResult', 'Drug Test Result', 'C', 'M'), ('CodePRFilingEIC', 'Earned Income Credit Status', 'C', 'M'),
    ('IO_EducationDegree', 'Education Degree', 'C', 'M'), ('IO_EducationInstitution', 'Education Institution', 'C', 'M'),
    ('CodeEmployeeAppliedStatus', 'Employee Applied Status', 'C', 'M'), ('CodeEmployeeClassification', 'Employee Classification', 'C', 'M'),
    ('CodeSourceEmployee', 'Employee Sources', 'C', 'M'), ('CodeEmployeeSpecialty', 'Employee Specialty', 'C', 'M'), ('IO_EmployeeStatus', 'Employee Status', 'C', 'F'),
    ('IO_EquipmentProvider', 'Equipment Provider', 'C', 'M'), ('ESSENTIALSTAFFCARE_LOCATION_TYPES', 'Essentialstaffcare Location Types', 'C', 'M'),
    ('CodePREthnicOrigin', 'Ethnic Origin', 'C', 'M'), ('IO_RAVLRating', 'Evaluation Ratings', 'C', 'F'), ('IO_EventFrequency', 'Event Frequency', 'C', 'M'),
    ('CodePRFilingFED', 'Federal Filing Status', 'C', 'M'), ('IO_FinanceCharge', 'Finance Charge', 'C', 'M'), ('CodePRGender', 'Gender', 'C', 'M'),
    ('HEALTHCARE_ACA_ADMIN_STATUSES', 'Health Care ACA Admin Statuses', 'C', 'F'), ('HEALTHCARE_ACA_CLASSIFICATIONS', 'Health Care ACA Classifications', 'C', 'M'),
    ('HEALTHCARE_COVERAGE_STATUSES', 'Health Care Coverage Statuses', 'C', 'F'), ('HEALTHCARE_ELIGIBILITY_STATUSES', 'Health Care Eligibility Statuses', 'C', 'F'),
    ('HEALTHCARE_HCA_REASONS', 'Health Care HCa Reasons', 'C', 'M'), ('HEALTHCARE_HCC_REASONS', 'Health Care HCc Reasons', 'C', 'M'),
    ('HEALTHCARE_HCD_REASONS', 'Health Care HCd Reasons', 'C', 'M'), ('HEALTHCARE_HCE_REASONS', 'Health Care HCe Reasons', 'C', 'M'),
    ('HEALTHCARE_HCN_REASONS', 'Health Care HCn Reasons', 'C', 'M'), ('HEALTHCARE_HCO_REASONS', 'Health Care HCo Reasons', 'C', 'M'),
    ('IO_HistoryEvent', 'History Event', 'C', 'M'), ('IO_HistoryMethod', 'History Method', 'C', 'M'), ('IO_IndustryCode', 'Industry Code', 'C', 'M'),
    ('IO_InterviewAttire', 'Interview Attire', 'C', 'M'), ('IO_InterviewCategory', 'Interview Category', 'C', 'M'),
    ('IO_InterviewCommunication', 'Interview Communication', 'C', 'M'), ('IO_InterviewComposure', 'Interview Composure', 'C', 'M'),
    ('IO_InterviewGrooming', 'Interview Grooming', 'C', 'M'), ('IO_InterviewPenmanship', 'Interview Penmanship', 'C', 'M'),
    ('IO_InterviewSpeech', 'Interview Speech', 'C', 'M'), ('IO_InvoiceCycle', 'Invoice Cycle', 'C', 'M'), ('IO_InvoiceCycleEnding', 'Invoice Cycle Ending', 'C', 'M'),
    ('CodeRMInvoiceFormat', 'Invoice Formats', 'C', 'M'), ('CodeRMInvoiceHandling', 'Invoice Handling', 'C', 'M'), ('CodeRMInvoiceSort', 'Invoice Sort', 'C', 'F'),
    ('GL_BATCH_FREQUENCY', 'Ledger Batch Frequency', 'C', 'F'), ('GL_BATCH_STATUS', 'Ledger Batch Status', 'C', 'F'),
    ('GL_CHECKBOOK_CATEGORY', 'Ledger Checkbook Category', 'C', 'F'), ('GL_JOURNAL_TYPE', 'Ledger Journal Type', 'C', 'F'), ('CodePRLocal', 'Local Taxes', 'C', 'M'),
    ('CodePRMaritalStatus', 'Marital Status', 'C', 'M'), ('CodeABLEmployeeSize', 'Marketing Employee Size', 'C', 'M'),
    ('CodeABLSalesSize', 'Marketing Sales Size', 'C', 'M'), ('CodeABLTitle', 'Marketing Title', 'C', 'M'), ('IO_MethodPayment', 'Method Payment', 'C', 'M'),
    ('IO_Month', 'Month', 'C', 'F'), ('IO_NoticeRequired', 'Notice Required', 'C', 'M'), ('IO_AssignDecline', 'Offer Responses, Declined', 'C', 'M'),
    ('IO_AssignOther', 'Offer Responses, Other', 'C', 'M'), ('IO_OrderClose', 'Order Close', 'C', 'M'), ('CodeOrderPipelineStage', 'Order Pipeline Stage', 'C', 'M'),
    ('IO_OrderReason', 'Order Reason', 'C', 'M'), ('CodeSourceOrder', 'Order Sources', 'C', 'M'), ('IO_OrderStatus', 'Order Status', 'C', 'F'),
    ('CodeOrderType', 'Order Type', 'C', 'F'), ('CodePayBill', 'Pay and Bill Codes', 'C', 'F'), ('IO_PayGrade', 'Pay Grade', 'C', 'M'),
    ('CodePayType', 'Pay Type', 'C', 'M'), ('CodeRMPaymentTerms', 'Payment Terms', 'C', 'M'), ('DYNAMICS_COMPANIES', 'Payroll Companies', 'C', 'M'),
    ('CodePRCostMethod', 'Payroll Cost Methods', 'C', 'F'), ('CodePRPAPSD', 'Pennsylvania PSD Codes', 'C', 'M'),
    ('IO_PerformanceFrequency', 'Performance Frequency', 'C', 'M'), ('portal_contact_ar_access', 'Portal Contact Ar Access', 'C', 'M'),
    ('portal_contact_order_access', 'Portal Contact Order Access', 'C', 'M'), ('CodeDFJobCategory', 'Posted Job Category', 'C', 'M'),
    ('CodeDFJobEducation', 'Posted Job Education', 'C', 'M'), ('CodeDFJobEmploymentType', 'Posted Job Employment Type', 'C', 'M'),
    ('CodeDFJobSubCategory', 'Posted Job Sub Category', 'C', 'M'), ('CodeDFJobTravel', 'Posted Job Travel', 'C', 'M'),
    ('CodeDFJobYearsExperience', 'Posted Job Years Experience', 'C', 'M'), ('AR_DISCOUNT_TYPE', 'Receivables Discount Type', 'C', 'F'),
    ('AR_DISTRIBUTION_TYPE', 'Receivables Distribution Type', 'C', 'F'), ('IO_RecruitingSource', 'Recruiting Source', 'C', 'M'),
    ('IO_ReferenceRating', 'Reference Rating', 'C', 'M'), ('IO_ReferenceRehire', 'Reference Rehire', 'C', 'M'), ('CodeResumeStatus', 'Resume Status', 'C', 'M'),
    ('CodeRMSalesTax', 'Sales Tax', 'C', 'M'), ('IO_SalesType', 'Sales Type', 'C', 'M'), ('IO_Salutation', 'Salutations', 'L', 'M'),
    ('IO_USSecurityClearance', 'Security Clearance', 'C', 'M'), ('IO_ServiceArea', 'Service Area', 'C', 'M'), ('IO_ShiftAvailability', 'Shift Availability', 'C', 'M'),
    ('IO_Skill', 'Skill', 'C', 'M'), ('IO_SkillChart', 'Skill Chart', 'C', 'M'), ('IO_SkillConfidence', 'Skill Confidence', 'C', 'M'),
    ('IO_SmokingPolicy', 'Smoking Policy', 'C', 'M'), ('IO_SOCCode', 'SOC Codes', 'C', 'M'), ('CodeRMStatementCycle', 'Statement Cycle', 'C', 'M'),
    ('CodeGeoState', 'States', 'C', 'M'), ('IO_SystemRequirementCodes', 'System Requirement Codes', 'C', 'F'), ('IO_TaskFrequency', 'Task Frequency', 'C', 'M'),
    ('CodePRState', 'Tax States', 'C', 'M'), ('IO_TerminationCode', 'Termination Code', 'C', 'M'), ('CodeSMSCarrier', 'Text Message Carriers', 'C', 'M'),
    ('CodeTBCategories', 'Time-sheet Categories', 'T', 'M'), ('CodeTBHourRules', 'Time-sheet Hour Rules', 'T', 'M'),
    ('CodeAIMTransferStatus', 'Time-slip Batch Status', 'C', 'F'), ('IO_Title', 'Titles', 'L', 'M'), ('IO_Transportation', 'Transportation', 'C', 'M'),
    ('CodePRStateUC', 'Unemployment States', 'C', 'M'), ('CodeVendorClassification', 'Vendor Classification', 'C', 'M'),
    ('OFCCP_VETERAN_PRE_OFFER_CODES', 'Veteran Codes', 'C', 'F'), ('CodeQX4CollectionFormat', 'Web Timecard Collection Format', 'C', 'M'),
    ('WebTimecardEmployeeFormat', 'Web Timecard Employee Format', 'C', 'M'), ('CodeQX4TemplateID', 'Web Timecard Template ID', 'C', 'M'),
    ('IO_Weight', 'Weight', 'C', 'M'), ('IO_WorkforceSize', 'Workforce Size', 'C', 'M')
GO
