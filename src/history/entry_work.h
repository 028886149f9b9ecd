#pragma once

#include "screens/history/record_links.h"

#include <QStringList>
#include <QTemporaryDir>
#include <functional>
#include <memory>
#include <optional>

// What the editors of entries and calendar items are opened for.
struct EntryWork {
    enum class Job { History, Agenda, ScheduleAppointment, OpenAppointment, RescheduleTask };

    // Résumés that go out with an entry. It says so only once they have been sent.
    struct Resumes {
        QStringList employees;
        QString order, contact;                // none, if one employee's was sent without an order
        bool byMail = true;                    // else by fax, which was done before
        QString file;                          // that is mailed, and stays with the entry
        QStringList apart;                     // mailed in its place: one for each candidate
        QString text;                          // of the candidates' own entries
        std::shared_ptr<QTemporaryDir> folder; // that holds them meanwhile
    };

    Job job = Job::History;
    QString history;      // the entry that is changed
    QString planner;      // the item that is done, moved or changed
    QStringList alsoDone; // further items that are done with it
    RecordLinks links;
    QList<RecordLinks> records; // one for each of them, in place of the links
    bool callReport = false;
    bool appointment = false;
    bool careerStep = false;  // that leads a candidate to a career order
    QString event;            // proposed; that of a career step stays
    QString subject, comment; // to begin with
    QString mailTo;           // an address that shall get it
    std::function<void(const QString&)> told;
    std::optional<Resumes> resumes;

    bool isPlanned() const { return job != Job::History; }
    const char* screen() const;
    QString key() const;
};

void ShowEntryEditor(const EntryWork& work); // for an entry or for a calendar item
