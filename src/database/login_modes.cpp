/*
 * Translates login settings and opens further connections with the login of the session.
 * ConnectLikeSession follows the shared Trusted: when it is active, its server and database are
 * used, otherwise the login stored in db1.
 */
#include "database/login_modes.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"

#include <QCryptographicHash>

TTrustedLogin Trusted;

TLoginMode StringToLoginMode(const QString& text) {
    static const QStringList names{"SQL", "TRUSTED", "MIXED", "ENCRYPTED"};
    // An unknown text gives index -1 and so 0, which is Unknown; "MIXED" has index 2 and gives 3,
    // Mixed.
    return TLoginMode(names.indexOf(text.toUpper()) + 1);
}

TLoginMode LoginMode(TQORDatabase& database) { return StringToLoginMode(database.Config(Key::LoginMode)); }

QString EncryptPassword(const QString& password) {
    return QString::fromLatin1(QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Md5).toHex().toUpper());
}

void TTrustedLogin::ParseParameters(const QString& text) {
    // Without "=" the index is -1, and the text is taken from position 0, that is, whole.
    const QString items = text.mid(text.indexOf(u'=') + 1);
    FServer = items.section(u':', 0, 0);
    FDatabase = items.section(u':', 1, 1);
    FRole = items.section(u':', 2).trimmed();
}

void ConnectLikeSession(TQORDatabase& database) {
    if (Trusted.FActive) {
        database.ConnectTrusted(Trusted.FServer, database.FAppName);
        database.Execute(QString("USE ") + BracketedName(Trusted.FDatabase));
    } else {
        database.DSNConnect(db1.DataSource(), db1.UserName(), db1.Password());
    }
}
