#pragma once

#include <QString>

class TQORDatabase;

// Where the files of this server and database lie on the workstation: grid layouts, labels, reports, pictures.
// Ends in "/" and exists.
QString GetReadWritePathConfigUserDSN(TQORDatabase& database);

bool HasPrivilege(TQORDatabase& database, const QString& processName); // "AIM-TIMESLIP-STATUS"
bool GetTrainingDatabase(TQORDatabase& database);
