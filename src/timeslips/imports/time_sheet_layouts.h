#pragma once

#include <QList>
#include <QString>
#include <QStringList>

// How one customer's time sheets are read: a part of layouts.tsv.
struct TimeSheetLayout {
    struct Header {
        QString text;
        int row = 0;
        bool isBeginning = false; // of the cell
        bool Matches(const QString& cell) const;
    };
    struct Step {
        enum Kind { Skip, Set, FindOne, FindFirst, Missing, Line, Always, Split } kind;
        QString name, value, pay, bill;
    };
    enum Mode {
        Merge, // what can't be read is 0, equal lines add up
        Lines, // what can't be read stops the file, each line stands alone
        Copy   // nothing is looked at
    } mode = Merge;

    QString name, kind; // "Excel", "CSV", "tab text"
    int headerFields = 10, lineFields = 10;
    QList<Header> headers;
    QStringList sheets; // empty: the one that was open
    int firstRow = 0;
    QString lastRow; // "before ...", "last ...", "before last ..."; empty: to the end
    QList<Step> steps;
};

const QList<TimeSheetLayout>& TimeSheetLayouts(); // in the order in which they are tried
QString AssignmentCondition(const QString& name); // SQL, in which ? is the value
