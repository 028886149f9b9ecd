#pragma once

#include <QHash>
#include <QSet>
#include <QStringList>

enum class ResumeSection { Head, Contact, Jobs, Schools, Skills, Summary, Aim, Papers, References };

// What the words in a resume mean. Those of the program are there from the start; names and keywords are the office's.
struct ResumeWords {
    ResumeWords();

    QHash<QString, ResumeSection> headings, headingStems; // in small letters, as all words here
    QSet<QString> titles, companies, schools, units, particles, letters, degrees;

    QSet<QString> firstNames, lastNames, streets; // "avenue"
    QStringList keywords;                         // as they are written
};

// How much a list says about a text: 3 when its end is one of the words, 1 when one stands anywhere, 0 otherwise.
int WordsIn(const QString& text, const QSet<QString>& words);

bool NamesSchool(const QString& text, const ResumeWords& words); // wherever it is
