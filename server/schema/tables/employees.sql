-- Employees and what belongs to them.

CREATE TABLE EmployeeMaster (
    Employee_ID                        char(8)        NOT NULL PRIMARY KEY,
    EmployeeNumber                     int,
    Salutation                         varchar(15),
    First_Name                         varchar(20)    NOT NULL,
    Middle_Name                        varchar(20),
    Last_Name                          varchar(25)    NOT NULL,
    NickName                           varchar(20),

    Status                             varchar(15)    NOT NULL DEFAULT '1',
    Branch_ID                          varchar(6)     REFERENCES CFG_BranchProfile,
    UserOwner                          varchar(36),
    Classification                     varchar(15),
    Service_Area                       varchar(50),
    Specialty                          varchar(50),

    ResidenceAddress1                  varchar(30),
    ResidenceAddress2                  varchar(30),
    ResidencePostalCode                varchar(6),
    ResidencePostalCodePlus            varchar(4),
    ResidenceGeoLocationKey            int            DEFAULT 0,
    ResidenceCity                      varchar(50),
    ResidenceStateCode                 varchar(2),
    ResidenceCounty                    varchar(10),
    ResidenceCountry                   varchar(10),

    Address1                           varchar(30),
    Address2                           varchar(30),
    PostalCode                         varchar(6),
    PostalCodePlus                     varchar(4),
    GeoLocationKey                     int            DEFAULT 0,
    City                               varchar(50),
    StateCode                          varchar(2),
    County                             varchar(10),
    Country                            varchar(10),

    Phone                              varchar(20),
    Phone2                             varchar(20),
    Phone3                             varchar(20),
    Phone2Label                        varchar(15),
    Phone3Label                        varchar(15),
    Facsimile                          varchar(20),
    MobilePhone                        varchar(20),
    SMSCarrier                         varchar(15),
    InternetSMTPEmail                  varchar(75),
    Email_2                            varchar(75),
    InternetHTTPWeb                    varchar(200),
    InternetHTTPWeb2                   varchar(200),

    EmergencyContact_First_Name        varchar(30),
    EmergencyContact_Last_Name         varchar(30),
    EmergencyContact_Relationship      varchar(254),
    EmergencyContact_Address1          varchar(50),
    EmergencyContact_Address2          varchar(30),
    EmergencyContact_PostalCode        varchar(6),
    EmergencyContact_PostalCodePlus    varchar(4),
    EmergencyContact_GeoLocationKey    int            DEFAULT 0,
    EmergencyContact_PhoneWork         varchar(20),
    EmergencyContact_PhoneEvening      varchar(20),
    EmergencyContact_PhoneDaytime      varchar(20),
    EmergencyContact_Email             varchar(75),

    PlacementTemporary                 bit            NOT NULL DEFAULT 0,
    PlacementContract                  bit            NOT NULL DEFAULT 0,
    PlacementTemporaryToHire           bit            NOT NULL DEFAULT 0,
    PlacementCareer                    bit            NOT NULL DEFAULT 0,
    PlacementOther                     bit            NOT NULL DEFAULT 0,
    PlacementComment                   varchar(50),

    Source                             varchar(15),
    SourceDate                         datetime,
    SourceComment                      varchar(50),
    Alert_Message                      varchar(254),
    HotDate                            datetime,
    HotComment                         varchar(50),
    ApprovalPending                    datetime,
    ApprovalPendingType                varchar(36),

    UserDefined1                       varchar(50),
    UserDefined2                       varchar(50),
    UserDefined3                       varchar(50),
    UserDefined4                       varchar(75),
    UserDefined5                       varchar(75),
    UserDefined4Label                  varchar(15),
    UserDefined5Label                  varchar(15),

    Person_ID                          char(8),
    WebAccount                         int,
    WebRegistrationCode                varchar(30),
    InternetPassword                   varchar(50),
    TempBuddyId                        int            DEFAULT 0,
    DynamicsKey                        varchar(20),
    IsManageTimecard                   bit            NOT NULL DEFAULT 0,
    IsManageExpenses                   bit            NOT NULL DEFAULT 0,
    IsManageBio                        bit            NOT NULL DEFAULT 0,
    IsManageSkills                     bit            NOT NULL DEFAULT 0,
    IsManageCalendar                   bit            NOT NULL DEFAULT 0,
    IsManageSchedule                   bit            NOT NULL DEFAULT 0,

    Assignment_Active_Count            int            DEFAULT 0,
    Assignment_Active_SoftBooked_Count int            DEFAULT 0,
    Assignment_Total_Count             int            DEFAULT 0,
    CALC_Estimated_End                 datetime,
    HoursAvailable                     decimal(10, 2),

    CreateDatetime                     datetime       DEFAULT GETDATE(),
    CreateUser                         varchar(36)    DEFAULT dbo.LoginUser(),
    ModifyDatetime                     datetime       DEFAULT GETDATE()
)
GO

