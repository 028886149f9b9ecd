#include "shell/help/folders.h"

#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"
#include "platform/desktop.h"

#include <QUrl>

static void explore(const QString& folder) {
    if (!openAddress(QUrl::fromLocalFile(folder).toString())) inform(folder);
}

void ExploreUserFolder() { explore(GetReadWritePathUser()); }
void ExploreDatabaseFolder() { explore(GetReadWritePathConfigUserDSN(db1)); }
