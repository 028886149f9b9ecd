-- Locks by name.

CREATE PROCEDURE LOCK_ACQUIRE @LockName varchar(30), @ID varchar(50) AS
BEGIN
    SET NOCOUNT ON
    INSERT INTO CFG_Lock (Host_ID, Table_Name, ID, User_ID, Lock_DateTime)
    SELECT @@SPID, @LockName, @ID, dbo.LoginUser(), GETDATE()
    WHERE NOT EXISTS (SELECT * FROM CFG_Lock WITH (UPDLOCK, HOLDLOCK) WHERE Table_Name = @LockName AND ID = @ID)
    SELECT CASE WHEN EXISTS (SELECT * FROM CFG_Lock WHERE Table_Name = @LockName AND ID = @ID AND Host_ID = CONVERT(varchar(30), @@SPID)) THEN '1' ELSE '0' END AS IsLocked
END
GO

CREATE PROCEDURE LOCK_RELEASE @LockName varchar(30), @ID varchar(50) AS
DELETE FROM CFG_Lock WHERE Table_Name = @LockName AND ID = @ID AND Host_ID = CONVERT(varchar(30), @@SPID)
GO
