#pragma once

#include "controls/form/form_part.h"
#include "orders/career/conversion.h"

class TQORCombo;
class TQORRadioButton;
class TQORxMemo;

// Whether temporary work ends, and then why.
class EndingChoice : public FormPart {
public:
    EndingChoice(FormFields& form, const char* question, const char* reasons); // the code table
    WorkToConvert::Ending Chosen() const;

private:
    void chosen();

    TQORRadioButton &yes_, &no_;
    TQORCombo& reason_;
    TQORxMemo& comment_;
};
