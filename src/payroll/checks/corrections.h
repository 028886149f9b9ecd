#pragma once

#include <QString>

struct EmployeeRef;

// A check of the past, and how messages call it: "Ann Lee #10023".
struct PaidCheck {
    QString key, description;
};

// Each asks what it has to know and does its work in one transaction. Whoever shows checks hears of it
// (screens/records/record_changes.h).
void VoidCheck(const PaidCheck& check);
void ReissueCheck(const PaidCheck& check); // voids it and pays the same once more
void ChangeVoidDate(const PaidCheck& check);
void MoveCheckHistory(const EmployeeRef& employee); // to another one
