#pragma once

#include <QStringList>

struct PendingDeduction {
    QString employee;
    int batch = 0;
    QString weekEnding;
    QString row; // empty: a new one
};
bool EditPendingDeduction(const PendingDeduction& deduction); // false: given up

// A new one has no row; without values it goes. False when the batch has been paid, which would never take it; the user knows.
bool ChangeDeduction(int batch, const QString& row, const QStringList& values = {});
