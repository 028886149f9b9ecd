#pragma once

#include "controls/context.h"
#include "controls/form/form_part.h"

class QPushButton;
class TQORCombo;
class TQORLabel;
class TQORLinkEdit;

// How an employee or a contact reaches the portal: the code that he registers with, or the account that he has made
// since.
class PortalAccess : public FormPart {
public:
    // The letter goes to his address; its answers come to his owner.
    PortalAccess(FormFields& form, TQORContext kind, TQORLinkEdit& mail, TQORCombo& owner);

    void SetCode(const QString& code); // of a new one
    void InviteLater();                // who is still being added gets his letter at the end
    QString Site() const;              // that he shall register at

    void Loaded(const QString& key) override;
    void SecurityChanged() override;

private:
    void resetAccount();
    void sendLetter();

    const TQORContext kind_;
    TQORLinkEdit& mail_;
    TQORCombo& owner_;
    TQORLabel &pdlblRegistrationCode_, &pdlblWebAccount_;
    TQORCombo& pdcmbLinqoSiteID_;
    QPushButton &letter_, &settings_, &reset_;
    QString key_;
};
