/*
 * Replaces rows only if they still read as they did when the window read them. Read keeps the
 * parts of the query and the rows as text; Replace asks again under locks, compares, and either
 * stores or shows what is there now.
 */
#include "screens/records/seen_rows.h"

#include "controls/form/their_changes.h"
#include "core/messages.h"
#include "database/database.h"

QStringList SeenRows::now(const char* hint) const {
    return db1.Query(QString("SELECT %1 FROM %2%3 WHERE %4").arg(columns_, table_, QLatin1String(hint), where_)).joinedRows("  ");
}

void SeenRows::Read(const QString& table, const QString& columns, const QString& where) {
    table_ = table;
    columns_ = columns;
    where_ = where;
    rows_ = now();
}

bool SeenRows::Replace(const std::function<void()>& store) {
    QStringList theirs;
    {
        Transaction transaction;
        // HOLDLOCK also keeps others from adding rows that match the condition before the commit.
        theirs = now(" WITH (UPDLOCK, HOLDLOCK)");
        if (theirs == rows_) {
            store();
            // Read again within the transaction, so the window's own change doesn't look like
            // somebody else's next time.
            rows_ = now();
            transaction.commit();
            return true;
        }
    }
    // The transaction has ended with its block, so its locks are gone before the message appears.
    // Keeping their rows lets the next Replace pass.
    rows_ = theirs;
    const QString line = "\r     ";
    showError(ChangedByOthers(line + (theirs.isEmpty() ? "It was removed" : theirs.join(line))));
    return false;
}
