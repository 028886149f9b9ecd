#include "screens/services/portal_access.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/window_queue.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/services/portal.h"
#include "screens/wait_cursor.h"

#include <QPushButton>

namespace {

// What somebody may do with his account at the portal.
class TfrmPortalSettings : public TBaseOKCancelForm {
public:
    TfrmPortalSettings(TQORContext kind, const QString& key) : TBaseOKCancelForm("LQ01"), kind_(kind), key_(key) {
        setTable("portal_accounts");
        FCheckForChanges = true;
    }

private:
    const TQORContext kind_;
    const bool isContact_ = kind_ == TQORContext::Contact;
    const QString key_;
    TQORLabel& pdlblAccount = field<TQORLabel>("pdlblAccount", "Account ID", "account_id").wide();
    TQORLabel& pdlblCode = field<TQORLabel>("pdlblCode", "Registration Code").wide();
    TQORLabel& pdlblDate = field<TQORLabel>("pdlblDate", "Registration Date", "registration_timestamp").wide();
    TQORCheckbox& pdckEnabled = field<TQORCheckbox>("pdckEnabled", "Enabled", isContact_ ? "contact_is_enabled" : "employee_is_enabled");
    TQORCheckbox& pdckBillRates = field<TQORCheckbox>("pdckBillRates", "Bill Rates Visible", "contact_visible_bill_rate");
    TQORCombo& pdcbAccounting =
        field<TQORCombo>("pdcbAccounting", "Accounting Access", "contact_ar_access").codes("portal_contact_ar_access");
    TQORCombo& pdcbOrders = field<TQORCombo>("pdcbOrders", "Order Access", "contact_order_access").codes("portal_contact_order_access");

    void FormCreate() override {
        for (TQORPanel* ofContacts : std::initializer_list<TQORPanel*>{&pdckBillRates, &pdcbAccounting, &pdcbOrders})
            ofContacts->setVisible(isContact_);
    }

    void FormShow() override {
        const ResultSet row = db1.Query(
            QString("SELECT WebAccount, WebRegistrationCode FROM %1Master WHERE %1_ID = %2").arg(ContextTitle(kind_), QuotedStr(key_)));
        GetFields(SelectStatement(table(), QString("Account_ID = ") + QuotedStr(row.value(0, 0))));
        pdlblCode.Load(row.value(0, 1));
        pdckEnabled.FocusEdit();
    }

    void bSaveClick() override {
        const QList<TQORPanel*> settings{&pdckEnabled, &pdckBillRates, &pdcbAccounting, &pdcbOrders};
        if (!PutFields(false, {{"Account_ID", pdlblAccount.GetEditText()}}, settings)) return;
        TBaseOKCancelForm::bSaveClick();
    }
};

// Of an employee's or a contact's account
void ManagePortalSettings(TQORContext kind, const QString& key) {
    if (g_wq.NewWindow() < 0) return;
    TfrmPortalSettings(kind, key).ShowModal();
}

} // namespace

PortalAccess::PortalAccess(FormFields& form, TQORContext kind, TQORLinkEdit& mail, TQORCombo& owner)
    : FormPart(form), kind_(kind), mail_(mail), owner_(owner),
      pdlblRegistrationCode_(form.field<TQORLabel>("pdlblRegistrationCode", "Registration Code", "WebRegistrationCode").wide()),
      pdlblWebAccount_(form.field<TQORLabel>("pdlblWebAccount", "Web Account", "WebAccount").notSaved().wide()),
      pdcmbLinqoSiteID_(form.field<TQORCombo>("pdcmbLinqoSiteID", "Linqo Site").codes("portal_site").notSaved()),
      letter_(form.button("pbSendWelcomeLetter", "Send &Welcome Letter", [this] { sendLetter(); })),
      settings_(form.button("pbManageSettings", "&Manage Settings", [this] { ManagePortalSettings(kind_, key_); })),
      reset_(form.button("shortLinqoResetWebAccount", "Reset Web Account", [this] { resetAccount(); })) {}

void PortalAccess::SetCode(const QString& code) { pdlblRegistrationCode_.SetEditText(code); }

void PortalAccess::SecurityChanged() { reset_.setEnabled(MayChange()); }

void PortalAccess::InviteLater() { letter_.setEnabled(false); }

QString PortalAccess::Site() const { return pdcmbLinqoSiteID_.GetCDCode(); }

// Once he has an account, the code that he registered with no longer matters.
void PortalAccess::Loaded(const QString& key) {
    key_ = key;
    const bool hasAccount = !pdlblWebAccount_.GetEditText().isEmpty();
    pdlblWebAccount_.setVisible(hasAccount);
    reset_.setVisible(hasAccount);
    settings_.setVisible(hasAccount);
    pdlblRegistrationCode_.setVisible(!hasAccount);
    letter_.setVisible(!hasAccount);
    letter_.setEnabled(!key.isEmpty());
    pdcmbLinqoSiteID_.setVisible(!hasAccount);
    pdcmbLinqoSiteID_.SetEn(pdcmbLinqoSiteID_.Items().size() > 1);
    pdcmbLinqoSiteID_.SelectCode(db1.Config(Key::LinqoSite));
    if (pdcmbLinqoSiteID_.GetItemIndex() < 0) pdcmbLinqoSiteID_.SetItemIndex(0);
    pdcmbLinqoSiteID_.ClearChange();
}

void PortalAccess::resetAccount() {
    const WaitCursor wait;
    db1.Execute(QString("EXECUTE LINQO_RESET_ACCOUNT %1, %2").arg(kind_ == TQORContext::Employee ? "'E'" : "'C'", QuotedStr(key_)));
    pdlblWebAccount_.Load({});
    Loaded(key_);
    recordChanges.Tell(kind_ == TQORContext::Employee ? "EmployeeMaster" : "ContactMaster", key_, reset_.window());
}

// What is stored counts, for the portal reads it there.
void PortalAccess::sendLetter() {
    if (!Site().isEmpty()) {
        if (!HasActiveOwner(kind_, key_))
            return owner_.Reject(QString("Please choose an active user for the %1 and save changes before sending a welcome letter.")
                                     .arg(ContextTitle(kind_).toLower()));
        if (mail_.CheckChange())
            return inform(
                QString("The %1 field has changed.  Please save your changes before sending a welcome letter.").arg(mail_.GetLabel()));
    }
    if (SendWelcomeLetter(kind_, Site(), mail_.GetEditText().trimmed(), false, key_)) inform("Welcome letter sent");
}
