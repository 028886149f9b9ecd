#pragma once

#include "controls/form/form_part.h"

#include <vector>

class QGroupBox;
class TQORLabel;
struct OrderSchedule;

// What an order's single days come to, where it has some.
class ScheduledDays : public FormPart {
public:
    enum What { InShort, WithPlaces };
    ScheduledDays(FormFields& form, What what);

    QGroupBox& group;
    void Show(const OrderSchedule& schedule);

private:
    TQORLabel &start_, &last_, &needed_, &nextOpen_;
    TQORLabel *open_ = nullptr, *assigned_ = nullptr;
};
