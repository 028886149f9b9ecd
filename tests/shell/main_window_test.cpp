/*
 * Exercises what surrounds the screens, from menus, role tabs and the main window to outside
 * programs, custom fields, gauges and the flash report, by driving real widgets against a database
 * session. A test makes its session first, tells it which questions will come and how to answer
 * them, and then triggers, clicks or types before it checks captions, records and windows. Screens
 * are reached through openers registered by name, which tests replace with their own. User, db1
 * and g_wq are shared by the program and the tests, so the order of the steps counts.
 */
#include "controls/captions/screen_labels.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/constants.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "core/sql.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/recent_orders.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "shell/every_screen.h"
#include "shell/figures/gauges.h"
#include "shell/login/session.h"
#include "shell/main_window/main_menus.h"
#include "shell/main_window/main_window.h"
#include "shell/main_window/micro_blogging_panel.h"
#include "shell/main_window/outside_programs.h"
#include "shell/main_window/recent_searches.h"
#include "shell/main_window/role_tabs.h"
#include "shell/screens.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QAction>
#include <QComboBox>
#include <QLabel>
#include <QListWidget>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPointer>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

// Both main menus, made the way the tests need them: openers first, then the items, then a refresh
// against the present User. The openers do nothing, so an item can be offered without a screen
// behind it. The caption given to offers must exist in the user's menu, as what the lookup returns
// is used at once.
struct Menus {
    TQORSmoothMenu user, admin;

    Menus() {
        for (const char* screen : {"TC02", "OM10", "OA01", "DOSSIER", "FLASHREPORT", "SNAPSHOT", "PS01", "PASSWORD"})
            RegisterOpener(screen, [](const Opening&) {});
        FillUserMenu(user, {});
        FillAdminMenu(admin, {});
        RefreshMenus(user, admin);
    }
    QStringList offers(const char* item) const {
        QStringList captions;
        for (const QAction* offer : user.MenuItemByCaption(item)->menu()->actions())
            if (offer->isEnabled()) captions += offer->text();
        return captions;
    }
};

} // namespace

TEST(MainMenus, OfferThePayrollStepsThatAreDueNow) {
    Session session;
    // The two rows are opposites: each of the nine flags is 1 in one and 0 in the other, so none
    // can pass by being stuck. Three flags give three captions in the first, but six give only two
    // in the second, so flags and enabled items don't pair off one to one.
    for (const auto& [due, offered] : {std::pair{"'1', '0', '0', '0', '0', '1', '0', '1', '0'",
                                                 "Timecard Entry, Print Career Order Invoices, Payroll Processing Exceptions"},
                                       {"'0', '1', '1', '1', '1', '0', '1', '0', '1'", "Payroll Processing Report, Flash Report"}}) {
        // The procedure is replaced by one that returns a fixed row, so what is due follows from
        // the flags above and not from stored data. On the second pass this drops the one made in
        // the first.
        Define("DROP PROCEDURE MENU_STATUS_BO");
        Define(QString("CREATE PROCEDURE MENU_STATUS_BO AS SELECT ") + due);
        Menus menus;
        RefreshPayrollMenu(menus.user);
        EXPECT_EQ(menus.offers("Payroll and Accounting").join(", "), offered);
    }
}

TEST(MainMenus, KeepToTheRightsOfTheUser) {
    for (const bool administrator : {true, false}) {
        // The session is made anew on each pass, as the rights belong to whoever logs in: demo is
        // an administrator here, FRANK isn't.
        Session session(administrator ? "demo" : "FRANK");
        Menus menus;
        RefreshPayrollMenu(menus.user);
        EXPECT_EQ(menus.offers("Miscellaneous").contains("Performance Snapshot"), administrator);
        EXPECT_TRUE(menus.offers("Employee").contains("Enter Employee Satisfaction"));
        EXPECT_EQ(menus.admin.MenuItemByCaption("Administration")->isVisible(), administrator);
        // The same two menus are refreshed without and then with access to mail, so RefreshMenus
        // itself has to bring the item in. The lookup gives null for an item that isn't there,
        // which bool turns into false.
        for (const bool mails : {false, true}) { // the next user
            User.MSOutlookAccessOK = mails;
            RefreshMenus(menus.user, menus.admin);
            EXPECT_EQ(bool(menus.admin.SubItemByCaption("About Calvane", "Send Problem Report")), mails);
        }
    }
    Session reader("GRACE");
    // Only User.ID changes while GRACE's session goes on, and the menus are built again for each
    // name, so the item has to follow that field and not the login.
    for (const auto& [user, may] : {std::pair{"GRACE", true}, {"sa", false}}) { // whose password is changed at the administration's desk
        User.ID = user;
        EXPECT_EQ(Menus().admin.MenuItemByCaption("Change Password")->isEnabled(), may) << user;
    }
    EXPECT_FALSE(Menus().offers("Employee").contains("Enter Employee Satisfaction")) << "she couldn't save one";
}

