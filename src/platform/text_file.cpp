#include "platform/text_file.h"

#include <QStringDecoder>

using Encoding = QStringConverter::Encoding;

// Two bytes for each character, of which the second is nearly always 0 in our languages.
static bool isUnmarkedUtf16(const QByteArray& content) {
    const qsizetype length = std::min<qsizetype>(content.size(), 400) / 2 * 2;
    qsizetype zeros = 0;
    for (qsizetype i = 0; i < length; i += 2) {
        if (content[i] == 0) return false;
        zeros += content[i + 1] == 0;
    }
    return length > 0 && zeros > length / 4;
}

QString textOf(const QByteArray& content) {
    if (const auto marked = QStringConverter::encodingForData(content)) return QStringDecoder(*marked)(content);
    if (isUnmarkedUtf16(content)) return QStringDecoder(Encoding::Utf16LE)(content);
    QStringDecoder unicode(Encoding::Utf8);
    const QString text = unicode(content);
    return unicode.hasError() ? QString(QStringDecoder("windows-1252")(content)) : text;
}

bool isText(const QByteArray& content) {
    return !content.left(4000).contains('\0') || QStringConverter::encodingForData(content) || isUnmarkedUtf16(content);
}
