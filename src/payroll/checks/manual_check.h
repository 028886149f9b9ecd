#pragma once

#include <QString>

// A check that was written by hand enters the payroll history. The employee has a payroll master.
void EnterManualCheck(const QString& employeeID);
void ExecuteGLBatchPrepare(const QString& taxGroup, const QString& batch); // where the office wants that done by itself; a failure is told
