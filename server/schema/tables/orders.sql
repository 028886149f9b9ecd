-- Orders, assignments and their evaluations; billing codes and workers' compensation.

CREATE TABLE JobBillCode (
    Billing_Code        varchar(4)    NOT NULL PRIMARY KEY,
    Billing_Description varchar(30),
    Job_Description     varchar(4096),
    IsVisible           bit           NOT NULL DEFAULT 1,
    Service_Area        varchar(15)
)
GO

CREATE TABLE WCPolicy (
    WCPolicyKey      varchar(20) NOT NULL PRIMARY KEY,
    DescriptionShort varchar(50),
    IsVisible        bit         NOT NULL DEFAULT 1,
    PolicyNumber     varchar(50),
    AgentName        varchar(50),
    Phone            varchar(20),
    PhoneExtension   varchar(5),
    Address1         varchar(50),
    Address2         varchar(50),
    PostalCode       varchar(6),
    PostalCodePlus   varchar(4),
    GeoLocationKey   int,
    VertexGeoCode    varchar(15),
    VertexFIPSCode   varchar(15),
    Facsimile        varchar(20)
)
GO

CREATE TABLE WCRate (
    WCPolicyKey          varchar(20)    NOT NULL,
    WCCode               varchar(10)    NOT NULL,
    DescriptionShort     varchar(50),
    IsVisible            bit            NOT NULL DEFAULT 1,
    CalculationState     varchar(2),
    CalculationMethod    int,
    CalculationAmount    money,
    CalculationUnit      decimal(19, 4),
    CalculationPercent   decimal(19, 4),
    CalculationOvertime  int,
    CalculationWageLimit money,
    PRIMARY KEY (WCPolicyKey, WCCode)
)
GO

CREATE TABLE WCCode (
    WCCode        varchar(10) NOT NULL PRIMARY KEY,
    Description50 varchar(50),
    IsVisible     bit         NOT NULL DEFAULT 1
)
GO

CREATE TABLE JobBillRate (
    Billing_Code varchar(4)    NOT NULL REFERENCES JobBillCode ON DELETE CASCADE,
    Branch_ID    varchar(6)    NOT NULL REFERENCES CFG_BranchProfile ON DELETE CASCADE,

    Pay_Rate_A   money,
    Pay_Rate_B   money,
    Pay_Rate_C   money,
    Bill_Rate_A  money,
    Bill_Rate_B  money,
    Bill_Rate_C  money,

    WCPolicyKey  varchar(20),
    WCCode       varchar(10),
    IsCareer     bit           NOT NULL DEFAULT 0,

    MarkupRG     decimal(9, 4),
    MarkupOT     decimal(9, 4),
    MarkupDT     decimal(9, 4),
    MarginRG     decimal(9, 4),
    MarginOT     decimal(9, 4),
    MarginDT     decimal(9, 4),
    MarginWARN   decimal(9, 4),
    IsVisible    bit           NOT NULL DEFAULT 1,
    PRIMARY KEY (Billing_Code, Branch_ID)
)
GO

