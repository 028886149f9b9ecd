/*
 * Takes a login whose database is connected through what must be known before the first screen
 * opens. setUp() leads: it turns away a half-updated database, fills the globals Settings,
 * CLOptions, User and QORSecurityManager, and then brings the workstation's files and code tables
 * up to date. administerOnly() is its side branch for SA, which does a short form of the same work
 * and ends the login. The order counts, since later steps read what earlier ones have put into
 * those globals.
 */
#include "core/local_settings.h"
#include "database/configuration.h"
#include "shell/login/session.h"

#include "controls/captions/screen_labels.h"
#include "controls/widgets/log_status.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "core/text.h"
#include "database/data_sources.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "database/outside_services.h"
#include "database/read_together.h"
#include "database/screen_rows.h"
#include "papers/values/record_values.h"
#include "platform/mail_account.h"
#include "screens/openers.h"
#include "screens/session/command_line.h"
#include "screens/session/field_session.h"
#include "screens/session/security.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "shell/login/roaming.h"
#include "shell/login/synchronize.h"
#include "shell/updates/update_client.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>

static const QString versionQuestion = "SELECT BuildVersionSQL FROM CFG_CONFIGURATION";

// office.sql marks the version until its last line has run.
bool TDeskTop::tellsHalfUpdate() {
    // The mark is a suffix: a version that reads "5 begun" stops the login, a plain "5" lets it go
    // on.
    if (!db1.ExecuteCommand(versionQuestion).endsWith(" begun")) return false;
    status_.reset();
    inform("This database is being brought up to date, or that has stopped halfway.\r\n\r\n"
           "Please try again in a few minutes. If this message stays, your system\r\n"
           "administrator has to run the database's update again.");
    return true;
}

// An unattended deployment, or a server whose SA has no profile here, only needs the administration desk.
bool TDeskTop::administerOnly() {
    if (!CLOptions.Unattended()) {
        if (db1.DoesTableRowExist("CFG_UserProfile", "USER_ID = 'SA' AND Active = 1")) return false;
        status_.reset();
        // Declining returns true as well: to setUp() that means the login is over, whether or not
        // the desk was opened.
        if (!confirm("The SA account does not exist or is not active in Calvane.\r\n\r\n"
                     "Would you like to administer Calvane now?"))
            return true;
    }
    // setUp() returns right after this, so the steps that the desk needs are done here. The
    // version has to be read before synchronising, which stores it as part of the files' origin.
    readDataSource();
    SynchronizeWorkstation(db1, [this](const QString& status, int percent) { progress(status, percent); });
    ReadScreenIDs();
    PrepareFields();
    // User.ReadSettings() isn't reached on this way, so the right is set here.
    User.IsAdministrator = true;
    status_.reset();
    OpenScreen({.screen = "ADMINISTRATION"});
    return true;
}

void TDeskTop::progress(const QString& status, int percent) {
    tell(status);
    // SynchronizeWorkstation() begins with 2 percent, and that first report sets the gauge up; its
    // later ones, 54 or 60, just move it.
    if (percent <= 2) status_->InitializeGauge(100);
    status_->SetProgress(percent);
}

// Errors are shown where they happen, and end the login.
bool TDeskTop::setUp(const Who& who) {
    firstLogin_ = false;
    tell("Setting up Calvane");
    ReadTogether together;
    together.Expect({SessionSettings::productQuestion, TQORSecurityManager::question, versionQuestion, screenIDsQuestion});
    // Comes before the settings and the profile are read, as their tables may be half changed. The
    // user has had his message, so EAbort carries none.
    if (tellsHalfUpdate()) throw EAbort();
    GetTempBuddySystemInfo();
    Settings.Read();
    if (UpdateCalvane(true, db1)) return false;
    CLOptions.SAPassword = IsSA(who.user) ? who.password : saPassword_; // what one has typed isn't for the next user
    User.ID = who.user.trimmed();
    User.Password = who.password;
    User.DataSourceName = who.dataSource.trimmed();
    // readDataSource() in there uses User.DataSourceName, so User has to be filled in by now.
    if (IsSA(who.user) && administerOnly()) return false;
    readServerCommandLine();

    tell("Reading Calvane user profile settings");
    User.ReadSettings(db1);
    const QString& mail = User.InternetSMTPEmail;
    setMailUser(User.ID, mail.isEmpty() ? QString() : User.Name + " <" + mail + u'>');
    QORSecurityManager.Initialize();
    readLabels();
    User.MSWordAccessOK = QORSecurityManager.HasObjectSecurity("MSWORD");
    User.MSOutlookAccessOK = QORSecurityManager.HasObjectSecurity("OUTLOOK");
    readDataSource();

    tell("Reading Calvane workstation settings");
    if (CLOptions.DoRoaming) FetchRoamingSettings();
    QDir().mkpath(OwnTemplates());
    const QString links = "elinks.ini", ownLinks = GetReadWritePathUser() + links;
    // The copy is made only where the user has no such file yet, so that his own entries outlive
    // later logins.
    if (!QFile::exists(FindFile(ownLinks)) && QFile::copy(FindFile(GetReadOnlyPathApplication() + links), ownLinks))
        QFile::setPermissions(ownLinks, QFile::ReadOwner | QFile::WriteOwner); // not those of the program's file: it gets his searches
    for (const char* old : {"Favorite Reports", "HTMLHelp"}) TIniFile(WorkIniFile()).EraseSection(old); // kept elsewhere now
    // If the first value can't be saved, the second isn't tried, and one message covers both.
    if (!StoreLocalConfig(Local::LastUser, User.ID.toUpper()) || !StoreLocalConfig(Local::LastDataSource, User.DataSourceName))
        TellUnwritable(WorkIniFile(), "The settings file can't be saved.");

    const auto show = [this](const QString& status, int percent) { progress(status, percent); };
    // A synchronisation that was asked for comes first. GetIOTables() then finds files with the
    // present origin and can simply read them.
    if (who.synchronize) SynchronizeWorkstation(db1, show);
    tell("Loading local workstation configuration");
    GetIOTables(db1, show);
    ReadScreenIDs();
    PrepareFields();
    UsualQuestions::Recall();
    LogCmd("End of Login process");
    return true;
}

