-- Batches of time slips.

-- Where a user may take one side of a batch from here. Proofing sets 7 and 8, the payroll export 351, the back office 9.
CREATE VIEW AIM_StatusStep AS
SELECT '7' AS Code, '1' AS NextCode UNION ALL SELECT '7', '0' UNION ALL SELECT '8', '0' UNION ALL SELECT '1', '0' UNION ALL SELECT '351', '1' UNION ALL SELECT '351', '0'
GO

CREATE PROCEDURE QORAIM_BatchChangeStatus @BatchKey int, @NewStatus varchar(3), @Module varchar(2) = NULL AS
BEGIN
    SET NOCOUNT ON
    IF EXISTS (SELECT * FROM AIM_Batch
               WHERE BatchKey = @BatchKey
                 AND ((ISNULL(@Module, 'PR') = 'PR' AND PayrollStatus NOT IN ('N/A', @NewStatus) AND NOT EXISTS (SELECT * FROM AIM_StatusStep STEP WHERE STEP.Code = PayrollStatus AND STEP.NextCode = @NewStatus))
                   OR (ISNULL(@Module, 'RM') = 'RM' AND BillingStatus <> @NewStatus AND NOT EXISTS (SELECT * FROM AIM_StatusStep STEP WHERE STEP.Code = BillingStatus AND STEP.NextCode = @NewStatus))))
    BEGIN
        RAISERROR('Batch %d cannot take this status now.', 16, 1, @BatchKey)
        RETURN
    END
    UPDATE AIM_Batch
    SET PayrollStatus = CASE WHEN ISNULL(@Module, 'PR') = 'PR' AND PayrollStatus <> 'N/A' THEN @NewStatus ELSE PayrollStatus END,
        BillingStatus = CASE WHEN ISNULL(@Module, 'RM') = 'RM' THEN @NewStatus ELSE BillingStatus END
    WHERE BatchKey = @BatchKey
END
GO

-- Slips go by a statement of their own, so that their triggers run: a career order among them can be chosen again. Portal cards are free too.
CREATE PROCEDURE QORAIM_BatchDelete @BatchKey int AS
BEGIN
    SET NOCOUNT ON
    SET XACT_ABORT ON
    BEGIN TRANSACTION
    DELETE FROM AID_BatchError WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Deduction WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Timecard WHERE BatchKey = @BatchKey
    DELETE FROM AIM_Batch WHERE BatchKey = @BatchKey
    COMMIT TRANSACTION
END
GO
