/*
 * Reads and changes the payroll and billing status of a time slip batch and decides what they
 * allow. MayDo() works from the status and rights it is given, without a query, so its answer is
 * as fresh as they are; ApproveBatch() therefore reads the status anew before asking it.
 * ProcessBatch() runs the proof and judges it by the status that it leaves behind. ReopenBatch()
 * withdraws approvals when a batch is about to change.
 */
#include "timeslips/batch.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "screens/session/command_line.h"
#include "screens/session/security.h"

// Compared as text with upper-cased columns. statusIn() puts N/A in place of a career batch's
// payroll status; MayDo() then counts that side as open, but offers neither a status change nor an
// approval for it.
static const QString editing = "0", approved = "1", proofed = "7", wrong = "8", handedOver = "351", none = "N/A";

static QString question(int batch, const char* hint = "") {
    return QString("SELECT PayrollStatus, BillingStatus, BatchType FROM AIM_Batch %1 WHERE BatchKey = %2").arg(hint).arg(batch);
}

static BatchStatus statusIn(const ResultSet& row) {
    const bool isCareer = row.value(0, 2) == "C";
    return {isCareer ? none : row.value(0, 0).toUpper(), row.value(0, 1).toUpper(), isCareer};
}

BatchStatus BatchStatus::Read(int batch) { return statusIn(db1.Query(question(batch))); }

QDate LastDayOfPreviousTimecardWeek() {
    const QDate today = QDate::currentDate();
    // Qt counts from Monday as 1, so adding 1 makes Sunday 8, which the remainder turns into 1.
    // With weeks ending on Saturday (7), a Wednesday gives 4 - 7 = -3, and the second step makes
    // that 4 days back. On the closing day itself the result is 0, so today is returned.
    const int since = today.dayOfWeek() + 1 - db1.Config(Key::DayWeekending); // 1 is Sunday
    return today.addDays(-((since % 7 + 7) % 7));
}

BatchRights BatchRights::OfUser(bool maySave) {
    return {maySave && HasPrivilege(db1, "AIM-TIMESLIP-STATUS"), QORSecurityManager.HasObjectSecurity("ApproveTimecardPayroll"),
            QORSecurityManager.HasObjectSecurity("ApproveTimecardInvoicing"), db1.Config(Key::PayrollType).toUpper() == "ADP"};
}

BatchRights BatchRights::InBatchWindow() const {
    BatchRights rights = *this;
    rights.mayApprovePayroll = rights.mayApproveInvoicing = mayChangeStatus;
    return rights;
}

void TellReader() { showError("You may see the time slips, but not change them."); }
void TellMayNotDelete() { showError("You are not allowed to delete"); }

// Only the two approvals look at what the user may do; the other answers follow from the codes and
// from where payroll runs, so callers check the right to save themselves. An approved side is
// closed to edits although its status can still be changed.
BatchActions MayDo(const BatchStatus& status, const BatchRights& rights) {
    const QStringList open{none, editing, proofed, wrong}, changeable{editing, approved, proofed, wrong};
    BatchActions may;
    may.editPayroll = open.contains(status.payroll);
    may.editBilling = open.contains(status.billing);
    may.changeSlips = may.editPayroll && may.editBilling;
    // Payroll that was handed over can change its status only where the payroll service is in use.
    may.changePayrollStatus = changeable.contains(status.payroll) || (rights.usesPayrollService && status.payroll == handedOver);
    may.changeBillingStatus = changeable.contains(status.billing);
    may.approvePayroll = rights.mayChangeStatus && rights.mayApprovePayroll && status.payroll == proofed;
    may.approveInvoicing = rights.mayChangeStatus && rights.mayApproveInvoicing && status.billing == proofed;
    return may;
}

static QString column(BatchSide side) { return side == BatchSide::Payroll ? "PayrollStatus" : "BillingStatus"; }

static void setStatus(int batch, const QString& code, const char* module) {
    TStoredProcedure change("QORAIM_BatchChangeStatus");
    change["BatchKey"].SetAsInteger(batch);
    change["NewStatus"].SetAsString(code);
    change["Module"].SetAsString(module); // none: both sides
    change.Execute();
}