CREATE TABLE OrderMaster (
    Order_ID                           char(8)       NOT NULL PRIMARY KEY,
    OrderType                          char(1)       NOT NULL DEFAULT 'T',
    Customer_ID                        char(8)       REFERENCES CustomerMaster,
    Division_ID                        char(8)       REFERENCES DivisionMaster,
    Branch_ID                          varchar(6)    REFERENCES CFG_BranchProfile,
    BillingProfileKey                  char(8)       REFERENCES CustomerBillingProfile,
    Status                             varchar(15)   DEFAULT '1',
    Position_Title                     varchar(50),
    Client_Job_Title                   varchar(50),
    Job_Description                    varchar(5000),
    Quantity_Needed                    int           DEFAULT 1,
    Order_Reason                       varchar(15),
    Sales_Type                         varchar(15),
    IsJobLibrary                       bit           NOT NULL DEFAULT 0,

    User_Taken                         varchar(36),
    User_Owner                         varchar(36),
    Taken_DateTime                     datetime,
    TakenContactKey                    char(8)       REFERENCES ContactMaster,
    TakenComment                       varchar(75),
    StartContactKey                    char(8)       REFERENCES ContactMaster,
    StartComment                       varchar(75),
    SupervisorContactKey               char(8)       REFERENCES ContactMaster,
    SupervisorComment                  varchar(75),
    Supplement_ID                      char(8)       REFERENCES WorksiteSupplement,
    Worksite_Comment                   varchar(254),
    Essential_Functions                varchar(254),
    Processing_Comment                 varchar(254),

    Start_DateTime                     datetime,
    End_Estimate_Date                  datetime,
    End_Estimate_Comment               varchar(255),
    Schedule                           varchar(50),
    Schedule_Weekly_Hours              decimal(9, 2) DEFAULT 40,
    ScheduleHoursTotal                 decimal(9, 2),
    Minumum_Hours_Waived               bit           NOT NULL DEFAULT 0,
    End_Actual_Date                    datetime,
    End_Actual_Reason                  varchar(15),
    End_Actual_Comment                 varchar(254),

    Billing_Code                       varchar(4)    REFERENCES JobBillCode,
    RateRGPay                          money,
    RateOTPay                          money,
    RateDTPay                          money,
    RateRGBill                         money,
    RateOTBill                         money,
    RateDTBill                         money,
    TempToHire_Billing                 money,
    Career_Fee                         money,
    Lower_SalaryRange                  money,
    Upper_SalaryRange                  money,
    ACAFee_Amount                      money         DEFAULT 0,
    ACAFee_IsPercentOrAmount           char(1)       DEFAULT 'A',
    CommissionUser                     varchar(36),
    CommissionPlan                     varchar(15),
    PurchaseOrder                      varchar(50),
    InvoiceField01Data                 varchar(15),
    InvoiceField02Data                 varchar(15),
    InvoiceField03Data                 varchar(15),
    TaxSchedule                        varchar(15),
    WCState                            varchar(20),
    WCCode                             varchar(10),
    UCState                            varchar(2),
    LocalTaxCode                       varchar(10),
    Method_Payment                     varchar(15),

    Service_Area                       varchar(15),
    Specialty                          varchar(50),
    Industry_Code                      varchar(4),
    DOT_Code                           varchar(9),
    SOC_Code                           varchar(9),
    Confidence                         varchar(15),
    Years_Experience                   int,
    PlacementTemporary                 bit           NOT NULL DEFAULT 0,
    PlacementContract                  bit           NOT NULL DEFAULT 0,
    PlacementTemporaryToHire           bit           NOT NULL DEFAULT 0,
    PlacementCareer                    bit           NOT NULL DEFAULT 0,
    PlacementOther                     bit           NOT NULL DEFAULT 0,
    PlacementComment                   varchar(75),
    Pipeline_Stage                     varchar(15),
    Pipeline_Probability               int           DEFAULT 0,
    Performance_Call_Frequency         varchar(15),
    EngageLetterSigned                 bit           NOT NULL DEFAULT 0,

    WebIsPublished                     bit           NOT NULL DEFAULT 0,
    WebPublishDate                     datetime,
    WebPublishDescription              varchar(4096),
    WebSMTPEmailReply                  varchar(75),
    Linqo_Posting_Begin_Date           datetime,
    Linqo_Posting_End_Date             datetime,
    Linqo_Posting_Title                varchar(50),
    Linqo_Posting_Rate_From            money,
    Linqo_Posting_Rate_To              money,
    Linqo_Posting_Reply_To             varchar(36),
    Linqo_Posting_Status               char(1),

    DF_PostToCareerBuilder             bit           NOT NULL DEFAULT 0,
    DF_PostToDice                      bit           NOT NULL DEFAULT 0,
    DF_PostToMonster                   bit           NOT NULL DEFAULT 0,
    DF_PostToHotJobs                   bit           NOT NULL DEFAULT 0,
    DF_JobPublishCreateDate            datetime,
    DF_JobPublishLastUpdated           datetime,
    DF_JobPublishInactivateDate        datetime,
    DF_JobAutoExpireDate               datetime,
    DF_JobExperience                   varchar(4096),
    DF_JobRelocate                     bit           NOT NULL DEFAULT 0,
    DF_JobSponsorship                  bit           NOT NULL DEFAULT 0,
    DF_JobEmployType                   varchar(10)   DEFAULT '1',
    DF_JobCategory                     varchar(10),
    DF_JobSubCategory                  varchar(10),
    DF_JobEducation                    varchar(10),
    DF_JobYearsExperience              varchar(10),
    DF_JobTravel                       varchar(10),

    QX4IsExpenseAllowed                bit           NOT NULL DEFAULT 0,
    QX4ApproverSMTP                    varchar(75),
    QX4GroupID                         int,
    BridgePathLinkage                  varchar(50),
    VMS_ID                             varchar(20),
    TempBuddyId                        int           DEFAULT 0,
    UserDefined1                       varchar(50),
    UserDefined2                       varchar(50),
    UserDefined3                       varchar(50),

    ApprovalPending                    datetime,
    ApprovalPendingType                varchar(36),
    Quantity_Active_Count              int           DEFAULT 0,
    Assignment_Active_SoftBooked_Count int           DEFAULT 0,

    CreateDatetime                     datetime      DEFAULT GETDATE(),
    CreateUser                         varchar(36)   DEFAULT dbo.LoginUser(),
    ModifyDatetime                     datetime      DEFAULT GETDATE()
)
GO

