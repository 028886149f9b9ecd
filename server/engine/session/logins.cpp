/*
 * Keeps the rows of sys_login and sys_user, which say who may enter the server and as which user
 * of the database. The checks stand before beforeChange and the write that follows it, so that a
 * request refused by them opens no write transaction. A SELECT that is still open when its answer
 * is known is reset before the change begins. Membership in a role is handed on to Permissions,
 * which keeps sys_member.
 */
#include "engine/session/logins.h"

#include "engine/errors.h"
#include "engine/functions/functions.h"
#include "engine/session/permissions.h"
#include "engine/session/session.h"

namespace engine {

// Who may enter is the administrators' business.
void Logins::checkAdministrator() const {
    // A trusted session passes without a look at the table, because its login name comes from the
    // operating system and needs no row there. For the others a missing row counts like a row
    // without the mark.
    if (m_session.trusted) return;
    Statement own(m_session.db, "SELECT administrator FROM sys_login WHERE name = ?");
    if (!own.bind(1, m_session.facts.login).step() || !own.integer(0))
        throw failure(15247, "User does not have permission to perform this action.");
}

bool Logins::exists(const std::string& login) const {
    Statement found(m_session.db, "SELECT 1 FROM sys_login WHERE name = ?");
    return found.bind(1, login).step();
}

void Logins::add(const std::string& login, const std::string& password) {
    checkAdministrator();
    if (login.empty()) throw failure(15006, "'" + login + "' is not a valid name because it contains invalid characters.");
    if (exists(login)) throw failure(15025, "The server principal '" + login + "' already exists.");
    m_session.beforeChange();
    // A new login starts without the administrator's mark; only administrator() sets it later. The
    // password goes through hashedPassword before it is bound, so the table doesn't get the plain
    // text.
    Statement(m_session.db, "INSERT INTO sys_login(name, password, administrator) VALUES(?, ?, 0)")
        .bind(1, login)
        .bind(2, hashedPassword(password))
        .step();
}

void Logins::change(const std::string& login, const std::optional<std::string>& password, const std::optional<std::string>& old,
                    const std::string& state) {
    if (!exists(login))
        throw failure(15151, "Cannot alter the login '" + login + "', because it does not exist or you do not have permission.");
    // State and password are two independent halves, and one call may bring both. "DISABLE" writes
    // 1, any other text that isn't empty writes 0, and an empty one leaves the column alone.
    if (!state.empty()) {
        checkAdministrator();
        m_session.beforeChange();
        Statement(m_session.db, "UPDATE sys_login SET disabled = ? WHERE name = ?").bind(1, state == "DISABLE").bind(2, login).step();
    }
    if (!password) return;
    // Only an administrator may set a password without the old one.
    Statement found(m_session.db, "SELECT password FROM sys_login WHERE name = ?");
    found.bind(1, login).step();
    if (!old)
        checkAdministrator();
    else if (!passwordMatches(*old, found.text(0)))
        throw failure(15211, "Old (current) password incorrect for user. The password was not changed.");
    // This ends the read before beforeChange may issue BEGIN IMMEDIATE. In WAL mode a connection
    // that still reads an older state can't become the writer.
    found.reset();
    m_session.beforeChange();
    Statement(m_session.db, "UPDATE sys_login SET password = ? WHERE name = ?").bind(1, hashedPassword(*password)).bind(2, login).step();
}

void Logins::administrator(const std::string& login, bool on) {
    checkAdministrator();
    m_session.beforeChange();
    Statement(m_session.db, "UPDATE sys_login SET administrator = ? WHERE name = ?").bind(1, on).bind(2, login).step();
}

void Logins::drop(const std::string& login) {
    checkAdministrator();
    if (!exists(login))
        throw failure(15151, "Cannot drop the login '" + login +
                                 "', because it does not exist or you do not have "
                                 "permission.");
    m_session.beforeChange();
    Statement(m_session.db, "DELETE FROM sys_login WHERE name = ?").bind(1, login).step();
}

void Logins::addUser(const std::string& login, const std::string& user, const std::string& role) {
    checkAdministrator();
    if (!exists(login)) throw failure(15007, "'" + login + "' is not a valid login or you do not have permission.");
    // One query finds both a taken user name and a login that has a user already. checkLogin() of
    // the session reads just one row by login, so a login must not lead to two users.
    Statement found(m_session.db, "SELECT 1 FROM sys_user WHERE name = ? OR login = ?");
    if (found.bind(1, user).bind(2, login).step())
        throw failure(15023, "User, group, or role '" + user + "' already exists in the current database.");
    found.reset();
    m_session.beforeChange();
    Statement(m_session.db, "INSERT INTO sys_user(name, login) VALUES(?, ?)").bind(1, user).bind(2, login).step();
    // setMember checks for the owner itself and calls beforeChange again, which does nothing once
    // the transaction has begun.
    if (!role.empty()) Permissions(m_session).setMember(role, user, true);
}

void Logins::dropUser(const std::string& user) {
    checkAdministrator();
    Statement found(m_session.db, "SELECT 1 FROM sys_user WHERE name = ?");
    if (!found.bind(1, user).step())
        throw failure(15151, "Cannot drop the user '" + user +
                                 "', because it does not exist or you do not have "
                                 "permission.");
    found.reset();
    m_session.beforeChange();
    Statement(m_session.db, "DELETE FROM sys_user WHERE name = ?").bind(1, user).step();
    // The memberships go too, or a later user of the same name would inherit the roles of this
    // one.
    Statement(m_session.db, "DELETE FROM sys_member WHERE user = ?").bind(1, user).step();
}

} // namespace engine
