#include "shell/login/roaming.h"

#include "core/files.h"
#include "core/paths.h"
#include "core/secrets.h"
#include "database/configuration.h"

#include <QDir>
#include <QFile>

namespace {

struct Roaming {
    const char* prefix; // of its lines in the database
    const char* fileName;
};
constexpr Roaming files[] = {{"WORK-", "WORK.ini"}, {"ELINKS-", "elinks.ini"}};

QString fetchedFor; // the login whose settings are here now

// Passwords are sealed by a key that stays at the workstation. On their way they are sealed by the office's.
constexpr QLatin1String password("Password="), carried("Password=carried-");

QString leaving(const QString& line) {
    const QString secret = line.startsWith(password) ? OpenSecret(line.mid(password.size())) : QString();
    return secret.isEmpty() ? line : carried + SealedSetting(db1, secret);
}

QString arriving(const QString& line) {
    return line.startsWith(carried) ? password + SealSecret(OpenedSetting(db1, line.mid(carried.size()))) : line;
}

} // namespace

void FetchRoamingSettings() {
    const QStringList rows = db1.Query("EXECUTE READ_OWN_SETTINGS").texts();
    QDir().mkpath(GetReadWritePathUser()); // a new workstation has none
    for (const Roaming& roaming : files) {
        const QLatin1String prefix(roaming.prefix);
        QString text;
        for (const QString& row : rows)
            if (row.startsWith(prefix)) text += arriving(row.mid(prefix.size())) + u'\n';
        if (text.isEmpty()) continue;
        if (!ReplaceFile(GetReadWritePathUser() + QLatin1String(roaming.fileName), text.toUtf8()).isEmpty()) return; // the stored ones stay
    }
    fetchedFor = db1.UserName();
}

void StoreRoamingSettings() {
    if (fetchedFor.isEmpty() || fetchedFor != db1.UserName()) return;
    try {
        const QuietErrors quiet;
        Transaction transaction;
        db1.Execute("EXECUTE FORGET_OWN_SETTINGS");
        for (const Roaming& roaming : files) {
            QFile file(FindFile(GetReadWritePathUser() + QLatin1String(roaming.fileName)));
            if (!file.open(QIODevice::ReadOnly)) return; // and nothing is changed
            QStringList lines = QString::fromUtf8(file.readAll()).split(u'\n');
            if (lines.last().isEmpty()) lines.removeLast();
            for (const QString& line : lines)
                db1.ExecuteWith("EXECUTE KEEP_OWN_SETTING ?", {QString(QLatin1String(roaming.prefix) + leaving(line))});
        }
        transaction.commit();
    } catch (const ESQLError&) { // the program ends all the same
    }
}
