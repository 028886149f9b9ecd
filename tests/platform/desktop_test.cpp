/*
 * Checks what is handed to the desktop's programs and which name the save dialog returns. Programs
 * catches addresses inside the process, while small scripts take the place of the sound player and
 * xdg-open and leave a trace or fail. Players and openers work in the background, so the tests
 * wait for that trace or for a message. URL handlers belong to the whole process and have to be
 * removed before the next test.
 */
#include "platform/desktop.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/own_programs.h"
#include "support/row_menu.h"

#include <gtest/gtest.h>

#include <QDesktopServices>
#include <QFile>
#include <QObject>
#include <QTemporaryDir>
#include <QTest>
#include <QUrl>

namespace {

struct Programs : QObject { // stands for the desktop's programs
    Q_OBJECT
public:
    Programs() {
        // A handler is called in place of the system's program for its scheme. File is among them
        // so that a path let through by mistake lands in opened and starts nothing.
        for (const char* kind : kinds) QDesktopServices::setUrlHandler(kind, this, "open");
    }
    ~Programs() override {
        // The handlers point to this object, so they must go before it does.
        for (const char* kind : kinds) QDesktopServices::unsetUrlHandler(kind);
    }
    Q_SLOT void open(const QUrl& url) { opened << url.toString(QUrl::FullyEncoded); }
    QStringList opened;

private:
    static constexpr const char* kinds[] = {"http", "https", "mailto", "tel", "file"};
};

} // namespace

TEST(Desktop, OpensAddressesButNoFilesAndPrograms) {
    Programs programs;
    EXPECT_TRUE(openAddress("www.example.com/a b"));
    EXPECT_TRUE(openAddress(" https://example.com/?q=O'Brien%20%26%20Sons "));
    // Only the plus and the digits may reach the phone program.
    EXPECT_TRUE(dial("+1 (555) 019-2000 office"));
    EXPECT_TRUE(openAddress("tel:5550142000"));
    EXPECT_TRUE(openAddress("mailto:ann@example.com"));
    for (const char* refused : {"file:///etc/passwd", "/bin/sh", "smb://host/x", "javascript:alert(1)", ""})
        EXPECT_FALSE(openAddress(refused)) << refused;
    // Compared after the refusals, so it also shows that none of them was handed on.
    EXPECT_EQ(programs.opened, QStringList({"http://www.example.com/a%20b", "https://example.com/?q=O'Brien%20%26%20Sons",
                                            "tel:+15550192000", "tel:5550142000", "mailto:ann@example.com"}));
}

TEST(Desktop, PlaysSoundsWithThePlayerThatIsThere) {
    const OwnPrograms folder;
    const QString player = folder.filePath("pw-play"), sound = folder.filePath("my alarm.wav");
    // $0 is the script's own path, so its arguments land in pw-play.heard beside it.
    writeProgram(player, "echo \"$@\" > \"$0.heard\"\n");
    writeFile(sound, {});
    playSound(sound);
    // The shell creates the file before echo fills it, so the wait is for content.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile(player + ".heard").size() > 0; }, 5000));
    QFile heard(player + ".heard");
    ASSERT_TRUE(heard.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString::fromUtf8(heard.readAll()).trimmed(), sound);
}

TEST(Desktop, TellsThatThereIsNoProgramForAFile) {
    const OwnPrograms folder;
    const QString file = folder.filePath("plan.dwg");
    writeFile(file, "x");
    folder.Add("xdg-open", "exit 3\n");
    tellMissingPrograms();
    // First the opener fails, then PATH leads nowhere and it isn't found. Both must end in the
    // same message, though openFile has already returned true.
    for (const bool isOpenerThere : {true, false}) {
        Heard heard;
        if (!isOpenerThere) qputenv("PATH", "/nowhere");
        EXPECT_TRUE(openFile(file));
        EXPECT_TRUE(QTest::qWaitFor([&] { return !heard.texts.isEmpty(); }, 30'000));
        EXPECT_TRUE(heard.texts.join(' ').contains("no program that can open \"plan.dwg\""));
    }
    QDesktopServices::unsetUrlHandler("file");
}

TEST(Desktop, FilesGetTheirEnding) {
    const QTemporaryDir folder;
    // An ending counts only if a kind on offer has it, in any case, so Hours 12.2026 still gets
    // .pdf. Under All Files, a bare name gets .txt, like the suggested x.txt.
    for (const auto& [typed, kinds, saved] : {std::tuple{"Hours", "PDF (*.pdf)", "Hours.pdf"},
                                              {"Hours 12.2026", "PDF (*.pdf)", "Hours 12.2026.pdf"},
                                              {"Hours.PDF", "PDF (*.pdf)", "Hours.PDF"},
                                              {"list.csv", "Text Files (*.txt);;CSV (*.csv)", "list.csv"},
                                              {"list.old", "All Files (*)", "list.old"},
                                              {"list", "All Files (*)", "list.txt"}}) {
        const InNextDialog dialog(File(folder.filePath(typed)));
        EXPECT_EQ(chooseSaveFile(nullptr, "Save", folder.filePath("x.txt"), kinds), folder.filePath(saved));
    }
    const QString there = folder.filePath("Hours.pdf"); // which the dialog hasn't asked about
    writeFile(there, "x");
    // The dialog saw only the name Hours, so the question about Hours.pdf comes afterwards.
    // Without agreement the path is empty.
    for (const bool agrees : {false, true}) {
        std::optional<Heard> heard;
        if (agrees) heard.emplace();
        const InNextDialog dialog(File(folder.filePath("Hours")));
        EXPECT_EQ(chooseSaveFile(nullptr, "Save", there, "PDF (*.pdf)"), agrees ? there : QString());
        EXPECT_EQ(heard ? heard->texts.value(0) : there, agrees ? "Hours.pdf already exists.\rDo you want to replace it?" : there);
    }
}

#include "desktop_test.moc"
