#pragma once

#include "screens/openers.h"
#include "screens/record_form.h"

// The base of the small records that hang off a customer: they begin with his ID, from which a jump leads to his
// master, and his name stands in the caption.
class TBaseCustomerForm : public TBaseForm {
    Q_OBJECT

public:
    TBaseCustomerForm(const char* screenID, RecordTable record, const QString& customerID, const QString& recordKey);

    // Several of one customer may be open, and one new one for each.
    QString Key() const override { return PrimaryID().isEmpty() ? TBaseForm::Key() : PrimaryID(); }

protected:
    void BeforeLoad() override; // a list may not know whose its rows are
    void AfterLoad() override;
    bool DeleteRecord() override;

private:
    TQORPanel& pdeCustomer_ID_;
};

template <class T>
void RegisterCustomerRecords(const char* screenID) {
    RegisterOpener(QString::fromLatin1(screenID),
                   [](const Opening& opening) { ShowScreen<T>(opening.record.isEmpty() ? opening.owner : opening.record, opening.owner, opening.record); });
}
