-- Where the codes of each table are used: by a column, or by what a column holds under a condition. No record may lose its code,
-- its postal code or its bank; who renames one renames it in all records.
CREATE VIEW CodeUse AS
SELECT * FROM (VALUES
    ('AR_INVOICE_DELIVERY_METHODS', 'CustomerBillingProfile', 'Invoice_Delivery_Method'), ('BankMaster', 'CustomerBillingProfile', 'BankRTN'),
    ('CFG_BranchProfile', 'CFG_UserProfile', 'Branch_ID'), ('CFG_BranchProfile', 'CustomerBillingProfile', 'ProfitCenterKey'),
    ('CFG_BranchProfile', 'DivisionMaster', 'Branch_ID'), ('CFG_BranchProfile', 'EmployeeMaster', 'Branch_ID'), ('CFG_BranchProfile', 'GL_CHECKBOOK', 'BranchKey'),
    ('CFG_BranchProfile', 'OrderAssignment', 'Recruit1Branch'), ('CFG_BranchProfile', 'OrderAssignment', 'Recruit2Branch'),
    ('CFG_BranchProfile', 'OrderAssignment', 'Sales1Branch'), ('CFG_BranchProfile', 'OrderAssignment', 'Sales2Branch'),
    ('CFG_BranchProfile', 'OrderCareer', 'Recruit1Branch'), ('CFG_BranchProfile', 'OrderCareer', 'Recruit2Branch'),
    ('CFG_BranchProfile', 'OrderCareer', 'Sales1Branch'), ('CFG_BranchProfile', 'OrderCareer', 'Sales2Branch'),
    ('CFG_BranchProfile', 'OrderMaster', 'Branch_ID'), ('CFG_BranchProfile', 'PRHistNet', 'Branch'), ('CFG_BranchProfile', 'USERROLE', 'BranchKey'),
    ('CFG_EmployeeInterview', 'EmployeeInterview', 'Question_ID'),
    ('CodeAIMTransferStatus', 'AIM_Batch', 'BillingStatus'), ('CodeAIMTransferStatus', 'AIM_Batch', 'PayrollStatus'),
    ('CodeCareerExtendOffer', 'DivisionCareerMaster', 'Extend_Offer'), ('CodeCareerExtendOffer', 'DivisionCareerMaster', 'ReferenceCheckBy'),
    ('CodeCareerExtendOffer', 'OrderCareerSupplement', 'Extend_Offer'), ('CodeCareerExtendOffer', 'OrderCareerSupplement', 'ReferenceCheckBy'),
    ('CodeCareerFeeSchedule', 'DivisionCareerMaster', 'Fee_Schedule'), ('CodeCareerFeeSchedule', 'OrderCareerSupplement', 'Fee_Schedule'),
    ('CodeCareerGuarantee', 'DivisionCareerMaster', 'Guarantee'), ('CodeCareerGuarantee', 'OrderCareerSupplement', 'Guarantee'),
    ('CodeCommissionPlan', 'DivisionMaster', 'DefaultCommissionPlan'), ('CodeCommissionPlan', 'OrderAssignment', 'CommissionPlan'),
    ('CodeCommissionPlan', 'OrderMaster', 'CommissionPlan'), ('CodeDFJobCategory', 'OrderMaster', 'DF_JobCategory'),
    ('CodeDFJobEducation', 'OrderMaster', 'DF_JobEducation'), ('CodeDFJobEmploymentType', 'OrderMaster', 'DF_JobEmployType'),
    ('CodeDFJobSubCategory', 'OrderMaster', 'DF_JobSubCategory'), ('CodeDFJobTravel', 'OrderMaster', 'DF_JobTravel'),
    ('CodeDFJobYearsExperience', 'OrderMaster', 'DF_JobYearsExperience'), ('CodeEmployeeClassification', 'EmployeeMaster', 'Classification'),
    ('CodeEmployeeSpecialty', 'EmployeeSpecialty', 'SpecialtyCode'), ('CodeEmployeeSpecialty', 'OrderSpecialty', 'SpecialtyCode'),
    ('CodeGeoCountry', 'CodeGeoLocation', 'Country'), ('CodeGeoLocation', 'BankMaster', 'GeoLocationKey'),
    ('CodeGeoLocation', 'CFG_BranchProfile', 'GeoLocationKey'), ('CodeGeoLocation', 'ContactMaster', 'GeoLocationKey'),
    ('CodeGeoLocation', 'CustomerBillingProfile', 'GeoLocationKey'), ('CodeGeoLocation', 'DivisionMaster', 'GeoLocationKey'),
    ('CodeGeoLocation', 'EmployeeEducation', 'GeoLocationKey'), ('CodeGeoLocation', 'EmployeeMaster', 'EmergencyContact_GeoLocationKey'),
    ('CodeGeoLocation', 'EmployeeMaster', 'GeoLocationKey'), ('CodeGeoLocation', 'EmployeeMaster', 'ResidenceGeoLocationKey'),
    ('CodeGeoLocation', 'EmployeePastEmployer', 'GeoLocationKey'), ('CodeGeoLocation', 'VendorAffiliated', 'GeoLocationKey'),
    ('CodeGeoLocation', 'WCPolicy', 'GeoLocationKey'), ('CodeGeoState', 'CodeGeoLocation', 'StateCode'),
    ('CodeGeoState', 'EmployeeApplication', 'Conviction_State'), ('CodeGeoState', 'EmployeeApplication', 'Driver_License_State'),
    ('CodeGeoState', 'EmployeePastEmployer', 'StateCode'), ('CodeOrderPipelineStage', 'DivisionMaster', 'Pipeline_Stage'),
    ('CodeOrderPipelineStage', 'OrderMaster', 'Pipeline_Stage'), ('CodePayBill', 'AIM_TimecardLine', 'PayBillCode'),
    ('CodePayBill', 'CodePayBill', 'ACA_Fee_Copy_BillUnits_Code'), ('CodePayBill', 'CodeTBHourRules', 'PayBillCode'),
    ('CodePayBill', 'IMPORT_TC_PAYCODE_MAPPING', 'Calvane_PayCode'), ('CodePayBill', 'OrderAssignmentPayCodes', 'PayCode'),
    ('CodePayBill', 'OrderMasterPayCodes', 'PayCode'), ('CodePayBill', 'WEB_TIMECARD_LINE', 'PayBillCode'),
    ('CodePRCheckHandling', 'EmployeePRMaster', 'CheckHandlingCode'), ('CodePRCostMethod', 'CodePayBill', 'PayCostMethod'),
    ('CodePREthnicOrigin', 'EmployeePRMaster', 'EthnicOrigin'), ('CodePRFilingEIC', 'EmployeePRMaster', 'EICFilingStatus'),
    ('CodePRFilingFED', 'EmployeePRMaster', 'FedFilingStatus'), ('CodePRGender', 'EmployeePRMaster', 'Gender'),
    ('CodePRLocal', 'DivisionMaster', 'LocalTaxCode'), ('CodePRLocal', 'EmployeePRLocal', 'LocalCode'),
    ('CodePRLocal', 'OrderAssignment', 'EmployeeTaxLocal'), ('CodePRLocal', 'OrderMaster', 'LocalTaxCode'),
    ('CodePRMaritalStatus', 'EmployeePRMaster', 'MaritalStatus'), ('CodePRPAPSD', 'DivisionMaster', 'PA_PSD_Code'),
    ('CodePRPAPSD', 'EmployeePRMaster', 'PA_PSD_Code'), ('CodePRState', 'DivisionMaster', 'StateTaxCode'), ('CodePRState', 'EmployeePRState', 'StateCode'),
    ('CodePRState', 'OrderAssignment', 'EmployeeTaxState'), ('CodePRState', 'PR_TAX_STATE', 'StateCode'), ('CodePRState', 'WCRate', 'CalculationState'),
    ('CodePRStateUC', 'OrderMaster', 'UCState'), ('CodeQX4CollectionFormat', 'CustomerBillingProfile', 'QX4CollectionFormat'),
    ('CodeQX4TemplateID', 'CustomerBillingProfile', 'QX4TemplateID'), ('CodeResumeStatus', 'ResumeStatus', 'Status'),
    ('CodeRMCostMethod', 'CodePayBill', 'BillCostMethod'), ('CodeRMInvoiceFormat', 'CustomerBillingProfile', 'InvoiceFormat'),
    ('CodeRMInvoiceFormat', 'EINVLineCastDYN', 'BPTemplateCode'), ('CodeRMInvoiceHandling', 'CustomerBillingProfile', 'InvoiceHandlingCode'),
    ('CodeRMInvoiceSort', 'CustomerBillingProfile', 'InvoiceSortField1'), ('CodeRMInvoiceSort', 'CustomerBillingProfile', 'InvoiceSortField2'),
    ('CodeRMInvoiceSort', 'CustomerBillingProfile', 'InvoiceSortField3'), ('CodeRMPaymentTerms', 'CustomerBillingProfile', 'CreditTerms'),
    ('CodeRMSalesTax', 'CustomerBillingProfile', 'TaxSchedule'), ('CodeRMSalesTax', 'OrderMaster', 'TaxSchedule'),
    ('CodeRMStatementCycle', 'CustomerBillingProfile', 'StatementCycle'), ('CodeSick', 'PRVacSic', 'PlanCode'),
    ('CodeSMSCarrier', 'EmployeeMaster', 'SMSCarrier'), ('CodeSourceCustomer', 'ContactMaster', 'Source'),
    ('CodeSourceCustomer', 'CustomerMaster', 'Source'), ('CodeSourceEmployee', 'EmployeeMaster', 'Source'),
    ('CodeSourceOrder', 'OrderCareer', 'OrderSource'), ('CodeVendorClassification', 'VendorAffiliated', 'Classification'),
    ('DYNAMICS_COMPANIES', 'History', 'Healthcare_Tax_Group_Company'), ('HEALTHCARE_ACA_CLASSIFICATIONS', 'EmployeePRMaster', 'ACA_Classification'),
    ('HEALTHCARE_ACA_CLASSIFICATIONS', 'HEALTHCARE_EMPLOYEE_SUMMARIES', 'ACA_Classification'),
    ('HistoryTemplate', 'CustomerBillingProfile', 'Email_Template_Key'), ('IO_ActivityLevel', 'WorkSite', 'Activity_Level'),
    ('IO_AssignmentDuration', 'EmployeeAvailability', 'Assignment_Duration'),
    ('IO_AssignmentRequirements', 'CustomerAssignmentRequirements', 'Assignment_Requirement'),
    ('IO_AssignmentRequirements', 'DivisionAssignmentRequirements', 'Assignment_Requirement'),
    ('IO_AssignmentRequirements', 'EmployeeAssignmentRequirements', 'Assignment_Requirement'),
    ('IO_AssignmentRequirements', 'OrderMasterAssignmentRequirements', 'Assignment_Requirement'),
    ('IO_BankAccountType', 'CustomerBillingProfile', 'BankAccountType'), ('IO_BusinessEntity', 'CustomerMaster', 'Business_Entity'),
    ('IO_Competitor', 'CustomerCompetitor', 'Competitor'), ('IO_CompetitorInformation', 'CustomerCompetitor', 'Information'),
    ('IO_ContactAutoPlan', 'ContactMaster', 'Auto_Planning'), ('IO_ContactCallClass', 'History', 'SalesClassification'),
    ('IO_ContactCallTime', 'ContactMaster', 'Best_Call_Time'), ('IO_Credential', 'EmployeeCredentials', 'Credential_ID'),
    ('IO_CreditInformation', 'CustomerCreditDetail', 'Information'), ('IO_CreditStatus', 'CustomerBillingProfile', 'CreditStatus'),
    ('IO_DBPaydex', 'CustomerBillingProfile', 'DunnPaydex'), ('IO_DBRating', 'CustomerBillingProfile', 'DunnRating'),
    ('IO_DivisionLevel', 'DivisionMaster', 'Sales_Level'), ('IO_DOTCode', 'DivisionTargetDOT', 'DOT_Code'), ('IO_DOTCode', 'EmployeeDOT', 'DOT_Code'),
    ('IO_DOTCode', 'OrderMaster', 'DOT_Code'), ('IO_DrugTestResult', 'EmployeeApplication', 'Drug_Test_Taken_Result'),
    ('IO_EducationDegree', 'EmployeeEducation', 'Degree'), ('IO_EducationInstitution', 'EmployeeEducation', 'Institution_Type'),
    ('IO_EmployeeStatus', 'EmployeeMaster', 'Status'), ('IO_EquipmentProvider', 'WorksiteSupplement', 'Eye_Face_Protection'),
    ('IO_EquipmentProvider', 'WorksiteSupplement', 'Head_Protection'), ('IO_EquipmentProvider', 'WorksiteSupplement', 'Hearing_Protection'),
    ('IO_EquipmentProvider', 'WorksiteSupplement', 'Respirator'), ('IO_EquipmentProvider', 'WorksiteSupplement', 'Safety_Shoes'),
    ('IO_EquipmentProvider', 'WorksiteSupplement', 'Work_Gloves'), ('IO_EventFrequency', 'ContactEventMaster', 'Frequency'),
    ('IO_HistoryEvent', 'History', 'Event'), ('IO_HistoryEvent', 'HistoryTemplate', 'HistoryEvent'), ('IO_HistoryEvent', 'Planner', 'EventCode'),
    ('IO_HistoryMethod', 'History', 'Event_Method'), ('IO_IndustryCode', 'CustomerMaster', 'Industry_Code'),
    ('IO_IndustryCode', 'DivisionMaster', 'Industry_Code'), ('IO_IndustryCode', 'EmployeeDOT', 'Industry_Code'),
    ('IO_IndustryCode', 'OrderMaster', 'Industry_Code'), ('IO_InterviewAttire', 'EmployeeInterviewSummary', 'Attire'),
    ('IO_InterviewCategory', 'CFG_EmployeeInterview', 'Category'), ('IO_InterviewCommunication', 'EmployeeInterviewSummary', 'Communication'),
    ('IO_InterviewComposure', 'EmployeeInterviewSummary', 'Composure'), ('IO_InterviewGrooming', 'EmployeeInterviewSummary', 'Grooming'),
    ('IO_InterviewPenmanship', 'EmployeeInterviewSummary', 'Penmanship'), ('IO_InterviewSpeech', 'EmployeeInterviewSummary', 'Speech'),
    ('IO_MethodPayment', 'OrderMaster', 'Method_Payment'), ('IO_Month', 'DivisionProject', 'ProjectMonth'),
    ('IO_NoticeRequired', 'EmployeeAvailability', 'Notice_Required'), ('IO_OrderClose', 'OrderMaster', 'End_Actual_Reason'),
    ('IO_OrderReason', 'OrderMaster', 'Order_Reason'), ('IO_OrderStatus', 'OrderMaster', 'Status'), ('IO_PayGrade', 'EmployeePRMaster', 'PayGrade'),
    ('IO_PerformanceFrequency', 'OrderMaster', 'Performance_Call_Frequency'), ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Attendance'),
    ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Cooperation'), ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Dependability'),
    ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Initiative'), ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Personality'),
    ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Productivity'), ('IO_RAVLRating', 'RAVL_AssignmentMerit', 'Quality'),
    ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Assignment_Description'), ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Overall_Satisfaction'),
    ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'PayCheck'), ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Performance_FollowUp'),
    ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Skill_Usage'), ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Staff_Courtesy'),
    ('IO_RAVLRating', 'RAVL_EmployeeSatisfaction', 'Working_Conditions'), ('IO_RecruitingSource', 'EmployeeApplication', 'Recruiting_Source'),
    ('IO_ReferenceRating', 'EmployeePastEmployer', 'Reference_Attendance'), ('IO_ReferenceRating', 'EmployeePastEmployer', 'Reference_Attitude'),
    ('IO_ReferenceRating', 'EmployeePastEmployer', 'Reference_Performance'), ('IO_ReferenceRehire', 'EmployeePastEmployer', 'Reference_Rehire'),
    ('IO_SalesType', 'OrderMaster', 'Sales_Type'), ('IO_ServiceArea', 'ChartToServiceArea', 'ServiceArea'),
    ('IO_ServiceArea', 'EmployeeServiceArea', 'Service_Area'), ('IO_ServiceArea', 'JobBillCode', 'Service_Area'),
    ('IO_ServiceArea', 'OrderMaster', 'Service_Area'), ('IO_ShiftAvailability', 'EmployeeAvailability', 'Friday_Shift'),
    ('IO_ShiftAvailability', 'EmployeeAvailability', 'Monday_Shift'), ('IO_ShiftAvailability', 'EmployeeAvailability', 'Saturday_Shift'),
    ('IO_ShiftAvailability', 'EmployeeAvailability', 'Sunday_Shift'), ('IO_ShiftAvailability', 'EmployeeAvailability', 'Thursday_Shift'),
    ('IO_ShiftAvailability', 'EmployeeAvailability', 'Tuesday_Shift'), ('IO_ShiftAvailability', 'EmployeeAvailability', 'Wednesday_Shift'),
    ('IO_Skill', 'DivisionTargetSkill', 'Skill_ID'), ('IO_Skill', 'EmployeeSkill', 'Skill_ID'), ('IO_Skill', 'OrderSkill', 'Skill_ID'),
    ('IO_Skill', 'SkillToChart', 'SkillCode'), ('IO_SkillChart', 'ChartToServiceArea', 'SkillChart'), ('IO_SkillChart', 'SkillToChart', 'SkillChart'),
    ('IO_SkillConfidence', 'EmployeeDOT', 'Confidence'), ('IO_SkillConfidence', 'EmployeeSkill', 'Confidence'),
    ('IO_SkillConfidence', 'OrderMaster', 'Confidence'), ('IO_SkillConfidence', 'OrderSkill', 'Confidence'),
    ('IO_SmokingPolicy', 'WorkSite', 'Smoking_Policy'), ('IO_SOCCode', 'OrderAssignment', 'SOC_Code'),
    ('IO_SOCCode', 'OrderMaster', 'SOC_Code'), ('IO_SystemRequirementCodes', 'IO_AssignmentRequirements', 'SystemCode'),
    ('IO_TaskFrequency', 'WorksiteSupplement', 'Bending'), ('IO_TaskFrequency', 'WorksiteSupplement', 'Firm_Grasp'),
    ('IO_TaskFrequency', 'WorksiteSupplement', 'Pushing_Pulling'), ('IO_TaskFrequency', 'WorksiteSupplement', 'Reaching'),
    ('IO_TaskFrequency', 'WorksiteSupplement', 'Simple_Grasp'), ('IO_TaskFrequency', 'WorksiteSupplement', 'Sitting'),
    ('IO_TaskFrequency', 'WorksiteSupplement', 'Standing'), ('IO_TerminationCode', 'EmployeePastEmployer', 'Termination_Code'),
    ('IO_TerminationCode', 'OrderAssignment', 'End_Actual_Reason'), ('IO_Transportation', 'EmployeeAvailability', 'Transportation'),
    ('IO_USSecurityClearance', 'EmployeeApplication', 'US_Security_Clearance'), ('IO_Weight', 'EmployeeApplication', 'Lifting_Ability'),
    ('IO_Weight', 'WorksiteSupplement', 'Lifting_Weight'), ('IO_WorkforceSize', 'CustomerMaster', 'Workforce_Size'),
    ('JobBillCode', 'CodeTBCategories', 'Billing_Code'), ('JobBillCode', 'OrderMaster', 'Billing_Code'),
    ('OFCCP_DISABILITY_CODES', 'EmployeeApplication', 'Disability_OFCCP'), ('OFCCP_VETERAN_PRE_OFFER_CODES', 'EmployeeApplication', 'Veteran_OFCCP_Pre'),
    ('portal_contact_ar_access', 'portal_accounts', 'Contact_AR_Access'), ('portal_contact_order_access', 'portal_accounts', 'Contact_Order_Access'),
    ('WCPolicy', 'CustomerBillingProfile', 'OverrideWCState'), ('WCPolicy', 'JobBillRate', 'WCPolicyKey'), ('WCPolicy', 'OrderMaster', 'WCState'),
    ('WCPolicy', 'WCRate', 'WCPolicyKey'), ('WebTimecardEmployeeFormat', 'CustomerBillingProfile', 'TimecardEmployeeFormat'),
    ('CodePRFilingStatus', 'EmployeePRLocal', 'RTRIM(LocalCode) + ''*'' + RTRIM(FilingStatus)'),
    ('CodePRFilingStatus', 'EmployeePRState', 'RTRIM(StateCode) + ''*'' + RTRIM(FilingStatus)'),
    ('WCRate', 'OrderMaster', 'RTRIM(WCState) + ''*'' + RTRIM(WCCode)'),
    ('WCRate', 'JobBillRate', 'RTRIM(WCPolicyKey) + ''*'' + RTRIM(WCCode)'),
    ('WCRate', 'CustomerBillingProfile', 'RTRIM(OverrideWCState) + ''*'' + RTRIM(OverrideWC)'),
    ('CodePayBill', 'QORSysConfig', 'CASE WHEN ConfigKey LIKE ''TimeCardManager\PayCode\%'' THEN ValueString END'),
    ('IO_HistoryEvent', 'QORSysConfig', 'CASE WHEN ConfigKey LIKE ''Healthcare\Events\%'' OR ConfigKey IN (''Calvane\QuickHistory\DefaultEvent'', ''CareerPlacement\DefaultCareerPlacement'', ''CareerPlacement\PresentCandidateEvent'') THEN ValueString END'),
    ('HEALTHCARE_HCA_REASONS', 'History', 'CASE Event WHEN ''HCA'' THEN Healthcare_Reason END'),
    ('HEALTHCARE_HCC_REASONS', 'History', 'CASE Event WHEN ''HCC'' THEN Healthcare_Reason END'),
    ('HEALTHCARE_HCD_REASONS', 'History', 'CASE Event WHEN ''HCD'' THEN Healthcare_Reason END'),
    ('HEALTHCARE_HCE_REASONS', 'History', 'CASE Event WHEN ''HCE'' THEN Healthcare_Reason END'),
    ('HEALTHCARE_HCN_REASONS', 'History', 'CASE Event WHEN ''HCN'' THEN Healthcare_Reason END'),
    ('HEALTHCARE_HCO_REASONS', 'History', 'CASE Event WHEN ''HCO'' THEN Healthcare_Reason END')
) ALL_USES (CodeTable, TableName, ColumnName)
GO

