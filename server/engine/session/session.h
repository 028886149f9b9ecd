#pragma once

#include "engine/catalogue/catalogue.h"
#include "engine/session/changes.h"
#include "engine/session/frame.h"
#include "engine/session/named_locks.h"
#include "engine/session/session_file.h"
#include "engine/translator/translator.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_context;

namespace engine {

class ServerSession : public Session { // all but the running of its texts
public:
    explicit ServerSession(const Login& login);
    ~ServerSession() override;

    std::vector<Column> describe(std::string_view text) override;
    std::vector<DataType> describeMarkers(std::string_view text) override;
    std::vector<Message> takeMessages() override;
    void cancel() override { cancelled = true; }
    void setTimeout(int seconds) override { m_timeout = seconds; }
    void setAutocommit(bool on) override { m_autocommit = on; }
    void endTransaction(bool commit) override;
    int number() const override { return facts.number; }
    bool isOpen() const override;
    const std::string& database() const override { return facts.database; }
    std::shared_ptr<const Table> table(const std::string& name) override;
    std::shared_ptr<const Module> module(const std::string& name) override;

    // A parsed text, the same one for texts that differ in their literals only.
    std::shared_ptr<Program> programOf(std::string_view text, const std::vector<Parameter>& parameters, std::vector<Literal>& literals);
    TranslatorOptions translatorOptions() const;
    std::shared_ptr<Compiled> translated(const Step& step, Program& program); // nothing when it isn't one of SQLite's
    void say(Message message) { // a loop that prints must not fill the memory, nor keep the driver manager busy
        if (m_messages.size() < 2000) m_messages.push_back(std::move(message));
    }

    void enter(const Module& module) { // until the facts of its caller are back
        facts.ansiNulls = module.ansiNulls;
        if (!module.asOwner) return;
        facts.asOwner = true;
        facts.user = "dbo";
    }
    bool isOwner() const { return facts.user == "dbo"; }

    // Transactions. SQLite's begins with the first change, so that readers never hold others up.
    void begin(const std::string& name);
    void commit();
    void rollback(const std::string& name = {});
    void save(const std::string& name);
    void undoUnit(bool outermost);
    void beforeChange(); // a statement that writes follows
    void stepBegins();   // of the outermost text, so that no statement is under way
    void beginUnseen();  // where the program ends each transaction itself, the first statement begins it
    bool inTransaction() const override { return facts.transactionCount > 0; }
    void identityGiven(const Table& table, std::int64_t number);
    bool hasLostTransaction() const;                 // SQLite takes it back by itself when the disk is full, or when it stops a change
    void schemaChanged() { m_schemaTouched = true; } // by this session
    void refreshSchema();                            // if another one has changed it

    Cursor* cursor(const std::string& name); // of the running procedure, or of the session
    Value global(const std::string& name) const;
    void startClock();
    void checkStop() const; // throws when the batch was cancelled or its time is over
    Error stopped() const;
    Error errorOf(const Compiled* compiled, const char* verb); // what SQLite says, with SQL Server's number
    Error foreignKeyError(const Compiled& compiled, const std::string& verb);

    SessionFacts facts;
    sqlite3* db = nullptr;
    std::string path; // of the file, the same for all its sessions
    std::unique_ptr<SessionFile> file;
    std::unique_ptr<NamedLocks> locks;
    std::unique_ptr<Catalogue> catalogue;

    std::int64_t rowLimit = 0; // SET ROWCOUNT
    std::chrono::milliseconds lockTimeout = std::chrono::minutes(1);
    std::string identityInsert;
    std::int64_t lastIdentity = 0;                            // of any scope
    std::unordered_map<std::string, std::int64_t> identities; // given by running statements, where they go up by more than 1
    bool lastIdentityKnown = false;
    std::vector<Value> keysAside; // of an UPDATE in two steps
    int fetchStatus = 0;
    bool insertsResults = false;                     // INSERT ... EXEC runs
    bool doomed = false;                             // the transaction can only be rolled back
    std::vector<Message> caught;                     // the errors of the CATCH blocks that run
    std::unordered_map<std::string, Cursor> cursors; // those that are not a procedure's own
    std::int64_t cursorRows = 0;                     // of the one that was opened last
    std::vector<Frame*> frames;                      // that run now, the innermost last
    int lastScope = 0;                               // each of them has its own
    std::vector<std::string> triggers;               // that run now
    std::shared_ptr<const Changes> changes;          // that the running trigger answers to
    Capture* capture = nullptr;                      // what the running statement changes
    std::unordered_map<std::string, Images> images;
    std::unordered_map<int, std::shared_ptr<const RowSet>> kept; // results that were put aside
    int keptNumber = 0;
    std::atomic<bool> cancelled{false};
    bool trusted = false; // the file's owner

private:
    struct Undoing { // runs to its end, also after a cancel or when the time is over
        explicit Undoing(ServerSession& s) : session(s) { ++session.m_undoing; }
        ~Undoing() { --session.m_undoing; }
        ServerSession& session;
    };

    void undoAll();
    void keepIdentities();
    void afterRollback(const Catalogue::Temporaries* before = nullptr); // forgets what SQLite has undone
    void openFile(const Login& login);
    void close();
    void checkLogin(const Login& login);
    void setBegun(bool begun);

    std::vector<Message> m_messages;
    std::unordered_map<std::string, std::vector<std::shared_ptr<Program>>> m_programs;
    std::size_t m_programCount = 0;
    std::chrono::steady_clock::time_point m_deadline;
    int m_timeout = 0;
    bool m_timed = false;
    int m_undoing = 0;
    bool m_autocommit = true;
    bool m_begun = false;                               // SQLite's transaction
    std::chrono::steady_clock::time_point m_waitsSince; // for another session's write
    int m_stepsWithStart = 0;                           // until its savepoint goes
    std::uint32_t m_writesSeen = 0;
    bool m_schemaTouched = false;
    std::uint64_t m_schemaSeen = 0;
    std::unordered_map<std::string, std::int64_t> m_identitiesGiven; // by the open transaction: the highest of each table
    struct Savepoint {
        std::string name;
        Catalogue::Temporaries temporaries;
    };
    std::vector<Savepoint> m_savepoints;
    Catalogue::Temporaries m_temporariesBefore; // the transaction
    std::string m_transactionName;

    friend int checkTime(void* session);
    friend int waitForOthers(void* session, int count);
};

} // namespace engine
