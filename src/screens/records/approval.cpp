/*
 * Derives a tick box from whether the pending date is empty, and turns a click back into that date
 * and its type. The box itself is not saved; the two hidden fields carry the state.
 */
#include "screens/records/approval.h"

#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/form/form_fields.h"
#include "core/dates.h"

Approval::Approval(FormFields& form)
    : FormPart(form), pdcbIsApproved(form.field<TQORCheckbox>("pdcbIsApproved", "Approved").notSaved().onChange([this] { clicked(); })),
      approvalPending(form.field<TQORxDate>("approvalPending", "", "ApprovalPending")),
      approvalPendingType_(form.field<TQORxEdit>("approvalPendingType", "", "ApprovalPendingType")) {
    approvalPending.hide();
    approvalPendingType_.hide();
}

// Set without an event, as clicked() would put today over the date that the record was loaded
// with.
void Approval::Loaded(const QString&) { pdcbIsApproved.SetStateWithNoEvent(approvalPending.GetEditText().isEmpty()); }

void Approval::clicked() {
    const bool approved = pdcbIsApproved.GetChecked();
    approvalPending.SetEditText(approved ? QString() : DateText(QDate::currentDate()));
    approvalPendingType_.SetEditText(approved ? QString() : "EDIT");
}
