-- What Bob does, and all that it leaves in the database. Statements without an answer are others' work before it. Ann has worked for
-- Acme, where Bo is the contact.

INSERT INTO UserProfileSettings (UserKey, LineData) VALUES ('ANNA', 'a=1'), ('BOB', 'b=1')
INSERT INTO TABROLES (SequenceKey, UserKey, LineData) VALUES (1, 'ANNA', 'Agenda'), (1, 'BOB', 'Agenda')

-- his own settings and tabs, in place of the former ones
EXECUTE FORGET_OWN_SETTINGS
EXECUTE KEEP_OWN_SETTING 'b=2'
EXECUTE FORGET_OWN_TABS
EXECUTE KEEP_OWN_TAB 3, 'Orders'
--> TABROLES 3: SequenceKey 3 (was 1), LineData Orders (was Agenda)
--> new UserProfileSettings: RowKey 3, UserKey BOB, LineData b=2
--> gone UserProfileSettings 2

INSERT INTO Planner (PlannerKey, UserOwner, EventCode, DatetimeSuggested) VALUES ('P0000001', 'ANNA', 'TC', '2021-03-01 09:00')

-- a call that Anna had planned, with a file, and a text for the next ones
EXECUTE HISTORY_INSERT 'PC', 'T', 'It''''s fine', '2021-03-02 10:00', NULL, 'C', 'NO', 'SCL', 'Subject', 1, 0, 0, 0, 0, 'cy@example.com',
    'E0000001', '', '', 'T0000001', '', '', NULL, 'P0000001', 1, 0, 0, '1', 'HR', '2021-03-03', 'ONE'
EXECUTE QORSetAttachment '00000001', 1, 'cv.txt', 0x41
EXECUTE HISTORY_TEMPLATE_UPDATE_BY_KEY -1, 'Short', 'PC', 'Subject', 'Text', 'HIS'
--> new History: History_ID 00000001, Event PC, Event_Method T, InternetSMTPSubject Subject, Comment It's fine,
-->     Actual_DateTime 2021-03-02 10:00, Actual_User BOB, Agenda_DateTime 2021-03-01 09:00, Agenda_User ANNA, MoodIndicator C,
-->     AutoPlanningStatus NO, SalesClassification SCL, IsPayrollRelated 1, Employee_ID E0000001, Customer_ID C0000001,
-->     Division_ID D0000001, Contact_ID T0000001, Employee_Name Smith, Ann, Customer_Name Acme, Division_Name Plant, Contact_Name Bo Lee,
-->     AttachType cv.txt, AttachBinary A, IsAttachResume 1, IsSMTPEmployee 1, SMTPOther cy@example.com, Healthcare_Reason HR,
-->     Healthcare_Date 2021-03-03, Healthcare_Tax_Group_Company ONE, CreateDatetime now, ModifyDatetime now
--> new HistoryTemplate: TemplateKey 6, DescriptionShort Short, Template_Type HIS, HistorySubject Subject, TemplateText Text,
-->     HistoryEvent PC
--> Planner P0000001: IsCompleted 1

INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType) VALUES ('O0000002', 'D0000001', 'C')

-- an appointment, which is over, and a step of a career order
EXECUTE PLANNER_INSERT 'Subject', NULL, 'PC', 0, 0, '2021-03-01 09:00', '2021-03-02 10:00', '2021-03-02 09:45', 30, 'It''''s fine',
    'E0000001', '', '', 'T0000001', '', '', 1, 0, 0, 0, 0, 0, 0, 'cy@example.com'
EXECUTE QOROM_CREATE_CAREER_AGENDA 'O0000002', 'E0000001', 'T0000001', '2021-03-04 11:00', 'ANNA', 'MO', 'Call'
EXECUTE PLANNER_COMPLETE '00000001'
--> new Planner: PlannerKey 00000001, UserOwner BOB, Subject Subject, EventCode PC, Comment It's fine, DatetimeSuggested 2021-03-01 09:00,
-->     DatetimeActual 2021-03-02 10:00, DatetimeAlarm 2021-03-02 09:45, DurationMinutes 30, IsCompleted 1, EmployeeKey E0000001,
-->     CustomerKey C0000001, DivisionKey D0000001, ContactKey T0000001, SMTPOther cy@example.com, IsSMTPEmployee 1
--> new Planner: PlannerKey 00000002, UserOwner ANNA, Subject Make offer, EventCode MO, Comment Call, DatetimeSuggested 2021-03-04 11:00,
-->     EmployeeKey E0000001, CustomerKey C0000001, DivisionKey D0000001, ContactKey T0000001, OrderKey O0000002

INSERT INTO OrderCareer (Order_ID, InvoiceAmount) VALUES ('O0000002', 900)
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey, UserKey)
VALUES ('M0000001', 'O0000001', 'ANNA'), ('M0000002', 'O0000002', 'ANNA')

-- an offer that Ann accepts
EXECUTE CareerOrderOfferResponse '00000002', 'O0000002', 'E0000001', 'T0000001', 1, '2021-04-01', 50000, 9000, '', '''It''''''''s fine''', 0
--> new HISTORY_SYSTEM: Context OM, RecordKey O0000002, Change_DateTime now, Change_User BOB, Changes Status: 2 (was 1);
--> new History: History_ID 00000002, Event MO, Event_Additional Accepted, Comment It's fine, Actual_DateTime now, Actual_User BOB,
-->     Agenda_DateTime 2021-03-04 11:00, Agenda_User ANNA, AutoPlanningStatus NO, Employee_ID E0000001, Customer_ID C0000001,
-->     Division_ID D0000001, Contact_ID T0000001, Order_ID O0000002, Employee_Name Smith, Ann, Customer_Name Acme, Division_Name Plant,
-->     Contact_Name Bo Lee, CreateDatetime now, ModifyDatetime now
--> OrderCareer O0000002: Employee_ID E0000001, StartDate 2021-04-01, SalaryAccepted 50000.0, ActualFee 9000.0, InvoiceAmount  (was 900.0)
--> OrderMaster O0000002: Status 2 (was 1), ModifyDatetime now
--> Planner 00000002: IsCompleted 1
--> new ZMResponse: ZentraMATCHKey M0000002, Employee_ID E0000001, State Accepted

