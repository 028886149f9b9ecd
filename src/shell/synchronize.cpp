/*
 * Brings the files in a workstation's folder up to date from two sources, the program's own folder
 * and the database. SynchronizeWorkstation takes the steps in a fixed order and reports each with
 * a percentage. The dropdown codes it queries are written to IOCODES.INI and also loaded, and the
 * loaded lists then give the tree files. GetIOTables is the short way in: it reads IOCODES.INI and
 * starts the whole run only when that fails. A file that can't be written ends the run with
 * EAbort.
 */
#include "shell/synchronize.h"

#include "core/code_lists.h"
#include "core/constants.h"
#include "core/errors.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/stored_procedure.h"
#include "screens/settings.h"
#include "screens/user.h"

#include <QDir>
#include <QSaveFile>

#include <algorithm>

namespace {

const QString templatePrefix = QStringLiteral("INVOICING TEMPLATE:");

// QSaveFile writes to a temporary file and puts it in place of the old one at commit, so a failure
// leaves the old file whole. The count is compared because a write may take fewer bytes than it
// was given. EAbort keeps the caller from going on to its later steps.
void write(const QString& fileName, const QByteArray& content) {
    QSaveFile file(fileName);
    if (file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.commit()) return;
    showError(QStringLiteral("This workstation's file\r\r\"%1\"\r\rcannot be written.\r\r%2")
                  .arg(QDir::toNativeSeparators(fileName), file.errorString()));
    throw EAbort();
}

// Lookups by tree read a file in which tabs tell how deep a code lies. That follows from its length.
struct Tree {
    const char* fileName;
    const char* table;
    // The code lengths, in characters, at which a deeper level begins. An initializer_list doesn't
    // own its numbers; these live on because the array below is initialised directly at namespace
    // scope.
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
        // Each listed length that the code reaches adds one tab. With {3, 4, 6, 7} a code of six
        // characters reaches 3, 4 and 6 and gets three tabs; one of two characters gets none.
        const auto depth = std::count_if(tree.lengths.begin(), tree.lengths.end(),
                                         [&code](int length) { return code.code.size() >= length; });
        text += QString(depth, u'\t') + code.shown() + u'\n';
    }
    return text.toUtf8();
}

// Files that come with the program and are read from the folder of the database.
void copyProgramFiles(const QString& folder) {
    static const QStringList patterns{"dotcode*.ini", "grouping.dat", "label.dbf", "label.dat", "batch.ini", "*.rpt"};
    const QDir program(GetReadOnlyPathApplication());
    for (const QString& name : program.entryList(patterns, QDir::Files)) {
        // An existing batch.ini is kept, while the other files are overwritten on each run. Case
        // is ignored here because entryList matches its patterns that way too.
        if (name.compare(u"batch.ini", Qt::CaseInsensitive) == 0 && QFile::exists(folder + name)) continue;
        QFile file(program.filePath(name));
        if (file.open(QIODevice::ReadOnly)) write(folder + name, file.readAll());
    }
}

void writeCustomInformation(TQORDatabase& database, const QString& folder) {
    TStoredProcedure stored(QStringLiteral("QORGetCFGFile"), database);
    stored["TheExtension"].SetAsString(QStringLiteral("INI"));
    stored.Execute();
    const QString fileName = folder + QStringLiteral("SYNCINFO.INI");
    // The three values are added to a prepared copy, and only the finished text replaces
    // SYNCINFO.INI, so nobody reads one that still lacks them.
    const QString prepared = fileName + QStringLiteral(".new");
    write(prepared, stored["TheBinary"].GetAsBytes());
    const QString path = QStringLiteral("Path");
    TIniFile information(prepared);
    information.WriteString(path, QStringLiteral("WorkstationDate"),
                            database.ConfigString(QStringLiteral("Calvane\\ServerManager\\LastUpdate")));
    information.WriteString(path, QStringLiteral("ServerVersion"), User.DataBaseVersion);
    information.WriteString(path, QStringLiteral("SynchroVersion"), gCalvaneBuild);
    information.Save();
    QFile file(prepared);
    if (file.open(QIODevice::ReadOnly)) write(fileName, file.readAll());
    file.remove();
}

void writeInvoiceTemplates(TQORDatabase& database, const QString& folder) {
    const QStringList stored = database
                                   .Query(QStringLiteral("SELECT osfilename FROM qorsysworkstationfiles "
                                                         "WHERE osfilename LIKE '%1%'")
                                              .arg(templatePrefix))
                                   .texts();
    // SafeFileName gets only what follows the prefix, and a template for which it returns nothing
    // is skipped. The full name, prefix included, is still needed to fetch the content.
    for (const QString& name : stored)
        if (const QString fileName = SafeFileName(name.mid(templatePrefix.size())); !fileName.isEmpty())
            write(folder + fileName, WorkstationFile(database, name));
}

QString codeFile(TQORDatabase& database) {
    return GetReadWritePathConfigUserDSN(database) + QStringLiteral("IOCODES.INI");
}

} // namespace

QByteArray WorkstationFile(TQORDatabase& database, const QString& name) {
    TStoredProcedure stored(QStringLiteral("QORConfigGetWorkstationFile"), database);
    stored["OSFilename"].SetAsString(name);
    stored.Execute();
    return stored["BinaryImage"].GetAsBytes();
}

void SynchronizeWorkstation(TQORDatabase& database, const SynchronizeProgress& tell) {
    const QString folder = GetReadWritePathConfigUserDSN(database);
    tell(Settings.hideDOTs ? QStringLiteral("Reading Codes") : QStringLiteral("Reading DOT Codes"), 2);
    copyProgramFiles(folder);
    tell(QStringLiteral("Reading Custom Information"), 54);
    writeCustomInformation(database, folder);

    tell(QStringLiteral("Reading Dropdown Codes"), 60);
    // A code without a description stands alone on its line, with no space after it; "A1" with
    // "Clerk" becomes "A1 Clerk".
    const QStringList lines =
        database
            .Query(QStringLiteral("SELECT RTRIM(Code) + CASE Description WHEN '' THEN '' ELSE ' ' + "
                                  "RTRIM(Description) END FROM QORSysFileIOIni ORDER BY LineNumber"))
            .texts();
    // If the table has no rows, the IOCODES.INI of an earlier run stays as it is. join sets line
    // ends only between lines, so the last one is added by hand.
    if (!lines.isEmpty()) write(codeFile(database), lines.join(u'\n').toUtf8() + '\n');

    tell(QStringLiteral("Reading Invoicing Templates"), 84);
    writeInvoiceTemplates(database, folder);

    tell(QStringLiteral("Converting SIC Codes"), 95);
    // This has to come before the trees, because treeOf takes its codes from the loaded lists and
    // not from the query.
    ReadCodeLists(lines);
    for (const Tree& tree : trees) write(folder + QLatin1String(tree.fileName), treeOf(tree));
    tell(QStringLiteral("Updated"), 100);
}

void GetIOTables(TQORDatabase& database, const SynchronizeProgress& tell) {
    if (!ReadCodeFile(codeFile(database))) SynchronizeWorkstation(database, tell);
}
