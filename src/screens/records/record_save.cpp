/*
 * Stores the fields of a form with one INSERT or UPDATE for each table, all in one transaction.
 * PutFields groups the fields by table; for an update changesOfOthers then locks and compares the
 * rows before the first statement is built and run. A vanished record or a change by somebody else
 * is thrown as an error, which skips the commit. The fields lose their change marks only when the
 * transaction was not the caller's.
 */
#include "screens/records/record_save.h"

#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/server_errors.h"

#include <map>

namespace {

// What one table gets, in the order of the fields on the form.
struct TableWrite {
    // Columns and literals belong together by index, and the secrets must stand in the order of
    // their `?`.
    QList<TQORPanel*> fields;
    QStringList columns;
    QStringList literals;
    std::vector<TQORDatabase::Value> secrets; // for the `?` among the literals
};

QString literalOf(const KeyField& field) { return field.numeric ? field.value : QuotedStr(field.value); }

// `write` is a copy, because the key columns are appended to it. A form column Name with 'Acme'
// and the key Customer_ID 'C1' give (Name, Customer_ID) VALUES ('Acme', 'C1').
QString insertStatement(const QString& table, TableWrite write, const RecordKey& key) {
    for (const KeyField& field : key) {
        // As part of a longer key this column is written like the others.
        if (field.column.compare("GeoLocationKey", Qt::CaseInsensitive) == 0 && key.size() == 1)
            continue; // the server numbers the places itself
        // A key column that is also a field on the form must not be listed twice; the form's value
        // wins.
        if (write.columns.contains(field.column, Qt::CaseInsensitive)) continue;
        write.columns.append(field.column);
        write.literals.append(literalOf(field));
    }
    return QString("INSERT INTO %1 (%2) VALUES (%3)").arg(table, write.columns.join(", "), write.literals.join(", "));
}

// Joins all parts of the key, with numeric ones unquoted: WHERE Order_ID='12' AND Line=3. An empty
// key would leave a bare WHERE, so PutFields turns it away beforehand.
QString whereRecord(const RecordKey& key) {
    QStringList conditions;
    for (const KeyField& field : key) conditions.append(field.column + u'=' + literalOf(field));
    return QString(" WHERE ") + conditions.join(" AND ");
}

QString updateStatement(const QString& table, const TableWrite& write, const RecordKey& key) {
    QStringList settings;
    for (int i = 0; i < write.columns.size(); ++i) settings.append(write.columns[i] + u'=' + write.literals[i]);
    return QString("UPDATE %1 SET %2").arg(table, settings.join(", ")) + whereRecord(key);
}

[[noreturn]] void recordGone() {
    // With a branch filter a row that can't be found may still exist, so the message leaves both
    // possibilities open.
    const bool mayBeHidden = db1.Config(Key::BranchFilter).compare(u"NONE", Qt::CaseInsensitive) != 0;
    throw ESQLError(QString("This record no longer exists. Another user may have deleted it") +
                    (mayBeHidden ? ", or given it to a branch that you don't see." : "."));
}

// What others have stored in these columns since they were read. Nobody changes them any more until the save is done.
QString changesOfOthers(const QString& table, const TableWrite& write, const RecordKey& key) {
    QList<TQORPanel*> fields = write.fields;
    // A field may have been chosen for another one. That one is compared too, even if it is not
    // written itself, and the last argument of TheirChange tells which case it is.
    for (const TQORPanel* field : write.fields)
        if (field->A_QORChosenFor && !fields.contains(field->A_QORChosenFor)) fields.append(field->A_QORChosenFor);
    // Without the value that was read there is nothing to compare. If no field is left, the query
    // is skipped, and a vanished record shows only by the row count after the UPDATE.
    fields.removeIf([](const TQORPanel* field) { return !field->A_QORStored; });
    if (fields.isEmpty()) return {};
    QStringList columns;
    for (const TQORPanel* field : std::as_const(fields)) columns.append(field->A_QORTColumn);
    // UPDLOCK keeps the row for this transaction until it ends, so nobody can write between this
    // comparison and the UPDATE. The columns stand in the order of `fields`, which the loop below
    // relies on.
    const ResultSet now = db1.Query(QString("SELECT %1 FROM %2 WITH (UPDLOCK)").arg(columns.join(u','), table) + whereRecord(key));
    if (now.isEmpty()) recordGone();
    QString changed;
    for (int i = 0; i < fields.size(); ++i) changed += TheirChange(*fields[i], now.value(0, i), !write.fields.contains(fields[i]));
    return changed;
}

} // namespace

