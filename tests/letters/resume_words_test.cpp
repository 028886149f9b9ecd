#include "controls/grid/grid.h"
#include "letters/screens.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QComboBox>
#include <QInputDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>

namespace {

class ResumeWordScreens : public testing::Test {
protected:
    ResumeWordScreens() { RegisterLetterScreens(); }
    static QString all(const char* select) { return db1.Query(select).texts().join('|'); }
    template <class Work>
    static void in(const char* screen, const Work& work) {
        const InNextDialog next([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            work(form);
            shoot(form, screen);
            Click(form, "Close");
        });
        OpenScreen({.screen = screen});
    }
    Session session;
};

} // namespace

TEST_F(ResumeWordScreens, KeywordsGiveSkillsToThoseWhoseResumesHoldThem) {
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('XORI', 'Paper folding')");
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES ('00000007', 'Ann', "
                "'Lee', '1'), ('00000008', 'Bo', 'Ray', '3'), ('00000009', 'Cy', 'Orr', '1')");
    db1.Execute("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Status) VALUES ('00000009', 'XORI', '9')");
    StoreResume("00000007", "Ten years of origami, C++ too");
    StoreResume("00000008", "Knows C++");
    StoreResume("00000009", "Origami");
    in("RESUMEKEYWORDS", [&](TBForm& form) {
        QTest::keyClicks(form.findChild<QLineEdit*>("dfFind"), "paper fold");
        EXPECT_EQ(form.findChild<TQORGridSQL*>()->GetRowCount(), 1);
        const auto usable = [&] {
            QStringList all(form.findChild<QLineEdit*>("dfFind")->isEnabled() ? "Find" : "Found");
            for (const QAction* item : form.findChild<TQORSmoothMenu*>()->items())
                if (item->isEnabled() && item->isVisible()) all += item->text();
            return all.join('|').toStdString();
        };
        EXPECT_EQ(usable(), "Find|Close|Edit|Add This Skill Tree|Add All Skills|Help") << "it has no keywords yet";
        Click(form, "Edit");
        EXPECT_EQ(usable(), "Found|Close|Save|Cancel|Add Keyword...|Help");
        {
            std::optional<InNextDialog> again;
            const InNextDialog next([&](QDialog& dialog) {
                again.emplace([](QDialog& same) {
                    EXPECT_EQ(dynamic_cast<QInputDialog&>(same).textValue().size(), 101) << "to be mended";
                    same.reject();
                });
                session.answers.expect("at most 100");
                dynamic_cast<QInputDialog&>(dialog).setTextValue(QString(101, 'x'));
                dialog.accept();
            });
            Click(form, "Add Keyword");
        }
        const auto add = [&](const std::vector<const char*>& words) {
            for (const char* word : words) {
                const InNextDialog next([&](QDialog& dialog) {
                    dynamic_cast<QInputDialog&>(dialog).setTextValue(word);
                    dialog.accept();
                });
                Click(form, "Add Keyword");
            }
        };
        add({"Origami", "C++", "origami"}); // which it has by then
        EXPECT_EQ(usable(), "Found|Close|Save|Cancel|Add Keyword...|Modify Keyword...|Remove Keyword|Help");
        for (int i = 0; i < 2; ++i) Click(form, "Remove Keyword");
        EXPECT_EQ(usable(), "Found|Close|Save|Cancel|Add Keyword...|Help");
        add({"Origami", "C++"});
        Click(form, "Save");
        EXPECT_EQ(usable(), "Find|Close|Edit|Add Only This Skill|Add This Skill Tree|Add All Skills|Help");
        EXPECT_EQ(all("SELECT Keyword FROM IO_CodeKeyword WHERE SkillCode = 'XORI' ORDER BY 1"), "C++|Origami");
        bool isTold = false;
        recordChanges.Listen(&form, "EmployeeSkill", [&isTold](const QString&, QObject*) { isTold = true; });
        session.answers.expect("have been updated with skill code XORI.");
        Click(form, "Add Only This Skill");
        EXPECT_SOON(isTold) << "who shows one of them";
        db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('XORIA', 'Cranes'), ('XP', 'Not paper') "
                    "INSERT INTO IO_CodeKeyword (SkillCode, Keyword) VALUES ('XORIA', 'Origami'), ('XP', 'Origami')");
        for (const auto& [command, given] : {std::pair{"Add This Skill Tree", "XORI|XORIA"}, {"Add All Skills", "XORI|XORIA|XP"}}) {
            session.answers.expect("have been updated with new skill codes.");
            Click(form, command);
            EXPECT_EQ(all("SELECT DISTINCT Skill_ID FROM EmployeeSkill WHERE Skill_ID LIKE 'X%' ORDER BY 1"), given);
        }
    });
    EXPECT_EQ(all("SELECT Employee_ID + Status FROM EmployeeSkill WHERE Skill_ID = 'XORI' ORDER BY 1"), "000000071|000000082|000000099");
}

