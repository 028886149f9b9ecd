#pragma once

#include "controls/dialogs/code_pickers.h"
#include "controls/form/form_part.h"

#include <optional>

// An employee's service areas and specialties: one text of codes, "CL/WH", in his master, and a row for each code. A
// code that nobody knows takes the whole save back.
class ServiceCodes : public FormPart {
public:
    explicit ServiceCodes(FormFields& form);

    TQORxEdit &pdeServiceArea, &pdeSpecialty;
    QString specialtyRefusal; // what a screen says about a wrong one in its own words

    void Loaded(const QString& key) override;
    bool Changed() const override;
    void Store(const QString& key) override;
    void Stored(bool added) override;

private:
    void lookUpSpecialty();
    SpecialtyYears& years();

    QString employeeID_;          // empty: a new one
    QString areas_, specialties_; // as they were read
    std::optional<SpecialtyYears> years_;
};
