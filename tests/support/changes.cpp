/*
 * Photographs a database when a Changes is built and later tells which rows differ. The
 * constructor keeps the rows of the tables, a list that gives each page of the file its table, and
 * the bytes of the file itself. text() first compares the bytes to find the touched tables, then
 * reads only those again and sets their rows against the old ones. Both byte images come from
 * content(), which first moves the write-ahead log into the file, so no writer may be busy at
 * either moment.
 */
#include "support/changes.h"

#include <QDateTime>
#include <QFile>
#include <QRegularExpression>
#include <sqlite3.h>

#include <cstring>
#include <memory>
#include <stdexcept>

namespace {

std::unique_ptr<sqlite3, decltype(&sqlite3_close)> open(const std::string& file) {
    sqlite3* opened = nullptr;
    sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    return {opened, sqlite3_close};
}

// A row of 7 and Bo is kept as "7\x1fBo\x1f". The values themselves must not contain this
// character.
constexpr char border = '\x1f'; // behind each value of a row

template <class Use>
void forEachStep(sqlite3* database, const QString& sql, Use&& use) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(database, sql.toUtf8().constData(), -1, &prepared, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(database));
    // Finalizes also when `use` throws. The callers' connection outlives it, as sqlite3_close
    // refuses to close while a statement is open.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);
    while (sqlite3_step(prepared) == SQLITE_ROW) use(prepared);
}

template <class Use>
void forEachRow(sqlite3* database, const QString& sql, Use&& use) {
    forEachStep(database, sql, [&](sqlite3_stmt* step) {
        QByteArray row;
        // NULL comes as a null pointer and appends nothing, so NULL and an empty text look the
        // same in a row.
        for (int i = 0; i < sqlite3_column_count(step); ++i)
            row.append(static_cast<const char*>(static_cast<const void*>(sqlite3_column_text(step, i)))).append(border);
        use(row);
    });
}

// Midnight counts as a date without a time and is tested first, so a plain date never becomes
// "now". Else less than 300 seconds either way is "now", and older times lose their last seven
// characters: "2026-03-02 14:05:09.123" becomes "2026-03-02 14:05".
QString shown(const QString& value) {
    const QDateTime time = QDateTime::fromString(value, "yyyy-MM-dd HH:mm:ss.zzz"), now = QDateTime::currentDateTime();
    if (!time.isValid()) return value;
    if (time.time() == QTime(0, 0)) return time.date() == now.date() ? "today" : value.left(10);
    return std::abs(time.secsTo(now)) < 300 ? "now" : value.chopped(7);
}

// Without chopping the last border, split would add an empty value at the end. An empty row must
// give an empty list: that is how text() knows a row as new.
QStringList values(const QByteArray& row) { return row.isEmpty() ? QStringList() : QString::fromUtf8(row.chopped(1)).split(border); }

bool holdsSomething(const QString& value) { return !value.isEmpty() && value != u"0" && value != u"0.0"; }

} // namespace

Changes::Changes(const TestDatabase& database) : file_(database.file()) {
    const auto opened = open(file_);
    // Tables WITHOUT ROWID are left out because read() finds each row by its rowid.
    forEachRow(opened.get(),
               "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND NOT wr "
               "AND name NOT LIKE 'sqlite%' AND name NOT IN ('sys_object', 'sys_column', 'sys_key', 'KeySequence', 'CFG_Lock', "
               "'CodeGeoLocation', 'CodeFIPS')",
               [&](const QByteArray& row) { before_[values(row)[0]] = read(opened.get(), values(row)[0]); });
    forEachStep(opened.get(), "SELECT pageno, tbl_name FROM dbstat INNER JOIN sqlite_schema USING (name) ORDER BY pageno",
                [&](sqlite3_stmt* step) {
                    // Page numbers begin at 1 and come in ascending order, so page 5 lands at
                    // index 4. Pages that the query doesn't name stay empty strings in between.
                    pages_.resize(sqlite3_column_int64(step, 0));
                    pages_.back() = reinterpret_cast<const char*>(sqlite3_column_text(step, 1));
                });
    content_ = content();
}

