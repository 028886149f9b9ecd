-- Matches, their criteria and candidates; searches and prospect lists.

CREATE TABLE ZentraMATCHSearches (
    ZentraMATCHKey         char(8)     NOT NULL PRIMARY KEY,
    ZentraMATCHDescription varchar(50),
    OrderKey               char(8)     REFERENCES OrderMaster,
    UserKey                varchar(36),
    Branch_ID              varchar(6)
)
GO

CREATE TABLE ZMColumn (
    ColumnKey                   int          NOT NULL PRIMARY KEY,
    Category                    varchar(50),
    Label                       varchar(50),
    SearchDataType              varchar(60),
    SearchColumn                varchar(255),
    SearchTable                 varchar(255),
    SearchClause                varchar(max),
    JoinClause                  varchar(max),
    IsBetweenDriven             bit          NOT NULL DEFAULT 0,
    SecondCriteriaBetweenDriven bit          NOT NULL DEFAULT 0,
    Viewable                    int,
    ResultExpression            varchar(max),
    SearchIOTable               varchar(255)
)
GO

CREATE TABLE ZMtoLabel (
    ColumnKey  int,
    ScreenName varchar(50),
    FieldName  varchar(50)
)
GO

CREATE TABLE ZMColumnMaster (
    ZentraMATCHKey char(8) NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Column_Number  int     NOT NULL,
    ColumnKey      int,
    PRIMARY KEY (ZentraMATCHKey, Column_Number)
)
GO

CREATE TABLE ZMColumnData (
    ZentraMATCHKey char(8)      NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Employee_ID    char(8)      NOT NULL,
    Column_Number  int          NOT NULL,
    Value          varchar(255),
    PRIMARY KEY (ZentraMATCHKey, Employee_ID, Column_Number)
)
GO

CREATE TABLE ZMCriteriaQuick (
    ZentraMATCHKey char(8)      NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Sequence       int          NOT NULL,
    Column_ID      int,
    Group_Number   int,
    Condition      varchar(50),
    DataValue      varchar(max),
    SortPriority   AS Sequence,
    PRIMARY KEY (ZentraMATCHKey, Sequence)
)
GO

CREATE TABLE ZMCriteriaAdvance (
    ZentraMATCHKey    char(8)      NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Sequence          int          NOT NULL,
    Column_ID         int,
    Group_Number      int,
    Condition         varchar(50),
    DataValue         varchar(max),
    IsSpecialCriteria bit          NOT NULL DEFAULT 0,
    SortPriority      AS Sequence,
    PRIMARY KEY (ZentraMATCHKey, Sequence)
)
GO

-- The criteria that somebody is editing. Clients insert by the order of the columns.
CREATE TABLE WORK_ZMCriteriaAdvance (
    ZentraMATCHKey    char(8)      NOT NULL,
    Bitmap            int,
    Sequence          int          NOT NULL,
    Column_ID         int,
    Group_Number      int,
    Condition         varchar(50),
    DataValue         varchar(max),
    IsSpecialCriteria bit          NOT NULL DEFAULT 0,
    PRIMARY KEY (ZentraMATCHKey, Sequence)
)
GO

CREATE TABLE ZMCriteriaACAWaitingPeriodSearch (
    ZentraMATCHKey        char(8)        NOT NULL PRIMARY KEY REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    PRTaxGroupKey         varchar(15),
    ACAClassification     varchar(15),
    ACAHireDateRangeLower datetime,
    ACAHireDateRangeUpper datetime,
    NumOfHours            decimal(18, 2),
    NumOfWeeks            int
)
GO

CREATE TABLE ZMCriteriaEligibilityReportSearch (
    ZentraMATCHKey   char(8)     NOT NULL PRIMARY KEY REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    BranchKey        varchar(6),
    PlanType         varchar(10),
    PlanCode         varchar(15),
    NumOfDays        int,
    BalanceCondition varchar(2),
    Balance          int
)
GO

CREATE TABLE ZMDetail (
    ZentraMATCHKey char(8) NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Employee_ID    char(8) NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    PercentMatch   int,
    PRIMARY KEY (ZentraMATCHKey, Employee_ID)
)
GO

CREATE TABLE ZMResponse (
    ZentraMATCHKey char(8)     NOT NULL REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Employee_ID    char(8)     NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    State          varchar(50),
    PRIMARY KEY (ZentraMATCHKey, Employee_ID)
)
GO

