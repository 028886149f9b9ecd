/*
 * Brings an update package from the maker's file server, or from a list on disk, into the table
 * QORSysWorkstationFiles, and later runs the stored scripts on the database. GetThisBuild finds
 * the build on offer, fetches what its folder lacks and hands over to upload, which UploadFiles
 * uses as well. There, digests, signatures and pre-check scripts come before the first row is
 * stored. The install script is stored last, because StoredBuild reads its row to tell which build
 * is there, and DoScriptApplies starts from that answer. The text of the latest refusal stays in
 * reason_.
 */
#include "shell/updates/update_packages.h"

#include "core/constants.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "database/scripts.h"
#include "database/stored_procedure.h"
#include "platform/file_server.h"
#include "shell/updates/signature.h"

#include <QClipboard>
#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QScopedValueRollback>

#include <algorithm>

namespace {

const QString listName = QString("files%1.ini").arg(BUILD_VERSION_MAJOR);
const QString digestName = QString("files%1.md5").arg(BUILD_VERSION_MAJOR);
const QString signature = ".sig"; // what follows the name of the file that it belongs to
const QString base = "00-00";     // the section that tells which builds may take the package
// One MiB: a file of 2.5 MiB travels in three pieces.
constexpr int PieceSize = 1 << 20;

// Where updates come from lies beside the program: the maker delivers it.
FileServer updateServer(bool earlyRelease) {
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "UpdateServer.ini"));
    const auto read = [&file](const char* key) { return file.ReadString(QString("Server"), QLatin1String(key)).trimmed(); };
    // A port that is missing or not a number becomes 0. An empty name is what
    // MorvantIsClientUpdateAvailable takes as a sign that no server has been set up.
    return {read("Name"), read("Port").toInt(), read(earlyRelease ? "EarlyReleaseAccount" : "Account"), read("Password")};
}

// Two empty digests are not the same: a file that can't be read must not pass because its expected
// digest is missing too.
bool same(const QString& digest, const QString& other) { return !digest.isEmpty() && digest.compare(other, Qt::CaseInsensitive) == 0; }

struct Script {
    const char* letter;
    const char* name;
};
// The scripts run in this order. The letter is the one that storedName puts behind "SQL:", the
// name is what the user and the messages get to see.
constexpr Script scripts[] = {{"E", "Install Calvane"}, {"D", "Install Dynamics"}, {"Q", "PostCheck"},
                              {"A", "AnotherCheck"},    {"S", "StatisticsCheck"},  {"C", "CustomScript"}};

} // namespace

// Gives 32 upper-case hex digits, or an empty string when the file can't be opened or read. An
// empty file still has a digest.
QString Md5ForFile(const QString& fileName) {
    QFile file(fileName);
    QCryptographicHash digest(QCryptographicHash::Md5);
    if (!file.open(QIODevice::ReadOnly) || !digest.addData(&file)) return {};
    return QString::fromLatin1(digest.result().toHex().toUpper());
}

// The key of the file's row. For build 27-S9, "E1.sql" becomes "SQL:E27-S9", "x.pkg" becomes
// "27-S9SETUP.EXE" and "Day.rpt" becomes "REP:27-S9:Day.rpt". StoredBuild, DeleteBuild and
// DoScriptApplies search for these forms, so they have to change together.
QString UpdatePackages::PackageFile::storedName(const QString& build) const {
    // A signature is named after its file: "E1.sql.sig" loses its ending, becomes "SQL:E27-S9" and
    // gets ".sig" back.
    if (name.endsWith(signature)) return PackageFile{name.chopped(signature.size()), {}}.storedName(build) + signature;
    const QString kind = QFileInfo(name).suffix().toUpper(), letter = name.left(1).toUpper();
    if (kind == u"SQL") return QString("SQL:") + (QString("EDQSC").contains(letter) ? letter : "A") + build;
    if (kind == u"PKG") return build + "SETUP.EXE";
    if (kind == u"RPT") return QString("REP:%1:%2").arg(build, name);
    return name;
}

bool UpdatePackages::PackageFile::isPreCheck() const {
    // The signature of such a script ends in ".sig" and is therefore not run.
    return name.startsWith(u'P', Qt::CaseInsensitive) && name.endsWith(u".sql", Qt::CaseInsensitive);
}

UpdatePackages::UpdatePackages(TQORDatabase& database, Tell tell)
    : database_(database), tell_(std::move(tell)), folder_(GetReadWritePathConfigUserDSN(database) + "updates/") {
    // The folder has to exist before the first download is written into it.
    QDir().mkpath(folder_);
}