bool PutFields(bool insert, const RecordKey& key, FormFields& form, const QString& onlyTable) {
    QList<TQORPanel*> fields = form.fields();
    if (!onlyTable.isEmpty())
        fields.removeIf(
            [&](const TQORPanel* field) { return field->A_QORTable.trimmed().compare(onlyTable.trimmed(), Qt::CaseInsensitive) != 0; });
    return PutFields(insert, key, fields);
}

bool PutFields(bool insert, const RecordKey& key, const QList<TQORPanel*>& fields) {
    // An update needs the first key value to find its row, while an insert may come without one.
    // Nothing is shown to the user here.
    if (key.isEmpty() || key.first().column.isEmpty() || (!insert && key.first().value.isEmpty())) return false;

    std::map<QString, TableWrite> tables; // sorted by name, so that all clients write in the same order
    QList<TQORPanel*> written;
    for (TQORPanel* field : fields) {
        const QString table = field->A_QORTable.trimmed().toUpper();
        if (table.isEmpty() || field->A_QORTColumn.isEmpty() || !field->A_IncludeWhenSave) continue;
        // An insert takes unchanged fields as well, an update leaves them out.
        if (!insert && !field->GetDataValueChanged()) continue;
        // Noted before the next test, so that a field without a value to write loses its change
        // mark, too.
        written.append(field);
        if (!field->WritesValue()) continue;
        TableWrite& write = tables[table];
        write.fields.append(field);
        write.columns.append(field->A_QORTColumn);
        // A secret travels as a bound parameter and not in the text of the statement. An empty one
        // is written like an ordinary field.
        const QString text = field->A_QORSecret ? field->GetEditText() : QString();
        if (!text.isEmpty()) {
            write.literals.append("?");
            write.secrets.emplace_back(text);
        } else {
            write.literals.append(field->GetSQLText());
        }
    }

    // Both are read before the two guards below are set up: once the transaction is open,
    // InTransaction would no longer tell whether the caller had one.
    const bool withinCallersTransaction = db1.InTransaction(), callerTells = !db1.FDisplayErrors;
    QuietErrors quiet;
    try {
        Transaction transaction;
        QString changed;
        // All tables are compared before the first is written, so one message names the changes in
        // all of them.
        for (const auto& [table, write] : tables)
            if (!insert) changed += changesOfOthers(table, write, key);
        if (!changed.isEmpty()) throw ESQLError(ChangedByOthers(changed));
        for (const auto& [table, write] : tables) {
            const QString statement = insert ? insertStatement(table, write, key) : updateStatement(table, write, key);
            const qint64 rows = write.secrets.empty() ? db1.Execute(statement) : db1.ExecuteWith(statement, write.secrets);
            if (!insert && rows == 0) recordGone();
        }
        transaction.commit();
    } catch (const EUserAbort&) {
        return false; // as he wished
    } catch (const EAbort& error) {
        // A deadlock is passed on only to a caller who has opened the transaction and switched the
        // display of errors off; otherwise it is shown like other errors.
        if (withinCallersTransaction && callerTells && IsDeadlock(db1, error)) throw; // he can begin it again
        showError(error.text.trimmed());
        return false;
    }
    if (!withinCallersTransaction) // else the caller knows whether it will be stored
        for (TQORPanel* field : written) {
            field->ClearChange();
            field->A_QORStored.reset(); // as the server has it is known once it is read again
        }
    // An update in which nothing has changed also ends here, without having run a statement.
    return true;
}

QString FetchNextSequence(const QString& table) { return db1.ExecuteCommand(QString("EXEC FetchNextSequence ") + table); }
