#pragma once

#include <QString>

class TQORDatabase;

// The ways a user can log in, as the configuration key Security\LoginMode names them.
enum class TLoginMode { Unknown, SQL, Trusted, Mixed, Encrypted };
TLoginMode StringToLoginMode(const QString& text);
TLoginMode LoginMode(TQORDatabase& database);

inline bool IsSA(const QString& user) { // the server's own account, which needs no profile
    return user.trimmed().compare(u"SA", Qt::CaseInsensitive) == 0;
}

// What the server holds for a password when the mode is ENCRYPTED.
QString EncryptPassword(const QString& password);

// A login by the operating system's user: server:database:role, also behind a name and "=".
struct TTrustedLogin {
    QString FServer, FDatabase, FRole;
    bool FActive = false;

    void ParseParameters(const QString& text);
    bool ValidData() const { return !FServer.isEmpty() && !FDatabase.isEmpty() && !FRole.isEmpty(); }
    QString DSN() const { return FServer + " : " + FDatabase + " : " + FRole; }
};
extern TTrustedLogin Trusted;

void ConnectLikeSession(TQORDatabase& database); // one more connection of the user at work
