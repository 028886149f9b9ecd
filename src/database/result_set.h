#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <vector>

// One result set, read completely. All texts lie in one block and are decoded when they are looked at, so that a list
// of 100,000 rows costs little more than its fetch.
class ResultSet {
public:
    struct Column {
        QString name;
        int type = 0; // ODBC's number of the SQL type
        int size = 0;
        int decimals = 0;
        bool nullable = true;
    };

    int rowCount() const { return columns_.empty() ? 0 : int(std::size_t(ends_.size()) / columns_.size()); }
    int columnCount() const { return int(columns_.size()); }
    bool isEmpty() const { return rowCount() == 0; }
    const Column& column(int index) const { return columns_[index]; }
    int indexOf(QStringView name) const; // without regard to case; -1 when there is none

    // A list without a database. Columns of numbers are sorted and shown as such.
    static ResultSet ofTexts(const QStringList& names, const QList<QStringList>& rows, const QStringList& numbers = {});
    ResultSet inOrder(const QString& order) const; // "3 DESC,1": by its columns from 1, as texts, numbers or dates

    // Rows and columns count from 0. Texts come without trailing blanks, dates in the house format, NULL as empty.
    // What isn't there is empty, too, so the first row of an answer may be read without a look whether there is one.
    QString value(int row, int column) const;
    QString value(int row, QStringView columnName) const; // empty for a column that is not there
    bool isNull(int row, int column) const;
    QByteArrayView bytes(int row, int column) const; // as the server sent them: UTF-8, or the binary value itself

    QStringList texts(int column = 0) const; // one column
    bool isNumber(int column) const;         // neither a text nor a date
    // Each value followed by the delimiter; empty when there is no such row.
    QString joined(int row, const QString& delimiter) const;
    QStringList joinedRows(const QString& delimiter) const;
    qsizetype memory() const; // bytes held

private:
    friend class TRow;
    static constexpr quint32 NullMark = quint32(1) << 31;
    static constexpr qsizetype Largest = NullMark - 1; // bytes that one result can hold
    void appendValue(QString& text, int row, int column) const;

    std::vector<Column> columns_;
    QList<quint32> ends_; // where each value ends in block_; the top bit marks NULL
    QByteArray block_;
};
