#pragma once

#include <QString>
#include <QStringList>

// Outside programs. Each argument arrives as one, blanks and all. Without a folder the program starts in its own.
// A program that can't be started is told to the user.
bool RunProgram(const QString& program, const QStringList& arguments = {}, const QString& folder = {});

// Waits until it ends, while the windows stay alive. Its exit code; -1 when it did not start or was killed.
int RunProgramAndWait(const QString& program, const QStringList& arguments = {});
