#include "customers/small_record.h"

#include "core/messages.h"

bool TSmallRecord::DeleteRecord() {
    TBaseForm::DeleteRecord();
    inform("Delete successful");
    return true;
}
