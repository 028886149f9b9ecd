/*
 * Converts documents with LibreOffice and reads texts of several kinds as rich text. At the centre
 * is convert(), which copies the files under numbers, runs LibreOffice on all of them at once and
 * starts it again for the rest when a run ends badly. Each result then goes to a callback, which
 * reads its bytes or makes text of it. Results keep the order of the files, and a failure is told
 * in the Conversion of the file it concerns.
 */
#include "platform/office/office.h"

#include "platform/office/office_profile.h"
#include "platform/outside_files/outside_file.h"
#include "platform/zip_reader.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QTemporaryDir>

bool officeInstalled() { return !officeProgram().isEmpty(); }

bool officeCanEdit() {
    if (!officeInstalled()) return false;
    // The program found is often a link, so it is followed to the folder where the libraries lie.
    const QDir folder = QFileInfo(QFileInfo(officeProgram()).canonicalFilePath()).dir();
    const bool complete = folder.exists("soffice.bin"); // not only a script that calls it
    // Without soffice.bin in that folder nothing can be told from its libraries, and editing is
    // taken to be possible.
    return !complete || !folder.entryList({"libvclplug_*"}).isEmpty();
}

QString officeMissing() {
    if (officeInstalled())
        return "The LibreOffice of this workstation can convert documents but has no windows to edit "
               "them in.\r\rPlease ask your administrator to install it completely.";
    return "This document can only be opened with LibreOffice, and this workstation doesn't have it.\r\r"
           "Please ask your administrator to install it.";
}

// It may work as long as it goes on writing.
static RunEnd runOffice(const QStringList& arguments, const QString& what, const QString& made, const std::function<bool()>& goesOn) {
    // The profile must live until the run is over, since it holds the lock on its settings folder.
    const OfficeProfile profile;
    return runLimited({.program = officeProgram(),
                       .arguments = profile.arguments() + arguments,
                       .what = what,
                       .megabytes = 900,
                       .patience = 120,
                       .progress =
                           [&] {
                               qint64 written = 0;
                               // The 1 for each file lets a new but still empty one count as
                               // progress: files of 0 and 500 bytes give 502.
                               for (const QFileInfo& file : QDir(made).entryInfoList(QDir::Files)) written += 1 + file.size();
                               return written;
                           },
                       .goesOn = goesOn,
                       .keptOpen = profile.lock()})
        .end;
}

static Conversion unreadable(const QFile& file) {
    return {{}, QString("The file \"%1\" can't be read: %2").arg(file.fileName(), file.errorString())};
}

using TakeConverted = std::function<Conversion(const QString& made)>;

static std::vector<Conversion> convert(const QStringList& files, const QString& format, const std::function<bool()>& goesOn,
                                       const TakeConverted& take) {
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
        // The number is the index of the file, taken before its conversion is added. Files of the
        // same name from different folders can't collide, and the way back is plain: "2.docx"
        // becomes "made/2.rtf" and belongs to files[2].
        const QString copy = folder.filePath(QString("%1.%2").arg(conversions.size()).arg(QFileInfo(name).suffix().toLower()));
        // The reference holds only until the next emplace_back(), so it must not be kept beyond
        // this turn.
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
    const auto isMade = [&](const QString& copy) { // and not cut short
        QFile result(resultOf(copy));
        if (!result.open(QIODevice::ReadOnly)) return false;
        // RTF ends with a closing brace, so one is looked for in the last 20 bytes. For other
        // formats it is enough that the result can be opened.
        result.seek(std::max<qint64>(result.size() - 20, 0));
        return format != u"rtf" || result.readAll().contains('}');
    };
    const QString what = files.size() == 1 ? QFileInfo(files[0]).fileName() : QString("%1 documents").arg(files.size());
    int inVain = 0; // it may not run at all
    // Each bad end drops the copies that have their result, then the first one without. If five
    // were given and 0 and 1 are made, 2 is blamed and 3 and 4 go into the next run. Three runs in
    // a row without a new result end the loop.
    while (!copies.isEmpty() && inVain < 3) {
        const RunEnd end = runOffice(options + copies, what, results, goesOn);
        if (end == RunEnd::Well) break;
        const qsizetype before = copies.size();
        copies.removeIf(isMade);
        inVain = copies.size() < before ? 0 : inVain + 1;
        if (copies.isEmpty()) break;
        const auto tell = [&](const QString& copy) {
            const qsizetype file = QFileInfo(copy).baseName().toInt();
            // A partial result must go, or the renaming below would find it and take it for a good
            // one.
            QFile::remove(resultOf(copy));
            // After a plain failure the error stays empty here; the renaming below then fails and
            // gives the message.
            if (end != RunEnd::Failed) conversions[std::size_t(file)].error = refusalOf(end, files[file]);
        };
        // A stop concerns all that is left, so each remaining file gets the refusal and no further
        // run begins.
        if (end == RunEnd::Stopped) {
            for (const QString& copy : std::as_const(copies)) tell(copy);
            break;
        }
        tell(copies.takeFirst()); // it ended here; the others have their turn
    }
    for (size_t i = 0; i < conversions.size(); ++i) {
        if (!conversions[i]) continue;
        // The result gets the user's file name with its old extension, so that a message made from
        // the path names a file he knows. RTF made of "letter.docx" is at "named/letter.docx".
        const QString name = QFileInfo(files[qsizetype(i)]).fileName(), made = folder.filePath("named/" + name);
        QDir(folder.path()).mkdir("named");
        if (QFile::rename(resultOf(QString::number(i)), made))
            conversions[i] = take(made);
        else
            conversions[i].error =
                QString("LibreOffice can't convert \"%1\". The file may be damaged or protected by a password.").arg(name);
        // QFile::rename() doesn't overwrite, so a second file of the same name needs this place to
        // be free.
        QFile::remove(made);
    }
    return conversions;
}

