#include "shell/screens.h"

#include "admin/custom_queries.h"
#include "admin/screens.h"
#include "agenda/screens.h"
#include "controls/dialogs/label_groups.h"
#include "core/afterwards.h"
#include "customers/screens.h"
#include "employees/screens.h"
#include "history/screens.h"
#include "letters/screens.h"
#include "matching/screens.h"
#include "orders/screens.h"
#include "papers/values/route_map.h"
#include "payroll/screens.h"
#include "platform/printer.h"
#include "printing/screens.h"
#include "screens/dialogs/web_browser.h"
#include "screens/lists/lookup_list.h"
#include "screens/lists/related_list.h"
#include "screens/message_dialog.h"
#include "screens/openers.h"
#include "screens/services/services.h"
#include "shell/help/error_report.h"
#include "shell/help/folders.h"
#include "shell/help/tips.h"
#include "shell/updates/update_admin.h"
#include "timeslips/screens.h"

#include <QApplication>

// Each stands in the file of its screen.
void LoadExternalPrograms();
void FlashReport();             // sales and gross profit of some weeks, as a text that other programs take
void ShowPerformanceSnapshot(); // key figures of the agency, or of one user, as gauges and as a list
void ShowAboutForm();
void ShowInternalLog(); // what the client asked the database for lately
void ShowSearchTips();
void ShowScreenList(); // all open screens, to pick, arrange and close them

void RegisterAllScreens() {
    RegisterOpener("PROGRAMS", [](const Opening&) { LoadExternalPrograms(); });
    RegisterOpener("WEB", [](const Opening& page) { ShowWebBrowserForm(page.detail, page.record); });
    RegisterOpener("UPDATES", [](const Opening& opening) { AdministerUpdates(opening.detail == u"EARLYRELEASE"); });
    RegisterOpener("ROUTEMAP", ShowRouteMap);
    RegisterLookups();
    RegisterRelatedLists();
    struct Own {
        const char* screen;
        void (*open)();
    };
    static constexpr Own own[] = {
        {"UT16", ShowScreenList},
        {"PRINTERSETUP", setUpPrinter},
        {"UT18", ShowTipOfTheDay},
        {"HE03", ShowAboutForm},
        {"UT08", [] { CustomizeLabels(nullptr); }},
        {"UT12", ShowCustomQueryForm},
        {"FLASHREPORT", FlashReport},
        {"SEARCHTIPS", ShowSearchTips},
        {"SNAPSHOT", ShowPerformanceSnapshot},
        {"INTERNALLOG", ShowInternalLog},
        {"PROBLEMREPORT", [] { BugReport({}, SendReport::Show); }},
        {"USERFOLDER", ExploreUserFolder},
        {"DATABASEFOLDER", ExploreDatabaseFolder},
    };
    for (const Own& each : own) RegisterOpener(QLatin1String(each.screen), [open = each.open](const Opening&) { open(); });

    RegisterRequest<ReportFailure>([](const ReportFailure& failure) {
        const auto send = [failure] { BugReport(failure.title, SendReport::Now, {failure.reason}); };
        afterwards(qApp, send); // what has failed goes on first
    });

    RegisterEmployeeScreens();
    RegisterCustomerScreens();
    RegisterHistoryScreens();
    RegisterAgendaScreens();
    RegisterAdminScreens();
    RegisterOrderScreens();
    RegisterMatchingScreens();
    RegisterTimeslipScreens();
    RegisterPayrollScreens();
    RegisterPrintingScreens();
    RegisterLetterScreens();
    RegisterServices();
}