CREATE TABLE OrderCareer (
    Order_ID                 char(8)       NOT NULL PRIMARY KEY REFERENCES OrderMaster ON DELETE CASCADE,
    AdditionalCompensation   money,
    OpenedSince              datetime,

    TakenContactFacsimile    varchar(20),
    TakenContactEmail        varchar(75),
    RequiredSpecifications   varchar(4096),
    OtherSpecifications      varchar(254),
    SizzleComments           varchar(254),
    RelocationComment        varchar(254),
    WillRelocate             bit           NOT NULL DEFAULT 0,
    IsCoopOrder              bit           NOT NULL DEFAULT 0,
    PersonalityPreferred     varchar(50),
    SpecialOrderInstructions varchar(254),
    OrderSource              varchar(15),

    InvoiceIsApproved        bit           NOT NULL DEFAULT 0,
    InvoicePrintDate         datetime,
    InvoiceDYNInvcNmbr       varchar(20),

    Employee_ID              char(8)       REFERENCES EmployeeMaster,
    StartDate                datetime,
    SalaryAccepted           money,
    ActualFee                money,

    Recruiter1               varchar(36),
    Recruiter2               varchar(36),
    Sales1                   varchar(36),
    Sales2                   varchar(36),
    Recruit1Branch           varchar(6),
    Recruit2Branch           varchar(6),
    Sales1Branch             varchar(6),
    Sales2Branch             varchar(6),
    Recruit1Pct              decimal(6, 3),
    Recruit2Pct              decimal(6, 3),
    Sales1Pct                decimal(6, 3),
    Sales2Pct                decimal(6, 3),
    IsCommApproved           bit           NOT NULL DEFAULT 0,
    PlacementFee             decimal(9, 3),
    InvoiceDate              datetime,
    InvoiceReference         varchar(10),
    InvoiceAmount            money,

    VendorKey                char(8)       REFERENCES VendorAffiliated,
    VendorFee                money
)
GO

CREATE TABLE OrderCareerSupplement (
    Order_ID                     char(8)      NOT NULL PRIMARY KEY REFERENCES OrderMaster ON DELETE CASCADE,
    Fee_Schedule                 varchar(15),
    Guarantee                    varchar(15),
    Fee_Schedule_Sent            datetime,
    Fee_Schedule_Signed          datetime,
    ResumeTo_Contact_ID          char(8),
    Interview1_Contact_Name      varchar(50),
    Interview2_Contact_Name      varchar(50),
    Interview3_Contact_Name      varchar(50),
    Interview1_Contact_Phone     varchar(20),
    Interview2_Contact_Phone     varchar(20),
    Interview3_Contact_Phone     varchar(20),
    Interview1_Contact_Extension varchar(5),
    Interview2_Contact_Extension varchar(5),
    Interview3_Contact_Extension varchar(5),
    ReferenceCheckBy             varchar(15),
    Extend_Offer                 varchar(15),
    Hire_Process_Comment         varchar(254),
    Companies_Recruit_From       varchar(254),
    Companies_Not_Recruit_From   varchar(254),
    Other_Recruiters_Used        varchar(50),
    Typical_First_Review         varchar(50),
    Typical_Percent_Increase     varchar(50),
    Advancement_Comments         varchar(254),
    Division_ID                  char(8)
)
GO

