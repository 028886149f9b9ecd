#pragma once

#include "controls/form/form_part.h"
#include "orders/career/salary_offer.h"

class LateLabel;

// The share of the salary that the agency gets for finding somebody, what that comes to, and which fee schedule the
// customer has agreed to.
class PlacementFee : public FormPart {
public:
    struct Given {
        std::function<QString()> order, division;
        const SalaryOffer& salary;
    };
    PlacementFee(FormFields& form, Given given);

    TQORNumEdit& percent;
    void Show();         // the salary has changed
    void ShowSchedule(); // it belongs to another division

    void Loaded(const QString&) override;

private:
    void describeSchedule() const;

    Given given_;
    TQORLabel& income_;
    LateLabel& schedule_;
};
