#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "database/configuration.h"
#include "screens/dialogs/code_trees.h"
#include "support/files.h"
#include "support/session.h"
#include "support/windows.h"

#include <QFile>
#include <QLineEdit>
#include <QTableView>
#include <QTreeWidget>

namespace {

void writeCodes(const char* name, const char* text) { writeFile(GetReadWritePathConfigUserDSN(db1) + QLatin1String(name), text); }

QTreeWidget& list(QDialog& dialog, const char* name) { return *dialog.findChild<QTreeWidget*>(QLatin1String(name)); }

void type(QDialog& dialog, const char* field, const char* text) {
    auto* edit = dialog.findChild<QWidget*>(QLatin1String(field))->findChild<QLineEdit*>();
    edit->setFocus();
    QTest::keyClicks(edit, QLatin1String(text));
}

} // namespace

TEST(CodeTrees, GiveTheCodeThatIsPicked) {
    Session session;
    TQORxEdit code;
    session.answers.expect("The skill code file was not found.");
    LookUpCode(CodeTree::Skill, code);

    writeCodes("SKILLS.INI", "10 - Office\n\t1010 - Typing\n\t\t101011 - Fast typing & shorthand\n\t1020 - Filing\n"
                             "20 - Metal\n\t2010 - Welding - arc\n");
    writeCodes("DOTCODE.INI", "2 - Clerical\n\t20 - Typing\n\t\t201 - Secretaries\n\t\t202 - Stenographers\n");
    writeCodes("DOTCODE2.INI", "[201]\n201162010=SOCIAL SECRETARY\n201362010=LEGAL SECRETARY\n");
    writeCodes("DOTCODEA.INI", "201362010\tLEGAL SECRETARY\n202362014\tSTENOGRAPHER\n");
    {
        code.SetEditText("1020");
        const InNextDialog pick([](QDialog& dialog) {
            EXPECT_EQ(list(dialog, "TreeView1").currentItem()->text(0), "1020 - Filing") << "where the code stands";
            QTest::keyClick(&dialog, Qt::Key_F2);
            type(dialog, "dfFind", "ING");
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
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
        const InNextDialog pick([](QDialog& dialog) { QTest::keyClick(dialog.focusWidget(), Qt::Key_Return); });
        LookUpCode(CodeTree::Skill, code);
    }
    EXPECT_EQ(code.GetEditText(), "101011");
    {
        code.SetEditText("201362010");
        const InNextDialog pick([](QDialog& dialog) {
            EXPECT_EQ(list(dialog, "TreeView1").currentItem()->text(0), "201362010 - LEGAL SECRETARY");
            list(dialog, "TreeView1").setCurrentItem(nullptr);
            QTest::keyClick(&dialog, Qt::Key_F9);
        });
        LookUpCode(CodeTree::DOT, code);
    }
    EXPECT_EQ(code.GetEditText(), "201362010") << "nothing was picked";
}