-- her change of mind
EXECUTE QORSYS_CompleteCareerAgenda 'O0000002', 'E0000001', 'FO', '2021-04-02'
--> new HISTORY_SYSTEM: Context OM, RecordKey O0000002, Change_DateTime now, Change_User BOB, Changes Status: 1 (was 2);
--> OrderCareer O0000002: Employee_ID  (was E0000001), StartDate  (was 2021-04-01), SalaryAccepted  (was 50000.0), ActualFee  (was 9000.0)
--> OrderMaster O0000002: Status 1 (was 2), ModifyDatetime now
--> ZMResponse M0000002: State Fall off (was Accepted)

-- an offer that she declines
EXECUTE ZentraMatchAssignResponse 'O0000001', 'E0000001', 3, '2021-03-01', 'Wage', 'Too little'
--> new History: History_ID 00000003, Event AO, Event_Additional Declined Wage, Comment Too little, Actual_DateTime 2021-03-01,
-->     Actual_User BOB, AutoPlanningStatus NO, Employee_ID E0000001, Customer_ID C0000001, Division_ID D0000001, Order_ID O0000001,
-->     Employee_Name Smith, Ann, Customer_Name Acme, Division_Name Plant, CreateDatetime now, ModifyDatetime now
--> new ZMResponse: ZentraMATCHKey M0000001, Employee_ID E0000001, State Declined Wage

INSERT INTO History (History_ID, Event, Comment, Employee_ID, Order_ID, Assignment_ID)
VALUES ('H0000001', 'PC', 'Called', 'E0000001', 'O0000001', 'A0000001'), ('H0000002', 'AO', 'Yes', 'E0000001', 'O0000001', 'A0000001')

-- the one that she has accepted, with another comment
EXECUTE ZentraMatchAssignResponse 'O0000001', 'E0000001', 1, '2021-03-01', '', 'Yes, on Monday'
--> History H0000002: Comment Yes, on Monday (was Yes), Actual_DateTime now
--> ZMResponse M0000001: State Accepted (was Declined Wage)

DELETE FROM History WHERE Assignment_ID = 'A0000001'
INSERT INTO IO_Skill (Code, Description) VALUES ('Z1', 'Filing')

-- a resume that he imports
EXECUTE VORIC_MASTER 'E0000002', 'ANNA', 'SCH', 'T', 'CL', 'WLK', 'Source', 'Cy', 'Fox', 1, 0, 1, 0, '3125550101', 'cy@example.com',
    '1 Elm Street', '|Apt 2', 'Chicago', 'IL', '60601-1234', '3125550102'
EXECUTE VORIC_EDUCATION 'E0000002', 'Truman', '062009', 'Arts'
EXECUTE SOVREN_PASTEMPLOYER 'E0000002', 'Bell', 'Clerk', '012010', '122012', 'Filing'
EXECUTE QOREM_UPDATERESUME 'E0000002', '{rtf}', 'Clerk'
EXECUTE VORIC_SOVREN_PENDING_INSERT 'files', 'S1'
EXECUTE VORIC_SOVREN_SKILL_UPDATE 'E0000002', 'files', 'Z1', 80
--> new EMPLOYEESKILL_DAXTRA: DaxtraKey 1, Employee_ID E0000002, Daxtra_Skill_Code files
--> new EmployeeEducation: Education_ID 00000001, Employee_ID E0000002, Institution_Name Truman, Major_Study Arts, End_Date 062009
--> new EmployeeMaster: Employee_ID E0000002, EmployeeNumber 1001, First_Name Cy, Last_Name Fox, Status 1, Branch_ID SCH, UserOwner ANNA,
-->     Classification T, Service_Area CL, ResidenceAddress1 1 Elm Street, ResidenceAddress2 Apt 2, ResidencePostalCode 60601,
-->     ResidenceGeoLocationKey 60601, ResidenceCity Chicago, ResidenceStateCode IL, ResidenceCounty 17031, ResidenceCountry US,
-->     Address1 1 Elm Street, Address2 Apt 2, PostalCode 60601, GeoLocationKey 60601, City Chicago, StateCode IL, County 17031, Country US,
-->     Phone 3125550101, MobilePhone 3125550102, InternetSMTPEmail cy@example.com, PlacementTemporary 1, PlacementContract 1, Source WLK,
-->     SourceDate today, SourceComment Source, WebRegistrationCode E0000002, CreateDatetime now, CreateUser BOB, ModifyDatetime now
--> new EmployeePastEmployer: Past_Employer_ID 00000001, Employee_ID E0000002, Company_Name Bell, Job_Title Clerk, Job_Description Filing,
-->     Start_Date 012010, End_Date 122012
--> new EmployeeServiceArea: Employee_ID E0000002, Service_Area CL
--> new EmployeeSkill: Employee_ID E0000002, Skill_ID Z1, Status 1
--> new Resume: Employee_ID E0000002, ModifyDatetime now, Resume_Text Clerk, Resume_RTF {rtf}, Mod_Date_Time now, Mod_User BOB
--> new ResumeSkillPending: Session_GUID S1, Daxtra_Code files, Create_Timestamp now
--> new SKILLS_DAXTRA_SKILLS: Daxtra_Code files, Skill_ID Z1, Description Filing, Mapping_Status T, Create_User BOB, Create_Timestamp now

