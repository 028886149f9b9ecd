/*
 * Puts a summary of the owning division into a small record, together with the division's ID,
 * which is not saved. After loading, both are filled from the owner key.
 */
#include "customers/division_form.h"

#include "controls/fields/key_edit.h"

TBaseDivisionForm::TBaseDivisionForm(const char* screenID, RecordTable record, const QString& divisionID, const QString& recordKey)
    : TSmallRecord(screenID, record, recordKey, divisionID),
      mDivisionInfo_(widget("mDivisionInfo", new RecordSummary(RecordSummary::DivisionAddress))),
      pdeDivision_ID_(
          field<TQORxEditKey>("pdeDivision_ID", "Division ID").keyOf("DivisionMaster").readOnly().notSaved().left().jump([this] {
              OpenScreen({.screen = "DV02", .record = ownerKey()});
          })) {
    static_cast<TQORxEditKey&>(pdeDivision_ID_).SetShowDescription(false); // it stands above
}

void TBaseDivisionForm::AfterLoad() {
    pdeDivision_ID_.Load(ownerKey());
    mDivisionInfo_.Show(ownerKey());
    // The caption is cut from the summary's text, so the summary must be filled first. Fewer than
    // two lines just give a shorter caption, as mid() stops at the end.
    const QStringList names = mDivisionInfo_.Text().split('\n').mid(0, 2); // the customer's and its own
    setWindowTitle(FCaptionHeader + " - " + names.join(" - "));
}
