#pragma once

#include "controls/form/form_part.h"

class TQORPanel;
class TQORxEditKey;

// A contact of the order's division who has a part in it, and a comment.
//     ContactBox report{*this, {"Report ID", "StartContactKey", "StartComment"}, division.id, &caller};
class ContactBox : public FormPart {
public:
    struct Names {
        const char *caption, *key, *comment;
    };
    // On a new order the box proposes the usual one when somebody goes there.
    ContactBox(FormFields& form, const Names& names, const TQORPanel& division, const ContactBox* usual = nullptr);

    TQORxEditKey& key;
    void Loaded(const QString& key) override;

private:
    bool isNew_ = false;
};
