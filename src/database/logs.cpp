/*
 * Keeps the latest command lines in memory and, once a log is started, appends them to a file;
 * transaction steps go to a file of their own. One mutex guards the lines and both file names, and
 * an empty name means that the file is off. MessageLog stands apart and writes straight to its own
 * file.
 */
#include "database/logs.h"

#include <QDateTime>
#include <QFile>
#include <deque>
#include <mutex>

QString SERVER_ADMIN_LOGGING;

static constexpr std::size_t KeptLines = 1250;

static bool append(const QString& fileName, const QString& line) {
    QFile file(fileName);
    return file.open(QIODevice::Append | QIODevice::Text) && file.write((line + u'\n').toUtf8()) >= 0 && file.flush();
}

namespace {
struct LogFile {
    QString name; // empty: off

    void write(const QString& line) {
        if (name.isEmpty() || append(name, line)) return;
        // Emptying the name switches the log off, so later lines return above and the message
        // appears only once.
        const QString lost = std::exchange(name, {});
        std::fprintf(stderr, "The log %s can't be written and is switched off.\n", qUtf8Printable(lost));
    }
};
} // namespace

static std::mutex logMutex; // the download worker has a connection of its own
static std::deque<QString> lines;
static LogFile commands, transactions;

static QString stamped(const QString& text) { return QDateTime::currentDateTime().toString("MM/dd/yy HH:mm:ss") + ": " + text; }

void LogCmd(const QString& text) {
    const QString line = stamped(text);
    std::lock_guard lock(logMutex);
    lines.push_back(line);
    // The 1,251st line pushes out the oldest.
    if (lines.size() > KeptLines) lines.pop_front();
    commands.write(line);
}

QStringList InternalLog() {
    std::lock_guard lock(logMutex);
    return QStringList(lines.begin(), lines.end());
}

void StartCommandLog(const QString& fileName) {
    {
        std::lock_guard lock(logMutex);
        commands.name = fileName;
    }
    LogCmd("Start Monitoring     - ");
}

static void LogTransaction(const QString& text) {
    std::lock_guard lock(logMutex);
    // Asking here first spares putting a time stamp on text that nobody keeps.
    if (!transactions.name.isEmpty()) transactions.write(stamped(text));
}

void LogTransactionStep(int level, const QString& text) {
    std::lock_guard lock(logMutex);
    if (!transactions.name.isEmpty()) transactions.write(QString(level, u' ') + text);
}

void StartTransactionLog(const QString& fileName) {
    {
        std::lock_guard lock(logMutex);
        transactions.name = fileName;
    }
    LogTransaction("Start Monitoring     - ");
}

bool LogTransactions() {
    std::lock_guard lock(logMutex);
    return !transactions.name.isEmpty();
}

void EndLogs() {
    const QString end = "End Monitoring       - ";
    // The closing lines must go out while the names are still set, and before the lock below,
    // since both calls take the mutex themselves.
    LogTransaction(end);
    LogCmd(end);
    std::lock_guard lock(logMutex);
    commands.name.clear();
    transactions.name.clear();
}

void MessageLog::LogMessage(const QString& text) {
    if (!QFile::exists(fileName_)) append(fileName_, "Log file created.");
    append(fileName_, QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ssAP") + " : " + text);
}
