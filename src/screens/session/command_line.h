#pragma once

#include <QString>
#include <QStringList>

// What the command line asks for. An administrator can also give options to every workstation, by a configuration
// key; those that concern the login count only when they come from the workstation itself.
class TCLOptions {
public:
    QString username, password, dsn; // all three: no login dialog
    QString TrustedLogin;            // server:database:role
    QString AutoLoginFileName;
    QString ForcedPath; // holds the user's files
    QString MailErrorsTo;
    QString DynamicsPath;
    QString LogFileName, TransactionFileName;
    QString SAPassword;
    QString PackageUpdaterFilename;
    QString AlternateMD5Value;
    QString QueryTimeout;

    bool DoTrusted = false; // choose a login group
    bool AutoLogout = false;
    bool DoRoaming = false;
    bool Customize = false; // captions of all screens can be changed
    bool DeveloperMode = false;
    bool Reload = false;
    bool ExportFerrow = false;
    bool NoTransactions = false;
    bool CustomLabelEditMode = false;
    bool ForceNoUpdates = false, ForceNoCitrixUpdates = false;
    bool DebugCitrix = false;
    bool NOFRAME = false;
    bool SENDLOG = false;
    bool NoProofPrint = false;
    bool ProofingPreview = false; // offers what only the makers and the back office need of time slips
    bool EncryptedPasswords = false;
    bool MakeBuildMin = false;
    bool AutoDeployFromBetaSite = false;

    int paramcount = 0;

    void Read(const QStringList& parameters, bool fromServer = false); // unknown ones are ignored
    bool Unattended() const { return !PackageUpdaterFilename.isEmpty() || AutoDeployFromBetaSite; }
};

extern TCLOptions CLOptions;

// Blanks separate parameters; quotes hold together what has blanks inside, and are dropped.
QStringList SplitParameters(const QString& commandLine);
