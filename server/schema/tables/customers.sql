-- Customers, their billing profiles, divisions and contacts; vendors and banks.

CREATE TABLE BankMaster (
    Bank_RTN       varchar(9)  NOT NULL PRIMARY KEY,
    Creation       varchar(60) DEFAULT (CONVERT(varchar(10), GETDATE(), 101) + ' ' + CONVERT(varchar(8), GETDATE(), 108) + ' ' + dbo.LoginUser()),
    Bank_Name      varchar(50) NOT NULL,
    Address1       varchar(50),
    Address2       varchar(50),
    PostalCode     varchar(6),
    PostalCodePlus varchar(4),
    GeoLocationKey int         DEFAULT 0,
    Phone          varchar(20),
    Facsimile      varchar(20)
)
GO

CREATE TABLE CustomerMaster (
    Customer_ID             char(8)      NOT NULL PRIMARY KEY,
    Customer_Name           varchar(50)  NOT NULL,
    Legal_Name              varchar(50),
    Business_Entity         varchar(15),
    Industry_Code           varchar(4),
    Workforce_Size          varchar(15),
    Year_Established        varchar(4),
    Branch_ID               varchar(6),
    DoNotService            bit          NOT NULL DEFAULT 0,

    InternetSMTPEmail       varchar(75),
    Email_2                 varchar(75),
    InternetHTTPWeb         varchar(100),

    Source                  varchar(15),
    SourceDate              datetime,
    SourceComment           varchar(50),
    ActualSalesVolume       varchar(50),
    Primary_SIC_Description varchar(50),

    UserDefined1            varchar(50),
    UserDefined2            varchar(50),
    UserDefined3            varchar(50),
    UserDefined4            varchar(75),
    UserDefined5            varchar(75),
    UserDefined4Label       varchar(15),
    UserDefined5Label       varchar(15),
    TempBuddyId             int          DEFAULT 0,

    CreateDatetime          datetime     DEFAULT GETDATE(),
    CreateUser              varchar(36)  DEFAULT dbo.LoginUser(),
    ModifyDatetime          datetime     DEFAULT GETDATE()
)
GO

CREATE TABLE CustomerBillingProfile (
    BillingProfileKey        char(8)       NOT NULL PRIMARY KEY,
    CustomerKey              char(8)       NOT NULL REFERENCES CustomerMaster,
    ProfileDescription       varchar(50)   NOT NULL,
    ProfitCenterKey          varchar(6)    REFERENCES CFG_BranchProfile,
    PRTaxGroupKey            varchar(15),
    UserSales                varchar(36),
    Is_Hidden                bit           NOT NULL DEFAULT 0,

    ContactName              varchar(50),
    Address1                 varchar(30),
    Address2                 varchar(30),
    PostalCode               varchar(6),
    PostalCodePlus           varchar(4),
    GeoLocationKey           int           DEFAULT 0,
    City                     varchar(50),
    StateCode                varchar(2),
    County                   varchar(10),
    Country                  varchar(10),
    Phone                    varchar(20),
    Facsimile                varchar(20),
    InternetSMTPEmail        varchar(75),
    InternetHTTPWeb          varchar(100),

    Invoice_Delivery_Method  varchar(3)    DEFAULT 'PRT',
    Email_Template_Key       int,
    InvoiceFormat            varchar(15),
    InvoiceHandlingCode      varchar(15),
    InvoiceHandlingComment   varchar(254),
    InvoiceCopies            smallint      DEFAULT 0,
    InvoiceSortField1        varchar(15)   DEFAULT 'WE',
    InvoiceSortField2        varchar(15),
    InvoiceSortField3        varchar(15),
    InvoiceIsOneTemp         bit           NOT NULL DEFAULT 0,
    InvoiceIsSeparateWE      bit           NOT NULL DEFAULT 0,
    InvoiceIsTimeAttach      bit           NOT NULL DEFAULT 0,
    PurchaseOrder            varchar(50),
    PurchaseOrderRequired    bit           NOT NULL DEFAULT 0,
    PurchaseOrderBreak       bit           NOT NULL DEFAULT 0,

    InvoiceField01Label      varchar(15),
    InvoiceField01Data       varchar(15),
    InvoiceField01Required   bit           NOT NULL DEFAULT 0,
    InvoiceField01Break      bit           NOT NULL DEFAULT 0,
    InvoiceField02Label      varchar(15),
    InvoiceField02Data       varchar(15),
    InvoiceField02Required   bit           NOT NULL DEFAULT 0,
    InvoiceField02Break      bit           NOT NULL DEFAULT 0,
    InvoiceField03Label      varchar(15),
    InvoiceField03Data       varchar(15),
    InvoiceField03Required   bit           NOT NULL DEFAULT 0,
    InvoiceField03Break      bit           NOT NULL DEFAULT 0,
    StatementName            varchar(30),
    StatementCycle           varchar(15),

    MarkupRG                 decimal(9, 4) DEFAULT 0,
    MarkupOT                 decimal(9, 4) DEFAULT 0,
    MarkupDT                 decimal(9, 4) DEFAULT 0,
    MarkupComment            varchar(50),
    MarkupIsEnforced         bit           NOT NULL DEFAULT 0,
    MarginRG                 decimal(9, 4) DEFAULT 0,
    MarginOT                 decimal(9, 4) DEFAULT 0,
    MarginDT                 decimal(9, 4) DEFAULT 0,
    MarginComment            varchar(50),
    MarginIsEnforced         bit           NOT NULL DEFAULT 0,
    ACAFee_Amount            money         DEFAULT 0,
    ACAFee_IsPercentOrAmount char(1)       DEFAULT 'A',
    TaxSchedule              varchar(15),
    TaxRegistrationNumber    varchar(25),
    TaxExemptNumber          varchar(25),
    OverrideWCState          varchar(20),
    OverrideWC               varchar(10),

    CreditStatus             varchar(15),
    CreditTerms              varchar(20),
    CreditLimit              money         DEFAULT 0,
    FinanceChargeAPR         decimal(9, 3) DEFAULT 0,
    CreditCheckComment       varchar(254),
    BankRTN                  varchar(9),
    BankAccountNumber        varchar(17),
    BankAccountType          varchar(15),
    BankAccountOpenMonthYear varchar(10),
    BankContactName          varchar(50),
    DunnRating               varchar(15),
    DunnPaydex               varchar(15),
    DunnIdentifier           varchar(9),
    DunnVoice                varchar(15),

    QX4TemplateID            varchar(20),
    QX4CollectionFormat      varchar(20),
    TimecardEmployeeFormat   varchar(15),

    UserDefined1             varchar(50),
    UserDefined2             varchar(50),
    UserDefined3             varchar(50),
    UserDefined4             varchar(50),
    UserDefined5             varchar(50),
    UserDefined6             varchar(50),

    CreateDatetime           datetime      DEFAULT GETDATE(),
    CreateUser               varchar(36)   DEFAULT dbo.LoginUser(),
    ModifyDatetime           datetime      DEFAULT GETDATE()
)
GO

