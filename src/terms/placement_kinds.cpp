#include "terms/placement_kinds.h"

#include "controls/check_box.h"
#include "controls/form_fields.h"
#include "controls/text_edit.h"

static TQORCheckbox& kinds(FormFields& form) {
    form.field<TQORCheckbox>("pdcbTemporary", "Temporary", "PlacementTemporary");
    form.field<TQORCheckbox>("pdcbContract", "Contract", "PlacementContract");
    form.field<TQORCheckbox>("pdcbTempToHire", "Temporary To Hire", "PlacementTemporaryToHire");
    form.field<TQORCheckbox>("pdcbCareer", "Career", "PlacementCareer");
    return form.field<TQORCheckbox>("pdcbOther", "Other", "PlacementOther");
}

PlacementKinds::PlacementKinds(FormFields& form)
    : FormPart(form), other_(kinds(form)),
      comment_(form.field<TQORxEdit>("pdePlacementComment", "Comment", "PlacementComment").length(50)) {
    other_.OnChange([this] {
        if (!other_.GetChecked()) comment_.SetEditText({});
        comment_.SetEn(other_.GetChecked());
    });
}

void PlacementKinds::Loaded(const QString&) { comment_.SetEn(other_.GetChecked()); }
