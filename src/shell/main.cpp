#include "controls/house_style.h"
#include "core/paths.h"
#include "platform/desktop.h"
#include "platform/left_copies.h"
#include "screens/message_dialog.h"
#include "screens/session/settings.h"
#include "shell/client.h"
#include "shell/help/error_report.h"

#include <QApplication>
#include <QDirIterator>
#include <QFileInfo>

#include <cstdlib>
#include <cstring>

#include <strings.h>
#include <sys/stat.h>

// Everybody on this machine may read a program's command line for as long as it runs.
static void hidePasswords(int argc, char** argv) {
    for (int i = 1; i < argc; ++i)
        for (const char* option : {"-PASSWORD=", "--SAPWD="})
            if (const std::size_t length = std::strlen(option); strncasecmp(argv[i], option, length) == 0)
                std::memset(argv[i] + length, '*', std::strlen(argv[i] + length));
}

// GNOME hands each key to ibus, whose answer comes after the next click: the text would land in another field. Qt itself
// composes é from its keys. Languages that need ibus to write them have to wait for each answer.
static void keepKeysInOrder() {
    if (qgetenv("QT_IM_MODULE") != "ibus") return;
    qputenv("IBUS_ENABLE_SYNC_MODE", "1");
    for (QDirIterator each("/usr/share/ibus/component", {"*.xml"}); each.hasNext();) {
        QFile component(each.next());
        const bool isOfKeyboards = each.fileName() == "simple.xml";
        if (!isOfKeyboards && component.open(QIODevice::ReadOnly) && component.readAll().contains("<engine")) return;
    }
    qputenv("QT_IM_MODULE", "compose");
}

int main(int argc, char** argv) {
    ::umask(077); // what it writes is for its user only
    // A Wayland desktop doesn't let a program choose which of its windows gets the keyboard; it also shows those for X11.
    const bool isPreferred = !qEnvironmentVariableIsSet("QT_QPA_PLATFORM") && qEnvironmentVariableIsSet("DISPLAY");
    if (isPreferred) qputenv("QT_QPA_PLATFORM", "xcb;wayland");
    keepKeysInOrder();
    QApplication::setAttribute(Qt::AA_DontCreateNativeWidgetSiblings); // beside a web page they would stay empty
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);           // GTK's take half a name, and hide "Save" below a small screen
    QApplication application(argc, argv);
    std::atexit([] { // Qt exits from within its own work when the display is gone; destructors would crash there
        if (QCoreApplication::instance()) std::_Exit(1);
    });
    if (isPreferred) qunsetenv("QT_QPA_PLATFORM"); // the programs that it starts choose for themselves
    const QStringList parameters = QApplication::arguments().mid(1);
    hidePasswords(argc, argv);
    QApplication::setApplicationName(Settings.productName);
    QApplication::setWindowIcon(QIcon(GetReadOnlyPathApplication() + "calvane-quova.svg"));
    QApplication::setDesktopFileName("calvane-quova"); // so that the taskbar finds its entry
    applyHouseStyle(application);
    InstallHouseMessages(Settings.productName);
    tellMissingPrograms();
    SetReportHandler(ErrorHandlerBugReport);
    removeLeftCopies(QFileInfo(QApplication::applicationFilePath()).fileName());
    return RunClient(parameters);
}
