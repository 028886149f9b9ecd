#include "database/row_lock.h"

#include "core/dates.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/during_work.h"

#include <QLocale>
#include <QThread>

static QList<RowLock*> locks;
static const QString ours = "CONVERT(varchar(30), @@SPID)"; // asked there: a lost connection comes back with another number

RowLock::RowLock(TQORDatabase& database) : database_(database) { locks.append(this); }

RowLock::~RowLock() {
    locks.removeOne(this);
    try {
        QuietErrors quiet(database_);
        Release();
    } catch (const std::exception&) { // the server frees it when the session ends
    }
}

bool RowLock::Take(const QString& table, const QString& record, const QString& belongsTo) {
    if (held_ && table.left(30) == table_ && record.left(50) == record_) return true;
    Release();
    table_ = table.left(30);
    record_ = record.trimmed().isEmpty() ? "table" : record.left(50);
    belongsTo_ = belongsTo;
    holder_ = "another user";
    const QString row = QString("Table_Name = %1 AND Lock_Type = 'R' AND ID = %2").arg(QuotedStr(table_), QuotedStr(record_));
    database_.GetHostID(); // from now on this connection takes its locks along

    // The insert does nothing where a row exists; the unique key settles what two do at the same moment.
    const QString take =
        QString("INSERT INTO CFG_Lock (Table_Name, Lock_Type, ID, Host_ID, User_ID, Lock_DateTime, Belongs_To) "
                "SELECT %1, 'R', %2, %3, %4, GETDATE(), %5 WHERE NOT EXISTS (SELECT * FROM CFG_Lock WHERE %6) "
                "SELECT CASE WHEN Host_ID = %3 THEN 1 ELSE 0 END, User_ID, Lock_DateTime FROM CFG_Lock WHERE %6")
            .arg(QuotedStr(table_), QuotedStr(record_), ours, QuotedStr(database_.UserName()), NULLorQuotedStr(belongsTo_), row);
    for (int attempt = 0; attempt < 3; ++attempt) { // who has it may give it back between the two statements, or be gone
        ResultSet holder;
        try {
            QuietErrors quiet(database_);
            if (attempt == 1) database_.Execute("EXECUTE CLEAR_ABANDONED_LOCKS"); // what was read with the first try is old by now
            holder = database_.Query(take);
        } catch (const ESQLError&) {
            static const QList ofOthers{1205, 1222, 2601, 2627}; // who tried at the same moment, or keeps this one waiting
            if (!database_.Answers() || !ofOthers.contains(database_.lastErrors.value(0).Number)) {
                if (database_.FDisplayErrors) QORMultiMessage(database_.lastErrors);
                throw;
            }
        }
        if (holder.isEmpty()) continue;
        holder_ = holder.value(0, 1);
        since_ = holder.value(0, 2);
        if (held_ = holder.value(0, 0) == u"1"; held_ || attempt > 0) return held_;
    }
    return false;
}

bool RowLock::RetakeAll(TQORDatabase& database) {
    bool hasAll = true;
    for (RowLock* lock : std::as_const(locks))
        if (&lock->database_ == &database && std::exchange(lock->held_, false))
            hasAll = lock->Take(lock->table_, lock->record_, lock->belongsTo_) && hasAll;
    giveBackRest(database);
    return hasAll;
}

// "TIMESLIP_BATCH" as people say it.
static QString spoken(const QString& name) {
    return name == name.toUpper() ? name.left(1) + name.mid(1).toLower().replace(u'_', u' ') : name;
}

void RowLock::CheckOut(const QString& table, const QString& record, int delaySeconds, int maxAttempts) {
    for (int attempt = 1; !Take(table, record); ++attempt) {
        if (attempt >= maxAttempts) {
            const QString since = QLocale::c().toString(QORStrToDateTime(since_), "h:mm AP MMM d"); // 3:05 PM Jan 4
            const QString text = QString("%1 %2%3 is in use by %4 since %5.")
                                     .arg(spoken(table_), DigitsOnly(record_) == record_ ? "number " : QString(), record_, holder_, since);
            inform(text);
            throw ESQLError(text);
        }
        for (int waited = 0; waited < delaySeconds * 1000; waited += 50) {
            QThread::msleep(50);
            repaintDuringWork();
        }
    }
}

void RowLock::Release() {
    if (std::exchange(held_, false)) giveBackRest(database_);
}

// What no window holds any more, also what somebody has cancelled the return of.
void RowLock::giveBackRest(TQORDatabase& database) {
    QString rest = "DELETE FROM CFG_Lock WHERE Host_ID = " + ours;
    for (const RowLock* lock : std::as_const(locks))
        if (lock->held_ && &lock->database_ == &database)
            rest += QString(" AND NOT (Table_Name = %1 AND ID = %2)").arg(QuotedStr(lock->table_), QuotedStr(lock->record_));
    database.Execute(rest);
}
