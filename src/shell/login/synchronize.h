#pragma once

#include <QString>

#include <functional>

class TQORDatabase;

// Brings this workstation's files for a database up to date: the code tables and what is made of them, the captions
// of user-defined fields, invoice templates and the files that come with the program. Each file is complete before it
// takes the place of the older one.
using SynchronizeProgress = std::function<void(const QString& status, int percent)>;
void SynchronizeWorkstation(TQORDatabase& database, const SynchronizeProgress& tell);

// Reads the code tables into memory. Synchronises first on a workstation that has none yet, or those of another version
// or of the time before the last changes.
void GetIOTables(TQORDatabase& database, const SynchronizeProgress& tell);

// A file that the office keeps in the database for all workstations, invoice templates among them.
QByteArray WorkstationFile(TQORDatabase& database, const QString& name);

// Tells the user once that his settings can't be written: a read-only folder, a full disk.
void TellUnwritable(const QString& fileName, const QString& reason);
