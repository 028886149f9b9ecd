/*
 * Renews the tail of two menus just before each shows. OfferRecentSearches ties a menu item to a
 * screen and to a function that yields captions and keys: one asks the database, the other reads
 * an ini file in the user's folder. When the popup is about to show, offer deletes the entries it
 * added the time before and appends the new ones. A click opens the screen with the key of that
 * search as its record.
 */
#include "shell/main_window/recent_searches.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/database.h"
#include "screens/openers.h"
#include "screens/records/recent_orders.h"

#include <QMenu>

namespace {

struct Recent {
    QString caption, key;
};

QList<Recent> zentraSearches() {
    constexpr int Most = 8;
    const ResultSet found = db1.Query(QString("EXECUTE GRID_vwZentraSearchRecentList 'SearchDatetime DESC', ") + QuotedStr(db1.UserName()));
    QList<Recent> searches;
    for (int row = 0; row < qMin(Most, found.rowCount()); ++row) searches.append({found.value(row, 1).trimmed(), found.value(row, 2)});
    return searches;
}

QList<Recent> marketingSearches() { // 0,"Caption","Key"
    const TIniFile file(GetReadWritePathUser() + "elinks.ini");
    QList<Recent> searches;
    for (const QString& line : file.ReadSectionValues(QLatin1String(recentProspects.section))) {
        // Splitting at the whole "," and not at single quotes keeps quotes inside a name: 0,"Big
        // "A" Co","K1" gives Big "A" Co and K1, as the first part loses all up to its first quote
        // and the second its closing one.
        const QString between = "\",\""; // a name may hold quotes
        searches.append({line.section(between, 0, 0).section(u'"', 1), line.section(between, 1).chopped(1)});
    }
    return searches;
}

void offer(TQORSmoothMenu& menu, const char* item, const char* title, const char* screen, QList<Recent> (*read)()) {
    QMenu* popup = menu.MenuItemByCaption(QLatin1String(item))->menu();
    QObject::connect(popup, &QMenu::aboutToShow, popup, handler([=] {
                         // Entries of the menu's own lack this mark and stay. actions() gives a
                         // copy of the list, so deleting doesn't disturb the loop.
                         for (QAction* old : popup->actions())
                             if (old->data().toString() == "recent") delete old;
                         const auto add = [](QAction* action) { action->setData(QString("recent")); };
                         bool any = false;
                         for (const Recent& search : read()) {
                             if (search.caption.isEmpty()) continue;
                             // The title comes with the first search that has a caption, so an
                             // empty list leaves no title behind.
                             if (!std::exchange(any, true)) add(addMenuSection(*popup, QLatin1String(title)));
                             QAction* action =
                                 popup->addAction(DoubleAmpersand(search.caption, search.caption),
                                                  handler([=] { OpenScreen({.screen = QLatin1String(screen), .record = search.key}); }));
                             action->setEnabled(CanOpen(QLatin1String(screen)));
                             add(action);
                         }
                     }));
}

} // namespace

void OfferRecentSearches(TQORSmoothMenu& menu) {
    offer(menu, "ZentraSearch", "Recent ZentraSearches", "ZS02", zentraSearches);
    offer(menu, "Marketing Search", "Recent Marketing Searches", "SO01", marketingSearches);
}
