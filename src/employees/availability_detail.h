#pragma once

class QDate;
struct EmployeeRef;

// The hours in which an employee is available on one day; true when they have been changed.
bool EditAvailability(const EmployeeRef& employee, const QDate& day);
