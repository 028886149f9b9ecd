/*
 * Gathers facts about a Linux workstation from Qt, the environment and the files under /proc.
 * SystemFacts puts them in a fixed order and reads the memory figures once, so that they belong to
 * the same moment. RunningProcesses walks the numbered folders of /proc. What can't be read
 * becomes an empty text and not an error, so single facts may be blank.
 */
#include "core/system_facts.h"

#include "core/paths.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>
#include <QSysInfo>
#include <QThread>

#include <pwd.h>
#include <unistd.h>

// Setting it also turns the fact "Remote Session" to Yes, through IsCitrixSession.
bool DebugCitrix = false;

// The system tells about itself in files.
static QByteArray textOf(const QString& fileName) {
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

static QString processorType() {
    const QByteArray text = textOf("/proc/cpuinfo");
    // The first processor's line stands for all of them. Some architectures have no such line, and
    // the fact is then empty.
    const qsizetype at = text.indexOf("model name");
    if (at < 0) return {};
    const QByteArray line = text.mid(at, text.indexOf('\n', at) - at);
    return QString::fromUtf8(line.mid(line.indexOf(':') + 1)).trimmed();
}

// "MemTotal:  123 kB" in megabytes.
static QString megabytes(const QByteArray& meminfo, const char* name) {
    const qsizetype at = meminfo.indexOf(name);
    if (at < 0) return {};
    const QByteArray rest = meminfo.mid(at + qsizetype(qstrlen(name)));
    // Adding 1023 rounds up: 2049 kB become 3 MB, and 1 kB still shows as 1 MB.
    return QString::number((rest.left(rest.indexOf("kB")).trimmed().toLongLong() + 1023) / 1024) + " MB";
}

std::vector<Fact> SystemFacts() {
    const QByteArray memory = textOf("/proc/meminfo");
    return {
        {"Architecture", QSysInfo::currentCpuArchitecture()},
        {"Processor Type", processorType()},
        {"Number of Processors", QString::number(QThread::idealThreadCount())},
        {"Total Physical Memory", megabytes(memory, "MemTotal:")},
        {"Available Physical Memory", megabytes(memory, "MemAvailable:")},
        {"Total Swap Memory", megabytes(memory, "SwapTotal:")},
        {"Available Swap Memory", megabytes(memory, "SwapFree:")},
        {"Platform", QSysInfo::prettyProductName()},
        {"System Version", QSysInfo::kernelType() + ' ' + QSysInfo::kernelVersion()},
        {"Computer Name", ComputerName()},
        {"Network User Name", NetworkUserName()},
        {"Remote Session", IsTerminalServerSession() || IsCitrixSession() ? "Yes" : "No"},
        {"Temp Directory", QDir::tempPath()},
        {"Program Directory", GetReadOnlyPathApplication()},
        {"User Directory", GetReadWritePathUser()},
    };
}

std::vector<RunningProcess> RunningProcesses() {
    static const QString replaced = " (deleted)"; // the program's file, by an update since it was started
    std::vector<RunningProcess> processes;
    for (const QString& id : QDir("/proc").entryList(QDir::Dirs)) {
        bool isProcess = false;
        // Only process folders have a number for a name; others, such as "self" and "sys", are
        // passed over.
        const int number = id.toInt(&isProcess);
        if (!isProcess) continue;
        if (textOf("/proc/" + id + "/cmdline").isEmpty()) continue; // the kernel's own, or it has ended meanwhile
        // The link of another user's process usually can't be read and gives an empty text. The
        // name then comes from comm, which Linux cuts to 15 characters, and the folder stays
        // empty.
        QString file = QFile::symLinkTarget("/proc/" + id + "/exe");
        if (file.endsWith(replaced)) file.chop(replaced.size());
        const QFileInfo program(file);
        if (program.fileName().isEmpty())
            processes.push_back({number, QString::fromUtf8(textOf("/proc/" + id + "/comm")).trimmed(), {}});
        else
            processes.push_back({number, program.fileName(), AddBackSlash(program.path())});
    }
    return processes;
}

QString ComputerName() { return QSysInfo::machineHostName(); }

QString NetworkUserName() {
    // The entry lies in storage that a later call may overwrite, so the name is copied at once.
    // USER is only the fallback, as anyone can set it for their own session.
    const passwd* entry = getpwuid(getuid());
    return entry ? QString::fromLocal8Bit(entry->pw_name) : qEnvironmentVariable("USER");
}

// Being set is enough; the variable's value isn't looked at.
bool IsTerminalServerSession() { return qEnvironmentVariableIsSet("XRDP_SESSION"); }

bool IsCitrixSession() { return DebugCitrix || qEnvironmentVariableIsSet("ICA_CLIENT_NAME"); }
