#include "orders/parts/library_job.h"

#include "controls/key_edit.h"
#include "core/sql.h"
#include "database/database.h"

void ClearForeignContacts(const QString& division, std::initializer_list<TQORxEditKey*> contacts) {
    const QStringList own =
        db1.Query("SELECT Contact_ID FROM ContactMaster WHERE Division_ID = " + QuotedStr(division)).texts();
    for (TQORxEditKey* contact : contacts)
        if (!own.contains(contact->GetEditText())) contact->Clear();
}
