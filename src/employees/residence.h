#pragma once

#include "screens/places/postal_address.h"

class QGroupBox;
class TQORCheckbox;

// Where an employee lives: mostly where his mail goes, then it isn't asked for. Where taxes follow from it, it can't
// change while payroll works with it, and a move resets them.
class Residence : public FormPart {
public:
    Residence(FormFields& form, PostalAddress& mailing);
    PostalAddress& address() { return address_; }

    void Loaded(const QString& key) override;
    bool Changed() const override;
    bool Refuses() override;
    void Store(const QString& key) override;

private:
    void sameClicked();
    void follow();
    void fix(bool fixed);

    PostalAddress& mailing_;
    TQORCheckbox& ckResidence_;
    QGroupBox& group_;
    PostalAddress address_;
    bool fixed_ = false;
};
