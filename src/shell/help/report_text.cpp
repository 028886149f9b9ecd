/*
 * Builds the text of an error report out of titled sections. ReportText() puts what the caller
 * passes in first, then the basic facts and the log's tail, then a table of further sections in a
 * fixed order, each made by a function that returns lines. Queries go through ServerAnswer(),
 * rowsOf() or a similar try block, where EAbort becomes the word "Error", so that a failed query
 * doesn't cost the sections after it. Passwords and values under keys that look secret are
 * replaced with asterisks.
 */
#include "shell/help/report_text.h"

#include "controls/captions/screen_labels.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/logs.h"
#include "screens/forms/form.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "shell/login/session.h"

#include <QApplication>
#include <QDir>
#include <QRegularExpression>
#include <QStorageInfo>

// The database's folder while there is a connection and its path can be had; in other cases,
// EAbort included, the user's folder.
QString ReportFolder() {
    const QuietErrors quiet;
    try {
        if (db1.Active()) return GetReadWritePathConfigUserDSN(db1);
    } catch (const EAbort&) {
    }
    return GetReadWritePathUser();
}

// Gives "Error" in place of a value, so a caller can put the answer straight into a line.
QString ServerAnswer(const QString& sql) {
    const QuietErrors quiet;
    try {
        return db1.ExecuteCommand(sql);
    } catch (const EAbort&) {
        return "Error";
    }
}

namespace {

constexpr char closingRule[] = "---------------------------------------------------";

QString trueOrFalse(bool value) { return value ? "True" : "False"; }
// Values begin in column 34: "User:" is filled up with 28 blanks. A longer name isn't cut, it only
// pushes its value to the right.
QString fact(const QString& name, const QString& value) { return (name + u':').leftJustified(33) + value; }

QStringList basicInformation() {
    QStringList lines{fact("Executable Name", QCoreApplication::applicationFilePath()),
                      fact("Build", gCalvaneBuild),
                      fact("Database Version", User.DataBaseVersion),
                      fact("Server Command Line", TDeskTop::ServerCommandLine()),
                      {},
                      fact("Data Source", User.DataSourceName),
                      fact("Server Name", User.ServerName),
                      fact("Database Name", User.DatabaseName),
                      fact("Description", User.DSN_Description),
                      {},
                      fact("User", User.ID),
                      fact("Branch", User.branch_id)};
    static constexpr std::pair<const char*, const char*> ofBranch[] = {
        {"Branch Name", "Branch_Name"}, {"Branch Address1", "Address1"}, {"Branch Address2", "Address2"}, {"Branch City", "City"},
        {"Branch State", "StateCode"},  {"Branch Postal", "PostalCode"}, {"Branch Phone", "Phone"},       {"Branch Fax", "Facsimile"},
    };
    // Each column is asked for by itself, so one that fails spoils only its own line.
    for (const auto& [name, column] : ofBranch)
        lines += fact(
            QLatin1String(name),
            ServerAnswer(
                QString("SELECT %1 FROM CFG_BranchProfile WHERE BRANCH_ID = %2").arg(QLatin1String(column), QuotedStr(User.branch_id))));
    lines +=
        {QString(), fact("User Configuration Path", GetReadWritePathUser()), fact("Database Information Path", ReportFolder()), QString()};
    const auto& [server, odbc, driver] = db1.ConnectedVersions();
    lines += {fact("SQL Server Version", server), fact("ODBC Version", odbc), fact("SQL Server ODBC Driver Version", driver), QString()};
    // Slots count from 1 and may be empty. The slot number goes in first, then one arg() call
    // fills in the other five, so a "%4" in a window's title isn't replaced. Minimized is tested
    // before maximized because a window can be both.
    for (int slot = 1; slot <= TWindowQueue::MaxWindows; ++slot)
        if (const TBForm* form = g_wq.form(slot))
            lines += QString("G_WQ Window: %1 - %2 - \"%3\", Visible: %4, Enabled: %5, State: %6")
                         .arg(slot)
                         .arg(form->GetScreenID(), form->windowTitle(), trueOrFalse(form->isVisible()), trueOrFalse(form->isEnabled()),
                              form->isMinimized()   ? "wsMinimized"
                              : form->isMaximized() ? "wsMaximized"
                                                    : "wsNormal");
    return lines;
}

QStringList processes() {
    QStringList lines{QString("Process").leftJustified(40) + " Location"};
    for (const RunningProcess& process : RunningProcesses()) lines += process.name.leftJustified(40) + u' ' + process.folder;
    return lines;
}

QStringList systemInformation() {
    QStringList lines;
    for (const Fact& each : SystemFacts()) lines += fact(each.name, each.value);
    // The blank after True makes it as wide as False, which keeps the next column in line.
    const auto flag = [](const char* name, bool value) { return QLatin1String(name) + (value ? "True " : "False"); };
    for (const QWidget* window : QApplication::topLevelWidgets())
        if (!window->windowTitle().isEmpty())
            lines += QString("Window: ") + window->windowTitle().leftJustified(60) + flag("Visible: ", window->isVisible()) +
                     flag(" Enabled: ", window->isEnabled()) + flag(" Iconic: ", window->isMinimized());
    return lines;
}

QStringList libraries() {
    QStringList files;
    // Linux lists here what is mapped into the process; where the file can't be opened the section
    // stays empty.
    QFile maps("/proc/self/maps");
    if (!maps.open(QIODevice::ReadOnly)) return files;
    // Read at once because files in /proc give their size as zero, so a loop on atEnd() would stop
    // before the first line. The path starts at the first slash: a line ending in "42
    // /usr/lib/libc.so.6" gives "/usr/lib/libc.so.6".
    for (const QByteArray& line : maps.readAll().split('\n'))
        if (const QByteArray file = line.mid(line.indexOf('/')); line.contains('/') && file.contains(".so"))
            files += QString::fromUtf8(file);
    // A library is usually mapped in several pieces, with a line for each.
    files.removeDuplicates();
    return files;
}

QStringList drives() {
    QStringList lines;
    // Counts in decimal megabytes: 5,368,709,120 bytes are shown as 5368 MB free.
    for (const QStorageInfo& drive : QStorageInfo::mountedVolumes())
        lines += QString("%1 = %2, %3 MB free%4")
                     .arg(drive.rootPath(), QString::fromLatin1(drive.fileSystemType()))
                     .arg(drive.bytesAvailable() / 1000000)
                     .arg(drive.isReadOnly() ? ", read-only" : QString());
    return lines;
}

QStringList directories() {
    QStringList lines;
    // Without a database ReportFolder() is the user's folder, which is then listed twice.
    for (const QString& folder : {GetReadOnlyPathApplication(), GetReadWritePathUser(), ReportFolder()}) {
        lines += QString("Directory of: ") + folder;
        // Goes one level deep. A folder is marked D even if it can't be written to.
        for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot))
            lines += QString("%1 Date/Time = %2, Size = %3%4")
                         .arg(entry.fileName(), DateTimeText(entry.lastModified()))
                         .arg(entry.size())
                         .arg(entry.isDir()        ? ", Attributes = D"
                              : entry.isWritable() ? QString()
                                                   : ", Attributes = R");
        lines += QLatin1String(closingRule);
    }
    return lines;
}

