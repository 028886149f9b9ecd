#pragma once

#include <QString>

bool AskToInstall(const QString& quitCaption); // true: install the new build now
