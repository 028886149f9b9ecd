#include "shell/login/auto_login.h"

#include "core/enciphered_ini.h"
#include "core/messages.h"
#include "core/secrets.h"
#include "database/login_modes.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"

static const QString master = QStringLiteral("Master");

void ReadAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty()) return;
    const TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    const QString user = file.ReadString(master, QStringLiteral("User"));
    const QString password = OpenSecret(file.ReadString(master, QStringLiteral("Password")));
    const QString source = file.ReadString(master, QStringLiteral("DSN"));
    if (user.isEmpty() || password.isEmpty() || source.isEmpty()) return;
    CLOptions.username = user;
    CLOptions.password = password;
    CLOptions.dsn = source;
}

void ForgetAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty()) return;
    TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    file.WriteString(master, QStringLiteral("Password"), {});
    file.Flush();
}

bool WriteAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty() || User.ID.isEmpty() || Trusted.FActive) return true;
    TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    file.WriteString(master, QStringLiteral("User"), User.ID);
    file.WriteString(master, QStringLiteral("Password"), SealSecret(User.Password));
    file.WriteString(master, QStringLiteral("DSN"), User.DataSourceName);
    if (file.Flush()) return true;
    showError(QStringLiteral("The automatic login could not be saved to\r\r\"%1\"").arg(CLOptions.AutoLoginFileName));
    return false;
}
