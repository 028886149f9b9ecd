/*
 * Checks the two ways of finding a code: the tree dialog, fed with small code files written on the
 * spot, and the lookup lists and keys of the demo database. The first test works the dialog by
 * keyboard and looks at the code left in the edit field. The second reads a stored text line by
 * line, asks each question in it again and compares the rebuilt text with the stored one, so that
 * file is both the script and the expected result.
 */
#include "controls/fields/key_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/dialogs/code_trees.h"
#include "screens/session/field_session.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/windows.h"

#include <QFile>
#include <QTableView>
#include <QTreeWidget>

namespace {

// The name is put straight behind the folder, so the folder has to come with its closing
// separator.
void writeCodes(const char* name, const char* text) { writeFile(GetReadWritePathConfigUserDSN(db1) + QLatin1String(name), text); }

// The name must belong to a tree in the dialog, as the result is dereferenced unchecked.
QTreeWidget& list(QDialog& dialog, const char* name) { return *dialog.findChild<QTreeWidget*>(QLatin1String(name)); }

} // namespace

TEST(CodeTrees, GiveTheCodeThatIsPicked) {
    Session session;
    TQORxEdit code;
    // Has to come before the files are written: without them the lookup ends in this message
    // instead of a dialog.
    session.answers.expect("The skill code file was not found.");
    LookUpCode(CodeTree::Skill, code);

    // Tabs give the depth. "2010 - Welding - arc" has the separator twice, and the code taken from
    // it below is still only 2010.
    writeCodes("SKILLS.INI", "10 - Office\n\t1010 - Typing\n\t\t101011 - Fast typing & shorthand\n\t1020 - Filing\n"
                             "20 - Metal\n\t2010 - Welding - arc\n");
    writeCodes("DOTCODE.INI", "2 - Clerical\n\t20 - Typing\n\t\t201 - Secretaries\n\t\t202 - Stenographers\n");
    // The section 201 hangs its codes below the group of that number in DOTCODE.INI. The
    // stenographer 202362014 stands only in DOTCODEA.INI, written next.
    writeCodes("DOTCODE2.INI", "[201]\n201162010=SOCIAL SECRETARY\n201362010=LEGAL SECRETARY\n");
    writeCodes("DOTCODEA.INI", "201362010\tLEGAL SECRETARY\n202362014\tSTENOGRAPHER\n");
    {
        code.SetEditText("1020");
        const InNextDialog pick([](QDialog& dialog) {
            EXPECT_EQ(list(dialog, "TreeView1").currentItem()->text(0), "1020 - Filing") << "where the code stands";
            QTest::keyClick(&dialog, Qt::Key_F2);
            QTest::keyClicks(dialog.focusWidget(), "ING");
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
            // Upper and lower case don't matter: "ING" is found in Typing, Fast typing, Filing and
            // Welding, but not in Office or Metal. The last of the four is Welding, which F3 then
            // shows in the tree and F9 takes.
            EXPECT_EQ(list(dialog, "lvFindResult").topLevelItemCount(), 4);
            list(dialog, "lvFindResult").setCurrentItem(list(dialog, "lvFindResult").topLevelItem(3));
            shoot(dialog, "code_tree_find");
            QTest::keyClick(&dialog, Qt::Key_F3);
            EXPECT_EQ(list(dialog, "TreeView1").currentItem()->text(0), "2010 - Welding - arc");
            shoot(dialog, "code_tree");
            QTest::keyClick(&dialog, Qt::Key_F9);
        });
        LookUpCode(CodeTree::Skill, code);
    }
    EXPECT_EQ(code.GetEditText(), "2010");
    {
        code.SetEditText("short"); // who knows no code types a word
        const InNextDialog pick([](QDialog& dialog) {
            EXPECT_TRUE(dialog.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Synchronize", true)->isEnabled()) << "where it stands";
            // The word was searched for as the dialog opened and its find is already selected, so
            // one Return is enough.
            QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
        });
        LookUpCode(CodeTree::Skill, code);
    }
    EXPECT_EQ(code.GetEditText(), "101011");
    {
        code.SetEditText("201362010");
        const InNextDialog pick([](QDialog& dialog) {
            EXPECT_EQ(list(dialog, "TreeView1").currentItem()->text(0), "201362010 - LEGAL SECRETARY");
            // With no current item F9 has nothing to give, and the field must keep its old code.
            list(dialog, "TreeView1").setCurrentItem(nullptr);
            QTest::keyClick(&dialog, Qt::Key_F9);
        });
        LookUpCode(CodeTree::DOT, code);
    }
    EXPECT_EQ(code.GetEditText(), "201362010") << "nothing was picked";
    {
        // "steno" also fits the group 202 - Stenographers, but the full code is what comes back.
        code.SetEditText("steno");
        const InNextDialog pick([](QDialog& dialog) { QTest::keyClick(dialog.focusWidget(), Qt::Key_Return); });
        LookUpCode(CodeTree::DOT, code);
    }
    EXPECT_EQ(code.GetEditText(), "202362014");
}

// What every lookup offers, its default with a star, and what is said of a key. Where codes can be taken out of use, the
// first ones are; BOB sees one branch. "BATCH_TYPE(A)" is asked for one kind.
TEST(Lookups, OfferWhatIsMeantForTheirField) {
    DemoSession session;
    QSet<QString> tables;
    // Several lookups may read the same table; the set makes sure that each table is changed once.
    for (const QString& name : knownLookups()) tables += lookupSource(name).section(u' ', 0, 0).toUpper();
    for (const QString& table : std::as_const(tables)) {
        const ResultSet rows = db1.Query("SELECT * FROM " + table + " ORDER BY 1");
        int row = 0;
        // Only columns the table has are set, each on the next row in the order of the first
        // column. A table with both IsVisible and Active has its first row hidden and its second
        // made inactive, so each rule shows by itself.
        for (const QString change : {"IsVisible = 0", "Active = 0", "Inactive = 1", "Occurrences = 0", "ACH_ActivateDD = 0"})
            if (rows.indexOf(change.section(u' ', 0, 0)) >= 0)
                Define("UPDATE " + table + " SET " + change + " WHERE " + rows.column(0).name + " = " + QuotedStr(rows.value(row++, 0)));
    }

    const QString expected = testFileContent("screens/lookups.txt");
    // Begins with every known lookup and loses those that are asked. A new lookup without a line
    // in the stored text is left over and fails the last check.
    QSet<QString> unnamed;
    for (const QString& name : knownLookups()) unnamed += name;
    QStringList lines;
    for (const QString& line : expected.split('\n')) {
        // What stands before the first ": " is the question; the rest of the line is built anew
        // from the answer.
        const QString asked = line.section(": ", 0, 0);
        if (line.isEmpty()) {
            lines += line;
        } else if (line.startsWith("As ")) {
            // The filter is set before the login and the fields are prepared after it, so the
            // lines that follow are answered for the new user.
            Configure(Key::BranchFilter, "USER");
            LogIn(session.source(), line.mid(3));
            PrepareFields();
            lines += line;
        } else if (asked.contains(" = ")) {
            // "TABLE = KEY" asks for one key of a table. For demo the status and the message for
            // wrong data follow, the message only up to its first full stop.
            TQORxEditKey key;
            key.SetKeyTable(asked.section(" = ", 0, 0));
            key.SetEditText(asked.section(" = ", 1));
            lines += asked + ": " + key.KeyDescription();
            if (User.ID == "demo") lines.last() += " | " + key.StatusMsg() + " | " + key.InvalidDataMessage().section(u'.', 0, 0);
        } else {
            const QString name = asked.section(u'(', 0, 0);
            unnamed -= name;
            // "BATCH_TYPE(A)" is cut into the name BATCH_TYPE and the kind A, the closing bracket
            // being chopped off.
            const LookupList& list = lookupItems({name, ioCodeDescription, asked.section(u'(', 1).chopped(1)});
            QStringList items = list.texts;
            // The star is set before the list is shortened, as the index counts in the full one. A
            // default from the left-out middle is therefore not seen.
            if (list.defaultIndex >= 0) items[list.defaultIndex] += u'*';
            // 14 entries are written in full; 15 become the first seven, the dots and the last
            // one.
            if (items.size() > 14) items = items.first(7) + QStringList("...") + items.last(1);
            lines += asked + ": " + items.join("; ");
        }
    }
    EXPECT_EQ(lines.join('\n').toStdString(), expected.toStdString());
    EXPECT_TRUE(unnamed.isEmpty()) << unnamed.values().join(' ').toStdString();
}
