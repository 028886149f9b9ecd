/*
 * Writes, removes and reads the user's ODBC data sources for SQL Server, and tries out logins.
 * adddsn asks roadTo how the chosen driver finds its server, which for FreeTDS with an authority
 * also writes a section into .freetds.conf, and then stores the items in odbc.ini.
 * DatabasesOfServer and IsSqlOK go through tryConnect, which creates a data source under a passing
 * name, logs in by it and removes it again. Failures travel as texts, and reasonOf puts the
 * connection's last error into words.
 */
#include "database/data_sources.h"

#include "core/constants.h"
#include "core/system_facts.h"
#include "database/server_errors.h"

#include <QDir>
#include <QSaveFile>
#include <QScopeGuard>
#include <cstring>
#include <odbcinst.h>

// Asks the installer library for the error of its latest call. Where it has none, or an empty one,
// a general sentence stands in, so a caller can't take the result for success.
static QString installerReason() {
    char text[512] = "";
    DWORD code = 0;
    WORD length = 0;
    if (SQLInstallerError(1, &code, text, sizeof text, &length) == SQL_NO_DATA || !*text)
        return "The data sources of this user can't be written.";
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

static const QString embedded = "SQL Server";

bool IsEmbedded(const QString& driver) { return driver == embedded; }

bool TakesAuthorities(const QString& driver) {
    if (IsEmbedded(driver)) return false;
    char library[256] = "";
    // The driver is known by its library in odbcinst.ini, as its registered name can be anything;
    // a driver that isn't registered leaves the text empty and gives false.
    SQLGetPrivateProfileString(driver.toUtf8().constData(), "Driver", "", library, sizeof library, "odbcinst.ini");
    return std::strstr(library, "libtdsodbc");
}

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
    // The installer packs the names one after another, each closed by a zero byte, with an empty
    // one at the end.
    for (const char* name = names; *name; name += std::strlen(name) + 1)
        if (const QString driver = QString::fromUtf8(name); IsSqlServerDriver(driver)) drivers.append(driver);
    drivers.removeDuplicates();
    drivers.sort(Qt::CaseInsensitive);
    return drivers;
}

QString UsualSqlServerDriver(const QString& machine) {
    QStringList drivers = SqlServerDrivers();
    if (isThisComputer(machine) && drivers.contains(embedded)) return embedded;
    // Past the line above, the embedded driver remains only if it is the sole one installed.
    if (drivers.size() > 1) drivers.removeAll(embedded);
    return drivers.isEmpty() ? embedded : drivers.last(); // the newest of several versions
}

static QString machineName(const QString& machine) {
    return machine.trimmed().toUpper() == u"(LOCAL)" ? ComputerName() : IsolateNetworkMachineName(machine);
}

// FreeTDS reads in a file of its own who may vouch for a server. Without lines the section goes.
static bool writeServerSection(const QString& name, const QString& lines) {
    QFile old(qEnvironmentVariable("FREETDSCONF", QDir::home().filePath(".freetds.conf")));
    if (lines.isEmpty() && !old.exists()) return true;
    QString text;
    if (old.open(QIODevice::ReadOnly)) text = QString::fromUtf8(old.readAll());
    const QString head = u'[' + name + "]\n";
    // The line break put before the text lets a section on the very first line match too. It
    // shifts everything by one, but the match begins one earlier, so the position is that of the
    // bracket in the text itself.
    if (const qsizetype from = (u'\n' + text).indexOf(u'\n' + head); from >= 0) {
        const qsizetype next = text.indexOf("\n[", from);
        // Goes up to the next line that begins with a bracket, or to the end, so an old section is
        // replaced and not doubled.
        text.remove(from, (next < 0 ? text.size() : next + 1) - from);
    } else if (lines.isEmpty()) {
        return true;
    }
    if (!text.isEmpty() && !text.endsWith(u'\n')) text += u'\n';
    if (!lines.isEmpty()) text += head + lines;
    // QSaveFile puts the new content in place only at commit, so a write that fails halfway leaves
    // the former file as it was.
    QSaveFile file(old.fileName());
    return file.open(QIODevice::WriteOnly) && file.write(text.toUtf8()) >= 0 && file.commit();
}

// How the driver finds the server, and what it makes sure of on the way.
static QList<std::pair<const char*, QString>> roadTo(const QString& name, const ServerPlace& place) {
    const QString machine = machineName(place.machine);
    if (IsEmbedded(place.driver)) return {{"Server", machine}};
    if (!TakesAuthorities(place.driver)) {
        const QString yes = "yes", no = "no";
        // An empty authority means that the certificate is taken without asking who vouches for
        // it.
        return {
            {"Server", machine}, {"Encrypt", place.encrypts ? yes : no}, {"TrustServerCertificate", place.authority.isEmpty() ? yes : no}};
    }
    const bool isPlain = !machine.contains(u',') && !machine.contains(u'\\'); // then it knows no port by itself
    // These cases fit into the data source itself: "SALES01" gets its port here, while
    // "SALES01,1533" and "SALES01\PAYROLL" already say where to go.
    if (!place.encrypts || place.authority.isEmpty()) {
        QList<std::pair<const char*, QString>> items{{"Server", machine}};
        if (isPlain) items.append({"Port", QString("1433")});
        if (place.encrypts) items.append({"Encryption", QString("require")});
        return items;
    }
    // "SALES01,1533" becomes host SALES01 and port 1533, "SALES01\PAYROLL" becomes host SALES01
    // and instance PAYROLL.
    QString lines = QString("\thost = %1\n").arg(machine.section(u',', 0, 0).section(u'\\', 0, 0).trimmed());
    if (machine.contains(u'\\'))
        lines += QString("\tinstance = %1\n").arg(machine.section(u'\\', 1).trimmed());
    else
        lines += QString("\tport = %1\n").arg(isPlain ? "1433" : machine.section(u',', 1).trimmed());
    // An empty list is the sign of failure, which adddsn turns into a message; the other ways out
    // give at least one item.
    if (!writeServerSection(name, lines + QString("\tencryption = require\n\tca file = %1\n").arg(place.authority))) return {};
    return {{"Servername", name}};
}

