#pragma once

#include "controls/form_part.h"

#include <functional>

class LateLabel;
class QPushButton;

// How many other pay codes (holidays, shifts, expenses) have rates of their own, and the way to the window where they
// are kept: "OM17" for an order, "OA03" for an assignment. It is told the order as owner and the assignment as
// record, and tells recordChanges when it has stored them.
class OtherPayCodes : public FormPart {
public:
    struct Keys {
        QString order, assignment; // an assignment without rates of its own has those of its order
    };
    OtherPayCodes(FormFields& form, std::function<Keys()> keys);

    void Loaded(const QString& key) override;

private:
    void count();

    std::function<Keys()> keys_;
    QPushButton& open_; // first: it joins the buttons before it
    LateLabel& text_;
};
