/*
 * Gives damaged, huge and deeply nested files to the readers of workbooks, calendars, texts and
 * office documents, and expects either content or a sentence for the user. One helper chooses the
 * reader by the suffix and turns exceptions and error results alike into text, so a single table
 * can hold the expectations. The other tests run shell scripts in place of the real converters, to
 * see when a standstill, an exit code or the user ends the work. Tests that need a folder of their
 * own force the path to it and lift that again at the end.
 */
#include "core/paths.h"
#include "platform/calendar.h"
#include "platform/office/office.h"
#include "platform/outside_files/limited_run.h"
#include "platform/workbooks/workbook.h"
#include "support/files.h"
#include "support/own_programs.h"
#include "support/workbook_file.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <unistd.h>

using testing::HasSubstr;

namespace {

QByteArray times(int count, const char* text) { return QByteArray(text).repeated(count); }

// A workbook whose only cell holds this, as it stands in the file.
QByteArray workbook(const QByteArray& cell) {
    const QTemporaryDir folder;
    // The row of x has as many bytes as the cell, so the lengths and offsets noted in the file
    // still fit after the exchange. It is found only because the sheet's text lies in the file
    // uncompressed.
    const QString text(cell.size(), 'x');
    WriteWorkbook(folder.filePath("a.xlsx"), {{"Hours", {{text}}}});
    QFile file(folder.filePath("a.xlsx"));
    return file.open(QIODevice::ReadOnly) ? file.readAll().replace(text.toUtf8(), cell) : QByteArray();
}

QByteArray calendar(const QByteArray& parts) { return "BEGIN:VCALENDAR\r\n" + parts + "END:VCALENDAR\r\n"; }

// Four yearly rules that begin in the year 1 and name all weekdays, for an event in 2026. A reader
// that listed each change of the clock up to the event would go through about 4 x 2025 x 365, or
// three million, of them.
QByteArray fourRules() {
    QByteArray zone = "BEGIN:VTIMEZONE\r\nTZID:X\r\n";
    for (const char* clock : {"STANDARD", "DAYLIGHT", "STANDARD", "DAYLIGHT"})
        zone += "BEGIN:" + QByteArray(clock) +
                "\r\nDTSTART:00010101T000000\r\nTZOFFSETFROM:-0500\r\nTZOFFSETTO:-0600\r\nRRULE:FREQ=YEARLY;BYDAY=MO,TU,WE,TH,FR,SA,SU\r\n"
                "END:" +
                clock + "\r\n";
    return calendar(zone + "END:VTIMEZONE\r\nBEGIN:VEVENT\r\nUID:1\r\nSUMMARY:Ann\r\nCATEGORIES:Call\r\nDTSTART;TZID=X:20260301T090000\r\n"
                           "END:VEVENT\r\n");
}

// The content must lie in the first cell, the first line or the first event of the category
// "Call", as the makers of these files put it.
QString readByItsWay(const QString& file) { // what it holds, or the sentence for the user
    const QString kind = QFileInfo(file).suffix();
    try {
        if (kind == "xlsx") return readSheet(file).text(0, 0);
        if (kind == "csv") return readSeparatedText(file).text(0, 0);
        if (kind == "iif") return readTextLines(file).first();
        if (kind == "ics") return openCalendar(file)->withCategory("Call").at(0).subject;
    } catch (const std::exception& error) {
        return error.what();
    }
    // All other suffixes come here. This reader hands its failure back in the result, which counts
    // as false when nothing could be read.
    const Conversion read = readRichTextFile(file);
    return read ? QString::fromUtf8(read.content) : read.error;
}

} // namespace

