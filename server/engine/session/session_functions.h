#pragma once

#include "engine/functions/function_support.h"

#include <cstddef>

namespace engine {

class ServerSession;

// What translated statements call in the session that runs them: functions of users, variables that change from row
// to row, and what triggers ask.
void registerSessionFunctions(ServerSession& session);
void registerCatalogueFunctions(ServerSession& session); // OBJECT_ID, COLUMNPROPERTY, IS_SRVROLEMEMBER ...

void addSessionFunctions(ServerSession& session, const Function* functions, std::size_t count);

// The key whose place these bytes hold while an UPDATE moves many; nothing for any other value.
const Value* keyAside(const ServerSession& session, const Value& place);

inline ServerSession& sessionOf(sqlite3_context* context) { return *static_cast<ServerSession*>(sqlite3_user_data(context)); }

} // namespace engine
