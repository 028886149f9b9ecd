#pragma once

#include "controls/form/form_part.h"

class TQORxEditKey;

// Which industry and occupation an order is for.
class JobCodes : public FormPart {
public:
    explicit JobCodes(FormFields& form);

    TQORxEditKey &industry, &dot;
};
