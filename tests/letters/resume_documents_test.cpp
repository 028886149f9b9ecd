/*
 * Measures how well resumes of many file kinds are read back into fields. Samples from one text
 * file are written to disk in their own kind, read as rich text, parsed and set against the facts
 * listed with them. Position ties it together: the paths, the documents read and the samples run
 * in the same order. Samples at even and at odd positions are scored apart, and each half must
 * reach 97 percent.
 */
#include "core/sql.h"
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
    QString number, kind, expected, document;
    // A line "E: Some College|1998" asked for with "E" gives "Some College|1998". Three characters
    // are cut off, so the kind must be a single letter.
    QStringList facts(const char* kind) const {
        QStringList found;
        for (const QString& line : expected.split('\n'))
            if (line.startsWith(QString(kind) + ": ")) found.append(line.mid(3));
        return found;
    }
};

QList<Sample> samples() {
    // What stands before the first mark is thrown away, so the first sample too needs a line break
    // ahead of its "=== ".
    QStringList texts = QString::fromUtf8(testFileContent("letters/files/resume_documents.txt")).split("\n=== ");
    texts.removeFirst();
    QList<Sample> all;
    // A first line "07 pdf" gives the number 07 and the kind pdf. The first "---" line divides
    // facts from document; a later one stays in the document.
    for (const QString& text : std::as_const(texts))
        all.append({text.left(2), text.section('\n', 0, 0).mid(3), text.section("\n---\n", 0, 0), text.section("\n---\n", 1)});
    return all;
}

QByteArray richText(const Sample& sample) {
    static const QRegularExpression header("<header>(.*)</header>\\s*");
    QTextDocument page;
    page.setHtml("<body>" + QString(sample.document).remove(header) + "</body>");
    QByteArray text = toRtf(page);
    // The header was cut out of the HTML above, so it comes back here as an RTF header group ahead
    // of the first \pard, with each <br> turned into \par.
    if (const auto head = header.match(sample.document); head.hasMatch())
        text.insert(text.indexOf("\\pard"), "{\\header " + head.captured(1).replace("<br>", "\\par ").toUtf8() + "\\par}");
    return text;
}

// As the files that people send: most are written by a word processor.
QStringList filesOf(const QList<Sample>& all, const QTemporaryDir& folder) {
    QStringList files;
    // RTF paths by the kind they shall become, so that one call converts all files of a kind.
    QMap<QString, QStringList> forOffice;
    for (const Sample& sample : all) {
        const QString name = folder.filePath(sample.number + '.');
        files.append(name + QString(sample.kind).replace("mail", "eml"));
        if (sample.kind == "pdf" || sample.kind == "docx" || sample.kind == "odt") {
            // For 07 pdf this writes 07.rtf, while the returned list already names 07.pdf, which
            // the loop below creates.
            forOffice[sample.kind].append(name + "rtf");
            writeFile(name + "rtf", richText(sample));
        } else if (sample.kind == "html") {
            writeFile(files.last(), "<html><head><meta charset=utf-8></head><body>" + sample.document.toUtf8() + "</body></html>");
        } else if (sample.kind == "mail") {
            writeFile(files.last(), writeMail({.headers = {{"Subject", "FW: one for you"}}, .text = sample.document}));
        } else {
            writeFile(files.last(), sample.kind == "rtf" ? richText(sample) : sample.document.toUtf8());
        }
    }
    for (auto kind = forOffice.cbegin(); kind != forOffice.cend(); ++kind) {
        const std::vector<Conversion> written = convertDocuments(*kind, kind.key());
        // Taking "rtf" off 07.rtf leaves the dot, so the result lands in 07.pdf. This counts on
        // the conversions coming back in the order of the paths.
        for (qsizetype i = 0; i < kind->size(); ++i) writeFile(kind->at(i).chopped(3) + kind.key(), written[i].content);
    }
    return files;
}

