#pragma once

void RegisterLetterScreens(); // how the screens of this folder are opened, see screens/openers.h
