#pragma once

void RegisterHistoryScreens(); // how the screens of this folder are opened, see screens/openers.h
