/*
 * Shows either a contact's registration code or his web account, with a button that resets the
 * account. Loaded() decides between the two by the account text, and resetAccount() goes through
 * it again after emptying that text.
 */
#include "customers/portal_access.h"

#include "controls/form_fields.h"
#include "controls/label.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/outside_services.h"
#include "screens/wait_cursor.h"

#include <QPushButton>

PortalAccess::PortalAccess(FormFields& form)
    : FormPart(form), pdlblRegistrationCode_(form.field<TQORLabel>("pdlblRegistrationCode", "Registration Code", "WebRegistrationCode").wide()),
      pdlblWebAccount_(form.field<TQORLabel>("pdlblWebAccount", "Web Account", "WebAccount").notSaved().wide()),
      reset_(form.widget("shortLinqoResetWebAccount", new QPushButton("Reset Web Account"))) {
    reset_.setAutoDefault(false); // Enter in a field must not do it
    QObject::connect(&reset_, &QPushButton::clicked, &reset_, handler([this] { resetAccount(); }));
}

void PortalAccess::MakeCode() { pdlblRegistrationCode_.SetEditText(NewRegistrationCode(false)); }

void PortalAccess::AllowChanges(bool allowed) { reset_.setEnabled(allowed); }

// Once he has an account, the code that he registered with no longer matters.
void PortalAccess::Loaded(const QString& key) {
    // Kept for resetAccount(), which needs the key when the button is clicked.
    contactID_ = key;
    // Judged by the text on the form, so the account field must have been filled before this runs.
    const bool hasAccount = !pdlblWebAccount_.GetEditText().isEmpty();
    pdlblWebAccount_.setVisible(hasAccount);
    reset_.setVisible(hasAccount);
    pdlblRegistrationCode_.setVisible(!hasAccount);
}

void PortalAccess::resetAccount() {
    const WaitCursor wait;
    // The database comes first: should this throw, the account stays on display as before.
    db1.Execute(QStringLiteral("EXECUTE LINQO_RESET_ACCOUNT 'C', ") + QuotedStr(contactID_));
    // Has to precede Loaded(), which now finds no account, hides the button and brings the
    // registration code back.
    pdlblWebAccount_.Load({});
    Loaded(contactID_);
}
