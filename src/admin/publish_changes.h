#pragma once

// Makes known to all workstations what was changed at the administration desk: they fetch it when they synchronize.
void PublishChanges(bool validateSettings); // also lets the back office look at its settings

void StoreOfficeFile(const QString& name, const QString& text); // one that workstations fetch then
