/*
 * Opens the lookup lists for key fields and puts the picked record into the field. The simple
 * lookups go through fill, which starts the list from the field's text and leaves the field alone
 * when nothing is picked; two others have no field and just return the pick. The contact lookup
 * serves fields that hold a key as well as fields that hold a name, and also takes a contact added
 * from the list.
 */
#include "screens/lists/record_picks.h"

#include "controls/fields/key_edit.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/database.h"

#include <QPointer>

static std::optional<Picked> fill(TQORPanel& key, const Opening& list) {
    const auto picked = PickRecord(list, key.GetEditText());
    if (picked) key.SetEditText(picked->id);
    return picked;
}

std::optional<Picked> LookUpCustomer(TQORPanel& key) { return fill(key, {.screen = "CM01"}); }

std::optional<Picked> LookUpDivision(TQORPanel& key) { return fill(key, {.screen = "DV01"}); }

std::optional<Picked> LookUpVendor(TQORPanel& key, bool affiliatedOnly) {
    return fill(key, {.screen = "AV02", .detail = SQLBit(affiliatedOnly)});
}

std::optional<Picked> LookUpWorksiteSupplement(const QString& customerID) { return PickRecord({.screen = "WS03", .owner = customerID}); }

std::optional<Picked> LoadContactLookup() { return PickRecord({.screen = "CT02"}); }

std::optional<Picked> LookUpContactNamePerCustomer(TQORPanel& contact, const QString& divisionID) {
    const bool holdsKey = qobject_cast<TQORxEditKey*>(&contact);
    const QString customer = RelatedKey(TQORContext::Division, divisionID, TQORContext::Customer);
    QString id = holdsKey ? contact.GetEditText() : QString();
    // A name is turned into a key first, within the division's customer, so that the list can be
    // told the current contact.
    if (!holdsKey && !contact.GetEditText().isEmpty())
        id = db1.ExecuteCommand(
            QString("EXECUTE FetchContactFromName %1, %2, 'CUSTOMER'").arg(QuotedStr(contact.GetEditText()), QuotedStr(customer)));
    const auto fillIn = [&contact, holdsKey](const QString& key, const QString& name) {
        contact.SetEditText(holdsKey ? key : name);
        contact.leave();
    };
    auto picked = PickRecord({.screen = QString("CT01"),
                              .record = id,
                              .owner = divisionID,
                              .detail = QuotedStr(contact.A_QORTable) + ", " + QuotedStr(contact.A_QORTColumn),
                              .added = [field = QPointer(&contact), fillIn](const QString& key) {
                                  // The field may be gone when a contact is added; the QPointer is
                                  // null then and nothing is written.
                                  if (field) fillIn(key, ContactName(key));
                              }});
    if (!picked) return {};
    // "Smith, Ann" has its comma at 5, so the text from 7 on comes first: "Ann Smith". A name
    // without a comma stays as it is.
    if (const qsizetype comma = picked->name.indexOf(", "); comma >= 0)
        picked->name = picked->name.mid(comma + 2) + u' ' + picked->name.left(comma);
    // Indexing adds a missing entry, so both exist for the caller afterwards.
    for (const char* number : {"Phone", "Extension"}) {
        QString& text = picked->further[QLatin1String(number)];
        text = DigitsOnly(text);
    }
    fillIn(picked->id, picked->name);
    return picked;
}
