#include "letters/resumes/parser/findings.h"

ReadResumeText ParseResume(const QString& text, const ResumeWords& words) {
    const QList<ResumeLine> lines = ResumeLines(text, words);
    ReadResumeText read;
    read.person = FindPerson(lines, words);
    read.jobs = FindJobs(lines, words, read.person.town);
    read.schools = FindSchools(lines, words, read.jobs);
    QStringList names{read.person.firstName + ' ' + read.person.lastName, read.person.town};
    for (const ReadJob& job : std::as_const(read.jobs)) names.append(job.employer);
    read.skills = FindSkills(lines, words, names);
    return read;
}
