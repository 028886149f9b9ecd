#include "screens/lists/owned_rows.h"

#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "screens/records/record_save.h"

OwnedRows::OwnedRows(FormFields& form, const char* name, const RowTable& table)
    : FormPart(form), grid(form.widget(name, new TQORGridSQL(table.procedure))), table_(table) {
    QObject::connect(&grid, &TQORGridSQL::sqlDone, &grid, [this] { Stored(false); }); // also after sorting
}

void OwnedRows::Edited() {
    FormPart::Edited();
    grid.SetSortAllowed(false);
}

void OwnedRows::Loaded(const QString& key) {
    grid.SetQORSQLParameters(QuotedStr(key));
    grid.RefreshSQL();
    Stored(false);
}

bool OwnedRows::Changed() const { return grid.GridAsString() != stored_; }

void OwnedRows::Stored(bool) {
    stored_ = grid.GridAsString();
    grid.SetSortAllowed(true);
}

static QString plainNumber(QString text) {
    const bool negative = text.contains(u'(');
    text.removeIf([](QChar c) { return !c.isDigit() && c != u'.' && c != u'-'; });
    return negative ? u'-' + text : text;
}

QString OwnedRows::literal(const RowTable::Column& column, int row) const {
    const QString text = grid.CellText(QLatin1String(column.caption), row);
    switch (column.kind) {
    case RowTable::Code: return NULLorQuotedStr(CodeOf(text));
    case RowTable::Number: return text.isEmpty() ? QStringLiteral("NULL") : plainNumber(text);
    case RowTable::Tick: return SQLBit(text == u'1' || text.compare(QLatin1String("Yes"), Qt::CaseInsensitive) == 0);
    case RowTable::Key:
        if (text.isEmpty()) return QuotedStr(FetchNextSequence(QLatin1String(table_.name)));
        break;
    case RowTable::Text: break;
    }
    return NULLorQuotedStr(text);
}

void OwnedRows::DeleteAll(const QString& key) {
    db1.Execute(
        QStringLiteral("DELETE FROM %1 WHERE %2 = %3").arg(QLatin1String(table_.name), QLatin1String(table_.owner), QuotedStr(key)));
}

void OwnedRows::Store(const QString& key) {
    QStringList names{QLatin1String(table_.owner)};
    for (const RowTable::Column& column : table_.columns)
        if (column.name) names.append(QLatin1String(column.name));
    if (table_.also.column) names.append(QLatin1String(table_.also.column));
    const QString insert = QStringLiteral("INSERT INTO %1 (%2) VALUES (").arg(QLatin1String(table_.name), names.join(QStringLiteral(", ")));

    QString inserts;
    for (int row = 1; row <= grid.GetRowCount(); ++row) {
        if (grid.CellText(QLatin1String(table_.columns[0].caption), row).isEmpty()) continue;
        QStringList values{QuotedStr(key)};
        for (const RowTable::Column& column : table_.columns)
            if (column.name) values.append(literal(column, row));
        if (table_.also.column) values.append(QLatin1String(table_.also.sql).arg(QuotedStr(key)));
        inserts += insert + values.join(QStringLiteral(", ")) + QStringLiteral(")\n");
    }
    DeleteAll(key);
    if (!inserts.isEmpty()) db1.Execute(inserts);
}
