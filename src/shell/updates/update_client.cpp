/*
 * Decides whether this program may go on with the database, and brings it to the build that the
 * database offers. UpdateCalvane compares the program's build with the configured minimum and
 * maximum, asks a stored procedure for an installer, takes a lock, fetches the file with a
 * TDLThread, verifies it and starts the updater. A build that isn't required yet is only fetched;
 * a required one is also installed, after a question. The thread and the lock are kept in two
 * variables that outlive the calls, and CancelDownload clears both.
 */
#include "shell/updates/update_client.h"

#include "controls/widgets/log_status.h"
#include "core/constants.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "platform/run_program.h"
#include "screens/session/command_line.h"
#include "screens/session/settings.h"
#include "shell/updates/download_thread.h"
#include "shell/updates/new_build_dialog.h"
#include "shell/updates/signature.h"
#include "shell/updates/update_packages.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QLockFile>

#include <memory>

namespace {

// It stays set after a quiet fetch has ended, which keeps UpdateCalvane from starting a second
// one.
std::unique_ptr<TDLThread> download; // one for each run of the program
std::unique_ptr<QLockFile> updating; // on a workstation only one program fetches a build

bool inSharedSession() { return IsTerminalServerSession() || IsCitrixSession(); }

// What lies there was installed by a package manager, which renews it as well.
bool isPackaged() {
    const QString program = GetReadOnlyPathApplication();
    return program.startsWith(u"/usr/") && !program.startsWith(u"/usr/local/");
}

// True when this process holds the lock, whether from an earlier call or taken now. The build is
// part of the lock's name, so only programs of the same build wait for each other.
bool takeUpdate(const QString& build) {
    if (updating && updating->isLocked()) return true;
    const QString folder = inSharedSession() ? QDir::tempPath() + u'/' : GetReadWritePathUser();
    QDir().mkpath(folder);
    updating = std::make_unique<QLockFile>(folder + QString("Calvane Updating %1.lock").arg(build));
    // Age alone must not make the lock stale: a download may well take longer than the 30 seconds
    // that Qt allows by default.
    updating->setStaleLockTime(0);
    return updating->tryLock();
}

bool wrongEdition(const QString& build, const QString& minimum) {
    // The first two characters tell the edition: "27-S9" and "28-01" differ, "27-S9" and "27-10"
    // don't. An empty minimum doesn't match either, so the user is turned away.
    if (build.left(2).compare(minimum.left(2), Qt::CaseInsensitive) == 0) return false;
    QString text = QString("You cannot connect to this database with the %1 Workstation program.").arg(gCalvaneWorkstationName);
    if (minimum.startsWith(u"28")) text += "\r\n\r\nYou are attempting to connect to an 'Lintor' database using a 'Quova' workstation.";
    showError(text);
    return true;
}

bool belowMinimum(const QString& build, const QString& minimum) {
    // Builds are compared as text. That gives the right order only while they share one layout:
    // "27-09" comes before "27-10" because the digits are padded.
    if (build >= minimum) return false;
    showError(QString("Your copy of %1 is no longer compatible with the\r\ncurrent database. Your copy is build "
                      "number %2.\r\n\r\nYour System Administrator has made build %3 the one\r\nthat you need to "
                      "run.\r\n\r\nContact your System Administrator for instructions on how\r\nto update your "
                      "copy of %1 to build %3.")
                  .arg(Settings.productName, build, minimum));
    return true;
}

bool aboveMaximum(const QString& build, const QString& minimum, const QString& maximum) {
    if (build <= maximum) return false;
    // With 27-10 and 27-12 the user reads "a build between 27-10 and 27-12"; with equal limits
    // only the one build is named.
    const QString allowed =
        minimum == maximum ? QString("build %1").arg(maximum) : QString("a build between %1 and %2").arg(minimum, maximum);
    showError(QString("Your copy of %1 is no longer compatible with the\r\ncurrent database. Your copy is build "
                      "number %2.\r\n\r\nYour System Administrator has set your system so that %3 is the "
                      "\r\nlatest client build that you can run.\r\n\r\nContact your System Administrator for "
                      "instructions on how to update\r\nyour copy of %1 to %4.")
                  .arg(Settings.productName, build, maximum, allowed));
    return true;
}

struct Offer {
    QString installer; // "27-S9SETUP.EXE"; empty: there is none
    bool required = false;
};

// The first column tells whether the update is required, the second the installer's name. That
// name is joined to local folders later, so it passes through SafeFileName here. No row or an SQL
// error gives an empty offer, and the caller then judges by the minimum alone.
Offer offerFor(const QString& build, TQORDatabase& database) {
    try {
        const ResultSet answer = database.Query(QString("EXECUTE QORWKS_CLIENT_UPDATER_STATUS ") + QuotedStr(build));
        if (answer.isEmpty()) return {};
        return {SafeFileName(answer.value(0, 1)), answer.value(0, 0) == u"1"};
    } catch (const ESQLError&) {
        showError("Invalid database for this version of Calvane");
        return {};
    }
}

void fetchQuietly(const QString& installer) {
    download = std::make_unique<TDLThread>(installer, GetReadWritePathUser(), false);
    // The thread object is also the context of the connection, so the lock is released in the
    // thread that created it, and not at all by this handler once the object is gone.
    QObject::connect(download.get(), &QThread::finished, download.get(), [] { updating.reset(); }); // others may install it
    download->start();
}

void fetchNow(const QString& installer) {
    Tfrmlogstatus status;
    status.show();
    status.InitializeGauge(100);
    download = std::make_unique<TDLThread>(installer, GetReadWritePathUser(), true);
    download->start();
    // Each wait lasts at most 100 ms, then the gauge is brought up to date. The loop also ends
    // when the download fails, so the caller has to look at state().
    while (!download->wait(100)) {
        status.SetStatus(QString("Downloading Required Update (%1%)").arg(download->percent()));
        status.SetProgress(download->percent());
    }
}

// The installer goes on when this program has ended. False: there is none, or the file is damaged.
bool install(const QString& installer, TQORDatabase& database) {
    const QString folder = GetReadWritePathUser(), program = GetReadOnlyPathApplication();
    if (!VerifyDownload(folder + installer, database)) return false;
    const QString updater = FindFile(program + "upd.exe"), copy = folder + "upd.exe";
    // QFile::copy doesn't overwrite, so an older copy has to go first. Running the copy leaves
    // upd.exe in the program folder free to be replaced; if copying fails, that one is started
    // instead.
    QFile::remove(copy);
    return RunProgram(QFile::copy(updater, copy) ? copy : updater,
                      {QString("--RWPATH=") + folder, QString("--DIR=") + program, QString("--DLFILE=") + installer,
                       QString("--VERSION=%1 %2").arg(Settings.productName, installer.left(5))},
                      folder);
}

} // namespace

