/*
 * Holds the grid layouts against what they are made for. The first test asks the database for its
 * list procedures, runs each of them and compares the columns that come back with the captions of
 * the layout of the same name. The second writes a layout file into a temporary folder and reads
 * it in a child process, whose exit code carries the result back. The connection db1 is shared by
 * the whole program, so the first test opens it before any query and closes it at the end.
 */
#include "controls/grid/grid_layout.h"
#include "core/errors.h"
#include "core/paths.h"
#include "database/database.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/test_database.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <cstdlib>

// Screens find the columns of a list by their captions: a procedure and its layout must name the same ones in the
// same order.
TEST(Layouts, match_the_columns_of_their_procedures) {
    const TestDatabase database;
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    // A procedure counts as a list when its first parameter is named @SortOrder. The number beside
    // the name counts its parameters and decides below how many arguments are passed.
    const ResultSet procedures = db1.Query( // the others fill no list
        "SELECT O.Name, COUNT(*) FROM SYSOBJECTS O, SYSCOLUMNS C WHERE O.Type = 'P' AND C.id = O.id AND EXISTS "
        "(SELECT "
        "* FROM SYSCOLUMNS S WHERE S.id = O.id AND S.colid = 1 AND S.name = '@SortOrder') GROUP BY O.Name");
    // Without a single procedure the loop would check nothing and the test would still pass.
    EXPECT_FALSE(procedures.isEmpty());
    for (int row = 0; row < procedures.rowCount(); ++row) {
        const QString name = procedures.value(row, 0);
        const GridLayout layout = masterGridLayout(name);
        QStringList shown, returned;
        for (const GridColumn& column : layout.columns) shown.append(column.caption);
        // An empty name stands for none; any other has to be one of the captions.
        for (const QString& named : layout.key + QStringList(layout.stays))
            EXPECT_TRUE(named.isEmpty() || shown.contains(named)) << name.toStdString() << ": " << named.toStdString();
        // The order is the first argument and each further parameter gets NULL: three parameters
        // make EXECUTE name 'order', NULL, NULL.
        const auto listed = [&](const QString& order) {
            return db1.Query(QString("EXECUTE %1 '%2'").arg(name, order) +
                             QString(", NULL").repeated(procedures.value(row, 1).toInt() - 1));
        };
        const ResultSet list = listed(layout.sortOrder);
        for (int i = 0; i < layout.columns.size(); ++i) // as its headers sort it
            if (layout.columns[i].isSortable()) {
                // An order counts columns from 1, so the third column, i = 2, asks for 3 DESC.
                EXPECT_NO_THROW(listed(QString("%1 DESC").arg(i + 1))) << name.toStdString();
            }
        for (int i = 0; i < list.columnCount(); ++i) returned.append(list.column(i).name);
        // Joined into one text, names, number and order are compared at once, and a failure prints
        // both lists whole.
        EXPECT_EQ(shown.join('|').toStdString(), returned.join('|').toStdString())
            << name.toStdString() << ": compare src/screens/layouts with the procedure";
    }
    db1.SetActive(false);
}

// They are read but once, hence another process.
TEST(Layouts, are_taken_from_the_office_where_it_has_its_own) {
    // In this style the child starts the program anew instead of inheriting the layouts this
    // process has already read.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const QTemporaryDir folder;
    QDir(folder.path()).mkdir("layouts");
    // The second section announces two columns but gives one, so reading it must be refused.
    writeFile(folder.filePath("layouts/office.ini"), "[GALLERY]\r\nAutoSize=True\r\nColumnCount=2\r\n1=0050 L T                     "
                                                     "Name\r\n2=0060 R T MONEY               Rate\r\n"
                                                     "[GALLERY_SLIP]\r\nColumnCount=2\r\n1=0050 L T                     Name\r\n");
    const auto read = [&] {
        Heard heard;
        SetApplicationPath(folder.path());
        const GridLayout own = masterGridLayout("Gallery");
        bool isRefused = false;
        try {
            masterGridLayout("GALLERY_SLIP");
        } catch (const EAbort&) {
            isRefused = heard.texts.join(' ').contains("says there are 2 columns but 1 were found");
        }
        return own.autoSize && own.columns.size() == 2 && own.columns[1].caption == "Rate" && isRefused;
    };
    // The lambda runs in the child only; _Exit ends it at once with 0 when everything held.
    EXPECT_EXIT(std::_Exit(read() ? 0 : 1), testing::ExitedWithCode(0), "");
}
