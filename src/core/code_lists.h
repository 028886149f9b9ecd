#pragma once

#include "core/shown_codes.h"

#include <QStringList>

#include <vector>

struct CodeList {
    std::vector<Code> codes;
    QString defaultCode; // empty: there is none

    const Code* Find(const QString& code) const; // whatever the letter case; nullptr when unknown
    QString Description(const QString& code) const;
};

// The code tables as the workstation keeps them in IOCODES.INI; an unknown table is an empty list.
const CodeList& IOS(const QString& tableName);

// Reads that file's lines: [TABLE], then DEFAULT= and an entry, then entries "CODE=00001 Description".
void ReadCodeLists(const QStringList& lines);
bool ReadCodeFile(const QString& fileName); // false when it cannot be read; the lists then stay as they were
