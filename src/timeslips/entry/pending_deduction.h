#pragma once

#include <QString>

struct PendingDeduction {
    QString employee;
    int batch = 0;
    QString weekEnding;
    QString row; // empty: a new one
};
bool EditPendingDeduction(const PendingDeduction& deduction); // false: given up

// False when the batch has been paid, which would never take them; the user knows.
bool ChangeDeductions(int batch, const QString& statement);
