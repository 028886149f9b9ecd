#pragma once

#include <QString>

bool AskToInstall(const QString& quitCaption); // true: install the new build now
void AskToLeave();                             // this session of a shared computer, so that another one can install it
