#pragma once

void RegisterPayrollReport();
void RegisterPrintingScreens(); // how the screens of this folder are opened, see screens/openers.h
