#pragma once

#include "controls/form/form_part.h"

class TQORNumEdit;
class TQORRadioButton;
class TQORxEdit;

// What a customer pays for his workers' health care: an amount for each hour, or a percentage. Few users may change
// it.
class HealthCareFee : public FormPart {
public:
    explicit HealthCareFee(FormFields& form);
    void TakeFrom(const QString& billingProfile); // as agreed there
    void Loaded(const QString& key) override;

private:
    void pick(const char* kind);
    void show();

    TQORRadioButton &isAmount_, &isPercent_;
    TQORNumEdit& amount_;
    TQORxEdit& kind_; // A or P
};
