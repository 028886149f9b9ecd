/*
 * Sends the people of a match to telephone services or into a file, and reads their answers back.
 * The fixture takes four people of a match in the demo data and gives each another response. The
 * tests then go through the export wizard and the login as a user would, by keys and typed text. A
 * handler for a dialog is set up before the key or call that opens it, and expected messages are
 * announced before the step that brings them. Afterwards the stored exports, the settings, the
 * match screen or the written file are looked at.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/ini_file.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "matching/calling/call_service.h"
#include "matching/calling/export.h"
#include "matching/screens.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QAction>
#include <QDir>
#include <QLabel>
#include <QListWidget>
#include <QStatusBar>
#include <QTableView>

namespace {

class Calling : public testing::Test {
protected:
    Calling() {
        RegisterMatchingScreens();
        // The path outlives the fixture, so the destructor empties it again; later tests would
        // otherwise work in this folder.
        SetApplicationPath(QCoreApplication::applicationDirPath() + "/calls");
        // Takes the lowest match that has both an order and people. Sorting by employee keeps the
        // four the same on each run, which matters because the responses below go by row.
        const ResultSet rows = db1.Query("SELECT TOP 4 ZentraMATCHKey, Employee_ID FROM ZMDetail D WHERE ZentraMATCHKey = (SELECT "
                                         "MIN(ZentraMATCHKey) FROM ZentraMATCHSearches WHERE OrderKey IS NOT NULL AND ZentraMATCHKey IN "
                                         "(SELECT ZentraMATCHKey FROM ZMDetail)) ORDER BY Employee_ID");
        people.match = rows.value(0, 0);
        people.order = db1.ExecuteCommand("SELECT OrderKey FROM ZentraMATCHSearches WHERE ZentraMATCHKey = " + QuotedStr(people.match));
        // One hasn't answered, one has declined, one considers it and one gave another reason.
        // Only the one who declined is left out of the call, and the third is looked up again
        // later.
        for (const auto& [row, response] : {std::pair{0, ""}, {1, "Declined No show"}, {2, "Considering"}, {3, "Other Busy"}})
            people.people.append({rows.value(row, 1), response});
    }
    ~Calling() override { SetApplicationPath({}); }

    // Runs while the login is open, since it takes whatever dialog is active then. The tests that
    // use it have to configure "Ask Rosa" first.
    static void signIn(const char* password) {
        auto& login = dynamic_cast<TBForm&>(*QApplication::activeModalWidget());
        EXPECT_TRUE(login.fieldNamed(u"pdeOrganization")->isHidden()) << "only the other service has them";
        EXPECT_EQ(login.findChild<QLabel*>("lblMessage")->text(), "Ask Rosa");
        Type(login, "pdeUserID", "dana");
        Type(login, "pdePassword", password);
        Type(login, "pdeWebsite", "calls.example");
        Press(Qt::Key_F9);
    }
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }

    DemoSession session;
    ExportedPeople people;
};

} // namespace

TEST_F(Calling, SendsThoseWhoMayStillComeAndReadsTheirAnswers) {
    QString told;
    const auto send = [&](const char* password) {
        // The wizard's handler holds another one for the login, which the third F9 opens from
        // within the wizard. The inner block ends the login's handler before the result page is
        // read.
        const InNextDialog wizard([&](QDialog& dialog) {
            shoot(dialog, "export");
            Press(Qt::Key_F9); // Call-Em-All
            Press(Qt::Key_F9); // whose answers
            shoot(dialog, "export_file");
            {
                const InNextDialog login([&](QDialog& asked) {
                    shoot(asked, "call_login");
                    signIn(password);
                });
                Press(Qt::Key_F9);
            }
            told = dialog.findChild<QLabel*>("result")->text();
            // The result can be printed only if something was sent.
            EXPECT_EQ(dialog.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Print")->isVisible(), !told.contains("not been sent"));
            shoot(dialog, "export_done");
            dialog.close();
        });
        ExportPeople(people);
    };
    Configure(Key::CallLoginMessage, "Ask Rosa");
    // The wrong password brings three messages in this order; the third comes because the second
    // is answered with Yes.
    session.answers.expect("Error sending the contents of temporary file");
    session.answers.expect("Would you like more information about this error?", Answer::Yes);
    session.answers.expect("Unknown user");
    const QString status = "EXECUTE ZENTRAMATCH_CALL_STATUS " + QuotedStr(people.match);
    // Kept to show that a failed sending changes nobody's call status.
    const QStringList before = db1.Query(status).joinedRows("|");
    send("wrong");
    EXPECT_TRUE(told.contains("has not been sent")) << told.toStdString();
    EXPECT_EQ(db1.Query(status).joinedRows("|"), before);
    send("secret");
    // Three of four: the person who declined isn't called.
    EXPECT_TRUE(told.contains("The service has 3 telephone numbers")) << told.toStdString();
    // %1 stands there twice, so the key of the match fills both places and the user's name the one
    // between them.
    EXPECT_EQ(one("SELECT Broadcast_ID + ' ' + Description FROM EXPORT_LIST WHERE Export_ID = (SELECT MAX(Export_ID) FROM EXPORT_LIST)"),
              QString("3 ZentraMATCH [%1] %2 of %1").arg(people.match, db1.UserName()));
    // signIn doesn't tick ckSave, so no password may be left in the file.
    EXPECT_EQ(TIniFile(WorkIniFile()).ReadString("Call-Em-All", "Password"), "");

    OpenScreen({.screen = "ZM01", .record = people.match});
    TBForm& match = *OpenScreenWithID("ZM01");
    auto* links = match.findChild<QWidget*>("pnlExport");
    EXPECT_TRUE(links->isVisible());
    // An older file holds it plainly. What is kept opens on the user's other workstations, too.
    TIniFile(WorkIniFile()).WriteString("Call-Em-All", "Password", "secret");
    // Nothing is typed this time: the login has to fill itself from what was kept, and F9 only
    // confirms it.
    const InNextDialog login([](QDialog&) { Press(Qt::Key_F9); });
    for (auto* link : links->findChildren<TQORHoverLabel*>())
        if (link->text().contains("Update")) QTest::mouseClick(link, Qt::LeftButton);
    auto& list = *match.findChild<TQORGridSQL*>("viewGridSQL");
    // This is the third person, whose response was "Considering" when the list was sent; the
    // answer now comes from the service.
    ASSERT_TRUE(list.SelectRow({"Employee ID"}, {people.people[2].employee}));
    EXPECT_EQ(list.CellText("Call Result"), "Coming");
    // Where the mouse is over somebody's answer, the line says more about it.
    const int other = list.GetRow() == 1 ? 2 : 1;
    // Over "Call Result" the line tells of the row under the mouse. Over another column it tells
    // of the selected one, which is why the two rows must differ.
    for (const auto& [column, line] : {std::pair{"Call Result", list.CellText("Employee Name", other) + "|No Call-Em-All Details"},
                                       {"Employee Name", list.CellText("Employee Name") + "|Not Assigned"}}) {
        // The signal is sent directly in place of a moving mouse. The grid counts its rows from 1
        // and the model from 0.
        Q_EMIT list.view().entered(list.view().model()->index(other - 1, list.Layout().indexOf(column)));
        // The labels are joined by "|", so an expected line spans two neighbouring ones: the name
        // and what is said of it.
        QStringList texts;
        for (const QLabel* text : match.findChild<QStatusBar*>()->findChildren<QLabel*>()) texts += text->text();
        EXPECT_TRUE(texts.join('|').contains(line)) << texts.join('|').toStdString();
    }
    // Reading the plain password once must have replaced it by a form that OpenedSetting turns
    // back into "secret".
    const QString kept = TIniFile(WorkIniFile()).ReadString("Call-Em-All", "Password");
    EXPECT_NE(kept, "secret");
    EXPECT_EQ(OpenedSetting(db1, kept), "secret");
}

TEST_F(Calling, ReadsAllBroadcastsOfAnOrganization) {
    Configure(Key::ProntaLoginMessage, "Ask Rosa<br>for the password");
    for (const bool isKnown : {false, true}) { // the second time all but the range stands there already
        const InNextDialog login([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            EXPECT_EQ(dialog.findChild<QLabel*>("lblMessage")->text(), "Ask Rosa\nfor the password");
            // The organization comes last on purpose: when it is the only thing missing, F9 has to
            // complain about it and leave the dialog open.
            for (const auto& [field, value] : {std::pair{"pdePassword", "secret"},
                                               {"pdeUserID", "dana"},
                                               {"pdeWebsite", "calls.example"},
                                               {"pdeOrganization", "Calvane"}}) {
                if (!isKnown && field == QLatin1String("pdeOrganization")) {
                    session.answers.expect("\"Organization\"  is required");
                    Press(Qt::Key_F9);
                }
                if (!isKnown) Type(form, field, value);
                // In the second round nothing was typed, so this shows that the login was kept.
                EXPECT_EQ(shown(form, field), value);
            }
            // Without this the second round would find the fields empty.
            form.fieldNamed(u"ckSave")->SetEditText("1");
            form.fieldNamed(u"pdcbRange")->SetEditText("All Broadcasts");
            Press(Qt::Key_F9);
        });
        EXPECT_TRUE(AskCallService({.vendor = CallVendor::ProntaStaff, .match = people.match}));
        EXPECT_EQ(one("SELECT MAX(Description) FROM EXPORT_LIST"), "dana of Calvane at calls.example");
    }
}

TEST_F(Calling, WritesAFileForEverythingElse) {
    const QString folder = session.folder();
    const InNextDialog wizard([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        dialog.findChild<QListWidget*>("lbxFormat")->setCurrentRow(2);
        Press(Qt::Key_F9);
        Type(form, "pdeDescription", "Dock 4/5");
        // The description becomes the name of the file, so a slash in it is refused on this page.
        Press(Qt::Key_F9);
        EXPECT_TRUE(dialog.findChild<QLabel*>("lblFault")->text().contains("invalid characters"));
        Type(form, "pdeDescription", "Dock 4");
        // Counted before the attempt with a missing folder: an export whose file can't be opened
        // must not be recorded.
        const QString stored = one("SELECT COUNT(*) FROM EXPORT_LIST");
        Type(form, "pdeFolder", folder + "/missing");
        session.answers.expect("Unable to open the output file");
        Press(Qt::Key_F9);
        EXPECT_EQ(one("SELECT COUNT(*) FROM EXPORT_LIST"), stored);
        Type(form, "pdeFolder", folder);
        Press(Qt::Key_F9);
        dialog.close();
    });
    ExportPeople(people);
    QFile file(folder + "/Dock 4.txt");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QList<QByteArray> lines = file.readAll().trimmed().split('\n');
    // One line for each of the four and none for headings. Unlike the telephone service, a file
    // also gets the person who declined.
    EXPECT_EQ(lines.size(), 4); // whatever they have answered
    // Seven tabs part eight columns.
    EXPECT_EQ(lines[0].count('\t'), 7);
    const InNextDialog again([&](QDialog& dialog) {
        EXPECT_EQ(dialog.findChild<QListWidget*>("lbxFormat")->currentRow(), 2) << "as it was exported last";
        EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "pdeFolder"), folder);
        dialog.close();
    });
    ExportPeople(people);
}
