-- Branches, users, their rights, groups and roles.

CREATE TABLE CFG_BranchProfile (
    Branch_ID              varchar(6)     NOT NULL PRIMARY KEY,
    Branch_Name            varchar(30),
    BranchNumber           decimal(10, 0),

    IsVisible              bit            NOT NULL DEFAULT 1,
    IsBranchInDataFrenzy   bit            NOT NULL DEFAULT 0,

    PRTaxGroupKey          varchar(15),
    Department             int,
    Gross_Profit_Estimator decimal(9, 4),

    Address1               varchar(50),
    Address2               varchar(50),
    PostalCode             varchar(6),
    PostalCodePlus         varchar(4),
    GeoLocationKey         int,
    City                   varchar(50),
    StateCode              varchar(2),
    Country                varchar(10),

    Phone                  varchar(20),
    Facsimile              varchar(20),

    RAVL_Line_1            varchar(120),
    RAVL_Line_2            varchar(120),
    RAVL_Line_3            varchar(120),

    UserDefined1           varchar(50),
    UserDefined2           varchar(50),
    UserDefined3           varchar(50)
)
GO

CREATE TABLE CFG_UserProfile (
    User_ID                         varchar(36)  NOT NULL PRIMARY KEY,
    First_Name                      varchar(15),
    Last_Name                       varchar(20),
    Title                           varchar(50),
    Branch_ID                       varchar(6)   REFERENCES CFG_BranchProfile,
    TeamKey                         varchar(10)  DEFAULT 'TEAMLESS',
    LabelGroup                      varchar(50),
    DefaultRoleTab                  varchar(20),

    Active                          bit          NOT NULL DEFAULT 1,
    IsVisible                       bit          NOT NULL DEFAULT 1,
    Viewable                        varchar(10)  DEFAULT 'ALL',

    Phone                           varchar(20),
    Facsimile                       varchar(20),
    InternetSMTPEmail               varchar(75),
    InternetHTTPWeb                 varchar(75),
    Social_Security_Number          varchar(11),

    IsAdministrator                 bit          NOT NULL DEFAULT 0,
    IsChangeRoles                   bit          NOT NULL DEFAULT 0,
    IsPersonalRoles                 bit          NOT NULL DEFAULT 0,
    IsAutoUpdate                    bit          NOT NULL DEFAULT 0,
    IsPayrollEdit                   bit          NOT NULL DEFAULT 0,
    IsPayrollView                   bit          NOT NULL DEFAULT 0,
    PrePayrollOnly                  bit          NOT NULL DEFAULT 0,
    IsBillingEdit                   bit          NOT NULL DEFAULT 0,
    IsBillingView                   bit          NOT NULL DEFAULT 0,
    IsACAFeeEdit                    bit          NOT NULL DEFAULT 0,
    IsEnhancedInvoicing             bit          NOT NULL DEFAULT 0,
    IsHistoryEdit                   bit          NOT NULL DEFAULT 0,
    IsPrintDossier                  bit          NOT NULL DEFAULT 0,
    IsPrintReporter                 bit          NOT NULL DEFAULT 0,
    IsWebPublisher                  bit          NOT NULL DEFAULT 0,
    IsInternetPasswordEdit          bit          NOT NULL DEFAULT 0,
    IsFullSSNVisible                bit          NOT NULL DEFAULT 0,
    IsBackgroundCheckRequestAllowed bit          NOT NULL DEFAULT 0,
    IsBackgroundCheckResultsAllowed bit          NOT NULL DEFAULT 0,
    IsTwitterUser                   bit          NOT NULL DEFAULT 0,
    IsTallyrowEdit                  bit          NOT NULL DEFAULT 0,
    IsTallyrowStatus                bit          NOT NULL DEFAULT 0,
    IsDynamicsControl               bit          NOT NULL DEFAULT 0,
    IsCommission                    bit          NOT NULL DEFAULT 0,
    IsCommAllowed                   bit          NOT NULL DEFAULT 0,
    IsUtilityAllowed                bit          NOT NULL DEFAULT 0,
    IsLogViewable                   bit          NOT NULL DEFAULT 0,

    DataFrenzy_Password             varchar(255),
    IsUserInDataFrenzy              bit          NOT NULL DEFAULT 0,
    Twitter_Access_Token            varchar(255),
    Twitter_Access_Secret           varchar(255),
    Twitter_Auth_Pin                varchar(255),
    TalentWise_ClientID             varchar(50),
    TalentWise_AuthKey              varchar(50)
)
GO

CREATE TABLE PHYSICAL_SS_BRANCH_PRIVILEGE (
    UserKey      varchar(36) NOT NULL REFERENCES CFG_UserProfile ON DELETE CASCADE,
    BranchKey    varchar(6)  NOT NULL REFERENCES CFG_BranchProfile ON DELETE CASCADE,
    IsAccessList int         DEFAULT 1,
    PRIMARY KEY (UserKey, BranchKey)
)
GO

-- Rights on screens and named objects are given to groups: 0 full, 1 no deleting, 2 read only, 3 none.
CREATE TABLE SecurityObject (
    Object_ID   varchar(50)  NOT NULL PRIMARY KEY,
    ObjectType  varchar(10)  NOT NULL DEFAULT 'Screen',
    Description varchar(100) NOT NULL DEFAULT ''
)
GO

