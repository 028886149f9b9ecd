/*
 * Three administration screens are worked as a user would: the tabs of a role or user, the
 * colours, and the setup of the workstation. Their windows are modal, so what is to be done in one
 * is handed to an InNextDialog before OpenScreen is called. In the same way a message is announced
 * to session.answers before the click that raises it. The outcome is then read from outside the
 * screen: from the database, the global Visual or the ini file.
 */
#include "admin/screens.h"
#include "controls/colours.h"
#include "controls/fields/check_box.h"
#include "core/ini_file.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QAbstractButton>
#include <QColorDialog>
#include <QLabel>
#include <QListWidget>
#include <QStandardPaths>

// What the main window shows to each role.
TEST(RoleTabRows, AreChosenAndOrdered) {
    Session session;
    RegisterAdminScreens();
    // BETWEEN takes in both ends, so rows(1020001) reads keys 1020001 to 1029001. The colleague's
    // row 1020009 below falls into this range.
    const auto rows = [](int from) {
        return db1
            .Query(QString("SELECT LineData FROM TABROLES WHERE SequenceKey BETWEEN %1 AND %2 ORDER BY SequenceKey")
                       .arg(from)
                       .arg(from + 9000))
            .texts();
    };
    const InNextDialog tabs([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        auto& selected = *form.findChild<QListWidget*>("selected");
        auto& available = *form.findChild<QListWidget*>("available");
        form.fieldNamed(u"cbRole")->SetEditText("Reception");
        ASSERT_EQ(selected.count(), 4);
        EXPECT_TRUE(available.findItems("Master", Qt::MatchContains).isEmpty()) << "records are everybody's own";
        available.setCurrentItem(available.findItems("Internet Site", Qt::MatchExactly).first());
        {
            const InNextDialog none([](QDialog& entry) { entry.close(); });
            ClickButton(form, "Add Screen");
        }
        EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Apply")->isEnabled());
        ClickButton(form, "Remove Screen");
        EXPECT_EQ(available.findItems("Quick Lookup", Qt::MatchExactly).size(), 1);
        const InNextDialog site([&](QDialog& entry) {
            auto& page = dynamic_cast<TBForm&>(entry);
            Type(page, "edDescription", "News: today");
            Type(page, "edKey", "https://example.com/");
            session.answers.expect("Internet site descriptions cannot contain colon characters");
            Click(page, "Save");
            Type(page, "edDescription", "The \"News\"");
            Click(page, "Save");
        });
        ClickButton(form, "Add Screen");
        // There are four tabs again. Five moves up bring the new one to the first place wherever
        // it stood, as three are enough; four moves down bring it to the last, the fourth having
        // no effect; one up leaves it third, at index 2.
        for (const auto& [move, times] : {std::pair{"Move Up", 5}, {"Move Down", 4}, {"Move Up", 1}}) // also at its ends
            for (int i = 0; i < times; ++i) ClickButton(form, move);
        shoot(form, "role_tabs");
        // This row appears after the form has read the tabs. The first Apply has to name it and
        // leave it in the table; the second one replaces it, so it is missing from the final list.
        db1.Execute("INSERT INTO TABROLES (SequenceKey, LineData) VALUES (1020009, 'Task List')");
        session.answers.expect("Task List"); // a colleague's
        Click(form, "Apply");
        EXPECT_EQ(rows(1020001).last(), "Task List");
        Click(form, "Apply");
        EXPECT_EQ(selected.item(2)->text(), "The \"News\":I:https://example.com/");
        // Going to another role and back reads the tabs anew. The quotes typed in the description
        // are gone then, as quotes enclose the parts of a stored line.
        for (const char* role : {"Sales", "Reception"}) form.fieldNamed(u"cbRole")->SetEditText(QLatin1String(role));
        EXPECT_EQ(selected.item(2)->text(), "The News:I:https://example.com/") << "as it was stored";
        Click(form, "Close");
    });
    OpenScreen({.screen = "ROLETABS"});
    EXPECT_EQ(rows(1020001),
              (QStringList{"Employee Lookup", "Contact Lookup", "\"IE\", \"The News\",\"https://example.com/\"", "Calendar"}));
    // Without its table the screen can't read the tabs. No handler waits for a window here, so
    // OpenScreen has to report the table and return by itself.
    Define("DROP TABLE TABROLES");
    session.answers.expect("TABROLES");
    OpenScreen({.screen = "ROLETABS"}); // an empty list would be stored as one
}