StatusText GetBatchStatus(int batch, BatchSide side) {
    const ResultSet row = db1.Query(QString("SELECT BATCH.%1, STATUS.Description FROM AIM_Batch BATCH "
                                            "INNER JOIN CodeAIMTransferStatus STATUS ON STATUS.Code = BATCH.%1 "
                                            "WHERE BATCH.BatchKey = %2")
                                        .arg(column(side))
                                        .arg(batch));
    return {row.value(0, 0), row.value(0, 1)};
}

void ChangeBatchStatus(int batch, const QString& code, BatchSide side) {
    const QString description =
        db1.ExecuteCommand("SELECT Description FROM CodeAIMTransferStatus WHERE Code = " + QuotedStr(code)).trimmed();
    // The descriptions decide, regardless of case: moving between two codes with the same
    // description writes nothing.
    if (description.compare(GetBatchStatus(batch, side).description, Qt::CaseInsensitive) != 0)
        setStatus(batch, code, side == BatchSide::Payroll ? "PR" : "RM");
}

bool ProcessBatch(int batch) {
    db1.Execute("EXECUTE QORAIM_BatchProof " + QString::number(batch));
    // This clears the errors of batches that are gone; those of the batch just proofed stay.
    if (CLOptions.NoProofPrint) db1.Execute("DELETE FROM AID_BatchError WHERE BatchKey NOT IN (SELECT BatchKey FROM AIM_Batch)");
    return IsProofed(batch);
}

bool IsProofed(int batch) {
    const BatchStatus status = BatchStatus::Read(batch);
    // A career batch has no payroll side to proof, so its billing status gives the answer.
    return (status.isCareer ? status.billing : status.payroll) == proofed;
}

void TellLostApproval(const QString& batches) {
    showError("These batches were approved, but have errors now: " + batches +
              ".\r\rNobody in them was paid or billed. Their proof says why.");
}

BatchStatus ReopenBatch(int batch, const QString& change, QString* answer) {
    // A proof comes before the change, or sees it.
    std::vector<ResultSet> sets = db1.QueryAll(question(batch, "WITH (UPDLOCK, HOLDLOCK)") + '\n' + change);
    // The select comes first in the request, so sets[0] is the status before the change. Its lock
    // hints hold the row until the transaction ends, which is why callers need one. Resizing
    // provides an empty second set when the change is empty or returns nothing.
    sets.resize(2);
    const BatchStatus status = statusIn(sets[0]);
    if (answer) *answer = sets[1].value(0, 0);
    if (status.payroll == approved) setStatus(batch, editing, "PR");
    if (status.billing == approved) setStatus(batch, editing, "RM");
    return status;
}

bool ApproveBatch(int batch, ApproveFor what, const BatchRights& rights, const ApprovalWords& words) {
    const BatchStatus status = BatchStatus::Read(batch);
    const BatchActions may = MayDo(status, rights);
    const bool payroll = what != ApproveFor::Invoicing, invoicing = what != ApproveFor::Payroll;
    // Approving for both is all or nothing: with payroll proofed and billing still at 0, neither
    // side is written.
    if ((!payroll || may.approvePayroll) && (!invoicing || may.approveInvoicing)) {
        setStatus(batch, approved, what == ApproveFor::Both ? "" : payroll ? "PR" : "RM");
        return true;
    }
    QStringList sides;
    if (payroll) sides.append(words.payroll);
    if (invoicing) sides.append(words.invoicing);
    // A career batch never reaches the proofed status on its payroll side, so advice to proof it
    // would lead nowhere; the user is sent to the other approval instead.
    const QString reason = status.isCareer && payroll
                               ? QString("it is a career batch. Please approve only for %1. ").arg(QString(words.invoicing).toLower())
                               : QString("it has not been proofed or it has already been sent over to Dynamics.");
    showError(QString("Batch %1 can't be approved for %2 because %3").arg(batch).arg(sides.join(" and "), reason));
    return false;
}
