#pragma once

#include "screens/history/record_links.h"

#include <QDate>

// An entry that is added to the history of its records. What isn't given is left empty, but for the user, the moment
// and the automatic planning.
//
//     NewEntry entry{.comment = "Assignment converted to Career Order.", .event = "GC", .method = "W", .mood = "A"};
//     entry.links[TQORContext::Assignment] = assignment;
//     entry.Insert();
struct NewEntry {
    struct Mailed { // to whom it was sent
        bool employee = false, contact = false, customer = false, division = false;
        bool caller = false, reportTo = false, supervisor = false; // the contacts of an order
        QString others;                                            // addresses, with ";" between them
    };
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
    QString autoPlanning = QStringLiteral("NO"); // "YES": the contact has been looked after
    QString classification;                      // of a sales call
    QDateTime when = QDateTime::currentDateTime();
    bool isPayrollRelated = false;
    Mailed mailed = {};
    HealthCare healthCare = {};

    QString Insert() const; // its key
};
