#pragma once

#include <QString>

void ReadScreenIDs();                   // fills ScreenInfo (core/screen_table.h) from the database
extern const QString screenIDsQuestion; // that it asks
