/*
 * Creates, changes and removes SQL Server logins along with the database user, its roles and,
 * where configured, a user in the back office on another server. Each function works through an
 * Administrator, which connects when it is constructed, except LetAdminister(), which uses the
 * caller's connection. Rights are changed only after asking for the present state, so that
 * granting or removing twice does no harm to the statements that follow.
 */
#include "admin/logins.h"

#include "admin/administrator.h"
#include "core/errors.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/login_modes.h"

namespace {

struct Administrator : TQORDatabase {
    Administrator() { ConnectAsAdministrator(*this); }

    bool has(const char* table, const QString& name) {
        return !Query(QString("SELECT name FROM %1 WHERE name = %2").arg(QLatin1String(table), QuotedStr(name))).isEmpty();
    }

    // Some offices pay and invoice on another server, where whoever administers this one is a user, too.
    void letIntoBackOffice(const QString& userID, bool may) {
        // Does nothing unless a server is named and the payroll type is DYN-QUEL, in any case of
        // letters. A name that already starts with a bracket is taken as it is; bracketing it
        // again would name a different server.
        const QString name = ExecuteCommand("SELECT DynamicsServerName FROM CFG_Configuration").trimmed();
        if (name.isEmpty() || db1.Config(Key::PayrollType).compare("DYN-QUEL", Qt::CaseInsensitive) != 0) return;
        const QString office = (name.startsWith(u'[') ? name : BracketedName(name)) + ".QUEL_DYNAMICS_MSTR.dbo.", user = QuotedStr(userID);
        Execute("SET ANSI_NULLS ON SET ANSI_WARNINGS ON"); // else no other server is asked
        const bool is = !Query(QString("SELECT Name FROM %1sysusers WHERE Name = %2").arg(office, user)).isEmpty();
        // Adds or drops the user only when the present state differs from the wanted one.
        if (is != may) Execute(QString("EXECUTE %1%2 %3").arg(office, QLatin1String(may ? "sp_adduser" : "sp_dropuser"), user));
        Execute("SET ANSI_NULLS OFF SET ANSI_WARNINGS OFF");
    }

    // The server takes no parameter there, and no log may hold the password.
    void executeWithPassword(const QString& before, const QString& userID, const QString& password, const QString& after) {
        // Under encrypted logins the server knows the encrypted form of a password, except for SA,
        // whose password goes as typed. The same rule applies to creating and altering, since both
        // come through here.
        const bool encrypts = LoginMode(db1) == TLoginMode::Encrypted && !IsSA(userID);
        // The password travels as a parameter, and the server itself quotes it into the command.
        // QUOTENAME() accepts at most 128 characters, which is the length of @Password.
        ExecuteWith(QString("DECLARE @Password nvarchar(128), @Command nvarchar(1000) SET @Password = ? "
                            "SET @Command = %1 + QUOTENAME(@Password, '''') + %2 EXECUTE (@Command)")
                        .arg(QuotedStr(before + BracketedName(userID) + " WITH PASSWORD = N"), QuotedStr(after)),
                    {encrypts ? EncryptPassword(password) : password});
    }
};

} // namespace

bool HasLogin(const QString& userID) { return Administrator().has("master..syslogins", userID); }

// Calls the procedure only if membership differs: with may set, a user who is already a member (1
// <> 1) is left alone.
static void setRole(TQORDatabase& server, const char* role, const QString& userID, bool may) {
    server.Execute(QString("IF IS_ROLEMEMBER('%1', %2) <> %3 EXECUTE %4 '%1', %2")
                       .arg(QLatin1String(role), QuotedStr(userID), may ? "1" : "0", may ? "sp_addrolemember" : "sp_droprolemember"));
}

void LetAdminister(TQORDatabase& server, const QString& userID, bool may) { setRole(server, "CALVANE_ADMINISTRATOR", userID, may); }

// The order matters: the database user needs the login, and the roles need the user. A login that
// exists keeps its password. False takes a role away, but a false entersBackOffice leaves an
// existing back office user in place.
void GiveLogin(const QString& userID, const QString& password, bool administers, bool pays, bool seesNumbers, bool entersBackOffice) {
    Administrator server;
    if (!server.has("master..syslogins", userID))
        server.executeWithPassword("CREATE LOGIN ", userID, password, ", DEFAULT_DATABASE = [master], CHECK_POLICY = OFF");
    if (!server.has("sysusers", userID))
        server.Execute(QString("CREATE USER %1 FOR LOGIN %1 WITH DEFAULT_SCHEMA = dbo EXECUTE sp_addrolemember 'CALVANE_USER', %2")
                           .arg(BracketedName(userID), QuotedStr(userID)));
    LetAdminister(server, userID, administers);
    setRole(server, "CALVANE_PAYROLL", userID, pays);
    setRole(server, "CALVANE_SSN", userID, seesNumbers);
    if (entersBackOffice) server.letIntoBackOffice(userID, true);
}

void TakeLogin(const QString& userID) {
    Administrator server;
    const QuietErrors quiet(server);
    const auto refused = [](const char* what, const ESQLError& why) { showError(QLatin1String(what) + QString("\r\r") + why.text); };
    try {
        // The database user goes first. If that fails, the function ends here and the login stays,
        // so the user is not left half removed.
        if (server.has("sysusers", userID)) server.Execute(QString("EXECUTE sp_dropuser ") + QuotedStr(userID));
    } catch (const ESQLError& error) {
        return refused("User access could not be removed", error);
    }
    try {
        server.letIntoBackOffice(userID, false);
    } catch (const ESQLError& error) { // his login goes all the same
        refused("User access to the back office could not be removed", error);
    }
    if (!server.has("master..syslogins", userID)) return;
    // The second result set lists the login's databases. As the user of this database is already
    // gone, any row left there means that the login is needed elsewhere, and it stays.
    const std::vector<ResultSet> about = server.QueryAll(QString("EXECUTE sp_helplogins ") + QuotedStr(userID)); // then its databases
    if (about.size() >= 2 && !about[1].isEmpty()) return;
    try {
        server.Execute(QString("EXECUTE sp_droplogin ") + QuotedStr(userID));
    } catch (const ESQLError& error) { // perhaps he is at work right now
        refused("User login was not removed", error);
    }
}

void SetLoginPassword(const QString& userID, const QString& password) {
    Administrator().executeWithPassword("ALTER LOGIN ", userID, password, ", CHECK_POLICY = OFF");
}