QString adddsn(const QString& name, const ServerPlace& place, bool trusted) {
    // A line break in one of these would begin a new line in the INI files, so characters below
    // the blank are refused before anything is written.
    for (QChar c : name + place.driver + place.machine + place.database + place.authority)
        if (c < u' ') return "A data source can't hold line breaks.";
    const QByteArray section = name.toUtf8();
    QList<std::pair<const char*, QString>> items = roadTo(name, place);
    if (items.isEmpty()) return "The file .freetds.conf of this user can't be written.";
    items += {
        {"Database", place.database.trimmed()},
        {"Trusted_Connection", trusted ? "Yes" : "No"},
        {"Network", "dbmssocn"},
        {"AnsiNPW", "No"},
        {"Description", EXE_NAME + " Database Connection"},
        {"QuotedID", "No"},
        {"ClientCharset", "UTF-8"},
    };
    SQLSetConfigMode(ODBC_USER_DSN);
    bool good = SQLWriteDSNToIni(section.constData(), place.driver.toUtf8().constData());
    // After the first failure nothing more is written, so the installer's error still belongs to
    // the call that failed.
    for (const auto& [key, value] : std::as_const(items))
        good = good && SQLWritePrivateProfileString(section.constData(), key, value.toUtf8().constData(), "odbc.ini");
    return good ? QString() : installerReason();
}

QString removedsn(const QString& name) {
    SQLSetConfigMode(ODBC_USER_DSN);
    // Empty lines ask for the server's section to go; the data source itself is removed only after
    // that has worked.
    if (!writeServerSection(name, {})) return "The file .freetds.conf of this user can't be written.";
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

// A short connection of its own, which neither shows errors nor tells the database about a new login. It takes the road
// that the data source will take.
static bool tryConnect(TQORDatabase& connection, const ServerPlace& place, const QString& user, const QString& password) {
    static int number = 0; // the driver manager remembers what it has read of a name
    const QString source = QString("%1_Test_%2").arg(EXE_NAME).arg(++number);
    if (const QString reason = adddsn(source, place, false); !reason.isEmpty()) {
        connection.lastErrors = {{.MessageString = reason}};
        return false;
    }
    // Runs on the ways out from here on, also when the user's abort is passed on.
    const auto removed = qScopeGuard([&] { removedsn(source); });
    connection.FAppName = EXE_NAME + " Connection Test";
    connection.FQueryTimeout = connection.FLoginTimeout = 5; // seconds
    connection.FDisplayErrors = false;
    try {
        // The user and the password go only into the connect text; the test source holds neither.
        connection.DriverConnect(TQORDatabase::ConnectItem("DSN", source) + TQORDatabase::ConnectItem("UID", user) +
                                     TQORDatabase::ConnectItem("PWD", password),
                                 true, true);
    } catch (const EUserAbort&) {
        throw;
    } catch (const EAbort&) { // the last errors say it
    }
    return connection.Active();
}

static QString reasonOf(const TQORDatabase& connection, const ServerPlace& place) {
    const TMessageRecord reason = connection.lastErrors.value(0);
    if (!IsNobodyThere(reason)) return reason.MessageString.isEmpty() ? QString() : u'\n' + reason.MessageString;
    // FreeTDS says no more of a name that nobody has, a closed port and a certificate that isn't the right one.
    return QString("\nNo SQL Server answers there by this name%1.").arg(place.encrypts ? ", or its encryption isn't what was chosen" : "");
}

QStringList DatabasesOfServer(ServerPlace place, const QString& user, const QString& password, const Tell& tell) {
    TQORDatabase connection;
    // Changes only this function's own copy of the place. The master database is part of a SQL
    // Server, and its SysDatabases lists the others.
    place.database = "master";
    if (tryConnect(connection, place, user, password))
        return connection.Query("SELECT RTRIM(NAME) FROM SysDatabases ORDER BY NAME").texts();
    tell(QString("Login failed.  Please use different settings.") + reasonOf(connection, place));
    return {};
}

bool IsSqlOK(const ServerPlace& place, const QString& user, const QString& password, const Tell& tell) {
    tell("Checking Server / Database validity....");
    TQORDatabase connection;
    // A login that reaches some other database has not found ours.
    const bool good = tryConnect(connection, place, user, password) &&
                      !connection.ExecuteCommand("SELECT OBJECT_ID('QORWKS_CLIENT_DBCONNECT')").isEmpty();
    tell(good ? QString("Success: Verified %1 database \"%2\" on this machine.").arg(EXE_NAME, place.database)
              : QString("No valid %1 database was found on this machine for your username and password").arg(EXE_NAME) +
                    reasonOf(connection, place));
    return good;
}