// Wanted values may be alternatives: "St~Street" accepts "street" but not "Str". An empty wanted
// value matches an empty found one.
bool same(const QString& wanted, const QString& found) { return wanted.split('~').contains(found, Qt::CaseInsensitive); }

// How many fields are right, and what is wrong although the reader was sure of it.
class Score {
public:
    // Two empty values don't count at all, but a value found where none was wanted counts as
    // wrong, so inventing fields lowers the score.
    void Compare(const QString& what, const QString& wanted, const QString& found) {
        if (wanted.isEmpty() && found.isEmpty()) return;
        ++all_;
        ++counts_[what].second;
        if (same(wanted, found))
            ++right_, ++counts_[what].first;
        else
            wrong_ += QString("%1 %2: \"%3\", not \"%4\"\n").arg(sample, what, found, wanted);
    }
    // Collects errors that the reader reported no doubt about. They are printed with the score but
    // don't change the percentage.
    void Judge(const QString& what, bool isSure, bool isRight) {
        if (isSure && !isRight) unseen_ += sample + ' ' + what + '\n';
    }
    // Whole numbers round down: 969 of 1000 is 96 and misses a limit of 97. With nothing compared
    // the result is 0, not a division by zero.
    int Percent() const { return 100 * right_ / qMax(1, all_); }
    qsizetype Unseen() const { return unseen_.count('\n'); }
    std::string Text(bool withSamples) const {
        QString text = QString("%1 of %2: ").arg(right_).arg(all_);
        for (auto each = counts_.begin(); each != counts_.end(); ++each)
            text += QString("%1 %2/%3, ").arg(each.key()).arg(each->first).arg(each->second);
        text += QString("%1 wrong that nobody is told to check\n").arg(Unseen());
        return (withSamples ? text + wrong_ + "Not told:\n" + unseen_ : text).toStdString();
    }
    QString sample;

private:
    QMap<QString, std::pair<int, int>> counts_;
    int right_ = 0, all_ = 0;
    QString wrong_, unseen_;
};

