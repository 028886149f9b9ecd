#pragma once

// Writes the files that a payroll service takes: the hours of approved batches, and the people.
void ExportForPayrollService();
