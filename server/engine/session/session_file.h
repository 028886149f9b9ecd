#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The file beside the database by which its sessions know of each other. A session's number is the byte that it has
// locked there; the system frees the byte when the process ends, however it ends.
class SessionFile {
public:
    struct Other {
        int number = 0;
        std::int64_t process = 0;
        std::string login, host, application, since;
    };

    explicit SessionFile(const std::string& database);
    SessionFile(const SessionFile&) = delete;
    ~SessionFile();

    int number() const { return m_number; }
    void introduce(const std::string& login, const std::string& host, const std::string& application);
    std::vector<Other> living() const;

    // Locks by name, for sp_getapplock. What the session has itself is never in its way.
    enum class Mode : std::uint8_t { None, Shared, Exclusive };
    bool lock(std::string_view name, Mode mode); // None: gives it back
    bool isFree(std::string_view name, Mode mode) const;

    std::uint64_t schemaVersion() const; // of all processes
    void schemaChanged();

    // One session writes at a time. Who waits for it sleeps until the number of writes is no longer the one that he
    // has seen: a moment at most, since whoever writes may be killed.
    std::uint32_t writes() const;
    void awaitWrite(std::uint32_t seen) const;
    void writeEnded();

private:
    struct Slot;
    struct Content;
    bool isLocked(int slot) const;

    int m_file = -1;
    int m_number = 0;
    Content* m_content = nullptr;
};

} // namespace engine
