#include "core/enciphered_ini.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "core/secrets.h"
#include "core/system_facts.h"
#include "support/files.h"
#include "support/print_text.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <cerrno>
#include <csignal>
#include <sys/resource.h>

namespace {

struct Files : testing::Test {
    QTemporaryDir folder;

    QString path(const QString& name) { return folder.filePath(name); }
    void write(const QString& name, const QByteArray& text) { writeFile(path(name), text); }
    QByteArray read(const QString& name) {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "no file";
    }
};

} // namespace

TEST_F(Files, IniKeepsWhatItDoesNotUnderstand) {
    write("Grid.INI", "; by hand\r\n[GRID_One]\r\n;003=old\r\n001=0120 R T MONEY               Pay Rate\r\nodd line\r\n\r\n"
                      "[Calvane\\Visual]\r\nFile=C:\\Temp\\a=b, \"c\" \r\n");
    {
        TIniFile ini(path("GRID.ini"));
        EXPECT_EQ(ini.ReadString("grid_one", "001"), "0120 R T MONEY               Pay Rate");
        EXPECT_EQ(ini.ReadString("Calvane\\Visual", "FILE"), "C:\\Temp\\a=b, \"c\" ");
        EXPECT_EQ(ini.ReadString("Calvane\\Visual", "other", "none"), "none");
        EXPECT_EQ(ini.ReadString("GRID_One", "odd line", "none"), "none");
        EXPECT_EQ(ini.ReadSection("GRID_One"), QStringList("001"));
        ini.WriteString("GRID_ONE", "002", "two\nlines");
        ini.WriteString("New", "é", "1");
        ini.DeleteKey("calvane\\visual", "file");
        ini.DeleteKey("None", "file");
        EXPECT_EQ(ini.ReadString("GRID_One", "002"), "two lines") << "before it is stored";
        EXPECT_EQ(ini.ReadString("Calvane\\Visual", "File", "gone"), "gone");
    }
    EXPECT_EQ(read("Grid.INI"), "; by hand\r\n[GRID_One]\r\n;003=old\r\n001=0120 R T MONEY               Pay Rate\r\nodd line\r\n"
                                "002=two lines\r\n\r\n[Calvane\\Visual]\r\n[New]\r\né=1\r\n");
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 1);
}

TEST_F(Files, IniGivesNumbersOrWhatIsUsual) {
    write("old.ini", "[Zo\xEB]\nLeft=120 \nTop=middle\nOpen=1\nShut=0\n[Other]\nTop=2\n");
    TIniFile ini(path("old.ini"));
    EXPECT_EQ(ini.ReadSections(), QStringList({"Zoë", "Other"}));
    EXPECT_EQ(ini.ReadInteger("Zoë", "Left", 5), 120);
    EXPECT_EQ(ini.ReadInteger("Zoë", "Top", 5), 5);
    EXPECT_TRUE(ini.ReadBool("Zoë", "Open") && !ini.ReadBool("Zoë", "Shut", true) && ini.ReadBool("Zoë", "Top", true));
    ini.EraseSection("zoë");
    ini.WriteBool("Other", "Open", true);
    ini.WriteInteger("Other", "Top", 3);
    EXPECT_TRUE(ini.Save());
    EXPECT_EQ(read("old.ini"), "[Other]\nTop=3\nOpen=1\n");
}

TEST_F(Files, IniWritersKeepEachOthersValues) {
    TIniFile first(path("new/work.ini")), second(path("new/WORK.INI"));
    first.WriteString("Login", "User", "anna");
    EXPECT_TRUE(first.Save());
    TIniFile third(path("new/WORK.INI"));
    third.WriteString("Login", "User", "bert");
    EXPECT_TRUE(third.Save());
    first.WriteString("Login", "Server", "main");
    EXPECT_TRUE(first.Save());
    EXPECT_TRUE(first.Save()) << "nothing is left to do";
    EXPECT_EQ(read("new/work.ini"), "[Login]\nUser=bert\nServer=main\n") << "what it has stored before is old by now";

    TIniFile blocked("/proc/none/work.ini");
    blocked.WriteString("Login", "User", "anna");
    EXPECT_FALSE(blocked.Save());
}

