#include "screens/services/portal_settings.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/label.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/window_queue.h"
#include "screens/records/record_save.h"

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
        TBaseOKCancelForm::FormCreate();
        for (TQORPanel* ofContacts : std::initializer_list<TQORPanel*>{&pdckBillRates, &pdcbAccounting, &pdcbOrders})
            ofContacts->setVisible(isContact_);
    }

    void FormShow() override {
        TBaseOKCancelForm::FormShow();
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

} // namespace

void ManagePortalSettings(TQORContext kind, const QString& key) {
    if (g_wq.NewWindow() < 0) return;
    TfrmPortalSettings(kind, key).ShowModal();
}
