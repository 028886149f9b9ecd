/*
 * Checks what readSheet, readSeparatedText and textOf make of files, some kept with the tests and
 * others written into a temporary folder first. Both kinds of tables end up in a Sheet, whose
 * cells are plain text: dates, times and numbers are already spelled out, and empty cells at the
 * end of a row are cut off. Damaged or unsuitable input has to be reported by an exception or by
 * isText, not by a crash.
 */
#include "platform/office/office.h"
#include "platform/text_file.h"
#include "platform/workbooks/workbook.h"
#include "support/files.h"
#include "support/print_text.h"
#include "support/workbook_file.h"

#include <gtest/gtest.h>

#include <QFileInfo>
#include <QTemporaryDir>

namespace {

// Gives the message of what was thrown, or "none". Something that isn't a std::exception passes
// through and fails the test.
QString failureOf(const std::function<void()>& body) {
    try {
        body();
        return "none";
    } catch (const std::exception& error) {
        return error.what();
    }
}

TEST(Workbook, ReadsTheActiveOrANamedSheet) {
    for (const char* name : {"platform/files/hours.xlsx", "platform/files/hours.xls"}) {
        SCOPED_TRACE(name);
        const Sheet sheet = readSheet(testFile(name));
        EXPECT_EQ(sheet.name, "Hours");
        // The widest row counts, here the last; the others are shorter because they end at their
        // last filled cell.
        EXPECT_EQ(sheet.columnCount, 5);
        ASSERT_EQ(sheet.rowCount(), 4);
        EXPECT_EQ(sheet.rows[0], QStringList({"Employee & Zoë", "Week ending", "Hours"}));
        EXPECT_EQ(sheet.rows[1], QStringList({"123456789", "03/07/2026", "7.1", "1234.5"}));
        EXPECT_EQ(sheet.rows[2], QStringList());
        EXPECT_EQ(sheet.rows[3].mid(1), QStringList({"08:30 AM", "03/07/2026 05:15 PM", "", "14.2"}));
        // A place outside the sheet reads as empty, so callers needn't compare with the size of a
        // row first.
        EXPECT_EQ(sheet.text(9, 9), "");
        EXPECT_EQ(readSheet(testFile(name), "summary").text(0, 0), "other sheet");
        EXPECT_EQ(failureOf([&] { readSheet(testFile(name), "Week 3"); }), "Excel worksheet Week 3 not found");
    }
    const QTemporaryDir folder; // cells that only have a look hold nothing
    // The empty row and column ahead of the one filled cell are dropped as well, so "Ann" stands
    // at 0, 0.
    WriteWorkbook(folder.filePath("a.xlsx"), {{"Hours", {{"", "", ""}, {"", "An|n", ""}}}});
    EXPECT_EQ(readSheet(folder.filePath("a.xlsx")).rows, QList<QStringList>({{"Ann"}}));
    writeFile(folder.filePath("hours.xls"), convertDocument(folder.filePath("a.xlsx"), "xls").content);
    EXPECT_EQ(readSheet(folder.filePath("hours.xls")).text(0, 0), "Ann") << "another one of the same name, as comes each week";
}

TEST(Workbook, KeepsLeadingZerosAndHoursOverADay) {
    const QString name = testFile("platform/files/from-1904.xlsx");
    const Sheet sheet = readSheet(name);
    EXPECT_EQ(sheet.rows[0], QStringList({"00000207", "012345678", "12.345", "0"}));
    EXPECT_EQ(sheet.rows[1], QStringList({"37:30", "8:30", "08:30 AM", "37:30", "12/15/2022"}));
    // Rows and columns cut off at the start are counted here, so a cell's place in the file can
    // still be told: text(0, 0) was in the second column and third row.
    EXPECT_EQ(std::pair(sheet.firstColumn, sheet.firstRow), std::pair(1, 2));
    EXPECT_EQ(readSheet(name, "Sums").text(2, 0), "15.5") << "a formula whose result wasn't stored";
}

TEST(Workbook, ShowsNumbersAsTheirFormatsSay) {
    const QTemporaryDir folder;
    // Before the @ stands the stored number, behind it the format or its number. Days count from
    // 1/1/1900, with 60 as a day that never was, so 59 is 02/28 and 61 is 03/01. 1.5625 days are
    // 37.5 hours, shown as 37:30 though h:mm alone would wrap at 24; 366 under the same format is
    // taken for a date. A time a hair before midnight rounds up to the next day. What lies past
    // 12/31/9999 or below zero stays a number.
    const std::pair<const char*, const char*> cells[] = {
        {"46088@14", "03/07/2026"},
        {"46088@yyyy-mm-dd", "03/07/2026"},
        {"46088@mmm", "03/07/2026"},
        {"46088@dddd", "03/07/2026"},
        {"46088@d \"hours\" mmmm;@", "03/07/2026"},
        {"46088@17", "03/07/2026"},
        {"46088@27", "03/07/2026"},
        {"46088@36", "03/07/2026"},
        {"46088@50", "03/07/2026"},
        {"46088@58", "03/07/2026"},
        {"46088.75@22", "03/07/2026 06:00 PM"},
        {"46088.75@m/d/yy h:mm", "03/07/2026 06:00 PM"},
        {"46088.9999999999@m/d/yy h:mm", "03/08/2026"},
        {"1@14", "01/01/1900"},
        {"59@14", "02/28/1900"},
        {"61@14", "03/01/1900"}, // with a 29th that never was
        {"2958465@14", "12/31/9999"},
        {"2958466@14", "2958466"},
        {"-1@14", "-1"},
        {"0.75@18", "06:00 PM"},
        {"0.75@14", "06:00 PM"}, // there was no day 0
        {"0.75@21", "06:00 PM"},
        {"0.75@45", "06:00 PM"},
        {"0.75@h:mm AM/PM", "06:00 PM"},
        {"0.75@mm:ss", "06:00 PM"},
        {"1.5625@h:mm", "37:30"}, // hours that were summed up
        {"1.5@mm:ss", "36:00"},
        {"0.3125@[h]:mm", "7:30"},
        {"0.3125@46", "7:30"},
        {"1.5632060185@[hh]:mm:ss", "37:31:01"},
        {"366@h:mm", "12/31/1900"},
        {"207@00000000", "00000207"},
        {"12345678@000-00-0000", "012345678"},
        {"7.5@0.00", "7.5"},
        {"7@#,##0.00_);[Red]\\d0", "7"},
        {"7@0\"h\"", "7"},
        {"7.5@2", "7.5"},
        {"7.1@49", "7.1"},
    };
    QList<QStringList> rows;
    // One cell to a row, so the row in the sheet is also the index into cells.
    for (const auto& [cell, text] : cells) rows.append({cell});
    WriteWorkbook(folder.filePath("cells.xlsx"), {{"Cells", rows}});
    const Sheet sheet = readSheet(folder.filePath("cells.xlsx"));
    for (int row = 0; row < rows.size(); ++row) EXPECT_EQ(sheet.text(0, row), cells[row].second) << cells[row].first;
}

// The bytes as they lie in the file.
TEST(TextFile, IsReadInItsEncoding) {
    // nullptr means that isText has to say no; an empty file is text. Bytes that aren't UTF-8 are
    // read as Windows-1252, where 80 is €. UTF-16 without a mark is accepted if enough of it is
    // plain letters: three of four in "1 1П" will do, two of four won't. Big-endian needs its
    // mark.
    const std::pair<const char*, const char*> files[] = {{"", ""},
                                                         {"636166c3a9", "café"},
                                                         {"636166e9203520 80", "café 5 €"},
                                                         {"efbbbf 636166c3a9", "café"},
                                                         {"fffe 630061006600e900", "café"},
                                                         {"feff 00630061006600e9", "café"},
                                                         {"630061006600e900", "café"},
                                                         {"3100 2000 3100 1f04", "1 1П"},
                                                         {"3100 2000 4004 1f04", nullptr}, // too few of our letters to be sure
                                                         {"616200006364", nullptr},
                                                         {"00610062", nullptr}};
    for (const auto& [bytes, text] : files) {
        const QByteArray content = QByteArray::fromHex(bytes);
        EXPECT_EQ(isText(content), text != nullptr) << bytes;
        if (text) {
            EXPECT_EQ(textOf(content), QString::fromUtf8(text)) << bytes;
        }
    }
}

TEST(SeparatedText, GivesWhatTheFileSays) {
    QTemporaryDir folder;
    const QString file = folder.filePath("cards.csv");
    // A doubled quote inside quotes is one quote, and commas and line ends there belong to the
    // cell. Blanks around x are kept. An empty line between others stays as an empty row, the one
    // at the end goes. A quote that is never closed is taken as a letter, so the comma behind it
    // still parts the cells.
    writeFile(file, "00012345,\"Lukas, Zo\xEB\",\"5\"\" pipe\nand nail\",\r\n\r\n,7.50, x \r\n\"open,2\r\n\r\n");
    const Sheet sheet = readSeparatedText(file);
    EXPECT_EQ(sheet.rows, QList<QStringList>({{"00012345", "Lukas, Zoë", "5\" pipe\nand nail"}, {}, {"", "7.50", " x "}, {"\"open", "2"}}));
    EXPECT_EQ(sheet.columnCount, 3);
}

TEST(Workbook, SurvivesDamage) {
    const QByteArray good = testFileContent("platform/files/hours.xlsx");
    QTemporaryDir folder;
    const QString name = folder.filePath("bad.xlsx");
    int readable = 0;
    // Starts behind the first four bytes, so the file still begins as a workbook does.
    for (int at = 4; at < good.size(); at += 17) {
        QByteArray bad = good;
        // The XOR changes the byte whatever it was. Where at is divisible by 3 the file is cut off
        // there instead, which drops this byte.
        bad[at] = char(bad[at] ^ 0x55);
        writeFile(name, at % 3 ? bad : bad.left(at));
        readable += failureOf([&] { readSheet(name); }) == "none";
    }
    // Some damage must go unnoticed or do no harm; if no file were readable, the loop would prove
    // nothing about reading.
    EXPECT_GT(readable, 0);
}

} // namespace
