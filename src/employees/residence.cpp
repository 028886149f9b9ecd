/*
 * Keeps the residence address equal to the mailing address for as long as the check box is ticked.
 * The box itself isn't saved: loading works it out by comparing the two addresses, and its state
 * decides whether the residence group is visible. The copy is made when the tick is confirmed,
 * when the mailing address reports that it is resolved, and whenever Refuses is called.
 */
#include "employees/residence.h"

#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"

#include <QGroupBox>

Residence::Residence(FormFields& form, PostalAddress& mailing)
    : FormPart(form), mailing_(mailing),
      ckResidence_(form.field<TQORCheckbox>("ckResidence", "Same Residence Address").notSaved().onChange([this] { sameClicked(); })),
      group_(form.group("Residence Address")), address_(form, {"Residenceaddress1", "Residenceaddress2", "Residencepostalcode",
                                                               "ResidencePostalcodeplus", "ResidenceGeoLocationKey", "R"}) {
    for (PostalAddress* address : {&mailing, &address_}) address->postalCode.SetRequired(true);
    mailing.OnResolved([this] { follow(); });
}

void Residence::Loaded(const QString& key) {
    // Set without the event, so that loading a record doesn't bring up the question of
    // sameClicked. A new record, whose key is empty, starts ticked.
    ckResidence_.SetStateWithNoEvent(key.isEmpty() || address_.SameAs(mailing_));
    group_.setVisible(!ckResidence_.GetChecked());
}

void Residence::sameClicked() {
    group_.setVisible(!ckResidence_.GetChecked());
    if (!ckResidence_.GetChecked()) return;
    const Answer answer = ask({.text = "Checking this box will copy the mailing \raddress into the residence address.",
                               .type = MessageType::Confirmation,
                               .buttons = {Answer::OK, Answer::Cancel}});
    if (answer == Answer::OK)
        follow();
    else
        ckResidence_.SetChecked(false);
}

void Residence::follow() {
    if (ckResidence_.GetChecked()) address_.CopyFrom(mailing_);
}

// Has no objection of its own; the call is used to copy the mailing address once more, so that
// later edits to it are carried over.
bool Residence::Refuses() {
    follow();
    return false;
}
