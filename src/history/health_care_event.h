#pragma once

#include "controls/form/form_part.h"
#include "screens/history/new_entry.h"

class QWidget;
class TQORCombo;
class TQORxDate;

// The page that an entry has when its event is about somebody's health coverage.
class HealthCareEvent : public FormPart {
public:
    explicit HealthCareEvent(FormFields& form);

    void ShowFor(const QString& event);
    NewEntry::HealthCare Value() const;

private:
    QWidget& page_;
    TQORxDate& pdehealthcaredate;
    TQORCombo& pdcmbhealthcarereason;
    TQORCombo& pdcmbPRTaxGroupKey;
    QString event_, shown_; // and its kind
};
