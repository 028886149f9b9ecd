#include "shell/screens.h"

#include "controls/label_groups.h"
#include "employees/screens.h"
#include "screens/custom_queries.h"
#include "screens/external_programs.h"
#include "screens/lookup_list.h"
#include "screens/openers.h"
#include "screens/related_list.h"
#include "screens/web_browser.h"
#include "shell/about_box.h"
#include "shell/error_report.h"
#include "shell/flash_report.h"
#include "shell/folders.h"
#include "shell/internal_log.h"
#include "shell/performance_snapshot.h"
#include "shell/screen_list.h"
#include "shell/search_tips.h"
#include "shell/tips.h"
#include "shell/update_admin.h"

void RegisterAllScreens() {
    RegisterOpener(QStringLiteral("PROGRAMS"), [](const Opening&) { LoadExternalPrograms(); });
    RegisterOpener(QStringLiteral("WEB"), [](const Opening& page) { ShowWebBrowserForm(page.detail, page.record); });
    RegisterOpener(QStringLiteral("UPDATES"),
                   [](const Opening& opening) { AdministerUpdates(opening.detail == u"EARLYRELEASE"); });
    RegisterLookups();
    RegisterRelatedLists();
    struct Own {
        const char* screen;
        void (*open)();
    };
    static constexpr Own own[] = {
        {"SCREENLIST", ShowScreenList},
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
    for (const Own& each : own)
        RegisterOpener(QLatin1String(each.screen), [open = each.open](const Opening&) { open(); });

    RegisterEmployeeScreens();
}
