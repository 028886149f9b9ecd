#include "platform/workbooks/workbook.h"
#include "support/files.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QFileInfo>
#include <QTemporaryDir>

namespace {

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
        EXPECT_EQ(sheet.columnCount, 5);
        ASSERT_EQ(sheet.rowCount(), 4);
        EXPECT_EQ(sheet.rows[0], QStringList({"Employee & Zoë", "Week ending", "Hours"}));
        EXPECT_EQ(sheet.rows[1], QStringList({"123456789", "03/07/2026", "7.1", "1234.5"}));
        EXPECT_EQ(sheet.rows[2], QStringList());
        EXPECT_EQ(sheet.rows[3].mid(1), QStringList({"08:30 AM", "03/07/2026 05:15 PM", "", "14.2"}));
        EXPECT_EQ(sheet.text(9, 9), "");
        EXPECT_EQ(readSheet(testFile(name), "summary").text(0, 0), "other sheet");
        EXPECT_EQ(failureOf([&] { readSheet(testFile(name), "Week 3"); }), "Excel worksheet Week 3 not found");
    }
}

TEST(Workbook, KeepsLeadingZerosAndHoursOverADay) {
    const QString name = testFile("platform/files/from-1904.xlsx");
    const Sheet sheet = readSheet(name);
    EXPECT_EQ(sheet.rows[0], QStringList({"00000207", "012345678", "12.345", "0"}));
    EXPECT_EQ(sheet.rows[1], QStringList({"37:30", "8:30", "08:30 AM", "37:30", "12/15/2022"}));
    EXPECT_EQ(std::pair(sheet.firstColumn, sheet.firstRow), std::pair(1, 2));
    EXPECT_EQ(readSheet(name, "Sums").text(2, 0), "15.5") << "a formula whose result wasn't stored";
}

TEST(SeparatedText, GivesWhatTheFileSays) {
    QTemporaryDir folder;
    const QString file = folder.filePath("cards.csv");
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
    for (int at = 4; at < good.size(); at += 17) {
        QByteArray bad = good;
        bad[at] = char(bad[at] ^ 0x55);
        writeFile(name, at % 3 ? bad : bad.left(at));
        readable += failureOf([&] { readSheet(name); }) == "none";
    }
    EXPECT_GT(readable, 0);
}

} // namespace
