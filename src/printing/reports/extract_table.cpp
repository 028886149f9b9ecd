/*
 * Turns a result set into one dBASE table in memory and hands it to ReplaceFile in a single call.
 * Each column first becomes a field with a name, type and width, and both the header and the rows
 * are laid out from these fields. The header states the length of a record, so each value is
 * padded or cut to exactly the width of its field.
 */
#include "printing/reports/extract_table.h"

#include "core/files.h"
#include "database/result_set.h"

#include <QDate>
#include <QStringEncoder>
#include <QtEndian>

#include <sql.h>
#include <sqlext.h>
#include <stdexcept>

namespace {

// The header keeps a field's width in one byte, and 128 fields of 254 still give a record length
// that fits its 16 bits.
constexpr int MostFields = 128, WidestField = 254;

struct Field {
    QByteArray name;
    char type; // N: a number, at the right of its field; C: a text
    int width, decimals;
};

bool isNumber(int type) {
    switch (type) {
    case SQL_BIT:
    case SQL_TINYINT:
    case SQL_SMALLINT:
    case SQL_INTEGER:
    case SQL_BIGINT:
    case SQL_REAL:
    case SQL_FLOAT:
    case SQL_DOUBLE:
    case SQL_DECIMAL:
    case SQL_NUMERIC: return true;
    default: return false;
    }
}

// ODBC counts the digits of a number, without its sign and point.
int displayWidth(const ResultSet::Column& column) {
    switch (column.type) {
    case SQL_BIT: return 1;
    case SQL_REAL:
    case SQL_FLOAT:
    case SQL_DOUBLE: return 24;
    default: break;
    }
    // Leaves room for the sign and the point: a size of 10 gives a width of 12.
    if (isNumber(column.type)) return column.size + 2;
    return column.size > 0 ? column.size : WidestField; // a text without a limit
}

// Programs that read these tables expect the characters of Windows.
QByteArray windowsText(const QString& text) { return QStringEncoder("windows-1252")(text); }

// The name is cut to 10 characters so that a zero still ends it within its 11 bytes. The field is
// at least as wide as its name and at most WidestField.
Field fieldOf(const ResultSet::Column& column) {
    const QByteArray name = windowsText(column.name.left(10));
    const bool number = isNumber(column.type);
    return {name, number ? 'N' : 'C', qBound(int(name.size()), displayWidth(column), WidestField), number ? 2 : 0};
}

// Writes the low byte first on every machine. The size of T decides how many bytes go out, so
// callers convert to the exact type of the header's place.
template <class T>
void append(QByteArray& to, T number) {
    number = qToLittleEndian(number);
    to.append(reinterpret_cast<const char*>(&number), sizeof number);
}

QByteArray headerOf(const std::vector<Field>& fields, int rows) {
    int recordLength = 1; // the mark of a deleted one
    for (const Field& field : fields) recordLength += field.width;
    const QDate today = QDate::currentDate();
    QByteArray header;
    header.append('\x03').append(char(today.year() - 1900)).append(char(today.month())).append(char(today.day()));
    append(header, quint32(rows));
    // 32 bytes for the table, 32 for each field and one closing byte: 3 columns and PAD give 32 *
    // (4 + 1) + 1 = 161.
    append(header, quint16(32 * (fields.size() + 1) + 1));
    append(header, quint16(recordLength));
    header.append(20, '\0');
    for (const Field& field : fields) {
        header.append(field.name.leftJustified(11, '\0')).append(field.type).append(4, '\0');
        header.append(char(field.width)).append(char(field.decimals)).append(14, '\0');
    }
    return header.append('\x0D');
}

} // namespace

void WriteExtractTable(const QString& name, const ResultSet& rows) {
    // PAD takes a place as well, so 127 columns are the most.
    if (rows.columnCount() >= MostFields)
        throw std::runtime_error(QString("A dBASE table has no room for %1 columns.").arg(rows.columnCount()).toStdString());
    std::vector<Field> fields;
    for (int column = 0; column < rows.columnCount(); ++column) fields.push_back(fieldOf(rows.column(column)));
    fields.push_back({"PAD", 'C', 1, 0}); // readers of these tables don't look at the last field
    QByteArray table = headerOf(fields, rows.rowCount());
    for (int row = 0; row < rows.rowCount(); ++row) {
        table += ' '; // not deleted
        for (int column = 0; column < rows.columnCount(); ++column) {
            const auto& [field, type, width, decimals] = fields[column];
            const QByteArray text = windowsText(rows.value(row, column));
            table += type == 'N' ? text.rightJustified(width, ' ', true) : text.leftJustified(width, ' ', true);
        }
        // The value of PAD, which the record length counts too.
        table += ' ';
    }
    if (!ReplaceFile(name, table).isEmpty()) throw std::runtime_error(("The file \"" + name + "\" could not be written.").toStdString());
}
