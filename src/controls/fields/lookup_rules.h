#pragma once

#include <QElapsedTimer>
#include <QHash>
#include <QString>
#include <QStringList>

enum TQORIOTable { ioNone, ioCode, ioDescription, ioCodeDescription, ioFilingStatusDescription };

// What a field looks its value up in. A few lookups are narrowed by a second key.
struct Lookup {
    QString table;
    TQORIOTable type = ioCodeDescription;
    QString keyType;
    bool ignoreSecurity = false; // also the branches and groups that the user may not see
};

struct LookupList {
    QStringList texts; // as shown: "TX - Texas"
    QStringList codes; // as stored
    int defaultIndex = -1;
    QString longest;            // of the texts: a field that offers them should have room for it
    QHash<QString, int> byCode; // in capitals
    QElapsedTimer age;

    void add(const QString& code, const QString& text);
    int indexOfCode(const QString& code) const { return byCode.value(code.trimmed().toUpper(), -1); }
};

// Where each lookup's values come from is told once, in lookup_rules.cpp, for lists, stored values and defaults
// alike. A list is read once; whoever enters a field later than this reads its list anew, as colleagues add codes.
inline int lookupSeconds = 60;
void renewLookup(const Lookup& lookup);
const LookupList& lookupItems(const Lookup& lookup);
QString lookupQuestion(const Lookup& lookup); // that its list will be read with; empty once it is here
QString lookupText(const Lookup& lookup,
                   const QString& code);       // also of a code that is no longer offered; may be empty
QStringList knownLookups();                    // those with a rule of their own
QString lookupSource(const QString& table);    // the table that its codes stand in
void forgetLookups(const QString& table = {}); // after its codes were edited; all of them after another login

// The master records that key edits name.
struct KeyRule {
    const char* name;           // as fields name the lookup
    const char* context;        // for the message about a branch that the user may not see
    const char* table;          // whose rows the branch security is asked about; empty: the name
    const char *called, *asked; // in messages, and where one is to be entered
    const char* from;           // the description of the record whose key is %1, quoted
};
const KeyRule* keyRule(const QString& lookupTable); // null for a table without one
