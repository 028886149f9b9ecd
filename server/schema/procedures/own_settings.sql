-- Settings that follow their user, and the pages that he opens with: each has his own. There are passwords among them.

CREATE PROCEDURE READ_OWN_SETTINGS AS
SELECT LineData FROM UserProfileSettings WHERE UserKey = dbo.LoginUser() ORDER BY RowKey
GO

CREATE PROCEDURE FORGET_OWN_SETTINGS AS
DELETE FROM UserProfileSettings WHERE UserKey = dbo.LoginUser()
GO

CREATE PROCEDURE KEEP_OWN_SETTING @LineData varchar(max) AS
INSERT INTO UserProfileSettings (UserKey, LineData) VALUES (UPPER(dbo.LoginUser()), @LineData)
GO

CREATE PROCEDURE FORGET_OWN_TABS AS
DELETE FROM TABROLES WHERE UserKey = dbo.LoginUser()
GO

CREATE PROCEDURE KEEP_OWN_TAB @SequenceKey int, @LineData varchar(500) AS
INSERT INTO TABROLES (SequenceKey, UserKey, LineData) VALUES (@SequenceKey, dbo.LoginUser(), @LineData)
GO
