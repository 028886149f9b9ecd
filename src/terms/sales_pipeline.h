#pragma once

#include "controls/form/form_part.h"

class ResultSet;
class TQORCombo;
class TQORNumEdit;

// The stage that a sale has reached, and how probable it is. Each stage allows a range.
class SalesPipeline : public FormPart {
public:
    explicit SalesPipeline(FormFields& form);
    void Loaded(const QString& key) override; // a new record begins at the usual stage
    bool Refuses() override;

private:
    ResultSet allowed() const; // from and to, in percent

    TQORCombo& stage_;
    TQORNumEdit& probability_;
    bool isNew_ = true;
};
