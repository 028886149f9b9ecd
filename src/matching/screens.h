#pragma once

void RegisterMatchingScreens(); // how the screens of this folder are opened, see screens/openers.h
