#pragma once

#include "controls/context.h"

// Tells the hub of the time-sheet service that a record is there or was updated; it fetches the record itself. False
// when it wasn't reached.
bool TellTimeSheetService(TQORContext kind, const QString& key, bool updated);

// The same after a save: the record stays saved, and the user learns that the service doesn't know it.
void UpdateTimeSheetService(TQORContext kind, const QString& key);

// Sends records that are complete enough, and tells the user which.
void SendToTimeSheetService(TQORContext kind, const QStringList& keys);
