#include "letters/resumes/parser/findings.h"

static ReadResumeText readLines(const QList<ResumeLine>& lines, const ResumeWords& words) {
    ReadResumeText read;
    read.person = FindPerson(lines, words);
    read.jobs = FindJobs(lines, words, read.person.town);
    read.schools = FindSchools(lines, words, read.jobs);
    QStringList names{(read.person.firstName + ' ' + read.person.lastName).trimmed(), read.person.town};
    for (const ReadJob& job : std::as_const(read.jobs)) names.append(job.employer);
    read.skills = FindSkills(lines, words, names);
    return read;
}

ReadResumeText ParseResumeDocument(const QByteArray& richText, const ResumeWords& words) {
    return readLines(ResumeLines(DocumentLines(richText), words), words);
}
ReadResumeText ParseResume(const QString& text, const ResumeWords& words) {
    return readLines(ResumeLines(DocumentLines(text), words), words);
}
