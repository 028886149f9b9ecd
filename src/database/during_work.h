#pragma once

#include <QString>

class QWidget;

// Lets windows repaint and a Cancel button be pressed during long work. Other input waits, so nothing else starts.
void repaintDuringWork();

// The window (or the part of one) whose Cancel button that is, for as long as it is shown.
void allowDuringWork(QWidget* widget);

// What the user is waiting for, as long as it is worth a name:
//     const QScopedValueRollback name(workName, QString("Selecting Timecards..."));
inline QString workName = "Working ...";
