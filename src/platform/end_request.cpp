/*
 * Turns signals into ordinary events: the handler writes one byte into a pipe, and a notifier at
 * the other end passes it to the callback.
 */
#include "platform/end_request.h"

#include <QSocketNotifier>

#include <csignal>
#include <sys/types.h>
#include <unistd.h>

static constexpr int Asks = SIGUSR1;
static int channel[2]; // a signal may come at any moment, but windows are touched only between two events

void onEndRequest(QObject* receiver, std::function<void(EndRequest)> end) {
    // Made at the first call only; a write end of 0 means that there is no pipe yet.
    if (!channel[1] && pipe(channel) != 0) return;
    auto* notifier = new QSocketNotifier(channel[0], QSocketNotifier::Read, receiver);
    QObject::connect(notifier, &QSocketNotifier::activated, receiver, [end = std::move(end)] {
        EndRequest request;
        if (read(channel[0], &request, 1) == 1) end(request);
    });
    for (const int signal : {Asks, SIGTERM})
        std::signal(signal, [](int signal) {
            const EndRequest request = signal == Asks ? EndRequest::Ask : EndRequest::Must;
            (void)!write(channel[1], &request, 1);
        });
    // Without the receiver nobody reads the pipe, so the signals end the process again.
    QObject::connect(receiver, &QObject::destroyed, [] {
        for (const int signal : {Asks, SIGTERM}) std::signal(signal, SIG_DFL);
    });
}

bool requestEnd(int process) { return kill(process, Asks) == 0; }
