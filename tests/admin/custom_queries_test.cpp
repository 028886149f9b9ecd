/*
 * Custom queries are followed from their editor and list to the file with the result, the program
 * that shows it and the text itself. The helpers work on whichever modal window is in front, so
 * they need one to be open. As ShowCustomQueryForm returns only after its window has closed, the
 * steps are queued with timers before it is called, and the expected messages are listed in the
 * order in which those steps raise them.
 */
#include "admin/custom_queries.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "screens/forms/form.h"
#include "support/files.h"
#include "support/session.h"
#include "support/windows.h"

#include <QAction>
#include <QApplication>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

TBForm& top() { return *dynamic_cast<TBForm*>(QApplication::activeModalWidget()); }

void press(const char* item) {
    for (QAction* action : top().findChildren<QAction*>())
        if (action->text().remove('&').contains(item)) return action->trigger();
    ADD_FAILURE() << "no menu item " << item;
}

template <class T>
T& field(const char* name) {
    return *dynamic_cast<T*>(top().fieldNamed(QString::fromLatin1(name)));
}

} // namespace

TEST(CustomQueries, AnAdministratorAddsOneAndTheListShowsIt) {
    Session session;
    applyHouseStyle(*qApp);
    User.IsAdministrator = true;
    const QString query = "select 'it''s' as A,\t'b' as B";
    QString shown;
    QTimer::singleShot(0, [&] {
        // Pressing Add does not return until the editor is closed, so the editor's steps are
        // queued first and run while it is open. Once they have saved it, the outer steps go on,
        // and top() is the list again.
        QTimer::singleShot(0, [&] {
            press("Save"); // the required fields are still empty
            field<TQORxEdit>("qoredesc").SetEditText("Today''s orders");
            field<TQORCombo>("pdcbQueryFormat").SelectCode("3");
            // These are 7990 + 6 + 1 = 7997 characters, but the message speaks of 8003: each of
            // the six line breaks counts as two, as CR LF.
            field<TQORxMemo>("qormsql").SetEditText(QString(7990, 'x') + QString(6, '\n') + ';');
            press("Save"); // nothing may be cut off it
            field<TQORxMemo>("qormsql").SetEditText(query);
            EXPECT_EQ(top().windowTitle(), "Add a Custom Query");
            shoot(top(), "query_editor");
            press("Save");
        });
        press("Add");
        auto* grid = top().findChild<TQORGridSQL*>();
        shown = grid->CellText("Description");
        // The row is selected first and its record deleted afterwards, so the list is out of date
        // when Edit is pressed. It must report this and read its rows again without query 2.
        grid->SelectRow({"Query ID"}, {"2"});
        db1.Execute("DELETE FROM CustomQueries WHERE Query_ID = 2");
        press("Edit");
        EXPECT_FALSE(grid->SelectRow({"Query ID"}, {"2"}));
        EXPECT_TRUE(grid->SelectRow({"Description"}, {shown}));
        QTest::keyClick(&top(), Qt::Key_F9);
        shoot(top(), "queries");
        press("Close");
    });
    session.answers.expect("Field  \"");
    session.answers.expect("This query has 8003 characters");
    session.answers.expect("Another user may have deleted it");
    session.answers.expect("No program was found that shows the result.");
    ShowCustomQueryForm();
    EXPECT_EQ(shown, "Today''s orders") << "the new one is selected";
    QFile result(GetReadWritePathConfigUserDSN(db1) + "CustomQuery.txt");
    EXPECT_TRUE(result.open(QIODevice::ReadOnly) && result.readAll().contains("it's"));
    EXPECT_EQ(rowOf("SELECT TheQuery, IsPublic, UseExcel, Format FROM CustomQueries WHERE "
                    "QueryDescription = 'Today''''s orders'"),
              query + "|0|0|3|");
    EXPECT_TRUE(db1.Query("GRID_CUSTOMQUERIES '2', 'demo'").texts(1).contains(shown));
    EXPECT_FALSE(db1.Query("GRID_CUSTOMQUERIES '2', 'ANNA'").texts(1).contains(shown)) << "it is not public";
}

TEST(CustomQueries, OpenInTheSpreadsheetIfThatIsTheirFormat) {
    Session session;
    const QTemporaryDir programs;
    const QByteArray path = qgetenv("PATH");
    const QString opened = programs.filePath("opened");
    // The number of files is a running total, since the script appends a line at each start. It
    // stays at 1 when a run must not open the spreadsheet.
    const auto run = [&](TCustomQueryFormat format, int files) {
        CustomQuery("People", "select 'Ann' as Name", format);
        const auto count = [&] {
            QFile file(opened);
            return file.open(QIODevice::ReadOnly) ? file.readAll().count("CustomQuery.txt") : 0;
        };
        EXPECT_SOON(count() == files);
    };
    qputenv("PATH", programs.path().toUtf8());
    session.answers.expect("No program was found that shows the result.");
    run(TCustomQueryFormat::Excel, 0);
    writeProgram(programs.filePath("localc"), "echo \"$1\" >> '" + opened.toUtf8() + "'\n");
    run(TCustomQueryFormat::Excel, 1);
    session.answers.expect("No program was found that shows the result.");
    run(TCustomQueryFormat::PlainText, 1);
    const QString result = GetReadWritePathConfigUserDSN(db1) + "CustomQuery.txt";
    // A folder of the same name takes the place of the result, so the file can't be written.
    QFile::remove(result);
    QDir().mkdir(result); // in its way
    session.answers.expect("is busy");
    run(TCustomQueryFormat::Excel, 1);
    // The PATH belongs to the whole process, so later tests need it back.
    qputenv("PATH", path);
}

TEST(CustomQueries, ResultsBecomeText) {
    Session session;
    const char* query = "select 'a','b' union select 'c','d'";
    EXPECT_EQ(CustomQueryText("Title", query, TCustomQueryFormat::PlainTextNoHeaders), "ab\r\ncd\r\n");
    // Two results follow the title. Columns are padded to their widest text, so 1 gets five blanks
    // below Number and N gets eight above two lines, whose line break has become a blank.
    const QStringList lines =
        CustomQueryText("Title", "select 1 as Number select 'x' as Name, 'two\nlines' as N", TCustomQueryFormat::PlainText).split("\r\n");
    // A text that begins like a formula gets an apostrophe in front, so that the spreadsheet shows
    // it as text; the number -5 stays a number.
    EXPECT_TRUE(CustomQueryText("Title", "select '=1+1' as Name, -5 as N", TCustomQueryFormat::Excel).endsWith("\t'=1+1\t-5\r\n"));
    ASSERT_EQ(lines.size(), 7);
    EXPECT_TRUE(lines[0].startsWith("Title - "));
    EXPECT_EQ(lines.mid(1), (QStringList{"", "\tNumber", "\t1     ", "\tName\tN        ", "\tx   \ttwo lines", ""}));
}
