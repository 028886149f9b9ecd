#pragma once

#include "controls/form/form_part.h"

class TQORCheckbox;
class TQORLabel;
class TQORNumEdit;
class TQORxDate;
class TQORxEdit;

// The invoice for a placement. The order says when, how much and that it may be billed; the back office bills it and
// tells the invoice's number.
class PlacementInvoice : public FormPart {
public:
    explicit PlacementInvoice(FormFields& form);

    void Show(bool placed);         // whether there is anything to bill
    void AllowApproval(bool allow); // not while a conversion still places him
    void Clear();                   // another order's invoice

private:
    void approvalClicked();
    void enable();

    TQORxDate& date_;
    TQORxEdit& reference_;
    TQORNumEdit& amount_;
    TQORCheckbox& approved_;
    TQORLabel& state_;
    TQORxDate& requested_; // by the back office
    TQORxEdit& number_;
    bool placed_ = false;
};
