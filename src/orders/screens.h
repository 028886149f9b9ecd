#pragma once

void RegisterOrderScreens(); // how the screens of this folder are opened, see screens/openers.h
