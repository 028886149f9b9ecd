#pragma once

#include "database/database.h"
#include "database/server_errors.h"
#include "database/statement.h"
#include "database/waiting.h"

#include <QElapsedTimer>
#include <QHash>

#include <map>
#include <memory>
#include <optional>

bool OnlyReads(const QString& sql); // of the procedures only those whose names say that they write nothing

// What a TQORDatabase is made of. For the .cpp files of this folder.
struct TQORDatabase::Connection {
    explicit Connection(TQORDatabase& database) : database(database) {}

    enum class Mode { Usual, Quiet, Commit }; // quiet: a failure is left to the caller, who finds it in the row

    // Runs on the worker; what the server said is logged, shown together and raised here.
    std::shared_ptr<TRow> run(const QString& sql, const std::vector<Value>& values = {}, Mode mode = Mode::Usual);
    // May it run twice where nobody knows whether it has reached the server?
    enum class Again { No, Yes, Enough }; // enough: it might, but has done so
    std::shared_ptr<TRow> runWork(const QString& logged, const std::function<void(TRow&)>& work, Mode mode = Mode::Usual,
                                  Again again = Again::No);
    // Of a few words of its own. The work may outlive the caller, so it owns what it uses.
    std::shared_ptr<TRow> runBeside(const std::function<void(TRow&)>& work, Worker::End& end);
    std::shared_ptr<TRow> askBeside(const QString& sql);
    std::vector<ResultSet> ask(const QString& sql); // as ReadTogether has it
    void report(const odbc::Notices& notices, bool failed, Mode mode, bool mayBeDone = false);
    QString beginning() const; // of a transaction
    QString whoHoldsUp();      // for somebody who has waited in vain

    void connect(const QString& text, bool trustedAllowed, bool noMessage);
    void disconnect();
    void beUsable(); // connects again where that is possible, else raises

    void takenBack(bool userKnows); // the server has no transaction any more
    void sendRollback();
    void begin();                                   // the transaction, if it hasn't begun yet
    static QString asStatement(const QString& sql); // that may follow others: a procedure can't be called by its name alone
    struct Audited {                                // an administrator's statement leaves its trace whether it succeeds or not
        Connection& connection;
        const QString& sql;
        ~Audited() { connection.audit(sql); }
    };
    void audit(const QString& sql) noexcept;
    void readLoggingKeys();
    [[noreturn]] void raise(const QString& text, bool shown = true);

    TQORDatabase& database;
    Worker worker;
    std::shared_ptr<odbc::Handle> handle = std::make_shared<odbc::Handle>();
    bool isDead() const; // also where the driver only says "Unexpected EOF" or "Invalid cursor state"

    bool active = false;
    bool lost = false;
    QElapsedTimer answeredLast;
    bool keptLocks = true;      // when it came back
    bool mayBeCancelled = true; // by the user, while it runs
    QString user, password, dataSource;
    QString connectText;
    bool trustedAllowed = false;
    QString process;                                 // this connection's number at the server
    QString hostId, serverName, databaseName;        // known also while the server is away
    Versions versions;                               // likewise
    QString use;                                     // the statement that chose another database of the server
    std::optional<QHash<QString, QString>> settings; // what the office has configured, as it was at the login
    std::map<QString, ResultSet> procedures;         // the parameters that they have

    // What ReadTogether knows.
    int readers = 0;
    QStringList asked, expected;
    std::map<QString, std::vector<ResultSet>> answers;
    QElapsedTimer answered;
    void forgetOldAnswers();
    void askAgain();
    std::vector<ResultSet> askTogether(const QString& first);

    QStringList stored; // by statements whose commit is still to come
    void tellStored();
    int level = 0;       // of nested transactions
    bool begins = false; // with the next statement
    bool doomed = false; // it has been rolled back; only the ends of its pairs are still to come
    bool userKnowsWhy = false;

    int loggingThreshold = 0; // ms
    QChar loggingCharacter = u'<';
};
