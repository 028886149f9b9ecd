/*
 * Answers whether records may be deleted, merged or changed now, and tells the user why not. A
 * kind and its keys become a query on CFG_Lock that also covers records one step below them. Rows
 * of other hosts mean a colleague is at work, while rows of this host lead to the open windows
 * here that hold unsaved typing. The two deletion checks at the end ask the database instead, and
 * read any text it returns as the reason to refuse.
 */
#include "screens/forms/record_use.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_context.h"

// As CFG_Lock names them. Career orders are orders there.
static QStringList named(TQORContext kind, const QStringList& keys) {
    const QString letters = ContextLetters(kind == TQORContext::CareerOrder ? TQORContext::Order : kind);
    QStringList names;
    for (const QString& key : keys) names.append(letters + key);
    return names;
}

// The records below some.
static QString below(TQORContext kind, const QString& keys) {
    // A row reads: records of this kind own rows of `table` through its column `owner`, and locks
    // name those rows by `letters` plus `key`. For a Division this adds its orders as "OM..." and
    // its contacts as "CT...".
    struct Below {
        TQORContext kind;
        const char *letters, *key, *table, *owner;
    };
    using enum TQORContext;
    static constexpr Below all[] = {
        {Employee, "OA", "Assignment_ID", "OrderAssignment", "Employee_ID"},
        {Order, "OA", "Assignment_ID", "OrderAssignment", "Order_ID"},
        {Division, "OM", "Order_ID", "OrderMaster", "Division_ID"},
        {Division, "CT", "Contact_ID", "ContactMaster", "Division_ID"},
        {Customer, "OM", "Order_ID", "OrderMaster", "Customer_ID"},
        {Customer, "DV", "Division_ID", "DivisionMaster", "Customer_ID"},
        {Customer, "BP", "BillingProfileKey", "CustomerBillingProfile", "CustomerKey"},
    };
    // Each piece begins with UNION ALL, so the result only works behind another SELECT, which
    // locks() supplies. A kind without rows in the table gives an empty string.
    QString sql;
    for (const Below& each : all)
        if (each.kind == kind || (each.kind == Order && kind == CareerOrder))
            sql +=
                QString(" UNION ALL SELECT '%1' + %2 FROM %3 WHERE %4 IN (%5)")
                    .arg(QLatin1String(each.letters), QLatin1String(each.key), QLatin1String(each.table), QLatin1String(each.owner), keys);
    return sql;
}

// Who has locked one of them, or something below them.
static ResultSet locks(TQORContext kind, const QStringList& keys, const char* whose, const QString& table = {}) {
    // An empty result reads as "not locked" to the callers. A Link has no table of its own to look
    // in, and without keys there is nothing to ask.
    if ((kind == TQORContext::Link && table.isEmpty()) || keys.isEmpty()) return {};
    // `whose` is the comparison with this host's ID: "<>" finds the others, "=" our own. A lock
    // counts if it belongs to a record, is on the record itself, or belongs to something below it.
    return db1.Query(
        QString("EXECUTE CLEAR_ABANDONED_LOCKS SELECT ID, User_ID, Table_Name, Belongs_To FROM CFG_Lock WHERE Host_ID %1 %2 AND "
                "(Belongs_To IN (%3) OR (Table_Name = %4 AND ID IN (%5)) OR Belongs_To IN (SELECT ''%6))")
            .arg(QLatin1String(whose), QuotedStr(db1.GetHostID()), BuildSQLInList(named(kind, keys)),
                 QuotedStr(table.isEmpty() ? TableOf(kind) : table.left(30)), BuildSQLInList(keys), below(kind, BuildSQLInList(keys))));
}

// "Ann Smith at Acme" for what CFG_Lock calls "OA00000012".
static QString nameOf(const QString& record) {
    const TQORContext kind = StringToQORContext(record.left(2));
    const QString key = record.mid(2);
    if (kind == TQORContext::Link) return QString("Record %1").arg(key);
    return kind == TQORContext::Order ? QString("Order %1 of %2").arg(key, NameOf(kind, key)) : NameOf(kind, key);
}

bool IsInUse(TQORContext kind, const QStringList& keys, const QString& table) {
    const ResultSet lock = locks(kind, keys, "<>", table);
    if (lock.isEmpty()) return false;
    // Column 3 is Belongs_To. Where it is empty, the name is built from the asked kind and the
    // locked ID, so that nameOf() still gets two letters and a key.
    const QString record = lock.value(0, 3).isEmpty() ? named(kind, {lock.value(0, 0)}).first() : lock.value(0, 3);
    // Table_Name holds the FormName of a screen. Several screens may share one, so the lowest
    // ScreenID decides, and without a match the message leaves the screen out.
    const QString screen = db1.ExecuteCommand(
        QString("SELECT TOP 1 Description FROM CFG_ScreenSequence WHERE FormName = %1 ORDER BY ScreenID").arg(QuotedStr(lock.value(0, 2))));
    inform(QString("%1 is in use by %2%3.\r\rPlease try again when %2 has closed it.")
               .arg(nameOf(record), lock.value(0, 1), screen.isEmpty() ? QString() : QString(" in \"%1\"").arg(screen)));
    return true;
}

bool IsBeingTyped(TQORContext kind, const QStringList& keys, const QString& table) {
    QStringList belongs = locks(kind, keys, "=", table).texts(3) + named(kind, keys); // a new one has no lock
    belongs.removeAll(QString()); // else a new master would be meant, which belongs to nobody either
    for (TBForm* window : g_wq.forms()) {
        auto* form = dynamic_cast<TBaseScrollForm*>(window);
        // The window that asks is skipped, or its own typing would stop it.
        if (!form || form == g_wq.CurrentForm() || !belongs.contains(form->BelongsTo()) || !form->AnythingTyped()) continue;
        inform(QString("You are still typing in \"%1\".\r\rPlease save or close it first.").arg(form->windowTitle()));
        form->BringForward();
        return true;
    }
    return false;
}

bool NobodyWorksOn(TQORContext kind, const QStringList& keys, const QString& table) {
    // Colleagues come first, and a hit there ends the check, so the user gets one message at most.
    return !IsInUse(kind, keys, table) && !IsBeingTyped(kind, keys, table);
}

static bool isFree(const QString& question) {
    const QString reason = db1.ExecuteCommand(question);
    if (!reason.isEmpty()) inform(reason);
    return reason.isEmpty();
}

bool CodeMayBeDeleted(const QString& table, const QString& key) {
    return isFree(QString("EXECUTE CODE_STOPS_DELETION %1, %2").arg(QuotedStr(table), QuotedStr(key)));
}

bool MayBeDeleted(const char* context, const QString& key) {
    // `context` goes between the quotes as it is, so it has to be plain letters. Only the key
    // passes through QuotedStr.
    return isFree(QString("SELECT dbo.stops_deletion('%1', %2)").arg(QLatin1String(context), QuotedStr(key)));
}
