#include "shell/help/error_report.h"

#include "controls/log_status.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/logs.h"
#include "platform/mail.h"
#include "screens/command_line.h"
#include "screens/form.h"
#include "screens/user.h"
#include "shell/help/error_description.h"
#include "shell/login/session.h"

#include <QApplication>
#include <QDir>
#include <QPainter>
#include <QRegularExpression>
#include <QSaveFile>
#include <QScreen>
#include <QStorageInfo>

namespace {

constexpr char closingRule[] = "---------------------------------------------------";

// The text grows section by section. A question that the server can't answer any more reads "Error".
class Report {
public:
    QString text;

    void section(const QString& title, const QStringList& lines) {
        text += QString(24, u'-') + u' ' + title + u' ' + QString(27, u'-') + QStringLiteral("\n\n") +
                lines.join(u'\n') + QStringLiteral("\n\n");
    }
    static QString fact(const QString& name, const QString& value) { return (name + u':').leftJustified(33) + value; }
    static QString answer(const QString& sql) {
        const QStringList all = answers(sql);
        return all.isEmpty() ? QString() : all.first();
    }
    static QStringList answers(const QString& sql) {
        const QuietErrors quiet;
        try {
            return db1.Query(sql).texts();
        } catch (const EAbort&) {
            return {QStringLiteral("Error")};
        }
    }
};

// Of the server and database; the user's own when nobody can tell their names any more.
QString reportFolder() {
    const QuietErrors quiet;
    try {
        if (db1.Active()) return GetReadWritePathConfigUserDSN(db1);
    } catch (const EAbort&) {
    }
    return GetReadWritePathUser();
}

QStringList basicInformation() {
    QStringList lines{Report::fact("Executable Name", QCoreApplication::applicationFilePath()),
                      Report::fact("Build", gCalvaneBuild),
                      Report::fact("Database Version", User.DataBaseVersion),
                      Report::fact("Server Command Line", TDeskTop::ServerCommandLine()),
                      {},
                      Report::fact("Data Source", User.DataSourceName),
                      Report::fact("Server Name", User.ServerName),
                      Report::fact("Database Name", User.DatabaseName),
                      Report::fact("Description", User.DSN_Description),
                      {},
                      Report::fact("User", User.ID),
                      Report::fact("Branch", User.branch_id)};
    for (const char* column :
         {"Branch_Name", "Address1", "Address2", "City", "StateCode", "PostalCode", "Phone", "Facsimile"})
        lines += Report::fact(QLatin1String(column),
                              Report::answer(QStringLiteral("SELECT %1 FROM CFG_BranchProfile WHERE BRANCH_ID = %2")
                                                 .arg(QLatin1String(column), QuotedStr(User.branch_id))));
    lines += {QString(), Report::fact("User Configuration Path", GetReadWritePathUser()),
              Report::fact("Database Information Path", reportFolder()), QString()};
    const auto yes = [](bool value) { return value ? QStringLiteral("True") : QStringLiteral("False"); };
    for (int slot = 1; slot <= TWindowQueue::MaxWindows; ++slot)
        if (const TBForm* form = g_wq.form(slot))
            lines +=
                QStringLiteral("G_WQ Window: %1 - %2 - \"%3\", Visible: %4, Enabled: %5, State: %6")
                    .arg(slot)
                    .arg(form->GetScreenID(), form->windowTitle(), yes(form->isVisible()), yes(form->isEnabled()),
                         form->isMinimized()   ? QStringLiteral("wsMinimized")
                         : form->isMaximized() ? QStringLiteral("wsMaximized")
                                               : QStringLiteral("wsNormal"));
    return lines;
}

QStringList processes() {
    QStringList lines;
    for (const RunningProcess& process : RunningProcesses())
        lines += process.name.leftJustified(40) + u' ' + process.folder;
    return lines;
}

QStringList systemInformation() {
    QStringList lines;
    for (const Fact& fact : SystemFacts()) lines += Report::fact(fact.name, fact.value);
    for (const QWidget* window : QApplication::topLevelWidgets())
        if (!window->windowTitle().isEmpty())
            lines +=
                QStringLiteral("Window: %1%2")
                    .arg(window->windowTitle().leftJustified(60),
                         window->isVisible() ? QStringLiteral("Visible: True ") : QStringLiteral("Visible: False"));
    return lines;
}

QStringList libraries() {
    QStringList files;
    QFile maps(QStringLiteral("/proc/self/maps"));
    if (!maps.open(QIODevice::ReadOnly)) return files;
    for (const QByteArray& line : maps.readAll().split('\n'))
        if (const QByteArray file = line.mid(line.indexOf('/')); line.contains('/') && file.contains(".so"))
            files += QString::fromUtf8(file);
    files.removeDuplicates();
    return files;
}

QStringList drives() {
    QStringList lines;
    for (const QStorageInfo& drive : QStorageInfo::mountedVolumes())
        lines += QStringLiteral("%1 = %2, %3 MB free%4")
                     .arg(drive.rootPath(), QString::fromLatin1(drive.fileSystemType()))
                     .arg(drive.bytesAvailable() / 1000000)
                     .arg(drive.isReadOnly() ? QStringLiteral(", read-only") : QString());
    return lines;
}

QStringList directories() {
    QStringList lines;
    for (const QString& folder : {GetReadOnlyPathApplication(), GetReadWritePathUser(), reportFolder()}) {
        lines += QStringLiteral("Directory of: ") + folder;
        for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
            lines += QStringLiteral("%1 Date/Time = %2, Size = %3%4")
                         .arg(entry.fileName(), DateTimeText(entry.lastModified()))
                         .arg(entry.size())
                         .arg(entry.isDir()        ? QStringLiteral(", Attributes = D")
                              : entry.isWritable() ? QString()
                                                   : QStringLiteral(", Attributes = R"));
        lines += QLatin1String(closingRule);
    }
    return lines;
}

QStringList serverInformation() {
    QStringList lines;
    for (const char* variable :
         {"@@CONNECTIONS", "@@CPU_BUSY",      "@@CURSOR_ROWS",     "@@DATEFIRST",     "@@DBTS",
          "@@ERROR",       "@@FETCH_STATUS",  "@@IDENTITY",        "@@IDLE",          "@@IO_BUSY",
          "@@LANGID",      "@@LANGUAGE",      "@@MAX_CONNECTIONS", "@@MAX_PRECISION", "@@MICROSOFTVERSION",
          "@@NESTLEVEL",   "@@PACK_RECEIVED", "@@PACK_SENT",       "@@PACKET_ERRORS", "@@PROCID",
          "@@REMSERVER",   "@@ROWCOUNT",      "@@SERVERNAME",      "@@SERVICENAME",   "@@SPID",
          "@@TEXTSIZE",    "@@TIMETICKS",     "@@TOTAL_ERRORS",    "@@TOTAL_READ",    "@@TOTAL_WRITE",
          "@@TRANCOUNT",   "@@VERSION"})
        lines += QString::fromLatin1(variable).leftJustified(19) + QStringLiteral("= ") +
                 Report::answer(QStringLiteral("SELECT ") + QLatin1String(variable));
    return lines;
}

QStringList parameters() {
    const auto yes = [](bool value) { return value ? QStringLiteral("True") : QStringLiteral("False"); };
    return {QStringLiteral("Calvane Information:"),
            QStringLiteral("CLOptions.ParamCount: %1").arg(CLOptions.paramcount),
            QStringLiteral("CLOptions.DeveloperMode: ") + yes(CLOptions.DeveloperMode),
            QStringLiteral("CLOptions.UserName: ") + CLOptions.username,
            QStringLiteral("CLOptions.Password: ********"),
            QStringLiteral("CLOptions.DSN: ") + CLOptions.dsn,
            QStringLiteral("CLOptions.Reload: ") + yes(CLOptions.Reload)};
}

QStringList configurationKeys() {
    static const QRegularExpression secret(QStringLiteral("password|pwd|secret|token|credential|(pin|key)$"),
                                           QRegularExpression::CaseInsensitiveOption);
    const QuietErrors quiet;
    QStringList lines;
    try {
        const ResultSet keys =
            db1.Query(QStringLiteral("SELECT ConfigKey, ValueString FROM QORSysConfig ORDER BY 1"));
        for (int row = 0; row < keys.rowCount(); ++row) {
            const QString key = keys.value(row, 0);
            QString value = keys.value(row, 1);
            if (secret.match(key.trimmed()).hasMatch() && !value.isEmpty()) value = QStringLiteral("********");
            if (key.endsWith(u"\\CommandLine", Qt::CaseInsensitive)) value = TDeskTop::ServerCommandLine();
            lines += QStringLiteral("ConfigKey: %1 = %2").arg(key, value);
        }
    } catch (const EAbort&) {
        lines += QStringLiteral("Error");
    }
    return lines;
}

// The program's own windows as they stand on the screen.
QString capture(const QString& folder) {
    QImage picture(QGuiApplication::primaryScreen()->virtualSize(), QImage::Format_RGB32);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->isVisible()) painter.drawPixmap(window->pos(), window->grab());
    painter.end();
    const QString file = folder + QStringLiteral("LASTSPR.JPG");
    return picture.save(file, "JPG", 80) ? file : QString();
}

