/*
 * Each function reads one kind of finding from the same lines and words; FindSchools takes the
 * jobs, so FindJobs has to run before it.
 */
#pragma once

#include "letters/resumes/parser/lines.h"
#include "letters/resumes/parser/parser.h"

ReadPerson FindPerson(const QList<ResumeLine>& lines, const ResumeWords& words);
QList<ReadJob> FindJobs(const QList<ResumeLine>& lines, const ResumeWords& words, const QString& town);
QList<ReadSchool> FindSchools(const QList<ResumeLine>& lines, const ResumeWords& words, const QList<ReadJob>& jobs);
QStringList FindSkills(const QList<ResumeLine>& lines, const ResumeWords& words, const QStringList& names); // not in those names
