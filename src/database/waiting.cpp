/*
 * Hands one task at a time to a second thread and keeps the caller waiting until it is done or
 * given up. run() puts a job on the shared desk, loop() takes it from there, and waitFor() watches
 * the job's flags, with a WorkingPanel whose Cancel leads back to cancel(). The desk's mutex
 * guards the job and its flags. Both sides hold the desk by shared_ptr, so leave() can abandon a
 * hung thread together with its desk.
 */
#include "database/waiting.h"

#include "database/working_panel.h"

using namespace std::chrono_literals;

Worker::~Worker() {
    {
        std::lock_guard lock(desk_->mutex);
        desk_->ends = true;
    }
    desk_->changed.notify_all();
    if (thread_.joinable()) thread_.join();
}

void Worker::loop(const std::shared_ptr<Desk>& desk) {
    std::unique_lock lock(desk->mutex);
    for (;;) {
        desk->changed.wait(lock, [&] { return desk->job || desk->ends; });
        if (!desk->job) return;
        const std::shared_ptr<Job> job = desk->job;
        lock.unlock();
        // Runs without the mutex, since cancel() needs it meanwhile. The local pointer keeps the
        // task alive after the waiting side has left.
        const bool succeeded = job->work();
        lock.lock();
        job->failed = !succeeded;
        job->done = true;
        desk->job = nullptr;
        desk->changed.notify_all();
    }
}

void Worker::cancel() {
    std::lock_guard lock(desk_->mutex);
    if (!desk_->job) return;
    // Only the first press sets the time, or each further one would put off the five seconds after
    // which the job hangs.
    if (!desk_->job->cancelled) desk_->job->cancelled = Clock::now();
    desk_->job->cancel();
}

void Worker::waitFor(Desk& desk, const Job& job, std::unique_lock<std::mutex>& lock) {
    const auto over = [&job] { return job.done || job.hangs(); };
    if (desk.changed.wait_for(lock, 100ms, over)) return;
    // The mutex is not recursive: a Cancel pressed inside breathe() calls cancel() on this same
    // thread, which locks it again.
    lock.unlock();
    {
        std::optional<WorkingPanel> panel;
        if (WorkingPanel::possible()) panel.emplace([this] { cancel(); });
        lock.lock();
        while (!desk.changed.wait_for(lock, 15ms, over)) {
            if (!panel) continue;
            lock.unlock();
            panel->breathe();
            lock.lock();
        }
        const bool failed = job.failed || !job.done;
        lock.unlock();
        if (panel && failed) panel->Failed();
    }
    lock.lock();
}

// The next work gets a thread of its own. This one ends when its driver returns.
void Worker::leave(const std::shared_ptr<Desk>& desk) {
    desk->ends = true;
    if (desk != desk_) return; // work that waited for its turn has done so already
    thread_.detach();
    desk_ = std::make_shared<Desk>();
}

Worker::End Worker::run(Task task) {
    const std::shared_ptr<Desk> desk = desk_;
    std::unique_lock lock(desk->mutex);
    // A handler that ran while the window repainted may ask for a statement too: its turn comes after the first.
    while (desk->job && !desk->job->hangs()) {
        lock.unlock();
        if (WorkingPanel::possible() && WorkingPanel::current()) WorkingPanel::current()->breathe();
        std::this_thread::sleep_for(2ms);
        lock.lock();
    }
    if (desk->job) {
        leave(desk);
        return End::GivenUp;
    }
    if (!thread_.joinable()) thread_ = std::thread([desk] { loop(desk); });
    const auto job = std::make_shared<Job>(Job{std::move(task)});
    desk->job = job;
    desk->changed.notify_all();
    waitFor(*desk, *job, lock);
    if (job->done) return job->cancelled ? End::Cancelled : End::Done;
    leave(desk);
    return End::GivenUp;
}
