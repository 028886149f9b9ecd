#pragma once

void RegisterEmployeeScreens(); // how the screens of this folder are opened, see screens/openers.h

// Each screen's own part of it.
void RegisterEmployeeMaster();
void RegisterEducation();
void RegisterPastEmployers();
void RegisterAvailability();
void RegisterApplication();
void RegisterTestScores();
void RegisterCodes();
void RegisterCredentials();
void RegisterRequirements();
void RegisterHotList();
void RegisterQuickLookup();
