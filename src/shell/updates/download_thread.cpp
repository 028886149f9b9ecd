/*
 * Copies one file from the database to a folder in a thread with its own connection. run()
 * connects and calls fetch(), which appends pieces to a .TMP file and renames it once it is
 * complete. The size of the .TMP file is the only record of progress, so a later thread can go on
 * from there. Other threads follow through the atomic state and percentage.
 */
#include "shell/updates/download_thread.h"

#include "core/constants.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/login_modes.h"

#include <QDeadlineTimer>

static constexpr int PieceSize = 20000; // light on the server while others work
static constexpr int StartDelay = 3000, UsualPause = 2000;

TDLThread::TDLThread(const QString& fileName, const QString& folder, bool inForeground)
    : fileName_(fileName), folder_(folder), inForeground_(inForeground) {}

// The thread uses the members, so it must have ended before they go. A query that is under way is
// waited for.
TDLThread::~TDLThread() {
    requestInterruption();
    wait();
}

void TDLThread::run() {
    // setPriority has an effect only on a running thread, so it can't be moved to the constructor.
    setPriority(IdlePriority);
    if (!inForeground_) sleepFor(StartDelay);
    bool complete = false;
    try {
        TQORDatabase database;
        database.FDisplayErrors = false;
        database.FRunClientConnect = false;
        database.FAppName = QString("DL:Calvane Workstation:") + gCalvaneBuild;
        ConnectLikeSession(database);
        complete = !isInterruptionRequested() && fetch(database);
        database.SetActive(false);
    } catch (const std::exception&) { // the next start tries again
    }
    // Set last, so whoever sees Downloaded finds the file under its final name.
    state_ = complete ? Downloaded : Aborted;
}

bool TDLThread::fetch(TQORDatabase& database) {
    const QString name = QuotedStr(fileName_);
    const qint64 total = database
                             .ExecuteCommand(QString("SELECT DATALENGTH(BinaryImage) FROM "
                                                     "QORSysWorkstationFiles WHERE OSFileName = ") +
                                             name)
                             .toLongLong();
    QFile file(folder_ + fileName_ + ".TMP");
    // An unknown file name or an empty image gives a total of 0 and ends here, before a .TMP file
    // is made.
    if (total <= 0 || !file.open(QIODevice::ReadWrite)) return false;
    if (file.size() > total) file.resize(0); // of another file by that name
    // With 30000 of 50000 bytes present, it starts at 60 percent and asks for offset 30000 and
    // length 20000, which completes the file.
    file.seek(file.size());
    const auto percent = [&] { return int(file.size() * 100 / total); };
    const QString state = file.size() ? ": RESUME" : ": BEGIN";
    percent_ = percent();
    log(database, state);
    while (file.size() < total) {
        if (isInterruptionRequested()) return false;
        const qint64 length = qMin<qint64>(PieceSize, total - file.size());
        const ResultSet piece = database.Query(QString("EXECUTE QORBinaryGetOffset %1, %2, %3").arg(name).arg(file.size()).arg(length));
        // The view points into piece, which must therefore live until the bytes are written.
        const QByteArrayView bytes = piece.isEmpty() ? QByteArrayView() : piece.bytes(0, 0);
        if (bytes.isEmpty() || file.write(bytes.data(), bytes.size()) != bytes.size() || !file.flush()) return false;
        const int before = percent_.exchange(percent());
        // At 20,000,000 bytes one percent is ten pieces, so about one piece in ten is logged. The
        // end has its own entry, COMPLETE.
        if (percent_ != before && percent_ < 100) log(database, state); // the administrator follows it
        if (!inForeground_) pause(database);
    }
    file.close();
    // QFile::rename doesn't overwrite: a file already there under the final name makes the fetch
    // fail.
    if (!file.rename(folder_ + fileName_)) return false;
    log(database, ": COMPLETE");
    return true;
}

void TDLThread::log(TQORDatabase& database, const QString& what) {
    database.Execute(QString("EXECUTE QORLogAutoUpdate %1, %2")
                         .arg(QuotedStr(ComputerName()),
                              QuotedStr(QString("%1%2 [%3] (%4%) ").arg(fileName_, what, gCalvaneBuild).arg(percent_.load()))));
}

void TDLThread::pause(TQORDatabase& database) {
    // A negative setting means the usual pause, and 0 means none. At 2000 milliseconds a piece,
    // 1,000,000 bytes take at least 100 seconds.
    const int set = database.Config(Key::UpdaterWait);
    sleepFor(set < 0 ? UsualPause : set);
}

void TDLThread::sleepFor(int milliseconds) {
    // Sleeps in steps of at most 100 milliseconds, so that an interruption, such as the
    // destructor's, isn't held up by a long pause.
    const QDeadlineTimer end(milliseconds);
    while (!end.hasExpired() && !isInterruptionRequested()) msleep(qMin<qint64>(100, qMax<qint64>(1, end.remainingTime())));
}
