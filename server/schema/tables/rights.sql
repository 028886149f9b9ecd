-- What logins may write: what stands here by name, and nothing else. Whoever works with the client belongs to CALVANE_USER, who
-- pays people also to CALVANE_PAYROLL, an administrator to all three. Social security numbers are shown to CALVANE_SSN.
-- A procedure may do more than who calls it. So it belongs to the role that needs it.

CREATE ROLE CALVANE_USER
CREATE ROLE CALVANE_PAYROLL
CREATE ROLE CALVANE_ADMINISTRATOR
CREATE ROLE CALVANE_SSN
GRANT SELECT ON SCHEMA::dbo TO CALVANE_USER
GO

-- In an older database the profile alone says who pays people and who sees whole numbers.
DECLARE @User varchar(36), @Role varchar(30)
DECLARE Users CURSOR LOCAL STATIC FOR
SELECT User_ID, 'CALVANE_PAYROLL' FROM CFG_UserProfile INNER JOIN sysusers ON sysusers.name = User_ID WHERE IsPayrollEdit = 1 AND IS_ROLEMEMBER('CALVANE_PAYROLL', User_ID) = 0
UNION ALL
SELECT User_ID, 'CALVANE_SSN' FROM CFG_UserProfile INNER JOIN sysusers ON sysusers.name = User_ID WHERE IsFullSSNVisible = 1 AND IS_ROLEMEMBER('CALVANE_SSN', User_ID) = 0
OPEN Users
FETCH NEXT FROM Users INTO @User, @Role
WHILE @@FETCH_STATUS = 0
BEGIN
    EXECUTE sp_addrolemember @Role, @User
    FETCH NEXT FROM Users INTO @User, @Role
END
CLOSE Users
DEALLOCATE Users
GO

GRANT UNMASK TO CALVANE_SSN
GO

DECLARE @User varchar(max), @Payroll varchar(max), @ByNobody varchar(max), @Administration varchar(max), @Name varchar(128), @Role varchar(30), @Rights varchar(30)
SET @User = '
    Biography BC_Batch EMPLOYEE_MICRO_AVAILABILITY EmployeeApplication EmployeeAssignmentRequirements EmployeeAvailability EmployeeCredentials EmployeeDOT
    EmployeeEducation EmployeeInterview EmployeeInterviewSummary EmployeeMaster EmployeePastEmployer
    EmployeeServiceArea EmployeeSkill EmployeeSpecialty EmployeeTestScore EMPLOYEESKILL_DAXTRA HEALTHCARE_EMPLOYEE_SUMMARIES Resume ResumeSkillPending
    ResumeStatus SKILLS_DAXTRA_SKILLS ONBOARDING_INBOUND ONBOARDING_INBOUND_EF ONBOARDING_INBOUND_OBJECTS ONBOARDING_INBOUND_VALUES ONBOARDING_LOG
    ONBOARDING_OUTBOUND ONBOARDING_REQUESTS portal_accounts portal_jobs_applied

    BankMaster ContactEventDetail ContactMaster CUSTOMER_PO_TRACKING CustomerAssignmentRequirements CustomerBenefitMaster CustomerBillingProfile
    CustomerBillingProfileRecipient CustomerCompetitor CustomerCreditDetail CustomerMaster DivisionAssignmentRequirements DivisionCareerMaster DivisionMaster
    DivisionProject DivisionTargetDOT DivisionTargetSkill VendorAffiliated WorkSite WorksiteSupplement CodeGeoLocation

    ORDER_ASSIGNMENT_SCHEDULE ORDER_SCHEDULE OrderAssignment OrderAssignmentPayCodes OrderCareer OrderCareerSupplement OrderMaster
    OrderMasterAssignmentRequirements OrderMasterPayCodes OrderSearchCriteria OrderSearches OrderSearchResults OrderSkill OrderSpecialty
    PROGNOS_ASSIGNMENT RAVL_AssignmentMerit RAVL_EmployeeSatisfaction ZM_CUSTOM_SCHEDULE

    ZentraMATCHSearches ZMAuditTrail ZMColumnData ZMColumnMaster ZMCriteriaACAWaitingPeriodSearch ZMCriteriaAdvance ZMCriteriaEligibilityReportSearch
    ZMCriteriaQuick ZMDetail ZMResponse WORK_ZMCriteriaAdvance ZentraSEARCHLibrary ZentraSearchRecentSearches WORK_ZentraSearchResults
    ZSList ZSListCriteria ZSListResult EXPORT_LIST EXPORT_LIST_MEMBERSHIP

    AID_BatchError IMPORT_IIF IMPORT_IIF_FIELDS IMPORT_TC_PAYCODE_FORMAT IMPORT_TC_PAYCODE_MAPPING
    WEB_TIMECARD WEB_TIMECARD_LINE

    ATTACHMENTS CFG_Lock CFG_REPORT_FAVORITE_MEMBERS CFG_REPORT_GROUP_FAVORITES History HistoryTemplate Planner QORCustomFieldValues '
