/*
 * Picks the administrator's or the user's manual by whether SERVER_ADMIN_LOGGING is filled, and
 * opens its configured address, or says that there is none.
 */
#include "screens/help.h"

#include "core/constants.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/logs.h"
#include "screens/openers.h"

#include <QFile>
#include <QUrl>

void ShowManual() {
    const bool administers = !SERVER_ADMIN_LOGGING.isEmpty();
    const QString name = administers ? "Administrator" : "User";
    const QString address = db1.Config(administers ? Key::AdministratorManual : Key::UserManual);
    if (address.isEmpty()) return inform(QString("No address has been set up for the %1 Manual.").arg(name));
    // The two are joined as they stand. If no such file exists, the address is passed on
    // unchanged.
    const QString page = GetReadOnlyPathApplication() + address; // of the guide that lies with the program
    OpenScreen({.screen = "WEB",
                .record = QFile::exists(page) ? QUrl::fromLocalFile(page).toString() : address,
                .detail = EXE_NAME + u' ' + name + " Help"});
}
