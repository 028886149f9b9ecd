-- General ledger, receivables and the copies that the back office leaves.

CREATE TABLE GL_CORPORATION (
    Corporation int         NOT NULL PRIMARY KEY,
    Description varchar(50)
)
GO

CREATE TABLE GL_DEPARTMENT (
    Department  int         NOT NULL PRIMARY KEY,
    Description varchar(50)
)
GO

CREATE TABLE GL_ACCOUNT_CATEGORY (
    Code            varchar(15) NOT NULL PRIMARY KEY,
    Description     varchar(50),
    GL_Closing_Type varchar(10)
)
GO

CREATE TABLE GL_ACCOUNT (
    Account     int         NOT NULL PRIMARY KEY,
    Subaccount  int,
    Description varchar(50)
)
GO

CREATE TABLE GL_POSTING_DEFAULT (
    Posting_ID varchar(30) NOT NULL PRIMARY KEY,
    Account    int,
    Category   varchar(50)
)
GO

CREATE TABLE GL_CHECKBOOK (
    CheckbookKey   varchar(15) NOT NULL PRIMARY KEY,
    Description50  varchar(50),
    IsVisible      bit         NOT NULL DEFAULT 1,
    BranchKey      varchar(6),
    ACH_ActivateDD bit         NOT NULL DEFAULT 0
)
GO

CREATE TABLE GL_CHECKBOOK_REGISTER (
    RegisterKey     int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    PRHistoryKey    int,
    Payee           varchar(50),
    ReconcileStatus char(1),
    VoidDate        datetime,
    VoidComment     varchar(100)
)
GO

-- Invoices (IVC...), credit memos (CRM..., with amounts below zero) and debit memos (DRM...).
CREATE TABLE AR_DOCUMENT (
    DocumentKey       varchar(20) NOT NULL PRIMARY KEY,
    BillingProfileKey char(8),
    BatchKey          int,
    DocumentDate      datetime,
    DueDate           datetime,
    Amount            money       NOT NULL DEFAULT 0,
    PaidAmount        money       NOT NULL DEFAULT 0,
    PaidDate          datetime
)
GO

-- Their lines. DYNDocType is 1 for an invoice, 2 for a credit memo and 3 for a debit memo; IsPrintNeeded the group that waits for print, or 0.
CREATE TABLE EINVLineCastDYN (
    DYNInvcNmbr             varchar(21),
    IsPrintNeeded           int,
    PrintDate               datetime,
    BPTemplateCode          varchar(8),
    OMProfitCenterKey       varchar(6),
    InvoiceDate             datetime,
    CustomerKey             char(8),
    Amount                  money,
    Invoice_Delivery_Method varchar(3),
    DYNDocType              int,
    PurchaseOrder           varchar(50),
    TimecardLineKey         int
)
GO

CREATE TABLE DYNCLONE_UPR40600_UPR_SETP_Pay_Type (
    PAYRCORD varchar(7)  NOT NULL PRIMARY KEY,
    DSCRIPTN varchar(31),
    PAYTYPE  int
)
GO

CREATE TABLE DYNCLONE_UPR40700_UPR_SETP_Workers_Comp (
    WRKRCOMP  varchar(15)    NOT NULL,
    CompanyID int            NOT NULL,
    DSCRIPTN  varchar(50),
    STATECD   varchar(2),
    WKCMPMTH  int,
    WKCMPAMT  money,
    WKCMPUNT  decimal(19, 4),
    WKCMPCNT  int,
    WCMOTMTH  int,
    WCWGLIMT  money,
    PRIMARY KEY (WRKRCOMP, CompanyID)
)
GO

CREATE TABLE DYNCLONE_UPR40900_UPR_SETP_Deduction (
    DEDUCTON   varchar(10)    NOT NULL,
    DSCRIPTN   varchar(31),
    VARDEDTN   int,
    CompanyID  int            NOT NULL,
    DEDNMTHD   int,
    DEDCAMNT_1 money,
    DEDNPRCT_1 decimal(10, 4),
    PRIMARY KEY (DEDUCTON, CompanyID)
)
GO

CREATE TABLE NARB_QUEL_COMPANY_BRANCH_LINK (
    CompanyID int,
    BranchID  varchar(6)  NOT NULL PRIMARY KEY,
    INTERID   varchar(5),
    CMPNYNAM  varchar(65)
)
GO
