#pragma once

void RegisterEmployeeScreens(); // how the screens of this folder are opened, see screens/openers.h
