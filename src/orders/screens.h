#pragma once

// Registers how the screens of orders and assignments are opened.
void RegisterOrderScreens();

void RegisterOrderMaster(); // of temporary orders
void RegisterAssignment();
void RegisterPayCodeRates();
void RegisterOffer(); // answers OfferAssignment
void RegisterQuickAssign();
void RegisterCareerOrders();
void RegisterPositionOffer();
void RegisterProcessManager();
void RegisterConversions();
void RegisterCareerSupplement();
void RegisterSkillsAndRequirements(); // of both kinds
void RegisterApplicantStatus();
void RegisterForecastExport();
void RegisterJobLibrary();
void RegisterOrderSearch();
void RegisterOrderPublishing(); // as web pages
void RegisterScheduling();      // answers ScheduleDays and ScheduleMatch
void RegisterSchedulingOverview();
