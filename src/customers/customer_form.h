#pragma once

#include "customers/small_record.h"

// The base of the small records that hang off a customer: they begin with his ID, from which a jump leads to his
// master, and his name stands in the caption.
class TBaseCustomerForm : public TSmallRecord {
public:
    TBaseCustomerForm(const char* screenID, RecordTable record, const QString& customerID, const QString& recordKey);

protected:
    void BeforeLoad() override; // a list may not know whose its rows are
    void AfterLoad() override;

private:
    TQORPanel& pdeCustomer_ID_;
};
