#pragma once

void RegisterServices(); // how screens call them, see screens/openers.h: TEMPBUDDY, WELCOMELETTER, DATAFRENZY