-- a customer's next division
EXECUTE DIVISIONMASTER_BASIC_INSERT 'D0000002', 'C0000001', 'B0000001', 'Mill', 'SCH', 'ANNA', 'BOB', 'A', '1 Elm Street', 'Floor 2',
    'Chicago', 'IL', '60601', '1234', '17031', 'US', 60601, '3125550101', '3125550102', 'mill@example.com', 'mill.example.com', '2000',
    'LOC', 'STD', 'IL'
--> new DivisionMaster: Division_ID D0000002, Customer_ID C0000001, Division_Name Mill, Branch_ID SCH, BillingProfileKey B0000001,
-->     User_Service ANNA, User_Sales BOB, Sales_Level A, Industry_Code 2000, Pipeline_Stage LED, Address1 1 Elm Street, Address2 Floor 2,
-->     PostalCode 60601, PostalCodePlus 1234, GeoLocationKey 60601, City Chicago, StateCode IL, County 17031, Country US, Phone 3125550101,
-->     Facsimile 3125550102, InternetSMTPEmail mill@example.com, InternetHTTPWeb mill.example.com, StateTaxCode IL, LocalTaxCode LOC,
-->     DefaultCommissionPlan STD, CreateDatetime now, CreateUser BOB, ModifyDatetime now

INSERT INTO ATTACHMENTS (Type, Context_ID, Title, FileName) VALUES ('ECR', 'E0000001*RN', 'Old', 'old.pdf')

-- files and settings
EXECUTE ATTACHMENT_INSERT 1, 'ECR', 'E0000001*RN', 'New', 'new.pdf', 0x41
EXECUTE ATTACHMENT_INSERT 0, 'IVC', 'E0000001', 'Other', 'other.pdf', 0x42
EXECUTE QORConfigWriteString 'Own key', 'a'
EXECUTE QORConfigWriteString 'Own key', 'b'
EXECUTE QORUpLoad 'a.txt', 0x41
EXECUTE QORUpLoad 'b.txt', 0x42
EXECUTE BINARY_WSF_MERGE_ROW 'b.txt', 'a.txt', 1
EXECUTE QORLogAutoUpdate 'PC-1', 'Done'
--> ATTACHMENTS 1: Title New (was Old), FileName new.pdf (was old.pdf), Blob A
--> new ATTACHMENTS: Attachment_ID 2, Type IVC, Context_ID E0000001, Title Other, FileName other.pdf, Blob B
--> new HISTORY_SYSTEM_SM: ServerDateTime now, SMIdentifier PC-1, SQLCommand Done
--> new QORSysConfig: ConfigKey Own key, ValueString b, DataType S
--> new QORSysWorkstationFiles: OSFileName a.txt, BinaryImage AB
--> new QORSysWorkstationFiles: OSFileName b.txt, BinaryImage B

INSERT INTO JobBillCode (Billing_Code) VALUES ('ZZ1')
INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, Bill_Rate_A, Bill_Rate_B, Bill_Rate_C, WCPolicyKey,
    WCCode, IsCareer, MarkupRG, MarkupOT, MarkupDT, MarginRG, MarginOT, MarginDT, MarginWARN)
VALUES ('ZZ1', 'CHI', 1, 2, 3, 4, 5, 6, 'IL', '8810', 1, 7, 8, 9, 10, 11, 12, 13)
INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A) VALUES ('ZZ1', 'SCH', 99)

-- a job's rates, which another branch takes over
EXECUTE CopyJobBillRate 'CHI', 'SCH', 'ZZ1'
EXECUTE CopyJobBillRate 'MKE', 'SCH', 'ZZ1' -- has none
--> JobBillRate ZZ1: Pay_Rate_A 1.0 (was 99.0), Pay_Rate_B 2.0, Pay_Rate_C 3.0, Bill_Rate_A 4.0, Bill_Rate_B 5.0, Bill_Rate_C 6.0,
-->     WCPolicyKey IL, WCCode 8810, IsCareer 1, MarkupRG 7.0, MarkupOT 8.0, MarkupDT 9.0, MarginRG 10.0, MarginOT 11.0, MarginDT 12.0,
-->     MarginWARN 13.0

INSERT INTO SecurityGroup (GroupName, Description) VALUES ('Few', '')
INSERT INTO SecurityGroupObject (GroupName, Object_ID, AccessLevel) VALUES ('Few', 'EM01', 1), ('Few', 'CM01', 2)

-- rights that he gives
EXECUTE SECURITY_GROUP_HELPER 'ADD', 'Temps', 'For a summer', 'Few'
EXECUTE SECURITY_GROUP_HELPER 'USERADD', 'Temps', 'ANNA'
EXECUTE SECURITY_GROUP_HELPER 'USERADD', 'Temps', 'BOB'
EXECUTE SECURITY_GROUP_HELPER 'USERADD', 'Temps', 'BOB'
EXECUTE SECURITY_GROUP_HELPER 'OBJECTUPDATE', 'Temps', 'EM01', '3'
EXECUTE SECURITY_GROUP_HELPER 'REMOVE', 'Few'
EXECUTE SECURITY_BRANCH_HELPER 'ANNA', 'MKE', 1
--> new PHYSICAL_SS_BRANCH_PRIVILEGE: UserKey ANNA, BranchKey MKE, IsAccessList 1
--> new SecurityGroup: GroupName Temps, Description For a summer
--> gone SecurityGroup Few
--> new SecurityGroupMember: GroupName Temps, User_ID ANNA
--> new SecurityGroupMember: GroupName Temps, User_ID BOB
--> new SecurityGroupObject: GroupName Temps, Object_ID CM01, AccessLevel 2
--> new SecurityGroupObject: GroupName Temps, Object_ID EM01, AccessLevel 3
--> gone SecurityGroupObject Few
--> gone SecurityGroupObject Few

