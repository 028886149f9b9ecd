-- Every screen once: its context, ID, place, caption, and the table whose row it locks (or its form). Context 1 is the series
-- of the directed add; its screens are offered one after the other for a new employee.

-- Employees
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (1, 'EM01', 1, 'Employee Master', 'EmployeeMaster', 1, 1), (1, 'EM13', 2, 'Employee Application', 'EmployeeApplication', 1, 0),
    (1, 'EM12', 3, 'Employee Availability', 'EmployeeAvailability', 1, 0), (1, 'EM11', 4, 'Employee Education', 'EmployeeEducation', 1, 0),
    (1, 'EM04', 5, 'Employee Past Employers', 'EmployeePastEmployer', 1, 0), (1, 'EM05', 6, 'Employee Skills', 'EmployeeSkill', 1, 0),
    (1, 'EM15', 7, 'Occupational Codes', 'EmployeeDOT', 1, 0), (1, 'EM08', 8, 'Employee Test Scores', 'EmployeeTestScore', 1, 0),
    (1, 'EM09', 9, 'Employee Interview', 'EmployeeInterview', 1, 0), (1, 'EM10', 10, 'Employee Interview Summary', 'EmployeeInterviewSummary', 1, 0),
    (1, 'EM03', 11, 'Employee Payroll Master', 'EmployeePRMaster', 1, 0)

-- Employees, other screens
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (2, 'EM02', 1, 'Employee Lookup', 'TfrmEmpLookup', 0, 0), (2, 'EM06', 2, 'Skill Code', 'TfrmNewSkill', 0, 0),
    (2, 'EM07', 3, 'Add Many Skills', 'TfrmInsertManyCodes', 0, 0), (2, 'EM16', 4, 'Update Occupational Code', 'TfrmInsertDOTcode', 0, 0),
    (2, 'EM17', 5, 'Add Occupational Code', 'TfrmInsertDOTcode', 0, 0), (2, 'EM18', 6, 'Payroll Inquiry', 'TfrmPayrollInquiry', 0, 0),
    (2, 'EM19', 7, 'State Tax', 'TfrmStateTax', 0, 0), (2, 'EM20', 8, 'Local Tax', 'TfrmLocalTax', 0, 0),
    (2, 'EM21', 9, 'Add Many Occupational Codes', 'TfrmInsertManyCodes', 0, 0), (2, 'EM22', 10, 'Employee Biographies and Pictures', 'TfrmEmpBioLookUp', 0, 0),
    (2, 'EM25', 11, 'Add or Change Skills', 'TfrmNewSkill', 0, 0), (2, 'EM26', 12, 'Insert Manual Earnings Record', 'TfrmAddEarnings', 0, 0),
    (2, 'EM27', 13, 'Check Details', 'TfrmPayrollDetails', 0, 0), (2, 'EM28', 14, 'Void Payroll Check', 'TfrmVoidCheck', 0, 0),
    (2, 'EM29', 15, 'Insert Manual Deduction Record', 'TfrmAddDeductions', 0, 0), (2, 'EM32', 16, 'Generate Resume', 'TfrmCreateResume', 0, 0),
    (2, 'EM33', 17, 'Employee Credentials', 'EmployeeCredentials', 0, 0), (2, 'EM34', 18, 'Employee Requirements', 'EmployeeAssignmentRequirements', 0, 0),
    (2, 'EM35', 19, 'Resume Import', 'TSingleResumeImportForm', 0, 0), (2, 'EM36', 20, 'Onboarding Request Summary', 'TfrmOnboardingRequestSummary', 0, 0),
    (2, 'EM39', 21, 'ACA Summary', 'TfrmEmployeeACASummary', 0, 0), (2, 'EM40', 22, 'ACA Detail', 'TfrmEmployeeACADetail', 0, 0),
    (2, 'EMREF', 23, 'Past Employer Lookup', 'TvwL', 0, 0), (2, 'EM14', 24, 'Pending Deduction', 'TfrmPendingDeductions', 0, 0),
    (2, 'EN01', 25, 'Online Intake Import', 'TfrmFerrowPath', 0, 0), (2, 'EN02', 26, 'New Employee', 'EmployeeMaster', 0, 0),
    (2, 'EA01', 27, 'Sanctra - Check for Duplicates', 'TfrmEmployeeCheckDuplicates', 0, 0), (2, 'HL01', 28, 'Hot List', 'TfrmHotList', 0, 0),
    (2, 'PM01', 29, 'Assignment Merit', 'RAVL_AssignmentMerit', 0, 0), (2, 'PM02', 30, 'Assignment Merit List', 'TfrmEvaluation', 0, 0),
    (2, 'PS01', 31, 'Employee Satisfaction', 'RAVL_EmployeeSatisfaction', 0, 0), (2, 'PS02', 32, 'Employee Satisfaction List', 'TfrmEvaluation', 0, 0)

