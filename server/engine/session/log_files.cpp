#include "engine/session/log_files.h"

#include "engine/errors.h"

#include <mutex>
#include <sys/stat.h>
#include <unordered_map>

namespace engine {
namespace {

std::mutex guard;

std::uint64_t numberOf(const std::string& file) {
    struct stat data {};
    return ::stat(file.c_str(), &data) == 0 ? data.st_ino : 0;
}

} // namespace

std::shared_ptr<LogFiles> LogFiles::of(const std::string& database) {
    static std::unordered_map<std::uint64_t, std::weak_ptr<LogFiles>> all; // a file that took another's place has its own
    const std::lock_guard lock(guard);
    std::weak_ptr<LogFiles>& known = all[numberOf(database)];
    std::shared_ptr<LogFiles> files = known.lock();
    if (!files)
        known = files = std::shared_ptr<LogFiles>(new LogFiles(database));
    else if (files->m_numbers != Numbers() && files->state() != State::Whole)
        throw failure(5120, "Somebody has removed files beside \"" + database + "\". End this program and start it again.");
    return files;
}

void LogFiles::opened() {
    const std::lock_guard lock(guard);
    if (m_numbers == Numbers()) m_numbers = now();
}

LogFiles::State LogFiles::state() const {
    const Numbers current = now();
    if (current == m_numbers) return State::Whole;
    const auto isOther = [](std::uint64_t number, std::uint64_t ours) { return number != 0 && number != ours; };
    return isOther(current.first, m_numbers.first) || isOther(current.second, m_numbers.second) ? State::Replaced : State::Removed;
}

LogFiles::Numbers LogFiles::now() const { return {numberOf(m_database + "-wal"), numberOf(m_database + "-shm")}; }

} // namespace engine
