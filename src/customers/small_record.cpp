/*
 * Asks before a small record is deleted and tells the user afterwards.
 */
#include "customers/small_record.h"

#include "core/messages.h"
#include "core/questions.h"

bool TSmallRecord::ConfirmDelete() { return MessageDeleteSingle(); }

bool TSmallRecord::DeleteRecord() {
    TBaseForm::DeleteRecord();
    inform("Delete successful");
    return true;
}
