#include "screens/services/portal.h"

#include "core/errors.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "platform/web_service.h"
#include "screens/wait_cursor.h"

// Why it failed; empty when all went well.
static QString askPortal(ServiceFields fields) {
    const QString address = db1.Config(Key::LinqoUtilityURL);
    if (!address.contains("//")) return "Error: Invalid URL in system key Linqo\\UtilityURL";
    fields.prepend({"password", db1.Config(Key::LinqoUtilityPassword)});
    const WaitCursor wait;
    try {
        askService({.address = address, .fields = fields});
        return {};
    } catch (const ServiceError& error) {
        return "Error: Failure before web post\r" + error.text;
    }
}

bool HasActiveOwner(TQORContext kind, const QString& key) {
    const QString statement = "SELECT Active FROM CFG_UserProfile JOIN %1Master ON User_ID = UserOwner WHERE %1_ID = ?";
    return db1.QueryWith(statement.arg(ContextTitle(kind)), {key}).value(0, 0) == "1";
}

struct Reader {
    TQORContext kind;
    const char *name, *letter, *key; // letter and key as the portal calls them
    const Setting<bool>& isWanted;   // by who is new
};

static QString sendWelcomeLetter(const Reader& reader, const QString& site, const QString& mail, bool isNew, const QString& key) {
    const QString name = reader.name;
    if (!HasActiveOwner(reader.kind, key))
        return "User Owner for " + name + " is not active. Please choose an active user and resend welcome letter.";
    if (mail.trimmed().isEmpty()) return ContextTitle(reader.kind) + " does not have a valid email address.";
    if (db1.Config(Key::LinqoSite).isEmpty()) return askPortal({{"option", reader.letter}, {reader.key, key}, {"email", mail.trimmed()}});
    const QuietErrors quiet;
    try {
        db1.ExecuteWith("EXECUTE portal_notifications_helper_" + name + "_welcome ?, NULL, ?, ?",
                        {site.isEmpty() ? TQORDatabase::Value(nullptr) : site, key, QString(isNew ? "1" : "0")});
        return {};
    } catch (const ESQLError& error) {
        return error.text;
    }
}

bool SendWelcomeLetter(TQORContext kind, const QString& site, const QString& mail, bool isNew, const QString& key) {
    static const Reader employee{TQORContext::Employee, "employee", "candidate_welcome", "candidate_id", Key::SendEmployeeWelcomeEmail};
    static const Reader contact{TQORContext::Contact, "contact", "contact_welcome", "contact_id", Key::SendContactWelcomeEmail};
    const Reader& reader = kind == TQORContext::Employee ? employee : contact;
    if (isNew && !db1.Config(reader.isWanted)) return true;
    const QString error = sendWelcomeLetter(reader, site, mail, isNew, key);
    if (!error.isEmpty()) inform("No welcome letter sent.\r\r" + error);
    return error.isEmpty();
}

void SendSupervisorEmails() {
    const QString error = askPortal({{"option", "timecard_make_pending"}});
    if (!error.isEmpty()) inform("Emails not sent.\r\r" + error);
}
