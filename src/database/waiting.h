#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

// Runs one piece of work at a time beside the window's thread, which waits for its end. When that takes a while, the
// windows go on repainting and a panel offers Cancel; everything else that the user or a timer wants comes
// afterwards.
class Worker {
public:
    Worker() = default;
    ~Worker();
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    struct Task {                   // owns what it uses: work that is given up goes on without anybody waiting. Nothing of it may throw
        std::function<bool()> work; // false: it has failed
        std::function<void()> cancel;
    };
    // GivenUp: the user has cancelled, and some seconds later it still hangs. Nothing else ends a long wait: a busy server may let
    // nobody in while it works.
    enum class End { Done, Cancelled, GivenUp };
    End run(Task task);
    void cancel(); // what runs now

private:
    using Clock = std::chrono::steady_clock;
    struct Job : Task {
        bool done = false, failed = false;
        std::optional<Clock::time_point> cancelled;
        bool hangs() const { return !done && cancelled && Clock::now() - *cancelled > std::chrono::seconds(5); }
    };
    struct Desk { // of the thread, which may outlive the worker
        std::mutex mutex;
        std::condition_variable changed;
        std::shared_ptr<Job> job; // at work now
        bool ends = false;
    };
    static void loop(const std::shared_ptr<Desk>& desk);
    void waitFor(Desk& desk, const Job& job, std::unique_lock<std::mutex>& lock);
    void leave(const std::shared_ptr<Desk>& desk);

    std::shared_ptr<Desk> desk_ = std::make_shared<Desk>();
    std::thread thread_;
};
