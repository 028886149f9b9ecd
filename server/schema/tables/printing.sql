-- The report catalogue.

CREATE TABLE CFG_Reports (
    Report_ID            int          NOT NULL PRIMARY KEY,
    Report_Number        varchar(20),
    Title                varchar(100),
    Description          varchar(max),
    Data_Used            varchar(max),
    Sorted_By            varchar(max),

    File_DateTime        datetime,
    File_Checksum        int,
    Can_Suppress_Details bit          NOT NULL DEFAULT 0,
    Is_DBF               bit          NOT NULL DEFAULT 0,
    Product_Code         char(1),
    File_Data            image
)
GO

CREATE TABLE CFG_Report_Params (
    Report_ID            int         NOT NULL REFERENCES CFG_Reports ON DELETE CASCADE,
    Parameter_Number     int         NOT NULL,
    SQL_Parameter_Name   varchar(50),
    Screen_Prompt        varchar(50),
    Control_Type         varchar(20),
    Parameter_Type       varchar(20),
    Parameter_Default    varchar(50),
    Dropdown_Type        varchar(50),
    Dropdown_All         bit         NOT NULL DEFAULT 0,
    Dropdown_Show_Code   bit         NOT NULL DEFAULT 0,
    Is_Crystal_Selection bit         NOT NULL DEFAULT 0,
    PRIMARY KEY (Report_ID, Parameter_Number)
)
GO

CREATE TABLE CFG_REPORT_GROUP (
    Group_ID        int          NOT NULL PRIMARY KEY,
    Parent_Group_ID int,
    Description     varchar(100),
    Display_Order   int,
    Is_Expanded     bit          NOT NULL DEFAULT 0
)
GO

CREATE TABLE CFG_Report_Group_Members (
    Report_ID int NOT NULL REFERENCES CFG_Reports ON DELETE CASCADE,
    Group_ID  int NOT NULL,
    PRIMARY KEY (Report_ID, Group_ID)
)
GO

CREATE TABLE CFG_REPORT_GROUP_FAVORITES (
    Favorite_Group_ID        int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Parent_Favorite_Group_ID int,
    User_ID                  varchar(36),
    Description              varchar(100),
    Display_Order            int,
    Is_Expanded              bit                NOT NULL DEFAULT 0
)
GO

CREATE TABLE CFG_REPORT_FAVORITE_MEMBERS (
    Favorite_Group_ID int         REFERENCES CFG_REPORT_GROUP_FAVORITES ON DELETE CASCADE,
    Report_ID         int,
    User_ID           varchar(36)
)
GO
