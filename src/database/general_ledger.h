#pragma once

#include <QString>

// Posts a document to the general ledger when the configuration asks for it. Empty keys are taken from the document.
enum class BatchImport { Invoices, Payroll, CreditMemos, Payables };
void ExecuteGLBatchPrepare(const QString& documentID, QString taxGroupKey, QString batchKey, BatchImport mode);
