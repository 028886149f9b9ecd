#include "shell/client.h"

#include "controls/grid/grid_layout.h"
#include "core/handler.h"
#include "core/paths.h"
#include "database/database.h"
#include "database/logs.h"
#include "database/read_together.h"
#include "screens/session/command_line.h"
#include "shell/login/auto_login.h"
#include "shell/login/session.h"
#include "shell/main_window/main_window.h"
#include "shell/screens.h"

#include <QApplication>

int RunClient(const QStringList& parameters) {
    CLOptions = {};
    CLOptions.Read(parameters);
    if (!CLOptions.ForcedPath.isEmpty()) SetForcedPath(CLOptions.ForcedPath);
    ReadAutoLogin();
    prepareGridLayouts();

    RegisterAllScreens();
    TDeskTop session;
    bool loggedIn = false;
    QApplication::setQuitOnLastWindowClosed(false); // the login's windows come and go
    if (!runHandler([&] { loggedIn = session.Login(); }) || !loggedIn) return 1;

    TeDesk2 window(session);
    window.showMaximized();
    const int code = QApplication::exec();
    UsualQuestions::Remember();
    db1.SetActive(false);
    EndLogs();
    return code;
}
