#pragma once

#include <QString>

// What the user has opened lately, the last one first: the main window offers it again.
struct RecentLinks {
    const char *section, *key; // in his file of links
};
inline constexpr RecentLinks recentOrders{"ORDERS", "myord"}, recentProspects{"ZENTRASOURCE", "myzs"};

void KeepRecent(const RecentLinks& links, const QString& id, const QString& name); // without a name it is forgotten
inline void NewOrd(const QString& orderId, const QString& orderName) { KeepRecent(recentOrders, orderId, orderName); }
