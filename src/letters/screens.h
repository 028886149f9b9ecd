#pragma once

void RegisterLetterScreens(); // how other subjects open them, see screens/openers.h
