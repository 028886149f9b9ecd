/*
 * Builds the folder for a server and database below the user's own path, creates it, and reads
 * captions from the SYNCINFO.INI kept there.
 */
#include "database/workstation_files.h"

#include "core/ini_file.h"
#include "core/paths.h"

#include <QDir>

// "main\office" gives two folders; nothing leads out of the user's own.
static QString folder(const QString& name, const char* otherwise) {
    QStringList parts;
    // Upper case lets spellings such as Main and MAIN share one folder. Parts that SafeFileName()
    // leaves empty drop out; if none remain, the fallback name stands in.
    for (const QString& part : QString(name).replace('\\', '/').split('/'))
        if (const QString safe = SafeFileName(part).toUpper(); !safe.isEmpty()) parts += safe;
    return (parts.isEmpty() ? otherwise : parts.join('/')) + '/';
}

QString GetReadWritePathConfigUserDSN(TQORDatabase& database) {
    const QString path = GetReadWritePathUser() + folder(database.ServerName(), "SQLSERVER") +
                         folder(database.DatabaseName(), "DATABASE");
    QDir().mkpath(path);
    return path;
}

QString CustomLabelINIFileName(TQORDatabase& database) {
    return GetReadWritePathConfigUserDSN(database) + "SYNCINFO.INI";
}

QString CustomLabel(const QString& key) {
    return TIniFile(CustomLabelINIFileName()).ReadString("CustomLabel", key, "user-defined");
}
