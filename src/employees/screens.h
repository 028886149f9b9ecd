#pragma once

void RegisterEmployeeScreens(); // how the screens of this folder are opened, see screens/openers.h

// The files that hold nothing else but a screen.
void RegisterEducation();
void RegisterPastEmployers();
