#pragma once

#include <QString>

class QWidget;

// Early releases are for offices that test them with the makers, who tell them the code of the day.
bool AskForEarlyReleases(QWidget* parent); // true: the user knows it
QString Md5ForToday();
