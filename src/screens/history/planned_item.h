#pragma once

#include "screens/history/mailed_to.h"
#include "screens/history/record_links.h"

#include <QDateTime>
#include <optional>

// A task or an appointment of the calendar.
struct PlannedItem {
    RecordLinks links;
    QString subject, comment, event;
    QString user;        // empty: stays as it is
    QDateTime suggested; // when a task is to be done
    QDateTime actual;    // when an appointment begins; a task has none
    int minutes = 0;     // of an appointment
    QDateTime alarm;     // null without one
    bool isCompleted = false;
    MailedTo mailed = {}; // who shall hear of it
};

std::optional<PlannedItem> ReadPlannedItem(const QString& planner);
QString InsertPlannedItem(const PlannedItem& item); // its key
void ChangePlannedItem(const QString& planner, const PlannedItem& item);
void CompletePlannedItem(const QString& planner); // without an entry in anybody's history
