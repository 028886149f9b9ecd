/*
 * Changes access levels and settings in the database, then reads from menus, fields and lists what
 * the user may still do. allow() writes a level and has the security manager read the rights
 * again, after which a screen is opened anew to be judged by it. Further tests switch on the
 * columns of the user's profile one at a time and fill the window list g_wq up to its limit. A
 * closed window needs a turn of the event loop before the next count, hence the qWait(0) after
 * closing.
 */
#include "controls/fields/link_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/session.h"
#include "controls/widgets/side_menu.h"
#include "screens/forms/record_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/lists/related_list.h"
#include "screens/session/field_session.h"
#include "support/demo.h"
#include "support/windows.h"

#include <QAction>
#include <QLineEdit>

namespace {
struct Master : TBaseForm {
    explicit Master(const QString& id = "00000001") : TBaseForm("EM01", {"EmployeeMaster", "Employee_ID"}, id) {}
    TQORxEdit& name = field<TQORxEdit>("pdeLName", "Last Name", "Last_Name");
    bool offers(const char* caption) { return menu().MenuItemByCaption(caption)->isEnabled(); }
    bool addsHistory() { return menu().SubItemByCaption("History", "Add")->isEnabled(); }
};

// A lower level allows more: for a record screen 0 allows everything, 1 all but deleting, 2 only
// reading, and 3 keeps it shut. Initialize must follow the UPDATE, as it is what reads the rights.
// An object without a row in the table gets none here.
void allow(const char* object, int level) {
    db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = '%2'").arg(level).arg(object));
    QORSecurityManager.Initialize();
}
} // namespace

