-- Résumés and what is known about their words.

CREATE TABLE Resume (
    Employee_ID    char(8)      NOT NULL PRIMARY KEY REFERENCES EmployeeMaster ON DELETE CASCADE,
    ModifyDatetime datetime     DEFAULT GETDATE(),
    Resume_Text    varchar(max),
    Resume_RTF     varchar(max),
    Mod_Date_Time  datetime,
    Mod_User       varchar(36)
)
GO

CREATE TABLE ResumeLex (
    Key_ID int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Type   char(2),
    Value  varchar(50),
    Source varchar(20)
)
GO

-- The words that an employee's skills were found by.
CREATE TABLE EMPLOYEESKILL_DAXTRA (
    DaxtraKey         int IDENTITY(1, 1) NOT NULL PRIMARY KEY,
    Employee_ID       char(8)            NOT NULL REFERENCES EmployeeMaster ON DELETE CASCADE,
    Daxtra_Skill_Code varchar(max)
)
GO

-- Words of résumés that are being imported.
CREATE TABLE ResumeSkillPending (
    Session_GUID     varchar(38)  NOT NULL,
    Daxtra_Code      varchar(128) NOT NULL,
    Create_Timestamp datetime     NOT NULL DEFAULT GETDATE(),
    PRIMARY KEY (Session_GUID, Daxtra_Code)
)
GO

CREATE TABLE SKILLS_DAXTRA_SKILLS (
    Daxtra_Code      varchar(128) NOT NULL,
    Skill_ID         varchar(9)   NOT NULL,
    Description      varchar(254),
    Mapping_Status   char(1),
    Create_User      varchar(36),
    Create_Timestamp datetime,
    PRIMARY KEY (Daxtra_Code, Skill_ID)
)
GO
