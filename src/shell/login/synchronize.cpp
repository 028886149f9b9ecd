/*
 * Writes what the office's database holds into this workstation's folder for that database, and
 * decides at login whether those files are still current. GetIOTables() reads the code file; if
 * that fails, or the stored origin differs from the present one, SynchronizeWorkstation() makes
 * everything anew. All its files go through one Files object, which stops writing at the first
 * failure. The code lists in memory are filled on the way, and the tree files are made from them,
 * so that order must stay.
 */
#include "shell/login/synchronize.h"

#include "core/code_lists.h"
#include "core/constants.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/custom_captions.h"
#include "database/stored_procedure.h"
#include "screens/session/user.h"
#include "shell/login/occupations.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>
#include <array>

namespace {

const QString templatePrefix = "INVOICING TEMPLATE:";

// Writes files whole. The first one that fails says why; the session goes on with what is in memory.
class Files {
public:
    explicit Files(QString folder) : folder_(std::move(folder)) {}
    // Plain joining: the folder has to end with its separator.
    QString path(const QString& name) const { return folder_ + name; }

    void write(const QString& name, const QByteArray& content) {
        // After one failure the remaining writes do nothing, so a full disk brings one message and
        // not one for each file.
        if (failed_) return;
        // An empty reason means that the file has been replaced.
        const QString reason = ReplaceFile(path(name), content);
        failed_ = !reason.isEmpty();
        if (failed_) TellUnwritable(path(name), reason);
    }

private:
    QString folder_;
    bool failed_ = false;
};

// Lookups by tree read a file in which tabs tell how deep a code lies. That follows from its length.
struct Tree {
    const char* fileName;
    const char* table;
    std::initializer_list<int> lengths;
};
const Tree trees[] = {
    {"SOC.INI", "IO_SOCCODE", {3, 4, 6, 7}},
    {"SIC.INI", "IO_INDUSTRYCODE", {2, 3, 4, 5}},
    {"SKILLS.INI", "IO_SKILL", {2, 4, 6}},
    {"CREDENTIALS.INI", "IO_CREDENTIAL", {2, 4, 6}},
    {"ASSIGNMENTREQUIREMENTS.INI", "IO_ASSIGNMENTREQUIREMENTS", {2, 4, 6}},
};

QByteArray treeOf(const Tree& tree) {
    QString text;
    for (const Code& code : IOS(QLatin1String(tree.table)).codes) {
        // The depth is the number of lengths that the code reaches. With {2, 3, 4, 5} a code of
        // two characters gets one tab and one of four gets three; a code shorter than 2 gets none.
        // Codes keep the order of the table in memory.
        const auto depth =
            std::count_if(tree.lengths.begin(), tree.lengths.end(), [&code](int length) { return code.code.size() >= length; });
        text += QString(depth, u'\t') + CodeDashDescription(code.code, code.description) + u'\n';
    }
    return text.toUtf8();
}

// Files that come with the program and are read from the folder of the database.
void copyProgramFiles(Files& files) {
    // QDir compares these patterns without regard to case, so "dotcode*.ini" finds DOTCODE.INI
    // too.
    static const QStringList patterns{"dotcode*.ini", "grouping.dat", "label.dbf", "label.dat", "batch.ini", "*.rpt"};
    const QDir program(GetReadOnlyPathApplication());
    for (const QString& name : program.entryList(patterns, QDir::Files)) {
        // An existing batch.ini in the user's folder is kept; the other files are replaced at each
        // synchronisation.
        if (name.compare(u"batch.ini", Qt::CaseInsensitive) == 0 && QFile::exists(files.path(name))) continue;
        QFile file(program.filePath(name));
        if (file.open(QIODevice::ReadOnly)) files.write(name, file.readAll());
    }
}

void writeCustomInformation(TQORDatabase& database, Files& files) {
    TStoredProcedure stored("QORGetCFGFile", database);
    stored["TheExtension"].SetAsString("INI");
    stored.Execute();
    files.write("SYNCINFO.INI", stored["TheBinary"].GetAsBytes());
}

// What the files of this workstation were made from. They tell it when all of them are there.
struct Origin {
    const char* key;
    QString value;
};
// A change in one of the three is enough to make the files old: a new build of the program on an
// unchanged database has them written again.
std::array<Origin, 3> originNow(TQORDatabase& database) {
    return {{{"ServerVersion", User.DataBaseVersion},
             {"SynchroVersion", gCalvaneBuild},
             {"WorkstationDate", database.Config(Key::WorkstationFilesUpdated).trimmed()}}};
}
void writeOrigin(TQORDatabase& database) {
    TIniFile file(CustomLabelINIFileName(database));
    for (const auto& [key, value] : originNow(database)) file.WriteString("Path", QLatin1String(key), value);
}
bool isOld(TQORDatabase& database) {
    const TIniFile file(CustomLabelINIFileName(database));
    for (const auto& [key, value] : originNow(database))
        if (file.ReadString("Path", QLatin1String(key)) != value) return true;
    return false;
}

void writeInvoiceTemplates(TQORDatabase& database, Files& files) {
    // arg() replaces %1 and leaves the last % as the wildcard, which gives LIKE 'INVOICING
    // TEMPLATE:%'.
    const QStringList stored = database
                                   .Query(QString("SELECT osfilename FROM qorsysworkstationfiles "
                                                  "WHERE osfilename LIKE '%1%'")
                                              .arg(templatePrefix))
                                   .texts();
    // The prefix is cut off, so "INVOICING TEMPLATE:Summer.rpt" is written as Summer.rpt. A name
    // of which SafeFileName() leaves nothing is passed over.
    for (const QString& name : stored)
        if (const QString fileName = SafeFileName(name.mid(templatePrefix.size())); !fileName.isEmpty())
            files.write(fileName, WorkstationFile(database, name));
}

const QString codeFile = "IOCODES.INI";

} // namespace