// Takes in every result set, since a procedure may return more than one, and joins each row into
// one line. After a failure the lines gathered so far stay, with "Error" below them.
QStringList rowsOf(const QString& sql) {
    const QuietErrors quiet;
    QStringList lines;
    try {
        for (const ResultSet& set : db1.QueryAll(sql))
            for (int row = 0; row < set.rowCount(); ++row) {
                QStringList values;
                for (int column = 0; column < set.columnCount(); ++column) values += set.value(row, column).trimmed();
                lines += values.join(", ");
            }
    } catch (const EAbort&) {
        lines += "Error";
    }
    return lines;
}

QStringList serverInformation() {
    QStringList lines;
    // One query per variable: a name the server doesn't know costs one line. Padding to 19 leaves
    // a blank after the longest, the 18 characters of @@MICROSOFTVERSION.
    for (const char* variable : {"@@CONNECTIONS", "@@CPU_BUSY",      "@@CURSOR_ROWS",     "@@DATEFIRST",     "@@DBTS",
                                 "@@ERROR",       "@@FETCH_STATUS",  "@@IDENTITY",        "@@IDLE",          "@@IO_BUSY",
                                 "@@LANGID",      "@@LANGUAGE",      "@@MAX_CONNECTIONS", "@@MAX_PRECISION", "@@MICROSOFTVERSION",
                                 "@@NESTLEVEL",   "@@PACK_RECEIVED", "@@PACK_SENT",       "@@PACKET_ERRORS", "@@PROCID",
                                 "@@REMSERVER",   "@@ROWCOUNT",      "@@SERVERNAME",      "@@SERVICENAME",   "@@SPID",
                                 "@@TEXTSIZE",    "@@TIMETICKS",     "@@TOTAL_ERRORS",    "@@TOTAL_READ",    "@@TOTAL_WRITE",
                                 "@@TRANCOUNT",   "@@VERSION"})
        lines += QString::fromLatin1(variable).leftJustified(19) + "= " + ServerAnswer(QString("SELECT ") + QLatin1String(variable));
    lines += {QString(), "sp_configure:"};
    return lines + rowsOf("EXECUTE sp_configure");
}

