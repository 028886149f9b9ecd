-- What sees the rows of all branches and whole social security numbers, and may do more than who calls it, because it would go
-- wrong without a word otherwise: every trigger, and the procedures and functions of this list. Each is a door for whoever has a
-- program of his own. So a procedure asks first whether its caller may do that (dbo.IsHidden, dbo.MaySee, his profile), takes what
-- it is given as values only, and belongs to the role that needs it; what only other procedures call, to nobody (rights.sql).
-- What a trigger changes calls all other triggers of the table, and these would call it again without end. So it works once.
DECLARE @Name varchar(128), @Text varchar(max), @At int
DECLARE Modules CURSOR LOCAL STATIC FOR
SELECT O.name, M.definition
FROM OurObject O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id
WHERE O.type = 'TR'
   OR O.name IN ('IsHidden', 'ShownSSN', 'stops_deletion', 'contact_after_move', 'FindSimilarEmployees', 'FindKnownEmployee', 'FindSimilarCustomer', 'QOREM_MERGE_SANCTRA',
                 'DELETE_EMPLOYEE', 'DELETE_CUSTOMER', 'DELETE_DIVISION', 'DELETE_CONTACT', 'DELETE_ORDER', 'DELETE_ASSIGNMENT', 'CLEAR_ABANDONED_OFFERS', 'BEGIN_DAY',
                 -- payroll and invoicing
                 'BACKOFFICE_PAY', 'BACKOFFICE_INVOICE', 'QORAIM_BatchProof', 'PR_CLEANUP_MANUAL', 'GL_CHECK_VOID', 'TIMECARD_MAKE_BATCHES', 'DYN_EINV_RANGESET', 'HEALTHCARE_EVALUATE',
                 'PR_GREENSHADES', 'TALX_PREPARE_UC_FILE', 'QORDYN_EssentialStaffCare', 'QORADP_CollectTimecardFileInfo_CS', 'QORADP_CollectEmployeeFileInfo_CS')
OPEN Modules
FETCH NEXT FROM Modules INTO @Name, @Text
WHILE @@FETCH_STATUS = 0
BEGIN
    SET @Text = STUFF(@Text, PATINDEX('%CREATE [PFT]%', @Text), 6, 'ALTER')
    SET @At = CASE WHEN @Text LIKE '%ALTER TRIGGER%' THEN CHARINDEX(' AFTER ', @Text, CHARINDEX('ALTER TRIGGER', @Text)) ELSE PATINDEX('%[ ' + CHAR(10) + ']AS[' + CHAR(13) + CHAR(10) + ']%', @Text) END
    IF @Text LIKE '%ALTER TRIGGER%'
        SET @Text = STUFF(@Text, @At + PATINDEX('% AS[' + CHAR(13) + CHAR(10) + ']%', SUBSTRING(@Text, @At, 1000)) + 2, 0, ' IF TRIGGER_NESTLEVEL(OBJECT_ID(''' + @Name + ''')) > 1 RETURN')
    SET @Text = STUFF(@Text, @At, 0, ' WITH EXECUTE AS OWNER')
    EXECUTE (@Text)
    FETCH NEXT FROM Modules INTO @Name, @Text
END
CLOSE Modules
DEALLOCATE Modules
GO
