#pragma once

#include "controls/form/form_part.h"

class TQORCheckbox;
class TQORxEdit;

// The kinds of work that an employee wants or an order offers. "Other" needs a word.
class PlacementKinds : public FormPart {
public:
    explicit PlacementKinds(FormFields& form);
    void BecomesCareer(const QString& comment); // it was temporary work before
    void Loaded(const QString& key) override;

private:
    TQORCheckbox &temporary_, &contract_, &toHire_, &career_, &other_;
    TQORxEdit& comment_;
};
