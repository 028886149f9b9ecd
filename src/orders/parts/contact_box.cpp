/*
 * Runs one contact field of an order and keeps it in step with the order's division. Loaded notes
 * whether the order is new and which division it has; proposals and moves depend on both.
 * FollowDivision is to be called after the division field has changed, because it compares the new
 * value with the remembered one. Refuses uses the check before saving to mark the contact for
 * writing.
 */
#include "orders/parts/contact_box.h"

#include "controls/fields/key_edit.h"
#include "controls/form/form_fields.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"

#include <string>
#include <utility>

ContactBox::ContactBox(FormFields& form, const char* caption, const char* column, TQORPanel& division, const ContactBox* usual)
    : FormPart(form), key(form.field<TQORxEditKey>((std::string("pde") + column).c_str(), caption, column)
                              .keyOf("CONTACTMASTER-NAMEPHONE")
                              .wide()
                              .lookup([this, &division] { LookUpContactNamePerCustomer(key, division.GetEditText()); })
                              .jump([this] { OpenScreen({.screen = "CT03", .record = key.GetEditText()}); })),
      division_(division) {
    key.A_QORChosenFor = &division;
    QObject::connect(&key, &TQORPanel::entered, &key, handler([this, usual] {
        // Only an empty box on a new order gets a proposal, so a stored order that has no contact
        // stays without one.
        if (!isNew_ || !key.GetEditText().isEmpty()) return;
        // With a usual box given, its contact is the only candidate: if that one is not valid,
        // nothing is proposed and the customer's contacts are not searched.
        const QString proposed = !usual ? onlyContact() : usual->key.ValidDataValue() ? usual->key.GetEditText() : QString();
        if (!proposed.isEmpty()) key.SetEditText(proposed);
    }));
}

QString ContactBox::onlyContact() const {
    // Looks through all divisions of the customer, not just the order's own. HAVING drops the row
    // unless exactly one active contact exists, so none or two give no proposal; MIN merely lets
    // the single ID be selected beside the count.
    return db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Inactive = 0 AND Division_ID IN (SELECT OTHER.Division_ID "
                              "FROM DivisionMaster OWN INNER JOIN DivisionMaster OTHER ON OTHER.Customer_ID = OWN.Customer_ID "
                              "WHERE OWN.Division_ID = " +
                              QuotedStr(division_.GetEditText()) + ") HAVING COUNT(*) = 1");
}

void ContactBox::Loaded(const QString& key) {
    isNew_ = key.isEmpty();
    former_ = division_.GetEditText();
}

void ContactBox::FollowDivision() {
    // The remembered division moves on even when the box is empty. After A to B and then B to C,
    // the second call asks about leaving B, not A.
    const QString division = division_.GetEditText(), left = std::exchange(former_, division);
    if (key.GetEditText().isEmpty() || left.isEmpty()) return;
    key.SetEditText(
        db1.ExecuteCommand(QString("SELECT dbo.contact_after_move(%1, Customer_ID, %3) FROM DivisionMaster WHERE Division_ID = %2")
                               .arg(key.GetSQLText(), QuotedStr(division), QuotedStr(left))));
}

void ContactBox::ForgetHidden() {
    if (!db1.DoesTableRowExist("ContactMaster", "Inactive = 1 AND Contact_ID = " + key.GetSQLText())) return;
    key.Clear();
    key.leave(); // his numbers go, too
}

// The database takes former contacts off an order that moves. Whom the user has left here, or chosen again, stays.
bool ContactBox::Refuses() {
    // The mark makes the contact count as changed even if its value is the same as before. Nothing
    // is refused here.
    if (!isNew_ && division_.CheckChange()) key.SetDataValueChanged(true);
    return false;
}
