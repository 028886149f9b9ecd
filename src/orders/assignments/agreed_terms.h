#pragma once

#include "controls/form/form_part.h"

#include <array>

class QGroupBox;
class TQORCombo;
class TQORNumEdit;
class TQORxEdit;

// What an assignment takes over from its order. Both the offer and the stored assignment have these parts.

class TaxesAndCommission : public FormPart {
public:
    explicit TaxesAndCommission(FormFields& form);
    QGroupBox& group;
    TQORCombo &state, &local, &user, &plan, &owner;
};

class FeesAndInvoice : public FormPart {
public:
    explicit FeesAndInvoice(FormFields& form);
    void Demand(const QString& orderID); // what the customer wants to read on each invoice

    QGroupBox& group;
    TQORNumEdit &hire, &career;
    std::array<TQORxEdit*, 3> invoice;
};