-- Customers, divisions, contacts, vendors
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (3, 'CM01', 1, 'Customer Lookup', 'TvwL', 0, 0), (3, 'CM02', 2, 'Customer Master', 'CustomerMaster', 0, 0),
    (3, 'CM03', 3, 'Customer Credit Details', 'CustomerCreditDetail', 0, 0), (3, 'CM04', 4, 'Customer Competitor', 'CustomerCompetitor', 0, 0),
    (3, 'CM05', 5, 'New Customer', 'TfrmASAPCustomer', 0, 0), (3, 'CM07', 6, 'Customer Benefits Master', 'CustomerBenefitMaster', 0, 0),
    (3, 'CM08', 7, 'Billing Profile Summary', 'TfrmCustomerBillingProfileSummary', 0, 0),
    (3, 'CM13', 8, 'Customer Assignment Requirements', 'CustomerAssignmentRequirements', 0, 0), (3, 'DV01', 9, 'Division Lookup', 'TvwL', 0, 0),
    (3, 'DV02', 10, 'Division Master', 'DivisionMaster', 0, 0), (3, 'DV04', 11, 'Division Projects', 'DivisionProject', 0, 0),
    (3, 'DV05', 12, 'Division Target Skills', 'DivisionTargetSkill', 0, 0), (3, 'DV07', 13, 'Division Career Master', 'DivisionCareerMaster', 0, 0),
    (3, 'DV08', 14, 'Division Target DOTs', 'DivisionTargetDOT', 0, 0),
    (3, 'DV09', 15, 'Division Assignment Requirements', 'DivisionAssignmentRequirements', 0, 0), (3, 'CT01', 16, 'Contact Selection', 'TvwL', 0, 0),
    (3, 'CT02', 17, 'Contact Lookup', 'TvwL', 0, 0), (3, 'CT03', 18, 'Contact', 'ContactMaster', 0, 0),
    (3, 'CT04', 19, 'Contact Event Detail', 'TfrmContEventDetail', 0, 0), (3, 'CT05', 20, 'Recent Contact Dates', 'TfrmContactRecentDates', 0, 0),
    (3, 'CR01', 21, 'Sales Call Report', 'History', 0, 0), (3, 'BP01', 22, 'Billing Profile Lookup', 'TvwL', 0, 0),
    (3, 'BP03', 23, 'Billing Profile', 'CustomerBillingProfile', 0, 0), (3, 'BP05', 24, 'Customer Order PO Tracking', 'Tfrmpotrack', 0, 0),
    (3, 'AR01', 25, 'Receivable Summary', 'TfrmReceivableSummary', 0, 0), (3, 'AV01', 26, 'Affiliated Vendor', 'VendorAffiliated', 0, 0),
    (3, 'AV02', 27, 'Vendor Lookup', 'TvwL', 0, 0), (3, 'BK01', 28, 'Lookup Bank', 'TfrmBankLookup', 0, 0), (3, 'BK02', 29, 'Bank Master', 'BankMaster', 0, 0),
    (3, 'WS01', 30, 'Worksite Supplement', 'WorksiteSupplement', 0, 0), (3, 'WS02', 31, 'Worksite Master', 'WorkSite', 0, 0),
    (3, 'WS03', 32, 'Worksite Supplement Lookup', 'TvwL', 0, 0)

