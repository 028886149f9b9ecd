#pragma once

#include "timeslips/batch.h"
#include "timeslips/entry/slip_lines.h"

#include <QDate>

// What stands above the lines of a slip.
struct SlipHead {
    int batch = 0;
    bool isCareer = false;
    QString about; // the assignment, or the order of a placement
    QString document;
    QDate weekEnding, startDate;
    int days = 0, weeks = 0;
    bool hasOwnFee = false; // somebody told the health care fee himself: it doesn't follow the hours
};

// Writes the lines that are used and those that were stored before. Goes into the caller's transaction. Reopens the batch
// on the way where its status is asked for.
int StoreSlip(int slip, const SlipHead& head, const SlipLines& lines, BatchStatus* before); // slip: -1 for a new one
