/*
 * Answers from sys_grant and sys_member what the session's user may do, and changes both tables
 * for the owner. Rights to act need a row that allows them, while reading needs the absence of a
 * "DENY SELECT" row; both kinds stand in sys_grant and differ by their action. The owner passes
 * before a table is asked. The checks return quietly or throw the numbered error that SQL Server
 * programs expect.
 */
#include "engine/session/permissions.h"

#include "engine/errors.h"
#include "engine/session/session.h"

namespace engine {

// The roles that count for a user: public, his own name, and those he is a member of. Membership
// is followed one step only, not from role to role. The user must be bound as ?1, so a query that
// appends this numbers its other values from ?2.
static const std::string his = "(role IN ('public', ?1) OR role IN (SELECT role FROM sys_member WHERE user = ?1))";

void Permissions::change(const Step& statement) {
    const std::string& object = statement.name.object;
    if (!m_session.isOwner())
        throw failure(15151, "Cannot find the object '" + object + "', because it does not exist or you do not have permission.");
    for (const std::string& action : statement.columns) {
        // A row is added when the word fits the kind of action, and otherwise removed. GRANT with
        // "DENY SELECT" finds "DENY" expected, so it deletes the denial; DENY with any other
        // action deletes the grant; REVOKE deletes in both cases.
        const bool adds = statement.word == (action == "DENY SELECT" ? "DENY" : "GRANT"); // each takes the other back
        // Both texts take object, action and role in the same order, so that one chain of binds
        // serves them.
        const char* const sql = adds ? "INSERT OR IGNORE INTO sys_grant(object, action, role) VALUES(?, ?, ?)"
                                     : "DELETE FROM sys_grant WHERE object = ? AND action = ? AND role = ?";
        for (const Name& role : statement.names) Statement(m_session.db, sql).bind(1, object).bind(2, action).bind(3, role.object).step();
    }
}

bool Permissions::has(const std::string& action, const std::string& object) const { return m_session.isOwner() || isNamed(action, object); }

bool Permissions::isNamed(const std::string& action, const std::string& object) const {
    Statement granted(m_session.db, "SELECT 1 FROM sys_grant WHERE object = ?2 AND action = ?3 AND " + his);
    return granted.bind(1, m_session.facts.user).bind(2, object).bind(3, action).step();
}

void Permissions::refuse(const std::string& action, const std::string& object) const {
    throw failure(229, "The " + action + " permission was denied on the object '" + object + "', database '" + m_session.facts.database +
                           "', schema 'dbo'.");
}

void Permissions::check(const std::string& action, const std::string& object) const {
    if (!has(action, object)) refuse(action, object);
}

void Permissions::checkReading(const Compiled& statement) const {
    if (m_session.isOwner()) return;
    Statement denied(m_session.db, "SELECT object FROM sys_grant WHERE action = 'DENY SELECT' AND " + his);
    denied.bind(1, m_session.facts.user);
    // Works from the denials to the objects used, so a user without denials costs one query and no
    // comparison. Objects marked as used freely are passed over, and names are compared without
    // regard to case.
    while (denied.step())
        for (const Compiled::Used& used : statement.used)
            if (!used.freely && equalsNoCase(used.name.object, denied.text(0))) refuse("SELECT", used.name.object);
}

void Permissions::checkDefinition(const Step& statement) const {
    using Kind = Step::Kind;
    // GRANT, DENY and REVOKE pass here, because change() checks for the owner itself.
    if (m_session.isOwner() || statement.kind == Kind::Permission) return;
    // A Select is counted as creating a table, as SELECT ... INTO does. Callers must not bring a
    // plain query here, since it would be refused to everybody but the owner.
    const bool creates = statement.kind == Kind::CreateTable || statement.kind == Kind::CreateModule ||
                         statement.kind == Kind::CreateType || statement.kind == Kind::Select;
    if (creates)
        throw failure(262, "CREATE " + (statement.kind == Kind::CreateModule ? statement.word : std::string("TABLE")) +
                               " permission denied in database '" + m_session.facts.database + "'.");
    throw failure(1088, "Cannot find the object \"" + (statement.names.empty() ? statement.name : statement.names[0]).object +
                            "\" because it does not exist or you do not have permissions.");
}

bool Permissions::belongs(const std::string& user, const std::string& role) const {
    // Looks for the row alone: the owner doesn't belong to each role by himself, and neither is
    // "public" found unless somebody has entered it.
    Statement member(m_session.db, "SELECT 1 FROM sys_member WHERE role = ? AND user = ?");
    return member.bind(1, role).bind(2, user).step();
}

void Permissions::setMember(const std::string& role, const std::string& user, bool belongs) {
    if (!m_session.isOwner()) throw failure(15247, "User does not have permission to perform this action.");
    m_session.beforeChange();
    // As in change(), both texts take their values in the same order, here the role before the
    // user.
    Statement(m_session.db,
              belongs ? "INSERT OR IGNORE INTO sys_member(role, user) VALUES(?, ?)" : "DELETE FROM sys_member WHERE role = ? AND user = ?")
        .bind(1, role)
        .bind(2, user)
        .step();
}

} // namespace engine
