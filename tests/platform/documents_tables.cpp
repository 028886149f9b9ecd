#include "platform/dbase/dbase.h"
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
    QFile file(folder.filePath("cards.csv"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("00012345,\"Lukas, Zo\xEB\",\"5\"\" pipe\nand nail\",\r\n\r\n,7.50, x \r\n\"open,2\r\n\r\n");
    file.close();
    const Sheet sheet = readSeparatedText(file.fileName());
    EXPECT_EQ(sheet.rows,
              QList<QStringList>(
                  {{"00012345", "Lukas, Zoë", "5\" pipe\nand nail"}, {}, {"", "7.50", " x "}, {"\"open", "2"}}));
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
        QFile file(name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(at % 3 ? bad : bad.left(at));
        file.close();
        readable += failureOf([&] { readSheet(name); }) == "none";
    }
    EXPECT_GT(readable, 0);
}

TEST(Dbase, WritesAndReadsTables) {
    QTemporaryDir folder;
    const QString file = folder.filePath("Report.DBF");
    CreateDbf(folder.filePath("Report.dbf"),
              {{"NAME", 'C', 5, 2}, {"HOURS", 'N', 6, 2}, {"NOTE", 'M', 10}, {"PAD", 'C', 1}});
    TXBase table;
    table.SetFileName(file);
    table.SetWriteOnly(true);
    table.SetActive(true);
    EXPECT_EQ(table.FieldCount(), 3);
    const QString longNote = QString("Zoë’s note. ").repeated(100).trimmed();
    for (const QStringList& row :
         QList<QStringList>{{"Zoë Lukas", "12", longNote}, {"b  ", "7.25", ""}, {"", "", "short"}}) {
        table.AppendBlank();
        table.GotoEOF();
        for (int field = 1; field <= 3; ++field) table.PutFieldByNumber(field, row[field - 1]);
        table.PostChanges();
    }
    EXPECT_EQ(failureOf([&] { table.PutFieldByNumber(4, "x"); }), "Invalid Field Number");
    table.SetActive(false);
    EXPECT_EQ(QFileInfo(table.GetFileName()).size(), 32 * 5 + 1 + 3 * 23);

    table.SetWriteOnly(false);
    table.SetActive(true);
    EXPECT_EQ(table.RecordCount(), 3);
    EXPECT_EQ(table.Field(2).Dec, 2);
    EXPECT_EQ(table.GetFieldByNumber(1), "Zoë L");
    EXPECT_EQ(table.GetFieldByNumber(3), longNote);
    table.GotoRecord(3);
    EXPECT_EQ(table.GetFieldByNumber(3), "short");
    table.SetActive(false);

    QFile raw(table.GetFileName());
    ASSERT_TRUE(raw.open(QIODevice::ReadOnly));
    EXPECT_EQ(raw.readAll().mid(32 * 5 + 1).left(2 * 23),
              QByteArray(" Zo\xeb L") + "    12" + "         1" + " " + " b    " + "  7.25" + QByteArray(11, ' '));
}

TEST(Dbase, SaysWhatIsWrong) {
    QTemporaryDir folder;
    TXBase table;
    table.SetFileName(folder.filePath("none"));
    table.SetActive(true);
    EXPECT_FALSE(table.Active());
    EXPECT_EQ(failureOf([&] { table.AppendBlank(); }), "Data File Not Open");
    QFile file(folder.filePath("bad.dbf"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("\x03 nothing");
    file.close();
    table.SetFileName(file.fileName());
    EXPECT_EQ(failureOf([&] { table.SetActive(true); }), "Error Reading Header Info.");
    EXPECT_TRUE(failureOf([] { CreateDbf("/nowhere/x.dbf", {{"A", 'C', 1}}); }).startsWith("/nowhere/x.dbf"));
}

} // namespace
