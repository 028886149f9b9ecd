#pragma once

#include <QFile>
#include <QList>
#include <QString>

#include <stdexcept>

// dBASE III tables: what extract reports print from, and what other programs take.

struct FieldRecord {
    QString Name;   // at most 10 characters
    char Typ = 'C'; // C text, N number, D date as YYYYMMDD, L T or F, M memo
    quint8 Len = 0;
    quint8 Dec = 0; // of numbers only
};

struct EXBaseException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Writes an empty table, over one of that name, and an empty memo file when a field is a memo.
void CreateDbf(const QString& file, const QList<FieldRecord>& fields);

// A table's records, one of them current. The last field of a table is never used: whoever makes one adds a field PAD
// of one character.
class TXBase {
public:
    ~TXBase();

    void SetFileName(const QString& name); // with or without ".dbf"
    QString GetFileName() const { return name_ + QStringLiteral(".dbf"); }
    void SetWriteOnly(bool writeOnly) { writeOnly_ = writeOnly; } // opens before the first record
    void SetActive(bool active);                                  // a missing file leaves it inactive
    bool Active() const { return table_.isOpen(); }

    int RecordCount() const { return int(records_); }
    int FieldCount() const { return int(fields_.size()); }
    int CurrentRecord() const { return current_; } // from 1
    const FieldRecord& Field(int number) const;    // from 1

    void AppendBlank();
    void GotoRecord(int number);
    void GotoEOF() { GotoRecord(RecordCount()); } // the last record
    bool IsBof() const { return current_ == 1; }
    bool IsEof() const { return current_ == RecordCount(); }

    void PutFieldByNumber(int number, const QString& text); // in the current record, until PostChanges()
    QString GetFieldByNumber(int number) const;             // without the blanks around it
    void PostChanges();

    bool GetDeleteStatus() const { return record_.startsWith('*'); }
    void SetDeleteStatus(bool deleted);

private:
    void open();
    qint64 place(int record) const { return headerLength_ + qint64(record - 1) * recordLength_; }
    quint32 writeMemo(const QByteArray& text);

    QString name_;
    bool writeOnly_ = false;
    QFile table_;
    mutable QFile memos_;
    QList<FieldRecord> fields_;
    QList<int> offsets_;
    quint32 records_ = 0;
    int headerLength_ = 0, recordLength_ = 0, current_ = 0;
    QByteArray record_;
};
