#pragma once

#include "screens/places/postal_address.h"

class QGroupBox;
class TQORCheckbox;

// Where an employee lives: mostly where his mail goes, then it isn't asked for.
class Residence : public FormPart {
public:
    Residence(FormFields& form, PostalAddress& mailing);
    PostalAddress& address() { return address_; }

    void Loaded(const QString& key) override;
    bool Refuses() override;

private:
    void sameClicked();
    void follow();

    PostalAddress& mailing_;
    TQORCheckbox& ckResidence_;
    QGroupBox& group_;
    PostalAddress address_;
};