// Of his own ones each may show a record.
TEST(RoleTabRows, OfAUserLeadToRecords) {
    DemoSession session;
    RegisterAdminScreens();
    db1.Execute("INSERT INTO TABROLES (SequenceKey, UserKey, LineData) VALUES (1060000, 'BOB', 'Reporter')");
    const InNextDialog tabs([&](QDialog& dialog) {
        EXPECT_TRUE(dialog.findChild<QListWidget*>("selected")->findItems("Reporter", Qt::MatchExactly).isEmpty()) << "that is Bob's";
        auto& available = *dialog.findChild<QListWidget*>("available");
        available.setCurrentItem(available.findItems("Division Master", Qt::MatchExactly).first());
        const InNextDialog division([&](QDialog& entry) {
            auto& page = dynamic_cast<TBForm&>(entry);
            Type(page, "edDescription", "Dock");
            session.answers.expect("Please enter the Division ID");
            Click(page, "Save");
            Type(page, "edKey", "9999");
            session.answers.expect("The specified Division ID was not found");
            Click(page, "Save");
            // The key is stored with eight digits, so 7 must be found as 00000007.
            Type(page, "edKey", "7"); // as people call it
            Click(page, "Save");
        });
        ClickButton(dialog, "Add Screen");
        Click(dynamic_cast<TBForm&>(dialog), "Apply");
        // Apply has stored the tab, so this removal is a change in the window alone. Answering No
        // on closing drops it, and the query at the end still finds the row.
        ClickButton(dialog, "Remove Screen");
        EXPECT_TRUE(available.findItems("Dock", Qt::MatchContains).isEmpty()) << "it is made anew";
        session.answers.expect("Changes have not been saved.", Answer::No);
        dialog.close();
    });
    OpenScreen({.screen = "ROLETABS", .detail = "PERSONAL"});
    EXPECT_EQ(db1.ExecuteCommand("SELECT LineData FROM TABROLES WHERE UserKey = 'demo' AND LineData LIKE '%DV%'"),
              "\"DV\",\"Dock\",\"00000007\",\"\"");
}

TEST(Appearance, ChangesForAllWhenItIsConfirmed) {
    Session session;
    RegisterAdminScreens();
    // Visual is global, so it is kept here and put back at the end, or later tests would run with
    // the picked colour.
    const TQORVisual before = Visual;
    QWidget desk; // hands it on to the workstations
    bool isTold = false;
    recordChanges.Listen(&desk, "QORSysConfig", [&isTold](const QString&, QObject*) { isTold = true; });
    const auto choose = [&](const char* then) {
        const InNextDialog look([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            auto& entries = *form.findChild<QListWidget*>();
            const auto samples = [&] {
                return std::pair(form.findChild<QLabel*>("preview")->pixmap().toImage(),
                                 entries.currentItem()->icon().pixmap(60, 18).toImage());
            };
            const QImage employee = samples().first;
            entries.setCurrentRow(1);
            EXPECT_NE(samples().first, employee);
            // Entry 0 is chosen again to bring the first picture back. After 8 and 7 the preview
            // must still be that one, though entry 7 is now current.
            entries.setCurrentRow(0);
            entries.setCurrentRow(8);
            entries.setCurrentRow(7);
            const auto usual = samples();
            EXPECT_EQ(usual.first, employee) << "rows are seen below a screen";
            EXPECT_EQ(usual.second.pixelColor(30, 9), Visual.rowOdd);
            // QDialog counts a rejection as 0 and an acceptance as 1, so done takes the flag as it
            // is. The colour is set in the picker both times; in the first round the rejection
            // alone keeps both pictures unchanged.
            for (const bool picks : {false, true}) {
                const InNextDialog colour([picks](QDialog& picker) {
                    dynamic_cast<QColorDialog&>(picker).setCurrentColor(QColor(0x11, 0x22, 0x33));
                    picker.done(picks);
                });
                Q_EMIT entries.itemDoubleClicked(entries.currentItem());
                EXPECT_EQ(samples().first != usual.first, picks);
                EXPECT_EQ(samples().second != usual.second, picks);
            }
            shoot(form, "appearance");
            Click(form, then);
        });
        OpenScreen({.screen = "APPEARANCE"});
        // Read after the window has closed, this is what the round left in the configuration. Red
        // 11, green 22 and blue 33 are stored blue first, as 0x332211.
        return db1.ConfigString("Calvane\\Visual\\General\\OddRowColor");
    };
    // The second round relies on Close having left Visual alone, too: had it taken the colour
    // over, picking it again would change neither picture and the comparisons in the loop would
    // fail.
    EXPECT_NE(choose("Close"), "0x332211");
    EXPECT_EQ(choose("OK"), "0x332211");
    EXPECT_SOON(isTold);
    EXPECT_EQ(Visual.rowOdd, QColor(0x11, 0x22, 0x33));
    Visual = before;
}

