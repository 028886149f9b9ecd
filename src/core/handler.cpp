/*
 * Turns a std::exception from a handler's body into false; EAbort is one too, so it must be caught
 * first.
 */
#include "core/handler.h"

#include "core/errors.h"
#include "core/messages.h"

bool runHandler(const std::function<void()>& body) {
    try {
        body();
        return true;
    } catch (const EAbort&) {
        return false;
    } catch (const std::exception& error) {
        showError(QString::fromUtf8(error.what()));
        return false;
    }
}