// The log that goes along begins anew, so that the next report holds only what is new.
void rotateLog() {
    const QFileInfo log(CLOptions.LogFileName);
    const QString old = log.path() + QStringLiteral("/Calvane SQL Log.bak");
    EndLogs();
    QFile::remove(old);
    QFile::rename(log.filePath(), old);
    StartCommandLog(CLOptions.LogFileName);
}

void mail(const QString& title, SendReport send, const QStringList& files) {
    MailMessage message;
    const QString support =
        db1.Active() ? db1.ConfigString(QStringLiteral("Calvane\\System\\SupportEmailAddress")) : QString();
    message.to = {CLOptions.MailErrorsTo.isEmpty() ? support : CLOptions.MailErrorsTo};
    message.subject =
        QStringLiteral("Report Title: %1 (%2)")
            .arg(title,
                 Report::answer(QStringLiteral("SELECT Branch_Name FROM CFG_BranchProfile WHERE BRANCH_ID = ") +
                                QuotedStr(User.branch_id)));
    message.attachments = files;
    const QString written = QStringLiteral("The report has been written to\r\r%1").arg(files.value(0));
    if (message.to.first().isEmpty()) return inform(written);
    try {
        mailOut(message, send == SendReport::Now);
    } catch (const MailError& error) {
        showError(error.text + QStringLiteral("\r\r") + written);
    }
}

} // namespace

