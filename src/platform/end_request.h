#pragma once

#include <functional>

class QObject;

// The desktop when the user logs off, an administrator or another client before an update may ask this program to
// end. It then ends as if its window had been closed, with all questions about unsaved changes.
void onEndRequest(QObject* receiver, std::function<void()> end);
bool requestEnd(int process); // of another client; false when it may not be asked
