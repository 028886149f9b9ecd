#pragma once

void RegisterPrintingScreens(); // how the screens of this folder are opened, see screens/openers.h
