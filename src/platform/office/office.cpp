#include "platform/office/office.h"

#include "platform/background_work.h"
#include "platform/foreign_page.h"
#include "platform/mime.h"
#include "platform/office/office_profile.h"
#include "platform/office/pdf_text.h"
#include "platform/rich_text/rich_text.h"
#include "platform/text_file.h"
#include "platform/zip_reader.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QRegularExpression>
#include <QStringDecoder>
#include <QTemporaryDir>

bool officeInstalled() { return !officeProgram().isEmpty(); }

bool officeCanEdit() {
    if (!officeInstalled()) return false;
    const QDir folder = QFileInfo(QFileInfo(officeProgram()).canonicalFilePath()).dir();
    const bool complete = folder.exists("soffice.bin"); // not only a script that calls it
    return !complete || !folder.entryList({"libvclplug_*"}).isEmpty();
}

QString officeMissing() {
    if (officeInstalled())
        return "The LibreOffice of this workstation can convert documents but has no windows to edit "
               "them in.\r\rPlease ask your administrator to install it completely.";
    return "This document can only be opened with LibreOffice, and this workstation doesn't have it.\r\r"
           "Please ask your administrator to install it.";
}

// False: it didn't come to the end of the files. It may work as long as every two minutes another one is made.
static bool runOffice(const QStringList& arguments, const QString& made) {
    const OfficeProfile profile;
    return inBackground([&] {
        QProcess office;
        office.setProcessChannelMode(QProcess::MergedChannels);
        office.start(officeProgram(), profile.arguments() + arguments);
        for (qsizetype before = 0; !office.waitForFinished(120'000) && office.state() != QProcess::NotRunning;) {
            const qsizetype now = QDir(made).count();
            if (now == before) office.kill(), office.waitForFinished();
            before = now;
        }
        return office.exitStatus() == QProcess::NormalExit && office.exitCode() == 0;
    });
}

static Conversion unreadable(const QFile& file) {
    return {{}, QString("The file \"%1\" can't be read: %2").arg(file.fileName(), file.errorString())};
}

std::vector<Conversion> convertDocuments(const QStringList& files, const QString& format) {
    std::vector<Conversion> conversions;
    const QTemporaryDir folder;
    const QString results = folder.filePath("made");
    const auto resultOf = [&](const QString& copy) { return results + u'/' + QFileInfo(copy).baseName() + u'.' + format; };
    const QStringList options = {"--headless", "--convert-to",
                                 format == u"txt"    ? "txt:Text (encoded):UTF8"
                                 : format == u"html" ? "html:HTML (StarWriter):EmbedImages"
                                                     : format,
                                 "--outdir", results};
    QStringList copies;
    for (const QString& name : files) {
        QFile source(name);
        const QString copy = folder.filePath(QString("%1.%2").arg(conversions.size()).arg(QFileInfo(name).suffix().toLower()));
        Conversion& conversion = conversions.emplace_back();
        if (!source.open(QIODevice::ReadOnly))
            conversion = unreadable(source);
        else if (!officeInstalled())
            conversion.error = officeMissing();
        else if (!source.copy(copy))
            conversion.error = QString("There is no room for a copy of \"%1\".").arg(name);
        else
            copies << copy;
    }
    int inVain = 0; // it may not run at all
    while (!copies.isEmpty() && inVain < 3 && !runOffice(options + copies, results)) {
        const qsizetype before = copies.size();
        copies.removeIf([&](const QString& copy) { return QFile::exists(resultOf(copy)); });
        inVain = copies.size() < before ? 0 : inVain + 1;
        if (!copies.isEmpty()) copies.removeFirst(); // it ended here; the others have their turn
    }
    for (size_t i = 0; i < conversions.size(); ++i) {
        if (!conversions[i]) continue;
        QFile made(resultOf(QString::number(i)));
        if (made.open(QIODevice::ReadOnly))
            conversions[i].content = made.readAll();
        else
            conversions[i].error = QString("LibreOffice can't convert \"%1\". The file may be damaged or protected by a password.")
                                       .arg(QFileInfo(files[qsizetype(i)]).fileName());
    }
    return conversions;
}

Conversion convertDocument(const QString& file, const QString& format) { return convertDocuments({file}, format).front(); }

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

std::vector<Conversion> readRichTextFiles(const QStringList& files) {
    std::vector<Conversion> texts;
    QStringList documents; // of a word processor
    std::vector<size_t> places;
    for (const QString& name : files) {
        QFile file(name);
        Conversion& text = texts.emplace_back();
        if (!file.open(QIODevice::ReadOnly)) {
            text = unreadable(file);
            continue;
        }
        QByteArray start = file.peek(4000);
        const bool isRich = start.startsWith("{\\rtf");
        if (isRich) start = withoutZeros(start);
        if (start.startsWith("PK\x03\x04") || start.startsWith("\xD0\xCF\x11\xE0")) {
            documents << name;
            places.push_back(texts.size() - 1);
        } else if (start.left(1000).contains("%PDF-")) {
            text = pdfText(name);
        } else if (!isText(start)) {
            text.error = QString("\"%1\" isn't a text.").arg(QFileInfo(name).fileName());
        } else if (isMail(start)) {
            text.content = readMail(file.readAll()).body.toUtf8();
        } else {
            text.content = isWebPage(start) ? webPageAsRichText(file.readAll()) : file.readAll();
            if (isRich) text.content = withoutZeros(text.content);
        }
    }
    std::vector<Conversion> converted = convertDocuments(documents, "rtf");
    for (size_t i = 0; i < places.size(); ++i) texts[places[i]] = std::move(converted[i]);
    return texts;
}

Conversion readRichTextFile(const QString& file) { return readRichTextFiles({file}).front(); }

bool choosesItsWords(const QString& file) {
    QFile source(file);
    QByteArray text = source.open(QIODevice::ReadOnly) ? source.readAll() : QByteArray();
    if (text.startsWith("PK\x03\x04")) text = ZipReader(text).file("word/document.xml");
    static const QRegularExpression condition(
        "(?:<w:instrText[^>]*>|w:instr=\"|\\x13|\\\\fldinst\\b[^}]{0,200}?\\s)\\s*IF\\s"); // 13: in a .doc
    return condition.match(QString::fromLatin1(text)).hasMatch();
}
