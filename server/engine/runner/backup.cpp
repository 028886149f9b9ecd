#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/runner/runner.h"
#include "engine/values/conversions.h"

#include <sqlite3.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <utility>

// BACKUP DATABASE ... TO DISK: the database as it is at one moment, while others go on writing. DBCC CHECKDB.

namespace engine {
namespace {

namespace fs = std::filesystem;

Error cannotOpen(const std::string& device, const std::string& why) {
    return failure(3201, "Cannot open backup device '" + device + "'. " + why);
}

// A backup may take the place of an older one, and of nothing else: not of a database that somebody works with.
void checkTarget(const fs::path& target, const std::string& device, bool replaces) {
    std::error_code fault;
    if (device.find('\\') != std::string::npos || !fs::is_directory(target.parent_path(), fault))
        throw cannotOpen(device, "Operating system error 3(The system cannot find the path specified.).");
    if (!fs::exists(target, fault)) return;
    if (!replaces)
        throw failure(50000, "The embedded server keeps one backup in a file, and '" + device +
                                 "' exists. Add WITH INIT to replace it, or name another file.");
    std::string begin(15, '\0'); // of an open database nothing is read: this would end the locks that the process has on it
    if (!fs::exists(target.string() + "-sessions", fault))
        std::ifstream(target).read(begin.data(), static_cast<std::streamsize>(begin.size()));
    if (begin != "SQLite format 3") throw failure(3242, "The file on device '" + device + "' is not a valid backup.");
}

struct Close {
    void operator()(sqlite3* database) const { sqlite3_close_v2(database); }
};

std::vector<std::string> faultsIn(sqlite3* database, const std::string& schema) {
    std::vector<std::string> faults;
    Statement check(database, "PRAGMA " + schema + ".integrity_check");
    while (check.step()) {
        std::istringstream lines(check.text(0)); // those of all pages come as one text, with a title
        for (std::string fault; std::getline(lines, fault);)
            if (fault != "ok" && !fault.starts_with("***")) faults.push_back(fault);
    }
    return faults;
}

void mayAdminister(const ServerSession& session, const std::string& database, const char* action) {
    const SessionFacts& facts = session.facts;
    if (!equalsNoCase(database, facts.database))
        throw failure(911, "Database '" + database + "' does not exist. Make sure that the name is entered correctly.");
    Statement administrator(session.db, "SELECT 1 FROM sys_login WHERE name = ? AND administrator");
    if (facts.user != "dbo" && !administrator.bind(1, facts.login).step())
        throw failure(262, action + (" permission denied in database '" + facts.database) + "'.");
}

} // namespace

void Runner::checkDatabase(const Step& step, Frame& frame) {
    const std::string given = step.expression ? textIn(evaluate(*step.expression, {Type::VarChar, 128}, frame)) : step.name.object;
    const std::string& name = m_session.facts.database;
    mayAdminister(m_session, given.empty() || given == "0" ? name : given, "DBCC CHECKDB");
    const std::vector<std::string> faults = faultsIn(m_session.db, "main");
    const std::string found =
        "CHECKDB found 0 allocation errors and " + std::to_string(faults.size()) + " consistency errors in database '" + name + "'.";
    if (!faults.empty()) throw failure(8990, found + " Bring back the last good backup. The first one: " + faults.front());
    if (!step.flag) m_session.say({.number = 8989, .severity = 10, .sqlState = "01000", .text = found});
}

void Runner::backUp(Step& step, Frame& frame) {
    mayAdminister(m_session,
                  step.expressions.size() > 1 ? textIn(evaluate(*step.expressions[1], {Type::VarChar, 128}, frame)) : step.name.object,
                  "BACKUP DATABASE");
    if (m_session.inTransaction()) throw failure(3021, "Cannot perform a backup or restore operation within a transaction.");
    const std::string device = textIn(evaluate(*step.expressions[0], {Type::VarChar, 260}, frame));
    const fs::path target = fs::path(m_session.path).parent_path() / device; // an absolute one stays as it is
    checkTarget(target, device, step.flag);

    const auto start = std::chrono::steady_clock::now();
    const std::string half = target.string() + ".part"; // so that an old backup stays until the new one is whole
    std::error_code ignored;
    struct Remove {
        const std::string& file;
        explicit Remove(const std::string& half) : file(half) { now(); }
        ~Remove() { now(); }
        void now() const {
            std::error_code missing;
            for (const char* end : {"", "-journal", "-wal", "-shm"}) fs::remove(file + end, missing);
        }
    } const remove{half};
    sqlite3* opened = nullptr;
    const int code = sqlite3_open_v2(half.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    std::unique_ptr<sqlite3, Close> copy(opened);
    if (code != SQLITE_OK) throw cannotOpen(device, sqlite3_errmsg(opened));
    engine::execute(copy.get(), "PRAGMA locking_mode = EXCLUSIVE");           // else a log needs memory that network folders don't share
    fs::permissions(half, fs::status(m_session.path).permissions(), ignored); // nobody else reads the copy either
    // One reading transaction for all steps: else each would see what others have written since, and begin anew.
    engine::execute(m_session.db, "BEGIN");
    struct End {
        sqlite3* database;
        void now() { sqlite3_exec(std::exchange(database, nullptr), "ROLLBACK", nullptr, nullptr, nullptr); }
        ~End() {
            if (database) now();
        }
    } end{m_session.db};
    Statement(m_session.db, "SELECT 1 FROM sqlite_schema").step();
    sqlite3_backup* const backup = sqlite3_backup_init(copy.get(), "main", m_session.db, "main");
    if (!backup) throw sqliteError(copy.get());
    int result = SQLITE_OK;
    try {
        for (; result == SQLITE_OK; result = sqlite3_backup_step(backup, 1000)) m_session.checkStop();
    } catch (...) {
        sqlite3_backup_finish(backup);
        throw;
    }
    const std::int64_t pages = sqlite3_backup_pagecount(backup);
    if (sqlite3_backup_finish(backup) != SQLITE_OK || result != SQLITE_DONE) {
        const Error error = sqliteError(copy.get());
        constexpr int isFull = 1105;
        if (error.message.number == isFull)
            throw failure(3202, "Write on \"" + device + "\" failed: There is not enough space on the disk.");
        throw error;
    }
    engine::execute(copy.get(), "PRAGMA journal_mode = DELETE"); // and takes none from a database whose place it takes
    copy.reset();
    end.now();
    // A damaged copy must not take the place of the last good one. The session knows what the database's checks call.
    engine::execute(m_session.db, "ATTACH " + quotedText(half) + " AS copy");
    std::vector<std::string> faults;
    {
        const AtEnd detach{[&] { sqlite3_exec(m_session.db, "DETACH copy", nullptr, nullptr, nullptr); }};
        faults = faultsIn(m_session.db, "copy");
    }
    if (!faults.empty())
        throw failure(3043, "BACKUP '" + m_session.facts.database + "' detected an error in file '" + m_session.path +
                                "'. The last good backup stays as it is. The error: " + faults.front());
    fs::rename(half, target, ignored);
    if (ignored) throw cannotOpen(device, ignored.message());

    char text[160];
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    std::snprintf(text, sizeof text, "BACKUP DATABASE successfully processed %lld pages in %.3f seconds.", static_cast<long long>(pages),
                  seconds.count());
    m_session.say({.number = 3014, .severity = 0, .sqlState = "01000", .text = text});
}

} // namespace engine
