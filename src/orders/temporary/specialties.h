#pragma once

#include "controls/dialogs/code_pickers.h"
#include "controls/form/form_part.h"

// The specialties that an order asks for, "AB/CD", with the years of experience in each.
class Specialties : public FormPart {
public:
    explicit Specialties(FormFields& form);

    void Loaded(const QString& key) override;
    bool Changed() const override;
    bool Refuses() override;
    void Store(const QString& key) override;
    void Stored(bool added) override;

private:
    void readYears();

    TQORxEdit& codes_;
    QString order_, stored_;
    std::optional<SpecialtyYears> years_; // once they are needed
    bool yearsChanged_ = false;
};
