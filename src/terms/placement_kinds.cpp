/*
 * Binds five tick boxes and a comment that belongs to Other: the comment can be typed in only
 * while Other is ticked, and unticking it empties the text.
 */
#include "terms/placement_kinds.h"

#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"

PlacementKinds::PlacementKinds(FormFields& form)
    : FormPart(form), temporary_(form.field<TQORCheckbox>("pdcbTemporary", "Temporary", "PlacementTemporary")),
      contract_(form.field<TQORCheckbox>("pdcbContract", "Contract", "PlacementContract")),
      toHire_(form.field<TQORCheckbox>("pdcbTempToHire", "Temporary To Hire", "PlacementTemporaryToHire")),
      career_(form.field<TQORCheckbox>("pdcbCareer", "Career", "PlacementCareer")),
      other_(form.field<TQORCheckbox>("pdcbOther", "Other", "PlacementOther")),
      comment_(form.field<TQORxEdit>("pdePlacementComment", "Comment", "PlacementComment").wide()) {
    other_.OnChange([this] {
        if (!other_.GetChecked()) comment_.SetEditText({});
        comment_.SetEn(other_.GetChecked());
    });
}

// Loading only opens or closes the comment; the text is left as it is.
void PlacementKinds::Loaded(const QString&) { comment_.SetEn(other_.GetChecked()); }

void PlacementKinds::BecomesCareer(const QString& comment) {
    for (TQORCheckbox* kind : {&temporary_, &contract_, &toHire_}) kind->SetChecked(false);
    for (TQORCheckbox* kind : {&career_, &other_}) kind->SetChecked(true);
    // Comes last: by now Other is ticked, so its handler has no cause to empty this.
    comment_.SetEditText(comment);
}
