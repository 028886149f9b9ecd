#pragma once

struct EmployeeRef;

// Who else may be this new employee: the same name, telephone number or e-mail address. Somebody found may take over
// all that the new one brought.
void CheckForDuplicates(const EmployeeRef& employee);
