/*
 * Reads, blanks and writes the login kept in the encrypted file that the command line names;
 * without a name each function returns at once. Reading fills CLOptions, while writing takes its
 * values from User.
 */
#include "shell/login/auto_login.h"

#include "core/enciphered_ini.h"
#include "core/messages.h"
#include "core/secrets.h"
#include "database/login_modes.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"

static const QString master = "Master";

void ReadAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty()) return;
    const TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    const QString password = OpenSecret(file.ReadString(master, "Password"));
    // Leaves before CLOptions is touched, so what the command line gave stays in force.
    if (password.isEmpty()) return; // forgotten
    CLOptions.username = file.ReadString(master, "User");
    CLOptions.password = password;
    CLOptions.dsn = file.ReadString(master, "DSN");
}

void ForgetAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty()) return;
    TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    // User and DSN stay in the file; the empty password alone makes ReadAutoLogin ignore them.
    file.WriteString(master, "Password", {});
    file.Flush();
}

void WriteAutoLogin() {
    if (CLOptions.AutoLoginFileName.isEmpty() || Trusted.FActive) return;
    TEncryptedIniFile file(CLOptions.AutoLoginFileName);
    file.WriteString(master, "User", User.ID);
    file.WriteString(master, "Password", SealSecret(User.Password));
    file.WriteString(master, "DSN", User.DataSourceName);
    if (!file.Flush()) showError(QString("The automatic login could not be saved to\r\r\"%1\"").arg(CLOptions.AutoLoginFileName));
}