-- Orders and assignments
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (4, 'OM01', 1, 'Order Master', 'OrderMaster', 0, 0), (4, 'OM02', 2, 'Order / Assignment Lookup', 'TfrmOrderAssignmentLookUp', 0, 0),
    (4, 'OM03', 3, 'Order Skill Code', 'OrderSkill', 0, 0), (4, 'OM04', 4, 'Update Order Skill', 'TfrmNewSkill', 0, 0),
    (4, 'OM05', 5, 'Add Many Order Skills', 'TfrmInsertManyCodes', 0, 0), (4, 'OM06', 6, 'Add Order Skill', 'TfrmNewSkill', 0, 0),
    (4, 'OM07', 7, 'Order Career Supplement', 'OrderCareerSupplement', 0, 0), (4, 'OM08', 8, 'Order Career Master', 'OrderMaster', 0, 0),
    (4, 'OM09', 9, 'Publish Orders to the Web', 'TfrmOrderPublish', 0, 0), (4, 'OM10', 10, 'Order Career Billing', 'TfrmOrderCareerBilling', 0, 0),
    (4, 'OM14', 11, 'Convert Temp Order with Active Assignments', 'TfrmConvertOrderWithActiveAssignments', 0, 0),
    (4, 'OM15', 12, 'Convert Temp Order to Career', 'TfrmConvertTempOrderToCareerOrder', 0, 0),
    (4, 'OM16', 13, 'Create New Order from Job Library', 'TfrmAsapOrder', 0, 0), (4, 'OM17', 14, 'Order Default Pay Code Rates', 'TfrmDefaultPayCodes', 0, 0),
    (4, 'OM18', 15, 'Order Assignment Requirements', 'OrderMasterAssignmentRequirements', 0, 0), (4, 'OC01', 16, 'Career Order Lookup', 'TvwL', 0, 0),
    (4, 'OC08', 17, 'Make Offer To Candidate', 'TFormCandidateOffer', 0, 0), (4, 'OC09', 18, 'Career Order Process Manager', 'TFormProcessManager', 0, 0),
    (4, 'OS01', 19, 'Order Search Library', 'TvwL', 0, 0), (4, 'OS02', 20, 'Order Search Results', 'TfrmOrderSearchResults', 0, 0),
    (4, 'OS03', 21, 'Order Search Criteria', 'TfrmOrderSearchCriteria', 0, 0),
    (4, 'OS04', 22, 'Order Search - Advanced Criteria', 'TfrmOrderSearchAdvancedCriteria', 0, 0),
    (4, 'OA01', 23, 'Print Payroll Processing Information', 'TfrmPrintPayRoll', 0, 0), (4, 'OA02', 24, 'Assignment', 'OrderAssignment', 0, 0),
    (4, 'OA03', 25, 'Assignment Default Pay Code Rates', 'TfrmDefaultPayCodes', 0, 0),
    (4, 'AS01', 26, 'Advanced Scheduling Overview', 'TfrmAdvancedScheduleSummary', 0, 0),
    (4, 'CT06', 27, 'Convert Assignment to Career Order', 'TfrmConvertAssignmentToCareerOrder', 0, 0),
    (4, 'CE01', 28, 'Close Assignments', 'TfrmCloseAssignments', 0, 0), (4, 'CE02', 29, 'Change Estimated End Dates', 'Tfrmchgestend', 0, 0),
    (4, 'CE03', 30, 'Change Pay / Bill Rates', 'Tfrmchgpaybill', 0, 0), (4, 'UA01', 31, 'Change Assignment PO Numbers', 'TfrmChangePONumber', 0, 0),
    (4, 'BC01', 32, 'Billing Code Lookup', 'TfrmLookUp', 0, 0), (4, 'BC02', 33, 'Billing Code Details', 'TfrmBillingCode', 0, 0),
    (4, 'WC01', 34, 'Lookup Worker Comp Code', 'TfrmLookUpWorkerComp', 0, 0)

