#pragma once

#include "controls/form/form_part.h"

#include <QDateTime>

class TQORDateTime;
class TQORNumEdit;
class TQORxDate;
class TQORxEdit;

// From when to when, how many hours a week, and how many in all: the total follows from the others.
//     ScheduledTime time{*this, {.start = "pdStartDT", .weekly = "pdeschedulehours", ...}};
class ScheduledTime : public FormPart {
public:
    struct Names { // of the fields; their columns are the same everywhere
        const char* start = "pddtStart";
        const char* weekly = "pdnumHours";
        const char* total = "pdnumScheduleHoursTotal";
        const char* comment = "pdeSchedule";
        const char* end = "pdmeEstimateDate";
        const char* endComment = "pdeEstimateComment";
    };
    explicit ScheduledTime(FormFields& form) : ScheduledTime(form, Names{}) {}
    ScheduledTime(FormFields& form, const Names& names);

    TQORDateTime& start;
    TQORxDate& end;
    TQORxEdit& endComment;
    TQORNumEdit &weekly, &total;
    TQORxEdit& comment;

    void UseDays(bool days);                                                    // single days say it instead; comment and total stay
    void TakeDays(const QDateTime& first, const QDateTime& last, double hours); // of the shifts that were just chosen
    void Restart();                                                             // for other dates, which are to come
    void Recalculate(bool asks = true);                                         // the total, when something it depends on has changed
    double JustCalcScheduledHours() const;                                      // for all weeks from start to end; 0 without both days

    void Loaded(const QString& key) override;
    bool Refuses() override;

private:
    struct Basis {
        QDate start, end;
        double weekly = 0;
        bool operator==(const Basis&) const = default;
    };
    Basis basis() const;

    Basis before_;
    bool hasEndYear_ = true; // else the typed end is the first such day after the start
};
