#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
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

    // False when the user cancelled. Neither function may throw.
    bool run(const std::function<void()>& work, const std::function<void()>& cancel);
    void cancel(); // what runs now

private:
    struct Job {
        const std::function<void()>& work;
        const std::function<void()>& cancel;
        bool done = false;
        bool cancelled = false;
    };
    void loop();
    void waitFor(const Job& job, std::unique_lock<std::mutex>& lock);

    std::mutex mutex_;
    std::condition_variable changed_;
    Job* job_ = nullptr; // at work now
    bool ends_ = false;
    std::thread thread_;
};
