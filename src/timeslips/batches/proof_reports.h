#pragma once

#include <QStringList>

// The two papers of a proof: what the batches will pay and bill, and what was found wrong with them.
struct ProofReports {
    QStringList batches;
    QString about; // "Batch 57"
    bool preview = false;

    void Print(bool isClean) const; // without errors many offices want only the first
};
