/*
 * Reads and writes dBASE III tables, with text in windows-1252 and the header's numbers in
 * little-endian order. CreateDbf() writes an empty table; TXBase opens one, takes the fields and
 * their offsets from the header and holds a single record in memory. GotoRecord() fills that
 * buffer, the field methods read and change it, and PostChanges() writes it back, so changes are
 * lost when another record is fetched first. Memo texts go to the .dbt file at once, and the
 * record holds only the number of their first block.
 */
#include "platform/dbase/dbase.h"

#include <QDate>
#include <QStringDecoder>
#include <QStringEncoder>
#include <QtEndian>

#include <algorithm>

static constexpr int memoBlock = 512;

template <class T>
static void put(QByteArray& data, qsizetype at, T value) {
    qToLittleEndian(value, data.data() + at);
}

template <class T>
static T get(const QByteArray& data, qsizetype at) {
    // Data that is too short counts as 0, so open() can read its numbers from a cut header and
    // reject them afterwards.
    return at + qsizetype(sizeof(T)) <= data.size() ? qFromLittleEndian<T>(data.constData() + at) : T(0);
}

// Programs that read these tables expect the Windows characters.
static QByteArray encoded(const QString& text) { return QStringEncoder("windows-1252")(text); }
static QString decoded(const QByteArray& bytes) { return QStringDecoder("windows-1252")(bytes); }

static void writeFile(const QString& name, const QByteArray& content) {
    QFile file(name);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.flush())
        throw EXBaseException(QStringLiteral("%1: %2").arg(name, file.errorString()).toStdString());
}

static QString withoutExtension(const QString& name) {
    const qsizetype extension = name.indexOf(QStringLiteral(".dbf"), 0, Qt::CaseInsensitive);
    return extension < 0 ? name : name.left(extension);
}

void CreateDbf(const QString& file, const QList<FieldRecord>& fields) {
    // 32 bytes for the table, 32 for each field and one end mark: two fields make 97.
    const qsizetype headerLength = 32 * (fields.size() + 1) + 1;
    QByteArray header(headerLength, '\0');
    // The first byte of each record is its deletion mark, so the fields start at offset 1.
    quint16 recordLength = 1;
    bool memo = false;
    for (qsizetype i = 0; i < fields.size(); ++i) {
        const FieldRecord& field = fields[i];
        // The name has 11 bytes in the header; the last one stays zero and ends it.
        const QByteArray name = encoded(field.Name).left(10);
        const qsizetype at = 32 * (i + 1);
        header.replace(at, name.size(), name);
        header[at + 11] = field.Typ;
        header[at + 16] = char(field.Len);
        header[at + 17] = char(field.Typ == 'N' ? field.Dec : 0);
        recordLength = quint16(recordLength + field.Len);
        memo = memo || field.Typ == 'M';
    }
    const QDate today = QDate::currentDate();
    header[0] = char(memo ? 0x83 : 0x03);
    // The year is counted from 1900, so 2026 is stored as 126.
    header[1] = char(today.year() - 1900);
    header[2] = char(today.month());
    header[3] = char(today.day());
    put(header, 8, quint16(headerLength));
    put(header, 10, recordLength);
    header[headerLength - 1] = 0x0D;
    writeFile(file, header);
    if (memo) {
        QByteArray memos(memoBlock, '\0');
        // Block 0 of the memo file holds the number of the next free block, which makes 1 the
        // first for texts.
        put(memos, 0, quint32(1));
        writeFile(withoutExtension(file) + QStringLiteral(".dbt"), memos);
    }
}

TXBase::~TXBase() = default;

// An open table is closed and the new one opened in its place; if that file is missing, the object
// ends up inactive.
void TXBase::SetFileName(const QString& name) {
    const bool active = Active();
    SetActive(false);
    name_ = withoutExtension(name);
    SetActive(active);
}

// Closing also forgets the current record, with changes that weren't posted.
void TXBase::SetActive(bool active) {
    if (active == Active()) return;
    table_.close();
    memos_.close();
    fields_.clear();
    offsets_.clear();
    record_.clear();
    records_ = 0;
    current_ = 0;
    if (active && QFile::exists(GetFileName())) open();
}

void TXBase::open() {
    table_.setFileName(GetFileName());
    QByteArray header;
    // If opening fails, the header stays empty, its numbers become 0, and the check below throws.
    if (table_.open(QIODevice::ReadWrite)) header = table_.read(32);
    headerLength_ = get<quint16>(header, 8);
    recordLength_ = get<quint16>(header, 10);
    records_ = get<quint32>(header, 4);
    // Leaves out the last field: a header of 97 bytes describes two, and (97 - 34) / 32 gives 1.
    const int used = std::clamp((headerLength_ - 34) / 32, 0, 255);
    header += table_.read(32 * used);
    int offset = 1;
    for (int at = 32; at + 32 <= header.size(); at += 32) {
        const QByteArray name = header.mid(at, 11);
        fields_ << FieldRecord{decoded(name.left(name.indexOf('\0'))), header[at + 11], quint8(header[at + 16]),
                               quint8(header[at + 17])};
        offsets_ << offset;
        offset += fields_.last().Len;
    }
    // The descriptions must have been read in full, the fields must fit into a record, and the
    // number of records plus one must still fit into an int.
    bool good = header.size() == 32 * (used + 1) && used > 0 && offset <= recordLength_ && records_ < 0x7FFFFFFF;
    if (quint8(header.isEmpty() ? 0 : header[0]) >= 0x83) {
        memos_.setFileName(name_ + QStringLiteral(".dbt"));
        good = good && memos_.open(QIODevice::ReadWrite);
    }
    if (!good) {
        SetActive(false);
        throw EXBaseException("Error Reading Header Info.");
    }
    // When opened for writing only, no record is in memory; AppendBlank() and GotoEOF() have to
    // come before the first field is put.
    if (!writeOnly_ && records_ > 0) GotoRecord(1);
}

