#pragma once

#include <chrono>

class QWidget;

// Ends the program when it can't stay: closes the windows that are in the way, the front one first, and then the main
// window, each with its question about unsaved changes. One that nobody answers takes the answer after a while that it has
// for this: records are saved, but no half time slip and nothing in the middle of a number. Whoever is there may still refuse.
void EndOrderly(QWidget& mainWindow, std::chrono::milliseconds patience = std::chrono::seconds(20));
