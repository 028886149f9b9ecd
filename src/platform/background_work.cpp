/*
 * Runs work in a second thread while the main thread either handles events or calls `meanwhile`,
 * and passes on what the work throws. Off the main thread the work is called directly and
 * `meanwhile` isn't used.
 */
#include "platform/background_work.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QThread>

#include <memory>

void runInBackground(const std::function<void()>& work, const std::function<void()>& meanwhile) {
    if (!QCoreApplication::instance() || QThread::currentThread() != QCoreApplication::instance()->thread()) return work();
    std::exception_ptr failure;
    const std::unique_ptr<QThread> thread(QThread::create([&] {
        try {
            work();
        } catch (...) {
            failure = std::current_exception();
        }
    }));
    QEventLoop loop;
    QObject::connect(thread.get(), &QThread::finished, &loop, &QEventLoop::quit);
    thread->start();
    if (!meanwhile) loop.exec(QEventLoop::ExcludeUserInputEvents);
    while (!thread->wait(meanwhile ? 20 : ULONG_MAX)) meanwhile();
    if (failure) std::rethrow_exception(failure);
}
