/*
 * Opens a database for one login and runs the session's transactions on top of SQLite's. begin()
 * only counts; beforeChange() starts the real transaction with the first write, and commit() or
 * rollback() ends it. Around that the session puts back what SQLite would forget or undo too much
 * of: identity numbers, table variables and the view of temporary objects. Other sessions learn
 * through the shared SessionFile when a write has ended or the schema has changed. Parsed programs
 * are kept by the shape of their text, for running as well as for describing columns and markers.
 */
#include "engine/session/session.h"

#include "engine/at_end.h"
#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/functions/functions.h"
#include "engine/parser/parser.h"
#include "engine/session/session_functions.h"
#include "engine/session/variable_tables.h"
#include "engine/session/writers.h"
#include "engine/translator/full_text.h"

#include <sqlite3.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <thread>
#include <unistd.h>
#include <unordered_set>
#include <utility>

namespace engine {

int checkTime(void* session) {
    const auto& self = *static_cast<ServerSession*>(session);
    // SQLite calls this while a statement runs, and anything but 0 breaks the statement off. While
    // m_undoing isn't 0 neither a cancel nor the timeout counts, so that a rollback comes to its
    // end.
    return self.m_undoing == 0 && (self.cancelled || (self.m_timed && std::chrono::steady_clock::now() > self.m_deadline));
}

int waitForOthers(void* session, int count) {
    auto& self = *static_cast<ServerSession*>(session);
    const auto now = std::chrono::steady_clock::now();
    if (count == 0) self.m_waitsSince = now;
    // Returning 0 gives up, and SQLite reports that the database is busy. If this thread itself
    // writes through another session, waiting would be in vain: the writer can't go on before this
    // call returns.
    if (checkTime(session) || isOwnThreadWriting(self.path) || now - self.m_waitsSince > self.lockTimeout) return 0;
    if (!self.file) { // still being opened
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return 1;
    }
    // The first round only notes the number of writes and tries again at once. A write that ended
    // between the failed try and this call is thus not slept through; later rounds wait from the
    // number noted before.
    if (count > 0) self.file->awaitWrite(self.m_writesSeen);
    self.m_writesSeen = self.file->writes();
    return 1;
}

static int afterCommit(void* session, sqlite3* db, const char* name, int pages) {
    static_cast<ServerSession*>(session)->file->writeEnded();
    // SQLite's automatic checkpoint is itself a WAL hook, and setting this one replaces it, so the
    // log has to be emptied from here. PASSIVE waits for nobody. Its result is ignored, as the
    // commit stands either way and a later one tries again.
    if (pages >= 1000) sqlite3_wal_checkpoint_v2(db, name, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    return SQLITE_OK;
}

// Computers that share a folder have neither locks nor memory in common: each loses what the other one saves.
static bool isOnNetwork(const std::string& file) {
    struct stat data {};
    // A file that can't be examined isn't called a network file; openFile() reports it afterwards
    // with the proper error.
    if (::stat(file.c_str(), &data) != 0) return false;
    // The blanks on both sides keep 8:1 from being found in 18:1 or 8:10.
    const std::string device = ' ' + std::to_string(major(data.st_dev)) + ':' + std::to_string(minor(data.st_dev)) + ' ';
    std::ifstream mounts("/proc/self/mountinfo");
    for (std::string line; std::getline(mounts, line);) { // 36 35 98:0 /from /to rw - type source options
        const std::size_t type = line.find(" - ");
        // The device must stand before the separator. If it isn't in the line, find gives npos,
        // which is larger than any position, so the line is skipped as well.
        if (type == std::string::npos || line.find(device) >= type) continue;
        const std::string name = line.substr(type + 3, line.find(' ', type + 3) - type - 3);
        static const std::unordered_set<std::string_view> network{
            "nfs",        "nfs4",      "cifs",        "smb3",           "smbfs",        "afs",
            "ceph",       "coda",      "lustre",      "gfs2",           "ocfs2",        "fuse.gvfsd-fuse",
            "fuse.sshfs", "fuse.ceph", "fuse.rclone", "fuse.glusterfs", "fuse.smbnetfs"};
        return network.contains(name);
    }
    return false;
}

// A backup that took the database's place has no log of its own: SQLite would add to it what its predecessor has left there.
static void beginOwnLog(sqlite3* db, const std::filesystem::path& path) {
    const auto isBackup = [db] {
        sqlite3_file* file = nullptr; // opening it once more would end the locks that this process has on it
        unsigned char header[19] = {};
        // Byte 18 of an SQLite header is 1 for a rollback journal and 2 for WAL, so a database
        // that has been switched to WAL isn't taken for a backup. An empty file can't fill the 19
        // bytes, and the read then doesn't return SQLITE_OK.
        return sqlite3_file_control(db, "main", SQLITE_FCNTL_FILE_POINTER, &file) == SQLITE_OK && file->pMethods &&
               file->pMethods->xRead(file, header, sizeof header, 0) == SQLITE_OK && header[18] == 1;
    };
    if (!isBackup()) return;
    // Who opens it in the same moment waits here, and then finds the log that it has now.
    const int folder = ::open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Closing the folder also lets go of its lock, on each way out of here.
    const AtEnd unlock{[folder] { ::close(folder); }};
    ::flock(folder, LOCK_EX);
    if (!isBackup()) return;
    // The former log must be gone before WAL is switched on, or SQLite would read it as part of
    // this database. A file that isn't there is fine; any other failure stops the opening.
    for (const char* end : {"-wal", "-shm"})
        if (const std::string former = path.string() + end; ::unlink(former.c_str()) != 0 && errno != ENOENT)
            throw failure(5120, "Unable to remove the file \"" + former + "\": " + std::strerror(errno) + ".");
    // This sets the header to WAL while the folder is still locked, which is what those who wait
    // for it find in their second check.
    execute(db, "PRAGMA journal_mode = WAL");
}

ServerSession::ServerSession(const Login& login) {
    try {
        openFile(login);
        checkLogin(login);
    } catch (...) {
        // The destructor doesn't run for an object whose constructor throws, so the connection
        // must be closed here.
        close();
        throw;
    }
}

void ServerSession::openFile(const Login& login) {
    facts.database = std::filesystem::path(login.file).stem().string();
    std::error_code missing;
    // A path that can't be resolved becomes empty instead of throwing. It then passes the network
    // check, and the access check below names the file as the caller wrote it.
    path = std::filesystem::canonical(login.file, missing).string();
    if (isOnNetwork(path))
        throw failure(5110, "The file \"" + path +
                                "\" is on a network path that is not supported for database files. Keep it on this "
                                "computer's own disk; for several computers the office needs a SQL Server.");
    if (::eaccess(login.file.c_str(), R_OK | W_OK) != 0)
        throw failure(5120, "Unable to open the file \"" + login.file + "\": " + std::strerror(errno) + ".");
    // SQLite takes an empty file for a new database and would open it without complaint.
    if (!login.trusted && std::filesystem::file_size(path, missing) == 0) // its owner may begin a new one
        throw failure(824, "The database file is damaged. Bring back its last good backup. (The file is empty.)");
    // Without SQLITE_OPEN_CREATE a missing file isn't made. SQLITE_OPEN_NOMUTEX leaves out
    // SQLite's own locking, so two threads must not use the connection at the same time.
    if (sqlite3_open_v2(login.file.c_str(), &db, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE, nullptr) != SQLITE_OK)
        throw failure(4060, "Cannot open database \"" + facts.database + "\" requested by the login. The login failed.");
    // SQLite's Bloom filter hashes the length of a text, which says nothing where trailing blanks don't count.
    constexpr unsigned bloomFilter = 0x80000;
    sqlite3_test_control(SQLITE_TESTCTRL_OPTIMIZATIONS, db, bloomFilter);
    sqlite3_limit(db, SQLITE_LIMIT_SQL_LENGTH, 20'000'000);
    sqlite3_progress_handler(db, 10000, checkTime, this); // sqlite3_interrupt would also end what undoes the statement
    registerFunctions(db, facts);
    registerSessionFunctions(*this);
    registerWordBreaker(db);
    // From here on another writer can make this session wait although its SessionFile doesn't
    // exist yet; waitForOthers has its short sleep for that.
    sqlite3_busy_handler(db, waitForOthers, this);
    // Must come before the next line, which would switch the header to WAL and so hide that the
    // file is a backup.
    beginOwnLog(db, path);
    // Only the journal mode is kept in the file. The other settings belong to the connection, so
    // each session has to make them anew.
    execute(db, "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON; "
                "PRAGMA temp_store = MEMORY; PRAGMA cache_size = -32000; PRAGMA recursive_triggers = ON; "
                "PRAGMA trusted_schema = ON");
    catalogue = std::make_unique<Catalogue>(db);
    // The stored text of CREATE TABLE tells whether the catalogue already has its mask column. If
    // so, opening needs no write lock.
    Statement known(db, "SELECT 1 FROM sqlite_schema WHERE name = 'sys_column' AND sql LIKE '% mask %'");
    if (!known.step()) {
        execute(db, "BEGIN IMMEDIATE");
        catalogue->create();
        // Asked again under the write lock: create() may have made the column just now, or another
        // session while this one waited, and adding it twice would fail.
        known.reset();
        if (!known.step()) execute(db, "ALTER TABLE sys_column ADD COLUMN mask TEXT DEFAULT ''");
        execute(db, "COMMIT");
    }
    file = std::make_unique<SessionFile>(login.file);
    locks = std::make_unique<NamedLocks>(*file);
    facts.number = file->number();
    // afterCommit uses the file without asking whether it is there, so the hook is set only after
    // the file exists and after the commit above.
    sqlite3_wal_hook(db, afterCommit, this);
    m_schemaSeen = file->schemaVersion();
}

void ServerSession::checkLogin(const Login& login) {
    // An unknown name, a disabled login and a wrong password get the same message, so the caller
    // doesn't learn which it was.
    const auto refuse = [&](const std::string& user) { return failure(18456, "Login failed for user '" + user + "'."); };
    facts.host = login.host;
    if (facts.host.empty()) {
        // One byte less is offered than there is, because gethostname need not end a shortened
        // name with a zero.
        char name[256] = {};
        ::gethostname(name, sizeof name - 1);
        facts.host = name;
    }
    facts.application = login.application;
    if (login.trusted) {
        const passwd* user = ::getpwuid(::geteuid());
        facts.login = user ? user->pw_name : "owner";
        facts.user = "dbo";
        trusted = true;
    } else {
        Statement found(db, "SELECT name, password, administrator, disabled FROM sys_login WHERE name = ?");
        if (!found.bind(1, login.user).step() || found.integer(3) || !passwordMatches(login.password, found.text(1)))
            throw refuse(login.user);
        facts.login = found.text(0);
        const bool administrator = found.integer(2);
        found.reset();
        Statement user(db, "SELECT name FROM sys_user WHERE login = ?");
        // A user entered for the login comes first, also for an administrator. Only an
        // administrator without one enters as dbo; any other login without a user is turned away.
        if (user.bind(1, facts.login).step())
            facts.user = user.text(0);
        else if (administrator)
            facts.user = "dbo";
        else
            throw failure(4060, "Cannot open database \"" + facts.database +
                                    "\" requested by the login. The login "
                                    "failed.");
    }
    file->introduce(facts.login, facts.host, facts.application);
}

ServerSession::~ServerSession() {
    if (!db) return;
    // Programs and cursors may hold statements of this connection, so they go before the rollback
    // and the closing.
    m_programs.clear();
    cursors.clear();
    if (m_begun) undoAll();
    setBegun(false);
    close();
}

void ServerSession::close() {
    catalogue.reset();
    // With statements still open sqlite3_close_v2 succeeds too, and SQLite frees the connection
    // when the last of them is finalized. It also accepts a null pointer, as after a failed
    // opening.
    sqlite3_close_v2(db);
}

TranslatorOptions ServerSession::translatorOptions() const {
    TranslatorOptions options;
    options.ansiNulls = facts.ansiNulls;
    options.concatNullYieldsNull = facts.concatNullYieldsNull;
    options.database = facts.database;
    options.identityInsert = !identityInsert.empty();
    return options;
}

std::shared_ptr<Program> ServerSession::programOf(std::string_view text, const std::vector<Parameter>& parameters,
                                                  std::vector<Literal>& literals) {
    // Texts that differ only in their literals get the same shape and can share a program. The
    // literals come out separately, and the caller must hand them to the program with take(), as
    // describe() does.
    std::string shape = shapeOf(text, facts.quotedIdentifier, literals);
    for (const Parameter& parameter : parameters) {
        shape += '\x7e';
        shape += static_cast<char>('0' + static_cast<int>(parameter.type.type));
        shape += static_cast<char>('0' + parameter.type.scale);
        shape += parameter.name;
    }
    // Both settings change how a text is parsed, so they are part of the key.
    shape += facts.ansiNulls ? 'n' : 'N';
    shape += facts.quotedIdentifier ? 'q' : 'Q';
    std::vector<std::shared_ptr<Program>>& known = m_programs[std::move(shape)];
    for (const std::shared_ptr<Program>& program : known) {
        bool same = true;
        // Some literals are fixed in a program, so it fits only where these are equal; the others
        // may differ. That is why one shape can have several programs.
        for (std::size_t i = 0; i < literals.size() && same; ++i)
            same = !program->fixed[i] || program->literals[i].value == literals[i].value;
        if (same) return program;
    }
    std::shared_ptr<Program> program = parseBatch(text, {facts.quotedIdentifier, facts.ansiNulls}, parameters);
    // Counts what was parsed, not what is still kept. After clear() the reference "known" points
    // to nothing, so this must return before it is used again. Programs in use live on through
    // their shared pointers.
    if (++m_programCount > 2000) { // the caches of one session stay small
        m_programs.clear();
        m_programCount = 1;
        return program;
    }
    // At 20 programs for one shape, the oldest makes room.
    if (known.size() >= 20) known.erase(known.begin());
    known.push_back(program);
    return program;
}

std::vector<Column> ServerSession::describe(std::string_view text) {
    refreshSchema();
    std::vector<Literal> literals;
    // Markers have no type yet; a question mark within a text makes one too many, which does no harm.
    const std::vector<Parameter> markers(static_cast<std::size_t>(std::count(text.begin(), text.end(), '?')));
    const std::shared_ptr<Program> program = programOf(text, markers, literals);
    program->take(literals);
    const auto columnsOf = [&](Program& from) -> std::vector<Column> {
        for (Step& step : from.steps)
            if (step.kind == Step::Kind::Select && step.query->into.empty()) {
                const auto query = translateSelect(*step.query, from, *catalogue, translatorOptions());
                // A query that sets variables returns no rows, so the search goes on to the next
                // one.
                if (query->variables.empty()) return query->columns;
            }
        return {};
    };
    std::vector<Column> columns = columnsOf(*program);
    // Without a query of its own, the batch is described by the first module it executes whose
    // program is known. Calls within that module aren't followed.
    if (columns.empty())
        for (const Step& step : program->steps)
            if (step.kind == Step::Kind::Execute && !step.name.empty())
                if (const auto module = catalogue->module(step.name.object); module && module->program) return columnsOf(*module->program);
    return columns;
}

std::shared_ptr<Compiled> ServerSession::translated(const Step& step, Program& program) {
    using Kind = Step::Kind;
    const TranslatorOptions options = translatorOptions();
    switch (step.kind) {
    case Kind::Select: return translateSelect(*step.query, program, *catalogue, options);
    case Kind::Insert:
    case Kind::Update:
    case Kind::Delete: {
        if (step.source) return nullptr;
        std::shared_ptr<Compiled> change = translateChange(step, program, *catalogue, options);
        if (step.report) {
            // The report comes after the change, because Seeing needs the target that
            // translateChange has found. What its translation returns is dropped here.
            const Seeing images(*this, change->target, nullptr);
            translated(*step.report, program);
        }
        return change;
    }
    case Kind::DeclareCursor: return translateCursor(*step.query, program, *catalogue, options);
    case Kind::Return:
    case Kind::Print: return step.expression ? translateValue(*step.expression, {}, program, *catalogue, options) : nullptr;
    case Kind::JumpUnless: return translateCondition(*step.expression, program, *catalogue, options);
    case Kind::Declare:
    case Kind::Set: {
        VariableDefinition& variable = program.variables[step.variable];
        // The declared type must be resolved first, as the value is translated for this type.
        catalogue->resolveDeclared(variable.type, variable.typeName);
        return step.expression ? translateValue(*step.expression, variable.type, program, *catalogue, options) : nullptr;
    }
    default: return nullptr;
    }
}

std::vector<DataType> ServerSession::describeMarkers(std::string_view text) {
    refreshSchema();
    std::vector<Literal> literals;
    const std::vector<Parameter> markers(static_cast<std::size_t>(std::count(text.begin(), text.end(), '?')));
    const std::shared_ptr<Program> program = programOf(text, markers, literals);
    program->take(literals);
    // A marker about which nothing is found stays a VarChar of 8000.
    std::vector<DataType> types(static_cast<std::size_t>(program->markers), {Type::VarChar, 8000});
    const auto know = [&](int variable, const DataType& type) {
        // The markers come first among the program's variables. Higher numbers belong to other
        // variables and are of no interest here.
        if (variable >= 0 && variable < program->markers) types[variable] = type;
    };
    for (Step& step : program->steps) {
        std::shared_ptr<Compiled> compiled;
        try {
            compiled = translated(step, *program);
        } catch (const Error&) { // its run tells what is wrong with it, or finds the table that is made before
        }
        if (compiled)
            for (const Binding& binding : compiled->bindings)
                if (binding.source == Binding::Source::Variable && binding.converts) know(binding.index, binding.to);
        const std::shared_ptr<const Module> module =
            step.kind == Step::Kind::Execute && !step.name.empty() ? catalogue->module(step.name.object) : nullptr;
        for (std::size_t i = 0; module && i < step.arguments.size(); ++i) {
            const Argument& argument = step.arguments[i];
            const int at = module->parameterOf(argument, i);
            // Only an argument that is nothing but a marker takes the type of the parameter;
            // within a larger expression it needn't be the same.
            if (at >= 0 && argument.value && argument.value->kind == Expression::Kind::Variable)
                know(argument.value->index, module->parameters[at].type);
        }
    }
    return types;
}

std::shared_ptr<const Table> ServerSession::table(const std::string& name) {
    refreshSchema();
    Name wanted;
    wanted.object = name;
    return catalogue->table(wanted);
}

std::shared_ptr<const Module> ServerSession::module(const std::string& name) {
    refreshSchema();
    return catalogue->module(name);
}

bool ServerSession::isOpen() const {
    // If SQLite can't tell, this stays 0 and the file counts as still in its place. A file that
    // was moved away or replaced would go on taking writes that nobody else sees.
    int moved = 0;
    sqlite3_file_control(db, "main", SQLITE_FCNTL_HAS_MOVED, &moved);
    return !moved;
}

std::vector<Message> ServerSession::takeMessages() { return std::exchange(m_messages, {}); }

void ServerSession::startClock() {
    // A timeout of 0 means no limit. With 30 the deadline lies 30 seconds from now, and checkTime
    // and checkStop compare with it.
    m_timed = m_timeout > 0;
    if (m_timed) m_deadline = std::chrono::steady_clock::now() + std::chrono::seconds(m_timeout);
}

void ServerSession::refreshSchema() {
    // The version is a number shared through the session file, so looking at it before each use
    // costs little; the catalogue is read anew only when it has moved.
    const std::uint64_t now = file->schemaVersion();
    if (now == m_schemaSeen) return;
    m_schemaSeen = now;
    catalogue->forget();
}

void ServerSession::setBegun(bool begun) {
    // Without this return writerBegins and writerEnds wouldn't stay in pairs, and
    // isOwnThreadWriting relies on them.
    if (begun == m_begun) return;
    m_begun = begun;
    if (begun) return writerBegins(path);
    writerEnds(path);
    if (file) file->writeEnded(); // also when it was taken back
}

void ServerSession::begin(const std::string& name) {
    // Only the outermost BEGIN notes what a rollback has to return to. After two of them the count
    // is 2, and the first COMMIT saves nothing but lowers it to 1.
    if (facts.transactionCount++ == 0) {
        m_temporariesBefore = catalogue->temporaries();
        m_transactionName = name;
        doomed = false;
    }
}

void ServerSession::beginUnseen() {
    if (facts.transactionCount > 0 || m_autocommit) return;
    begin({});
    for (Frame* frame : frames) // a procedure may leave this one open
        if (frame->transactions == 0) frame->transactions = 1;
}

void ServerSession::beforeChange() {
    beginUnseen();
    // The write lock is taken with the first change, so a transaction that only reads keeps nobody
    // out. IMMEDIATE asks for it at once, where waiting is still possible. Without a transaction
    // nothing begins here, and SQLite commits the statement by itself.
    if (facts.transactionCount > 0 && !m_begun) {
        if (doomed)
            throw failure(3930, "The current transaction cannot be committed and cannot support operations that write to "
                                "the log file. Roll back the transaction.");
        execute(db, "BEGIN IMMEDIATE; SAVEPOINT start");
        m_stepsWithStart = 100;
        setBegun(true);
    }
}

void ServerSession::commit() {
    if (facts.transactionCount == 0) throw failure(3902, "The COMMIT TRANSACTION request has no corresponding BEGIN TRANSACTION.");
    if (doomed) {
        rollback();
        throw failure(3930, "The current transaction cannot be committed and cannot support operations that write to the "
                            "log file. Roll back the transaction.");
    }
    // Inner commits only count down. If COMMIT throws, count and flag stay as they are, and
    // endTransaction() finds out whether SQLite still has the transaction.
    if (facts.transactionCount == 1 && m_begun) {
        execute(db, "COMMIT");
        setBegun(false);
        m_savepoints.clear();
    }
    if (--facts.transactionCount > 0) return;
    m_identitiesGiven.clear();
    locks->endTransaction();
    // Others may hear of a new schema only after it is saved, or they would read the old one and
    // take it for the new. Noting the version here spares this session from forgetting its own
    // catalogue.
    if (std::exchange(m_schemaTouched, false)) {
        file->schemaChanged();
        m_schemaSeen = file->schemaVersion();
    }
}

// The program's own savepoints must not hide "start" and "unit".
static std::string savepoint(const std::string& name) { return quotedName("own " + lower(name)); }

void ServerSession::rollback(const std::string& name) {
    if (facts.transactionCount == 0) throw failure(3903, "The ROLLBACK TRANSACTION request has no corresponding BEGIN TRANSACTION.");
    if (!name.empty() && !equalsNoCase(name, m_transactionName)) {
        // The search runs from the newest, so of two savepoints with one name the later is meant,
        // as in SQLite.
        const auto it = std::find_if(m_savepoints.rbegin(), m_savepoints.rend(),
                                     [&](const Savepoint& savepoint) { return equalsNoCase(savepoint.name, name); });
        if (it == m_savepoints.rend())
            throw failure(6401, "Cannot roll back " + name + ". No transaction or savepoint of that name was found.");
        if (doomed)
            throw failure(3931, "The current transaction cannot be committed and cannot be rolled back to a savepoint. "
                                "Roll back the entire transaction.");
        const Undoing undoing(*this);
        // Table variables keep their rows through a rollback, so they are taken up before it and
        // restored after it.
        VariableTables variables(*this);
        execute(db, "ROLLBACK TO " + savepoint(name));
        keepIdentities();
        // The savepoint itself stays, as ROLLBACK TO leaves it in SQLite too. With a, b and c,
        // going back to b erases only c, and back() below is b.
        m_savepoints.erase(it.base(), m_savepoints.end());
        afterRollback(&m_savepoints.back().temporaries);
        variables.restore();
        return;
    }
    const Undoing undoing(*this);
    VariableTables variables(*this);
    if (m_begun) undoAll();
    // Only after undoAll, since until then this session still holds the write lock. The count must
    // be 0 before afterRollback, which asks whether a transaction is left.
    setBegun(false);
    doomed = false;
    facts.transactionCount = 0;
    m_savepoints.clear();
    locks->endTransaction();
    const Catalogue::Temporaries before = std::exchange(m_temporariesBefore, {});
    try {
        afterRollback(&before);
        variables.restore();
    } catch (const Error&) { // of a damaged file: the next statement tells it
        catalogue->forget();
    }
}

void ServerSession::undoUnit(bool outermost) {
    if (outermost) return rollback();
    const Undoing undoing(*this);
    // ROLLBACK TO alone would leave the savepoint standing, so it is released as well. Only this
    // unit is undone, and the transaction goes on.
    sqlite3_exec(db, "ROLLBACK TO unit; RELEASE unit", nullptr, nullptr, nullptr);
    keepIdentities();
    afterRollback();
}

void ServerSession::identityGiven(const Table& table, std::int64_t number) {
    // Outside a transaction the number is committed with its row, so there is nothing to remember.
    if (!inTransaction()) return;
    std::int64_t& highest = m_identitiesGiven[table.sqlName];
    highest = std::max(highest, number);
}

// Until the numbers are kept nobody else may write, or he would get them again.
void ServerSession::undoAll() {
    // Going back to "start" undoes the changes but keeps the write lock, and the COMMIT below then
    // saves nothing but the identity numbers. If stepBegins has released "start", or SQLite has
    // ended the transaction, a full ROLLBACK follows and the numbers are written on their own.
    const bool stillWrites = !m_identitiesGiven.empty() && sqlite3_exec(db, "ROLLBACK TO start", nullptr, nullptr, nullptr) == SQLITE_OK;
    if (!stillWrites) sqlite3_exec(db, "ROLLBACK", nullptr, nullptr, nullptr);
    keepIdentities();
    m_identitiesGiven.clear();
    if (stillWrites && sqlite3_exec(db, "COMMIT", nullptr, nullptr, nullptr) != SQLITE_OK)
        sqlite3_exec(db, "ROLLBACK", nullptr, nullptr, nullptr);
}

// Behind a savepoint SQLite copies what each statement changes, which a long transaction can't afford.
void ServerSession::stepBegins() {
    // After 100 steps "start" is given up. A savepoint of the program puts this off, because
    // releasing "start" would release all that were set after it.
    if (m_begun && m_savepoints.empty() && m_stepsWithStart > 0 && --m_stepsWithStart == 0)
        sqlite3_exec(db, "RELEASE start", nullptr, nullptr, nullptr); // a full disk may have ended it all
}

// SQLite takes them back with the rows, but somebody knows them.
void ServerSession::keepIdentities() {
    try {
        for (const auto& [table, number] : m_identitiesGiven) {
            const std::size_t point = table.find('.');
            // max() never lowers a number: if the rollback brought it back to 7 and 12 was given,
            // 12 stays. The part before the point names the database whose sequence table is
            // meant, the rest is the table.
            Statement(db, "UPDATE " + table.substr(0, point) + ".sqlite_sequence SET seq = max(seq, ?) WHERE name = ?")
                .bind(1, number)
                .bind(2, unquote(table.substr(point + 1)))
                .step();
        }
    } catch (const Error&) { // a full disk keeps nothing from being undone
    }
}

void ServerSession::afterRollback(const Catalogue::Temporaries* before) {
    catalogue->afterRollback(m_schemaTouched, before);
    m_schemaTouched = m_schemaTouched && inTransaction(); // others hear of what is left of it
}

void ServerSession::save(const std::string& name) {
    if (facts.transactionCount == 0) throw failure(628, "Cannot issue SAVE TRANSACTION when there is no active transaction.");
    // The real transaction must have begun first. A SAVEPOINT outside of one would open a
    // transaction that beforeChange knows nothing of.
    beforeChange();
    execute(db, "SAVEPOINT " + savepoint(name));
    m_savepoints.push_back({name, catalogue->temporaries()});
}

// Some errors, such as a full disk, make SQLite roll back by itself. It is then in autocommit mode
// again while m_begun still says otherwise.
bool ServerSession::hasLostTransaction() const { return m_begun && sqlite3_get_autocommit(db); }

void ServerSession::endTransaction(bool commits) {
    if (facts.transactionCount == 0) return;
    if (!commits) {
        rollback();
        return;
    }
    try {
        while (facts.transactionCount > 0) commit();
    } catch (const Error&) {
        // rollback() brings the session's own count and locks into line with SQLite. If the
        // transaction is still there, it stays open and the caller gets the error.
        if (hasLostTransaction()) rollback();
        throw;
    }
}

Cursor* ServerSession::cursor(const std::string& name) {
    // A cursor of the running procedure hides one of the same name in the session. Those of the
    // outer frames aren't searched.
    if (!frames.empty())
        if (const auto own = frames.back()->cursors.find(name); own != frames.back()->cursors.end()) return &own->second;
    const auto found = cursors.find(name);
    return found == cursors.end() ? nullptr : &found->second;
}

Error ServerSession::stopped() const {
    Error error = failure(0, cancelled ? "Operation canceled" : "Query timeout expired");
    error.message.sqlState = cancelled ? "HY008" : "HYT00";
    return error;
}

void ServerSession::checkStop() const {
    // The same test as in checkTime, but it throws and pays no heed to m_undoing, so it would also
    // break off an undo.
    if (cancelled || (m_timed && std::chrono::steady_clock::now() > m_deadline)) throw stopped();
}

} // namespace engine