TEST(Rights, DecideWhatAScreenOffers) {
    DemoSession session;
    struct Case {
        int level;
        bool opens, saves, deletes;
    };
    // The last case leaves saves and deletes at false; they aren't looked at, since a screen that
    // doesn't open ends its round early.
    for (const Case& c : {Case{0, true, true, true}, {1, true, true, false}, {2, true, false, false}, {3, false}}) {
        SCOPED_TRACE(c.level);
        allow("EM01", c.level);
        allow("HT02", c.level);
        if (!c.opens) session.answers.expect("You do not have sufficient access rights to see screen EM01.");
        auto* form = new Master;
        ASSERT_EQ(form->Open(), c.opens);
        EXPECT_EQ(g_wq.forms().size(), c.opens ? 1 : 0);
        if (!c.opens) continue;
        EXPECT_EQ(form->offers("Save"), c.saves);
        EXPECT_EQ(form->offers("Delete"), c.deletes);
        EXPECT_EQ(form->addsHistory(), c.saves);
        EXPECT_EQ(form->name.IsReadOnly(), !c.saves) << "nobody types in vain";
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CFG_Lock"), c.saves ? "1" : "0")
            << "who may only read keeps nobody else from working";
        // Setting the text from code gets past the read-only field, so at level 2 there is a
        // changed text too, and closing must still ask nothing.
        form->name.SetEditText("Changed");
        if (c.saves) session.answers.expect("Changes have not been saved.", Answer::No); // else nothing could be saved
        EXPECT_TRUE(form->close());
        QTest::qWait(0);
    }
    allow("EM01", 0);

    {
        TBForm unknown("XX99"); // somebody forgot to define it
        session.answers.expect("Unsecure Screen Name: XX99");
        EXPECT_TRUE(unknown.Open());
    }
    // Lists are printed by those who may print lists.
    PrepareFields();
    // Print Grid needs both rights at 0, that to print and that to the screen. The second and
    // third rows take away one of them each.
    for (const auto& [print, screen, prints] : {std::tuple{0, 0, true}, {2, 0, false}, {0, 2, false}}) {
        allow("GRIDPRINT", print);
        EXPECT_EQ(TQORGridSQL().MayPrint(), print == 0) << "in a dialog, too";
        // Export gets the opposite of what print gets, so an answer taken from the wrong right
        // would show in every round.
        allow("ExportGrid", print == 0 ? 3 : 0);
        EXPECT_EQ(fieldSession().mayExportLists(), print != 0) << "which is a right by itself";
        allow("CM01", screen);
        ShowLookup({.screen = "CM01"});
        auto* list = g_wq.FindForm<TvwL>("CM01");
        ASSERT_TRUE(list);
        list->findChild<QLineEdit*>("pdeCriteria")->setText("B");
        QTest::keyClick(list, Qt::Key_F5);
        EXPECT_EQ(list->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Print Grid")->isEnabled(), prints) << print << ' ' << screen;
        list->close();
        QTest::qWait(0);
    }

    // An office may bar web links.
    Configure(Key::RestrictURLLinks, "Yes");
    // The fields learn of a changed setting through this call, so it has to come after Configure.
    PrepareFields();
    session.answers.expect("Cannot browse to web link.");
    EXPECT_THROW(openWebAddress("example.com"), EAbort);

    // Nobody is offered a new record that he couldn't store.
    RegisterRelatedLists();
    Opened opened({"CM04", "EN02"});
    // At level 2 F4 must open nothing, at level 0 one entry screen for each list. Clearing opened
    // after each list lets every count start from zero.
    for (const int level : {2, 0}) {
        allow("CM04", level);
        allow("EN02", level);
        OpenScreen({.screen = "VW20", .owner = "00000001"});
        ShowLookup({.screen = "EM02"});
        // A list that belongs to a record is found under its screen and owner joined, VW20 and
        // 00000001; the lookup is found under its screen alone.
        for (const char* key : {"VW2000000001", "EM02"}) {
            auto* list = g_wq.FindForm<TBaseViewGridForm>(key);
            ASSERT_TRUE(list);
            QTest::keyClick(list, Qt::Key_F4);
            EXPECT_EQ(opened.size(), level == 0 ? 1 : 0) << key;
            opened.clear();
            list->close();
        }
        QTest::qWait(0);
    }

    // Without the rights nobody works.
    Define("DROP PROCEDURE SECURITY_GET_OBJECTS");
    // This part has to come last, for without the procedure allow() can't load rights any more.
    session.answers.expect("SECURITY_GET_OBJECTS");
    EXPECT_THROW(QORSecurityManager.Initialize(), EAbort);
}

// Each right stands in a column of its own, and so does what else is known of him.
TEST(Rights, AreGivenOneByOne) {
    Session session;
    const bool* const rights[] = {&User.IsPayrollEdit,
                                  &User.IsPayrollView,
                                  &User.IsBillingEdit,
                                  &User.IsBillingView,
                                  &User.IsWebPublisher,
                                  &User.IsHistoryDelete,
                                  &User.IsInternetPasswordEdit,
                                  &User.IsAdministrator,
                                  &User.IsPrintDossier,
                                  &User.IsPrintReporter,
                                  &User.IsSSNEdit,
                                  &User.IsBackgroundCheckRequestAllowed,
                                  &User.IsBackgroundCheckResultsAllowed,
                                  &User.IsChangeRoles,
                                  &User.IsPersonalRole,
                                  &User.IsTwitterUser,
                                  &User.IsACAFeeEdit};
    const auto given = [&] {
        User.ReadSettings(db1);
        QList<const bool*> all;
        for (const bool* right : rights)
            if (*right) all += right;
        return all;
    };
    QStringList columns;
    for (const QString& column : db1.Query("SELECT name FROM syscolumns WHERE id = OBJECT_ID('CFG_UserProfile')").texts())
        if (column.startsWith("Is")) columns += column;
    // join puts " = 0, " between the names and the last one gets its own: IsA and IsB would give
    // "IsA = 0, IsB = 0".
    db1.Execute("UPDATE CFG_UserProfile SET InternetSMTPEmail = 'dana@x.org', LabelGroup = 'SALES', DefaultRoleTab = 'Sales', " +
                columns.join(" = 0, ") + " = 0");
    EXPECT_TRUE(given().isEmpty());
    EXPECT_EQ((User.branch_id + u' ' + User.InternetSMTPEmail + u' ' + User.LabelGroup + u' ' + User.DefaultRoleTab).toStdString(),
              "CHI dana@x.org SALES Sales");
    QSet<const bool*> all;
    // With one column set at a time, two rights at once would mean that they share it. None is
    // allowed, since a column may hold something other than these rights. That the set reaches 17
    // in the end shows that each right was switched on by some column alone.
    for (const QString& column : columns) {
        db1.Execute("UPDATE CFG_UserProfile SET " + column + " = 1");
        const auto now = given();
        EXPECT_LE(now.size(), 1) << column.toStdString();
        all += QSet(now.begin(), now.end());
        db1.Execute("UPDATE CFG_UserProfile SET " + column + " = 0");
    }
    EXPECT_EQ(all.size(), std::size(rights));
}

TEST(Screens, AreFiftyAtMost) {
    DemoSession session;
    const auto open = [](int number) {
        const QString key = QString("%1").arg(number, 8, 10, QChar('0'));
        return ShowScreen<Master>(key, key);
    };
    QList<Master*> forms;
    for (int i = 1; i <= 50; ++i) forms.append(open(i));
    EXPECT_FALSE(forms.contains(nullptr));
    EXPECT_EQ(open(51), nullptr);
    // A record that is open already gets its own window back, even with the list full; number 7
    // has index 6 here.
    EXPECT_EQ(open(7), forms[6]);
    EXPECT_EQ(g_wq.CurrentForm(), forms[6]) << "it comes forward";
    forms[6]->close();
    QTest::qWait(0);
    {
        QDialog dialog;
        dialog.open();
        // Number 8 gets a second window, as its first can't be used while the dialog is open.
        // Closing number 7 has made the room for it.
        Master* usable = open(8); // the other one waits behind the dialog
        EXPECT_TRUE(usable && usable != forms[7]);
        usable->close();
    }
    QTest::qWait(0);
    Master* next = open(51);
    // The new window takes the place that number 7 gave up instead of going to the end.
    EXPECT_EQ(g_wq.IndexOfObject(next), 7);
    for (TBForm* form : g_wq.forms()) form->close();
    QTest::qWait(0);
    EXPECT_TRUE(g_wq.forms().isEmpty());
}