CREATE TABLE SecurityGroup (
    GroupName   varchar(30)  NOT NULL PRIMARY KEY,
    Description varchar(100) NOT NULL DEFAULT ''
)
GO

CREATE TABLE SecurityGroupMember (
    GroupName varchar(30) NOT NULL REFERENCES SecurityGroup ON DELETE CASCADE,
    User_ID   varchar(36) NOT NULL REFERENCES CFG_UserProfile ON DELETE CASCADE,
    PRIMARY KEY (GroupName, User_ID)
)
GO

CREATE TABLE SecurityGroupObject (
    GroupName   varchar(30) NOT NULL REFERENCES SecurityGroup ON DELETE CASCADE,
    Object_ID   varchar(50) NOT NULL REFERENCES SecurityObject ON DELETE CASCADE,
    AccessLevel tinyint     NOT NULL DEFAULT 0,
    PRIMARY KEY (GroupName, Object_ID)
)
GO

-- What a Windows login may do: its system group, LoginGroup, gives it the role.
CREATE TABLE USERROLE (
    UserRoleKey                     varchar(8)   NOT NULL PRIMARY KEY,
    LabelGroup                      varchar(50),
    ScreenGroupKey                  varchar(30)  REFERENCES SecurityGroup,
    BranchKey                       varchar(6)   REFERENCES CFG_BranchProfile,
    DefaultRoleTab                  varchar(20),
    LoginGroup                      varchar(128),

    IsAdministrator                 bit          NOT NULL DEFAULT 0,
    IsWebPublisher                  bit          NOT NULL DEFAULT 0,
    IsPrintDossier                  bit          NOT NULL DEFAULT 0,
    IsPrintReporter                 bit          NOT NULL DEFAULT 0,
    IsPayrollEdit                   bit          NOT NULL DEFAULT 0,
    IsPayrollView                   bit          NOT NULL DEFAULT 0,
    IsBillingEdit                   bit          NOT NULL DEFAULT 0,
    IsBillingView                   bit          NOT NULL DEFAULT 0,
    IsTallyrowEdit                  bit          NOT NULL DEFAULT 0,
    IsTallyrowStatus                bit          NOT NULL DEFAULT 0,
    IsHistoryEdit                   bit          NOT NULL DEFAULT 0,
    IsLogViewable                   bit          NOT NULL DEFAULT 0,
    IsDynamicsControl               bit          NOT NULL DEFAULT 0,
    IsEnhancedInvoicing             bit          NOT NULL DEFAULT 0,
    IsInternetPasswordEdit          bit          NOT NULL DEFAULT 0,
    IsAutoUpdate                    bit          NOT NULL DEFAULT 0,
    IsFullSSNVisible                bit          NOT NULL DEFAULT 0,
    IsPersonalRole                  bit          NOT NULL DEFAULT 0,
    IsChangeRoles                   bit          NOT NULL DEFAULT 0,
    IsBackgroundCheckRequestAllowed bit          NOT NULL DEFAULT 0,
    IsBackgroundCheckResultsAllowed bit          NOT NULL DEFAULT 0,
    IsTwitterUser                   bit          NOT NULL DEFAULT 0,
    PrePayrollOnly                  bit          NOT NULL DEFAULT 0,
    IsACAFeeEdit                    bit          NOT NULL DEFAULT 0,
    IsCommission                    bit          NOT NULL DEFAULT 0,
    IsCommAllowed                   bit          NOT NULL DEFAULT 0,
    IsUtilityAllowed                bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE USERROLEBRANCH (
    UserRoleKey  varchar(8) NOT NULL REFERENCES USERROLE ON DELETE CASCADE,
    BranchKey    varchar(6) NOT NULL REFERENCES CFG_BranchProfile ON DELETE CASCADE,
    IsAccessList bit        NOT NULL DEFAULT 1,
    PRIMARY KEY (UserRoleKey, BranchKey)
)
GO

-- What the login may do in a screen: 0 everything, 1 change, 2 read, 3 nothing. Who belongs to several groups has the best right.
CREATE FUNCTION dbo.RightTo (@Screen varchar(100)) RETURNS int AS
BEGIN
    RETURN CASE WHEN dbo.LoginUser() = 'sa' THEN 0
                ELSE ISNULL((SELECT MIN(RIGHTS.AccessLevel) FROM SecurityGroupObject RIGHTS, SecurityGroupMember MEMBER
                             WHERE RIGHTS.GroupName = MEMBER.GroupName AND MEMBER.User_ID = dbo.LoginUser() AND RIGHTS.Object_ID = @Screen), 3) END
END
GO

-- Whether he may look into it at all.
CREATE FUNCTION dbo.MaySee (@Screen varchar(100)) RETURNS int AS
BEGIN
    RETURN CASE WHEN dbo.RightTo(@Screen) < 3 THEN 1 ELSE 0 END
END
GO

-- Whether he may enter hours: the list of batches, a batch and a slip are screens of their own.
CREATE FUNCTION dbo.MayEnterSlips () RETURNS int AS
BEGIN
    RETURN CASE WHEN dbo.RightTo('TC02') < 2 OR dbo.RightTo('TC01') < 2 OR dbo.RightTo('TC07') < 2 THEN 1 ELSE 0 END
END
GO
