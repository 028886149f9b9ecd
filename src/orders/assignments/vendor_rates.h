#pragma once

#include "controls/form/form_part.h"

class QGroupBox;
class TQORxEditKey;

// Some people work for an affiliated vendor, who is paid in their place.
class VendorRates : public FormPart {
public:
    struct Names { // of the fields; their columns are the same everywhere
        const char *regular, *overtime;
    };
    VendorRates(FormFields& form, const Names& names);

    QGroupBox& group;
    TQORxEditKey& vendor;
    bool HasVendor() const;
    std::function<void()> OnVendor; // another one, or none
};
