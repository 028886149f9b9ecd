#pragma once

#include "letters/resumes/parser/words.h"

#include <QList>

// Reads a resume, as a careful person would who doesn't know its writer: what isn't clear stays empty.

struct ReadJob {
    QString employer, title, start, end, description; // 2004-05; no end: he still works there
    bool sure = false;
};

struct ReadSchool {
    QString name, date, field;
    bool sure = false;
};

struct ReadPerson {
    QString firstName, lastName, street, unit, town, state, postalCode, telephone, email;
    bool isCell = false;                                               // his telephone
    bool sureName = false, sureAddress = false, sureTelephone = false; // else somebody should look
};

struct ReadResumeText {
    ReadPerson person;
    QList<ReadJob> jobs; // the latest first
    QList<ReadSchool> schools;
    QStringList skills; // keywords of the office, then other short items that he lists himself
};

ReadResumeText ParseResume(const QByteArray& richText, const ResumeWords& words); // its looks tell much
