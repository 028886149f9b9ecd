/*
 * Keeps one receiver with its routine and queues commands to it through afterwards(). The guarded
 * pointer turns null when the receiver is destroyed.
 */
#include "core/deferred_command.h"

#include "core/afterwards.h"

#include <QPointer>

static QPointer<QObject> theReceiver;
static std::function<void(DeferredCommand, const QString&)> theRoutine;

void FormDestroyCommandWithFlag(const QString& text, DeferredCommand command) {
    if (!theReceiver) return;
    // The routine is copied now, so a later change of receiver doesn't redirect this command.
    afterwards(theReceiver, [routine = theRoutine, command, text] { routine(command, text); });
}

void setDeferredCommandReceiver(QObject* receiver, std::function<void(DeferredCommand, const QString&)> receive) {
    theReceiver = receiver;
    theRoutine = std::move(receive);
}
