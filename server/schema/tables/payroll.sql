-- Employees' payroll set-up, taxes, deductions and the history of checks.

CREATE TABLE PR_TAX_GROUP (
    PRTaxGroupKey varchar(15) NOT NULL PRIMARY KEY,
    CompanyName1  varchar(60),
    Corporation   int,
    IsVisible     bit         NOT NULL DEFAULT 1
)
GO

CREATE TABLE PR_TAX_STATE (
    PRTaxGroupKey varchar(15) NOT NULL REFERENCES PR_TAX_GROUP ON DELETE CASCADE,
    StateCode     varchar(2)  NOT NULL,
    IsActive      bit         NOT NULL DEFAULT 0,
    PRIMARY KEY (PRTaxGroupKey, StateCode)
)
GO

CREATE TABLE PR_DEDUCTION (
    DeductionKey            varchar(15) NOT NULL PRIMARY KEY,
    Description50           varchar(50),
    Classification          varchar(15),
    IsVisible               bit         NOT NULL DEFAULT 1,
    IsActive                bit         NOT NULL DEFAULT 1,
    Is_Healthcare_Deduction bit         NOT NULL DEFAULT 0,
    VendorName              varchar(60)                      -- who receives it
)
GO

CREATE TABLE PR_DEDUCTION_CLASSIFICATION (
    Code        varchar(15) NOT NULL PRIMARY KEY,
    Description varchar(50),
    IsVisible   bit         NOT NULL DEFAULT 1
)
GO

CREATE TABLE PR_DEDUCTION_CALCULATION (
    CalculationKey varchar(10) NOT NULL PRIMARY KEY,
    Description50  varchar(50)
)
GO

CREATE TABLE PR_DEDUCTION_CLASSIFICATION_CALCULATION (
    CalculationKey varchar(10) NOT NULL,
    Classification varchar(15) NOT NULL,
    PRIMARY KEY (CalculationKey, Classification)
)
GO

CREATE TABLE PR_DEDUCTION_EMPLOYEE_ARREARS (
    EmployeeKey  char(8),
    DeductionKey varchar(15),
    Amount       money
)
GO

CREATE TABLE EmployeePRMaster (
    Employee_ID                 char(8)       NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    SocialSecurityNumber        varchar(11),
    BirthDate                   datetime,
    Gender                      varchar(15),
    EthnicOrigin                varchar(15),
    MaritalStatus               varchar(15),

    HireDate                    datetime,
    HireDateAdjusted            datetime,
    PayGrade                    varchar(15),
    CheckHandlingCode           varchar(15),
    ACA_Classification          varchar(15)   DEFAULT 'V',

    FedFilingStatus             varchar(15),
    EICFilingStatus             varchar(15),
    FedExemptions               int,
    FedAdditionalWith           money,
    FedEstimatedWith            money,
    ETPRAdditionalWithPercent   decimal(9, 4),
    W42020_DependentClaimAmount money,
    BaseGNIS                    varchar(20),
    GNIS_Reside_Munic           varchar(20),
    GNIS_Reside_School          varchar(20),
    PA_PSD_Code                 varchar(20),

    IsHousehold942              bit           NOT NULL DEFAULT 0,
    IsNYTaxDifference           bit           NOT NULL DEFAULT 0,
    IsMedicareGovt              bit           NOT NULL DEFAULT 0,
    ISW2Statutory               bit           NOT NULL DEFAULT 0,
    ISW2Deceased                bit           NOT NULL DEFAULT 0,
    ISW2Pension                 bit           NOT NULL DEFAULT 0,
    ISW2DeferredComp            bit           NOT NULL DEFAULT 0,
    ISW2LegalRep                bit           NOT NULL DEFAULT 0,

    I9Document1Number           varchar(20),
    I9VerifiedDate              datetime,
    I9Document1ExpireDate       datetime,
    IsCitizenUS                 bit           NOT NULL DEFAULT 0,
    IsSmoker                    bit           NOT NULL DEFAULT 0,

    ADPIsActive                 bit           NOT NULL DEFAULT 0,
    ADPFileNumber               varchar(6),
    ADPCompanyCode              varchar(3),
    ADPHomeDepartment           varchar(6),
    ADPTaxJurisdictionCode      varchar(2),
    ADPTerminationDate          datetime,

    UserDefined1                varchar(50),
    UserDefined2                varchar(50),
    UserDefined3                varchar(50)
)
GO