INSERT INTO ZentraSearchRecentSearches (SearchKey, UserID, SearchDatetime)
VALUES ('S1', 'BOB', '2021-01-09'), ('S2', 'BOB', '2021-01-02'), ('S3', 'BOB', '2021-01-03'), ('S4', 'BOB', '2021-01-04'),
       ('S5', 'BOB', '2021-01-05'), ('S6', 'BOB', '2021-01-06'), ('S7', 'BOB', '2021-01-07'), ('S8', 'BOB', '2021-01-08'),
       ('S9', 'ANNA', '2021-01-01')

-- his searches: the eight latest, and one with a name
EXECUTE QORZS_ADDUPDATE_RECENTSEARCH 'BOB', '', '"it''''s"', 'its', '/ACTRES/', 0, 1
EXECUTE QORZS_ADDUPDATE_ZENTRASEARCH_LIBRARY '00000001', '', 1, 'BOB', 'Mine', '"it''''s"', 'its', '/ACTRES/', 0, 1
EXECUTE QORZS_AdjustRecentSearches 'BOB'
--> new ZentraSEARCHLibrary: LibraryKey 00000001, Description Mine, PrettySearchText its, BooleanSearchText "it's", SearchType /ACTRES/,
-->     AdvancedQuery 1, UserID BOB
--> new ZentraSearchRecentSearches: SearchKey 00000001, LibraryKey 00000001, PrettySearchText its, BooleanSearchText "it's",
-->     SearchType /ACTRES/, AdvancedQuery 1, UserID BOB, SearchDatetime now
--> gone ZentraSearchRecentSearches S2

INSERT INTO ZSList (ZSListKey, ListName, IsPublic, IsExpanded, IsMerge, UserOwner) VALUES (9, 'Old', 1, 1, 1, 'ANNA')
INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue, ConditionValue2)
VALUES (9, 1, 2, 'BETWEEN', 'a', 'b')

-- lists of prospects, and one for a calling service
EXECUTE ZSListMaintain 'NEW'
EXECUTE ZSListMaintain 'COPY', 9
EXECUTE EXPORT_CREATE 'C05', 'Calls', 'M0000001'
--> new EXPORT_LIST: Export_ID 1, Format_Code C05, Description Calls, ZentraMATCHKey M0000001, Created now
--> new ZSList: ZSListKey 1, ListName New List, CreateDatetime now, UserOwner BOB
--> new ZSList: ZSListKey 2, ListName Copy of Old, IsExpanded 1, IsMerge 1, CreateDatetime now, UserOwner BOB
--> new ZSListCriteria: ZSListKey 2, ZSCriteriaKey 1, Grouping 2, Condition BETWEEN, ConditionValue a, ConditionValue2 b

INSERT INTO portal_accounts (Account_ID, Employee_Is_Enabled, Contact_Is_Enabled) VALUES (7, 1, 1)
UPDATE EmployeeMaster SET WebAccount = 7 WHERE Employee_ID = 'E0000001'

-- what Ann is asked for before she begins
EXECUTE ONBOARDING_REQUEST 'E0000001'
EXECUTE ONBOARDING_EF_WRITE_OUTBOUND 'request-E0000001.txt', 'secret'
EXECUTE ONBOARDING_INBOUND_INSERT 'E0000001', 'EF'
INSERT INTO ONBOARDING_INBOUND_VALUES (Onboarding_Inbound_ID, Field_Name, Value) VALUES (1, 'Email', 'ann@example.com')
EXECUTE ONBOARDING_EF_UPDATE_EMPLOYEE_DATA 1, 'E0000001', 0, 0
EXECUTE BC_Open_Batch 'E0000001', 'ITW'
EXECUTE portal_notifications_helper_employee_welcome 'S1', 'T1', 'E0000001', 1
EXECUTE LINQO_RESET_ACCOUNT 'E', 'E0000001'
--> new BC_Batch: Batch_ID 1, Employee_ID E0000001, Status NEW, Requested now, Requested_By BOB
--> EmployeeMaster E0000001: InternetSMTPEmail ann@example.com, ApprovalPending now, ApprovalPendingType ONBOARD, WebAccount  (was 7),
-->     ModifyDatetime now
--> new HISTORY_SYSTEM: Context EM, RecordKey E0000001, Change_DateTime now, Change_User BOB, Changes E-mail: ann@example.com;
--> new ONBOARDING_INBOUND: Onboarding_Inbound_ID 1, Employee_ID E0000001, Onboarding_Vendor_ID EF, Received now
--> new ONBOARDING_INBOUND_VALUES: Onboarding_Inbound_ID 1, Field_Name Email, Value ann@example.com
--> new ONBOARDING_OUTBOUND: Outbound_Filename request-E0000001.txt, Value secret
--> new ONBOARDING_REQUESTS: Employee_ID E0000001, Last_Status 100, Last_Status_DateTime now
--> new PORTAL_LETTER: Letter_ID 1, Site_ID S1, Employee_ID E0000001, Is_New 1, Queued now
--> portal_accounts 7: Employee_Is_Enabled 0 (was 1)

INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, DataValue)
VALUES ('M0000001', 1, 'own'), ('M0000001', 2, 'own'), ('M0000002', 1, 'it''s')
INSERT INTO ZMCriteriaEligibilityReportSearch (ZentraMATCHKey, NumOfDays) VALUES ('M0000001', 9), ('M0000002', 30)
INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) VALUES ('M0000001', 'E0000001', 10), ('M0000002', 'E0000002', 80)
INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number, ColumnKey) VALUES ('M0000001', 1, 70), ('M0000002', 2, 71)
INSERT INTO ZMColumnData (ZentraMATCHKey, Employee_ID, Column_Number, Value) VALUES ('M0000001', 'E0000001', 1, 'own')
INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria)
VALUES ('M0000001', 1, 70, 0, '=', 'own', 0), ('M0000002', 1, 172, 0, '>', '8', 1), ('M0000002', 2, 71, 1, '=', 'b', 0),
       ('M0000002', 3, 70, 0, '=', 'a', 0)

-- another match's criteria and people for her order
EXECUTE InitializeCriteriaWorkTable 'M0000002'
EXECUTE SaveAdvancedCriteria 'M0000002'
EXECUTE QORZM_INSERT_AUDIT_TRAIL 'M0000002', 'Edited'
EXECUTE QOROM_CopyZentraMATCHToOrder 'M0000002', 'O0000001'
--> new WORK_ZMCriteriaAdvance: ZentraMATCHKey M0000002, Sequence 1, Column_ID 172, Condition >, DataValue 8, IsSpecialCriteria 1
--> new WORK_ZMCriteriaAdvance: ZentraMATCHKey M0000002, Sequence 2, Column_ID 71, Group_Number 1, Condition =, DataValue b
--> new WORK_ZMCriteriaAdvance: ZentraMATCHKey M0000002, Sequence 3, Column_ID 70, Condition =, DataValue a
--> new ZMAuditTrail: ZentraMATCHKey M0000002, Change_DateTime now, Change_User BOB, Action_Performed Edited
--> gone ZMColumnData M0000001
--> new ZMColumnMaster: ZentraMATCHKey M0000001, Column_Number 2, ColumnKey 71
--> gone ZMColumnMaster M0000001
--> ZMCriteriaAdvance M0000002: Column_ID 70 (was 172), Condition = (was >), DataValue a (was 8), IsSpecialCriteria 0 (was 1)
--> ZMCriteriaAdvance M0000002: Column_ID 172 (was 71), Group_Number 0 (was 1), Condition > (was =), DataValue 8 (was b),
-->     IsSpecialCriteria 1
--> ZMCriteriaAdvance M0000002: Column_ID 71 (was 70), Group_Number 1, DataValue b (was a)
--> new ZMCriteriaAdvance: ZentraMATCHKey M0000001, Sequence 1, Column_ID 70, Condition =, DataValue a
--> new ZMCriteriaAdvance: ZentraMATCHKey M0000001, Sequence 2, Column_ID 172, Condition >, DataValue 8, IsSpecialCriteria 1
--> new ZMCriteriaAdvance: ZentraMATCHKey M0000001, Sequence 3, Column_ID 71, Group_Number 1, Condition =, DataValue b
--> gone ZMCriteriaAdvance M0000001
--> new ZMCriteriaEligibilityReportSearch: ZentraMATCHKey M0000001, NumOfDays 30
--> gone ZMCriteriaEligibilityReportSearch M0000001
--> new ZMCriteriaQuick: ZentraMATCHKey M0000001, Sequence 1, DataValue it's
--> gone ZMCriteriaQuick M0000001
--> gone ZMCriteriaQuick M0000001
--> new ZMDetail: ZentraMATCHKey M0000001, Employee_ID E0000002, PercentMatch 80
--> gone ZMDetail M0000001

-- a changed employee
UPDATE EmployeeMaster
SET First_Name = 'Anna', Middle_Name = 'B', Last_Name = 'Wed', NickName = 'Nan', Status = '2', Branch_ID = 'SCH', UserOwner = 'ANNA',
    Classification = 'P', Service_Area = 'IN', Specialty = 'GEN', Address1 = 'One', Address2 = 'Two', PostalCode = '60602',
    Phone = '3125550103', MobilePhone = '3125550104', InternetSMTPEmail = 'wed@example.com', Source = 'WLK', Alert_Message = 'Late',
    HotComment = 'Good'
WHERE Employee_ID = 'E0000001'
--> EmployeeMaster E0000001: First_Name Anna (was Ann), Middle_Name B, Last_Name Wed (was Smith), NickName Nan, Status 2 (was 1),
-->     Branch_ID SCH (was CHI), UserOwner ANNA, Classification P, Service_Area IN, Specialty GEN, Address1 One, Address2 Two,
-->     PostalCode 60602, Phone 3125550103, MobilePhone 3125550104, InternetSMTPEmail wed@example.com (was ann@example.com), Source WLK,
-->     Alert_Message Late, HotComment Good, ModifyDatetime now
--> new HISTORY_SYSTEM: Context EM, RecordKey E0000001, Change_DateTime now, Change_User BOB, Changes First Name: Anna (was Ann);
-->     Middle Name: B; Last Name: Wed (was Smith); Nickname: Nan; Status: 2 (was 1); Branch: SCH (was CHI); Owner: ANNA; Classification: P;
-->     Service Area: IN; Specialty: GEN; Address: One; Address 2: Two; Postal Code: 60602; Phone: 3125550103; Mobile Phone: 3125550104;
-->     E-mail: wed@example.com (was ann@example.com); Source: WLK; Alert: Late; Hot List: Good;
--> History 00000001: Employee_Name Wed, Anna (was Smith, Ann)
--> History 00000002: Employee_Name Wed, Anna (was Smith, Ann)
--> History 00000003: Employee_Name Wed, Anna (was Smith, Ann)

