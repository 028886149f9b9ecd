#pragma once

#include "database/row_lock.h"

#include <QDate>

// A batch of time slips has two sides, payroll and billing, each with a status of its own. What may be done with a
// batch follows from both, from where payroll runs and from the user's rights. MayDo() alone says so: lists and menus
// ask it to offer something, and the work asks it again once it holds the batch's lock.

struct BatchStatus {
    QString payroll, billing; // codes of CodeAIMTransferStatus
    bool isCareer = false;    // placement fees: billed, never paid

    static BatchStatus Read(int batch); // as it is now
};

struct BatchRights {
    bool mayChangeStatus = false, mayApprovePayroll = false, mayApproveInvoicing = false;
    bool usesPayrollService = false; // which takes batches back, too

    static BatchRights OfUser(bool maySave = true); // on the screen that asks
    BatchRights InBatchWindow() const;              // there the general right is enough
};

QDate LastDayOfPreviousTimecardWeek(); // weeks end on the day that the office has configured

void TellReader(); // who may open these screens, but not change anything there
void TellMayNotDelete();

struct BatchActions {
    bool editPayroll = false, editBilling = false; // figures of that side
    bool changeSlips = false;                      // add and delete them, or all with the batch
    bool changePayrollStatus = false, changeBillingStatus = false;
    bool approvePayroll = false, approveInvoicing = false;
};
BatchActions MayDo(const BatchStatus& status, const BatchRights& rights);

// One user at a time works with a batch. Whoever comes second is told who has it; that ends what he began.
class BatchLock : public RowLock {
public:
    explicit BatchLock(int batch) { CheckOut("TIMESLIP_BATCH", QString::number(batch), 0, 1); }
};

enum class BatchSide { Payroll, Billing };

struct StatusText {
    QString code, description;
};
StatusText GetBatchStatus(int batch, BatchSide side);
void ChangeBatchStatus(int batch, const QString& code, BatchSide side); // nothing when it is called the same already

bool ProcessBatch(int batch); // proofs it: true without errors
bool IsProofed(int batch);    // without errors

// Approved, but not paid, billed or handed over: something has changed there since.
void TellLostApproval(const QString& batches); // "12, 15"

// Before it is changed, in the same transaction: nothing that is approved changes, so it is taken back. Gives the
// status that it had. The change may go along in the same request; if that status forbids it, the caller takes it back.
BatchStatus ReopenBatch(int batch, const QString& change = {}, QString* answer = nullptr);

enum class ApproveFor { Payroll, Invoicing, Both };
struct ApprovalWords {
    const char *payroll, *invoicing;
};
// Under the batch's lock. False: it can't be approved, and the user knows why.
bool ApproveBatch(int batch, ApproveFor what, const BatchRights& rights, const ApprovalWords& words);
