#pragma once

#include "controls/form/form_part.h"

#include <functional>

class LateLabel;
class QPushButton;

// How many other pay codes (holidays, shifts, expenses) have rates of their own, and the way to the window where they
// are kept: "OM17" for an order, "OA03" for an assignment. It is told the order as owner, the assignment as record
// and "VENDOR" where a vendor is paid, and tells recordChanges when it has stored them.
class OtherPayCodes : public FormPart {
public:
    struct Keys {
        QString order, assignment; // an assignment without rates of its own has those of its order
        bool hasVendor = false;
    };
    enum Rates { OfEmployee, OfVendor }; // one of them has a use for an assignment
    OtherPayCodes(FormFields& form, std::function<Keys()> keys, Rates rates = OfEmployee);

    void Refresh(); // there is a vendor now, or none
    void Loaded(const QString& key) override;

private:
    void open() const;
    void count();

    std::function<Keys()> keys_;
    Rates rates_;
    QPushButton& open_; // first: it joins the buttons before it
    LateLabel& text_;
};
