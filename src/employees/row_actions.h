#pragma once

#include "screens/record_actions.h"

// What a list offers for the employee of its current row; what can't be done with him is greyed out.
void AddEmployeeActions(QMenu& menu, const QString& status, const CurrentKey& key, const std::function<void()>& after = {});
void GreyAction(QMenu& menu, const char* caption); // "payroll inquiry"
