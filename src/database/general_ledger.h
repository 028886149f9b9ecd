#pragma once

#include "database/database.h"

// Branches with the department and the corporation that their accounts belong to. A branch that lacks either is not
// among them.
struct GLBranch {
    QString branchID, branchName, taxGroupKey;
    int department = 0;
    QString departmentDescription;
    int corporation = 0;
    QString corporationDescription, companyName;
};

class TGLBranchList {
public:
    void ReadFromDatabase(TQORDatabase& database = db1);
    const std::vector<GLBranch>& Branches() const { return branches_; }
    const GLBranch* BranchByID(const QString& branch) const; // "01" or "01 Main Office"; nullptr when unknown

private:
    std::vector<GLBranch> branches_;
};

// Posts a document to the general ledger when the configuration asks for it. Empty keys are taken from the document.
enum class BatchImport { Invoices, Payroll, CreditMemos, Payables };
void ExecuteGLBatchPrepare(const QString& documentID, QString taxGroupKey, QString batchKey, BatchImport mode);
