/*
 * Keeps a table of values as one block of bytes and a list of end positions, row after row, and
 * turns a value into text only when it is read. Reading goes from value or joined through
 * appendValue, which picks the form by the column's type, to bytes, which cuts the piece out of
 * the block. ofTexts and inOrder build new sets in the same layout, so values must be appended in
 * row and column order, with one end for each.
 */
#include "database/result_set.h"

#include "core/dates.h"
#include "core/text.h"
#include "database/odbc.h"

#include <algorithm>
#include <numeric>

ResultSet ResultSet::ofTexts(const QStringList& names, const QList<QStringList>& rows, const QStringList& numbers) {
    ResultSet set;
    for (const QString& name : names) set.columns_.push_back({name, numbers.contains(name) ? SQL_DECIMAL : SQL_VARCHAR});
    for (const QStringList& row : rows)
        for (int column = 0; column < names.size(); ++column) {
            // A row that is too short is filled up with empty texts, and surplus cells are
            // dropped. The rows {"ab", "c"} and {"d"} under two names give the block "abcd" and
            // the ends 2, 3, 4, 4.
            set.block_ += row.value(column).toUtf8();
            set.ends_.push_back(quint32(set.block_.size()));
        }
    return set;
}

static bool isDate(int type) { return type == SQL_DATE || type == SQL_TIME || type == SQL_TIMESTAMP; }

bool ResultSet::isNumber(int column) const {
    const int type = columns_[column].type;
    return type != SQL_CHAR && type != SQL_VARCHAR && type != SQL_LONGVARCHAR && !isDate(type);
}

ResultSet ResultSet::inOrder(const QString& order) const {
    std::vector<int> rows(static_cast<std::size_t>(rowCount()));
    std::iota(rows.begin(), rows.end(), 0);
    // The keys are worked out once per row, not at each comparison. Descending swaps the two sides
    // instead of reversing the result, so equal rows keep their order.
    const auto arrange = [&](bool descending, auto&& keyOf) {
        std::vector<decltype(keyOf(0))> keys;
        for (int row = 0; row < rowCount(); ++row) keys.push_back(keyOf(row));
        std::ranges::stable_sort(rows, [&](int a, int b) { return descending ? keys[b] < keys[a] : keys[a] < keys[b]; });
    };
    const QStringList entries = order.split(u',', Qt::SkipEmptyParts);
    // From the last entry to the first: as the sort is stable, the entry sorted by last weighs
    // most. For "3 DESC,1" the rows are put in order of column 1, then of column 3 descending, and
    // rows equal in column 3 stay in order of column 1.
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        const int column = QORStrToInt(*entry) - 1;
        const bool descending = entry->endsWith(" DESC");
        if (column < 0 || column >= columnCount()) continue;
        if (isNumber(column)) // what can't be read as a number or a date comes first
            arrange(descending, [&](int row) { return StrToFloatDef(value(row, column), -1e300); });
        else if (isDate(columns_[column].type))
            arrange(descending, [&](int row) { return QORStrToDateTime(value(row, column), QDateTime(QDate(1, 1, 1), {})); });
        else
            arrange(descending, [&](int row) { return value(row, column).toCaseFolded(); });
    }
    ResultSet sorted;
    sorted.columns_ = columns_;
    for (int row : rows)
        for (int column = 0; column < columnCount(); ++column) {
            // The raw bytes are copied and the NULL mark is set again, so a sorted value reads the
            // same as before.
            sorted.block_ += bytes(row, column);
            sorted.ends_.push_back(quint32(sorted.block_.size()) | (isNull(row, column) ? NullMark : 0));
        }
    return sorted;
}

