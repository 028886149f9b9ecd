-- What the office's script has given this database: rows, by their table and key, so that none comes twice; tables, which
-- stay; and views, procedures and their like, numbered as they were made, which its next version replaces.
CREATE TABLE GivenByScript (
    Part   varchar(128) NOT NULL,
    Name   varchar(200) NOT NULL,
    Number int,
    PRIMARY KEY (Part, Name)
)
GO

-- The reports and invoice forms that a version has given, by their hashes. Whichever an office still has as it got it is replaced by
-- what the next version prints.
CREATE TABLE GivenPaper (Hash binary(8) NOT NULL PRIMARY KEY)
GO

-- Which version it has, and what holds for the whole office: one row.
CREATE TABLE CFG_Configuration (
    DatabaseType           char(1),
    BuildMarketing         varchar(50),
    BuildVersionSQL        varchar(30),
    DynamicsServerName     varchar(128),
    BranchSecurityPassword varchar(128),
    SecretKey              varchar(64),
    Day_Begun              datetime -- the latest on which somebody logged in
)
GO

-- Earlier updates added a second row. What the office has sealed is opened with the key of the first.
DELETE FROM CFG_Configuration WHERE SecretKey IS NULL AND EXISTS (SELECT * FROM CFG_Configuration WHERE SecretKey <> '')
GO

-- An office may have tables, views and procedures of its own, in schemas of its own, too. These aren't.
CREATE VIEW OurObject AS
SELECT O.name, O.type, O.object_id
FROM sys.objects O
WHERE O.object_id = OBJECT_ID('dbo.[' + O.name + ']')
  AND (O.name IN (SELECT Name FROM GivenByScript WHERE Part IN ('TABLE', 'VIEW', 'FUNCTION', 'PROCEDURE', 'TRIGGER'))
       OR NOT EXISTS (SELECT * FROM GivenByScript))
GO