SET @Payroll = '
    AR_DOCUMENT BATCH EINVLineCastDYN EmployeePRLocal EmployeePRMaster EmployeePRState GL_CHECKBOOK_REGISTER PR_DEDUCTION_EMPLOYEE_ARREARS
    PR_WORK_BUILD_CHECK_PRINT PRHist PRHistDed PRHistEarn PRHistHealthcare PRHistNet PRHistPaid PRVacSic

    GL_CHECK_VOID GL_CHECK_VOID_ADJUST GL_BATCH_PREPARE_PR PR_OPEN_MANUAL_CHECK_BATCH PR_UPDATE_CHECKS PR_MOVE_CHECK_HISTORY QORAIM_DEBUG2
    PR_CLEANUP_MANUAL PR_GREENSHADES TALX_PREPARE_UC_FILE QORDYN_EssentialStaffCare QORADP_CollectTimecardFileInfo
    QORADP_CollectTimecardFileInfo_CS QORADP_CollectEmployeeFileInfo QORADP_CollectEmployeeFileInfo_CS QORADP_AIMBATCH_UPDATE_CS '
-- What triggers write, and what only other procedures call.
SET @ByNobody = '
    HISTORY_SYSTEM HISTORY_SYSTEM_SM PRWaitingLine

    ACA_FEE_LINES BACKOFFICE_INVOICE BACKOFFICE_PAY BEGIN_DAY CLEAR_ABANDONED_OFFERS COPY_CRITERIA CREDIT_BILLED_LINES FillEmployeeRow FindCodeUsers
    FindSimilarEmployees HEALTHCARE_EVALUATE LIST_ASSIGNMENTS LIST_HISTORY LIST_ORDERS LIST_PLANNED_DAYS MoveEmployeeRows PR_NUMBER_CHECKS PR_TOTAL_CHECKS QORAIM_BATCH_REOPEN ReplaceCode SET_RESPONSE
    TakeNextKey TIMECARD_MAKE_BATCHES ZM_KEEP_ELIGIBLE ZM_KEEP_WAITING_PERIOD ZM_KEEP_WITHIN_RADIUS '
SET @Administration = ' BINARY_WSF_MERGE_ROW CopyJobBillRate INVOICE_TEMPLATE_UPLOAD QORConfigWriteString QORSetBinaryFile QORUpLoad SECURITY_BRANCH_HELPER SECURITY_GROUP_HELPER '

SELECT @User = REPLACE(@User, CHAR(10), ' '), @Payroll = REPLACE(@Payroll, CHAR(10), ' '), @ByNobody = REPLACE(@ByNobody, CHAR(10), ' ')
DECLARE Objects CURSOR LOCAL STATIC FOR
SELECT name, CASE type WHEN 'U' THEN 'INSERT, UPDATE, DELETE' ELSE 'EXECUTE' END FROM OurObject WHERE type IN ('U', 'P', 'FN')
SET XACT_ABORT ON
BEGIN TRANSACTION -- waits for the disk once
OPEN Objects
FETCH NEXT FROM Objects INTO @Name, @Rights
WHILE @@FETCH_STATUS = 0
BEGIN
    SET @Role = CASE WHEN CHARINDEX(' ' + @Name + ' ', @ByNobody) > 0 THEN NULL
                     WHEN CHARINDEX(' ' + @Name + ' ', @Payroll) > 0 THEN 'CALVANE_PAYROLL'
                     WHEN CHARINDEX(' ' + @Name + ' ', @User) > 0 THEN 'CALVANE_USER'
                     WHEN CHARINDEX(' ' + @Name + ' ', @Administration) > 0 OR @Rights <> 'EXECUTE' THEN 'CALVANE_ADMINISTRATOR'
                     ELSE 'CALVANE_USER' END
    EXECUTE ('REVOKE ' + @Rights + ' ON dbo.[' + @Name + '] FROM CALVANE_USER, CALVANE_PAYROLL, CALVANE_ADMINISTRATOR') -- what an older version gave
    IF @Role IS NOT NULL EXECUTE ('GRANT ' + @Rights + ' ON dbo.[' + @Name + '] TO ' + @Role)
    FETCH NEXT FROM Objects INTO @Name, @Rights
END
COMMIT TRANSACTION
CLOSE Objects
DEALLOCATE Objects
GO

GRANT INSERT ON HISTORY_SYSTEM_SM TO CALVANE_USER -- the log of slow statements
GO
DENY SELECT ON UserProfileSettings TO CALVANE_USER -- each reads his own, with his passwords, by READ_OWN_SETTINGS
GO
