#pragma once

class QMenu;
class QString;

void GreyAction(QMenu& menu, const char* caption); // "payroll inquiry"

bool MayChangeEmployees(); // the user's rights to their master; the hot list stands in it

// Greys out what a list's menu offers but can't be done with the employee of its row.
void GreyEmployeeActions(QMenu& menu, const QString& status, bool hasPayroll);
