#pragma once

#include "controls/form/form_part.h"

class TQORPanel;
class TQORxEditKey;

// A contact of the order's division who has a part in it.
//     ContactBox report{*this, "Report ID", "StartContactKey", division.id, &caller};
class ContactBox : public FormPart {
public:
    // On a new order the box proposes the usual one when somebody goes there, or the only one that the customer has.
    ContactBox(FormFields& form, const char* caption, const char* column, TQORPanel& division, const ContactBox* usual = nullptr);

    TQORxEditKey& key;
    void FollowDivision(); // the order has another: who belongs to the former one stays there
    void ForgetHidden();   // a copy of the order begins without those who have gone
    void Loaded(const QString& key) override;
    bool Refuses() override;

private:
    QString onlyContact() const;

    const TQORPanel& division_;
    QString former_;
    bool isNew_ = false;
};
