/*
 * Decides which caption a field shows and whether it is required, read-only or hidden, from the
 * screen's design and the customer's override. SetLabel records the design, setOverride lays the
 * customer's label over it or takes it away, and both end in showCaption. design_ holds the
 * designed flags for as long as an override is in force, and its presence is also the sign that
 * there is one. customize lets the user edit the override, stores it in the label list and applies
 * it at once.
 */
#include "controls/fields/panel.h"

#include "controls/captions/screen_labels.h"
#include "controls/captions/spoken_names.h"
#include "controls/captions/widget_labels.h"
#include "controls/colours.h"
#include "controls/session.h"
#include "controls/text_widths.h"

#include <QLabel>

// A field's caption: as it was designed, or as the customer wants it.

static constexpr int longCaption = 110;

QString TQORPanel::GetLabel() const { return label_; }

void TQORPanel::SetLabel(const QString& caption) {
    const QString text = caption.trimmed().isEmpty() ? QString() : caption;
    // Kept even under an override, so that removing it brings back the latest designed caption.
    originalLabel_ = text;
    if (design_) return; // the customer's caption stays
    label_ = text;
    showCaption();
}

QString TQORPanel::folded(const QString& text) const {
    const QFont& font = caption_->font();
    // Behind the edit, a caption may be as wide as the designed one: if that takes 150, one of 140
    // stays on one line, and with a designed width of 80 the limit is 110.
    const int room = captionFirst_ ? longCaption : std::max(longCaption, KnownWidth(font, shownCaption(originalLabel_)));
    return KnownWidth(font, text) <= room ? text : inTwoLines(font, text);
}

void TQORPanel::foldCaption() {
    foldsCaption_ = true;
    showCaption();
}

void TQORPanel::showCaption() {
    const bool assigning = LabelList().Assigning();                         // then an empty caption can be clicked, too
    const bool folds = captionFirst_ ? foldsCaption_ : design_.has_value(); // a box has the room that it was designed with
    caption_->setText(label_.isEmpty() && assigning ? "(xx)" : folds ? folded(shownCaption(label_)) : shownCaption(label_));
    caption_->setVisible(!caption_->text().isEmpty());
    const QString inTable = caption_->accessibleName(); // "Regular Pay", where only "Regular" is seen
    // SetLabel may come before setEdit, when there is no edit to name yet.
    if (!label_.isEmpty() && edit_) giveSpokenName(*edit_, inTable.isEmpty() ? label_ : inTable);
    updateGeometry();
}

void TQORPanel::setOverride(const LabelOverride* label) {
    QColor colour;
    if (label) {
        // Only on the first override: on a second one, required_ and readOnly_ already contain the
        // customer's wishes and would pass for the design.
        if (!design_) design_ = Design{required_, readOnly_};
        label_ = label->caption;
        // An override can add a restriction but not lift one: a field designed as required stays
        // so, whatever the label says.
        SetRequired(label->required || design_->required);
        SetIsReadOnly(label->readOnly || design_->readOnly);
        colour = label->colour;
        caption_->setAccessibleName({});
    } else if (design_) {
        label_ = originalLabel_;
        SetRequired(design_->required);
        SetIsReadOnly(design_->readOnly);
        design_.reset();
    }
    // While captions are being assigned, hidden fields come back, or nobody could click them to
    // show them again.
    const bool hidden = label && !label->visible && !A_QORMustBeVisible && !LabelList().Assigning();
    if (hidden != hiddenByCustomer_) {
        // Set before the call, because setVisible reads it.
        hiddenByCustomer_ = hidden;
        setVisible(!hidden);
    }
    setLabelColour(caption_, LabelList().Assigning() ? QColor(Qt::red) : colour);
    showCaption();
}

void TQORPanel::setVisible(bool visible) { QWidget::setVisible(visible && !hiddenByCustomer_); }

void TQORPanel::customize() {
    const QString screen = owner_->FormName();
    const LabelOverride* known = LabelList().InstanceLabel(screen, objectName());
    const bool mayHide = fieldSession().requiredMayBeHidden || (!required_ && !A_QORMustBeVisible);
    const LabelOverride now{label_, known ? known->colour : QColor(), !known || known->visible, known && known->readOnly,
                            required_}; // the screen may be read-only just now
    // Goes by the design where there is an override, as required_ may be the customer's own doing.
    const LabelChange change = askLabel(this, originalLabel_, now, true, mayHide, !(design_ ? design_->required : required_));
    if (change.kind == LabelChange::Save) LabelList().AddLabel(screen, objectName(), change.label);
    if (change.kind == LabelChange::Restore) LabelList().DeleteLabel(screen, objectName());
    // Read again from the list, so that the field shows what is now stored there.
    if (change.kind != LabelChange::Nothing) setOverride(LabelList().InstanceLabel(screen, objectName()));
}
