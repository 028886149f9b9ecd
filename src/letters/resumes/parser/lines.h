#pragma once

#include "letters/resumes/parser/document.h"
#include "letters/resumes/parser/words.h"

#include <QList>

#include <optional>

// A resume line by line, with one kind of dash, quote and gap (a tab), and what is torn joined again.
struct ResumeLine {
    QString text;
    ResumeSection section = ResumeSection::Head;
    int part = 0; // counts the headings
    bool isBullet = false;
    bool afterBlank = false;
    double size = 0; // of its letters
};

QList<ResumeLine> ResumeLines(const QList<DocumentLine>& document, const ResumeWords& words);

// A period of time in a text, and where it stands. A year alone is its January, a summer its June; no end: until today.
struct Period {
    qsizetype at = -1, length = 0;
    QString start, end;
    explicit operator bool() const { return at >= 0; }
};
Period FindPeriod(const QString& text, qsizetype from = 0);
Period FindLastDate(const QString& text); // its end

// The parts of a line between commas, gaps, bars, dashes and brackets.
QStringList PartsOf(const QString& text);

// Written in capitals, or without any: as one writes a name.
QString AsName(const QString& text);

bool IsCountry(const QString& text); // one of the others

// The code of a state or province that is written either way; empty when it is none.
QString StateCode(const QString& text);
const QString& StatePattern();
const QString& PostalCodePattern(); // "62701", "M5V 2T6"
