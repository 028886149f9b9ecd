#include "platform/end_request.h"

#include <QSocketNotifier>

#include <csignal>
#include <sys/types.h>
#include <unistd.h>

static int channel[2]; // a signal may come at any moment, but windows are touched only between two events

void onEndRequest(QObject* receiver, std::function<void()> end) {
    if (!channel[1] && pipe(channel) != 0) return;
    auto* notifier = new QSocketNotifier(channel[0], QSocketNotifier::Read, receiver);
    QObject::connect(notifier, &QSocketNotifier::activated, receiver, [end = std::move(end)] {
        char request;
        if (read(channel[0], &request, 1) == 1) end();
    });
    std::signal(SIGTERM, [](int) { (void)!write(channel[1], "", 1); });
    QObject::connect(receiver, &QObject::destroyed, [] { std::signal(SIGTERM, SIG_DFL); });
}

bool requestEnd(int process) { return kill(process, SIGTERM) == 0; }
