/*
 * Gives the program its way to the server: logins, queries, statements, nested transactions and
 * the configuration of the session. The public calls mostly set state in the Connection and hand
 * the SQL to its run or ask; reads through ask may share answers with ReadTogether, so ExecuteWith
 * calls askAgain before it writes. Nested transactions are only counted on this side; the server
 * knows a single one, which starts with the first statement after the outermost BeginTransaction.
 * The Transaction guard ties its end to a scope.
 */
#include "database/database.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/connection.h"
#include "database/data_sources.h"
#include "database/logs.h"

#include <QDateTime>

static TQORDatabase theDatabase;
TQORDatabase& db1 = theDatabase;

TQORDatabase::TQORDatabase() : connection_(std::make_unique<Connection>(*this)) {}

TQORDatabase::~TQORDatabase() {
    try {
        SetActive(false);
    } catch (...) { // the program ends; nobody is left to tell
    }
}

QString TQORDatabase::ConnectItem(const QString& name, const QString& value) {
    for (QChar c : value)
        if (c < u' ') throw ESQLError("A login can't hold line breaks.");
    return name + u'=' + QString::fromStdString(odbc::quoted(value.toStdString())) + u';';
}

static QString loginText(const QString& dataSource, const QString& user, const QString& password) {
    return TQORDatabase::ConnectItem("DSN", dataSource) + TQORDatabase::ConnectItem("UID", user) +
           TQORDatabase::ConnectItem("PWD", password);
}

void TQORDatabase::DriverConnect(const QString& connectText, bool trustedAllowed, bool noMessage) {
    connection_->connect(connectText, trustedAllowed, noMessage);
}

void TQORDatabase::DSNConnect(const QString& dataSource, const QString& userName, const QString& password) {
    // Kept before connecting, so that SetActive(true) can build the same login again, even after a
    // failed attempt. Settings of the former login are dropped.
    connection_->dataSource = dataSource;
    connection_->user = userName;
    connection_->password = password;
    ForgetSettings();
    DriverConnect(loginText(dataSource, userName, password), false, false);
    if (FRunClientConnect) Query("QORWKS_CLIENT_DBCONNECT");
}

void TQORDatabase::ConnectTrusted(const QString& server, const QString& appName) {
    FAppName = appName;
    DriverConnect(ConnectItem("DRIVER", UsualSqlServerDriver(server)) + "Trusted_Connection=Yes;ClientCharset=UTF-8;" +
                      ConnectItem("SERVER", server.isEmpty() ? "(local)" : server) + "DATABASE=master;",
                  true, false);
}

void TQORDatabase::ConnectSADSN(const QString& dataSource, const QString& password) {
    // The flag is off while DSNConnect runs, so QORWKS_CLIENT_DBCONNECT isn't called for this
    // login; both ways out put the former value back.
    const bool runs = std::exchange(FRunClientConnect, false);
    try {
        DSNConnect(dataSource, "sa", password);
    } catch (...) {
        FRunClientConnect = runs;
        throw;
    }
    FRunClientConnect = runs;
    Query("USE master");
}

void TQORDatabase::RememberPassword(const QString& password) {
    if (connection_->dataSource.isEmpty() || connection_->password == password) return; // a Windows login has none
    connection_->password = password;
    connection_->connectText = loginText(connection_->dataSource, connection_->user, password);
}

void TQORDatabase::SetActive(bool active) {
    if (active) {
        if (!connection_->active) DriverConnect(loginText(connection_->dataSource, connection_->user, connection_->password), false, false);
    } else {
        // The rows in CFG_Lock can be deleted only while the server is there and the host id is
        // known. In quiet mode a failed statement is left in the row, which is ignored here.
        if (connection_->active && !connection_->hostId.isEmpty() && !connection_->lost) {
            QuietErrors quiet(*this);
            connection_->level = 0;
            connection_->doomed = false;
            connection_->run(QString("DELETE FROM CFG_Lock WHERE Host_ID = %1").arg(QuotedStr(connection_->hostId)), {},
                             Connection::Mode::Quiet);
        }
        connection_->disconnect();
        connection_->lost = false; // nobody waits for it any more
    }
}

bool TQORDatabase::Active() const { return connection_->active; }
bool TQORDatabase::Answers() const { return connection_->active && !connection_->lost; }

