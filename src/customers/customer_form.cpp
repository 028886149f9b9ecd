#include "customers/customer_form.h"

#include "controls/key_edit.h"
#include "screens/record_context.h"

TBaseCustomerForm::TBaseCustomerForm(const char* screenID, RecordTable record, const QString& customerID, const QString& recordKey)
    : TBaseForm(screenID, record, recordKey, customerID),
      pdeCustomer_ID_(field<TQORxEditKey>("pdeCustomer_ID", "Customer ID").keyOf("CustomerMaster").readOnly().notSaved().wide().jump([this] {
          OpenScreen({.screen = QStringLiteral("CM02"), .record = ownerKey()});
      })) {}

void TBaseCustomerForm::AfterLoad() {
    pdeCustomer_ID_.Load(ownerKey());
    setWindowTitle(FCaptionHeader + QStringLiteral(" - ") + CustomerName(TQORContext::Customer, ownerKey()));
}
