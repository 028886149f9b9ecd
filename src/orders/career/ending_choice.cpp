/*
 * Builds the yes/no question with its end reason and comment, and hands the answer on as a
 * WorkToConvert::Ending; the two buttons share chosen(), which keeps the other fields in step.
 */
#include "orders/career/ending_choice.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/form/form_fields.h"

#include <QGroupBox>

EndingChoice::EndingChoice(FormFields& form, const char* question, const char* reasons)
    : FormPart(form),
      yes_((form.group(question), form.field<TQORRadioButton>("rbYes", "&Yes").selects(1).left().onChange([this] { chosen(); }))),
      no_(form.field<TQORRadioButton>("rbNo", "&No").selects(0).beside().onChange([this] { chosen(); })),
      reason_(form.field<TQORCombo>("pdcbEndReason", "End Reason").codes(reasons).required().wide()),
      comment_(form.field<TQORxMemo>("pdmemoEndComment", "End Comment").length(254).lines(3).wide()) {
    // Set without an event, since the reason is already created as required.
    yes_.SetStateWithNoEvent(true);
}

void EndingChoice::chosen() {
    const bool ends = yes_.GetChecked();
    // Under No an empty reason must not count as missing.
    reason_.SetRequired(ends);
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&reason_, &comment_}) field->SetEn(ends);
}

WorkToConvert::Ending EndingChoice::Chosen() const {
    // No discards what was entered and returns wanted as false.
    if (!yes_.GetChecked()) return {};
    return {true, reason_.GetCDCode(), comment_.GetEditText()};
}
