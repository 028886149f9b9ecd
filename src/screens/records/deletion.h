#pragma once

#include <QString>

// A master with all that hangs on it, by the procedure for its kind. True, as DeleteRecord answers; a failure raises.
bool DeleteWithAll(const char* procedure, const QString& key);
