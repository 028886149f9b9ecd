#pragma once

#include "controls/form_part.h"

class QPushButton;
class TQORLabel;

// How a contact reaches the portal: the code that he registers with, or the account that he has made since.
class PortalAccess : public FormPart {
public:
    explicit PortalAccess(FormFields& form);

    void MakeCode();                 // for a new contact
    void AllowChanges(bool allowed); // the account may be reset

    void Loaded(const QString& key) override;

private:
    void resetAccount();

    TQORLabel &pdlblRegistrationCode_, &pdlblWebAccount_;
    QPushButton& reset_;
    QString contactID_;
};
