#include "core/deferred_command.h"

#include "core/handler.h"

#include <QPointer>

static QPointer<QObject> theReceiver;
static std::function<void(DeferredCommand, const QString&)> theRoutine;

void FormDestroyCommandWithFlag(const QString& text, DeferredCommand command) {
    if (!theReceiver) return;
    const auto run = handler([routine = theRoutine, command, text] { routine(command, text); });
    QMetaObject::invokeMethod(theReceiver, run, Qt::QueuedConnection);
}

void setDeferredCommandReceiver(QObject* receiver, std::function<void(DeferredCommand, const QString&)> receive) {
    theReceiver = receiver;
    theRoutine = std::move(receive);
}