-- Matching and search
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (5, 'ZM01', 1, 'ZentraMATCH', 'TfrmZentraMatchOrder', 0, 0), (5, 'ZM03', 2, 'ZentraMATCH - Change Column', 'TfrmZMChangeColumn', 0, 0),
    (5, 'ZM04', 3, 'ZentraMATCH - Query Criteria', 'TfrmZMQuickCriteria', 0, 0), (5, 'ZM05', 4, 'Career Order Quickview', 'TFormCareerQuickView', 0, 0),
    (5, 'ZM06', 5, 'Assignment Offer', 'TfrmAssignmentOffer', 0, 0), (5, 'ZM07', 6, 'ZentraMATCH Advanced Options', 'TfrmZMAdvancedOptions', 0, 0),
    (5, 'ZM08', 7, 'ZentraMATCH - Advanced Criteria', 'TfrmZMAdvancedCriteria', 0, 0), (5, 'ZM09', 8, 'ZentraMATCH Library', 'TvwL', 0, 0),
    (5, 'ZM10', 9, 'ZentraMATCH - Create Order for Division', 'TvwL', 0, 0), (5, 'ZM11', 10, 'ZentraMATCH - Add to Existing Order', 'TvwL', 0, 0),
    (5, 'ZS01', 11, 'ZentraSEARCH - Criteria', 'TfrmZentraSearchCriteria', 0, 0), (5, 'ZS02', 12, 'ZentraSEARCH Results', 'TfrmZentraSearchResults', 0, 0),
    (5, 'ZS03', 13, 'ZentraSEARCH Library', 'TfrmZentraSearchLibrary', 0, 0), (5, 'ZS04', 14, 'ZentraSEARCH - Create Order for Division', 'TvwL', 0, 0),
    (5, 'ZS05', 15, 'ZentraSEARCH - Add to Existing ZentraMATCH', 'TvwL', 0, 0),
    (5, 'ZS06', 16, 'Temporary or Career Order', 'TfrmZentraSearchTempOrCareerOrder', 0, 0), (5, 'SO01', 17, 'ZentraSOURCE', 'TFormZentraSource', 0, 0),
    (5, 'SO02', 18, 'ZentraSOURCE Criteria', 'TFormZentraSourceCriteria', 0, 0),
    (5, 'SO03', 19, 'ZentraSOURCE - New List Selection Criteria', 'TFormZentraSourceCriteriaSingle', 0, 0),
    (5, 'SO04', 20, 'ZentraSOURCE - Manage Lists', 'TFormZentraSourceManageLists', 0, 0)

-- Time slips and payroll
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (6, 'TC01', 1, 'Timecard Batch', 'TBatchForm', 0, 0), (6, 'TC02', 2, 'Timecard Entry', 'TBatchListDlg', 0, 0),
    (6, 'TC07', 3, 'Tallyrow Advanced', 'TfrmTallyrowAdvanced', 0, 0), (6, 'TC08', 4, 'All Expected Timecards', 'TfrmAllExpectedTimecards', 0, 0),
    (6, 'TC12', 5, 'Payslip Import', 'TTempBuddyPayslipForm', 0, 0), (6, 'TC13', 6, 'Payslip Details', 'TfrmTempBuddyPayslipDetails', 0, 0),
    (6, 'LQ01', 7, 'Manage Linqo Settings', 'TfrmPortalSettings', 0, 0), (6, 'LQ02', 8, 'Web Timecards', 'TWebTimecardForm', 0, 0),
    (6, 'EX16', 9, 'Tax and Payroll Reporting', 'TfrmLintorGreenshades', 0, 0), (6, 'EX22', 10, 'Move Check History', 'TfrmMoveCheckHistory', 0, 0),
    (6, 'GL10', 11, 'Override Default General Ledger Account', 'TfrmGLAccountOverride', 0, 0),
    (6, 'BO01', 12, 'Invoice Printing', 'TDlgDynamicsBackOffice', 0, 0)

-- History and planner
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (7, 'AA01', 1, 'Add New Appointment', 'TAddApp', 0, 0), (7, 'HT01', 2, 'View Audit Trail', 'TfrmHistoryView', 0, 0),
    (7, 'HT02', 3, 'Add History Item', 'History', 0, 0), (7, 'TS01', 4, 'Suggested Tasks for Today', 'TvwL', 0, 0),
    (7, 'HT03', 5, 'View History', 'TfrmHistoryView', 0, 0), (7, 'HT05', 6, 'History Quick Notes', 'TfrmHistoryAddQuickNote', 0, 0),
    (7, 'AG02', 7, 'Complete Calendar Item', 'Planner', 0, 0), (7, 'AG03', 8, 'Calendar Item', 'Planner', 0, 0),
    (7, 'AG04', 9, 'Add Calendar Item', 'Planner', 0, 0)