TEST(MainMenus, LeadOutOfTheProgramWhereTheySay) {
    Session session;
    User.MSOutlookAccessOK = true;
    // Gathers what is asked for under these three names, in the order of the clicks, so the joined
    // text below checks both the screen and the sequence.
    const Opened opened({"USERFOLDER", "DATABASEFOLDER", "PROBLEMREPORT"});
    Menus menus;
    for (const char* caption : {"Explore User Folder", "Explore Database Folder", "Send Problem Report"})
        menus.admin.SubItemByCaption("About Calvane", caption)->trigger();
    QStringList screens;
    for (const Opening& opening : opened) screens += opening.screen;
    EXPECT_EQ(screens.join(' '), "USERFOLDER DATABASEFOLDER PROBLEMREPORT");
}

TEST(MainMenus, FindAndAddWhatTheyName) {
    const AllScreens session;
    TQORSmoothMenu user;
    FillUserMenu(user, {});
    // All kinds are tried with all commands. Pairs that the menu doesn't have give null and are
    // passed over, such as a command for orders under a kind that has none.
    for (const char* kind : {"Employee", "Order", "Assignment", "Customer", "Division", "Contact", "Vendor"})
        for (const char* command : {"Find", "Add", "New Temp Order", "New Career Order"})
            if (QAction* offer = user.SubItemByCaption(kind, command)) {
                offer->trigger();
                ASSERT_TRUE(g_wq.CurrentForm()) << kind << ' ' << command;
                const QString title = g_wq.CurrentForm()->windowTitle(), wanted = QLatin1String(command);
                EXPECT_TRUE(WordsOf(title).intersects(WordsOf(kind))) << kind << " is " << title.toStdString();
                // The check runs both ways: Find must lead to a title with Lookup and the others
                // to one without it. Likewise New Temp Order must not end in a career screen.
                for (const auto& [word, says] : {std::pair{"Find", "Lookup"}, {"Career", "Career"}})
                    EXPECT_EQ(wanted.contains(word), title.contains(says)) << command << " is " << title.toStdString();
                // Without this the form of the last item would still be the current one, and an
                // item that opens nothing would seem to work.
                CloseEverything();
            }
}

TEST(MainMenus, OfferTheLatestSearchFirst) {
    Session session;
    db1.Execute("DELETE FROM ZentraSearchRecentSearches");
    // Neither the order of insertion nor the alphabet gives the expected driver, welder, nurse;
    // only the dates do, from the third of January back to the first.
    for (const char* row :
         {"'1', 'welder', 'BIO', '2026-01-02'", "'2', 'nurse', 'ACTRES', '2026-01-01'", "'3', 'driver', 'COM', '2026-01-03'"})
        db1.Execute(QString("INSERT INTO ZentraSearchRecentSearches (UserID, SearchKey, PrettySearchText, SearchType, SearchDatetime) "
                            "VALUES (%1, %2)")
                        .arg(QuotedStr(db1.UserName()), row));
    // These have no date of their own here, so the later call has to come out first. The comma and
    // the quotes in this text must survive being stored and read back.
    KeepRecent(recentProspects, "7", "Bakeries, \"small\"");
    KeepRecent(recentProspects, "8", "Mills");
    const Opened opened({"ZS02", "SO01"});
    Menus menus;
    OfferRecentSearches(menus.user);
    for (const auto& [item, latest] :
         {std::pair{"ZentraSearch", QStringList{"driver", "welder", "nurse"}}, {"Marketing Search", {"Mills", "Bakeries, \"small\""}}}) {
        // The searches are filled in when the submenu is about to show, so the signal is sent by
        // hand, and twice, to check the state after it was opened again. Only the tail of the
        // captions is compared, so fixed items above the searches don't matter.
        for (int opened = 0; opened < 2; ++opened) Q_EMIT menus.user.MenuItemByCaption(item)->menu()->aboutToShow();
        EXPECT_EQ(menus.offers(item).last(latest.size()), latest);
        // The oldest entry is chosen, not the first: nurse has key 2 and the bakeries have key 7.
        // An opener that was handed the newest record would be found out below.
        menus.user.SubItemByCaption(item, latest.last())->trigger();
    }
    ASSERT_EQ(opened.size(), 2);
    EXPECT_EQ(opened[0].record, "2");
    EXPECT_EQ(opened[1].record, "7");
}

TEST(RoleTabs, ShowWhatTheOfficeHasSetUp) {
    Session session;
    const Opened known({"EM02", "WEB"});
    // An empty opener counts as no screen. That leaves the last tab disabled until one is
    // registered further down.
    RegisterOpener("DATAFRENZY", {});
    db1.Execute("DELETE FROM TABROLES");
    // A line is either a bare caption or a quoted list of kind, caption and target. Commas within
    // the quotes, as in "routes, 1" or "at=1,2", must not split it. The DV line names a division
    // that can't be found, so six lines make five tabs.
    for (const char* row : {"Employee Lookup", R"("IE","Maps & routes, 1","https://example.com/?at=1,2")",
                            R"("DV","Old customer","D1","Smith, Jones and Partners")", R"("IE","Jobs","https://frenzy.example.com")",
                            "Our own", "Data Frenzy"})
        db1.ExecuteWith("INSERT INTO TABROLES (SequenceKey, LineData) "
                        "SELECT 1010001 + COUNT(*), ? FROM TABROLES",
                        {QString(row)});
    session.answers.expect("No tabs have been set up for your Sales role.");
    session.answers.expect("Division D1 was not found");
    RoleTabs tabs;
    for (const bool own : {true, false}) {
        User.IsPersonalRole = own;
        EXPECT_EQ(RoleTabs::Roles().contains("Personal"), own);
    }
    // Nothing is set up for Sales, so Build says so, goes on with Service and returns that name.
    // Both messages had to be expected beforehand, the second coming from the Service lines.
    EXPECT_EQ(tabs.Build("Sales"), "Service");
    QStringList captions;
    // A minus marks a disabled tab, so one comparison covers captions, order and state. An
    // ampersand is doubled because a single one in a tab's text would mark a shortcut key.
    for (int i = 0; i < tabs.count(); ++i) captions += (tabs.isTabEnabled(i) ? "" : "-") + tabs.tabText(i);
    EXPECT_EQ(captions, (QStringList{"Employee Lookup", "Maps && routes, 1", "Jobs", "Our own", "-Data Frenzy"}))
        << "whose screen isn't there";
    const Opened service({"DATAFRENZY"});
    tabs.Clear();
    // The lines are read again by the second Build, so the missing division is reported once more.
    session.answers.expect("Division D1 was not found");
    tabs.Build("Service");
    EXPECT_TRUE(tabs.isTabEnabled(4)) << "now it is";
}

