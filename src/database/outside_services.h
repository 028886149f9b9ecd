#pragma once

#include <QString>

// The time-sheet service is reached through a hub; its menus show only when all of this is configured.
struct TempBuddySystemInfo {
    QString apiUser, apiPassword, hubAddress, hubPassword, hubUser, apiAddress, hubKey, serviceAddress;
};
extern TempBuddySystemInfo TempBuddy;
void GetTempBuddySystemInfo(); // at login
bool EnableTempBuddyMenu();

// What an employee, or a contact, registers with at the agency's web portal. It opens his account: nobody may guess
// it.
QString NewRegistrationCode(bool employee);
void CreateLinqoRegistrationCode(bool employee, const QString& recordID);

bool IsDataFrenzyActivated(); // orders are posted as jobs, see screens/services/job_posting.h
