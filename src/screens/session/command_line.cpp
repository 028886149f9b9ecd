#include "screens/session/command_line.h"

TCLOptions CLOptions;

namespace {

enum From { Both, Workstation };

struct Flag {
    const char* name;
    bool TCLOptions::*option;
    From from = Both;
};
constexpr Flag flags[] = {
    {"-AUTOLOGOUT", &TCLOptions::AutoLogout},
    {"-DOROAMING", &TCLOptions::DoRoaming},
    {"-CUSTOMIZE", &TCLOptions::Customize},
    {"-DOTRUSTED", &TCLOptions::DoTrusted, Workstation},
    {"--DEVELOPERMODE", &TCLOptions::DeveloperMode},
    {"--DOUPLOAD", &TCLOptions::DeveloperMode},
    {"--RELOAD", &TCLOptions::Reload},
    {"--EXPORTFERROW", &TCLOptions::ExportFerrow},
    {"--NOTRANS", &TCLOptions::NoTransactions},
    {"--CUSTOMLEM", &TCLOptions::CustomLabelEditMode},
    {"--FORCENOCITRIXUPDATES", &TCLOptions::ForceNoCitrixUpdates},
    {"--FORCENOUPDATES", &TCLOptions::ForceNoUpdates},
    {"--DEBUGCITRIX", &TCLOptions::DebugCitrix},
    {"--NOFRAME", &TCLOptions::NOFRAME},
    {"--SENDLOG", &TCLOptions::SENDLOG},
    {"--ONLYPRINTERRORS", &TCLOptions::NoProofPrint},
    {"--PROOFINGPREVIEW", &TCLOptions::ProofingPreview},
    {"--ENCRYPTPASSWORD", &TCLOptions::EncryptedPasswords},
    {"--MAKEBUILDMIN", &TCLOptions::MakeBuildMin},
    {"--AUTODEPLOYFROMBETA", &TCLOptions::AutoDeployFromBetaSite},
};

struct Value {
    const char* name;
    QString TCLOptions::*option;
    From from = Both;
};
constexpr Value values[] = {
    {"-USER", &TCLOptions::username, Workstation},
    {"-PASSWORD", &TCLOptions::password, Workstation},
    {"-DSN", &TCLOptions::dsn, Workstation},
    {"-TRUSTED", &TCLOptions::TrustedLogin, Workstation},
    {"-AUTOLOGIN", &TCLOptions::AutoLoginFileName, Workstation},
    {"-RWPATH", &TCLOptions::ForcedPath, Workstation},
    {"-ERRORSTO", &TCLOptions::MailErrorsTo},
    {"-DYNAMICS", &TCLOptions::DynamicsPath},
    {"--LOG", &TCLOptions::LogFileName},
    {"--TRANS", &TCLOptions::TransactionFileName},
    {"--SAPWD", &TCLOptions::SAPassword, Workstation},
    {"--PACKAGEUPDATERFILENAME", &TCLOptions::PackageUpdaterFilename},
    {"--QUERYTIMEOUT", &TCLOptions::QueryTimeout},
    {"--MD5", &TCLOptions::AlternateMD5Value},
};

} // namespace

void TCLOptions::Read(const QStringList& parameters, bool fromServer) {
    paramcount += int(parameters.size());
    for (const QString& parameter : parameters) {
        const QString name = parameter.section(u'=', 0, 0);
        const auto is = [&](const auto& option) {
            return name.compare(QLatin1String(option.name), Qt::CaseInsensitive) == 0 && !(fromServer && option.from == Workstation);
        };
        if (!parameter.contains(u'=')) {
            for (const Flag& flag : flags)
                if (is(flag)) this->*flag.option = true;
        } else {
            for (const Value& value : values)
                if (is(value)) this->*value.option = parameter.section(u'=', 1).trimmed();
        }
    }
}

QStringList SplitParameters(const QString& commandLine) {
    QStringList parameters;
    QString parameter;
    bool quoted = false;
    for (const QChar c : commandLine + u' ') {
        if (c == u'"') {
            quoted = !quoted;
        } else if (c.unicode() > 32 || quoted) {
            parameter += c;
        } else if (!parameter.isEmpty()) {
            parameters.append(parameter);
            parameter.clear();
        }
    }
    if (!parameter.isEmpty()) parameters.append(parameter.trimmed()); // a quote that nobody closed
    return parameters;
}
