#pragma once

#include <QStringList>

// A search for words in résumés, biographies and history entries. Each user has his recent ones, and a library of
// those that he has named.
struct TextSearch {
    QString key;           // of the recent search
    QString library;       // its entry there; empty: it has none
    QString words;         // as typed
    QString condition;     // the same for the server
    QString places;        // "/ACTRES//BIO//STATUS='1'/"
    bool advanced = false; // the words are a condition already, or one phrase
    bool freeText = false; // any of the words, in any form

    bool Looks(const char* place) const { return places.contains(QLatin1String(place)); }
    bool FindsEntries() const { return Looks("/COM/"); } // else only people
};

TextSearch GetZentraSearchCriteria(const QString& key);
TextSearch GetCriteriaFromLibrary(const QString& library);

// Among the user's recent ones. Empty when nothing can be searched for; he knows why.
QString AddUpdateRecentSearch(const TextSearch& search);
bool ExecuteSearch(const QString& key); // false: it can't be run as it is, and he knows why
void DeleteSearchCriteria(const QString& key);
void AdjustRecentSearches(); // only the latest stay

// With a description it becomes a new entry, else its own entry changes.
QString AddUpdateSearchLibrary(const TextSearch& search, const QString& description = {});
