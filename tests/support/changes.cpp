#include "support/changes.h"

#include <QDateTime>
#include <QRegularExpression>
#include <sqlite3.h>

#include <memory>
#include <stdexcept>

namespace {

constexpr char border = '\x1f'; // behind each value of a row

template <class Use>
void forEachStep(sqlite3* database, const QString& sql, Use&& use) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(database, sql.toUtf8().constData(), -1, &prepared, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(database));
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);
    while (sqlite3_step(prepared) == SQLITE_ROW) use(prepared);
}

template <class Use>
void forEachRow(sqlite3* database, const QString& sql, Use&& use) {
    forEachStep(database, sql, [&](sqlite3_stmt* step) {
        QByteArray row;
        for (int i = 0; i < sqlite3_column_count(step); ++i)
            row.append(static_cast<const char*>(static_cast<const void*>(sqlite3_column_text(step, i)))).append(border);
        use(row);
    });
}

// Of all its rows, without writing them out: that takes four times as long.
std::size_t checksum(sqlite3* database, const QString& table) {
    std::size_t sum = 0;
    forEachStep(database, QString("SELECT rowid, * FROM \"%1\"").arg(table), [&sum](sqlite3_stmt* step) {
        for (int i = 0; i < sqlite3_column_count(step); ++i) {
            const int type = sqlite3_column_type(step, i);
            if (type == SQLITE_INTEGER)
                sum = qHash(sqlite3_column_int64(step, i), sum + 1);
            else if (type == SQLITE_FLOAT)
                sum = qHash(sqlite3_column_double(step, i), sum + 2);
            else
                sum = qHashBits(sqlite3_column_blob(step, i), std::size_t(sqlite3_column_bytes(step, i)), sum + 3);
        }
    });
    return sum;
}

QString shown(const QString& value) {
    const QDateTime time = QDateTime::fromString(value, "yyyy-MM-dd HH:mm:ss.zzz"), now = QDateTime::currentDateTime();
    if (!time.isValid()) return value;
    if (time.time() == QTime(0, 0)) return time.date() == now.date() ? "today" : value.left(10);
    return std::abs(time.secsTo(now)) < 300 ? "now" : value.chopped(7);
}

QStringList values(const QByteArray& row) { return row.isEmpty() ? QStringList() : QString::fromUtf8(row.chopped(1)).split(border); }

bool holdsSomething(const QString& value) { return !value.isEmpty() && value != u"0" && value != u"0.0"; }

} // namespace

QMap<QString, Changes::Table> Changes::read() const {
    sqlite3* opened = nullptr;
    sqlite3_open_v2(file_.c_str(), &opened, SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX, nullptr);
    const std::unique_ptr<sqlite3, decltype(&sqlite3_close)> database(opened, sqlite3_close);
    QMap<QString, Table> tables;
    forEachRow(opened,
               "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND NOT wr "
               "AND name NOT LIKE 'sqlite%' AND name NOT IN ('sys_object', 'sys_column', 'sys_key', 'KeySequence', 'CFG_Lock', "
               "'CodeGeoLocation', 'CodeFIPS')",
               [&](const QByteArray& row) { tables[values(row)[0]]; });
    for (auto table = tables.begin(); table != tables.end(); ++table) {
        table->checksum = checksum(opened, table.key());
        if (const auto before = before_.find(table.key()); before != before_.end() && before->checksum == table->checksum) {
            *table = *before;
            continue;
        }
        forEachRow(opened, QString("PRAGMA table_info(\"%1\")").arg(table.key()),
                   [&](const QByteArray& column) { table->columns.append(values(column)[1]); });
        forEachRow(opened, QString("SELECT rowid, * FROM \"%1\"").arg(table.key()), [&](const QByteArray& row) {
            const qsizetype key = row.indexOf(border);
            table->rows[row.left(key).toLongLong()] = row.mid(key + 1);
        });
    }
    return tables;
}

std::string Changes::text(const QList<std::pair<QString, QString>>& names) const {
    QString text;
    const QMap<QString, Table> now = read();
    for (auto table = now.begin(); table != now.end(); ++table) {
        if (table->checksum == before_.value(table.key()).checksum) continue;
        const QMap<qint64, QByteArray> before = before_.value(table.key()).rows;
        for (auto row = table->rows.begin(); row != table->rows.end(); ++row) {
            if (*row == before.value(row.key())) continue;
            const QStringList is = values(*row), was = values(before.value(row.key()));
            QStringList told;
            for (qsizetype i = 0; i < is.size(); ++i) {
                const QString value = shown(is[i]), old = shown(was.value(i));
                if (is[i] == was.value(i) || (was.isEmpty() && !holdsSomething(value))) continue;
                told.append(table->columns[i] + u' ' + value + (holdsSomething(old) && old != value ? " (was " + old + u')' : ""));
            }
            text += (was.isEmpty() ? "new " + table.key() : table.key() + u' ' + is[0]) + ": " + told.join(", ").trimmed() + u'\n';
        }
        for (auto row = before.begin(); row != before.end(); ++row)
            if (!table->rows.contains(row.key())) text += "gone " + table.key() + u' ' + values(*row)[0] + u'\n';
    }
    for (const auto& [key, name] : names) text.replace(QRegularExpression(key), name);
    return text.toStdString();
}

std::string unwrapped(const std::string& text) {
    QString rows;
    qsizetype margin = -1;
    for (const QString& line : QString::fromStdString(text).split(u'\n')) {
        const QString words = line.trimmed();
        if (words.isEmpty()) continue;
        const qsizetype indent = line.indexOf(words);
        if (margin < 0) margin = indent;
        if (indent > margin) rows.back() = u' ';
        rows += words + u'\n';
    }
    return rows.toStdString();
}