namespace {
// A real record form with a single field, for tests that need a screen with something unsaved on
// it. The key chooses the record of CustomQueries. Tests make it with new and don't delete it
// themselves; it may be gone once it is closed.
struct Query : TBaseForm {
    explicit Query(const QString& key) : TBaseForm("UT01", {"CustomQueries", "Query_ID"}, key) {}
    TQORxEdit& description = field<TQORxEdit>("qoredesc", "Description", "QueryDescription").length(50);
};
} // namespace

// What was typed on a page is asked about from wherever the pages are closed, before any of them is gone.
TEST(RoleTabs, KeepAChangeOnAPageBehindAnother) {
    Session session;
    // The first page has nothing to save and the second has, so the test can tell whether closing
    // treats them as one.
    RegisterOpener("EM02", [](const Opening&) { (new TBForm)->Open(); });
    RegisterOpener("CM01", [](const Opening&) { (new Query("1"))->Open(); });
    db1.Execute("DELETE FROM TABROLES INSERT INTO TABROLES (SequenceKey, LineData) VALUES (1010001, 'Employee Lookup')"
                " INSERT INTO TABROLES (SequenceKey, LineData) VALUES (1010002, 'Customer Lookup')");
    RoleTabs tabs;
    tabs.Build("Service");
    tabs.show();
    // The screen comes some time after its tab is shown, so it is waited for. ASSERT ends the test
    // if it doesn't come, since the next line dereferences it.
    ASSERT_TRUE(QTest::qWaitFor([&] { return tabs.findChild<TBForm*>(); }));
    const auto& list = *tabs.findChild<TBForm*>();
    tabs.setCurrentIndex(1);
    ASSERT_TRUE(QTest::qWaitFor([&] { return tabs.findChild<Query*>(); }));
    auto& query = *tabs.findChild<Query*>();
    query.description.SetEditText("Typed");
    // This hides the page with the typed text, which is the case at hand: a check of the page in
    // front alone would find nothing to ask about.
    tabs.setCurrentIndex(0);
    ASSERT_FALSE(query.isVisible());
    // After Cancel all must stand as before, except that the page asked about comes to the front,
    // so the user sees what the question meant.
    session.answers.expect("Changes have not been saved.", Answer::Cancel);
    EXPECT_FALSE(tabs.CloseScreens());
    EXPECT_EQ(tabs.currentIndex(), 1);
    EXPECT_EQ(query.description.GetEditText(), "Typed");
    EXPECT_FALSE(list.isHidden()) << "it stays with the other";
    // No gives the change up, and then CloseScreens may close everything and report success.
    session.answers.expect("Changes have not been saved.", Answer::No);
    EXPECT_TRUE(tabs.CloseScreens());
    // Openers outlive the test, so these two are emptied again and later tests don't get its
    // forms.
    for (const char* screen : {"EM02", "CM01"}) RegisterOpener(screen, {});
}

