#pragma once

#include "controls/fields/key_edit.h"

// The routing number of a bank, with the bank's name behind it. Leaving it with a number that no bank has yet offers to
// add the bank.
class TQORxEditBankRTN : public TQORxEditKey {
public:
    explicit TQORxEditBankRTN(QWidget* parent = nullptr);

    bool ValidDataValue() const override;

private:
    void lookUpBank();
    void addMissingBank();
    void showAnew(); // what is known of the bank has changed
};

bool IsRoutingNumber(const QString& number); // its form alone

// Its record, new where there is none. False: nothing was saved or deleted.
bool EditBank(const QString& routingNumber);
