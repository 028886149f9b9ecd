#pragma once

void RegisterPayrollScreens(); // how the screens of this folder are opened, see screens/openers.h