// With all that has been written beside it.
QByteArray Changes::content() const {
    const auto opened = open(file_);
    // The SELECT makes this new connection read the database, so that it knows of a write-ahead
    // log before the checkpoint.
    sqlite3_exec(opened.get(), "PRAGMA synchronous = OFF; SELECT name FROM sqlite_schema LIMIT 1", nullptr, nullptr, nullptr);
    int all = 0, taken = 0;
    sqlite3_wal_checkpoint_v2(opened.get(), nullptr, SQLITE_CHECKPOINT_FULL, &all, &taken);
    QFile file(QString::fromStdString(file_));
    // With 12 frames in the log and 9 moved, the file would lack the newest pages. Without such a
    // log both counts are -1 and the file is read as it is.
    if (taken < all || !file.open(QIODevice::ReadOnly)) throw std::runtime_error("Somebody is still writing.");
    return file.readAll();
}

// A table that has changed has a page that has: also what is new hangs on one that was there.
QSet<QString> Changes::touched() const {
    // Offsets hold for pages of 4096 bytes: index 2 begins at byte 8192. The file must still be as
    // long as the pages listed at the start.
    constexpr qsizetype size = 4096;
    const QByteArray now = content();
    QSet<QString> tables;
    for (qsizetype page = 0; page < pages_.size(); ++page)
        if (std::memcmp(now.constData() + page * size, content_.constData() + page * size, size) != 0) tables += pages_[page];
    return tables;
}

Changes::Table Changes::read(sqlite3* database, const QString& name) {
    Table table;
    forEachRow(database, QString("PRAGMA table_info(\"%1\")").arg(name),
               [&](const QByteArray& column) { table.columns.append(values(column)[1]); });
    // The rowid stands before the first border and becomes the key. What follows begins with the
    // first column, so values and `columns` share their indexes.
    forEachRow(database, QString("SELECT rowid, * FROM \"%1\"").arg(name), [&](const QByteArray& row) {
        const qsizetype key = row.indexOf(border);
        table.rows[row.left(key).toLongLong()] = row.mid(key + 1);
    });
    return table;
}

std::string Changes::text(const QList<std::pair<QString, QString>>& names) const {
    QString text;
    const QSet<QString> touched = this->touched();
    const auto opened = open(file_);
    for (auto old = before_.begin(); old != before_.end(); ++old) {
        if (!touched.contains(old.key())) continue;
        const Table table = read(opened.get(), old.key());
        const QMap<qint64, QByteArray>& before = old->rows;
        for (auto row = table.rows.begin(); row != table.rows.end(); ++row) {
            // A missing key gives an empty row, which no stored row equals, so new rows pass here
            // too.
            if (*row == before.value(row.key())) continue;
            const QStringList is = values(*row), was = values(before.value(row.key()));
            QStringList told;
            for (qsizetype i = 0; i < is.size(); ++i) {
                const QString value = shown(is[i]), old = shown(was.value(i));
                // Compares the raw values: a time that moved by a second is still told, as "now",
                // but without "(was now)" since both look alike.
                if (is[i] == was.value(i) || (was.isEmpty() && !holdsSomething(value))) continue;
                told.append(table.columns[i] + u' ' + value + (holdsSomething(old) && old != value ? " (was " + old + u')' : ""));
            }
            text += (was.isEmpty() ? "new " + old.key() : old.key() + u' ' + is[0]) + ": " + told.join(", ").trimmed() + u'\n';
        }
        for (auto row = before.begin(); row != before.end(); ++row)
            if (!table.rows.contains(row.key())) text += "gone " + old.key() + u' ' + values(*row)[0] + u'\n';
    }
    // The patterns run one after the other over the whole text, so a later one also sees the names
    // that earlier ones put in.
    for (const auto& [key, name] : names) text.replace(QRegularExpression(key), name);
    return text.toStdString();
}

// The first line with words sets the margin. A line further in turns the newline before it into a
// space: "A 1: x," above a deeper "y" gives "A 1: x, y". Each row ends with a newline, as in
// text().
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
