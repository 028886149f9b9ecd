#pragma once

#include <QString>

// What people type to find words in résumés and notes, as the server's full-text search takes it.

// All of these words: '+tax -audit "cost accountant"'. Empty when only words are left that the search ignores.
QString ExtractFromPrettySearch(const QString& typed);

// With AND, OR, NOT, NEAR or quotes it is a condition already, else one phrase.
QString CheckAdvancedBooleanSearch(const QString& typed);

bool IsSearchOperator(const QString& word); // AND, OR, ...
