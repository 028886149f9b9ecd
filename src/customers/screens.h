#pragma once

void RegisterCustomerScreens(); // how the screens of this folder are opened, see screens/openers.h

// Each screen's own part of it.
void RegisterCustomerMaster();
void RegisterQuickAdd();
void RegisterCompetitors();
void RegisterCreditDetails();
void RegisterBenefits();
void RegisterDivisionMaster();
void RegisterContactMaster();
void RegisterBillingProfile();
void RegisterVendorMaster();
void RegisterWorkSite();
void RegisterWorkSiteSupplement();