// A screen that stays open is asked once; after "exit now" it goes with the program.
TEST(MainWindow, EndsOnceItsUserHasSaidSo) {
    Session session;
    TDeskTop desk;
    TeDesk2 window(desk);
    // QPointer becomes null when the form is deleted, which the last check in this test relies on.
    const QPointer<Query> query(new Query("1"));
    ASSERT_TRUE(query->Open());
    query->description.SetEditText("Typed");
    query->setWindowTitle("Typed");
    EXPECT_TRUE(std::ranges::any_of(window.findChildren<QComboBox*>(), [](const QComboBox* box) { return box->findText("Typed") >= 0; }))
        << "among the open screens by its new name";
    auto& approvals = *window.findChild<TQORHoverLabel*>();
    // With nothing waiting the text is still set, but the label is hidden. One record takes the
    // singular in both noun and verb.
    for (const auto& [waiting, text] : {std::pair{0, "0 records await approval"}, {1, "1 record awaits approval"}}) {
        window.ShowApprovals(waiting);
        EXPECT_EQ(approvals.text(), text);
        EXPECT_EQ(approvals.isHidden(), waiting == 0);
    }
    LabelList().ChangeLabels(true);
    EXPECT_TRUE(window.windowTitle().endsWith("Label Customization Mode - Group: DEFAULT")) << window.windowTitle().toStdString();
    LabelList().ChangeLabels(false);
    Configure(Key::BrandCaption, "%USER% at %DB% on %SERVER%, %VER%");
    window.SetDesktopCaption();
    EXPECT_EQ(window.windowTitle(), "demo at " + db1.DatabaseName() + " on " + db1.ServerName() + ", " + gCalvaneBuild);
    // Each pass meets two questions in this order: the unsaved change, where Cancel keeps the form
    // open, and then whether to exit regardless. No leaves form and session as they are; Yes ends
    // both in spite of the Cancel.
    for (const Answer exits : {Answer::No, Answer::Yes}) {
        session.answers.expect("Changes have not been saved.", Answer::Cancel);
        session.answers.expect("Do you want to exit Calvane now?", exits);
        EXPECT_EQ(window.CloseSession(), exits == Answer::Yes);
        // The pointer is tested first, so isVisible isn't called on a form that has been deleted.
        EXPECT_EQ(query && query->isVisible(), exits == Answer::No); // it may be deleted by now
    }
    EXPECT_TRUE(g_wq.forms().isEmpty());
}

// Who leaves it open overnight finds today's lists, once nothing stands before them.
TEST(MainWindow, GoesOnToTheNextDay) {
    Session session;
    const QByteArray zone = qgetenv("TZ");
    TDeskTop desk;
    TeDesk2 window(desk);
    const QString before = DateText(QDate::currentDate());
    const auto labels = window.findChildren<QLabel*>();
    // The label is known only by the date it shows, so it must be found before the day changes.
    // The reference then follows it when its text is another.
    QLabel& today = **std::ranges::find(labels, before, &QLabel::text);
    QStringList over;
    recordChanges.Listen(&window, DayOver, [&over](const QString& day, QObject*) { over += day; });
    // Plays the passing of a minute: a timer event goes straight to the label, and the event loop
    // then runs for 50 ms so that work put off until later gets its turn.
    const auto minute = [&today] {
        QTimerEvent event(0);
        QCoreApplication::sendEvent(&today, &event);
        QTest::qWait(50);
    };
    minute();
    // POSIX counts zones west of Greenwich as positive, so this one is 24 hours ahead of UTC. Seen
    // from a zone near UTC, the local date moves on by a day though the clock isn't touched.
    qputenv("TZ", "DAY-24");
    {
        // An open transaction and then a modal window each have to hold back the news of the new
        // day. The blocks end them, so that only one hindrance is there at a time and none
        // afterwards.
        const Transaction storing;
        minute();
    }
    {
        QDialog question;
        question.setModal(true);
        question.show();
        minute();
    }
    EXPECT_EQ(today.text(), DateText(QDate::currentDate()));
    EXPECT_EQ(over, QStringList()) << "it would change what is asked about";
    // Two minutes pass with nothing in the way, yet the listeners hear of it once. They are told
    // the day that ended, not the one that began.
    minute();
    minute();
    EXPECT_EQ(over, QStringList(before));
    // A null array means that the variable wasn't set at all. It is then removed again, since an
    // empty value would be something else.
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
}

TEST(MainWindow, ComesBackFromWhereAMonitorWas) {
    Session session;
    TDeskTop desk;
    TeDesk2 window(desk);
    // Four cases: one is shown out of sight and must come back, one is in sight and must stay, one
    // was never shown and one is minimised. The last two keep their far place for now.
    QDialog other, stays, hidden, minimised;
    stays.show();
    for (QWidget* one : {&hidden, &minimised}) one->move(3000, 100);
    minimised.showMinimized();
    // Moved a little from where it was first put, so that being sent back to that place would be
    // noticed.
    const QPoint place = stays.pos() + QPoint(30, 20);
    stays.move(place);
    for (QWidget* one : std::initializer_list<QWidget*>{&window, &other}) {
        one->show();
        one->move(3000, 100);
    }
    // No monitor can be unplugged here, so the signal is sent by hand and names no screen. The
    // windows must therefore be judged by where they are, not by the screen that is passed along.
    Q_EMIT qApp->screenRemoved(nullptr);
    for (const QWidget* one : std::initializer_list<const QWidget*>{&window, &other})
        EXPECT_SOON(one->screen()->availableGeometry().contains(one->frameGeometry()));
    EXPECT_EQ(stays.pos(), place) << "it was seen all the time";
    for (const QWidget* one : {&hidden, &minimised}) EXPECT_EQ(one->pos(), QPoint(3000, 100)) << "it comes back when it is shown";
}

