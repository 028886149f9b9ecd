#pragma once

#include "core/messages.h"
#include "database/odbc.h"

// What the server said about a statement, sorted into what the user sees and what ends the work.
struct ServerErrors {
    TMessageList shown;
    bool raises = false;
    bool lost = false; // the connection is gone
};
inline constexpr int DeadlockError = 1205; // of two who waited for each other, the server has sent this one back

ServerErrors readNotices(const odbc::Notices& notices, bool failed);
TMessageRecord messageOf(const odbc::Notice& notice, const QString& lead = {});
QString logLine(const odbc::Notice& notice);
