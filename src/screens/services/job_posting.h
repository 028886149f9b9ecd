#pragma once

#include "platform/web_service.h"

// The service where orders are posted as jobs. It keeps the agency's branches and users too.
int DataFrenzyCompanyCode(); // 0 after telling the user that there is none

// Asks for "Branch_Add", "Job_Inactivate", ... and gives the service's error message: empty when it was done. The
// agency's account goes with it.
QString AskJobPosting(const QString& operation, const ServiceFields& fields);

// Both tell the user what the service refuses, and then give false. A user comes after his branch.
bool SyncBranchToDataFrenzy(const QString& branchID);
bool SyncUserToDataFrenzy(const QString& userID);

void RefreshDataFrenzyProgress(); // the page where the user sees how his jobs fare
