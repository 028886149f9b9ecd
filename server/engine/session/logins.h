#pragma once

#include <optional>
#include <string>

namespace engine {

class ServerSession;

// The logins of the server and the users of its database, with salted and hashed passwords.
class Logins {
public:
    explicit Logins(ServerSession& session) : m_session(session) {}

    void add(const std::string& login, const std::string& password);
    void change(const std::string& login, const std::optional<std::string>& password, const std::optional<std::string>& old,
                const std::string& state = {});
    void administrator(const std::string& login, bool on);
    void drop(const std::string& login);
    void addUser(const std::string& login, const std::string& user, const std::string& role);
    void dropUser(const std::string& user);

private:
    void checkAdministrator() const;
    bool exists(const std::string& login) const;
    ServerSession& m_session;
};

} // namespace engine
