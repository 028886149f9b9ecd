#include "database/connection.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/logs.h"
#include "database/row_lock.h"
#include "database/stored.h"

#include <QElapsedTimer>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QThread>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <thread>

std::function<void(const QString& sql)> heardOfStored;

static constexpr SQLINTEGER IntegratedSecurity = 1203; // SQL Server's own connection option
static constexpr char LeastODBC[] = "03.50";
static constexpr char LeastDriver[] = "03.60.0319";
static constexpr char LeastServer[] = "07.00.0961";

void TQORDatabase::Connection::raise(const QString& text, bool shown) {
    database.lastErrors = {{.MessageString = text}};
    if (shown && database.FDisplayErrors) QORMultiMessage(database.lastErrors);
    throw ESQLError(text);
}

static void logNotices(const odbc::Notices& notices) {
    for (const odbc::Notice& notice : notices)
        if (notice.state != "00000") LogCmd(logLine(notice));
}

void TQORDatabase::Connection::disconnect() {
    active = false;
    if (!*handle) return;
    worker.run({[handle = handle] { return SQL_SUCCEEDED(SQLDisconnect(*handle)); }, [] {}});
    handle = std::make_shared<odbc::Handle>();
}

// A request that never arrives is noticed after half a minute, not after a quarter of an hour. A server that is only busy has confirmed it.
static void noticeLostRequests() {
    const int milliseconds = 30'000;
    std::error_code none;
    for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd", none)) // no driver tells which connection is its own
        setsockopt(std::atoi(open.path().filename().c_str()), IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

// One try to reach a server. Nothing can interrupt a driver in it, so it runs on a thread of its own: whoever gives
// up goes on at once, and what comes of it later is closed again.
class LoginAttempt {
public:
    LoginAttempt(QByteArray text, int timeoutSeconds) : text_(std::move(text)), timeout_(timeoutSeconds) {}

    odbc::Handle handle{SQL_HANDLE_DBC, odbc::environment()};
    odbc::Notices notices;
    bool failed = true;

    void run() {
        SQLSetConnectAttr(handle, SQL_ATTR_LOGIN_TIMEOUT, SQLPOINTER(std::intptr_t(timeout_)), 0);
        SQLSMALLINT length = 0;
        SQLCHAR used[1024];
        const SQLRETURN code = SQLDriverConnect(handle, nullptr, reinterpret_cast<SQLCHAR*>(text_.data()), SQLSMALLINT(text_.size()), used,
                                                sizeof used, &length, SQL_DRIVER_NOPROMPT);
        if (code != SQL_SUCCESS) handle.takeNotices(notices);
        noticeLostRequests();
        std::lock_guard lock(mutex_);
        failed = !SQL_SUCCEEDED(code);
        if (state_ == Running) state_ = Done;
        changed_.notify_all();
    }
    // Some drivers wait for a silent server much longer than they were told to.
    void wait() {
        std::unique_lock lock(mutex_);
        changed_.wait_for(lock, std::chrono::seconds(timeout_ + 1), [this] { return state_ != Running; });
        if (state_ == Running) state_ = GivenUp;
    }
    bool isDone() const { return state_ == Done; }
    void giveUp() {
        std::lock_guard lock(mutex_);
        if (state_ == Running) state_ = GivenUp;
        changed_.notify_all();
    }

private:
    QByteArray text_;
    int timeout_;
    enum { Running, Done, GivenUp } state_ = Running;
    std::mutex mutex_;
    std::condition_variable changed_;
};

// What this program can't work with; empty: nothing.
static QString whyRefused(const odbc::Handle& connection, const TQORDatabase::Versions& versions, bool mayBeTrusted) {
    SQLINTEGER integrated = 0;
    if (!SQL_SUCCEEDED(SQLGetConnectAttr(connection, IntegratedSecurity, &integrated, 0, nullptr))) integrated = 0;
    if (integrated && !mayBeTrusted)
        return "Calvane does not support Windows NT authentication.  Please check \n"
               "your Data Source (ODBC) configuration.";
    if (versions.odbc < QLatin1String(LeastODBC))
        return QString("A newer version of ODBC is needed.  The current version is %1 - version %2 is needed.")
            .arg(versions.odbc, QLatin1String(LeastODBC));
    const std::string driver = odbc::info(connection, SQL_DRIVER_NAME);
    if (versions.driver < QLatin1String(LeastDriver) && !driver.starts_with("libtdsodbc")) // FreeTDS counts its versions from 1
        return QString("A newer version of the data source driver %1 is needed.\n"
                       "The current version is %2 - version %3  is needed.")
            .arg(QString::fromStdString(driver), versions.driver, QLatin1String(LeastDriver));
    if (versions.server < QLatin1String(LeastServer))
        return QString("A newer version of SQL Server is needed.\n"
                       "The current version is %1 - version %2 is needed.")
            .arg(versions.server, QLatin1String(LeastServer));
    return {};
}

void TQORDatabase::Connection::connect(const QString& text, bool mayBeTrusted, bool noMessage) {
    disconnect();
    hostId.clear(); // another connection has another number
    lost = false;
    use.clear();
    procedures.clear();
    level = 0;
    begins = doomed = false;
    connectText = text;
    trustedAllowed = mayBeTrusted;
    QString complete = text;
    if (!database.FAppName.trimmed().isEmpty()) complete += ConnectItem("APP", database.FAppName.trimmed());

    const auto attempt = std::make_shared<LoginAttempt>(complete.toUtf8(), database.FLoginTimeout);
    std::thread([attempt] { attempt->run(); }).detach();
    const auto wait = [attempt] {
        attempt->wait();
        return attempt->isDone() && !attempt->failed;
    };
    const Worker::End end = worker.run({wait, [attempt] { attempt->giveUp(); }});
    if (end != Worker::End::Done && !attempt->isDone()) throw EUserAbort("Cancelled");
    const odbc::Notices silence{{"HYT00", 0, "The database server does not answer."}};
    const odbc::Notices& notices = attempt->isDone() ? attempt->notices : silence;
    const bool failed = !attempt->isDone() || attempt->failed;
    if (failed && noMessage) {
        database.lastErrors = readNotices(notices, true).shown;
        return;
    }
    logNotices(notices);
    report(notices, failed, Mode::Usual);
    *handle = std::move(attempt->handle);

    const auto version = [this](SQLUSMALLINT of) { return QString::fromStdString(odbc::info(*handle, of)).trimmed(); };
    versions = {version(SQL_DBMS_VER), version(SQL_ODBC_VER), version(SQL_DRIVER_VER)};
    if (const QString reason = whyRefused(*handle, versions, mayBeTrusted); !reason.isEmpty()) {
        disconnect();
        if (noMessage) return;
        showError(reason);
        throw ESQLError();
    }

    serverName = QString::fromStdString(odbc::info(*handle, SQL_SERVER_NAME));
    databaseName = QString::fromStdString(odbc::info(*handle, SQL_DATABASE_NAME));
    active = true;
    answeredLast.start();
    QString options = "SET ANSI_NULLS OFF SET ANSI_PADDING OFF SET ANSI_WARNINGS OFF SET XACT_ABORT ON SET CONCAT_NULL_YIELDS_NULL OFF";
    // Whatever language a login has, dates go as month/day/year and weeks begin on Sunday.
    options += " SET LANGUAGE us_english";
    // Who waits longer for a colleague's work is told whose it is.
    options += " SET LOCK_TIMEOUT 60000";
    try {
        // He is who his login is, however he has typed it. A Windows login comes with its domain.
        const ResultSet who = run(options + " SELECT @@SPID, SYSTEM_USER")->sets.at(0);
        process = who.value(0, 0);
        user = who.value(0, 1).section(u'\\', -1);
    } catch (...) {
        active = false;
        throw;
    }
}

static const QString wasLost = "The connection to the database was lost.", noAnswer = "The database server does not answer.";

// What may be done all the same would be done twice by whoever just tries again.
static QString told(const QString& what, bool mayBeDone) {
    return what + "\r\n\r\nWhat you have typed is still here. " +
           (mayBeDone ? "Please check whether it was saved before you try again." : "Please try again when the server is back.");
}

bool TQORDatabase::Connection::isDead() const {
    SQLUINTEGER dead = SQL_CD_FALSE;
    return SQL_SUCCEEDED(SQLGetConnectAttr(*handle, SQL_ATTR_CONNECTION_DEAD, &dead, 0, nullptr)) && dead == SQL_CD_TRUE;
}

// A connection that was lost comes back by itself before the next statement, unless that belongs to a transaction
// whose first half is gone.
void TQORDatabase::Connection::beUsable() {
    if (doomed) {
        const bool shown = !std::exchange(userKnowsWhy, true);
        raise("Nothing was saved, because a part of this work could not be done.", shown);
    }
    if (active && !lost) return;
    if (!lost) raise("There is no connection to a database.");
    const QString before = hostId, chosen = use;
    keptLocks = true;
    database.lastErrors.clear(); // what is told below is why this fails, not what failed before
    {
        QuietErrors quiet(database);
        try {
            connect(connectText, trustedAllowed, true);
            if (active && !chosen.isEmpty()) run(chosen);
        } catch (const EAbort&) {
            active = false;
        }
    }
    if (!active) {
        hostId = before;
        use = chosen;
        lost = true; // the next statement tries again
        const TMessageRecord why = database.lastErrors.value(0);
        raise(IsOfDatabase(why) ? why.MessageString + "\r\n\r\nWhat you have typed is still here." : told(noAnswer, false));
    }
    // The records that are being edited stay locked by this workstation, which has another number now. A lock that is older
    // than its connection would count as forgotten.
    if (before.isEmpty()) return;
    const QScopedValueRollback whole(mayBeCancelled, false); // else a window would believe that it still has its record
    run(QString("UPDATE CFG_Lock SET Host_ID = %1, Lock_DateTime = GETDATE() WHERE Host_ID = %2 AND User_ID = %3")
            .arg(QuotedStr(database.GetHostID()), QuotedStr(before), QuotedStr(user)),
        {}, Mode::Quiet);
    keptLocks = RowLock::RetakeAll(database);
}

// With a lock that only tells whose it is, since few may look at the server's list of connections.
QString TQORDatabase::Connection::beginning() const {
    return QString("BEGIN TRANSACTION EXECUTE sp_getapplock %1, 'Shared', 'Transaction', 0").arg(QuotedStr("Work of " + user.toUpper()));
}

void TQORDatabase::Connection::begin() {
    if (!std::exchange(begins, false)) return;
    const std::string text = beginning().toStdString();
    runWork(
        beginning(), [text](TRow& row) { row.execute(text); }, Mode::Usual, Again::Yes);
}

QString TQORDatabase::Connection::asStatement(const QString& sql) {
    static const QRegularExpression statement("^\\s*(SELECT|INSERT|UPDATE|DELETE|EXEC|EXECUTE|IF|DECLARE|SET|BEGIN|WHILE|USE|"
                                              "CREATE|ALTER|DROP|TRUNCATE|GRANT|REVOKE|DENY|BACKUP|PRINT|MERGE|DBCC)\\b",
                                              QRegularExpression::CaseInsensitiveOption);
    return statement.match(sql).hasMatch() ? sql : QString("EXECUTE ") + sql.trimmed();
}

std::shared_ptr<TRow> TQORDatabase::Connection::run(const QString& sql, const std::vector<Value>& values, Mode mode) {
    std::vector<TRow::Parameter> parameters;
    for (const Value& value : values) parameters.push_back({value.bytes, value.binary, value.null});
    const bool beginsHere = begins && values.empty();
    if (beginsHere) begins = false;
    const QString complete = beginsHere ? beginning() + u'\n' + asStatement(sql) : sql;
    const std::string text = complete.toStdString();
    // A lock that is taken or given back twice is so once, and a batch that is proofed twice has one proof.
    const bool isHarmless = level == 0 && (OnlyReads(sql) || sql.startsWith(u"INSERT INTO CFG_Lock ") ||
                                           sql.startsWith(u"DELETE FROM CFG_Lock ") || sql.startsWith(u"EXECUTE QORAIM_BatchProof "));
    auto row = runWork(
        complete, [text, parameters](TRow& row) { row.execute(text, parameters); }, mode,
        beginsHere || isHarmless ? Again::Yes : Again::No);
    static const QRegularExpression choice("^USE \\[((?:[^\\]]|\\]\\])+)\\]$");
    if (const auto chosen = choice.match(sql); chosen.hasMatch() && !row->failed) {
        use = sql;
        databaseName = chosen.captured(1).replace("]]", "]");
    }
    return row;
}

std::shared_ptr<TRow> TQORDatabase::Connection::runBeside(const std::function<void(TRow&)>& work, Worker::End& end) {
    const auto row = std::make_shared<TRow>(handle, database.FQueryTimeout);
    const auto execute = [row, work] {
        work(*row);
        row->stop();
        return !row->failed;
    };
    end = worker.run({execute, [row, may = mayBeCancelled] {
                          if (may) row->cancel();
                      }});
    if (end != Worker::End::GivenUp) {
        row->free();
        answeredLast.start();
        return row;
    }
    handle = std::make_shared<odbc::Handle>(); // its driver may still wait for the server
    lost = true;
    auto silence = std::make_shared<TRow>(handle, 0); // failed
    silence->notices = {{"08S01", 0, "[Client]The database server does not answer."}};
    return silence;
}

std::shared_ptr<TRow> TQORDatabase::Connection::askBeside(const QString& sql) {
    Worker::End end;
    return runBeside([text = sql.toStdString()](TRow& row) { row.execute(text); }, end);
}

std::shared_ptr<TRow> TQORDatabase::Connection::runWork(const QString& logged, const std::function<void(TRow&)>& work, Mode mode,
                                                        Again again) {
    beUsable();
    // Else the first work after a server's restart would fail, and nobody know whether it is done.
    if (again == Again::No && mode == Mode::Usual && level == 0 && answeredLast.hasExpired(5000)) run("SELECT 1");
    begin();
    LogCmd(QString(">  command [%1]").arg(logged));
    QElapsedTimer timer;
    timer.start();
    database.printed.clear(); // most say nothing
    Worker::End end;
    const auto row = runBeside(work, end);

    if (again == Again::Yes && level > 0 &&
        std::ranges::any_of(row->notices, [](const odbc::Notice& notice) { return IsDeadlock(notice); })) {
        QThread::msleep(200); // the other one goes first, and nothing was lost with it
        return runWork(logged, work, mode);
    }

    const qint64 elapsed = timer.elapsed();
    QString mark = "  ";
    if (loggingThreshold >= 100 && elapsed >= loggingThreshold)
        mark = QString(int(std::min<qint64>(elapsed / loggingThreshold, 100)), loggingCharacter);
    LogCmd(QString("<%1finished command in %2 ms, result = %3").arg(mark).arg(elapsed).arg(row->result));
    logNotices(row->notices);

    const bool mayBeDone = again == Again::No && (level == 0 || mode == Mode::Commit);
    if (end == Worker::End::Cancelled && row->failed) {
        if (level > 0) sendRollback(), takenBack(true);
        throw EUserAbort("Cancelled");
    }
    if (row->failed && active && (lost || isDead() || readNotices(row->notices, true).lost)) {
        lost = true;
        if (end == Worker::End::GivenUp) {
            if (level > 0) takenBack(true);
            raise(told(noAnswer, mayBeDone));
        }
        if (again == Again::Yes) {
            try {
                const QScopedValueRollback pairs(level); // nothing that belongs to them has been done yet
                beUsable();
            } catch (...) { // he has been told that the server is away
                if (level > 0) takenBack(true);
                throw;
            }
            if (level == 0 || keptLocks) return runWork(logged, work, mode, Again::Enough);
            takenBack(true);
            raise(told(wasLost, false));
        }
    }
    if (!row->notices.empty() || row->failed) report(row->notices, row->failed, mode, mayBeDone);
    if (mode == Mode::Usual && &database == &db1 && heardOfStored && row->written != 0 && !OnlyReads(logged)) stored.append(logged);
    if (level == 0) tellStored();
    return row;
}

void TQORDatabase::Connection::tellStored() {
    for (const QString& sql : std::exchange(stored, {})) heardOfStored(sql);
}

QString TQORDatabase::Connection::whoHoldsUp() {
    const auto row = askBeside("SELECT User_ID FROM CFG_UserProfile WHERE APPLOCK_TEST('public', 'Work of ' + UPPER(User_ID), 'Exclusive', "
                               "'Session') = 0 AND User_ID <> " +
                               QuotedStr(user));
    const QStringList names = row->sets.empty() ? QStringList() : row->sets[0].texts();
    return QString("%1 is saving something that this has to wait for.\r\n\r\n"
                   "What you have typed is still here. Please try again in a moment.")
        .arg(names.isEmpty() ? "Somebody else" : names.join(" or "));
}

void TQORDatabase::Connection::report(const odbc::Notices& notices, bool failed, Mode mode, bool mayBeDone) {
    for (const odbc::Notice& notice : notices)
        if (notice.state == "01000" && notice.number == 0) database.printed.append(messageOf(notice).MessageString);
    ServerErrors errors = readNotices(notices, failed);
    if (lost || (errors.lost && active)) {
        lost = errors.raises = true;
        errors.shown = {{.MessageString = told(wasLost, mayBeDone)}};
    }
    if (errors.shown.isEmpty()) return;
    constexpr int lockTimeout = 1222, conflict = 547;
    if (errors.shown.first().Number == lockTimeout) errors.shown = {{.MessageString = whoHoldsUp(), .Number = lockTimeout}};
    if (errors.shown.first().Number == conflict && errors.shown.first().MessageString.contains("FOREIGN KEY"))
        errors.shown = {{.MessageString = "Something that this belongs to no longer exists. Another user may have deleted it."
                                          "\r\n\r\nWhat you have typed is still here.",
                         .Number = conflict}};
    const bool shows = database.FDisplayErrors && mode != Mode::Quiet;
    if (errors.raises && level > 0 && !database.FNoTransactions) {
        // Most errors end the transaction at the server. While a message is read, no lock stays behind either.
        if (lost) {
            takenBack(true);
        } else {
            const auto count = askBeside("SELECT @@TRANCOUNT");
            const bool open = !count->sets.empty() && !count->sets[0].isEmpty() && count->sets[0].value(0, 0) != u"0";
            if (open && shows) sendRollback();
            if (!open || shows) takenBack(shows);
        }
    }
    database.lastErrors = errors.shown;
    if (shows) QORMultiMessage(errors.shown);
    if (errors.raises && mode != Mode::Quiet) throw ESQLError(errors.shown.first().MessageString);
}

void TQORDatabase::Connection::takenBack(bool userKnows) {
    if (database.FNoTransactions) return; // there was none
    doomed = true;
    userKnowsWhy = userKnows;
    stored.clear();
}

void TQORDatabase::Connection::sendRollback() {
    if (std::exchange(begins, false) || database.FNoTransactions || lost || !active) return;
    const QString text = "IF (@@TRANCOUNT > 0) BEGIN ROLLBACK TRANSACTION END";
    LogCmd(QString(">  command [%1]").arg(text));
    const auto row = askBeside(text);
    logNotices(row->notices);
    if (row->failed) lost = lost || isDead() || readNotices(row->notices, true).lost;
}

void TQORDatabase::Connection::audit(const QString& sql) noexcept {
    if (SERVER_ADMIN_LOGGING.isEmpty() || lost || doomed || sql.trimmed().startsWith(u"SELECT ", Qt::CaseInsensitive)) return;
    const TMessageList errors = database.lastErrors; // those of the statement itself
    try {
        run(QString("IF EXISTS(SELECT * FROM SYSOBJECTS WHERE Name = 'HISTORY_SYSTEM_SM') INSERT "
                    "HISTORY_SYSTEM_SM(SERVERDATETIME, SMIDENTIFIER, SQLCOMMAND) VALUES(GETDATE(), %1, %2)")
                .arg(QuotedStr(SERVER_ADMIN_LOGGING), QuotedStr(sql)),
            {}, Mode::Quiet);
    } catch (const EAbort&) { // the work itself is done
    }
    database.lastErrors = errors;
}

void TQORDatabase::Connection::readLoggingKeys() {
    if (loggingThreshold >= 100) return;
    loggingThreshold = 100; // so the reading itself does not come here again
    try {
        QuietErrors quiet(database);
        loggingThreshold = std::max(database.Config(Key::LoggingThreshold), 100);
        loggingCharacter = database.Config(Key::LoggingCharacter).front();
    } catch (const EAbort&) {
        loggingThreshold = 0;
    }
}
