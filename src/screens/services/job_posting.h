#pragma once

#include "platform/web_service.h"

// The service where orders are posted as jobs. It keeps the agency's branches and users too.
int DataFrenzyCompanyCode(); // 0 after telling the user that there is none

// Asks for "Branch_Add", "Job_Inactivate", ... and gives the service's error message: empty when it was done. The
// agency's account goes with it.
QString AskJobPosting(const QString& operation, const ServiceFields& fields);

// All of them tell the user what the service refuses, and then give false. Who publishes orders comes after his
// branch.
struct JobPublisher {
    QString userID, name, branchID, mail, password;
    bool isKnown = false; // to the service
};
bool SyncBranchToDataFrenzy(const QString& branchID);
bool SyncUserToDataFrenzy(const JobPublisher& user); // before he is stored
bool SyncUserToDataFrenzy(const QString& userID);    // as he is stored

void RefreshDataFrenzyProgress(); // the page where the user sees how his jobs fare
