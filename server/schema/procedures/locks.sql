-- Whoever holds a record also holds a lock of the server's own, named after his connection. The server frees that one whenever
-- the connection ends, and everybody may ask for it. Times tell nothing about who is gone: clocks are set back.
CREATE TRIGGER CFG_Lock_Held ON CFG_Lock AFTER INSERT, UPDATE AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Connection varchar(40) = 'Connection ' + CONVERT(varchar(10), @@SPID)
    IF APPLOCK_MODE('public', @Connection, 'Session') = 'NoLock' EXECUTE sp_getapplock @Connection, 'Exclusive', 'Session', 0
END
GO

-- Where the server shows who is connected, nobody of them is asked for: not every server takes a refusal well.
CREATE VIEW AbandonedLock AS
SELECT Host_ID, Table_Name, ID FROM CFG_Lock
WHERE CASE WHEN Host_ID IN (SELECT CONVERT(varchar(30), spid) FROM master..sysprocesses WHERE spid <> @@SPID) THEN 0
           WHEN APPLOCK_MODE('public', 'Connection ' + Host_ID, 'Session') <> 'NoLock' THEN 0
           ELSE APPLOCK_TEST('public', 'Connection ' + Host_ID, 'Exclusive', 'Session') END = 1
GO

-- Locks of connections that are gone would keep records closed for ever, and people booked by offers that nobody finishes.
-- Whoever logs in or meets a lock calls this.
CREATE PROCEDURE CLEAR_ABANDONED_LOCKS AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock WHERE EXISTS (SELECT * FROM AbandonedLock WHERE Host_ID = CFG_Lock.Host_ID AND Table_Name = CFG_Lock.Table_Name AND ID = CFG_Lock.ID)
    IF @@TRANCOUNT = 0 EXECUTE CLEAR_ABANDONED_OFFERS
END
GO

-- Who holds records, and whether his connection has ended.
CREATE PROCEDURE RECORD_LOCK_HOLDERS AS
SELECT User_ID, Host_ID, COUNT(*) AS Records, MIN(Lock_DateTime) AS Since,
       CASE WHEN Host_ID IN (SELECT Host_ID FROM AbandonedLock) THEN 1 ELSE 0 END AS IsGone
FROM CFG_Lock
GROUP BY User_ID, Host_ID
ORDER BY IsGone DESC, User_ID, Host_ID
GO

-- Removes the locks of one user, of one of his connections, or all.
CREATE PROCEDURE QORWKS_CLIENT_CLEAR_LOCKS @LockCount int = NULL OUTPUT, @User_ID varchar(128) = NULL, @Host_ID varchar(30) = NULL AS
BEGIN
    SET NOCOUNT ON
    DELETE FROM CFG_Lock WHERE (@User_ID IS NULL OR User_ID = @User_ID) AND (@Host_ID IS NULL OR Host_ID = @Host_ID)
    SET @LockCount = @@ROWCOUNT
    SELECT @LockCount AS LockCount, @User_ID AS User_ID, @Host_ID AS Host_ID
END
GO

-- Locks by name.
CREATE PROCEDURE LOCK_ACQUIRE @LockName varchar(30), @ID varchar(50) AS
BEGIN
    SET NOCOUNT ON
    EXECUTE CLEAR_ABANDONED_LOCKS
    INSERT INTO CFG_Lock (Host_ID, Table_Name, ID, User_ID, Lock_DateTime)
    SELECT @@SPID, @LockName, @ID, dbo.LoginUser(), GETDATE()
    WHERE NOT EXISTS (SELECT * FROM CFG_Lock WITH (UPDLOCK, HOLDLOCK) WHERE Table_Name = @LockName AND ID = @ID)
    SELECT CASE WHEN EXISTS (SELECT * FROM CFG_Lock WHERE Table_Name = @LockName AND ID = @ID AND Host_ID = CONVERT(varchar(30), @@SPID)) THEN '1' ELSE '0' END AS IsLocked
END
GO

CREATE PROCEDURE LOCK_RELEASE @LockName varchar(30), @ID varchar(50) AS
DELETE FROM CFG_Lock WHERE Table_Name = @LockName AND ID = @ID AND Host_ID = CONVERT(varchar(30), @@SPID)
GO

-- Whoever gives somebody a place of an order, or changes the time that he works there, calls this first in his transaction.
-- The next one waits here until it ends, and his next statement sees what has been done. Nobody waits for an order who holds an
-- employee, so no two wait for each other. Who has waited too long gets less than 0, and may write nothing.
CREATE PROCEDURE HOLD_ORDER_AND_EMPLOYEE @Order_ID varchar(8), @Employee_ID varchar(8) AS
BEGIN
    SET NOCOUNT ON
    DECLARE @Places varchar(40), @Time varchar(40), @Result int
    SELECT @Places = 'Places of order ' + ISNULL(@Order_ID, ''), @Time = 'Time of employee ' + ISNULL(@Employee_ID, '')
    EXECUTE @Result = sp_getapplock @Places, 'Exclusive'
    IF @Result >= 0 EXECUTE @Result = sp_getapplock @Time, 'Exclusive'
    IF @Result < 0 RAISERROR('Somebody else is assigning people to this order, or this employee elsewhere. Please try again in a moment.', 16, 1)
    RETURN @Result
END
GO
