#pragma once

#include <QString>

class TQORDatabase;

// Whether this build may work with the database. True: it must not go on; the user has been told why, or an installer
// has taken over. A newer build that is not required yet is fetched from the database quietly, in the background.
bool UpdateCalvane(bool atLogin, TQORDatabase& database);

// Before the login on a terminal server: another session is installing the program, and its installer says so here
// too.
bool LeaveToInstaller();

void CancelDownload(); // when the program ends; the next one goes on where it stopped

// Whether a file has the digest that the database tells, and the signature that the office may ask for; nothing that was
// downloaded runs without them.
bool VerifyDownload(const QString& fileName, TQORDatabase& database);