// From the office's account to the first message: a PIN that the service gives makes it the user's.
TEST(MainWindow, LetsTheUserWriteToThePublic) {
    Session session;
    // A request is answered by the pair that it matches. There is one for a message starting with
    // Welders but none for "again", which makes the second sending fail further down.
    PlayedService service({{"POST /oauth/request_token", "oauth_token=request&oauth_token_secret=r"},
                           {"POST /oauth/access_token", "oauth_token=mine&oauth_token_secret=s"},
                           {"status=Welders", "{}"}});
    const QTemporaryDir program;
    SetApplicationPath(program.path());
    // The file leads the panel to the played service. It has to be written before SessionStarted,
    // as that is where the panel decides whether to show itself.
    writeFile(program.filePath("MicroBlogging.ini"), "[Service]\nAddress=" + service.address().toUtf8() + "\nKey=k\nSecret=s\n");
    MicroBloggingPanel panel;
    auto& message = *panel.findChild<QPlainTextEdit*>();
    const auto button = [&panel](const char* caption) {
        // The list gets a name because std::ranges::find gives no usable iterator into a temporary
        // one. The caption must match exactly, with its ampersand.
        const auto all = panel.findChildren<QPushButton*>();
        return *std::ranges::find(all, QString(caption), &QPushButton::text);
    };
    panel.SessionStarted();
    EXPECT_TRUE(panel.isHidden()) << "not for everybody";
    db1.Execute("UPDATE CFG_UserProfile SET IsTwitterUser = 1");
    // The update changed only the database. User holds its own copy, which must be read again
    // before the panel can see the flag.
    User.ReadSettings(db1);
    panel.SessionStarted();
    EXPECT_TRUE(panel.isHidden()) << "nor in every office";
    Configure(Key::UseTwitter, "Yes");
    panel.SessionStarted();
    EXPECT_FALSE(panel.isHidden());
    message.setPlainText("Welders wanted");
    // The text has 14 characters, and 140 less 14 leaves 126.
    EXPECT_TRUE(std::ranges::any_of(panel.findChildren<QLabel*>(), [](const QLabel* label) { return label->text() == "126"; })) << "left";
    EXPECT_FALSE(button("&Send")->isEnabled()) << "he has no account yet";
    const auto says = [&panel](const char* text) {
        return std::ranges::any_of(panel.findChildren<QLabel*>(), [text](const QLabel* label) { return label->text() == text; });
    };
    EXPECT_TRUE(says("Need Authorization"));
    // Without a PIN the button only asks for one, and the account stays as it was.
    session.answers.expect("Please enter the Twitter authorization PIN");
    button("OK")->click();
    // Gathers the addresses handed to the desktop from here on. Get has to fetch a request token
    // first and then hand over the page with that very token in its address.
    const Desktop desktop;
    button("Get")->click();
    EXPECT_EQ(desktop.shown, QStringList(service.address("/oauth/authorize?oauth_token=request")));
    panel.findChild<QLineEdit*>()->setText("4711");
    session.answers.expect("You are now authorized");
    button("OK")->click();
    EXPECT_TRUE(panel.findChild<QLineEdit*>()->isReadOnly());
    EXPECT_TRUE(says("Message"));
    // Each of the three parts is emptied alone and put back before the next, so one missing part
    // is shown to be enough.
    for (QString* part : {&User.TwitterAccessToken, &User.TwitterAccessSecret, &User.TwitterAuthorizationPin}) {
        const QString was = std::exchange(*part, {});
        EXPECT_FALSE(User.TwitterAuthorized()) << "half an account is none";
        *part = was;
    }
    // The exchange of the PIN is still the last request at this point. After Send the last one is
    // the message, which must carry the user's token "mine" and no longer "request".
    EXPECT_TRUE(service.requests.last().contains("oauth_verifier=\"4711\"")) << service.requests.last().constData();
    EXPECT_TRUE(button("&Send")->isEnabled());
    button("&Send")->click();
    for (const char* part : {"oauth_token=\"mine\"", "oauth_consumer_key=\"k\""})
        EXPECT_TRUE(service.requests.last().contains(part)) << part;
    EXPECT_EQ(message.toPlainText(), "");
    message.setPlainText("again");
    session.answers.expect("Twitter Error");
    button("&Send")->click();
    EXPECT_EQ(message.toPlainText(), "again") << "what wasn't sent stays";
    // With the account still there, Send goes off because the message is empty.
    button("&Clear")->click();
    EXPECT_EQ(message.toPlainText(), "");
    EXPECT_FALSE(button("&Send")->isEnabled());
    // Text is put in again so that Send can be off afterwards only because the account was
    // cleared.
    message.setPlainText("again");
    session.answers.expect("settings have been cleared");
    for (auto* label : panel.findChildren<QLabel*>())
        if (label->text().contains("Clear My")) Q_EMIT label->linkActivated("#");
    EXPECT_FALSE(button("&Send")->isEnabled());
    for (const bool own : {false, true}) {
        User.TwitterConfigurationEnabled = own;
        panel.SessionStarted();
        EXPECT_EQ(panel.isTabVisible(1), own) << "the office's account is no matter of his";
    }
    // User and office still allow the panel, so it is the missing path alone that brings the
    // message and hides it.
    SetApplicationPath({});
    session.answers.expect("The Twitter DLL was not found");
    panel.SessionStarted();
    EXPECT_TRUE(panel.isHidden());
}