CREATE TABLE OrderSpecialty (
    OrderKey      char(8)     NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    SpecialtyCode varchar(15) NOT NULL,
    Years         int,
    PRIMARY KEY (OrderKey, SpecialtyCode)
)
GO

CREATE TABLE OrderSkill (
    Order_ID              char(8)      NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    Skill_ID              varchar(9)   NOT NULL,
    Years_Experience      int,
    Actual_Job_Experience bit          NOT NULL DEFAULT 0,
    Confidence            varchar(15),
    Comment               varchar(max),
    PRIMARY KEY (Order_ID, Skill_ID)
)
GO

CREATE TABLE OrderMasterAssignmentRequirements (
    Order_ID               char(8)      NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    Assignment_Requirement varchar(9)   NOT NULL,
    Comment                varchar(254),
    PRIMARY KEY (Order_ID, Assignment_Requirement)
)
GO

CREATE TABLE OrderMasterPayCodes (
    Order_ID  char(8)    NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    PayCode   varchar(6) NOT NULL,
    SortOrder int,
    RatePay   money,
    RateBill  money,
    PRIMARY KEY (Order_ID, PayCode)
)
GO

CREATE TABLE ORDER_SCHEDULE (
    Order_ID         char(8)  NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    Start_Date       datetime NOT NULL,
    Start_DateTime   datetime,
    Duration_Minutes int,
    Quantity_Needed  int,
    PRIMARY KEY (Order_ID, Start_Date)
)
GO

CREATE TABLE OrderAssignment (
    Assignment_ID             char(8)       NOT NULL PRIMARY KEY,
    AssignmentNumber          int,
    Order_ID                  char(8)       NOT NULL REFERENCES OrderMaster,
    Employee_ID               char(8)       NOT NULL REFERENCES EmployeeMaster,
    Customer_ID               char(8)       REFERENCES CustomerMaster,
    Division_ID               char(8)       REFERENCES DivisionMaster,
    OwnerUser                 varchar(36),
    IsBookedSoft              bit           NOT NULL DEFAULT 0,
    IsOffered                 bit           NOT NULL DEFAULT 0, -- made for the calendar of an offer that isn't accepted yet
    DNSBCode                  int           DEFAULT 0,

    Start_DateTime            datetime,
    End_Estimate_Date         datetime,
    End_Estimate_Comment      varchar(255),
    End_Actual_Date           datetime,
    End_Actual_Reason         varchar(15),
    End_Actual_Comment        varchar(254),
    Schedule                  varchar(50),
    Schedule_Weekly_Hours     decimal(9, 2),
    ScheduleHoursTotal        decimal(9, 2),

    RateRGPay                 money,
    RateOTPay                 money,
    RateDTPay                 money,
    RateRGBill                money,
    RateOTBill                money,
    RateDTBill                money,
    TempToHire_Billing        money,
    Career_Fee                money,
    ACAFee_Amount             money         DEFAULT 0,
    ACAFee_IsPercentOrAmount  char(1)       DEFAULT 'A',
    PurchaseOrder             varchar(50),
    InvoiceField01Data        varchar(15),
    InvoiceField02Data        varchar(15),
    InvoiceField03Data        varchar(15),

    EmployeeTaxState          varchar(2),
    EmployeeTaxLocal          varchar(10),
    ClassCode                 varchar(50),
    SOC_Code                  varchar(9),

    VendorKey                 char(8)       REFERENCES VendorAffiliated,
    RateRGVendor              money,
    RateOTVendor              money,
    RateDTVendor              money,
    VendorChargeRateREG       money,
    VendorChargeRateOT        money,

    CommissionUser            varchar(36),
    CommissionPlan            varchar(15),
    Recruiter1                varchar(36),
    Recruit1Branch            varchar(6),
    Recruit1Pct               decimal(6, 3),
    Recruiter2                varchar(36),
    Recruit2Branch            varchar(6),
    Recruit2Pct               decimal(6, 3),
    Sales1                    varchar(36),
    Sales1Branch              varchar(6),
    Sales1Pct                 decimal(6, 3),
    Sales2                    varchar(36),
    Sales2Branch              varchar(6),
    Sales2Pct                 decimal(6, 3),
    IsCommApproved            bit           NOT NULL DEFAULT 0,

    CreateDatetime            datetime      DEFAULT GETDATE(),
    CreateUser                varchar(36)   DEFAULT dbo.LoginUser(),
    ModifyDatetime            datetime      DEFAULT GETDATE(),
    TempBuddyId               int           DEFAULT 0,

    UserDefined1              varchar(50),
    UserDefined2              varchar(50),
    UserDefined3              varchar(50),

    RAVL_Merit_Printed        datetime,
    RAVL_Satisfaction_Printed datetime
)
GO

