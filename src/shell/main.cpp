#include "controls/house_style.h"
#include "core/paths.h"
#include "screens/message_dialog.h"
#include "screens/session/settings.h"
#include "shell/client.h"
#include "shell/help/error_report.h"

#include <QApplication>

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    QApplication::setApplicationName(Settings.productName);
    QApplication::setWindowIcon(QIcon(GetReadOnlyPathApplication() + QStringLiteral("calvane-quova.svg")));
    QApplication::setDesktopFileName(QStringLiteral("calvane-quova")); // so that the taskbar finds its entry
    applyHouseStyle(application);
    InstallHouseMessages(Settings.productName);
    SetReportHandler(ErrorHandlerBugReport);
    return RunClient(QApplication::arguments().mid(1));
}