CREATE TABLE EmployeeServiceArea (
    Employee_ID  char(8)     NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Service_Area varchar(15) NOT NULL,
    PRIMARY KEY (Employee_ID, Service_Area)
)
GO

CREATE TABLE EmployeeSpecialty (
    EmployeeKey   char(8)     NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    SpecialtyCode varchar(15) NOT NULL,
    Years         decimal(5, 2),
    PRIMARY KEY (EmployeeKey, SpecialtyCode)
)
GO

CREATE TABLE EmployeeSkill (
    Employee_ID           char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Skill_ID              varchar(9)   NOT NULL,
    Status                varchar(15),
    Years_Experience      int,
    Actual_Job_Experience bit          NOT NULL DEFAULT 0,
    Confidence            varchar(15),
    Comment               varchar(max)
)
GO

CREATE TABLE EmployeeDOT (
    EmployeeDOT_ID   char(8)      NOT NULL PRIMARY KEY,
    Employee_ID      char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    DOT_Code         varchar(9),
    Industry_Code    varchar(4),
    Years_Experience int,
    Confidence       varchar(15),
    Comment          varchar(max)
)
GO

CREATE TABLE EmployeeAvailability (
    Employee_ID            char(8)       NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    First_Date_Available   datetime,
    Weekly_Hour_Preference decimal(9, 2),
    Wage_Required          money,
    Salary_Required        money,
    WageDesired            money,
    SalaryDesired          money,
    Maximum_Travel_Mileage int,
    Overtime               bit           NOT NULL DEFAULT 0,
    Transportation         varchar(15),
    Notice_Required        varchar(15),
    Assignment_Duration    varchar(15),

    Monday_Shift           varchar(15),
    Tuesday_Shift          varchar(15),
    Wednesday_Shift        varchar(15),
    Thursday_Shift         varchar(15),
    Friday_Shift           varchar(15),
    Saturday_Shift         varchar(15),
    Sunday_Shift           varchar(15),

    Comment                varchar(4096),
    Layoff                 bit           NOT NULL DEFAULT 0,
    Student                bit           NOT NULL DEFAULT 0,

    SundayHours            decimal(5, 2),
    MondayHours            decimal(5, 2),
    TuesdayHours           decimal(5, 2),
    WednesdayHours         decimal(5, 2),
    ThursdayHours          decimal(5, 2),
    FridayHours            decimal(5, 2),
    SaturdayHours          decimal(5, 2),
    Last_Date_Available    datetime,
    User_Defined_1         varchar(50),
    User_Defined_2         varchar(50)
)
GO

CREATE TABLE EMPLOYEE_MICRO_AVAILABILITY (
    Employee_ID       char(8)               NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Start_Date        datetime              NOT NULL,
    Available_Minutes int,
    Bitmask           char(96),
    CurrentBitmask    char(96),
    EMA_ID            bigint IDENTITY(1, 1),
    PRIMARY KEY (Employee_ID, Start_Date)
)
GO