void compare(Score& score, const Sample& sample, const ReadResumeText& read) {
    score.sample = sample.number + ' ' + sample.kind;
    const ReadPerson& person = read.person;
    // Each sample needs a T line with nine parts in the order of the table below, even if some are
    // empty.
    const QStringList wanted = sample.facts("T")[0].split('|');
    const std::pair<const char*, QString> fields[] = {{"first name", person.firstName},
                                                      {"last name", person.lastName},
                                                      {"street", person.street},
                                                      {"unit", person.unit},
                                                      {"town", person.town},
                                                      {"state", person.state},
                                                      {"ZIP", person.postalCode},
                                                      {"telephone", person.telephone},
                                                      {"e-mail", person.email}};
    for (int i = 0; i < 9; ++i) {
        score.Compare(fields[i].first, wanted[i], fields[i].second);
        // The first two fields go by the doubt about the name, the next five by the address, the
        // eighth by the telephone. There is no such flag for the e-mail, so a wrong one counts as
        // untold.
        score.Judge(fields[i].first,
                    i < 2   ? person.sureName
                    : i < 7 ? person.sureAddress
                            : i > 7 || person.sureTelephone,
                    same(wanted[i], fields[i].second));
    }

    // Those that say most about it are compared; what is left was never there.
    QList<ReadJob> jobs = read.jobs;
    for (const QString& line : sample.facts("J")) {
        const QStringList job = line.split('|');
        // Employer and title weigh 2 each and the start 1, so a job with the right employer beats
        // one that merely began at the same time.
        const auto points = [&](const ReadJob& one) {
            return 2 * same(job[0], one.employer) + 2 * same(job[1], one.title) + one.start.startsWith(job[2].section('~', -1));
        };
        const auto best = std::max_element(jobs.begin(), jobs.end(), [&](const auto& a, const auto& b) { return points(a) < points(b); });
        // The end "none" marks that no job scored a point. It keeps the next line from erasing at
        // the end of the list, and it makes the fields of a missed job count as wrong.
        const ReadJob one = best != jobs.end() && points(*best) > 0 ? *best : ReadJob{{}, {}, {}, "none", {}, false};
        if (one.end != "none") jobs.erase(best);
        // Compares no finer than the sample states: for a wanted "2015" just the first four
        // characters of the found date matter.
        const auto asExact = [](const QString& date, const QString& found) { return found.left(date.section('~', -1).size()); };
        score.Compare("employer", job[0], one.employer);
        score.Compare("title", job[1], one.title);
        score.Compare("start", job[2], asExact(job[2], one.start));
        score.Compare("end", job[3], one.end.isEmpty() ? "now" : asExact(job[3], one.end));
        score.Judge("employer " + job[0], one.sure, same(job[0], one.employer) && same(job[1], one.title));
    }
    // Jobs left over were invented. The added blank keeps one without an employer from being
    // skipped as two empty values.
    for (const ReadJob& job : std::as_const(jobs)) score.Compare("employer", {}, job.employer + ' ');

    QList<ReadSchool> schools = read.schools;
    for (const QString& line : sample.facts("E")) {
        const QStringList school = line.split('|');
        const auto found = std::find_if(schools.begin(), schools.end(), [&](const auto& one) { return same(school[0], one.name); });
        // Taking the school out of the list keeps a second line from matching it again and leaves
        // the invented ones for the loop below.
        const ReadSchool one = found != schools.end() ? schools.takeAt(found - schools.begin()) : ReadSchool{};
        score.Compare("school", school[0], one.name);
        score.Compare("its year", school[1], one.date.left(4));
    }
    for (const ReadSchool& school : std::as_const(schools)) score.Compare("school", {}, school.name);

    const auto codeOf = [](const QString& skill) { // two keywords may mean the same
        return db1.ExecuteCommand("SELECT SkillCode FROM IO_CodeKeyword WHERE Keyword = " + QuotedStr(skill));
    };
    // A sample without an S line gives an empty text here, and so no skills to compare.
    for (const QString& skill : sample.facts("S").value(0).split(", ", Qt::SkipEmptyParts)) {
        const QString code = codeOf(skill);
        // A read skill counts if it contains the wanted one or shares its code. An empty code
        // proves nothing, as two unknown words would both have it. Skills read beyond the wanted
        // ones cost nothing.
        const bool isFound = std::any_of(read.skills.begin(), read.skills.end(), [&](const QString& one) {
            return one.contains(skill, Qt::CaseInsensitive) || (!code.isEmpty() && codeOf(one) == code);
        });
        score.Compare("skill", skill, isFound ? skill : QString());
    }
}

} // namespace

// The even ones were kept aside while the reader was written. Those of strangers are read as the last eleven were at
// first sight, kinds that it had never seen: 85 of 100 fields rightly; the ten before them 95.
TEST(ResumeDocuments, AreReadAsPeopleWriteThem) {
    const Session session;
    const ResumeWords words = OfficeResumeWords();
    const QList<Sample> all = samples();
    // Notices a sample that got lost in the splitting. It must be raised when samples are added.
    ASSERT_EQ(all.size(), 81);
    const QTemporaryDir folder;
    const std::vector<Conversion> documents = readRichTextFiles(filesOf(all, folder));
    Score halves[2];
    for (qsizetype i = 0; i < all.size(); ++i) {
        ASSERT_TRUE(documents[i]) << documents[i].error.toStdString();
        compare(halves[i % 2], all[i], ParseResumeDocument(documents[i].content, words));
    }
    // On failure the whole list of wrong and untold fields is printed, which is where to start
    // looking.
    EXPECT_GE(halves[0].Percent(), 97) << halves[0].Text(true);
    EXPECT_GE(halves[1].Percent(), 97) << halves[1].Text(true);
}
