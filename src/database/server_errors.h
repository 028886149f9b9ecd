#pragma once

#include "core/messages.h"
#include "database/database.h"
#include "database/odbc.h"

// What the server said about a statement, sorted into what the user sees and what ends the work.
struct ServerErrors {
    TMessageList shown;
    bool raises = false;
    bool lost = false; // the connection is gone
};
// Of two who waited for each other, the server has sent this one back: the same work succeeds when it is done again.
bool IsDeadlock(const TQORDatabase& database, const EAbort& error);
bool IsDeadlock(const odbc::Notice& notice);

// Why a login fails that nobody mistyped, at a server that answers: its database is damaged, gone or without room.
bool IsOfDatabase(const TMessageRecord& error);
bool IsNobodyThere(const TMessageRecord& error); // by that name, or with that encryption: the driver says no more

ServerErrors readNotices(const odbc::Notices& notices, bool failed);
TMessageRecord messageOf(const odbc::Notice& notice, const QString& lead = {});
QString logLine(const odbc::Notice& notice);
