#pragma once

#include "engine/session/session_file.h"

#include <chrono>
#include <functional>
#include <string>
#include <unordered_map>

namespace engine {

// What sp_getapplock gives a session: locks that mean what programs agree on, and end with the session or its transaction.
class NamedLocks {
public:
    using Mode = SessionFile::Mode;
    enum class Owner : std::uint8_t { Session, Transaction };

    explicit NamedLocks(SessionFile& file) : m_file(file) {}

    // 0: at once, 1: after a while, -1: somebody else has kept it. The one who waits may be stopped by an exception.
    int take(const std::string& name, Mode mode, Owner owner, std::chrono::milliseconds patience, const std::function<void()>& wait);
    bool release(const std::string& name, Owner owner); // false: it isn't held
    void endTransaction();
    Mode modeOf(const std::string& name, Owner owner) const;

private:
    struct Held {
        Mode mode = Mode::None;
        int times[2] = {}; // by owner
    };

    SessionFile& m_file;
    std::unordered_map<std::string, Held> m_held;
};

// As the procedures and functions name them; throws what they don't know. A name belongs to its principal.
std::string lockName(std::string_view principal, std::string_view resource);
NamedLocks::Mode lockMode(std::string_view name);
NamedLocks::Owner lockOwner(std::string_view name);

} // namespace engine
