#pragma once

#include "screens/forms/record_form.h"
#include "screens/openers.h"

// The base of the small records that hang off a customer or a division: several of one owner may be open, and one new
// one for each.
class TSmallRecord : public TBaseForm {
public:
    using TBaseForm::TBaseForm;
    QString Key() const override { return PrimaryID().isEmpty() ? TBaseForm::Key() : PrimaryID(); }

protected:
    bool StaysOnceAdded() const override { return false; } // it is all there is
    bool ConfirmDelete() override;
    bool DeleteRecord() override;
};

template <class T> // made of the owner's key and the record's own
void OpenSmallRecord(const Opening& opening) {
    ShowScreen<T>(opening.record.isEmpty() ? opening.owner : opening.record, opening.owner, opening.record);
}
