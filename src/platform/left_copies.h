#pragma once

#include <QString>

// A client that ended badly has left its copies of letters and résumés behind. They go when the next one starts, but for
// those that some program still shows or somebody has saved; and none while this program runs elsewhere for this user.
void removeLeftCopies(const QString& program);
