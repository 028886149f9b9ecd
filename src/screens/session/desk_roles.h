#pragma once

#include <QStringList>

// Whose pages the main window shows. TABROLES keeps the pages of each role between two keys; "Personal" has them for
// each user.
struct DeskRole {
    const char* name;
    int from, to;
};
inline constexpr DeskRole deskRoles[] = {{"Accounting", 1030001, 1040000}, {"Management", 1040001, 1050000}, {"Personal", 1060000, 1070000},
                                         {"Reception", 1020001, 1030000},  {"Sales", 1000001, 1010000},      {"Service", 1010001, 1020000}};

inline QStringList DeskRoleNames() {
    QStringList names;
    for (const DeskRole& role : deskRoles) names.append(QLatin1String(role.name));
    return names;
}