// All open screens, to go to one or to close some.
TEST(MainWindow, ListsItsScreens) {
    Session session;
    // Gives key 2 a record, so that two forms can stand on different ones.
    db1.Execute("INSERT INTO CustomQueries (QueryDescription) VALUES ('Second')");
    RegisterAllScreens();
    for (const char* key : {"1", "2"}) (new Query(key))->Open();
    OpenScreen({.screen = "UT16"});
    QListWidget* list = nullptr;
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->isVisible() && window->windowTitle().startsWith("Screen List")) list = window->findChild<QListWidget*>();
    ASSERT_TRUE(list);
    // Three windows are open, but the list doesn't count itself.
    EXPECT_EQ(list->window()->windowTitle(), "Screen List     [2]");
    EXPECT_FALSE(Offers(*list, "Go To Selected Screen")) << "none is chosen";
    list->setCurrentRow(0);
    auto* first = qobject_cast<TBForm*>(list->item(0)->data(Qt::UserRole).value<QObject*>());
    // Qt tells the main Return key from the Enter of the keypad, so both are tried. The form is
    // minimised anew each time, so that each key has to bring it back by itself.
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
        first->showMinimized();
        QTest::keyClick(list->window(), key);
        EXPECT_FALSE(first->isMinimized());
    }
    Choose(*list, "Select All");
    EXPECT_FALSE(Offers(*list, "Go To Selected Screen")) << "which of them?";
    const auto within = [&](const char* command) {
        // The commands lie one menu deeper and are compared without their ampersands. Triggering
        // an action by code doesn't close the menu it was found in, so that is done here.
        InMenuOf(*list, "Selected Screens", [command](QMenu& menu, QAction* found) {
            for (QAction* action : found->menu()->actions())
                if (action->text().remove(u'&') == QLatin1String(command)) action->trigger();
            menu.close();
        });
    };
    within("Minimize");
    EXPECT_TRUE(std::ranges::all_of(g_wq.forms(), &TBForm::isMinimized));
    within("Restore");
    EXPECT_TRUE(std::ranges::none_of(g_wq.forms(), &TBForm::isMinimized));
    // The second form's place as seen from the first: only y differs when one is below the other,
    // only x when they are side by side, and neither when forms of one size are centred.
    const auto distance = [] { return g_wq.forms()[1]->pos() - g_wq.forms()[0]->pos(); };
    within("Arrange");
    EXPECT_TRUE(distance().x() == 0 && distance().y() != 0);
    // Only looked at, not triggered: the choice is on from the start. Choosing it after this turns
    // it off, and the next Arrange goes sideways.
    InMenuOf(*list, "Arrange Screens Vertically", [](QMenu& menu, const QAction* found) {
        EXPECT_TRUE(found->isChecked());
        menu.close();
    });
    Choose(*list, "Arrange Screens Vertically");
    within("Arrange");
    EXPECT_TRUE(distance().x() != 0 && distance().y() == 0);
    within("Center");
    EXPECT_EQ(distance(), QPoint()) << "they are alike";
    QWidget page; // as in the main window
    new QVBoxLayout(&page);
    auto* docked = new TBForm;
    {
        // Catches the form that is opened while it lives, so the block ends it straight after this
        // one.
        const DockNextScreen dock(&page);
        docked->Open();
    }
    // The docked form has joined the list since the last selection. Center must then leave it
    // where it is and Close must leave it open, as its place belongs to the page.
    Choose(*list, "Select All");
    const QPoint place = docked->pos();
    within("Center");
    EXPECT_EQ(docked->pos(), place);
    within("Close");
    EXPECT_EQ(g_wq.forms(), QList<TBForm*>{docked}) << "a page stays";
    EXPECT_TRUE(docked->CloseDocked());
    EXPECT_EQ(list->window()->windowTitle(), "Screen List     [0]");
    EXPECT_FALSE(Offers(*list, "Select All"));
    EXPECT_FALSE(Offers(*list, "Selected Screens"));
    // With no screens left, Space must leave the list open. Escape closes it, and so does its own
    // menu once it is shown again.
    QTest::keyClick(list->window(), Qt::Key_Space);
    EXPECT_TRUE(list->window()->isVisible());
    QTest::keyClick(list->window(), Qt::Key_Escape);
    EXPECT_FALSE(list->window()->isVisible());
    list->window()->show();
    Choose(*list, "Close This Screen List");
    EXPECT_FALSE(list->window()->isVisible());
}

TEST(RolePages, LookAlikeHoweverLongTheirScreensTake) {
    const Session session;
    struct Screen : TBForm {
        // Polishing fixes a widget's style, and Qt would do it only when the widget is shown. Here
        // it happens while the form is still being made.
        void FormCreate() override { menu().ensurePolished(); } // as while it waits for the server
    };
    applyHouseStyle(*qApp);
    QWidget page;
    new QVBoxLayout(&page);
    const DockNextScreen dock(&page);
    auto* screen = new Screen;
    screen->Open();
    // The top left pixel of the menu as it is drawn, which has to be white however early it was
    // polished.
    EXPECT_EQ(screen->findChild<TQORSmoothMenu*>()->grab().toImage().pixelColor(0, 0), QColor(Qt::white));
}