int ResultSet::indexOf(QStringView name) const {
    for (int i = 0; i < columnCount(); ++i)
        if (name.compare(columns_[i].name, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

bool ResultSet::isNull(int row, int column) const { return ends_[qsizetype(row) * columnCount() + column] & NullMark; }

QByteArrayView ResultSet::bytes(int row, int column) const {
    const qsizetype index = qsizetype(row) * columnCount() + column;
    // A value begins where the one before it ends. The mark has to come off first, or the position
    // after a NULL would be off by 2^31.
    const qsizetype start = index == 0 ? 0 : ends_[index - 1] & ~NullMark;
    return {block_.data() + start, qsizetype((ends_[index] & ~NullMark) - start)};
}

// "2005-03-04 14:35:00.000" as 03/04/2005 02:35 PM. A day without a time stands alone, seconds only where there are
// any.
static QString houseDate(QByteArrayView text, int type) {
    char shown[32];
    int used = 0;
    auto add = [&](char c) { shown[used++] = c; };
    auto two = [&](int number) { add(char('0' + number / 10)), add(char('0' + number % 10)); };
    auto number = [&](int position) {
        // Past the end of the text a part counts as 0, so a bare day has no time to show.
        const bool there = position + 1 < text.size();
        return there ? (text[position] - '0') * 10 + (text[position + 1] - '0') : 0;
    };
    int time = 0; // where it starts
    if (type != SQL_TIME) {
        if (text.size() < 10 || text[4] != '-') return QString::fromUtf8(text);
        two(number(5)), add('/'), two(number(8)), add('/'), two(number(0)), two(number(2));
        time = 11;
    }
    const int hour = number(time), minute = number(time + 3), second = number(time + 6);
    // Midnight is left out after a day, but a column of times shows it as 12:00 AM.
    if (type == SQL_TIME || hour || minute || second) {
        if (used) add(' ');
        two(hour % 12 ? hour % 12 : 12), add(':'), two(minute);
        if (second) add(':'), two(second);
        add(' '), add(hour < 12 ? 'A' : 'P'), add('M');
    }
    return QString::fromLatin1(shown, used);
}

// Most texts are plain ASCII: widened in place, without a text of their own for each value.
static void appendText(QString& to, QByteArrayView text) {
    while (!text.isEmpty() && text.back() == ' ') text.chop(1);
    const qsizetype before = to.size();
    to.resize(before + text.size());
    char16_t* out = reinterpret_cast<char16_t*>(to.data()) + before;
    unsigned char seen = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        seen |= c;
        out[i] = c;
    }
    // A byte from 0x80 up belongs to a longer UTF-8 character, so the widened text is wrong: it is
    // taken off again and decoded properly.
    if (seen < 0x80) return;
    to.truncate(before);
    to += QString::fromUtf8(text);
}

void ResultSet::appendValue(QString& to, int row, int column) const {
    const QByteArrayView text = bytes(row, column);
    switch (columns_[column].type) {
    case SQL_DATE:
    case SQL_TIME:
    case SQL_TIMESTAMP:
        if (!text.isEmpty()) to += houseDate(text, columns_[column].type);
        break;
    case SQL_BINARY:
    case SQL_VARBINARY:
    case SQL_LONGVARBINARY: to += QString::fromLatin1(text.toByteArray().toHex().toUpper()); break;
    default: appendText(to, text);
    }
}

QString ResultSet::value(int row, int column) const {
    QString text;
    // Looks at the position in the whole set: 3 columns and 2 rows have 6 ends, so row 2, column 0
    // is position 6 and gives an empty text.
    if (std::size_t(row) * columns_.size() + column >= std::size_t(ends_.size())) return text;
    appendValue(text, row, column);
    return text;
}

QString ResultSet::value(int row, QStringView columnName) const {
    const int column = indexOf(columnName);
    return column < 0 ? QString() : value(row, column);
}

QStringList ResultSet::texts(int column) const {
    QStringList list;
    const int rows = rowCount();
    list.reserve(rows);
    for (int row = 0; row < rows; ++row) list.append(value(row, column));
    return list;
}

QString ResultSet::joined(int row, const QString& delimiter) const {
    QString text;
    if (row >= rowCount()) return text;
    const qsizetype first = qsizetype(row) * columnCount(), last = first + columnCount() - 1;
    const qsizetype start = first == 0 ? 0 : ends_[first - 1] & ~NullMark;
    text.reserve(qsizetype((ends_[last] & ~NullMark) - start) + columnCount() * delimiter.size());
    for (int column = 0; column < columnCount(); ++column) {
        appendValue(text, row, column);
        text += delimiter;
    }
    return text;
}

QStringList ResultSet::joinedRows(const QString& delimiter) const {
    QStringList list;
    const int rows = rowCount();
    list.reserve(rows);
    for (int row = 0; row < rows; ++row) list.append(joined(row, delimiter));
    return list;
}

// Counts what is reserved, not only what is used; the column descriptions are left out.
qsizetype ResultSet::memory() const { return qsizetype(block_.capacity() + ends_.capacity() * sizeof ends_[0]); }
