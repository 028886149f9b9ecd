#pragma once

class DeclaredHours;
class QDate;
struct EmployeeRef;

// Lets the user change the hours of one day; false when he leaves them as they are.
bool EditAvailability(const EmployeeRef& employee, DeclaredHours& hours, const QDate& day);
