#pragma once

#include "screens/history/mailed_to.h"
#include "screens/history/record_links.h"

#include <QDate>

// An entry that is added to the history of its records. What isn't given is left empty, but for the user, the moment
// and the automatic planning.
//
//     NewEntry entry{.comment = "Assignment converted to Career Order.", .event = "GC", .method = "W", .mood = "A"};
//     entry.links[TQORContext::Assignment] = assignment;
//     entry.Insert();
struct NewEntry {
    struct HealthCare {
        QString reason;
        QDate date;
        QString taxGroup;
    };

    RecordLinks links;
    QString planner; // the item of the calendar that is done with it
    QString subject, comment, event, method;
    QString user; // who acted; else who is logged in
    QString mood;
    QString autoPlanning = "NO"; // "YES": the contact has been looked after
    QString classification;      // of a sales call
    QDateTime when = QDateTime::currentDateTime();
    bool isPayrollRelated = false;
    MailedTo mailed = {}; // who has got it
    HealthCare healthCare = {};

    QString Insert() const; // its key
};

void KeepMailed(const QString& historyID, const MailedTo& mailed); // who got it once it was stored

// How long somebody worked on it, where the office wants to know.
void KeepEntryDuration(const QString& historyID, const QDateTime& opened, const QDateTime& saved);
