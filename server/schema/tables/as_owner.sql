-- Every trigger sees the rows of all branches and whole social security numbers, and may do more than who writes: it would go wrong
-- without a word otherwise.
-- What a trigger changes calls all other triggers of the table, and these would call it again without end. So it works once.
DECLARE @Name varchar(128), @Text varchar(max), @At int
DECLARE Modules CURSOR LOCAL STATIC FOR
SELECT O.name, M.definition
FROM OurObject O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id
WHERE O.type = 'TR'
OPEN Modules
FETCH NEXT FROM Modules INTO @Name, @Text
WHILE @@FETCH_STATUS = 0
BEGIN
    SET @Text = STUFF(@Text, PATINDEX('%CREATE TRIGGER%', @Text), 6, 'ALTER')
    SET @At = CHARINDEX(' AFTER ', @Text, CHARINDEX('ALTER TRIGGER', @Text))
    SET @Text = STUFF(@Text, @At + PATINDEX('% AS[' + CHAR(13) + CHAR(10) + ']%', SUBSTRING(@Text, @At, 1000)) + 2, 0, ' IF TRIGGER_NESTLEVEL(OBJECT_ID(''' + @Name + ''')) > 1 RETURN')
    SET @Text = STUFF(@Text, @At, 0, ' WITH EXECUTE AS OWNER')
    EXECUTE (@Text)
    FETCH NEXT FROM Modules INTO @Name, @Text
END
CLOSE Modules
DEALLOCATE Modules
GO
