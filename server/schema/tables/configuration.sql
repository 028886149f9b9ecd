-- Settings, screens, labels, locks and the files that workstations fetch.

-- Who is logged in, as profiles name him: a Windows login comes with its domain.
CREATE FUNCTION dbo.LoginUser () RETURNS varchar(36) AS
BEGIN
    RETURN SUBSTRING(ORIGINAL_LOGIN(), CHARINDEX('\', ORIGINAL_LOGIN()) + 1, 36)
END
GO

-- A secret value is stored sealed with SecretKey and never leaves in a workstation's files.
CREATE TABLE QORSysConfig (
    ConfigKey     varchar(255) NOT NULL PRIMARY KEY,
    ValueString   varchar(max),
    DataType      char(1)      DEFAULT 'S',
    IsQOROnly     bit          NOT NULL DEFAULT 0,
    Description   varchar(max),
    IsGenerateKey bit          NOT NULL DEFAULT 0,
    IsSecret      bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE CFG_Domain (
    Domain_ID                   varchar(15) NOT NULL PRIMARY KEY DEFAULT 'DOMAIN',
    Business_Type               char(1),
    Selection                   char(1),
    Minimum_Wage                money,
    Admin_Last_Update           datetime,
    Version                     varchar(20),
    BillingCode_UD_1            varchar(50),

    BillingCode_UD_2            varchar(50),
    BillingCode_UD_3            varchar(50),

    BillingMaster_UD_1          varchar(50),
    BillingMaster_UD_2          varchar(50),
    BillingMaster_UD_3          varchar(50),
    BillingMaster_UD_4          varchar(50),
    BillingMaster_UD_5          varchar(50),
    BillingMaster_UD_6          varchar(50),

    Customer_UD_1               varchar(50),
    Customer_UD_2               varchar(50),
    Customer_UD_3               varchar(50),

    Benefit_UD_1                varchar(50),
    Benefit_UD_2                varchar(50),
    Benefit_UD_3                varchar(50),
    Benefit_UD_4                varchar(50),
    Benefit_UD_5                varchar(50),
    Benefit_UD_6                varchar(50),
    Benefit_UD_7                varchar(50),
    Benefit_UD_8                varchar(50),

    Contact_UD_1                varchar(50),
    Contact_UD_2                varchar(50),
    Contact_UD_3                varchar(50),

    Credit_UD_1                 varchar(50),
    Credit_UD_2                 varchar(50),
    Credit_UD_3                 varchar(50),

    Division_UD_1               varchar(50),
    Division_UD_2               varchar(50),
    Division_UD_3               varchar(50),

    Application_UD_1            varchar(50),
    Application_UD_2            varchar(50),
    Application_UD_3            varchar(50),

    Availability_UD_1           varchar(50),
    Availability_UD_2           varchar(50),

    Interview_UD_1              varchar(50),
    Interview_UD_2              varchar(50),
    Interview_UD_3              varchar(50),

    Payroll_UD_1                varchar(50),
    Payroll_UD_2                varchar(50),
    Payroll_UD_3                varchar(50),

    Assignment_UD_1             varchar(50),
    Assignment_UD_2             varchar(50),
    Assignment_UD_3             varchar(50),

    Order_UD_1                  varchar(50),
    Order_UD_2                  varchar(50),
    Order_UD_3                  varchar(50),

    Worksite_UD_1               varchar(50),
    Worksite_UD_2               varchar(50),
    Worksite_UD_3               varchar(50),

    Employee_UD_1               varchar(50),
    Employee_UD_2               varchar(50),
    Employee_UD_3               varchar(50),

    Test_UD_1                   varchar(50),
    Test_UD_2                   varchar(50),
    Test_UD_3                   varchar(50),
    Test_UD_4                   varchar(50),
    Test_UD_5                   varchar(50),
    Test_UD_6                   varchar(50),
    Test_UD_7                   varchar(50),
    Test_UD_8                   varchar(50),
    Test_UD_9                   varchar(50),
    Test_UD_10                  varchar(50),
    Test_UD_11                  varchar(50),
    Test_UD_12                  varchar(50),
    Test_UD_13                  varchar(50),
    Test_UD_14                  varchar(50),
    Test_UD_15                  varchar(50),
    Test_UD_16                  varchar(50),
    Test_UD_17                  varchar(50),
    Test_UD_18                  varchar(50),
    Test_UD_19                  varchar(50),
    Test_UD_20                  varchar(50),
    Test_UD_21                  varchar(50),
    Test_UD_22                  varchar(50),
    Test_UD_23                  varchar(50),
    Test_UD_24                  varchar(50),
    Test_UD_25                  varchar(50),

    Employee_UD_Phone_1         varchar(50),
    Employee_UD_Phone_2         varchar(50),
    Employee_UD_Email_Address_1 varchar(50),
    Employee_UD_Email_Address_2 varchar(50),

    Customer_UD_Email_Address_1 varchar(50),
    Customer_UD_Email_Address_2 varchar(50),

    Division_UD_Email_Address_1 varchar(50),
    Division_UD_Email_Address_2 varchar(50),

    Contact_UD_Email_Address_1  varchar(50),
    Contact_UD_Email_Address_2  varchar(50),

    Vendor_UD_Email_Address_1   varchar(50),
    Vendor_UD_Email_Address_2   varchar(50),
    Vendor_UD_1                 varchar(50),
    Vendor_UD_2                 varchar(50),
    Vendor_UD_3                 varchar(50),

    Test_UD_26                  varchar(50),
    Test_UD_27                  varchar(50),
    Test_UD_28                  varchar(50),
    Test_UD_29                  varchar(50),
    Test_UD_30                  varchar(50),
    Test_UD_31                  varchar(50),
    Test_UD_32                  varchar(50),
    Test_UD_33                  varchar(50),
    Test_UD_34                  varchar(50),
    Test_UD_35                  varchar(50),
    Test_UD_36                  varchar(50),
    Test_UD_37                  varchar(50),
    Test_UD_38                  varchar(50),
    Test_UD_39                  varchar(50),
    Test_UD_40                  varchar(50),
    Test_UD_41                  varchar(50),
    Test_UD_42                  varchar(50),
    Test_UD_43                  varchar(50),
    Test_UD_44                  varchar(50),
    Test_UD_45                  varchar(50),
    Test_UD_46                  varchar(50),
    Test_UD_47                  varchar(50),
    Test_UD_48                  varchar(50),
    Test_UD_49                  varchar(50),
    Test_UD_50                  varchar(50)
)
GO

CREATE TABLE CFG_ScreenSequence (
    ContextID            int         NOT NULL,
    ScreenID             varchar(10) NOT NULL,
    Fixed                int         DEFAULT 0,
    Required             int         DEFAULT 0,
    Visible              int         DEFAULT 1,
    Position             int         NOT NULL,
    FerrowPosition       int         DEFAULT 0,
    Repeats              int         DEFAULT 0,
    Description          varchar(50),
    FormName             varchar(50),
    DescriptionChangable varchar(10),
    HelpID               varchar(20),
    PRIMARY KEY (ContextID, ScreenID, Position)
)
GO

CREATE TABLE CFG_Lock (
    Host_ID       varchar(30)  NOT NULL,
    Table_Name    varchar(30)  NOT NULL,
    ID            varchar(50)  NOT NULL,
    Lock_Type     char(1)      DEFAULT 'R',
    User_ID       varchar(128),
    Lock_DateTime datetime,
    Belongs_To    varchar(50), -- the master whose record it is: 'EM00000012'
    UNIQUE (Table_Name, ID)
)
GO

CREATE TABLE QORScreenLabels (
    ScreenName   varchar(50)    NOT NULL,
    FieldName    varchar(50)    NOT NULL,
    Caption      varchar(62),
    FontColor    varchar(30),
    Visible      bit            NOT NULL DEFAULT 1,
    ReadOnly     bit            NOT NULL DEFAULT 0,
    HelpURL      varchar(255),
    LabelGroup   varchar(50),
    Password     varbinary(256),
    UserRequired bit            NOT NULL DEFAULT 0,
    UNIQUE (ScreenName, FieldName, LabelGroup)
)
GO

CREATE TABLE QORCustomFieldDefinitions (
    ComponentID      varchar(10)   NOT NULL PRIMARY KEY,
    ComponentType    varchar(2),
    Height           varchar(10),
    A_QOREwidth      varchar(10),
    A_QORLookupTable varchar(100),
    A_QORLookupType  varchar(2),
    A_QORDef         varchar(50),
    A_QORSColumn     varchar(2),
    Items            varchar(8000)
)
GO

CREATE TABLE QORCustomFieldValues (
    ComponentID  varchar(10)   NOT NULL,
    ComponentKey varchar(50)   NOT NULL,
    Value        varchar(8000),
    PRIMARY KEY (ComponentID, ComponentKey)
)
GO

CREATE TABLE QORRAVLDefinitions (
    RAVLType    int          NOT NULL,
    ComponentID varchar(15)  NOT NULL,
    SequenceID  int          NOT NULL,
    ColumnData  varchar(255),
    PRIMARY KEY (RAVLType, ComponentID, SequenceID)
)
GO

CREATE TABLE CustomQueries (
    Query_ID         int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    QueryDescription varchar(50),
    TheQuery         varchar(8000),
    IsPublic         bit                NOT NULL DEFAULT 0,
    UseExcel         bit                NOT NULL DEFAULT 0,
    Format           int
)
GO

CREATE TABLE TABROLES (
    SequenceKey int          NOT NULL,
    UserKey     varchar(36),
    LineData    varchar(500)
)
GO

CREATE TABLE UserProfileSettings (
    RowKey   int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    UserKey  varchar(128),
    LineData varchar(max)
)
GO

CREATE TABLE QORSysWorkstationFiles (
    OSFileName  varchar(255) NOT NULL PRIMARY KEY,
    BinaryImage image,
    MD5Checksum varchar(32)
)
GO

CREATE TABLE ATTACHMENTS (
    Attachment_ID int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Type          varchar(3),
    Context_ID    varchar(50),
    Title         varchar(100),
    FileName      varchar(256),
    Blob          image
)
GO

CREATE TABLE PERFORMANCE_SNAPSHOT_CONFIGURATION (
    Snapshot_ID    int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Description512 varchar(512)
)
GO

CREATE TABLE HISTORY_SYSTEM_SM (
    ServerDateTime datetime     DEFAULT GETDATE(),
    SMIdentifier   varchar(100),
    SQLCommand     varchar(max)
)
GO

CREATE TABLE PHYSICAL_OB_TABLE (
    TableKey   varchar(128) NOT NULL PRIMARY KEY,
    PrettyName varchar(50),
    IOClass    char(1),
    IOModify   char(1)
)
GO

CREATE TABLE PHYSICAL_OB_REPORT (
    ReportKey  varchar(20)  NOT NULL PRIMARY KEY,
    Title1     varchar(80),
    SQLCommand varchar(max)
)
GO

CREATE TABLE ADMINISTRATIVE_PROCESSES (
    Process_ID  varchar(20) NOT NULL PRIMARY KEY,
    Description varchar(50)
)
GO

CREATE TABLE COMPANY (
    CompanyKey    varchar(10) NOT NULL PRIMARY KEY,
    Description50 varchar(50)
)
GO

-- The last keys given out: LastKey by FetchNextSequence, LastNumber by NEXTKEYINTEGER.
CREATE TABLE KeySequence (
    SequenceName varchar(50) NOT NULL PRIMARY KEY,
    LastKey      int         NOT NULL DEFAULT 0,
    LastNumber   int         NOT NULL DEFAULT 0
)
GO
