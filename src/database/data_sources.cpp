#include "database/data_sources.h"

#include "core/constants.h"
#include "core/system_facts.h"

#include <cstring>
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

static bool isThisComputer(const QString& machine) {
    const QString name = machine.trimmed().toUpper();
    return name.isEmpty() || name == u"(LOCAL)" || name == ComputerName().toUpper();
}

static const QString embedded = QStringLiteral("SQL Server"); // comes with this program

bool IsSqlServerDriver(const QString& driver) {
    char description[256] = "";
    SQLGetPrivateProfileString(driver.toUtf8().constData(), "Description", "", description, sizeof description, "odbcinst.ini");
    const QString text = (driver + u' ' + QString::fromUtf8(description)).toUpper();
    return text.contains(u"SQL SERVER") || text.contains(u"SQL NATIVE CLIENT") || text.contains(u"FREETDS");
}

QStringList SqlServerDrivers() {
    char names[8192] = "";
    WORD length = 0;
    if (!SQLGetInstalledDrivers(names, sizeof names, &length)) return {};
    QStringList drivers;
    for (const char* name = names; *name; name += std::strlen(name) + 1)
        if (const QString driver = QString::fromUtf8(name); IsSqlServerDriver(driver)) drivers.append(driver);
    drivers.removeDuplicates();
    drivers.sort(Qt::CaseInsensitive);
    return drivers;
}

QString UsualSqlServerDriver(const QString& machine) {
    QStringList drivers = SqlServerDrivers();
    if (isThisComputer(machine) && drivers.contains(embedded)) return embedded;
    if (drivers.size() > 1) drivers.removeAll(embedded);
    return drivers.isEmpty() ? embedded : drivers.last(); // the newest of several versions
}

static QString machineName(const QString& machine) {
    return machine.trimmed().toUpper() == u"(LOCAL)" ? ComputerName() : IsolateNetworkMachineName(machine);
}

QString adddsn(const QString& name, const ServerPlace& place, bool trusted) {
    const QByteArray section = name.toUtf8();
    const std::pair<const char*, QString> items[] = {
        {"Server", machineName(place.machine)},
        {"Database", place.database.trimmed()},
        {"Trusted_Connection", trusted ? QStringLiteral("Yes") : QStringLiteral("No")},
        {"Network", QStringLiteral("dbmssocn")},
        {"AnsiNPW", QStringLiteral("No")},
        {"Description", EXE_NAME + QStringLiteral(" Database Connection")},
        {"QuotedID", QStringLiteral("No")},
        {"ClientCharset", QStringLiteral("UTF-8")},
    };
    for (const auto& [key, value] : items)
        for (QChar c : name + place.driver + value)
            if (c < u' ') return QStringLiteral("A data source can't hold line breaks.");
    SQLSetConfigMode(ODBC_USER_DSN);
    bool good = SQLWriteDSNToIni(section.constData(), place.driver.toUtf8().constData());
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
static bool tryConnect(TQORDatabase& connection, const ServerPlace& place, const QString& user, const QString& password) {
    connection.FAppName = EXE_NAME + QStringLiteral(" Connection Test");
    connection.FQueryTimeout = connection.FLoginTimeout = 5; // seconds
    connection.FDisplayErrors = false;
    try {
        connection.DriverConnect(TQORDatabase::ConnectItem(QStringLiteral("DRIVER"), place.driver) +
                                     TQORDatabase::ConnectItem(QStringLiteral("SERVER"), machineName(place.machine)) +
                                     TQORDatabase::ConnectItem(QStringLiteral("DATABASE"), place.database.trimmed()) +
                                     QStringLiteral("Trusted_Connection=No;Network=dbmssocn;ClientCharset=UTF-8;") +
                                     TQORDatabase::ConnectItem(QStringLiteral("UID"), user) +
                                     TQORDatabase::ConnectItem(QStringLiteral("PWD"), password),
                                 true, true);
    } catch (const EUserAbort&) {
        throw;
    } catch (const EAbort&) { // the last errors say it
    }
    return connection.Active();
}

static QString reasonOf(const TQORDatabase& connection) {
    return connection.lastErrors.isEmpty() ? QString() : u'\n' + connection.lastErrors.first().MessageString;
}

QStringList DatabasesOfServer(ServerPlace place, const QString& user, const QString& password, const Tell& tell) {
    TQORDatabase connection;
    place.database = QStringLiteral("master");
    if (tryConnect(connection, place, user, password))
        return connection.Query(QStringLiteral("SELECT RTRIM(NAME) FROM SysDatabases ORDER BY NAME")).texts();
    tell(QStringLiteral("Login failed.  Please use different settings.") + reasonOf(connection));
    return {};
}

bool IsSqlOK(const ServerPlace& place, const QString& user, const QString& password, const Tell& tell) {
    tell(QStringLiteral("Checking Server / Database validity...."));
    TQORDatabase connection;
    // A login that reaches some other database has not found ours.
    const bool good = tryConnect(connection, place, user, password) &&
                      !connection.ExecuteCommand(QStringLiteral("SELECT OBJECT_ID('QORWKS_CLIENT_DBCONNECT')")).isEmpty();
    tell(good ? QStringLiteral("Success: Verified %1 database \"%2\" on this machine.").arg(EXE_NAME, place.database)
              : QStringLiteral("No valid %1 database was found on this machine for your username and password").arg(EXE_NAME) +
                    reasonOf(connection));
    return good;
}
