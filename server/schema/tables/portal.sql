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

CREATE TABLE BC_Batch (
    Batch_ID    int         NOT NULL PRIMARY KEY,
    Employee_ID char(8),
    Status      varchar(10)
)
GO

CREATE TABLE ONBOARDING_STATUS_CODES (
    Onboarding_Status_ID varchar(10) NOT NULL PRIMARY KEY,
    Name                 varchar(50)
)
GO

CREATE TABLE ONBOARDING_REQUESTS (
    Employee_ID          char(8)     NOT NULL,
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
