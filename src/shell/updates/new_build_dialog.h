#pragma once

bool AskToInstall(bool atLogin); // true: install the new build now
void AskToLeave();               // this session of a shared computer, so that another one can install it
