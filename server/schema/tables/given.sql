-- What the office's script has given this database: rows, by their table and key, so that none comes twice; and views,
-- procedures and their like, numbered as they were made, which its next version replaces.
CREATE TABLE GivenByScript (
    Part   varchar(128) NOT NULL,
    Name   varchar(200) NOT NULL,
    Number int,
    PRIMARY KEY (Part, Name)
)
GO
