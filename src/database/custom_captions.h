#pragma once

#include "database/database.h"

// The captions that the customer gave to user-defined fields: "Availability_UD_1". "user-defined" when none is kept.
QString CustomLabelINIFileName(TQORDatabase& database = db1);
QString CustomLabel(const QString& key, const char* unnamed = "user-defined");
