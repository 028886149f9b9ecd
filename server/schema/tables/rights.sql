-- What logins may write: what stands here by name, and nothing else. What only triggers and procedures write, such as the audit
-- trail, stands nowhere. Whoever works with the client belongs to CALVANE_USER, who pays people also to CALVANE_PAYROLL, an
-- administrator to all three.
-- Social security numbers are shown to CALVANE_SSN. Procedures may do more than who calls them: through them each keeps his own settings.

CREATE ROLE CALVANE_USER
CREATE ROLE CALVANE_PAYROLL
CREATE ROLE CALVANE_ADMINISTRATOR
CREATE ROLE CALVANE_SSN
GRANT SELECT ON SCHEMA::dbo TO CALVANE_USER
GO

GRANT UNMASK TO CALVANE_SSN
GO

DECLARE @User varchar(max), @Payroll varchar(max), @ByNobody varchar(max), @Administration varchar(max), @Name varchar(128), @Role varchar(30)
SET @User = '
    Biography BC_Batch EMPLOYEE_MICRO_AVAILABILITY EmployeeApplication EmployeeAssignmentRequirements EmployeeAvailability EmployeeCredentials EmployeeDOT
    EmployeeEducation EmployeeInterview EmployeeInterviewSummary EmployeeMaster EmployeePastEmployer EmployeePRLocal EmployeePRMaster EmployeePRState
    EmployeeServiceArea EmployeeSkill EmployeeSpecialty EmployeeTestScore EMPLOYEESKILL_DAXTRA HEALTHCARE_EMPLOYEE_SUMMARIES Resume ResumeSkillPending
    ResumeStatus SKILLS_DAXTRA_SKILLS ONBOARDING_INBOUND ONBOARDING_INBOUND_EF ONBOARDING_INBOUND_OBJECTS ONBOARDING_INBOUND_VALUES ONBOARDING_LOG
    ONBOARDING_OUTBOUND ONBOARDING_REQUESTS portal_accounts portal_jobs_applied

    BankMaster ContactEventDetail ContactMaster CUSTOMER_PO_TRACKING CustomerAssignmentRequirements CustomerBenefitMaster CustomerBillingProfile
    CustomerBillingProfileRecipient CustomerCompetitor CustomerCreditDetail CustomerMaster DivisionAssignmentRequirements DivisionCareerMaster DivisionMaster
    DivisionProject DivisionTargetDOT DivisionTargetSkill VendorAffiliated WorkSite WorksiteSupplement CodeGeoLocation CodeRMInvoiceFormat

    ORDER_ASSIGNMENT_SCHEDULE ORDER_SCHEDULE OrderAssignment OrderAssignmentPayCodes OrderCareer OrderCareerSupplement OrderMaster
    OrderMasterAssignmentRequirements OrderMasterPayCodes OrderSearchCriteria OrderSearches OrderSearchResults OrderSkill OrderSpecialty
    PROGNOS_ASSIGNMENT RAVL_AssignmentMerit RAVL_EmployeeSatisfaction ZM_CUSTOM_SCHEDULE

    ZentraMATCHSearches ZMAuditTrail ZMColumnData ZMColumnMaster ZMCriteriaACAWaitingPeriodSearch ZMCriteriaAdvance ZMCriteriaEligibilityReportSearch
    ZMCriteriaQuick ZMDetail ZMResponse WORK_ZMCriteriaAdvance ZentraSEARCHLibrary ZentraSearchRecentSearches WORK_ZentraSearchResults
    ZSList ZSListCriteria ZSListResult EXPORT_LIST EXPORT_LIST_MEMBERSHIP

    AID_BatchError AIM_Batch AIM_Deduction AIM_Timecard AIM_TimecardLine IMPORT_IIF IMPORT_IIF_FIELDS IMPORT_TC_PAYCODE_FORMAT IMPORT_TC_PAYCODE_MAPPING
    WEB_TIMECARD WEB_TIMECARD_LINE

    ATTACHMENTS CFG_Lock CFG_REPORT_FAVORITE_MEMBERS CFG_REPORT_GROUP_FAVORITES History HistoryTemplate Planner QORCustomFieldValues '
SET @Payroll = '
    AR_DOCUMENT BATCH EINVLineCastDYN GL_CHECKBOOK_REGISTER PR_DEDUCTION_EMPLOYEE_ARREARS PR_WORK_BUILD_CHECK_PRINT PRHist PRHistDed PRHistEarn
    PRHistHealthcare PRHistNet PRHistPaid PRVacSic

    GL_CHECK_VOID GL_CHECK_VOID_ADJUST GL_BATCH_PREPARE_PR PR_OPEN_MANUAL_CHECK_BATCH PR_UPDATE_CHECKS PR_TOTAL_CHECKS PR_MOVE_CHECK_HISTORY
    BACKOFFICE_PAY BACKOFFICE_INVOICE PR_CLEANUP_MANUAL PR_GREENSHADES TALX_PREPARE_UC_FILE QORDYN_EssentialStaffCare QORADP_CollectTimecardFileInfo_CS
    QORADP_CollectEmployeeFileInfo_CS '
SET @ByNobody = ' HISTORY_SYSTEM HISTORY_SYSTEM_SM PRWaitingLine FillEmployeeRow MoveEmployeeRows CREDIT_BILLED_LINES PR_NUMBER_CHECKS FindCodeUsers ReplaceCode '
SET @Administration = ' BINARY_WSF_MERGE_ROW CopyJobBillRate QORConfigWriteString QORSetBinaryFile QORUpLoad SECURITY_BRANCH_HELPER SECURITY_GROUP_HELPER '

SELECT @User = REPLACE(@User, CHAR(10), ' '), @Payroll = REPLACE(@Payroll, CHAR(10), ' ')
SELECT @Name = MIN(name) FROM OurObject WHERE type IN ('U', 'P', 'FN')
WHILE @Name IS NOT NULL
BEGIN
    SET @Role = CASE WHEN CHARINDEX(' ' + @Name + ' ', @ByNobody) > 0 THEN NULL
                     WHEN CHARINDEX(' ' + @Name + ' ', @Payroll) > 0 THEN 'CALVANE_PAYROLL'
                     WHEN CHARINDEX(' ' + @Name + ' ', @User) > 0 THEN 'CALVANE_USER'
                     WHEN CHARINDEX(' ' + @Name + ' ', @Administration) > 0 OR EXISTS (SELECT * FROM OurObject WHERE name = @Name AND type = 'U') THEN 'CALVANE_ADMINISTRATOR'
                     ELSE 'CALVANE_USER' END
    IF EXISTS (SELECT * FROM OurObject WHERE name = @Name AND type = 'U')
    BEGIN
        EXECUTE ('REVOKE UPDATE, DELETE, INSERT ON [' + @Name + '] FROM CALVANE_USER, CALVANE_PAYROLL, CALVANE_ADMINISTRATOR') -- what an older version gave
        IF @Role IS NOT NULL EXECUTE ('GRANT INSERT, UPDATE, DELETE ON [' + @Name + '] TO ' + @Role)
    END
    ELSE IF @Role IS NOT NULL
        EXECUTE ('GRANT EXECUTE ON [' + @Name + '] TO ' + @Role)
    SELECT @Name = MIN(name) FROM OurObject WHERE type IN ('U', 'P', 'FN') AND name > @Name
END
GO

GRANT INSERT ON HISTORY_SYSTEM_SM TO CALVANE_USER -- the log of slow statements
GO