-- Who uses a code, as ', 3 orders, 1 division'. What a code stands under in its table is its key; of two parts, with a * between them.
CREATE PROCEDURE FindCodeUsers @CodeTable varchar(128), @Code varchar(254), @Users varchar(max) OUTPUT AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Table varchar(128), @Condition varchar(max), @Noun varchar(30), @Last varchar(30) = '', @Number int, @Sum int = 0, @Statement nvarchar(max)
    SET @Users = ''
    DECLARE Uses CURSOR LOCAL STATIC FOR
    SELECT TableName, STRING_AGG(CONVERT(varchar(max), ColumnName) + ' = @Code', ' OR '), -- a record that has it twice is one
           CASE WHEN TableName = 'CustomerBillingProfile' THEN 'billing profile' WHEN TableName = 'EmployeePRMaster' THEN 'payroll record'
                WHEN TableName LIKE 'Employee%' THEN 'employee' WHEN TableName LIKE 'Customer%' THEN 'customer' WHEN TableName LIKE 'Division%' THEN 'division'
                WHEN TableName LIKE 'OrderAssignment%' THEN 'assignment' WHEN TableName LIKE 'Order%' THEN 'order' WHEN TableName LIKE 'Worksite%' THEN 'worksite'
                WHEN TableName LIKE 'RAVL%' THEN 'evaluation' WHEN TableName LIKE 'JobBill%' THEN 'billing code' WHEN TableName LIKE '%Chart%' THEN 'skill chart'
                WHEN TableName LIKE 'CodeTB%' THEN 'time-sheet rule' ELSE ISNULL(NOUN.Noun, 'other record') END AS Noun
    FROM CodeUse
         LEFT JOIN (VALUES ('AIM_TimecardLine', 'time-slip line'), ('BankMaster', 'bank'), ('CFG_BranchProfile', 'branch office'), ('CFG_EmployeeInterview', 'interview question'),
                           ('CFG_UserProfile', 'user'), ('CodeGeoLocation', 'postal code'), ('CodePayBill', 'pay code'), ('ContactEventMaster', 'contact event'),
                           ('ContactMaster', 'contact'), ('EINVLineCastDYN', 'invoice line'), ('GL_CHECKBOOK', 'payroll account'), ('History', 'history entry'), ('HistoryTemplate', 'template'),
                           ('IMPORT_TC_PAYCODE_MAPPING', 'import format'), ('Planner', 'task'), ('portal_accounts', 'portal account'), ('PR_TAX_STATE', 'tax group'),
                           ('PRHistNet', 'check'), ('QORSysConfig', 'system key'), ('USERROLE', 'role'), ('VendorAffiliated', 'vendor'), ('WCPolicy', 'insurance'),
                           ('WCRate', 'compensation rate'), ('WEB_TIMECARD_LINE', 'web time slip')) NOUN (Name, Noun) ON NOUN.Name = TableName
    WHERE CodeTable = @CodeTable
    GROUP BY TableName, NOUN.Noun
    ORDER BY Noun
    OPEN Uses
    FETCH NEXT FROM Uses INTO @Table, @Condition, @Noun
    WHILE @@FETCH_STATUS = 0
    BEGIN
        SET @Statement = 'SELECT @Number = COUNT(*) FROM ' + @Table + ' WHERE ' + @Condition
        EXECUTE sp_executesql @Statement, N'@Code varchar(254), @Number int OUTPUT', @Code, @Number OUTPUT
        IF @Noun <> @Last SELECT @Users = @Users + dbo.counted(@Sum, @Last), @Sum = 0, @Last = @Noun
        SET @Sum = @Sum + @Number
        FETCH NEXT FROM Uses INTO @Table, @Condition, @Noun
    END
    SELECT @Number = COUNT(*)
    FROM QORCustomFieldValues OWN INNER JOIN QORCustomFieldDefinitions FIELD ON FIELD.ComponentID = OWN.ComponentID
    WHERE FIELD.A_QORLookupTable = @CodeTable AND OWN.Value = @Code
    SET @Users = SUBSTRING(@Users + dbo.counted(@Sum, @Last) + dbo.counted(@Number, 'custom field'), 3, 1000)
