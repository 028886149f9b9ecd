/*
 * Carries a login from the command line or a dialog to a session that is set up, and falls back
 * when it fails. The credentials travel in a Who: ask() collects them, and relog() runs connect()
 * with its checks and then setUp(). A refusal is thrown as EAbort and ends in relog(), which
 * closes both connections and returns false. The global Trusted decides which kind of login is
 * made, so it has to be set before relog().
 */
#include "shell/login/session.h"

#include "controls/widgets/log_status.h"
#include "core/constants.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/server_errors.h"
#include "screens/session/command_line.h"
#include "screens/session/login_form.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "shell/login/auto_login.h"
#include "shell/login/group_login.h"
#include "shell/updates/update_client.h"

#include <QScreen>

namespace {

const QString number = "Informational Message 5011";

// Why a login was refused, in the words of the user's situation.
QString refusal(const QString& reason, bool byProfile, bool trustedOnly, bool encrypted, bool mistyped) {
    // The first situation that fits supplies the advice, and a trusted login comes before all
    // others. When none fits, the reason stands alone.
    QString text = "Unable to login to the database.\r\n\r\n";
    if (Trusted.FActive)
        text += "This username is not active in this database. \r\n\r\n"
                "Please contact your system adminstrator to correct \r\nthis domain login problem.";
    else if (byProfile)
        text += "This Calvane username is either inactive or does not exist in this database \r\n"
                "or you are attempting to connect as a trusted user, which is not permitted.";
    else if (trustedOnly)
        text += "This database allows trusted logins only via Windows Active Directory.\r\n\r\n"
                "Please conact your system administrator for assistance.";
    else if (mistyped)
        text += "Please check your username, password, and database connection\r\n"
                "to make sure that they are correct.";
    text = text.trimmed() + QString("\r\n\rError:  %1\r\r").arg(reason);
    if (encrypted) text += "The login password is being encrypted.\r\r";
    return text + number;
}

// A type of its own lets relog() tell a missing profile from other refusals, while the same
// handler still catches it.
struct ProfileRefused : EAbort {
    explicit ProfileRefused(const QString& user)
        : EAbort(Trusted.FActive ? user + " has no active profile" : "Trusted user names are not allowed") {}
};

} // namespace

TDeskTop::TDeskTop() : unlockDB_(std::make_unique<TQORDatabase>()) {
    unlockDB_->FDisplayErrors = false; // nobody has asked for what it does
}
TDeskTop::~TDeskTop() = default;

void TDeskTop::tell(const QString& status) {
    if (!status_) {
        status_ = std::make_unique<Tfrmlogstatus>();
        status_->move(status_->screen()->availableGeometry().center() - status_->rect().center());
        status_->show();
    }
    status_->SetStatus(status);
}

bool TDeskTop::Login() {
    applyOptions();
    if (LeaveToInstaller()) return false;
    saPassword_ = CLOptions.SAPassword;
    if (!CLOptions.TrustedLogin.isEmpty()) {
        Trusted.ParseParameters(CLOptions.TrustedLogin);
        // Incomplete data switches the trusted login off, and the ordinary credentials are used
        // instead.
        Trusted.FActive = Trusted.ValidData();
    }
    Who who{CLOptions.username, CLOptions.password, CLOptions.dsn};
    // One missing part is enough to bring up the dialog. When all three are given there is no
    // dialog, and a failure ends the login.
    if (!Trusted.FActive && (who.user.isEmpty() || who.password.isEmpty() || who.dataSource.isEmpty())) return ask(who, false);
    return relog(who);
}

// Shows the dialog until a login works or the user gives up.
bool TDeskTop::ask(Who& who, bool swappingDatabase) {
    // The choice of a group is offered once; it isn't repeated like the dialog below.
    if (CLOptions.DoTrusted || (swappingDatabase && Trusted.FActive)) return askGroup(who) && relog(who);
    TLoginForm form(gCalvaneBuild, "17", "Calvane Quova");
    form.SetEncryptPasswords(encryptedPasswords_);
    if (!who.user.isEmpty()) form.SetUserName(who.user);
    if (!who.password.isEmpty()) form.SetPassword(who.password);
    if (!who.dataSource.isEmpty()) form.SetDataSource(who.dataSource);
    if (!firstLogin_) form.FocusUser();
    while (form.exec() == QDialog::Accepted) {
        encryptedPasswords_ = form.EncryptPasswords();
        who = {form.UserName(), form.Password(), form.DataSource(), form.Synchronize(), true};
        form.hide();
        if (relog(who)) return true;
        // relog() closes db1 after a refusal, but leaves it open when setUp() returns false. An
        // open db1 therefore means that another password wouldn't help.
        if (db1.Active()) return false; // the login was right, but this session may not go on
        form.FocusPassword();
    }
    return false;
}

bool TDeskTop::askGroup(Who& who) {
    const QString connection = ChooseLoginGroup(SystemGroups());
    Trusted.ParseParameters(connection);
    Trusted.FActive = Trusted.ValidData();
    // Name, password and data source stay empty here; connect() fills them in once the server has
    // accepted the user.
    who = {.synchronize = true};
    if (Trusted.FActive) return true;
    showError(QString("Unable to connect with trusted login.\r\rServer:  \"%1\"\rDatabase:  \"%2\"\r"
                      "Role:  \"%3\"\rwere read from the group information data:\r\"%4\"\r\rUser: \"%5\"\r\r")
                  .arg(Trusted.FServer, Trusted.FDatabase, Trusted.FRole, connection, NetworkUserName()));
    return false;
}

