#pragma once

#include "database/database.h"

#include <functional>

// Where a database lies, and through which of the installed drivers it is reached.
struct ServerPlace {
    QString driver, machine, database; // "SALES01", "SALES01,1533" or "SALES01\\PAYROLL"
    bool encrypts = false;
    QString authority; // who vouches for the server: the file of a certificate, TrustedHere, or nobody
};
inline const QString TrustedHere = "system";          // the authorities that this computer trusts
QStringList SqlServerDrivers();                       // the installed ones that lead to a SQL Server
QString UsualSqlServerDriver(const QString& machine); // the one to begin with
bool IsSqlServerDriver(const QString& driver);
bool IsEmbedded(const QString& driver);       // the server that comes with this program: nothing leaves the computer
bool TakesAuthorities(const QString& driver); // of an office's own, from a file

// Data sources of this user, written through the installer of the ODBC driver manager.
// Both give an empty text, or the reason why it could not be done. Removing one that is not there is no failure.
QString adddsn(const QString& name, const ServerPlace& place, bool trusted);
QString removedsn(const QString& name);

// "Sales Server (SALES01)" is SALES01; a name or an address stays as it is.
QString IsolateNetworkMachineName(const QString& text);

QStringList ServersOfDataSources(); // of this workstation
QString DataSourceDescription(const QString& name);

// Both log in for a moment. `tell` hears how it goes on, and why it stopped.
using Tell = std::function<void(const QString&)>;
QStringList DatabasesOfServer(ServerPlace place, const QString& user, const QString& password, const Tell& tell);
bool IsSqlOK(const ServerPlace& place, const QString& user, const QString& password, const Tell& tell);
