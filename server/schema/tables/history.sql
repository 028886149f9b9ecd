-- What happened and what is planned.

CREATE TABLE HistoryTemplate (
    TemplateKey      int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    DescriptionShort varchar(30),
    Template_Type    varchar(3),
    HistorySubject   varchar(254),
    TemplateText     varchar(max),
    HistoryEvent     varchar(15)
)
GO

CREATE TABLE History (
    History_ID                   char(8)      NOT NULL PRIMARY KEY,
    Event                        varchar(15),
    Event_Method                 varchar(15),
    Event_Additional             varchar(50),
    InternetSMTPSubject          varchar(254),
    Comment                      varchar(max),
    Actual_DateTime              datetime,
    Actual_User                  varchar(36),
    Agenda_DateTime              datetime,
    Agenda_User                  varchar(36),
    MoodIndicator                char(1),
    AutoPlanningStatus           varchar(3),
    SalesClassification          varchar(15),
    IsPayrollRelated             bit          NOT NULL DEFAULT 0,

    Employee_ID                  char(8)      REFERENCES EmployeeMaster,
    Customer_ID                  char(8)      REFERENCES CustomerMaster,
    Division_ID                  char(8)      REFERENCES DivisionMaster,
    Contact_ID                   char(8)      REFERENCES ContactMaster,
    Order_ID                     char(8)      REFERENCES OrderMaster,
    Assignment_ID                char(8)      REFERENCES OrderAssignment,
    Employee_Name                varchar(100),
    Customer_Name                varchar(100),
    Division_Name                varchar(100),
    Contact_Name                 varchar(100),

    AttachType                   varchar(255),
    AttachBinary                 image,
    IsAttachResume               bit          DEFAULT 0,

    IsSMTPEmployee               bit          NOT NULL DEFAULT 0,
    IsSMTPContact                bit          NOT NULL DEFAULT 0,
    IsSMTPCustomer               bit          NOT NULL DEFAULT 0,
    IsSMTPDivision               bit          NOT NULL DEFAULT 0,
    IsSMTPOrderTaken             bit          NOT NULL DEFAULT 0,
    IsSMTPOrderStart             bit          NOT NULL DEFAULT 0,
    IsSMTPOrderSupervisor        bit          NOT NULL DEFAULT 0,
    SMTPOther                    varchar(75),

    Healthcare_Reason            varchar(15),
    Healthcare_Date              datetime,
    Healthcare_Tax_Group_Company varchar(15),

    CreateDatetime               datetime     DEFAULT GETDATE(),
    ModifyDatetime               datetime     DEFAULT GETDATE()
)
GO

CREATE TABLE Planner (
    PlannerKey            char(8)      NOT NULL PRIMARY KEY,
    UserOwner             varchar(36),
    Subject               varchar(254),
    EventCode             varchar(15),
    Comment               varchar(max),

    DatetimeSuggested     datetime,
    DatetimeActual        datetime,
    DatetimeAlarm         datetime,
    DurationMinutes       int          DEFAULT 0,
    IsCompleted           bit          NOT NULL DEFAULT 0,
    IsTimeless            bit          NOT NULL DEFAULT 0,

    EmployeeKey           char(8)      REFERENCES EmployeeMaster,
    CustomerKey           char(8)      REFERENCES CustomerMaster,
    DivisionKey           char(8)      REFERENCES DivisionMaster,
    ContactKey            char(8)      REFERENCES ContactMaster,
    OrderKey              char(8)      REFERENCES OrderMaster,
    AssignmentKey         char(8)      REFERENCES OrderAssignment,

    SMTPOther             varchar(75),
    IsSMTPEmployee        bit          NOT NULL DEFAULT 0,
    IsSMTPCustomer        bit          NOT NULL DEFAULT 0,
    IsSMTPDivision        bit          NOT NULL DEFAULT 0,
    IsSMTPContact         bit          NOT NULL DEFAULT 0,
    IsSMTPOrderTaken      bit          NOT NULL DEFAULT 0,
    IsSMTPOrderStart      bit          NOT NULL DEFAULT 0,
    IsSMTPOrderSupervisor bit          NOT NULL DEFAULT 0,
    AttachType            varchar(255),
    AttachBinary          image
)
GO
