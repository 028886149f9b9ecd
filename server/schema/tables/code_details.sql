-- Code tables that say more than a description.

CREATE TABLE CodeFIPS (
    Code        varchar(10) NOT NULL PRIMARY KEY,
    Description varchar(60),
    IsDefault   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE IO_HistoryEvent (
    Code        varchar(15) NOT NULL PRIMARY KEY,
    Description varchar(50),
    CodeClass   varchar(5)  NOT NULL DEFAULT 'GEN',
    IsDefault   bit         NOT NULL DEFAULT 0,
    IsQOROnly   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE IO_ServiceArea (
    Code        varchar(15) NOT NULL PRIMARY KEY,
    Description varchar(50),
    IsDefault   bit         NOT NULL DEFAULT 0,
    Type        varchar(2)  DEFAULT 'T'
)
GO

CREATE TABLE IO_EducationDegree (
    Code          varchar(15) NOT NULL PRIMARY KEY,
    Description   varchar(50),
    IsDefault     bit         NOT NULL DEFAULT 0,
    Degree_Weight int
)
GO

CREATE TABLE IO_DivisionLevel (
    Code                varchar(15) NOT NULL PRIMARY KEY,
    Description         varchar(50),
    IsDefault           bit         NOT NULL DEFAULT 0,
    Upper_Bound         money,
    Auto_Planning_Count int
)
GO

CREATE TABLE IO_DOTCode (
    DOT_Code  varchar(9)   NOT NULL PRIMARY KEY,
    DOT_Title varchar(100),
    IsDefault bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE IO_Credential (
    Code                       varchar(9)   NOT NULL PRIMARY KEY,
    Description                varchar(254),
    IsDefault                  bit          NOT NULL DEFAULT 0,
    IsIssueDateRequired        bit          NOT NULL DEFAULT 0,
    IsExpirationDateRequired   bit          NOT NULL DEFAULT 0,
    DefaultRestrictAssignment  bit          NOT NULL DEFAULT 0,
    DefaultAlertUponExpiration bit          NOT NULL DEFAULT 0,
    DefaultAlertDays           int,
    DefaultUserToAlert         varchar(36)
)
GO

CREATE TABLE IO_AssignmentRequirements (
    Code                   varchar(9)   NOT NULL PRIMARY KEY,
    Description            varchar(254),
    IsDefault              bit          NOT NULL DEFAULT 0,
    SystemCode             varchar(10),
    IsTempBuddyRequirement bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE IO_Salutation (
    Literal     varchar(30) NOT NULL PRIMARY KEY,
    Code        varchar(15),
    Description varchar(15),
    IsDefault   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE IO_Title (
    Literal     varchar(50) NOT NULL PRIMARY KEY,
    Code        varchar(50),
    Description varchar(50),
    IsDefault   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeSMSCarrier (
    Code        varchar(15) NOT NULL PRIMARY KEY,
    Description varchar(50),
    IsDefault   bit         NOT NULL DEFAULT 0,
    DomainName  varchar(30)
)
GO

CREATE TABLE CodeOrderPipelineStage (
    Code            varchar(15) NOT NULL PRIMARY KEY,
    Description     varchar(50),
    Probability_Min int,
    Probability_Max int,
    IsDefault       bit         NOT NULL DEFAULT 0,
    Is_Lost         bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeCareerGuarantee (
    Code        varchar(15) NOT NULL PRIMARY KEY,
    Description varchar(50),
    IsDefault   bit         NOT NULL DEFAULT 0,
    NumOfDays   int
)
GO

CREATE TABLE CodeRMPaymentTerms (
    Code            varchar(20)   NOT NULL PRIMARY KEY,
    Description     varchar(50),
    IsDefault       bit           NOT NULL DEFAULT 0,
    DueType         char(1),
    DueDays         int,
    DiscountType    char(1),
    DiscountDays    int,
    DiscountCalc    char(1),
    DiscountAmount  money,
    DiscountPercent decimal(9, 3),
    IsPurchases     bit           NOT NULL DEFAULT 0,
    IsDiscount      bit           NOT NULL DEFAULT 0,
    IsFreight       bit           NOT NULL DEFAULT 0,
    IsMisc          bit           NOT NULL DEFAULT 0,
    IsTax           bit           NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeRMInvoiceFormat (
    Code            varchar(15) NOT NULL PRIMARY KEY,
    Description     varchar(50),
    IsDefault       bit         NOT NULL DEFAULT 0,
    CrystalRPT      varchar(50),
    FormDescription varchar(50)
)
GO

CREATE TABLE CodePayBill (
    Code                        varchar(6)    NOT NULL PRIMARY KEY,
    Description                 varchar(60),
    Occurrences                 int           DEFAULT 1,
    Is_ACA_Fee_Related          bit           NOT NULL DEFAULT 0,
    EarningsType                varchar(15),
    IsDefault                   bit           NOT NULL DEFAULT 0,
    IsShowOnOMAndOA             bit           NOT NULL DEFAULT 0,
    SortOrder                   int,
    IsAmountOnly                bit           NOT NULL DEFAULT 0,
    IsCopyPay                   bit           NOT NULL DEFAULT 0,
    PayCostMethod               char(1)       DEFAULT 'N',
    PayCostPercent              decimal(9, 4),
    BillCostPercent             decimal(9, 4),
    BillCostMethod              char(1)       DEFAULT 'N',
    ACA_Fee_Copy_BillUnits_Code varchar(6)
)
GO

CREATE TABLE CodePRCheckHandling (
    Code        varchar(15)  NOT NULL PRIMARY KEY,
    Description varchar(254),
    IsVisible   bit          NOT NULL DEFAULT 1,
    IsDefault   bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodePRFilingFED (
    Code                        varchar(6)  NOT NULL PRIMARY KEY,
    Description                 varchar(50),
    W42020_FederalTaxMethodOnly bit         NOT NULL DEFAULT 0,
    IsDefault                   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodePRFilingStatus (
    TaxCode      varchar(15) NOT NULL,
    FilingStatus varchar(15) NOT NULL,
    Description  varchar(50),
    IsDefault    bit         NOT NULL DEFAULT 0,
    PRIMARY KEY (TaxCode, FilingStatus)
)
GO

CREATE TABLE CodeSick (
    Code          varchar(15) NOT NULL PRIMARY KEY,
    Description50 varchar(50),
    Inactive      bit         NOT NULL DEFAULT 0,
    IsDefault     bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeVacation (
    Code          varchar(15) NOT NULL PRIMARY KEY,
    Description50 varchar(50),
    Inactive      bit         NOT NULL DEFAULT 0,
    IsDefault     bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeTBCategories (
    Description  varchar(150) NOT NULL PRIMARY KEY,
    Billing_Code varchar(4),
    IsDefault    bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE CodeTBHourRules (
    Description varchar(150) NOT NULL PRIMARY KEY,
    PayBillCode varchar(6),
    IsDefault   bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE HEALTHCARE_HCA_REASONS (
    Code                       varchar(15) NOT NULL PRIMARY KEY,
    Description                varchar(50),
    IsDefault                  bit         NOT NULL DEFAULT 0,
    IsMinimumEssentialCoverage bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE HEALTHCARE_HCC_REASONS (
    Code         varchar(15) NOT NULL PRIMARY KEY,
    Description  varchar(50),
    IsDefault    bit         NOT NULL DEFAULT 0,
    IsTerminated bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE HEALTHCARE_HCN_REASONS (
    Code          varchar(15) NOT NULL PRIMARY KEY,
    Description   varchar(50),
    IsDefault     bit         NOT NULL DEFAULT 0,
    No_Offer_Code varchar(2)
)
GO

CREATE TABLE HEALTHCARE_HCO_REASONS (
    Code                   varchar(15)    NOT NULL PRIMARY KEY,
    Description            varchar(50),
    IsDefault              bit            NOT NULL DEFAULT 0,
    Offer_Code             varchar(2),
    Employee_Premium_Share decimal(15, 2)
)
GO

CREATE TABLE AR_INVOICE_DELIVERY_METHODS (
    Delivery_Method             varchar(3)  NOT NULL PRIMARY KEY,
    Delivery_Method_Description varchar(50)
)
GO

CREATE TABLE AccountingSummaryAdjustmentReasons (
    Reason_ID int         NOT NULL PRIMARY KEY,
    Reason    varchar(50)
)
GO

CREATE TABLE CFG_EmployeeInterview (
    Question_ID    varchar(8)    NOT NULL PRIMARY KEY,
    Category       varchar(15),
    Sequence       int           DEFAULT 1,
    Question_Short varchar(50),
    Question_Long  varchar(4096),
    Prompt         varchar(4096),
    Choice_List    varchar(1000)
)
GO

CREATE TABLE ContactEventMaster (
    Event_ID          char(8)       NOT NULL PRIMARY KEY,
    Description       varchar(50),
    Frequency         varchar(15),
    Frequency_Comment varchar(4096),
    Audience          varchar(4096),
    Unit_Description  varchar(4096),
    Unit_Cost         money,
    Unit_Postage      money
)
GO

CREATE TABLE ChartToServiceArea (
    ServiceArea varchar(15) NOT NULL,
    SkillChart  varchar(10) NOT NULL,
    Sequence    int,
    PRIMARY KEY (ServiceArea, SkillChart)
)
GO

CREATE TABLE SkillToChart (
    SkillChart varchar(10),
    SkillCode  varchar(9),
    SkillName  varchar(254)
)
GO

CREATE TABLE IO_CodeKeyword (
    SkillCode varchar(9)   NOT NULL,
    Keyword   varchar(100) NOT NULL,
    PRIMARY KEY (SkillCode, Keyword)
)
GO

CREATE TABLE Ferrow_MultiChoice (
    IO_Table     varchar(50)  NOT NULL,
    Code         varchar(15)  NOT NULL,
    Ferrow_Name  varchar(100),
    Ferrow_Order int,
    PRIMARY KEY (IO_Table, Code)
)
GO
