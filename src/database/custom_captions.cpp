/*
 * Looks up captions in an INI file of the user's configuration folder; missing keys get the
 * caller's text.
 */
#include "database/custom_captions.h"

#include "core/ini_file.h"
#include "database/configuration.h"

QString CustomLabelINIFileName(TQORDatabase& database) { return GetReadWritePathConfigUserDSN(database) + "SYNCINFO.INI"; }

QString CustomLabel(const QString& key, const char* unnamed) {
    return TIniFile(CustomLabelINIFileName()).ReadString("CustomLabel", key, unnamed);
}
