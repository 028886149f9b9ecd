/*
 * The screens for intake are set up one after the other: the choices offered for a question, the
 * groups of skills with the service areas that use them, and the text of a form. Each test enters
 * its data through the windows and reads it back, by SQL or by opening the screen again.
 */
#include "admin/fixture.h"
#include "controls/grid/grid.h"
#include "core/paths.h"
#include "support/files.h"

#include <QInputDialog>

namespace {

class IntakeSetUp : public Administration {
protected:
    static void answer(TBForm& form, const char* command, const char* text) {
        const InNextDialog name([text](QDialog& dialog) {
            dynamic_cast<QInputDialog&>(dialog).setTextValue(QLatin1String(text));
            dialog.accept();
        });
        Click(form, command);
    }
};

} // namespace

TEST_F(IntakeSetUp, OffersAnswersUnderTheirOwnLabels) {
    db1.Execute("DELETE FROM Ferrow_MultiChoice");
    open("FERROWMULTICHOICE", [&](TBForm& form) {
        form.fieldNamed(u"chooser")->SetEditText("Notice Required");
        auto& outside = *form.findChild<TQORGridSQL*>("dstList");
        // A moved choice leaves the outer list, so row 1 is another one in the second turn. Two
        // choices are stored, the last with order 2.
        for (int i = 0; i < 2; ++i) {
            outside.SetRow(1);
            ClickButton(form, "MoveLeft");
        }
        form.findChild<TQORGridSQL*>("srcList")->SetRow(2);
        answer(form, "Edit Choice", "I'm free now");
        shoot(form, "intake_choices");
        Click(form, "Save");
        answer(form, "Edit Choice", "Right now"); // a label alone is a change, too
        Click(form, "Save");
    });
    EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(Ferrow_Order), MAX(IO_Table) FROM Ferrow_MultiChoice"), "2|2|IO_NoticeRequired|");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM Ferrow_MultiChoice WHERE Ferrow_Name = 'Right now'"), "1|");
}

TEST_F(IntakeSetUp, GroupsSkillsForServiceAreas) {
    db1.Execute("DELETE FROM ChartToServiceArea DELETE FROM SkillToChart");
    // The skills on offer come from this file. Its line is taken apart at the dash, into the code
    // D02 and the name Cranes.
    writeFile(GetReadWritePathConfigUserDSN(db1) + "SKILLS.INI", "D02 - Cranes\n");
    open("FERROWSKILLGROUPS", [&](TBForm& form) {
        Click(form, "New");
        Type(form, "edCode", "ZZZ");
        Type(form, "edName", "Harbour work");
        const InNextDialog skill([](QDialog& tree) { QTest::keyClick(&tree, Qt::Key_F9); });
        Click(form, "Add Skill...");
        Click(form, "Save");
        Click(form, "Edit"); // a group's name is stored, too
        Type(form, "edName", "Harbour and docks");
        shoot(form, "intake_skills");
        Click(form, "Save");
    });
    open("FERROWSERVICEAREAS", [&](TBForm& form) {
        auto& outside = *form.findChild<TQORGridSQL*>("dstList");
        ASSERT_TRUE(outside.SelectRow({"Code"}, {"ZZZ"}));
        ClickButton(form, "MoveLeft");
        Click(form, "Save");
    });
    EXPECT_EQ(rowOf("SELECT SkillChart, SkillCode, SkillName FROM SkillToChart"), "ZZZ|D02|Cranes|");
    // The service area holds the code of the group and not its name, so the name is looked up in
    // IO_SkillChart, where the second Save has changed it.
    EXPECT_EQ(rowOf("SELECT SkillChart, Sequence, (SELECT Description FROM IO_SkillChart WHERE Code = 'ZZZ') FROM "
                    "ChartToServiceArea"),
              "ZZZ|1|Harbour and docks|");
}

TEST_F(IntakeSetUp, KeepsTheTextOfTheForm) {
    const QString text = "O'Fallon \"100%\"\nŁódź";
    open("FERROWDOCUMENT", [&](TBForm& form) {
        form.fieldNamed(u"text")->SetEditText(text);
        // Nothing is saved in this window: the question comes with the Close that follows this
        // work, and Yes has to store the text. The second opening proves it, leaving aside the CR
        // that line breaks may have gained.
        session.answers.expect("Changes have not been saved.", Answer::Yes);
    });
    open("FERROWDOCUMENT", [&](TBForm& form) { EXPECT_EQ(form.fieldNamed(u"text")->GetEditText().remove(u'\r'), text); });
}
