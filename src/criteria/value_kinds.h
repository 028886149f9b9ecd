#pragma once

#include <QString>
#include <QStringList>

class TQORPanel;

// What is asked of one value: "Skill_ID", "LIKE", "E02".
struct Asked {
    QString column, condition, value;
};

// A kind of value that searches can ask for. Each is a row of a table in value_kinds.cpp.
struct ValueKind {
    enum Box : char { Text, Words, Codes, Key, Whole, Decimal, Money, Percent, Date, Time, YesNo, Days };

    const char* name;             // "SKILLCODE", in the catalogues of columns
    QString (*sql)(const Asked&); // the condition that finds it; null: only the server can judge it
    const char* conditions;       // that it knows besides a range: "LIKE|="
    Box box;                      // that it is typed into

    // Keys that are looked up
    const char* codes = ""; // "skill": such a code finds those that begin with it, too
    const char* keyOf = "";
    void (*lookUp)(TQORPanel& key) = nullptr;
    const char* invalid = "";

    QString ConditionText(const QString& condition) const; // "Greater Than"
    QStringList Conditions(bool ranges) const;             // as a list offers them: "> - Greater Than"
    QString ValueText(const QString& value,
                      const QString& codeTable) const; // "CHI - Chicago"; a range: "10 (AND) 20"
};
const ValueKind& KindOf(const QString& name); // an unknown one raises
bool IsCondition(const QString& text);        // nothing else gets into a statement

// "10@20" is a range.
struct ValueRange {
    QString first, second;
};
ValueRange ParseDataValue(const QString& value);