// Works on its own copy, because connect() replaces the name and may encrypt the password.
bool TDeskTop::relog(Who who) {
    const WaitCursor wait;
    tell("Logging in to database");
    struct Close { // the status window goes, whatever way this ends
        std::unique_ptr<Tfrmlogstatus>& status;
        ~Close() { status.reset(); }
    } close{status_};

    try {
        connect(who);
    } catch (const EAbort& refused) {
        const bool byProfile = dynamic_cast<const ProfileRefused*>(&refused);
        constexpr int LoginFailed = 18456;
        // Only a login refused by the server costs the remembered password; an unreachable server
        // leaves it alone. Typed credentials say nothing about the file, so they don't touch it
        // either.
        if (!who.typed && db1.lastErrors.value(0).Number == LoginFailed) ForgetAutoLogin();
        const bool mistyped = !IsOfDatabase(db1.lastErrors.value(0));
        const QuietErrors quiet;
        bool trustedOnly = false, isTold = false;
        // The answers only choose the wording. What can't be answered stays false, and the refusal
        // is still shown.
        try {
            trustedOnly = LoginMode(db1) == TLoginMode::Trusted && !IsSA(who.user);
            isTold = db1.Active() && tellsHalfUpdate();
        } catch (const EAbort&) { // a damaged database answers neither
        }
        status_.reset();
        if (!isTold) inform(refusal(refused.text, byProfile, trustedOnly, encryptedPasswords_, mistyped));
        restartDBs();
        return false;
    }
    try {
        return setUp(who);
    } catch (const EAbort&) { // the user has been told
        restartDBs();
        return false;
    }
}

void TDeskTop::connect(Who& who) {
    // Set before the first attempt, because from here on the earlier session can't be relied on,
    // even if connecting fails.
    connectedAnew_ = true;
    const QuietErrors quiet;
    db1.FAppName = QString("Calvane Workstation:") + gCalvaneBuild;
    unlockDB_->FAppName = QString("UL:Calvane Workstation:") + gCalvaneBuild;
    unlockDB_->FRunClientConnect = false;
    if (Trusted.FActive) {
        db1.ConnectTrusted(Trusted.FServer, db1.FAppName);
        // Comes before the role, since the procedure is looked up in the database in use.
        db1.Execute(QString("USE ") + BracketedName(Trusted.FDatabase));
        db1.ExecuteWith("EXECUTE SECURITY_APPLY_ROLE ?", {Trusted.FRole});
        who.user = db1.UserName().toUpper();
        who.password = "(TRUSTED)";
        who.dataSource = Trusted.DSN();
    } else {
        // A password that wasn't typed is passed as it is; LoginAsNewUser() counts on this when it
        // returns to the old session.
        if (encryptedPasswords_ && who.typed && !IsSA(who.user)) who.password = EncryptPassword(who.password);
        db1.DSNConnect(who.dataSource, who.user, who.password);
        who.user = db1.UserName();
    }
    // Has to run before the next line. That line sets encryptedPasswords_ in an encrypted
    // database, and the check for an unencrypted password could then no longer fail.
    checkLoginMode(who);
    encryptedPasswords_ |= LoginMode(db1) == TLoginMode::Encrypted; // SA may come in without
    checkProfile(who);
    unlockDB_->SetActive(false); // it follows once it has something to do
}

void TDeskTop::checkLoginMode(const Who& who) const {
    // Whoever can correct that key always gets in.
    if (IsSA(who.user) || db1.DoesTableRowExist("CFG_UserProfile", QString("IsAdministrator = 1 AND User_ID = ") + QuotedStr(who.user)))
        return;
    const TLoginMode mode = LoginMode(db1);
    // Always throws, so nothing after a call to it is reached.
    const auto refuse = [](const QString& what) {
        const QString key = db1.Config(Key::LoginMode).trimmed().toUpper();
        throw EAbort(QString("%1 Security\\LoginMode config key [%2] - Login not allowed.").arg(what, key));
    };
    if (mode == TLoginMode::Unknown) refuse("Invalid");
    if ((mode == TLoginMode::SQL && Trusted.FActive) || (mode == TLoginMode::Trusted && !Trusted.FActive)) refuse("Invalid login mode for");
    if (mode == TLoginMode::Encrypted && !encryptedPasswords_) throw EAbort("This database requires encrypted passwords");
}

void TDeskTop::checkProfile(const Who& who) const {
    // Only SA is excused here. An administrator passes any login mode but still needs an active
    // profile.
    if (IsSA(who.user)) return;
    if (!db1.DoesTableRowExist("CFG_UserProfile", QString("USER_ID = %1 AND active = 1").arg(QuotedStr(who.user))))
        throw ProfileRefused(who.user);
}

void TDeskTop::restartDBs() {
    db1.SetActive(false);
    unlockDB_->SetActive(false);
}

// Cancelling at once leaves the old session untouched and returns true. After a failed attempt the
// old login is made again, and its success is the result.
bool TDeskTop::LoginAsNewUser() {
    const Who before{User.ID, User.Password, User.DataSourceName};
    const TTrustedLogin group = Trusted;
    connectedAnew_ = false;
    Who who;
    if (ask(who, true)) return true;
    // askGroup() may have overwritten it, and relog() reads it to choose the way back.
    Trusted = group;
    return !connectedAnew_ || relog(before);
}

TQORDatabase& TDeskTop::UnLockDB() {
    unlockDB_->RememberPassword(User.Password); // he may have changed it
    // connect() and restartDBs() close this connection, so the first use afterwards opens it for
    // the current session.
    if (!unlockDB_->Active()) ConnectLikeSession(*unlockDB_);
    return *unlockDB_;
}

bool TDeskTop::ReadAgain() {
    // Keeps the connection and repeats only the set-up. The status window is closed by hand, as
    // the guard in relog() isn't at work here.
    const bool goesOn = setUp({User.ID, User.Password, User.DataSourceName, true});
    status_.reset();
    return goesOn;
}
