#include "database/waiting.h"

#include "database/working_panel.h"

#include <optional>

using namespace std::chrono_literals;

Worker::~Worker() {
    {
        std::lock_guard lock(mutex_);
        ends_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

void Worker::loop() {
    std::unique_lock lock(mutex_);
    for (;;) {
        changed_.wait(lock, [this] { return (job_ && !job_->done) || ends_; });
        if (!job_ || job_->done) return;
        Job& job = *job_;
        lock.unlock();
        job.work();
        lock.lock();
        job.done = true;
        job_ = nullptr;
        changed_.notify_all();
    }
}

void Worker::cancel() {
    std::lock_guard lock(mutex_);
    if (!job_ || job_->done) return;
    job_->cancelled = true;
    job_->cancel();
}

void Worker::waitFor(const Job& job, std::unique_lock<std::mutex>& lock) {
    auto done = [&job] { return job.done; };
    if (changed_.wait_for(lock, 100ms, done)) return;
    lock.unlock();
    {
        std::optional<WorkingPanel> panel;
        if (WorkingPanel::possible()) panel.emplace([this] { cancel(); });
        lock.lock();
        while (!changed_.wait_for(lock, 15ms, done)) {
            if (!panel) continue;
            lock.unlock();
            panel->breathe();
            lock.lock();
        }
        lock.unlock();
    }
    lock.lock();
}

bool Worker::run(const std::function<void()>& work, const std::function<void()>& cancel) {
    std::unique_lock lock(mutex_);
    // A handler that ran while the window repainted may ask for a statement too: its turn comes after the first.
    while (job_) {
        lock.unlock();
        if (WorkingPanel::possible() && WorkingPanel::current()) WorkingPanel::current()->breathe();
        std::this_thread::sleep_for(2ms);
        lock.lock();
    }
    if (!thread_.joinable()) thread_ = std::thread([this] { loop(); });
    Job job{work, cancel};
    job_ = &job;
    changed_.notify_all();
    waitFor(job, lock);
    return !job.cancelled;
}
