/*
 * Starts the first calculator of a fixed list that is found on the search path, and shows an error
 * when there is none.
 */
#include "platform/calculator.h"

#include "core/messages.h"
#include "platform/run_program.h"

#include <QStandardPaths>

void ShowCalculator() {
    for (const char* name : {"gnome-calculator", "kcalc", "mate-calc", "galculator", "qalculate-gtk", "deepin-calculator", "xcalc"})
        if (const QString program = QStandardPaths::findExecutable(QLatin1String(name)); !program.isEmpty()) {
            RunProgram(program);
            return;
        }
    showError("The calculator application has not been installed.");
}
