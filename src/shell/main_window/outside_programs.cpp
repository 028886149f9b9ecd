#include "shell/main_window/outside_programs.h"

#include "core/local_settings.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "platform/run_program.h"
#include "screens/openers.h"
#include "screens/session/command_line.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"

#include <QFileInfo>
#include <QProcess>
#include <QTemporaryFile>

// A program that logs in as this session does. The password reaches it through its standard input, which no other
// program can read.
static void startLoggedIn(const QString& program, const QStringList& login) {
    QProcess process;
    process.setProgram(program);
    process.setWorkingDirectory(QFileInfo(program).path());
    QTemporaryFile password;
    if (!Trusted.FActive) {
        process.setArguments(login);
        if (!password.open() || password.write(User.Password.toUtf8()) < 0 || !password.flush())
            return showError(QString("File '%1' could not be started: %2").arg(program, password.errorString()));
        process.setStandardInputFile(password.fileName());
    }
    if (!process.startDetached()) showError(QString("File '%1' could not be started").arg(program));
}

// Where a program lies stands under [Programs] in the user's WORK.ini. Without an entry it is looked for beside this
// program, or in the folder that the command line names.
void RegisterOutsidePrograms() {
    const auto place = [](const Local::Text& own, const QString& usual = {}) {
        const QString path = LocalConfig(own);
        return path.isEmpty() ? usual : path;
    };
    const auto offer = [](const char* screen, const QString& program, const std::function<void(const QString&)>& start) {
        const QString found = FindFile(program);
        if (QFileInfo(found).isFile()) RegisterOpener(QLatin1String(screen), [=](const Opening&) { start(found); });
    };
    const QString folder = GetReadOnlyPathApplication();
    offer("BACKOFFICE", place(Local::BackOffice, folder + (Settings.usingQUELS ? "QUELBackOfficeManager.exe" : "BackOfficeManager.exe")),
          [](const QString& program) {
              startLoggedIn(program, {QString("-USER=") + User.ID, QString("-DSN=") + db1.DataSource()});
          });
    offer("FERROWBUILDER", place(Local::CreateDiskette, folder + "DRESTON.EXE"), [](const QString& program) {
        startLoggedIn(program, {db1.DataSource(), User.ID});
    });
    const QString dynamics = CLOptions.DynamicsPath;
    if (dynamics.compare(u"NONE", Qt::CaseInsensitive) != 0)
        offer("DYNAMICS", dynamics.isEmpty() ? place(Local::DynamicsGP) : AddBackSlash(dynamics) + "DYNAMICS.EXE",
              [](const QString& program) { RunProgram(program, {"DYNAMICS.SET"}); });
}