std::vector<Conversion> convertDocuments(const QStringList& files, const QString& format, const std::function<bool()>& goesOn) {
    return convert(files, format, goesOn, [](const QString& name) {
        QFile made(name);
        return made.open(QIODevice::ReadOnly) ? Conversion{made.readAll(), {}} : unreadable(made);
    });
}

Conversion convertDocument(const QString& file, const QString& format) { return convertDocuments({file}, format).front(); }

// The client can show what comes back.
static Conversion textOf(const QString& file, const std::function<bool()>& goesOn) {
    try {
        return {readOutside<QByteArray>("text", file, {}, goesOn), {}};
    } catch (const std::exception& error) {
        return {{}, error.what()};
    }
}

std::vector<Conversion> readRichTextFiles(const QStringList& files, const std::function<bool()>& goesOn) {
    std::vector<Conversion> texts(std::size_t(files.size()));
    QStringList documents; // of a word processor
    std::vector<std::size_t> places;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        QFile file(files[qsizetype(i)]);
        if (!file.open(QIODevice::ReadOnly)) {
            texts[i] = unreadable(file);
        } else if (const QByteArray start = file.peek(4); start == "PK\x03\x04" || start == "\xD0\xCF\x11\xE0") {
            // ZIP archives, such as .docx and .odt, and the older compound files, such as .doc,
            // are only collected here, so that one run can convert them together.
            documents << file.fileName();
            places.push_back(i);
        } else {
            texts[i] = textOf(file.fileName(), goesOn);
        }
    }
    std::vector<Conversion> converted = convert(documents, "rtf", goesOn, [&](const QString& made) { return textOf(made, goesOn); });
    // Puts the converted texts back in their places: if files 1 and 3 were documents, places is
    // {1, 3} and converted[1] goes to texts[3].
    for (std::size_t i = 0; i < places.size(); ++i) texts[places[i]] = std::move(converted[i]);
    return texts;
}

Conversion readRichTextFile(const QString& file) { return readRichTextFiles({file}).front(); }

bool choosesItsWords(const QString& file) {
    QFile source(file);
    QByteArray text = source.open(QIODevice::ReadOnly) ? source.readAll() : QByteArray();
    // The text in a .docx is packed and has to be taken out first; other files are searched as
    // they are.
    if (text.startsWith("PK\x03\x04")) text = ZipReader(text).file("word/document.xml");
    static const QRegularExpression condition(
        "(?:<w:instrText[^>]*>|w:instr=\"|\\x13|\\\\fldinst\\b[^}]{0,200}?\\s)\\s*IF\\s"); // 13: in a .doc
    // Latin-1 gives one character for each byte, so the pattern also works on binary content. A
    // file that can't be read gives false.
    return condition.match(QString::fromLatin1(text)).hasMatch();
}