// From the workstation's command line, and again with the server's.
void TDeskTop::applyOptions() {
    DebugCitrix = CLOptions.DebugCitrix;
    // Or-ed, so that the server's command line can switch this on but not off again. DebugCitrix
    // and FNoTransactions take the latest value instead.
    encryptedPasswords_ |= CLOptions.EncryptedPasswords;
    if (!CLOptions.LogFileName.isEmpty()) StartCommandLog(CLOptions.LogFileName);
    if (!CLOptions.TransactionFileName.isEmpty()) StartTransactionLog(CLOptions.TransactionFileName);
    // Zero leaves both timeouts as they are, a negative number such as -5 becomes 0, and 30 is
    // taken as 30.
    if (const int seconds = QORStrToInt(CLOptions.QueryTimeout); seconds != 0)
        db1.FQueryTimeout = unlockDB_->FQueryTimeout = qMax(0, seconds);
    db1.FNoTransactions = unlockDB_->FNoTransactions = CLOptions.NoTransactions;
}

void TDeskTop::readServerCommandLine() {
    const QString text = db1.Config(Key::CommandLine);
    CLOptions.Read(SplitParameters(text), true);
    applyOptions();
    // CLOptions has read the full text above; the copy that is kept and logged gets the password
    // masked. The quoted form is tried first, because \S* would stop at a blank: --SAPWD="a b"
    // becomes --SAPWD=*** as a whole.
    static const QRegularExpression secret("(--SAPWD=)(\"[^\"]*\"|\\S*)", QRegularExpression::CaseInsensitiveOption);
    serverCommandLine_ = QString(text).replace(secret, "\\1***");
    LogCmd(QString("Using Server Command Line: ") + serverCommandLine_);
}

// The captions of the user's label group. While an administrator assigns or tests labels, his choice of a group stays.
void TDeskTop::readLabels() {
    if (LabelList().Assigning()) return;
    if (LabelList().StaysForTesting) return LabelList().ReadQORScreenLabels();
    // A group counts only if at least one label belongs to it. Otherwise the name is set empty,
    // which also clears the group of the user before.
    const bool any =
        !User.LabelGroup.isEmpty() &&
        !db1.Query(QString("SELECT DISTINCT LabelGroup FROM QORScreenLabels WHERE LabelGroup = ") + QuotedStr(User.LabelGroup)).isEmpty();
    LabelList().SetGroupName(any ? User.LabelGroup : QString());
    LabelList().ReadQORScreenLabels();
    if (CLOptions.Customize) LabelList().ChangeLabels(true);
}

// Has to run before isOld() or writeOrigin(), which compare and store User.DataBaseVersion. With
// Trusted active, server and database are named from it and not from the connection, and a role
// "clerk" is described as "trusted:clerk".
void TDeskTop::readDataSource() {
    User.DataBaseVersion = db1.ExecuteCommand(versionQuestion);
    User.ServerName = Trusted.FActive ? Trusted.FServer : db1.ServerName();
    User.DatabaseName = Trusted.FActive ? Trusted.FDatabase : db1.DatabaseName();
    User.DSN_Description = Trusted.FActive ? QString("trusted:") + Trusted.FRole : DataSourceDescription(User.DataSourceName);
}
