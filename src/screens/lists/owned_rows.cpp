/*
 * Shows the rows a record owns in a grid and writes back what was changed there. Loaded fills the
 * grid; when that query is done, Stored remembers the grid's text, its rows by name and the
 * table's own rows. Changed compares the grid with the first, Store finds the rows to write with
 * the second and other users' changes with the third. Store has to run inside a transaction, whose
 * rollback undoes its writing when it throws.
 */
#include "screens/lists/owned_rows.h"

#include "controls/form/form_fields.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_save.h"

#include <algorithm>

OwnedRows::OwnedRows(FormFields& form, const char* name, const RowTable& table)
    : FormPart(form), grid(form.widget(name, new TQORGridSQL(table.procedure))), table_(table) {
    QObject::connect(&grid, &TQORGridSQL::sqlDone, &grid, [this] { Stored(false); }); // also after sorting
}

void OwnedRows::Edited() {
    FormPart::Edited();
    grid.SetSortAllowed(false);
}

void OwnedRows::Loaded(const QString& key) {
    owner_ = key;
    grid.RefreshSQL(QuotedStr(key));
}

// Compares the whole text, so an edit that is taken back by hand counts as no change.
bool OwnedRows::Changed() const { return grid.GridAsString() != stored_; }

void OwnedRows::Stored(bool) {
    stored_ = grid.GridAsString();
    loaded_ = shown();
    seen_ = inDatabase();
    grid.SetSortAllowed(true);
}

// Unused entries of the twelve columns are Text, so they are never taken for a Key.
const RowTable::Column& OwnedRows::name() const {
    const auto* key = std::ranges::find(table_.columns, RowTable::Key, &RowTable::Column::kind);
    return key == std::end(table_.columns) ? table_.columns[0] : *key;
}

OwnedRows::Rows OwnedRows::shown() const {
    Rows rows;
    for (int row = 1; row <= grid.GetRowCount(); ++row) {
        if (grid.CellText(QLatin1String(table_.columns[0].caption), row).isEmpty()) continue;
        // The separator after each text keeps "1" and "23" apart from "12" and "3".
        QString texts;
        for (const RowTable::Column& column : table_.columns)
            if (column.name) texts += grid.CellText(QLatin1String(column.caption), row) + u'\x1f';
        rows[grid.CellText(QLatin1String(name().caption), row)].append(texts);
    }
    return rows;
}

OwnedRows::Rows OwnedRows::inDatabase(const char* hint) const {
    if (owner_.isEmpty()) return {};
    QStringList names{QLatin1String(name().name)};
    for (const RowTable::Column& column : table_.columns)
        if (column.name) names.append(QLatin1String(column.name));
    const ResultSet found = db1.Query(
        QString("SELECT %1 FROM %2%3 WHERE %4 = %5")
            .arg(names.join(", "), QLatin1String(table_.name), QLatin1String(hint), QLatin1String(table_.owner), QuotedStr(owner_)));
    // Nothing orders the query, so rows of one name are sorted before they are compared.
    Rows rows;
    for (int row = 0; row < found.rowCount(); ++row) rows[found.value(row, 0)].append(found.joined(row, ", "));
    for (QStringList& same : rows) same.sort();
    return rows;
}

QString OwnedRows::literal(const RowTable::Column& column, int row) {
    const QString text = grid.CellText(QLatin1String(column.caption), row);
    switch (column.kind) {
    case RowTable::Code: return NULLorQuotedStr(CodeOf(text));
    case RowTable::Tick: return SQLBit(text == u'1' || text.compare("Yes", Qt::CaseInsensitive) == 0);
    // The number drawn goes into the cell too, so that the grid and the stored row agree on the
    // name.
    case RowTable::Key:
        if (text.isEmpty()) grid.SetCellText(QLatin1String(column.caption), FetchNextSequence(QLatin1String(table_.name)), row);
        return QuotedStr(grid.CellText(QLatin1String(column.caption), row));
    case RowTable::Text: break;
    }
    return NULLorQuotedStr(text);
}

void OwnedRows::DeleteAll(const QString& key) {
    db1.Execute(QString("DELETE FROM %1 WHERE %2 = %3").arg(QLatin1String(table_.name), QLatin1String(table_.owner), QuotedStr(key)));
}

// "A04, 3, 1" of what the database holds: its name comes first, and again among the columns.
static QString worded(const QStringList& rows) {
    QStringList words;
    for (const QString& row : rows) words.append(row.split(", ", Qt::SkipEmptyParts).mid(1).join(", "));
    return words.join("; ");
}

void OwnedRows::Store(const QString& key) {
    owner_ = key;
    // The locks last until the transaction ends, so nobody can change these rows between this
    // reading and the writing below.
    const Rows now = shown(), theirs = inDatabase(" WITH (UPDLOCK, HOLDLOCK)");
    QStringList changed{QString()}; // what has no name yet is new
    // Keys of both sides are needed: with A04 and B02 loaded and A04 and C01 now, B02 (removed)
    // and C01 (added) are changed, while A04 is left alone if its texts are equal.
    for (const QString& row : loaded_.keys() + now.keys())
        if (loaded_.value(row) != now.value(row) && !changed.contains(row)) changed.append(row);

    QString byOthers;
    for (const QString& row : std::as_const(changed))
        if (theirs.value(row) != seen_.value(row))
            byOthers += QString("\r     ") + (theirs.contains(row) ? worded(theirs[row]) : row + " was removed");
    seen_ = theirs; // who saves again has read it

    QStringList names{QLatin1String(table_.owner)};
    for (const RowTable::Column& column : table_.columns)
        if (column.name) names.append(QLatin1String(column.name));
    if (table_.also.column) names.append(QLatin1String(table_.also.column));
    const QString insert = QString("INSERT INTO %1 (%2) VALUES (").arg(QLatin1String(table_.name), names.join(", "));

    // A changed row is deleted and inserted again; a removed one is only deleted.
    QString sql = QString("DELETE FROM %1 WHERE %2 = %3 AND %4 IN (%5)\n")
                      .arg(QLatin1String(table_.name), QLatin1String(table_.owner), QuotedStr(key), QLatin1String(name().name),
                           BuildSQLInList(changed));
    for (int row = 1; row <= grid.GetRowCount(); ++row) {
        if (grid.CellText(QLatin1String(table_.columns[0].caption), row).isEmpty() ||
            !changed.contains(grid.CellText(QLatin1String(name().caption), row)))
            continue;
        // Values follow the order of the names above: owner, columns, then the repeated one.
        QStringList values{QuotedStr(key)};
        for (const RowTable::Column& column : table_.columns)
            if (column.name) values.append(literal(column, row));
        if (table_.also.column) values.append(QLatin1String(table_.also.sql).arg(QuotedStr(key)));
        sql += insert + values.join(", ") + ")\n";
    }
    // Written before the conflict is judged: if the table still equals what was read above, others
    // had stored the very same and nothing is thrown.
    db1.Execute(sql);
    // What stands here as well is no change: he may have stored it himself, and the answer been lost.
    if (!byOthers.isEmpty() && inDatabase() != theirs) throw ESQLError(ChangedByOthers(byOthers));
}