END
GO

-- What somebody has to be told who wants to delete a code; empty where nothing stops him.
CREATE PROCEDURE CODE_STOPS_DELETION @CodeTable varchar(128), @Code varchar(254) WITH EXECUTE AS OWNER AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Users varchar(max)
    EXECUTE FindCodeUsers @CodeTable, @Code, @Users OUTPUT
    SELECT CASE WHEN @Users <> '' THEN 'This can''t be deleted: it is used by ' + @Users + '.' ELSE '' END AS Reason
END
GO

-- Whatever uses a code uses another one from now on.
CREATE PROCEDURE ReplaceCode @CodeTable varchar(128), @Old varchar(254), @New varchar(254) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Statement nvarchar(max)
    DECLARE Uses CURSOR LOCAL STATIC FOR
    SELECT 'UPDATE ' + TableName + ' SET ' + ColumnName + ' = @New WHERE ' + ColumnName + ' = @Old' FROM CodeUse WHERE CodeTable = @CodeTable AND ColumnName NOT LIKE '% %'
    OPEN Uses
    FETCH NEXT FROM Uses INTO @Statement
    WHILE @@FETCH_STATUS = 0
    BEGIN
        EXECUTE sp_executesql @Statement, N'@Old varchar(254), @New varchar(254)', @Old, @New
        FETCH NEXT FROM Uses INTO @Statement
    END
    UPDATE QORCustomFieldValues SET Value = @New
    WHERE Value = @Old AND ComponentID IN (SELECT ComponentID FROM QORCustomFieldDefinitions WHERE A_QORLookupTable = @CodeTable)
