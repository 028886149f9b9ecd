#include "engine/session/session_file.h"

#include "engine/errors.h"

#include <atomic>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <linux/futex.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace engine {
namespace {

constexpr int slots = 1000;
constexpr int firstNumber = 51; // the lower ones are the server's own

void copyText(char* target, std::size_t size, const std::string& text) {
    std::strncpy(target, text.c_str(), size - 1);
    target[size - 1] = '\0';
}

} // namespace

struct SessionFile::Slot {
    std::atomic<std::int64_t> process; // 0: free
    char login[128], host[64], application[96], since[24];
};

struct SessionFile::Content {
    std::atomic<std::uint64_t> schemaVersion;
    Slot slot[slots];
    std::atomic<std::uint32_t> writes;
};

// The locks are one byte each: first those of the sessions, where every version of the program looks for them, else an
// update would take those who are still at work for killed ones; far behind them those with a name.
namespace {

constexpr std::uint64_t firstLock = 320016;

struct flock lockOf(short type, std::uint64_t at) {
    struct flock lock {};
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    lock.l_start = static_cast<off_t>(at);
    lock.l_len = 1;
    return lock;
}

struct flock lockOf(SessionFile::Mode mode, std::string_view name) {
    std::uint64_t hash = 14695981039346656037U; // FNV-1a, the same in every process
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 1099511628211U;
    using enum SessionFile::Mode;
    return lockOf(mode == None ? F_UNLCK : mode == Shared ? F_RDLCK : F_WRLCK, (hash >> 2) + (std::uint64_t{1} << 62));
}

} // namespace

// A hole in a mapped file ends the program when the disk has no room for it.
static bool reserve(int file, off_t size) {
    if (::fallocate(file, 0, 0, size) == 0) return true;
    struct stat state {};
    return errno == EOPNOTSUPP && ::fstat(file, &state) == 0 && (state.st_size >= size || ::ftruncate(file, size) == 0);
}

// Who may open the database may open what lies beside it, also when root or a colleague was there first.
static void giveTo(const std::string& ownersOfDatabase, const std::string& file) {
    struct stat data {};
    if (::stat(ownersOfDatabase.c_str(), &data) != 0) return;
    constexpr uid_t same = -1; // only root may give a file to somebody, but everybody to a group of his
    if (::chown(file.c_str(), data.st_uid, data.st_gid) == 0 || ::chown(file.c_str(), same, data.st_gid) == 0 || errno == EPERM)
        ::chmod(file.c_str(), (data.st_mode & 0666) | 0600);
}

SessionFile::SessionFile(const std::string& database) {
    const std::string path = database + "-sessions";
    m_file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (m_file < 0) throw failure(5120, "Unable to open the file \"" + path + "\".");
    for (const char* end : {"-wal", "-shm", "-sessions"}) giveTo(database, database + end);
    if (!reserve(m_file, sizeof(Content))) {
        const std::string reason = std::strerror(errno);
        ::close(m_file);
        throw failure(5120, "Unable to write the file \"" + path + "\": " + reason + ".");
    }
    void* memory = ::mmap(nullptr, sizeof(Content), PROT_READ | PROT_WRITE, MAP_SHARED, m_file, 0);
    if (memory == MAP_FAILED) {
        ::close(m_file);
        throw failure(5120, "Unable to read the file \"" + path + "\".");
    }
    m_content = static_cast<Content*>(memory);
    for (int slot = 0; slot < slots; ++slot) {
        struct flock lock = lockOf(F_WRLCK, firstLock + slot);
        if (::fcntl(m_file, F_OFD_SETLK, &lock) != 0) continue;
        m_number = firstNumber + slot;
        m_content->slot[slot].process = ::getpid();
        return;
    }
    ::munmap(m_content, sizeof(Content));
    ::close(m_file);
    throw failure(17300, "Too many sessions are open on this database.");
}

SessionFile::~SessionFile() {
    m_content->slot[m_number - firstNumber].process = 0;
    ::munmap(m_content, sizeof(Content));
    ::close(m_file);
}

void SessionFile::introduce(const std::string& login, const std::string& host, const std::string& application) {
    Slot& slot = m_content->slot[m_number - firstNumber];
    copyText(slot.login, sizeof slot.login, login);
    copyText(slot.host, sizeof slot.host, host);
    copyText(slot.application, sizeof slot.application, application);
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&now, &local);
    std::strftime(slot.since, sizeof slot.since, "%Y-%m-%d %H:%M:%S.000", &local);
}

bool SessionFile::isLocked(int slot) const {
    if (slot == m_number - firstNumber) return true;
    struct flock lock = lockOf(F_WRLCK, firstLock + slot);
    return ::fcntl(m_file, F_OFD_GETLK, &lock) != 0 || lock.l_type != F_UNLCK;
}

std::vector<SessionFile::Other> SessionFile::living() const {
    std::vector<Other> result;
    for (int i = 0; i < slots; ++i) {
        const Slot& slot = m_content->slot[i];
        if (slot.process.load() != 0 && isLocked(i))
            result.push_back({firstNumber + i, slot.process.load(), slot.login, slot.host, slot.application, slot.since});
    }
    return result;
}

bool SessionFile::lock(std::string_view name, Mode mode) {
    struct flock lock = lockOf(mode, name);
    return ::fcntl(m_file, F_OFD_SETLK, &lock) == 0;
}

bool SessionFile::isFree(std::string_view name, Mode mode) const {
    struct flock lock = lockOf(mode, name);
    return ::fcntl(m_file, F_OFD_GETLK, &lock) == 0 && lock.l_type == F_UNLCK;
}

std::uint64_t SessionFile::schemaVersion() const { return m_content->schemaVersion.load(std::memory_order_acquire); }
void SessionFile::schemaChanged() { m_content->schemaVersion.fetch_add(1); }

std::uint32_t SessionFile::writes() const { return m_content->writes.load(); }

void SessionFile::awaitWrite(std::uint32_t seen) const {
    const timespec moment{0, 20'000'000};
    ::syscall(SYS_futex, &m_content->writes, FUTEX_WAIT, seen, &moment, nullptr, 0);
}

void SessionFile::writeEnded() {
    m_content->writes.fetch_add(1);
    ::syscall(SYS_futex, &m_content->writes, FUTEX_WAKE, 1, nullptr, nullptr, 0); // who has waited longest
}

} // namespace engine
