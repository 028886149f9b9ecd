#pragma once

#include "engine/parser/tree.h"

#include <string>

namespace engine {

class ServerSession;
struct Compiled;

// Which roles may change a table, run a procedure or see what is masked: those that a GRANT names. Reading is everybody's but
// for those that a DENY names.
class Permissions {
public:
    explicit Permissions(ServerSession& session) : m_session(session) {}

    void change(const Step& statement); // GRANT, DENY or REVOKE
    bool has(const std::string& action, const std::string& object) const;
    void check(const std::string& action, const std::string& object) const; // throws Error 229
    void checkReading(const Compiled& statement) const;
    void checkDefinition(const Step& statement) const; // CREATE, ALTER and DROP are the owner's
    bool belongs(const std::string& user, const std::string& role) const;
    void setMember(const std::string& role, const std::string& user, bool belongs);

private:
    bool isNamed(const std::string& action, const std::string& object) const;
    [[noreturn]] void refuse(const std::string& action, const std::string& object) const;

    ServerSession& m_session;
};

} // namespace engine
