#pragma once

#include <QString>

// False: something still belongs to the master of this context ("CM"), and the user has been told what.
bool MayBeDeleted(const char* context, const QString& key);

// A master with all that hangs on it, by the procedure for its kind. True, as DeleteRecord answers; a failure raises.
bool DeleteWithAll(const char* procedure, const QString& key);