CREATE TABLE EmployeeApplication (
    Employee_ID                            char(8)       NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    Recruiting_Source_Detail               varchar(50),
    Application_Date                       datetime,
    Lifting_Ability                        varchar(15),
    Recruiting_Source                      varchar(15),
    Smoking_Acceptable                     bit           NOT NULL DEFAULT 0,

    Driver_License_Number                  varchar(25),
    Driver_License_State                   varchar(2),

    Drug_Test_Response                     bit           NOT NULL DEFAULT 0,
    IsDrugTestRequirementMet               bit           NOT NULL DEFAULT 0,
    Drug_Test_Taken_Date                   datetime,
    Drug_Test_Taken_Result                 varchar(15),
    Drug_Test_Comment                      varchar(254),

    Conviction_Date                        varchar(6),
    Conviction_City                        varchar(20),
    Conviction_State                       varchar(2),
    Conviction_Detail                      varchar(254),
    IsNoPriorConvictionRequirementMet      bit           NOT NULL DEFAULT 0,

    Bond_Past_Bonding                      bit           NOT NULL DEFAULT 0,
    Bond_Date                              datetime,
    Bond_Comment                           varchar(254),

    US_Security_Clearance                  varchar(15),
    FBI_Date                               datetime,
    FBI_Comment                            varchar(254),

    Comment                                varchar(4096),
    User_Defined_1                         varchar(50),
    User_Defined_2                         varchar(50),
    User_Defined_3                         varchar(50),

    Veteran_OFCCP_Pre                      varchar(15),
    Disability_OFCCP                       varchar(15),

    Contract_Check_1                       bit           NOT NULL DEFAULT 0,
    Contract_Check_2                       bit           NOT NULL DEFAULT 0,
    Contract_Check_3                       bit           NOT NULL DEFAULT 0,
    Contract_Check_4                       bit           NOT NULL DEFAULT 0,
    Contract_Check_5                       bit           NOT NULL DEFAULT 0,
    Contract_Date_1                        datetime,
    Contract_Date_2                        datetime,
    Contract_Date_3                        datetime,
    Contract_Date_4                        datetime,
    Contract_Date_5                        datetime,
    Contract_Comment_1                     varchar(254),
    Contract_Comment_2                     varchar(254),
    Contract_Comment_3                     varchar(254),
    Contract_Comment_4                     varchar(254),
    Contract_Comment_5                     varchar(254),
    Veteran_OFCCP_Post_Disabled            bit           NOT NULL DEFAULT 0,
    Veteran_OFCCP_Post_Recently_Separated  bit           NOT NULL DEFAULT 0,
    Veteran_OFCCP_Post_Wartime_Or_Campaign bit           NOT NULL DEFAULT 0,
    Veteran_OFCCP_Post_Service_Medal       bit           NOT NULL DEFAULT 0,
    Veteran_OFCCP_Post_Declined            bit           NOT NULL DEFAULT 0,
    Veteran_OFCCP_Post_Not_Protected       bit           NOT NULL DEFAULT 0,
    Disability_Accommodation               varchar(254),
    Disability_Description                 varchar(254)
)
GO

CREATE TABLE EmployeeEducation (
    Education_ID        char(8)      NOT NULL PRIMARY KEY,
    Employee_ID         char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Institution_Name    varchar(50),
    Institution_Type    varchar(15),
    Address1            varchar(30),
    Address2            varchar(30),
    City                varchar(50),
    StateCode           varchar(2),
    PostalCode          varchar(6),
    PostalCodePlus      varchar(4),
    Degree              varchar(15),
    Major_Study         varchar(50),
    Start_Date          varchar(6),
    End_Date            varchar(6),
    GeoLocationKey      int,
    Reference_Check     bit          NOT NULL DEFAULT 0,
    Other_Study         varchar(50),
    Phone               varchar(20),
    Facsimile           varchar(20),
    InternetSMTPEmail   varchar(75),
    InternetHTTPWeb     varchar(100),
    Reference_Date      datetime,
    IncludeInAutoResume bit          NOT NULL DEFAULT 0,
    County              varchar(10),
    Country             varchar(10)
)
GO

CREATE TABLE EmployeePastEmployer (
    Past_Employer_ID        char(8)       NOT NULL PRIMARY KEY,
    Employee_ID             char(8)       NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Company_Name            varchar(50),
    BusinessType            varchar(50),

    Address1                varchar(30),
    Address2                varchar(30),
    PostalCode              varchar(6),
    PostalCodePlus          varchar(4),
    GeoLocationKey          int,
    City                    varchar(50),
    StateCode               varchar(2),
    County                  varchar(10),
    Country                 varchar(10),

    Phone                   varchar(20),
    Facsimile               varchar(20),
    InternetSMTPEmail       varchar(75),
    InternetHTTPWeb         varchar(100),

    Job_Title               varchar(50),
    Job_Description         varchar(4096),
    Start_Date              varchar(6),
    End_Date                varchar(6),
    Part_Time               bit           NOT NULL DEFAULT 0,
    Hourly_Start_Pay        money,
    Hourly_End_Pay          money,
    Termination_Code        varchar(15),
    Termination_Comment     varchar(254),

    Supervisor_Name         varchar(50),
    Supervisor_Title        varchar(50),
    HowGotJob               varchar(50),
    HiringPerson            varchar(50),
    HiringPersonTitle       varchar(50),

    Reference_Check         bit           NOT NULL DEFAULT 0,
    Reference_Allowed       bit           NOT NULL DEFAULT 0,
    IncludeInAutoResume     bit           NOT NULL DEFAULT 0,
    Reference_User          varchar(36),
    Reference_Performance   varchar(15),
    Reference_Attitude      varchar(15),
    Reference_Attendance    varchar(15),
    Reference_Rehire        varchar(15),
    Reference_Date          datetime,
    Reference_Contact_Name  varchar(50),
    Reference_Contact_Title varchar(50),
    Reference_Comment       varchar(4096)
)
GO

