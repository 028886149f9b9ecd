#pragma once

void RegisterPayrollScreens(); // how other subjects open them, see screens/openers.h