-- Administration
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (8, 'AD01', 1, 'Manage Roles', 'USERROLE', 0, 0), (8, 'AD02', 2, 'Branches', 'CFG_BranchProfile', 0, 0),
    (8, 'AD03', 3, 'Worker''s Compensation Policies', 'WCPolicy', 0, 0), (8, 'AD04', 4, 'Worker''s Compensation Rates', 'WCRate', 0, 0),
    (8, 'AD05', 5, 'Job Codes and Rates', 'JobBillCode', 0, 0), (8, 'PC01', 6, 'Postal Codes', 'TfrmPostalCode', 0, 0),
    (8, 'PW01', 7, 'Change Password', 'TfrmChangePassword', 0, 0), (8, 'RE01', 8, 'Workstation Setup', 'TWorkStationSetup', 0, 0),
    (8, 'RE03', 9, 'Manage Resume Templates', 'TfrmListResumeTemplates', 0, 0), (8, 'RE04', 10, 'Change Resume Template', 'TfrmResumeTemplate', 0, 0),
    (8, 'RP01', 11, 'Calvane Reporter', 'TCalvaneReporterMain', 0, 0)

-- Tools
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (9, 'MN01', 1, 'Calvane', 'TeDesk2', 0, 0), (9, 'HE03', 2, 'About Calvane', 'TfrmAbout', 0, 0), (9, 'IO01', 3, 'Look Up Code', 'TfrmLookUp', 0, 0),
    (9, 'IO02', 4, 'Lookup Selection', 'TfrmLookUp', 0, 0), (9, 'IO03', 5, 'Look Up Service Area', 'TSvcArea', 0, 0),
    (9, 'SP01', 6, 'Status Message', 'TfrmMessage', 0, 0), (9, 'SY01', 7, 'Synchronizing Workstation', 'TfrmSynchronize', 0, 0),
    (9, 'SY02', 8, 'Message', 'TQORMessageDlg', 0, 0), (9, 'SY05', 9, 'Export', 'TExportForm', 0, 0), (9, 'UT01', 10, 'General', NULL, 0, 0),
    (9, 'UT04', 11, 'Login Status', 'Tfrmlogstatus', 0, 0), (9, 'UT06', 12, 'E-mail and Text Messages', 'TfrmEmailItem', 0, 0),
    (9, 'UT08', 13, 'Manage Custom Labels', 'TfrmNewGroup', 0, 0), (9, 'UT11', 14, 'Custom Query', 'TfrmQueryAE', 0, 0),
    (9, 'UT12', 15, 'Custom Queries', 'TfrmselQuery', 0, 0), (9, 'UT16', 16, 'Screen List', 'TWindowList', 0, 0),
    (9, 'UT17', 17, 'Configure Templates', 'TfrmHistoryTemplates', 0, 0), (9, 'UT18', 18, 'Tips', 'TTipsForm', 0, 0),
    (9, 'UT20', 19, 'Customize Label', 'Tfrmchglab', 0, 0), (9, 'UT21', 20, 'Customize Label', 'TfrmchglabGB', 0, 0),
    (9, 'UT31', 21, 'Customize Label', 'TfrmchglabLB', 0, 0), (9, 'UT35', 22, 'Reminder', 'TfrmReminder', 0, 0),
    (9, 'VW01', 23, 'Related Records', 'TfrmCustList', 0, 0)