-- Who gets a profile's invoices by mail besides its own address.
CREATE TABLE CustomerBillingProfileRecipient (
    BillingProfileKey char(8)     NOT NULL REFERENCES CustomerBillingProfile ON DELETE CASCADE,
    InternetSMTPEmail varchar(75) NOT NULL,
    PRIMARY KEY (BillingProfileKey, InternetSMTPEmail)
)
GO

CREATE TABLE DivisionMaster (
    Division_ID              char(8)      NOT NULL PRIMARY KEY,
    Customer_ID              char(8)      NOT NULL REFERENCES CustomerMaster,
    Division_Name            varchar(50)  NOT NULL,
    Branch_ID                varchar(6)   REFERENCES CFG_BranchProfile,
    BillingProfileKey        char(8)      REFERENCES CustomerBillingProfile,
    User_Service             varchar(36),
    User_Sales               varchar(36),
    Sales_Level              varchar(15),
    Industry_Code            varchar(4),
    Is_Hidden                bit          NOT NULL DEFAULT 0,
    Alert_Message            varchar(254),

    Pipeline_Stage           varchar(15),
    Pipeline_Probability     int          DEFAULT 0,

    Address1                 varchar(30),
    Address2                 varchar(30),
    PostalCode               varchar(6),
    PostalCodePlus           varchar(4),
    GeoLocationKey           int          DEFAULT 0,
    City                     varchar(50),
    StateCode                varchar(2),
    County                   varchar(10),
    Country                  varchar(10),

    Phone                    varchar(20),
    Facsimile                varchar(20),
    InternetSMTPEmail        varchar(75),
    Email_2                  varchar(75),
    Email_Address_1          varchar(75),
    Email_Address_2          varchar(75),
    Email_Address_Label_1    varchar(15),
    Email_Address_Label_2    varchar(15),
    InternetHTTPWeb          varchar(100),

    StateTaxCode             varchar(2),
    LocalTaxCode             varchar(10),
    GNIS                     varchar(20),
    GNIS_Work_Munic          varchar(20),
    GNIS_Work_School         varchar(20),
    PA_PSD_Code              varchar(20),
    DefaultCommissionPlan    varchar(15),
    VMS_Temp_Def_BillingCode varchar(4),
    VMS_Perm_Def_BillingCode varchar(4),
    TempBuddyUUID            int          DEFAULT 0,

    User_Defined_1           varchar(50),
    User_Defined_2           varchar(50),
    User_Defined_3           varchar(50),

    CreateDatetime           datetime     DEFAULT GETDATE(),
    CreateUser               varchar(36)  DEFAULT dbo.LoginUser(),
    ModifyDatetime           datetime     DEFAULT GETDATE()
)
GO

