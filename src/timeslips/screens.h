#pragma once

void RegisterTimeslipScreens(); // how other subjects open them, see screens/openers.h
