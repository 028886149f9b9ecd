#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "shell/login/session.h"
#include "shell/main_window/main_menus.h"
#include "shell/main_window/main_window.h"
#include "shell/main_window/recent_searches.h"
#include "shell/main_window/role_tabs.h"
#include "shell/screens.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QAction>
#include <QComboBox>
#include <QMenu>
#include <QPointer>
#include <QTest>

namespace {

struct Menus {
    TQORSmoothMenu user, admin;

    Menus() {
        for (const char* screen : {"TC02", "OM10", "OA01", "DOSSIER", "FLASHREPORT", "SNAPSHOT", "PS01"})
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
    Define("DROP PROCEDURE MENU_STATUS_BO");
    Define("CREATE PROCEDURE MENU_STATUS_BO AS SELECT '1', '1', '0', '0', '0', '1', '0', '0', '1'");
    Menus menus;
    RefreshPayrollMenu(menus.user);
    EXPECT_EQ(menus.offers("Payroll and Accounting"), (QStringList{"Timecard Entry", "Print Career Order Invoices", "Flash Report"}));
}

TEST(MainMenus, KeepToTheRightsOfTheUser) {
    for (const bool administrator : {true, false}) {
        Session session(administrator ? "demo" : "FRANK");
        Menus menus;
        RefreshPayrollMenu(menus.user);
        EXPECT_EQ(menus.offers("Miscellaneous").contains("Performance Snapshot"), administrator);
        EXPECT_TRUE(menus.offers("Employee").contains("Enter Employee Satisfaction"));
        EXPECT_EQ(menus.admin.MenuItemByCaption("Administration")->isVisible(), administrator);
        for (const bool mails : {false, true}) { // the next user
            User.MSOutlookAccessOK = mails;
            RefreshMenus(menus.user, menus.admin);
            EXPECT_EQ(bool(menus.admin.SubItemByCaption("About Calvane", "Send Problem Report")), mails);
        }
    }
    Session reader("GRACE");
    EXPECT_FALSE(Menus().offers("Employee").contains("Enter Employee Satisfaction")) << "she couldn't save one";
}

TEST(MainMenus, LeadOutOfTheProgramWhereTheySay) {
    Session session;
    User.MSOutlookAccessOK = true;
    const Opened opened({"USERFOLDER", "DATABASEFOLDER", "PROBLEMREPORT"});
    Menus menus;
    for (const char* caption : {"Explore User Folder", "Explore Database Folder", "Send Problem Report"})
        menus.admin.SubItemByCaption("About Calvane", caption)->trigger();
    QStringList screens;
    for (const Opening& opening : opened) screens += opening.screen;
    EXPECT_EQ(screens.join(' '), "USERFOLDER DATABASEFOLDER PROBLEMREPORT");
}

TEST(MainMenus, OfferTheLatestSearchFirst) {
    Session session;
    db1.Execute("DELETE FROM ZentraSearchRecentSearches");
    for (const char* row :
         {"'1', 'welder', 'BIO', '2026-01-02'", "'2', 'nurse', 'ACTRES', '2026-01-01'", "'3', 'driver', 'COM', '2026-01-03'"})
        db1.Execute(QString("INSERT INTO ZentraSearchRecentSearches (UserID, SearchKey, PrettySearchText, SearchType, SearchDatetime) "
                            "VALUES (%1, %2)")
                        .arg(QuotedStr(db1.UserName()), row));
    RegisterOpener("ZS02", [](const Opening&) {});
    Menus menus;
    OfferRecentSearches(menus.user);
    Q_EMIT menus.user.MenuItemByCaption("ZentraSearch")->menu()->aboutToShow();
    EXPECT_EQ(menus.offers("ZentraSearch").mid(menus.offers("ZentraSearch").size() - 3), (QStringList{"driver", "welder", "nurse"}));
    RegisterOpener("ZS02", {});
}

TEST(RoleTabs, ShowWhatTheOfficeHasSetUp) {
    Session session;
    db1.Execute("DELETE FROM TABROLES");
    for (const char* row :
         {"Employee Lookup", R"("IE","Maps & routes, 1","https://example.com/?at=1,2")",
          R"("DV","Old customer","D1","Smith, Jones and Partners")", R"("IE","Jobs","https://frenzy.example.com")", "Our own"})
        db1.ExecuteWith("INSERT INTO TABROLES (SequenceKey, LineData) "
                        "SELECT 1010001 + COUNT(*), ? FROM TABROLES",
                        {QString(row)});
    session.answers.expect("No tabs have been set up for your Sales role.");
    session.answers.expect("Division D1 was not found");
    RoleTabs tabs;
    EXPECT_EQ(tabs.Build("Sales"), "Service");
    QStringList captions;
    for (int i = 0; i < tabs.count(); ++i) captions += tabs.tabText(i);
    EXPECT_EQ(captions, (QStringList{"Employee Lookup", "Maps && routes, 1", "Jobs", "Our own"}));
}

namespace {
struct Query : TBaseForm {
    explicit Query(const QString& key) : TBaseForm("UT01", {"CustomQueries", "Query_ID"}, key) {}
    TQORxEdit& description = field<TQORxEdit>("qoredesc", "Description", "QueryDescription").length(50);
};
} // namespace

// What was typed on a page is asked about from wherever the pages are closed.
TEST(RoleTabs, KeepAChangeOnAPageBehindAnother) {
    Session session;
    for (const char* screen : {"EM02", "CM01"}) RegisterOpener(screen, [](const Opening&) { (new Query("1"))->Open(); });
    db1.Execute("DELETE FROM TABROLES INSERT INTO TABROLES (SequenceKey, LineData) VALUES (1010001, 'Employee Lookup')"
                " INSERT INTO TABROLES (SequenceKey, LineData) VALUES (1010002, 'Customer Lookup')");
    RoleTabs tabs;
    tabs.Build("Service");
    tabs.show();
    ASSERT_TRUE(QTest::qWaitFor([&] { return tabs.findChild<Query*>(); }));
    auto& query = *tabs.findChild<Query*>();
    query.description.SetEditText("Typed");
    tabs.setCurrentIndex(1);
    ASSERT_FALSE(query.isVisible());
    session.answers.expect("Changes have not been saved.", Answer::Cancel);
    EXPECT_FALSE(tabs.CloseScreens());
    EXPECT_EQ(tabs.currentIndex(), 0);
    EXPECT_EQ(query.description.GetEditText(), "Typed");
    session.answers.expect("Changes have not been saved.", Answer::No);
    EXPECT_TRUE(tabs.CloseScreens());
    for (const char* screen : {"EM02", "CM01"}) RegisterOpener(screen, {});
}

// A screen that stays open is asked once; after "exit now" it goes with the program.
TEST(MainWindow, EndsOnceItsUserHasSaidSo) {
    Session session;
    TDeskTop desk;
    TeDesk2 window(desk);
    const QPointer<Query> query(new Query("1"));
    ASSERT_TRUE(query->Open());
    query->description.SetEditText("Typed");
    query->setWindowTitle("Typed");
    EXPECT_TRUE(std::ranges::any_of(window.findChildren<QComboBox*>(), [](const QComboBox* box) { return box->findText("Typed") >= 0; }))
        << "among the open screens by its new name";
    for (const Answer exits : {Answer::No, Answer::Yes}) {
        session.answers.expect("Changes have not been saved.", Answer::Cancel);
        session.answers.expect("Do you want to exit Calvane now?", exits);
        EXPECT_EQ(window.CloseSession(), exits == Answer::Yes);
        EXPECT_EQ(query && query->isVisible(), exits == Answer::No); // it may be deleted by now
    }
    EXPECT_TRUE(g_wq.forms().isEmpty());
}

TEST(Figures, AreShownOnceTheyAreChosen) {
    DemoSession session;
    RegisterAllScreens();
    OpenScreen({.screen = "SNAPSHOT"});
    TBForm& form = *g_wq.CurrentForm();
    Click(form, "Refresh");
    const InNextDialog choose([](QDialog& dialog) {
        auto& settings = dynamic_cast<TBForm&>(dialog);
        dynamic_cast<TQORCombo&>(*settings.fieldNamed(u"Gauge1Combo")).SetItemIndex(1);
        Click(settings, "Save");
    });
    Click(form, "Settings");
    EXPECT_FALSE(form.findChild<QWidget*>("Gauge1")->isHidden());
}
