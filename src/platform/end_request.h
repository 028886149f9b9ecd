#pragma once

#include <functional>

class QObject;

// Others may want this program to end. Another client, before an update, asks its user; the desktop, when it logs off,
// won't wait for ever.
enum class EndRequest : char { Ask, Must };
void onEndRequest(QObject* receiver, std::function<void(EndRequest)> end);
bool requestEnd(int process); // asks another client; false when it may not be asked
