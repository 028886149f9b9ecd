#include "platform/office/text_reader.h"

#include "platform/foreign_page.h"
#include "platform/mime.h"
#include "platform/office/pdf_text.h"
#include "platform/outside_files/outside_file.h"
#include "platform/rich_text/rich_text.h"
#include "platform/text_file.h"

#include <QAbstractTextDocumentLayout>
#include <QFile>
#include <QFileInfo>
#include <QStringDecoder>
#include <QTextDocument>

#include <stdexcept>

#include <sys/mman.h>

[[noreturn]] static void fail(const QString& text) { throw std::runtime_error(text.toStdString()); }

// Job boards give out web pages under a word processor's name.
static bool isWebPage(const QByteArray& start) {
    const QByteArray text = start.trimmed().toLower();
    return text.startsWith('<') && text.contains("<html");
}

static QByteArray webPageAsRichText(const QByteArray& page) { return toRtf(ForeignPage(QStringDecoder::decoderForHtml(page)(page))); }

// Some programs write a zero behind the last brace.
static QByteArray withoutZeros(QByteArray text) {
    while (text.endsWith('\0')) text.chop(1);
    return text;
}

// Beside each picture LibreOffice writes it a second time for very old programs, without packing it: a gigabyte for ten
// photos.
static QByteArray withoutOldPictures(QFile& file) {
    uchar* const content = file.size() > 10'000'000 ? file.map(0, file.size()) : nullptr;
    if (!content) return file.readAll();
    const QByteArrayView all(content, file.size());
    QByteArray rest;
    for (qsizetype from = 0;;) {
        qsizetype at = all.indexOf("{\\nonshppict", from);
        rest += all.sliced(from, (at < 0 ? all.size() : at) - from);
        if (at < 0) return rest;
        for (int depth = 0; at < all.size(); ++at)
            if (all[at] == '\\')
                ++at;
            else if (all[at] == '{')
                ++depth;
            else if (all[at] == '}' && --depth == 0)
                break;
        from = std::min(at + 1, all.size());
        madvise(content, std::size_t(from) / 4096 * 4096, MADV_DONTNEED); // or it all stays in the memory
    }
}

// The client's window stands still while it does the same.
static void tryToShow(const QString& file, const QByteArray& text) {
    mayTakeSeconds(15); // photos on a slow computer
    QTextDocument document;
    loadRichText(document, text);
    mayTakeSeconds(5);
    if (document.blockCount() > 50'000)
        fail(QString("\"%1\" is too long to be shown: it has %2 paragraphs.").arg(QFileInfo(file).fileName()).arg(document.blockCount()));
    document.setTextWidth(700);
    document.documentLayout()->documentSize();
}

static QByteArray textOfFile(const QString& name) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly)) fail(QString("The file \"%1\" can't be read: %2").arg(name, file.errorString()));
    QByteArray start = file.peek(4000);
    const bool isRich = start.startsWith("{\\rtf");
    if (isRich) start = withoutZeros(start);
    if (start.left(1000).contains("%PDF-")) return pdfText(name);
    if (!isText(start)) fail(QString("\"%1\" isn't a text.").arg(QFileInfo(name).fileName()));
    if (isRich) return withoutZeros(withoutOldPictures(file));
    const QByteArray all = file.readAll();
    return isMail(all) ? readMail(all).body.toUtf8() : isWebPage(start) ? webPageAsRichText(all) : all;
}

QByteArray readText(const QString& file) {
    const QByteArray text = textOfFile(file);
    tryToShow(file, text);
    return text;
}
