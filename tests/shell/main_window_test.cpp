#include "controls/side_menu.h"
#include "screens/openers.h"
#include "shell/main_window/main_menus.h"
#include "shell/main_window/role_tabs.h"
#include "support/session.h"

#include <QAction>
#include <QMenu>

namespace {

struct Menus {
    TQORSmoothMenu user, admin;

    Menus() {
        for (const char* screen : {"TC01", "CAREERINVOICES", "OA01", "DOSSIER", "FLASHREPORT", "SNAPSHOT"})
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
    db1.Execute("DROP PROCEDURE MENU_STATUS_BO");
    db1.Execute("CREATE PROCEDURE MENU_STATUS_BO AS SELECT '1', '1', '0', '0', '0', '1', '0', '0', '1'");
    Menus menus;
    RefreshPayrollMenu(menus.user);
    EXPECT_EQ(menus.offers("Payroll and Accounting"),
              (QStringList{"Timecard Entry", "Print Career Order Invoices", "Flash Report"}));
}

TEST(MainMenus, KeepToTheRightsOfTheUser) {
    for (const bool administrator : {true, false}) {
        Session session(administrator ? "demo" : "FRANK");
        Menus menus;
        RefreshPayrollMenu(menus.user);
        EXPECT_EQ(menus.offers("Miscellaneous").contains("Performance Snapshot"), administrator);
        EXPECT_EQ(menus.admin.MenuItemByCaption("Administration")->isVisible(), administrator);
    }
}

TEST(RoleTabs, ShowWhatTheOfficeHasSetUp) {
    Session session;
    db1.Execute("DELETE FROM TABROLES");
    for (const char* row : {"Employee Lookup", R"("IE","Maps, routes","https://example.com/?at=1,2")",
                            R"("DV","Old customer","D1","Smith, Jones and Partners")", "Our own"})
        db1.ExecuteWith("INSERT INTO TABROLES (SequenceKey, LineData) "
                        "SELECT 1010001 + COUNT(*), ? FROM TABROLES",
                        {QString(row)});
    session.answers.expect("No tabs have been set up for your Sales role.");
    session.answers.expect("Division D1 was not found");
    RoleTabs tabs;
    EXPECT_EQ(tabs.Build("Sales"), "Service");
    QStringList captions;
    for (int i = 0; i < tabs.count(); ++i) captions += tabs.tabText(i);
    EXPECT_EQ(captions, (QStringList{"Employee Lookup", "Maps, routes", "Our own"}));
}
