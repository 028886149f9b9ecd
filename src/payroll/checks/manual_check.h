#pragma once

#include <QString>

// A check that was written by hand enters the payroll history. The employee has a payroll master.
void EnterManualCheck(const QString& employeeID);

// Posts a batch of checks to the general ledger, if the office has configured that. Tells the user what fails.
void ExecuteGLBatchPrepare(const QString& taxGroup, const QString& batch);
