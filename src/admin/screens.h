#pragma once

void RegisterAdminScreens(); // how the screens of this folder are opened, see screens/openers.h
