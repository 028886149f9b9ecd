/*
 * Asks how one label shall look and behave, and hands the answer back as a LabelChange. The
 * constructor loads the override now in force, and the colour buttons touch nothing but a colour
 * kept aside until saving. Save and Restore both go through finish(), which packs the fields into
 * the result and closes the dialog. askLabel() reads that result once exec() has returned,
 * whichever button ended it.
 */
#include "controls/captions/screen_labels.h"
#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/field_dialog.h"

#include <QColorDialog>
#include <QPushButton>

namespace {

class LabelDialog : public FieldDialog {
public:
    LabelDialog(QWidget* parent, const QString& original, const LabelOverride& now, bool isField, bool mayHide, bool mayRequire)
        : FieldDialog(parent, "frmchglab", "Customize Label"), colour_(now.colour) {
        const bool nameless = original.trimmed().isEmpty();
        original_.Load(original);
        current_.Load(now.caption);
        caption_.Load(nameless ? "(xx)" : now.caption);
        caption_.SetIsReadOnly(nameless); // an empty caption can be coloured, not named
        visible_.Load(now.visible ? "1" : "0");
        visible_.SetEn(mayHide);
        readOnly_.Load(now.readOnly ? "1" : "0");
        required_.Load(now.required ? "1" : "0");
        required_.SetEn(mayRequire);
        // With colourOnly as its caption the label has no text to edit, so the three text fields
        // hide and the focus below goes to the Visible box instead.
        const bool named = now.caption != colourOnly;
        for (TQORxEdit* text : {&original_, &current_, &caption_}) text->setVisible(named);
        readOnly_.setVisible(isField);
        required_.setVisible(isField);
        showColour();
        connect(&pick_, &QPushButton::clicked, this, [this] { pickColour(); });
        connect(&usual_, &QPushButton::clicked, this, [this] {
            colour_ = QColor(); // {} would be the first of the named ones, white
            showColour();
        });
        button("Save", [this] { finish(LabelChange::Save); });
        button("Restore Original Label", [this] { finish(LabelChange::Restore); });
        button("Close", [this] { reject(); });
        (named ? static_cast<TQORPanel&>(caption_) : visible_).FocusEdit();
    }

    // Written in finish() alone, so after Close it still holds its default value.
    LabelChange change;

private:
    void showColour() { // none: as the house style has it
        QPixmap sample(14, 14);
        sample.fill(colour_);
        pick_.setIcon(colour_.isValid() ? QIcon(sample) : QIcon());
        // Without a colour of its own there is nothing to take back.
        usual_.setEnabled(colour_.isValid());
    }

    void pickColour() {
        const QColor picked = QColorDialog::getColor(colour_, this, "New Color");
        // A cancelled colour dialog returns an invalid colour, and the former choice must survive
        // that.
        if (picked.isValid()) colour_ = picked;
        showColour();
    }

    void finish(LabelChange::Kind kind) {
        // The values go in by position and have to keep the order of the members. A restore
        // carries them too; the kind tells the caller what to do.
        change = {kind, {caption_.GetEditText(), colour_, visible_.GetChecked(), readOnly_.GetChecked(), required_.GetChecked()}};
        accept();
    }

    // Invalid means that the label has no colour of its own.
    QColor colour_;
    TQORxEdit& original_ = field<TQORxEdit>("lblOriginalLabel", "Original Label:").readOnly().wide();
    TQORxEdit& current_ = field<TQORxEdit>("lblCurrentLabel", "Current Label:").readOnly().wide();
    TQORxEdit& caption_ = field<TQORxEdit>("edNewLabel", "New Label:").length(60).wide();
    TQORCheckbox& visible_ = field<TQORCheckbox>("cbvisible", "Visible");
    TQORCheckbox& readOnly_ = field<TQORCheckbox>("cbReadOnly", "Read Only");
    TQORCheckbox& required_ = field<TQORCheckbox>("cbRequired", "Required");
    QPushButton& pick_ = widget("cmbcolor", new QPushButton("New Color..."));
    QPushButton& usual_ = widget("cmbDefaultColor", new QPushButton("Restore Default Color"));
};

} // namespace

LabelChange askLabel(QWidget* parent, const QString& original, const LabelOverride& now, bool isField, bool mayHide, bool mayRequire) {
    LabelDialog dialog(parent, original, now, isField, mayHide, mayRequire);
    dialog.exec();
    return dialog.change;
}