// Screens read what they need from the file; what others keep there stays.
TEST(WorkstationSetup, KeepsTheUsersSettings) {
    Session session;
    User.MSWordAccessOK = true; // else the programs are for reading only
    const QString program = session.folder() + "/program";
    writeProgram(program, "echo \"$1\" > \"$0.heard\"\n");
    RegisterAdminScreens();
    {
        TIniFile file(WorkIniFile());
        file.WriteString("SystemConfiguration", "StartOfDay", "abc");
        file.WriteString("FileOpen", "EM01", "/tmp");
        file.WriteString("SystemConfiguration", "ExternalProgram1", "/bin/sh");
        file.WriteString("SystemConfiguration", "ExternalProgram2", "/gone");
        file.WriteString("SystemConfiguration", "ExternalProgramParameter2", "all");
        file.WriteString("SystemConfiguration", "AlarmSound", "NONE");
    }
    const InNextDialog setup([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        // The stored abc can't be read as an hour, so the screen falls back to 8, and NONE is
        // shown as an empty field.
        EXPECT_EQ(form.fieldNamed(u"start")->GetEditText(), "8");
        EXPECT_EQ(form.fieldNamed(u"alarm")->GetEditText(), "");
        Type(form, "alarm", "bell.wav");
        Type(form, "start", "18");
        session.answers.expect("The workday must end after it has started.");
        Click(form, "Save");
        Type(form, "start", "9");
        static_cast<TQORCheckbox*>(form.fieldNamed(u"removeOld"))->SetChecked(false);
        const auto button = [&form](const char* name) { return form.findChild<QAbstractButton*>(QLatin1String(name)); };
        EXPECT_FALSE(button("btnProgram1")->isHidden());
        EXPECT_TRUE(button("btnProgram2")->isHidden());
        shoot(form, "workstation");
        Type(form, "pdedProgram5", program);
        EXPECT_EQ(form.fieldNamed(u"pdedProgramLabel5")->GetEditText(), "program");
        // An empty label takes the name of the program's file. Once the user has typed his own,
        // changing the program to env and back must leave it.
        Type(form, "pdedProgramLabel5", "Listen");
        Type(form, "pdedProgram5", "env");
        Type(form, "pdedProgram5", program);
        EXPECT_EQ(form.fieldNamed(u"pdedProgramLabel5")->GetEditText(), "Listen") << "as the user calls it";
        // The parameters arrive as one argument: the script echoes $1 alone, so splitting them at
        // the blank would yield just a.
        Type(form, "pdedProgramParams5", "a b");
        button("btnProgram5")->click();
        QFile heard(program + ".heard");
        // The shell creates the file before echo writes to it, so its size is waited for as well
        // as its existence.
        EXPECT_SOON(heard.exists() && heard.size() > 0);
        EXPECT_TRUE(heard.open(QIODevice::ReadOnly) && heard.readAll() == "a b\n");
        button("btnClearProgram1")->click();
        EXPECT_TRUE(button("btnProgram1")->isHidden());
        // F2 goes to the field with the focus and opens a modal file window, so focus and handler
        // must both be in place before the key is pressed.
        form.fieldNamed(u"pdedProgram4")->FocusEdit();
        const InNextDialog pick(File(program));
        Press(Qt::Key_F2);
        EXPECT_EQ(shown(form, "pdedProgram4") + shown(form, "pdedProgramLabel4"), program + "program");
        EXPECT_TRUE(form.fieldNamed(u"pdedProgramLabel4")->isAncestorOf(form.focusWidget())) << "he may call it otherwise";
        // A program found along the PATH is stored with its folder, while a name that is not
        // found, as in the next line, is stored as typed.
        Type(form, "pdedProgram3", "env"); // without its folder
        Type(form, "pdedProgram4", "no-such-program");
        Type(form, "pdedProgram2", ""); // what belonged to it goes, too
        Click(form, "Save");
    });
    OpenScreen({.screen = "SETUP"});
    const TIniFile file(WorkIniFile());
    EXPECT_EQ(file.ReadInteger("SystemConfiguration", "StartOfDay"), 9);
    // The default is true, so a missing entry would not pass for a cleared box.
    EXPECT_FALSE(file.ReadBool("SystemConfiguration", "RemoveOldAppointments", true));
    EXPECT_EQ(file.ReadString("SystemConfiguration", "ExternalProgram1"), "");
    EXPECT_EQ(file.ReadString("SystemConfiguration", "ExternalProgramParameter2"), "");
    EXPECT_EQ(file.ReadString("SystemConfiguration", "ExternalProgram3"), QStandardPaths::findExecutable("env"));
    EXPECT_EQ(file.ReadString("SystemConfiguration", "ExternalProgram4"), "no-such-program");
    EXPECT_EQ(file.ReadString("SystemConfiguration", "AlarmSound"), "bell.wav");
    EXPECT_EQ(file.ReadString("FileOpen", "EM01"), "/tmp");
}
