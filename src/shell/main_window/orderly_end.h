#pragma once

#include <chrono>

class QObject;
class QWidget;

// Ends the program when it can't stay: closes the windows that are in the way, the front one first, and then the main
// window, each with its question about unsaved changes. A question that nobody answers takes the answer after a while
// that it has for this: records are saved, half a time slip isn't. Whoever is there may still refuse. Delete what is returned to go no
// further.
QObject* EndOrderly(QWidget& mainWindow, std::chrono::milliseconds patience = std::chrono::seconds(20));
