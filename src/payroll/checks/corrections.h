#pragma once

#include <QString>

struct EmployeeRef;

// A check of the past, and how messages call it: "Ann Lee #10023".
struct PaidCheck {
    QString key, description;
};

// Each asks what it has to know and does its work in one transaction. True: it is done, and whoever shows checks
// hears of it (screens/records/record_changes.h).
bool VoidCheck(const PaidCheck& check);
bool ReissueCheck(const PaidCheck& check); // voids it and pays the same once more
bool ChangeVoidDate(const PaidCheck& check);
bool MoveCheckHistory(const EmployeeRef& employee); // to another one