CREATE TABLE ContactMaster (
    Contact_ID                  char(8)       NOT NULL PRIMARY KEY,
    Division_ID                 char(8)       NOT NULL REFERENCES DivisionMaster,
    Salutation                  varchar(15),
    First_Name                  varchar(20)   NOT NULL,
    Middle_Name                 varchar(20),
    Last_Name                   varchar(25)   NOT NULL,
    Suffix                      varchar(15),
    NickName                    varchar(20),
    Title                       varchar(50),
    Mail_Stop                   varchar(15),
    Birthday                    char(4),

    UserOwner                   varchar(36),
    IsPrimaryContact            bit           NOT NULL DEFAULT 0,
    Inactive                    bit           NOT NULL DEFAULT 0,

    Phone                       varchar(20),
    Phone_Extension             varchar(5),
    MobilePhone                 varchar(20),
    Facsimile                   varchar(20),
    InternetSMTPEmail           varchar(75),
    Email_2                     varchar(75),
    Email_Address_1             varchar(75),
    Email_Address_2             varchar(75),
    Email_Address_Label_1       varchar(15),
    Email_Address_Label_2       varchar(15),
    InternetHTTPWeb             varchar(100),

    Address1                    varchar(30),
    Address2                    varchar(30),
    PostalCode                  varchar(6),
    PostalCodePlus              varchar(4),
    GeoLocationKey              int           DEFAULT 0,
    City                        varchar(50),
    StateCode                   varchar(2),
    County                      varchar(10),
    Country                     varchar(10),

    Best_Call_Time              varchar(15),
    Auto_Planning               varchar(15),
    Auto_Planning_Next_Date     datetime,
    Source                      varchar(15),
    SourceDate                  datetime,
    SourceComment               varchar(50),
    Profile                     varchar(4096),
    ApprovalPending             datetime,
    ApprovalPendingType         varchar(36),

    Person_ID                   char(8)       REFERENCES EmployeeMaster,
    Alternate_Timecard_Approver char(8),
    WebAccount                  int,
    WebRegistrationCode         varchar(30),
    InternetPassword            varchar(50),
    TempBuddyUUID               int           DEFAULT 0,

    User_Defined_1              varchar(50),
    User_Defined_2              varchar(50),
    User_Defined_3              varchar(50),

    CreateDatetime              datetime      DEFAULT GETDATE(),
    CreateUser                  varchar(36)   DEFAULT dbo.LoginUser(),
    ModifyDatetime              datetime      DEFAULT GETDATE()
)
GO

CREATE TABLE ContactEventDetail (
    Contact_ID char(8)      NOT NULL REFERENCES ContactMaster ON DELETE CASCADE,
    Event_ID   char(8)      NOT NULL REFERENCES ContactEventMaster,
    Unit_Count int          DEFAULT 1,
    Comment    varchar(max),
    PRIMARY KEY (Contact_ID, Event_ID)
)
GO

CREATE TABLE CustomerAssignmentRequirements (
    Customer_ID            char(8)      NOT NULL REFERENCES CustomerMaster ON DELETE CASCADE,
    Assignment_Requirement varchar(9)   NOT NULL,
    Comment                varchar(254),
    PRIMARY KEY (Customer_ID, Assignment_Requirement)
)
GO

CREATE TABLE DivisionAssignmentRequirements (
    Division_ID            char(8)      NOT NULL REFERENCES DivisionMaster ON DELETE CASCADE,
    Assignment_Requirement varchar(9)   NOT NULL,
    Comment                varchar(254),
    PRIMARY KEY (Division_ID, Assignment_Requirement)
)
GO

