#pragma once

#include "core/handler.h"

#include <QTimer>

// How many statements are waited for while the windows live on.
inline int statementsAwaited = 0;

// Once the event at hand is over. Not during a statement, when a question would hold up a window that is only half open:
// timers wait for its end.
template <class F>
void afterwards(QObject* context, F work) {
    const auto run = [context, work = handler(std::move(work))] { statementsAwaited ? QTimer::singleShot(1, context, work) : work(); };
    QMetaObject::invokeMethod(context, run, Qt::QueuedConnection);
}
