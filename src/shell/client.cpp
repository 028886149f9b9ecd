#include "shell/client.h"

#include "controls/grid_layout.h"
#include "core/handler.h"
#include "core/paths.h"
#include "core/system_facts.h"
#include "core/text.h"
#include "database/database.h"
#include "database/logs.h"
#include "screens/command_line.h"
#include "shell/login/auto_login.h"
#include "shell/login/session.h"
#include "shell/main_window/main_window.h"
#include "shell/screens.h"

#include <QApplication>

static void applyCommandLine(const QStringList& parameters) {
    CLOptions = {};
    CLOptions.Read(parameters);
    DebugCitrix = CLOptions.DebugCitrix;
    if (!CLOptions.ForcedPath.isEmpty()) SetForcedPath(CLOptions.ForcedPath);
    if (!CLOptions.LogFileName.isEmpty()) StartCommandLog(CLOptions.LogFileName);
    if (!CLOptions.TransactionFileName.isEmpty()) StartTransactionLog(CLOptions.TransactionFileName);
    if (const int seconds = QORStrToInt(CLOptions.QueryTimeout); seconds != 0) db1.FQueryTimeout = qMax(0, seconds);
    ReadAutoLogin();
}

int RunClient(const QStringList& parameters) {
    applyCommandLine(parameters);
    prepareGridLayouts();

    RegisterAllScreens();
    TDeskTop session;
    bool loggedIn = false;
    QApplication::setQuitOnLastWindowClosed(false); // the login's windows come and go
    if (!runHandler([&] { loggedIn = session.Login(); }) || !loggedIn) return 1;

    TeDesk2 window(session);
    window.showMaximized();
    const int code = QApplication::exec();
    db1.SetActive(false);
    EndLogs();
    return code;
}
