#include "database/configuration.h"

#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"

#include <QDir>

QString GetReadWritePathConfigUserDSN(TQORDatabase& database) {
    auto folder = [](QString name, const QString& otherwise) {
        name = name.trimmed().toUpper();
        if (name.isEmpty()) name = otherwise;
        QStringList parts; // a named instance "HOST\ONE" is two folders deep
        for (const QString& part : name.replace(u'\\', u'/').split(u'/'))
            if (const QString safe = SafeFileName(part); !safe.isEmpty()) parts.append(safe);
        return parts.isEmpty() ? otherwise : parts.join(u'/');
    };
    const QString path = GetReadWritePathUser() + folder(database.ServerName(), QStringLiteral("SQLSERVER")) + u'/' +
                         folder(database.DatabaseName(), QStringLiteral("DATABASE")) + u'/';
    QDir().mkpath(path);
    return path;
}

bool HasPrivilege(TQORDatabase& database, const QString& processName) {
    return database.ExecuteCommand(QStringLiteral("EXECUTE QORSYS_SecurityCheck ") + QuotedStr(processName)) == u"1";
}

bool GetTrainingDatabase(TQORDatabase& database) {
    return database.ExecuteCommand(QStringLiteral(" SELECT DatabaseType FROM CFG_Configuration ")).toUpper() == u"T";
}
