#pragma once

#include "screens/history/record_links.h"

#include <QStringList>
#include <functional>

// What the entry editor is opened for.
struct EntryWork {
    enum class Job { History, Agenda, ScheduleAppointment, OpenAppointment, RescheduleTask };

    Job job = Job::History;
    QString history;      // the entry that is changed
    QString planner;      // the item that is done, moved or changed
    QStringList alsoDone; // further items that are done with it
    RecordLinks links;
    bool callReport = false;
    bool appointment = false;
    bool careerStep = false;  // that leads a candidate to a career order
    QString event;            // which one, unless he chooses
    QString subject, comment; // to begin with
    std::function<void(const QString&)> told;

    bool isPlanned() const { return job != Job::History; }
    const char* screen() const;
    QString key() const;
};

void ShowEntryEditor(const EntryWork& work);
