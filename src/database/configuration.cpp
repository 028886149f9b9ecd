/*
 * Reads, converts and stores the office's settings in the table QORSysConfig, and answers a few
 * questions about the connected server and database. SettingNow and ReadSettings share one copy of
 * the table, kept in `recent` for a single data source and for at most three seconds; of a secret
 * it holds the key but not the value. The SettingValue overloads turn the raw text into the kind
 * that a key asks for. Writing goes through StoreSetting, which first asks the table whether the
 * key is secret and at the end makes the database forget what it has read.
 */
#include "database/configuration.h"

#include "core/paths.h"
#include "core/secrets.h"
#include "core/sql.h"
#include "core/text.h"

#include <QDir>
#include <QElapsedTimer>
#include <QHash>
#include <QSet>

QString GetReadWritePathConfigUserDSN(TQORDatabase& database) {
    auto folder = [](QString name, const QString& otherwise) {
        name = name.trimmed().toUpper();
        if (name.isEmpty()) name = otherwise;
        QStringList parts; // a named instance "HOST\ONE" is two folders deep
        // Parts for which SafeFileName returns nothing are dropped. When none is left, the
        // fallback name stands in, so the path keeps a folder for the server and one for the
        // database.
        for (const QString& part : name.replace(u'\\', u'/').split(u'/'))
            if (const QString safe = SafeFileName(part); !safe.isEmpty()) parts.append(safe);
        return parts.isEmpty() ? otherwise : parts.join(u'/');
    };
    const QString path =
        GetReadWritePathUser() + folder(database.ServerName(), "SQLSERVER") + u'/' + folder(database.DatabaseName(), "DATABASE") + u'/';
    QDir().mkpath(path);
    return path;
}

bool HasPrivilege(TQORDatabase& database, const QString& processName) {
    return database.ExecuteCommand(QString("EXECUTE QORSYS_SecurityCheck ") + QuotedStr(processName)) == u"1";
}

bool GetTrainingDatabase(TQORDatabase& database) {
    return database.ExecuteCommand(" SELECT DatabaseType FROM CFG_Configuration ").toUpper() == u"T";
}

static bool isYes(const QString& text) {
    // Anything else is a no: "0" and "N", but also "on" or "2".
    return text == u"1" || text.startsWith(u'Y', Qt::CaseInsensitive) || text.startsWith(u'T', Qt::CaseInsensitive);
}

bool SettingValue(const QString& text, bool otherwise) { return text.isEmpty() ? otherwise : isYes(text); }
// Where a number above 0 is usual, 0 or a word means that one, too: no résumé fits into 0 bytes, and no weekday is 0.
int SettingValue(const QString& text, int otherwise) {
    const int value = QORStrToInt(text);
    return text.isEmpty() || (otherwise > 0 && value <= 0) ? otherwise : value;
}
Currency SettingValue(const QString& text, Currency otherwise) {
    return text.isEmpty() ? otherwise : PlainCurrency(text).value_or(QORStrToCurr(text));
}
QString SettingValue(const QString& text, const char* otherwise) { return text.isEmpty() ? QString::fromUtf8(otherwise) : text; }

QStringList SettingValue(const QString& text, ListedCodes) {
    QStringList codes;
    QString code;
    // The added comma closes the last code. "a1, b 2;" gives "A1" and "B2": spaces vanish even
    // inside a code, and two separators in a row add no empty one.
    for (QChar c : text.toUpper() + u',') {
        if (QStringView(u",-/;|").contains(c)) {
            if (!code.isEmpty()) codes.append(std::exchange(code, {}));
        } else if (c != u' ') {
            code += c;
        }
    }
    return codes;
}

// The office's clients open one another's secrets.
static QString sharedKey(TQORDatabase& database) { return database.ExecuteCommand("SELECT SecretKey FROM CFG_Configuration").trimmed(); }

constexpr QLatin1String sealMark("sealed:");

QString OpenedSetting(TQORDatabase& database, const QString& text) {
    return text.startsWith(sealMark) ? OpenSecret(text.mid(sealMark.size()), sharedKey(database)) : text;
}

QString SealedSetting(TQORDatabase& database, const QString& secret) {
    if (secret.isEmpty()) return {};
    // The key that counts is the one the procedure returns, not the new one that is offered to it,
    // because sharedKey has to find the same one when the secret is opened.
    const ResultSet key = database.QueryWith("EXECUTE QORSharedKey ?", {NewSharedKey()});
    return sealMark + SealSecret(secret, key.value(0, 0).trimmed());
}

static struct {
    QString source;
    QHash<QString, QString> values; // by their keys in capitals
    QSet<QString> secrets;          // those that hold something
    QElapsedTimer age;
} recent;

// All of them by one request, unless that was done just now.
static void readSettings(TQORDatabase& database) {
    // Another data source makes the copy useless at once, whatever its age. An invalid clock means
    // that nothing has been read yet or that ForgetRecentSettings was called.
    if (recent.source == database.DataSource() && recent.age.isValid() && !recent.age.hasExpired(3'000)) return;
    const ResultSet rows = database.Query("SELECT ConfigKey, CASE WHEN IsSecret = 0 THEN ValueString END, IsSecret FROM "
                                          "QORSysConfig WHERE ValueString <> ''");
    // Cleared only after the query has returned: if that throws, the former copy and its age stay
    // as they were.
    recent.values.clear();
    recent.secrets.clear();
    for (int row = 0; row < rows.rowCount(); ++row) {
        const QString key = rows.value(row, 0).trimmed().toUpper();
        if (rows.value(row, 2) == u"1")
            recent.secrets.insert(key);
        else
            recent.values.insert(key, rows.value(row, 1).trimmed());
    }
    recent.source = database.DataSource();
    recent.age.start();
}

QHash<QString, QString> ReadSettings(TQORDatabase& database) {
    readSettings(database);
    return recent.values;
}

QString SettingNow(TQORDatabase& database, const QString& key) {
    if (!database.Active()) return {}; // before the login the defaults hold
    readSettings(database);
    // A secret key without a value is in neither collection, so it comes back empty without a
    // second request.
    return recent.secrets.contains(key.toUpper())
               ? database.ExecuteCommand(QString("EXECUTE QORConfigReadString ") + QuotedStr(key)).trimmed()
               : recent.values.value(key.toUpper());
}

void ForgetRecentSettings() { recent.age.invalidate(); }

void StoreSetting(const QString& key, const QString& value, TQORDatabase& database) {
    const bool isSecret = !database
                               .Query(QString("SELECT ConfigKey FROM QORSysConfig WHERE IsSecret = 1 AND "
                                              "ConfigKey = ") +
                                      QuotedStr(key))
                               .isEmpty();
    const QString write = QString("EXECUTE QORConfigWriteString %1, ").arg(QuotedStr(key));
    if (!isSecret || value.isEmpty()) {
        database.Execute(write + NULLorQuotedStr(value, false)); // the logs tell who has set it to what
    } else if (key.compare(Key::BackgroundCheckAuthKey.key, Qt::CaseInsensitive) == 0) {
        database.ExecuteWith(write + u'?', {value}); // the server itself passes it on
    } else {
        database.ExecuteWith(write + u'?', {SealedSetting(database, value)});
    }
    database.ForgetSettings();
}
