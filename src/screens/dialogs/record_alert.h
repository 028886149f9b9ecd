#pragma once

#include <QString>

// Some records carry a text that must be seen before anyone works with them.
void EmployeeAlert(const QString& employeeID, const QString& text);
void DivisionAlert(const QString& text);
