/*
 * Compares what the résumé parser reads from whole résumés with readings kept in text files.
 * samplesIn cuts such a file into samples. The first test hands each sample's text straight to
 * ParseResume; the second has filesOf turn the samples into real files, reads these back as rich
 * text and parses that. In both, expectRead puts the result into the lines of told() and compares
 * them with the kept ones. Samples are matched to their files and results by position alone, so
 * each step has to keep their order.
 */
#include "letters/resumes/office_words.h"
#include "letters/resumes/parser/parser.h"
#include "platform/mime.h"
#include "platform/office/office.h"
#include "platform/rich_text/rich_text.h"
#include "support/files.h"
#include "support/session.h"

#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTextDocument>

namespace {

struct Sample {
    QString name, told, remarks, document; // "07 pdf"
    QString number() const { return name.section(' ', 0, 0); }
    QString kind() const { return name.section(' ', 1); }
};

// A sample is its name line, the expected lines, a line "---" and then the document. What stands
// before the first "\n=== " is no sample and is dropped here; expectRead copies it over.
QList<Sample> samplesIn(const char* file) {
    QStringList texts = QString::fromUtf8(testFileContent(file)).split("\n=== ");
    texts.removeFirst();
    QList<Sample> all;
    for (const QString& text : std::as_const(texts)) {
        const QString told = text.section("\n---\n", 0, 0).section('\n', 1);
        // Remarks begin at the first line that starts with "#". The appended "\n#" is found where
        // there are none, so that told stays whole and the remarks are empty. They keep their
        // leading line break, which expectRead needs to write them back unchanged.
        const qsizetype remarks = (told + "\n#").indexOf("\n#");
        all.append({text.section('\n', 0, 0), told.left(remarks), told.mid(remarks), text.section("\n---\n", 1)});
    }
    return all;
}

QByteArray richText(const Sample& sample) {
    static const QRegularExpression header("<header>(.*)</header>\\s*");
    QTextDocument page;
    page.setHtml("<body>" + QString(sample.document).remove(header) + "</body>");
    QByteArray text = toRtf(page);
    // The header goes in as a group of its own before the first paragraph, after it was cut from
    // the body, so that its text stands in the document once.
    if (const auto head = header.match(sample.document); head.hasMatch())
        text.insert(text.indexOf("\\pard"), "{\\header " + head.captured(1).replace("<br>", "\\par ").toUtf8() + "\\par}");
    return text;
}

// As the files that people send: most are written by a word processor.
QStringList filesOf(const QList<Sample>& all, const QTemporaryDir& folder) {
    QStringList files;
    QMap<QString, QStringList> forOffice;
    for (const Sample& sample : all) {
        const QString name = folder.filePath(sample.number() + '.');
        files.append(name + sample.kind().replace("mail", "eml"));
        // These are first written as rich text and converted below, one call for each kind. Sample
        // "07 pdf" gives 07.rtf and from it 07.pdf, so two samples must not share a number.
        if (sample.kind() == "pdf" || sample.kind() == "docx" || sample.kind() == "odt") {
            forOffice[sample.kind()].append(name + "rtf");
            writeFile(name + "rtf", richText(sample));
        } else if (sample.kind() == "html") {
            writeFile(files.last(), "<html><head><meta charset=utf-8></head><body>" + sample.document.toUtf8() + "</body></html>");
        } else if (sample.kind() == "mail") {
            writeFile(files.last(), writeMail({.headers = {{"Subject", "FW: one for you"}}, .text = sample.document}));
        } else {
            writeFile(files.last(), sample.kind() == "rtf" ? richText(sample) : sample.document.toUtf8());
        }
    }
    for (auto kind = forOffice.cbegin(); kind != forOffice.cend(); ++kind) {
        const std::vector<Conversion> written = convertDocuments(*kind, kind.key());
        // The results are taken to come in the order of the paths. chopped(3) takes off "rtf" and
        // leaves the dot for the new ending.
        for (qsizetype i = 0; i < kind->size(); ++i) writeFile(kind->at(i).chopped(3) + kind.key(), written[i].content);
    }
    return files;
}

QString told(const ReadResumeText& read) {
    // " ?" marks what the parser isn't sure of. It follows the last name, the postal code, the
    // telephone, or the whole job or school.
    const auto doubt = [](bool isSure) { return isSure ? "" : " ?"; };
    const ReadPerson& person = read.person;
    QStringList lines{"T: " + QStringList{person.firstName, person.lastName + doubt(person.sureName), person.street, person.unit,
                                          person.town, person.state, person.postalCode + doubt(person.sureAddress),
                                          person.telephone + (person.isCell ? " cell" : "") + doubt(person.sureTelephone), person.email}
                                  .join('|')};
    // Line breaks become " / ", since a job has to stay on one line of the kept file.
    for (const ReadJob& job : read.jobs)
        lines.append("J: " + QStringList{job.employer, job.title, job.start, job.end, job.description}.join('|').replace('\n', " / ") +
                     doubt(job.sure));
    for (const ReadSchool& school : read.schools)
        lines.append("E: " + QStringList{school.name, school.date, school.field}.join('|') + doubt(school.sure));
    return lines.join('\n') + "\nS: " + read.skills.join(", ");
}

// All that is read from whole résumés. A changed rule may read one better and another worse: whoever changes one looks at
// each difference, and takes over the file that is written then.
// A rule that changes nothing here may still be needed: try it on other resumes before it goes.
template <class Read>
void expectRead(const char* file, const Read& read) {
    QString now = QString::fromUtf8(testFileContent(file)).section("\n=== ", 0, 0);
    const QList<Sample> samples = samplesIn(file);
    for (qsizetype i = 0; i < samples.size(); ++i) {
        const Sample& sample = samples[i];
        const QString found = told(read(i, sample.document));
        EXPECT_EQ(found.toStdString(), sample.told.toStdString()) << sample.name.toStdString();
        // Builds the file anew in the very form that samplesIn reads, with the found lines in
        // place of the expected ones, so that it can replace the old file as it is.
        now += "\n=== " + sample.name + '\n' + found + sample.remarks + "\n---\n" + sample.document;
    }
    const QString place = QDir::temp().filePath(QFileInfo(file).fileName());
    // Written only after a failure, to the folder for temporary files; the kept file itself isn't
    // touched.
    if (testing::Test::HasFailure()) writeFile(place, now.toUtf8());
    EXPECT_FALSE(testing::Test::HasFailure()) << "What is read now stands in " << place.toStdString();
}

} // namespace

TEST(Resumes, AreReadFromPlainText) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    expectRead("letters/files/resumes.txt", [&](qsizetype, const QString& text) { return ParseResume(text.toUtf8(), words); });
}

TEST(Resumes, AreReadFromDocumentsOfEveryKind) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    const QTemporaryDir folder;
    const char* const file = "letters/files/resume_documents.txt";
    const std::vector<Conversion> documents = readRichTextFiles(filesOf(samplesIn(file), folder));
    // The document's text is ignored here: what counts is the file made from it, which has the
    // same index because both lists come from the same samples.
    expectRead(file, [&](qsizetype i, const QString&) { return ParseResume(documents[i].content, words); });
}