CREATE TABLE OrderAssignmentPayCodes (
    Assignment_ID char(8)    NOT NULL,
    Order_ID      char(8)    NOT NULL,
    PayCode       varchar(6) NOT NULL,
    SortOrder     int,
    RatePay       money,
    RateBill      money,
    VendorPay     money,
    PRIMARY KEY (Assignment_ID, Order_ID, PayCode)
)
GO

CREATE TABLE ORDER_ASSIGNMENT_SCHEDULE (
    Order_ID       char(8)  NOT NULL,
    Start_DateTime datetime NOT NULL,
    Assignment_ID  char(8)  NOT NULL REFERENCES OrderAssignment ON DELETE CASCADE,
    PRIMARY KEY (Order_ID, Start_DateTime, Assignment_ID)
)
GO

CREATE TABLE RAVL_AssignmentMerit (
    Merit_ID               char(8)      NOT NULL PRIMARY KEY,
    Creation               varchar(60)  DEFAULT (CONVERT(varchar(10), GETDATE(), 101) + ' ' + CONVERT(varchar(8), GETDATE(), 108) + ' ' + dbo.LoginUser()),
    Order_ID               char(8),
    Employee_ID            char(8),
    Division_ID            char(8),
    Assignment_ID          char(8)      NOT NULL REFERENCES OrderAssignment ON DELETE CASCADE,

    Date_Sent              datetime,
    Appraisal_Date         datetime,
    Score                  int,

    Custom_Code_1          int,
    Custom_Code_2          int,
    Custom_Code_3          int,
    Custom_Code_4          int,
    Custom_Code_5          int,
    Custom_Code_6          int,
    Custom_Code_7          int,
    Custom_Code_8          int,
    Custom_Code_9          int,
    Custom_Code_10         int,
    Custom_Code_11         int,
    Custom_Code_12         int,
    Custom_Code_13         int,
    Custom_Code_14         int,
    Custom_Code_15         int,
    Custom_Code_16         int,
    Custom_Code_17         int,
    Custom_Code_18         int,
    Custom_Code_19         int,
    Custom_Code_20         int,
    Custom_Code_21         int,
    Custom_Code_22         int,
    Custom_Code_23         int,

    Quality                int,
    Dependability          int,
    Attendance             int,
    Cooperation            int,
    Productivity           int,
    Initiative             int,
    Personality            int,

    Qualified_Match        bit          NOT NULL DEFAULT 0,
    Strength               varchar(max),
    Weakness               varchar(max),
    Appraisal_Contact_Name varchar(50),
    Customer_ID            char(8)
)
GO