// The newest section; its lines read "key=<digest> *<file>". A name that leads out of the folder spoils the package.
UpdatePackages::Package UpdatePackages::readPackage(const QString& packageList) const {
    const TIniFile list(packageList);
    Package package;
    for (const QString& section : list.ReadSections())
        if (section != base && section > package.build) package.build = section;
    // From "file1=<32 hex digits> *E1.sql" the first group takes the digest and the second the
    // name.
    static const QRegularExpression line("^[^=]*=([0-9a-fA-F]{32}) \\*(.+)$");
    for (const QString& text : list.ReadSectionValues(package.build)) {
        const QRegularExpressionMatch match = line.match(text.trimmed());
        // One line that doesn't fit empties the whole package, and upload then refuses it, so part
        // of a package is never stored.
        if (!match.hasMatch() || SafeFileName(match.captured(2)) != match.captured(2)) return {};
        package.files.append({match.captured(2), match.captured(1)});
    }
    return package;
}

bool UpdatePackages::fetch(bool earlyRelease, const QStringList& files) {
    const FileServer server = updateServer(earlyRelease);
    // Stops at the first failure. What has arrived stays in the folder, and GetThisBuild skips it
    // next time if its digest is right.
    for (const QString& file : files)
        if (!fetchFile(server, QString("build-%1/client/%2").arg(BUILD_VERSION_MAJOR, file), folder_ + file)) return false;
    return true;
}

// True only when the server offers exactly one build, newer than this program, that this program
// is able to take. A build that isn't newer still comes back in versionFound, so callers have to
// go by the result.
bool UpdatePackages::MorvantIsClientUpdateAvailable(bool earlyRelease, QString& versionFound) {
    versionFound.clear();
    // The reason for each plain "return false" below; the other cases replace it.
    reason_ = "An update is not available at this time.";
    if (!IsSA(db1.UserName()) &&
        db1.ExecuteCommand(QString("SELECT IsAutoUpdate FROM CFG_UserProfile WHERE user_id = ") + QuotedStr(db1.UserName())) != u"1") {
        reason_ = "Only users with the permission \"Perform Automatic Update Checks\" can look for updates.";
        return false;
    }
    // Lists from an earlier check must not pass for new ones when the download fails.
    QFile::remove(folder_ + listName);
    QFile::remove(folder_ + digestName);
    if (!fetch(earlyRelease, {listName, digestName})) {
        reason_ = updateServer(earlyRelease).name.isEmpty()
                      ? "No update server has been set up: \"UpdateServer.ini\" is missing beside the program."
                      : "The update server can't be reached. Whether there is an update is unknown.";
        return false;
    }

    QFile digest(folder_ + digestName);
    if (!digest.open(QIODevice::ReadOnly) ||
        !same(QString::fromLatin1(digest.readLine()).section(" *", 0, 0).trimmed(), Md5ForFile(folder_ + listName)))
        return false;
    const TIniFile list(folder_ + listName);
    // The build is the five characters after the first star: "x*27-10.pkg" gives "27-10". Without
    // a star the result is empty and there is no update.
    const QString required = list.ReadString(base, "BaseBuildRequired").section(u'*', 1).left(5);
    QStringList builds = list.ReadSections();
    builds.removeAll(base);
    if (required.isEmpty() || required > gCalvaneBuild || builds.size() != 1) return false;
    versionFound = builds.first();
    return versionFound > gCalvaneBuild;
}

bool UpdatePackages::GetThisBuild(bool earlyRelease) {
    QString build;
    if (!MorvantIsClientUpdateAvailable(earlyRelease, build)) return refuse(QString(reason_));
    const Package package = readPackage(folder_ + listName);
    // Asks about the database, not the program: the build may be stored already while the
    // workstations still run the old one.
    if (StoredBuild() == build) {
        tell_("No new updates");
        return true;
    }
    QStringList missing; // what an interrupted download has left is not fetched again
    for (const PackageFile& file : package.files)
        if (!same(file.digest, Md5ForFile(folder_ + file.name))) missing.append(file.name);
    tell_(QString("Downloading update %1.").arg(build));
    if (!fetch(earlyRelease, missing)) return refuse("The update could not be downloaded.");
    if (upload(package, folder_)) return true;
    // The files that failed are fetched anew at the next try. Pre-check scripts stay, and are
    // fetched again only if their digest is wrong.
    for (const PackageFile& file : package.files)
        if (!file.isPreCheck()) QFile::remove(folder_ + file.name);
    return false;
}

