#pragma once

#include <QString>

class QWidget;

// What a screen reader says where somebody types or chooses. A field says its caption; what has no words of its own, those
// beside it, of its group or of its window.
void giveSpokenName(QWidget& edit, const QString& caption); // to all its parts
void giveSpokenNames(QWidget& window);                      // to all that is still without
