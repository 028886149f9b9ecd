#pragma once

#include "controls/form/form_part.h"
#include "terms/requests.h"

#include <functional>

class QGroupBox;
class QPushButton;
class TQORHoverLabel;
class TQORLabel;

// On which of its order's single days an assignment works, and the way to their calendar.
class WorkingDays : public FormPart {
public:
    // `whichDays` says what the calendar opens; without an order nothing is opened. `in`: a group that it goes on.
    WorkingDays(FormFields& form, std::function<ScheduleDays()> whichDays, QGroupBox* in = nullptr);

    QGroupBox& group;
    QPushButton& open;
    void Show(const QString& assignmentID, const QString& employeeID);
    void TakeAgain() { // before a save: colleagues may have cleared some since they were chosen
        if (wereChosen_) OnPlanned();
    }
    bool HasDays() const { return firstShift.isValid(); }
    QDateTime firstShift, lastShift;
    std::function<void()> OnPlanned; // the calendar was closed

private:
    void openCalendar();
    void Stored(bool) override { wereChosen_ = false; }

    const std::function<ScheduleDays()> whichDays_;
    QString assignment_;
    bool wereChosen_ = false; // since the last save
    TQORLabel &first_, &last_;
    TQORHoverLabel& all_;
};
