-- The web portal, onboarding and background checks.

CREATE TABLE portal_site (
    Site_ID     varchar(20) NOT NULL PRIMARY KEY,
    Description varchar(50)
)
GO

CREATE TABLE portal_accounts (
    Account_ID                int         NOT NULL PRIMARY KEY,
    Registration_Timestamp    datetime,
    Employee_Is_Enabled       bit         NOT NULL DEFAULT 0,
    Contact_Is_Enabled        bit         NOT NULL DEFAULT 0,
    Contact_Visible_Bill_Rate bit         NOT NULL DEFAULT 0,
    Contact_AR_Access         varchar(10),
    Contact_Order_Access      varchar(10)
)
GO

CREATE TABLE portal_jobs_applied (
    Order_ID            char(8)     NOT NULL REFERENCES OrderMaster ON DELETE CASCADE,
    Employee_ID         char(8)     NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Review_Status       varchar(4),
    ApprovalPending     datetime,
    ApprovalPendingType varchar(36),
    PRIMARY KEY (Order_ID, Employee_ID)
)
GO

CREATE TABLE portal_timecard_notify_type (
    Code        varchar(10)  NOT NULL PRIMARY KEY,
    Description varchar(60),
    Screen_Text varchar(max)
)
GO

-- Letters that the portal writes to people whose account is new or changed.
CREATE TABLE PORTAL_LETTER (
    Letter_ID   int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Site_ID     varchar(20),
    Employee_ID char(8),
    Contact_ID  char(8),
    Is_New      bit                NOT NULL,
    Queued      datetime           NOT NULL DEFAULT GETDATE(),
    Is_Sent     bit                NOT NULL DEFAULT 0
)
GO

-- Background checks: NEW, SUB (submitted), PENDING, COMPLETE.
CREATE TABLE BC_Batch (
    Batch_ID     int           NOT NULL PRIMARY KEY,
    Employee_ID  char(8),
    Status       varchar(10),
    Requested    datetime      NOT NULL DEFAULT GETDATE(),
    Requested_By varchar(36)   DEFAULT dbo.LoginUser(),
    Report_URL   varchar(1000)
)
GO

CREATE TABLE ONBOARDING_STATUS_CODES (
    Onboarding_Status_ID varchar(10) NOT NULL PRIMARY KEY,
    Name                 varchar(50)
)
GO

CREATE TABLE ONBOARDING_REQUESTS (
    Employee_ID          char(8)     NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    Last_Status          varchar(10),
    Last_Status_DateTime datetime
)
GO

CREATE TABLE ONBOARDING_LOG (
    Employee_ID      char(8),
    Message_Text     varchar(max),
    Create_Timestamp datetime
)
GO

-- Files that wait for the provider.
CREATE TABLE ONBOARDING_OUTBOUND (
    Outbound_Filename varchar(255) NOT NULL PRIMARY KEY,
    Value             varchar(max),
    Is_Sent           bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE ONBOARDING_INBOUND (
    Onboarding_Inbound_ID int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Employee_ID           char(8)            NOT NULL,
    Onboarding_Vendor_ID  varchar(10),
    Received              datetime           NOT NULL DEFAULT GETDATE()
)
GO

CREATE TABLE ONBOARDING_INBOUND_EF (
    Inbound_Filename varchar(255)   NOT NULL PRIMARY KEY,
    Value            varbinary(max),
    Is_Processed     bit            NOT NULL DEFAULT 0,
    IsBadFile        bit            NOT NULL DEFAULT 0
)
GO

CREATE TABLE ONBOARDING_INBOUND_OBJECTS (
    Inbound_Filename varchar(255)   NOT NULL PRIMARY KEY,
    Value            varbinary(max),
    Is_Processed     bit            NOT NULL DEFAULT 0,
    IsBadFile        bit            NOT NULL DEFAULT 0
)
GO

CREATE TABLE ONBOARDING_INBOUND_VALUES (
    Onboarding_Inbound_ID int,
    Onboarding_Vendor_ID  varchar(10),
    Field_Name            varchar(100),
    Value                 varchar(max)
)
GO
