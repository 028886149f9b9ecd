#pragma once

#include <QString>

void EditPayCodeProfiles(const QString& profile); // "0": none is selected at first
