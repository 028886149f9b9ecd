/*
 * Opens the user's or the database's folder through the desktop; if that fails, the user is shown
 * its path.
 */
#include "shell/help/folders.h"

#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"
#include "platform/desktop.h"

static void explore(const QString& folder) {
    if (!openFile(folder)) inform(folder);
}

void ExploreUserFolder() { explore(GetReadWritePathUser()); }
void ExploreDatabaseFolder() { explore(GetReadWritePathConfigUserDSN(db1)); }
