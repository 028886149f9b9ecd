#pragma once

#include <QMap>
#include <QString>

#include <functional>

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

// The job-posting service keeps the agency's branches and users.
bool IsDataFrenzyActivated();
int DataFrenzyCompanyCode(); // 0 after telling the user that there is none

// Sends one request ("Branch_Add", "Contact_Update", ...) with its fields and gives the service's error message, or
// nothing. The service account is the sender's business.
using JobPostingRequest = std::function<QString(const QString& operation, const QMap<QString, QString>& fields)>;
void SyncBranchToDataFrenzy(const QString& branchID, const JobPostingRequest& send, int companyCode);
void SyncUserToDataFrenzy(const QString& userID, const JobPostingRequest& send, int companyCode,
                          const QString& defaultPassword);

// Where a user administrates the agency's account: site is the service's own address.
QString DataFrenzyLoginAddress(const QString& site, const QString& userID, const QString& branchID,
                               const QString& password);
