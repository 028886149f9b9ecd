#pragma once

void RegisterCustomerScreens(); // how the screens of this folder are opened, see screens/openers.h
