#pragma once

#include "controls/form/form_part.h"
#include "core/money.h"

#include <functional>

class TQORLabel;
class TQORNumEdit;

// What somebody may earn in a year: the upper end of the range, unless none was agreed, and what comes on top.
Currency TotalCompensation(Currency lower, Currency upper, Currency additional);
Currency ExpectedFee(Currency compensation, Currency percent);

// What a career order offers.
class SalaryOffer : public FormPart {
public:
    explicit SalaryOffer(FormFields& form);

    Currency Total() const;
    std::function<void()> OnChanged;

    void Loaded(const QString&) override { show(); }

private:
    TQORNumEdit& amount(const char* name, const char* caption, const char* column);
    void show();

    TQORNumEdit &lower_, &upper_, &additional_;
    TQORLabel& total_;
};