TEST_F(Files, AFullDiskLeavesTheSettingsAsTheyWere) {
    write("work.ini", "[A]\nB=1\n");
    TIniFile ini(path("work.ini"));
    ini.WriteString("A", "B", "2");
    TEncryptedIniFile queue(path("intake.dat"));
    queue.WriteString("A", "B", "1");
    EXPECT_TRUE(queue.Flush());
    const QByteArray queued = read("intake.dat");
    queue.WriteString("A", "B", "2");
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const auto usual = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool saved = ini.Save(), flushed = queue.Flush();
    const QString reason = ReplaceFile(path("work.ini"), "x");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, usual);
    EXPECT_FALSE(saved || flushed);
    EXPECT_EQ(read("intake.dat"), queued);
    EXPECT_EQ(reason, qt_error_string(EFBIG));
    EXPECT_EQ(read("work.ini"), "[A]\nB=1\n");
    EXPECT_TRUE(ini.Save()) << "when there is room again";
}

TEST_F(Files, FoldersAndNames) {
    SetForcedPath(folder.path());
    EXPECT_EQ(GetReadWritePathUser(), folder.path() + "/Calvane/");
    for (const QString& chosen : {folder.path(), path("gone"), QString()}) {
        TIniFile(WorkIniFile()).WriteString("Export", "DefaultSaveFolder", chosen);
        EXPECT_EQ(SaveDialogFolder(), chosen == folder.path() ? chosen : GetReadWritePathUser());
    }
    EXPECT_EQ(OpenDialogFolder("EM01"), GetReadWritePathUser());
    RememberFileOpenDlgFolder("EM01", path("cv.doc"));
    RememberFileOpenDlgFolder("EM01", ""); // nothing was chosen
    EXPECT_EQ(OpenDialogFolder("EM01", "/tmp"), folder.path() + '/') << "where one was last";
    EXPECT_EQ(OpenDialogFolder("CM01", "/tmp"), "/tmp") << "in each screen";
    for (const auto& [stored, means] : {std::pair{" Excel ", "Excel"}, {"none", ""}, {"", ""}}) {
        EXPECT_TRUE(StoreLocalConfig(Local::ExportFormat, stored));
        EXPECT_EQ(LocalConfig(Local::ExportFormat), means);
    }
    SetForcedPath({});
    EXPECT_TRUE(GetReadWritePathUser().endsWith("/Calvane/"));

    for (const auto& [folder, whole] : {std::pair{" /a ", "/a/"}, {"/a/", "/a/"}, {" ", ""}}) EXPECT_EQ(AddBackSlash(folder), whole);
    EXPECT_EQ(ChangeExtension("/a.b/report.old.rpt", "txt"), "/a.b/report.old.txt");
    EXPECT_EQ(ChangeExtension("/a.b/report", ".pdf"), "/a.b/report.pdf");
    EXPECT_EQ(ChangeExtension("report.rpt", ""), "report");
    EXPECT_EQ(AppendToFileName("/x/a.txt", "-1"), "/x/a-1.txt");
    EXPECT_EQ(NonExistingFileName(path("a.txt")), path("a.txt"));
    write("a.txt", "");
    EXPECT_TRUE(NonExistingFileName(path("a.txt")).startsWith(path("a-")));
    EXPECT_EQ(FindFile(path("A.TXT")), path("a.txt"));

    const std::pair<const char*, const char*> names[] = {
        {"../../etc/passwd", "passwd"}, {"C:\\x\\my cv:\t2.doc", "my cv2.doc"}, {"..", ""}, {".", ""}, {"a/", ""}, {"", ""}};
    for (const auto& [name, safe] : names) EXPECT_EQ(SafeFileName(name), safe) << name;
}

// Two that share one would overwrite each other.
TEST(LocalSettings, HaveKeysOfTheirOwn) {
    const QString source = testFileContent("../src/core/local_settings.h");
    static const QRegularExpression entry("constexpr \\w+ \\w+(\\{\"\\w+\", \"\\w+\")");
    QStringList keys;
    for (const auto& found : entry.globalMatch(source)) keys += found.captured(1);
    EXPECT_GT(keys.size(), 20);
    EXPECT_EQ(keys.removeDuplicates(), 0);
}

