#include "controls/widgets/page_names.h"

#include <QTabBar>
#include <QTabWidget>

void fitPageNames(QTabWidget& pages, int room) {
    constexpr int saved = 10; // of the padding that the house style gives each name
    QTabBar& names = *pages.tabBar();
    const bool close = !names.styleSheet().isEmpty();
    const int wanted = names.sizeHint().width() + (close ? saved * names.count() : 0);
    if (close != (wanted > room)) names.setStyleSheet(close ? "" : "QTabBar::tab { padding: 7px }");
}