CREATE TABLE ZMAuditTrail (
    ZentraMATCHKey   char(8)      REFERENCES ZentraMATCHSearches ON DELETE CASCADE,
    Change_DateTime  datetime,
    Change_User      varchar(36),
    Action_Performed varchar(255)
)
GO

CREATE TABLE ZentraSEARCHLibrary (
    LibraryKey        char(8)      NOT NULL PRIMARY KEY,
    Description       varchar(50),
    PrettySearchText  varchar(max),
    BooleanSearchText varchar(max),
    SearchType        varchar(255),
    FreeTextQuery     int,
    AdvancedQuery     int,
    UserID            varchar(36)
)
GO

CREATE TABLE ZentraSearchRecentSearches (
    SearchKey         char(8)      NOT NULL PRIMARY KEY,
    LibraryKey        char(8),
    PrettySearchText  varchar(150),
    BooleanSearchText varchar(max),
    SearchType        varchar(255),
    FreeTextQuery     int,
    AdvancedQuery     int,
    UserID            varchar(36),
    SearchDatetime    datetime     DEFAULT GETDATE()
)
GO

-- Hits: an employee's key, or in a mixed list the kind before the key of the résumé, biography or entry.
CREATE TABLE WORK_ZentraSearchResults (
    SearchKey char(8)     NOT NULL,
    ObjectKey varchar(20) NOT NULL,
    Kind      varchar(6),
    RecordKey char(8),
    PRIMARY KEY (SearchKey, ObjectKey)
)
GO

CREATE TABLE FullTextSearchIgnoreWords (
    IgnoredWord varchar(60) NOT NULL PRIMARY KEY
)
GO

CREATE TABLE ZSList (
    ZSListKey      int          NOT NULL PRIMARY KEY,
    ListName       varchar(100),
    IsPublic       bit          NOT NULL DEFAULT 0,
    IsExpanded     bit          NOT NULL DEFAULT 0,
    IsMerge        bit          NOT NULL DEFAULT 0,
    CreateDatetime datetime     DEFAULT GETDATE(),
    UserOwner      varchar(36)
)
GO

-- An item with a table asks whether that table has a row which SearchClause joins to the list's.
CREATE TABLE ZSCriteria (
    ZSCriteriaKey int          NOT NULL PRIMARY KEY,
    Description   varchar(60),
    BelongsTo     varchar(20),
    SearchTable   varchar(255),
    SearchColumn  varchar(255),
    SearchClause  varchar(max)
)
GO

CREATE TABLE ZSListCriteria (
    ZSListKey       int          NOT NULL REFERENCES ZSList ON DELETE CASCADE,
    ZSCriteriaKey   int          NOT NULL,
    Grouping        int,
    Condition       varchar(20),
    ConditionValue  varchar(255),
    ConditionValue2 varchar(255)
)
GO

-- What each user has found: others may see more, or less.
CREATE TABLE ZSListResult (
    ZSListKey    int          NOT NULL REFERENCES ZSList ON DELETE CASCADE,
    CustomerName varchar(100),
    DivisionName varchar(100),
    ContactName  varchar(50),
    OrderKey     char(8),
    Phone        varchar(20),
    Email        varchar(75),
    CustomerKey  char(8),
    DivisionKey  char(8),
    ContactKey   char(8),
    UserKey      varchar(36)  DEFAULT dbo.LoginUser()
)
GO

-- Those of an older database are whose the list is.
UPDATE ZSListResult SET UserKey = (SELECT UserOwner FROM ZSList WHERE ZSList.ZSListKey = ZSListResult.ZSListKey) WHERE UserKey IS NULL
GO

-- People sent to a calling or messaging service, and what each of them answered.
CREATE TABLE EXPORT_LIST (
    Export_ID      int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Format_Code    varchar(10)        NOT NULL,
    Description    varchar(128),
    ZentraMATCHKey char(8),
    Created        datetime           NOT NULL DEFAULT GETDATE(),
    Broadcast_ID   varchar(50)
)
GO

CREATE TABLE EXPORT_LIST_MEMBERSHIP (
    Export_ID   int           NOT NULL,
    Employee_ID char(8),
    Contact_ID  char(8),
    Call_Result varchar(50),
    Call_Detail varchar(1000)
)
GO
