#pragma once

#include "database/database.h"

// Keeps two workstations from editing one record at a time: a row of CFG_Lock with a unique key on table and record.
// Taking it is one insert, so two who try at the same moment can't both succeed.
class RowLock {
public:
    explicit RowLock(TQORDatabase& database = db1);
    ~RowLock();
    RowLock(const RowLock&) = delete;
    RowLock& operator=(const RowLock&) = delete;

    // True when it is ours now, or was already. Who is about to delete or merge a master asks for all that belongs to it.
    bool Take(const QString& table, const QString& record, const QString& belongsTo = {});
    // Tries again every few seconds. After the last attempt it says who has the record, and raises.
    void CheckOut(const QString& table, const QString& record, int delaySeconds, int maxAttempts);
    void Release();
    bool IsHeld() const { return held_; }

    // After the connection was lost: the locks that were held are taken again. One that somebody else has taken
    // meanwhile is no longer held, and those of windows that were closed meanwhile are given back.
    // False if there are such.
    static bool RetakeAll(TQORDatabase& database);

    const QString& HolderName() const { return holder_; } // who has it, when Take answered false

private:
    static void giveBackRest(TQORDatabase& database);

    TQORDatabase& database_;
    QString table_, record_, belongsTo_, holder_, since_;
    bool held_ = false;
};