CREATE TABLE CustomerBenefitMaster (
    Customer_ID         char(8)      NOT NULL PRIMARY KEY REFERENCES CustomerMaster ON DELETE CASCADE,
    Retire_Fund         varchar(50),
    Life_Insurance      varchar(50),
    Major_Medical       varchar(50),
    Dental              varchar(50),
    Vision              varchar(50),
    Cafeteria_Plan      varchar(50),
    Disability_LTD      varchar(50),
    Holidays            varchar(50),
    Sick_Leave          varchar(50),
    Vacation            varchar(50),
    Personal_Family     varchar(50),
    Flex_Time           varchar(50),
    Education_Assist    varchar(50),
    Adoption_Assist     varchar(50),
    Credit_Union        varchar(50),
    Purchase_Discounts  varchar(50),
    Child_Care          varchar(50),
    Cafeteria_Food      varchar(50),
    Additional_Comments varchar(254),
    Relocation_Policy   varchar(254),

    User_Defined_1      varchar(50),
    User_Defined_2      varchar(50),
    User_Defined_3      varchar(50),
    User_Defined_4      varchar(50),
    User_Defined_5      varchar(50),
    User_Defined_6      varchar(50),
    User_Defined_7      varchar(50),
    User_Defined_8      varchar(50)
)
GO

CREATE TABLE CustomerCompetitor (
    Competitor_ID char(8)      NOT NULL PRIMARY KEY,
    Customer_ID   char(8)      NOT NULL REFERENCES CustomerMaster ON DELETE CASCADE,
    ActualDate    datetime,
    Competitor    varchar(15),
    Information   varchar(15),
    Bill_Rate     money,
    Pay_Rate      money,
    Comment       varchar(254)
)
GO

CREATE TABLE CustomerCreditDetail (
    Credit_Detail_ID char(8)     NOT NULL PRIMARY KEY,
    Customer_ID      char(8)     NOT NULL REFERENCES CustomerMaster ON DELETE CASCADE,
    ActualDate       datetime,
    Information      varchar(15),
    Source           varchar(50),
    Amount           money,
    Comment          varchar(50)
)
GO

CREATE TABLE CUSTOMER_PO_TRACKING (
    CustomerKey     char(8)       NOT NULL REFERENCES CustomerMaster ON DELETE CASCADE,
    PurchaseOrder   varchar(50)   NOT NULL,
    IsVisible       bit           NOT NULL DEFAULT 1,
    Description30   varchar(30),
    ValidDateBegin  datetime,
    ValidDateEnd    datetime,
    LimitAmount     money         DEFAULT 0,
    UsedAmount      money         DEFAULT 0,
    UsedPercent     decimal(9, 2) DEFAULT 0,
    UsedDateLast    datetime,
    RemainingAmount money         DEFAULT 0,
    RemainingDate   datetime,
    PRIMARY KEY (CustomerKey, PurchaseOrder)
)
GO

CREATE TABLE DivisionCareerMaster (
    Division_ID                  char(8)      NOT NULL PRIMARY KEY REFERENCES DivisionMaster ON DELETE CASCADE,
    Fee_Schedule                 varchar(15),
    Fee_Schedule_Sent            datetime,
    Fee_Schedule_Signed          datetime,
    Guarantee                    varchar(15),
    Advancement_Comments         varchar(254),
    Typical_Percent_Increase     varchar(50),
    Typical_First_Review         varchar(50),
    Other_Recruiters_Used        varchar(50),
    Companies_Not_Recruit_From   varchar(254),
    Companies_Recruit_From       varchar(254),
    Interview1_Contact_Name      varchar(50),
    Interview1_Contact_Phone     varchar(20),
    Interview1_Contact_Extension varchar(5),
    Interview2_Contact_Name      varchar(50),
    Interview2_Contact_Phone     varchar(20),
    Interview2_Contact_Extension varchar(5),
    Interview3_Contact_Name      varchar(50),
    Interview3_Contact_Phone     varchar(20),
    Interview3_Contact_Extension varchar(5),
    ReferenceCheckBy             varchar(15),
    Extend_Offer                 varchar(15),
    Hire_Process_Comment         varchar(254),
    ResumeTo_Contact_ID          char(8)
)
GO

CREATE TABLE DivisionProject (
    Project_ID     char(8)      NOT NULL PRIMARY KEY,
    Division_ID    char(8)      NOT NULL REFERENCES DivisionMaster ON DELETE CASCADE,
    ProjectMonth   varchar(15),
    ContactKey     char(8),
    ContactComment varchar(75),
    Comment        varchar(254)
)
GO

CREATE TABLE DivisionTargetDOT (
    Target_DOT_ID  char(8)      NOT NULL PRIMARY KEY,
    Division_ID    char(8)      NOT NULL REFERENCES DivisionMaster ON DELETE CASCADE,
    DOT_Code       varchar(9),
    ContactKey     char(8),
    ContactComment varchar(75),
    Comment        varchar(254)
)
GO

