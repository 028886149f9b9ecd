#pragma once

#include <QStringList>

// The whole program, from the command line to its end. The exit code: 0 after a session, 1 when nobody logged in.
int RunClient(const QStringList& parameters);
