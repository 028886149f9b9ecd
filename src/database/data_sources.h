#pragma once

#include "database/database.h"

#include <functional>

// Data sources of this user, written through the installer of the ODBC driver manager.

// Both give an empty text, or the reason why it could not be done. Removing one that is not there is no failure.
QString adddsn(const QString& name, const QString& machine, const QString& database, bool trusted);
QString removedsn(const QString& name);

// "Sales Server (SALES01)" is SALES01; a name or an address stays as it is.
QString IsolateNetworkMachineName(const QString& text);

QStringList ServersOfDataSources(); // of this workstation
QString DataSourceDescription(const QString& name);
QStringList DatabasesOfServer(const QString& machine, const QString& user,
                              const QString& password); // empty: no login

// Whether the login reaches the database. Says how it goes on, and where it stopped.
TQORDatabase::EarlyError IsSqlOK(const QString& machine, const QString& database, const QString& user,
                                 const QString& password, const std::function<void(const QString&)>& tell);
