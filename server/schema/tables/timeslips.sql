-- Time-slip batches and the staging tables of imports.

CREATE TABLE AIM_Batch (
    BatchKey         int         NOT NULL PRIMARY KEY,
    BatchType        char(1),
    PayrollStatus    varchar(3),
    BillingStatus    varchar(3),
    InvoiceDate      datetime,
    Comment          varchar(60),
    ProfitCenterKey  varchar(6),
    TransactionCount int         DEFAULT 0,
    CreateUser       varchar(36) DEFAULT dbo.LoginUser(),
    LastWeekEnding   datetime
)
GO

CREATE TABLE AIM_Timecard (
    TimecardKey        int         NOT NULL PRIMARY KEY,
    BatchKey           int         REFERENCES AIM_Batch ON DELETE CASCADE,
    DocumentNumber     varchar(10),
    PONumber           varchar(50),
    WeekEnding         datetime,
    StartDate          datetime,
    DaysWorked         int,
    WeeksWorked        int,
    AssignmentKey      char(8),
    EmployeeKey        char(8),
    OrderKey           char(8),
    InvoiceField01Data varchar(15),
    InvoiceField02Data varchar(15),
    InvoiceField03Data varchar(15),
    BillingProfileKey  char(8),    -- where the order has changed since: that of the customer for whom it was worked,
    Branch_ID          varchar(6), -- the branch that sent him,
    OwnerUser          varchar(36), -- and whose assignment it was
    HasOwnFee          bit         NOT NULL DEFAULT 0, -- somebody told the health care fee himself: it doesn't follow the hours
    HasOwnRates        bit         NOT NULL DEFAULT 0  -- the file that it came with told them: they needn't be the assignment's
)
GO

CREATE TABLE AIM_Deduction (
    RowKey          int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    BatchKey        int,
    EmployeeKey     char(8),
    DeductionKey    varchar(15),
    DeductionMethod varchar(10),
    Amount          money,
    WeekEnding      datetime,
    Comment50       varchar(50),
    IsWaiting       bit         NOT NULL DEFAULT 0 -- its batch was paid, but there was no check to take it from
)
GO

CREATE TABLE AID_BatchError (
    BatchKey    int,
    TimecardKey int,
    Severity    char(1),
    Message     varchar(255)
)
GO

CREATE TABLE IMPORT_IIF (
    Import_ID        int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    AssignmentKey    char(8),
    PayBillCode      varchar(6),
    Units            decimal(18, 4),
    WeekEnding       datetime,
    TransactionType  int,
    PayRateOverride  money,
    BillRateOverride money,
    Reference        varchar(50)
)
GO

CREATE TABLE IMPORT_IIF_FIELDS (
    Import_ID  int          NOT NULL,
    Field_ID   int          NOT NULL,
    FieldValue varchar(255),
    PRIMARY KEY (Import_ID, Field_ID)
)
GO

CREATE TABLE IMPORT_TC_PAYCODE_FORMAT (
    Format_ID          int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Format_Name        varchar(50),
    Format_Description varchar(254)
)
GO

CREATE TABLE IMPORT_TC_PAYCODE_MAPPING (
    Format_ID       int         NOT NULL REFERENCES IMPORT_TC_PAYCODE_FORMAT ON DELETE CASCADE,
    PayCode_ToMap   varchar(50) NOT NULL,
    Calvane_PayCode varchar(6),
    PRIMARY KEY (Format_ID, PayCode_ToMap)
)
GO

-- What was worked, for each pay code: units, rate and amount for the employee, the customer and a vendor.
CREATE TABLE AIM_TimecardLine (
    LineKey      int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    TimecardKey  int                NOT NULL REFERENCES AIM_Timecard ON DELETE CASCADE,
    PayBillCode  varchar(6)         CONSTRAINT AIM_TimecardLine_Code REFERENCES CodePayBill, -- units of an unknown code would be left out of everything
    PayUnits     decimal(9, 4)      DEFAULT 0,
    PayRate      money              DEFAULT 0,
    PayAmount    money              DEFAULT 0,
    BillUnits    decimal(9, 4)      DEFAULT 0,
    BillRate     money              DEFAULT 0,
    BillAmount   money              DEFAULT 0,
    VendorKey    char(8),
    VendorUnits  decimal(9, 4)      DEFAULT 0,
    VendorRate   money              DEFAULT 0,
    VendorAmount money              DEFAULT 0
)
GO

-- In an older database such codes could be deleted. They come back, hidden.
IF OBJECT_ID('AIM_TimecardLine_Code') IS NULL
BEGIN
    INSERT INTO CodePayBill (Code, Description, Occurrences)
    SELECT DISTINCT PayBillCode, PayBillCode, 0 FROM AIM_TimecardLine WHERE PayBillCode NOT IN (SELECT Code FROM CodePayBill)
    ALTER TABLE AIM_TimecardLine ADD CONSTRAINT AIM_TimecardLine_Code FOREIGN KEY (PayBillCode) REFERENCES CodePayBill
END
GO

-- Lines of paid batches that would have made somebody's check less than nothing. They come with his next one.
CREATE TABLE PRWaitingLine (
    LineKey int NOT NULL PRIMARY KEY REFERENCES AIM_TimecardLine ON DELETE CASCADE
)
GO

-- Time cards (W) and payslips (T) from the portal. Those with a batch are taken; CheckedOutBy is the session that is taking them.
CREATE TABLE WEB_TIMECARD (
    CardKey       int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Source        char(1)            NOT NULL DEFAULT 'W',
    AssignmentKey char(8)            NOT NULL REFERENCES OrderAssignment ON DELETE CASCADE,
    WeekEnding    datetime           NOT NULL,
    Status        char(1)            NOT NULL DEFAULT '0',
    BatchKey      int                REFERENCES AIM_Batch ON DELETE SET NULL,
    CheckedOutBy  int,
    NotifyType    varchar(15)
)
GO

CREATE TABLE WEB_TIMECARD_LINE (
    CardKey     int           NOT NULL REFERENCES WEB_TIMECARD ON DELETE CASCADE,
    PayBillCode varchar(6)    NOT NULL,
    Units       decimal(9, 4) NOT NULL,
    PRIMARY KEY (CardKey, PayBillCode)
)
GO
