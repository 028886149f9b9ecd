#pragma once

#include "database/database.h"

// Where this workstation keeps the files that belong to one server and database: code tables, grid layouts, reports.
// Ends in "/"; made when it is missing.
QString GetReadWritePathConfigUserDSN(TQORDatabase& database = db1);

// The captions that the customer gave to user-defined fields: "Availability_UD_1". "user-defined" when none is kept.
QString CustomLabelINIFileName(TQORDatabase& database = db1);
QString CustomLabel(const QString& key);
