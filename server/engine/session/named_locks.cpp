/*
 * Counts how often the session and its transaction have taken each named lock, while the session
 * file holds the lock against other sessions. The file is asked only when the mode has to grow or
 * when the last count is gone. The three functions at the end turn the words of a call into the
 * key, mode and owner that take() and release() work with.
 */
#include "engine/session/named_locks.h"

#include "engine/errors.h"
#include "engine/parser/lexer.h"

#include <algorithm>

namespace engine {

int NamedLocks::take(const std::string& name, Mode mode, Owner owner, std::chrono::milliseconds patience,
                     const std::function<void()>& wait) {
    const Mode before = m_held.contains(name) ? m_held[name].mode : Mode::None;
    // A lock is never weakened: who holds Exclusive and asks for Shared keeps Exclusive, skips the
    // loop and gets 0. This needs the modes to be ordered by strength.
    mode = std::max(mode, before);
    const auto start = std::chrono::steady_clock::now();
    bool waited = false;
    for (; mode != before && !m_file.lock(name, mode); waited = true) {
        // The lock is tried before the clock is looked at, so a patience of 0 still gets one try.
        // Neither this return nor an exception from wait() has touched m_held, so what was held
        // before stays as it was.
        if (std::chrono::steady_clock::now() - start >= patience) return -1;
        wait();
    }
    Held& held = m_held[name];
    held.mode = mode;
    ++held.times[static_cast<int>(owner)];
    return waited;
}

bool NamedLocks::release(const std::string& name, Owner owner) {
    if (modeOf(name, owner) == Mode::None) return false;
    Held& held = m_held[name];
    --held.times[static_cast<int>(owner)];
    // Both owners share one lock in the file. Taken twice by the session and once by the
    // transaction, it is let go at the third release.
    if (held.times[0] + held.times[1] > 0) return true;
    m_file.lock(name, Mode::None);
    m_held.erase(name);
    return true;
}

void NamedLocks::endTransaction() {
    for (auto& [name, held] : m_held) held.times[static_cast<int>(Owner::Transaction)] = 0;
    std::erase_if(m_held, [&](const auto& each) {
        // The order of the two conditions matters: the file may let go only of what the session
        // doesn't hold as well.
        return each.second.times[static_cast<int>(Owner::Session)] == 0 && m_file.lock(each.first, Mode::None);
    });
}

NamedLocks::Mode NamedLocks::modeOf(const std::string& name, Owner owner) const {
    const auto held = m_held.find(name);
    return held != m_held.end() && held->second.times[static_cast<int>(owner)] > 0 ? held->second.mode : Mode::None;
}

std::string lockName(std::string_view principal, std::string_view resource) {
    // The zero byte keeps the parts apart, so that "a" with "bc" and "ab" with "c" are different
    // locks. Case counts in the resource but not in the principal.
    return (principal.empty() ? "public" : lower(principal)) + '\0' + std::string(resource);
}

NamedLocks::Mode lockMode(std::string_view name) {
    if (equalsNoCase(name, "Shared")) return NamedLocks::Mode::Shared;
    if (equalsNoCase(name, "Exclusive")) return NamedLocks::Mode::Exclusive;
    throw failure(50000, "Application locks are Shared or Exclusive at the embedded server, not '" + std::string(name) + "'.");
}

NamedLocks::Owner lockOwner(std::string_view name) {
    if (equalsNoCase(name, "Session")) return NamedLocks::Owner::Session;
    if (name.empty() || equalsNoCase(name, "Transaction")) return NamedLocks::Owner::Transaction;
    throw failure(1227, "An invalid application lock owner was passed to sp_getapplock.");
}

} // namespace engine
