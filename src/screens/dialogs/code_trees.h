#pragma once

#include "core/shown_codes.h"

#include <QStringList>
#include <optional>

class TQORGridSQL;
class TQORPanel;

// Codes that stand in a tree: a window shows it, finds texts in it and returns the code that is picked. The trees are
// files of the workstation, written when it synchronises.
enum class CodeTree { DOT, Skill, Industry, SOC, Credential, AssignmentRequirement };

// Begins at `initial`. Nothing when the user picks none, or when the file is missing: he has been told then.
std::optional<Code> PickFromTree(CodeTree tree, const QString& initial = {});

// The same window for a list out of the database. Its first column holds the codes, the second one describes them.
struct FlatCodes {
    QString caption;
    QStringList headings;
    QList<QStringList> rows;
};
std::optional<Code> PickFromList(const FlatCodes& list, const QString& initial);

// The window stays open, and each skill that is picked becomes a row ("Skill ID", "Skill Description") of the grid.
void PickSkills(TQORGridSQL& grid);

// What record screens do at the lookup button of a code.
void LookUpCode(CodeTree tree, TQORPanel& code);
