#pragma once

#include <QString>

// Hours as customers collect them: in quarters (format 1), hundredths (2), or with the minutes behind the point (3).
QString HoursCollected(const QString& format, const QString& hours); // 7.5 is 7.50; else what is wrong with them
QString HundredthsOfMinutes(const QString& hours);                   // 7.20 is 7.33
