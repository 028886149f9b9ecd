#include "database/data_sources.h"

#include "core/constants.h"
#include "core/system_facts.h"

#include <odbcinst.h>

static QString installerReason() {
    char text[512] = "";
    DWORD code = 0;
    WORD length = 0;
    if (SQLInstallerError(1, &code, text, sizeof text, &length) == SQL_NO_DATA || !*text)
        return QStringLiteral("The data sources of this user can't be written.");
    return QString::fromUtf8(text);
}

QString IsolateNetworkMachineName(const QString& text) {
    const QString name = text.trimmed();
    return name.endsWith(u')') ? name.chopped(1).section(u'(', -1) : name;
}

static QString machineName(const QString& machine) {
    return machine.trimmed().toUpper() == u"(LOCAL)" ? ComputerName() : IsolateNetworkMachineName(machine);
}

QString adddsn(const QString& name, const QString& machine, const QString& database, bool trusted) {
    const QByteArray section = name.toUtf8();
    const std::pair<const char*, QString> items[] = {
        {"Server", machineName(machine)},
        {"Database", database.trimmed()},
        {"Trusted_Connection", trusted ? QStringLiteral("Yes") : QStringLiteral("No")},
        {"Network", QStringLiteral("dbmssocn")},
        {"AnsiNPW", QStringLiteral("No")},
        {"Description", EXE_NAME + QStringLiteral(" Database Connection")},
        {"QuotedID", QStringLiteral("No")},
    };
    for (const auto& [key, value] : items)
        for (QChar c : name + value)
            if (c < u' ') return QStringLiteral("A data source can't hold line breaks.");
    SQLSetConfigMode(ODBC_USER_DSN);
    bool good = SQLWriteDSNToIni(section.constData(), "SQL Server");
    for (const auto& [key, value] : items)
        good = good && SQLWritePrivateProfileString(section.constData(), key, value.toUtf8().constData(), "odbc.ini");
    return good ? QString() : installerReason();
}

QString removedsn(const QString& name) {
    SQLSetConfigMode(ODBC_USER_DSN);
    return SQLRemoveDSNFromIni(name.toUtf8().constData()) ? QString() : installerReason();
}

static QString itemOf(const QString& dataSource, const char* item) {
    char text[256] = "";
    SQLGetPrivateProfileString(dataSource.toUtf8().constData(), item, "", text, sizeof text, "odbc.ini");
    return QString::fromUtf8(text);
}

QString DataSourceDescription(const QString& name) { return itemOf(name, "Description"); }

QStringList ServersOfDataSources() {
    QStringList servers;
    for (const QString& name : TQORDatabase::DSNList())
        if (const QString server = itemOf(name, "Server"); !server.isEmpty()) servers.append(server);
    servers.removeDuplicates();
    servers.sort(Qt::CaseInsensitive);
    return servers;
}

// A short connection of its own, which neither shows errors nor tells the database about a new login.
static TQORDatabase::EarlyError tryConnect(TQORDatabase& connection, const QString& machine, const QString& database,
                                           const QString& user, const QString& password) {
    connection.FAppName = EXE_NAME + QStringLiteral(" Connection Test");
    connection.FQueryTimeout = connection.FLoginTimeout = 5; // seconds
    connection.FDisplayErrors = false;
    try {
        connection.DriverConnect(QStringLiteral("DRIVER={SQL Server};") +
                                     TQORDatabase::ConnectItem(QStringLiteral("SERVER"), machineName(machine)) +
                                     TQORDatabase::ConnectItem(QStringLiteral("DATABASE"), database.trimmed()) +
                                     QStringLiteral("Trusted_Connection=No;Network=dbmssocn;") +
                                     TQORDatabase::ConnectItem(QStringLiteral("UID"), user) +
                                     TQORDatabase::ConnectItem(QStringLiteral("PWD"), password),
                                 true, true);
    } catch (const EAbort&) { // where it stopped says enough
    }
    return connection.earlyError();
}

QStringList DatabasesOfServer(const QString& machine, const QString& user, const QString& password) {
    TQORDatabase connection;
    if (tryConnect(connection, machine, QStringLiteral("master"), user, password) != TQORDatabase::Connected)
        return {};
    return connection.Query(QStringLiteral("SELECT RTRIM(NAME) FROM SysDatabases ORDER BY NAME")).texts();
}

TQORDatabase::EarlyError IsSqlOK(const QString& machine, const QString& database, const QString& user,
                                 const QString& password, const std::function<void(const QString&)>& tell) {
    tell(QStringLiteral("Checking Server / Database validity...."));
    TQORDatabase connection;
    const TQORDatabase::EarlyError stage = tryConnect(connection, machine, database, user, password);
    tell(stage == TQORDatabase::Connected
             ? QStringLiteral("Success: Verified %1 database \"%2\" on this machine.").arg(EXE_NAME, database)
             : QStringLiteral("No valid %1 database was found on this machine for your username and password")
                   .arg(EXE_NAME));
    return stage;
}
