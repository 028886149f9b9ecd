#include "engine/session/log_files.h"

#include "engine/errors.h"

#include <cerrno>
#include <mutex>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>

namespace engine {
namespace {

std::mutex guard;

std::uint64_t numberOf(const std::string& file) {
    struct stat data {};
    return ::stat(file.c_str(), &data) == 0 ? data.st_ino : 0;
}

// A database that has a log says so in its file. A backup doesn't, until it is opened.
bool isBackup(sqlite3* db) {
    sqlite3_file* file = nullptr;
    unsigned char header[20] = {};
    return sqlite3_file_control(db, "main", SQLITE_FCNTL_FILE_POINTER, &file) == SQLITE_OK && file->pMethods &&
           file->pMethods->xRead(file, header, sizeof header, 0) == SQLITE_OK && header[18] == 1;
}

} // namespace

void giveTo(const std::string& ownersOfDatabase, const std::string& file) {
    struct stat data {};
    if (::stat(ownersOfDatabase.c_str(), &data) != 0) return;
    constexpr uid_t same = -1; // only root may give a file to somebody, but everybody to a group of his
    if (::chown(file.c_str(), data.st_uid, data.st_gid) == 0 || ::chown(file.c_str(), same, data.st_gid) == 0 || errno == EPERM)
        ::chmod(file.c_str(), (data.st_mode & 0666) | 0600);
}

std::shared_ptr<LogFiles> LogFiles::of(const std::string& database, sqlite3* db) {
    static std::unordered_map<std::uint64_t, std::weak_ptr<LogFiles>> all; // a file that took another's place has its own
    const std::lock_guard lock(guard);
    std::weak_ptr<LogFiles>& known = all[numberOf(database)];
    std::shared_ptr<LogFiles> files = known.lock();
    if (files) {
        if (files->m_numbers != Numbers() && files->state(db) != State::Whole)
            throw failure(5120, "Somebody has replaced \"" + database +
                                    "\", or removed files beside it, while it was open. End this program and start it again.");
        return files;
    }
    known = files = std::shared_ptr<LogFiles>(new LogFiles(database));
    if (isBackup(db)) // what its predecessor has left would be added to it, or spoil it
        for (const char* end : {"-wal", "-shm"}) ::unlink((database + end).c_str());
    return files;
}

void LogFiles::opened() {
    const std::lock_guard lock(guard);
    if (m_numbers != Numbers()) return;
    m_numbers = now();
    for (const char* end : {"-wal", "-shm"}) giveTo(m_database, m_database + end);
}

LogFiles::State LogFiles::state(sqlite3* db) const {
    if (isBackup(db)) return State::Replaced;
    const Numbers current = now();
    if (current == m_numbers) return State::Whole;
    const auto isOther = [](std::uint64_t number, std::uint64_t ours) { return number != 0 && number != ours; };
    return isOther(current.first, m_numbers.first) || isOther(current.second, m_numbers.second) ? State::Replaced : State::Removed;
}

LogFiles::Numbers LogFiles::now() const { return {numberOf(m_database + "-wal"), numberOf(m_database + "-shm")}; }

} // namespace engine
