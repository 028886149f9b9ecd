/*
 * Puts pictures into a text document and gets them back out for storing. What is shown is a
 * decoded and perhaps smaller image, kept as a resource of the document under a name made from the
 * bytes; the bytes themselves and their kind travel in the properties of the image format. Reading
 * a picture back takes these properties and makes a PNG from the shown image where there are no
 * bytes.
 */
#include "platform/rich_text/rtf_document.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QImage>
#include <QImageReader>
#include <QTextCursor>
#include <QTextDocument>
#include <QUrl>
#include <QtEndian>

#include <algorithm>

namespace rtf {

enum : int { PictureBytes = QTextFormat::UserProperty + 1, PictureKind };

// The device-independent bitmap from `at` on, as the file that Qt reads.
static QImage bitmap(const QByteArray& data, qsizetype at) {
    if (data.size() < at + 40) return {};
    const char* const header = data.constData() + at;
    const quint32 headerSize = qFromLittleEndian<quint32>(header);
    const quint16 bits = qFromLittleEndian<quint16>(header + 14);
    quint32 colors = qFromLittleEndian<quint32>(header + 32);
    if (headerSize < 40 || headerSize > 200 || bits > 32) return {};
    // No count means the full palette. With 4 bits that is 16 colours, so after a 40-byte header
    // the pixels begin at 14 + 40 + 16 * 4 = 118.
    if (colors == 0 && bits <= 8) colors = 1U << bits;
    QByteArray file("BM", 2);
    const auto number = [&](quint32 value) {
        char bytes[4];
        qToLittleEndian(value, bytes);
        file.append(bytes, 4);
    };
    number(quint32(14 + data.size() - at));
    number(0);
    number(14 + headerSize + std::min(colors, 256U) * 4);
    return QImage::fromData(file + data.mid(at), "BMP");
}

// No paper needs more points; fifteen photos as a camera gives them would fill the memory.
static QImage photo(const QByteArray& data) {
    constexpr int most = 1600;
    QBuffer buffer(const_cast<QByteArray*>(&data));
    QImageReader reader(&buffer);
    // 4000 by 3000 becomes 1600 by 1200. A very thin picture could come out 0 pixels high, hence
    // the lower limit of 1.
    if (const QSize size = reader.size(); size.width() > most || size.height() > most)
        reader.setScaledSize(size.scaled(most, most, Qt::KeepAspectRatio).expandedTo({1, 1}));
    return reader.read();
}

// The size as stored, since `shown` may have been scaled down.
static QSize sizeOf(const QByteArray& data, const QImage& shown) {
    QBuffer buffer(const_cast<QByteArray*>(&data));
    const QSize size = QImageReader(&buffer).size();
    return size.isValid() ? size : shown.size();
}

// Metafiles made by word processors mostly hold one bitmap; its header is easy to find.
static QImage decode(const QByteArray& data, const QByteArray& kind) {
    if (kind == "dibitmap") return bitmap(data, 0);
    if (const QImage image = photo(data); !image.isNull()) return image;
    static const QByteArray header("\x28\0\0\0", 4);
    // The four bytes may turn up by chance, so one place after another is tried until an image
    // comes out.
    for (qsizetype at = data.indexOf(header); at >= 0 && at < 4096; at = data.indexOf(header, at + 4))
        if (const QImage image = bitmap(data, at); !image.isNull()) return image;
    return {};
}

void insertPicture(QTextCursor& cursor, const QByteArray& data, const QByteArray& kind, QSizeF size) {
    QTextDocument& document = *cursor.document();
    const QString name = QString("picture:") + QString::fromLatin1(QCryptographicHash::hash(data, QCryptographicHash::Sha1).toHex());
    // The same bytes have the same name, so a picture that comes again isn't decoded again.
    QImage image = document.resource(QTextDocument::ImageResource, QUrl(name)).value<QImage>();
    if (image.isNull()) {
        image = decode(data, kind);
        if (image.isNull()) { // a drawing that can't be shown keeps its place
            image = QImage(16, 16, QImage::Format_RGB32);
            image.fill(QColor(0xea, 0xea, 0xea));
        }
        document.addResource(QTextDocument::ImageResource, QUrl(name), image);
    }
    // Without a usable size the picture takes its own, a pixel to a pixel; then each side is kept
    // from 1 to 2000.
    if (size.width() < 1 || size.height() < 1) size = sizeOf(data, image);
    size = size.boundedTo(QSizeF(2000, 2000)).expandedTo(QSizeF(1, 1));
    QTextImageFormat format;
    format.setName(name);
    format.setWidth(size.width());
    format.setHeight(size.height());
    format.setProperty(PictureBytes, data);
    format.setProperty(PictureKind, kind);
    cursor.insertImage(format);
}

PictureData pictureData(const QTextDocument& document, const QTextImageFormat& format) {
    PictureData picture{format.property(PictureBytes).toByteArray(), format.property(PictureKind).toByteArray(),
                        QSizeF(format.width(), format.height())};
    const QVariant resource = document.resource(QTextDocument::ImageResource, QUrl(format.name()));
    QImage image = resource.value<QImage>();
    // A resource may be an image or the undecoded bytes of a file.
    if (image.isNull()) image = QImage::fromData(resource.toByteArray());
    if (picture.bytes.isEmpty() && !image.isNull()) { // pasted or dropped in
        QBuffer buffer(&picture.bytes);
        image.save(&buffer, "PNG");
        picture.kind = "pngblip";
    }
    if (picture.size.width() < 1 || picture.size.height() < 1) picture.size = image.size();
    return picture;
}

} // namespace rtf