CREATE TABLE DivisionTargetSkill (
    Target_Skill_ID char(8)      NOT NULL PRIMARY KEY,
    Division_ID     char(8)      NOT NULL REFERENCES DivisionMaster ON DELETE CASCADE,
    Skill_ID        varchar(9),
    ContactKey      char(8),
    ContactComment  varchar(75),
    Comment         varchar(254)
)
GO

CREATE TABLE WorkSite (
    Division_ID              char(8)       NOT NULL PRIMARY KEY REFERENCES DivisionMaster ON DELETE CASCADE,
    Contact_Name             varchar(50),

    User_Defined_1           varchar(50),
    User_Defined_2           varchar(50),
    User_Defined_3           varchar(50),

    Inspection_User          varchar(36),
    Smoking_Policy           varchar(15),
    Activity_Level           varchar(15),
    Inspection_Date          datetime,

    Travel_Directions        varchar(4096),
    Cross_Streets            varchar(4096),
    Reporting_Procedure      varchar(4096),
    Telephone_Greeting       varchar(254),
    Dress_Code               varchar(4096),
    Procedure_For_Contacting varchar(254),
    Judging_Quality          varchar(4096),
    Location_First_Aid       varchar(254),
    Location_HAZCOM          varchar(254),
    Selection_Comment        varchar(4096),
    Other_Comment            varchar(4096),

    Bus_Route                bit           NOT NULL DEFAULT 0,
    Orientation_Time         varchar(50),

    Hours_Shift_1            varchar(50),
    Hours_Shift_2            varchar(50),
    Hours_Shift_3            varchar(50),
    Lunch_Break_Shift_1      varchar(50),
    Lunch_Break_Shift_2      varchar(50),
    Lunch_Break_Shift_3      varchar(50),
    Cafeteria                bit           NOT NULL DEFAULT 0,
    Refrigerator             bit           NOT NULL DEFAULT 0,
    Vending_Machines         bit           NOT NULL DEFAULT 0,
    Can_Leave_Premises       bit           NOT NULL DEFAULT 0,
    Microwave                bit           NOT NULL DEFAULT 0,

    Disabled_Restroom        bit           NOT NULL DEFAULT 0,
    Disabled_Accessibility   varchar(4096),
    Disabled_Accomodation    varchar(4096),
    ADA_Comment              varchar(254)
)
GO

CREATE TABLE WorksiteSupplement (
    Supplement_ID       char(8)       NOT NULL PRIMARY KEY,
    Description         varchar(50)   NOT NULL,
    Customer_ID         char(8)       NOT NULL REFERENCES CustomerMaster,
    ActualDate          datetime,

    Lifting_Weight      varchar(15),
    Pushing_Pulling     varchar(15),
    Simple_Grasp        varchar(15),
    Firm_Grasp          varchar(15),
    Standing            varchar(15),
    Sitting             varchar(15),
    Bending             varchar(15),
    Reaching            varchar(15),

    Head_Protection     varchar(15),
    Eye_Face_Protection varchar(15),
    Hearing_Protection  varchar(15),
    Safety_Shoes        varchar(15),
    Work_Gloves         varchar(15),
    Respirator          varchar(15),

    Safety_Comment      varchar(254),
    Job_Description     varchar(4096),
    Equipment_Used      varchar(254),
    Essential_Functions varchar(254)
)
GO

CREATE TABLE VendorAffiliated (
    Vendor_ID             char(8)      NOT NULL PRIMARY KEY,
    Vendor_Name           varchar(50)  NOT NULL,
    Contact_Name          varchar(50),
    Classification        varchar(15),
    IsThirdParty          bit          NOT NULL DEFAULT 0,
    AccountNumber         varchar(30),
    Federal_ID            varchar(9),

    Address1              varchar(30),
    Address2              varchar(30),
    PostalCode            varchar(6),
    PostalCodePlus        varchar(4),
    GeoLocationKey        int          DEFAULT 0,
    City                  varchar(50),
    StateCode             varchar(2),
    Country               varchar(10),

    Phone                 varchar(20),
    Facsimile             varchar(20),
    InternetSMTPEmail     varchar(75),
    InternetHTTPWeb       varchar(100),
    Email_Address_1       varchar(75),
    Email_Address_2       varchar(75),
    Email_Address_Label_1 varchar(15),
    Email_Address_Label_2 varchar(15),

    UserDefined1          varchar(50),
    UserDefined2          varchar(50),
    UserDefined3          varchar(50),

    CreateDatetime        datetime     DEFAULT GETDATE(),
    CreateUser            varchar(36)  DEFAULT dbo.LoginUser(),
    ModifyDatetime        datetime     DEFAULT GETDATE()
)
GO