void TellUnwritable(const QString& fileName, const QString& reason) {
    static QString told; // one message is enough for all files of a folder
    const QString folder = QFileInfo(fileName).path();
    // After the first message, folders at or below the user's settings folder stay quiet; one that
    // lies elsewhere is still reported.
    if (told.isEmpty() || !folder.startsWith(told))
        showError(QString("Calvane cannot write to the folder of your settings.\r\r%1\r\r%2\r\r"
                          "You can work, but what you set on this workstation will be forgotten.")
                      .arg(QDir::toNativeSeparators(folder), reason));
    // The last character, the separator, goes, because QFileInfo::path() gives folders without one
    // and the settings folder itself would not match.
    told = GetReadWritePathUser().chopped(1);
}

QByteArray WorkstationFile(TQORDatabase& database, const QString& name) {
    TStoredProcedure stored("QORConfigGetWorkstationFile", database);
    stored["OSFilename"].SetAsString(name);
    stored.Execute();
    return stored["BinaryImage"].GetAsBytes();
}

void SynchronizeWorkstation(TQORDatabase& database, const SynchronizeProgress& tell) {
    Files files(GetReadWritePathConfigUserDSN(database));
    tell(db1.Config(Key::HideDOT) ? "Reading Codes" : "Reading DOT Codes", 2);
    copyProgramFiles(files);
    tell("Reading Custom Information", 54);
    writeCustomInformation(database, files);

    tell("Reading Dropdown Codes", 60);
    // Each line is a code, then a blank and its description if it has one: "01 Crops", or just
    // "01".
    const QStringList lines = database
                                  .Query("SELECT RTRIM(Code) + CASE Description WHEN '' THEN '' ELSE ' ' + "
                                         "RTRIM(Description) END FROM QORSysFileIOIni ORDER BY LineNumber")
                                  .texts();
    // Fills the lists behind IOS(), from which treeOf() takes its codes further down.
    ReadCodeLists(lines);
    // Without any lines the older code file stays, instead of being replaced by an empty one.
    if (!lines.isEmpty()) files.write(codeFile, lines.join(u'\n').toUtf8() + '\n');
    // Where the program brings its own DOTCODE.INI, copyProgramFiles() has dealt with it already;
    // otherwise the occupation files are generated.
    if (!QFile::exists(FindFile(GetReadOnlyPathApplication() + "DOTCODE.INI"))) {
        const QMap<QString, QByteArray> occupations = OccupationFiles();
        for (auto file = occupations.begin(); file != occupations.end(); ++file) files.write(file.key(), *file);
    }

    tell("Reading Invoicing Templates", 84);
    writeInvoiceTemplates(database, files);

    tell("Converting SIC Codes", 95);
    for (const Tree& tree : trees) files.write(QLatin1String(tree.fileName), treeOf(tree));
    // Comes after the files, so that a run broken off by an exception doesn't record the new
    // origin.
    writeOrigin(database);
    tell("Updated", 100);
}

void GetIOTables(TQORDatabase& database, const SynchronizeProgress& tell) {
    const bool read = ReadCodeFile(GetReadWritePathConfigUserDSN(database) + codeFile);
    // An empty CodeGeoState betrays a file that could be read but isn't whole. The origin is
    // compared last, when the cheaper signs have found nothing. No second reading is needed after
    // synchronising, which has filled the lists itself.
    if (!read || IOS("CodeGeoState").codes.empty() || isOld(database)) // missing, damaged or old
        SynchronizeWorkstation(database, tell);
}