-- Lists of related records
INSERT INTO CFG_ScreenSequence (ContextID, ScreenID, Position, Description, FormName, Required, Fixed) VALUES
    (10, 'VW10', 1, 'Contact Sales Call Reports', 'TvwL', 0, 0), (10, 'VW20', 2, 'Customer Competitors', 'TvwL', 0, 0),
    (10, 'VW22', 3, 'Customer Assignments', 'TvwL', 0, 0), (10, 'VW23', 4, 'Customer Billing Profiles', 'TvwL', 0, 0),
    (10, 'VW24', 5, 'Customer Contacts', 'TvwL', 0, 0), (10, 'VW25', 6, 'Customer Sales Call Reports', 'TvwL', 0, 0),
    (10, 'VW26', 7, 'Customer Credit Details', 'TvwL', 0, 0), (10, 'VW27', 8, 'Customer Divisions', 'TvwL', 0, 0),
    (10, 'VW28', 9, 'Customer Temp Orders', 'TvwL', 0, 0), (10, 'VW29', 10, 'Customer Worksite Supplements', 'TvwL', 0, 0),
    (10, 'VW30', 11, 'Customer Assignment Merit', 'TvwL', 0, 0), (10, 'VW31', 12, 'Customer Employee Satisfaction', 'TvwL', 0, 0),
    (10, 'VW32', 13, 'Customer Career Orders', 'TvwL', 0, 0), (10, 'VW40', 14, 'Division Projects', 'TvwL', 0, 0),
    (10, 'VW41', 15, 'Division Contacts', 'TvwL', 0, 0), (10, 'VW42', 16, 'Division Sales Call Reports', 'TvwL', 0, 0),
    (10, 'VW43', 17, 'Division Assignment Merit', 'TvwL', 0, 0), (10, 'VW44', 18, 'Division Employee Satisfaction', 'TvwL', 0, 0),
    (10, 'VW45', 19, 'Division Worksite Supplements', 'TvwL', 0, 0), (10, 'VW46', 20, 'Division Target DOTs', 'TvwL', 0, 0),
    (10, 'VW47', 21, 'Division Target Skills', 'TvwL', 0, 0), (10, 'VW48', 22, 'Division Assignments', 'TvwL', 0, 0),
    (10, 'VW49', 23, 'Division Career Orders', 'TvwL', 0, 0), (10, 'VW50', 24, 'Division Temp Orders', 'TvwL', 0, 0),
    (10, 'VW60', 25, 'Assignment Merit', 'TvwL', 0, 0), (10, 'VW61', 26, 'Assignment Satisfaction', 'TvwL', 0, 0),
    (10, 'VW62', 27, 'Order Assignments', 'TvwL', 0, 0), (10, 'VW63', 28, 'Past Orders', 'TvwL', 0, 0), (10, 'VW64', 29, 'Order Merit', 'TvwL', 0, 0),
    (10, 'VW65', 30, 'Order Satisfaction', 'TvwL', 0, 0), (10, 'VW66', 31, 'Employee Assignments', 'TvwL', 0, 0),
    (10, 'VW67', 32, 'Employee Career Orders', 'TvwL', 0, 0), (10, 'VW68', 33, 'Employee Education', 'TvwL', 0, 0),
    (10, 'VW69', 34, 'Employee Past Employers', 'TvwL', 0, 0), (10, 'VW70', 35, 'Employee Satisfaction', 'TvwL', 0, 0),
    (10, 'VW71', 36, 'Employee Merit', 'TvwL', 0, 0), (10, 'VW72', 37, 'Target Skill Match', 'TvwL', 0, 0), (10, 'VW73', 38, 'Target DOT Match', 'TvwL', 0, 0),
    (10, 'VW74', 39, 'Qualified ZentraMATCH', 'TvwL', 0, 0), (10, 'VW77', 40, 'Employee Credentials', 'TvwL', 0, 0),
    (10, 'VW78', 41, 'Attachments', 'TvwL', 0, 0), (10, 'VW79', 42, 'Employee Requirements Met', 'TvwL', 0, 0),
    (10, 'VW82', 43, 'Customer Assignment Requirements', 'TvwL', 0, 0), (10, 'VW83', 44, 'Division Assignment Requirements', 'TvwL', 0, 0),
    (10, 'VW84', 45, 'Order Assignment Requirements', 'TvwL', 0, 0)

UPDATE CFG_ScreenSequence SET DescriptionChangable = '1', HelpID = ScreenID, FerrowPosition = CASE ContextID WHEN 1 THEN Position ELSE 0 END
GO
