/*
 * Runs a program under limits on memory and file size and watches it until it ends, makes no
 * progress for too long or is stopped. runLimited chooses how the caller waits, and supervise does
 * the watching. Both share the atomic stopped, which the waiting side sets and the loop in
 * supervise reads. At the end the program's whole process group is killed, and a RunEnd tells why
 * it was over.
 */
#include "platform/outside_files/limited_run.h"

#include "database/during_work.h"
#include "database/working_panel.h"
#include "platform/background_work.h"

#include <QElapsedTimer>
#include <QProcess>
#include <QScopedValueRollback>

#include <atomic>

#include <csignal>
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

static RunEnd endOf(const QProcess& process) {
    // After a crash Qt gives the signal's number as the exit code on Unix. SIGXCPU means that the
    // CPU limit set by mayTakeSeconds was used up.
    if (process.exitStatus() == QProcess::CrashExit) return process.exitCode() == SIGXCPU ? RunEnd::TooLong : RunEnd::Failed;
    return process.exitCode() == 0 ? RunEnd::Well : process.exitCode() == tooLargeExit ? RunEnd::TooLarge : RunEnd::Failed;
}

static RunResult supervise(const LimitedRun& run, const std::atomic<bool>& stopped) {
    QProcess process;
    process.setStandardErrorFile(QProcess::nullDevice());
    process.setChildProcessModifier([&run] {
        setsid(); // a group of its own
        const rlimit memory{rlim_t(run.megabytes) << 20, rlim_t(run.megabytes) << 20}, file{rlim_t(4) << 30, rlim_t(4) << 30}, none{0, 0};
        setrlimit(RLIMIT_DATA, &memory);
        setrlimit(RLIMIT_FSIZE, &file);
        setrlimit(RLIMIT_CORE, &none);
        // Without close-on-exec the file stays open in the started program too.
        if (run.keptOpen >= 0) fcntl(run.keptOpen, F_SETFD, 0);
    });
    process.start(run.program, run.arguments);
    if (!process.waitForStarted()) return {};
    const pid_t group = pid_t(process.processId());
    RunResult result;
    bool isEnded = false;
    QElapsedTimer since;
    since.start();
    for (qint64 before = 0; process.state() != QProcess::NotRunning && !isEnded;) {
        process.waitForFinished(50);
        const QByteArray more = process.readAllStandardOutput();
        result.output += more;
        const qint64 now = run.progress ? run.progress() : 0;
        // New output or another progress number starts the patience anew, so a long run is fine as
        // long as it gets on.
        if (std::exchange(before, now) != now || !more.isEmpty()) since.restart();
        isEnded = stopped || since.hasExpired(run.patience * 1000LL);
    }
    kill(-group, SIGKILL); // also what it has left behind
    process.waitForFinished();
    // The order matters: isEnded is also set after a stop, and after our own SIGKILL endOf would
    // see a crash.
    result.end = stopped ? RunEnd::Stopped : isEnded ? RunEnd::TooLong : endOf(process);
    return result;
}

RunResult runLimited(const LimitedRun& run) {
    RunResult result;
    std::atomic<bool> stopped = false;
    const auto work = [&] { result = supervise(run, stopped); };
    if (!WorkingPanel::possible()) {
        work();
    } else if (run.goesOn) {
        runInBackground(work, [&] { stopped = stopped || !run.goesOn(); });
    } else {
        const QScopedValueRollback name(workName, "Reading " + run.what + " ...");
        WorkingPanel panel([&] { stopped = true; });
        runInBackground(work, [&] { panel.breathe(); });
    }
    return result;
}
