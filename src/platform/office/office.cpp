#include "platform/office/office.h"

#include "platform/aside.h"
#include "platform/office/office_profile.h"
#include "platform/rich_text/rich_text.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QStringDecoder>
#include <QTemporaryDir>
#include <QTextDocument>
#include <QUrl>

bool officeInstalled() { return !officeProgram().isEmpty(); }

bool officeCanEdit() {
    if (!officeInstalled()) return false;
    const QDir folder = QFileInfo(QFileInfo(officeProgram()).canonicalFilePath()).dir();
    const bool complete = folder.exists(QStringLiteral("soffice.bin")); // not only a script that calls it
    return !complete || !folder.entryList({QStringLiteral("libvclplug_*")}).isEmpty();
}

QString officeMissing() {
    return QStringLiteral(
        "This document can only be opened with LibreOffice, and this workstation doesn't have it.\r\r"
        "Please ask your administrator to install it.");
}

static QByteArray runOffice(const QStringList& arguments, bool& ended) {
    const OfficeProfile profile;
    return aside([&] {
        QProcess office;
        office.setProcessChannelMode(QProcess::MergedChannels);
        office.start(officeProgram(), profile.arguments() + arguments);
        ended = office.waitForFinished(120'000);
        if (!ended) office.kill(), office.waitForFinished();
        return office.readAll();
    });
}

QString officeVersion() {
    bool ended = false;
    return officeInstalled() ? QString::fromUtf8(runOffice({QStringLiteral("--version")}, ended)).section(u' ', 1, 1)
                             : QString();
}

Conversion convertDocument(const QString& name, const QString& format) {
    const QFileInfo original(name);
    QFile source(name);
    if (!source.open(QIODevice::ReadOnly))
        return {{}, QStringLiteral("The file \"%1\" can't be read: %2").arg(name, source.errorString())};
    if (!officeInstalled()) return {{}, officeMissing()};

    const QTemporaryDir folder;
    const QString copy = folder.filePath(QStringLiteral("document.") + original.suffix().toLower());
    const QString made = folder.filePath(QStringLiteral("made"));
    if (!source.copy(copy)) return {{}, QStringLiteral("There is no room for a copy of \"%1\".").arg(name)};
    const QString filter = format == u"txt" ? QStringLiteral("txt:Text (encoded):UTF8") : format;
    bool ended = false;
    runOffice({QStringLiteral("--headless"), QStringLiteral("--convert-to"), filter, QStringLiteral("--outdir"), made,
               copy},
              ended);
    QFile result(made + QStringLiteral("/document.") + format);
    if (!ended || !result.open(QIODevice::ReadOnly))
        return {
            {},
            QStringLiteral("LibreOffice can't convert \"%1\". The file may be damaged or protected by a password.")
                .arg(original.fileName())};
    return {result.readAll(), {}};
}

// Job boards give out web pages under a word processor's name.
static bool isWebPage(const QByteArray& start) {
    const QByteArray text = start.trimmed().toLower();
    return text.startsWith('<') && text.contains("<html");
}

static QByteArray webPageAsRichText(const QByteArray& page) {
    struct : QTextDocument {
        QVariant loadResource(int, const QUrl&) override { return {}; } // it comes from a stranger
    } document;
    document.setHtml(QStringDecoder::decoderForHtml(page)(page));
    return toRtf(document);
}

Conversion readRichTextFile(const QString& name) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly))
        return {{}, QStringLiteral("The file \"%1\" can't be read: %2").arg(name, file.errorString())};
    const QByteArray start = file.peek(8);
    if (start.startsWith("PK\x03\x04") || start.startsWith("\xD0\xCF\x11\xE0"))
        return convertDocument(name, QStringLiteral("rtf"));
    if (isWebPage(file.peek(2000))) return {webPageAsRichText(file.readAll()), {}};
    return {file.readAll(), {}};
}