-- a changed customer, with his profile
UPDATE CustomerMaster
SET Customer_Name = 'Apex', Legal_Name = 'Apex Inc.', Industry_Code = '2000', Branch_ID = 'SCH', DoNotService = 1,
    InternetSMTPEmail = 'apex@example.com', InternetHTTPWeb = 'apex.example.com', Source = 'WLK'
UPDATE CustomerBillingProfile
SET ProfileDescription = 'All', CreditLimit = 1, CreditStatus = 'H', CreditTerms = 'N30', FinanceChargeAPR = 2, TaxSchedule = 'IL',
    TaxExemptNumber = '3', MarkupRG = 4, MarginRG = 5, UserSales = 'BOB', Is_Hidden = 1, Invoice_Delivery_Method = 'E', ContactName = 'Bo',
    Address1 = 'One', Address2 = 'Two', PostalCode = '60602', InternetSMTPEmail = 'bills@example.com'
--> CustomerBillingProfile B0000001: ProfileDescription All (was Acme), UserSales BOB, Is_Hidden 1, ContactName Bo, Address1 One,
-->     Address2 Two, PostalCode 60602, InternetSMTPEmail bills@example.com, Invoice_Delivery_Method E (was PRT), MarkupRG 4.0,
-->     MarginRG 5.0, TaxSchedule IL, TaxExemptNumber 3, CreditStatus H, CreditTerms N30, CreditLimit 1.0, FinanceChargeAPR 2.0,
-->     ModifyDatetime now
--> CustomerMaster C0000001: Customer_Name Apex (was Acme), Legal_Name Apex Inc., Industry_Code 2000, Branch_ID SCH, DoNotService 1,
-->     InternetSMTPEmail apex@example.com, InternetHTTPWeb apex.example.com, Source WLK, ModifyDatetime now
--> new HISTORY_SYSTEM: Context CM, RecordKey C0000001, Change_DateTime now, Change_User BOB, Changes Name: Apex (was Acme);
-->     Legal Name: Apex Inc.; Industry: 2000; Branch: SCH; Do Not Service: 1 (was 0); E-mail: apex@example.com; Web: apex.example.com;
-->     Source: WLK;
--> new HISTORY_SYSTEM: Context BP, RecordKey C0000001, Change_DateTime now, Change_User BOB, Changes All - Description: All (was Acme);
-->     Credit Limit: 1.00 (was 0.00); Credit Status: H; Credit Terms: N30; Finance Charge: 2.000 (was 0.000); Tax Schedule: IL;
-->     Tax Exempt Number: 3; Markup: 4.0000 (was 0.0000); Margin: 5.0000 (was 0.0000); Sales: BOB; Hidden: 1 (was 0);
-->     Delivery: E (was PRT); Contact: Bo; Address: One; Address 2: Two; Postal Code: 60602; E-mail: bills@example.com;
--> History 00000001: Customer_Name Apex (was Acme)
--> History 00000002: Customer_Name Apex (was Acme)
--> History 00000003: Customer_Name Apex (was Acme)

-- a changed division and contact
UPDATE DivisionMaster
SET Division_Name = 'Dock', BillingProfileKey = NULL, Branch_ID = 'SCH', User_Service = 'BOB', User_Sales = 'ANNA', Is_Hidden = 1,
    Alert_Message = 'Late', Pipeline_Stage = 'PRO', Sales_Level = 'B', Address1 = 'One', Address2 = 'Two', PostalCode = '60602',
    Phone = '3125550105', InternetSMTPEmail = 'dock@example.com'
WHERE Division_ID = 'D0000001'
UPDATE ContactMaster
SET First_Name = 'Bob', Last_Name = 'Long', Title = 'Boss', UserOwner = 'ANNA', Inactive = 1, Phone = '3125550106',
    MobilePhone = '3125550107', InternetSMTPEmail = 'bob@example.com', Address1 = 'One', Address2 = 'Two', PostalCode = '60602'
--> ContactMaster T0000001: First_Name Bob (was Bo), Last_Name Long (was Lee), Title Boss, UserOwner ANNA (was demo), Inactive 1,
-->     Phone 3125550106, MobilePhone 3125550107, InternetSMTPEmail bob@example.com, Address1 One, Address2 Two, PostalCode 60602,
-->     ModifyDatetime now
--> DivisionMaster D0000001: Division_Name Dock (was Plant), Branch_ID SCH (was CHI), User_Service BOB, User_Sales ANNA, Sales_Level B,
-->     Is_Hidden 1, Alert_Message Late, Pipeline_Stage PRO, Address1 One, Address2 Two, PostalCode 60602, Phone 3125550105,
-->     InternetSMTPEmail dock@example.com, ModifyDatetime now
--> new HISTORY_SYSTEM: Context DV, RecordKey D0000001, Change_DateTime now, Change_User BOB, Changes Name: Dock (was Plant);
-->     Branch: SCH (was CHI); Service: BOB; Sales: ANNA; Hidden: 1 (was 0); Alert: Late; Stage: PRO; Sales Level: B; Address: One;
-->     Address 2: Two; Postal Code: 60602; Phone: 3125550105; E-mail: dock@example.com;
--> new HISTORY_SYSTEM: Context CT, RecordKey T0000001, Change_DateTime now, Change_User BOB, Changes First Name: Bob (was Bo);
-->     Last Name: Long (was Lee); Title: Boss; Owner: ANNA (was demo); Inactive: 1 (was 0); Phone: 3125550106; Mobile Phone: 3125550107;
-->     E-mail: bob@example.com; Address: One; Address 2: Two; Postal Code: 60602;
--> History 00000001: Division_Name Dock (was Plant), Contact_Name Bob Long (was Bo Lee)
--> History 00000002: Division_Name Dock (was Plant), Contact_Name Bob Long (was Bo Lee)
--> History 00000003: Division_Name Dock (was Plant)

