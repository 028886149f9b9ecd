#pragma once

void RegisterTimeslipScreens(); // how the screens of this folder are opened, see screens/openers.h