QStringList TQORDatabase::DSNList() {
    QStringList names;
    char name[SQL_MAX_DSN_LENGTH + 1] = "", driver[256] = "";
    SQLSMALLINT nameLength = 0, driverLength = 0;
    for (SQLUSMALLINT direction = SQL_FETCH_FIRST;; direction = SQL_FETCH_NEXT) {
        if (!SQL_SUCCEEDED(SQLDataSources(odbc::environment(), direction, reinterpret_cast<SQLCHAR*>(name), sizeof name, &nameLength,
                                          reinterpret_cast<SQLCHAR*>(driver), sizeof driver, &driverLength)))
            break;
        if (IsSqlServerDriver(QString::fromUtf8(driver))) names.append(QString::fromUtf8(name));
    }
    return names;
}

// "BOGUS_<name>\nTX - Texas\nOH - Ohio\n" is a fixed list for a grid; "\n" stands there as two characters.
static ResultSet fixedList(const QString& text) {
    QList<QStringList> rows;
    const QStringList pieces = text.split("\\n");
    // The first piece is the name and the last is what follows the closing mark, so both are left
    // out: the example above gives four pieces and two rows. Without the closing mark the last
    // entry would be lost.
    for (qsizetype i = 1; i + 1 < pieces.size(); ++i) {
        const qsizetype dash = pieces[i].indexOf(u" - ");
        // "TX - Texas" has its separator at 2, so the code is "TX" and the text from 5 on is
        // "Texas"; without a separator the row has one column.
        rows.append(dash < 0 ? QStringList{pieces[i]} : QStringList{pieces[i].left(dash), pieces[i].mid(dash + 3)});
    }
    return ResultSet::ofTexts({"Code", "Description"}, rows);
}

ResultSet TQORDatabase::Query(const QString& sql) {
    if (sql.startsWith(u"BOGUS_")) return fixedList(sql);
    std::vector<ResultSet> sets = connection_->ask(sql);
    return sets.empty() ? ResultSet() : std::move(sets.front());
}

std::vector<ResultSet> TQORDatabase::QueryAll(const QString& sql) { return connection_->ask(sql); }

ResultSet TQORDatabase::QueryWith(const QString& sql, const std::vector<Value>& values) {
    auto row = connection_->run(sql, values);
    return row->sets.empty() ? ResultSet() : std::move(row->sets.front());
}

qint64 TQORDatabase::ExecuteWith(const QString& sql, const std::vector<Value>& values) {
    // Its destructor writes the audit when the method ends, so after the statement, and also when
    // that raises.
    const Connection::Audited audited{*connection_, sql};
    connection_->askAgain();
    if (sql.contains(u"QORSysConfig", Qt::CaseInsensitive) || sql.contains(u"QORConfigWrite", Qt::CaseInsensitive)) ForgetRecentSettings();
    // ODBC reports -1 where it knows no count; callers get 0.
    return std::max<qint64>(connection_->run(sql, values)->written, 0);
}

qint64 TQORDatabase::Execute(const QString& sql) { return ExecuteWith(sql, {}); }

// Gives the first column of the first row. No row and an empty value look the same to the caller.
QString TQORDatabase::ExecuteCommand(const QString& sql) {
    const Connection::Audited audited{*connection_, sql};
    const ResultSet set = Query(sql);
    return set.isEmpty() ? QString() : set.value(0, 0);
}

bool TQORDatabase::DoesTableRowExist(const QString& table, const QString& clause) {
    // The clause must begin with its column: "Code = 'A1'" selects Code, the text before the first
    // equals sign.
    const QString column = clause.section(u'=', 0, 0);
    return !ExecuteCommand(QString(" SELECT %1 FROM %2 WHERE %3").arg(column, table, clause)).isEmpty();
}

QString TQORDatabase::GetIdentity() { return ExecuteCommand("SELECT @@IDENTITY"); }

// Transactions.

static void logStep(TQORDatabase& database, int level, QLatin1String step, QLatin1String count) {
    if (!LogTransactions()) return;
    LogTransactionStep(level, step + QDateTime::currentDateTime().toString("MM/dd/yyyy hh:mm:ss AP"));
    if (count.isEmpty()) return;
    QuietErrors quiet(database);
    try {
        LogTransactionStep(level, count + database.ExecuteCommand("select @@TRANCOUNT"));
    } catch (const EAbort&) { // a log never disturbs
    }
}