// Those that a workstation was told of, and one that logs in as its user does, whose password nobody else may read.
TEST(Programs, StartWithWhatTheyNeed) {
    Session session;
    const QTemporaryDir folder;
    const QString program = folder.filePath("tool");
    // Reports the number of arguments, the arguments and then whatever comes on standard input. It
    // writes under another name and renames at the end, so a reader that finds the file finds all
    // of it.
    writeProgram(program, "(echo \"$#:$@\"; cat) > said.new; mv said.new said\n");
    // Waits for the program's report, and removes it after reading so that the next call can't
    // take an old one for new.
    const auto said = [&] {
        QFile file(folder.filePath("said"));
        EXPECT_SOON(file.exists());
        const QString text = file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : "nothing";
        file.remove();
        return text;
    };
    TIniFile settings(WorkIniFile());
    settings.WriteString("SystemConfiguration", "ExternalProgram2", program);
    settings.WriteString("SystemConfiguration", "ExternalProgramDescription2", "Tool");
    settings.WriteString("SystemConfiguration", "ExternalProgramParameter2", "a b");
    settings.Save();
    RegisterAllScreens();
    OpenScreen({.screen = "PROGRAMS"});
    QString offered;
    // Only the second program is set up, so exactly one button may be visible; the joined captions
    // would show any other.
    for (auto* button : g_wq.CurrentForm()->findChildren<QToolButton*>(QRegularExpression("^ui")))
        if (button->isVisible()) {
            offered += button->text();
            button->click();
        }
    EXPECT_EQ(offered, "Tool");
    // One argument although it holds a space, and nothing on standard input.
    EXPECT_EQ(said(), "1:a b\n");
    settings.WriteString("SystemConfiguration", "ExternalProgramDescription2", "Hammer"); // in a window above it
    settings.Save();
    // The form reads its settings again when its window becomes active, which is played here by
    // sending the event.
    QEvent back(QEvent::WindowActivate);
    QCoreApplication::sendEvent(g_wq.CurrentForm(), &back);
    EXPECT_EQ(g_wq.CurrentForm()->findChild<QToolButton*>("ui2")->text(), "Hammer");

    StoreLocalConfig(Local::BackOffice, program);
    User.Password = "secret";
    RegisterOutsidePrograms();
    OpenScreen({.screen = "BACKOFFICE"});
    // Two arguments are counted, and the password comes after them on a line of its own. So it
    // arrived on standard input and isn't in the argument list, which other users of the machine
    // could see.
    EXPECT_EQ(said(), "2:-USER=demo -DSN=" + session.source() + "\nsecret");
    StoreLocalConfig(Local::CreateDiskette, program);
    RegisterOutsidePrograms();
    OpenScreen({.screen = "FERROWBUILDER"});
    EXPECT_EQ(said(), "2:" + session.source() + " demo\nsecret");
    // The program goes with its temporary folder at the end of the test, so no opener may go on
    // pointing to it.
    for (const char* screen : {"BACKOFFICE", "FERROWBUILDER"}) RegisterOpener(screen, {});
}

