/*
 * Runs work in a thread of its own while the calling main thread goes on handling events other
 * than user input. Other threads, or a program without an application object, just call it
 * directly.
 */
#include "platform/aside.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QThread>

#include <memory>

void runAside(const std::function<void()>& work) {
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
    // The quit is queued for this thread, so it isn't lost when the work ends before the loop
    // begins.
    loop.exec(QEventLoop::ExcludeUserInputEvents);
    thread->wait();
    // An exception can't cross threads by itself; it is thrown again here, once the thread has
    // ended.
    if (failure) std::rethrow_exception(failure);
}