TEST_F(ResumeWordScreens, NamesAreKeptInCapitals) {
    in("RESUMENAMES", [&](TBForm& form) {
        {
            const InNextDialog next([](QDialog& dialog) {
                EXPECT_TRUE(dialog.windowTitle().contains("assword")) << dialog.windowTitle().toStdString();
                dialog.reject();
            });
            QTest::mouseClick(form.findChild<QLabel*>("lblTitle"), Qt::LeftButton);
        }
        auto& list = *form.findChild<TQORGridSQL*>();
        auto& start = *form.findChild<QLineEdit*>("edStart");
        auto& type = *form.findChild<QComboBox*>("cbType");
        QTest::keyClicks(&start, "smith");
        EXPECT_EQ(list.GetRowCount(), 0);
        type.setCurrentText("Last Names");
        EXPECT_EQ(list.CellText("Name"), "SMITH");
        start.clear();
        QTest::keyClicks(&start, "jones");
        EXPECT_EQ(list.CellText("Name"), "JONES");
        type.setCurrentIndex(0);
        start.clear();
        QTest::keyClicks(&start, "zaph");
        Click(form, "New");
        Type(form, "edName", "Zaphira");
        Click(form, "Save");
        EXPECT_EQ(all("SELECT Type + Value + Source FROM ResumeLex WHERE Value LIKE 'ZAPH%'"), "FFZAPHIRAUser");
        Click(form, "Edit");
        Type(form, "edName", "Zaphiro");
        Click(form, "Save");
        EXPECT_EQ(list.CellText("Name"), "ZAPHIRO");
        shoot(form, "resume_names");
        session.answers.expect("Continue with delete?", Answer::Yes);
        Click(form, "Delete");
        EXPECT_EQ(all("SELECT Value FROM ResumeLex WHERE Value LIKE 'ZAPH%'"), "");
    });
}

TEST_F(ResumeWordScreens, ProposedMeaningsAreApprovedOrGo) {
    db1.Execute("INSERT INTO SKILLS_DAXTRA_SKILLS (Daxtra_Code, Skill_ID, Description, Mapping_Status, "
                "Create_Timestamp) VALUES "
                "('a|b', 'D01', 'Forklift', 'T', GETDATE()), ('lifting', 'D01', 'Forklift', 'T', GETDATE()), ('old', "
                "'D01', 'Forklift', 'T', '01/01/2020')");
    in("RESUMESKILLS", [&](TBForm& form) {
        auto &tentative = *form.findChild<QListWidget*>("lbTentative"), &approved = *form.findChild<QListWidget*>("lbApproved");
        EXPECT_EQ(tentative.count(), 2) << "nobody has approved the old one";
        tentative.setCurrentRow(0);
        ClickButton(form, "btnAccept");
        EXPECT_EQ(all("SELECT Daxtra_Code FROM SKILLS_DAXTRA_SKILLS WHERE Mapping_Status = 'P'"), "a|b");
        approved.setCurrentRow(0);
        session.answers.expect("permanently delete", Answer::Yes);
        ClickButton(form, "btnDelete");
        EXPECT_EQ(approved.count(), 0);
        EXPECT_EQ(shown(form, "ckAlways"), "0");
        form.fieldNamed(u"ckAlways")->SetEditText("1");
        EXPECT_EQ(approved.count(), 1);
    });
    in("RESUMESKILLS", [&](TBForm& form) {
        EXPECT_EQ(shown(form, "ckAlways"), "1");
        form.fieldNamed(u"ckAlways")->SetEditText("0");
        EXPECT_FALSE(db1.Config(Key::OptimisticSkillMapping));
    });
}
