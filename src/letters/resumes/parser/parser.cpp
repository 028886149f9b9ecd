/*
 * Turns a resume into its person, jobs, schools and skills. The text is cut to length and split
 * into lines, then searched in an order that matters: the town goes to the jobs, the jobs to the
 * schools, and name, town and employers to the skills.
 */
#include "letters/resumes/parser/findings.h"

// Some thirty pages. What follows is no resume any more, and each line is compared with many others.
static QList<DocumentLine> firstPages(QList<DocumentLine> document) {
    qsizetype room = 60'000;
    for (qsizetype i = 0; i < document.size(); ++i) {
        document[i].text.truncate(room);
        // Even an empty line costs 20, so at most 3000 lines remain.
        room -= document[i].text.size() + 20;
        if (room <= 0) document.resize(i + 1);
    }
    return document;
}

ReadResumeText ParseResume(const QByteArray& richText, const ResumeWords& words) {
    const QList<ResumeLine> lines = ResumeLines(firstPages(DocumentLines(richText)), words);
    ReadResumeText read;
    read.person = FindPerson(lines, words);
    read.jobs = FindJobs(lines, words, read.person.town);
    read.schools = FindSchools(lines, words, read.jobs);
    QStringList names{(read.person.firstName + ' ' + read.person.lastName).trimmed(), read.person.town};
    for (const ReadJob& job : std::as_const(read.jobs)) names.append(job.employer);
    read.skills = FindSkills(lines, words, names);
    return read;
}
