#pragma once

#include "screens/forms/show_record.h"

// The base of the small records that hang off a customer or a division: several of one owner may be open, and one new
// one for each.
class TSmallRecord : public TBaseForm {
public:
    using TBaseForm::TBaseForm;

protected:
    bool StaysOnceAdded() const override { return false; } // it is all there is
    bool ConfirmDelete() override;
    bool DeleteRecord() override;
};

template <class T> // made of the owner's key and the record's own
void OpenSmallRecord(const Opening& opening) {
    ShowRecord<T>(opening, opening.owner, opening.record);
}