TEST_F(Files, EncipheredIniKeepsItsFormat) {
    const QString name = path("intake.dat");
    {
        TEncryptedIniFile file(name);
        file.WriteString("Master", "User", "anna");
        file.WriteString("master", "Note", QString(250, 'x'));
        file.WriteString("Second", "a=b", "c=d\r");
        file.WriteString("Master", "User", "bert");
        EXPECT_TRUE(file.Flush());
    }
    const QByteArray stored = read("intake.dat");
    EXPECT_EQ(stored.size(), 9 + 10 + 256 + 9 + 9);
    EXPECT_EQ(stored.first(9).toHex(), "55d7c633aa55391060") << "older files could not be read any more";
    EXPECT_EQ(stored[0] ^ stored[256], '[' ^ 'x'); // the disguise begins anew with each block
    EXPECT_EQ(QFileInfo(name).permissions() & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());

    const TEncryptedIniFile file(name);
    EXPECT_EQ(file.ReadString("MASTER", "User"), "bert");
    EXPECT_EQ(file.ReadString("Master", "user", "none"), "none");
    EXPECT_EQ(file.ReadSection("Master"), QStringList({"User", "Note"}));
    EXPECT_TRUE(file.ExportFile(path("plain.txt")));
    EXPECT_TRUE(read("plain.txt").startsWith("[Master]\r\nUser=bert\r\nNote=xxx"));
}

TEST_F(Files, SecretsOpenOnlyWithTheUsersKey) {
    SetForcedPath(path("anna"));
    const QString sealed = SealSecret("pass wörd");
    EXPECT_NE(sealed, SealSecret("pass wörd"));
    EXPECT_EQ(OpenSecret(sealed), "pass wörd");
    const QFileInfo key(GetReadWritePathUser() + "secret.key");
    EXPECT_EQ(key.permissions() & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());
    SetForcedPath(path("bert"));
    EXPECT_EQ(OpenSecret(sealed), "");
    for (const char* text : {"", "plain", "AAAA"}) EXPECT_EQ(OpenSecret(text), "");
    SetForcedPath(path("carl"));
    QDir().mkpath(path("carl/Calvane"));
    write("carl/Calvane/secret.key", "");
    EXPECT_EQ(OpenSecret(SealSecret("new")), "new") << "a damaged key is replaced";
    SetForcedPath({});

    const QString shared = NewSharedKey(), other = NewSharedKey();
    EXPECT_EQ(OpenSecret(SealSecret("office", shared), shared), "office");
    EXPECT_EQ(OpenSecret(SealSecret("office", shared), other), "");
    EXPECT_EQ(SealSecret("office", "12ab"), "") << "no key";

    const QString hash = HashPassword("x");
    EXPECT_TRUE(PasswordMatches(hash, "x"));
    EXPECT_FALSE(PasswordMatches(hash, "X"));
    EXPECT_FALSE(PasswordMatches(hash, hash));
    EXPECT_TRUE(PasswordMatches("older", "older"));
}

TEST(SystemFacts, DescribeTheWorkstation) {
    QString remote;
    for (const char* session : {"XRDP_SESSION", "ICA_CLIENT_NAME", "none"}) {
        qputenv(session, "1");
        for (const Fact& fact : SystemFacts()) remote += fact.name == "Remote Session" ? fact.value : "";
        qunsetenv(session);
    }
    EXPECT_EQ(remote, "YesYesNo");
    QHash<QString, int> megabytes;
    for (const Fact& fact : SystemFacts()) {
        EXPECT_NE(fact.value, "") << fact.name.toStdString();
        megabytes[fact.name] = fact.value.section(' ', 0, 0).toInt();
    }
    EXPECT_LT(megabytes["Available Physical Memory"], megabytes["Total Physical Memory"]);

    const QTemporaryDir folder;
    const QString program = folder.filePath("client");
    ASSERT_TRUE(QFile::copy(QStandardPaths::findExecutable("sleep"), program));
    QProcess updated;
    updated.start(program, {"60"});
    ASSERT_TRUE(updated.waitForStarted());
    QFile::remove(program);
    QStringList found;
    for (const RunningProcess& process : RunningProcesses())
        if (process.id == QCoreApplication::applicationPid() || process.id == updated.processId()) found += process.folder + process.name;
    updated.kill();
    updated.waitForFinished();
    found.sort();
    QStringList expected{QCoreApplication::applicationFilePath(), program};
    expected.sort();
    EXPECT_EQ(found, expected);
}