// The files of the package are expected in the same folder as the list.
bool UpdatePackages::UploadFiles(const QString& packageList) {
    return upload(readPackage(packageList), QFileInfo(packageList).path() + u'/');
}

bool UpdatePackages::upload(const Package& package, const QString& folder) {
    tell_("Verifying downloads...");
    // All files are checked before the first script runs or the first row changes, so a damaged
    // package leaves the database as it was.
    for (const PackageFile& file : package.files)
        if (!same(file.digest, Md5ForFile(folder + file.name))) return refuse(QString("%1 is damaged. Nothing was stored.").arg(file.name));
    if (package.files.isEmpty()) return refuse("This is not the list of a package.");
    for (const PackageFile& file : package.files) {
        if (file.name.endsWith(signature)) continue;
        QFile proof(folder + file.name + signature);
        // The proof is looked for beside the file, under its full name with ".sig" added. A
        // missing one counts as unsigned, but only where signatures are asked for.
        if (SignaturesAreAsked() && !(proof.open(QIODevice::ReadOnly) && IsSigned(folder + file.name, proof.readAll())))
            return refuse(QString("%1 isn't signed by its maker. Nothing was stored.").arg(file.name));
    }
    // Pre-checks run straight from the folder; reason_ then holds what runScript has just
    // reported.
    for (const PackageFile& file : package.files)
        if (file.isPreCheck() && !runScript(folder + file.name, "PreCheck")) return refuse(QString("Auto Update - ") + reason_);
    // With its install script a build can be applied: that comes when the workstations find their installer.
    QList<PackageFile> files = package.files;
    // Files for "SQL:E" go to the end, their signature included, and the rest keep their order:
    // E1.sql, x.pkg, E1.sql.sig becomes x.pkg, E1.sql, E1.sql.sig. If storing breaks off before
    // them, StoredBuild doesn't tell the new build yet and GetThisBuild tries again.
    std::stable_partition(files.begin(), files.end(),
                          [&](const PackageFile& file) { return !file.storedName(package.build).startsWith(u"SQL:E"); });
    for (const PackageFile& file : files) {
        tell_(QString("Uploading: ") + file.name);
        store(file.storedName(package.build), folder + file.name, file.digest);
    }
    tell_("Upload complete");
    return true;
}

// Returns false so that callers can report and leave in one statement.
bool UpdatePackages::refuse(const QString& reason) {
    reason_ = reason;
    tell_(reason);
    return false;
}

// Large files travel in pieces and get their name when they are complete.
void UpdatePackages::store(const QString& name, const QString& fileName, const QString& digest) {
    const QString table = "QORSysWorkstationFiles";
    const auto remove = [&](const QString& row) {
        database_.Execute(QString("DELETE FROM %1 WHERE OSFileName = %2").arg(table, QuotedStr(row)));
    };
    const QString staging = "upload";
    // A broken upload may have left its unfinished row behind.
    remove(staging);
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) throw EAbort();
    // The first round runs even for an empty file, as the rename below needs a row.
    for (int piece = 1; piece == 1 || !file.atEnd(); ++piece) {
        const QString chunk = QString("chunk%1").arg(piece);
        remove(chunk);
        TStoredProcedure load("QORUpLoad", database_);
        load["OSFilename"].SetAsString(chunk);
        load["BinaryImage"].SetAsBytes(file.read(PieceSize));
        load.Execute();
        TStoredProcedure merge("BINARY_WSF_MERGE_ROW", database_);
        merge["RowKeySource"].SetAsString(chunk);
        merge["RowKeyTarget"].SetAsString(staging);
        // The first piece starts the row "upload"; the later ones are added to its end, so their
        // order matters.
        merge["IsAppend"].SetAsBoolean(piece > 1);
        merge.Execute();
        remove(chunk);
    }
    // Removing the old row and giving its name to the new one belong together: if only the first
    // took effect, the workstations would find no file at all.
    Transaction transaction(database_);
    remove(name);
    database_.Execute(QString("UPDATE %1 SET MD5CheckSum = %2, OSFileName = %3 WHERE OSFileName = %4")
                          .arg(table, QuotedStr(digest.toUpper()), QuotedStr(name), QuotedStr(staging)));
    transaction.commit();
}

