#pragma once

#include <QString>

// The employee's master: the screen that every other one jumps to. `page` is the caption of the page to begin with;
// a new employee may be made from a contact.
void LoadEmployeeMasterForm(const QString& employeeID, const QString& page = {}, const QString& contactID = {});
void LoadDirectedAdd(); // a new employee, led through the screens
