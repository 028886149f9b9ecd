#pragma once

#include <QString>

// All that is known of one history entry, line by line. Empty when there is no such entry, or when it is about
// somebody's pay and the user may not see that.
QString HistoryEntryDetails(const QString& historyID);
