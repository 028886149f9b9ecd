#pragma once

#include <QLocale>

// Names of days and months, times and numbers on the screen, whatever the desktop says.
inline const QLocale houseLocale(QLocale::English, QLocale::UnitedStates);