bool VerifyDownload(const QString& fileName, TQORDatabase& database) {
    const auto stored = [&](const char* column, const char* ending) {
        return database.Query(QString("SELECT %1 FROM QORSysWorkstationFiles WHERE OSFileName = %2")
                                  .arg(QLatin1String(column), QuotedStr(QFileInfo(fileName).fileName() + QLatin1String(ending))));
    };
    const ResultSet digest = stored("MD5Checksum", ""), signature = stored("BinaryImage", ".sig");
    const QString found = Md5ForFile(fileName);
    // An unreadable file has an empty digest, which must not count as equal to an empty one from
    // the database.
    const bool whole = !found.isEmpty() && digest.value(0, 0).compare(found, Qt::CaseInsensitive) == 0;
    if (whole && IsSigned(fileName, signature.isEmpty() ? QByteArray() : signature.bytes(0, 0).toByteArray())) return true;
    // A rejected file is removed because UpdateCalvane takes an existing one as fetched and would
    // fail on it again at each try.
    QFile::remove(fileName);
    if (whole) {
        showError("The update isn't signed by its maker and was not installed.\r\n\r\nPlease tell your System "
                  "Administrator.");
        return false;
    }
    showError("Automatic update failure.\r\n\r\n"
              "The automatic update of your Calvane client failed for some reason.\r\n\r\n"
              "Please make sure that your hard disk has at least 60 MB of free space\r\n"
              "before attempting to run Calvane again.");
    return false;
}

bool LeaveToInstaller() {
    if (!IsCitrixSession()) return false;
    // Taking the lock and giving it back at once only tests whether another process holds it.
    const bool free = takeUpdate(gCalvaneBuild);
    updating.reset();
    if (free) return false;
    RunProgram(FindFile(GetReadOnlyPathApplication() + "upd.exe"), {"--INSTALLINGCITRIX"});
    return true;
}

bool UpdateCalvane(bool atLogin, TQORDatabase& database) {
    const QString minimum = database.Config(Key::BuildMin);
    const QString maximum = database.Config(Key::BuildMax);
    const QString build = CLOptions.MakeBuildMin ? minimum : QString(gCalvaneBuild);
    // The edition comes first, since the order of builds means nothing between editions. A build
    // that is too old isn't refused yet: an update may still help.
    if (wrongEdition(build, minimum) || aboveMaximum(build, minimum, maximum)) return true;

    const bool tooOld = build < minimum;
    if (download) {
        if (!tooOld || download->inForeground()) return false;
        // If the quiet fetch still held the lock, takeUpdate below accepts it as ours.
        download.reset(); // it is wanted at once now
    }
    // The command line can only switch updates off, not on against the configuration.
    const bool disabled = inSharedSession() ? CLOptions.ForceNoCitrixUpdates || !database.Config(Key::UpdaterEnabledCitrix)
                                            : CLOptions.ForceNoUpdates || !database.Config(Key::UpdaterEnabled);
    const Offer offer = disabled || isPackaged() ? Offer() : offerFor(build, database);
    if (offer.installer.isEmpty()) return belowMinimum(build, minimum);
    // "27-S9SETUP.EXE" gives "27-S9": the offer is what runs already.
    if (offer.installer.left(5) == build) return false;

    const bool shared = inSharedSession(); // a terminal server has one program for all: it changes at once or not yet
    if (shared && build == minimum) return false;
    const bool required = tooOld || offer.required || shared;
    if (!takeUpdate(build)) {
        if (!required) return false;
        if (shared)
            AskToLeave();
        else
            inform("You need a new Calvane client. Another Calvane window on this computer is fetching "
                   "it already; please go on there.");
        return true;
    }
    const bool here = QFile::exists(GetReadWritePathUser() + offer.installer);
    if (!required) {
        // A file that is here already only waits until it is required, so the lock goes back.
        // Otherwise fetchQuietly keeps it until its thread ends.
        here ? updating.reset() : fetchQuietly(offer.installer);
        return false;
    }
    if (!AskToInstall(atLogin)) {
        updating.reset();
        // At login a refusal ends the program; later the user may go on working.
        return atLogin;
    }
    if (!here) fetchNow(offer.installer);
    if (!here && download->state() != TDLThread::Downloaded) {
        showError("The update could not be downloaded. Please try again, or ask your System "
                  "Administrator.");
        // Without this the finished thread would stay in download, and the next call would return
        // before trying again.
        CancelDownload();
        return atLogin;
    }
    if (install(offer.installer, database)) return true;
    CancelDownload(); // so that he can try again
    return atLogin;
}

void CancelDownload() {
    // The thread goes first, so that the lock is held as long as it exists.
    download.reset();
    updating.reset();
}
