#include "screens/help.h"

#include "core/messages.h"
#include "database/configuration.h"
#include "screens/openers.h"

void ShowManual(Manual manual) {
    static constexpr const char* names[] = {"User", "Administrator", "Accounting"};
    static constexpr Key::Text addresses[] = {Key::UserManual, Key::AdministratorManual, Key::AccountingManual};
    const QString name = QString::fromLatin1(names[int(manual)]);
    const QString address = db1.Config(addresses[int(manual)]);
    if (address.isEmpty()) return inform(QStringLiteral("No address has been set up for the %1 Manual.").arg(name));
    OpenScreen({.screen = QStringLiteral("WEB"), .record = address, .detail = name + QStringLiteral(" Manual")});
}