// The administrator adds one, sees that it should be a box to tick, and changes it on its page.
TEST(CustomFields, AreEditedWhereTheyStand) {
    DemoSession session;
    RegisterAllScreens();
    // Puts the mode back when the test ends, even if an ASSERT leaves it early.
    const QScopedValueRollback edits(CLOptions.CustomLabelEditMode, true);
    const auto open = [] { OpenScreen({.screen = "CM02", .record = db1.ExecuteCommand("SELECT MIN(Customer_ID) FROM CustomerMaster")}); };
    // The form is looked up on each call and so is the field below, since adding or changing a
    // field may put a new object in the old one's place. A pointer kept from before could be
    // stale.
    const auto master = []() -> TBForm& { return *OpenScreenWithID("CM02"); };
    open();
    // Makes the handler that fills in and saves the next dialog. It takes the type by value
    // because it runs after define has returned.
    const auto define = [](const char* type) {
        return [type](QDialog& dialog) {
            dynamic_cast<FormFields&>(dialog).fieldNamed(u"fieldtype")->SetEditText(type);
            const auto buttons = dialog.findChildren<QPushButton*>();
            (*std::ranges::find(buttons, QString("&Save"), &QPushButton::text))->click();
        };
    };
    const auto field = [&master] { return master().fieldNamed(u"CM02000010"); };
    {
        // Must stand before the click, as the dialog opens within it. The block ends it, so it
        // can't answer a later dialog.
        const InNextDialog added(define("Edit"));
        Click(master(), "Add Custom Field");
    }
    ASSERT_TRUE(dynamic_cast<TQORxEdit*>(field()));
    EXPECT_TRUE(field()->isVisible()) << "its page is in front";
    field()->SetEditText("Blue");
    Click(master(), "Save");
    open();
    {
        const InNextDialog another(define("Edit"));
        Click(master(), "Add Custom Field");
    }
    EXPECT_EQ(field()->GetEditText(), "Blue") << "what is stored in the others stays in sight";
    // Goes back to the first page, so that the command itself has to bring the field's page to the
    // front.
    master().findChild<QTabWidget*>("pages")->setCurrentIndex(0);
    Click(master(), "Edit Custom Fields");
    EXPECT_TRUE(field()->isVisible());
    const InNextDialog changed(define("Checkbox"));
    QContextMenuEvent rightClick(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QCoreApplication::sendEvent(field()->caption(), &rightClick);
    // The field is replaced some time after the dialog is saved, so it is fetched and cast again
    // until it is a box.
    EXPECT_TRUE(QTest::qWaitFor([&] { return dynamic_cast<TQORCheckbox*>(field()); }));
}

TEST(Figures, AreShownOnceTheyAreChosen) {
    DemoSession session;
    RegisterAllScreens();
    OpenScreen({.screen = "SNAPSHOT"});
    TBForm& form = *g_wq.CurrentForm();
    Define("DROP PROCEDURE PERFORMANCE_SNAPSHOT_ALL"); // an office's server may work them out here
    // Leaves a mark in the table, so the word in the grid proves that Refresh ran the procedure
    // before it read the figures.
    Define("CREATE PROCEDURE PERFORMANCE_SNAPSHOT_ALL AS UPDATE PERFORMANCE_SNAPSHOT_CONFIGURATION SET Description512 = 'Work'");
    Click(form, "Refresh");
    EXPECT_EQ(form.findChild<TQORGridSQL*>()->CellText("Description"), "Work");
    const InNextDialog choose([](QDialog& dialog) {
        auto& settings = dynamic_cast<TBForm&>(dialog);
        // Only the first gauge gets a choice, so the second must stay hidden.
        dynamic_cast<TQORCombo&>(*settings.fieldNamed(u"Gauge1Combo")).SetItemIndex(1);
        Click(settings, "Save");
    });
    Click(form, "Settings");
    EXPECT_FALSE(form.findChild<QWidget*>("Gauge1")->isHidden());
    EXPECT_TRUE(form.findChild<QWidget*>("Gauge2")->isHidden());
    Define("DROP PROCEDURE GRID_PERFORMANCE_SNAPSHOT");
    // Takes both parameters though it uses neither, since it is called with them. Its single fixed
    // row gives known figures for the gauge.
    Define("CREATE PROCEDURE GRID_PERFORMANCE_SNAPSHOT @SortOrder varchar(100), @User_ID varchar(36) AS "
           "SELECT 'Work' AS Description, 7 AS Value, 9 AS RangeHigh, 5 AS RangeMarker1");
    Click(form, "Refresh");
    const Figure& figure = dynamic_cast<TFigureGauge*>(form.findChild<QWidget*>("Gauge1"))->figure();
    // Three digits in one number: value 7, high 9 and average 5 give 700 + 90 + 5. The average
    // comes from RangeMarker1.
    EXPECT_EQ(figure.value * 100 + figure.high * 10 + figure.average, 795);
}

// As other programs take it: in columns, with the money in cents.
TEST(FlashReport, TellsTheWeeksThatWereChosen) {
    DemoSession session;
    RegisterAllScreens();
    const Desktop desktop;
    const QTemporaryDir programs;
    const QByteArray path = qgetenv("PATH");
    // An empty folder as the whole path, so no spreadsheet program can be found and the report has
    // to go to the desktop.
    qputenv("PATH", programs.path().toUtf8());
    const auto open = [] {
        const InNextDialog choose([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            const QDate today = QDate::currentDate();
            EXPECT_EQ(shown(form, "begindate") + shown(form, "enddate"), DateText(today.addDays(-7)) + DateText(today));
            // An early start gives many weeks, more than the ten rows asked for below.
            Type(form, "begindate", "01/01/2020");
            Click(form, "OK");
        });
        OpenScreen({.screen = "FLASHREPORT"});
    };
    QFile file(GetReadWritePathConfigUserDSN(db1) + "Flash Report.txt");
    // A folder of the same name keeps the file from being opened for writing. The report must then
    // say so and show nothing.
    QDir().mkdir(file.fileName()); // in its way
    session.answers.expect("The report cannot be written.");
    open();
    EXPECT_TRUE(desktop.shown.isEmpty());
    QDir().rmdir(file.fileName());
    open();
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(desktop.shown, QStringList("file://" + file.fileName()));
    const QString text = QString::fromUtf8(file.readAll());
    EXPECT_TRUE(text.contains("moved into the extra code\ncalled ZZ-Other"));
    // The table runs from its heading to the first empty line; the text around it is left out.
    const QStringList rows = text.mid(text.indexOf("Week Ending")).section("\n\n", 0, 0).split(u'\n');
    ASSERT_GT(rows.size(), 10) << text.toStdString();
    // Every column begins with a tab and padding: a date and then four amounts with exactly two
    // decimals. The equal length of the rows, checked below, shows that they line up.
    static const QRegularExpression week("^\\t +\\d\\d/\\d\\d/\\d{4}(\\t +\\d+\\.\\d\\d){4}$");
    for (const QString& row : rows.mid(1)) {
        EXPECT_TRUE(week.match(row).hasMatch()) << row.toStdString();
        EXPECT_EQ(row.size(), rows[1].size());
    }

    const QString opened = programs.filePath("opened");
    // Stands in for the spreadsheet program and notes the file it was given. The path holds this
    // folder alone, so it can use only what the shell has built in.
    writeProgram(programs.filePath("localc"), "echo \"$1\" > '" + opened.toUtf8() + "'\n");
    const InNextDialog usual([](QDialog& dialog) { Click(dynamic_cast<TBForm&>(dialog), "OK"); });
    OpenScreen({.screen = "FLASHREPORT"});
    EXPECT_SOON(QFile::exists(opened)) << "who has a spreadsheet program reads it there";
    // Still the one from before: the report went to the program and not to the desktop as well.
    EXPECT_EQ(desktop.shown.size(), 1);
    qputenv("PATH", path);
}