CREATE TABLE RAVL_EmployeeSatisfaction (
    Satisfaction_ID        char(8)      NOT NULL PRIMARY KEY,
    Creation               varchar(60)  DEFAULT (CONVERT(varchar(10), GETDATE(), 101) + ' ' + CONVERT(varchar(8), GETDATE(), 108) + ' ' + dbo.LoginUser()),
    Order_ID               char(8),
    Employee_ID            char(8),
    Division_ID            char(8),
    Assignment_ID          char(8)      NOT NULL REFERENCES OrderAssignment ON DELETE CASCADE,

    Date_Sent              datetime,
    Appraisal_Date         datetime,
    Score                  int,

    Custom_Code_1          int,
    Custom_Code_2          int,
    Custom_Code_3          int,
    Custom_Code_4          int,
    Custom_Code_5          int,
    Custom_Code_6          int,
    Custom_Code_7          int,
    Custom_Code_8          int,
    Custom_Code_9          int,
    Custom_Code_10         int,
    Custom_Code_11         int,
    Custom_Code_12         int,
    Custom_Code_13         int,
    Custom_Code_14         int,
    Custom_Code_15         int,
    Custom_Code_16         int,
    Custom_Code_17         int,
    Custom_Code_18         int,
    Custom_Code_19         int,
    Custom_Code_20         int,
    Custom_Code_21         int,
    Custom_Code_22         int,
    Custom_Code_23         int,

    Staff_Courtesy         int,
    Assignment_Description int,
    Working_Conditions     int,
    PayCheck               int,
    Performance_FollowUp   int,
    Skill_Usage            int,
    Overall_Satisfaction   int,

    Recommend              bit          NOT NULL DEFAULT 0,
    Improve_Service        varchar(max),
    Improve_Customer       varchar(max),
    Customer_ID            char(8)
)
GO

CREATE TABLE ResumeStatus (
    InternalID     int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    EmployeeKey    char(8)            NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    OrderKey       char(8),
    Status         varchar(15),
    ModifyDatetime datetime           DEFAULT GETDATE(),
    ContactKey     char(8),
    CreateDatetime datetime           DEFAULT GETDATE(),
    CreateUser     varchar(36)        DEFAULT dbo.LoginUser(),
    ModifyUser     varchar(36)
)
GO

CREATE TABLE OrderSearches (
    SearchKey         char(8)     NOT NULL PRIMARY KEY,
    SearchDescription varchar(50),
    UserKey           varchar(36),
    Branch_ID         varchar(6)
)
GO

CREATE TABLE OrderSearchCriteria (
    SearchKey     char(8)      NOT NULL REFERENCES OrderSearches ON DELETE CASCADE,
    Sequence      int          NOT NULL,
    Column_ID     int,
    Criteria_Type char(1),
    Group_Number  int,
    Condition     varchar(50),
    DataValue     varchar(max),
    PRIMARY KEY (SearchKey, Sequence)
)
GO

CREATE TABLE OrderSearchResults (
    SearchKey char(8) NOT NULL REFERENCES OrderSearches ON DELETE CASCADE,
    OrderKey  char(8) NOT NULL,
    PRIMARY KEY (SearchKey, OrderKey)
)
GO

CREATE TABLE OSColumn (
    ColumnKey       int          NOT NULL PRIMARY KEY,
    Category        varchar(50),
    Label           varchar(50),
    SearchColumn    varchar(255),
    SearchTable     varchar(255),
    SearchClause    varchar(max),
    SearchDataType  varchar(50),
    LookupTable     varchar(50),
    JoinClause      varchar(max),
    SortOrder       int,
    IsVisible       bit          NOT NULL DEFAULT 0,
    IsBetweenDriven bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE OSToLabel (
    ColumnKey  int         NOT NULL PRIMARY KEY,
    ScreenName varchar(50),
    FieldName  varchar(50)
)
GO

-- Days that only a match looks for.
CREATE TABLE ZM_CUSTOM_SCHEDULE (
    Order_ID         char(8)  NOT NULL,
    Start_Date       datetime NOT NULL,
    Start_DateTime   datetime,
    Duration_Minutes int,
    PRIMARY KEY (Order_ID, Start_Date)
)
GO

-- Assignments that the forecasting program shall know.
CREATE TABLE PROGNOS_ASSIGNMENT (
    Assignment_ID char(8)     NOT NULL PRIMARY KEY REFERENCES OrderAssignment ON DELETE CASCADE,
    CompanyKey    varchar(10) NOT NULL,
    Exported      datetime    NOT NULL DEFAULT GETDATE()
)
GO
