#pragma once

#include "history/record_links.h"

#include <QDateTime>

// An entry that is added to the history of its records.
struct NewEntry {
    RecordLinks links;
    QString planner; // the item of the calendar that is done with it
    QString subject, comment, event, method, user, mood, autoPlanning, classification;
    QDateTime when;
    bool isPayrollRelated = false;

    QString Insert() const; // its key
};
