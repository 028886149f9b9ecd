/*
 * Ties a small record to its customer: the owner's key is settled before loading, then shown in an
 * unsaved field and, as a name, in the caption.
 */
#include "customers/customer_form.h"

#include "controls/fields/key_edit.h"
#include "database/database.h"
#include "screens/records/record_context.h"

TBaseCustomerForm::TBaseCustomerForm(const char* screenID, RecordTable record, const QString& customerID, const QString& recordKey)
    : TSmallRecord(screenID, record, recordKey, customerID),
      pdeCustomer_ID_(
          field<TQORxEditKey>("pdeCustomer_ID", "Customer ID").keyOf("CustomerMaster").readOnly().notSaved().wide().jump([this] {
              OpenScreen({.screen = "CM02", .record = ownerKey()});
          })) {}

void TBaseCustomerForm::BeforeLoad() {
    // Whoever passes no customer gets him from the row itself. An empty name for the owner column
    // skips the query, as there would be nothing to select.
    if (ownerKey().isEmpty() && *record().owner)
        setOwnerKey(db1.ExecuteCommand(QString("SELECT %1 FROM %2 WHERE %3").arg(record().owner, table(), whereRecord())));
}

void TBaseCustomerForm::AfterLoad() {
    pdeCustomer_ID_.Load(ownerKey());
    setWindowTitle(FCaptionHeader + " - " + CustomerName(TQORContext::Customer, ownerKey()));
}
