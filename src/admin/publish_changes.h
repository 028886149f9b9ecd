#pragma once

#include <QString>

// Makes known to all workstations what was changed at the administration desk: they fetch it when they synchronize.
// The back office looks at its settings when they are to be validated; the names that résumés are read by go out when
// they have changed.
void PublishChanges(bool resumeNamesChanged, bool validateSettings);

void StoreOfficeFile(const QString& name, const QString& text); // one that workstations fetch then
