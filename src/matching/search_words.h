#pragma once

#include <QString>
#include <QStringList>

// What people type to find words in résumés and notes, as the server's full-text search takes it.

// All of these words: '+tax -audit "cost accountant"'. Empty when only words are left that the search ignores.
QString ExtractFromPrettySearch(const QString& typed);

// With AND, OR, NOT, NEAR or quotes it is a condition already, else one phrase.
QString CheckAdvancedBooleanSearch(const QString& typed);

// What is marked in the texts that were found. Phrases stay whole; signs before a word belong to the search, those
// behind it to the word: "C++".
QStringList KeyWordsOf(const QString& words);

// The server's number of what went wrong with the last search; 0: nothing. Some servers only mention it.
int SearchError();
QString WhySearchFailed(int error); // for its user
