#include "platform/run_program.h"

#include "core/messages.h"

#include <QEventLoop>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

// Gives the program's full name, or tells the user why it can't be started.
static QString startable(const QString& program, QString& folder) {
    const QFileInfo file(program);
    const QString found = program.contains('/') ? program : QStandardPaths::findExecutable(program);
    if (folder.isEmpty() && program.contains('/')) folder = file.path();
    if (found.isEmpty() || !QFileInfo::exists(found))
        showError("File '" + program + "' was not found");
    else if (!folder.isEmpty() && !QFileInfo(folder).isDir())
        showError("Path '" + folder + "' was not found");
    else if (!QFileInfo(found).isExecutable() || QFileInfo(found).isDir())
        showError("File '" + program + "' is not a program");
    else
        return found;
    return {};
}

bool RunProgram(const QString& program, const QStringList& arguments, const QString& folder) {
    QString start = folder;
    const QString found = startable(program, start);
    if (found.isEmpty()) return false;
    if (QProcess::startDetached(found, arguments, start)) return true;
    showError("File '" + program + "' could not be started");
    return false;
}

int RunProgramAndWait(const QString& program, const QStringList& arguments) {
    QString start;
    const QString found = startable(program, start);
    if (found.isEmpty()) return -1;
    QProcess process;
    process.setProcessChannelMode(QProcess::ForwardedChannels);
    process.setWorkingDirectory(start);
    QEventLoop waiting;
    QObject::connect(&process, &QProcess::finished, &waiting, &QEventLoop::quit);
    process.start(found, arguments);
    if (!process.waitForStarted()) {
        showError("File '" + program + "' could not be started: " + process.errorString());
        return -1;
    }
    if (process.state() != QProcess::NotRunning) waiting.exec();
    return process.exitStatus() == QProcess::NormalExit ? process.exitCode() : -1;
}