// How the office has named the fields of its screens.
QStringList screenLabels() {
    return rowsOf(QString("SELECT ScreenName, FieldName, Caption FROM QORScreenLabels WHERE %1 AND ScreenName "
                          "<> 'PASSWORD'")
                      .arg(TQORCustomLabelList::GroupCondition(LabelList().GroupName())));
}

// The password line is fixed text; the real one isn't read here.
QStringList parameters() {
    return {"Calvane Information:",
            QString("CLOptions.ParamCount: %1").arg(CLOptions.paramcount),
            QString("CLOptions.DeveloperMode: ") + trueOrFalse(CLOptions.DeveloperMode),
            QString("CLOptions.UserName: ") + CLOptions.username,
            "CLOptions.Password: ********",
            QString("CLOptions.DSN: ") + CLOptions.dsn,
            QString("CLOptions.Reload: ") + trueOrFalse(CLOptions.Reload)};
}

QStringList configurationKeys() {
    // The words count anywhere in a key, pin and key only at its end: "MailKey" is masked,
    // "KeyboardLayout" isn't.
    static const QRegularExpression secret("password|pwd|secret|token|credential|(pin|key)$", QRegularExpression::CaseInsensitiveOption);
    const QuietErrors quiet;
    QStringList lines;
    try {
        const ResultSet keys = db1.Query("SELECT ConfigKey, ValueString FROM QORSysConfig ORDER BY 1");
        for (int row = 0; row < keys.rowCount(); ++row) {
            const QString key = keys.value(row, 0);
            QString value = keys.value(row, 1);
            // Trimmed first, as a trailing blank would keep pin and key from matching at the end.
            // An empty value stays empty, which shows that nothing is set.
            if (secret.match(key.trimmed()).hasMatch() && !value.isEmpty()) value = "********";
            // Comes after the masking and wins over it: such a key shows what ServerCommandLine()
            // returns, not the stored text.
            if (key.endsWith(u"\\CommandLine", Qt::CaseInsensitive)) value = TDeskTop::ServerCommandLine();
            lines += QString("ConfigKey: %1 = %2").arg(key, value);
        }
    } catch (const EAbort&) {
        lines += "Error";
    }
    return lines;
}

// One arg() call takes all four parts, so percent signs within the lines stay as they are.
QString section(const char* title, const QStringList& lines) {
    return QString("%1 %2 %3\n\n%4\n\n").arg(QString(24, u'-'), QLatin1String(title), QString(27, u'-'), lines.join(u'\n'));
}

} // namespace

QString ReportText(const QStringList& exceptionInfo, const QStringList& userDescription) {
    QString text;
    if (!exceptionInfo.isEmpty()) text += section("Exception Information", exceptionInfo);
    if (!userDescription.isEmpty()) text += section("User Error Description", userDescription);
    text += section("Basic Information", basicInformation());
    const QStringList log = InternalLog();
    // Takes as many lines more as the exception has: of 500 lines with an exception of 3, mid(297)
    // gives the last 203. A log of 150 would give -53, so qMax() starts at 0 and takes it whole.
    text += section("Last 200 Lines of System Log", log.mid(qMax<qsizetype>(0, log.size() - 200 - exceptionInfo.size())));
    // The functions are called only in the loop below, in this order. InternalLog comes a second
    // time, now uncut.
    constexpr std::pair<const char*, QStringList (*)()> others[] = {
        {"System Processes", processes},
        {"System Information", systemInformation},
        {"System SQL Log", InternalLog},
        {"System Files", libraries},
        {"Drive Information", drives},
        {"Directory Information", directories},
        {"SQL Server Information", serverInformation},
        {"Parameter Information", parameters},
        {"Configuration Keys", configurationKeys},
        {"Active Screen Labels", screenLabels},
    };
    for (const auto& [title, lines] : others) text += section(title, lines());
    return text + QLatin1String(closingRule) + u'\n';
}