-- What an applicant has told of his number, until he has a payroll master. The intake writes it where everybody reads.
CREATE TABLE EmployeeToldNumber (
    Employee_ID          char(8)     NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    SocialSecurityNumber varchar(9)
)
GO

CREATE TRIGGER EmployeeMaster_ToldNumber ON EmployeeMaster AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    IF NOT UPDATE(UserDefined5) OR NOT EXISTS (SELECT * FROM inserted WHERE UserDefined5 LIKE 'SSN: [0-9]%') RETURN
    DELETE FROM EmployeeToldNumber WHERE Employee_ID IN (SELECT Employee_ID FROM inserted WHERE UserDefined5 LIKE 'SSN: [0-9]%')
    INSERT INTO EmployeeToldNumber (Employee_ID, SocialSecurityNumber)
    SELECT Employee_ID, LEFT(REPLACE(SUBSTRING(UserDefined5, 6, 17), '-', ''), 9) FROM inserted WHERE UserDefined5 LIKE 'SSN: [0-9]%'
    UPDATE EmployeeMaster SET UserDefined5 = 'SSN: ' + dbo.FMTSSN(TOLD.SocialSecurityNumber)
    FROM EmployeeMaster INNER JOIN EmployeeToldNumber TOLD ON TOLD.Employee_ID = EmployeeMaster.Employee_ID
    WHERE EmployeeMaster.UserDefined5 LIKE 'SSN: [0-9]%'
END
GO

UPDATE EmployeeMaster SET UserDefined5 = UserDefined5 WHERE UserDefined5 LIKE 'SSN: [0-9]%' -- in an older database everybody reads them
GO

CREATE TRIGGER EmployeePRMaster_ToldNumber ON EmployeePRMaster AFTER INSERT AS
BEGIN
    SET NOCOUNT ON
    IF NOT EXISTS (SELECT * FROM EmployeeToldNumber WHERE Employee_ID IN (SELECT Employee_ID FROM inserted)) RETURN
    UPDATE EmployeePRMaster SET SocialSecurityNumber = TOLD.SocialSecurityNumber
    FROM EmployeePRMaster INNER JOIN EmployeeToldNumber TOLD ON TOLD.Employee_ID = EmployeePRMaster.Employee_ID
    WHERE ISNULL(EmployeePRMaster.SocialSecurityNumber, '') = '' AND TOLD.Employee_ID IN (SELECT Employee_ID FROM inserted)
    DELETE FROM EmployeeToldNumber WHERE Employee_ID IN (SELECT Employee_ID FROM inserted)
END
GO

CREATE TABLE EmployeePRState (
    Employee_ID               char(8)       NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    StateCode                 varchar(2)    NOT NULL,
    ChangeChecked             bit           NOT NULL DEFAULT 0,
    Inactive                  bit           NOT NULL DEFAULT 0,
    FilingStatus              varchar(15),
    Dependents                int           DEFAULT 0,
    AdditionalAllowance       int           DEFAULT 0,
    AdditionalAmount          money         DEFAULT 0,
    EstimatedWithholding      money         DEFAULT 0,
    ETPRAdditionalWithPercent decimal(9, 4) DEFAULT 0,
    EstimatedAllowance        int           DEFAULT 0,
    ExemptionAmount           money         DEFAULT 0,
    DeductionKey              varchar(15)   DEFAULT '???',
    GNIS                      varchar(20)   DEFAULT '???',

    IsExemptSelf              tinyint       DEFAULT 0,
    IsExemptSpouse            tinyint       DEFAULT 0,
    IsExemptBlind             tinyint       DEFAULT 0,
    IsExemptBlindSpouse       tinyint       DEFAULT 0,
    IsExemptOver65            tinyint       DEFAULT 0,
    IsExemptSpouse65          tinyint       DEFAULT 0,
    IsExemptSpecial           tinyint       DEFAULT 0,
    PRIMARY KEY (Employee_ID, StateCode)
)
GO

