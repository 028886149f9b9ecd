#include "database/result_set.h"

#include "database/odbc.h"

static constexpr std::uint64_t NullMark = std::uint64_t(1) << 63;

ResultSet ResultSet::ofTexts(const QStringList& names, const QList<QStringList>& rows) {
    ResultSet set;
    for (const QString& name : names) set.columns_.push_back({name, SQL_VARCHAR});
    for (const QStringList& row : rows)
        for (int column = 0; column < names.size(); ++column) {
            set.block_ += row.value(column).toStdString();
            set.ends_.push_back(set.block_.size());
        }
    return set;
}

int ResultSet::indexOf(QStringView name) const {
    for (int i = 0; i < columnCount(); ++i)
        if (name.compare(columns_[i].name, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

bool ResultSet::isNull(int row, int column) const {
    return ends_[std::size_t(row) * columns_.size() + column] & NullMark;
}

QByteArrayView ResultSet::bytes(int row, int column) const {
    const std::size_t index = std::size_t(row) * columns_.size() + column;
    const std::uint64_t start = index == 0 ? 0 : ends_[index - 1] & ~NullMark;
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
    if (type == SQL_TIME || hour || minute || second) {
        if (used) add(' ');
        two(hour % 12 ? hour % 12 : 12), add(':'), two(minute);
        if (second) add(':'), two(second);
        add(' '), add(hour < 12 ? 'A' : 'P'), add('M');
    }
    return QString::fromLatin1(shown, used);
}

QString ResultSet::value(int row, int column) const {
    QByteArrayView text = bytes(row, column);
    switch (columns_[column].type) {
    case SQL_DATE:
    case SQL_TIME:
    case SQL_TIMESTAMP: return text.isEmpty() ? QString() : houseDate(text, columns_[column].type);
    case SQL_BINARY:
    case SQL_VARBINARY:
    case SQL_LONGVARBINARY: return QString::fromLatin1(text.toByteArray().toHex().toUpper());
    default: break;
    }
    while (!text.isEmpty() && text.back() == ' ') text.chop(1);
    return QString::fromUtf8(text);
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
    for (int column = 0; column < columnCount(); ++column) text += value(row, column) + delimiter;
    return text;
}

qsizetype ResultSet::memory() const { return qsizetype(block_.capacity() + ends_.capacity() * sizeof ends_[0]); }
