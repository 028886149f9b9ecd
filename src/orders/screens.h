#pragma once

// Registers how the screens of orders and assignments are opened.
void RegisterOrderScreens();

void RegisterOrderMaster(); // of temporary orders
void RegisterAssignment();
void RegisterPayCodeRates();
void RegisterOffer(); // answers OfferAssignment
void RegisterQuickAssign();