CREATE TABLE EmployeePRLocal (
    Employee_ID      char(8)     NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    LocalCode        varchar(10) NOT NULL,
    ChangeChecked    bit         NOT NULL DEFAULT 0,
    FilingStatus     varchar(15),
    IsAutomatic      bit         NOT NULL DEFAULT 0,
    Exemptions       int,
    AdditionalAmount money,
    Inactive         bit         NOT NULL DEFAULT 0,
    PRIMARY KEY (Employee_ID, LocalCode)
)
GO

CREATE TABLE BATCH (
    BatchKey       int         NOT NULL PRIMARY KEY,
    Status         char(1),
    BatchType      varchar(10),
    Description50  varchar(50),
    CreateUser     varchar(36) DEFAULT dbo.LoginUser(),
    CreateDatetime datetime    DEFAULT GETDATE()
)
GO

CREATE TABLE BATCH_TYPE (
    Source        varchar(10) NOT NULL PRIMARY KEY,
    Description50 varchar(50),
    IsCreatable   bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE PRHist (
    PRHistoryKey         int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    OriginalPRHistoryKey int                DEFAULT -1,
    EmployeeKey          char(8),
    BatchKey             int,
    PRTaxGroupKey        varchar(15),
    BranchKey            varchar(6),
    CheckbookKey         varchar(15),
    CheckNumber          varchar(15),
    CheckDate            datetime,
    VoidDateTime         datetime,
    HandlingCode         varchar(15),
    EMNameFirstLast      varchar(50),
    EMNameLastFirst      varchar(50),
    EMSSN                varchar(9),
    AssignmentKey        char(8),

    CheckAmount          money,
    Gross                money,
    TaxFederal           money,
    TaxState             money,
    TaxLocal             money,
    TaxWC                money,
    Deductions           money,
    DeductionsV          money,
    DeductionsI          money,
    ADE                  money,
    CashAmount           money,
    DirectDepositAmount  money,
    PayCardAmount        money
)
GO

CREATE TABLE PRHistEarn (
    PRHistoryKey      int            NOT NULL REFERENCES PRHist ON DELETE CASCADE,
    LineKey           int            NOT NULL,
    EarningsKey       varchar(15),
    EarningsType      varchar(15),
    Amount            money,
    Units             decimal(19, 4),
    Rate              money,
    CMName            varchar(50),
    WeekEnding        datetime,
    Frequency         char(1),
    BranchKey         varchar(6),
    Branch_ID_EM      varchar(6),
    JobBillCode       varchar(4),
    WCCode            varchar(30),
    StateUC           varchar(2),
    StateWith         varchar(2),
    AssignmentKey     char(8),
    CustomerKey       char(8),
    DivisionKey       char(8),
    BillingProfileKey char(8),
    OrderKey          char(8),
    TimecardLineKey   int,

    PR_DR_Account     int,
    PR_DR_Subaccount  int,
    PR_DR_Amount      money,
    PR_CR_Account     int,
    PR_CR_Subaccount  int,
    PR_CR_Amount      money,
    PR_Corporation    int,
    PR_Department     int,
    PRIMARY KEY (PRHistoryKey, LineKey)
)
GO

CREATE TABLE PRHistDed (
    PRHistoryKey     int         NOT NULL REFERENCES PRHist ON DELETE CASCADE,
    LineKey          int         NOT NULL,
    DeductionKey     varchar(15),
    Amount           money,
    DedEff           varchar(15),
    Responsible      char(1),
    Earnings         money,
    EarningsTaxed    money,
    EarningsUsed     money,
    AmountRequired   money,
    IsArrears        bit         NOT NULL DEFAULT 0,
    Source           char(1),
    WeekEnding       datetime,
    Comment50        varchar(50),
    MagMedia01       varchar(15),
    BranchKey        varchar(6),

    PR_DR_Account    int,
    PR_DR_Subaccount int,
    PR_DR_Amount     money,
    PR_CR_Account    int,
    PR_CR_Subaccount int,
    PR_CR_Amount     money,
    PR_Corporation   int,
    PR_Department    int,
    PRIMARY KEY (PRHistoryKey, LineKey)
)
GO

CREATE TABLE PRHistNet (
    PRHistoryKey int        NOT NULL REFERENCES PRHist ON DELETE CASCADE,
    Branch       varchar(6) NOT NULL,
    Amount       money,
    PRIMARY KEY (PRHistoryKey, Branch)
)
GO

CREATE TABLE PRHistPaid (
    PRHistoryKey    int     NOT NULL PRIMARY KEY REFERENCES PRHist ON DELETE CASCADE,
    PayAmount       money,
    CheckMethod     char(1),
    DDPrenoteAmount money
)
GO

CREATE TABLE PRHistHealthcare (
    Payroll_ID      int         NOT NULL,
    Deduction_ID    varchar(15),
    WeekEnding      datetime,
    Employee_Amount money,
    Employer_Amount money,
    Origin          char(1)
)
GO

CREATE TABLE PRVacSic (
    EmployeeKey    char(8),
    PRTaxGroupKey  varchar(15),
    BranchKey      varchar(6),
    PlanType       varchar(10),
    PlanCode       varchar(15),
    Source         varchar(10),
    EarnedAmount   decimal(18, 4),
    UnearnedAmount decimal(18, 4),
    PRHistoryKey   int,
    EarningsDate   date,
    EntryDate      datetime,
    Comment        varchar(255)
)
GO

CREATE TABLE PR_WORK_BUILD_CHECK_PRINT (
    PRHistoryKey    int         NOT NULL PRIMARY KEY,
    PRTaxGroupKey   varchar(15),
    BatchKey        int,
    Operation       int,
    CheckbookKey    varchar(15),
    CheckDate       datetime,
    CheckAmount     money,
    CheckNumber     varchar(15),
    PrintUserKey    varchar(36),
    PrintDateTime   datetime,
    EMNameLastFirst varchar(50),
    Process_ID      int
)
GO

CREATE TABLE HEALTHCARE_EMPLOYEE_SUMMARIES (
    Employee_ID              char(8)       NOT NULL,
    Tax_Group                varchar(15)   NOT NULL,
    IsCombinedTaxGroups      bit           NOT NULL DEFAULT 0,
    ACA_Report_Period        varchar(1)    NOT NULL,
    Measurement_Period_Begin datetime,
    Measurement_Period_End   datetime,
    Eligibility_Status       varchar(15),
    Eligibility_Hours        decimal(9, 2),
    Coverage_Status          varchar(15),
    Coverage_Date_Begin      datetime,
    Coverage_Date_End        datetime,
    Modify_Timestamp         datetime,
    Admin_Period_Begin       datetime,
    Admin_Period_End         datetime,
    Last_ACA_Eval            datetime,
    Stability_Period_Begin   datetime,
    Stability_Period_End     datetime,
    ACA_Hire_Date            datetime,
    ACA_Admin_Status         varchar(15),
    ACA_Classification       varchar(15),
    PRIMARY KEY (Employee_ID, Tax_Group, IsCombinedTaxGroups, ACA_Report_Period)
)
GO

CREATE TABLE PR_GREENSHADES_OPTION (
    Code             varchar(15) NOT NULL PRIMARY KEY,
    Description      varchar(50),
    IsVisible        bit         NOT NULL DEFAULT 1,
    File_Name_Prefix varchar(40),
    File_Name_Suffix varchar(40),
    File_Extension   varchar(8)
)
GO

CREATE TABLE PR_GREENSHADES_TAX_GROUP (
    PRTaxGroupKey varchar(15)  NOT NULL,
    ElementTag    varchar(50)  NOT NULL,
    Value         varchar(255),
    PRIMARY KEY (PRTaxGroupKey, ElementTag)
)
GO