// Each is made to end a program, or to keep it for minutes. None of them does, and the next one is read.
TEST(OutsideFiles, NoneEndsTheProgram) {
    const QByteArray ole = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1", mail = "From: a@example.com\nMIME-Version: 1.0\nContent-Type: text/html\n\n";
    // Name, content and a part of the expected answer. In wide.xlsx each of the 70 rows has a cell
    // in XFD, column 16384, which makes 1,146,880 cells of a sheet that is nearly empty. The
    // 1,100,000 commas part one value more than that. The 100,001 lines of long.iif count as
    // 100,002, since the empty rest behind the last line break is one, too.
    const std::tuple<const char*, QByteArray, const char*> files[] = {
        {"nested.xlsx", workbook("</t>" + times(200'000, "<r>") + times(200'000, "</r>") + "<t>Ann"), "Ann"},
        {"wide.xlsx", workbook("</t></is></c>" + times(70, "<row><c r='XFD'><v>1</v></c></row>") + "<c><is><t>"),
         "more than a million cells"},
        {"damaged.xlsx", workbook("Ann").left(900), "damaged"},
        {"commas.csv", times(1'100'000, ","), "more than a million values"},
        {"long.iif", times(100'001, "TIMEACT\n"), "100002 lines"},
        {"rules.ics", fourRules(), "Ann"},
        {"nested.ics", calendar(times(200'000, "BEGIN:VEVENT\r\n") + times(200'000, "END:VEVENT\r\n")), "\"nested.ics\" can't be read"},
        {"none.ics", "Ann", "holds no calendar"},
        {"word.txt", times(3'000'000, "a"), "\"word.txt\" takes too long"},
        {"empty.txt", times(800'000, "\n"), "\"empty.txt\" is too long"},
        {"picture.txt", QByteArray("\xFF\xD8\xFF\xE0\0\x10JFIF", 10), "isn't a text"},
        {"nested.html", "<html>" + times(10'000, "<div><ul><li>") + "Ann", "rtf1"},
        {"nested.eml", mail + times(10'000, "<div><b>") + "Ann", "Ann"},
        {"nested.rtf", "{\\rtf1 Ann" + times(300'000, "{\\b "), "Ann"},
        {"cells.rtf", "{\\rtf1 " + times(3'000, "\\trowd\\cellx100\\cellx200\\cellx300 a\\cell a\\cell a\\cell\\row "), "rtf1"},
        {"damaged.pdf", "%PDF-1.7\n" + times(1000, "1 0 obj<<"), "\"damaged.pdf\" can't be read"},
        {"damaged.docx", "PK\x03\x04 and nothing more", "LibreOffice can't convert \"damaged.docx\""},
        {"damaged.doc", ole + QByteArray(3'000, '\0'), "LibreOffice can't convert \"damaged.doc\""},
        {"gone.txt", {}, "can't be read"},
        {"good.txt", "Ann", "Ann"}};
    const QTemporaryDir folder;
    SetForcedPath(folder.path());
    for (const auto& [name, content, said] : files) {
        const QString file = folder.filePath(name);
        // No content means no file: gone.txt is asked for without ever having been written.
        if (!content.isEmpty()) writeFile(file, content);
        EXPECT_THAT(readByItsWay(file).left(300).toStdString(), HasSubstr(said)) << name;
    }
    SetForcedPath({});
    // The figure for the children is the largest single one that has been waited for, not their
    // sum. Both are peaks since the process began, so tests that ran earlier in it count as well.
    for (const int who : {RUSAGE_SELF, RUSAGE_CHILDREN}) {
        rusage used{};
        getrusage(who, &used);
        EXPECT_LT(used.ru_maxrss, 1'000'000) << "kilobytes";
    }
}

// Whoever takes long is let go on while he gets on.
TEST(OutsideFiles, OnlyAReaderThatStandsStillIsEnded) {
    qint64 step = 0;
    // The patience of 1 is shorter than the work in the first three cases, so the outcome depends
    // on whether something is seen to move.
    const auto end = [](const char* work, const std::function<qint64()>& progress) {
        return runLimited({.program = "sh", .arguments = {"-c", work}, .patience = 1, .progress = progress}).end;
    };
    // Each question gets a new number, which counts as getting on although the program prints
    // nothing.
    EXPECT_EQ(end("sleep 1.5", [&] { return ++step; }), RunEnd::Well);
    // Without a progress function the output has to show it: eight lines at 0.2 seconds take 1.6
    // seconds in all, but no gap comes near the patience.
    EXPECT_EQ(end("for step in 1 2 3 4 5 6 7 8; do echo; sleep 0.2; done", {}), RunEnd::Well);
    // The number is there but stays 7, so this is a standstill.
    EXPECT_EQ(end("sleep 1000", [] { return 7; }), RunEnd::TooLong);
    EXPECT_EQ(end("exit 1", {}), RunEnd::Failed);
    // One exit code is set aside for a reader that met its limit. Another one, such as the 1
    // above, is a plain failure.
    EXPECT_EQ(end(qPrintable(QString("exit %1").arg(tooLargeExit)), {}), RunEnd::TooLarge);
}

// LibreOffice is a script that starts another program. All of it ends, or the settings that it runs on would stay in use.
TEST(OutsideFiles, TheUserStopsALongOne) {
    const OwnPrograms folder;
    SetForcedPath(folder.path());
    for (const char* name : {"ann.doc", "bob.doc"}) writeFile(folder.filePath(name), "Ann");
    // The script leaves half a result in the folder "made", then waits for a sleep in the
    // background. So a half-written file must not pass for content, and ending the script alone
    // would leave the sleep running.
    folder.Add("soffice", "for file; do case \"$file\" in\n*/made) mkdir -p \"$file\"; printf '{\\\\rtf1 A' > \"$file/0.rtf\";;\n"
                          "esac; done\nsleep 1000 &\nwait\n");
    const QString stopped = "\"ann.doc\" has not been read, since it was stopped.";
    // The callback stands in place of the panel, and its false ends the work.
    EXPECT_EQ(convertDocuments({folder.filePath("ann.doc")}, "rtf", [] { return false; })[0].error, stopped)
        << "by who shows the work himself";
    QWidget window;
    window.show();
    QApplication::setActiveWindow(&window);
    std::atomic<bool> isPressed = false;
    struct Presser : QObject { // as the panel comes up: timers wait
        std::atomic<bool>& isPressed;
        // A filter on the application sees the events of all its widgets, so the button is found
        // without knowing the panel. It goes away with this object.
        explicit Presser(std::atomic<bool>& pressed) : isPressed(pressed) { qApp->installEventFilter(this); }
        bool eventFilter(QObject* object, QEvent* event) override {
            // The exchange lets just the first showing press the button. The click is queued, so
            // it comes after the Show event has been dealt with and not in the midst of it.
            if (event->type() == QEvent::Show && object->objectName() == "cancelWork" && !isPressed.exchange(true))
                QMetaObject::invokeMethod(object, "click", Qt::QueuedConnection);
            return false;
        }
    } presser(isPressed);
    QStringList errors;
    for (const Conversion& one : convertDocuments({folder.filePath("ann.doc"), folder.filePath("bob.doc")}, "rtf")) errors += one.error;
    // One press stops the whole batch, and each document gets the sentence with its own name.
    EXPECT_EQ(errors, QStringList({stopped, QString(stopped).replace("ann", "bob")}));
    EXPECT_TRUE(isPressed);
    const int settings = open(qPrintable(GetReadWritePathUser() + "office/1.used"), O_RDWR | O_CLOEXEC);
    // The lock is granted once no other process holds it, so success means that the background
    // sleep has ended along with the script. O_CLOEXEC above keeps this descriptor out of programs
    // started later.
    EXPECT_TRUE(QTest::qWaitFor([&] { return flock(settings, LOCK_EX | LOCK_NB) == 0; }, 30'000)) << "somebody still uses them";
    close(settings);
    // Now the script does its work by copying. It remembers the folder when it meets it, so this
    // relies on the folder coming before the documents among the arguments.
    folder.Add("soffice", "for file; do case \"$file\" in\n*/made) made=$file; mkdir -p \"$made\";;\n"
                          "*.doc) cp \"$file\" \"$made/$(basename \"$file\" .doc).rtf\";;\nesac; done");
    EXPECT_EQ(convertDocument(folder.filePath("ann.doc"), "rtf").content, "Ann");
    // A single folder of settings is left: the stopped runs gave theirs back, and no second one
    // had to be made.
    EXPECT_EQ(QDir(GetReadWritePathUser() + "office").entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList("1"));
    SetForcedPath({});
}
