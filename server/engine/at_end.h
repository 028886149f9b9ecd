#pragma once

namespace engine {

// Runs when its scope is left, however that happens: const AtEnd leave{[&] { --depth; }};
template <typename Work>
struct AtEnd {
    Work work;
    ~AtEnd() { work(); }
};

} // namespace engine
