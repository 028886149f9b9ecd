#pragma once

#include "controls/form/their_changes.h"

#include <QList>
#include <QString>

class FormFields;
class TQORPanel;

struct KeyField {
    QString column;
    QString value;
    bool numeric = false;
};
using RecordKey = QList<KeyField>;

// Writes the fields of a form: one INSERT with all of them, or one UPDATE with the changed ones, for each table they
// belong to, in one transaction (the caller's, when one is open). False when anything failed: nothing is stored then,
// the user has seen why, and what he typed stays. A record that has vanished meanwhile is a failure, too, and so is a
// field that somebody else has changed since it was read: saving again replaces that. Within a caller's transaction the
// fields still count as changed: he calls ClearChanges once it is committed.
bool PutFields(bool insert, const RecordKey& key, FormFields& form, const QString& onlyTable = {});
bool PutFields(bool insert, const RecordKey& key, const QList<TQORPanel*>& fields); // a record among others of its kind

// The next key of a table, from the server's sequence.
QString FetchNextSequence(const QString& table);