void TQORDatabase::BeginTransaction() {
    Connection& c = *connection_;
    // Only the outermost call prepares anything, and if the connection can't be used it raises
    // while the level is still 0.
    if (c.level == 0) {
        c.beUsable();
        c.askAgain();
        c.begins = !FNoTransactions; // with its first statement
    }
    ++c.level;
    logStep(*this, c.level, QLatin1String("Begin Transaction    - "), {});
}

void TQORDatabase::Commit(bool mayBeRepeated) {
    Connection& c = *connection_;
    if (!c.doomed) logStep(*this, c.level, QLatin1String("Commit Transaction   - "), QLatin1String("TRANCOUNT IN COMMIT="));
    // An inner end only counts down: from 2 to 1 no commit is sent and nothing counts as saved.
    if (c.level > 1) {
        --c.level;
        return;
    }
    if (c.doomed) {
        // The transaction was rolled back earlier, so this commit has to fail. Clearing the level
        // and the mark lets the next one start afresh.
        try {
            c.beUsable(); // says why
        } catch (...) {
            c.level = 0;
            c.doomed = false;
            throw;
        }
    }
    // Until the server has said yes, nothing counts as saved.
    if (!FNoTransactions && !std::exchange(c.begins, false))
        c.run("IF (@@TRANCOUNT > 0) BEGIN COMMIT TRANSACTION END", {}, mayBeRepeated ? Connection::Mode::Usual : Connection::Mode::Commit);
    c.level = 0;
    c.tellStored();
}

void TQORDatabase::RollBack() {
    Connection& c = *connection_;
    if (!c.doomed && !c.lost) logStep(*this, c.level, QLatin1String("Rollback Transaction - "), QLatin1String("TRANCOUNT IN ROLLBACK="));
    if (!c.doomed) c.sendRollback();
    c.stored.clear();
    // A rollback at the server undoes all levels at once. After an inner one the outer pairs must
    // still be closed but can't save anything, which takenBack records; the outermost end clears
    // the doomed mark.
    if (c.level > 1) {
        --c.level;
        if (!c.doomed) c.takenBack(false);
    } else {
        c.level = 0;
        c.doomed = false;
    }
}

bool TQORDatabase::InTransaction() const { return connection_->level > 0; }

Transaction::~Transaction() {
    if (!open_) return;
    try {
        database_.RollBack();
    } catch (const EAbort&) { // the server takes it back by itself
    }
}

void Transaction::commit(bool mayBeRepeated) {
    // Set first, so that the destructor doesn't roll back a second time after the handler below
    // has done it.
    open_ = false;
    try {
        database_.Commit(mayBeRepeated);
    } catch (...) {
        if (database_.InTransaction()) database_.RollBack();
        throw;
    }
}

// Facts.

QString TQORDatabase::GetHostID() {
    if (connection_->hostId.isEmpty()) {
        connection_->beUsable();
        connection_->hostId = connection_->process;
        connection_->readLoggingKeys();
    }
    return connection_->hostId;
}

QString TQORDatabase::UserName() const { return connection_->user; }
QString TQORDatabase::Password() const { return connection_->password; }
QString TQORDatabase::DataSource() const { return connection_->dataSource; }
QString TQORDatabase::ServerName() { return connection_->serverName; }
QString TQORDatabase::DatabaseName() { return connection_->databaseName; }
const TQORDatabase::Versions& TQORDatabase::ConnectedVersions() const { return connection_->versions; }

void TQORDatabase::Cancel() { connection_->worker.cancel(); }

// Configuration keys.

QString TQORDatabase::ConfigString(const QString& key) { return SettingNow(*this, key); }

QString TQORDatabase::ConfigAtLogin(const QString& key) {
    std::optional<QHash<QString, QString>>& settings = connection_->settings;
    // Read at the first question and kept until ForgetSettings. Before a login nothing is stored,
    // so a later call still reads them.
    if (!settings) {
        if (!Active()) return {}; // before the login the defaults hold
        settings = ReadSettings(*this);
    }
    return settings->value(key.toUpper());
}

void TQORDatabase::ForgetSettings() { connection_->settings.reset(); }

bool TQORDatabase::UsesBranchSecurity() {
    // Values other than NONE, in whatever case, turn the filter on, an empty one included.
    return Config(Key::BranchFilter).compare(u"NONE", Qt::CaseInsensitive) != 0 &&
           SERVER_ADMIN_LOGGING.isEmpty(); // the administration desk sees every branch
}
