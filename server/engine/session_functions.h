#pragma once

namespace engine {

class ServerSession;

// What translated statements call in the session that runs them: functions of users, variables that change from row
// to row, what triggers ask, and the functions that read the catalogue.
void registerSessionFunctions(ServerSession& session);

} // namespace engine