END
GO

-- A trigger for each of these tables.
DECLARE @Table varchar(128), @Key varchar(100), @Text varchar(max)
DECLARE Tables CURSOR LOCAL STATIC FOR SELECT DISTINCT CodeTable FROM CodeUse
OPEN Tables
FETCH NEXT FROM Tables INTO @Table
WHILE @@FETCH_STATUS = 0
BEGIN
    SET @Key = CASE @Table WHEN 'AR_INVOICE_DELIVERY_METHODS' THEN 'Delivery_Method' WHEN 'BankMaster' THEN 'Bank_RTN' WHEN 'CFG_BranchProfile' THEN 'Branch_ID'
                           WHEN 'CFG_EmployeeInterview' THEN 'Question_ID'
                           WHEN 'CodeGeoLocation' THEN 'CONVERT(varchar(10), GeoLocationKey)' WHEN 'CodeGeoState' THEN 'StateCode'
                           WHEN 'CodePRFilingStatus' THEN 'RTRIM(TaxCode) + ''*'' + RTRIM(FilingStatus)' WHEN 'HistoryTemplate' THEN 'CONVERT(varchar(10), TemplateKey)'
                           WHEN 'IO_DOTCode' THEN 'DOT_Code' WHEN 'IO_RAVLRating' THEN 'CONVERT(varchar(10), Code)' WHEN 'JobBillCode' THEN 'Billing_Code' WHEN 'WCPolicy' THEN 'WCPolicyKey'
                           WHEN 'WCRate' THEN 'RTRIM(WCPolicyKey) + ''*'' + RTRIM(WCCode)' ELSE 'Code' END
    EXECUTE ('DROP TRIGGER IF EXISTS ' + @Table + '_Used')
    SET @Text = 'CREATE TRIGGER ' + @Table + '_Used ON ' + @Table + ' WITH EXECUTE AS OWNER AFTER UPDATE, DELETE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Old varchar(254) = '''', @New varchar(254), @Users varchar(max)
    IF (SELECT COUNT(*) FROM inserted) = 1 SELECT @New = ' + @Key + ' FROM inserted
    WHILE 1 = 1
    BEGIN
        SELECT @Old = MIN(Code) FROM (SELECT ' + @Key + ' AS Code FROM deleted) GONE WHERE Code > @Old AND Code NOT IN (SELECT ' + @Key + ' FROM inserted)
        IF @Old IS NULL RETURN
        IF @New IS NOT NULL EXECUTE ReplaceCode ''' + @Table + ''', @Old, @New
        EXECUTE FindCodeUsers ''' + @Table + ''', @Old, @Users OUTPUT
        IF @Users = '''' CONTINUE
        SET @Users = ''"'' + RTRIM(@Old) + ''" is still used by '' + @Users + ''.'';
        THROW 50000, @Users, 1
    END
END'
    EXECUTE (@Text)
    FETCH NEXT FROM Tables INTO @Table
END
CLOSE Tables
DEALLOCATE Tables
GO
