#pragma once

struct EmployeeRef;

// The one way in which an employee is deleted, wherever it is asked for: with the right to it, after a question that
// names what goes with him, all or nothing; what is open about him closes. False when he is still there.
bool MayDeleteEmployees();
bool DeleteEmployee(const EmployeeRef& employee);

// Takes back an employee who is just being added: whoever adds may do that, and has been asked.
bool DiscardNewEmployee(const EmployeeRef& employee);
