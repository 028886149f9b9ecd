/*
 * Lists a zip archive from the directory at its end and unpacks single files from memory on
 * request. The constructor notes position, sizes and method of each entry; file() looks one up,
 * finds where its data begins and inflates it if need be. Damage leads to missing entries or empty
 * results, not to exceptions.
 */
#include "platform/zip_reader.h"

#include <QtEndian>

#include <zlib.h>

namespace {

constexpr quint32 largestFile = 1U << 30; // a packed file may claim any size

// Little-endian, and 0 where the data doesn't reach, so a wrong offset reads nothing outside the
// array.
template <class T>
T number(const QByteArray& data, qsizetype at) {
    return at >= 0 && at + qsizetype(sizeof(T)) <= data.size() ? qFromLittleEndian<T>(data.constData() + at) : T(0);
}

QByteArray unpacked(const QByteArray& packed, quint32 size) {
    QByteArray result;
    z_stream stream{};
    // Negative window bits mean raw deflate data, as zip entries have no zlib header.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.constData()));
    stream.avail_in = uInt(packed.size());
    QByteArray part(1 << 18, Qt::Uninitialized);
    int state = Z_OK;
    // Ends once more than the claimed size has come out, so memory stays within that size and one
    // part.
    while (state == Z_OK && result.size() <= qsizetype(size)) {
        stream.next_out = reinterpret_cast<Bytef*>(part.data());
        stream.avail_out = uInt(part.size());
        state = inflate(&stream, Z_NO_FLUSH);
        result.append(part.constData(), part.size() - qsizetype(stream.avail_out));
    }
    inflateEnd(&stream);
    // A stream that breaks off yields nothing rather than its beginning.
    return state == Z_STREAM_END ? result : QByteArray();
}

} // namespace

ZipReader::ZipReader(const QByteArray& archive) : archive_(archive) {
    const qsizetype end = archive.lastIndexOf(QByteArray("PK\x05\x06", 4));
    if (end < 0) return;
    qsizetype at = number<quint32>(archive, end + 16);
    for (int count = number<quint16>(archive, end + 10); count > 0; --count) {
        if (number<quint32>(archive, at) != 0x02014b50) return;
        const Entry entry{number<quint32>(archive, at + 42), number<quint32>(archive, at + 20), number<quint32>(archive, at + 24),
                          number<quint16>(archive, at + 10)};
        const quint16 nameLength = number<quint16>(archive, at + 28);
        // In lower case, as file() asks for it.
        entries_[QString::fromUtf8(archive.mid(at + 46, nameLength)).toLower()] = entry;
        at += 46 + nameLength + number<quint16>(archive, at + 30) + number<quint16>(archive, at + 32);
    }
}

QByteArray ZipReader::file(const QString& name) const {
    const auto entry = entries_.constFind(name.toLower());
    if (entry == entries_.constEnd() || entry->size > largestFile) return {};
    // The header in front of the data has its own lengths of name and extra field, which may
    // differ from those in the directory.
    const qsizetype start =
        qsizetype(entry->offset) + 30 + number<quint16>(archive_, entry->offset + 26) + number<quint16>(archive_, entry->offset + 28);
    const QByteArray packed = archive_.mid(start, entry->packedSize);
    return entry->method == 0 ? packed : entry->method == 8 ? unpacked(packed, entry->size) : QByteArray();
}