UPDATE OrderAssignment SET Start_DateTime = '2021-02-01'

-- a changed order and assignment
UPDATE OrderMaster
SET Position_Title = 'Packer', Quantity_Needed = 2, User_Owner = 'ANNA', Start_DateTime = '2021-03-01 08:00',
    End_Estimate_Date = '2079-03-02', Billing_Code = (SELECT MIN(Billing_Code) FROM JobBillCode), RateRGPay = 1, RateRGBill = 2,
    RateOTPay = 3, RateOTBill = 4, RateDTPay = 5, RateDTBill = 6, PurchaseOrder = 'P-1'
WHERE Order_ID = 'O0000001'
UPDATE OrderAssignment
SET OwnerUser = 'ANNA', IsBookedSoft = 1, Start_DateTime = '2021-03-01 08:00', End_Estimate_Date = '2079-03-02', RateRGPay = 1,
    RateRGBill = 2, RateOTPay = 3, RateOTBill = 4, RateDTPay = 5, RateDTBill = 6, Career_Fee = 7, PurchaseOrder = 'P-1'
--> EmployeeMaster E0000001: Assignment_Active_Count 0 (was 1), Assignment_Active_SoftBooked_Count 1, CALC_Estimated_End 2079-03-02,
-->     ModifyDatetime now
--> new HISTORY_SYSTEM: Context OM, RecordKey O0000001, Change_DateTime now, Change_User BOB, Changes Status: 1 (was 2);
--> new HISTORY_SYSTEM: Context OM, RecordKey O0000001, Change_DateTime now, Change_User BOB, Changes Position: Packer; Quantity: 2 (was 1);
-->     Owner: ANNA; Start: 03/01/2021 8:00AM; Estimated End: 03/02/2079; Billing Code: ACCT; Pay Rate: 1.00; Bill Rate: 2.00;
-->     Overtime Pay: 3.00; Overtime Bill: 4.00; Double Time Pay: 5.00; Double Time Bill: 6.00; Purchase Order: P-1;
--> new HISTORY_SYSTEM: Context OA, RecordKey A0000001, Change_DateTime now, Change_User BOB, Changes Owner: ANNA; Soft Booked: 1 (was 0);
-->     Start: 03/01/2021 8:00AM (was 02/01/2021); Estimated End: 03/02/2079; Pay Rate: 1.00 (was 15.00); Bill Rate: 2.00 (was 22.50);
-->     Overtime Pay: 3.00; Overtime Bill: 4.00; Double Time Pay: 5.00; Double Time Bill: 6.00; Career Fee: 7.00; Purchase Order: P-1;
--> OrderAssignment A0000001: OwnerUser ANNA, IsBookedSoft 1, Start_DateTime 2021-03-01 08:00 (was 2021-02-01),
-->     End_Estimate_Date 2079-03-02, RateRGPay 1.0 (was 15.0), RateOTPay 3.0, RateDTPay 5.0, RateRGBill 2.0 (was 22.5), RateOTBill 4.0,
-->     RateDTBill 6.0, Career_Fee 7.0, PurchaseOrder P-1, ModifyDatetime now
--> OrderMaster O0000001: Status 1 (was 2), Position_Title Packer, Quantity_Needed 2 (was 1), User_Owner ANNA,
-->     Start_DateTime 2021-03-01 08:00, End_Estimate_Date 2079-03-02, Billing_Code ACCT, RateRGPay 1.0, RateOTPay 3.0, RateDTPay 5.0,
-->     RateRGBill 2.0, RateOTBill 4.0, RateDTBill 6.0, PurchaseOrder P-1, Quantity_Active_Count 0 (was 1),
-->     Assignment_Active_SoftBooked_Count 1, ModifyDatetime now

-- an ended assignment
UPDATE OrderAssignment SET End_Actual_Date = '2021-03-01', End_Actual_Reason = 'CAN'
--> EmployeeMaster E0000001: Assignment_Active_SoftBooked_Count 0 (was 1), CALC_Estimated_End  (was 2079-03-02), ModifyDatetime now
--> new HISTORY_SYSTEM: Context OA, RecordKey A0000001, Change_DateTime now, Change_User BOB, Changes Actual End: 03/01/2021;
-->     End Reason: CAN;
--> OrderAssignment A0000001: End_Actual_Date 2021-03-01, End_Actual_Reason CAN, ModifyDatetime now
--> OrderMaster O0000001: Assignment_Active_SoftBooked_Count 0 (was 1), ModifyDatetime now

INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('T0000002', 'D0000002', 'Di', 'Ray')
INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000003', 'D0000002')
INSERT INTO History (History_ID, Contact_ID, Order_ID, Employee_ID)
VALUES ('H0000001', 'T0000002', NULL, NULL), ('H0000002', 'T0000002', 'O0000003', NULL), ('H0000003', NULL, NULL, 'E0000002'),
       ('H0000004', 'T0000001', NULL, 'E0000002')
INSERT INTO Planner (PlannerKey, ContactKey, EmployeeKey, EventCode)
VALUES ('P0000002', 'T0000002', NULL, 'PC'), ('P0000003', 'T0000001', 'E0000002', 'PC'), ('P0000004', 'T0000001', NULL, 'PF')

