#pragma once

#include <QString>

// The one way in which an employee is deleted, wherever it is asked for: with the right "EM01-DELETE-EMPLOYEE", after
// a question that names what goes with him, in one transaction. False when he is still there.
bool MayDeleteEmployees();
bool DeleteEmployee(const QString& employeeID);
QString ItemsDeletedWithEmployee();