void UpdatePackages::DeleteBuild(const QString& build, const QString& except) {
    // An empty build would turn the first pattern into "SQL:%%", which matches the scripts of all
    // builds.
    if (build.isEmpty() || build == except) return;
    database_.Execute(
        QString("DELETE FROM QORSysWorkstationFiles WHERE OSFileName LIKE %1 OR OSFileName LIKE "
                "%2 OR OSFileName LIKE %3")
            .arg(QuotedStr(QString("SQL:%") + build + u'%'), QuotedStr(build + "SETUP.EXE%"), QuotedStr(QString("REP:%1:%").arg(build))));
}

QString UpdatePackages::StoredBuild() const {
    // The highest name wins, compared as text. Skipping the five characters of "SQL:E" turns
    // "SQL:E27-S9" into "27-S9", and a ".sig" at the end is cut off as well.
    return database_.ExecuteCommand("SELECT MAX(OSFileName) FROM QORSysWorkstationFiles WHERE OSFilename LIKE 'SQL:E[0-9][0-9]-%'")
        .mid(5, 5);
}

static void tellInstallFailed(const QString& results) {
    QGuiApplication::clipboard()->setText(results);
    showError(QString("The automatic update has failed.\r\n\r\nA log of the error that caused the failure "
                      "is located at the following location:\r\n\r\n%1\r\n\r\nThis file location is now "
                      "on the Windows clipboard for possible pasting\r\ninto an editor or Windows "
                      "Explorer.\r\n\r\nPlease contact Calvane product support for advice on how to "
                      "proceed.\r\nMake sure that your pre-upgrade database backup is available\r\nbecause "
                      "you may need to restore your database from the backup.")
                  .arg(results));
}

// Runs the stored scripts of the newest build one by one and stops at the first that can't be
// written, isn't accepted or fails. What earlier scripts have done stays done.
bool UpdatePackages::DoScriptApplies() {
    reason_.clear();
    const QString build = StoredBuild();
    if (build.isEmpty()) {
        showError("There is no install script in this database. Nothing was changed.");
        return false;
    }
    for (const Script& script : scripts) {
        const QString name = QLatin1String(script.letter) + build;
        const ResultSet stored = database_.Query(QString("SELECT BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = ") +
                                                 QuotedStr(QString("SQL:") + name));
        if (stored.isEmpty()) continue; // only the first one is in every package
        const QString fileName = folder_ + name + ".SQL";
        // ReplaceFile answers with the reason for a failure; an empty answer means that the file
        // was written.
        if (const QString reason = ReplaceFile(fileName, stored.bytes(0, 0).toByteArray()); !reason.isEmpty()) {
            showError(QString("The script \"%1\" could not be written: %2").arg(fileName, reason));
            return false;
        }
        const ResultSet proof = database_.Query(QString("SELECT BinaryImage FROM QORSysWorkstationFiles WHERE OSFileName = ") +
                                                QuotedStr(QString("SQL:") + name + signature));
        // The check reads the file on disk, the same one that runs next. Without a stored
        // signature IsSigned gets an empty one and decides.
        if (!IsSigned(fileName, proof.isEmpty() ? QByteArray() : proof.bytes(0, 0).toByteArray())) {
            showError(QString("The script \"%1\" isn't signed by its maker and was not run.").arg(name));
            return false;
        }
        if (runScript(fileName, QLatin1String(script.name))) continue;
        // Only a failed install script brings up the advice about the backup; for the others the
        // message from runScript has to do.
        if (*script.letter == 'E') tellInstallFailed(folder_ + name + "-ScriptResults.txt");
        return false;
    }
    return true;
}

// A script has done its work when it says so and nothing in it failed.
bool UpdatePackages::runScript(const QString& fileName, const QString& name) {
    tell_(name);
    const QString results = ChangeExtension(fileName, {}) + "-ScriptResults.txt";
    // A confirmation left by an earlier run would otherwise count for this one.
    QFile::remove(results);
    MessageLog log(results);
    // The longer limit holds for this script only; the old value comes back on every way out,
    // exceptions included.
    const QScopedValueRollback patience(database_.FQueryTimeout, 18000);
    const bool good = RunScriptFile(
        database_, fileName,
        [this, &name](const QString& step) {
            if (!step.isEmpty()) tell_(name + " - " + step);
        },
        &log);
    QFile file(results);
    // Stays false when the log can't be opened, so a run without a readable log counts as failed.
    bool confirmed = false;
    if (file.open(QIODevice::ReadOnly))
        for (const QByteArray& line : file.readAll().split('\n'))
            confirmed |= line.contains(" : $$ Script Check OK $$"); // and not within the statement that prints it
    if (!good || !confirmed) return refuse(QString("%1: Failure. %2 says what went wrong").arg(name, results));
    tell_(name + ": Success");
    return true;
}
