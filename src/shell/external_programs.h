#pragma once

// The programs that the user has set up for this workstation, ready to be started.
void LoadExternalPrograms();
