#pragma once

void RegisterDefaultPrinter();
void RegisterPayrollReport();
void RegisterReporter();
void RegisterPrintingScreens(); // how the screens of this folder are opened, see screens/openers.h