CREATE TABLE EmployeeCredentials (
    Employee_ID                 char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Credential_ID               varchar(9)   NOT NULL,
    IssueDate                   datetime,
    ExpirationDate              datetime,
    RestrictAssignmentIfExpired bit          NOT NULL DEFAULT 0,
    AlertUponExpiration         bit          NOT NULL DEFAULT 0,
    AlertDaysBeforeExpiration   int,
    UserToAlert                 varchar(36),
    IncludeInAutoResume         bit          NOT NULL DEFAULT 0,
    Comment                     varchar(254),
    PRIMARY KEY (Employee_ID, Credential_ID)
)
GO

CREATE TABLE EmployeeAssignmentRequirements (
    Employee_ID            char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Assignment_Requirement varchar(9)   NOT NULL,
    Date_Met               datetime,
    Comment                varchar(254),
    PRIMARY KEY (Employee_ID, Assignment_Requirement)
)
GO

CREATE TABLE EmployeeTestScore (
    Employee_ID    char(8)       NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    ModifyDatetime datetime      DEFAULT GETDATE(),
    Comment        varchar(4096),
    Score_1        varchar(50),
    Score_2        varchar(50),
    Score_3        varchar(50),
    Score_4        varchar(50),
    Score_5        varchar(50),
    Score_6        varchar(50),
    Score_7        varchar(50),
    Score_8        varchar(50),
    Score_9        varchar(50),
    Score_10       varchar(50),
    Score_11       varchar(50),
    Score_12       varchar(50),
    Score_13       varchar(50),
    Score_14       varchar(50),
    Score_15       varchar(50),
    Score_16       varchar(50),
    Score_17       varchar(50),
    Score_18       varchar(50),
    Score_19       varchar(50),
    Score_20       varchar(50),
    Score_21       varchar(50),
    Score_22       varchar(50),
    Score_23       varchar(50),
    Score_24       varchar(50),
    Score_25       varchar(50),
    Score_26       varchar(50),
    Score_27       varchar(50),
    Score_28       varchar(50),
    Score_29       varchar(50),
    Score_30       varchar(50),
    Score_31       varchar(50),
    Score_32       varchar(50),
    Score_33       varchar(50),
    Score_34       varchar(50),
    Score_35       varchar(50),
    Score_36       varchar(50),
    Score_37       varchar(50),
    Score_38       varchar(50),
    Score_39       varchar(50),
    Score_40       varchar(50),
    Score_41       varchar(50),
    Score_42       varchar(50),
    Score_43       varchar(50),
    Score_44       varchar(50),
    Score_45       varchar(50),
    Score_46       varchar(50),
    Score_47       varchar(50),
    Score_48       varchar(50),
    Score_49       varchar(50),
    Score_50       varchar(50)
)
GO

CREATE TABLE EmployeeInterviewSummary (
    Employee_ID        char(8)      NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    Interview_User     varchar(36),
    Communication      varchar(15),
    Penmanship         varchar(15),
    Composure          varchar(15),
    Grooming           varchar(15),
    Speech             varchar(15),
    Attire             varchar(15),
    Interview_DateTime datetime,
    User_Defined_1     varchar(50),
    User_Defined_2     varchar(50),
    User_Defined_3     varchar(50),
    Monitor_Comment    varchar(max),
    Comment            varchar(max)
)
GO

CREATE TABLE EmployeeInterview (
    Employee_ID char(8)      NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Question_ID varchar(8)   NOT NULL REFERENCES CFG_EmployeeInterview,
    Answer_Text varchar(max),
    PRIMARY KEY (Employee_ID, Question_ID)
)
GO

CREATE TABLE Biography (
    Employee_ID        char(8)      NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    OkToPublishPicture bit          NOT NULL DEFAULT 0,
    OkToPublishBio     bit          NOT NULL DEFAULT 0,
    BIO_Text           varchar(max),
    BIO_RTF            varchar(max),
    BIO_Picture        image,
    BIO_Picture_Name   varchar(255),
    CreateUser         varchar(36)  DEFAULT dbo.LoginUser(),
    ModifyUser         varchar(36),
    CreateDatetime     datetime     DEFAULT GETDATE(),
    ModifyDatetime     datetime     DEFAULT GETDATE()
)
GO
