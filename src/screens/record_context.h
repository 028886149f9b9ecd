#pragma once

#include "controls/context.h"

// Who made a record and when it was changed last.
struct CreationData {
    QString user, created, modified; // dates as mm/dd/yyyy
};
CreationData ReadCreationData(const QString& letters, const QString& key); // empty for kinds that keep none