const FieldRecord& TXBase::Field(int number) const {
    if (number < 1 || number > FieldCount()) throw EXBaseException("Invalid Field Number");
    return fields_[number - 1];
}

// Writes the blank record first and the raised count after it, so a failure in between leaves a
// count that matches the old records. The new record doesn't become the current one; GotoEOF()
// does that.
void TXBase::AppendBlank() {
    if (!Active()) throw EXBaseException("Data File Not Open");
    QByteArray count(4, '\0');
    put(count, 0, records_ + 1);
    if (!table_.seek(place(RecordCount() + 1)) || table_.write(QByteArray(recordLength_, ' ')) != recordLength_ ||
        !table_.seek(4) || table_.write(count) != count.size())
        throw EXBaseException("Error Writing Record");
    ++records_;
}

void TXBase::GotoRecord(int number) {
    if (!Active()) throw EXBaseException("Data File Not Open");
    if (number < 1 || number > RecordCount() || !table_.seek(place(number)))
        throw EXBaseException("Error Reading Record");
    record_ = table_.read(recordLength_);
    if (record_.size() != recordLength_) throw EXBaseException("Error Reading Record");
    current_ = number;
}

void TXBase::PutFieldByNumber(int number, const QString& given) {
    const FieldRecord& field = Field(number);
    if (record_.isEmpty()) throw EXBaseException("Data File Not Open");
    QByteArray text = encoded(given);
    while (text.endsWith(' ')) text.chop(1);
    // An empty memo stays blank, which GetFieldByNumber() reads as no text. Any other text gets
    // new blocks, even when the field already had some.
    if (field.Typ == 'M' && !text.isEmpty()) text = QByteArray::number(writeMemo(text));
    text = field.Typ == 'N' || field.Typ == 'M' ? text.rightJustified(field.Len, ' ')
                                                : text.leftJustified(field.Len, ' ');
    // In a field of 4 characters "12" becomes "  12" as a number and "12  " as text. Longer text
    // is cut, since another length would shift the fields behind it.
    record_.replace(offsets_[number - 1], field.Len, text.left(field.Len));
}

quint32 TXBase::writeMemo(const QByteArray& text) {
    memos_.seek(0);
    // At least 1, so that a text can't overwrite block 0.
    const quint32 block = std::max(get<quint32>(memos_.read(4), 0), quint32(1));
    QByteArray blocks = text + "\x1A\x1A";
    // Fills the last block: 600 characters and two end marks are 602 bytes, 422 zeros make them
    // 1024, and the next free block moves on by 2.
    blocks.append((memoBlock - blocks.size() % memoBlock) % memoBlock, '\0');
    QByteArray next(4, '\0');
    put(next, 0, quint32(block + blocks.size() / memoBlock));
    if (!memos_.seek(qint64(block) * memoBlock) || memos_.write(blocks) != blocks.size() || !memos_.seek(0) ||
        memos_.write(next) != next.size())
        throw EXBaseException("Error Writing Record");
    return block;
}

QString TXBase::GetFieldByNumber(int number) const {
    const FieldRecord& field = Field(number);
    const QByteArray text = record_.mid(offsets_[number - 1], field.Len).trimmed();
    if (field.Typ != 'M' || text.toUInt() == 0) return decoded(text);
    QByteArray memo;
    // The length isn't stored anywhere, so blocks are read until an end mark, a closing zero or
    // the end of the file.
    memos_.seek(qint64(text.toUInt()) * memoBlock);
    while (!memo.endsWith('\0') && !memo.contains('\x1A') && !memos_.atEnd()) memo += memos_.read(memoBlock);
    const qsizetype end = memo.indexOf('\x1A');
    return decoded(end < 0 ? memo : memo.left(end));
}

void TXBase::PostChanges() {
    if (!Active()) throw EXBaseException("Data File Not Open");
    if (current_ < 1 || !table_.seek(place(current_)) || table_.write(record_) != record_.size())
        throw EXBaseException("Error Writing Record");
}

void TXBase::SetDeleteStatus(bool deleted) {
    // Changes only the buffer; the mark reaches the file with PostChanges(), and the record keeps
    // its place and number.
    if (!record_.isEmpty()) record_[0] = deleted ? '*' : ' ';
}