-- who has gone
EXECUTE DELETE_CONTACT 'T0000002'
EXECUTE DELETE_EMPLOYEE 'E0000002'
EXECUTE DELETE_ORDER 'O0000003'
EXECUTE DELETE_DIVISION 'D0000002'
EXECUTE DELETE_PLANNER 'P0000004'
--> gone ContactMaster T0000002
--> gone DivisionMaster D0000002
--> gone EMPLOYEESKILL_DAXTRA 1
--> gone EmployeeEducation 00000001
--> gone EmployeeMaster E0000002
--> gone EmployeePastEmployer 00000001
--> gone EmployeeServiceArea E0000002
--> gone EmployeeSkill E0000002
--> History H0000004: Employee_ID  (was E0000002), Employee_Name  (was Fox, Cy)
--> gone History H0000001
--> gone History H0000002
--> gone History H0000003
--> gone OrderMaster O0000003
--> gone Planner P0000002
--> gone Planner P0000003
--> gone Resume E0000002
--> gone ZMDetail M0000002
--> gone ZMDetail M0000001

INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Bell')
INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription) VALUES ('B0000002', 'C0000002', 'Bell')
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000003', 'C0000002', 'Yard')
INSERT INTO Planner (PlannerKey, DivisionKey, CustomerKey, EventCode, IsCompleted)
VALUES ('P0000005', NULL, 'C0000002', 'PC', 1), ('P0000006', 'D0000003', 'C0000002', 'PC', 1)
INSERT INTO History (History_ID, Customer_ID, Division_ID) VALUES ('H0000005', 'C0000002', NULL), ('H0000006', 'C0000002', 'D0000003')
UPDATE DivisionMaster SET Customer_ID = 'C0000001' WHERE Division_ID = 'D0000003'

-- a customer whose division has moved away, with its past
EXECUTE DELETE_CUSTOMER 'C0000002'
--> gone CustomerBillingProfile B0000002
--> gone CustomerMaster C0000002
--> History H0000006: Customer_ID C0000001 (was C0000002), Customer_Name Apex (was Bell)
--> gone History H0000005
--> Planner P0000006: CustomerKey C0000001 (was C0000002)
--> gone Planner P0000005

INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000009', 'D0000001')
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A0000009', 'O0000009', 'E0000001')
INSERT INTO History (History_ID, Event, Assignment_ID, Employee_ID, Comment) VALUES ('H0000009', 'PC', 'A0000009', 'E0000001', 'Was late')

-- an offer that she accepts, beside what else is told of her assignment
EXECUTE ZentraMatchAssignResponse 'O0000009', 'E0000001', 1, '2021-03-01', '', 'Gladly'
--> new History: History_ID 00000004, Event AO, Event_Additional Accepted, Comment Gladly, Actual_DateTime now, Actual_User BOB,
-->     AutoPlanningStatus NO, Employee_ID E0000001, Customer_ID C0000001, Division_ID D0000001, Order_ID O0000009, Assignment_ID A0000009,
-->     Employee_Name Wed, Anna, Customer_Name Apex, Division_Name Dock, CreateDatetime now, ModifyDatetime now

UPDATE OrderAssignment SET InvoiceField01Data = 'one', InvoiceField02Data = 'two', InvoiceField03Data = 'three', PurchaseOrder = 'PO'
WHERE Assignment_ID = 'A0000009'

-- an order that goes on in another division of its customer
UPDATE OrderMaster SET Division_ID = 'D0000003' WHERE Order_ID = 'O0000009'
--> EmployeeMaster E0000001: ModifyDatetime now
--> new HISTORY_SYSTEM: Context OM, RecordKey O0000009, Change_DateTime now, Change_User BOB, Changes Division: D0000003 (was D0000001);
--> OrderAssignment A0000009: Division_ID D0000003 (was D0000001), ModifyDatetime now
--> OrderMaster O0000009: Division_ID D0000003 (was D0000001), BillingProfileKey B0000001, TaxSchedule IL, ModifyDatetime now

INSERT INTO IO_Skill (Code, Description) VALUES ('Z2', 'Typing')
INSERT INTO SKILLS_DAXTRA_SKILLS (Daxtra_Code, Skill_ID, Mapping_Status, Create_Timestamp)
VALUES ('typing', 'Z1', 'T', GETDATE()), ('typing', 'Z2', 'T', GETDATE()), ('clerk', 'Z2', 'T', GETDATE()), ('clerk', 'Z1', 'M', GETDATE() - 61),
       ('baker', 'Z1', 'T', GETDATE() - 61)

-- what he makes of the skills that resumes are read as; a proposal of two months ago goes by itself
EXECUTE VORIC_SKILL_MAP_UPDATE 'typing', 'Z2', 'M', 'ANNA'
EXECUTE VORIC_SKILL_MAP_DELETE 'typing', 'Z1', 'T'
EXECUTE VORIC_SKILL_MAP_DELETE 'clerk', 'Z2', 'M'
EXECUTE VORIC_SKILL_MAP_SELECT 'T'
--> SKILLS_DAXTRA_SKILLS typing: Mapping_Status M (was T), Create_User ANNA
--> gone SKILLS_DAXTRA_SKILLS typing
--> gone SKILLS_DAXTRA_SKILLS baker

INSERT INTO WEB_TIMECARD (Source, AssignmentKey, WeekEnding, Status)
VALUES ('W', 'A0000009', '2021-03-07', '0'), ('W', 'A0000009', '2021-03-14', 'R'), ('T', 'A0000009', '2021-03-21', '0')

-- time cards that he lets go to the supervisors
EXECUTE portal_ee_timecard_notify 'APP'
--> WEB_TIMECARD 1: Status P, NotifyType APP

-- and returned ones that can be edited again
EXECUTE portal_ee_timecard_notify 'REJ'
--> WEB_TIMECARD 2: Status 0 (was R), NotifyType REJ
