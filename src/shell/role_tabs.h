#pragma once

#include <QString>
#include <QStringList>

class QTabWidget;

// The pages of the main window: each role has its own, kept in the table TABROLES.
QStringList Roles(); // "Accounting", ..., "Service"; "Personal" only for users who have pages of their own

// Builds the pages of a role; of "Service", with a message, when the role has none. Gives the role that is shown.
QString BuildRoleTabs(QTabWidget& pages, const QString& role);
void CloseRoleTabs(QTabWidget& pages);
