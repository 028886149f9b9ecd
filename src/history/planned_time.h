#pragma once

#include "screens/history/appointment_time.h"

class TQORCombo;
class TQORDateTime;
struct PlannedItem;

// When something is planned for: a task has a beginning only, an appointment an end, which moves along, and an alarm.
class PlannedTime {
public:
    PlannedTime(TQORDateTime& start, TQORDateTime& end, TQORCombo& alarm);

    void Load(const PlannedItem& item);
    void SetAppointment(bool isAppointment);
    void Store(PlannedItem& item) const;

private:
    void moveEnd();
    void remember();

    TQORDateTime &start_, &end_;
    TQORCombo& alarm_;
    bool isAppointment_ = false;
    AppointmentTime stored_{};        // of several days, as another calendar may have them: stays until the time is changed
    QDateTime shownStart_, shownEnd_; // for it
    int lead_ = 0;                    // of an alarm that the list doesn't offer, and shows as its last one
    QDateTime oldStart_, oldEnd_;     // as they were before the beginning was changed
};
