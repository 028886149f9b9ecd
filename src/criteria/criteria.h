#pragma once

#include "criteria/value_kinds.h"

#include <QHash>
#include <QList>
#include <functional>

class LongWork;
class ResultSet;

// What can be searched for, and the temporary table in which it is found. The columns of its catalogue say where the
// values are that a criterion asks for.
struct SearchedRecords {
    const char *catalogue, *captions, *master, *key, *found, *foundColumns;
};
inline constexpr SearchedRecords searchedEmployees{
    "ZMColumn",    "ZMtoLabel",     "EmployeeMaster",
    "Employee_ID", "#ZMDetailTemp", "Employee_ID char(8) COLLATE DATABASE_DEFAULT NOT NULL PRIMARY KEY, PercentMatch int"};
inline constexpr SearchedRecords searchedOrders{
    "OSColumn", "OSToLabel", "OrderMaster", "Order_ID", "#OSResultsTemp", "Order_ID char(8) COLLATE DATABASE_DEFAULT NOT NULL PRIMARY KEY"};

struct SearchColumn {
    int key = 0;
    QString category, label, table, joinedBy, onlyWhere;
    struct Part { // some ask two things of the same row: a skill, and its years
        const ValueKind* kind;
        QString column, codes, codeType;
        bool ranges;
    };
    QList<Part> parts;
};
QList<SearchColumn> ReadSearchColumns(const QString& command); // that gives rows of a catalogue
// Columns go by what this agency calls them on its screens; test scores without a name are left out.
QList<SearchColumn> OfferedColumns(const SearchedRecords& records, const QString& command);

struct Criterion {
    int column = 0;
    int group = 0; // 0: required; of every other group one is enough
    QString condition, value;
};
QStringList PartsOf(const QString& joined, qsizetype parts);                   // of a condition or a value: "LIKE*>="
bool OnlyServerJudges(const SearchColumn& column, const Criterion& criterion); // no statement of ours can ask for it

// Some values are worked out for those that were found so far, before anybody can be judged by them.
struct LateColumn {
    int column = 0;
    std::function<bool()> workOut = {}; // false: the user has stopped it
};

// Finds what meets all required criteria and one of each group; the server does the work. False: the user has stopped
// it. What can't be asked raises.
bool FindRecords(const SearchedRecords& records, const QList<Criterion>& criteria, LongWork& work, const LateColumn& late = {});
