/*
 * Turns a seed into a repeatable run of draws: below steps and mixes the state, and the other
 * methods go through it, so one extra call changes the results of later ones.
 */
#pragma once

#include <cstdint>
#include <iterator>

namespace demo {

// Chance that falls the same way on every machine.
class Chance {
public:
    explicit Chance(std::uint64_t seed) : m_state(seed) {}

    int below(int n) {
        m_state += 0x9e3779b97f4a7c15ull;
        std::uint64_t x = m_state;
        x = (x ^ (x >> 30)) * 0xbf58476d1ce4e5b9ull;
        x = (x ^ (x >> 27)) * 0x94d049bb133111ebull;
        // The shift leaves 31 bits, so the number fits an int; n must be at least 1.
        return int(((x ^ (x >> 31)) >> 33) % std::uint64_t(n));
    }
    int between(int low, int high) { return low + below(high - low + 1); }
    bool percent(int p) { return below(100) < p; }

    template <class Range>
    const auto& pick(const Range& range) {
        return range[std::size_t(below(int(std::size(range))))];
    }

private:
    std::uint64_t m_state;
};

} // namespace demo
