#pragma once

#include "controls/form/form_part.h"

#include <functional>

class QLabel;
class RecordSummary;
class TQORxEditKey;

// What an order takes over from its division.
struct DivisionTerms {
    QString customer, customerName, name, serviceUser, industry, commissionPlan, billingProfile, stateTax, localTax;
    QString alert, warning;
};

// Whose order it is. The division can be changed, but its customer only after a question, and never once the
// time-sheet service knows the order.
class OrderDivision : public FormPart {
public:
    OrderDivision(FormFields& form, RecordSummary& address, std::function<bool()> customerIsFixed = {});

    TQORxEditKey& id;
    const DivisionTerms& Terms() const { return terms_; }
    std::function<void()> OnChanged; // another division was accepted

    void Begin(const QString& divisionID); // a new order for it
    bool ShowAlert() const;                // what must be known before one works for it; false: nothing
    void Loaded(const QString& key) override;
    bool Refuses() override;
    void Stored(bool added) override;

private:
    void lookUp();
    void changed(); // the box has been left
    bool mayGoTo(const DivisionTerms& other) const;
    void accept(const DivisionTerms& terms);

    std::function<bool()> customerIsFixed_;
    RecordSummary& address_;
    QString accepted_;
    bool moves_ = false; // with this save
    DivisionTerms terms_;
};