void BugReport(const QString& msg, SendReport send, const QStringList& exceptionInfo,
               const QStringList& userDescription) {
    QString title = msg;
    for (QChar& c : title)
        if (c < u' ' || c > u'~') c = u' ';
    const QString folder = reportFolder();
    const QString picture = capture(folder);

    QString written;
    {
        Tfrmlogstatus status;
        status.show();
        status.SetStatus(QStringLiteral("Collecting System Information"));
        Report report;
        if (!exceptionInfo.isEmpty()) report.section(QStringLiteral("Exception Information"), exceptionInfo);
        if (!userDescription.isEmpty()) report.section(QStringLiteral("User Error Description"), userDescription);
        report.section(QStringLiteral("Basic Information"), basicInformation());
        const QStringList log = InternalLog();
        report.section(QStringLiteral("Last 200 Lines of System Log"),
                       log.mid(qMax<qsizetype>(0, log.size() - 200 - exceptionInfo.size())));
        report.section(QStringLiteral("System Processes"), processes());
        report.section(QStringLiteral("System Information"), systemInformation());
        report.section(QStringLiteral("System SQL Log"), log);
        report.section(QStringLiteral("System Files"), libraries());
        report.section(QStringLiteral("Drive Information"), drives());
        report.section(QStringLiteral("Directory Information"), directories());
        status.SetStatus(QStringLiteral("Collecting SQL Server Information"));
        report.section(QStringLiteral("SQL Server Information"), serverInformation());
        report.section(QStringLiteral("Parameter Information"), parameters());
        report.section(QStringLiteral("Configuration Keys"), configurationKeys());
        report.text += QLatin1String(closingRule) + QStringLiteral("\n");

        status.SetStatus(QStringLiteral("Writing Information"));
        QSaveFile file(folder + QStringLiteral("LASTSPR.LOG"));
        if (!file.open(QIODevice::WriteOnly) || file.write(report.text.toUtf8()) < 0 ||
            !(file.flush() && file.commit()))
            return showError(QStringLiteral("The report cannot be written.\r\r%1").arg(file.errorString()));
        written = file.fileName();
    }
    if (send == SendReport::No || !User.MSOutlookAccessOK) return;
    const bool withLog = send == SendReport::Now && CLOptions.SENDLOG && !CLOptions.LogFileName.isEmpty();
    mail(title, send, {written, picture, withLog ? CLOptions.LogFileName : QString()});
    if (withLog) rotateLog();
}

void ErrorHandlerBugReport(const QStringList& messages) {
    BugReport(QStringLiteral("Error From ErrorHandlerBugReport"), SendReport::Show, messages,
              AskForErrorDescription());
}
