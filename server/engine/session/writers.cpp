/*
 * Keeps one map for the process, from file to the thread that writes it, and takes the same mutex
 * around each access.
 */
#include "engine/session/writers.h"

#include <mutex>
#include <thread>
#include <unordered_map>

namespace engine {
namespace {

std::mutex guard;

std::unordered_map<std::string, std::thread::id>& writers() {
    static std::unordered_map<std::string, std::thread::id> all;
    return all;
}

} // namespace

void writerBegins(const std::string& file) {
    const std::lock_guard lock(guard);
    // A later begin for the same file replaces the thread.
    writers()[file] = std::this_thread::get_id();
}

void writerEnds(const std::string& file) {
    const std::lock_guard lock(guard);
    writers().erase(file);
}

bool isOwnThreadWriting(const std::string& file) {
    const std::lock_guard lock(guard);
    const auto it = writers().find(file);
    // No entry and another thread's entry both give false.
    return it != writers().end() && it->second == std::this_thread::get_id();
}

} // namespace engine
