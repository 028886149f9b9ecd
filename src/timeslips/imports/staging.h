#pragma once

#include <QString>
#include <QStringList>

#include <functional>
#include <vector>

// A line of a file that has been found good, on its way into a batch. Rates are texts of numbers; empty: none of its
// own.
struct StagedLine {
    QString assignment, payCode, units, weekEnding, status, payRate, billRate, reference;
    QStringList fields; // all that is known of it, kept beside it by their numbers
};

// Makes batches of the lines, in one transaction that other workstations wait for. A line that the server refuses
// leaves nothing behind, the others go on. Gives how many were taken.
int ImportLines(const std::vector<StagedLine>& lines, const QString& batchName);
